/*
 * Turns mouse and key events on an envelope graph into edits of its envelope. A left press is
 * matched by FindDrag against a snapshot, and the resulting Drag is carried on by ContinueDrag and
 * finished by EndDrag; with Ctrl or in drawing mode the press draws points instead. A Drag
 * remembers points by address and looks them up again inside each Edit, because the envelope may
 * have changed since the snapshot. `lastPlace` links one event to the next: fine drags and sweeps
 * are measured from it, so it is updated after the event is handled.
 */
#include "gui/generators/YEnvelopeGraphMenu.h"
#include "gui/graphs/YEnvelopeSnapshot.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/window/ControlParts.h"

#include <cmath>

namespace {

using enum YEnvelopePoint::Flag;

// Ten pixels thus move a point by a thousandth of the range.
constexpr double kFineStep = 0.0001; // of the range, for each pixel
constexpr double kCurvatureStep = 0.005; // for each pixel
constexpr double kSmoothingStep = 0.05; // for each notch of the wheel
constexpr int32_t kBrushRadius = 3;
constexpr int32_t kHandleReach = 8; // how far a point or handle at the edge can be grabbed beyond it

// A point fixed in one direction is neither pinned nor free: it can still be dragged the other
// way, but drawing over it does not remove it.
bool IsPinned(const YEnvelopePoint& point) { return (point.flags & FixedX) && (point.flags & FixedY); }
bool IsFree(const YEnvelopePoint& point) { return !(point.flags & (FixedX | FixedY | Locked)); }

void DeselectAll(YEnvelope& envelope)
{
    for (YEnvelopePoint* point : envelope.points) {
        point->flags &= ~Selected;
    }
}

// Where a value lies from 0 at `from` to 1 at `to`. Without room between them, `otherwise`.
double GetShare(double value, double from, double to, double otherwise)
{
    // The value 3 between 2 and 6 gives 0.25. `to` may lie below `from`: 3 on the way from 4 to 2
    // gives 0.5.
    return std::abs(to - from) > 1e-50 ? std::clamp((value - from) / (to - from), 0.0, 1.0) : otherwise;
}

// The columns that the pointer has passed since it was at `previousX`, and a few ahead.
std::pair<int32_t, int32_t> GetSweep(int32_t x, int32_t previousX)
{
    // Going from 10 to 15 yields the columns 11 to 18, and going back from 15 to 10 yields 7 to
    // 14. The column left behind was handled by the event before. Without sideways movement at 10
    // it is 7 to 13.
    return {
        previousX < x ? previousX + 1 : x - kBrushRadius, previousX > x ? previousX - 1 : x + kBrushRadius};
}

// Of two neighbours at the same spot the later one goes, unless it is locked. Counting down keeps
// the indices still to come valid after a removal.
void RemoveTwins(YEnvelope& envelope)
{
    for (int32_t i = envelope.points.GetCount(); i-- > 1;) {
        const YEnvelopePoint &before = *envelope.points[i - 1], &point = *envelope.points[i];
        if (point.x == before.x && point.y == before.y && !(point.flags & Locked)) {
            envelope.points.RemoveAt(i);
        }
    }
}

} // namespace

// The corners may lie in any order, as the user can pull the rectangle in any direction. Points on
// its border count as inside, and other kinds of drag enclose nothing.
bool YEnvelopeGraph::Drag::Encloses(const YEnvelopePoint& candidate) const
{
    const auto isBetween = [](double value, double a, double b) {
        return value >= std::min(a, b) && value <= std::max(a, b);
    };
    return kind == DragKind::SelectRectangle && isBetween(candidate.x, firstCorner.x, secondCorner.x)
        && isBetween(candidate.y, firstCorner.y, secondCorner.y);
}

