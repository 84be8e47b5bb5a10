#include "values/YTreeNode.h"

#include "core/text/TextComparison.h"

bool YTreeNode::LiesBelow(const YTreeNode& ancestor) const
{
    const YTreeNode* above = parent;
    while (above && above != &ancestor) {
        above = above->parent;
    }
    return above != nullptr;
}

const YList<YTreeNode>& YTreeNode::GetChildren()
{
    if (!std::exchange(childrenListed, true)) {
        LoadChildren();
    }
    return children;
}

YTreeNode* YTreeNode::FindChild(const YString& text)
{
    YTreeNode* alike = nullptr;
    for (YTreeNode* child : GetChildren()) {
        const YString childText = child->GetText();
        if (childText == text) {
            return child;
        }
        if (!alike && CompareNoCase(childText, text) == 0) {
            alike = child;
        }
    }
    return alike;
}

void YTreeNode::DeleteChild(const YTreeNode& child)
{
    YTreeNode* const before = child.previous;
    YTreeNode* const after = child.next;
    children.RemoveAt(static_cast<int32_t>(std::ranges::find(children, &child) - children.begin()));
    if (before) {
        before->next = after;
    }
    if (after) {
        after->previous = before;
    }
}

void YTreeNode::DeleteChildren()
{
    children.Clear();
    childrenListed = !listsOnDemand;
}

YTreeNode& YTreeNode::Append(std::unique_ptr<YTreeNode> child)
{
    YTreeNode* const last = children.IsEmpty() ? nullptr : children[children.GetCount() - 1];
    YTreeNode& added = *children.Add(std::move(child));
    added.parent = this;
    added.depth = depth + 1;
    added.previous = last;
    if (last) {
        last->next = &added;
    }
    return added;
}

void YTreeNode::ListOnDemand()
{
    listsOnDemand = true;
    childrenListed = false;
    open = false;
}
