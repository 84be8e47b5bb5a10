/*
 * Measures and draws content: a callback, an object, or text with an image, looked for in this
 * order. The constructor settles the border, object, text and image once, and the measuring
 * methods and Draw all work from these. Sizes given and returned include the border on both sides;
 * inside, it is taken off before text or object are asked. Draw uses the same measurements to
 * place the content in its rectangle, so a change to measuring also shifts what is drawn.
 */
#include "gui/window/YContentPainter.h"

#include "gfx/BitmapTransforms.h"
#include "gfx/IconMasks.h"
#include "gfx/Shading.h"
#include "gfx/YBitmap.h"
#include "gfx/YDrawer.h"
#include "gfx/YTextLayout.h"

namespace {

// Serves as an inclusive edge: from 0 to this value is a width of INT32_MAX, and one more would
// overflow.
constexpr int32_t kUnlimited = INT32_MAX - 1;
constexpr int32_t kPercentThatEnlargesMasks = 150; // of the zoom; as for the style's icons

YSize FindBorder(const YContentData& content, YDrawer& drawer)
{
    if (content.hasOwnBorder) {
        return {content.borderX, content.borderY};
    }
    return {drawer.GetStdMetric(YStdMetric::ContentBorderX), drawer.GetStdMetric(YStdMetric::ContentBorderY)};
}

YContentObject* FindObject(const YContentData& content)
{
    // A custom object takes precedence over a document.
    const YContentObjectHolder& holder = content.customObject ? content.customObject : content.document;
    return holder ? &*holder : nullptr;
}

// A mask is an icon that the style does not hold, so it is zoomed here. It keeps its shape.
YSize ZoomMask(YSize size, YDrawer& drawer)
{
    const int32_t percent = std::min(drawer.ScaleX(100), drawer.ScaleY(100));
    // At a zoom of 125 percent a mask keeps its size, at 200 percent 16 by 16 becomes 32 by 32.
    // The smaller zoom of the two axes counts for both, which keeps the shape.
    return percent < kPercentThatEnlargesMasks ? size : YSize{size.x * percent / 100, size.y * percent / 100};
}

YSize MeasureWrapped(const YTextSource& source, int32_t right, YTextFlags flags)
{
    // "right" is the last column inside, so a caller with a width passes one less.
    const YTextLayout layout({0, 0, right, kUnlimited}, source, flags);
    return {layout.GetWidestLine(), layout.GetTotalHeight()};
}

} // namespace

// FindImage reads the members content and drawer, so both must be initialized before image. An
// image callback runs here, once for each painter, and not again at each measurement.
YContentPainter::YContentPainter(const YContentData& content, YDrawer& drawer)
    : content(content)
    , drawer(drawer)
    , border(FindBorder(content, drawer))
    , object(FindObject(content))
    , text(content.hasText ? content.GetText() : YString())
    , image(FindImage())
{
}

YSize YContentPainter::ComputeSize() const
{
    YSize size;
    if (content.drawCallback) {
        size = {};
    } else if (object) {
        size = object->ComputeSize(content, drawer);
    } else {
        // Unlike MeasureWithImage, this gives an empty text the height of a line.
        size = content.hasText ? AddImageTo(MeasureText(GetFont(), text)) : GetImageSize();
    }
    // Without any width the border adds none either, but the height gets it in any case: a
    // callback with a border of 4 by 2 has the size 0 by 4.
    return {size.x > 0 ? size.x + 2 * border.x : size.x, size.y + 2 * border.y};
}

int32_t YContentPainter::ComputeHeight() const
{
    if (content.drawCallback) {
        return 0;
    }
    if (object) {
        return object->ComputeHeight(content, drawer) + 2 * border.y;
    }
    return MeasureWithImage([&] { return MeasureText(GetFont(), text); }).y;
}

int32_t YContentPainter::ComputeMinimalWidth() const
{
    if (content.drawCallback) {
        return 0;
    }
    if (object) {
        return object->ComputeMinimalWidth(content, drawer) + 2 * border.x;
    }
    return MeasureWithImage([&] {
        // Only the width is asked for, so the height may stay 0.
        return YSize{ComputeTextMinimalWidth({text, GetFont()}, GetTextFlags()), 0};
    }).x;
}

