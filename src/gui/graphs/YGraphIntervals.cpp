/*
 * Draws a row of intervals as a graph layer and turns the mouse into changes of their borders,
 * values and selection. HandleEvent first drops a drag whose target is gone; a press then asks
 * HitTest what lies there and may start a drag, moves go to DragTo or DragPairTo, and a release
 * without a drag goes to Click. Changes are written straight into the borrowed values and posted
 * as events. Interval i lies between borders i - 1 and i. Hits depend on what UpdateMapping and
 * the last Paint left behind: pixel mappings, reach and button rectangles.
 */
#include "gui/graphs/YGraphIntervals.h"

#include "core/text/YFormatter.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/help/HelpTexts.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YStyle.h"
#include "values/YValue.h"
#include "values/YValueStorage.h"

#include <cmath>

namespace {

constexpr YColorOp kBlend = YColorOp::Alphablend;
constexpr int32_t kButtonSpace = 3;
constexpr double kBorderGap = 1e-5;

// In the style's units.
constexpr int32_t kReach = 4;
constexpr int32_t kBorderWidth = 2;

// What a pixel or a notch moves.
constexpr double kFineValueStep = 0.001;
constexpr double kFineBorderStep = 0.0002;
constexpr double kWheelStep = 0.01;

void MoveTo(YValue& value, double position) { value.SetNormalized(std::clamp(position, 0.0, 1.0)); }

void MoveBy(YValue& value, double distance) { MoveTo(value, value.GetNormalized() + distance); }

bool Has(YAlignment alignment, YAlignment side)
{
    return (static_cast<uint8_t>(alignment) & static_cast<uint8_t>(side)) != 0;
}

// Takes a box of that size from one end of the stack.
YRect TakeBox(YRect& stack, YSize size, YAlignment alignment)
{
    using enum YAlignment;
    // The offset within the spare room: of 30 spare pixels, 0 for the first side, 30 for the last
    // and 15 for neither.
    const auto place = [alignment](int32_t spare, YAlignment first, YAlignment last) {
        return Has(alignment, first) ? 0 : Has(alignment, last) ? spare : (spare + 1) / 2;
    };
    const YRect box = YRect{0, 0, size.x - 1, size.y - 1}.MovedTo(
        {stack.left + place(stack.GetWidth() - size.x, LeftCenter, RightCenter),
            stack.top + place(stack.GetHeight() - size.y, CenterTop, CenterBottom)});
    // Edges are inclusive, so a step of 3 leaves two free rows: after a box in rows 0 to 9 the
    // next starts at 12. Centred boxes use up the stack from below, like those at the bottom.
    if (Has(alignment, CenterTop)) {
        stack.top = box.bottom + kButtonSpace;
    } else {
        stack.bottom = box.top - kButtonSpace;
    }
    return box;
}

} // namespace

YGraphIntervals::IntervalButton::IntervalButton(
    bool* state, YContentRef off, YContentRef on, YAlignment alignment)
    : state(state)
    , offContent(std::move(off))
    , onContent(std::move(on))
    , alignment(alignment)
{
    // PaintButtons measures only offContent and draws either one in the same box, so both get the
    // same border and alignment.
    for (YContentData* content : {&offContent.MakeWritable(), &onContent.MakeWritable()}) {
        content->SetBorder(0, 0);
        content->alignment = YAlignment::Center;
    }
}

void YGraphIntervals::CollectHelp(YXMLItem& item)
{
    WriteBuiltInHelp(item, YHelpKind::IntervalGraph, {.deselectOnClick = deselectOnClick});
}

// ---- What lies where

void YGraphIntervals::UpdateMapping(YGraphEditor& editor)
{
    YGraphWithRanges::UpdateMapping(editor);
    // Until the first mapping reach is 0, and neither a value nor a pair handle can be grabbed.
    reach = editor.GetStyle().ScaleX(kReach);
}

double YGraphIntervals::GetBorderPixel(int32_t index) const
{
    return xMapping.ToPixel(index < 0 ? 0 : index < CountBorders() ? borders[index]->GetNormalized() : 1);
}

