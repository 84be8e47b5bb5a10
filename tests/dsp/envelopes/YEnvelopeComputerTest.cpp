/*
 * Checks how an envelope's points become a curve that can be read at any x. Build prepares the
 * curve; GetValue then reads single places, optionally with a cursor, and ComputeDouble and
 * ComputeFloat fill evenly spaced runs. The tests cover the shape of each segment, its joints and
 * rounded corners, and whether runs agree with single values. Small helpers build the envelopes,
 * in which a point's type shapes the segment that starts at it.
 */
#include "dsp/envelopes/YEnvelopeComputer.h"

#include "tests/TextPrinting.h"

#include "core/Globals.h"
#include "dsp/envelopes/YEnvelope.h"
#include "tests/AllocationCounter.h"

#include <cmath>

using Type = YEnvelopePointType;

static YEnvelope MakeEnvelope(std::initializer_list<YEnvelopePoint> points)
{
    YEnvelope envelope;
    for (const YEnvelopePoint& point : points) {
        envelope.points.Add(std::make_unique<YEnvelopePoint>(point));
    }
    return envelope;
}

static YEnvelopeComputer MakeComputer(std::initializer_list<YEnvelopePoint> points)
{
    YEnvelopeComputer computer;
    // The envelope is a temporary that is gone after this line, so the computer must not need it
    // once Build returns.
    computer.Build(MakeEnvelope(points));
    return computer;
}

static YEnvelopePoint MakePoint(double x, double y, Type type = Type::Mode2, double c = 0, double cx = 0)
{
    YEnvelopePoint point{x, y};
    point.type = type;
    point.c = c;
    point.cx = cx;
    return point;
}

static YEnvelopePoint MakeRoundPoint(double x, double y, double smoothing)
{
    YEnvelopePoint point{x, y};
    point.smoothX1 = smoothing;
    return point;
}

// Rises and falls through every type of point.
static YEnvelope MakeMixedEnvelope()
{
    YEnvelope envelope;
    for (int i = 0; i <= 24; ++i) {
        // Each of the twelve types comes twice in a row, once rising and once falling. The
        // curvature repeats after 3 points and the smoothing after 5, so their combinations vary
        // along the curve. The last point starts no segment.
        YEnvelopePoint point =
            MakePoint(i / 24.0, i % 2, static_cast<Type>(i / 2 % 12), i % 3 * 0.4 - 0.35, 0.3);
        point.smoothX1 = i % 5 * 0.25;
        envelope.points.Add(std::make_unique<YEnvelopePoint>(point));
    }
    return envelope;
}

TEST(YEnvelopeComputer, DrawsTheShapeOfEachPointType)
{
    const double sine = (1 - std::sqrt(0.5)) / 2;
    const struct {
        Type type;
        double c, cx;
        double values[4]; // at 0, 1/4, 1/2 and 3/4
    } cases[] = {
        {Type::Mode1, 0, 0, {0, 0.25, 0.5, 0.75}},
        {Type::Mode1, 1, 0, {0, 0.0625, 0.25, 0.5625}},
        {Type::Mode1, -1, 0, {0, 0.4375, 0.75, 0.9375}},
        {Type::Mode2, 1, 0, {0, 0.00390625, 0.0625, 0.31640625}},
        {Type::Mode2, -1, 0, {0, 0.68359375, 0.9375, 0.99609375}},
        {Type::Mode3, 0.3, 0, {0, 0.01357125860588, 0.0783372262026, 0.2412073174910}},
        {Type::Mode3, -0.3, 0, {0, 0.8739313680502, 0.9683671462373, 0.9955750656846}},
        {Type::Free1, 0.5, 0.5, {0, 0.25, 0.5, 0.75}},
        {Type::Free1, 1, -1, {0, 0.75, 2 * std::sqrt(0.5) - 0.5, 2 * std::sqrt(0.75) - 0.75}},
        {Type::Free1, -1, 1, {0, 1.75 - std::sqrt(3), 1.5 - std::sqrt(2), 0.25}},
        {Type::Double1, 1, 0, {0, 0.03125, 0.5, 0.96875}},
        {Type::Smooth1, 0, 0, {0, 0.15625, 0.5, 0.84375}},
        {Type::Stairs, 0.1, 0, {0, 0, 0, 0}},
        {Type::Stairs, 0.25, 0, {0, 0.25, 0.5, 0.75}},
        {Type::Pulses, 0, 0, {0, 0, 1, 1}},
        {Type::Pulses, 0.18, 0, {1, 0, 1, 0}},
        {Type::Saw, 0.18, 0, {0, 0.5, 0, 0.5}},
        {Type::Saw, -0.18, 0, {1, 0.5, 1, 0.5}},
        {Type::Triangles, 0.18, 0, {0, 0.75, 0.5, 0.25}},
        {Type::Sines, 0, 0, {0, sine, 0.5, 1 - sine}},
    };
    for (const auto& [type, c, cx, values] : cases) {
        // The segment runs from 0 to 1 in both directions, so its values are the bare shape: Mode2
        // with c 1 is the fourth power, 0.25^4 = 0.00390625.
        const YEnvelopeComputer computer = MakeComputer({MakePoint(0, 0, type, c, cx), MakePoint(1, 1)});
        for (int i = 0; i < 4; ++i) {
            EXPECT_NEAR(computer.GetValue(i / 4.0), values[i], 1e-12)
                << ToStd(GetEnvelopePointTypeName(type)) << ", c " << c << ", quarter " << i;
        }
        // Outside the points the end levels hold, even for pulses that start at 1.
        EXPECT_EQ(computer.GetValue(-1), 0);
        EXPECT_EQ(computer.GetValue(1), 1);
    }
}

