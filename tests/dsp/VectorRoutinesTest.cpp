/*
 * Runs single-precision array routines on small inputs and compares the results with values worked
 * out by hand or by plain scalar code. The fixture's tests run twice, with the global sse flag off
 * and on, and both settings have to meet the same expectations. A table pairs sample-by-sample
 * routines with scalar formulas, and one loop drives them over several lengths and offsets. The
 * resampling and filter tests stand outside the fixture and run once, with the flag as they find
 * it.
 */
#include "dsp/VectorRoutines.h"

#include "core/Globals.h"
#include "tests/ipp/BothPaths.h"

#include <array>
#include <cmath>
#include <limits>
#include <vector>

namespace {

// The flag is global, so a test that left it changed would also decide the path of tests that run
// later in the process.
class VectorRoutines : public BothPaths {
protected:
    void SetUp() override
    {
        BothPaths::SetUp();
        ProcessorFeatures.sse = GetParam();
    }
    void TearDown() override
    {
        ProcessorFeatures = features;
        BothPaths::TearDown();
    }

private:
    // Copied while the fixture is constructed, which comes before SetUp, so it holds the flags
    // from before the parameter went in.
    const YProcessorFeatures features = ProcessorFeatures;
};
INSTANTIATE_TEST_SUITE_P(, VectorRoutines, testing::Bool(), PathName);

// The same seed gives the same values. The unsigned product wraps modulo 2^32 and, read as signed
// and scaled by 2^-30, lands between -2 and 2: seed 1 becomes 2745024, about 0.00256.
std::vector<float> Noise(int count, unsigned seed)
{
    std::vector<float> values(count);
    for (float& value : values) {
        seed = seed * 214013 + 2531011;
        value = static_cast<float>(static_cast<int>(seed)) * 0x1p-30f;
    }
    return values;
}

// What a routine makes of whole arrays, and what that is for one sample.
struct ElementwiseCase {
    const char* name;
    void (*run)(float* target, const float* a, const float* b, int count);
    // Gets the target's value from before the call, so that routines that add to their target can
    // be described too.
    float (*expected)(float target, float a, float b);
};

// Constants stand both in the call and in the formula and have to change together. Results are
// compared exactly, so grouping counts as well: a * b * 0.3f rounds after a * b, and another order
// could differ in the last bit.
const ElementwiseCase kElementwiseCases[] = {
    {"VectorScale", [](float* t, const float*, const float*, int n) { VectorScale(t, n, 0.3f); },
        [](float t, float, float) { return t * 0.3f; }},
    {"VectorScaleCopy", [](float* t, const float* a, const float*, int n) { VectorScaleCopy(t, a, n, 0.3f); },
        [](float, float a, float) { return a * 0.3f; }},
    {"VectorAddScaled", [](float* t, const float* a, const float*, int n) { VectorAddScaled(t, a, n, 0.3f); },
        [](float t, float a, float) { return t + a * 0.3f; }},
    {"VectorClamp", [](float* t, const float*, const float*, int n) { VectorClamp(t, n, -0.5f, 0.7f); },
        [](float t, float, float) { return t < -0.5f ? -0.5f
                                        : t > 0.7f   ? 0.7f
                                                     : t; }},
    {"AddConstantSSE", [](float* t, const float*, const float*, int n) { AddConstantSSE(t, n, 0.3f); },
        [](float t, float, float) { return t + 0.3f; }},
    {"AddSSE", [](float* t, const float* a, const float*, int n) { AddSSE(t, a, n); },
        [](float t, float a, float) { return t + a; }},
    {"SubtractSSE", [](float* t, const float* a, const float*, int n) { SubtractSSE(t, a, n); },
        [](float t, float a, float) { return t - a; }},
    {"MultiplySSE", [](float* t, const float* a, const float* b, int n) { MultiplySSE(t, a, b, n); },
        [](float, float a, float b) { return a * b; }},
    {"MultiplyScaledSSE",
        [](float* t, const float* a, const float* b, int n) { MultiplyScaledSSE(t, a, b, n, 0.3f); },
        [](float, float a, float b) { return a * b * 0.3f; }},
    {"MultiplyAddSSE", [](float* t, const float* a, const float* b, int n) { MultiplyAddSSE(t, a, b, n); },
        [](float t, float a, float b) { return t + a * b; }},
    {"MultiplyAddScaledSSE",
        [](float* t, const float* a, const float* b, int n) { MultiplyAddScaledSSE(t, a, b, n, 0.3f); },
        [](float t, float a, float b) { return t + a * b * 0.3f; }},
    {"MixSSE", [](float* t, const float* a, const float* b, int n) { MixSSE(t, a, 0.3f, b, -2, n); },
        [](float, float a, float b) { return a * 0.3f + b * -2; }},
    {"PeakDecaySSE",
        [](float* t, const float* a, const float*, int n) { PeakDecaySSE(t, a, n, 0.9f, 0.01f); },
        [](float t, float a, float) { return std::max(t * 0.9f + 0.01f, a); }},
};

TEST_P(VectorRoutines, TreatEverySampleAlike)
{
    // The spare samples before and behind the range are compared too, so a routine that writes
    // past either end fails.
    constexpr int kSpare = 3; // also moves the arrays off every alignment
    for (const ElementwiseCase& c : kElementwiseCases) {
        // An SSE register holds four floats: 4 and 16 leave no remainder, 7 leaves 3 and 37 leaves
        // 1. With 0 the target must stay untouched.
        for (const int count : {0, 1, 3, 4, 7, 16, 37}) {
            for (int offset = 0; offset <= kSpare; ++offset) {
                const std::vector<float> before = Noise(count + 2 * kSpare, 1);
                const std::vector<float> a = Noise(count, 2), b = Noise(count, 3);
                std::vector<float> expected = before, target = before;
                for (int i = 0; i < count; ++i) {
                    expected[offset + i] = c.expected(before[offset + i], a[i], b[i]);
                }
                c.run(target.data() + offset, a.data(), b.data(), count);
                ASSERT_EQ(target, expected) << c.name << " of " << count << " from " << offset;
            }
        }
    }
}

TEST_P(VectorRoutines, WriteTwoTargetsAlike)
{
    const std::vector<float> a = Noise(11, 2), b = Noise(11, 3);
    // Different contents at the start show that the copying call overwrites both targets. Adding
    // the second half then gives exactly a, because scaling by 0.5 does not round here.
    std::vector<float> one(11, 1), two(11, 2), expected(11);

    ScaleCopyDualSSE(one.data(), two.data(), a.data(), 11, 0.5f);
    EXPECT_EQ(one, two);
    AddScaledDualSSE(one.data(), two.data(), a.data(), 11, 0.5f);
    EXPECT_EQ(one, a);
    EXPECT_EQ(two, a);

    // Twice the product written and twice the product added make the four times expected here,
    // again without rounding from the scales.
    MultiplyScaledSSE(expected.data(), a.data(), b.data(), 11, 4);
    MultiplyScaledDualSSE(one.data(), two.data(), a.data(), b.data(), 11, 2);
    MultiplyAddScaledDualSSE(one.data(), two.data(), a.data(), b.data(), 11, 2);
    EXPECT_EQ(one, expected);
    EXPECT_EQ(two, expected);
}

TEST_P(VectorRoutines, ReduceArraysOfAnyLength)
{
    for (const int count : {2, 3, 4, 5, 16, 19, 70}) {
        std::vector<float> values(count); // -1, 2, -3 .. with the extremes at both ends in turn
        for (int i = 0; i < count; ++i) {
            values[i] = static_cast<float>(i % 2 ? i + 1 : -i - 1);
        }
        // For 5 samples, -1 2 -3 4 -5, this gives 4 and -5, and the sum below is -3. The formulas
        // need at least 2 samples: for 1, the largest would come out as 0 instead of -1.
        const float largest = static_cast<float>(count / 2 * 2),
                    smallest = static_cast<float>(-((count - 1) / 2 * 2 + 1));
        const float sum = static_cast<float>(count % 2 ? -(count + 1) / 2 : count / 2);
        float result = 0, second = 0;
        MaxSSE(values.data(), count, &result);
        EXPECT_EQ(result, largest);
        MinSSE(values.data(), count, &result);
        EXPECT_EQ(result, smallest);
        MinMaxSSE(values.data(), count, &result, &second);
        EXPECT_EQ(result, smallest);
        EXPECT_EQ(second, largest);
        SumSSE(values.data(), count, &result);
        EXPECT_EQ(result, sum);
        SumAbsSSE(values.data(), count, &result);
        EXPECT_EQ(result, count * (count + 1) / 2);
        SumSquaresSSE(values.data(), count, &result);
        // Sums of 1 to n and of their squares. The largest, 116795 for 70 samples, is far below
        // 2^24, so floats hold each partial sum exactly in whatever order a routine adds.
        EXPECT_EQ(result, count * (count + 1) * (2 * count + 1) / 6);
        EXPECT_EQ(VectorMaxAbs(values.data(), count), count);
    }
    // In the loop above the largest magnitude is in the last sample; here it is in the first and
    // negative.
    const float few[] = {-5, 1};
    EXPECT_EQ(VectorMaxAbs(few, 2), 5);
    EXPECT_EQ(VectorMaxAbs(few, 0), 0);
    float none = 1;
    SumSSE(few, 0, &none);
    EXPECT_EQ(none, 0);
}

TEST_P(VectorRoutines, ClampCatchesWhatIsNoNumber)
{
    // The table's clamp formula would let NaN through, since both of its comparisons are false.
    // The routine has to give the lower limit instead.
    std::vector<float> samples(6, std::numeric_limits<float>::quiet_NaN());
    VectorClamp(samples.data(), 6, -1, 1);
    EXPECT_EQ(samples, std::vector<float>(6, -1));
}

TEST_P(VectorRoutines, RampsAddTheStepInSinglePrecision)
{
    const std::vector<float> ones(512, 1);
    const std::vector<double> doubles(512, 1);
    std::vector<float> fromFloats(512), fromDoubles(512);
    const float step = 0.1f;
    float gain = 0;
    // Repeated adding piles up rounding errors that 511 * step would not have. The first sample
    // gets the start gain, so the last of 512 has seen 511 steps.
    for (int i = 0; i < 511; ++i) {
        gain += step;
    }
    RampGain(fromFloats.data(), ones.data(), 512, 0, step);
    RampGainFromDouble(fromDoubles.data(), doubles.data(), 512, 0, step);
    EXPECT_EQ(fromFloats[511], gain);
    EXPECT_EQ(fromDoubles[511], gain);

    RampGain(fromFloats.data(), fromFloats.data(), 512, 1, 0);
    EXPECT_EQ(fromFloats[511], gain);
    RampGain(fromFloats.data(), ones.data(), 512, 0.5f, 0);
    RampGainFromDouble(fromDoubles.data(), doubles.data(), 512, 0.5f, 0);
    EXPECT_EQ(fromFloats, std::vector<float>(512, 0.5f));
    EXPECT_EQ(fromDoubles, std::vector<float>(512, 0.5f));
}

TEST_P(VectorRoutines, ZeroStuffingKeepsTheEnergyAndAWhisper)
{
    const float samples[] = {1, -1};
    const float quiet = 1e-15f;
    std::vector<float> target(8);
    // Each sample is multiplied by 4 and followed by three quiet values, which are positive even
    // behind the negative sample.
    UpsampleZeroStuff(samples, 2, target.data(), 4);
    EXPECT_EQ(target, (std::vector<float>{4, quiet, quiet, quiet, -4, quiet, quiet, quiet}));
}

TEST_P(VectorRoutines, MultiplyComplexNumbers)
{
    const std::array<Ipp32fc, 3> a{{{1, 2}, {0, 1}, {3, 0}}}, b{{{3, -4}, {0, 1}, {2, 5}}};
    std::array<Ipp32fc, 3> target{{{1, 1}, {1, 1}, {1, 1}}};
    ComplexMultiplyAddSSE(target.data(), a.data(), b.data(), 3);
    // Real and imaginary parts in turn. (1 + 2i)(3 - 4i) = 11 + 2i, and the target's 1 + i makes
    // it 12 + 3i.
    const float sums[] = {12, 3, 0, 1, 7, 16}, products[] = {11, 2, -1, 0, 6, 15};
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(target[i].re, sums[2 * i]);
        EXPECT_EQ(target[i].im, sums[2 * i + 1]);
    }
    target = a;
    // In place, both parts must be computed before either is stored: with the new real part 11,
    // the first imaginary part would be 11 * -4 + 2 * 3 = -38 instead of 2.
    ComplexMultiplySSE(target.data(), target.data(), b.data(), 3);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(target[i].re, products[2 * i]);
        EXPECT_EQ(target[i].im, products[2 * i + 1]);
    }
}

