/*
 * Moves a page through a range of whole numbers and converts between positions and pixels of the
 * bar. Arrows, pages, keys, wheel and dragging all end in SetPosition, which limits the position,
 * repaints and posts the change if asked. The style stands in between for the mouse, since it
 * supplies the arrow length that HandleMouse needs. Hit tests use the thumb that ComputeThumb
 * stored last, so that has to run before a press can find it.
 */
#include "gui/widgets/YScrollBar.h"

#include "gui/window/XMLAttributes.h"
#include "gui/window/YStyle.h"
#include "values/ValueText.h"

#include <tuple>

YScrollBar::YScrollBar(YControl* parent, const YString& name, YAxis axis, int32_t minimum, int32_t maximum,
    int32_t first, int32_t pageSize, int32_t step)
    : YControl(parent, name)
    , step(step)
    , minimum(minimum)
    , maximum(maximum)
    , pageSize(pageSize)
    , pageStart(first)
{
    tabStop = false;
    useParentHelp = true;
    hotTracking = true;
    layoutPlacement = YAlignment::Center;
    SetOrientation(axis);
    // pageStart already holds this value, so the call matters only when it lies outside the range:
    // with 0 to 100 and a page of 10, 95 becomes 91.
    SetPosition(first);
}

YAxis YScrollBar::GetOrientation() const
{
    // The control type is the only record of the orientation.
    return controlType == YControlType::HScrollBar ? YAxis::Horizontal : YAxis::Vertical;
}

void YScrollBar::SetOrientation(YAxis axis)
{
    const bool isHorizontal = axis == YAxis::Horizontal;
    SetControlType(isHorizontal ? YControlType::HScrollBar : YControlType::VScrollBar);
    layoutRatio = {isHorizontal ? 100 : 0, isHorizontal ? 0 : 100};
    SetDefaultSize();
}

void YScrollBar::SetRange(
    int32_t newMinimum, int32_t newMaximum, int32_t first, int32_t newPageSize, YNotify notify)
{
    const YWindowLock lock(*this);
    const auto before = std::tuple(minimum, maximum, pageSize);
    minimum = newMinimum;
    maximum = newMaximum;
    // Must precede SetPosition, whose upper limit depends on the page. A page of 20 in a range
    // from 0 to 9 becomes 10, a negative one 0. The length is counted in 64 bits, because a full
    // range exceeds 32.
    pageSize = static_cast<int32_t>(std::max<int64_t>(0, std::min<int64_t>(newPageSize, GetRangeLength())));
    SetPosition(first);
    SetEnabled(GetRangeLength() > pageSize);
    // SetPosition repaints only when the position moves, but a new range or page changes the thumb
    // too.
    if (before != std::tuple(minimum, maximum, pageSize)) {
        Repaint();
    }
    // SetPosition was called quietly above, so the caller gets one change for the whole call, even
    // if nothing moved.
    if (notify == YNotify::Yes) {
        PostChange();
    }
}

void YScrollBar::SetPosition(int64_t first, YNotify notify)
{
    const YWindowLock lock(*this);
    // The last page ends at the maximum: 0 to 100 with a page of 10 allows up to 91. An empty page
    // at the largest maximum would give one more than 32 bits hold, hence the cap.
    const int64_t last = std::min<int64_t>(int64_t{maximum} - pageSize + 1, INT32_MAX);
    // The minimum is applied last and so wins when the page is longer than the range.
    const auto allowed = static_cast<int32_t>(std::max<int64_t>(minimum, std::min(first, last)));
    // A step against either end stops here and posts nothing.
    if (allowed == pageStart) {
        return;
    }
    pageStart = allowed;
    Repaint();
    if (notify == YNotify::Yes) {
        PostChange();
    }
}

// ---- The thumb and the mouse