bool YEnvelopeGraph::HandleEvent(YGraphEditor& editor, const YSystemEvent& event)
{
    // If the release never arrived here, the drag is dropped before the event is handled, or the
    // point would go on following the pointer.
    if (drag && IsLeftDragLost(event)) {
        drag.reset();
        Repaint();
    }

    const YPoint place = editor.GetPoint(event);
    switch (event.type) {
    case YEventType::LeftDown:
        if (!OnLeftDown(event, place)) {
            return false;
        }
        break;
    case YEventType::LeftDoubleClick:
        if (!IsInGraph(place, kHandleReach)) {
            return false;
        }
        OnDoubleClick(place);
        break;
    case YEventType::RightDown:
        // Without Ctrl the press is passed on, and the release then asks for the menu.
        isErasing = event.IsHeld(YKey::Ctrl) && IsInGraph(place);
        if (!isErasing) {
            return false;
        }
        ErasePoints(place.x, place.x);
        break;
    case YEventType::MiddleDown:
        if (!IsInGraph(place)) {
            return false;
        }
        isDrawing = true;
        DrawPoints(place, place.x);
        break;
    case YEventType::MouseMove: OnMove(event, place); break;

    case YEventType::LeftUp: isDrawing = false; return EndDrag(event);
    case YEventType::RightUp:
        // The exchange clears the state in any case, and a release that ends erasing must not open
        // the menu.
        if (std::exchange(isErasing, false) || event.IsHeld(YKey::Shift | YKey::Ctrl)) {
            return false;
        }
        // The menu is not opened from within this event. The place is kept in the request, where
        // OpenMenu finds it later, when the pointer may have moved on.
        menuRequest.place = place;
        return menuRequest.OnDue.Post({this});
    case YEventType::MiddleUp: isDrawing = false; return false;
    case YEventType::MouseWheel: return OnWheel(event, place);
    case YEventType::KeyDown: return OnKeyDown(event);
    default: return false;
    }
    // OnMove needs the former place to compare with, so this comes after the switch. Branches that
    // return early leave it as it was.
    lastPlace = place;
    return true;
}

std::optional<YStdCursor> YEnvelopeGraph::GetCursor(YGraphEditor&, YPoint place, YCursor*&)
{
    // Keys are ignored during a drag, so the cursor keeps to what the drag does.
    const uint32_t keys = drag ? 0 : WindowSystem().GetKeyModifiers();
    if (keys & YKey::Alt) {
        return {};
    }
    DragKind kind;
    if (drag) {
        kind = drag->kind;
    } else if (const YEnvelopeSnapshot snapshot(*this); snapshot.envelope.drawingMode) {
        return IsInGraph(place) ? YStdCursor::Pen : YStdCursor::Arrow;
    } else {
        // FindDrag also decides what a press does, so the cursor foretells exactly that. The
        // snapshot made in the condition above is still in scope here.
        kind = FindDrag(snapshot, place).kind;
    }
    switch (kind) {
    case DragKind::SelectRectangle:
        // A press with Ctrl draws instead of selecting, hence the pen.
        return keys & YKey::Ctrl && IsInGraph(place) ? YStdCursor::Pen : YStdCursor::Arrow;
    case DragKind::Curvature: return YStdCursor::Link;
    case DragKind::MoveLine: return YStdCursor::ArrowUpDown;
    case DragKind::SmoothingLeft:
    case DragKind::SmoothingRight: return YStdCursor::ArrowLeftRight;
    default: return YStdCursor::Move;
    }
}

bool YEnvelopeGraph::OnLeftDown(const YSystemEvent& event, YPoint place)
{
    NotifyChanged();
    drag.reset();
    if (!shownIn->clientRect.Contains(place)) {
        return false;
    }
    const YEnvelopeSnapshot snapshot(*this);
    if (event.IsHeld(YKey::Ctrl) || snapshot.envelope.drawingMode) {
        // A press beside the graph draws nothing and is passed on.
        isDrawing = IsInGraph(place);
        if (isDrawing) {
            DrawPoints(place, place.x);
        }
        return isDrawing;
    }
    // FindDrag finds a selection rectangle where there is nothing else to grab, so `drag` is set
    // from here on.
    drag = FindDrag(snapshot, place);
    if (drag->kind == DragKind::SelectRectangle && !event.IsHeld(YKey::Shift)) {
        EditSettings(DeselectAll);
    }
    Repaint();
    return true;
}

