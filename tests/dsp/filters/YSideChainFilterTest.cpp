/*
 * Tests the stages in front of a side chain: ear weighting, band limits, an equalizer and the
 * detection of a steady level, alone and together, and then how their settings are stored.
 * SideChain pairs a filter, which holds settings and coefficients, with the history of one
 * channel. The flags work from the next Process call on, while changed band limits need
 * SetBandLimits and changed equalizer bands need UpdateFilters first.
 */
#include "dsp/filters/YSideChainFilter.h"

#include "tests/AllocationCounter.h"
#include "tests/TextPrinting.h"
#include "tests/dsp/Signals.h"

#include "io/xml/YStoreContext.h"

#include <memory>

namespace {

constexpr double kRate = 44100;

struct SideChain {
    // The sample rate has to be known before filters are designed, so it is set before a test can
    // touch the settings.
    SideChain() { filter.SetSampleRate(kRate); }

    double LevelAt(double frequency)
    {
        std::vector<float> response = Impulse<float>(1 << 15);
        // Makes measurements independent: without the reset, the tail of the last impulse,
        // possibly filtered with other settings, would run into this one.
        state.Reset();
        filter.Process(state, response.data(), response.data(), response.size());
        return Decibels(ResponseAt(response, frequency / kRate));
    }

    YSideChainFilter filter;
    YSideChainFilter::ChannelState state;
};

} // namespace

TEST(YSideChainFilter, PassesEverythingUntilAStageIsOn)
{
    const auto chain = std::make_unique<SideChain>();
    EXPECT_FALSE(chain->filter.IsActive());
    const std::vector<float> input = Noise<float>(100);
    std::vector<float> output(100);
    chain->filter.Process(chain->state, input.data(), output.data(), 100);
    // With no stage on, the samples must come out unchanged to the last digit, not just at the
    // same level.
    EXPECT_EQ(output, input);
}

TEST(YSideChainFilter, WeighsFrequenciesAsTheEarDoes)
{
    const auto chain = std::make_unique<SideChain>();
    chain->filter.psychoAcousticPrefiltering = true;
    // Only differences to 1000 Hz are checked, so the overall gain of the weighting is left open.
    EXPECT_LT(chain->LevelAt(50), chain->LevelAt(1000) - 15);
    EXPECT_GT(chain->LevelAt(8000), chain->LevelAt(1000) + 5);
}

TEST(YSideChainFilter, LimitsItsBand)
{
    // The ends of the range, 20 and 20000 Hz, mean no limit, and so do values within half a hertz
    // of them. A limit that works is measured at its own frequency: 6.02 dB down at the lower one,
    // 3.01 dB at the upper one.
    static constexpr struct {
        bool limitsBand;
        double minFrequency, maxFrequency;
        bool active;
        double low, high; // dB at 100 and 10000 Hz
    } cases[] = {
        {true, 20, 20000, false, 0, 0},
        {true, 20.5, 19999.5, false, 0, 0},
        {true, 100, 20000, true, -6.02, 0},
        {true, 20, 10000, true, 0, -3.01},
        {false, 100, 10000, false, 0, 0},
    };
    const auto chain = std::make_unique<SideChain>();
    // The cases share one filter, so a limit from the case before has to go away again. The last
    // case has frequencies inside the range but the switch off, and must stay inactive.
    for (const auto& expected : cases) {
        SCOPED_TRACE(testing::Message() << expected.minFrequency << " to " << expected.maxFrequency);
        chain->filter.limitsBand = expected.limitsBand;
        chain->filter.minFrequency = expected.minFrequency;
        chain->filter.maxFrequency = expected.maxFrequency;
        // Takes over the three fields above. It has to come after them and before the measurement.
        chain->filter.SetBandLimits();
        EXPECT_EQ(chain->filter.IsActive(), expected.active);
        EXPECT_NEAR(chain->LevelAt(100), expected.low, 0.01);
        EXPECT_NEAR(chain->LevelAt(10000), expected.high, 0.01);
    }
}

TEST(YSideChainFilter, RunsItsEqualizerWithoutBandLimits)
{
    const auto chain = std::make_unique<SideChain>();
    YEqualizerBase::BandPoint& band = chain->filter.equalizer.bands[3];
    band.x = 3; // 1000 Hz
    band.y = 12;
    chain->filter.equalizer.UpdateFilters();
    // The band is designed already, but must not be heard while the equalizer is off. The switch
    // alone then brings in its 12 dB.
    EXPECT_NEAR(chain->LevelAt(1000), 0, 0.01);
    chain->filter.equalizerEnabled = true;
    EXPECT_NEAR(chain->LevelAt(1000), 12, 0.01);
}

