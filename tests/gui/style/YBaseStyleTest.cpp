/*
 * Checks what a style hands to its users as plain values: colours, border and control sizes,
 * metrics, fonts, pictures, pointers and error messages. Each test loads a definition with a few
 * attributes of its own and compares the answers with numbers worked out from them. Since
 * definitions add up within a test, later loads and expectations can depend on earlier ones.
 */
#include "io/module/YResourceArchive.h"
#include "tests/gui/style/StyleFixture.h"

using BaseStyle = StyleFixture;

TEST_F(BaseStyle, FadesColorsByTheStateOfAControl)
{
    // The shape colour has an alpha of C8, which is 200. The factors below multiply it.
    Load("",
        "<colors shape='808080C8' disabledalpha='0.5' highlightedalpha='0.5' clickedalpha='2' "
        "focusedalpha='-1'/>");
    control.styledContentRendering = false;
    const auto alphaIn = [&](YVisualState state) {
        return int{style.GetColor(YStdColor::Shape, &control, state).alpha};
    };

    EXPECT_EQ(alphaIn(kEnabled), 200);
    // A state without enabled is a disabled one, so both factors apply: 200 * 0.5 * 0.5 = 50.
    EXPECT_EQ(alphaIn({.hot = true}), 50);
    // The results are held within a byte: 200 * 2 = 400 ends at 255, and the focused 200 * -1 ends
    // at 0.
    EXPECT_EQ(alphaIn({.enabled = true, .pressed = true}), 255);
    EXPECT_EQ(alphaIn({.enabled = true, .focused = true}), 0);
    EXPECT_EQ(style.GetColor(YStdColor::Shape, nullptr, {}).alpha, 200) << "no control, no state";
}

TEST_F(BaseStyle, InvertsTheContentOfTypesThatAskForItAndOfTheirChildren)
{
    // The three values of invert differ: 1 inverts, 0 does not even inside an inverting parent,
    // and 2 follows the parent. The shadow alpha of 300 does not fit a byte and comes back as 300
    // - 256 = 44.
    Load("",
        "<contentrendering><panel invert='1'/><edit invert='0' textshadowalpha='300'/><button "
        "invert='2'/></contentrendering>");
    YControl& child = control.Add<YControl>();
    const auto shapeOn = [&](YControlType parentType, YControlType type) {
        control.controlType = parentType;
        child.controlType = type;
        // The types have just changed, so the child is prepared again before its colour is asked
        // for.
        style.PrepareControl(child);
        return int{style.GetColor(YStdColor::Shape, &child, kEnabled).red};
    };
    EXPECT_EQ(shapeOn(YControlType::Window, YControlType::Button), 200);
    EXPECT_EQ(style.GetContentRendering(child), 100);
    EXPECT_EQ(shapeOn(YControlType::Panel, YControlType::Edit), 200);
    EXPECT_EQ(style.GetContentRendering(child), 44);
    // The button follows the panel, so the shape's red of 200 becomes 255 - 200 = 55.
    EXPECT_EQ(shapeOn(YControlType::Panel, YControlType::Button), 55);

    // Two thirds of red's value are its own, one third is the text's.
    EXPECT_EQ(style.GetColor(YStdColor::Red, &child, kEnabled).red, 160);
    child.parentDrawsBackground = true;
    // Red's own part stays 240 * 2 / 3 = 160. The text's part goes from 0 to 255 / 3 = 85, because
    // the text colour is no longer the inverted one.
    EXPECT_EQ(style.GetColor(YStdColor::Red, &child, kEnabled).red, 160 + 85);
    EXPECT_EQ(style.GetColor(YStdColor::Red, nullptr, kEnabled).red, 240);
}

