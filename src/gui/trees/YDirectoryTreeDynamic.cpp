#include "gui/trees/YDirectoryTreeDynamic.h"

#include "core/files/DirectorySearch.h"
#include "core/files/Paths.h"
#include "core/text/Translation.h"

YDirectoryTreeDynamic::YDirectoryTreeDynamic(
    const YString& name, YDirectoryTreeOptions options, int32_t iconSize)
    : name(name)
    , options(options)
    , iconSize(iconSize)
{
    ListOnDemand();
}

YString YDirectoryTreeDynamic::GetPath() const
{
    return GetParent() ? JoinPath(GetParent()->GetPath(), name) : name;
}

YString YDirectoryTreeDynamic::GetRelativePath() const
{
    return GetParent() ? JoinPath(GetParent()->GetRelativePath(), name) : YString();
}

bool YDirectoryTreeDynamic::HasChildren()
{
    if (AreChildrenListed()) {
        return YTreeNode::HasChildren();
    }
    if (!hasEntries) {
        hasEntries = isFile || Probe();
    }
    return *hasEntries;
}

bool YDirectoryTreeDynamic::Probe() const
{
    try {
        DirectoryEntry first;
        return DirectorySearch(GetPath(), {.folders = true, .allNames = true}).Next(first);
    } catch (const YException&) {
        return true; // it may answer by the time that it is opened
    }
}

YContentRef YDirectoryTreeDynamic::GetContent() const
{
    YContentRef content = CreateFileContent(GetParent() ? name : TranslateText("Root"), icon);
    if (const std::optional<YStdFont> shown = GetParent() ? font : YStdFont::Italic) {
        content.MakeWritable().font = static_cast<int32_t>(*shown);
    }
    return content;
}

void YDirectoryTreeDynamic::LoadChildren()
{
    const YString path = GetPath();
    std::vector<DirectoryEntry> entries;
    if (!isFile) {
        RunGuarded(
            "List directory", [&] { entries = ListFolder(path, {.folders = true, .files = options.files}); });
    }
    std::ranges::sort(entries, [](const DirectoryEntry& a, const DirectoryEntry& b) {
        return a.isFolder != b.isFolder ? a.isFolder : CompareFileNames(a.name, b.name) < 0;
    });

    YFolderIcons icons(path, iconSize);
    for (const DirectoryEntry& entry : entries) {
        YDirectoryTreeDynamic& child =
            Append(std::make_unique<YDirectoryTreeDynamic>(entry.name, options, iconSize));
        child.isFile = !entry.isFolder;
        if (options.icons) {
            child.icon = icons.Get(entry);
            child.font = ReadFolderSettings(JoinPath(path, entry.name));
        }
    }
    hasEntries = !entries.empty();
}