int32_t YContentPainter::ComputeWidthForHeight(int32_t height) const
{
    if (content.drawCallback) {
        return 0;
    }
    const int32_t available = height - 2 * border.y;
    if (object) {
        return object->ComputeWidthForHeight(content, drawer, available) + 2 * border.x;
    }
    const auto measure = [&] {
        return YSize{
            ComputeTextWidthForHeight({text, GetFont()}, available - GetImageRoom().y, GetTextFlags()), 0};
    };
    return MeasureWithImage(measure).x;
}

YSize YContentPainter::ComputeSizeForWidth(int32_t width) const
{
    if (content.drawCallback) {
        return {};
    }
    const int32_t available = width - 2 * border.x;
    if (object) {
        return object->ComputeSizeForWidth(content, drawer, available) + border + border;
    }
    return MeasureWithImage([&] {
        // The - 1 turns the width left beside the image into the last column that MeasureWrapped
        // expects.
        return MeasureWrapped({text, GetFont()}, available - GetImageRoom().x - 1, GetTextFlags());
    });
}

void YContentPainter::Draw(const YRect& rectangle) const
{
    const RestoreDrawerClip restoreClip(drawer);
    const YRect clip = drawer.GetClipRect().ClippedTo(rectangle);
    if (clip.IsEmpty()) {
        return;
    }
    // The clip includes the border, as GetTextForWidth may let a line run into it.
    drawer.SetClipRect(clip);

    // Aligned first and shrunk afterwards, because the sizes that Align works with include the
    // border.
    const YRect inside = Align(rectangle).ShrunkBy(border);
    if (content.drawCallback) {
        content.drawCallback(content, drawer, inside);
    } else if (object) {
        object->Draw(content, drawer, inside);
    } else if (content.hasText) {
        DrawTextAndImage(inside);
    } else {
        DrawImage(inside);
    }
}

int32_t YContentPainter::GetTextImageSpacing() const
{
    const YStdMetric least = IsStacked() ? YStdMetric::ContentSpaceY : YStdMetric::ContentSpaceX;
    // The content may ask for more space than the style's minimum, not for less.
    return std::max(content.spacing, drawer.GetStdMetric(least));
}

YColor YContentPainter::GetTextColor() const
{
    // A negative index means that the content brings its own color.
    return ScaleAlpha(
        content.colorIndex < 0 ? content.color : drawer.GetColor(content.colorIndex), content.textAlpha);
}

YSize YContentPainter::MeasureText(YFont& font, const YString& text)
{
    // An empty text still has the height of a line, so a field does not collapse when it is
    // cleared.
    return text.IsEmpty() ? YSize{0, font.GetLineHeight()} : MeasureWrapped({text, font}, kUnlimited, {});
}

YFont& YContentPainter::GetFont() const { return *drawer.GetStdFont(content.font); }

YBaseBitmap* YContentPainter::FindImage() const
{
    switch (content.imageKind) {
    case YContentImage::None: break;
    case YContentImage::Bitmap: return content.bitmap;
    case YContentImage::AlphaMask: return content.mask;
    case YContentImage::StdIcon: return drawer.GetStdIcon(content.imageIndex);
    case YContentImage::StdBitmap: return drawer.GetStdBitmap(content.imageIndex);
    case YContentImage::Callback: return content.imageCallback(content);
    }
    return nullptr;
}

YSize YContentPainter::GetImageSize() const
{
    const YSize size = image ? image->GetSize() : YSize{};
    return content.imageKind == YContentImage::AlphaMask ? ZoomMask(size, drawer) : size;
}

// What the image and the space beside it take from the text.
YSize YContentPainter::GetImageRoom() const
{
    if (!image) {
        return {};
    }
    const int32_t spacing = GetTextImageSpacing();
    const YSize size = GetImageSize();
    return IsStacked() ? YSize{0, size.y + spacing} : YSize{size.x + spacing, 0};
}

YSize YContentPainter::AddImageTo(YSize textSize) const
{
    // The room adds up along one axis, and the larger extent counts on the other. A text of 60 by
    // 14 beside an image of 24 by 24 with a space of 4 gives 88 by 24.
    const YSize both = textSize + GetImageRoom();
    return {std::max(both.x, GetImageSize().x), std::max(both.y, GetImageSize().y)};
}

// The whole size with the borders. An empty text is not measured, and needs no space.
template <typename Measure> YSize YContentPainter::MeasureWithImage(const Measure& measureText) const
{
    return (text.IsEmpty() ? GetImageSize() : AddImageTo(measureText())) + border + border;
}