TEST_F(BaseStyle, LeavesTheClientWhatBordersAndCaptionDoNotTake)
{
    Load("windowbordersizex='6' windowbordersizey='7'",
        "<panel><image borderx='2' bordery='3'/><normalcaption captionheight='18' topborder='1'/></panel>");
    control.controlType = YControlType::Panel;
    control.size = {100, 50};
    // Rectangles include their last pixel: 2 to 97 is a width of 96, which is 100 less two borders
    // of 2. The collapsed height is the same with and without window borders, so it comes from the
    // image's borders: 6 is 2 * 3, not 2 * 7.
    const struct {
        YCaptionType caption;
        bool hasWindowBorders;
        YRect client;
        int32_t collapsedHeight;
    } cases[] = {
        {YCaptionType::None, false, {2, 3, 97, 46}, 6},
        {YCaptionType::Normal, false, {2, 19, 97, 46}, 21},
        {YCaptionType::None, true, {6, 7, 93, 42}, 6},
        {YCaptionType::Normal, true, {6, 18, 93, 42}, 21},
    };
    for (const auto& [caption, hasWindowBorders, expected, collapsedHeight] : cases) {
        control.captionType = caption;
        control.styleBorderMetrics = hasWindowBorders;
        YRect inner, client;
        style.ComputeClientRect(control, inner, client);
        EXPECT_EQ(inner, expected);
        EXPECT_EQ(client, expected);
        // The way back from a client size must give the control's full size again, caption
        // included.
        EXPECT_EQ(style.ClientToWindowSize(
                      control, {expected.GetWidth(), expected.GetHeight()}, YBorderKind::Content),
            control.size);
        EXPECT_EQ(style.AddBorderSize(control, YAxis::Horizontal, expected.GetWidth()), 100);
        // Only the borders go off here, whatever the caption: 50 - 2 * 7 = 36 or 50 - 2 * 3 = 44.
        EXPECT_EQ(style.SubtractBorderSize(control, YAxis::Vertical, 50), hasWindowBorders ? 36 : 44);
        EXPECT_EQ(style.GetCaptionSize(control).y, collapsedHeight);
    }
    // The last case has left a normal caption and window borders on the control. Rows 0 to 18
    // belong to the caption, its top border of 1 and its height of 18, although the client area
    // already begins at row 18.
    EXPECT_TRUE(style.IsInCaption(control, {50, 18}));
    EXPECT_FALSE(style.IsInCaption(control, {50, 19}));
}

TEST_F(BaseStyle, TakesSizesFromTablesAndPicturesAndZoomsOnlyTheDefaultOnes)
{
    definition.AddPicture("wide", {40, 5}, {kRed}).AddPicture("tall", {5, 33}, {kRed});
    Load("ResizeX='2' ResizeY='1.5' checkboxiconsize='50'",
        "<defaultcontrolsizes x='20' y='8' buttonx='30' buttony='20' editx='30'/>"
        "<minimalcontrolsizes x='10' y='10' editx='80'/>"
        "<button><image borderx='3' bordery='1'/></button>"
        "<tabset><item><normal><image id='wide'/><image id='tall'/></normal></item></tabset>"
        "<menubar><image minimalsizebycorners='1'><normal><image id='wide' hcorner='22'/><image id='tall' "
        "minh='17'/></normal></image></menubar>"
        "<knob><valuebutton><normal><image id='wide'/></normal></valuebutton></knob>");
    // The button shows the rule: usually 30 * 2 by 20 * 1.5, at least 20 - 2 * 3 by 8 - 2 * 1. The
    // edit's 30 * 2 = 60 is raised to its minimal 80, which is not zoomed. The menu bar needs two
    // corners of 22 and a pixel between them, 45 in all. The knob's height is 5 * 1.5 = 7.5, cut
    // to 7.
    const struct {
        YControlType type;
        YSize usual, minimal;
    } cases[] = {
        {YControlType::Window, {0, 0}, {0, 0}},
        {YControlType::Static, {40, 15}, {20, 8}}, // the common sizes stand in for each other
        {YControlType::Button, {60, 30}, {14, 6}}, // the minimal one without the frame
        {YControlType::Edit, {80, 15}, {80, 8}}, {YControlType::CheckBox, {50, 15}, {50, 8}},
        {YControlType::TabSet, {40, 33}, {20, 33}}, // the last picture
        {YControlType::MenuBar, {45, 17}, {45, 17}},
        {YControlType::Knob, {60, 7}, {60, 7}}, // both sides by the vertical zoom
    };
    for (const auto& [type, usual, minimal] : cases) {
        SCOPED_TRACE(ToStd(GetControlTypeName(type)));
        control.controlType = type;
        EXPECT_EQ(style.GetDefaultControlSize(control), usual);
        EXPECT_EQ(style.GetMinimalControlSize(control), minimal);
    }

    // The sizes given above are still in the definition and only the zoom changes, so a result
    // other than 30 by 20 would mean that an earlier zoom had stuck.
    Load("ResizeX='1' ResizeY='1'");
    control.controlType = YControlType::Button;
    EXPECT_EQ(style.GetDefaultControlSize(control), (YSize{30, 20})) << "sizes shrink again";
}

