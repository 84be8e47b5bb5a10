/*
 * Drives the equalizer through its automation adapter, which lays out six bands of seven
 * parameters as indices 0 to 41 and passes values from 0 to 1. An index is the band times seven
 * plus the kind, so 9 is the gain of the second band. Two small helpers observe the effects: one
 * counts filter updates, the other records what the adapter tells its listener.
 */
#include "tests/TextPrinting.h"

#include "dsp/equalizer/YEqualizerBase.h"

#include <cmath>
#include <vector>

using YAudioFilters::FilterType;
using Kind = YEqualizerBase::BandParameterKind;

namespace {

struct Equalizer : YEqualizerBase {
    void UpdateFilters() override { ++updateCount; }

    int updateCount = 0;
};

struct Host : YEqualizerBase::Listener {
    void OnParameterChange(int32_t index, double) override { changes.push_back(index); }
    void RequestAutomationUpdate() override { ++updateRequests; }

    // Hands over the list and leaves it empty, so each check sees just the changes since the one
    // before.
    std::vector<int32_t> TakeChanges() { return std::exchange(changes, {}); }

    std::vector<int32_t> changes;
    int updateRequests = 0;
};

} // namespace

TEST(YEqualizerAutomation, SetsShowsAndReadsParameters)
{
    // Frequency is logarithmic from 20 Hz to 20 kHz: typed 1000 gives log10(1000 / 20) / 3 =
    // 0.566323. Gain is linear from -24 to 24 dB, so +3 gives 27 / 48 = 0.5625. Semitones run from
    // 1 to 48, so 12 gives 11 / 47. Typed numbers beyond a range end at its limit, and a typed
    // filter name gives 0.
    const struct {
        int32_t index;
        const char* name;
        double value;
        const char* text;
        const char* typed;
        double typedValue;
    } cases[] = {
        {0, "Equalizer band 1 - Enable 1", 0.5, "On", "1", 1},
        {7, "Equalizer band 2 - Enable 2", 0.49, "Off", "0", 0},
        {1, "Equalizer band 1 - Frequency 1", 0.5, "632 Hz", "1000", 0.566323},
        {1, "Equalizer band 1 - Frequency 1", 1, "20.0 kHz", "-3", 0},
        {9, "Equalizer band 2 - Gain 2", 0.5, "0.00 dB", "+3", 0.5625},
        {9, "Equalizer band 2 - Gain 2", 0.5625, "+3.00 dB", "-99", 0},
        {3, "Equalizer band 1 - Q 1", 0.8746168546108518, "0.707107", "0.707107", 0.874617},
        {4, "Equalizer band 1 - Type 1", 0.0625, "Low-shelf", "Notch", 0},
        {4, "Equalizer band 1 - Type 1", 0.5, "High-pass (12 dB/oct)", "", 0},
        {4, "Equalizer band 1 - Type 1", 1, "Notch", "", 0},
        {5, "Equalizer band 1 - Harmonics 1", 0.25, "-50.0%", "100%", 1},
        {41, "Equalizer band 6 - Harmonics semitones 6", 0, "1.00", "12", 11 / 47.0},
    };
    Equalizer equalizer;
    auto& adapter = equalizer.automationAdapter;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(ToStd(adapter.GetParameterName(c.index)), c.name);
        EXPECT_EQ(ToStd(adapter.GetParameterValueNameFrom01(c.index, c.value)), c.text);
        adapter.SetParameter(c.index, c.value);
        EXPECT_EQ(ToStd(adapter.GetParameterValueName(c.index)), c.text);
        EXPECT_NEAR(adapter.ParseParameterValueName(c.index, c.typed), c.typedValue, 1e-6);
        // A stepped parameter need not return the number it was set to. For the others this also
        // shows that parsing a text leaves the parameter unchanged.
        if (adapter.CanInterpolate(c.index)) {
            EXPECT_NEAR(adapter.GetParameter(c.index), c.value, 1e-12);
        }
    }
}

TEST(YEqualizerAutomation, IgnoresWhatIsNoParameterOrNumber)
{
    Equalizer equalizer;
    auto& adapter = equalizer.automationAdapter;
    for (const int32_t index : {-1, 42}) {
        adapter.SetParameter(index, 1);
        EXPECT_EQ(adapter.GetParameter(index), 0);
        EXPECT_TRUE(adapter.GetParameterName(index).IsEmpty());
        EXPECT_TRUE(adapter.GetParameterValueNameFrom01(index, 1).IsEmpty());
    }
    EXPECT_EQ(equalizer.updateCount, 0);

    for (int32_t index = 0; index < 42; ++index) {
        // Ordered comparisons with NaN are false, so a plain clamp may let it through; here it has
        // to end at 0.
        adapter.SetParameter(index, NAN);
        EXPECT_EQ(adapter.GetParameter(index), 0);
        adapter.SetParameter(index, 1e300);
        EXPECT_EQ(adapter.GetParameter(index), 1);
    }
}

TEST(YEqualizerAutomation, TellsTheEditorUnlessSilent)
{
    Equalizer equalizer;
    auto& adapter = equalizer.automationAdapter;
    Host host;
    adapter.listener = &host;
    // 0.75 lies halfway between 0 and 24 dB, hence 12. The last argument makes the call silent:
    // the band changes, but no filter update or host request follows.
    adapter.SetParameter(2, 0.75, true);
    EXPECT_EQ(equalizer.bands[0].y, 12);
    EXPECT_EQ(equalizer.updateCount, 0);
    EXPECT_EQ(host.updateRequests, 0);

    adapter.SetParameter(2, 0.25);
    EXPECT_EQ(equalizer.updateCount, 1);
    EXPECT_EQ(host.updateRequests, 1);
}

TEST(YEqualizerAutomation, ReportsEachChangeOnce)
{
    Equalizer equalizer;
    auto& adapter = equalizer.automationAdapter;
    adapter.ReportChangedParameters(4); // heard by nobody, so it does not count

    Host host;
    adapter.listener = &host;
    // Naming one kind twice limits the report to 4 * 7 + 1 = 29, which the next call then leaves
    // out.
    adapter.ReportChangedParameters(4, Kind::Frequency, Kind::Frequency);
    EXPECT_EQ(host.TakeChanges(), std::vector{29});
    adapter.ReportChangedParameters(4);
    EXPECT_EQ(host.TakeChanges(), (std::vector{28, 30, 31, 32, 33, 34}));
    adapter.ReportChangedParameters(4);
    EXPECT_TRUE(host.TakeChanges().empty());

    // Takes the present values as known, so the gain changed below is the one thing left to
    // report, at index 0 * 7 + 2.
    adapter.MarkAllReported();
    equalizer.bands[0].y = 3;
    equalizer.bands[0].order = 2; // no parameter
    adapter.ReportChangedParameters(0);
    EXPECT_EQ(host.TakeChanges(), std::vector{2});
}
