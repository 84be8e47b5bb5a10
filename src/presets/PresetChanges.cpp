/*
 * Applies a user's changes to the current library although he chose the items in an older copy.
 * Pointers into that copy mean nothing in the current tree, so folders are found by their path of
 * names and presets by their content within that folder. The search runs inside the function given
 * to Change, and a failed one throws before anything is altered. Adding and renaming need just the
 * folder itself; deleting or replacing a folder's contents also needs them to be as shown. Results
 * are numbers or paths, which stay meaningful outside the tree.
 */
#include "presets/PresetChanges.h"

#include "core/files/Paths.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "io/xml/XMLDocuments.h"
#include "presets/PresetMerge.h"
#include "presets/YPresetLibrary.h"

#include <algorithm>

namespace {

// The case of the element's name does not matter here, so "directory" is a folder too.
bool IsFolderNamed(const YXMLItem& item, const YString& name)
{
    return CompareNoCase(item.GetName(), "Directory") == 0 && item.GetAttribute("Name") == name;
}

// Compares whole trees, and order counts: the same attributes or sub-items in another order make a
// difference.
bool HaveSameContent(const YXMLItem& a, const YXMLItem& b)
{
    const auto isSameAttribute = [](const YAttribute* x, const YAttribute* y) {
        return x->name == y->name && x->value == y->value;
    };
    const auto isSameItem = [](const YXMLItem* x, const YXMLItem* y) { return HaveSameContent(*x, *y); };
    return a.GetName() == b.GetName()
        && std::ranges::equal(a.GetAttributes(), b.GetAttributes(), isSameAttribute)
        && a.GetText() == b.GetText() && std::ranges::equal(a.GetSubItems(), b.GetSubItems(), isSameItem);
}

// Siblings that are alike are told apart by their order.
template <typename IsAlike> int32_t CountAlikeBefore(const YXMLItem& item, const IsAlike& isAlike)
{
    int32_t count = 0;
    for (const YXMLItem* other = item.GetPreviousSibling(); other; other = other->GetPreviousSibling()) {
        count += isAlike(*other) ? 1 : 0;
    }
    return count;
}

// Counts down at items that are alike and passes over the others. With 1 before, the first match
// lowers it to 0 and the second is returned. Null means that there are too few of them.
template <typename IsAlike>
YXMLItem* FindAlike(const YXMLItem& parent, int32_t before, const IsAlike& isAlike)
{
    for (YXMLItem* item : parent.GetSubItems()) {
        if (isAlike(*item) && before-- == 0) {
            return item;
        }
    }
    return nullptr;
}

// Turns a failed search into an error for the user. Thrown inside a change, it leaves before the
// line that would alter the item.
YXMLItem& Require(YXMLItem* found)
{
    if (!found) {
        throw TranslatedError(
            YErrorKind::General, "The presets have been changed elsewhere. Please try again.");
    }
    return *found;
}

// Goes by names and order alone, so the folder is found even if its contents have changed
// meanwhile.
YXMLItem& FindFolderAgain(YPresetLibrary& library, const YXMLItem& shown)
{
    return Require(FindFolder(library.root, GetFolderPath(shown)));
}

// Its own attributes do not count: the root's tell of the last exchange.
YXMLItem& FindUnchangedFolder(YPresetLibrary& library, const YXMLItem& shown)
{
    YXMLItem& folder = FindFolderAgain(library, shown);
    // A preset added, removed, moved or edited elsewhere, at any depth, makes the two differ.
    // Otherwise the user would destroy something he has never seen.
    const bool isUnchanged = std::ranges::equal(folder.GetSubItems(), shown.GetSubItems(),
        [](const YXMLItem* a, const YXMLItem* b) { return HaveSameContent(*a, *b); });
    return Require(isUnchanged ? &folder : nullptr);
}

// The shown preset must have a parent. Identical presets in a folder are told apart by their
// count: the third of three has 2 before it, and if one of them is gone by now, the search fails
// instead of taking another.
YXMLItem& FindPresetAgain(YPresetLibrary& library, const YXMLItem& shown)
{
    const auto isAlike = [&](const YXMLItem& item) { return HaveSameContent(item, shown); };
    return Require(
        FindAlike(FindFolderAgain(library, *shown.GetParent()), CountAlikeBefore(shown, isAlike), isAlike));
}

} // namespace

// The root adds no step, so its own path is empty. The second of two folders "Bass" within
// "Factory" gives {"Factory", 0}, {"Bass", 1}.
YFolderPath GetFolderPath(const YXMLItem& folder)
{
    YFolderPath path;
    for (const YXMLItem* item = &folder; item->GetParent(); item = item->GetParent()) {
        const YString name = item->GetAttribute("Name");
        path.push_back({name,
            CountAlikeBefore(*item, [&](const YXMLItem& other) { return IsFolderNamed(other, name); })});
    }
    // The steps were gathered from the folder upwards, but FindFolder walks down from the root.
    std::ranges::reverse(path);
    return path;
}

