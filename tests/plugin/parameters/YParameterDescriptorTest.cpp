/*
 * Checks the parameter descriptor on its own: how values of each kind become text, are read back,
 * clamped, spread along a curve, copied and randomized. Most tests set up a descriptor with one of
 * its Init methods and then read the public value of that kind, such as asFloat.value. The text
 * converters work both ways on a descriptor, showing its value or storing a typed one.
 */
#include "plugin/parameters/YParameterDescriptor.h"

#include "plugin/parameters/ParameterTexts.h"
#include "tests/TextPrinting.h"

#include <cmath>
#include <set>

using Descriptor = YParameterDescriptor;

// The third mode has no name. The count of 3 is handed over separately, so the null is an entry
// and not the end of the list.
static constexpr const char* kModes[] = {"Alpha", "Beta", nullptr};

TEST(YParameterDescriptor, ShowsValuesOfEachKind)
{
    // Static, because the lambdas below have to be free of captures to become function pointers.
    static YSharedValue<bool> groupEnabled = false;
    const struct {
        void (*init)(Descriptor&);
        const char* text;
    } cases[] = {
        {[](Descriptor& it) { it.InitFloat("Sharpness", "", "", -1, 1, 0.25); }, "0.250000"},
        {[](Descriptor& it) { it.InitFloat("Cents", "", "", -100, 100, 7, "{+0.1}"); }, "+7.0"},
        {[](Descriptor& it) { it.InitFloat("Mix", "", "", 0, 1, 0.25, "{0}", PercentsParameterText); },
            "25.0%"},
        {[](Descriptor& it) { it.InitInteger("Count", "", "", 0, 9, 3); }, "3"},
        {[](Descriptor& it) { it.InitInteger("Octaves", "", "", -3, 3, 2, "{+0}"); }, "+2"},
        {[](Descriptor& it) { it.InitEnum("Mode", "", "", kModes, 3, 1); }, "Beta"},
        {[](Descriptor& it) { it.InitEnum("Mode", "", "", kModes, 3, 2); }, ""},
        {[](Descriptor& it) { it.InitEnum("Mode", "", "", kModes, 3, 9); }, ""},
        {[](Descriptor& it) { it.InitSwitch("Enabled", "", "", true); }, "On"},
        {[](Descriptor& it) { it.InitGroup("Panel", "", false, "", &groupEnabled); }, "Off"},
        {[](Descriptor& it) { it.kind = Descriptor::Kind::Text, it.textValue = "words"; }, "words"},
    };
    for (const auto& test : cases) {
        Descriptor descriptor;
        test.init(descriptor);
        EXPECT_EQ(descriptor.GetValueText(), test.text) << ToStd(descriptor.displayName);
    }
}

// An empty text asks a converter to show the value. Any other text is read into the descriptor,
// and the converter returns an empty string.
TEST(ParameterTexts, ShowAndReadQuantities)
{
    const struct {
        Descriptor::Converter converter;
        double value;
        const char* shown;
        const char* typed;
        double read;
    } cases[] = {
        {PercentsParameterText, 0.5, "50.0%", "12 %", 0.12},
        {TimeMSParameterText, 0.05, "50 ms", "250", 0.25},
        {DegreesParameterText, 0.75, "270\u00B0 (75.0%)", "90", 0.25},
        {FrequencyParameterText, 440, "440 Hz", "50.5 Hz", 50.5},
        {FrequencyParameterText, 440, "440 Hz", "none", 440},
        {FrequencyLogParameterText, 2, "100 Hz", "1000", 3},
        {FrequencyLogParameterText, 2, "100 Hz", "-5", 2},
        {VolumeParameterText, 1, "0.00 dB", "-20", 0.1},
        {VolumeParameterText, 0, "silence", "loud", 0},
        {VolumeParameterText, 1, "0.00 dB", "silence", 0},
        {PanParameterText, -0.25, "25% left", "50", 0.5},
        {PanParameterText, -0.25, "25% left", "-500", -1},
    };
    for (const auto& test : cases) {
        Descriptor descriptor;
        descriptor.InitFloat("", "", "", -1, 1000, test.value);
        EXPECT_EQ(ToStd(test.converter(descriptor, {})), test.shown);
        EXPECT_EQ(test.converter(descriptor, test.typed), "");
        EXPECT_NEAR(descriptor.asFloat.value, test.read, 1e-12) << test.typed;
    }
}