void YEnvelopeGraph::OnDoubleClick(YPoint place)
{
    const YEnvelopeSnapshot snapshot(*this);
    // Sets a pair of values to 0. The result is false when nothing was hit, the point is locked or
    // it is gone from the envelope, and the chain of conditions below then tries the next
    // candidate.
    const auto reset = [&](int32_t hit, double YEnvelopePoint::*first, double YEnvelopePoint::*second) {
        return hit >= 0 && !(snapshot[hit].flags & Locked) && Edit([&](YEnvelope& edited) {
            const int32_t index = FindPoint(edited, snapshot.originals[hit]);
            if (index >= 0) {
                edited.points[index]->*first = edited.points[index]->*second = 0;
            }
            return index >= 0;
        });
    };

    const int32_t hit = snapshot.HitTestPoint(place);
    // A point that may not be deleted does not end the search: the handles at the same place are
    // tried next, and after them a new point.
    if (hit >= 0 && IsFree(snapshot[hit]) && snapshot.GetCount() > minPointCount) {
        Edit([&](YEnvelope& edited) {
            return DeletePoints(
                edited, [&](const YEnvelopePoint& point) { return &point == snapshot.originals[hit]; });
        });
    } else if (!reset(snapshot.HitTestCurvatureHandle(place), &YEnvelopePoint::cx, &YEnvelopePoint::c)
        && !reset(snapshot.HitTestSmoothing(place), &YEnvelopePoint::smoothX1, &YEnvelopePoint::smoothX2)
        && IsInGraph(place)) {
        EditSettings(DeselectAll);
        if (const YEnvelopePoint* const added = AddPoint(place)) {
            // The button is still down from the second press, so the new point can be moved at
            // once. AddPoint gives null when the envelope is full, and no drag starts.
            drag = Drag{DragKind::MovePoint, added};
        }
    }
}

void YEnvelopeGraph::OnMove(const YSystemEvent& event, YPoint place)
{
    if (drag) {
        // A move event can arrive with the pointer at rest, and needs no edit.
        if (place != lastPlace) {
            ContinueDrag(event, place);
        }
        return;
    }
    const bool withCtrl = event.IsHeld(YKey::Ctrl);
    // Drawing goes on only while the button that was pressed in this control is held. With the
    // left one, Ctrl or the drawing mode is needed as well; the envelope is copied last, when the
    // cheaper tests leave the question open.
    if (isDrawing
        && ((shownIn->middlePressed && event.IsHeld(YMouseButton::Middle))
            || (shownIn->leftPressed && event.IsHeld(YMouseButton::Left)
                && (withCtrl || CopyEnvelope().drawingMode)))) {
        DrawPoints(place, lastPlace.x);
    } else if (isErasing && withCtrl && shownIn->rightPressed && event.IsHeld(YMouseButton::Right)) {
        ErasePoints(place.x, lastPlace.x);
    }
}

bool YEnvelopeGraph::OnWheel(const YSystemEvent& event, YPoint place)
{
    const YEnvelopeSnapshot snapshot(*this);
    // In drawing mode nothing counts as hit, so the wheel is left to others.
    const int32_t hit = snapshot.envelope.drawingMode ? -1 : snapshot.HitTestSmoothing(place);
    if (hit < 0) {
        return false;
    }
    const double step = GetWheelSteps(event) * kSmoothingStep;
    Edit([&](YEnvelope& edited) {
        for (YEnvelopePoint* point : edited.points) {
            // The flags of both points are combined, so the selected points follow only when the
            // one under the pointer is selected too.
            const bool isMeant =
                point == snapshot.originals[hit] || (point->flags & snapshot[hit].flags & Selected);
            if (isMeant && !(point->flags & Locked)) {
                // Two notches take 0.3 to 0.4, and the ends 0 and 1 are not passed. With LockSides
                // the second side copies the first, even if they differed before.
                point->smoothX1 = std::clamp(point->smoothX1 + step, 0.0, 1.0);
                point->smoothX2 =
                    point->flags & LockSides ? point->smoothX1 : std::clamp(point->smoothX2 + step, 0.0, 1.0);
            }
        }
        return true;
    });
    return true;
}

