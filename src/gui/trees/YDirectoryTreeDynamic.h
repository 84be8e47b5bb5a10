#pragma once

#include "gui/trees/FileBrowsing.h"
#include "values/YTreeNode.h"

struct YDirectoryTreeOptions {
    bool files = false; // behind the folders
    bool icons = false; // and the fonts that folders ask for
};

// A folder or a file as a node of a tree. It reads its folder when its children are first asked for,
// and again after it was closed. What cannot be read has no children.
class YDirectoryTreeDynamic : public YTreeNodeT<YDirectoryTreeDynamic> {
public:
    // The name of a root is its whole path.
    YDirectoryTreeDynamic(
        const YString& name, YDirectoryTreeOptions options, int32_t iconSize = kFileIconSize);

    YString GetPath() const;
    YString GetRelativePath() const; // below the root

    // Until the folder is listed this looks for one sub-folder, once.
    bool HasChildren() override;
    void ForgetProbe() { hasEntries.reset(); }

    YString GetText() const override { return name; }
    YContentRef GetContent() const override;

    YString name;
    bool isFile = false;
    YFileIcon icon;
    std::optional<YStdFont> font; // in place of the control's

private:
    void LoadChildren() override;
    bool Probe() const;

    YDirectoryTreeOptions options;
    int32_t iconSize;
    std::optional<bool> hasEntries; // as of the last probe or listing
};