TEST(YParameterDescriptor, ClampsEachKind)
{
    Descriptor descriptor;
    descriptor.InitFloat("", "", "", -1, 1, 0);
    // The first pair fixes the type for the bare braces after it. A value that is not a number
    // must not survive clamping and becomes the maximum.
    for (const auto& [value, clamped] :
        {std::pair(2.0, 1.0), {-2.0, -1.0}, {0.5, 0.5}, {std::nan(""), 1.0}}) {
        descriptor.asFloat.value = value;
        descriptor.ClampValue();
        EXPECT_EQ(descriptor.asFloat.value, clamped);
    }
    descriptor.InitInteger("", "", "", -3, 3, 0);
    descriptor.asInteger.value = 4;
    descriptor.ClampValue();
    EXPECT_EQ(descriptor.asInteger.value, 3);

    descriptor.InitEnum("", "", "", kModes, 3, 0);
    // Three entries allow 0 to 2, so 9 falls back to 2 and -2 to 0.
    for (const auto& [value, clamped] : {std::pair(9, 2), {-2, 0}}) {
        descriptor.asEnum.value = value;
        descriptor.ClampValue();
        EXPECT_EQ(descriptor.asEnum.value, clamped);
    }
}

TEST(YParameterDescriptor, SpreadsPositionsAlongItsCurve)
{
    Descriptor grainSize;
    grainSize.InitFloat("Grain size", "", "", 0.0005, 1, 0.05);
    grainSize.asFloat.curve = Descriptor::Curve::FourthPower;
    // The position is the fourth root of the share of the range: (0.05 - 0.0005) / 0.9995 is about
    // 0.0495, and its fourth root about 0.4717. Small sizes thus get much of the travel.
    EXPECT_NEAR(grainSize.FloatToPosition(0.05), 0.4717, 1e-4);
    EXPECT_NEAR(grainSize.PositionToFloat(grainSize.FloatToPosition(0.05)), 0.05, 1e-12);
    grainSize.asFloat.curve = Descriptor::Curve::Square;
    EXPECT_NEAR(grainSize.PositionToFloat(0.5), 0.0005 + 0.9995 / 4, 1e-12);
    // Values beyond the maximum stay at position 1.
    EXPECT_EQ(grainSize.FloatToPosition(2), 1);
}

TEST(YParameterDescriptor, KeepsItsValueWhileTheHostLeadsItElsewhere)
{
    Descriptor descriptor;
    descriptor.InitFloat("", "", "", 0, 1, 0.5);
    // Interpolation starts from the value itself. From here on SetFloat changes what GetFloat
    // returns but not asFloat.value, and switching it off brings the kept value back.
    descriptor.SetInterpolating(true);
    EXPECT_EQ(descriptor.GetFloat(), 0.5);
    descriptor.SetFloat(0.75);
    EXPECT_EQ(descriptor.GetFloat(), 0.75);
    EXPECT_EQ(descriptor.asFloat.value, 0.5);
    descriptor.SetInterpolating(false);
    EXPECT_EQ(descriptor.GetFloat(), 0.5);
}

// The link made from a unique_ptr owns the presets. Copies, by construction or assignment, point
// to the same object but must not delete it, or it would be deleted twice.
TEST(YParameterDescriptor, CopiesNeverOwnThePresets)
{
    struct Presets : YPluginPresets {
        explicit Presets(int& deletions)
            : deletions(deletions)
        {
        }
        ~Presets() override { ++deletions; }
        void ApplyRandomPreset() override { }
        int& deletions;
    };
    int deletions = 0;
    {
        Descriptor group;
        group.asGroup.presets = YPluginPresetsLink(std::make_unique<Presets>(deletions));
        {
            Descriptor copy(group);
            copy = group;
            EXPECT_EQ(copy.asGroup.presets.Get(), group.asGroup.presets.Get());
        }
        // The copy is gone by now and has deleted nothing. The group itself does so at the end of
        // its own block.
        EXPECT_EQ(deletions, 0);
    }
    EXPECT_EQ(deletions, 1);
}

