/*
 * Checks the markup text by drawing it with a style of round numbers, so that expected positions
 * can be worked out by hand. Transcript turns the calls for letters and pictures into a short
 * text, which serves the tests of layout, and also lets the letters and fills reach a bitmap,
 * where Find and single pixels serve the tests of colours, borders and shapes. The fixture parses
 * its markup anew for each Draw, but zoom and clip rectangle stay with the page until the test
 * ends.
 */
#include "gui/richtext/YDORU.h"

#include "core/YException.h"
#include "gfx/Shading.h"
#include "tests/gfx/Pictures.h"
#include "tests/gui/richtext/BlockDrawer.h"

namespace {

// Tells what is drawn. Letters that follow each other closely in one look are a word: "ab/1 30,9" starts at
// 30, stands on the baseline 9 and has the font 1 (0 is left out). "#4 0,0 20x20" is the icon 4.
class Transcript : public BlockDrawer {
public:
    // Gets one letter per call. A letter joins the last word if it starts where that one ended, in
    // the same font and colour: after a at 0,8 the pen is at 10,8, so a b drawn there makes "ab
    // 0,8".
    void AlphaMask(YRect place, YAlphaMask& mask, YPoint from, YColor color, YColorOp op) override
    {
        BlockDrawer::AlphaMask(place, mask, from, color, op);
        const auto [letter, font] = Identify(mask);
        const YPoint start{place.left, place.bottom + 1};
        // The order of the checks matters: after a picture colors may still be empty, but then the
        // font differs and colors.back() is not reached.
        if (entries.empty() || start != pen || font != lastFont || color != colors.back()) {
            entries.push_back((font ? "/" + std::to_string(font) : "") + " " + ToText(start, ','));
            colors.push_back(color);
            letters = 0;
        }
        entries.back().insert(letters++, 1, letter);
        pen = start + YPoint{10, 0};
        lastFont = font;
    }

    // The number is the red part of the first pixel, which BlockDrawer sets to the index of the
    // icon. Pictures are noted but not painted, so Find does not see them.
    void StretchBlt(YRect place, YBitmap& source, YRect, uint8_t, YColorOp) override
    {
        entries.push_back("#" + std::to_string(source.GetRow(0)->red) + " "
            + ToText({place.left, place.top}, ',') + " "
            + ToText({place.GetWidth(), place.GetHeight()}, 'x'));
        // Matches no font, so the next letter starts a new word even where the pen fits.
        lastFont = -1;
    }

    std::string Draw(
        YDORU& document, YSize size = {100, 100}, bool inverted = false, int32_t font = -1, YColor color = {})
    {
        entries.clear();
        colors.clear();
        std::fill_n(bitmap.GetPixels(), bitmap.GetWidth() * bitmap.GetHeight(), YColor{});
        document.Draw(*this, {0, 0, size.x - 1, size.y - 1}, inverted, font, color);
        std::string text;
        for (const std::string& entry : entries) {
            text += (text.empty() ? "" : "; ") + entry;
        }
        return text;
    }

    // Around all pixels that have a colour like this.
    YRect Find(YColor color, int tolerance = 2)
    {
        // Starts inside out, so the first match sets all four sides. Rows are scanned downwards,
        // which makes the latest y the bottom. Alpha is not compared.
        YRect found{INT32_MAX, INT32_MAX, -1, -1};
        for (int32_t y = 0; y < bitmap.GetHeight(); ++y) {
            for (int32_t x = 0; x < bitmap.GetWidth(); ++x) {
                const YColor pixel = bitmap.GetRow(y)[x];
                if (std::max({abs(pixel.blue - color.blue), abs(pixel.green - color.green),
                        abs(pixel.red - color.red)})
                    <= tolerance) {
                    found = {std::min(found.left, x), std::min(found.top, y), std::max(found.right, x), y};
                }
            }
        }
        return found.IsEmpty() ? YRect{} : found;
    }

