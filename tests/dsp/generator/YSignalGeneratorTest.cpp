/*
 * Renders one-period signals and compares them with levels worked out by hand. MakeGenerator hands
 * out a generator that has already computed one pure shape; the tests then change its public
 * settings. A change reaches GetPeriod and GetValue only after Compute, or after RequestUpdate
 * followed by UpdateIfPending, so each check comes after one of these. The last tests cover
 * resetting, allocation and use by two threads at once.
 */
#include "dsp/generator/YSignalGenerator.h"

#include "tests/AllocationCounter.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <thread>

using std::numbers::pi;

// A whole shapePosition selects one shape unmixed, since the scale uses the numbers of
// YSignalShape. The first Compute is made here so that tests can read the period at once and later
// updates start from a generator that has run before.
static std::unique_ptr<YSignalGenerator> MakeGenerator(YSignalShape shape = YSignalShape::Sine)
{
    auto generator = std::make_unique<YSignalGenerator>();
    generator->shapePosition = static_cast<double>(shape);
    generator->Compute();
    return generator;
}

// With its only point at the start, the envelope holds this level over the whole period, which
// lets the tests treat it as a constant.
static void SetLevel(YEnvelope& envelope, double level)
{
    envelope.points.Clear();
    envelope.points.Add(std::make_unique<YEnvelopePoint>(0, level));
}

TEST(YSignalGenerator, StartsAsASineThatRepeats)
{
    const auto generator = MakeGenerator();
    // Phases outside 0 to 1 wrap: 17.3 reads as 0.3 and -0.25 as 0.75. At 0.99995 the place is
    // about 8191.6, between the last point and the first, so reading has to cross the seam. Adding
    // 1 to -1e-20 rounds to exactly 1, which must not lead past the end of the table.
    for (const double phase : {0.0, 0.1, 0.25, 0.5, 0.7654321, 0.99995, 1.0, 1.25, 17.3, -0.25, -1e-20}) {
        EXPECT_NEAR(generator->GetValue(phase), std::sin(2 * pi * phase), 1e-6) << phase;
    }
    // There is no right level for these, but they must not turn into a wild index or spread into
    // the sound.
    EXPECT_TRUE(std::isfinite(generator->GetValue(NAN)));
    EXPECT_TRUE(std::isfinite(generator->GetValue(INFINITY)));
}

TEST(YSignalGenerator, MixesNeighbouringShapes)
{
    const auto generator = MakeGenerator();
    // The share belongs to the later shape: at 1.25 the period is 0.75 of Triangle plus 0.25 of
    // SinePower8. At 15 the last shape stands alone.
    const struct {
        double position;
        YSignalShape before, after;
        double share;
    } cases[] = {
        {4.5, YSignalShape::SineSquare, YSignalShape::Sine, 0.5},
        {1.25, YSignalShape::Triangle, YSignalShape::SinePower8, 0.25},
        {15, YSignalShape::Noise, YSignalShape::Mess, 1},
        {17, YSignalShape::Noise, YSignalShape::Mess, 1},
    };
    for (const auto& [position, before, after, share] : cases) {
        generator->shapePosition = position;
        generator->Compute();
        // Compute writes the limited position back into the setting, so 17 reads as 15 afterwards.
        EXPECT_EQ(generator->shapePosition, std::min(position, 15.0));
        for (const int point : {300, 1000, 2500}) {
            EXPECT_NEAR(generator->GetPeriod()[point],
                (1 - share) * GetSignalShape(before)[point] + share * GetSignalShape(after)[point], 2e-4)
                << position;
        }
    }
}

