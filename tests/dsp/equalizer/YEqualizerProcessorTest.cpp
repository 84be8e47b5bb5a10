/*
 * Measures the equalizer by sending an impulse through its filters and reading the level at single
 * frequencies, and inspects the filter sections it has built. Changing a band or another field has
 * no effect by itself: the tests call UpdateFilters afterwards, and only then measure or count.
 * The filters belong to the equalizer, while their running memory lies in a channel state that the
 * caller keeps from block to block.
 */
#include "dsp/equalizer/YEqualizerProcessor.h"

#include "tests/AllocationCounter.h"
#include "tests/dsp/Signals.h"

#include <gtest/gtest.h>

using YAudioFilters::FilterType;
using BandPoint = YEqualizerBase::BandPoint;

namespace {

constexpr double kSampleRate = 48000;

// Switches off the one band that is on by default, so that the given band is heard alone. The
// sample rate comes last because setting it builds the filters; callers can measure at once
// without calling UpdateFilters.
std::unique_ptr<YEqualizerProcessor> MakeEqualizer(const BandPoint& onlyBand)
{
    auto equalizer = std::make_unique<YEqualizerProcessor>();
    equalizer->bands[3].enabled = false;
    equalizer->bands[1] = onlyBand;
    equalizer->SetSampleRate(kSampleRate);
    return equalizer;
}

void Process(const YEqualizerProcessor& equalizer, YEqualizerChannelState& state, std::vector<float>& samples)
{
    // The path is put together anew for each block. What has to survive between blocks is in the
    // state, so a caller that continues a signal passes the same one again.
    YFilterPath<float> path;
    equalizer.AddFilters(path, state);
    path.Run(samples.data(), samples.data(), static_cast<int32_t>(samples.size()));
}

std::vector<float> ImpulseResponse(const YEqualizerProcessor& equalizer)
{
    // A fresh state for each measurement, so nothing rings on from an earlier one. The 65536
    // samples last about 1.4 seconds, which gives low frequencies time to die away.
    const auto state = std::make_unique<YEqualizerChannelState>();
    std::vector<float> samples = Impulse<float>(1 << 16);
    Process(equalizer, *state, samples);
    return samples;
}

double LevelAt(const YEqualizerProcessor& equalizer, double frequency)
{
    return Decibels(ResponseAt(ImpulseResponse(equalizer), frequency / kSampleRate));
}

// Counts how often it was taken and tells whether it was given back.
struct CountingLock : YSynchronizer {
    int Lock(int) override
    {
        ++taken;
        ++held;
        return 0;
    }
    void Unlock() override { --held; }

    int taken = 0;
    // Back at zero once each Lock has been matched by an Unlock, whereas taken just grows.
    int held = 0;
};

} // namespace

TEST(YEqualizerProcessor, ShapesTheSoundAsItsBandsSay)
{
    // A band's x is the base-10 logarithm of its frequency, so 3 means 1000 Hz. A shelf reaches
    // half its gain there, 3 of 6 dB. A pass filter of order n runs n + 1 times, and each run
    // costs 3.01 dB at the corner: order 2 gives -9.03 and order 9 gives -30.1.
    const struct {
        BandPoint band;
        double frequency;
        double level;
        // The center of a notch is nearly silent, and rounding decides how deep it measures, so
        // that case accepts from -50 down to -350 dB.
        double tolerance = 0.02;
    } cases[] = {
        {{.x = 3, .y = 6}, 1000, 6},
        {{.x = 3, .y = 6}, 20, 0},
        {{.x = 3, .y = -24}, 1000, -24},
        {{.x = 3, .y = 6, .enabled = false}, 1000, 0},
        {{.x = 3, .y = 6, .type = FilterType::LowShelf}, 20, 6},
        {{.x = 3, .y = 6, .type = FilterType::LowShelf}, 1000, 3},
        {{.x = 3, .y = 6, .type = FilterType::HighShelf}, 20, 0},
        {{.x = 3, .y = 6, .type = FilterType::HighShelf}, 20000, 6},
        {{.x = 3, .type = FilterType::LowPass}, 1000, -3.01},
        {{.x = 3, .type = FilterType::LowPass, .order = 2}, 1000, -9.03},
        {{.x = 3, .type = FilterType::HighPass, .order = 9}, 1000, -30.1},
        {{.x = 3, .type = FilterType::HighPass}, 100, -40, 0.1},
        {{.x = 3, .type = FilterType::LowPass6}, 1000, -3, 0.1},
        {{.x = 3, .type = FilterType::HighPass6}, 100, -20, 0.1},
        {{.x = 3, .type = FilterType::BandPass}, 1000, 0},
        {{.x = 3, .type = FilterType::BandPass}, 100, -17, 0.1},
        {{.x = 3, .type = FilterType::Notch}, 1000, -200, 150},
        {{.x = 3, .type = FilterType::Notch}, 20, 0},
    };
    for (const auto& c : cases) {
        const auto equalizer = MakeEqualizer(c.band);
        EXPECT_NEAR(LevelAt(*equalizer, c.frequency), c.level, c.tolerance)
            << static_cast<int>(c.band.type) << " at " << c.frequency;
    }
}

