#pragma once

#include "core/YColor.h"
#include "core/containers/YArray.h"
#include "gfx/YBaseBitmap.h"

#include <optional>
#include <vector>

class YBitmap;
class YStream;

// 16 x 16 pixels of a mask: one value for all of them until a pixel differs.
struct AlphaMaskTile {
    static constexpr int32_t kSize = 16;
    static constexpr int32_t kPixels = kSize * kSize;

    // By the pixel's position in the mask.
    static int32_t GetIndex(int32_t x, int32_t y) { return y % kSize * kSize + x % kSize; }
    uint8_t GetCoverage(int32_t x, int32_t y) const
    {
        return block ? block[GetIndex(x, y)] : uniformCoverage;
    }

    uint8_t uniformCoverage = 0;
    std::unique_ptr<uint8_t[]> block; // row by row
};

// Neighbouring pixels of one row that are covered, up to the uncovered ones on both sides.
struct YCoverageRun {
    int32_t row;
    int32_t first;
    int32_t last;
};

// An image of coverage without a colour, 0 to 255 for each pixel: glyphs, icons and labels, shapes of
// windows.
class YAlphaMask : public YBaseBitmap {
public:
    YAlphaMask() = default;

    void SetSize(int32_t newWidth, int32_t newHeight); // covers nothing

    // The pixel must lie inside the mask.
    uint8_t GetCoverage(int32_t x, int32_t y) const { return GetTile(x, y).GetCoverage(x, y); }
    void SetCoverage(int32_t x, int32_t y, uint8_t value);
    const AlphaMaskTile& GetTile(int32_t x, int32_t y) const { return tiles[GetTileIndex(x, y)]; }

    // All covered pixels, row by row and from left to right, so that drawing can skip the others. Null until
    // they are built; they do not follow later changes.
    void BuildRuns();
    const YArray<YCoverageRun>* GetRuns() const { return runs ? &*runs : nullptr; }

    void ToBitmap(YBitmap& bitmap, YColor color) const;

    // The format of the built-in icons and labels, which ends in "MASK". A failure leaves an empty mask.
    void ReadFromStream(YStream& stream);
    void LoadFromMemory(const void* data, int32_t size);

private:
    size_t GetTileIndex(int32_t x, int32_t y) const
    {
        return static_cast<size_t>(y / AlphaMaskTile::kSize) * tilesAcross + x / AlphaMaskTile::kSize;
    }

    std::vector<AlphaMaskTile> tiles; // row by row
    int32_t tilesAcross = 0;
    std::optional<YArray<YCoverageRun>> runs;
};
