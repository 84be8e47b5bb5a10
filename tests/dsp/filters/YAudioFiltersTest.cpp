/*
 * Measures filter sections and cascades from the outside, by what they do to impulses and noise.
 * ResponseAt reads the level at a frequency from an impulse response, while noise shows whether a
 * cascade keeps its place between calls. Coefficients lie in the sections and history in separate
 * state objects, so a test can redesign a filter while it runs, as long as each state stays with
 * its section.
 */
#include "dsp/filters/YAudioFilters.h"

#include "tests/AllocationCounter.h"
#include "tests/TextPrinting.h"
#include "tests/dsp/Signals.h"

using namespace YAudioFilters;

namespace {

constexpr double kRate = 48000;

// 32768 samples give the filter time to fade, so that cutting the response there hardly changes
// the levels read from it.
std::vector<double> ImpulseResponse(const Filter<double>& section)
{
    YIIRState<double> state;
    YFilterPath<double> path;
    path.Add(section, state);
    std::vector<double> samples = Impulse<double>(1 << 15);
    path.Run(samples.data(), samples.data(), samples.size());
    return samples;
}

} // namespace

TEST(Filter, ShapesSoundAsItsTypeSays)
{
    // Levels in dB at 10, 1000 and 20000 Hz.
    static constexpr struct {
        FilterType type;
        // At the corner of 1000 Hz the levels follow from gain and q: a low pass with q = 2 has 20
        // * log10(2) = 6.0206 dB, a high pass with q = 0.5 has -6.0206, and a shelf has half its
        // gain.
        double gain, q, low, middle, high;
    } cases[] = {
        {FilterType::Peak, 6, 1, 0, 6, 0.0023},
        {FilterType::Peak, 0, 1, 0, 0, 0},
        {FilterType::LowShelf, -12, 0.7, -12, -6, 0},
        {FilterType::HighShelf, 9, 0.7, 0, 4.5, 9},
        {FilterType::LowPass, 0, 2, 0.0008, 6.0206, -70.2144},
        {FilterType::HighPass, 0, 0.5, -80.0257, -6.0206, -0.0027},
        {FilterType::LowPass6, 0, 1, -0.0004, -3.0041, -23.3944},
        {FilterType::HighPass6, 0, 1, -39.9880, -2.9979, -0.0013},
        {FilterType::BandPass, 0, 1, -40.0120, 0, -35.1070},
        {FilterType::Notch, 0, 1, -0.0004, -200, -0.0013},
        {FilterType::AllPass, 0, 1, 0, 0, 0},
        {FilterType::AllPass6, 0, 1, 0, 0, 0},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(static_cast<int>(expected.type));
        Filter<double> section;
        section.Setup(expected.type, expected.gain, 1000, kRate, expected.q);
        const std::vector<double> response = ImpulseResponse(section);
        EXPECT_NEAR(Decibels(ResponseAt(response, 10 / kRate)), expected.low, 0.001);
        // A notch lets through little more than rounding errors here, whose level is very low or
        // minus infinity. The floor turns either into the -200 of the table.
        EXPECT_NEAR(std::max(-200.0, Decibels(ResponseAt(response, 1000 / kRate))), expected.middle, 0.001);
        EXPECT_NEAR(Decibels(ResponseAt(response, 20000 / kRate)), expected.high, 0.001);
    }
}

TEST(Filter, StaysStableAboveHalfTheSampleRate)
{
    Filter<double> section;
    // 30000 Hz is above the 24000 Hz that this rate can carry. The section still reports the
    // number it was given, and its response has to fade.
    section.Setup(FilterType::LowPass, 0, 30000, kRate, 0.707);
    EXPECT_EQ(section.frequency, 30000);
    const std::vector<double> response = ImpulseResponse(section);
    EXPECT_NEAR(Decibels(ResponseAt(response, 1000 / kRate)), 0, 0.001);
    EXPECT_LT(std::abs(response.back()), 1e-12);
}

TEST(Filter, RefusesCoefficientsOfOtherOrders)
{
    Filter<double> section;
    section.Setup(FilterType::HighPass6, 0, 1000, kRate, 1);
    const double before = section.b0;
    EXPECT_EQ(MessageOf([&] { section.ComputeBiquadCoefficients(1); }), "Invalid filter type.");
    // The refusal has to come before b0 is written, or a failed call would leave a changed filter
    // behind.
    EXPECT_EQ(section.b0, before);
}

TEST(YFilterPath, GoesOnWhereItWasAfterANewDesignAndAnyBlockLength)
{
    YFilterCascade<2> cascade;
    const auto design = [&] {
        cascade.sections[0].Setup(FilterType::LowPass, 0, 700, kRate, 5);
        cascade.sections[1].Setup(FilterType::Peak, 12, 3000, kRate, 2);
    };
    design();
    const std::vector<float> input = Noise<float>(10000);
    std::vector<float> expected(input.size()), output(input.size());
    YIIRState<float> wholeStates[2], states[2];
    ApplyFilterCascade(cascade, wholeStates, input.data(), expected.data(), input.size());

    for (YIIRState<float>& state : states) {
        state.Reset();
    }
    const AllocationCounter allocations;
    InUnevenBlocks(input.size(), [&](int offset, int count) {
        // The same design again must give the same coefficients and leave the states alone, since
        // the outputs are compared without tolerance.
        design();
        ApplyFilterCascade(cascade, states, input.data() + offset, output.data() + offset, count);
    });
    EXPECT_EQ(allocations.GetCount(), 0);
    EXPECT_EQ(output, expected);
}

TEST(YFilterPath, StaysAsLoudAsItWasWhenItsFrequencyJumps)
{
    for (const FilterType type : {FilterType::LowPass, FilterType::HighPass, FilterType::AllPass}) {
        YFilterCascade<2> cascade;
        YIIRState<float> states[2];
        std::vector<float> samples = Noise<float>(40000);
        const float loudest = *std::max_element(samples.begin(), samples.end());
        const double frequencies[] = {20000, 20, 300, 20, 5000, 50};
        for (size_t start = 0; start < samples.size(); start += 500) {
            for (Filter<double>& section : cascade.sections) {
                // Each block takes the next of six frequencies, and block 6 starts over at 20000
                // Hz. The states stay, so what a low setting has stored meets the coefficients of
                // a high one.
                section.Setup(type, 0, frequencies[start / 500 % std::size(frequencies)], kRate, 0.707);
            }
            ApplyFilterCascade(cascade, states, &samples[start], &samples[start], 500);
        }
        EXPECT_LT(*std::max_element(samples.begin(), samples.end()), 4 * loudest) << static_cast<int>(type);
    }
}

TEST(YFilterPath, NeverFadesIntoDenormalNumbers)
{
    YFilterCascade<2> cascade;
    cascade.sections[0].Setup(FilterType::LowPass, 0, 100, kRate, 0.7);
    cascade.sections[1].Setup(FilterType::HighPass, 0, 100, kRate, 0.7);
    YIIRState<float> states[2];
    std::vector<float> samples = Impulse<float>(100000);
    ApplyFilterCascade(cascade, states, samples.data(), samples.data(), samples.size());
    // isnormal is false for zero too, so the tail may not end in exact silence either. It has to
    // rest on a tiny residue, which the next check keeps below 1e-14.
    EXPECT_TRUE(
        std::all_of(samples.end() - 1000, samples.end(), [](float sample) { return std::isnormal(sample); }));
    EXPECT_LT(std::abs(samples.back()), 1e-14f);
}