// A press that is not taken goes on to the host, which has a selection of its own.
bool YEnvelopeGraph::OnKeyDown(const YSystemEvent& event)
{
    if (event.key == KeyCodeOf('A') && event.IsHeld(YKey::Ctrl)) {
        // Selecting goes through EditSettings, here as elsewhere in these handlers, while changes
        // to the points themselves go through Edit.
        EditSettings([](YEnvelope& edited) {
            for (YEnvelopePoint* point : edited.points) {
                point->flags |= Selected;
            }
        });
        return true;
    }
    if (event.key != YKeyCode::Delete) {
        return false;
    }
    Edit([](YEnvelope& edited) {
        return DeletePoints(
            edited, [](const YEnvelopePoint& point) { return (point.flags & Selected) != 0; });
    });
    return true;
}

void YEnvelopeGraph::OpenMenu(MenuRequest* request, YOnNotifyParams&)
{
    YEnvelopeGraph& graph = *request->graph;
    // The request was posted, and the graph may have been taken off the screen before it arrived.
    if (!graph.shownIn) {
        return;
    }
    const YPoint place = request->place;
    const YEnvelopeSnapshot snapshot(graph);
    const YEnvelopePointRefs selected = snapshot.GetSelected();
    // The menu acts on the selection, or on the whole envelope if nothing is selected. What lies
    // under the pointer can narrow this down below.
    YEnvelopePointRefs listed = selected.empty() ? snapshot.originals : selected;
    std::optional<YPoint> insertAt = graph.IsInGraph(place) ? std::optional(place) : std::nullopt;

    if (!snapshot.envelope.drawingMode) {
        int32_t hit;
        if ((hit = snapshot.HitTestPoint(place)) >= 0) {
            // No point is to be inserted on top of another. A selected point keeps the whole
            // selection listed, while an unselected one stands alone.
            insertAt.reset();
            if (!(snapshot[hit].flags & Selected)) {
                listed = {snapshot.originals[hit]};
            }
        } else if ((hit = snapshot.HitTestCurvatureHandle(place)) >= 0
            || (hit = snapshot.HitTestSmoothing(place)) >= 0) {
            listed = {snapshot.originals[hit]};
        } else if ((hit = snapshot.HitTestCurve(place)) >= 0) {
            // A hit on the curve means the line from this point to the next, so both of its ends
            // are listed.
            listed = {snapshot.originals[hit], snapshot.originals[hit + 1]};
        }
    }

    graph.drag.reset();
    auto made = std::make_unique<YEnvelopeGraphMenu>(*graph.GetEditor(), graph, snapshot, listed, insertAt);
    YEnvelopeGraphMenu& opened = *made;
    // The graph owns the menu before it runs, and `opened` still refers to it after the move. A
    // former menu is destroyed here.
    graph.menu = std::move(made);
    opened.ExecuteMenu();
}

// ---- Drags

bool YEnvelopeGraph::IsInGraph(YPoint place, int32_t reach) const
{
    // Shrinking by a negative size enlarges the area, so a reach of 8 adds 8 pixels on each side.
    return GetEditor()->GetGraphArea().ShrunkBy({-reach, -reach}).Contains(place);
}

// The order of the tests decides what wins where things overlap: first points, then curvature
// handles, smoothing and the curve. What is locked is passed over, and the next test gets its
// chance.
YEnvelopeGraph::Drag YEnvelopeGraph::FindDrag(const YEnvelopeSnapshot& snapshot, YPoint place) const
{
    if (!IsInGraph(place, kHandleReach)) {
        return {DragKind::SelectRectangle, nullptr, nullptr, ToValues(place), ToValues(place)};
    }
    const YEnvelopePointRefs& points = snapshot.originals;
    const auto isUnlocked = [&](int32_t index) { return index >= 0 && !(snapshot[index].flags & Locked); };

    if (const int32_t i = snapshot.HitTestPoint(place); isUnlocked(i) && !IsPinned(snapshot[i])) {
        // A selected point takes the others along, but if it is the only one selected it moves
        // like any single point.
        const bool hasCompany = (snapshot[i].flags & Selected) && snapshot.GetSelected().size() > 1;
        return {hasCompany ? DragKind::MoveSelection : DragKind::MovePoint, points[i]};
    }
    if (const int32_t i = snapshot.HitTestCurvatureHandle(place); isUnlocked(i)) {
        return {DragKind::Curvature, points[i], points[i + 1]};
    }
    if (const int32_t i = snapshot.HitTestSmoothing(place); isUnlocked(i)) {
        // The side is told by the column of the point itself; a press right on that column counts
        // as the right side.
        const bool isLeft = place.x < TruncatePixel(snapshot.GetPosition(i).x);
        return {isLeft ? DragKind::SmoothingLeft : DragKind::SmoothingRight, points[i]};
    }
    // A line moves by both its ends, so one locked end is enough to rule it out.
    if (const int32_t i = snapshot.HitTestCurve(place); isUnlocked(i) && isUnlocked(i + 1)) {
        return {DragKind::MoveLine, points[i], points[i + 1]};
    }
    return {DragKind::SelectRectangle, nullptr, nullptr, ToValues(place), ToValues(place)};
}