    std::vector<YColor> colors; // of the words

private:
    static std::string ToText(YPoint pair, char between)
    {
        return std::to_string(pair.x) + between + std::to_string(pair.y);
    }

    std::pair<char, int32_t> Identify(const YAlphaMask& mask)
    {
        for (int32_t font = 0; font < kFonts; ++font) {
            for (char16_t letter = u'a'; letter <= u'z'; ++letter) {
                // Compares addresses, not pixels: a letter is recognised because it is drawn with
                // the very mask that the font keeps for it.
                if (&fonts[font].GetGlyph(letter).mask == &mask) {
                    return {static_cast<char>(letter), font};
                }
            }
        }
        return {'?', 0};
    }

    std::vector<std::string> entries;
    size_t letters = 0;
    YPoint pen;
    int32_t lastFont = 0;
};

constexpr YColor kRed{0, 0, 255, 255};
constexpr YColor kBlue{255, 0, 0, 255};
constexpr int kShaded = 18; // the tolerance for what has a gradient

YDORU Parse(const std::string& markup)
{
    YDORU document;
    document.SetText(YString::CopyFromChars(markup.c_str()));
    return document;
}

std::string Repeat(const std::string& text, int count)
{
    std::string repeated;
    while (count-- > 0) {
        repeated += text;
    }
    return repeated;
}

class RichText : public testing::Test {
protected:
    ~RichText() noexcept override = default;

    struct Case {
        const char* markup;
        const char* drawn;
    };

    std::string Draw(const std::string& markup, YSize size = {100, 100}, bool inverted = false)
    {
        YDORU document = Parse(markup);
        return page.Draw(document, size, inverted);
    }

    void Check(std::initializer_list<Case> cases, YSize size = {100, 100})
    {
        for (const auto& [markup, drawn] : cases) {
            EXPECT_EQ(Draw(markup, size), drawn) << markup;
        }
    }

    Transcript page;
};

} // namespace

TEST_F(RichText, FontTagsShareOneStackAndOneBaseline)
{
    // The tallest font sets the baseline of the line: with font 2 it is 10 for plain letters too.
    // A closing tag takes off the latest font whatever its name, and surplus ones do nothing.
    Check({
        {"a<b>b<i>c</i>d</b>e", "a 0,10; b/1 10,10; c/2 20,10; d/1 30,10; e 40,10"},
        {"<B>a</i>b</b></b><s>c", "a/1 0,11; b 10,11; c/3 20,11"},
        {"<l1>a<l2>b<l3>c<l4>d<normal>e", "a/4 0,15; b/5 10,15; c/6 20,15; d/7 30,15; e 40,15"},
        {"<unknown x=1>a</unknown>b", "ab 0,8"},
    });

    YDORU document = Parse("a<normal>b");
    EXPECT_EQ(page.Draw(document, {100, 100}, false, 3), "a/3 0,11; b 10,11");
}

TEST_F(RichText, ColoursComeFromTagsOrFromTheCaller)
{
    // The caller's colour holds until the first tag. Here too a closing tag removes the latest
    // entry, so after the closing cred d is red again, not blue.
    YDORU document =
        Parse("a<cred>b<cgreen>c</cred>d<cblue>e<clight>f<cdark>g<cd>h<alpha value=50>j</alpha>k");
    page.Draw(document, {200, 100}, false, -1, kBlue);

    using enum YStdColor;
    const auto of = BlockDrawer::ColorOf;
    EXPECT_EQ(page.colors,
        (std::vector{kBlue, of(Red), of(Green), of(Red), of(Blue), of(Light), of(Dark), of(Text),
            YColor{200, 200, 200, 50}, of(Text)}));
}

