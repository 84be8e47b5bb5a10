/*
 * Measures and draws contents with a font, icons and spaces of round sizes, so that the expected
 * numbers can be added up by hand. The measuring test asks a YContentPainter directly; the drawing
 * tests go through Draw, which blackens a small bitmap and paints into kPlace, and then look at
 * the pixels in the colour of text or image. The last test fills a content from XML attributes and
 * needs no painter.
 */
#include "gui/window/YContentPainter.h"

#include "gui/window/ContentLoading.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "io/xml/YXMLItem.h"
#include "tests/TextPrinting.h"
#include "tests/gfx/BlockFont.h"
#include "tests/gfx/Pictures.h"
#include "tests/gui/YPlainStyle.h"

#include <functional>

namespace {

using enum YContentArrangement;

// Letters are 10 x 10 with a block of 8 x 8 in their top left corner, icons 12 x 12. The borders are 3 and 1,
// the spaces 5 and 2.
struct YBlockStyle : YPlainStyle {
    explicit YBlockStyle(YFont& font)
        : font(font)
    {
    }
    YFont& GetStdFont(YStdFont) override { return font; }

    YFont& font;
};

// 600 pixels in any shape.
struct YArea : YContentObject {
    std::unique_ptr<YContentObject> Clone() const override { return std::make_unique<YArea>(); }
    bool CanWrap() const override { return true; }
    YSize ComputeSize(const YContentData&, YDrawer&) override { return {60, 10}; }
    int32_t ComputeHeight(const YContentData&, YDrawer&) override { return 10; }
    int32_t ComputeMinimalWidth(const YContentData&, YDrawer&) override { return 1; }
    int32_t ComputeWidthForHeight(const YContentData&, YDrawer&, int32_t height) override
    {
        // Whole division, so the height may not be 0; the same holds for the width below.
        return 600 / height;
    }
    YSize ComputeSizeForWidth(const YContentData&, YDrawer&, int32_t width) override
    {
        return {width, 600 / width};
    }
    void Draw(const YContentData&, YDrawer& drawer, const YRect& rectangle) override
    {
        drawer.FillRectangle(rectangle, YPlainStyle::kIconColor, YColorOp::Copy);
    }
};

// Takes the content by value and writes through MakeWritable, so a content that the caller still
// holds stays as it was. The tests rely on this when they change one content and later use it
// again.
YContentRef Changed(YContentRef content, const std::function<void(YContentData&)>& change)
{
    change(content.MakeWritable());
    return content;
}

// Flags of 0 leave out the single line that CreateWithText has by default, so this text may wrap.
YContentRef Wrapping(const char* text) { return YContentData::CreateWithText(text, 0); }

YContentRef AsDocument(YContentRef content, const char* markup)
{
    SetDORU(content.MakeWritable(), markup);
    return content;
}

YContentRef WithIcon(const char* text, YContentArrangement arrangement)
{
    return YContentData::CreateWithTextAndIcon(text, YStdIcon::Save, arrangement);
}

YContentRef Aligned(YContentRef content, YAlignment alignment)
{
    content.MakeWritable().alignment = alignment;
    return content;
}

void FillEverything(const YContentData&, YDrawer& drawer, const YRect&)
{
    drawer.FillRectangle({0, 0, 999, 999}, YPlainStyle::kIconColor, YColorOp::Copy);
}

class YContentPainterTest : public testing::Test {
protected:
    // 100 x 50 pixels. Less the borders of 3 and 1, 94 x 48 are left, from 13, 11 to 106, 58.
    static constexpr YRect kPlace{10, 10, 109, 59};

    ~YContentPainterTest() noexcept override { }

    void Draw(const YContentRef& content)
    {
        // Black wipes out what an earlier content left, and makes a faded colour simply a share of
        // the full one.
        drawer.FillRectangle(picture.GetBounds(), {0, 0, 0, 255}, YColorOp::Copy);
        YContentPainter(*content, drawer).Draw(kPlace);
    }

