#pragma once

#include "gfx/YBitmap.h"
#include "gfx/YDrawer.h"
#include "gui/style/NineParts.h"

#include <optional>

// A picture of a control, for rectangles of at least its minimal size.
struct YStyleImage {
    YSize minimalSize;
    YNineParts parts;
    mutable YBitmap bitmap; // a drawer keeps its prepared copy in it
};

// What is drawn over a state's picture, and how.
struct YDrawParams {
    YSize size; // that of the first picture, if there is one
    bool minimalSizeByCorners = false;
    int32_t cornerRadius = 0;
    YColorOp op = YColorOp::Alphablend;
    uint8_t imageAlpha = 255;
    YColor fill;
    YColor outline;
    YSize inset; // of fill and outline
    uint8_t gradient = 0; // of a square fill
};

// One visual state: the first picture that fits, then a fill and an outline.
struct YStateImages : YDrawParams {
    YSize GetFirstImageSize() const { return images.IsEmpty() ? YSize{} : size; }
    YSize GetNeededSize() const;

    YArray<YStyleImage> images;
};

// The look of one part of a control in all visual states.
struct YImageSet {
    enum State { Normal, Focused, Hot, FocusedHot, Clicked, ClickedHot, Disabled, kStateCount };

    const YStateImages& GetNormal() const { return *states[Normal]; }

    std::array<std::optional<YStateImages>, kStateCount> states = {
        YStateImages{}}; // the first is always there
    std::array<uint8_t, kStateCount> alphas{};
    YSize border;
    YPoint contentOffset;
};

// A state that the set lacks is drawn as the nearest one that it has, but with its own alpha.
void DrawImageSet(const YImageSet& set, YDrawer& drawer, const YRect& rectangle, YVisualState state);

// The picture keeps its size and stands in the middle.
void DrawImageSetAligned(const YImageSet& set, YDrawer& drawer, const YRect& rectangle, YVisualState state);

// The state keeps its own height and is cut at the rectangle's bottom.
void DrawImageSetTop(const YImageSet& set, YDrawer& drawer, const YRect& rectangle, YVisualState state);

// Shows only what lies in `shown`.
void DrawImageSetClipped(
    const YImageSet& set, YDrawer& drawer, const YRect& rectangle, const YRect& shown, YVisualState state);