TEST_F(RichText, ParagraphsStartEndAndKeepTheirAlignment)
{
    // Lines of font 0 are 10 high, which gives the baselines 8, 18 and 28. Alignment outlives its
    // closing tag: c is centred at (100 - 10) / 2 = 45. A line feed right before a paragraph adds
    // no empty line.
    Check({
        {"<p>  a<p>b</p>c", "a 0,8; b 0,18; c 0,28"},
        {"<center>ab</center>c<right>d<p>e<left>f", "ab 40,8; c 45,18; d 90,28; e 90,38; f 0,48"},
        {"a&#10;&#10;b\nc&#10;<p>d", "a 0,8; b 0,28; c 20,28; d 0,38"},
        {"<p><b>a</p></b><p>b", "a/1 0,9; b 0,31"}, // the empty one has the control's font
        {"a<rectangle height=5>b<hline>c", "ab 0,8; c 0,36"},
    });
}

TEST_F(RichText, LinesBreakAtTheLastBlankOrInsideALongWord)
{
    // Five letters fit into 55. A change of font is no place to break, so c and the bold de move
    // down together: 30 wide, they start at 55 - 30 = 25.
    Check(
        {
            {"<left>ab cd efg", "ab 0,8; cd 30,8; efg 0,18"},
            {"<left>ab cdefghj", "ab 0,8; cdefg 0,18; hj 0,28"},
            {"<right>ab c<b>de", "ab 35,8; c 25,19; de/1 35,19"},
            {"<left>abcd<img icon=up>e", "abcd 0,8; #2 0,10 20x20; e 20,18"},
        },
        {55, 100});
    // Not even one letter fits into 9; drawing must still come to an end.
    EXPECT_EQ(Draw("ab<p>c", {9, 100}), "");
}

TEST_F(RichText, WrappedLinesAreJustified)
{
    // 5 pixels over three blanks, then 25 over five items; not before a line feed, not at the end.
    EXPECT_EQ(Draw("a b c d efghj klm&#10;n o", {75, 100}),
        "a 0,8; b 21,8; c 43,8; d 65,8; e 0,18; f 15,18; g 30,18; h 45,18; j 60,18; klm 0,28; n 0,38; o "
        "20,38");
}

TEST_F(RichText, ASingleLineNeverWraps)
{
    // What follows a line feed is dropped, and the rest may stick out: 50 pixels centred in 30
    // start at -10.
    Check(
        {
            {"<p singleline=1>ab cd&#10;e", "ab 0,8; cd 30,8"},
            {"<center singleline=1>abcde", "abcde -10,8"},
            {"<p singleline=1>abc <img icon=up>", "abc 0,8; #2 40,0 20x20"},
        },
        {30, 100});

    YDORU document;
    document.singleLine = true;
    document.SetText("<tr><td padding=0>ab cd</tr>");
    EXPECT_FALSE(document.IsActive());
    EXPECT_EQ(document.GetNarrowestWidth(page, -1), 50);
    // The new text is added to the old one, which is still drawn first. The tag's own singleline=0
    // overrides the document's setting, so ef and gh wrap.
    document.SetText("<tr><td padding=0><left singleline=0>ef gh");
    EXPECT_TRUE(document.IsActive());
    EXPECT_EQ(page.Draw(document, {30, 100}), "ab 0,8; cd 30,8; ef 0,18; gh 0,28");
}

TEST_F(RichText, LinesOutsideTheClipRectangleAreSkipped)
{
    // The line of e fills the rows 40 to 49 exactly; its neighbours d and f are still drawn, the
    // others are not.
    page.SetClipRect({0, 40, 99, 49});
    EXPECT_EQ(Draw("<left>a b c d e f g h", {10, 100}), "d 0,38; e 0,48; f 0,58");
}

