/*
 * Checks what a textured style paints, down to single pixels. A test loads image sets, paints one
 * part of a control into a small black bitmap and compares it with a string in which each pixel is
 * a letter. Clear sets the size of the bitmap, the rectangle and the control together, so that
 * drawing and measuring agree; Take reads the picture and clears it for the next step. Row reads
 * without clearing, for tests that look at one picture more than once.
 */
#include "tests/gui/style/StyleFixture.h"

namespace {

// Paints on black, and reads the picture as letters: R, G, B and W for strong colours, small ones for half as
// strong ones, and dots for black.
class TexturedStyle : public StyleFixture {
protected:
    TexturedStyle() { Clear({12, 1}); }
    ~TexturedStyle() noexcept override { }

    void Clear(YSize size)
    {
        control.size = size;
        picture.SetSize(size, YBitmapMemory::System);
        whole = picture.GetBounds();
        // The black is opaque, so a half transparent colour shows at half its strength.
        std::fill_n(picture.GetPixels(), size.x * size.y, YColor{0, 0, 0, 255});
    }

    std::string Row(int32_t y) const
    {
        std::string row;
        for (int32_t x = 0; x < picture.GetWidth(); ++x) {
            const YColor pixel = picture.GetRow(y)[x];
            // The index adds 1 for blue, 2 for green and 4 for red, so pure red is letter 4, the
            // R. Mixtures of two channels give a question mark. A channel at 128 passes the 64 but
            // not the 192 and gives a small letter, while the dot has no small form.
            const char letter = ".BG?R??W"[(pixel.blue > 64) + 2 * (pixel.green > 64) + 4 * (pixel.red > 64)];
            row += std::max({pixel.blue, pixel.green, pixel.red}) > 192
                ? letter
                : static_cast<char>(std::tolower(letter));
        }
        return row;
    }

    // All rows, and a black picture for the next turn.
    std::string Take()
    {
        std::string rows = Row(0);
        for (int32_t y = 1; y < picture.GetHeight(); ++y) {
            rows += " " + Row(y);
        }
        // This makes the control as large as the picture again, even if a test has changed its
        // size.
        Clear(picture.GetSize());
        return rows;
    }

    std::string PaintButton(YSize size, YVisualState state = kEnabled)
    {
        Clear(size);
        DrawImageSet(style.GetImages().button.image, drawer, whole, state);
        return Take();
    }

    // An image set that is one colour in all states.
    static std::string Flat(const std::string& name, const std::string& color)
    {
        return "<" + name + "><normal Gradient='0' color='" + color + "'/></" + name + ">";
    }

