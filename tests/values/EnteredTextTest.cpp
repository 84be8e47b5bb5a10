/*
 * Checks how text typed by a user sets a value. The first two tests make a value of each kind in a
 * table and enter its own text, other spellings of it, or text without meaning. The third enters
 * text in various units and compares what is shown afterwards, and the last uses a converter.
 * SetFromEnteredText is expected to return true when it takes the text and false when it leaves
 * the value alone.
 */
#include "values/EnteredText.h"

#include "tests/TextPrinting.h"
#include "values/UnitValues.h"
#include "values/YValueEnum.h"
#include "values/YValueList.h"
#include "values/YValueScalePower.h"

#include <functional>

namespace {

const char* const kRates[] = {"Auto", "44100", "48000"};

std::unique_ptr<YValue> MakeNumber(double minimum, double maximum, const YString& format)
{
    auto number = std::make_unique<YValueNumber<double>>(0.0, minimum, maximum);
    number->SetFormat(format);
    return number;
}

std::unique_ptr<YValue> MakeWholeNumber(int32_t minimum, int32_t maximum, const YString& format)
{
    auto number = std::make_unique<YValueNumber<int32_t>>(0, minimum, maximum);
    number->SetFormat(format);
    return number;
}

template <typename Value, typename... Arguments> auto Make(Arguments... arguments)
{
    // Copies the arguments, so the maker can be called after Make has returned, and each call
    // gives a fresh value.
    return [=]() -> std::unique_ptr<YValue> { return std::make_unique<Value>(arguments...); };
}

// Every kind of value that users type into.
const struct {
    const char* name;
    // The makers are lambdas of different types, which std::function lets stand in one table.
    std::function<std::unique_ptr<YValue>()> make;
} kKinds[] = {
    {"time", Make<YValueTimeMS>(0.0, 0, 10)},
    {"scaled time", [] { return std::make_unique<YValueScalePower<4>>(std::make_unique<YValueTimeMS>()); }},
    {"percents", Make<YValuePercents>(0.0, -1, 1)},
    {"single percents", Make<YValuePercentsF>(0.0f, 0, 1)},
    {"degrees", Make<YValueDegreesFrom01>(0.0, -1, 1)},
    {"volume", Make<YValueVolume>()},
    {"loud volume", Make<YValueVolume>(1.0, 0, 16)},
    {"pan", Make<YValuePan>()},
    {"pitch", Make<YValuePitch>(0.0, -24, 24)},
    {"frequency", Make<YValueFrequency>(1000.0, 0.001, 20000)},
    {"linear frequency", Make<YValueFrequencyLinear>(1000.0, 20, 20000)},
    {"logarithmic frequency", Make<YValueFrequencyLog>(3.0, std::log10(20), std::log10(20000))},
    {"note", Make<YValueMIDINote>()},
    {"shape", Make<YValueSignalGeneratorShape>(0.0, 0, 15)},
    {"name", Make<YValueEnum<YStdIcon>>()},
    {"item", [] { return std::make_unique<YValueList>(0, kRates, 3); }},
    {"gain", [] { return MakeNumber(-24, 24, "{+0.2} dB"); }},
    {"cents", [] { return MakeNumber(-100, 100, "{+0.1}"); }},
    {"plain number", [] { return MakeNumber(0, 2000, "{0}"); }},
    {"semitones", [] { return MakeWholeNumber(-12, 12, "{+0}"); }},
    {"factor", [] { return MakeWholeNumber(1, 2000, "{0}x"); }},
};

// The same with a decimal comma, and without the blank before the unit.
std::vector<YString> FindSpellings(const YString& shown)
{
    // From "1.50 dB" come four spellings: the text itself, the text between blanks, "1,50 dB" and
    // "1.50dB".
    std::vector<YString> spellings{shown, " " + shown + " "};
    // A text that already has a comma gets no such spelling, since the replaced point could not be
    // told from that comma.
    if (shown.Find(u',') < 0 && shown.Find(u'.') >= 0) {
        YString spelling = shown;
        spelling.ReplaceChar(u'.', ",");
        spellings.push_back(spelling);
    }
    // Only a text that starts like a number and has exactly one blank loses it: "30% left" becomes
    // "30%left", while "silence" stays as it is.
    if (const char16_t first = shown[0]; (first >= u'0' && first <= u'9') || first == u'-' || first == u'+') {
        const int blank = shown.Find(u' ');
        if (blank >= 0 && shown.Find(u' ', blank + 1) < 0) {
            spellings.push_back(shown);
            spellings.back().Remove(blank, 1);
        }
    }
    return spellings;
}

} // namespace

TEST(EnteredText, EveryShownTextGivesTheSameTextAgain)
{
    // Makes 998 positions, both ends included. As 997 is prime, no position between the ends is a
    // simple fraction such as a half or a tenth.
    constexpr int kPositions = 997;
    for (const auto& kind : kKinds) {
        const std::unique_ptr<YValue> value = kind.make();
        int failures = 0;
        for (int i = 0; i <= kPositions; ++i) {
            const double position = static_cast<double>(i) / kPositions;
            value->SetNormalized(position);
            const YString shown = value->GetText();
            for (const YString& spelling : FindSpellings(shown)) {
                // Moves the value to the far end first. Otherwise a text that is not understood
                // would leave the value where it was, and the comparison would pass.
                value->SetNormalized(position < 0.5 ? 1 : 0);
                SetFromEnteredText(*value, spelling);
                // Compares texts and not positions, because the shown text is rounded. Each
                // mismatch is counted, but only the first three of a kind are printed.
                if (!(value->GetText() == shown) && ++failures <= 3) {
                    ADD_FAILURE() << kind.name << ": " << ToStd(spelling) << " gives "
                                  << ToStd(value->GetText());
                }
            }
        }
        EXPECT_EQ(failures, 0) << kind.name;
    }
}

