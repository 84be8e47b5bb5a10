#pragma once

#include "core/files/DirectorySearch.h"
#include "gui/widgets/YPanel.h"

class YDirectoryTreeControl;
class YFileListBox;

struct YFileSelectorOptions {
    bool captions = false;
    bool directoryButtons = true;
    bool fileButtons = true;
    bool treeIcons = true;
    bool listIcons = true;
    bool listIconsForOneType = false; // also where the filters know a single extension
    bool showTree = true;
};

// A tree of folders, and beside it the files of the selected one.
class YFileSelector : public YPanel {
public:
    // The tree never leaves the root path, which is made when it is missing; the empty one holds the whole
    // machine. Without filters all files are listed.
    YFileSelector(YControl* parent, const YString& name, const YString& rootPath = {},
        const YArray<FileTypeFilter>& filters = {}, YFileSelectorOptions options = {});

    // None of these posts anything. A file that is not listed is passed over.
    void GoToDirectory(const YString& relativePath, const YString& fileName = {});
    void RefreshFileList(const YString& fileName = {}); // an inaccessible folder disables the list
    void SelectFile(const YString& fileName);
    void SetFilters(const YArray<FileTypeFilter>& newFilters);

    YString GetRootPath() const; // of the tree, whose buttons may change an empty one
    YString GetCurrentPath() const; // the selected folder, counted from there
    YString GetSelectedPath() const; // the same in full
    YString GetSelectedFileName() const; // empty without files

    YPlasticity GetPlasticity() override { return {true, true}; }
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadState(YXMLItem& item) override;

    YEvent<YOnNotifyParams> OnDirectoryChange; // the list has followed by then
    YEvent<YOnNotifyParams> OnFileClick;
    YEvent<YOnNotifyParams> OnFileDoubleClick;

    YDirectoryTreeControl* tree = nullptr;
    YFileListBox* fileList = nullptr;

private:
    void AddTree(YControl& holder, const YString& rootPath, YFileSelectorOptions options);
    void AddFileList(YControl& holder, YFileSelectorOptions options);

    void OnTreeSelectionChange();
    void OnTreeItemOpen();
    void OnFileListClick();
    void OnFileListDoubleClick();

    YArray<FileTypeFilter> filters;
    YString listedPath;
};
