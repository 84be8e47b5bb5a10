/*
 * Checks the tables that tie enum members to names, in both directions. The first test runs
 * through whole tables by type. The others pin down single names, what a parser gives for unknown
 * text, members beyond the table, and the style parsers that throw instead of falling back.
 */
#include "tests/TextPrinting.h"
#include "values/SoundIdentifiers.h"
#include "values/StyleIdentifiers.h"
#include "values/ThreadPriority.h"
#include "values/YLocale.h"

namespace {

template <typename E> void ExpectEveryNameToComeBack()
{
    // The argument serves to choose the table by its type; its value does not matter.
    const YIdentifierTable& identifiers = IdentifiersOf(E{});
    for (int32_t i = 0; i < identifiers.GetCount(); ++i) {
        const YString name = identifiers.GetName(i);
        // Also fails when two members share a name, since Find can return only one index for both.
        EXPECT_EQ(identifiers.Find(name), i) << ToStd(name);
        EXPECT_EQ(identifiers.Find(UpperCase(name)), i) << ToStd(name);
        EXPECT_EQ(identifiers.Find(LowerCase(name)), i) << ToStd(name);
    }
}

// The fold over the comma runs the check for one type after the other.
template <typename... E> void ExpectEveryNameOfAllToComeBack() { (ExpectEveryNameToComeBack<E>(), ...); }

} // namespace

TEST(Identifiers, EveryNameIsFoundInAnyCase)
{
    // FilterType is not among these, because its all-pass members share a name and could not come
    // back; a test below covers them.
    ExpectEveryNameOfAllToComeBack<YAudioFilters::CrossoverGeneralizedType, YLowPassType, YHighPassType,
        YAttackReleaseMode, YReleaseTimeMode, YEnvelopePointType, YEnvelopeSmoothingType,
        YSignalGeneratorMode, YSignalShape, YChannelMode, YModulatorMode, YRangeMode, YLFOFollowerMode,
        YLFOEnvelopeMode, YMultiParameterMode, YMultiParameterValueMode, YNoteControllerMode, YControlType,
        YCaptionType, YModalValue, YCheckBoxState, YHorizontalObjectLayout, YVerticalObjectLayout, YStdIcon,
        YStdBitmap, YStdCursor, YStdFont, YStdColor, YStdMetric, YThread::Priority, YLocale::Language,
        YLocale::Country>();
}

TEST(Identifiers, LastMembersBearTheLastNames)
{
    // A name left out or added in the middle shifts those after it, and the last one shows that.
    // The test above would not notice, as it compares the table only with itself.
    EXPECT_EQ(GetAttackReleaseModeName(YAttackReleaseMode::CustomLogarithmic), "Custom (logarithmic)");
    EXPECT_EQ(GetEnvelopePointTypeName(YEnvelopePointType::Sines), "Sines");
    EXPECT_EQ(GetChannelModeName(YChannelMode::Surround), "Surround");
    EXPECT_EQ(GetNoteControllerModeName(YNoteControllerMode::SwitchAllOctaves), "Switch (all octaves)");
    EXPECT_EQ(GetControlTypeName(YControlType::MenuBar), "menubar");
    EXPECT_EQ(GetStdIconName(YStdIcon::Phone), "phone");
    EXPECT_EQ(GetStdCursorName(YStdCursor::Hollow), "hollow");
    EXPECT_EQ(ParseStyleMetric("windowbordersizey"), YStdMetric::WindowBorderSizeY);
    EXPECT_EQ(GetLanguageName(static_cast<YLocale::Language>(141)), "Nynorsk");
    EXPECT_EQ(GetCountryName(static_cast<YLocale::Country>(240)), "Zimbabwe");
}

TEST(Identifiers, OtherTextsGiveTheFirstMemberOrTheOneAskedFor)
{
    // Neither the beginning of a name nor a name with a blank after it is accepted. The last text
    // is a byte that is not valid UTF-8 on its own.
    for (const char* text : {"", "Up", "Up only ", "Upwards", "\xFF"}) {
        EXPECT_EQ(ParseRangeMode(text), YRangeMode::UpAndDown) << text;
        EXPECT_EQ(ParseRangeMode(text, YRangeMode::Interval), YRangeMode::Interval) << text;
    }
    // The second argument counts only when the text is not found.
    EXPECT_EQ(ParseRangeMode("Up only", YRangeMode::Interval), YRangeMode::UpOnly);
}

TEST(Identifiers, MembersOutsideTheTableHaveNoName)
{
    // One number past the end and one before the start, so both bounds are covered.
    EXPECT_EQ(GetRangeModeName(static_cast<YRangeMode>(5)), "");
    EXPECT_EQ(GetRangeModeName(static_cast<YRangeMode>(-1)), "");
}

TEST(Identifiers, AllPassFiltersAreNamedButNotFound)
{
    using YAudioFilters::FilterType;
    EXPECT_EQ(GetFilterTypeName(FilterType::AllPass), "AllPass");
    EXPECT_EQ(GetFilterTypeName(FilterType::AllPass6), "AllPass");
    // Two members bear this name, so it could not lead back to one of them.
    EXPECT_EQ(ParseFilterType("AllPass"), FilterType::Peak);
    EXPECT_EQ(ParseFilterType("notch"), FilterType::Notch);
}

TEST(Identifiers, StylesMayNotMisspellTheirOperations)
{
    // Empty text gives the default, whereas an unknown one throws with the type and the text in
    // its message.
    EXPECT_EQ(ParseColorOp(""), YColorOp::Alphablend);
    EXPECT_EQ(ParseColorOp("copy"), YColorOp::Copy);
    EXPECT_EQ(ParseColorOp("AddAndOverflow"), YColorOp::AddAndOverflow);
    EXPECT_EQ(ParseAlignment(""), YAlignment::Center);
    EXPECT_EQ(ParseAlignment("LEFT,TOP"), YAlignment::LeftTop);
    EXPECT_EQ(ParseAlignment("right,bottom"), YAlignment::RightBottom);
    EXPECT_EQ(ParseBitmapFill("Pattern"), YBitmapFill::Pattern);
    EXPECT_EQ(MessageOf([] { ParseColorOp("Cop"); }), "Invalid YColorOp identifier to parse (Cop).");
    // The blank after the comma is enough to make the name unknown, though case does not matter.
    EXPECT_EQ(MessageOf([] { ParseAlignment("left, top"); }),
        "Invalid YAlignment identifier to parse (left, top).");
    EXPECT_EQ(MessageOf([] { ParseBitmapFill("Tile"); }), "Invalid YBitmapFill identifier to parse (Tile).");
}
