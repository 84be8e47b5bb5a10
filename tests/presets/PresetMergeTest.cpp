/*
 * Checks how presets of one XML tree are merged into another and how they are stamped with an
 * exchange index. Trees are written as XML, and the expected ones also pass through Parse and
 * ToXML, so that both sides of a comparison have the same form.
 */
#include "presets/PresetMerge.h"

#include "tests/presets/XMLTexts.h"

TEST(PresetMerge, AddsWhatIsNewAtEachPlace)
{
    struct Case {
        const char* target;
        const char* source;
        const char* merged;
        int32_t added;
    };
    // Names match without regard to case, and a preset that matches stays as it is: Bell does not
    // get the attribute a. Matching is done folder by folder, so the b at the root does not stop a
    // b from being added to F. Two equal names in the source are both added, and a new folder
    // comes over whole, with its stamps replaced by 7.
    const Case cases[] = {
        {R"(<r><preset name="Bell"/></r>)", R"(<x><preset name="BELL" a="1"/></x>)",
            R"(<r><preset name="Bell"/></r>)", 0},
        {"<r/>", R"(<x><preset name="a" ExchangeIndex="2"><b/></preset><preset name="a"/></x>)",
            R"(<r><preset ExchangeIndex="7" name="a"><b/></preset><preset ExchangeIndex="7" name="a"/></r>)",
            2},
        {R"(<r><Directory Name="F"><preset name="a"/></Directory><preset name="b"/></r>)",
            R"(<x><Directory Name="f"><preset name="a"/><preset name="b"/></Directory></x>)",
            R"(<r><Directory Name="F"><preset name="a"/><preset ExchangeIndex="7" name="b"/></Directory>)"
            R"(<preset name="b"/></r>)",
            1},
        {"<r/>",
            R"(<x><Directory Name="F"><preset name="a" ExchangeIndex="1"/><other/><Directory Name="G">)"
            R"(<preset/></Directory></Directory></x>)",
            R"(<r><Directory Name="F"><preset ExchangeIndex="7" name="a"/><other/><Directory Name="G">)"
            R"(<preset ExchangeIndex="7"/></Directory></Directory></r>)",
            2},
    };
    for (const Case& merge : cases) {
        YXMLItem target = Parse(merge.target);
        EXPECT_EQ(MergePresetTrees(target, Parse(merge.source), 7), merge.added) << merge.source;
        EXPECT_EQ(ToXML(target), ToXML(Parse(merge.merged)));
    }
}

TEST(PresetMerge, NeedsNames)
{
    const auto merge = [](const char* target, const char* source) {
        return MessageOf([&] {
            YXMLItem item = Parse(target);
            MergePresetTrees(item, Parse(source), 0);
        });
    };
    // The target is checked even if the source has nothing to add.
    EXPECT_EQ(merge("<r><preset/></r>", "<r/>"), "Could not find required attribute (name).");
    // A nameless folder fails here, while the nameless preset inside a new folder was accepted
    // above.
    EXPECT_EQ(merge("<r/>", "<r><Directory name=\"a\"/><Directory/></r>"),
        "Could not find required attribute (Name).");
}

TEST(PresetMerge, StampsOnlyWhatHasNoStampWhenAsked)
{
    YXMLItem root = Parse(R"(<r><preset ExchangeIndex="3"/><Directory><preset/></Directory></r>)");
    // The result counts the presets stamped now: 1, since the 3 is kept.
    EXPECT_EQ(SetPresetExchangeIndex(root, YStampedPresets::Unstamped, "0"), 1);
    EXPECT_EQ(ToXML(root),
        ToXML(Parse(
            R"(<r><preset ExchangeIndex="3"/><Directory><preset ExchangeIndex="0"/></Directory></r>)")));
}