// Relies on the rising order: the first border not left of the reach decides. Where two are in
// reach the lower index wins: with a reach of 4 and borders at pixels 100 and 106, x = 104 finds
// the one at 100.
int32_t YGraphIntervals::FindBorderAt(int32_t x) const
{
    for (int32_t i = 0; i < CountBorders(); ++i) {
        if (const int32_t pixel = TruncatePixel(GetBorderPixel(i)); pixel >= x - reach) {
            return pixel <= x + reach ? i : kNone;
        }
    }
    return kNone;
}

// Counts the borders at or left of x, so a border's own pixel belongs to the interval on its
// right. Gives kNone if the list of intervals is too short for that index.
int32_t YGraphIntervals::FindIntervalAt(int32_t x) const
{
    int32_t index = 0;
    while (index < CountBorders() && GetBorderPixel(index) <= x) {
        ++index;
    }
    return index < std::ssize(intervals) ? index : kNone;
}

// Null covers an index out of range, kNone included, as well as an interval without a value.
YValue* YGraphIntervals::FindValue(int32_t interval) const
{
    return interval >= 0 && interval < std::ssize(intervals) ? intervals[interval].value : nullptr;
}

// The interval must exist; HitTest and Click rule out kNone first.
int32_t YGraphIntervals::FindButtonAt(int32_t interval, YPoint point) const
{
    const std::vector<IntervalButton>& buttons = intervals[interval].buttons;
    const auto found = std::ranges::find_if(
        buttons, [point](const IntervalButton& button) { return button.rect.Contains(point); });
    return found == buttons.end() ? kNone : static_cast<int32_t>(found - buttons.begin());
}

// Compares only the height, as the line runs across its whole interval.
bool YGraphIntervals::IsOnIntervalValue(int32_t interval, YPoint point) const
{
    const YValue* const value = FindValue(interval);
    return value && std::abs(yMapping.ToPixel(value->GetNormalized()) - point.y) < reach;
}

// Only an interval between two borders has a handle: with three borders, intervals 1 and 2.
bool YGraphIntervals::IsOnPairHandle(int32_t interval, YPoint point) const
{
    return interval >= 1 && interval < CountBorders()
        && std::abs(yMapping.ToPixel(handleLevel) - point.y) < reach
        && std::abs((GetBorderPixel(interval - 1) + GetBorderPixel(interval)) / 2 - point.x) < reach;
}

YGraphIntervals::Hit YGraphIntervals::HitTest(YPoint point) const
{
    const int32_t interval = FindIntervalAt(point.x);
    if (interval == kNone) {
        return {};
    }
    // Tested before the buttons and the value line, so that neither keeps a border close to it
    // from being grabbed.
    if (const int32_t border = FindBorderAt(point.x); border != kNone) {
        return {Hit::Border, border};
    }
    if (const int32_t button = FindButtonAt(interval, point); button != kNone) {
        return {Hit::Button, interval, button};
    }
    // The handle goes before the value line; a value at handleLevel can still be grabbed to the
    // left or right of the handle.
    return {IsOnPairHandle(interval, point)      ? Hit::PairHandle
            : IsOnIntervalValue(interval, point) ? Hit::ValueLine
                                                 : Hit::Background,
        interval};
}

// Where the left end leaves no room, the borders are pushed back from there.
void YGraphIntervals::KeepBordersOrdered(int32_t moved)
{
    const auto at = [this](int32_t index) { return borders[index]->GetNormalized(); };
    // Neighbours give way until one is already in order. With borders at 0.2 and 0.35, moving the
    // third to 0.3 sets the second to 0.29999 and leaves the first.
    int32_t next = moved + 1;
    for (int32_t i = moved - 1; i >= 0 && at(i) >= at(i + 1); --i) {
        // Less than one gap is left, so the next border would fall below 0. The second loop then
        // starts from here: of two borders at 0, the right one goes to 0.00001.
        if (at(i + 1) < kBorderGap) {
            next = i + 1;
            break;
        }
        borders[i]->SetNormalized(at(i + 1) - kBorderGap);
    }
    for (; next < CountBorders() && at(next - 1) >= at(next) && at(next - 1) + kBorderGap <= 1; ++next) {
        borders[next]->SetNormalized(at(next - 1) + kBorderGap);
    }
}

