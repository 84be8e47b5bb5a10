/*
 * Checks the values that carry a unit: the text they show, what they read from a typed text, and
 * how they map to positions from 0 to 1. The first test drives a table through the common YValue
 * interface, so each row shows a value, types into it and shows it again. The others pin down
 * logarithmic scales, rounding, step sizes and grids, where the range or the scale decides the
 * result.
 */
#include "values/UnitValues.h"
#include "io/xml/YXMLItem.h"
#include "tests/TextPrinting.h"

TEST(UnitValues, ShowAndReadTheUnitThatUsersKnow)
{
    YValuePercents percents(0.25, 0, 1);
    YValuePercentsF percentsF(0.25f, 0, 1);
    YValueDegreesFrom01 degrees(0.75, 0, 1);
    YValueFrequency frequency;
    // This one holds the logarithm to base 10 instead of the frequency, and its range is given in
    // logarithms too: 4.1 shows as 12.6 kHz, and a typed 1000 is kept as 3.
    YValueFrequencyLog frequencyLog(4.1, std::log10(20), std::log10(20000));
    YValueFrequencyLinear frequencyLinear(1000.0, 20, 20000);
    YValueVolume volume(0.5);
    YValuePan pan(-0.25);
    YValueTimeMS time(0.0125);
    YValuePitch pitch(1.0);
    YValueSignalGeneratorShape shape(5.25, 0, 15);
    struct {
        // A reference, so rows can share an object: the second volume row starts at the -20.0 dB
        // that the first one left. Their order matters.
        YValue& value;
        const char* shown;
        const char* typed;
        const char* result;
        const char* number;
    } cases[] = {
        {percents, "25.0%", "12.5 %", "12.5%", "0.125000"},
        {percentsF, "25.0%", "300", "100.0%", "1.000000"},
        {degrees, "270° (75.0%)", "90", "90° (25.0%)", "0.250000"},
        {frequency, "1000 Hz", "-5", "20.0 Hz", "20.000000"},
        {frequencyLog, "12.6 kHz", "1000", "1000 Hz", "3.000000"},
        {frequencyLinear, "1000 Hz", "440.4", "440 Hz", "440.400000"},
        {volume, "-6.02 dB", "-20 dB", "-20.0 dB", "0.100000"},
        {volume, "-20.0 dB", "silence", "silence", "0.000000"},
        {pan, "25% left", "-30", "30% left", "-0.300000"},
        {time, "13 ms", "250", "250 ms", "0.250000"},
        {pitch, "+1.00", "2.5", "+2.50", "2.500000"},
        {shape, "75% Sine, 25% Harmonics", "15", "Mess", "15.000000"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(ToStd(c.value.GetText()), c.shown);
        EXPECT_TRUE(c.value.SetFromText(c.typed)) << c.typed;
        EXPECT_EQ(ToStd(c.value.GetText()), c.result);
        EXPECT_EQ(ToStd(c.value.ToString()), c.number);
    }
}

TEST(UnitValues, LogarithmsNeedAPositiveFrequency)
{
    YValueFrequencyLog frequency(3.0, 1, 4);
    // Neither 0 nor -20 has a logarithm. Both are refused and the 3 stays, instead of the lower
    // end being taken.
    EXPECT_FALSE(frequency.SetFromText("0"));
    EXPECT_FALSE(frequency.SetFromText("-20"));
    EXPECT_EQ(frequency.Get(), 3);
}

TEST(UnitValues, FrequenciesLieOnALogarithmicScale)
{
    YValueFrequency frequency(2000.0);
    // The range is 20 to 20000 here, three decades, and 2000 lies two decades above its start. The
    // middle is 20 * sqrt(1000) = 632.4555.
    EXPECT_NEAR(frequency.GetNormalized(), 2.0 / 3, 1e-12);
    EXPECT_TRUE(frequency.SetNormalized(0.5));
    EXPECT_NEAR(frequency.Get(), 632.4555, 1e-4);
    EXPECT_EQ(frequency.GetText(), "632 Hz");
    // A step moves the position by a thousandth, not the frequency by a fixed amount: 20 *
    // 1000^0.499 = 628.1018.
    EXPECT_TRUE(frequency.Step(-1));
    EXPECT_NEAR(frequency.Get(), 628.1018, 1e-4);

    YXMLItem item;
    item.SetAttribute("min", "100");
    item.SetAttribute("max", "10000");
    frequency.LoadDefinition(item);
    // The middle of 100 to 10000 on this scale is sqrt(100 * 10000) = 1000.
    EXPECT_EQ(frequency.FormatNormalized(0.5)->GetText(), "1000 Hz");
}

TEST(UnitValues, ShowRoundedShares)
{
    YValuePan pan;
    // 0.4 * 2 - 1 comes out just short of -0.2 in a double, so cutting off the fraction would show
    // 19%.
    pan.SetNormalized(0.4);
    EXPECT_EQ(pan.GetText(), "20% left") << "which is a little less";
    EXPECT_EQ(pan.FormatNormalized(0.6)->GetText(), "20% right");
}

TEST(UnitValues, NotesGoByTheirNames)
{
    YValueMIDINote note(61);
    // Note 0 is C0 and an octave has twelve notes, so 61 = 5 * 12 + 1 is C#5 and 127 = 10 * 12 + 7
    // is G10.
    EXPECT_EQ(note.GetText(), "C#5");
    EXPECT_EQ(note.GetStateCount(), 128);
    EXPECT_EQ(note.GetStateText(0)->GetText(), "C0");
    EXPECT_EQ(note.GetStateText(127)->GetText(), "G10");
    EXPECT_EQ(note.GetStateText(128)->GetText(), "");
}

TEST(UnitValues, SmallRangesHaveSmallSteps)
{
    YValueVolume narrow(0.0, 0, 0.001);
    narrow.StepAccelerated(1, 0);
    EXPECT_DOUBLE_EQ(narrow.Get(), 0.00001);
    YValueTimeMS time(0.0, 0, 0.01);
    time.StepAccelerated(1, 0);
    EXPECT_EQ(time.GetText(), "1.0 ms");
}

TEST(UnitValues, GridsStartAtZeroWhateverTheRange)
{
    struct {
        // Steps are counted from 0, not from the lower end 0.1: 0.3 / 0.25 = 1.2 rounds to one
        // step, 0.25, where counting from 0.1 would give 0.35. In the last row 0 lies on the grid
        // but below the range, so the result is 0.1.
        double step, value, result;
    } cases[] = {{0.1, 0.149, 0.1}, {0.1, 0.15, 0.2}, {0.25, 0.3, 0.25}, {0.25, 0, 0.1}};
    for (const auto& c : cases) {
        YValueStepDouble value(0.5, 0.1, 10);
        value.SetStep(c.step);
        value.Set(c.value);
        EXPECT_DOUBLE_EQ(value.Get(), c.result) << c.value;
    }

    YXMLItem item;
    // The step of 0 must leave the grid of 0.1 in place: 0.42 is 4.2 steps, which rounds to 4 and
    // shows 40.0%.
    item.SetAttribute("step", "0");
    YValueStepPercents percents(0.5, 0, 1);
    percents.SetStep(0.1);
    percents.LoadDefinition(item);
    EXPECT_TRUE(percents.SetFromText("42%")) << "a step of nothing is no step";
    EXPECT_EQ(percents.GetText(), "40.0%");
}

TEST(UnitValues, ShapesCanBeShownByAnyNumber)
{
    YValueStepDouble value(5.25, 0, 15);
    value.SetTextConverter(SignalGeneratorShapeText);
    EXPECT_EQ(value.GetText(), "75% Sine, 25% Harmonics");
    // This converter only writes texts, so the typed number is not taken and 5.25 stays.
    value.SetFromText("7");
    EXPECT_EQ(value.Get(), 5.25);
}
