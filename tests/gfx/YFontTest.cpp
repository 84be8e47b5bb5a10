/*
 * Checks how YFont finds, loads, sizes, renders and measures fonts. The InstalledFontsTest cases
 * copy DejaVu files into a scratch machine, then ask for them by name and style, so a case decides
 * exactly which fonts the search can meet. The last cases use a BlockFont, whose letters advance
 * by 10 pixels, so the expected widths and indices can be worked out by hand. Tests that make
 * their own YFont keep a YModuleHold alive meanwhile, since the list of installed fonts lasts as
 * long as the module does.
 */
#include "gfx/YFont.h"

#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"
#include "tests/gfx/BlockFont.h"

#include <cmath>
#include <fstream>

namespace {

// The real DejaVu files must be in this folder, or copy_file throws and the test fails before it
// checks anything.
const std::filesystem::path kDejaVu = "/usr/share/fonts/truetype/dejavu";

// A machine on which a test installs its fonts.
class InstalledFontsTest : public testing::Test {
protected:
    // Creating a folder that exists already is no error, but copying onto an existing file is, so
    // a test can install a given file into a given folder just once.
    void Install(const char* file, const char* folder = "")
    {
        const auto target = fonts / folder;
        std::filesystem::create_directories(target);
        std::filesystem::copy_file(kDejaVu / file, target / file);
    }

    // The order of these members matters: fonts is built from machine.path, and module, declared
    // last, ends before the scratch folder goes. It is optional so that a test can end the module
    // and begin another.
    const ScratchFolder machine;
    const std::filesystem::path fonts = machine.path / "usr/share/fonts";
    std::optional<YModuleHold> module{std::in_place};
};

// How far the top of a glyph stands to the right of its foot.
int32_t GetSlant(YFont& font, char16_t character)
{
    // The first run belongs to the top of the glyph and the last one to its foot, so an upright
    // stem gives 0 and one that leans to the right a positive number. The glyph needs at least one
    // run, so a blank will not do here.
    const YArray<YCoverageRun>& runs = *font.GetGlyph(character).mask.GetRuns();
    return runs[0].first - runs[runs.GetCount() - 1].first;
}

} // namespace

TEST_F(InstalledFontsTest, AreFoundByNameAndStyle)
{
    // The folders cover a name outside ASCII, a nested path and the font root itself. The
    // monospaced face and the text file are there to be passed over.
    Install("DejaVuSans.ttf", "Écriture");
    Install("DejaVuSans-Bold.ttf", "deeper/down");
    Install("DejaVuSansMono-Bold.ttf");
    std::ofstream(fonts / "readme.txt") << "no font";

    constexpr YFontStyle kRegular, kBold{.bold = true};
    // The regular face answers to "DejaVu Sans Book" and the bold one to "DejaVu Sans", in any
    // letter case. Asking for a regular "DejaVu Sans" therefore yields the bold file with AnyStyle
    // and an error about styles with Exact. The beginning of a name, such as "DejaVu", is not
    // enough.
    const struct {
        const char* name;
        YFontStyle style;
        YFontMatch match;
        std::string found;
    } cases[] = {
        {"dejavu SANS book", kRegular, YFontMatch::Exact, "DejaVuSans.ttf"},
        {"DejaVu Sans", kBold, YFontMatch::Exact, "DejaVuSans-Bold.ttf"},
        {"DejaVu Sans", kRegular, YFontMatch::AnyStyle, "DejaVuSans-Bold.ttf"},
        {"DejaVu Sans", kRegular, YFontMatch::Exact,
            "Font DejaVu Sans was not found in the system with correct styles."},
        {"DejaVu", kRegular, YFontMatch::AnyStyle, "Font DejaVu was not found in the system."},
    };
    for (const auto& test : cases) {
        std::string found;
        // When the search throws, found stays empty and the message is compared instead of a file
        // name.
        const std::string failure = MessageOf([&] {
            found = ToStd(YFont::FindSystemFont(test.name, test.style, test.match).GetFilePath());
            YFont().LoadByName(test.name, test.style, test.match);
        });
        EXPECT_EQ(found.empty() ? failure : found.substr(found.rfind('/') + 1), test.found) << test.name;
    }
}

TEST_F(InstalledFontsTest, AreListedOnceForEachModule)
{
    const auto look = [] {
        return MessageOf([] { YFont().LoadByName("DejaVu Sans Book", {}, YFontMatch::AnyStyle); });
    };
    const std::string notFound = "Font DejaVu Sans Book was not found in the system.";
    // This first search makes the list of fonts while there are none, and the module keeps that
    // list. The font installed next is therefore still unknown to the second search, and turns up
    // once a new module has begun.
    EXPECT_EQ(look(), notFound) << "without any font folder";
    Install("DejaVuSans.ttf");
    EXPECT_EQ(look(), notFound);
    module.reset();
    module.emplace();
    EXPECT_EQ(look(), "(nothing thrown)");
}

