#include "core/text/Translation.h"
#include "gui/lists/YListBoxBase.h"
#include "gui/lists/YListBoxItem.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/ControlParts.h"
#include "io/xml/YXMLItem.h"

// ---- Selection and checks

void YListBoxBase::SetSelected(int32_t index, YNotify notify)
{
    const YWindowLock lock(*this);
    if (!IsValidIndex(index) || index == currentIndex) {
        return;
    }
    SetCurrentIndex(index);
    anchorIndex = index;
    EnsureVisible(index);
    PostSelectionChange(notify);
}

void YListBoxBase::SetCurrentIndex(int32_t index)
{
    InvalidateItem(std::exchange(currentIndex, index));
    InvalidateItem(index);
}

void YListBoxBase::PostSelectionChange(YNotify notify)
{
    if (notify == YNotify::Yes) {
        OnSelectionChange.Post({this});
    }
}

int32_t YListBoxBase::GetFirstSelected() const
{
    const YWindowLock lock(*this, YAccess::Read);
    for (int32_t index = 0; index < GetItemCount(); ++index) {
        if (GetRow(index).selected) {
            return index;
        }
    }
    return -1;
}

void YListBoxBase::SetItemSelected(int32_t index, bool isSelected, YNotify notify)
{
    const YWindowLock lock(*this);
    if (multiSelect && IsValidIndex(index)
        && std::exchange(GetRow(index).selected, isSelected) != isSelected) {
        InvalidateItem(index);
        PostSelectionChange(notify);
    }
}

void YListBoxBase::SelectAll(bool isSelected, YNotify notify)
{
    const YWindowLock lock(*this);
    if (!multiSelect) {
        return;
    }
    for (int32_t index = 0, count = GetItemCount(); index < count; ++index) {
        GetRow(index).selected = isSelected;
    }
    Repaint();
    PostSelectionChange(notify);
}

void YListBoxBase::SetCheckOfSelectedItems(YCheckBoxState state, YNotify notify)
{
    const YWindowLock lock(*this);
    for (int32_t index = 0; multiSelect && index < GetItemCount(); ++index) {
        if (GetRow(index).selected && GetRow(index).enabled) {
            SetItemCheck(index, state, notify);
        }
    }
}

void YListBoxBase::SetItemCheck(int32_t index, YCheckBoxState state, YNotify notify)
{
    const YWindowLock lock(*this);
    if (!IsValidIndex(index) || GetRow(index).GetCheck() == state) {
        return;
    }
    GetRow(index).SetCheck(state);
    InvalidateItem(index);
    if (notify == YNotify::Yes) {
        PostCheckChange(index);
    }
}

void YListBoxBase::ToggleItemCheck(int32_t index, YNotify notify)
{
    const YWindowLock lock(*this);
    if (!IsValidIndex(index)) {
        return;
    }
    const YListBoxItemBaseWithFeatures& row = GetRow(index);
    const auto opposite = row.GetCheck() == YCheckBoxState::Off ? YCheckBoxState::On : YCheckBoxState::Off;
    if (multiSelect && row.selected) {
        SetCheckOfSelectedItems(opposite, notify);
    } else if (row.enabled) {
        SetItemCheck(index, opposite, notify);
    }
}

void YListBoxBase::OnItemClick(const YSystemEvent& event, int32_t index)
{
    const YWindowLock lock(*this);
    if (event.type == YEventType::LeftUp || !IsValidIndex(index)) {
        return;
    }
    if (!multiSelect) {
        return SetSelected(index, YNotify::Yes);
    }

    // A click on the current row keeps the others, so that they can be dragged together.
    if (index != currentIndex && !event.IsHeld(YKey::Ctrl)) {
        SelectAll(false);
    }
    if (event.IsHeld(YKey::Shift)) {
        for (int32_t row = std::min(index, anchorIndex); row <= std::max(index, anchorIndex); ++row) {
            SetItemSelected(row, true);
        }
        SetCurrentIndex(index);
    } else if (event.IsHeld(YKey::Ctrl) || index != currentIndex) {
        SetItemSelected(index, !GetRow(index).selected);
        SetSelected(index);
    }
    PostSelectionChange(YNotify::Yes);
}