TEST_F(RichText, RowsShareTheirWidth)
{
    // Cells have a padding of 2 unless told otherwise. In the first case 30% of 300 is 90 and the
    // other two share 210, so c starts at 90 + 105 + 2 = 197. In the fifth, a starts at 2 + 3 + 1
    // + 2 = 8, after the row's border and padding and its own.
    Check(
        {
            {"<tr><td width=30%>a<td>b<td>c</tr>d", "a 2,10; b 92,10; c 197,10; d 0,22"},
            {"<tr>lost<td width=100%>a</td>lost<td>b", "a 2,10"},
            {"<tr><td width=50>a<td width=LayoutSpace>b<td>c", "a 2,10; b 56,10; c 160,10"},
            {"<tr><td autosize=1 padding=3><img icon=up><td>a", "#2 3,3 20x20; a 34,10"},
            {"<tr padding=3 border=2 cellspaces=10><td border=1>a<td>b</tr>c", "a 8,16; b 157,15; c 0,34"},
            {"<tr><td>a<td><tr><td>b<td>c</tr>d</tr>e", "a 2,10; b 154,12; c 227,12; d 152,24; e 0,36"},
            {"<li>a</li><li size=1>b</li><li size=7></li>",
                "#45 2,2 20x20; a 30,10; #44 2,26 20x20; b 30,34; #46 2,50 20x20"},
            {"</tr></td><td>a", "a 0,8"},
        },
        {300, 100});
}

TEST_F(RichText, CellsStandInTheHeightOfTheirRow)
{
    // The row is 60 high: the centred b has its top at 25 and its baseline at 33, the bottom one
    // at 60 - 2 - 10 + 8 = 56. A height of 5 gives way to the content, which needs 14.
    Check(
        {
            {"<tr height=100%><td>a<td valign=center>b<td valign=bottom>c", "a 2,10; b 101,33; c 200,56"},
            {"<tr height=5><td>a</tr>b", "a 2,10; b 0,22"},
        },
        {300, 60});

    page.zoom = {2, 3};
    // Given sizes are zoomed, the padding of 2 and the font are not: b starts at 10 * 2 + 4 + 2 =
    // 26, and c stands at 10 * 3 + 8 = 38.
    EXPECT_EQ(Draw("<tr height=10><td width=10>a<td>b</tr>c"), "a 2,10; b 26,10; c 0,38");
}

TEST_F(RichText, MeasuresWhatItDraws)
{
    const struct {
        const char* markup;
        int32_t naturalHeight, narrowest;
        YSize at70;
        int32_t widthFor30;
    } cases[] = {
        {"", 0, 0, {0, 0}, 0},
        {"<normal>ab cde fg hj kl", 10, 30, {60, 30}, 60},
        {"ab<l4>c<p>d<p>e", 51, 30, {30, 51}, 30},
        {"a<img icon=up> b<hline>", 25, 30, {50, 33}, 50},
        {"<tr padding=1><td width=25%>a<td>bc d", 18, 58, {61, 16}, 59},
        {"<tr><td autosize=1>a<td>bc de fg", 16, 42, {42, 34}, 72},
        {"<tr height=40><td>ab c", 40, 24, {24, 40}, 24},
        {"<tr><td width=90%>a<td width=90%>b<td>", 16, 16, {16, 14}, 16},
    };
    // In the second case the longest word needs 30, and a width of 70 gives three lines, the
    // widest being "ab cde" with 60. Where 30 is too low for the content, as in the third, the
    // narrowest width comes back.
    for (const auto& [markup, naturalHeight, narrowest, at70, widthFor30] : cases) {
        SCOPED_TRACE(markup);
        YDORU document = Parse(markup);
        EXPECT_EQ(document.GetHeight(page, -1), naturalHeight);
        EXPECT_EQ(document.GetNarrowestWidth(page, -1), narrowest);
        EXPECT_EQ(document.GetHeightForWidth(page, 70, -1), at70);
        EXPECT_EQ(document.GetWidthForHeight(page, 30, -1), widthFor30);
    }
    EXPECT_EQ(Parse("<tr><td>ab<td>c").GetHeightForWidth(page, INT32_MAX, -1), (YSize{48, 14}));
}