TEST(YSideChainFilter, TurnsASineIntoASteadyLevel)
{
    const auto chain = std::make_unique<SideChain>();
    chain->filter.threePhaseFiltering = true;
    std::vector<float> samples(20000);
    for (size_t i = 0; i < samples.size(); ++i) {
        samples[i] = static_cast<float>(std::sin(2 * std::numbers::pi * 1000 / kRate * i));
    }
    chain->filter.Process(chain->state, samples.data(), samples.data(), samples.size());
    // The input swings between -1 and 1, but once settled the output stays within about 0.07 of
    // itself. The last 5000 samples hold some 113 periods, enough to meet both extremes, and leave
    // the first 15000 for settling.
    const auto [lowest, highest] = std::minmax_element(samples.end() - 5000, samples.end());
    EXPECT_NEAR(*lowest, 0.8536, 0.01);
    EXPECT_NEAR(*highest, 0.9239, 0.01);
}

TEST(YSideChainFilter, GoesOnAcrossBlocks)
{
    const auto whole = std::make_unique<SideChain>(), cut = std::make_unique<SideChain>();
    for (SideChain* chain : {whole.get(), cut.get()}) {
        // Each stage is on, so the state of each of them has to survive the cuts between blocks.
        // Both chains get the same settings, or their outputs could not be equal.
        chain->filter.psychoAcousticPrefiltering = chain->filter.threePhaseFiltering = true;
        chain->filter.equalizerEnabled = chain->filter.limitsBand = true;
        chain->filter.minFrequency = 200;
        chain->filter.SetBandLimits();
    }
    const std::vector<float> input = Noise<float>(8000);
    std::vector<float> expected(input.size()), output(input.size());
    whole->filter.Process(whole->state, input.data(), expected.data(), input.size());

    cut->filter.Process(cut->state, input.data(), output.data(), 2500); // the longest block sizes the buffer
    // Only the history goes back to the start. The buffer sized by the line above must stay, or
    // the counter would see it grow again.
    cut->state.Reset();
    const AllocationCounter allocations;
    InUnevenBlocks(input.size(), [&](int offset, int count) {
        cut->filter.Process(cut->state, input.data() + offset, output.data() + offset, count);
    });
    EXPECT_EQ(allocations.GetCount(), 0);
    EXPECT_EQ(output, expected);
}

TEST(YSideChainFilter, StoresItsSettings)
{
    YSideChainFilter filter;
    filter.limitsBand = filter.threePhaseFiltering = true;
    filter.minFrequency = 123.456;
    filter.maxFrequencyQ = 2;
    filter.equalizer.bands[1].y = 6;
    YStoreDocument stored(YStoreMode::Store, "Advanced");
    // Store works in both directions, and the mode of the document decides which: here it writes
    // the attributes, further down it reads them into a second filter.
    filter.Store(stored);
    EXPECT_EQ(ToStd(stored.root.GetAttribute("SideChainMinF")), "123.456");
    EXPECT_EQ(ToStd(stored.root.GetAttribute("SideChainResonance")), "2");
    EXPECT_EQ(ToStd(stored.root.GetAttribute("ThreePhaseFiltering")), "1");

    YSideChainFilter loaded;
    stored.mode = YStoreMode::Load;
    loaded.Store(stored);
    EXPECT_TRUE(loaded.limitsBand && loaded.threePhaseFiltering && !loaded.equalizerEnabled);
    // Exact, so the text in the document must hold enough digits to give back the same double.
    EXPECT_EQ(loaded.minFrequency, 123.456);
    EXPECT_EQ(loaded.maxFrequencyQ, 2);
    EXPECT_EQ(loaded.equalizer.bands[1].y, 6);
}

TEST(YSideChainFilter, LoadsAnythingInRange)
{
    YSideChainFilter filter;
    filter.maxFrequency = 5000;
    YStoreDocument stored(YStoreMode::Load, "Advanced");
    // Not a number ends at the lower limit of 20. A Q of 0 is raised to 0.05, and 1e999, which is
    // too large for a double, ends at the upper limit of 10. SideChainResonance belongs to
    // maxFrequencyQ and SideChainMaxQ to minFrequencyQ.
    stored.root.SetAttribute("SideChainMinF", "nan");
    stored.root.SetAttribute("SideChainResonance", "0");
    stored.root.SetAttribute("SideChainMaxQ", "1e999");
    filter.Store(stored);
    EXPECT_EQ(filter.minFrequency, 20);
    EXPECT_EQ(filter.maxFrequency, 5000) << "missing attributes change nothing";
    EXPECT_EQ(filter.maxFrequencyQ, 0.05);
    EXPECT_EQ(filter.minFrequencyQ, 10);
}