    YBitmap picture;
    YRect whole;
    // The drawer keeps the bitmap's address, and Clear resizes that same bitmap, so one drawer
    // serves for the whole test.
    YDrawerUsingStyle drawer{style, &picture};
};

TEST_F(TexturedStyle, DrawsTheNearestStateThatASetHasAtTheAlphaOfTheTrueOne)
{
    Load("",
        "<button><image Disabledalpha='128' ClickedHLalpha='128'><normal color='FFFFFF'/>"
        "<hl color='FF0000'/><focused color='00FF00'/></image></button>");
    // The four flags are enabled, focused, hot and pressed, in this order.
    const auto paint = [&](YVisualState state) { return PaintButton({1, 1}, state); };
    EXPECT_EQ(paint({true, false, false, false}), "W");
    // There is no disabled image, so the normal white one stands in, but at the 128 meant for
    // disabled. The same happens below to the pressed and hot state, which takes the hot red at
    // half strength.
    EXPECT_EQ(paint({false, true, true, true}), "w");
    EXPECT_EQ(paint({true, false, true, false}), "R");
    EXPECT_EQ(paint({true, true, true, false}), "G");
    EXPECT_EQ(paint({true, false, false, true}), "W");
    EXPECT_EQ(paint({true, false, true, true}), "r");

    // The images and alphas of the first load remain. A pressed state with focus and heat now
    // finds the clicked blue at half strength, and the focused and hot one has an image of its
    // own.
    Load("",
        "<button><image><clicked color='0000FF'/><disabled color='00FF00'/><focusedhl "
        "color='0000FF'/></image></button>");
    EXPECT_EQ(paint({true, true, true, true}), "b");
    EXPECT_EQ(paint({true, true, true, false}), "B");
    EXPECT_EQ(paint({false, false, false, false}), "g");
}

TEST_F(TexturedStyle, DrawsTheFirstPictureThatFitsUnderFillAndOutline)
{
    definition.AddPicture("red", {2, 2}, {kRed}).AddPicture("green", {2, 2}, {kGreen});
    Load("",
        "<button><image color='0000FF' rectanglecolor='FFFFFF' rectangleborderx='1' minw='5'><normal>"
        "<image id='red' minw='6'/><image id='green'/></normal></image></button>");
    // The red picture needs a width of 6 and is the first that fits. Fill and outline leave one
    // column free on each side, where the picture shows.
    EXPECT_EQ(PaintButton({6, 3}), "RWWWWR RWBBWR RWWWWR");
    EXPECT_EQ(PaintButton({5, 3}), "GWWWG GWBWG GWWWG");
    // At 4 the set's own minimum of 5 rules out both pictures. Fill and outline are still painted,
    // but between the side columns only two are left, and the outline covers them.
    EXPECT_EQ(PaintButton({4, 3}), ".WW. .WW. .WW.");
}

TEST_F(TexturedStyle, CutsAPictureIntoNineParts)
{
    // The picture's rows are WRGW, RB.R, G.BG and WRGB, with dots for transparent pixels. The four
    // corners differ from their neighbours, so a part that is cut or stretched wrongly shows in
    // the letters.
    definition.AddPicture("frame", {4, 4},
        {kWhite, kRed, kGreen, kWhite, kRed, kBlue, {}, kRed, kGreen, {}, kBlue, kGreen, kWhite, kRed, kGreen,
            kBlue});
    Load("", "<button><image hcorner='1' vcorner='1'><normal><image id='frame'/></normal></image></button>");
    // Corners keep their single pixel and the rest is stretched from 2 to 4 pixels: the top edge
    // RG becomes RRGG.
    EXPECT_EQ(PaintButton({6, 6}), "WRRGGW RBB..R RBB..R G..BBG G..BBG WRRGGB");
    EXPECT_EQ(PaintButton({2, 2}), ".. ..") << "no room for the corners";

    // The corner sizes are still set. The top and bottom edges now repeat as RGRG and the centre
    // repeats both ways, while the side edges are still stretched.
    Load("", "<button><image hfill='HPattern' fill='Pattern'/></button>");
    EXPECT_EQ(PaintButton({6, 6}), "WRGRGW RB.B.R R.B.BR GB.B.G G.B.BG WRGRGB");
    // The empty value takes back the pattern of the horizontal edges. Sides and centre now repeat
    // downwards, so their rows alternate, and the centre is stretched only across.
    Load("", "<button><image hfill='' vfill='VPattern' fill='VPattern'/></button>");
    EXPECT_EQ(PaintButton({6, 6}), "WRRGGW RBB..R G..BBG RBB..R G..BBG WRRGGB");
}

TEST_F(TexturedStyle, PassesParametersDownButNotSidewaysAndNeverTheGradient)
{
    Load("",
        "<button><image color='C8C8C8' cornersize='3' Gradient='0' alpha='300'>"
        "<normal color='102030' cornersize='' width='9'/><hl color='' cornersize='0'/></image></button>");
    const YImageSet& set = style.GetImages().button.image;
    // An empty corner size counts as a value of its own and replaces the 3 from above. The alpha
    // of 300 is passed down and wraps to 300 - 256 = 44.
    EXPECT_EQ(set.GetNormal().cornerRadius, 0);
    EXPECT_EQ(set.GetNormal().imageAlpha, 44);
    // The width of 9 belongs to the normal state, and the hot one beside it must not inherit it.
    EXPECT_EQ(set.states[YImageSet::Hot]->size.x, 0);

    Clear({1, 20});
    DrawImageSet(set, drawer, whole, {.enabled = true, .hot = true});
    // The empty colour falls back to the C8 of the image element, which is 200, not to the normal
    // state's. The Gradient of 0 is not passed down, so the colour gets darker on the way from row
    // 0 to row 10.
    EXPECT_NEAR(picture.GetRow(0)->red, 200, 4);
    EXPECT_NEAR(picture.GetRow(10)->red, 184, 4);
}

TEST_F(TexturedStyle, TintsPicturesAndColorsWithTheMainColorsAtTheirOwnValue)
{
    definition.AddPicture("grey", {1, 1}, {{100, 100, 100, 77}});
    const auto expectLook = [&](const std::string& state, const std::string& image, YColor expected) {
        SCOPED_TRACE(state + image);
        // Load only adds, so the attributes of the last case would otherwise act on this one too.
        definition.root.GetRequiredSubItem("button").Clear();
        // The fill 6464644D is the same grey as the picture, 100 with an alpha of 77, so one
        // expected colour serves for both.
        Load("maincolor0='FF0000' maincolor3='0000FF80'",
            "<button><image><normal color='6464644D' " + state + "><image id='grey' " + image
                + "/></normal></image></button>");
        const YStateImages& look = style.GetImages().button.image.GetNormal();
        // Attributes of the picture's own element do not touch the fill. In those cases the
        // expected colour takes its place and passes trivially.
        for (const YColor color :
            {*look.images[0].bitmap.GetPixels(), image.empty() ? look.fill : expected}) {
            EXPECT_NEAR(color.blue, expected.blue, 3);
            EXPECT_NEAR(color.green, expected.green, 3);
            EXPECT_NEAR(color.red, expected.red, 3);
            EXPECT_EQ(color.alpha, 77);
        }
    };
    expectLook("changecolortomain0='255'", "", {0, 0, 100, 77});
    // 128 goes half of the way: red stays at the grey's value of 100, and the others drop to 50.
    expectLook("changecolortomain0='128'", "", {50, 50, 100, 77});
    // Main colour 3 has an alpha of 80, about a half, so it turns only half of the full red into
    // blue.
    expectLook("changecolortomain0='255' changecolortomain3='255'", "", {50, 0, 50, 77});
    // With the saturation kept, a grey has none to show the hue with and stays grey.
    expectLook("changecolortomain0='255' colorizewithsaturation='0'", "", {100, 100, 100, 77});
    // Contrast moves values away from the middle: 127 - 2 * 27 = 73. Brightness adds a share of
    // the whole range, so 0.5 gives 100 + 127 = 227, and a huge one ends at 255.
    expectLook("", "changecontrast='2'", {73, 73, 73, 77});
    expectLook("", "changebrightness='0.5'", {227, 227, 227, 77});
    expectLook("", "changebrightness='1e30'", {255, 255, 255, 77});
    expectLook("", "changesaturation='128'", {50, 50, 100, 77});
}

TEST_F(TexturedStyle, FillsAValueBarOverItsRangeBesideTheValueButton)
{
    Load("",
        "<tracker bordersize='1' enablevaluebutton='1'>" + Flat("image", "0000FF")
            + Flat("selector", "00FF0080")
            + "<valuebutton><normal width='4' color='FF0000'/></valuebutton></tracker>"
              "<progressbar>"
            + Flat("image", "0000FF") + Flat("selector", "00FF00") + "</progressbar>");
    Clear({16, 1});
    style.DrawTracker(drawer, whole, kEnabled, 0.25, 0.75);
    // The button takes its 4 columns and one of border, 11 to 15. Within its border the bar runs
    // from 1 to 9, so the range goes from 1 + 0.25 * 8 = 3 to 1 + 0.75 * 8 = 7. The small g shows
    // that no blue lies under the half transparent selector, as the mixture would give a question
    // mark.
    EXPECT_EQ(Take(), "BBBgggggBBBRRRRR");
    style.DrawProgressBar(drawer, {5, 0, 15, 0}, kEnabled, 0.5);
    // The bar starts at 5 and spans 10 steps, so a half ends at column 10, which is included.
    EXPECT_EQ(Take(), ".....GGGGGGBBBBB");
    // Filling a part of the bar must not leave the drawer clipped to it.
    EXPECT_EQ(drawer.GetClipRect(), whole);

    control.controlType = YControlType::Tracker;
    YRect inner, client;
    style.ComputeClientRect(control, inner, client);
    EXPECT_EQ(inner, (YRect{12, 0, 15, 0})) << "the value stands on the button";
    EXPECT_EQ(style.GetTrackerFraction(control, 1), 0);
    EXPECT_EQ(style.GetTrackerFraction(control, 10), 1);

    Clear({5, 1});
    style.DrawControlBackground(control, drawer);
    EXPECT_EQ(Take(), "BgBBB") << "too narrow for the button";
    EXPECT_TRUE(style.GetTrackerValueButtonRect(control).IsEmpty());
    control.size.x = 2;
    // Two columns are nothing but border, which leaves no distance to divide by.
    EXPECT_EQ(style.GetTrackerFraction(control, 2), 0);
}

TEST_F(TexturedStyle, TurnsTheDotOfRotatorsAndKnobsClockwiseOnARoundPath)
{
    definition.AddPicture("face", {5, 5}, {kBlue}).AddPicture("dot", {1, 1}, {kRed});
    const std::string sets =
        " selectorratio='1'><image borderx='3' contentoffsetx='2'><normal><image id='face'/></normal></image>"
        "<selector><normal><image id='dot'/></normal></selector>";
    Load("ResizeY='2'", "<rotator" + sets + "</rotator><knob" + sets + "</knob>");
    // Rows in the string are one character longer than the picture is wide, for the space between
    // them. Take clears the picture, so other rows have to be read first.
    const auto findDot = [&] {
        const auto index = static_cast<int>(Take().find('R'));
        return YPoint{index % (whole.GetWidth() + 1), index / (whole.GetWidth() + 1)};
    };
    // The dot goes from the lower left over the top to the lower right. The places are counted
    // within the face, which is a square of 21 in the middle of 41 columns and so starts at column
    // 10.
    const std::pair<double, YPoint> path[] = {{0, {3, 17}}, {0.5, {10, 1}}, {1, {17, 17}}};
    for (const auto& [value, place] : path) {
        Clear({41, 21});
        style.DrawRotator(drawer, whole, kEnabled, value);
        EXPECT_EQ(Row(9), std::string(10, '.') + std::string(21, 'B') + std::string(10, '.'));
        const YPoint dot = findDot();
        EXPECT_EQ(dot.x, place.x + 10);
        EXPECT_NEAR(dot.y, place.y, 1);
    }

    Clear({14, 10});
    style.DrawKnob(drawer, whole, kEnabled, 1);
    // The 5 pixels of the face are doubled in both directions, although only ResizeY is set.
    EXPECT_EQ(Row(0), "BBBBBBBBBB....") << "as wide as the zoom makes it high";
    EXPECT_EQ(findDot(), (YPoint{8, 8}));
    control.controlType = YControlType::Knob;
    YRect inner, client;
    style.ComputeClientRect(control, inner, client);
    // The client area begins right of the knob, which takes columns 0 to 9.
    EXPECT_EQ(inner.left, 10);
}

TEST_F(TexturedStyle, MarksCheckBoxesAndRadioButtons)
{
    definition.AddPicture("on", {2, 2}, {kGreen}).AddPicture("grayed", {2, 2}, {kWhite});
    Load("checkboxiconsize='3'",
        "<checkbox>" + Flat("image", "0000FF") + Flat("off", "FF0000")
            + "<on><normal><image id='on'/></normal></on>" + Flat("grayed", "FFFFFF")
            + "</checkbox><colors disabledalpha='0.5'/>");
    const auto paint = [&](const YCheckMark& mark) {
        Clear({6, 2});
        style.DrawCheckBox(drawer, whole, kEnabled, mark);
        return Row(0);
    };
    // The mark covers four columns, 0 to 3. A picture of 2 by 2 keeps its size and stands in their
    // middle, at columns 1 and 2.
    EXPECT_EQ(paint({.state = YCheckBoxState::Off}), "RRRRBB");
    EXPECT_EQ(paint({.state = YCheckBoxState::On}), "BGGBBB");
    EXPECT_EQ(paint({.state = YCheckBoxState::Grayed, .isRadio = true}), "WWWWBB") << "a check box stands in";
    YBitmap own({2, 2}, YBitmapMemory::Plain);
    std::fill_n(own.GetPixels(), 4, kWhite);
    // A bitmap of the caller's own takes the same place as the picture of a state.
    EXPECT_EQ(paint({.ownBitmap = &own}), "BWWBBB");

    Load("",
        "<radiobutton>" + Flat("image", "") + Flat("on", "00FF00") + Flat("off", "") + Flat("grayed", "")
            + "</radiobutton>");
    // The sets with empty colours paint nothing, so the last two columns stay black now that the
    // radio button has its own image.
    EXPECT_EQ(paint({.state = YCheckBoxState::On, .isRadio = true}), "GGGG..");

    Clear({6, 1});
    style.DrawItemCheckBox(drawer, YCheckBoxState::On, {0, 0, 2, 0});
    // An item's check box takes no state as an argument but reads the drawer's. Without enabled,
    // the disabledalpha of 0.5 from the first load halves the white.
    drawer.SetState({});
    style.DrawItemCheckBox(drawer, YCheckBoxState::Grayed, {3, 0, 5, 0});
    EXPECT_EQ(Take(), "GGGwww");
}

TEST_F(TexturedStyle, ChoosesTheSetOfEachPartOfAWidget)
{
    const std::string items = Flat("item", "FF0000") + Flat("selecteditem", "00FF00");
    Load("",
        "<listcontrol>" + Flat("selecteditem", "FF0000") + Flat("selector", "00FF00")
            + "<selector Disabledalpha='128'/></listcontrol>" + "<menu>" + Flat("selector", "0000FF")
            + "</menu><tabset>" + items + "</tabset><menubar>" + items
            + "<item Disabledalpha='128'/></menubar>" + "<splitter>" + Flat("himage", "FFFFFF")
            + "<vimage><clicked color='0000FF'/></vimage></splitter>" + "<hscrollbar>"
            + Flat("image", "0000FF") + Flat("locator", "FFFFFF") + "</hscrollbar><vscrollbar>"
            + Flat("locator", "FF0000") + "</vscrollbar>");
    int32_t x = -1;
    // Moves on by one column each time, so every call below owns one letter of the result, in the
    // order of the calls.
    const auto next = [&] { return ++x, YRect{x, 0, x, 0}; };
    style.DrawItemBackground(control, drawer, next(), {});
    style.DrawItemBackground(control, drawer, next(), {.selected = true});
    style.DrawItemBackground(control, drawer, next(), {.selected = true, .current = true});
    // The selector's own disabled alpha gives the small g. Item states are enabled unless told
    // otherwise.
    style.DrawItemBackground(control, drawer, next(), {.enabled = false, .current = true});
    control.controlType = YControlType::Menu;
    style.DrawItemBackground(control, drawer, next(), {.current = true});
    style.DrawTabSetItem(control, drawer, next(), false);
    style.DrawTabSetItem(control, drawer, next(), true);
    style.DrawMenuBarItem(control, drawer, next(), {.enabled = false});
    style.DrawMenuBarItem(control, drawer, next(), {.selected = true});
    style.DrawSplitter(control, drawer, next(), YAxis::Horizontal, false);
    // The vertical image has nothing but a clicked state, so it paints nothing here and blue on
    // the next line.
    style.DrawSplitter(control, drawer, next(), YAxis::Vertical, false);
    style.DrawSplitter(control, drawer, next(), YAxis::Vertical, true);
    EXPECT_EQ(Take(), ".RGgBRGrGW.B");

    Clear({4, 3});
    // The last two numbers place the locator from the start of the bar: 1 and 1 give the single
    // column 2, and 1 and 2 below give rows 1 and 2.
    style.DrawScrollBar(drawer, {1, 0, 3, 0}, kEnabled, YAxis::Horizontal, 1, 1);
    style.DrawScrollBar(drawer, {0, 0, 0, 2}, kEnabled, YAxis::Vertical, 1, 2);
    EXPECT_EQ(Take(), ".BWB R... R...");
}

TEST_F(TexturedStyle, DrawsDottedTreeLinesAndAPlusThatBecomesAMinus)
{
    Load("", "<treecontrol linecolor='00FF00' fillcolor='0000FF' parentcrossoffset='5'/>");
    style.DrawTreeLine(control, drawer, {2, 0}, {7, 0});
    // Every second pixel of a line is painted at half strength.
    EXPECT_EQ(Take(), "..GgGgGg....");
    for (const bool expanded : {false, true}) {
        Clear({14, 14});
        style.DrawTreeExpander(control, drawer, whole, {6, 6}, expanded);
        // The box is 5 wide around the middle at 6, so it covers columns 4 to 8. The row above the
        // middle has the upright stroke only while the node is closed.
        EXPECT_EQ(Row(5).substr(4, 5), expanded ? "BBBBB" : "BBGBB");
        EXPECT_EQ(Row(6).substr(4, 5), "BGGGB");
    }
}

TEST_F(TexturedStyle, DrawsACaptionOverTheBodyWithItsTextCentredIfItFits)
{
    Load("",
        "<window>" + Flat("image", "0000FF")
            + "<smallcaption captionheight='12' contentleftborder='2' captiontextcolor='00FF00'>"
              "<normal color='FF0000' height='128'/></smallcaption></window>");
    control.controlType = YControlType::Window;
    control.captionType = YCaptionType::Small;
    const auto paint = [&](const char* caption) {
        Clear({18, 24});
        control.caption = caption;
        style.DrawControlBackground(control, drawer);
        return Row(4);
    };
    // A letter has 8 inked columns in a width of 10. One letter fits the 18 columns and is
    // centred; two need 20, so they start at the left border of 2 and are cut at the right.
    EXPECT_EQ(paint("a"), "RRRRRGGGGGGGGRRRRR");
    EXPECT_EQ(Row(11), std::string(18, 'R'));
    // The caption's image is 128 high but is cut to the 12 rows of the caption.
    EXPECT_EQ(Row(12), std::string(18, 'B'));
    EXPECT_NE(Row(20), std::string(18, 'B')) << "the size grip";
    EXPECT_EQ(paint("ab"), "RRGGGGGGGGRRGGGGGG");

    Load("alphaenabled='255'",
        "<window><smallcaption centertext='0' backgroundundercaption='1'><normal "
        "height='11'/></smallcaption></window>");
    // A window that cannot be resized has no size grip, so row 20 is plain body this time.
    control.resizableX = control.resizableY = false;
    control.captionContent = YContentData::CreateWithText("a");
    // The plain caption is empty, so the letter comes from the caption content. Without centring
    // it starts at the left border.
    EXPECT_EQ(paint(""), "RRGGGGGGGGRRRRRRRR");
    EXPECT_EQ(Row(11), std::string(18, '.')) << "the strip ends, and no body is under it";
    EXPECT_EQ(Row(20), std::string(18, 'B'));
}

} // namespace
