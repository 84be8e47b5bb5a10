/*
 * Shows contents as equal cells along one axis and keeps one of them selected, by click, arrow
 * key, bound variable or stored state. These all go through SetSelectedSource, which limits the
 * index to the items, hands it to the value and repaints. If the items are the states of a value,
 * agreedIndex remembers where both sides last matched, which lets Actualise find out which of them
 * moved. Painting and hit testing share GetItemRect, so what is seen is what is hit.
 */
#include "gui/widgets/YSelector.h"

#include "gfx/Shading.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "values/ValueStates.h"

namespace {

// The selected cell has the highlight colour, all else the shape colour.
constexpr uint8_t kTintAlpha = 15;
constexpr uint8_t kHotAlpha = 30;
constexpr uint8_t kSelectedAlpha = 90;
constexpr int32_t kCornerRadius = 4; // as buttons have

constexpr YSize kCellPadding{2, 2}; // both sides together

} // namespace

YSelector::YSelector(YControl* parent, const YString& name, YValueHolder shown)
    : YControl(parent, name)
{
    controlType = YControlType::NoBackground;
    hotTracking = true;
    SetValue(std::move(shown));
}

// ---- Items and selection

void YSelector::SetValue(YValueHolder shown)
{
    const YWindowLock lock(*this);
    // If there is no value, the list stays empty for AddItem to fill. The stored index is left
    // alone and merely reads as 0 until there are enough items for it.
    items.clear();
    value = std::move(shown);
    if (const YValue* const states = value.Get()) {
        for (int32_t state = 0; state < states->GetStateCount(); ++state) {
            AddItem(states->GetStateText(state));
        }
        // Has to wait until all items are there, since the index is limited to their count.
        FollowValue();
    }
    Invalidate();
}

void YSelector::AddItem(YContentRef content)
{
    const YWindowLock lock(*this);
    content.MakeWritable().alignment = YAlignment::Center;
    items.push_back(std::move(content));
}

void YSelector::AddItem(const YString& text) { AddItem(YContentData::CreateWithText(text)); }

void YSelector::SetSelectedSource(const YValueStorage<int32_t>& source, YNotify notify)
{
    const YWindowLock lock(*this);
    // An index out of range is limited and not refused: of three items, 7 selects the last and -1
    // the first. The arrow keys rely on that at both ends.
    if (!selected.Bind(source, GetItemCount())) {
        return;
    }
    // Comes before the notification, so that a handler finds the value already in its new state.
    PassToValue();
    Repaint();
    if (notify == YNotify::Yes) {
        PostChange();
    }
}

// Whichever of the two was changed from outside leads.
void YSelector::Actualise()
{
    const YWindowLock lock(*this);
    if (value.Get()) {
        // With agreedIndex 1 and a bound variable that now says 2, the value is set to 2. If the
        // variable still says 1, the selection takes the value's state. When both have changed,
        // the selection wins.
        GetSelected() != agreedIndex ? PassToValue() : FollowValue();
    }
    Repaint();
}

void YSelector::FollowValue()
{
    if (const int32_t state = GetPresentState(*value.Get()); state != GetSelected()) {
        selected.Bind(state, GetItemCount());
    }
    // Read back and not copied from the state, because the selection may have been limited.
    agreedIndex = GetSelected();
}

void YSelector::PassToValue()
{
    agreedIndex = GetSelected();
    if (value.Get()) {
        value.Get()->SetState(agreedIndex);
    }
}

// ---- Geometry

// What the division leaves goes to the last cells, a pixel each.
YRect YSelector::GetItemRect(int32_t index) const
{
    const int32_t count = GetItemCount();
    if (index < 0 || index >= count) {
        return {};
    }
    const int32_t length = std::max(0, LengthOf(innerRect, axis));
    // For 103 pixels and 4 cells the quotient is 25 and the remainder 3, so cells start at 0, 25,
    // 51 and 77 and the last one ends before 103. The widths are 25, 26, 26 and 26.
    const auto startOf = [&](int32_t cell) {
        return StartOf(innerRect, axis) + cell * (length / count)
            + std::max(0, cell - count + length % count);
    };
    YRect cell = innerRect;
    StartOf(cell, axis) = startOf(index);
    // Rectangles include their last pixel, so a cell ends one before the next one starts.
    EndOf(cell, axis) = startOf(index + 1) - 1;
    return cell;
}