    YRect FindPixels(bool (*matches)(YColor))
    {
        // Starts out empty and grows by one pixel at a time. With no match it stays empty, which
        // is what {} in the table of places stands for.
        YRect found;
        for (int32_t y = 0; y < picture.GetHeight(); ++y) {
            for (int32_t x = 0; x < picture.GetWidth(); ++x) {
                found = matches(picture.GetRow(y)[x]) ? found.JoinedWith({x, y, x, y}) : found;
            }
        }
        return found;
    }
    YRect FindText()
    {
        return FindPixels([](YColor pixel) { return pixel.blue > 200; });
    }
    YRect FindImage()
    {
        return FindPixels([](YColor pixel) { return pixel.red > 200 && pixel.blue < 100; });
    }

    // The order matters: the style refers to the font, and the drawer to the style and the
    // picture.
    BlockFont blocks{10};
    YBlockStyle style{blocks.font};
    YBitmap picture{{120, 70}, YBitmapMemory::Plain};
    YDrawerUsingStyle drawer{style, &picture};
};

} // namespace

TEST_F(YContentPainterTest, MeasuresEachKindOfContent)
{
    // The borders usually add 6 to a width and 2 to a height. "abc defg" is 80 wide, too much for
    // the 60 left of 66, so it breaks into 30 and 40 and measures 46 x 22. Beside an icon, "ab cd"
    // needs 50 + 5 + 12 + 6 = 73. A spacing of 1 has no effect, as the 5 of the style is the
    // least: 10 + 5 + 12 + 6 = 33.
    const struct {
        const char* what;
        YContentRef content;
        YSize natural;
        YSize least; // the minimal width and the natural height
        YSize forWidth66;
        // The least width that does with 20 pixels inside, thus two lines. The document breaks
        // into "abc" and "de fg", 50 + 6 = 56, although a width of 66 puts "abc de" into the first
        // line.
        int32_t widthForHeight22;
    } cases[] = {
        {"nothing", YContentRef::Create(), {0, 2}, {6, 2}, {6, 2}, 6},
        {"an empty text", Wrapping(""), {0, 12}, {6, 2}, {6, 2}, 6},
        {"a text", Wrapping("abc defg"), {86, 12}, {46, 12}, {46, 22}, 46},
        {"one line", YContentData::CreateWithText("ab c"), {46, 12}, {46, 12}, {46, 12}, 46},
        {"an icon", YContentData::CreateWithStdIcon(YStdIcon::Save), {18, 14}, {18, 14}, {18, 14}, 18},
        {"a picture", YContentData::CreateWithStdBitmap(YStdBitmap::Yes), {38, 34}, {38, 34}, {38, 34}, 38},
        {"side by side", WithIcon("ab cd", ImageRight), {73, 14}, {43, 14}, {43, 22}, 43},
        {"stacked", WithIcon("ab cd", ImageAbove), {56, 26}, {26, 26}, {56, 26}, 56},
        {"more space", Changed(WithIcon("a", ImageLeft), [](auto& c) { c.spacing = 9; }), {37, 14}, {37, 14},
            {37, 14}, 37},
        {"less space than the style's", Changed(WithIcon("a", ImageLeft), [](auto& c) { c.spacing = 1; }),
            {33, 14}, {33, 14}, {33, 14}, 33},
        {"own borders", Changed(Wrapping("a"), [](auto& c) { c.SetBorder(0, 4); }), {10, 18}, {10, 18},
            {10, 18}, 10},
        {"a missing bitmap", YContentData::CreateWithTextAndBitmap("a", nullptr), {16, 12}, {16, 12},
            {16, 12}, 16},
        {"a document", AsDocument(Wrapping("gone"), "abc <b>de</b> fg"), {96, 12}, {36, 12}, {66, 22}, 56},
        {"a document of one line", AsDocument(YContentData::CreateWithText(""), "ab c"), {46, 12}, {46, 12},
            {46, 12}, 46},
        {"an object", Changed(Wrapping("a"), [](auto& c) { c.customObject = YArea().Clone(); }), {66, 12},
            {7, 12}, {66, 12}, 36},
        {"a function", Changed(Wrapping("a"), [](auto& c) { c.drawCallback = FillEverything; }), {0, 2},
            {0, 0}, {0, 0}, 0},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        const YContentPainter painter(*test.content, drawer);
        EXPECT_EQ(painter.ComputeSize(), test.natural);
        EXPECT_EQ((YSize{painter.ComputeMinimalWidth(), painter.ComputeHeight()}), test.least);
        EXPECT_EQ(painter.ComputeSizeForWidth(66), test.forWidth66);
        EXPECT_EQ(painter.ComputeWidthForHeight(22), test.widthForHeight22);
    }
}

