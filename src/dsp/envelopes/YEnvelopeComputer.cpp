/*
 * Turns the points of an envelope into a row of items, each a curve that holds up to an end in x,
 * and evaluates them singly or in blocks. Build first fills uncutItems with a curve for each
 * stretch between points, then fits smooth segments to their neighbours, and finally cuts the
 * corners and inserts rounded pieces, which gives items. Values come from items alone: their ends
 * never decrease, and the last one takes everything beyond. A changed envelope has no effect until
 * the next Build.
 */
#include "dsp/envelopes/YEnvelopeComputer.h"

#include "core/YException.h"
#include "dsp/envelopes/EnvelopeItems.h"
#include "dsp/envelopes/YEnvelope.h"

#include <algorithm>
#include <optional>

using namespace YEnvelopeCurves;

static constexpr double kOpenEnd = 1.7e308;

// Points that are not further apart make a jump.
static constexpr double kSameX = 1e-8;

// Level 0 everywhere until the first Build. The lookups need at least one item.
YEnvelopeComputer::YEnvelopeComputer()
    : items{Item{0, kOpenEnd, Constant{0}}}
{
}

// uncutItems is left out: it is working storage that each Build fills anew.
YEnvelopeComputer::YEnvelopeComputer(const YEnvelopeComputer& other)
    : items(other.items)
{
}

YEnvelopeComputer& YEnvelopeComputer::operator=(const YEnvelopeComputer& other)
{
    items = other.items;
    return *this;
}

YEnvelopeComputer::~YEnvelopeComputer() = default;

static bool IsJump(const YEnvelopePoint& start, const YEnvelopePoint& end)
{
    // The 1e-10 that ValidatePoints puts between colliding points is below kSameX, so they still
    // count as a jump.
    return std::abs(end.x - start.x) <= kSameX;
}

// Whether the curve between two points depends on what lies beside them.
static bool NeedsNeighbours(const YEnvelopePoint& start, const YEnvelopePoint& end)
{
    return (start.type == YEnvelopePointType::Smooth1 || start.type == YEnvelopePointType::Smooth2)
        && !IsJump(start, end);
}

// For a smooth segment only a placeholder.
static YEnvelopeComputer::Item::Curve MakeCurve(const YEnvelopePoint& start, const YEnvelopePoint& end)
{
    const Span span{end.x - start.x, start.y, end.y};
    if (IsJump(start, end)) {
        return Constant{start.y};
    }
    // For these types c sets a number of repetitions, so they come before the tests that turn
    // equal levels or a zero c into a plain line.
    switch (start.type) {
    case YEnvelopePointType::Stairs:
        if (GetRepetitions(start.c) > 1) {
            return Stairs(span, start.c);
        }
        return Constant{start.y};
    case YEnvelopePointType::Pulses: return Pulses(span, start.c);
    case YEnvelopePointType::Saw: return Saw(span, start.c);
    case YEnvelopePointType::Triangles: return Triangles(span, start.c);
    case YEnvelopePointType::Sines: return Sines(span, start.c);
    default: break;
    }

    constexpr double kZero = 1e-20;
    const bool usesCX = start.type == YEnvelopePointType::Free1;
    if (std::abs(end.y - start.y) < kZero) {
        return Constant{start.y};
    }
    if (std::abs(start.c) < kZero && (!usesCX || std::abs(start.cx) < kZero)) {
        return Linear(span);
    }
    switch (start.type) {
    case YEnvelopePointType::Mode1: return Quadratic(span, start.c);
    case YEnvelopePointType::Mode2: return FourthOrder(span, start.c);
    case YEnvelopePointType::Mode3: return Exponential(span, start.c);
    case YEnvelopePointType::Double1: return Double(span, start.c);
    default:
        // cx and c place the control point in the rectangle between the points: width 10 and cx =
        // 0.5 give x = 7.5, levels 0 to 1 and c = -0.5 give y = 0.25. Both at 0 would put it on
        // the straight line, which Linear covers above.
        return Bezier(span, span.width * (start.cx + 1) / 2, start.y + (end.y - start.y) * (start.c + 1) / 2);
    }
}

