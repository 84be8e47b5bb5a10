/*
 * Pairs a folder tree with a file list and keeps the list in step with the tree. Each change of
 * folder, whether by the user, by a call or by loaded state, ends in RefreshFileList, which notes
 * the folder in listedPath. The tree handlers compare the selection with that note to tell a new
 * folder from one that is listed already. The selection events of both children are passed on to
 * the panel's OnChange.
 */
#include "gui/dialogs/YFileSelector.h"

#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/Translation.h"
#include "gui/help/HelpTexts.h"
#include "gui/trees/YDirectoryTreeControl.h"
#include "gui/trees/YFileListBox.h"
#include "gui/widgets/YSplitter.h"

namespace {

constexpr int32_t kLeastRows = 4;

} // namespace

YFileSelector::YFileSelector(YControl* parent, const YString& name, const YString& rootPath,
    const YArray<FileTypeFilter>& filters, YFileSelectorOptions options)
    : YPanel(parent, name, YBackground::None)
    , filters(filters)
{
    // The same simplified path serves to create the folder and to root the tree, and it is created
    // first, so that the tree is built on a folder that can be read.
    const YString rootFolder = SimplifyPath(NormalizePath(rootPath));
    RunGuarded("YFileSelector::YFileSelector create root path", [&] { CreatePath(rootFolder); });

    if (options.showTree) {
        auto& splitter = Add<YSplitter>("splitter");
        splitter.SetGridSize(2, 1);
        splitter.useParentHelp = true;
        SetClientControl(&splitter);
        AddTree(splitter, rootFolder, options);
        AddFileList(splitter, options);
        splitter.SetCellControl(0, 0, tree);
        splitter.SetCellControl(1, 0, fileList);
    } else {
        AddTree(*this, rootFolder, options);
        AddFileList(*this, options);
        // Even a selector without a visible tree needs one: the root, the selected folder and so
        // the content of the list are all read from it.
        tree->SetVisible(false);
        SetClientControl(fileList);
    }
    // Comes last because it uses both children.
    RefreshFileList();
}

void YFileSelector::AddTree(YControl& holder, const YString& rootPath, YFileSelectorOptions options)
{
    tree = &holder.Add<YDirectoryTreeControl>(
        "DirectoryTree", rootPath, YDirectoryTreeOptions{.icons = options.treeIcons});
    if (options.captions) {
        tree->SetCaption(TranslateText("Directory tree"), YCaptionType::Small);
    }
    if (options.directoryButtons) {
        tree->AddButtons();
    }
    tree->useParentHelp = true;
    tree->minVisibleRows = kLeastRows;
    // Added before the events are passed on, so that outside handlers of OnDirectoryChange and
    // OnChange find the list already showing the new folder.
    tree->OnSelect.AddHandler<&YFileSelector::OnTreeSelectionChange>(this);
    tree->OnSelect.PassOnTo(OnDirectoryChange);
    tree->OnSelect.PassOnTo(OnChange);
    tree->OnItemOpen.AddHandler<&YFileSelector::OnTreeItemOpen>(this);
}

void YFileSelector::AddFileList(YControl& holder, YFileSelectorOptions options)
{
    // Filters that know just one extension turn the icons off, even with listIcons set, unless
    // listIconsForOneType asks for them.
    const bool icons =
        options.listIcons && (options.listIconsForOneType || !FindLoneExtension(filters).has_value());
    fileList = &holder.Add<YFileListBox>("FileList", YFileListOptions{.icons = icons});
    if (options.captions) {
        fileList->SetCaption(TranslateText("Available files"), YCaptionType::Small);
    }
    if (options.fileButtons) {
        fileList->AddButtons();
    }
    fileList->useParentHelp = true;
    fileList->minVisibleRows = kLeastRows;
    fileList->OnSelectionChange.PassOnTo(OnChange);
    fileList->OnLeftClick.AddHandler<&YFileSelector::OnFileListClick>(this);
    fileList->OnLeftDoubleClick.AddHandler<&YFileSelector::OnFileListDoubleClick>(this);
}

void YFileSelector::GoToDirectory(const YString& relativePath, const YString& fileName)
{
    const YWindowLock lock(*this);
    // Selecting from code does not run the tree's handlers, so the list has to be refreshed here,
    // which also picks the file.
    tree->SelectPath(relativePath);
    RefreshFileList(fileName);
}

void YFileSelector::RefreshFileList(const YString& fileName)
{
    const YWindowLock lock(*this);
    // Noted even when the folder turns out to be inaccessible, so that the tree handlers compare
    // with the last folder tried and not with the last one read.
    listedPath = GetSelectedPath();
    const bool isAccessible = IsAccessibleDirectory(listedPath);
    fileList->SetEnabled(isAccessible);
    if (!isAccessible) {
        return fileList->RemoveAllItems();
    }
    RunGuarded(
        "List files", [&] { fileList->ReadDirectory(listedPath, filters.IsEmpty() ? nullptr : &filters); });
    SelectFile(fileName);
}

void YFileSelector::SelectFile(const YString& fileName) { fileList->SelectFile(fileName); }

void YFileSelector::SetFilters(const YArray<FileTypeFilter>& newFilters)
{
    const YWindowLock lock(*this);
    filters = newFilters;
    // The name is fetched before the list is read anew, so the selected file stays selected if the
    // new filters still let it through.
    RefreshFileList(GetSelectedFileName());
}

YString YFileSelector::GetRootPath() const { return tree->GetRootPath(); }

YString YFileSelector::GetCurrentPath() const { return tree->GetSelectedRelativePath(); }

YString YFileSelector::GetSelectedPath() const { return tree->GetSelectedPath(); }

YString YFileSelector::GetSelectedFileName() const { return fileList->GetSelectedFileName(); }

void YFileSelector::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YPanel::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::FileSelector);
}

// What the list has stored means the files of the folder that the tree has stored.
void YFileSelector::LoadState(YXMLItem& item)
{
    // Loads in two passes, each with one child's saving switched off. The first restores the tree,
    // then the list is filled from the restored folder, and only then can the second find the
    // stored file in it. The panel's own state is read in both passes.
    const YWindowLock lock(*this);
    const auto loadWithout = [&](YControl& child) {
        child.enableSaveState = false;
        YPanel::LoadState(item);
        child.enableSaveState = true;
    };
    loadWithout(*fileList);
    RefreshFileList();
    loadWithout(*tree);
}

// The tree also tells of the folder that is listed already, as after loading its state.
void YFileSelector::OnTreeSelectionChange()
{
    // A repeated notice for the listed folder keeps the selected file, while a new folder starts
    // without a name to select.
    RefreshFileList(GetSelectedPath() == listedPath ? GetSelectedFileName() : YString());
}

// A folder that closes over the selection takes it without saying so.
void YFileSelector::OnTreeItemOpen()
{
    if (GetSelectedPath() != listedPath) {
        // Firing the tree's own event runs the usual chain: the list is refreshed, then the
        // panel's events follow. Afterwards listedPath equals the selection, so opening further
        // items fires nothing.
        tree->OnSelect.Fire({tree});
    }
}

void YFileSelector::OnFileListClick() { OnFileClick.Post({fileList}); }

void YFileSelector::OnFileListDoubleClick()
{
    // Without a current item, as in an empty list, a double click is not reported.
    if (fileList->GetCurrentItem()) {
        OnFileDoubleClick.Post({this});
    }
}
