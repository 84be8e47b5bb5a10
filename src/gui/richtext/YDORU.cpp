/*
 * Passes the work on a rich text to its root container: SetText lets the parser fill it, and
 * measuring and drawing hand it a context made anew for each call. Draw lays out before it paints,
 * because painting uses the heights that layout stores in the items.
 */
#include "gui/richtext/YDORU.h"

#include "gfx/YDrawer.h"
#include "gui/richtext/YDORUParser.h"

void YDORU::SetText(const YString& markup)
{
    YMLParserState state(markup);
    // `singleLine` is handed over here, so it must be set before the call.
    YDORUParser(root, singleLine).Parse(state);
}

// A key added twice keeps both entries, and FindImage returns the first.
void YDORU::AddImage(uint32_t key, YDORUPicture picture) { images.push_back({key, picture}); }

YBitmap* YDORU::FindImage(uint32_t key, YDrawer& drawer) const
{
    const auto slot = std::ranges::find(images, key, &ImageSlot::key);
    return slot == images.end() ? nullptr : GetPictureBitmap(slot->picture, drawer);
}

int32_t YDORU::GetHeight(YDrawer& drawer, int32_t font) { return root.GetHeight(MakeContext(drawer, font)); }

int32_t YDORU::GetNarrowestWidth(YDrawer& drawer, int32_t font)
{
    return root.GetNarrowestWidth(MakeContext(drawer, font));
}

int32_t YDORU::GetWidthForHeight(YDrawer& drawer, int32_t height, int32_t font)
{
    const YDORUContext context = MakeContext(drawer, font);
    int32_t narrow = root.GetNarrowestWidth(context);
    int32_t wide = root.ComputeMinimalSize(context, kDORULargestLength).x;
    while (wide - narrow > 1) {
        // Halves the range until its ends are neighbours; a width that makes the text too high
        // becomes the lower end. From 40 and 200, with a fit from 130 on, it tries 120, 160, 140
        // and so on and ends at 130.
        const int32_t middle = (narrow + wide) / 2;
        (root.ComputeMinimalSize(context, middle).y > height ? narrow : wide) = middle;
    }
    return wide;
}

YSize YDORU::GetHeightForWidth(YDrawer& drawer, int32_t width, int32_t font)
{
    return root.ComputeMinimalSize(MakeContext(drawer, font), LimitLength(width));
}

void YDORU::Draw(YDrawer& drawer, const YRect& rectangle, bool inverted, int32_t font, YColor color)
{
    const YDORUContext context = MakeContext(drawer, font, color);
    // Limited edges keep the width and height taken from them within 32 bits.
    const YRect box{LimitLength(rectangle.left), LimitLength(rectangle.top), LimitLength(rectangle.right),
        LimitLength(rectangle.bottom)};
    root.Layout(context, box.GetWidth(), box.GetHeight());
    root.Paint(context, box, inverted);
}

YDORUContext YDORU::MakeContext(YDrawer& drawer, int32_t font, YColor color) const
{
    return {*this, drawer, std::max(font, 0), color.alpha != 0 ? color : drawer.GetColor(YStdColor::Text)};
}

YString EscapeMarkup(const YString& text)
{
    YString escaped;
    for (int i = 0; i < text.GetLength(); ++i) {
        // Looks at the source text alone, so the ampersands put in below are not escaped again.
        const YEntity* const entity = std::ranges::find(kEntities, text[i], &YEntity::unit);
        if (entity == std::end(kEntities)) {
            escaped.Append(text[i]);
        } else {
            escaped.Append(u'&').Append(entity->name).Append(u';');
        }
    }
    return escaped;
}
