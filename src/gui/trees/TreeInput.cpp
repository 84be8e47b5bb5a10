/*
 * Turns mouse and key events into changes of a tree's selection, check marks and open nodes.
 * HandleEvent takes the lock and passes each event to the handler for presses, the wheel or keys;
 * what those do not handle goes on to YControl. The handlers end in SetSelectedItem, ToggleCheck
 * or ToggleOpen, which change the state and post the matching event. These take the lock
 * themselves too, so they can also be called from elsewhere.
 */
#include "core/text/Translation.h"
#include "gui/trees/YTreeControlBase.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/YSystemEvent.h"
#include "io/xml/YXMLItem.h"

// Selecting, checking and opening the nodes of a tree, by the mouse and by the keys.

void YTreeControlBase::SetSelectedItem(YTreeNode* node, YNotify notify)
{
    const YWindowLock lock(*this);
    // Selecting the same node again neither redraws nor posts OnSelect. PressKey and LoadState
    // work around this where they need the event.
    if (node == selected) {
        return;
    }
    InvalidateItem(std::exchange(selected, node));
    InvalidateItem(selected);
    if (notify == YNotify::Yes) {
        OnSelect.Post({this});
    }
}

void YTreeControlBase::ToggleCheck(YTreeNode& node)
{
    const YWindowLock lock(*this);
    if (!node.enabled) {
        return;
    }
    // Whatever state is not Off turns to Off, so it takes a second toggle to reach On from a state
    // between the two.
    node.checkState = node.checkState == YCheckBoxState::Off ? YCheckBoxState::On : YCheckBoxState::Off;
    InvalidateItem(&node);
    OnItemCheck.Post({this, &node});
}

void YTreeControlBase::ToggleOpen(YTreeNode& node)
{
    const YWindowLock lock(*this);
    if (!node.HasChildren()) {
        return;
    }
    // Closing the node would hide a selection below it, so the node takes it over. This is set
    // directly and posts no OnSelect; listeners get OnItemOpen alone.
    if (node.open && selected && selected->LiesBelow(node)) {
        selected = &node;
    }
    SetItemOpen(node, !node.open);
    if (node.open) {
        // As many of the new rows as fit come into view, and the node stays there.
        if (const YList<YTreeNode>& shown = node.GetChildren(); !shown.IsEmpty()) {
            EnsureVisible(shown[shown.GetCount() - 1]);
        }
        EnsureVisible(&node);
    }
    Actualise();
    OnItemOpen.Post({this, &node});
}

bool YTreeControlBase::HandleEvent(const YSystemEvent& event)
{
    bool isHandled = false;
    // Without a root there are no rows to act on, and the event goes straight to YControl.
    if (rootItem) {
        const YWindowLock lock(*this);
        switch (event.type) {
        case YEventType::LeftDown:
        case YEventType::LeftDoubleClick: isHandled = HandlePress(event); break;
        case YEventType::MouseWheel: isHandled = HandleWheel(event); break;
        case YEventType::KeyDown:
        case YEventType::KeyUp: isHandled = HandleKey(event); break;
        default: break;
        }
    }
    return isHandled || YControl::HandleEvent(event);
}

// ---- The mouse

// Check box and expander take the whole height of their row, and one pixel more at their right.
YTreeControlBase::Hit YTreeControlBase::HitTest(YPoint point)
{
    YTreeNode* node = innerRect.Contains(point) ? GetItemAt(point.y) : nullptr;
    if (!node) {
        return {};
    }
    // Only the horizontal position is tested, because point.y has already chosen the row.
    const auto isHit = [&](const YRect& part) {
        return !part.IsEmpty() && point.x >= part.left && point.x <= part.right + 1;
    };
    const YRect row = GetItemRect(node);
    if (isHit(GetCheckBoxRect(*node, row))) {
        return {Part::CheckBox, node};
    }
    // The check box was tested first and wins where the two meet. A node without children has
    // nothing to open, so a press in its expander column counts as one on the row and selects it.
    return {isHit(GetExpanderColumn(*node, row)) && node->HasChildren() ? Part::Expander : Part::Row, node};
}

YStdCursor YTreeControlBase::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    const YWindowLock lock(*this, YAccess::Read);
    const Part part = HitTest(point).part;
    return part == Part::CheckBox || part == Part::Expander ? YStdCursor::Link
                                                            : YControl::NonClientHitTest(point, ownCursor);
}