TEST_F(YContentPainterTest, PlacesTextAndImage)
{
    // For "left" the icon fills 13 to 24, and after a space of 5 the text begins at 30. Its line
    // of 10 is centred in the 48 rows from 11, so it starts at 11 + 19 = 30 and its blocks end at
    // 37. When centred, icon, space and text move as one: 37 wide together, they begin at 13 + (94
    // - 37) / 2 = 41.
    const struct {
        const char* what;
        YContentRef content;
        YRect text, image;
    } cases[] = {
        {"left", WithIcon("ab", ImageLeft), {30, 30, 47, 37}, {13, 29, 24, 40}},
        {"right", WithIcon("ab", ImageRight), {13, 30, 30, 37}, {95, 29, 106, 40}},
        {"above", WithIcon("ab", ImageAbove), {13, 37, 30, 44}, {54, 11, 65, 22}},
        {"below", WithIcon("ab", ImageBelow), {13, 23, 30, 30}, {54, 47, 65, 58}},
        {"centred", Aligned(WithIcon("ab", ImageLeft), YAlignment::Center), {58, 30, 75, 37},
            {41, 29, 52, 40}},
        {"in the far corner", Aligned(WithIcon("ab", ImageLeft), YAlignment::RightBottom), {87, 48, 104, 55},
            {70, 47, 81, 58}},
        {"at the top", Aligned(Wrapping("ab"), YAlignment::CenterTop), {50, 11, 67, 18}, {}},
        {"wrapped at the bottom", Aligned(Wrapping("abcdef ghjk"), YAlignment::LeftBottom), {13, 39, 70, 56},
            {}},
        {"an image alone", YContentData::CreateWithStdIcon(YStdIcon::Save, BltRight | BltTop), {},
            {95, 11, 106, 22}},
        {"a document", Aligned(AsDocument(Wrapping(""), "<p>ab<p>c"), YAlignment::Center), {50, 25, 67, 42},
            {}},
        {"an object", YContentData::CreateWithDocument(YArea().Clone()), {}, {13, 11, 106, 58}},
    };
    for (const auto& test : cases) {
        Draw(test.content);
        EXPECT_EQ(FindText(), test.text) << test.what;
        EXPECT_EQ(FindImage(), test.image) << test.what;
    }
}

TEST_F(YContentPainterTest, StaysInsideItsRectangleAndTheClip)
{
    const YRect clip{50, 0, 119, 40};
    drawer.SetClipRect(clip);
    Draw(Changed(YContentRef::Create(), [](auto& c) { c.drawCallback = FillEverything; }));
    EXPECT_EQ(FindImage(), (YRect{50, 10, 109, 40}));
    // Drawing narrows the clip to its rectangle, so it has to put back the one it found.
    EXPECT_EQ(drawer.GetClipRect(), clip);
}