void YEnvelopeGraph::ContinueDrag(const YSystemEvent& event, YPoint place)
{
    if (drag->kind == DragKind::SelectRectangle) {
        drag->secondCorner = ToValues(place);
        Repaint();
        return;
    }
    // The shift is worked out once, before the edit, and then added to both ends alike, so the
    // line keeps its slope unless one end is fixed.
    const double lineShift =
        drag->kind == DragKind::MoveLine ? GetLineShift(place, event.IsHeld(YKey::Ctrl)) : 0;
    const bool isStillThere = Edit([&](YEnvelope& edited) {
        const int32_t index = FindPoint(edited, drag->point);
        // Drags of a single point have no line end; `lineEnd` then refers to the same point as
        // `point`.
        const int32_t endIndex = drag->lineEnd ? FindPoint(edited, drag->lineEnd) : index;
        if (index < 0 || endIndex < 0) {
            return false;
        }
        YEnvelopePoint &point = *edited.points[index], &lineEnd = *edited.points[endIndex];
        switch (drag->kind) {
        case DragKind::Curvature: Bend(point, lineEnd, place); break;
        case DragKind::SmoothingLeft:
        case DragKind::SmoothingRight: Smoothen(edited, index, place); break;
        case DragKind::MoveLine:
            for (YEnvelopePoint* end : {&point, &lineEnd}) {
                end->y += end->flags & (FixedY | Locked) ? 0 : lineShift;
            }
            break;
        default: MovePoints(edited, point, place, event.IsHeld(YKey::Shift));
        }
        return true;
    });
    // The point was removed while it was being dragged, so there is nothing left to move.
    if (!isStillThere) {
        drag.reset();
        Repaint();
    }
}

bool YEnvelopeGraph::EndDrag(const YSystemEvent& event)
{
    // The drag is taken out before anything else, so the final Repaint no longer finds it.
    const std::optional<Drag> ended = std::exchange(drag, {});
    if (!ended) {
        return false;
    }
    if (ended->kind == DragKind::SelectRectangle) {
        EditSettings([&](YEnvelope& edited) {
            if (!event.IsHeld(YKey::Shift)) {
                DeselectAll(edited);
            }
            for (YEnvelopePoint* point : edited.points) {
                // Points outside the rectangle are left as they are, so with Shift the rectangle
                // adds to the selection.
                point->flags |= ended->Encloses(*point) ? Selected : 0;
            }
        });
    }
    Repaint();
    return true;
}

void YEnvelopeGraph::MovePoints(YEnvelope& edited, YEnvelopePoint& dragged, YPoint place, bool isFine) const
{
    // Moves one coordinate, so a point fixed in x can still follow in y. If the dragged point may
    // not move along it, the rest of the selection stays too.
    const auto move = [&](double YEnvelopePoint::*coordinate, uint8_t fixed, double wanted) {
        if (dragged.flags & (fixed | Locked)) {
            return;
        }
        // The shift has to be taken before the loop, which may move the dragged point as well.
        // Setting that point to `wanted` afterwards leaves it exactly on target, without rounding.
        const double shift = wanted - dragged.*coordinate;
        for (YEnvelopePoint* point : edited.points) {
            if (drag->kind == DragKind::MoveSelection
                && (point->flags & (Selected | fixed | Locked)) == Selected) {
                point->*coordinate += shift;
            }
        }
        dragged.*coordinate = wanted;
    };
    // A fine move starts from the point itself and ignores the grid: ten pixels to the right in a
    // range of length 2 add 0.002. Rows count downwards, so the difference in y is turned round.
    const YVector2DT<double> target = !isFine
        ? ToSnappedValues(edited, place)
        : YVector2DT<double>{dragged.x + (place.x - lastPlace.x) * kFineStep * ranges.x.GetLength(),
            dragged.y + (lastPlace.y - place.y) * kFineStep * ranges.y.GetLength()};
    move(&YEnvelopePoint::x, FixedX, ranges.x.Clamp(target.x));
    move(&YEnvelopePoint::y, FixedY, ranges.y.Clamp(target.y));
}

