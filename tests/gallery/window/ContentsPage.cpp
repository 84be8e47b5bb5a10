/*
 * Builds a gallery window whose rows of cells show one kind of content each: texts, images, both
 * together, alignments, and finally rich text beside a function that draws. The constructor draws
 * the disc and its mask first, because the image row gets their addresses, and sets the layout in
 * which AddRow puts its panels before any row is added. The Add functions only prepare contents;
 * AddRow turns each into a cell. The page object at the end pairs a name with the function that
 * makes the window.
 */
#include "gfx/YAlphaMask.h"
#include "gfx/YDrawer.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/YControlContent.h"
#include "tests/gallery/YGalleryPage.h"

#include <cmath>

namespace {

// The wave swings a third of the height to either side of the middle, and dividing by 7 makes its
// period 2 pi times 7, about 44 pixels. Subtracting the sine lets it rise first, as y grows
// downwards. Each LineToF goes on from the last point, so MoveToF must set the start.
void DrawWave(const YContentData&, YDrawer& drawer, const YRect& area)
{
    const double middle = (area.top + area.bottom) / 2.0;
    drawer.MoveToF({static_cast<double>(area.left), middle});
    for (int32_t x = area.left; x <= area.right; ++x) {
        const double y = middle - std::sin((x - area.left) / 7.0) * area.GetHeight() / 3;
        drawer.LineToF(
            {static_cast<double>(x), y}, drawer.GetColor(YStdColor::Highlight), YColorOp::Alphablend);
    }
}

// Takes and gives the reference by value, so that a content can be aligned within an initializer
// list.
YContentRef Aligned(YContentRef content, YAlignment alignment = YAlignment::Center)
{
    content.MakeWritable().alignment = alignment;
    return content;
}

class YContentsWindow : public YWindow {
public:
    YContentsWindow()
        : YWindow({}, "Each kind of content")
    {
        DrawDisc();
        rows = &AddLayout<YLayoutVertical>();
        AddTexts();
        AddImages();
        AddArrangements();
        AddAlignments();
        AddDrawings();
    }

private:
    void DrawDisc()
    {
        for (int32_t y = 0; y < disc.GetHeight(); ++y) {
            for (int32_t x = 0; x < disc.GetWidth(); ++x) {
                // 11.5 is the middle of the pixels 0 to 23. The shape fades over the last pixel of
                // its radius: at x = 0, y = 11 the distance is 11.51, which leaves 0.49 and an
                // alpha of 124. The corners give negative numbers, clamped to 0.
                const double inside = std::clamp(12 - std::hypot(x - 11.5, y - 11.5), 0.0, 1.0);
                // In the order blue, green, red, alpha. Blue reaches 230 in the last row and red
                // falls from 250 to 66, so both fit into a byte.
                disc.GetRow(y)[x] = {static_cast<uint8_t>(10 * y), 150, static_cast<uint8_t>(250 - 8 * x),
                    static_cast<uint8_t>(255 * inside)};
            }
        }
        disc.CopyAlphaToMask(discMask);
    }

    // Gives the last cell.
    YControl& AddRow(const char* title, std::initializer_list<YContentRef> contents)
    {
        auto& panel = rows->Add<YControl>(title);
        panel.controlType = YControlType::Panel;
        panel.tabStop = false;
        panel.SetCaption(title);
        auto& cells = panel.AddLayout<YLayoutHorizontal>();
        for (const YContentRef& content : contents) {
            auto& cell = cells.Add<YControlContent>({}, content);
            cell.controlType = YControlType::Button;
            cell.minClientSize = {130, 56};
            cell.plastic = content->IsMultiLine() && content->imageKind == YContentImage::None;
        }
        // Needs at least one content. Callers use the result to disable the last cell of a row.
        return *cells.GetControls().back();
    }

    void AddTexts()
    {
        YContentRef large = YContentData::CreateWithText("Another font");
        large.MakeWritable().font = static_cast<int32_t>(YStdFont::Large1);
        YContentRef colored = YContentData::CreateWithText("Another colour");
        colored.MakeWritable().colorIndex = static_cast<int32_t>(YStdColor::Green);
        AddRow("Texts",
            {YContentData::CreateWithText("One line"),
                YContentData::CreateWithText("A longer text wraps to the width that it gets.", TextVCenter),
                large, colored, YContentData::CreateWithText("Disabled")})
            .enabled = false;
    }

    void AddImages()
    {
        AddRow("An icon, a message picture, a bitmap, a mask, and a disabled bitmap",
            {YContentData::CreateWithStdIcon(YStdIcon::Save),
                YContentData::CreateWithStdBitmap(YStdBitmap::Question),
                YContentData::CreateWithBitmap(&disc),
                YContentData::CreateWithAlphaMask(&discMask, YStdColor::Highlight),
                YContentData::CreateWithBitmap(&disc)})
            .enabled = false;
    }

    void AddArrangements()
    {
        using enum YContentArrangement;
        const auto both = [](const char* text, YContentArrangement arrangement) {
            return Aligned(YContentData::CreateWithTextAndIcon(text, YStdIcon::Directory, arrangement));
        };
        // Arranged like "Left", so that only the spacing differs.
        YContentRef spaced = both("More space", ImageLeft);
        spaced.MakeWritable().spacing = 24;
        AddRow("Text and image",
            {both("Left", ImageLeft), both("Right", ImageRight), both("Above", ImageAbove),
                both("Below", ImageBelow), spaced});
    }

    void AddAlignments()
    {
        using enum YAlignment;
        const auto at = [](const char* text, YAlignment alignment) {
            return Aligned(YContentData::CreateWithText(text, TextSingleLine), alignment);
        };
        AddRow("Alignments",
            {at("Left, bottom", LeftBottom), at("Centre, top", CenterTop), at("Centre", Center),
                at("Right, top", RightTop), at("Right, bottom", RightBottom)});
    }

    void AddDrawings()
    {
        YContentRef document = YContentRef::Create();
        SetDORU(document.MakeWritable(), "<p><b>Rich text</b><p>With <i>fonts</i> and icons <img icon=ok>");
        YContentRef drawn = YContentRef::Create();
        // The cell has no text or image of its own; the callback gets the area to draw in.
        drawn.MakeWritable().drawCallback = DrawWave;
        AddRow("A document, and a function that draws", {Aligned(document), drawn});
    }

    YBitmap disc{{24, 24}, YBitmapMemory::Plain};
    YAlphaMask discMask;
    YLayout* rows;
};

const YGalleryPage page("window-contents", YGalleryPage::Make<YContentsWindow>);

} // namespace