TEST(YEnvelopeComputer, KeepsACurveExactFarOut)
{
    const YEnvelopeComputer computer =
        MakeComputer({MakePoint(1e7, 0, Type::Mode2, 1), MakePoint(1e7 + 32, 1), MakePoint(2e7, 1)});
    // The middle must give 0.5^4. Powers of x itself would reach 1e28, where a double can no
    // longer tell such values apart, so x has to be taken relative to the segment's start.
    EXPECT_NEAR(computer.GetValue(1e7 + 16), 0.0625, 1e-12);
}

TEST(YEnvelopeComputer, TakesFewPointsAndJumps)
{
    YEnvelope envelope;
    envelope.minY = -3;
    YEnvelopeComputer computer;
    EXPECT_EQ(computer.GetValue(7), 0);
    computer.Build(envelope);
    EXPECT_EQ(computer.GetValue(7), -1);
    envelope = MakeEnvelope({{0.5, 0.25}});
    computer.Build(envelope);
    EXPECT_EQ(computer.GetValue(0), 0.25);
    EXPECT_EQ(computer.GetValue(1), 0.25);

    envelope = MakeEnvelope({{0, 0}, {0.5, 0}, {0.5, 1}, {1, 1}});
    computer.Build(envelope);
    // Of two points at the same x the later one counts from x on; the closest double below still
    // belongs to the earlier one.
    EXPECT_EQ(computer.GetValue(std::nextafter(0.5, 0)), 0);
    EXPECT_EQ(computer.GetValue(0.5), 1);

    // The types end at 11. Build has to reject the point before it touches the finished curve, as
    // the check below still reads the old one.
    envelope.points[0]->type = static_cast<Type>(12);
    EXPECT_EQ(MessageOf([&] { computer.Build(envelope); }), "Invalid control point type.");
    EXPECT_EQ(computer.GetValue(0.75), 1) << "keeps the curve";
}

TEST(YEnvelopeComputer, ConnectsSmoothSegmentsToTheirNeighbours)
{
    // A straight line stays one when the middle takes over the slopes beside it.
    const YEnvelopeComputer line =
        MakeComputer({{0, 0}, MakePoint(0.25, 0.25, Type::Smooth1), {0.75, 0.75}, {1, 1}});
    EXPECT_NEAR(line.GetValue(0.4), 0.4, 1e-12);

    // The peak keeps the mean of +4 and -2; the valley behind it is flat.
    const YEnvelopeComputer averaged =
        MakeComputer({{0, 0}, MakePoint(0.25, 1, Type::Smooth2), MakePoint(0.75, 0, Type::Smooth2), {1, 1}});
    // The slope is measured over a millionth behind the peak, where the mean of 4 and -2 is 1.
    EXPECT_NEAR((averaged.GetValue(0.25 + 1e-6) - 1) / 1e-6, 1, 1e-4);
    EXPECT_NEAR(averaged.GetValue(0.75 - 1e-6) / 1e-6, 0, 1e-4);

    // Neither a tooth's jump nor a vertical end sends the curve off.
    for (const YEnvelopePoint& neighbour : {MakePoint(0, 0, Type::Saw), MakePoint(0, 0, Type::Mode3, 1)}) {
        const YEnvelopeComputer steep = MakeComputer({neighbour, MakePoint(0.5, 1, Type::Smooth1), {1, 0}});
        for (double x = 0.5; x < 1; x += 0.01) {
            EXPECT_LE(std::abs(steep.GetValue(x)), 2.001);
        }
    }
}