TEST_P(VectorRoutines, MagnitudesComeInFours)
{
    const std::vector<Ipp32fc> spectrum(6, Ipp32fc{3, -4});
    std::vector<float> target(6, -1);
    // Only whole groups of four are written, so the last two of the six keep their -1.
    MagnitudeSSE(target.data(), spectrum.data(), 6);
    for (int i = 0; i < 6; ++i) {
        EXPECT_NEAR(target[i], i < 4 ? 5 : -1, 1e-6);
    }
}

TEST_P(VectorRoutines, RoundToWholeNumbers)
{
    struct Case {
        float sample;
        int32_t rounded;
        int16_t lowBits;
    };
    // Halves go to the even neighbour. The 16-bit routine keeps the low bits rather than
    // saturating: 40000 - 65536 = -25536. Values beyond 32 bits and NaN become INT32_MIN, whose
    // low 16 bits are 0.
    const Case cases[] = {{2.5f, 2, 2}, {3.5f, 4, 4}, {-2.5f, -2, -2}, {40000, 40000, -25536},
        {3e9f, INT32_MIN, 0}, {-3e9f, INT32_MIN, 0}, {std::nanf(""), INT32_MIN, 0}};
    for (const Case& c : cases) {
        const std::vector<float> samples(5, c.sample / 2);
        std::vector<int32_t> wide(5);
        std::vector<int16_t> narrow(5);
        FloatToInt32SSE(wide.data(), samples.data(), 5, 2);
        FloatToInt16SSE(narrow.data(), samples.data(), 5, 2);
        EXPECT_EQ(wide, std::vector<int32_t>(5, c.rounded)) << c.sample;
        EXPECT_EQ(narrow, std::vector<int16_t>(5, c.lowBits)) << c.sample;
    }

    const std::vector<float> loud{-9, -1, 0, 1, 9};
    std::vector<int32_t> wide(5);
    std::vector<int16_t> narrow(5);
    // The limits apply before the scale: -9 becomes -1 and then -32767, not -294903.
    FloatToInt32ClampSSE(wide.data(), loud.data(), 5, 32767, -1, 1);
    FloatToInt16ClampSSE(narrow.data(), loud.data(), 5, 32767, -1, 1);
    EXPECT_EQ(wide, (std::vector<int32_t>{-32767, -32767, 0, 32767, 32767}));
    EXPECT_EQ(narrow, (std::vector<int16_t>{-32767, -32767, 0, 32767, 32767}));

    std::vector<float> back(5);
    Int32ToFloatSSE(back.data(), wide.data(), 5, 1 / 32767.0f);
    EXPECT_EQ(back, (std::vector<float>{-1, -1, 0, 1, 1}));
    Int16ToFloatSSE(back.data(), narrow.data(), 5, 1 / 32767.0f);
    EXPECT_EQ(back, (std::vector<float>{-1, -1, 0, 1, 1}));
}

