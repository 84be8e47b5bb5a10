/*
 * Checks a single target on its own: how a signal from -1 to 1 becomes a position within its
 * range, and how its settings are stored, loaded and held within bounds. ApplyRangeMode does the
 * arithmetic, while Map also takes the target's shape into account.
 */
#include "io/xml/YStoreContext.h"
#include "tests/TextPrinting.h"
#include "tests/adapter/TestEffect.h"

#include <cmath>

TEST(ApplyRangeMode, LeadsASignalAroundTheValue)
{
    struct Case {
        YRangeMode mode;
        double value, maxValue, range;
        double low, middle, high; // for the signals -1, 0 and 1
    };
    // At 0.9, UpAndDown has only 0.1 of room above, so it swings by 0.1 both ways, 0.8 to 1.
    // FullRange keeps its width instead and moves: 0.4 around 0.95 would be 0.75 to 1.15 and
    // becomes 0.6 to 1. Interval may run downwards, here from 0.8 to 0.2.
    const Case cases[] = {
        {YRangeMode::UpAndDown, 0.5, 0, 1, 0, 0.5, 1},
        {YRangeMode::UpAndDown, 0.9, 0, 1, 0.8, 0.9, 1},
        {YRangeMode::FullRange, 0.2, 0, 1, 0, 0.5, 1},
        {YRangeMode::FullRange, 0.1, 0, 0.4, 0, 0.2, 0.4},
        {YRangeMode::FullRange, 0.95, 0, 0.4, 0.6, 0.8, 1},
        {YRangeMode::UpOnly, 0.7, 0, 1, 0.7, 0.85, 1},
        {YRangeMode::DownOnly, 0.3, 0, 1, 0.3, 0.15, 0},
        {YRangeMode::Interval, 0.8, 0.2, 0, 0.8, 0.5, 0.2},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(ToStd(GetRangeModeName(c.mode)));
        const auto apply = [&](double signal, bool invert) {
            return ApplyRangeMode(signal, c.value, c.maxValue, c.range, c.mode, invert);
        };
        EXPECT_NEAR(apply(-1, false), c.low, 1e-12);
        EXPECT_NEAR(apply(0, false), c.middle, 1e-12);
        EXPECT_NEAR(apply(1, false), c.high, 1e-12);
        // Inverting swaps the ends, so the highest signal gives the low value.
        EXPECT_NEAR(apply(1, true), c.low, 1e-12);
    }
}

TEST(YParameterToEdit, ComesBackAsItWasStored)
{
    TestAdapter plugin;
    YParameterToEdit target;
    YXMLItem fresh("Parameter");
    target.Store({YStoreMode::Store, fresh}, plugin);
    EXPECT_EQ(fresh.GetAttributes().GetCount(), 3) << "ParameterName, FullRange and MaxValue";
    EXPECT_EQ(fresh.GetAttribute("MaxValue"), "0.5");

    // From here on the settings leave their defaults, so that they have to be written and read.
    target.AssignParameter(plugin, plugin.FindParameterIndex("Tone - Steps"));
    target.value.asFloat.value = 0.125;
    target.rangeMode = YRangeMode::Interval;
    target.invert = target.useFirstRange = target.shapeEnabled = true;
    target.parameterEnabled = false;
    target.shape.points[1]->y = 0.5;
    YXMLItem item("Parameter");
    target.Store({YStoreMode::Store, item}, plugin);

    YParameterToEdit loaded;
    loaded.Store({YStoreMode::Load, item}, plugin);
    EXPECT_EQ(loaded.parameterIndex, target.parameterIndex);
    EXPECT_FALSE(loaded.parameterEnabled);
    // The shape ends at 0.5, so signal 1 gets only half way between 0.125 and 0.5, which is
    // 0.3125.
    EXPECT_NEAR(loaded.Map(1, loaded), target.value.asFloat.value / 2 + 0.25, 1e-12)
        << "half way from MaxValue back to Value";
    YXMLItem again("Parameter");
    loaded.Store({YStoreMode::Store, again}, plugin);
    for (const YAttribute* attribute : item.GetAttributes()) {
        EXPECT_EQ(again.GetAttribute(attribute->name), attribute->value) << ToStd(attribute->name);
    }
}

TEST(YParameterToEdit, LoadsDamagedSettingsIntoTheirRange)
{
    TestAdapter plugin;
    YXMLItem item("Parameter");
    item.SetAttribute("Value", "1.7");
    item.SetAttribute("Range", "-3");
    item.SetAttribute("FullRange", "99");
    // A shape without any points, which Map still has to turn into a finite number.
    item.GetOrAddSubItem("Shape");

    YParameterToEdit target;
    target.Store({YStoreMode::Load, item}, plugin);
    EXPECT_EQ(target.value.GetFloat(), 1);
    EXPECT_EQ(target.range.GetFloat(), 0);
    // 99 is beyond the known modes and ends up as Interval.
    EXPECT_EQ(target.rangeMode, YRangeMode::Interval);
    EXPECT_TRUE(std::isfinite(target.Map(0.5, target)));
}