// ---- The mouse

bool YListBoxBase::HandleEvent(const YSystemEvent& event)
{
    if (event.type == YEventType::LeftUp || event.type == YEventType::MouseLeave
        || event.type == YEventType::Hidden) {
        EndRowDrag();
    }
    if (GetItemCount() == 0) {
        return YControl::HandleEvent(event);
    }
    switch (event.type) {
    case YEventType::LeftDown: HandlePress(event); return true;
    case YEventType::MouseMove:
        if (selectOnMove) {
            HandlePress(event);
        } else if (rowDrag) {
            DragRowsTo(ItemFromPoint(PointOf(event) - windowPosition));
        }
        return true;
    case YEventType::LeftUp: return HandleRelease(event) || YControl::HandleEvent(event);
    case YEventType::MouseWheel: HandleWheel(event); return true;
    case YEventType::KeyDown:
    case YEventType::KeyUp: return HandleKey(event) || YControl::HandleEvent(event);
    default: return YControl::HandleEvent(event);
    }
}

void YListBoxBase::HandlePress(const YSystemEvent& event)
{
    const YPoint point = PointOf(event) - windowPosition;
    if (!innerRect.Contains(point)) {
        return;
    }
    const int32_t index = ItemFromPoint(point);
    if (event.type == YEventType::LeftDown && GetCheckBoxRect(index).Contains(point)) {
        ToggleItemCheck(index, YNotify::Yes);
    } else if (!skipDisabledItems || GetRow(index).enabled) {
        if (itemMovable && !selectOnMove) {
            rowDrag = RowDrag{};
        }
        OnItemClick(event, index);
    }
}

bool YListBoxBase::HandleRelease(const YSystemEvent& event)
{
    const YPoint point = PointOf(event) - windowPosition;
    if (!innerRect.Contains(point)) {
        return false;
    }
    if (ItemFromPoint(point) == currentIndex) {
        OnItemClick(event, currentIndex);
    }
    return true;
}

void YListBoxBase::HandleWheel(const YSystemEvent& event)
{
    if (scrollBar.IsShown()) {
        scrollBar.HandleEvent(event);
        if (selectOnMove) {
            OnScrollBarChange(); // at once, for another row has come under the pointer
            HandlePress(event);
        }
    } else if (!selectOnMove) {
        OnItemClick(event, currentIndex - GetWheelSteps(event) * GetLineStep());
    }
}

void YListBoxBase::DragRowsTo(int32_t index)
{
    const YWindowLock lock(*this);
    if (index == currentIndex || !IsValidIndex(currentIndex)) {
        return;
    }
    multiSelect ? MoveSelectedRows(index - currentIndex) : MoveRow(currentIndex, index);
    currentIndex = anchorIndex = index;
    rowDrag->hasMoved = true;
    UpdateVisibleItems(); // measured rows take their heights along
    EnsureVisible(index);
    Repaint();
    OnItemsMove.Post({this});
}

// They keep their order, and close up at the end of the list. The foremost moves first.
void YListBoxBase::MoveSelectedRows(int32_t distance)
{
    const int32_t step = distance < 0 ? 1 : -1;
    int32_t target = distance < 0 ? 0 : GetItemCount() - 1;
    for (int32_t index = target; IsValidIndex(index); index += step) {
        if (GetRow(index).selected) {
            target = distance < 0 ? std::max(target, index + distance) : std::min(target, index + distance);
            MoveRow(index, target);
            target += step;
        }
    }
}

void YListBoxBase::EndRowDrag()
{
    if (const std::optional<RowDrag> ended = std::exchange(rowDrag, std::nullopt); ended && ended->hasMoved) {
        OnItemsMoveEnd.Post({this});
    }
}

// ---- The keyboard. The release of a key is taken like its press.