TEST_F(RichText, BackgroundsDecideWhatIsInverted)
{
    const YColor plain = BlockDrawer::kText;
    const YColor opposite{55, 55, 55, 255};
    // Inverting turns 200 into 55. The control's flag and the paragraph's invert cancel each other
    // for the letter. The fillalpha is hexadecimal: 80 is 128, and 200 * 128 / 255 is about 100.
    const struct {
        const char* markup;
        bool inverted;
        YColor ground, letter;
    } cases[] = {
        {"a", true, {}, opposite},
        {"<p invert=1>a", false, plain, opposite},
        {"<p invert=1>a", true, opposite, plain},
        {"<ci>a", false, plain, opposite},
        {"<p invert=1><ci>a", false, plain, plain},
        {"<p fillalpha=80>a", false, {100, 100, 100}, plain},
        {"<p fill=0000C8>a", false, {200, 0, 0}, plain},
        {"<tr><td padding=0 fill=0000C8>a", true, {55, 0, 0}, plain},
        {"<p fill=80FF0000>a", true, {}, opposite},
    };
    for (const auto& [markup, inverted, ground, letter] : cases) {
        SCOPED_TRACE(markup);
        Draw(markup, {100, 100}, inverted);
        EXPECT_EQ(page.colors, std::vector{letter});
        EXPECT_NEAR(page.bitmap.GetRow(0)[9].blue, ground.blue, 3);
        EXPECT_NEAR(page.bitmap.GetRow(0)[9].red, ground.red, 3);
    }
}

TEST_F(RichText, BordersLieAroundTheFill)
{
    // The transparent rectangle just gives height: 6 and twice the padding of 2 make a fill of 10,
    // the cell's border adds 6 and the row's 2, so the whole covers the rows 0 to 17.
    Draw("<tr border=1 borderalpha=80><td border=3 fill=0000FF><rectangle color=00000000 height=6>");
    EXPECT_EQ(page.Find({100, 100, 100}), (YRect{0, 0, 99, 17}));
    EXPECT_EQ(page.Find(BlockDrawer::kText), (YRect{1, 1, 98, 16}));
    EXPECT_EQ(page.Find(kBlue, kShaded), (YRect{4, 4, 95, 13}));
}

TEST_F(RichText, ObjectsTakeTheirPlace)
{
    const YColor shape = BlockDrawer::ColorOf(YStdColor::Shape);
    // Areas include their last pixel, so a width of 201 ends at 200. An indicator is filled
    // between its middle and its value: from -1 to 1, -0.5 lies at 50 and 0 at 100. Values outside
    // the range are cut to it, so 5 of 4 ends at 200.
    const struct {
        const char* markup;
        YColor color;
        YRect area;
    } cases[] = {
        {"<hline alpha=255>", shape, {6, 5, 194, 5}},
        {"<hline>", {1, 78, 195}, {6, 5, 194, 5}},
        {"<hline size=3 vspace=2 hspace=0 alpha=255 color=text width=21 align=right>", BlockDrawer::kText,
            {180, 1, 200, 3}},
        {"<rectangle>", kRed, {0, 0, 0, 0}},
        {"<rectangle width=50% height=10 align=center>", kRed, {50, 0, 149, 9}},
        {"<rectangle width=999 height=10 bordercolor=0000FF>", kRed, {1, 1, 199, 8}},
        {"<rectangle width=999 height=10 bordercolor=0000FF>", kBlue, {0, 0, 200, 9}},
        {"<indicator min=-1 value=-0.5 width=100% height=12 bordercolor=00000000>", kRed, {50, 1, 100, 10}},
        {"<indicator max=4 middle=1 value=5 width=100% height=12 bordercolor=00000000>", kRed,
            {50, 1, 200, 10}},
        {"<indicator middle=0.5 width=100% height=12 bordercolor=0000FF>", kRed, {0, 1, 98, 10}},
        {"<indicator max=0 width=100% height=12 bordercolor=0000FF>", kRed, {}},
        {"<indicator max=0 width=100% height=12 bordercolor=0000FF>", kBlue, {1, 1, 199, 10}},
        {"<indicator middle=1e300 width=100% height=12 bordercolor=00000000>", kRed, {0, 1, 200, 10}},
    };
    for (const auto& [markup, color, area] : cases) {
        Draw(markup, {201, 100});
        EXPECT_EQ(page.Find(color, kShaded), area) << markup;
    }
}