// ---- The mouse

bool YGraphIntervals::HandleEvent(YGraphEditor& editor, const YSystemEvent& event)
{
    // The owner may have refilled the lists since the last event. DragTo uses the dragged border
    // or value without a test of its own, so a drag that no longer fits has to end first.
    if (IsLeftDragLost(event) || !IsDraggedThere()) {
        EndDrag();
    }
    const YPoint point = editor.GetPoint(event);
    bool isTaken = true;
    switch (event.type) {
    case YEventType::LeftDown:
        isTaken = editor.innerRect.Contains(point) && Press(point);
        hasGrabbed = IsDragging();
        break;
    case YEventType::LeftUp: std::exchange(hasGrabbed, false) ? EndDrag() : Click(point); break;
    case YEventType::RightDown: break;
    case YEventType::RightUp: OnGraphRightClick.Post({this, point}); break;
    case YEventType::LeftDoubleClick: {
        const Hit hit = HitTest(point);
        // The kinds after Button carry an interval's index, not a border's. The height is tested
        // again because a handle may lie on the value line.
        isTaken =
            editor.innerRect.Contains(point) && hit.kind > Hit::Button && IsOnIntervalValue(hit.index, point);
        if (isTaken) {
            OnIntervalDoubleClick.Post({this, hit.index});
        }
        break;
    }
    case YEventType::MouseWheel: isTaken = TurnWheel(point, event.wheelDelta); break;
    case YEventType::MouseMove:
        DragTo(editor, point, event.IsHeld(YKey::Ctrl));
        isTaken = IsDragging();
        break;
    // Not taken, yet it reaches the repaint below, so that the text beside the pointer can go.
    case YEventType::MouseLeave: isTaken = false; break;
    default: return false;
    }
    editor.Repaint(); // at least the text beside the pointer may have changed
    return isTaken;
}

bool YGraphIntervals::Press(YPoint point)
{
    const Hit hit = HitTest(point);
    lastPoint = point;
    dragged = hit.index;
    switch (hit.kind) {
    case Hit::Nothing: return false;
    // Taken only if the release can select; Click does the work then, as it does for a button.
    case Hit::Background: return selectable;
    case Hit::Button: break;
    case Hit::Border: drag = Drag::Border; break;
    case Hit::ValueLine: drag = Drag::Value; break;
    case Hit::PairHandle:
        drag = Drag::Pair;
        // Keeps the borders from jumping when grabbed: with borders at pixels 100 and 200, a press
        // at 148 stores 48 and 52.
        leftDistance = point.x - GetBorderPixel(dragged - 1);
        rightDistance = GetBorderPixel(dragged) - point.x;
        break;
    }
    return true;
}

void YGraphIntervals::Click(YPoint point)
{
    const int32_t interval = FindIntervalAt(point.x);
    if (interval == kNone) {
        return;
    }
    if (const int32_t button = FindButtonAt(interval, point); button != kNone) {
        OnButtonClick.Post({this, {interval, button}});
    } else if (selectable) {
        // Without deselectOnClick the selected interval stays selected, and the event is posted
        // all the same.
        selection = deselectOnClick && selection == interval ? kNone : interval;
        OnSelectionChange.Post({this});
    }
}

bool YGraphIntervals::TurnWheel(YPoint point, int32_t delta)
{
    const int32_t interval = FindIntervalAt(point.x);
    YValue* const value = FindValue(interval);
    if (value) {
        // Less than a notch counts as a whole one in its direction; more is proportional, so two
        // notches move the value by 0.02.
        const double notches =
            std::abs(delta) >= kWheelNotch ? 1.0 * delta / kWheelNotch : (delta > 0) - (delta < 0);
        MoveBy(*value, notches * kWheelStep);
        OnIntervalValueChange.Post({this, interval});
    }
    return value != nullptr;
}