TEST_P(VectorRoutines, MatricesMixTwoChannelsInPlace)
{
    const std::vector<float> ones(7, 1), twos(7, 2), halves(7, 0.5f);
    std::vector<float> left = ones, right = twos;
    // Left becomes 1 * 1 + 10 * 2 = 21 and right 100 * 1 + 1000 * 2 = 2100. As the sources are
    // also the targets, right must still see the old left; with 21 it would be 4100.
    StereoMatrixSSE(left.data(), right.data(), left.data(), right.data(), 7, 1, 10, 100, 1000);
    EXPECT_EQ(left, std::vector<float>(7, 21));
    EXPECT_EQ(right, std::vector<float>(7, 2100));
    StereoMatrixAddSSE(left.data(), right.data(), ones.data(), twos.data(), 7, 1, 10, 100, 1000);
    EXPECT_EQ(left, std::vector<float>(7, 42));
    EXPECT_EQ(right, std::vector<float>(7, 4200));
    // The envelope of 0.5 cancels the doubled coefficients, so this adds 21 and 2100 once more.
    StereoMatrixEnvelopeAddSSE(
        left.data(), right.data(), ones.data(), twos.data(), halves.data(), 7, 2, 20, 200, 2000);
    EXPECT_EQ(left, std::vector<float>(7, 63));
    EXPECT_EQ(right, std::vector<float>(7, 6300));
    StereoMatrixEnvelopeSSE(
        left.data(), right.data(), ones.data(), twos.data(), halves.data(), 7, 1, 10, 100, 1000);
    EXPECT_EQ(left, std::vector<float>(7, 10.5f));
    EXPECT_EQ(right, std::vector<float>(7, 1050));
}

