#include "gui/trees/YStringListBoxWithTree.h"

#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "core/text/YStringList.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/trees/YTreeControl.h"
#include "gui/widgets/YSplitter.h"

bool YStringListBoxWithTree::WithoutCase::operator()(const YString& a, const YString& b) const
{
    return CompareNoCase(a, b) < 0;
}

YStringListBoxWithTree::YStringListBoxWithTree(YControl* parent, const YString& name, const YString& rootText)
    : YContainer(parent, name)
    , splitter(Add<YSplitter>("splitter"))
    , tree(splitter.Add<YTreeControl>("tree"))
    , list(splitter.Add<YStringListBox>("list"))
    , singleList(Add<YStringListBox>("listsingle"))
{
    tree.CreateRootItem(rootText);
    tree.OnSelect.AddHandler<&YControl::Actualise>(this);
    tree.OnItemOpen.AddHandler<&YControl::Actualise>(
        this); // a folder that closes takes the selection quietly
    tree.minClientSize = list.minClientSize = {200, 200};
    singleList.minClientSize = {300, 200};
    singleList.ShareItemsOf(list);

    splitter.SetGridSize(2, 1);
    splitter.SetCellControl(0, 0, &tree);
    splitter.SetCellControl(1, 0, &list);
    ChooseLayout();
}

void YStringListBoxWithTree::AddString(const YStringList& segments, int64_t value)
{
    if (segments.IsEmpty()) {
        return;
    }
    const int32_t last = segments.GetCount() - 1;
    YStringList path = segments;
    path.RemoveAt(last);
    entries.push_back({&FindOrAddFolder(path), segments[last], value});
}

YTreeControlItem& YStringListBoxWithTree::FindOrAddFolder(const YStringList& path)
{
    YTreeControlItem* folder = tree.GetRootItem();
    YString key;
    for (const YString& segment : path) {
        key = key.IsEmpty() ? segment : key + "#" + segment;
        if (key.IsEmpty()) {
            continue;
        }
        YTreeControlItem*& known = folders[key];
        if (!known) {
            known = &folder->AddChild(segment);
            ChooseLayout();
        }
        folder = known;
    }
    return *folder;
}

void YStringListBoxWithTree::ChooseLayout()
{
    const bool hasFolders = !folders.empty();
    SetClientControl(hasFolders ? static_cast<YControl*>(&splitter) : &singleList);
    splitter.SetVisible(hasFolders);
    singleList.SetVisible(!hasFolders);
}

void YStringListBoxWithTree::SelectValue(int64_t value)
{
    const YWindowLock lock(*this);
    const auto entry = std::ranges::find(entries, value, &Entry::value);
    if (entry == entries.end()) {
        throw TranslatedError(YErrorKind::General, "Unknown item to set.");
    }
    tree.SetSelectedItem(entry->folder);
    tree.EnsureVisible(entry->folder);
    Actualise();

    const auto row =
        static_cast<int32_t>(std::ranges::count(entries.begin(), entry, entry->folder, &Entry::folder));
    list.SetSelected(row);
    singleList.SetSelected(row);
}

std::optional<int64_t> YStringListBoxWithTree::GetSelectedValue() const
{
    const YStringListBoxItem* row = (singleList.visible ? singleList : list).GetCurrentItem();
    return row ? std::optional(entries[row->userData.GetNumber()].value) : std::nullopt;
}

// The rows are replaced behind the lists' backs, so that both keep their current one.
void YStringListBoxWithTree::Actualise()
{
    const YWindowLock lock(*this);
    const YTreeControlItem* folder = tree.GetSelectedItem() ? tree.GetSelectedItem() : tree.GetRootItem();
    YList<YStringListBoxItem>& rows = list.GetItems();
    rows.Clear();
    for (size_t index = 0; index < entries.size(); ++index) {
        if (entries[index].folder == folder) {
            rows.Add(std::make_unique<YStringListBoxItem>(entries[index].text, AttachmentSlot(index)));
        }
    }
    list.Actualise();
    singleList.Actualise();
}

void YStringListBoxWithTree::UpdateWindowRect()
{
    Actualise();
    YContainer::UpdateWindowRect();
}

YStringListBoxWithTreeWindow::YStringListBoxWithTreeWindow(
    const YString& name, const YString& caption, const YString& rootText)
    : YStringListBoxWithTree(nullptr, name, rootText)
{
    MakeTopLevelWindow(nullptr, caption, YWindowKind::Normal);
    saveSubControlState = false;
    captionFlags.help = false;
    for (YStringListBox* shown : {&list, &singleList}) {
        shown->OnLeftDoubleClick.AddHandler<&YStringListBoxWithTreeWindow::OnListDoubleClick>(this);
    }
    CreateOkCancelButtonRow(*this);
}

void YStringListBoxWithTreeWindow::OnListDoubleClick()
{
    if (GetSelectedValue()) {
        EndModalOk();
    }
}
