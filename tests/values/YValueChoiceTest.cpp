/*
 * Checks the two values that choose one entry of a table: YValueEnum, whose entries belong to an
 * enum type, and YValueList, whose texts come from an array or a YStringList. Both keep an index,
 * spread the entries evenly over positions from 0 to 1 and can edit a variable of the caller. The
 * tests look mainly at the edges: indices outside the table, texts that are not in it, missing
 * settings and lists with one entry or none.
 */
#include "core/text/YStringList.h"
#include "io/xml/YXMLItem.h"
#include "tests/TextPrinting.h"
#include "values/SoundIdentifiers.h"
#include "values/YValueEnum.h"
#include "values/YValueList.h"

namespace {

const char* const kChannels[] = {
    "All", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12", "13", "14", "15", "16"};
const char* const kControllers[] = {"Bank", nullptr, "Breath", nullptr};

} // namespace

TEST(YValueEnum, BringsTheEditedVariableIntoTheTable)
{
    // 9 lies beyond the table and becomes its last member, -3 becomes the first. The corrected
    // member also is the default, so the reset has nothing to change.
    for (const int32_t stored : {9, -3}) {
        YRangeMode mode = static_cast<YRangeMode>(stored);
        YValueEnum<YRangeMode> value(&mode);
        EXPECT_EQ(mode, stored > 0 ? YRangeMode::Interval : YRangeMode::UpAndDown);
        EXPECT_FALSE(value.ResetToDefault());
    }
}

TEST(YValueEnum, TakesUnknownStoredTextsForTheFirstMember)
{
    YValueEnum<YRangeMode> value;
    EXPECT_TRUE(value.SetFromText("UP ONLY"));
    EXPECT_EQ(value.Get(), YRangeMode::UpOnly);
    EXPECT_EQ(value.GetText(), "Up only");
    // Case does not matter, but the text must be complete: "Up" is only the start of "Up only".
    EXPECT_FALSE(value.SetFromText("Up"));
    EXPECT_EQ(value.Get(), YRangeMode::UpOnly) << "typed ones change nothing";
    // Stored texts take another way than typed ones: an unknown one selects the first member
    // instead of leaving the value alone.
    value.FromString("Up");
    EXPECT_EQ(value.Get(), YRangeMode::UpAndDown);
}

TEST(YValueEnum, StatesLieEvenlyFromZeroToOne)
{
    YValueEnum<YRangeMode> value;
    const struct {
        double position;
        // With five members the index is the position times 4, rounded: 0.62 gives 2.48 and so 2,
        // 0.63 gives 2.52 and so 3. A position of 7 counts as 1.
        int32_t index;
    } cases[] = {{0, 0}, {0.5, 2}, {0.62, 2}, {0.63, 3}, {1, 4}, {7, 4}};
    for (const auto& c : cases) {
        value.SetNormalized(c.position);
        EXPECT_EQ(value.GetIndex(), c.index) << c.position;
        EXPECT_EQ(value.FormatNormalized(c.position)->GetText(), value.GetText());
    }
    value.SetState(3);
    EXPECT_EQ(value.GetNormalized(), 0.75);
}

TEST(YValueEnum, StepsStopAtTheEnds)
{
    YValueEnum<YRangeMode> value(YRangeMode::Interval);
    EXPECT_FALSE(value.Step(1));
    // The level of 5 does not speed anything up here; the value moves by one member.
    EXPECT_TRUE(value.StepAccelerated(-1, 5));
    EXPECT_EQ(value.Get(), YRangeMode::DownOnly);
    // Adding this count to the index without care would overflow. It has to end at the first
    // member.
    EXPECT_TRUE(value.Step(INT32_MIN));
    EXPECT_EQ(value.GetIndex(), 0);
}

TEST(YValueEnum, ReadsItsDefinitionAndItsSetting)
{
    const struct {
        const char* defaultText;
        // Without a default in the definition, its value serves as the default as well.
        YLFOEnvelopeMode value, defaultValue;
    } cases[] = {{nullptr, YLFOEnvelopeMode::Audio, YLFOEnvelopeMode::Audio},
        {"MIDI", YLFOEnvelopeMode::Audio, YLFOEnvelopeMode::MIDI}};
    for (const auto& c : cases) {
        YXMLItem definition;
        definition.SetAttribute("value", "Audio");
        if (c.defaultText) {
            definition.SetAttribute("default", c.defaultText);
        }
        YValueEnum<YLFOEnvelopeMode> value;
        value.LoadDefinition(definition);
        EXPECT_EQ(value.Get(), c.value);

        YXMLItem settings;
        value.Store(settings);
        EXPECT_EQ(settings.GetAttribute("value"), "Audio");
        // An item without the attribute brings the default. This comes before loading the
        // settings, so that the second Load has something to change when the two differ.
        value.Load(YXMLItem());
        EXPECT_EQ(value.Get(), c.defaultValue) << "without a setting";
        value.Load(settings);
        EXPECT_EQ(value.Get(), c.value);
    }
}

TEST(YValueList, KeepsItsItemForATextThatIsNotInTheList)
{
    int32_t channel = 40;
    YValueList value(&channel, kChannels, 17);
    // 40 is brought down to the last of the 17 entries. That 16 is also the default which comes
    // back at the end of this test.
    EXPECT_EQ(channel, 16);
    EXPECT_TRUE(value.SetFromText("all"));
    EXPECT_EQ(channel, 0);
    EXPECT_TRUE(value.SetFromText("8"));
    // Entry 8 of 0 to 16 lies in the middle.
    EXPECT_EQ(value.GetNormalized(), 0.5);
    EXPECT_FALSE(value.SetFromText("17"));
    EXPECT_EQ(channel, 8);

    YXMLItem item;
    item.SetAttribute("value", "17");
    // Unlike YValueEnum, a list keeps its entry when the stored text is unknown. Only the missing
    // attribute below leads to the default.
    value.Load(item);
    EXPECT_EQ(channel, 8);
    value.Load(YXMLItem());
    EXPECT_EQ(channel, 16);
}

TEST(YValueList, MissingItemsAreEmptyTexts)
{
    YValueList value(0, kControllers, 4);
    // The null pointers in the table count as empty texts, and the first match wins, so this is
    // entry 1 and not 3.
    EXPECT_TRUE(value.SetFromText(""));
    EXPECT_EQ(value.GetIndex(), 1);
    EXPECT_EQ(value.GetText(), "");
}

TEST(YValueList, ListsMayBeShort)
{
    YStringList texts;
    // No index is valid in an empty list. It reports 0 and answers with empty texts instead of
    // reading an entry.
    YValueList none(3, texts);
    EXPECT_EQ(none.GetIndex(), 0);
    EXPECT_EQ(none.GetText(), "");
    EXPECT_EQ(none.FormatNormalized(1)->GetText(), "");

    texts.Add("one");
    YValueList one(0, texts);
    EXPECT_EQ(one.GetText(), "one");
    // A single entry leaves no distance to divide by, so its position is 0 whatever is asked for.
    EXPECT_FALSE(one.SetNormalized(1));
    EXPECT_EQ(one.GetNormalized(), 0);
}