// The signal's level in its first and in its second half, before the highest one becomes 1.
TEST(YSignalGenerator, CoversEachLayerByTheNext)
{
    const auto generator = MakeGenerator(YSignalShape::Rectangle); // 1 and -1
    SetLevel(generator->shapeEnvelope, 0.5);
    // Two steps meet at point 4096, where the rectangle changes sign too. Points 1000 and 5000
    // therefore each see one constant level from every layer.
    generator->steps.count = 2;
    generator->steps.values[0] = 0.8f;
    generator->steps.values[1] = 0.2f;
    generator->customWaveform.fill(-0.25f);
    generator->customSampleLoaded = true;
    // Envelope depth 0.5 gives 0.5 * 1 + 0.5 * 0.5 = 0.75 in the first half and -0.5 + 0.25 =
    // -0.25 in the second. In the row 1, 1, 0.5 the steps hide the envelope and the sample covers
    // half of them: 0.4 - 0.125 = 0.275 and 0.1 - 0.125 = -0.025.
    const struct {
        double envelope, steps, sample, first, second;
    } cases[] = {
        {0, 0, 0, 1, -1},
        {0.5, 0, 0, 0.75, -0.25},
        {1, 0, 0, 0.5, 0.5},
        {0.5, 0.5, 0, 0.575, -0.075},
        {1, 0.5, 0, 0.65, 0.35}, // the steps count once
        {1, 0.5, 0.5, 0.1, 0.025},
        {0, 1, 0, 0.8, 0.2},
        {1, 1, 0.5, 0.275, -0.025},
        {1, 1, 1, -0.25, -0.25},
    };
    for (const auto& [envelope, steps, sample, first, second] : cases) {
        generator->envelopeDepth = envelope;
        generator->steps.depth = steps;
        generator->customDepth = sample;
        generator->Compute();
        // The period is scaled by its larger side, so 0.75 and -0.25 come out as 1 and -1/3. The
        // quietest row peaks at 0.1, which a tenfold gain just brings to 1.
        const double peak = std::max(std::abs(first), std::abs(second));
        EXPECT_NEAR(generator->GetPeriod()[1000], first / peak, 1e-5) << envelope << steps << sample;
        EXPECT_NEAR(generator->GetPeriod()[5000], second / peak, 1e-5) << envelope << steps << sample;
    }

    // All three depths are still 1 from the last row. Without the sample the steps show again, and
    // 0.2 / 0.8 is 0.25.
    generator->customSampleLoaded = false;
    generator->Compute();
    EXPECT_EQ(generator->GetPeriod()[5000], 0.25f) << "without a sample its depth counts for nothing";
}

TEST(YSignalGenerator, RaisesQuietSignalsOnlySoFar)
{
    const auto generator = MakeGenerator();
    generator->envelopeDepth = 1;
    // The gain stops at ten: 0.05 reaches 0.5 only, while 0.2 needs just five and gets to 1.
    // Silence stays 0 instead of being divided by its own peak.
    for (const auto& [level, result] : {std::pair(0.05, 0.5), {0.0, 0.0}, {0.2, 1.0}}) {
        SetLevel(generator->shapeEnvelope, level);
        generator->Compute();
        EXPECT_NEAR(generator->GetPeriod()[77], result, 1e-6);
    }
}

TEST(YSignalGenerator, DrawsSteps)
{
    const auto generator = MakeGenerator();
    generator->steps.count = 3; // spans end at 2730, 5461 and 8192
    generator->steps.values[0] = 1;
    generator->steps.values[1] = -0.5f;
    generator->steps.values[2] = 0.5f;
    generator->steps.types[2] = 1; // linear up
    // The factor 0.8 scales the step values, so 1 becomes 0.8 and -0.5 becomes -0.4, but not the
    // base: the rising step starts at a full -1 with baseLowest, else at 0, and both end at 0.5 *
    // 0.8. Flat steps do not depend on the base. The points on either side of 2730 and 5461 fix
    // where the spans change.
    const struct {
        bool baseLowest;
        int point;
        double level;
    } cases[] = {
        {true, 0, 0.8},
        {true, 2729, 0.8},
        {true, 2730, -0.4},
        {true, 5460, -0.4},
        {true, 5461, -1},
        {true, 8191, 0.4},
        {false, 2730, -0.4},
        {false, 5461, 0},
        {false, 8191, 0.4},
    };
    for (const auto& [baseLowest, point, level] : cases) {
        generator->steps.baseLowest = baseLowest;
        YSignalGenerator::Period period;
        generator->RenderSteps(period.data(), 0.8);
        EXPECT_NEAR(period[point], level, 1e-6) << baseLowest << " " << point;
    }
}