bool YListBoxBase::HandleKey(const YSystemEvent& event)
{
    const bool isDown = event.type == YEventType::KeyDown;
    if (event.key == YKeyCode::Enter) {
        return HandleEnter(isDown);
    }
    if (event.key == YKeyCode::Space && ShowsCheckBox(currentIndex)) {
        if (isDown) {
            ToggleItemCheck(currentIndex, YNotify::Yes);
        }
        return true;
    }
    if (isDown && multiSelect && event.key == KeyCodeOf('A') && event.IsHeld(YKey::Ctrl)) {
        SelectAll(true, YNotify::Yes);
        return true;
    }
    const std::optional<int32_t> target = FindKeyTarget(event.key);
    if (target && isDown) {
        OnItemClick(event, *target);
    }
    return target.has_value();
}

bool YListBoxBase::HandleEnter(bool isDown)
{
    if (!multiSelect && !ShowsCheckBox(currentIndex)) {
        return isDown ? OnEnterKey.Post({this}) : OnEnterKey.IsHeard({this});
    }
    if (isDown && !multiSelect) {
        ToggleItemCheck(currentIndex, YNotify::Yes);
    } else if (isDown && IsValidIndex(currentIndex)) {
        SetItemSelected(currentIndex, !GetRow(currentIndex).selected, YNotify::Yes);
    }
    return true;
}

// The row may lie beyond either end. Nothing for a key that does not move.
std::optional<int32_t> YListBoxBase::FindKeyTarget(YKeyCode key) const
{
    switch (key) {
    case YKeyCode::Up: return currentIndex - GetLineStep();
    case YKeyCode::Down: return currentIndex + GetLineStep();
    case YKeyCode::Left: return FindRowBeside(-1);
    case YKeyCode::Right: return FindRowBeside(1);
    case YKeyCode::PageUp: return std::max(currentIndex - visibleCount, 0);
    case YKeyCode::PageDown: return std::min(currentIndex + visibleCount, GetItemCount() - 1);
    case YKeyCode::Home: return 0;
    case YKeyCode::End: return GetItemCount() - 1;
    default: return std::nullopt;
    }
}

// Of the current row, with -1 for the left and 1 for the right. From an outer column of measured rows the way
// leads to that end of the view.
int32_t YListBoxBase::FindRowBeside(int32_t direction) const
{
    if (GetColumnCount() == 1) {
        return -1;
    }
    if (HasFixedHeight()) {
        return currentIndex + direction;
    }
    const YRect row = GetItemRect(currentIndex);
    const YRect beside = row.MovedBy({direction * GetColumnWidth(), 0});
    if (row.IsEmpty() || beside.left < innerRect.left) {
        return firstVisible;
    }
    return beside.right > innerRect.right ? firstVisible + visibleCount - 1
                                          : ItemFromPoint({beside.left, beside.top});
}

// ---- Help

void YListBoxBase::CollectHelp(YXMLItem& item)
{
    const std::pair<bool, const char*> lines[] = {
        {true,
            "<control>Left mouse button</control> selects an item. If you click on a check-box, the item "
            "will be checked/unchecked."},
        {itemMovable,
            "<control>Left mouse button drag</control> changes the order of items by moving selected "
            "item(s)."},
        {true, "<control>Mouse-wheel</control> scrolls the view."},
        {true,
            "<control>Arrow keys</control>, <control>page-up</control> and <control>page-down</control> move "
            "the selection."},
        {itemChecks, "<control>Space</control> checks or unchecks selected item(s)."},
        {true,
            "<control>Home</control> key selects the first item, <control>End</control> selects the last "
            "one."},
        {multiSelect, "<control>Click with Ctrl</control> switches items selection state."},
        {multiSelect,
            "<control>Click with Shift</control> selects all items from the clicked one to the selected "
            "one."},
    };
    YControl::CollectHelp(item);
    item.SetAttribute("controlname", TranslateText(multiSelect ? "Multi-selection listbox" : "Listbox"));
    for (const auto& [applies, text] : lines) {
        if (applies) {
            item.AddSubItem("controlitem").SetText(TranslateText(text));
        }
    }
}
