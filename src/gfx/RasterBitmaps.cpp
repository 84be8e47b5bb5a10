/*
 * Draws bitmaps, patterns, alpha masks and stretched bitmaps into a target, one instance for each
 * operation that FOR_EACH_COLOR_OP lists. The functions first reduce the destination to what is
 * visible and then blend it row by row. The three stretching functions share DrawStretched and
 * differ only in how they make the axes for columns and rows. A SourceAxis says which destination
 * pixels are drawn and where each lies in the source, and PositionBetween turns that place into
 * two neighbours and a weight.
 */
#include "gfx/Raster.h"
#include "gfx/RasterParts.h"
#include "gfx/YAlphaMask.h"

namespace {

template <YColorOp Op> void BlendRow(YColor* target, const YColor* source, int32_t count, uint8_t opacity)
{
    for (int32_t i = 0; i < count; ++i) {
        BlendSourcePixel<Op>(target[i], source[i], opacity);
    }
}

template <YColorOp Op>
void BlendMaskRow(
    YColor* target, const YAlphaMask& mask, int32_t row, int32_t first, int32_t last, YColor color)
{
    while (first <= last) {
        const AlphaMaskTile& tile = mask.GetTile(first, row);
        // The last column of this tile, or of the row if that comes sooner. Filling the low bits
        // needs a kSize that is a power of two: with 16, a first of 5 would give 15.
        const int32_t end = std::min(first | (AlphaMaskTile::kSize - 1), last);
        for (; first <= end; ++first) {
            BlendPixel<Op>(*target++, color, tile.GetCoverage(first, row));
        }
    }
}

// A position between two neighbouring pixels of a source.
struct PositionBetween {
    // The size must be at least 1. Keeping first at size - 2 or below lets the last pixel be
    // reached by weight: in a size of 4, position 3 gives the pixels 2 and 3 with weight 255, and
    // 1.5 gives 1 and 2 with 127. A size of 1 gives pixel 0 twice.
    PositionBetween(float position, int32_t size)
    {
        position = std::clamp(position, 0.0f, static_cast<float>(size - 1));
        first = std::min(static_cast<int32_t>(position), std::max(size - 2, 0));
        second = std::min(first + 1, size - 1);
        weight = static_cast<uint8_t>((position - static_cast<float>(first)) * 255);
    }

    int32_t first;
    int32_t second;
    uint8_t weight; // of the second
};

YColor SampleRow(const YColor* row, const PositionBetween& column)
{
    // The two are equal only in a source one pixel wide. Mixing a pixel with itself would darken
    // it, 255 to 254.
    return column.first == column.second ? row[column.first]
                                         : MixChannels(row[column.first], row[column.second], column.weight);
}

// Both ends belong to it, and a last below first means empty.
struct Extent {
    int32_t first;
    int32_t last;
};

// One direction of a stretched bitmap: which destination pixels are drawn, and what each shows of the source.
class SourceAxis {
public:
    // The first and the last pixel of the destination show the first and the last one of the source.
    static SourceAxis Scale(const Extent& destination, const Extent& clip, const Extent& source, int32_t size)
    {
        const int64_t length = int64_t{destination.last} - destination.first;
        float start = static_cast<float>(source.first);
        float end = static_cast<float>(source.last);
        // Counted between first and last pixels: a destination of 0 to 9 over a source of 0 to 3
        // has the step 1/3, so pixel 9 shows 3. A single destination pixel shows the first of the
        // source.
        const float step = length == 0 ? 0 : (end - start) / static_cast<float>(length);
        const float pixelsPerStep = step == 0 ? 0 : 1 / step;

        int64_t first = destination.first;
        int64_t last = destination.last;
        // The start moves along with the cut, or the picture would slide to the edge of the clip
        // rectangle.
        if (first < clip.first) {
            start += static_cast<float>(clip.first - first) * step;
            first = clip.first;
        }
        // Leaves out destination pixels that lie before the source. A start of -2 with a step of
        // 0.5 moves first on by 4.
        if (start < 0) {
            first -= static_cast<int64_t>(pixelsPerStep * start);
            start = 0;
        }
        if (last > clip.last) {
            end -= static_cast<float>(last - clip.last) * step;
            last = clip.last;
        }
        // Ends at the last pixel of the source: with size 4, start 0 and step 0.5, that is 6
        // pixels after first.
        if (end >= static_cast<float>(size)) {
            const float rest = static_cast<float>(size - 1) - start;
            last = std::min(last, first + static_cast<int64_t>(rest * pixelsPerStep));
        }
        SourceAxis axis;
        // Otherwise the range stays empty, as when the wanted part lies wholly outside the source,
        // and the loops in DrawStretched do not run.
        if (first <= last && start < static_cast<float>(size)) {
            axis.drawn = {static_cast<int32_t>(first), static_cast<int32_t>(last)};
        }
        // Belongs to the first drawn pixel, not to the destination's first, and GetSourcePosition
        // counts from there.
        axis.start = start;
        axis.step = step;
        return axis;
    }