// The full saw falls evenly, so its level tells from which point it was taken.
TEST(YSignalGenerator, MovesPointsWithinThePeriod)
{
    using Operations = YSignalGenerator::OperationsPart;
    // Each row names the point that should be read in place of `point`. A phase of 0.25 moves the
    // signal later by 2048 points, so 4096 shows what stood at 2048; a phase of 1 comes round to
    // the start. For skew 1 at u = 0.25 the polynomial gives 0.0625 - 0.375 + 0.75 = 0.4375, which
    // is point 3584 of 8192.
    const struct {
        const char* name;
        YSharedValue<double> Operations::*setting;
        double amount;
        int point;
        double source;
    } cases[] = {
        {"phase", &Operations::phase, 0.25, 4096, 2048},
        {"phase", &Operations::phase, -0.25, 4096, 6144},
        {"phase", &Operations::phase, 1, 4096, 4096},
        {"skew", &Operations::skew, 1, 2048, 3584}, // 4 u^3 - 6 u^2 + 3 u
        {"skew", &Operations::skew, -1, 2048, 1536}, // (-4 u^3 + 6 u^2 + u) / 3
        {"full skew", &Operations::fullSkew, 1, 7372, 8191 * std::pow(0.9, 10)},
        {"full skew", &Operations::fullSkew, -1, 819, 8191 * (1 - std::pow(0.9, 10))},
        {"halve", &Operations::halve, 1, 4095, 2047.5},
        {"halve", &Operations::halve, -1, 4097, 6143.5},
        {"halve", &Operations::halve, 0.5, 6143, 4095},
    };
    for (const auto& [name, setting, amount, point, source] : cases) {
        // A fresh generator for each row keeps the settings from adding up.
        const auto generator = MakeGenerator(YSignalShape::FullSaw);
        generator->operations.*setting = amount;
        generator->Compute();
        // The full saw is 1 - i / 4096 at point i, and this turns a level back into i. It works
        // because the peak stays at 1, or next to it, so scaling leaves the levels alone.
        EXPECT_NEAR((1 - generator->GetPeriod()[point]) * 4096, source, 1.5) << name << " " << amount;
    }

    const auto generator = MakeGenerator(YSignalShape::FullSaw);
    generator->operations.transformEnabled = true;
    // Lowering the end of the curve to 0.5 makes the last point read from the middle of the
    // period, hence 4096 reads 2048.
    generator->operations.transform.points[1]->y = 0.5;
    generator->Compute();
    EXPECT_NEAR((1 - generator->GetPeriod()[4096]) * 4096, 2048, 1.5) << "half the period in a whole one";
}

TEST(YSignalGenerator, AddsItselfAtHigherFrequencies)
{
    const auto generator = MakeGenerator();
    // Index n stands for n + 2 times the frequency, as the sum below shows: 1 is the third partial
    // and 6 the eighth. The phase 0.25003 is 2048.25 points, so the shift must be interpolated and
    // not rounded to a point. A negative amount subtracts.
    generator->operations.harmonicAmounts[1] = 0.5;
    generator->operations.harmonicPhases[1] = 0.25003;
    generator->operations.harmonicAmounts[6] = -0.25;
    generator->Compute();
    const auto sum = [](double phase) {
        return std::sin(2 * pi * phase) + 0.5 * std::sin(2 * pi * (3 * phase + 0.25003))
            - 0.25 * std::sin(16 * pi * phase);
    };
    // The expected peak is sought on the same 8192 points that the generator scales by.
    double peak = 0;
    for (int i = 0; i < kSignalPeriod; ++i) {
        peak = std::max(peak, std::abs(sum(i / 8192.0)));
    }
    for (const double phase : {0.0, 0.1, 0.33, 0.9}) {
        EXPECT_NEAR(generator->GetValue(phase), sum(phase) / peak, 1e-5) << phase;
    }
}

TEST(YSignalGenerator, SmoothsAndThenBendsTheLevels)
{
    const auto generator = MakeGenerator(YSignalShape::Rectangle);
    generator->smoothness = 0.5;
    generator->operations.amplitudeTransformEnabled = true;
    // The curve is turned upside down: level 1 goes to 0, level -1 to 1 and level 0 to 0.5, which
    // is (1 - level) / 2.
    generator->operations.amplitudeTransform.points[0]->y = 1;
    generator->operations.amplitudeTransform.points[1]->y = 0;
    generator->Compute();
    EXPECT_NEAR(generator->GetValue(0.25), 0, 1e-5);
    EXPECT_NEAR(generator->GetValue(0.75), 1, 1e-5);
    EXPECT_NEAR(generator->GetValue(0.5), 0.5, 0.02);
    // The period is smoothed as a ring, so point 0 is an edge from -1 to 1. At 64 points beyond it
    // the smoothed level is erf(1), about 0.843, and bending makes 0.079 of it.
    EXPECT_NEAR(generator->GetPeriod()[64], (1 - std::erf(1)) / 2, 0.02);
}

TEST(YSignalGenerator, SumsHarmonics)
{
    const auto generator = MakeGenerator();
    generator->mode = YSignalGeneratorMode::Harmonics;
    generator->Compute();
    EXPECT_NEAR(generator->GetValue(0.1), std::sin(0.2 * pi), 1e-5);

    generator->harmonics.phases[0] = 0.25f;
    generator->harmonics.magnitudes[2] = 0.5f; // a quarter of the level
    generator->harmonics.magnitudes[40] = 1; // not among the 32 that count
    generator->Compute();
    for (const double phase : {0.0, 0.1, 0.45}) {
        const double level = std::cos(2 * pi * phase) + 0.25 * std::sin(6 * pi * phase);
        // Dividing by the level at 0, where the expected sum is exactly 1, removes whatever common
        // factor the period was scaled by. Magnitude 0.5 counts as 0.25, its square.
        EXPECT_NEAR(generator->GetValue(phase) / generator->GetValue(0), level, 1e-4) << phase;
    }

    generator->harmonics = YSignalGenerator::HarmonicsPart();
    generator->harmonics.magnitudes[0] = 0;
    generator->Compute();
    // With no harmonic left there is no peak to scale by, and the result must be a plain 0.
    EXPECT_EQ(generator->GetValue(0.3), 0);
}

