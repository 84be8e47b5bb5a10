/*
 * Builds alpha mask streams byte by byte, loads them and checks coverage, tiles, runs and error
 * messages; other tests fill a mask pixel by pixel instead. A stream is a header of five 32-bit
 * numbers, then the tiles of 16 by 16 pixels, then four closing letters. The helpers append these
 * parts to one byte vector, so a test must call them in this order, and it provokes an error by
 * leaving a part out or spoiling it.
 */
#include "gfx/YAlphaMask.h"

#include "gfx/IconMasks.h"
#include "gfx/YBitmap.h"
#include "io/streams/YMemoryStream.h"
#include "tests/TextPrinting.h"
#include "tests/gfx/Pictures.h"

#include <vector>

namespace {

using Bytes = std::vector<uint8_t>;

void Append(Bytes& bytes, uint32_t value)
{
    // The lowest byte comes first, whatever the byte order of the machine.
    bytes.insert(bytes.end(),
        {static_cast<uint8_t>(value), static_cast<uint8_t>(value >> 8), static_cast<uint8_t>(value >> 16),
            static_cast<uint8_t>(value >> 24)});
}

Bytes MakeHeader(uint32_t width, uint32_t height)
{
    Bytes bytes;
    for (const uint32_t value : {width, height, 0u, 0u, 0u}) {
        Append(bytes, value);
    }
    return bytes;
}

void AppendTerminator(Bytes& bytes) { bytes.insert(bytes.end(), {'M', 'A', 'S', 'K'}); }

std::string LoadError(const Bytes& bytes)
{
    // A new mask each time, so that no earlier failure can influence the next load.
    YAlphaMask mask;
    return MessageOf([&] { mask.LoadFromMemory(bytes.data(), static_cast<int32_t>(bytes.size())); });
}

} // namespace

TEST(YAlphaMask, ReadsUniformAndDetailedTiles)
{
    // A width of 17 needs two tiles, the second of which holds a single used column. Its 256
    // values are stored in full all the same.
    Bytes bytes = MakeHeader(17, 2);
    Append(bytes, 0); // one value for the whole tile
    Append(bytes, 200);
    Append(bytes, 1);
    for (int i = 0; i < 256; ++i) {
        bytes.push_back(static_cast<uint8_t>(i));
    }
    AppendTerminator(bytes);

    YAlphaMask mask;
    mask.LoadFromMemory(bytes.data(), static_cast<int32_t>(bytes.size()));
    EXPECT_EQ(mask.GetSize(), (YVector2DT<int>{17, 2}));
    EXPECT_EQ(mask.GetCoverage(15, 1), 200);
    EXPECT_EQ(mask.GetTile(15, 1).block, nullptr);
    // Column 0 of row 1 in the second tile is value 1 * 16 + 0 = 16, so values are stored row by
    // row.
    EXPECT_EQ(mask.GetCoverage(16, 1), 16);
    EXPECT_EQ(mask.GetRuns(), nullptr);
}

TEST(YAlphaMask, OfAnIconBringsALargerOneForLargerSizes)
{
    Bytes bytes;
    // Two complete masks follow each other in one stream, the smaller one first.
    for (const uint32_t side : {8, 16}) {
        const Bytes header = MakeHeader(side, side);
        bytes.insert(bytes.end(), header.begin(), header.end());
        Append(bytes, 0);
        Append(bytes, 255);
        AppendTerminator(bytes);
    }
    YAlphaMask mask;
    mask.LoadFromMemory(bytes.data(), static_cast<int32_t>(bytes.size()));
    EXPECT_EQ(GetMaskForSize(mask, {8, 8}).GetWidth(), 8);
    // 8 would have to be enlarged for 12, so the mask of 16 is taken.
    EXPECT_EQ(GetMaskForSize(mask, {12, 12}).GetWidth(), 16);
}

TEST(YAlphaMask, RefusesDamagedStreams)
{
    Bytes empty = MakeHeader(0, 0);
    EXPECT_EQ(LoadError(empty), "Could not read required data from stream.");
    AppendTerminator(empty);
    EXPECT_EQ(LoadError(empty), "(nothing thrown)");
    // The header fills bytes 0 to 19, so this swaps the first and last letter of the terminator.
    std::swap(empty[20], empty[23]);
    EXPECT_EQ(LoadError(empty), "Invalid file contents. No alpha mask terminator found.");

    Bytes badTile = MakeHeader(1, 1);
    Append(badTile, 2);
    EXPECT_EQ(LoadError(badTile), "Invalid file contents. Invalid sector state.");

    // 524272 is 16 * 32767, and one pixel more would need 32768 tiles in a row.
    EXPECT_EQ(LoadError(MakeHeader(524273, 1)), "Invalid file contents. ");
    EXPECT_EQ(LoadError(MakeHeader(524272, 524272)), "Invalid file contents. ") << "too many tiles";
    // 6250 by 6250 tiles are still accepted, so loading gets as far as the first missing tile.
    EXPECT_EQ(LoadError(MakeHeader(100000, 100000)), "Could not read required data from stream.");
}

TEST(YAlphaMask, KeepsUniformTilesUntilAPixelDiffers)
{
    YAlphaMask mask;
    mask.SetSize(20, 20);
    // A new mask is 0 everywhere, so writing 0 again must not split the tile into pixels.
    mask.SetCoverage(3, 3, 0);
    EXPECT_EQ(mask.GetTile(3, 3).block, nullptr);
    mask.SetCoverage(17, 3, 1);
    EXPECT_EQ(mask.GetCoverage(17, 3), 1);
    EXPECT_EQ(mask.GetCoverage(18, 3), 0);
    EXPECT_EQ(mask.GetCoverage(1, 3), 0);
}

TEST(YAlphaMask, RunsHoldAllCoveredPixels)
{
    YAlphaMask mask;
    mask.SetSize(6, 2);
    for (const int x : {2, 3, 5}) {
        mask.SetCoverage(x, 1, 7);
    }
    mask.BuildRuns();
    const YArray<YCoverageRun>& runs = *mask.GetRuns();
    ASSERT_EQ(runs.GetCount(), 2);
    // Both ends of a run belong to it, and row 0, which has no coverage, gets none.
    EXPECT_EQ((std::vector{runs[0].row, runs[0].first, runs[0].last}), (std::vector{1, 2, 3}));
    EXPECT_EQ((std::vector{runs[1].row, runs[1].first, runs[1].last}), (std::vector{1, 5, 5}));
}

TEST(YAlphaMask, BecomesABitmapInOneColor)
{
    YAlphaMask mask;
    mask.SetSize(2, 1);
    mask.SetCoverage(1, 0, 100);
    YBitmap bitmap;
    mask.ToBitmap(bitmap, {1, 2, 3, 127});
    EXPECT_EQ(bitmap.GetPixels()[0], (YColor{1, 2, 3, 0}));
    // Coverage scales the alpha of the color: 100 * 127 / 255 is 49.8, rounded to 50.
    EXPECT_EQ(bitmap.GetPixels()[1], (YColor{1, 2, 3, 50}));
}