TEST_F(YContentPainterTest, ColoursMasksAndFadesWhatIsDisabled)
{
    YAlphaMask mask;
    mask.SetSize(2, 2);
    for (int32_t i = 0; i < 4; ++i) {
        mask.SetCoverage(i % 2, i / 2, 255);
    }
    const auto redInTheMiddle = [&](const YContentRef& content) {
        Draw(content);
        // The middle of kPlace. The mask of 2 x 2 begins here, and the second of three text lines
        // has a block here: 46 pixels from the left is 6 into the fifth letter, of which 8 are
        // filled.
        return int{picture.GetRow(34)[59].red};
    };
    const YContentRef green = YContentData::CreateWithAlphaMask(&mask, YStdColor::Green);
    const YContentRef icon = YContentData::CreateWithStdIcon(YStdIcon::Save);
    const auto makeRed = [](YContentData& content) {
        content.colorIndex = -1;
        // The third value is the red part: 200 at an alpha of 128 over black leaves 100.
        content.color = {0, 0, 200, 255};
        content.textAlpha = 128;
    };
    const YContentRef text = Changed(Wrapping("aaaaaaaaa aaaaaaaaa aaaaaaaaa"), makeRed);
    EXPECT_NEAR(redInTheMiddle(green), 90, 2);
    EXPECT_NEAR(redInTheMiddle(icon), 250, 2);
    EXPECT_NEAR(redInTheMiddle(Changed(icon, [](auto& c) { c.imageAlpha = 128; })), 125, 2);
    EXPECT_NEAR(redInTheMiddle(text), 100, 2);
    EXPECT_NEAR(redInTheMiddle(Changed(AsDocument(text, "aaaaaaaaa aaaaaaaaa aaaaaaaaa"), makeRed)), 100, 2);

    // Comes last, as the state stays with the drawer. Disabled contents are drawn at 100 of 255,
    // so 90 becomes 35 and 250 becomes 98.
    drawer.SetState({.enabled = false});
    EXPECT_NEAR(redInTheMiddle(green), 90 * 100 / 255, 2);
    EXPECT_NEAR(redInTheMiddle(icon), 250 * 100 / 255, 2);
}

TEST(LoadContentFromXml, OverwritesWhatTheElementNames)
{
    YContentData content;
    content.SetText("kept");
    YXMLItem item;
    item.SetAttribute("Icon", "save");
    item.SetAttribute("bitmap", "question");
    item.SetAttribute("font", "large2");
    item.SetAttribute("alignment", "right,bottom");
    item.SetAttribute("borderx", "-7px");
    item.SetAttribute("spacebetweentextandbitmap", "11");
    LoadContentFromXml(content, item);

    EXPECT_EQ(content.GetText(), "kept");
    EXPECT_EQ(content.imageKind, YContentImage::StdIcon) << "an icon wins over a bitmap";
    EXPECT_EQ(YStdIcon{content.imageIndex}, YStdIcon::Save);
    EXPECT_EQ(YStdFont{content.font}, YStdFont::Large2);
    EXPECT_EQ(content.alignment, YAlignment::RightBottom);
    EXPECT_TRUE(content.hasOwnBorder);
    // Only borderx was given, yet the content now has borders of its own in both directions, with
    // the other one at 0.
    EXPECT_EQ((YSize{content.borderX, content.borderY}), (YSize{-7, 0}));
    EXPECT_EQ(content.spacing, 11);

    // The item still names its icon and bitmap, but the document wins over both.
    item.SetAttribute("doru", "<b>rich</b>");
    LoadContentFromXml(content, item);
    EXPECT_TRUE(content.document);
    EXPECT_EQ(content.imageKind, YContentImage::None) << "a document stands alone";
    EXPECT_EQ(YStdFont{content.font}, YStdFont::Large2);

    item.SetAttribute("alignment", "middle");
    EXPECT_EQ(MessageOf([&] { LoadContentFromXml(content, item); }),
        "Invalid YAlignment identifier to parse (middle).");
}