bool YTreeControlBase::HandlePress(const YSystemEvent& event)
{
    // The event's position is made relative to this window, as HitTest expects.
    const YPoint point = YPoint{event.x, event.y} - windowPosition;
    // Double clicks come here as well as single presses, so one on a check box or an expander
    // toggles it like any other press. On a row it selects the node and then opens or closes it.
    switch (const auto [part, node] = HitTest(point); part) {
    case Part::None: break;
    case Part::CheckBox: ToggleCheck(*node); break;
    case Part::Expander: ToggleOpen(*node); break;
    case Part::Row:
        SetSelectedItem(node, YNotify::Yes);
        if (event.IsDoubleClick()) {
            ToggleOpen(*node);
        }
    }
    // A press on the empty space below the rows changes nothing but still counts as handled; one
    // outside the inner rectangle is left to YControl.
    return innerRect.Contains(point);
}

bool YTreeControlBase::HandleWheel(const YSystemEvent& event)
{
    // With a scroll bar the wheel scrolls and the selection stays. Without one it moves the
    // selection by a single row whatever the size of the delta, downwards for a negative one.
    if (scrollBar.IsShown()) {
        scrollBar.HandleEvent(event);
    } else if (event.wheelDelta != 0) {
        MoveSelection(event.wheelDelta < 0 ? 1 : -1, YNotify::Yes);
    }
    return true;
}

// ---- The keys

bool YTreeControlBase::HandleKey(const YSystemEvent& event)
{
    using enum YKeyCode;
    constexpr YKeyCode kOwnKeys[] = {Enter, Space, PageUp, PageDown, End, Home, Up, Down};
    if (std::ranges::count(kOwnKeys, event.key) == 0) {
        return false;
    }
    // The release of one of these keys is handled too, without any effect, so that YControl sees
    // neither half of the stroke.
    if (event.type == YEventType::KeyDown) {
        PressKey(event.key);
    }
    return true;
}

void YTreeControlBase::PressKey(YKeyCode key)
{
    using enum YKeyCode;
    // Home and End do not start from the selection, so they come before the test for one and work
    // without it.
    if (key == Home || key == End) {
        SetSelectedItem(key == Home ? GetFirstItem() : GetLastVisibleItem(), YNotify::Yes);
        return SetFirstVisibleItem(selected);
    }
    if (!selected) {
        return;
    }
    if (key == Up || key == Down) {
        MoveSelection(key == Up ? -1 : 1, YNotify::Yes);
    } else if (key == PageUp || key == PageDown) {
        // The move itself stays silent, so that a page step posts OnSelect exactly once. On the
        // last row, Down posts nothing but PageDown does.
        MoveSelection(key == PageUp ? -CountFullRows() : CountFullRows(), YNotify::No);
        OnSelect.Post({this}); // also when it stays
    } else if (key == Space && itemChecks && selected->hasCheckBox) {
        ToggleCheck(*selected);
    } else {
        // Enter arrives here, and so does Space when the tree has no item checks or the node has
        // no check box.
        ToggleOpen(*selected);
    }
}

// It stops at the ends.
void YTreeControlBase::MoveSelection(int32_t rows, YNotify notify)
{
    YTreeNode* reached = selected;
    // Walks one visible row at a time. With rows = -5 and only two rows above, it takes two steps
    // and stays on the first.
    for (int32_t left = std::abs(rows); reached && left > 0; --left) {
        YTreeNode* neighbour = rows < 0 ? GetPreviousVisibleItem(*reached) : GetNextVisibleItem(*reached);
        if (!neighbour) {
            break;
        }
        reached = neighbour;
    }
    SetSelectedItem(reached, notify);

    // Going up to a hidden root passes the first row.
    EnsureVisible(HasRow(reached) ? reached : GetFirstItem());
}

void YTreeControlBase::CollectHelp(YXMLItem& item)
{
    constexpr const char* kLines[] = {
        "<control>Left mouse button</control> selects an item. If you click on a check-box, the item will be "
        "checked/unchecked.",
        "<control>Mouse-wheel</control>, <control>up</control> and <control>down</control> arrow keys, "
        "<control>page-up</control> and <control>page-down</control> move the selection.",
        "<control>Enter</control> opens/closes selected item.",
        "<control>Space</control> checks or unchecks selected item.",
        "<control>Home</control> key selects the topmost item, <control>End</control> selects the last one.",
    };
    YControl::CollectHelp(item);
    // Set after the call of the base class, so that this name is the one that stands.
    item.SetAttribute("controlname", TranslateText("Tree-control"));
    for (const char* line : kLines) {
        item.AddSubItem("controlitem").SetText(TranslateText(line));
    }
}
