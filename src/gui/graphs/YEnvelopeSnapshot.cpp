/*
 * Copies a graph's envelope under its lock and afterwards works without that lock, giving the
 * pixels at which points, curvature handles, smoothing bars and the curve lie, and which of them
 * is under a given place. The copied points and `originals` run in parallel, so an index found in
 * the copy leads to the address of the point it was taken from. Curve heights come from the
 * computer, built from the copy. The mappings are not copied but read from the graph at each call,
 * so the graph must outlive the snapshot.
 */
#include "gui/graphs/YEnvelopeSnapshot.h"

#include "core/threads/YSynchronizer.h"
#include "gui/window/YStyle.h"

#include <cmath>

namespace {

// How far the pointer may be off.
constexpr int32_t kPointReach = 5;
constexpr int32_t kHandleReach = 4;
constexpr int32_t kCurveReach = 2;

YPoint Truncate(YVector2DT<double> pixel) { return {TruncatePixel(pixel.x), TruncatePixel(pixel.y)}; }

template <typename Test> int32_t FindFirst(int32_t count, const Test& isHit)
{
    for (int32_t i = 0; i < count; ++i) {
        if (isHit(i)) {
            return i;
        }
    }
    return -1;
}

} // namespace

YEnvelopeSnapshot::YEnvelopeSnapshot(const YEnvelopeGraph& graph)
    : graph(graph)
{
    {
        // One lock covers both copies. If a point were added or removed between them, index i
        // would no longer mean the same point in `envelope` and `originals`.
        const YLockGuard guard(graph.envelopeLock);
        envelope = *graph.envelope;
        originals.assign(graph.envelope->points.begin(), graph.envelope->points.end());
    }
    // Needs the copy alone, so it runs after the guard has ended and the sound need not wait for
    // it.
    computer.Build(envelope);
}

// Compares addresses and never reads through `original`, so a point that has since been deleted
// may be passed; one that was not in the envelope at the copy gives null.
const YEnvelopePoint* YEnvelopeSnapshot::FindCopy(const YEnvelopePoint* original) const
{
    const int32_t index = FindFirst(GetCount(), [&](int32_t i) { return originals[i] == original; });
    return index < 0 ? nullptr : envelope.points[index];
}

YEnvelopePointRefs YEnvelopeSnapshot::GetSelected() const
{
    YEnvelopePointRefs selected;
    for (int32_t i = 0; i < GetCount(); ++i) {
        if ((*this)[i].flags & YEnvelopePoint::Selected) {
            selected.push_back(originals[i]);
        }
    }
    return selected;
}

int32_t YEnvelopeSnapshot::Scale(int32_t length) const
{
    return graph.shownIn ? graph.shownIn->GetStyle().ScaleX(length) : length;
}

YVector2DT<double> YEnvelopeSnapshot::GetPosition(int32_t index) const
{
    return {graph.xMapping.ToPixel((*this)[index].x), graph.yMapping.ToPixel((*this)[index].y)};
}

std::optional<YPoint> YEnvelopeSnapshot::GetCurvatureHandle(int32_t index) const
{
    constexpr double kUpright = 1e-5;
    const YEnvelopePoint& start = (*this)[index];
    const YEnvelopePointKind& kind = EnvelopePointKindTable[static_cast<int32_t>(start.type)];
    if (index + 1 == GetCount() || !(kind.usesC || kind.usesCX)) {
        return {};
    }
    const YEnvelopePoint& end = (*this)[index + 1];
    double x = start.x, y = (start.y + end.y) / 2;
    // Here -1 is the start and 1 the end: from x = 0.2 to 0.6, a `cx` of 0.5 gives a fraction of
    // 0.75 and so x = 0.5.
    if (!kind.hasHandleOnCurve) {
        x = std::lerp(start.x, end.x, (1 + start.cx) / 2);
        y = std::lerp(start.y, end.y, (1 + start.c) / 2);
    } else if (end.x - start.x >= kUpright) {
        // A nearly upright line has many heights at almost one x, so it skips this and keeps the
        // handle at the start's x, halfway up.
        x = (start.x + end.x) / 2;
        y = computer.GetValue(x);
    }
    return Truncate({graph.xMapping.ToPixel(x), graph.yMapping.ToPixel(y)});
}

std::pair<int32_t, int32_t> YEnvelopeSnapshot::GetSmoothingBar(
    int32_t index, int32_t (*toInteger)(double)) const
{
    const auto [from, to] = envelope.GetSmoothingReach(index);
    const int32_t middle = toInteger(GetPosition(index).x);
    const int32_t least = Scale(kLeastSmoothingBar);
    // With the point at pixel 100, a reach of 97 to 130 and a least length of 8, the bar runs from
    // 92 to 130.
    return {std::min(toInteger(graph.xMapping.ToPixel(from)), middle - least),
        std::max(toInteger(graph.xMapping.ToPixel(to)), middle + least)};
}

bool YEnvelopeSnapshot::IsNear(YPoint a, YPoint b, int32_t reach) const
{
    return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)) <= Scale(reach);
}

int32_t YEnvelopeSnapshot::HitTestPoint(YPoint place) const
{
    return FindFirst(
        GetCount(), [&](int32_t i) { return IsNear(Truncate(GetPosition(i)), place, kPointReach); });
}

int32_t YEnvelopeSnapshot::HitTestCurvatureHandle(YPoint place) const
{
    return FindFirst(GetCount(), [&](int32_t i) {
        const std::optional<YPoint> handle = GetCurvatureHandle(i);
        return handle && IsNear(*handle, place, kHandleReach);
    });
}

int32_t YEnvelopeSnapshot::HitTestSmoothing(YPoint place) const
{
    return FindFirst(GetCount() < 2 ? 0 : GetCount(), [&](int32_t i) {
        const auto [left, right] = GetSmoothingBar(i, TruncatePixel);
        // Both places share one x, so the reach limits the height alone.
        return place.x >= left && place.x <= right
            && IsNear({place.x, TruncatePixel(GetPosition(i).y)}, place, kPointReach);
    });
}

int32_t YEnvelopeSnapshot::HitTestCurve(YPoint place) const
{
    const double x = graph.xMapping.ToValue(place.x);
    if (!IsNear({place.x, TruncatePixel(graph.yMapping.ToPixel(computer.GetValue(x)))}, place, kCurveReach)) {
        return -1;
    }
    // An x right on a point belongs to the line that starts there, and at or beyond the last point
    // there is none. An empty envelope gives a count of -1, for which the loop does not run.
    return FindFirst(GetCount() - 1, [&](int32_t i) { return (*this)[i].x <= x && x < (*this)[i + 1].x; });
}
