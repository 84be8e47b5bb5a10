/*
 * Paints the built-in style into small bitmaps and checks what comes out: sizes, contrast,
 * distinct looks and the resources that its definition names. The fixture loads the style anew for
 * every test. Paint puts an image set on the panel's colour, GetMiddle takes one pixel of that,
 * and GetColor asks the style directly, so that most checks end in comparing two colours or the
 * bytes of two pictures. Tests that change colours or zoom go on reading through the same
 * references, which therefore have to show the new state.
 */
#include "gui/style/BuiltInStyle.h"
#include "gfx/YDrawerToYBitmap.h"
#include "gui/style/BandColors.h"
#include "gui/style/YTexturedStyle.h"
#include "io/module/Module.h"
#include "io/module/YResourceArchive.h"
#include "io/xml/YXMLItem.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

#include <cmath>
#include <set>
#include <span>

namespace {

// Flags that are not named keep their defaults. kDisabled names none and so relies on enabled
// being off by default.
constexpr YVisualState kAtRest{.enabled = true};
constexpr YVisualState kHot{.enabled = true, .hot = true};
constexpr YVisualState kFocused{.enabled = true, .focused = true};
constexpr YVisualState kPressed{.enabled = true, .pressed = true};
constexpr YVisualState kPressedHot{.enabled = true, .hot = true, .pressed = true};
constexpr YVisualState kDisabled{};

// Casts every number from 0 up to the count in the identifier table, so the enumeration has to be
// numbered from 0 without gaps, in the order of that table.
template <typename Member> std::vector<Member> AllOf()
{
    std::vector<Member> members;
    for (int32_t i = 0; i < IdentifiersOf(Member{}).GetCount(); ++i) {
        members.push_back(static_cast<Member>(i));
    }
    return members;
}

// As the guidelines for accessible web content define it: from 1 to 21.
double GetContrast(YColor a, YColor b)
{
    // Undoes the sRGB curve, because the weights below hold for linear light only. A channel of 0
    // gives 0, and 255 gives 1.
    const auto linear = [](uint8_t channel) {
        const double value = channel / 255.0;
        return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
    };
    // The 0.05 also keeps black from being a divisor of zero: black gives 0.05 and white 1.05,
    // hence the largest contrast of 21.
    const auto light = [&](YColor color) {
        return 0.2126 * linear(color.red) + 0.7152 * linear(color.green) + 0.0722 * linear(color.blue) + 0.05;
    };
    // One of the two quotients is at least 1, so the order of the arguments does not matter.
    return std::max(light(a) / light(b), light(b) / light(a));
}

// The row after the last one is the end of the pixels. This needs rows that follow each other
// without padding, and the span is valid only as long as the bitmap.
std::span<const YColor> PixelsOf(const YBitmap& bitmap)
{
    return {bitmap.GetPixels(), bitmap.GetRow(bitmap.GetHeight())};
}

// A copy that outlives the bitmap and can be kept in a set. Width and height are not part of it,
// so pictures of other shapes but with the same pixels would count as equal.
std::string BytesOf(const YBitmap& bitmap)
{
    return {reinterpret_cast<const char*>(bitmap.GetPixels()), PixelsOf(bitmap).size_bytes()};
}

class BuiltInStyle : public testing::Test {
protected:
    BuiltInStyle()
    {
        style.LoadBuiltInStyle();
        style.LoadFromXml(nullptr);
    }
    ~BuiltInStyle() noexcept override { }

    // On a panel.
    YBitmap Paint(const YImageSet& set, YVisualState state) const
    {
        YBitmap picture({80, 24}, YBitmapMemory::Plain);
        YDrawerToYBitmap drawer(&picture);
        // Copy replaces whatever the new bitmap holds, so equal drawings give equal bytes. The
        // ground also shows through where the set is translucent, as it would on a real panel.
        drawer.FillRectangle(picture.GetBounds(), images.panel.image.GetNormal().fill, YColorOp::Copy);
        DrawImageSet(set, drawer, picture.GetBounds(), state);
        return picture;
    }

    // Column 40 of row 12 is the middle of the 80 by 24 picture, far from frames and rounded
    // corners.
    YColor GetMiddle(const YImageSet& set, YVisualState state = kAtRest) const
    {
        return Paint(set, state).GetRow(12)[40];
    }