TEST(YParameterDescriptor, CopiesNamesAndValueAlone)
{
    YSharedValue<bool> on = true;
    YSharedValue<bool> off = false;
    Descriptor from, to;
    from.InitGroup("Panel", "help", true, "Key", &on);
    to.InitGroup("", "", false, "", &off);
    // The value of a group is the bool it points to. CopyValue writes through the pointer of the
    // target and leaves the pointer as it is, so off becomes true. The name comes along, while
    // help and flags do not.
    to.CopyValue(from);
    EXPECT_TRUE(off);
    EXPECT_EQ(to.asGroup.enabled, &off);
    EXPECT_EQ(to.displayName, "Panel");
    EXPECT_EQ(to.help, "");
    EXPECT_FALSE(to.flags.Has(Descriptor::kNewContainer));

    // A group without a bool has nowhere to write: the copy must cope with that and leave the
    // source alone.
    to.asGroup.enabled = nullptr;
    to.CopyValue(from);
    EXPECT_TRUE(on);
}

TEST(YParameterDescriptor, RandomizesWithinReach)
{
    constexpr int kDraws = 2000;
    Descriptor number;
    number.InitFloat("", "", "", 10, 20, 15);
    number.asFloat.curve = Descriptor::Curve::FourthPower;
    double sum = 0;
    for (int i = 0; i < kDraws; ++i) {
        number.Randomize(1);
        sum += number.asFloat.value;
    }
    // With even positions the mean of a fourth power is 1/5, so 10 + 10 / 5 = 12.
    EXPECT_NEAR(sum / kDraws, 12, 0.5) << "a fourth power lies low: a fifth of the range";

    number.asFloat.curve = Descriptor::Curve::Linear;
    number.flags.Set(Descriptor::RandomizesToWhole);
    Descriptor integer, mode, toggle;
    std::set<int32_t> integers, modes, toggles;
    for (int i = 0; i < kDraws; ++i) {
        // Put back before each draw, so the distance is measured from 15 and the draws do not
        // wander off.
        number.asFloat.value = 15;
        number.Randomize(0.2);
        // A reach of 0.2 on a range of 10 allows 2 to either side.
        ASSERT_LE(std::abs(number.asFloat.value - 15), 2);
        ASSERT_EQ(number.asFloat.value, std::round(number.asFloat.value));

        integer.InitInteger("", "", "", -10, 10, 9);
        // 0.1 of the range of 20 is 2, so 9 could reach 7 to 11. The maximum cuts this to 10, and
        // the set below expects each whole number in between.
        integer.Randomize(0.1);
        integers.insert(integer.asInteger.value);
        mode.InitEnum("", "", "", kModes, 3, 0);
        mode.Randomize(1);
        modes.insert(mode.asEnum.value);
        toggle.InitSwitch("", "", "", true);
        toggle.Randomize(0.3);
        ASSERT_TRUE(toggle.asSwitch.value) << "switches need more";
        // The same switch, still on after the draw with 0.3. A strength of 0.5 is enough to turn
        // it.
        toggle.Randomize(0.5);
        toggles.insert(toggle.asSwitch.value);
    }
    EXPECT_EQ(integers, (std::set<int32_t>{7, 8, 9, 10}));
    EXPECT_EQ(modes, (std::set<int32_t>{0, 1, 2}));
    EXPECT_EQ(toggles, (std::set<int32_t>{0, 1}));

    toggle.InitSwitch("", "", "", true);
    toggle.flags.Set(Descriptor::Randomizable, false);
    // Without the flag, even full strength must leave the switch alone. Fifty draws make a lucky
    // pass very unlikely.
    for (int i = 0; i < 50; ++i) {
        toggle.Randomize(1);
    }
    EXPECT_TRUE(toggle.asSwitch.value);
}
