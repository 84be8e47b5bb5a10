/*
 * Keeps the points of a curve within range and in order, works out how far the rounding of a
 * corner reaches, and stores the whole in XML. Loading ends with ValidatePoints; code that moves
 * points itself calls it afterwards, as YADSR does when it has joined its drawn shapes. The
 * reaches come from the distances between neighbours, so they need points sorted by x. The storing
 * functions make the same calls in both directions, and where one value decides how another is
 * read, their order matters.
 */
#include "dsp/envelopes/YEnvelope.h"

#include "core/text/NumberText.h"
#include "io/xml/StoredNumbers.h"
#include "values/StoredNames.h"

#include <algorithm>
#include <cmath>

// What separates points that would share their x.
static constexpr double kGap = 1e-10;

// Far beyond any use, and small enough for the powers that curves are made of.
static constexpr double kLargestCoordinate = 1e12;

// The row is the numeric value of a point's type. YEnvelopeComputer::Build throws for types beyond
// the table, so a new type needs a row here.
const YEnvelopePointKind EnvelopePointKindTable[12] = {
    {false, true, true, "Fastest, minimal curvature freedom."},
    {false, true, true, "Fast, average curvature freedom."},
    {false, true, true, "Very slow, very high curvature freedom."},
    {true, true, false, "Normal speed, curvature adjustable in both axes."},
    {false, true, true, "Double curved shape."},
    {false, false, true, "Fast, no curvature, provides smooth connection between neighboring segments."},
    {false, false, true, "Fast, no curvature, provides smooth connection between neighboring segments."},
    {false, true, false, "Stairs-like image, curvature controls number of stairs."},
    {false, true, false, "Pulses, curvature controls number of pulses."},
    {false, true, false, "Saw, curvature controls number of saw teeth."},
    {false, true, false, "Triangles, curvature controls number of triangles."},
    {false, true, false, "Sines, curvature controls number of waves."},
};

// Uses minX and maxX as they are at the call, so the range has to be set first. Points already
// present stay in front of the new ones.
void YEnvelope::AddEndPoints(double yStart, double yEnd)
{
    for (const auto& [x, y] : {std::pair(minX, yStart), std::pair(maxX, yEnd)}) {
        points.Add(std::make_unique<YEnvelopePoint>(x, y))->flags |= YEnvelopePoint::FixedX;
    }
}

// The minimum wins in an inverted range, and a NaN becomes the maximum.
static double ClampInto(double minimum, double maximum, double value)
{
    return std::max(std::min(maximum, value), minimum);
}

void YEnvelope::ValidatePoints()
{
    bool sorted = true;
    double previousX = minX;
    for (YEnvelopePoint* point : points) {
        point->x = ClampInto(minX, maxX, point->x);
        point->y = ClampInto(minY, maxY, point->y);
        sorted = sorted && previousX <= point->x;
        previousX = point->x;
    }

    // Free points yield to their neighbours; those with FixedX or Locked keep their place. Of two
    // free points at 0.3 the first goes to 0.3 - 1e-10. A free point behind a fixed one at maxX =
    // 1 would need 1 + 1e-10 and is removed; i steps back because the next point takes its index.
    for (int32_t i = 0; i < points.GetCount(); ++i) {
        YEnvelopePoint& point = *points[i];
        if (point.flags & (YEnvelopePoint::FixedX | YEnvelopePoint::Locked)) {
            continue;
        }
        if (i > 0 && points[i - 1]->x >= point.x) {
            point.x = points[i - 1]->x + kGap;
            if (point.x > maxX) {
                points.RemoveAt(i--);
                continue;
            }
        }
        if (i < points.GetCount() - 1 && point.x >= points[i + 1]->x) {
            point.x = points[i + 1]->x - kGap;
            if (point.x < minX) {
                points.RemoveAt(i--);
            }
        }
    }

    // The moves above do not bring fixed or locked points into order.
    if (!sorted) {
        SortPoints();
    }
}

void YEnvelope::SortPoints()
{
    const auto isPinned = [](const YEnvelopePoint& point) {
        return (point.flags & YEnvelopePoint::FixedX) && (point.flags & YEnvelopePoint::FixedY);
    };
    // Stable, because the order of points at one x gives the direction of the jump there. A point
    // fixed in both axes goes before the others at its x.
    std::stable_sort(points.GetItems(), points.GetItems() + points.GetCount(),
        [&](const YEnvelopePoint* a, const YEnvelopePoint* b) {
            return a->x != b->x ? a->x < b->x : isPinned(*a) && !isPinned(*b);
        });
}

// How far the smoothing of a point may reach to its left and to its right.
static std::pair<double, double> GetSmoothingWidths(const YList<YEnvelopePoint>& points, int32_t index)
{
    const YEnvelopePoint& point = *points[index];
    const bool isFirst = index == 0;
    const bool isLast = index == points.GetCount() - 1;
    if (isFirst && isLast) {
        return {0, 0};
    }
    // Half the way to each neighbour, so that two fully smoothed neighbours meet without
    // overlapping. With points at 0, 4 and 6 the middle one gets 2 and 1, or 1 and 1 when
    // Proportional. An end point mirrors its inner width.
    double left = isFirst ? 0 : (point.x - points[index - 1]->x) / 2;
    double right = isLast ? left : (points[index + 1]->x - point.x) / 2;
    if (isFirst) {
        left = right;
    }
    if (point.flags & YEnvelopePoint::Proportional) {
        left = right = std::min(left, right);
    }
    return {left, right};
}

