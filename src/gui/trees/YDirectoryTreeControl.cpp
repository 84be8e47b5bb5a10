#include "gui/trees/YDirectoryTreeControl.h"

#include "core/files/Paths.h"
#include "core/text/YStringList.h"
#include "gui/window/YStyle.h"

YDirectoryTreeControl::YDirectoryTreeControl(
    YControl* parent, const YString& name, const YString& rootPath, YDirectoryTreeOptions options)
    : YTreeControlT(parent, name)
    , options(options)
{
    leastItemHeight = options.icons ? kFileRowHeight : 0;
    SetRootPath(rootPath);
}

void YDirectoryTreeControl::SetRootPath(const YString& path, YNotify notify)
{
    const YWindowLock lock(*this);
    SetRootItem(std::make_unique<YDirectoryTreeDynamic>(
                    path.IsEmpty() ? kMachineRoot : path, options, GetStyle().ScaleY(kFileIconSize)))
        .open = true;
    Actualise();
    if (notify == YNotify::Yes) {
        PostChange();
        OnSelect.Post({this});
    }
}

YString YDirectoryTreeControl::GetRootPath() const { return rootItem ? GetRootItem()->GetPath() : YString(); }

void YDirectoryTreeControl::SelectPath(const YString& relativePath, YNotify notify)
{
    const YWindowLock lock(*this);
    ReadMissingSteps(relativePath);
    if (YDirectoryTreeDynamic* node = FindItemByPath(relativePath, Match::Closest)) {
        OpenAncestors(*node);
        SetSelectedItem(node, notify);
        Actualise();
        EnsureVisible(node);
    }
}

// A folder may have been made since, even beside one whose name differs in case alone.
void YDirectoryTreeControl::ReadMissingSteps(const YString& relativePath)
{
    YStringList steps;
    relativePath.Split(u'/', steps);
    YDirectoryTreeDynamic* node = GetRootItem();
    for (int32_t index = 0; node && index < steps.GetCount(); ++index) {
        if (const YDirectoryTreeDynamic* child = node->FindChild(steps[index]);
            !child || child->name != steps[index]) {
            UnloadChildren(*node);
        }
        node = node->FindChild(steps[index]);
    }
}

YDirectoryTreeDynamic* YDirectoryTreeControl::FindItemByPath(const YString& relativePath, Match match)
{
    const YWindowLock lock(*this, YAccess::Read);
    YStringList steps;
    relativePath.Split(u'/', steps);
    YDirectoryTreeDynamic* node = GetRootItem();
    for (const YString& step : steps) {
        YDirectoryTreeDynamic* child = node ? node->FindChild(step) : nullptr;
        if (!child) {
            return match == Match::Closest ? node : nullptr;
        }
        node = child;
    }
    return node;
}

YString YDirectoryTreeControl::GetSelectedPath() const
{
    return selected ? GetSelectedItem()->GetPath() : GetRootPath();
}

YString YDirectoryTreeControl::GetSelectedRelativePath() const
{
    return selected ? GetSelectedItem()->GetRelativePath() : YString();
}

void YDirectoryTreeControl::UnloadChildren(YDirectoryTreeDynamic& node)
{
    const YWindowLock lock(*this);
    ClearChildren(node);
    node.ForgetProbe();
    Actualise();
}
