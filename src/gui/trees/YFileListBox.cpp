#include "gui/trees/YFileListBox.h"

#include "core/containers/Sorting.h"
#include "core/files/DirectorySearch.h"
#include "core/files/Paths.h"
#include "gui/window/YStyle.h"

namespace {

int CompareItems(const YFileListBoxItem* a, const YFileListBoxItem* b)
{
    if (a->isFolder != b->isFolder) {
        return a->isFolder - b->isFolder;
    }
    const int order = CompareFileNames(a->text, b->text);
    return order != 0 ? order : CompareFileNames(a->name, b->name);
}

} // namespace

YContentRef YFileListBoxItem::GetContent() const
{
    YContentRef content = CreateFileContent(text, icon);
    if (isFolder && !icon) {
        content.MakeWritable().SetStdIcon(YStdIcon::Directory);
    }
    return content;
}

YFileListBox::YFileListBox(YControl* parent, const YString& name, YFileListOptions options)
    : YListBoxT(parent, name)
    , options(options)
{
    if (options.icons && GetItemHeight() < GetStyle().ScaleY(kFileRowHeight)) {
        SetItemHeight(kFileRowHeight);
    }
}

void YFileListBox::ReadDirectory(const YString& folder, const YArray<FileTypeFilter>* newFilters)
{
    const YWindowLock lock(*this);
    path = folder;
    filters = newFilters;
    RemoveAllItems();

    YFolderIcons icons(path, GetStyle().ScaleY(kFileIconSize));
    for (const DirectoryEntry& entry :
        ListFolder(path, {.folders = options.folders, .files = true, .filters = filters})) {
        YFileListBoxItem& item = *GetItems().Add(std::make_unique<YFileListBoxItem>());
        item.name = entry.name;
        item.isFolder = entry.isFolder;
        item.text = GetItemDisplayName(item);
        if (options.icons || entry.isFolder) {
            item.icon = icons.Get(entry);
        }
    }
    SortItems();
    Actualise();
}

YString YFileListBox::GetItemDisplayName(const YFileListBoxItem& item) const
{
    const bool hidesExtension = !item.isFolder && filters && FindLoneExtension(*filters);
    return hidesExtension ? GetFileNameWithoutExtension(item.name) : item.name;
}

void YFileListBox::SortItems() { QuickSortRange(GetItems().GetItems(), 0, GetItemCount() - 1, CompareItems); }

void YFileListBox::SelectFile(const YString& fileName)
{
    const YWindowLock lock(*this);
    if (const int32_t index = FindItemByName(fileName); index >= 0) {
        SetSelected(index);
        SelectAll(false);
        SetItemSelected(index, true);
    }
}

YString YFileListBox::GetSelectedFileName() const
{
    const YFileListBoxItem* item = GetCurrentItem();
    return item && !item->isFolder ? item->name : YString();
}

YString YFileListBox::GetSelectedFilePath() const
{
    const YString fileName = GetSelectedFileName();
    return fileName.IsEmpty() ? fileName : JoinPath(path, fileName);
}