bool YGraphIntervals::IsDraggedThere() const
{
    // For a pair, dragged is also the index of the right border, so one bound covers both.
    return drag == Drag::Value ? FindValue(dragged) != nullptr : IsDragging() && dragged < CountBorders();
}

void YGraphIntervals::DragTo(YGraphEditor& editor, YPoint point, bool isFine)
{
    if (drag == Drag::Pair) {
        return DragPairTo(editor, point, isFine);
    }
    // lastPoint moves on without Ctrl too, so that pressing Ctrl midway continues from the current
    // value. A pair returns earlier, as DragPairTo decides itself when to move it.
    const YPoint step = point - std::exchange(lastPoint, point);
    if (drag == Drag::Value) {
        YValue& value = *FindValue(dragged);
        // Pixels count downwards, hence the minus: ten pixels up with Ctrl add 0.01.
        isFine ? MoveBy(value, -step.y * kFineValueStep) : MoveTo(value, yMapping.ToValue(point.y));
        OnIntervalValueChange.Post({this, dragged});
    } else if (drag == Drag::Border) {
        YValue& border = *borders[dragged];
        isFine ? MoveBy(border, step.x * kFineBorderStep) : MoveTo(border, xMapping.ToValue(point.x));
        KeepBordersOrdered(dragged);
        OnBorderChange.Post({this, dragged});
    }
}

// Sideways moves both borders; up and down changes their distance.
void YGraphIntervals::DragPairTo(YGraphEditor& editor, YPoint point, bool isFine)
{
    const YPoint step = point - lastPoint;
    if (step == YPoint{}) { // as after the pointer was put back
        return;
    }
    YValue &left = *borders[dragged - 1], &right = *borders[dragged];
    if (isFine) {
        // Five pixels to the right shift both borders by 0.001; the vertical step has opposite
        // signs, so it alters only their distance.
        MoveBy(left, (step.x - step.y) * kFineBorderStep);
        MoveBy(right, (step.x + step.y) * kFineBorderStep);
    } else {
        // Neither distance falls below 0, so the borders meet at the pointer rather than cross.
        leftDistance = std::max(0.0, leftDistance - step.y);
        rightDistance = std::max(0.0, rightDistance - step.y);
        MoveTo(left, xMapping.ToValue(point.x - leftDistance));
        MoveTo(right, xMapping.ToValue(point.x + rightDistance));
    }
    // With the pointer put back, lastPoint remains the origin of the next step. If that fails,
    // lastPoint has to follow, or the same way would count twice.
    if (!isFine || !editor.SetCursorPosition(lastPoint)) {
        lastPoint = point;
    }
    for (const int32_t border : {dragged - 1, dragged}) {
        KeepBordersOrdered(border);
        OnBorderChange.Post({this, border});
    }
}

std::optional<YStdCursor> YGraphIntervals::GetCursor(YGraphEditor&, YPoint point, YCursor*&)
{
    using enum YStdCursor;
    if (IsDragging()) {
        return drag == Drag::Value ? ArrowUpDown : drag == Drag::Border ? ArrowLeftRight : Hollow;
    }
    switch (HitTest(point).kind) {
    case Hit::Border: return ArrowLeftRight;
    case Hit::Button:
    case Hit::PairHandle: return Link;
    case Hit::ValueLine: return ArrowUpDown;
    case Hit::Background: return selectable ? std::optional(Arrow) : std::nullopt;
    default: return {};
    }
}

// ---- Painting