TEST(YEqualizerProcessor, RepeatsBandsAsHarmonics)
{
    struct Section {
        double frequency, gain, q;
    };
    const double q = std::sqrt(0.5);
    BandPoint partial = {.x = 3, .y = 6, .harmonicsDepth = 0.5, .harmonicsMaxCount = 3};
    partial.harmonics[1] = 0;
    BandPoint cascade = {.x = 3, .type = FilterType::LowPass, .order = 2};
    cascade.harmonics[0] = 0;
    // Each repetition multiplies the gain by the depth: 6, 3, 1.5 and so on, or alternating signs
    // at -1. The octaves end at 16000 because 32000 lies above half the rate, and at depth 0.01
    // the third gain, 0.0006 dB, is dropped. Switching off harmonics[1] removes 4000 Hz, yet 8000
    // keeps its 0.75 dB. For a pass filter the same switches drop repeated runs, here one of
    // three.
    const struct {
        const char* what;
        BandPoint band;
        std::vector<Section> sections;
    } cases[] = {
        {"octaves below half the rate", {.x = 3, .y = 6, .harmonicsDepth = 0.5},
            {{1000, 6, q}, {2000, 3, q}, {4000, 1.5, q}, {8000, 0.75, q}, {16000, 0.375, q}}},
        {"linear", {.x = 2, .y = 6, .harmonicsDepth = -1, .harmonicsMaxCount = 3, .harmonicsLinear = true},
            {{100, 6, q}, {200, -6, 2.6364}, {300, 6, 4.3728}, {400, -6, 5.9355}}},
        {"fading out", {.x = 2, .y = 6, .harmonicsDepth = 0.01}, {{100, 6, q}, {200, 0.06, q}}},
        {"one switched off", partial, {{1000, 6, q}, {2000, 3, q}, {8000, 0.75, q}}},
        {"none", {.x = 3, .y = 6, .harmonicsDepth = 0.5, .harmonicsMaxCount = 0}, {{1000, 6, q}}},
        {"a repetition switched off", cascade, {{1000, 0, q}, {1000, 0, q}}},
    };
    for (const auto& [what, band, sections] : cases) {
        SCOPED_TRACE(what);
        const auto equalizer = MakeEqualizer(band);
        const auto& built = equalizer->GetFilters().bands;
        // Stops the test on a wrong count, since the loop below indexes the expected sections with
        // it.
        ASSERT_EQ(built.count, static_cast<int32_t>(sections.size()));
        for (int32_t i = 0; i < built.count; ++i) {
            EXPECT_NEAR(built.sections[i].frequency, sections[i].frequency, 1e-6);
            EXPECT_NEAR(built.sections[i].gainDb, sections[i].gain, 1e-9);
            EXPECT_NEAR(built.sections[i].q, sections[i].q, 1e-4);
        }
    }
}

TEST(YEqualizerProcessor, HoldsTheLargestNumberOfSections)
{
    YEqualizerProcessor equalizer;
    for (BandPoint& band : equalizer.bands) {
        // Chosen so that no repetition is dropped: at one semitone apart the sixteenth lies near
        // 252 Hz, far below half the rate, and depth 1 keeps the full gain. Six bands of 1 + 16
        // sections make 102.
        band = {.x = 2, .y = 24, .harmonicsDepth = 1, .harmonicsSemitones = 1};
    }
    equalizer.SetSampleRate(kSampleRate);
    EXPECT_EQ(equalizer.GetFilters().bands.count, 102);
}

TEST(YEqualizerProcessor, ScalesTheGainOfAllBands)
{
    const auto equalizer = MakeEqualizer({.x = 3, .y = 6});
    equalizer->gainScale = 0.5f;
    equalizer->UpdateFilters();
    EXPECT_NEAR(LevelAt(*equalizer, 1000), 3, 0.01);

    // With no gain left, the band is omitted and not run as a flat filter.
    equalizer->gainScale = 0;
    equalizer->UpdateFilters();
    EXPECT_EQ(equalizer->GetFilters().bands.count, 0);
}