double YEnvelopeGraph::GetLineShift(YPoint place, bool isFine) const
{
    if (isFine) {
        return (lastPlace.y - place.y) * kFineStep * ranges.y.GetLength();
    }
    const YEnvelopeSnapshot snapshot(*this);
    const auto [x, y] = ToSnappedValues(snapshot.envelope, place);
    // This is how far the curve lies from the pointer: at 0.4 with the pointer at 0.55, both ends
    // rise by 0.15.
    return y - snapshot.computer.GetValue(x);
}

void YEnvelopeGraph::Bend(YEnvelopePoint& start, const YEnvelopePoint& end, YPoint place) const
{
    const YEnvelopePointKind& kind = EnvelopePointKindTable[static_cast<int32_t>(start.type)];
    const auto bend = [&](double& curvature, int32_t pixels, double value, double from, double to) {
        // A handle on the curve moves with the curvature, so pixels are added up: 40 of them make
        // 0.2. Elsewhere the handle's place is the value itself, and a share of 0.75 becomes 0.5.
        // If both ends are level there is no share, and the fallback works out to the old
        // curvature.
        curvature = kind.hasHandleOnCurve ? std::clamp(curvature + pixels * kCurvatureStep, -1.0, 1.0)
                                          : 2 * GetShare(value, from, to, (curvature + 1) / 2) - 1;
    };
    const YPoint moved = place - lastPlace;
    const auto [x, y] = ToValues(place);
    if (kind.usesCX) {
        bend(start.cx, -moved.x, x, start.x, end.x);
    }
    if (kind.usesC) {
        // On a rising line a pull downwards raises the curvature, and on any other line it lowers
        // it. This sign matters only for handles on the curve.
        bend(start.c, end.y > start.y ? moved.y : -moved.y, y, start.y, end.y);
    }
}

void YEnvelopeGraph::Smoothen(YEnvelope& edited, int32_t index, YPoint place) const
{
    YEnvelopePoint& point = *edited.points[index];
    const YEnvelope::Reach room = edited.GetSmoothingRoom(index);
    const bool isLeft = drag->kind == DragKind::SmoothingLeft;
    double& amount = isLeft ? point.smoothX1 : point.smoothX2;
    // The amount is the share of the room between the point and the limit on that side. To the
    // left the limit lies below the point, which GetShare allows. Without room the amount stays.
    amount = GetShare(ToValues(place).x, point.x, isLeft ? room.from : room.to, amount);
    if (point.flags & LockSides) {
        point.smoothX1 = point.smoothX2 = amount;
    }
}

// ---- Drawing and erasing

// The direction is negative while the user draws to the right.
const YEnvelopePoint* YEnvelopeGraph::AddPoint(YPoint place, int32_t direction)
{
    const YEnvelopePoint* added = nullptr;
    Edit([&](YEnvelope& edited) {
        YList<YEnvelopePoint>& points = edited.points;
        if (points.GetCount() >= maxPointCount) {
            return false;
        }
        const YVector2DT<double> at = ToSnappedValues(edited, place);
        auto point = std::make_unique<YEnvelopePoint>(at.x, at.y);
        // The points must be sorted by x. A new point goes behind those with the same x.
        int32_t index = static_cast<int32_t>(
            std::ranges::upper_bound(points, at.x, {}, &YEnvelopePoint::x) - points.begin());
        if (!points.IsEmpty()) {
            // The new point takes after the one before it, or after the first if it comes in front
            // of them all. It does not inherit being selected, fixed or locked.
            const YEnvelopePoint& model = *points[std::max(0, index - 1)];
            point->type = model.type;
            point->smoothingType = model.smoothingType;
            point->flags = model.flags & (LockSides | Proportional);
        }
        // The address is noted before the list takes ownership, as `point` is empty afterwards.
        added = point.get();
        points.Insert(index, std::move(point));
        edited.ValidatePoints();

        // Validation may change the list, so the index is looked up anew, and a point that did not
        // survive is not returned.
        index = FindPoint(edited, added);
        if (index < 0) {
            added = nullptr;
        } else if (direction != 0) {
            // While drawing to the right, the points just drawn lie at lower indices: for a new
            // point at 5 these are 4 and 3.
            const int32_t behind = direction < 0 ? -1 : 1;
            RemoveIfInLine(edited, index + behind, index + 2 * behind, place);
        }
        return true;
    });
    return added;
}

