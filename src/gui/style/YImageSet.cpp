/*
 * Chooses the look of a control part for its visual state and paints it in layers: picture, then
 * fill, then outline. The public functions go through Choose, which settles the look and its
 * alpha, and differ in how they place the picture and what they clip.
 */
#include "gui/style/YImageSet.h"

#include "gfx/Shading.h"

namespace {

// Refers into the image set, which must live until the drawing is done.
struct ChosenState {
    const YStateImages& look;
    uint8_t alpha;
};

// The table runs from the most specific state to Normal, and disabled rules out the others. If a
// part is pressed and hot but its set has just Normal and Hot, the look is that of Hot, while the
// alpha is the one given for ClickedHot.
ChosenState Choose(const YImageSet& set, YVisualState state)
{
    using enum YImageSet::State;
    const bool on = state.enabled;
    const std::pair<YImageSet::State, bool> fitting[] = {
        {Disabled, !on},
        {ClickedHot, on && state.pressed && state.hot},
        {Clicked, on && state.pressed},
        {FocusedHot, on && state.focused && state.hot},
        {Focused, on && state.focused},
        {Hot, on && state.hot},
        {Normal, true},
    };
    const auto nearest = std::ranges::find_if(fitting, [](const auto& entry) { return entry.second; });
    const auto present = std::ranges::find_if(
        fitting, [&](const auto& entry) { return entry.second && set.states[entry.first]; });
    // Both searches end at Normal at the latest, as its entry is always true and its look always
    // present. That is why neither result is compared with the end.
    return {*set.states[present->first], set.alphas[nearest->first]};
}

// The first match wins, so larger minimal sizes must come first. With minima of 40x40 and 20x20, a
// 30x30 rectangle gets the second picture; in the reverse order the 40x40 one would never be used.
// Null means that only fill and outline are drawn.
const YStyleImage* FindFittingImage(const YStateImages& look, const YRect& rectangle)
{
    for (const YStyleImage& image : look.images) {
        if (image.minimalSize.x <= rectangle.GetWidth() && image.minimalSize.y <= rectangle.GetHeight()) {
            return &image;
        }
    }
    return nullptr;
}

uint8_t GetImageOpacity(const ChosenState& chosen)
{
    return ScaleAlpha({.alpha = chosen.look.imageAlpha}, chosen.alpha).alpha;
}

void DrawFillAndOutline(const ChosenState& chosen, YDrawer& drawer, const YRect& rectangle, uint8_t gradient)
{
    // The inset may have used up a small rectangle.
    if (rectangle.IsEmpty()) {
        return;
    }
    const YStateImages& look = chosen.look;
    const bool isRound = look.cornerRadius > 0;
    if (look.fill.alpha != 0) {
        const YColor fill = ScaleAlpha(look.fill, chosen.alpha);
        if (isRound) {
            // Rounded fills are flat, whatever the gradient says.
            drawer.FillRoundRectangle(rectangle, look.cornerRadius, fill, look.op);
        } else if (gradient != 0) {
            FillShaded(drawer, rectangle, fill, gradient, look.op);
        } else {
            drawer.FillRectangle(rectangle, fill, look.op);
        }
    }
    if (look.outline.alpha != 0) {
        const YColor outline = ScaleAlpha(look.outline, chosen.alpha);
        if (isRound) {
            drawer.RoundRectangle(rectangle, look.cornerRadius, outline, look.op);
        } else {
            drawer.Rectangle(rectangle, outline, look.op);
        }
    }
}

void DrawStateImages(const ChosenState& chosen, YDrawer& drawer, const YRect& rectangle)
{
    const YStateImages& look = chosen.look;
    if (const YStyleImage* const image = FindFittingImage(look, rectangle)) {
        DrawBitmapNinePart(drawer, rectangle, image->bitmap, image->bitmap.GetBounds(), image->parts,
            GetImageOpacity(chosen), look.op);
    }
    // The inset narrows only fill and outline; the picture above took the whole rectangle.
    DrawFillAndOutline(chosen, drawer, rectangle.ShrunkBy(look.inset), look.gradient);
}

} // namespace

YSize YStateImages::GetNeededSize() const
{
    if (images.IsEmpty()) {
        return size;
    }
    if (!minimalSizeByCorners) {
        // In a list that runs from large to small, the last picture is the one that asks for
        // least.
        return images[images.GetCount() - 1].bitmap.GetSize();
    }
    YSize needed;
    for (const YStyleImage& image : images) {
        needed = Larger(needed, image.minimalSize);
    }
    return needed;
}

void DrawImageSet(const YImageSet& set, YDrawer& drawer, const YRect& rectangle, YVisualState state)
{
    DrawStateImages(Choose(set, state), drawer, rectangle);
}

// Uses neither the nine parts, as the picture isn't stretched, nor the inset and gradient of the
// state.
void DrawImageSetAligned(const YImageSet& set, YDrawer& drawer, const YRect& rectangle, YVisualState state)
{
    const ChosenState chosen = Choose(set, state);
    if (const YStyleImage* const image = FindFittingImage(chosen.look, rectangle)) {
        drawer.AlignedBlt(
            rectangle, image->bitmap, image->bitmap.GetBounds(), {}, GetImageOpacity(chosen), chosen.look.op);
    }
    DrawFillAndOutline(chosen, drawer, rectangle, 0);
}

void DrawImageSetTop(const YImageSet& set, YDrawer& drawer, const YRect& rectangle, YVisualState state)
{
    YRect whole = rectangle;
    // The bottom edge belongs to the rectangle, hence the -1: a look 20 high at top 10 ends at 29.
    whole.bottom = rectangle.top + Choose(set, state).look.size.y - 1;
    DrawImageSetClipped(set, drawer, whole, rectangle, state);
}

void DrawImageSetClipped(
    const YImageSet& set, YDrawer& drawer, const YRect& rectangle, const YRect& shown, YVisualState state)
{
    // Cutting with the drawer's present clip keeps this from painting where the caller had already
    // excluded it.
    const YRect clip = shown.ClippedTo(drawer.GetClipRect());
    if (!clip.IsEmpty()) {
        // Must come before SetClipRect, since it is the old clip that has to be put back at the
        // end of the block.
        const RestoreDrawerClip restore(drawer);
        drawer.SetClipRect(clip);
        DrawImageSet(set, drawer, rectangle, state);
    }
}
