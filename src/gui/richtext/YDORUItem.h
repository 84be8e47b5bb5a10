#pragma once

#include "gfx/YRect.h"
#include "values/StyleIdentifiers.h"

#include <memory>

class YDORU;
class YDrawer;

// Stands for "as much room as you like". Markup can ask for any size, so products are taken in 64 bits, and
// they and all running sums are cut to this: what is left of 32 bits holds the few terms added in between.
inline constexpr int32_t kDORULargestLength = 1 << 24;

constexpr int32_t LimitLength(int64_t length)
{
    return static_cast<int32_t>(std::clamp<int64_t>(length, -kDORULargestLength, kDORULargestLength));
}

constexpr int32_t TakePercent(int32_t percent, int32_t length)
{
    return LimitLength(int64_t{percent} * length / 100);
}

// How far the middle of every filled background and bar is shaded.
inline constexpr int kDORUShade = 16;

// What one pass over a document works with.
struct YDORUContext {
    const YDORU& document;
    YDrawer& drawer;
    int32_t font; // these two for text that names none
    YColor color;
};

// A width or height as the markup gives it.
struct YDORUSize {
    enum class Mode : uint8_t { Pixels, Percent, Metric };

    bool IsPercent() const { return mode == Mode::Percent; }
    bool IsSet() const { return mode == Mode::Metric || value != 0; }
    bool IsFixed() const { return IsSet() && !IsPercent(); }

    // Of what is no percentage: the style's metric, or the pixels in its zoom.
    int32_t GetFixedWidth(YDrawer& drawer) const;
    int32_t GetFixedHeight(YDrawer& drawer) const;

    // What it makes of a natural length in this room. That is never less.
    int32_t StretchWidth(YDrawer& drawer, int32_t natural, int32_t room) const;
    int32_t StretchHeight(YDrawer& drawer, int32_t natural, int32_t room) const;

    Mode mode = Mode::Pixels;
    int32_t value = 0;
    YStdMetric metric{};
};

// What lies between the edge of a row or cell and its content.
struct YDORUFrame {
    int32_t GetInset() const { return padding + border; }
    YRect GetInside(const YRect& outer) const { return outer.ShrunkBy({GetInset(), GetInset()}); }

    int16_t padding = 0;
    int16_t border = 0;
    uint8_t borderAlpha = 255;
};

// One block of a rich text.
class YDORUItem {
public:
    virtual ~YDORUItem() = default;
    virtual std::unique_ptr<YDORUItem> Clone() const = 0;

    // Prepares painting in this room; returns the height that the item takes, and keeps it in `height`.
    virtual int32_t Layout(const YDORUContext& context, int32_t width, int32_t roomHeight) = 0;

    // The height needed at this width, and how much of the width is used.
    virtual YSize ComputeMinimalSize(const YDORUContext& context, int32_t width) = 0;
    virtual int32_t GetNarrowestWidth(const YDORUContext& context) = 0; // of its widest unbreakable part
    virtual int32_t GetHeight(const YDORUContext& context) const = 0; // with one line for each paragraph

    // After Layout, with the same width.
    virtual void Paint(const YDORUContext& context, const YRect& rectangle, bool inverted) const = 0;

    virtual bool IsActive() const { return false; } // whether anything in it can wrap

    int32_t height = 0;

    // The background; the first of them that is set counts.
    bool invert = false; // the text colour, under inverted content
    uint8_t fillAlpha = 0; // the text colour at this alpha
    YColor fillColor;

protected:
    // Returns whether the content is to be painted inverted.
    bool PaintBackground(
        const YDORUContext& context, YRect rectangle, bool inverted, const YDORUFrame& frame = {}) const;
};