TEST(YEnvelopeComputer, RoundsCorners)
{
    const YEnvelopeComputer whole = MakeComputer({{0, 0}, MakeRoundPoint(0.5, 1, 1), {1, 0}});
    // A smoothing of 1 reaches half way into both segments, to 0.25 and 0.75, where the level is
    // 0.5. With 0.5 it reaches to 0.375, where it is 0.75, and the middle becomes (0.75 + 1) / 2 =
    // 0.875.
    EXPECT_NEAR(whole.GetValue(0.5), 0.75, 1e-12) << "half way between the ends' 0.5 and the point's 1";
    EXPECT_NEAR(whole.GetValue(0.25), 0.5, 1e-12);
    EXPECT_NEAR(whole.GetValue(0.2), 0.4, 1e-12) << "nothing changes outside";

    const YEnvelopeComputer half = MakeComputer({{0, 0}, MakeRoundPoint(0.5, 1, 0.5), {1, 0}});
    EXPECT_NEAR(half.GetValue(0.5), 0.875, 1e-12);
    EXPECT_NEAR(half.GetValue(0.375), 0.75, 1e-12);
}

TEST(YEnvelopeComputer, RoundsACornerUpToAJumpAlikeEverywhere)
{
    // The corner reaches to the middle of the pulses, where the upper one starts.
    for (int i = 0; i < 100; ++i) {
        const double x = 0.0123456789 * i;
        YEnvelopePoint corner = MakeRoundPoint(x + 0.3, 0, 1);
        corner.type = Type::Pulses;
        const YEnvelopeComputer computer = MakeComputer({{x, 0}, corner, {x + 0.6, 1}});
        // The corner ends at x + 0.45, right on the jump. Rounding of x may put that end on either
        // side, yet the curve has to head for the upper level with each of the hundred offsets.
        EXPECT_NEAR(computer.GetValue(x + 0.449999), 1, 1e-4) << x;
    }
}

TEST(YEnvelopeComputer, ComputesRunsLikeSingleValues)
{
    constexpr int kCount = 1000;
    const YEnvelope envelope = MakeMixedEnvelope();
    const bool hadSSE2 = ProcessorFeatures.sse2;
    for (const bool sse2 : {hadSSE2, false}) {
        // Set before Build, so that building and computing both see the flag. The second pass
        // always goes without SSE2.
        ProcessorFeatures.sse2 = sse2;
        YEnvelopeComputer computer;
        computer.Build(envelope);
        double doubles[kCount];
        float floats[kCount];
        // The run starts before the first point and ends at about 1.1, behind the last.
        computer.ComputeDouble(doubles, -0.0987, 1.2 / kCount, kCount);
        computer.ComputeFloat(floats, -0.0987, 1.2 / kCount, kCount);

        YEnvelopeComputer::Cursor cursor;
        for (int i = 0; i < kCount; ++i) {
            // 7 and 1000 share no factor, so each index comes up once. The cursor moves ahead in
            // steps of seven and is thrown back at each wrap, and neither may change a value.
            const int k = i * 7 % kCount; // there and back
            EXPECT_NEAR(doubles[k], computer.GetValue(-0.0987 + k * 1.2 / kCount, cursor), 1e-9) << k;
            EXPECT_EQ(floats[k], static_cast<float>(doubles[k])) << k;
        }
    }
    ProcessorFeatures.sse2 = hadSSE2;
}

TEST(YEnvelopeComputer, CountsABorderOfStairsToTheRunBefore)
{
    const YEnvelopeComputer stairs = MakeComputer({MakePoint(0, 0, Type::Stairs, 0.25), {1, 1}});
    double values[5];
    stairs.ComputeDouble(values, 0, 0.25, 5);
    // A run of equal values includes the border it runs up to, so 0.25 still gives 0. The next run
    // starts at 0.5 with that step's value and takes in 0.75. A single lookup counts the border to
    // the new step.
    EXPECT_EQ(std::vector(values, values + 5), (std::vector{0.0, 0.0, 0.5, 0.5, 1.0}));
    EXPECT_EQ(stairs.GetValue(0.25), 0.25);

    // The next border is 2.5e299 samples away, so the length of the run has to be limited before
    // it becomes an integer.
    stairs.ComputeDouble(values, 0, 1e-300, 5); // a run far longer than any count
    EXPECT_EQ(values[4], 0);
}

TEST(YEnvelopeComputer, AllocatesOnlyToGrow)
{
    const YEnvelope envelope = MakeMixedEnvelope();
    YEnvelopeComputer computer;
    computer.Build(envelope);
    float values[64];

    // Counting starts after the first Build, which may allocate; the second has as many points and
    // must manage with the memory it finds.
    const AllocationCounter allocations;
    computer.Build(envelope);
    computer.ComputeFloat(values, 0, 1.0 / 64, 64);
    EXPECT_EQ(allocations.GetCount(), 0);
}