    YColor GetColor(YStdColor color) const { return style.GetColor(color, nullptr, kAtRest); }

    // The order counts: the style is built after the folder and the module hold and destroyed
    // before them, and images can only be bound once the style exists.
    const ScratchFolder scratch;
    const YModuleHold module;
    YTexturedStyle style;
    const YControlImages& images = style.GetImages();
};

// Most of it is the typeface, which is larger in newer releases.
TEST_F(BuiltInStyle, StaysSmall) { EXPECT_LE(kBuiltInStyleSize, 2'500'000); }

// Loading forgives all of these, and shows nothing in their place.
TEST_F(BuiltInStyle, HasEveryMetricAndEveryPictureThatItNames)
{
    YResourceArchive& archive = style.GetStyleDefinition();
    for (const YStdMetric metric : AllOf<YStdMetric>()) {
        EXPECT_NO_THROW(archive.GetIndex().GetRequiredAttribute(YIdentifierName<YStdMetric>()(metric)));
    }
    // It is a std::function because the lambda has to call itself for the sub-items, through the
    // whole tree of the index.
    const std::function<void(const YXMLItem&)> checkPictures = [&](const YXMLItem& element) {
        for (const char* attribute : {"id", "iconon", "iconoff", "icongrayed"}) {
            // Elements without such an attribute give an empty text and are passed over; only
            // names that are given have to lead to a resource.
            if (const YString id = element.GetAttribute(attribute); !id.IsEmpty()) {
                EXPECT_NO_THROW(archive.GetResource(id)) << testing::PrintToString(id);
            }
        }
        for (const YXMLItem* child : element.GetSubItems()) {
            checkPictures(*child);
        }
    };
    checkPictures(archive.GetIndex());

    for (const YRotaryImages* dial : {&images.knob, &images.rotator}) {
        EXPECT_GT(dial->selectorRatio, 0.5) << "the last thing that is read of it";
    }
}

TEST_F(BuiltInStyle, IconsMessagePicturesAndPointersAllShowSomethingOfTheirOwn)
{
    // Shared by icons, message pictures and pointers, so a picture that is used twice fails at its
    // second use, even across the kinds that have the same size.
    std::set<std::string> seen;
    const auto check = [&](const YString& name, const YBitmap& picture, int32_t side) {
        SCOPED_TRACE(testing::PrintToString(name));
        EXPECT_EQ(picture.GetSize(), (YSize{side, side}));
        // At least 12 pixels have to be more than half opaque, which an empty or barely visible
        // picture does not reach.
        EXPECT_GE(
            std::ranges::count_if(PixelsOf(picture), [](YColor pixel) { return pixel.alpha > 127; }), 12);
        EXPECT_TRUE(seen.insert(BytesOf(picture)).second) << "a copy of another";
    };
    for (const YStdIcon icon : AllOf<YStdIcon>()) {
        check(GetStdIconName(icon), style.GetStdIcon(icon), 16);
    }
    for (const YStdBitmap picture : AllOf<YStdBitmap>()) {
        check(GetStdBitmapName(picture), style.GetStdBitmap(picture), 32);
    }
    for (const YStdCursor kind : AllOf<YStdCursor>()) {
        const YCursor& cursor = style.GetStdCursor(kind);
        // This pointer has to be invisible, with an alpha of 0 everywhere, so it cannot go through
        // the check for visible pixels.
        if (kind == YStdCursor::Hollow) {
            EXPECT_TRUE(std::ranges::none_of(PixelsOf(*cursor.image), &YColor::alpha));
        } else {
            check(GetStdCursorName(kind), *cursor.image, 32);
            // The hot spot has to lie on a fully opaque pixel, or the user would click beside the
            // visible tip.
            EXPECT_EQ(cursor.image->GetRow(cursor.hotY)[cursor.hotX].alpha, 255) << "it points with itself";
        }
    }
}

TEST_F(BuiltInStyle, MarksGrowAndIconsStaySharpAtTwiceTheSize)
{
    // Copied before the zoom, because images refers to the style's own data and shows the doubled
    // size afterwards.
    const int32_t mark = images.checkBox.on.GetNormal().size.x;
    YXMLItem large;
    WriteZoom(large, {2, 2});
    style.ApplyColorsAndZoom(large);

    EXPECT_EQ(images.checkBox.on.GetNormal().size.x, 2 * mark);
    EXPECT_GE(style.GetStdMetric(YStdMetric::CheckBoxIconSize), 2 * mark);
    const YBitmap& icon = style.GetStdIcon(YStdIcon::Maximize);
    // Both limits are included. Pixels with an alpha below 16 are in neither count, so the empty
    // ground does not matter: 400 strong pixels pass with 133 soft ones, but not with 134.
    const auto countBetween = [&](int least, int most) {
        return std::ranges::count_if(
            PixelsOf(icon), [=](YColor pixel) { return pixel.alpha >= least && pixel.alpha <= most; });
    };
    EXPECT_EQ(icon.GetSize(), (YSize{32, 32}));
    EXPECT_GT(countBetween(240, 255), 3 * countBetween(16, 239)) << "straight strokes have no soft edges";
}

TEST_F(BuiltInStyle, FontsHaveLatinGreekCyrillicAndThePasswordMark)
{
    for (const YStdFont kind : AllOf<YStdFont>()) {
        const auto draw = [&](const char16_t* text) {
            YBitmap picture({40, 40}, YBitmapMemory::Plain);
            YDrawerToYBitmap drawer(&picture);
            drawer.FillRectangle(picture.GetBounds(), GetColor(YStdColor::Dark), YColorOp::Copy);
            drawer.AlignedTextOut(style.GetStdFont(kind), picture.GetBounds(), YString(text), TextSingleLine,
                GetColor(YStdColor::Text), YColorOp::Alphablend);
            return BytesOf(picture);
        };
        // Equal pictures fall together in the set. The blank and the Chinese character are there
        // for comparison: a font without the Omega would draw the same box for both, and five
        // pictures would be left.
        const std::set<std::string> pictures{
            draw(u" "), draw(u"漢"), draw(u"ß"), draw(u"Ω"), draw(u"Ж"), draw(u"●")};
        EXPECT_EQ(pictures.size(), 6u) << "none is empty, or the box for what is missing";
    }
}

TEST_F(BuiltInStyle, TextCanBeReadOnEverySurfaceWithAnyMainColors)
{
    // Pointers into the style's images, which are used again after the colours have changed. A
    // failure prints the index in this list.
    const YImageSet* const surfaces[] = {&images.window.image, &images.window.normalCaption,
        &images.panel.image, &images.panel.normalCaption, &images.control.image, &images.edit.image,
        &images.menu.image, &images.button.image, &images.captionButton.image, &images.rotator.image,
        &*images.tracker.valueButton, &images.tabSet.item, &images.tabSet.selectedItem, &images.menuBar.item,
        &images.menuBar.selectedItem, &images.listSelection.selectedItem, &images.menuSelection.selector,
        &images.menuSelection.selectedItem};
    // The text colour is asked for on every call, so the second round compares the new text with
    // the new grounds. Disabled controls are left out.
    const auto expectAtLeast = [&](double least) {
        for (size_t i = 0; i < std::size(surfaces); ++i) {
            for (const YVisualState state : {kAtRest, kHot, kFocused, kPressed, kPressedHot}) {
                EXPECT_GE(GetContrast(GetColor(YStdColor::Text), GetMiddle(*surfaces[i], state)), least) << i;
            }
        }
    };
    expectAtLeast(5.7);

    // White for all four main colours makes the grounds as light as a user can get them, which is
    // the hardest case for light text, so the limit is lower here.
    YXMLItem brightest;
    for (const char* main : {"maincolor0", "maincolor1", "maincolor2", "maincolor3"}) {
        brightest.SetAttribute(main, "FFFFFFFF");
    }
    style.ApplyColorsAndZoom(brightest);
    expectAtLeast(4.5);
}

TEST_F(BuiltInStyle, HighlightAndTicksTakeTheHueOfTheUsersAccent)
{
    YXMLItem red;
    // A dark red of only 128, with the alpha in the last two digits. The highlight must still come
    // out above 200, so the accent gives the hue but not the brightness.
    red.SetAttribute("maincolor3", "800000FF");
    style.ApplyColorsAndZoom(red);
    const YColor highlight = GetColor(YStdColor::Highlight);
    EXPECT_GT(highlight.red, 200) << "as bright as before";
    // The channels are added as int, so the sum cannot wrap around at 256.
    EXPECT_LT(highlight.green + highlight.blue, 10);
    EXPECT_EQ(highlight.alpha, 255);

    // This pixel has to lie on the stroke of the tick; a tick of another shape needs another place
    // here.
    const YColor tick = images.checkIcons.on.GetRow(7)[1]; // in lists
    EXPECT_GT(tick.red, 200);
    EXPECT_LT(tick.green + tick.blue, 10);
}

TEST_F(BuiltInStyle, SmallNumbersKeepTheirDecimalPoint)
{
    // Looks for the strongest pixel of the glyph. A dot one pixel wide that falls evenly between
    // two columns would cover each by about 128 of 255 and look faint, so one pixel has to exceed
    // 192. An empty mask leaves 0 and fails too.
    const YAlphaMask& point = style.GetStdFont(YStdFont::Small).GetGlyph(U'.').mask;
    int32_t strongest = 0;
    for (int32_t y = 0; y < point.GetHeight(); ++y) {
        for (int32_t x = 0; x < point.GetWidth(); ++x) {
            strongest = std::max<int32_t>(strongest, point.GetCoverage(x, y));
        }
    }
    EXPECT_GT(strongest, 192);
}

TEST_F(BuiltInStyle, ColorsAndMarksStandOutFromTheirGround)
{
    const YColor panel = GetMiddle(images.panel.image);
    const YColor well = GetMiddle(images.control.image);
    for (const YStdColor color :
        {YStdColor::Shape, YStdColor::Highlight, YStdColor::Red, YStdColor::Green, YStdColor::Blue}) {
        EXPECT_GE(GetContrast(GetColor(color), panel), 5) << testing::PrintToString(GetStdColorName(color));
    }
    for (const YColor band : BandColors) {
        EXPECT_GE(GetContrast(band, well), 7);
    }
    // GetMiddle paints each set on the panel by itself, so the selector is not drawn on the
    // tracker's image; the two colours are only compared afterwards.
    EXPECT_GE(GetContrast(GetMiddle(images.tracker.selector), GetMiddle(images.tracker.image)), 6);
    EXPECT_GE(GetContrast(GetMiddle(images.knob.selector), GetMiddle(images.knob.image)), 6);
}

TEST_F(BuiltInStyle, StatesCanBeToldApart)
{
    // Each list holds the states that must differ from one another for a control. States that are
    // left out may look like another one, as pressed does for the sets with unpressed.
    const std::vector all{kAtRest, kHot, kFocused, kPressed, kPressedHot, kDisabled};
    const std::vector unpressed{kAtRest, kHot, kFocused, kDisabled};
    const std::vector unfocused{kAtRest, kHot, kPressed};
    const std::pair<const YImageSet*, std::vector<YVisualState>> cases[] = {{&images.button.image, all},
        {&images.captionButton.image, {kAtRest, kHot, kFocused, kPressed, kPressedHot}},
        {&images.edit.image, unpressed}, {&images.checkBox.off, unpressed}, {&images.checkBox.on, unpressed},
        {&images.radioButton.off, unpressed}, {&images.radioButton.on, unpressed},
        {&images.knob.image, unpressed}, {&images.rotator.image, unpressed},
        {&*images.tracker.valueButton, unpressed}, {&images.verticalScrollBar.locator, unfocused},
        {&images.verticalSplitter, unfocused}};
    for (size_t i = 0; i < std::size(cases); ++i) {
        // Equal pictures fall together, so the set is as large as the list of states only if no
        // two look alike. The button needs six pictures for its six states.
        std::set<std::string> looks;
        for (const YVisualState state : cases[i].second) {
            looks.insert(BytesOf(Paint(*cases[i].first, state)));
        }
        EXPECT_EQ(looks.size(), cases[i].second.size()) << i;
    }
}

} // namespace