YScrollBar::Thumb YScrollBar::ComputeThumb(int32_t arrowLength, int32_t leastLength)
{
    // A bar of 140 with arrows of 20 leaves a track of 100. With the range 0 to 99, a page of 10
    // and position 50, the thumb goes from 50 to 60 on the track, so from 70 to 80 on the bar.
    const double track = std::max(0, GetExtentAlong(GetEffectiveSize()) - 2 * arrowLength);
    double start = 0, end = track;
    if (const double range = static_cast<double>(GetRangeLength()); range > 0) {
        const double before = static_cast<double>(pageStart) - minimum;
        start = track * std::clamp(before / range, 0.0, 1.0);
        end = track * std::clamp((before + pageSize) / range, 0.0, 1.0);
    }
    // A thumb that is too short grows by half the lack at its end, is kept within the track, and
    // gets its start from there. For a least length of 21, 50 to 60 lacks 10 and becomes 45 to 65.
    if (const double lack = leastLength - (end - start + 1); lack > 0) {
        end = std::min(std::max(end + lack / 2, leastLength - 1.0), track);
        start = std::max(end - (leastLength - 1), 0.0);
    }
    thumb = {arrowLength + static_cast<int32_t>(RoundHalfUp(start)),
        arrowLength + static_cast<int32_t>(RoundHalfUp(end))};
    return thumb;
}

YScrollBar::Part YScrollBar::FindPart(int32_t arrowLength, int32_t place) const
{
    // During a drag the pointer may be anywhere and still counts as on the thumb, which keeps the
    // cursor steady.
    if (grabOffset) {
        return Part::Thumb;
    }
    if (place < arrowLength) {
        return Part::FirstArrow;
    }
    if (place > GetExtentAlong(GetEffectiveSize()) - arrowLength) {
        return Part::SecondArrow;
    }
    return place < thumb.start ? Part::PageBefore : place > thumb.end ? Part::PageAfter : Part::Thumb;
}

// Arrows and pages act on the press alone.
void YScrollBar::HandleMouse(int32_t arrowLength, const YSystemEvent& event)
{
    const int32_t length = GetExtentAlong(GetEffectiveSize());
    const int32_t pointer = GetExtentAlong(YPoint{event.x, event.y} - windowPosition);
    if (event.type == YEventType::LeftDown) {
        const int32_t place = std::max(0, std::min(pointer, length - 1));
        switch (FindPart(arrowLength, place)) {
        case Part::FirstArrow: return StepBack(YNotify::Yes);
        case Part::SecondArrow: return StepForward(YNotify::Yes);
        case Part::PageBefore: return PageBack(YNotify::Yes);
        case Part::PageAfter: return PageForward(YNotify::Yes);
        // Keeps the gripped point under the pointer during the drag. Gripped 3 pixels in, with
        // arrows of 20, a track of 100 and the range 0 to 99, a pointer at 73 gives 100 * (73 - 3
        // - 20) / 100 = 50.
        case Part::Thumb: grabOffset = place - thumb.start;
        }
    } else if (event.type == YEventType::LeftUp) {
        grabOffset.reset();
    } else if (const int32_t track = length - 2 * arrowLength; grabOffset && track > 0) {
        // The pointer itself counts: a thumb that is longer than its share reaches the end only beyond the
        // bar.
        SetPosition(minimum + GetRangeLength() * (pointer - *grabOffset - arrowLength) / track, YNotify::Yes);
    }
}

YStdCursor YScrollBar::GetCursor(int32_t arrowLength, YPoint point) const
{
    switch (FindPart(arrowLength, GetExtentAlong(point))) {
    case Part::Thumb: return YStdCursor::Move;
    case Part::FirstArrow:
    case Part::SecondArrow: return YStdCursor::Link;
    default: return YStdCursor::Arrow;
    }
}

YStdCursor YScrollBar::NonClientHitTest(YPoint point, YCursor*&)
{
    return GetStyle().GetScrollBarCursor(*this, point);
}

// ---- Input

