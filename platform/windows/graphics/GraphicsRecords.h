#pragma once

#include "windows/graphics/Graphics.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <memory>
#include <optional>
#include <vector>

// What the handles of Graphics.h point at.

inline constexpr uint32_t kOpaquePixel = 0xFF000000;

struct GraphicsObject {
    virtual ~GraphicsObject() = default;

    // Takes the place of the context's object of the same kind and returns that. Regions are not selected.
    virtual GraphicsObject* SelectInto(DeviceContext&) { return nullptr; }

    bool isStock = false; // survives DeleteObject
};

// 8-bit rows are padded to whole words.
constexpr size_t RowBytes(int width, int bitsPerPixel)
{
    return bitsPerPixel == 32 ? size_t{4} * width : (width + size_t{3}) & ~size_t{3};
}

struct FreeMemory {
    void operator()(void* memory) const { std::free(memory); }
};

// Top row first. 8-bit bitmaps are only read by GetDIBits; to drawing functions they have no pixels.
struct BitmapObject : GraphicsObject {
    GraphicsObject* SelectInto(DeviceContext& context) override;

    size_t GetRowBytes() const { return RowBytes(width, bitsPerPixel); }
    uint8_t* GetBytes(int y) const { return static_cast<uint8_t*>(bits.get()) + y * GetRowBytes(); }
    uint32_t* GetRow(int y) const
    {
        return static_cast<uint32_t*>(bits.get()) + static_cast<size_t>(y) * width;
    }
    bool CanDraw() const { return bitsPerPixel == 32; }

    int width = 0;
    int height = 0;
    int bitsPerPixel = 32;
    std::unique_ptr<void, FreeMemory> bits;
    std::vector<RGBQUAD> colors; // 256 of an 8-bit bitmap
};

// Black. Null when memory is short; `colors` are those of 8 bits.
std::unique_ptr<BitmapObject> CreateBitmapObject(
    int width, int height, int bitsPerPixel, const RGBQUAD* colors);

struct Icon {
    ICONINFO info;
    std::unique_ptr<BitmapObject> mask;
    std::unique_ptr<BitmapObject> color;
    uint64_t serial; // tells it from an earlier one at the same address
};

struct PenObject : GraphicsObject {
    explicit PenObject(uint32_t pixel)
        : pixel(pixel)
    {
    }
    GraphicsObject* SelectInto(DeviceContext& context) override;

    uint32_t pixel;
};

struct BrushObject : GraphicsObject {
    explicit BrushObject(std::optional<uint32_t> pixel)
        : pixel(pixel)
    {
    }
    GraphicsObject* SelectInto(DeviceContext& context) override;

    std::optional<uint32_t> pixel; // none: does not fill
};

// A set of pixels. Each entry holds from its row on, up to the next one: the columns at which the row enters
// and leaves the region, in turn.
struct RegionObject : GraphicsObject {
    using Edges = std::vector<int>;

    const Edges& GetEdges(int y) const;

    std::map<int, Edges> rows;
};

struct DeviceContext {
    DeviceContext();
    virtual ~DeviceContext() = default;

    BitmapObject* bitmap;
    PenObject* pen;
    BrushObject* brush;
    std::optional<RegionObject> clip;
};

// Calls action(y, first, end) for each stretch of pixels of the area that may be drawn on.
template <typename Action>
void ForEachSpan(const DeviceContext& context, int64_t left, int64_t top, int64_t right, int64_t bottom,
    const Action& action)
{
    const BitmapObject& bitmap = *context.bitmap;
    if (!bitmap.CanDraw()) {
        return;
    }
    const int areaLeft = static_cast<int>(std::clamp<int64_t>(left, 0, bitmap.width));
    const int areaRight = static_cast<int>(std::clamp<int64_t>(right, 0, bitmap.width));
    const int areaTop = static_cast<int>(std::clamp<int64_t>(top, 0, bitmap.height));
    const int areaBottom = static_cast<int>(std::clamp<int64_t>(bottom, 0, bitmap.height));
    if (areaLeft >= areaRight) {
        return;
    }
    for (int y = areaTop; y < areaBottom; ++y) {
        if (!context.clip) {
            action(y, areaLeft, areaRight);
            continue;
        }
        const RegionObject::Edges& edges = context.clip->GetEdges(y);
        for (size_t i = 0; i < edges.size(); i += 2) {
            const int first = std::max(areaLeft, edges[i]);
            const int end = std::min(areaRight, edges[i + 1]);
            if (first < end) {
                action(y, first, end);
            }
        }
    }
}