    // Repeats the source from the destination's first pixel on, whether that is visible or not.
    static SourceAxis Repeat(
        const Extent& destination, const Extent& clip, const Extent& source, int32_t size)
    {
        const int32_t first = std::max(source.first, 0);
        SourceAxis axis;
        // Only the part inside the source repeats: -2 to 5 in a size of 4 gives a period of 4. A
        // part wholly outside gives 0 or less, draws nothing and never reaches the remainder in
        // GetSourcePosition.
        axis.period = std::min(source.last, size - 1) - first + 1;
        if (axis.period > 0) {
            axis.drawn = {std::max(destination.first, clip.first), std::min(destination.last, clip.last)};
        }
        axis.start = static_cast<float>(first);
        axis.anchor = destination.first;
        return axis;
    }

    const Extent& GetDrawn() const { return drawn; }
    float GetSourcePosition(int32_t position) const
    {
        // Only Repeat sets a period. Its positions are whole numbers, so neighbours do not mix:
        // position 12 with anchor 5 and period 4 lies 3 after the start. Scale multiplies anew for
        // each pixel, so rounding errors do not add up.
        return period > 0 ? start + static_cast<float>((int64_t{position} - anchor) % period)
                          : static_cast<float>(position - drawn.first) * step + start;
    }

private:
    Extent drawn{0, -1};
    float start = 0;
    float step = 0;
    int32_t period = 0;
    int32_t anchor = 0;
};

using MakeAxis = SourceAxis(const Extent&, const Extent&, const Extent&, int32_t);

template <YColorOp Op>
void DrawStretched(YBitmap& target, const YRect& destination, const YBitmap& source, const YRect& sourceRect,
    uint8_t opacity, MakeAxis& makeColumns, MakeAxis& makeRows)
{
    const YRect area = target.GetDrawingArea();
    if (destination.IsEmpty() || sourceRect.IsEmpty() || source.GetWidth() < 1) {
        return;
    }
    const SourceAxis columns = makeColumns({destination.left, destination.right}, {area.left, area.right},
        {sourceRect.left, sourceRect.right}, source.GetWidth());
    const SourceAxis rows = makeRows({destination.top, destination.bottom}, {area.top, area.bottom},
        {sourceRect.top, sourceRect.bottom}, source.GetHeight());

    const YSourcePixels pixels(source);
    for (int32_t y = rows.GetDrawn().first; y <= rows.GetDrawn().last; ++y) {
        const PositionBetween row(rows.GetSourcePosition(y), source.GetHeight());
        const YColor* const upper = pixels.GetRow(row.first);
        const YColor* const lower = pixels.GetRow(row.second);
        YColor* const targetRow = target.GetRow(y);
        for (int32_t x = columns.GetDrawn().first; x <= columns.GetDrawn().last; ++x) {
            const PositionBetween column(columns.GetSourcePosition(x), source.GetWidth());
            // Mixes along both rows first and then between them. The alpha is mixed too and then
            // weighs the blending.
            const YColor sample = MixChannels(SampleRow(upper, column), SampleRow(lower, column), row.weight);
            BlendSourcePixel<Op>(targetRow[x], sample, opacity);
        }
    }
}

} // namespace