int32_t YSelector::ItemAtPoint(YPoint point) const
{
    for (int32_t index = 0; index < GetItemCount(); ++index) {
        if (GetItemRect(index).Contains(point)) {
            return index;
        }
    }
    return -1;
}

void YSelector::UpdateWindowRect()
{
    // A bound variable or a value may have changed since the last layout, so both are compared
    // again here.
    Actualise();
    YControl::UpdateWindowRect();
}

YSize YSelector::GetMinimalContentSize()
{
    YDrawerUsingStyle drawer(*this);
    YSize cell;
    for (const YContentRef& item : items) {
        // The largest width and the largest height may come from different items. Contents of 30 x
        // 14 and 50 x 12 make a cell of 50 x 14, with padding 52 x 16, and a row of two asks for
        // 104 x 16.
        cell = Larger(cell, YContentPainter(*item, drawer).ComputeSize());
    }
    YSize all = cell + kCellPadding;
    Along(all, axis) *= GetItemCount();
    return all;
}

// ---- Painting

void YSelector::Paint(YDrawer& drawer)
{
    if (alwaysTinted || GetVisualState().focused) {
        drawer.FillRoundRectangle(innerRect, kCornerRadius,
            ScaleAlpha(GetColor(YStdColor::Shape), kTintAlpha), YColorOp::Alphablend);
    }
    for (int32_t index = 0; index < GetItemCount(); ++index) {
        PaintItem(drawer, index);
    }
}

void YSelector::PaintItem(YDrawer& drawer, int32_t index)
{
    const YRect cell = GetItemRect(index);
    const bool isSelected = index == GetSelected();
    const YColor color = GetColor(isSelected ? YStdColor::Highlight : YStdColor::Shape);
    // Selection outranks hovering: a cell that is both gets one fill, in the stronger alpha. The
    // fill goes first, so that the content lies on top of it.
    if (isSelected || index == hotIndex) {
        drawer.FillRoundRectangle(cell, kCornerRadius,
            ScaleAlpha(color, isSelected ? kSelectedAlpha : kHotAlpha), YColorOp::Alphablend);
    }
    YContentPainter(*items[index], drawer).Draw(cell);
}

// ---- Input

bool YSelector::HandleEvent(const YSystemEvent& event)
{
    switch (event.type) {
    case YEventType::LeftDown:
    case YEventType::MouseMove:
        // Done for a press too, because the selection below uses hotIndex and a press need not
        // follow a move. A press beside all cells gives -1 and selects nothing.
        SetHotIndex(ItemAtPoint(YPoint{event.x, event.y} - windowPosition));
        if (event.type == YEventType::LeftDown && hotIndex >= 0) {
            SetSelectedSource(hotIndex, YNotify::Yes);
        }
        return true;
    case YEventType::MouseLeave: SetHotIndex(-1); return true;
    case YEventType::KeyDown:
    case YEventType::KeyUp:
        // Other keys go on to the base class. For the two arrows the release is consumed as well,
        // though only the press moves the selection.
        if (event.key != YKeyCode::Left && event.key != YKeyCode::Right) {
            break;
        }
        if (event.type == YEventType::KeyDown) {
            SetSelectedSource(GetSelected() + (event.key == YKeyCode::Left ? -1 : 1), YNotify::Yes);
        }
        return true;
    default: break;
    }
    return YControl::HandleEvent(event);
}

void YSelector::SetHotIndex(int32_t index)
{
    const YWindowLock lock(*this);
    if (std::exchange(hotIndex, index) != index) {
        Repaint();
    }
}

YStdCursor YSelector::NonClientHitTest(YPoint, YCursor*&) { return YStdCursor::Link; }

// ---- State

bool YSelector::StoreState(YXMLItem& item)
{
    YControl::StoreState(item);
    item.SetIntAttribute("selected", GetSelected());
    return true;
}

void YSelector::LoadState(YXMLItem& item)
{
    YControl::LoadState(item);
    // Add the items before loading, or the stored index is limited to 0. This passes the index to
    // the value but notifies nobody.
    SetSelectedSource(FindIntAttribute(item, "selected").value_or(GetSelected()));
}
