/*
 * Reads a tree's settings from XML, and stores and restores which nodes are open, checked,
 * selected and at the top. Storing recurses through the nodes and keeps only branches with
 * something to remember, and each function reports whether it stored anything. Loading first
 * clears the state of the whole tree, then finds the nodes again by their texts and skips those
 * that are gone. The node pointers have to be set anew after the clearing.
 */
#include "gui/lists/CheckStates.h"
#include "gui/trees/YTreeControlBase.h"
#include "gui/window/XMLAttributes.h"

// The description of a tree, and what it stores for the next time. Nodes go by their texts: those that are
// open or checked in nested "item" elements, the selection and the top row each as a flat list of them.

namespace {

// From below the root down to the node. Whether there was any step.
bool StoreSteps(const YTreeNode& node, YXMLItem& path)
{
    if (!node.GetParent()) {
        return false;
    }
    // The steps above are added before the node's own, so the list reads from the top down, as
    // FindPath walks it.
    const bool hasStepsAbove = StoreSteps(*node.GetParent(), path);
    const YString text = node.GetText();
    if (!text.IsEmpty()) {
        path.AddSubItem("item").SetAttribute("id", text);
    }
    return hasStepsAbove || !text.IsEmpty();
}

bool StorePath(YXMLItem& item, const char* name, const YTreeNode* node)
{
    // For the root this adds an element without steps and returns false; FindPath reads such an
    // element as the root again.
    return node && StoreSteps(*node, item.AddSubItem(name));
}

YTreeNode* FindStoredChild(YTreeNode& node, const YXMLItem& item)
{
    const YString id = item.GetAttribute("id");
    return id.IsEmpty() ? nullptr : node.FindChild(id);
}

// The deepest node on the path that is still there.
YTreeNode& FindPath(YTreeNode& root, const YXMLItem* path)
{
    // For the stored steps a, b, c, with b no longer there, the result is a. Without a path, or if
    // the first step fails, it is the root.
    YTreeNode* node = &root;
    if (path) {
        for (YXMLItemIterator steps(*path, "item"); const YXMLItem* step = steps.Next();) {
            YTreeNode* child = FindStoredChild(*node, *step);
            if (!child) {
                break;
            }
            node = child;
        }
    }
    return *node;
}

} // namespace

void YTreeControlBase::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    ReadAttribute(item, "showroot", showRoot);
    ReadAttribute(item, "itemchecks", itemChecks);
    ReadAttribute(item, "minvisiblerows", minVisibleRows);
    // The height goes through its setter, and only if the attribute is present.
    if (const std::optional<int32_t> height = FindIntAttribute(item, "itemheight")) {
        SetItemHeight(*height);
    }
}

bool YTreeControlBase::StoreState(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    item.Clear();
    bool stored = YControl::StoreState(item);
    stored |= StorePath(item, "selected", selected);
    stored |= StorePath(item, "firstvisible", GetFirstVisibleItem());
    if (rootItem) {
        // A root that is not shown has to count as open. Otherwise, in a tree without item checks,
        // StoreItemState would stop at it and leave out everything below.
        rootItem->open |= !showRoot;
        stored |= StoreItemState(*rootItem, item);
    }
    return stored;
}

// Writes the node's state into the item and recurses. With item checks, a closed and unchecked
// node above a checked one gets neither attribute, yet returns true and so keeps its element,
// since the way to the checked node leads through it.
bool YTreeControlBase::StoreItemState(const YTreeNode& node, YXMLItem& item) const
{
    const bool isChecked = itemChecks && node.checkState != YCheckBoxState::Off;
    if (isChecked) {
        item.SetIntAttribute("check", 1);
    }
    if (node.open) {
        // Without item checks, nothing below a closed node is stored, not even which nodes there
        // were open. With them the walk goes on, as checked nodes may lie under closed ones.
        item.SetIntAttribute("open", 1);
    } else if (!itemChecks) {
        return false;
    }

    bool stored = isChecked || node.open;
    for (const YTreeNode* child : node.GetListedChildren()) {
        const YString text = child->GetText();
        if (text.IsEmpty()) {
            continue;
        }
        YXMLItem& childItem = item.AddSubItem("item");
        if (StoreItemState(*child, childItem)) {
            childItem.SetAttribute("id", text);
            stored = true;
        } else {
            // The element had to exist before the recursion could fill it, so one that turns out
            // to hold nothing is taken out again.
            YXMLItem::Delete(&childItem);
        }
    }
    return stored;
}

void YTreeControlBase::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    YControl::LoadState(item);
    if (!rootItem) {
        return;
    }
    // With the selection reset, SetSelectedItem below posts OnSelect even if it finds the node
    // that was selected before.
    selected = firstVisible = nullptr;
    // LoadItemState visits only the nodes that have an element, so the others would keep their old
    // state without this.
    ClearItemStates(*rootItem);
    LoadItemState(*rootItem, item);
    SetSelectedItem(&FindPath(*rootItem, item.FindSubItem("selected")), YNotify::Yes);

    const YXMLItem* topRow = item.FindSubItem("firstvisible");
    firstVisible = &FindPath(*rootItem, topRow);
    // Tells a stored top row from the root that FindPath falls back on when there is none.
    topRowRestored = topRow != nullptr;
    if (AreUpdatesEnabled()) {
        Actualise();
    }
}

void YTreeControlBase::ClearItemStates(YTreeNode& node)
{
    node.checkState = YCheckBoxState::Off;
    SetItemOpen(node, false);
    for (YTreeNode* child : node.GetListedChildren()) {
        ClearItemStates(*child);
    }
}

void YTreeControlBase::LoadItemState(YTreeNode& node, const YXMLItem& item)
{
    if (itemChecks) {
        node.checkState = ReadCheckState(item);
    }
    // A missing attribute means closed, which matches StoreItemState, where only open nodes get
    // one.
    SetItemOpen(node, FindIntAttribute(item, "open").value_or(0) != 0);
    for (YXMLItemIterator items(item, "item"); const YXMLItem* childItem = items.Next();) {
        // An element whose node is gone is passed over together with all that is nested in it.
        if (YTreeNode* child = FindStoredChild(node, *childItem)) {
            LoadItemState(*child, *childItem);
        }
    }
}