// Draws the rectangle in to the content. At the left or the top it keeps its whole width or height.
YRect YContentPainter::Align(YRect rectangle) const
{
    if (content.alignment == YAlignment::LeftTop) {
        return rectangle;
    }
    const auto has = [&](YAlignment side) {
        return (static_cast<int>(content.alignment) & static_cast<int>(side)) != 0;
    };
    const auto narrow = [](int32_t& first, int32_t& last, int32_t wanted, bool atEnd) {
        // Content larger than the rectangle leaves no spare room, so the edges stay. In 0 to 99 a
        // wanted length of 30 leaves 70: centred it gets 35 to 64, at the end 70 to 99. An odd
        // pixel goes behind.
        const int32_t spare = std::max(last - first + 1 - wanted, 0);
        const int32_t before = atEnd ? spare : spare / 2;
        first += before;
        last -= spare - before;
    };
    // The height comes first, from the full width; the width is then the one that this height
    // needs, so wrapped lines do not claim the whole rectangle.
    const int32_t height = ComputeHeightForWidth(rectangle.GetWidth());
    if (!has(YAlignment::LeftCenter)) {
        narrow(rectangle.left, rectangle.right, ComputeWidthForHeight(height), has(YAlignment::RightCenter));
    }
    if (!has(YAlignment::CenterTop)) {
        narrow(rectangle.top, rectangle.bottom, height, has(YAlignment::CenterBottom));
    }
    return rectangle;
}

void YContentPainter::DrawTextAndImage(const YRect& rectangle) const
{
    const YSize room = GetImageRoom();
    const YSize size = GetImageSize();
    // The text gives up the image and the space, the image gets just its own strip. In 0 to 99 an
    // image 16 wide at the left with a space of 4 takes 0 to 15, and the text 20 to 99.
    YRect forText = rectangle, forImage = rectangle;
    switch (content.arrangement) {
    case YContentArrangement::ImageRight:
        forText.right -= room.x;
        forImage.left = rectangle.right - size.x + 1;
        break;
    case YContentArrangement::ImageLeft:
        forText.left += room.x;
        forImage.right = rectangle.left + size.x - 1;
        break;
    case YContentArrangement::ImageBelow:
        forText.bottom -= room.y;
        forImage.top = rectangle.bottom - size.y + 1;
        break;
    case YContentArrangement::ImageAbove:
        forText.top += room.y;
        forImage.bottom = rectangle.top + size.y - 1;
        break;
    }
    drawer.AlignedTextOut(GetFont(), forText, GetTextForWidth(forText.GetWidth()), GetTextFlags(),
        GetTextColor(), YColorOp::Alphablend);
    DrawImage(forImage);
}

// Half of each border may go before a single line is shortened.
YString YContentPainter::GetTextForWidth(int32_t width) const
{
    if ((content.textFlags & TextSingleLine) == 0) {
        return text;
    }
    const YTextSource source{text, GetFont()};
    const bool isCentred = (content.textFlags & TextJustify) == TextHCenter;
    // Centred text overruns on both sides and so may use two halves of a border, other text one.
    // With a width of 100 and a border of 8, a centred line of 106 stays whole; one of 110 is
    // shortened, and then to 100, not to 108.
    const YString fitting = ShortenLine(source, width + (isCentred ? border.x : border.x / 2));
    return fitting == text ? text : ShortenLine(source, width);
}

void YContentPainter::DrawImage(const YRect& rectangle) const
{
    if (!image) {
        return;
    }
    const auto draw = [&](YBitmap& bitmap, uint8_t opacity) {
        drawer.AlignedBlt(rectangle, bitmap, bitmap.GetBounds(), YBltFlags{content.imageAlignment}, opacity,
            YColorOp::Alphablend);
    };
    // The + 1 makes full opacity exact: 256 * imageAlpha >> 8 is imageAlpha itself. A content
    // alpha of 127 halves 200 to 100.
    const auto alpha = static_cast<uint8_t>((drawer.GetContentAlpha() + 1) * content.imageAlpha >> 8);
    if (content.imageKind == YContentImage::AlphaMask) {
        const YSize size = GetImageSize();
        YBitmap colored;
        GetMaskForSize(*content.mask, size)
            .ToBitmap(colored, ScaleAlpha(drawer.GetColor(content.maskColorIndex), alpha));
        // The mask that was found may have another size than the wanted one.
        Resize(colored, size);
        // The opacity is already in the color, so passing alpha here would apply it twice.
        draw(colored, 255);
    } else {
        draw(static_cast<YBitmap&>(*image), alpha);
    }
}
