/*
 * Reads a preset file into a tree of items and writes it back compressed. canBeSaved carries the
 * outcome of the last Read to Save, so that a library read only in part does not overwrite its
 * file. Change joins the two around a function that edits the tree, and DecodePreset undoes what
 * CompressPresets does to one item.
 */
#include "presets/YPresetLibrary.h"

#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "io/streams/YFileChange.h"
#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/XMLLimits.h"

static void NameFolders(YXMLItem& parent)
{
    YXMLItemIterator folders(parent, "Directory");
    while (YXMLItem* folder = folders.Next()) {
        if (!folder->HasAttribute("Name")) {
            folder->SetAttribute("Name", {});
        }
        NameFolders(*folder);
    }
}

bool YPresetLibrary::Read()
{
    bool isWhole = false;
    root.Clear();
    try {
        // A document that is not whole gives false for both, so what was read of it can be shown
        // but not saved.
        canBeSaved = isWhole = ReadXMLFile(root, path);
    } catch (const YException& failure) {
        // Without a file nothing can be lost, so an empty library may be saved; another failure
        // blocks saving and is logged.
        canBeSaved = IsFileMissing(path);
        if (!canBeSaved) {
            WriteToLog("YPresetLibrary::Read", failure.GetMessage());
        }
    }
    NameFolders(root);
    return isWhole;
}

YArray<YXMLItem*> YPresetLibrary::ReadPresets()
{
    YArray<YXMLItem*> presets;
    Read();
    CollectPresetItems(root, presets);
    return presets;
}

void YPresetLibrary::Change(const std::function<void()>& change)
{
    // Held from before the read until after the save: a preset that another instance added in
    // between would be lost.
    const YFileChange fileChange(path);
    Read();
    RefuseUnlessRead();
    change();
    Save();
}

void YPresetLibrary::Save()
{
    RefuseUnlessRead();
    // Comes before the compression, which turns a preset's sub-items into text that this check
    // does not look into.
    CheckNesting(root, 0);
    CompressPresets(root);
    CreatePath(GetDirectoryPart(path));
    WriteXMLFileWithinLimits(root, path);
}

void YPresetLibrary::AddPreset(const YXMLItem& preset)
{
    Change([&] { root.AddSubItem("preset").Assign(preset); });
}

void YPresetLibrary::RefuseUnlessRead() const
{
    if (!canBeSaved) {
        throw TranslatedError(
            YErrorKind::StreamData, "Error reading from file \"{0}\".", ToMachinePath(path));
    }
}

void CheckNesting(const YXMLItem& item, int32_t depth)
{
    // The root has depth 0, so the deepest item that passes is at kDeepestNesting - 1.
    if (depth >= YXMLItem::kDeepestNesting) {
        throw TranslatedError(YErrorKind::StreamData, "Elements are nested too deeply.");
    }
    for (const YXMLItem* subItem : item.GetSubItems()) {
        CheckNesting(*subItem, depth + 1);
    }
}

int32_t CompressPresets(YXMLItem& root)
{
    int32_t count = 0;
    YXMLTreeIterator items(root);
    while (YXMLItem* item = items.Next()) {
        if (CompareNoCase(item->GetName(), "preset") != 0) {
            continue;
        }
        if (!item->HasAttribute("name")) {
            return 0;
        }
        if (item->HasAttribute("compressed")) {
            continue;
        }
        // Clear would take these along, so the name is copied and the item written out before it.
        const YString name = item->GetAttribute("name");
        YMemoryStream document;
        WriteXMLCompressed(*item, document);
        item->Clear();
        item->SetAttribute("name", name);
        item->SetAttribute("compressed", "1");
        item->SetCompressedTextFromStream(document, false);
        ++count;
    }
    return count;
}

void DecodePreset(const YXMLItem& preset, YXMLItem& plain)
{
    if (!preset.HasAttribute("compressed")) {
        plain.Assign(preset);
        return;
    }
    YMemoryStream document;
    preset.DecompressTextToStream(document, false);
    ReadXMLCompressed(plain, document);
    if (plain.GetName().IsEmpty()) {
        throw TranslatedError(YErrorKind::General, "The XML does not contain any elements.");
    }
}