// A straight stroke needs no points between its ends.
void YEnvelopeGraph::RemoveIfInLine(YEnvelope& edited, int32_t middle, int32_t far, YPoint place) const
{
    // `middle` lies between the new point and `far`, so it is a valid index whenever `far` is one.
    if (far < 0 || far >= edited.points.GetCount() || !IsFree(*edited.points[middle])) {
        return;
    }
    const YEnvelopePoint &between = *edited.points[middle], &end = *edited.points[far];
    const double width = xMapping.ToPixel(end.x) - place.x;
    // Both ends in one column would mean a division by zero below.
    if (width == 0) {
        return;
    }
    // In pixels: with the new point at (100, 50) and the far one at (80, 30), the line passes
    // column 90 at 40. A point there at 40.3 is removed, and one at 41 stays.
    const double onLine =
        std::lerp(1.0 * place.y, yMapping.ToPixel(end.y), (xMapping.ToPixel(between.x) - place.x) / width);
    if (std::abs(onLine - yMapping.ToPixel(between.y)) < 0.5) {
        edited.points.RemoveAt(middle);
    }
}

void YEnvelopeGraph::DrawPoints(YPoint place, int32_t previousX)
{
    bool mayAdd = true;
    Edit([&](YEnvelope& edited) {
        const auto limit = [&](int32_t column, int32_t outward) {
            // With the grid on, the column is moved to its grid line and one pixel beyond, so that
            // a point on the line is caught despite rounding. The result is kept within the range.
            if (edited.snapToGridX) {
                column = TruncatePixel(xMapping.ToPixel(ToSnappedValues(edited, {column, 0}).x)) + outward;
            }
            return std::max(RoundPixel(xMapping.ToPixel(ranges.x.from)),
                std::min(RoundPixel(xMapping.ToPixel(ranges.x.to)), column));
        };
        const auto [from, to] = GetSweep(place.x, previousX);
        const int32_t low = limit(from, -1), high = limit(to, 1);
        const double y = ToSnappedValues(edited, place).y;

        for (int32_t i = edited.points.GetCount(); i-- > 0;) {
            YEnvelopePoint& point = *edited.points[i];
            if (const int32_t column = TruncatePixel(xMapping.ToPixel(point.x));
                column < low || column > high) {
                continue;
            }
            // Free points make way for the new one. With the grid on, or if a point is not free,
            // it stays and takes the new height where it may, and no other point is added beside
            // it.
            if (IsFree(point) && !edited.snapToGridX) {
                edited.points.RemoveAt(i);
            } else {
                point.y = point.flags & (FixedY | Locked) ? point.y : y;
                mayAdd = false;
            }
        }
        edited.ValidatePoints();
        // Points given the same height may now coincide, so this comes after the heights are set.
        RemoveTwins(edited);
        return true;
    });
    if (mayAdd) {
        // AddPoint makes an edit of its own, so it is called after this one has ended. The first
        // press passes a direction of 0, and no earlier point is then tested for lying in line.
        AddPoint(place, previousX - place.x);
    }
}

void YEnvelopeGraph::ErasePoints(int32_t x, int32_t previousX)
{
    // Without sideways movement at column 50 this covers 50 to 53. Otherwise the columns passed
    // since the last event are included, so a quick stroke leaves no gaps.
    const std::pair sweep = x == previousX ? std::pair(x, x + kBrushRadius) : GetSweep(x, previousX);
    Edit([&](YEnvelope& edited) {
        return DeletePoints(edited, [&](const YEnvelopePoint& point) {
            const int32_t column = TruncatePixel(xMapping.ToPixel(point.x));
            return column >= sweep.first && column <= sweep.second;
        });
    });
}