bool YScrollBar::HandleEvent(const YSystemEvent& event)
{
    switch (event.type) {
    case YEventType::MouseMove:
        // Without the left button, a move is left to the base class.
        if (!leftPressed) {
            break;
        }
        [[fallthrough]];
    case YEventType::LeftDown:
    case YEventType::LeftUp: GetStyle().HandleScrollBarMouse(*this, event); return true;
    case YEventType::MouseLeave:
    // Ends the drag, as the release may not arrive here any more; the base class still gets the
    // event.
    case YEventType::Hidden: grabOffset.reset(); break;
    case YEventType::MouseWheel: {
        // Whole notches are divided directly, smaller movements go through GetWheelSteps. Two
        // notches with a step of 3 move by 6.
        const bool isWhole = std::abs(event.wheelDelta) >= kWheelNotch;
        const double notches =
            isWhole ? static_cast<double>(event.wheelDelta) / kWheelNotch : GetWheelSteps(event);
        const auto distance = static_cast<int64_t>(RoundHalfUp(step * notches));
        // A positive delta moves a vertical bar back and a horizontal one forward.
        SetPosition(pageStart + (GetOrientation() == YAxis::Horizontal ? distance : -distance), YNotify::Yes);
        return true;
    }
    case YEventType::KeyDown:
    case YEventType::KeyUp: return HandleKey(event) || YControl::HandleEvent(event);
    default: break;
    }
    return YControl::HandleEvent(event);
}

bool YScrollBar::HandleKey(const YSystemEvent& event)
{
    const bool isHorizontal = GetOrientation() == YAxis::Horizontal;
    void (YScrollBar::*move)(YNotify) = nullptr;
    switch (event.key) {
    case YKeyCode::PageUp: move = &YScrollBar::PageBack; break;
    case YKeyCode::PageDown: move = &YScrollBar::PageForward; break;
    case YKeyCode::Home: move = &YScrollBar::ToMinimum; break;
    case YKeyCode::End: move = &YScrollBar::ToMaximum; break;
    case YKeyCode::Up: move = &YScrollBar::StepBack; break;
    case YKeyCode::Down: move = &YScrollBar::StepForward; break;
    // On a vertical bar, Left moves forward and Right back.
    case YKeyCode::Left: move = isHorizontal ? &YScrollBar::StepBack : &YScrollBar::StepForward; break;
    case YKeyCode::Right: move = isHorizontal ? &YScrollBar::StepForward : &YScrollBar::StepBack; break;
    default: return false;
    }
    // The release of a key used here is claimed too, but moves nothing.
    if (event.type == YEventType::KeyDown) {
        (this->*move)(YNotify::Yes);
    }
    return true;
}

// ---- Description and state

void YScrollBar::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    if (const std::optional<int32_t> isVertical = FindIntAttribute(item, "vertical")) {
        SetOrientation(*isVertical != 0 ? YAxis::Vertical : YAxis::Horizontal);
    }
    // Written as read, without the limits of SetRange, so the description must give values that
    // fit together.
    ReadAttribute(item, "mmin", minimum);
    ReadAttribute(item, "mmax", maximum);
    ReadAttribute(item, "pagesize", pageSize);
    ReadAttribute(item, "increase", step);
    ReadAttribute(item, "position", pageStart);
}

bool YScrollBar::StoreState(YXMLItem& item)
{
    YControl::StoreState(item);
    item.SetIntAttribute("mmin", minimum);
    item.SetIntAttribute("mmax", maximum);
    // The name differs from the "position" of a description; LoadState reads this one.
    item.SetIntAttribute("pos", pageStart);
    item.SetIntAttribute("pagesize", pageSize);
    return true;
}

void YScrollBar::LoadState(YXMLItem& item)
{
    YControl::LoadState(item);
    // A missing attribute keeps the present value. The results go through SetRange, so a stored
    // position that no longer fits is limited, and no change is posted.
    const auto read = [&item](const char* attribute, int32_t present) {
        return FindIntAttribute(item, attribute).value_or(present);
    };
    SetRange(
        read("mmin", minimum), read("mmax", maximum), read("pos", pageStart), read("pagesize", pageSize));
}
