#pragma once

#include "gui/trees/YDirectoryTreeDynamic.h"
#include "gui/trees/YTreeControlBase.h"

enum class YSystemFolder : int32_t;

// The folders below a root path, or those of the whole machine when that is empty. Relative paths count from
// there, with slashes alone.
class YDirectoryTreeControl : public YTreeControlT<YDirectoryTreeDynamic> {
public:
    YDirectoryTreeControl(YControl* parent, const YString& name, const YString& rootPath = {},
        YDirectoryTreeOptions options = {.icons = true});

    void SetRootPath(const YString& path, YNotify notify = YNotify::No); // posts OnChange and OnSelect
    YString GetRootPath() const;

    // The deepest folder of the path that exists, at least the root, is selected and brought into view. A
    // folder that lacks the next step is read anew.
    void SelectPath(const YString& relativePath, YNotify notify = YNotify::No);

    enum class Match { Whole, Closest };
    YDirectoryTreeDynamic* FindItemByPath(const YString& relativePath, Match match = Match::Whole);

    // Without a selection these are the root's.
    YString GetSelectedPath() const;
    YString GetSelectedRelativePath() const;

    // The folder is read anew when it is needed next, as after something was made in it.
    void UnloadChildren(YDirectoryTreeDynamic& node);

    // Those that create, rename and delete folders, and under a tree of the whole machine those that change
    // its root.
    void AddButtons();

private:
    void ReadMissingSteps(const YString& relativePath);

    // These stand in gui/dialogs/FileCommands.cpp, with AddButtons.
    void OnCreateClick();
    void OnRenameClick();
    void OnDeleteClick();
    void OnRootClick();
    template <YSystemFolder place> void OnFolderButtonClick();

    YDirectoryTreeOptions options;
};