TEST(Resampling, FollowsACurveBetweenAndBeyondTheSamples)
{
    float squares[8];
    int16_t wide[8];
    for (int i = 0; i < 8; ++i) {
        squares[i] = static_cast<float>(i * i);
        // The 16-bit routines divide by 32768, so a factor of 512 comes out as 1/64.
        wide[i] = static_cast<int16_t>(i * i * 512);
    }
    // From 1.25 on in steps of 1.25; the last place lies beyond index 5 and goes on from there.
    const double places[] = {1.25, 2.5, 3.75, 5, 6.25};
    float curve[5], narrow[5], lines[5];
    HermiteResampleFloat(1.25, 1.25, 5, squares, curve, 5);
    HermiteResampleInt16(1.25, 1.25, 5, wide, narrow, 5);
    LinearResampleInt16(1.25, 1.25, 5, wide, lines, 5);
    for (int i = 0; i < 5; ++i) {
        const double square = places[i] * places[i];
        EXPECT_NEAR(curve[i], square, 1e-5);
        EXPECT_NEAR(narrow[i], square / 64, 1e-6);
        const int before = std::min(5, static_cast<int>(places[i]));
        // Squares of neighbours differ by 2 * before + 1. At 1.25 the line gives 1 + 0.25 * 3 =
        // 1.75; at 6.25 the segment from 5 to 6 is extended to 25 + 1.25 * 11 = 38.75.
        EXPECT_NEAR(lines[i], (before * before + (places[i] - before) * (2 * before + 1)) / 64, 1e-6);
    }
}