TEST_F(InstalledFontsTest, GetTheStylesThatTheyLack)
{
    Install("DejaVuSans.ttf");
    Install("DejaVuSans-Bold.ttf");
    const auto load = [](YFont& font, const char* name, YFontStyle style) {
        font.LoadByName(name, style, YFontMatch::AnyStyle);
        font.SetSize(40);
    };
    // The fonts differ in how they come by a style: slanted and both have it made from the regular
    // face, inSteps gets italic on loading and bold afterwards, and bold finds a face that is bold
    // by itself.
    YFont regular, slanted, both, inSteps, bold, boldFace;
    load(regular, "DejaVu Sans Book", {});
    load(slanted, "DejaVu Sans Book", {.italic = true});
    load(both, "DejaVu Sans Book", {.bold = true, .italic = true});
    load(inSteps, "DejaVu Sans Book", {.italic = true});
    // SetStyle adds to the style given on loading: the checks below expect inSteps to be as
    // slanted and as wide as the font that asked for both at once.
    inSteps.SetStyle({.bold = true});
    load(bold, "DejaVu Sans", {.bold = true});
    // Loads the same file without asking for a style, to compare with the font that did ask for
    // bold.
    boldFace.LoadFromFile(bold);
    boldFace.SetSize(40);

    EXPECT_EQ(GetSlant(regular, u'l'), 0);
    EXPECT_GT(GetSlant(slanted, u'l'), 0);
    // Slanting moves the top of a letter but leaves its advance alone.
    EXPECT_EQ(slanted.GetTextWidth("l"), regular.GetTextWidth("l"));
    EXPECT_GT(GetSlant(both, u'l'), 0);
    // Bold that is made from a regular face widens the text by a quarter, so 80 pixels would
    // become 100. The tolerance is for rounding.
    EXPECT_NEAR(both.GetTextWidth("mm"), regular.GetTextWidth("mm") * 1.25, 2);
    EXPECT_EQ(GetSlant(inSteps, u'l'), GetSlant(both, u'l'));
    EXPECT_EQ(inSteps.GetTextWidth("mm"), both.GetTextWidth("mm"));
    EXPECT_EQ(bold.GetTextWidth("mm"), boldFace.GetTextWidth("mm")) << "bold already";
}

TEST_F(InstalledFontsTest, LendTheCharactersThatAFaceLacks)
{
    Install("DejaVuSans.ttf");
    // Declared before the fonts, so these bytes outlive the font that is loaded from them.
    const std::string blocks = MakeBlockFont(8, 12);
    YFont font, lender;
    font.LoadFromMemory(blocks.data(), static_cast<int32_t>(blocks.size()));
    font.SetSize(-12);
    lender.LoadByName("DejaVu Sans Book", {}, YFontMatch::Exact);
    lender.SetSize(-12);
    // A sharp sign, a Hebrew letter and an emoji beyond 16 bits. The block font has none of them,
    // so advance and size must be those of the installed font.
    for (const char32_t character : {U'\u266F', U'\u05D0', U'\U0001F600'}) {
        EXPECT_EQ(font.GetAdvance(character), lender.GetAdvance(character));
        EXPECT_EQ(font.GetGlyph(character).mask.GetSize(), lender.GetGlyph(character).mask.GetSize());
    }

    const YString smile(u"a\U0001F600b"); // two units in the middle
    const int32_t width = 10 + lender.GetAdvance(U'\U0001F600');
    EXPECT_EQ(font.GetTextWidth(smile), width + 10);
    // The emoji takes the indices 1 and 2, so b, which starts at the pixel width, has index 3.
    EXPECT_EQ(font.GetCharIndexAt(smile, width), 3);
    // One pixel less than "a" and the emoji need: the pair is left out whole instead of being
    // split, so a single unit remains.
    EXPECT_EQ(font.MeasureLine(smile, 0, width - 1).length, 1) << "wraps before the pair";

    const YGlyph& box = font.GetGlyph(U'\u65E5'); // that no font has
    const auto [right, bottom] = box.mask.GetSize() - YVector2DT<int>{1, 1};
    EXPECT_GT(box.advanceX, right);
    // Coverage ends at 255, so this sum is reached just when both opposite corners are fully
    // covered. With the empty middle checked next, that makes a frame and not a filled block.
    EXPECT_EQ(box.mask.GetCoverage(0, 0) + box.mask.GetCoverage(right, bottom), 2 * 255);
    EXPECT_EQ(box.mask.GetCoverage(right / 2, bottom / 2), 0);
}

