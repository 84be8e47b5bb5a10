#pragma once

#include "gfx/ColorOperations.h"
#include "gfx/YBitmap.h"

// What the files of the rasteriser share.
namespace Raster {

// Brings a position from far outside closer, where it stays invisible. So distances keep to 32 bits and their
// products to 64.
inline int32_t Limit(int32_t position)
{
    constexpr int32_t kFarthest = (1 << 30) - 1;
    return std::clamp(position, -kFarthest, kFarthest);
}

inline YRect LimitRect(const YRect& rectangle)
{
    return {Limit(rectangle.left), Limit(rectangle.top), Limit(rectangle.right), Limit(rectangle.bottom)};
}

// One pixel of a shape, unless it is clipped.
template <YColorOp Op>
void DrawPixel(YBitmap& target, const YRect& area, YVector2DT<int> point, YColor color, uint8_t coverage)
{
    if (area.Contains(point)) {
        BlendPixel<Op>(target.GetRow(point.y)[point.x], color, coverage);
    }
}

} // namespace Raster

// Compiles templates over the colour operation where they are defined, so that their users need not.
#define FOR_EACH_COLOR_OP(INSTANTIATE)                                                                       \
    INSTANTIATE(YColorOp::Alphablend)                                                                        \
    INSTANTIATE(YColorOp::Modulate)                                                                          \
    INSTANTIATE(YColorOp::Copy)                                                                              \
    INSTANTIATE(YColorOp::Overlay)                                                                           \
    INSTANTIATE(YColorOp::Color)                                                                             \
    INSTANTIATE(YColorOp::Invert)                                                                            \
    INSTANTIATE(YColorOp::Add)                                                                               \
    INSTANTIATE(YColorOp::Subtract)                                                                          \
    INSTANTIATE(YColorOp::Lighten)                                                                           \
    INSTANTIATE(YColorOp::Darken)                                                                            \
    INSTANTIATE(YColorOp::Difference)                                                                        \
    INSTANTIATE(YColorOp::IncContrast)                                                                       \
    INSTANTIATE(YColorOp::DecContrast)                                                                       \
    INSTANTIATE(YColorOp::LightenByContrast)                                                                 \
    INSTANTIATE(YColorOp::DarkenByContrast)                                                                  \
    INSTANTIATE(YColorOp::AddAndOverflow)