TEST(YSignalGenerator, FollowsChangesWhenItsReaderIsReady)
{
    const auto generator = MakeGenerator();
    generator->operations.phase = 0.25;
    // Setting a value alone requests nothing, so the old period goes on sounding.
    EXPECT_FALSE(generator->UpdateIfPending());
    EXPECT_NEAR(generator->GetValue(0), 0, 1e-6);

    generator->RequestUpdate();
    EXPECT_TRUE(generator->UpdateIfPending());
    EXPECT_NEAR(generator->GetValue(0), -1, 1e-6);
    EXPECT_EQ(generator->harmonics.magnitudes[1], 0);

    generator->harmonics.seed = 1;
    // Both requests are made before the reader takes either. One UpdateIfPending must serve both,
    // and the next one then finds nothing to do.
    generator->RequestAnalysis();
    generator->RequestUpdate();
    EXPECT_TRUE(generator->UpdateIfPending());
    EXPECT_NE(generator->harmonics.magnitudes[1], 0) << "a later change does not take the analysis back";
    EXPECT_FALSE(generator->UpdateIfPending());
}

TEST(YSignalGenerator, KeepsWhatIsDrawnWhenReset)
{
    const auto generator = MakeGenerator(YSignalShape::Triangle);
    generator->shapeEnvelope.points[1]->y = 0.5;
    generator->operations.skew = 0.5;
    generator->harmonics.magnitudes[7] = 1;
    const uint64_t seed = generator->harmonics.seed;
    generator->SetDefaults();
    // An unskewed triangle is 0.5 at an eighth of the period, so this holds only if the shape was
    // kept and the skew does not show. The harmonics are cleared and get a new seed, whereas the
    // drawn envelope survives.
    EXPECT_EQ(generator->GetPeriod()[1024], 0.5f);
    EXPECT_EQ(generator->shapeEnvelope.points[1]->y, 0.5);
    EXPECT_EQ(generator->harmonics.magnitudes[7], 0);
    EXPECT_NE(generator->harmonics.seed, seed);
}

TEST(YSignalGenerator, AllocatesNothingOnceItHasComputed)
{
    const auto generator = MakeGenerator(YSignalShape::Noise);
    generator->envelopeDepth = generator->steps.depth = generator->smoothness = 0.5;
    generator->operations.skew = generator->operations.fullSkew = generator->operations.halve = 0.5;
    generator->operations.transformEnabled = generator->operations.amplitudeTransformEnabled = true;
    for (const auto mode : {YSignalGeneratorMode::Normal, YSignalGeneratorMode::Harmonics}) {
        generator->mode = mode;
        // This first run may set up whatever memory the mode needs. Changing the smoothness
        // afterwards gives the counted update new work, with the other processing steps still
        // switched on.
        generator->Compute();
        generator->smoothness = 0.3;
        generator->RequestUpdate();
        const AllocationCounter allocations;
        generator->UpdateIfPending();
        EXPECT_EQ(allocations.GetCount(), 0);
    }
}

TEST(YSignalGenerator, ServesOneThreadWhileAnotherEditsIt)
{
    const auto generator = MakeGenerator();
    YLock processing;
    // The generator gets the very lock that the reading loop holds around each update and read, so
    // the two threads can exclude each other.
    generator->lock = &processing;
    std::thread editor([&] {
        for (int i = 0; i < 30; ++i) {
            generator->RandomizeHarmonicsGenerator(1);
            generator->AnalyseCustomSample();
            generator->SetFromWaveform(GetSignalShape(static_cast<YSignalShape>(i % 16)));
            generator->SetDefaults();
            generator->RequestAnalysis();
        }
    });
    for (int i = 0; i < 300; ++i) {
        const YLockGuard block(processing);
        generator->UpdateIfPending();
        // A failed EXPECT lets the loop go on. An ASSERT would return before the join, and
        // destroying a thread that is still joinable ends the program.
        EXPECT_LE(std::abs(generator->GetValue(i / 300.0)), 1.0001);
    }
    editor.join();
}
