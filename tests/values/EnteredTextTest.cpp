#include "values/EnteredText.h"

#include "tests/TextPrinting.h"
#include "values/UnitValues.h"
#include "values/YValueEnum.h"
#include "values/YValueList.h"
#include "values/YValueScalePower.h"

TEST(EnteredText, TheShownTextChangesNothing)
{
    YValueFrequency frequency(19987.6);
    YValuePan pan(-0.2649);
    YValueVolume volume(0.0);
    YValueTimeMS time(0.12345);
    YValueSignalGeneratorShape shape(2.3, 0, 15);
    YValueMIDINote note(60);
    YValueEnum<YStdIcon> icon(YStdIcon::Play);
    YValueScaleSqr scaled(time);
    for (YValue* value :
        std::initializer_list<YValue*>{&frequency, &pan, &volume, &time, &shape, &note, &icon, &scaled}) {
        const double before = value->GetNormalized();
        EXPECT_FALSE(SetFromEnteredText(*value, value->GetText()));
        EXPECT_FALSE(SetFromEnteredText(*value, " "));
        EXPECT_EQ(value->GetNormalized(), before) << ToStd(value->GetText());
    }

    EXPECT_FALSE(SetFromEnteredText(frequency, "440 Hz", "440 Hz")) << "it has moved since the field opened";
    EXPECT_EQ(frequency.Get(), 19987.6);
}

TEST(EnteredText, NumbersCountWithTheirUnitAndWordsAreLookedUp)
{
    YValueFrequency frequency;
    YValueFrequencyLinear linear(1000, 20, 20000);
    YValuePan pan;
    YValueVolume volume;
    YValueScaleSqr scaled(volume);
    YValueMIDINote note;
    YValueSignalGeneratorShape shape(5, 0, 15);
    const char* const rates[] = {"Auto", "44.1 kHz", "48 kHz"};
    YValueList rate(0, rates, 3);
    const struct {
        YValue& value;
        YString entered;
        YString shown;
    } cases[] = {
        {frequency, "5.0 kHz", "5000 Hz"},
        {frequency, " .3khz ", "300 Hz"},
        {frequency, "50 Hz", "50.0 Hz"},
        {frequency, "1e308 kHz", "20.0 kHz"},
        {linear, "12.5 kHz", "12.5 kHz"},
        {pan, "25% left", "25% left"},
        {pan, "center", "center"},
        {pan, "-50% left", "50% left"},
        {pan, "75% right", "75% right"},
        {volume, "silence", "silence"},
        {volume, "-6", "-6.00 dB"},
        {scaled, "silence", "silence"},
        {note, "C6", "C6"},
        {note, "61", "C#5"},
        {shape, FormatSignalGeneratorShape(9), FormatSignalGeneratorShape(9)},
        {rate, "48 kHz", "48 kHz"},
        {rate, "AUTO", "Auto"},
    };
    for (const auto& c : cases) {
        EXPECT_TRUE(SetFromEnteredText(c.value, c.entered)) << ToStd(c.entered);
        EXPECT_EQ(c.value.GetText(), c.shown);
    }
}

TEST(EnteredText, AConverterKnowsItsOwnWords)
{
    YValueVolume volume;
    volume.SetTextConverter([](YValue& value, const YString& text) {
        if (text == "silence") {
            value.SetNormalized(0.25);
        }
        return YString("loud");
    });
    YValueScaleSqr scaled(volume);
    SetFromEnteredText(scaled, "silence");
    EXPECT_EQ(volume.Get(), 0.25);
}