TEST_F(BaseStyle, ZoomsSomeMetricsAndIconsOnlyWhereThatPays)
{
    definition.AddPicture("iconLeft", {10, 10}, {kRed});
    definition.Add("deflayoutspace='10' xspaceinmcontent='10' defaulttreeitemheight='10'");
    // Zoomed metrics are cut, not rounded: 10 * 1.49 gives 14. The icon keeps its 10 by 10 at 1.25
    // by 1.49, but follows both factors once one of them reaches 1.5 or one is below 1. Factors
    // such as 0 and 1e9 count as no zoom.
    const struct {
        const char* zoom;
        YSize metrics, icon;
    } cases[] = {
        {"ResizeX='1.25' ResizeY='1.49'", {12, 14}, {10, 10}},
        {"ResizeX='1.5' ResizeY='1.25'", {15, 12}, {15, 12}},
        {"ResizeX='0.8' ResizeY='1'", {8, 10}, {8, 10}},
        {"ResizeX='0.5' ResizeY='4'", {5, 40}, {5, 40}},
        {"ResizeX='0' ResizeY='1e9'", {10, 10}, {10, 10}},
    };
    for (const auto& [zoom, metrics, icon] : cases) {
        SCOPED_TRACE(zoom);
        Load(zoom);
        // This metric stays at 10 under every zoom, unlike the two after it.
        EXPECT_EQ(style.GetStdMetric(YStdMetric::LayoutSpace), 10);
        EXPECT_EQ(style.GetStdMetric(YStdMetric::ContentSpaceX), metrics.x);
        EXPECT_EQ(style.GetStdMetric(YStdMetric::TreeItemHeight), metrics.y);
        EXPECT_EQ(style.GetStdIcon(YStdIcon::Left).GetSize(), icon);
        EXPECT_FALSE(style.GetStdIcon(YStdIcon::Right).GetBounds().IsEmpty())
            << "not even a missing one vanishes";
    }
}

// The small definition's font has only one size.
TEST_F(BaseStyle, ZoomsItsFonts)
{
    const auto measureText = [&](double zoom) {
        style.LoadBuiltInStyle();
        // The zoom goes into the definition after it is loaded and before the tables are filled
        // from it. Written later, it would not reach the fonts measured here.
        WriteZoom(style.GetStyleDefinition().GetIndex(), {zoom, zoom});
        style.LoadFromXml(nullptr);
        YFont& font = style.GetStdFont(YStdFont::Normal);
        return YSize{font.GetTextWidth("Harmony"), font.GetLineHeight()};
    };
    const YSize usual = measureText(1);
    const YSize zoomed = measureText(2);
    // Seven letters may each be off by one pixel, hence the 7.
    EXPECT_NEAR(zoomed.x, 2 * usual.x, 7) << "each letter is rounded";
    EXPECT_NEAR(zoomed.y, 2 * usual.y, 3);
}