TEST(SecondOrderSection, GivesTheSameForABlockInParts)
{
    const double coefficients[] = {0.2, 0.1, -0.5, 0.3, 0.9}; // b0, b2, -a2, b1, -a1
    const float floatCoefficients[] = {0.2f, 0.1f, -0.5f, 0.3f, 0.9f};
    std::vector<float> samples = Noise(40, 5), mixed(40), floats(40);
    const std::vector<double> exactSamples(samples.begin(), samples.end());
    std::vector<double> exact(40);

    double state[4] = {}, mixedState[4] = {};
    float floatState[4] = {};
    // The state arrays have to carry the filter's memory from the first 13 samples into the other
    // 27, or the values behind the seam would be off.
    for (const auto& [start, count] : {std::pair{0, 13}, {13, 27}}) {
        BiquadDoubleSSE(coefficients, state, &exactSamples[start], &exact[start], count);
        BiquadDoubleFloatIOSSE(coefficients, mixedState, &samples[start], &mixed[start], count);
        BiquadFloatSSE(floatCoefficients, floatState, &samples[start], &floats[start], count);
    }
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    for (int i = 0; i < 40; ++i) {
        // The reference runs over the 40 samples in one go. Feedback coefficients are stored with
        // their sign turned, so the routines get -0.5 and 0.9 as they are added here.
        const double y = 0.2 * samples[i] + 0.3 * x1 + 0.1 * x2 + 0.9 * y1 - 0.5 * y2;
        EXPECT_NEAR(exact[i], y, 1e-12);
        EXPECT_NEAR(mixed[i], y, 1e-6);
        EXPECT_NEAR(floats[i], y, 1e-5);
        x2 = std::exchange(x1, samples[i]);
        y2 = std::exchange(y1, y);
    }
}

} // namespace