namespace Raster {

template <YColorOp Op>
void DrawPattern(
    YBitmap& target, const YRect& destination, const YBitmap& source, const YRect& tile, uint8_t opacity)
{
    const YRect visible = destination.ClippedTo(target.GetDrawingArea());
    // A tile that reaches beyond the source draws nothing at all, while SourceAxis::Repeat cuts
    // it.
    if (visible.IsEmpty() || tile.IsEmpty() || tile.ClippedTo(source.GetBounds()) != tile) {
        return;
    }
    const auto phase = [](int32_t position, int32_t start, int32_t period) {
        return static_cast<int32_t>((int64_t{position} - start) % period);
    };
    const YSourcePixels pixels(source);
    for (int32_t y = visible.top; y <= visible.bottom; ++y) {
        const YColor* const row = pixels.GetRow(tile.top + phase(y, destination.top, tile.GetHeight()));
        // Counting from the destination's edge keeps the pattern in place when its left part is
        // clipped. With left 10, visible from 25 and a tile 8 wide, it starts in column 7, so the
        // first run is one pixel long and the next ones start at column 0.
        int32_t column = phase(visible.left, destination.left, tile.GetWidth());
        for (int32_t x = visible.left; x <= visible.right;) {
            const int32_t count = std::min(tile.GetWidth() - column, visible.right - x + 1);
            BlendRow<Op>(target.GetRow(y) + x, row + tile.left + column, count, opacity);
            x += count;
            column = 0;
        }
    }
}

template <YColorOp Op>
void DrawBitmap(YBitmap& target, YRect destination, const YBitmap& source, YVector2DT<int> sourcePosition,
    uint8_t opacity)
{
    // Both are copies of the caller's values, so they can be changed here.
    ClipToSource(destination, sourcePosition, target.GetDrawingArea(), source.GetSize());
    if (destination.IsEmpty()) {
        return;
    }
    const YSourcePixels pixels(source);
    for (int32_t y = destination.top; y <= destination.bottom; ++y) {
        BlendRow<Op>(target.GetRow(y) + destination.left,
            pixels.GetRow(sourcePosition.y + y - destination.top) + sourcePosition.x, destination.GetWidth(),
            opacity);
    }
}

template <YColorOp Op>
void DrawAlphaMask(
    YBitmap& target, YRect destination, const YAlphaMask& mask, YVector2DT<int> maskPosition, YColor color)
{
    ClipToSource(destination, maskPosition, target.GetDrawingArea(), mask.GetSize());
    if (destination.IsEmpty()) {
        return;
    }
    // The visible part in the mask's coordinates, which rows and columns below use. drawRow
    // converts back: with a destination top of 40 and a part top of 3, row 5 lands in target row
    // 42.
    const YRect part = destination.MovedTo(maskPosition);
    const auto drawRow = [&](int32_t row, int32_t first, int32_t last) {
        YColor* const pixels = target.GetRow(destination.top + row - part.top) + destination.left;
        BlendMaskRow<Op>(pixels + first - part.left, mask, row, first, last, color);
    };
    // With runs, only the pixels they list are blended. Without them, every pixel of the part is,
    // even at coverage 0.
    if (const YArray<YCoverageRun>* const runs = mask.GetRuns()) {
        for (const YCoverageRun& run : *runs) {
            // Stopping here relies on runs in ascending order of rows.
            if (run.row > part.bottom) {
                break;
            }
            if (run.row >= part.top) {
                // A run beside the visible part ends up with its first beyond its last, and
                // BlendMaskRow then draws nothing.
                drawRow(run.row, std::max(run.first, part.left), std::min(run.last, part.right));
            }
        }
    } else {
        for (int32_t row = part.top; row <= part.bottom; ++row) {
            drawRow(row, part.left, part.right);
        }
    }
}

template <YColorOp Op>
void DrawBitmapStretched(YBitmap& target, const YRect& destination, const YBitmap& source,
    const YRect& sourceRect, uint8_t opacity)
{
    DrawStretched<Op>(target, destination, source, sourceRect, opacity, SourceAxis::Scale, SourceAxis::Scale);
}

template <YColorOp Op>
void DrawBitmapStretchedH(YBitmap& target, const YRect& destination, const YBitmap& source,
    const YRect& sourceRect, uint8_t opacity)
{
    DrawStretched<Op>(
        target, destination, source, sourceRect, opacity, SourceAxis::Scale, SourceAxis::Repeat);
}

template <YColorOp Op>
void DrawBitmapStretchedV(YBitmap& target, const YRect& destination, const YBitmap& source,
    const YRect& sourceRect, uint8_t opacity)
{
    DrawStretched<Op>(
        target, destination, source, sourceRect, opacity, SourceAxis::Repeat, SourceAxis::Scale);
}

// The templates are defined only here, so callers that include Raster.h link to these instances. A
// new function needs its line in this list.
#define INSTANTIATE(Op)                                                                                      \
    template void DrawPattern<Op>(YBitmap&, const YRect&, const YBitmap&, const YRect&, uint8_t);            \
    template void DrawBitmap<Op>(YBitmap&, YRect, const YBitmap&, YVector2DT<int>, uint8_t);                 \
    template void DrawAlphaMask<Op>(YBitmap&, YRect, const YAlphaMask&, YVector2DT<int>, YColor);            \
    template void DrawBitmapStretched<Op>(YBitmap&, const YRect&, const YBitmap&, const YRect&, uint8_t);    \
    template void DrawBitmapStretchedH<Op>(YBitmap&, const YRect&, const YBitmap&, const YRect&, uint8_t);   \
    template void DrawBitmapStretchedV<Op>(YBitmap&, const YRect&, const YBitmap&, const YRect&, uint8_t);
FOR_EACH_COLOR_OP(INSTANTIATE)

} // namespace Raster
