/*
 * Loads short XML descriptions into panels and values and compares what comes out: the tree of
 * children, the layouts, the attributes, the texts of values and the messages of failures. A Panel
 * takes its description as it is made or later through LoadFromXml, so the same panel can be
 * loaded again to see what a missing attribute resets. CreateValue needs no panel.
 */
#include "gui/layout/YXmlLoader.h"

#include "gui/layout/YLayout.h"
#include "tests/gui/layout/LayoutTests.h"
#include "values/YValue.h"

using XmlLoader = WithPlainStyle;

TEST_F(XmlLoader, BuildsKnownElementsInAnyCaseAndSkipsTheOthers)
{
    // The upper-case CONTROL tests the case, marquee an unknown element, whose content is dropped
    // with it, and left a layout that opens inside another.
    Panel panel(R"(
        <CONTROL id="free"><control id="inner"/></CONTROL>
        <marquee><control id="lost"/></marquee>
        <Top>
            <control id="first"/>
            <control id="client" clientlayout="1"/>
            <left><control id="nested"/></left>
            <control id="later"/>
        </Top>)");

    std::string names;
    for (const YControl* child : panel.children) {
        names += ToStd(child->name) + " ";
    }
    ASSERT_EQ(names, "free first client nested later ");
    EXPECT_EQ(panel.children[0]->children[0]->name, "inner");
    EXPECT_FALSE(panel.children[0]->layoutPlaced);
    EXPECT_EQ(panel.clientControl, panel.children[2]);

    ASSERT_EQ(panel.layouts.GetCount(), 2);
    // The client control is a child of the panel but stands in no layout, so first is alone in the
    // outer one.
    EXPECT_EQ(panel.layouts[0]->GetControls(), std::vector{panel.children[1]});
    EXPECT_EQ(panel.layouts[1]->GetControls(), (std::vector{panel.children[3], panel.children[4]}))
        << "what follows a nested layout goes into that one";
}

TEST_F(XmlLoader, TellsWhatIsWrongAndKeepsWhatWasBuilt)
{
    const struct {
        const char* elements;
        const char* message;
    } cases[] = {
        {R"(<control layoutplacement="middle"/>)", "Invalid YAlignment identifier to parse (middle)."},
        {R"(<corner><control target="corner4"/></corner>)", "Invalid target for corner layout."},
        {R"(<corner><control/></corner>)", "Could not find required attribute (target)."},
        {R"(<occupyborder><control/></occupyborder>)",
            "Service \"add control to occupy-space layout\" is not implemented."},
    };
    for (const auto& item : cases) {
        Panel panel;
        // Parsing happens outside MessageOf, so a mistake in the XML itself could not pass for the
        // expected message.
        const YXMLItem description = Parse(Element("panel", "", Stretched() + item.elements + Stretched()));
        EXPECT_EQ(MessageOf([&] { panel.LoadFromXml(description); }), item.message);
        EXPECT_EQ(panel.children.GetCount(), 2) << item.elements;
    }
}

TEST_F(XmlLoader, ReadsTheAttributesOfEveryControl)
{
    // Numbers are read as far as they go: -7px gives -7, while x7 has no leading digits and gives
    // 0. In the same way enabled="true" switches the control off, and visible="2" shows it, as it
    // is not 0.
    Panel panel(R"(
        <control visible="2" enabled="true" controltype="BUTTON" font="bold" posx="-7px" posy="x7"
                 captiontype="small" caption="Filter" help="Shapes the tone." tabstop="0"/>
        <control controltype="unheard of" caption="Plain"/>)");
    const YControl& first = *panel.children[0];
    EXPECT_TRUE(first.visible);
    EXPECT_FALSE(first.enabled) << "a flag is a number";
    EXPECT_FALSE(first.tabStop);
    EXPECT_EQ(first.controlType, YControlType::Button);
    EXPECT_EQ(first.font, YStdFont::Bold);
    EXPECT_EQ(first.position, (YPoint{-7, 0}));
    EXPECT_EQ(first.caption, "Filter");
    EXPECT_EQ(first.captionType, YCaptionType::Small);
    EXPECT_EQ(first.help, "Shapes the tone.");

    const YControl& second = *panel.children[1];
    EXPECT_EQ(second.controlType, YControlType::Empty);
    EXPECT_EQ(second.captionType, YCaptionType::Normal);
    EXPECT_TRUE(second.tabStop && second.enabled);

    // Clearing all flags first lets the last comparison show that a load without showhelp turns
    // help on and sets no other flag.
    panel.captionFlags = {};
    panel.LoadFromXml(Parse(R"(<panel showhelp="0" clientlayout="1"/>)"));
    EXPECT_FALSE(panel.captionFlags.help);
    panel.LoadFromXml(Parse("<panel/>"));
    EXPECT_EQ(panel.captionFlags, YCaptionFlags{.help = true});
}

TEST_F(XmlLoader, MakesValuesWithTheirDefaultsAndDefinitions)
{
    // Each case gives the text at the start and the text at the top of the range, which
    // SetNormalized(1) selects. The maximum of 5000000000 does not fit 32 bits, so it shows that
    // INT64 keeps the full width.
    const struct {
        const char* attributes;
        const char* initial;
        const char* highest;
    } cases[] = {
        {R"(type="int")", "0", "100"},
        {R"(type="INT64" max="5000000000" value="7")", "7", "5000000000"},
        {R"(type="percents")", "0.00%", "100.0%"},
        {R"(type="signalgeneratorshape")", "Sine", "Mess"},
        {R"(type="frequency")", "1000 Hz", "20.0 kHz"},
        {R"(type="frequencylog")", "100 Hz", "20.0 kHz"},
        {R"(type="frequencylinear")", "1000 Hz", "20.0 kHz"},
        {R"(type="volume")", "0.00 dB", "0.00 dB"},
        {R"(type="panorama")", "center", "100% right"},
        {R"(type="pitch")", "+1.00", "+4.00"},
        {R"(type="timems")", "1000 ms", "1000 ms"},
        {R"(type="captiontype" value="small")", "small", "large"},
    };
    for (const auto& item : cases) {
        const auto value = YXmlLoader::CreateValue(Parse(Element("value", item.attributes, "")));
        ASSERT_TRUE(value) << item.attributes;
        EXPECT_EQ(value->GetText(), item.initial) << item.attributes;
        value->SetNormalized(1);
        EXPECT_EQ(value->GetText(), item.highest) << item.attributes;
    }
    // An unknown type yields no value, but a missing type attribute is an error with a message.
    EXPECT_FALSE(YXmlLoader::CreateValue(Parse(R"(<value type="complex"/>)")));
    EXPECT_EQ(MessageOf([] { YXmlLoader::CreateValue(Parse("<value/>")); }),
        "Could not find required attribute (type).");
}