void YEnvelopeComputer::Build(const YEnvelope& envelope)
{
    const YList<YEnvelopePoint>& points = envelope.points;
    // Checked before anything changes, so that the exception leaves the old curve in use.
    for (const YEnvelopePoint* point : points) {
        if (static_cast<uint32_t>(point->type) >= std::size(EnvelopePointKindTable)) {
            throw YException("Invalid control point type.");
        }
    }

    uncutItems.clear();
    if (points.IsEmpty()) {
        uncutItems.push_back({0, kOpenEnd, Constant{(envelope.minY + envelope.maxY) / 2}});
    } else {
        const int32_t last = points.GetCount() - 1;
        // Item i ends at point i and item i + 1 starts there; the later steps rely on this
        // numbering. This first item has no length, but gives the level for any x before the first
        // point.
        uncutItems.push_back({points[0]->x, points[0]->x, Constant{points[0]->y}});
        for (int32_t i = 0; i < last; ++i) {
            uncutItems.push_back({points[i]->x, points[i + 1]->x, MakeCurve(*points[i], *points[i + 1])});
        }
        uncutItems.push_back({points[last]->x, kOpenEnd, Constant{points[last]->y}});
        ConnectSmoothSegments(envelope);
    }
    RoundCorners(envelope);
}

// How far a curve may leave the levels between its ends.
struct Room {
    double below, above;
};

// Takes over the slopes beside it as far as the room allows: a steep neighbour would throw the curve far out
// of the picture, and an ADSR makes gains of it.
static Cubic MakeCubic(const Span& span, double startSlope, double endSlope, const Room& room)
{
    // Three times the mean slope never overshoots.
    const double free = 3 * (span.y1 - span.y0) / span.width;
    const double lowest = std::min(0.0, free);
    const double highest = std::max(0.0, free);
    // A rising start leaves at the top and a falling end returns from there, so the two slopes use
    // the room the opposite way. With equal ends and both slopes at that limit the curve rises by
    // 4 * above * t * (1 - t), t from 0 to 1, which is just `above` in the middle.
    const double down = 4 * room.below / span.width;
    const double up = 4 * room.above / span.width;
    return Cubic(span, std::clamp(startSlope, lowest - down, highest + up),
        std::clamp(endSlope, lowest - up, highest + down));
}

// The mean of the slopes to both neighbours; flat in a valley.
static double GetAverageSlope(
    const YEnvelopePoint& before, const YEnvelopePoint& point, const YEnvelopePoint& after)
{
    // ConnectSmoothSegments passes the point itself where a neighbour is lacking; the zero
    // distance then makes the slope flat.
    constexpr double kZero = 1e-50;
    if (point.x - before.x < kZero || after.x - point.x < kZero
        || point.y - 1e-20 <= std::min(before.y, after.y)) {
        return 0;
    }
    return ((point.y - before.y) / (point.x - before.x) + (after.y - point.y) / (after.x - point.x)) / 2;
}

void YEnvelopeComputer::ConnectSmoothSegments(const YEnvelope& envelope)
{
    const YList<YEnvelopePoint>& points = envelope.points;
    const int32_t last = points.GetCount() - 1;
    const double height = std::abs(envelope.maxY - envelope.minY);
    for (int32_t i = 0; i < last; ++i) {
        const YEnvelopePoint& start = *points[i];
        const YEnvelopePoint& end = *points[i + 1];
        if (!NeedsNeighbours(start, end)) {
            continue;
        }
        const YEnvelopePoint& after = *points[std::min(i + 2, last)];
        double startSlope, endSlope;
        if (start.type == YEnvelopePointType::Smooth2) {
            startSlope = GetAverageSlope(*points[std::max(i - 1, 0)], start, end);
            endSlope = GetAverageSlope(start, end, after);
        } else {
            // Going from left to right, the item before is already final. A smooth segment after
            // this one is still a placeholder, so this one ends flat, and a following Smooth1
            // starts from that slope.
            startSlope = uncutItems[i].GetLeftSlope(start.x);
            endSlope = NeedsNeighbours(end, after) ? 0 : uncutItems[i + 2].GetRightSlope(end.x);
        }
        uncutItems[i + 1].curve =
            MakeCubic({end.x - start.x, start.y, end.y}, startSlope, endSlope, {height, height});
    }
}