TEST(EnteredText, WhatIsLeftAsItWasOrMeansNothingChangesNothing)
{
    for (const auto& kind : kKinds) {
        const std::unique_ptr<YValue> value = kind.make();
        value->SetNormalized(0.7123);
        // Read back instead of taken as 0.7123, since list items and whole numbers cannot hold
        // every position.
        const double before = value->GetNormalized();
        // The first text is what the value shows now. Entering it must not replace the exact value
        // by the rounded one that can be read in the text.
        for (const YString& text : {value->GetText(), YString(), YString(" "), YString("-"), YString("."),
                 YString("rubbish"), YString("dB")}) {
            EXPECT_FALSE(SetFromEnteredText(*value, text)) << kind.name << ": " << ToStd(text);
            EXPECT_EQ(value->GetNormalized(), before) << kind.name << ": " << ToStd(text);
        }
    }
    YValueFrequency frequency(19987.6);
    // The last argument is the text that the field opened with. Entering the same text is no edit,
    // even though the value is no longer 440 Hz.
    EXPECT_FALSE(SetFromEnteredText(frequency, "440 Hz", "440 Hz")) << "it has moved since the field opened";
    EXPECT_EQ(frequency.Get(), 19987.6);
}

TEST(EnteredText, CountsInTheUnitThatIsTyped)
{
    YValueFrequency frequency;
    YValueFrequencyLog logarithm(2.0, 1, 5);
    YValueTimeMS time(0.5, 0, 10);
    YValuePan pan;
    YValueVolume volume;
    // Works on `volume` itself, so the cases for the two change the same number.
    YValueScaleSqr scaled(volume);
    YValueDegreesFrom01 degrees(0.5, 0, 1);
    YValueMIDINote note;
    YValueSignalGeneratorShape shape(5, 0, 15);
    YValueNumber<int32_t> semitones(0, -12, 12);
    YValueNumber<int32_t> count(0, 0, 20000);
    YValueList rate(0, kRates, 3);
    // A number without a unit counts in the unit of the value: "440" is in Hz, "250" in ms, and
    // "-30" for the pan is 30% left. Numbers beyond the range stop at its end, so "-5" gives 20.0
    // Hz and "1e308 kHz" gives 20.0 kHz.
    const struct {
        YValue& value;
        // A comma before three digits separates thousands, so "10,000" is ten thousand; otherwise
        // it is a decimal comma, as in "12,5 kHz". A blank, even one that does not break, may
        // separate thousands too. Whole numbers lose their fraction toward zero: "1,5" gives 1 and
        // "-2.9" gives -2.
        YString entered;
        YString shown;
    } cases[] = {
        {frequency, "5 kHz", "5000 Hz"},
        {frequency, "440", "440 Hz"},
        {frequency, "5k", "5000 Hz"},
        {frequency, " .3khz ", "300 Hz"},
        {frequency, "10,000", "10.0 kHz"},
        {frequency, "1 000", "1000 Hz"},
        {frequency, "1" + YString(u'\u00A0') + "250,5 Hz", "1251 Hz"},
        {frequency, "1e308 kHz", "20.0 kHz"},
        {frequency, "-5", "20.0 Hz"},
        {logarithm, "12,5 kHz", "12.5 kHz"},
        {time, "250", "250 ms"},
        {time, "0.005 s", "5.0 ms"},
        {time, "2 seconds", "2000 ms"},
        {time, "500 us", "0.50 ms"},
        {time, "20" + YString(u'\u00B5') + "s", "0.020 ms"},
        {pan, "-30", "30% left"},
        {pan, "-50% left", "50% left"},
        {pan, "75% right", "75% right"},
        {pan, "Center", "center"},
        {volume, "-6", "-6.00 dB"},
        {scaled, "Silence", "silence"},
        {degrees, "90", "90" + YString(u'\u00B0') + " (25.0%)"},
        {degrees, "75%", "270" + YString(u'\u00B0') + " (75.0%)"},
        {note, "c6", "C6"},
        {note, "61", "C#5"},
        {shape, "9", FormatSignalGeneratorShape(9)},
        {semitones, "2.0", "2"},
        {semitones, "1,5", "1"},
        {semitones, "-2.9", "-2"},
        {count, "10,000", "10000"},
        {rate, "AUTO", "Auto"},
    };
    for (const auto& c : cases) {
        // Each case starts from the same place, so what an earlier case left in a shared value
        // cannot make a later one pass.
        c.value.SetNormalized(0.9);
        EXPECT_TRUE(SetFromEnteredText(c.value, c.entered)) << ToStd(c.entered);
        EXPECT_EQ(c.value.GetText(), c.shown) << ToStd(c.entered);
    }
}

TEST(EnteredText, AConverterKnowsItsOwnWords)
{
    YValueVolume volume;
    volume.SetTextConverter([](YValue& value, const YString& text) {
        if (text == "silence") {
            // A number that the usual meaning of the word would not give, so finding it below
            // shows that the converter was asked.
            value.SetNormalized(0.25);
        }
        return YString("loud");
    });
    YValueScaleSqr scaled(volume);
    // Entered through the scaled value, although the converter belongs to the volume inside it.
    SetFromEnteredText(scaled, "silence");
    EXPECT_EQ(volume.Get(), 0.25);
}