TEST_F(RichText, ImagesComeFromTheStyleOrTheDocumentAndItsCopies)
{
    YBitmap own({6, 4}, YBitmapMemory::Plain);
    own.GetRow(0)->red = 99;
    auto document = std::make_unique<YDORU>(
        Parse("<tr><td padding=0><img valign=top><img id=ab><img number=5>"
              "<img bitmap=yes><img valign=bottom width=200%><img><img height=100%>a"));
    document->AddImage(0, &own);
    document->AddImage('b' << 8 | 'a', YStdIcon::Down);
    YDORU copy(*document);
    document.reset();

    // The copy must keep its images after the original is gone. The two images that cannot be
    // found take no room, and the id ab has its first letter in the low byte.
    EXPECT_EQ(
        page.Draw(copy), "#99 0,0 6x4; #3 6,0 20x20; #99 26,16 6x4; #99 32,7 6x4; #99 38,0 6x20; a 44,8");
}

TEST_F(RichText, TagSetsApplyAndUndoTheirTags)
{
    // Text inside a set is ignored, and closing the set undoes its tags together. Defining x again
    // adds to it, and y is looked up at its use, so it may be defined later.
    Check({
        {"<tagset name=x><b>a<i></tagset><X>b</x>c<x/>d", "a 0,10; b/2 10,10; cd 20,10"},
        {"<tagset name=x><p><b></tagset>a<x>b</x>c", "a 0,8; b/1 0,19; c 0,29"},
        {"<tagset name=x><img icon=up></tagset><tagset name=x><y></tagset><tagset name=y><s></tagset><x>a",
            "#2 0,0 20x20; a/3 20,11"},
    });
}

TEST_F(RichText, BrokenMarkupThrowsAndKeepsWhatWasRead)
{
    // The third case is one row deeper than the eight that work below, the fourth calls itself,
    // and the last would grow to 400 * 400 = 160,000 tags.
    const std::string cases[] = {
        "<p =>",
        "</li>",
        Repeat("<tr><td>", 9),
        "<tagset name=x><x></tagset><x>",
        "<tagset name=x>" + Repeat("<q>", 400) + "</tagset><tagset name=y>" + Repeat("<x>", 400)
            + "</tagset><y>",
    };
    for (const std::string& markup : cases) {
        YDORU document;
        EXPECT_THROW(document.SetText(YString::CopyFromChars(("a" + markup + "b").c_str())), YException);
        EXPECT_EQ(page.Draw(document), "a 0,8") << markup.substr(0, 40);
    }
    // Eight levels add a padding of 2 each, hence 16 and 16 + 8 = 24.
    EXPECT_EQ(Draw(Repeat("<tr><td>", 8) + "a"), "a 16,24");
}

TEST_F(RichText, HugeNumbersDoNotWrapAround)
{
    // The sums go far beyond 32 bits; a total that wrapped around could come out negative or
    // small.
    YDORU document = Parse(Repeat("<tr height=2000000000%><td width=2000000000% border=32767>", 8) + "a"
        + Repeat("<hline size=2000000000 hspace=2000000000>", 300));
    EXPECT_GT(document.GetHeightForWidth(page, INT32_MAX, -1).y, 1'000'000);
    EXPECT_EQ(page.Draw(document), "");
}

TEST_F(RichText, EscapedTextShowsAsItIs)
{
    EXPECT_TRUE(EscapeMarkup("<b>&lt;\"'\n") == "&lt;b&gt;&amp;lt;&quot;&apos;&#10;");
    YDORU document;
    // Unescaped, the stray closing li would throw. A height of 10 means a single line of plain
    // text.
    document.SetText(EscapeMarkup("<p>&lt;</li>"));
    EXPECT_EQ(document.GetHeightForWidth(page, 300, -1).y, 10);
}