TEST(YEqualizerProcessor, PlaysTheSelectedBandAlone)
{
    const auto equalizer = MakeEqualizer({.x = 3, .y = 6});
    // A cut at 1000 Hz would take about 3 dB off the band there. The 6 dB measured below show that
    // neither this cut nor the louder fifth band is heard while one band plays alone.
    double highPass = 3;
    equalizer->highPassFrequency = &highPass;
    equalizer->bands[4].enabled = true;
    equalizer->bands[4].y = 24;
    equalizer->autoListenEnabled = true;
    equalizer->selectedBand = 1;
    equalizer->UpdateFilters();
    EXPECT_NEAR(LevelAt(*equalizer, 1000), 6, 0.01);
    EXPECT_LT(LevelAt(*equalizer, 20), -25);
    EXPECT_LT(LevelAt(*equalizer, 20000), -25);

    // Without a selected band there is nothing to single out, so both bands and the high-pass are
    // back although autoListenEnabled is still set.
    equalizer->selectedBand = -1;
    equalizer->UpdateFilters();
    EXPECT_EQ(equalizer->GetFilters().bands.count, 2);
    EXPECT_EQ(equalizer->GetFilters().highPass.count, 1);

    // Listening to a spot on the axis replaces the bands by a narrow filter. Its frequency is in
    // Hz, unlike a band's x.
    equalizer->listening = true;
    equalizer->listenFrequency = 200;
    equalizer->listenWidth = 0;
    equalizer->UpdateFilters();
    EXPECT_NEAR(LevelAt(*equalizer, 200), 0, 0.01);
    EXPECT_LT(LevelAt(*equalizer, 1000), -35);
}

// A cut resting at the end of the axis, 20 Hz or 20 kHz, builds no sections; just inside it builds
// the full set, ten of 12 dB per octave for HP120 and one for LP6.
TEST(YEqualizerProcessor, CutsBetweenTheEndsOfTheAxis)
{
    const struct {
        double highPass, lowPass;
        int32_t highPassCount, lowPassCount;
    } cases[] = {{20, 20000, 0, 0}, {21.001, 19998.99, 10, 1}};
    const auto equalizer = MakeEqualizer({.enabled = false});
    equalizer->highPassType = YHighPassType::HP120;
    equalizer->lowPassType = YLowPassType::LP6;
    // Left unset here, which works because the filters are not rebuilt between handing over the
    // pointers and the first assignment in the loop.
    double highPass, lowPass;
    equalizer->highPassFrequency = &highPass;
    equalizer->lowPassFrequency = &lowPass;
    for (const auto& c : cases) {
        highPass = std::log10(c.highPass);
        lowPass = std::log10(c.lowPass);
        equalizer->UpdateFilters();
        EXPECT_EQ(equalizer->GetFilters().highPass.count, c.highPassCount);
        EXPECT_EQ(equalizer->GetFilters().lowPass.count, c.lowPassCount);
    }
    highPass = 3;
    equalizer->UpdateFilters();
    EXPECT_NEAR(LevelAt(*equalizer, 1000), -3.01, 0.02);
    EXPECT_NEAR(LevelAt(*equalizer, 500), -120.2, 0.5);
}

TEST(YEqualizerProcessor, ChangesUnderTheOwnersLockWithoutAllocating)
{
    const auto equalizer = MakeEqualizer({.x = 3, .y = 6, .harmonicsDepth = 0.5});
    const auto state = std::make_unique<YEqualizerChannelState>();
    state->Reset();
    std::vector<float> samples = Noise<float>(256);
    CountingLock lock;
    equalizer->lock = &lock;

    // Counting starts after the buffers, the state and the lock are set up, so it covers just
    // processing and the parameter change.
    const AllocationCounter allocations;
    Process(*equalizer, *state, samples);
    EXPECT_EQ(lock.taken, 1);
    // Index 8 is the frequency of the second band, the one in use. The change rebuilds the
    // filters, which has to happen under the lock as well.
    equalizer->automationAdapter.SetParameter(8, 0.25);
    EXPECT_GT(lock.taken, 1);
    Process(*equalizer, *state, samples);
    EXPECT_EQ(lock.held, 0);
    EXPECT_EQ(allocations.GetCount(), 0);
}