YXMLItem* FindFolder(YXMLItem& root, const YFolderPath& path)
{
    YXMLItem* folder = &root;
    for (auto step = path.begin(); folder && step != path.end(); ++step) {
        folder = FindAlike(*folder, step->namesakesBefore,
            [&](const YXMLItem& item) { return IsFolderNamed(item, step->name); });
    }
    return folder;
}

// Looks for the very item by its address, not for equal content, so duplicates get their own
// numbers. The number holds for the tree that the item is in, and is -1 if the item is not among
// the collected presets.
int32_t GetPresetIndex(const YXMLItem& preset)
{
    const YXMLItem* root = &preset;
    while (root->GetParent()) {
        root = root->GetParent();
    }
    YArray<YXMLItem*> presets;
    CollectPresetItems(*root, presets);
    const auto found = std::ranges::find(presets, &preset);
    return found == presets.end() ? -1 : static_cast<int32_t>(found - presets.begin());
}

YXMLItem CreateReplacement(const YXMLItem& preset)
{
    YXMLItem replacement("preset");
    if (const YString* const name = preset.FindAttribute("name")) {
        replacement.SetAttribute("name", *name);
    }
    return replacement;
}

int32_t AddPresetToFolder(YPresetLibrary library, const YXMLItem& shownFolder, const YXMLItem& preset)
{
    int32_t index = -1;
    library.Change([&] {
        // The number is taken from the new item in the current tree, as presets may have come or
        // gone since the shown copy was read.
        index = GetPresetIndex(FindFolderAgain(library, shownFolder).AddSubItem("preset").Assign(preset));
    });
    return index;
}

// Overwrites the found item where it stands, so the preset keeps its place among its siblings. Its
// number can still differ from the shown one, if others were added before it.
int32_t ReplacePreset(YPresetLibrary library, const YXMLItem& shownPreset, const YXMLItem& preset)
{
    int32_t index = -1;
    library.Change([&] { index = GetPresetIndex(FindPresetAgain(library, shownPreset).Assign(preset)); });
    return index;
}

void DeletePreset(YPresetLibrary library, const YXMLItem& shownPreset)
{
    library.Change([&] { YXMLItem::Delete(&FindPresetAgain(library, shownPreset)); });
}

YFolderPath AddPresetFolder(YPresetLibrary library, const YXMLItem& shownParent, const YString& name)
{
    YFolderPath path;
    library.Change([&] {
        YXMLItem& folder = FindFolderAgain(library, shownParent).AddSubItem("Directory");
        folder.SetAttribute("Name", name);
        // Taken after the name is set, since the last step consists of that name and the count of
        // its namesakes. A name that is already in use is therefore no obstacle.
        path = GetFolderPath(folder);
    });
    return path;
}

// Paths taken earlier contain the old name and no longer lead to this folder or to those within
// it.
void RenamePresetFolder(YPresetLibrary library, const YXMLItem& shownFolder, const YString& name)
{
    library.Change([&] { FindFolderAgain(library, shownFolder).SetAttribute("Name", name); });
}

void DeletePresetFolder(YPresetLibrary library, const YXMLItem& shownFolder)
{
    library.Change([&] { YXMLItem::Delete(&FindUnchangedFolder(library, shownFolder)); });
}

YXMLItem ReadPresetFolderFile(const YString& path, const YXMLItem& shownFolder)
{
    YXMLItem source;
    const bool isWhole = ReadXMLFile(source, path);
    // Checked ahead of isWhole, so that a file without any element gets the more telling message.
    if (source.GetName().IsEmpty()) {
        throw TranslatedError(YErrorKind::General, "The XML does not contain any elements.");
    }
    if (!isWhole) {
        throw TranslatedError(
            YErrorKind::StreamData, "Error reading from file \"{0}\".", ToMachinePath(path));
    }
    // The contents will hang below the shown folder, so its depth counts towards the nesting. Both
    // checks come before the library is touched.
    CheckNesting(source, shownFolder.GetDepth());
    RequireFolderNames(source);
    return source;
}

// The folder keeps its own name and attributes; those of the source's top item are not taken over.
// Nothing is checked here, so the source should come from ReadPresetFolderFile.
void ReplaceFolderContents(YPresetLibrary library, const YXMLItem& shownFolder, const YXMLItem& source)
{
    library.Change([&] {
        YXMLItem& folder = FindUnchangedFolder(library, shownFolder);
        folder.ReleaseSubItems();
        folder.CopySubItems(source);
    });
}