TEST_F(BaseStyle, LoadsPicturesAndPointers)
{
    definition.AddPicture("iconok", {2, 2}, {{10, 20, 30, 40}}).AddPicture("bitmapyes", {2, 2}, {kRed});
    YXMLItem& pen = *definition.root.GetRequiredSubItem("resources")
                         .FindSubItemWithAttribute("resource", "id", "cursorpen");
    pen.SetAttribute("hotx", "3");
    pen.SetAttribute("hoty", "4");
    Load("inverticons='1'");
    // Inverting turns 10, 20, 30 into 245, 235, 225 and leaves the alpha alone. The bitmap on the
    // next line is not an icon and keeps its colour.
    EXPECT_EQ(*style.GetStdIcon(YStdIcon::OK).GetPixels(), (YColor{245, 235, 225, 40}));
    EXPECT_EQ(*style.GetStdBitmap(YStdBitmap::Yes).GetPixels(), kRed);
    EXPECT_EQ(style.GetStdIcon(YStdIcon::Mail).GetPixels()->alpha, 0) << "missing";

    YCursor& cursor = style.GetStdCursor(YStdCursor::Pen);
    EXPECT_EQ((YPoint{cursor.hotX, cursor.hotY}), (YPoint{3, 4}));
    EXPECT_EQ(cursor.minAlpha, 50);
    // The attachment stands for what a window system has made from the pointer's picture. Load
    // keeps the pointer object, as the reference is used again afterwards, but has to drop what
    // hangs on it.
    cursor.attachments.Attach(MakeTag("TEST"), {});
    Load();
    EXPECT_FALSE(cursor.attachments.Find(MakeTag("TEST")))
        << "the system's pointer would show the old picture";
}

TEST_F(BaseStyle, FindsAFaceAndASizeThatExistAndKeepsTheFontsBytes)
{
    Load("",
        "<fonts><bold height='15' spacebetweenchars='2'><face name='No such face'/></bold><small "
        "height='0.5'/></fonts>");
    // The face does not exist and no size of 15 does either, so the small definition's font steps
    // in at its height of 10.
    EXPECT_EQ(style.GetStdFont(YStdFont::Bold).GetLineHeight(), 10) << "its only size";
    // Each letter is 10 wide and gets 2 more as spacing: 2 * (10 + 2) = 24.
    EXPECT_EQ(style.GetStdFont(YStdFont::Bold).GetTextWidth("ab"), 24);

    // This replaces the definition that the font came from, while the font in the table is still
    // in use. Measuring it works only if its bytes have been kept.
    style.LoadBuiltInStyle(); // the tables are not filled anew yet
    EXPECT_EQ(style.GetStdFont(YStdFont::Normal).GetTextWidth("xyz"), 30);
}

TEST_F(BaseStyle, NamesWhatIsWrongWithADefinition)
{
    // This has to come before the first Load, since afterwards there would be a definition to
    // return.
    EXPECT_EQ(MessageOf([&] { style.GetStyleDefinition(); }), "Style resources have not been loaded.");
    // Takes one thing out, loads, and puts the whole definition back for the next call. The name
    // may be that of an element or of an attribute, so both are removed.
    const auto without = [&](const char* parent, const char* child) {
        SmallDefinition whole = definition;
        YXMLItem& element = parent ? definition.root.GetRequiredSubItem(parent) : definition.root;
        element.RemoveSubItems(child);
        element.RemoveAttribute(child);
        const std::string message = MessageOf([&] { Load(); });
        definition = whole;
        return message;
    };
    EXPECT_EQ(without(nullptr, "iconcolor"), "Could not find required attribute (iconcolor).");
    // A missing colors element is not reported itself. The message names the text colour, which is
    // then not found.
    EXPECT_EQ(without(nullptr, "colors"), "Could not find required attribute (text).");
    EXPECT_EQ(without("fonts", "italic"), "Could not find required subitem (italic).");
    EXPECT_EQ(without(nullptr, "resources"), "Cannot find requested resource (blocks).");
    EXPECT_EQ(without("menu", "selector"), "Could not find required subitem (selector).");
    EXPECT_EQ(without("vscrollbar", "arrowsize"), "Could not find required attribute (arrowsize).");

    // The same bad operation passes in a knob but stops the load in a button.
    EXPECT_EQ(MessageOf([&] { Load("", "<knob><image op='bad'/></knob>"); }), "(nothing thrown)");
    EXPECT_EQ(MessageOf([&] { Load("", "<button><image op='bad'/></button>"); }),
        "Invalid YColorOp identifier to parse (bad).");
    definition.AddPicture("iconok", {1, 3000}, {kRed});
    // The bad button is still in the definition, so this message also shows that the icons are
    // read before the button's images.
    EXPECT_EQ(MessageOf([&] { Load(); }), "Invalid file contents. The picture is too large.");
}