void YGraphIntervals::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    const YRect& area = editor.GetGraphArea();
    // In a zoomed view columns can reach beyond the area; the clip holds until this object is
    // destroyed.
    const RestoreDrawerClip clip(drawer);
    drawer.SetClipRect(drawer.GetClipRect().ClippedTo(area));

    for (int32_t i = 0; i < std::ssize(intervals); ++i) {
        // Neighbours share their border's pixel. Interval i paints border i - 1 in its own colour,
        // after the column to the left is done.
        const YRect columns{
            TruncatePixel(GetBorderPixel(i - 1)), area.top, TruncatePixel(GetBorderPixel(i)), area.bottom};
        const YColor color = intervals[i].color.alpha != 0 ? intervals[i].color : GetGraphColor(drawer);
        if (i == selection) {
            drawer.FillRectangle(columns, ScaleAlpha(color, 40), kBlend);
        }
        PaintInterval(drawer, i, columns, color);
        PaintButtons(drawer, intervals[i], columns.ClippedTo(area));
        if (i > 0) {
            drawer.FillRectangle(
                {columns.left, area.top, columns.left + drawer.ScaleX(kBorderWidth) - 1, area.bottom}, color,
                kBlend);
        }
    }
    if (const YString text = GetHoverText(editor); !text.IsEmpty()) {
        editor.SetHoverText(text);
    }
}

void YGraphIntervals::PaintInterval(YDrawer& drawer, int32_t index, const YRect& columns, YColor color)
{
    const int32_t base = TruncatePixel(yMapping.ToPixel(handleLevel));
    if (const YValue* const value = FindValue(index)) {
        const int32_t level = TruncatePixel(yMapping.ToPixel(value->GetNormalized()));
        // A value below handleLevel has the larger pixel, so the two are sorted and the bar hangs
        // down from the base.
        drawer.FillRectangle({columns.left, std::min(base, level), columns.right, std::max(base, level)},
            ScaleAlpha(color, index == selection ? 200 : 60), kBlend);
        drawer.FillRectangle(
            {columns.left, level, columns.right, level}, color, kBlend); // where it is grabbed
    }
    if (const YPoint handle{(columns.left + columns.right) / 2, base}; index > 0 && index < CountBorders()) {
        drawer.FillCircle(handle, drawer.ScaleX(2), drawer.GetColor(YStdColor::Shape), kBlend);
    }
}

// A narrow interval cuts its buttons rather than lend them to its neighbours.
void YGraphIntervals::PaintButtons(YDrawer& drawer, Interval& interval, const YRect& room)
{
    const RestoreDrawerClip clip(drawer);
    drawer.SetClipRect(drawer.GetClipRect().ClippedTo(room));
    YSize size;
    for (const IntervalButton& button : interval.buttons) {
        size = Larger(size, YContentPainter(*button.offContent, drawer).ComputeSize());
    }
    // Left and centred buttons share a stack, so that they do not cover each other.
    YRect rightStack = room.ShrunkBy({kButtonSpace, kButtonSpace}), otherStack = rightStack;
    for (IntervalButton& button : interval.buttons) {
        const YRect box = TakeBox(
            Has(button.alignment, YAlignment::RightCenter) ? rightStack : otherStack, size, button.alignment);
        // Clipped like the painting, so that the hidden part of a button cannot be clicked.
        button.rect = box.ClippedTo(room);
        const bool isOn = button.state && YValueStorage<bool>(button.state).Get();
        YContentPainter(isOn ? *button.onContent : *button.offContent, drawer).Draw(box);
    }
}

YString YGraphIntervals::GetHoverText(YGraphEditor& editor) const
{
    // A drag shows its own text, even when the pointer has left the graph area.
    if (IsDraggedThere()) {
        return drag == Drag::Value ? FindValue(dragged)->GetText()
            : drag == Drag::Border
            ? borders[dragged]->GetText()
            : FormatText("{0} .. {1}", borders[dragged - 1]->GetText(), borders[dragged]->GetText());
    }
    const YPoint pointer = editor.GetCursorPosition();
    if (!editor.GetGraphArea().Contains(pointer)) {
        return {};
    }
    if (const int32_t interval = FindIntervalAt(pointer.x); IsOnIntervalValue(interval, pointer)) {
        return FindValue(interval)->GetText();
    }
    const int32_t border = FindBorderAt(pointer.x);
    return border != kNone ? borders[border]->GetText() : YString();
}