// The piece that replaces the corner at a point, or none.
static std::optional<YEnvelopeComputer::Item> RoundCorner(const YEnvelope& envelope, int32_t index,
    const YEnvelopeComputer::Item& before, const YEnvelopeComputer::Item& after)
{
    const YList<YEnvelopePoint>& points = envelope.points;
    const YEnvelopePoint& point = *points[index];
    if ((std::abs(point.smoothX1) < 1e-5 && std::abs(point.smoothX2) < 1e-5)
        || (index > 0 && IsJump(*points[index - 1], point))
        || (index + 1 < points.GetCount() && IsJump(point, *points[index + 1]))) {
        return {};
    }

    constexpr double kZero = 1e-50;
    const auto [from, to] = envelope.GetSmoothingReach(index);
    const Span span{to - from, before.GetLeftValue(from), after.GetRightValue(to)};
    if (span.width < kZero || (std::abs(span.y0 - span.y1) < kZero && std::abs(span.y0 - point.y) < kZero)) {
        return {};
    }

    const double low = std::min(span.y0, span.y1);
    const double high = std::max(span.y0, span.y1);
    const Room room{std::max(0.0, low - envelope.minY), std::max(0.0, envelope.maxY - high)};

    // Over the point where both tangents meet, when it lies between the ends.
    const double startSlope = before.GetLeftSlope(from);
    const double endSlope = after.GetRightSlope(to);
    const double turn = endSlope - startSlope;
    // Solves y0 + m * startSlope = y1 - (width - m) * endSlope for m. With width 2, both ends at
    // 0.5 and slopes 0.5 and -0.5, m is 1 and the control point lies at level 1. For a turn near 0
    // the result is meaningless and the condition below discards it.
    const double meeting = (span.y0 - span.y1 + span.width * endSlope) / turn;
    if (point.smoothingType == YEnvelopeSmoothingType::Mode1 && std::abs(turn) >= kZero && meeting >= 1e-10
        && meeting <= span.width - 1e-10) {
        // The curve goes at most half the way from its ends to the control point, hence twice the
        // room.
        const double control =
            std::clamp(span.y0 + meeting * startSlope, low - 2 * room.below, high + 2 * room.above);
        return YEnvelopeComputer::Item{from, to, Bezier(span, meeting, control)};
    }
    return YEnvelopeComputer::Item{from, to, MakeCubic(span, startSlope, endSlope, room)};
}

void YEnvelopeComputer::RoundCorners(const YEnvelope& envelope)
{
    items.clear();
    double reached = -kOpenEnd; // colliding points may step back a little
    // Ends must not decrease, or the binary search in FindItem fails.
    const auto add = [&](const Item& item, double end) {
        items.push_back(item);
        items.back().end = reached = std::max(reached, end);
    };
    for (int32_t i = 0; i < static_cast<int32_t>(uncutItems.size()); ++i) {
        // Corners are computed from uncut items, so rounding one does not affect the next. A
        // corner from 3 to 5 between segments 0 to 4 and 4 to 6 gives the ends 3, 5 and 6; the
        // second segment still starts at 4, but is used from 5 on.
        const std::optional<Item> corner = i < envelope.points.GetCount()
            ? RoundCorner(envelope, i, uncutItems[i], uncutItems[i + 1])
            : std::nullopt;
        add(uncutItems[i], corner ? corner->start : uncutItems[i].end);
        if (corner) {
            add(*corner, corner->end);
        }
    }
}

double YEnvelopeComputer::GetValue(double x) const { return items[FindItem(x)].GetValue(x); }

double YEnvelopeComputer::GetValue(double x, Cursor& cursor) const
{
    const int32_t last = static_cast<int32_t>(items.size()) - 1;
    // The cursor may date from before a Build that left fewer items. Starting there saves steps
    // when x moves little between calls, and leads to the same item as FindItem.
    int32_t item = std::min(cursor.item, last);
    while (item > 0 && x < items[item - 1].end) {
        --item;
    }
    while (item < last && x >= items[item].end) {
        ++item;
    }
    cursor.item = item;
    return items[item].GetValue(x);
}

void YEnvelopeComputer::ComputeFloat(float* target, double x, double step, int32_t count) const
{
    Compute(target, x, step, count);
}

void YEnvelopeComputer::ComputeDouble(double* target, double x, double step, int32_t count) const
{
    Compute(target, x, step, count);
}

template <typename Sample>
void YEnvelopeComputer::Compute(Sample* target, double x, double step, int32_t count) const
{
    const int32_t last = static_cast<int32_t>(items.size()) - 1;
    int32_t item = FindItem(x);
    while (count > 0) {
        const double end = items[item].end;
        // Counts the samples before the end: x = 0, step 3 and end 10 give 4, at 0, 3, 6 and 9,
        // and the next item goes on at 12. The walk moves forward through the items, so step must
        // not be negative.
        const int32_t run = item < last ? LimitRun(std::ceil((end - x) / step), count) : count;
        items[item].Compute(target, x, step, run);
        x = std::max(x + run * step, end); // rounding may have left it short
        target += run;
        count -= run;
        ++item;
    }
}

int32_t YEnvelopeComputer::FindItem(double x) const
{
    // Finds the first item that ends after x, so an x exactly on an end belongs to the next item,
    // and at a jump the later level counts. The last item is not searched; it is the answer when
    // no other fits.
    const auto found = std::upper_bound(
        items.begin(), items.end() - 1, x, [](double value, const Item& item) { return value < item.end; });
    return static_cast<int32_t>(found - items.begin());
}