TEST(YFont, TakesSizesInPixels)
{
    const YModuleHold module;
    YFont font;
    const std::string refused = "Unable to accept required font size.";
    EXPECT_EQ(MessageOf([&] { font.SetSize(12); }), refused) << "nothing is loaded";

    // No fixture installs fonts here, so the search goes through the machine that runs the test,
    // and DejaVu Sans Bold has to be there.
    font.LoadFromFile(YFont::FindSystemFont("DejaVu Sans", {.bold = true}, YFontMatch::Exact));
    font.SetSize(12);
    const int32_t width = font.GetTextWidth("Wide text");
    const int32_t height = font.GetLineHeight();
    EXPECT_GE(height, font.GetAscent() + font.GetDescent());
    EXPECT_GT(font.GetDescent(), 0);

    // Too large in either direction, and not a number. A refused size must leave the earlier one
    // in force, which the line height shows afterwards.
    for (const double bad : {1e9, -1e9, std::nan("")}) {
        EXPECT_EQ(MessageOf([&] { font.SetSize(bad); }), refused) << bad;
    }
    EXPECT_EQ(font.GetLineHeight(), height) << "keeps the size it has";
    // The sign makes no difference to the width of this text.
    font.SetSize(-12);
    EXPECT_EQ(font.GetTextWidth("Wide text"), width);
    // The second number sets the horizontal size alone: the line keeps its height while the text
    // becomes twice as wide. The tolerance allows one pixel for each of the nine characters.
    font.SetSize(12, 24);
    EXPECT_EQ(font.GetLineHeight(), height);
    EXPECT_NEAR(font.GetTextWidth("Wide text"), 2 * width, 9);
    font.SetSize(24);
    EXPECT_NEAR(font.GetLineHeight(), 2 * height, 2);
}

TEST(YFont, RefusesWhatIsNoFont)
{
    const YModuleHold module;
    YFont font;
    const std::string text(1000, 'x');
    EXPECT_EQ(MessageOf([&] { font.LoadFromMemory(text.data(), static_cast<int32_t>(text.size())); }),
        "Invalid file contents. Unknown font file format.");
    EXPECT_EQ(MessageOf([&] { font.LoadFromFile(YFontDescriptor()); }),
        "Invalid file contents. Invalid font file format.");
    // Both loads failed, so there is still no font, and measuring answers 0 instead of throwing.
    EXPECT_EQ(font.GetTextWidth("text"), 0);
}

TEST(YFont, ReadsOneBitImages)
{
    BlockFont blocks(12);
    const char16_t arrow = u'i';
    const YGlyph& glyph = blocks.font.GetGlyph(arrow);
    EXPECT_EQ(glyph.advanceX, 10);
    EXPECT_EQ(glyph.left, 1);
    EXPECT_EQ(glyph.top, BlockFont::kAscent - 2);
    ASSERT_EQ(glyph.mask.GetSize(), (YVector2DT<int>{3, 2}));
    // Set bits come out as full coverage and clear bits as none, with no steps between.
    const uint8_t image[2][3] = {{255, 0, 255}, {0, 255, 0}};
    for (int y = 0; y < 2; ++y) {
        for (int x = 0; x < 3; ++x) {
            EXPECT_EQ(glyph.mask.GetCoverage(x, y), image[y][x]) << x << ", " << y;
        }
    }
    // The same address means that the glyph was kept after the first call and not rendered anew.
    EXPECT_EQ(&blocks.font.GetGlyph(arrow), &glyph) << "rendered once";
}

TEST(YFont, MeasuresTheFirstLine)
{
    BlockFont blocks(12);
    blocks.font.SetCharacterSpacing(2);
    // Each character advances by 10 and the spacing adds 2, so four characters take 4 * 12 = 48,
    // blank included.
    EXPECT_EQ(blocks.font.GetTextWidth("ab c"), 48);

    // With 12 pixels for a character, x = 11 is still in the first and x = 12 begins the second.
    // The control character has no width, so c starts at 24 with index 3, and a line feed ends the
    // search at its own index. The literal is split because "\x01bc" would be read as one long hex
    // escape.
    const struct {
        const char* text;
        int32_t x;
        int32_t index;
        int32_t start;
    } places[] = {
        {"abc", 0, 0, 0},
        {"abc", 11, 0, 0},
        {"abc", 12, 1, 12},
        {"a\x01"
         "bc",
            24, 3, 24},
        {"ab\ncd", 100, 2, 24},
        {"", 5, 0, 0},
    };
    for (const auto& place : places) {
        // A start value that no case expects, so the check also fails if the function leaves it
        // unset.
        int32_t start = -1;
        EXPECT_EQ(blocks.font.GetCharIndexAt(place.text, place.x, &start), place.index) << place.text;
        EXPECT_EQ(start, place.start) << place.text;
    }

    // In "ab cd" the whole text needs 60. With 48 the break comes after the blank, which counts
    // among the 3 characters but not in the width of 24. A line feed is counted in the same way.
    // "abcd" has no blank and is cut where it stops fitting, and a letter wider than the line
    // gives 0.
    const struct {
        const char* text;
        int32_t maxWidth;
        int32_t count;
        int32_t width;
    } lines[] = {
        {"ab cd", 48, 3, 24},
        {"ab cd", 60, 5, 60},
        {"ab cd", 24, 3, 24}, // the blank itself need not fit
        {"abcd", 30, 2, 24},
        {"ab\ncd", 100, 3, 24},
        {"a", 5, 0, 0},
        {"", 5, 0, 0},
    };
    for (const auto& line : lines) {
        int32_t width = -1;
        EXPECT_EQ(blocks.font.GetWrapPosition(line.text, line.maxWidth, &width), line.count) << line.text;
        EXPECT_EQ(width, line.width) << line.text;
    }
}