YEnvelope::Reach YEnvelope::GetSmoothingReach(int32_t index) const
{
    const YEnvelopePoint& point = *points[index];
    const auto [left, right] = GetSmoothingWidths(points, index);
    // With LockSides the left amount serves both sides, whatever smoothX2 holds. A point at 4 with
    // widths 2 and 1 and a locked amount of 0.5 reaches from 3 to 4.5.
    const double rightAmount = point.flags & YEnvelopePoint::LockSides ? point.smoothX1 : point.smoothX2;
    return {point.x - point.smoothX1 * left, point.x + rightAmount * right};
}

YEnvelope::Reach YEnvelope::GetSmoothingRoom(int32_t index) const
{
    const auto [left, right] = GetSmoothingWidths(points, index);
    return {points[index]->x - left, points[index]->x + right};
}

void YEnvelope::Store(const YStoreContext& context)
{
    StoreFlag(context, "DrawingMode", drawingMode);
    StoreFlag(context, "SnapToGridX", snapToGridX);
    StoreFlag(context, "SnapToGridY", snapToGridY);
    StoreNumber(context, "OverrideUnitsX", overrideUnitsX);
    StoreNumber(context, "OverrideUnitsY", overrideUnitsY);
    // storeRanges is not stored itself, so the owner has to set it alike for saving and loading.
    if (storeRanges) {
        StoreNumber(context, "MinX", minX);
        StoreNumber(context, "MinY", minY);
        StoreNumber(context, "MaxX", maxX, 1);
        StoreNumber(context, "MaxY", maxY, 1);
    }
    StorePoints(context, points, "Point");
    if (!context.IsStoring()) {
        for (double* limit : {&minX, &minY, &maxX, &maxY}) {
            *limit = std::clamp(*limit, -kLargestCoordinate, kLargestCoordinate);
        }
        ValidatePoints();
    }
}

void ResetCustomAttackReleaseShapes(YEnvelope& attackShape, YEnvelope& releaseShape)
{
    for (YEnvelope* shape : {&attackShape, &releaseShape}) {
        // AddEndPoints appends, so the old points have to go first.
        shape->points.Clear();
        shape->minY = 0;
        shape->maxY = 4;
        shape->AddEndPoints(1, 1);
    }
}

// Documents from before there were flags say only whether a point is fixed.
static void StoreFlags(uint8_t& flags, const YStoreContext& context)
{
    if (context.IsStoring()) {
        context.item->SetIntAttribute("Flags", flags);
    } else if (const YString* const stored = context.item->FindAttribute("Flags")) {
        flags = static_cast<uint8_t>(StringToInteger(*stored));
    } else {
        flags = static_cast<uint8_t>(StringToInteger(context.GetAttribute("fixed")))
            | YEnvelopePoint::LockSides | YEnvelopePoint::Proportional;
    }
}

static void StoreAmount(const YStoreContext& context, const YString& name, double& amount, double lowest)
{
    StoreNumber(context, name, amount);
    if (!context.IsStoring()) {
        amount = std::clamp(amount, lowest, 1.0);
    }
}

void StorePoint(YEnvelopePoint& point, const YStoreContext& context)
{
    StoreNumber(context, "x", point.x);
    StoreNumber(context, "y", point.y);
    StoreAmount(context, "c", point.c, -1);
    StoreAmount(context, "cx", point.cx, -1);

    // c has to be loaded by now, because the type passed below depends on it.
    const bool isStraight = std::abs(point.c) < 1e-50;
    StoreName(
        context, "Type", point.type, isStraight ? YEnvelopePointType::Mode2 : YEnvelopePointType::Mode3);
    StoreFlags(point.flags, context);
    StoreName(context, "SmoothingType", point.smoothingType, YEnvelopeSmoothingType::Mode1);

    StoreAmount(context, "SmoothX1", point.smoothX1, 0);
    // Needs the flags loaded above. A locked right amount is not written; loading copies it from
    // the left one.
    if (!(point.flags & YEnvelopePoint::LockSides)) {
        StoreAmount(context, "SmoothX2", point.smoothX2, 0);
    } else if (!context.IsStoring()) {
        point.smoothX2 = point.smoothX1;
    }
}

void StorePoints(const YStoreContext& context, YList<YEnvelopePoint>& points, const YString& itemName)
{
    // Storing adds to the sub-items already there, so a reused item has to be cleared before, as
    // YADSR does for its drawn shapes.
    if (context.IsStoring()) {
        for (YEnvelopePoint* point : points) {
            StorePoint(*point, {context.mode, context.item->AddSubItem(itemName)});
        }
        return;
    }
    points.Clear();
    YXMLItemIterator items(*context.item, itemName);
    while (YXMLItem* item = items.Next()) {
        StorePoint(*points.Add(std::make_unique<YEnvelopePoint>()), {context.mode, *item});
    }
}
