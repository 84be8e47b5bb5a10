/*
 * Keeps a coverage mask as tiles that hold a single value until a pixel differs, which saves
 * memory in even areas. SetSize makes all tiles uniform and SetCoverage splits one when needed,
 * while ReadFromStream builds the same tiles from stored data. BuildRuns lists the covered pixels
 * for drawing and has to be called again after changes. ToBitmap paints the mask in one colour.
 */
#include "gfx/YAlphaMask.h"

#include "gfx/ColorOperations.h"
#include "gfx/IconMasks.h"
#include "gfx/YBitmap.h"
#include "io/streams/YMemoryStream.h"

namespace {

constexpr uint32_t kLargestSide = 524272; // 32,767 tiles
constexpr char kTerminator[4] = {'M', 'A', 'S', 'K'};

// Read as raw bytes, so the order and sizes of the fields are those of the format.
struct MaskHeader {
    uint32_t width;
    uint32_t height;
    uint16_t tilesAcross; // this and the rest are not needed
    uint16_t tilesDown;
    uint32_t reserved[2];
};

enum class TileState : uint32_t { Uniform = 0, Detailed = 1 };

// Rounds up, so that a partly used tile counts: 17 pixels need 2 tiles, 0 need none.
int32_t CountTiles(int32_t pixels) { return (pixels + AlphaMaskTile::kSize - 1) / AlphaMaskTile::kSize; }

AlphaMaskTile ReadTile(YStream& stream)
{
    AlphaMaskTile tile;
    TileState state;
    ReadRequired(stream, &state, sizeof state);
    if (state == TileState::Uniform) {
        uint8_t value[4];
        ReadRequired(stream, value, sizeof value);
        tile.uniformCoverage = value[0];
    } else if (state == TileState::Detailed) {
        tile.block = std::make_unique<uint8_t[]>(AlphaMaskTile::kPixels);
        ReadRequired(stream, tile.block.get(), AlphaMaskTile::kPixels);
    } else {
        ThrowInvalidContents("Invalid sector state.");
    }
    return tile;
}

} // namespace

void YAlphaMask::SetSize(int32_t newWidth, int32_t newHeight)
{
    runs.reset();
    width = std::max(newWidth, 0);
    height = std::max(newHeight, 0);
    tilesAcross = CountTiles(width);
    // Without this, resize would keep the contents of the old tiles.
    tiles.clear();
    tiles.resize(static_cast<size_t>(tilesAcross) * CountTiles(height));
}

void YAlphaMask::SetCoverage(int32_t x, int32_t y, uint8_t value)
{
    AlphaMaskTile& tile = tiles[GetTileIndex(x, y)];
    if (!tile.block) {
        if (value == tile.uniformCoverage) {
            return;
        }
        tile.block = std::make_unique_for_overwrite<uint8_t[]>(AlphaMaskTile::kPixels);
        // The new block is uninitialized, and the other pixels must keep the value they shared.
        std::fill_n(tile.block.get(), AlphaMaskTile::kPixels, tile.uniformCoverage);
    }
    tile.block[AlphaMaskTile::GetIndex(x, y)] = value;
}

void YAlphaMask::BuildRuns()
{
    runs.emplace();
    for (int32_t y = 0; y < height; ++y) {
        for (int32_t x = 0; x < width; ++x) {
            if (GetCoverage(x, y) != 0) {
                const int32_t first = x;
                // Ends with x on the last covered pixel: the coverage 0 5 9 0 7 gives the runs 1
                // to 2 and 4 to 4.
                while (x + 1 < width && GetCoverage(x + 1, y) != 0) {
                    ++x;
                }
                runs->Add({y, first, x});
            }
        }
    }
}

void YAlphaMask::ToBitmap(YBitmap& bitmap, YColor color) const
{
    // A 32-bit bitmap of the same size keeps its pixels, and the colour is blended over them.
    bitmap.SetSize(GetSize(), YBitmapMemory::System);
    for (int32_t y = 0; y < bitmap.GetHeight(); ++y) {
        for (int32_t x = 0; x < width; ++x) {
            BlendPixel<YColorOp::Copy>(bitmap.GetRow(y)[x], color, GetCoverage(x, y));
        }
    }
}

void YAlphaMask::ReadFromStream(YStream& stream)
{
    // Emptied first and filled only after the terminator has matched, so an exception on the way
    // leaves an empty mask.
    SetSize(0, 0);
    MaskHeader header;
    ReadRequired(stream, &header, sizeof header);
    // Checked while unsigned, since the casts below could turn a huge value negative.
    if (header.width > kLargestSide || header.height > kLargestSide) {
        ThrowInvalidContents("");
    }
    const int32_t across = CountTiles(static_cast<int32_t>(header.width));
    const int64_t count = int64_t{across} * CountTiles(static_cast<int32_t>(header.height));
    if (count > INT32_MAX / int64_t{sizeof(AlphaMaskTile)}) {
        ThrowInvalidContents("");
    }
    // They grow with what is there, whatever size the header claims.
    std::vector<AlphaMaskTile> newTiles;
    for (int64_t i = 0; i < count; ++i) {
        newTiles.push_back(ReadTile(stream));
    }
    char terminator[sizeof kTerminator];
    ReadRequired(stream, terminator, sizeof terminator);
    if (!std::equal(terminator, std::end(terminator), kTerminator)) {
        ThrowInvalidContents("No alpha mask terminator found.");
    }
    width = static_cast<int32_t>(header.width);
    height = static_cast<int32_t>(header.height);
    tilesAcross = across;
    tiles = std::move(newTiles);
}

void YAlphaMask::LoadFromMemory(const void* data, int32_t size)
{
    YMemoryStream stream;
    stream.Attach(data, size);
    ReadFromStream(stream);
    // Bytes left after the first mask hold a second one, which is kept as an attachment.
    if (!stream.IsEnd()) {
        auto doubled = std::make_unique<YAlphaMask>();
        doubled->ReadFromStream(stream);
        attachments.Attach(kDoubledMaskTag, AttachmentSlot(std::move(doubled)));
    }
}
