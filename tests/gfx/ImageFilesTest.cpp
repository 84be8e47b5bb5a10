/*
 * Checks how TGA and PNG files are read, how PNG files are written, and which messages come with
 * damaged input. The test files are built in memory: Tga lays out a header and its data by hand,
 * and MakePng lets libpng write them. The local LoadTga and LoadPng wrap the bytes in a stream and
 * give the message of what was thrown, or kNothingThrown. GetColors then makes bitmaps with and
 * without a palette comparable. Expected colours are in the order blue, green, red, alpha.
 */
#include "gfx/ImageFiles.h"

#include "io/module/Module.h"
#include "io/streams/YMemoryStream.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"
#include "tests/gfx/Pictures.h"

#include <png.h>
#include <zlib.h>

#include <vector>

namespace {

using Bytes = std::vector<uint8_t>;

constexpr uint8_t kTopFirst = 0x20;

// The defaults describe an uncompressed picture of 2 x 2 pixels with 24 bits each, top row first,
// so a test names only what differs. data holds everything after the header: first the text, then
// the colour map, then the pixels.
struct Tga {
    uint8_t type = 2;
    uint8_t bits = 24;
    uint8_t descriptor = kTopFirst;
    int16_t width = 2;
    int16_t height = 2;
    uint8_t idLength = 0;
    uint16_t colorCount = 0; // 0: no colour map
    uint8_t colorBits = 0;
    Bytes data{};

    Bytes GetFile() const
    {
        const auto low = [](int value) { return static_cast<uint8_t>(value); };
        // The 18 bytes of a TGA header, with numbers of two bytes in little-endian order. The
        // second byte says whether there is a colour map; the zeros are the map's first index and
        // the picture's origin.
        Bytes file{idLength, low(colorCount > 0), type, 0, 0, low(colorCount), low(colorCount >> 8),
            colorBits, 0, 0, 0, 0, low(width), low(width >> 8), low(height), low(height >> 8), bits,
            descriptor};
        file.insert(file.end(), data.begin(), data.end());
        return file;
    }
};

std::string LoadTga(YBitmap& bitmap, const Bytes& file)
{
    YMemoryStream stream;
    stream.Attach(file.data(), static_cast<int32_t>(file.size()));
    return MessageOf([&] { LoadTga(bitmap, stream, YBitmapMemory::Plain); });
}

// A file of any kind that libpng writes. Palettes are blue and half transparent red.
Bytes MakePng(int colorType, int bits, int interlace, int width, int height, Bytes data)
{
    Bytes file;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    // libpng calls this through a plain function pointer, so it cannot capture the vector and gets
    // it back from the io pointer.
    const auto write = [](png_structp png, png_bytep bytes, size_t count) {
        auto& file = *static_cast<Bytes*>(png_get_io_ptr(png));
        file.insert(file.end(), bytes, bytes + count);
    };
    png_set_write_fn(png, &file, write, nullptr);
    png_set_IHDR(png, info, width, height, bits, colorType, interlace, PNG_COMPRESSION_TYPE_DEFAULT,
        PNG_FILTER_TYPE_DEFAULT);
    if (colorType == PNG_COLOR_TYPE_PALETTE) {
        const png_color colors[] = {{0, 0, 255}, {255, 0, 0}, {1, 2, 3}};
        // Two values for three colours: by the PNG standard the entries without one, here {1, 2,
        // 3}, are opaque.
        const png_byte alphas[] = {255, 128};
        png_set_PLTE(png, info, colors, 3);
        png_set_tRNS(png, info, alphas, 2, nullptr);
    }
    std::vector<png_bytep> rows;
    for (int y = 0; y < height; ++y) {
        // Rows are equal shares of the data, so its size must be a multiple of the height. The
        // pointers lead into data, which has to stay unchanged until png_write_png is done.
        rows.push_back(data.data() + y * data.size() / height);
    }
    png_set_rows(png, info, rows.data());
    png_write_png(png, info, PNG_TRANSFORM_IDENTITY, nullptr);
    png_destroy_write_struct(&png, &info);
    return file;
}

std::string LoadPng(YBitmap& bitmap, const Bytes& file)
{
    YMemoryStream stream;
    stream.Attach(file.data(), static_cast<int32_t>(file.size()));
    return MessageOf([&] { LoadPng(bitmap, stream); });
}

// All pixels as one list, row after row. YSourcePixels looks up the palette where there is one.
std::vector<YColor> GetColors(const YBitmap& bitmap)
{
    std::vector<YColor> colors;
    const YSourcePixels pixels(bitmap);
    for (int y = 0; y < bitmap.GetHeight(); ++y) {
        colors.insert(colors.end(), pixels.GetRow(y), pixels.GetRow(y) + bitmap.GetWidth());
    }
    return colors;
}

constexpr char kNothingThrown[] = "(nothing thrown)";

} // namespace

TEST(TgaFiles, ReadEveryKind)
{
    const std::vector<YColor> greys{{1, 1, 1, 255}, {2, 2, 2, 255}, {3, 3, 3, 255}, {4, 4, 4, 255}};
    // With 16 bits, each colour has 5 bits, so 31 becomes 248, and the top bit gives an alpha of
    // 128 or 0. In packed data 0x80 starts a run of one pixel and 0x01 announces two single
    // values. For "colour map, runs", 0x82 repeats index 0 three times, over the end of the bottom
    // row, and 0x00 brings one index of 7. That is outside the map and becomes {0, 0, 0, 0}, at
    // the right of the top row. Missing indexes count as 0.
    const struct {
        const char* name;
        Tga file;
        std::vector<YColor> expected;
    } kCases[] = {
        {"grey", {.bits = 8, .data = {1, 2, 3, 4}}, greys},
        {"bottom row first", {.bits = 8, .descriptor = 0, .data = {3, 4, 1, 2}}, greys},
        {"with text before it", {.bits = 8, .idLength = 3, .data = {'a', 'b', 'c', 1, 2, 3, 4}}, greys},
        {"16 bits", {.bits = 16, .height = 1, .data = {0xFF, 0x7F, 0x1F, 0x80}},
            {{248, 248, 248, 0}, {248, 0, 0, 128}}},
        {"24 bits", {.height = 1, .data = {1, 2, 3, 4, 5, 6}}, {{1, 2, 3, 255}, {4, 5, 6, 255}}},
        {"32 bits", {.bits = 32, .height = 1, .data = {1, 2, 3, 4, 5, 6, 7, 8}},
            {{1, 2, 3, 4}, {5, 6, 7, 8}}},
        {"a run and single values over the end of a row",
            {.type = 10, .bits = 8, .width = 3, .height = 1, .data = {0x80, 1, 0x01, 2, 3}},
            {greys[0], greys[1], greys[2]}},
        {"a run beyond the last pixel", {.type = 10, .bits = 8, .height = 1, .data = {0xFF, 3}},
            {greys[2], greys[2]}},
        {"colour map",
            {.type = 1, .height = 1, .colorCount = 2, .colorBits = 24, .data = {1, 2, 3, 4, 5, 6, 1, 0}},
            {{4, 5, 6, 255}, {1, 2, 3, 255}}},
        {"colour map, runs",
            {.type = 9,
                .descriptor = 0,
                .colorCount = 1,
                .colorBits = 32,
                .data = {1, 2, 3, 4, 0x82, 0, 0x00, 7}},
            {{1, 2, 3, 4}, {0, 0, 0, 0}, {1, 2, 3, 4}, {1, 2, 3, 4}}},
        {"colour map, data missing",
            {.type = 1, .height = 1, .colorCount = 1, .colorBits = 32, .data = {1, 2, 3, 4}},
            {{1, 2, 3, 4}, {1, 2, 3, 4}}},
        {"unknown depth", {.bits = 15, .height = 1}, {{0, 0, 0, 0}, {0, 0, 0, 0}}},
        {"no pixels", {.width = 0}, {}},
    };
    for (const auto& item : kCases) {
        // Starts with another size, so a loader that left the old pixels in place would be
        // noticed, above all in the case without pixels.
        YBitmap bitmap({9, 9}, YBitmapMemory::Plain);
        EXPECT_EQ(LoadTga(bitmap, item.file.GetFile()), kNothingThrown) << item.name;
        EXPECT_EQ(GetColors(bitmap), item.expected) << item.name;
    }
}

TEST(TgaFiles, DamagedOnesSayWhatIsWrong)
{
    YBitmap bitmap;
    // Shorter than the header of 18 bytes.
    EXPECT_EQ(LoadTga(bitmap, Bytes(10)), "Invalid file contents. No TGA header present.");
    // One entry more than an index of one byte can address. The map itself is not in the file, so
    // the header is refused before the map is read.
    EXPECT_EQ(LoadTga(bitmap, Tga{.type = 1, .colorCount = 257, .colorBits = 24}.GetFile()),
        "Invalid file contents. Invalid TGA header.");
    EXPECT_EQ(LoadTga(bitmap, Tga{.type = 1, .colorCount = 2, .colorBits = 128}.GetFile()),
        "Invalid file contents. Invalid TGA header.");
    // Three of the twelve bytes that 2 x 2 pixels need. Missing colours are an error here, unlike
    // the missing indexes above.
    EXPECT_EQ(LoadTga(bitmap, Tga{.data = {1, 2, 3}}.GetFile()), "Could not read required data from stream.");
    // The file has no pixels at all, yet the message is about the size, so that is checked first.
    EXPECT_EQ(LoadTga(bitmap, Tga{.width = 1, .height = 2049}.GetFile()),
        "Invalid file contents. The picture is too large.");
}

TEST(TgaFiles, ComeFromTheResourcesOfTheLibrary)
{
    const ScratchFolder folder;
    const YModuleHold module;
    YResourceArchive::Resource& logo = GetModuleInstance().GetResources().GetResource("logo");
    for (int i = 0; i < 2; ++i) { // each time from the start
        YBitmap bitmap;
        LoadTgaFromResource(bitmap, logo, YBitmapMemory::System);
        EXPECT_EQ(bitmap.GetSize(), (YVector2DT<int>{32, 32}));
    }
}

TEST(PngFiles, KeepPixelsAndPalettes)
{
    YBitmap bitmap({3, 2}, YBitmapMemory::Plain);
    for (int i = 0; i < 6; ++i) {
        const auto value = static_cast<uint8_t>(i);
        // Alpha runs from 0 to 250. The first pixel is fully transparent and must still keep its
        // colours.
        bitmap.GetPixels()[i] = {value, 100, 200, static_cast<uint8_t>(50 * i)};
    }
    YPalette palette{};
    palette[7] = {1, 2, 3, 4};
    YBitmap paletted;
    paletted.SetSizePaletted({3, 2}, palette);
    paletted.GetIndexes()[4] = 7;

    for (const YBitmap* saved : {&bitmap, &paletted}) {
        YMemoryStream stream;
        SavePng(*saved, stream);
        // Writing leaves the position at the end, so reading has to go back first.
        stream.Seek(0, YSeekOrigin::Start);
        YBitmap loaded;
        LoadPng(loaded, stream);
        EXPECT_EQ(loaded.IsPaletted(), saved->IsPaletted());
        EXPECT_EQ(GetColors(loaded), GetColors(*saved));
    }
}

TEST(PngFiles, ReadEveryKind)
{
    // The files store red first and the bitmaps blue, so {1, 2, 3} is expected as {3, 2, 1}. Four
    // bits are stretched to the full range: 1 becomes 17 and 15 becomes 255. Of 16 bits only the
    // high byte, which comes first, is kept. The palette case has 0x60, in bits 01 10 and padding:
    // index 1 is the half transparent red and index 2 the opaque {1, 2, 3}.
    const struct {
        const char* name;
        int colorType;
        int bits;
        Bytes data;
        std::vector<YColor> expected;
    } kCases[] = {
        {"grey", PNG_COLOR_TYPE_GRAY, 8, {7, 9}, {{7, 7, 7, 255}, {9, 9, 9, 255}}},
        {"grey of 4 bits", PNG_COLOR_TYPE_GRAY, 4, {0x1F}, {{17, 17, 17, 255}, {255, 255, 255, 255}}},
        {"grey of 16 bits", PNG_COLOR_TYPE_GRAY, 16, {7, 99, 9, 99}, {{7, 7, 7, 255}, {9, 9, 9, 255}}},
        {"grey with alpha", PNG_COLOR_TYPE_GRAY_ALPHA, 8, {7, 1, 9, 2}, {{7, 7, 7, 1}, {9, 9, 9, 2}}},
        {"colours", PNG_COLOR_TYPE_RGB, 8, {1, 2, 3, 4, 5, 6}, {{3, 2, 1, 255}, {6, 5, 4, 255}}},
        {"colours of 16 bits", PNG_COLOR_TYPE_RGB_ALPHA, 16, {1, 0, 2, 0, 3, 0, 4, 0, 5, 0, 6, 0, 7, 0, 8, 0},
            {{3, 2, 1, 4}, {7, 6, 5, 8}}},
        {"palette of 2 bits", PNG_COLOR_TYPE_PALETTE, 2, {0x60}, {{0, 0, 255, 128}, {3, 2, 1, 255}}},
    };
    for (const auto& item : kCases) {
        YBitmap bitmap;
        EXPECT_EQ(LoadPng(bitmap, MakePng(item.colorType, item.bits, PNG_INTERLACE_NONE, 2, 1, item.data)),
            kNothingThrown)
            << item.name;
        EXPECT_EQ(GetColors(bitmap), item.expected) << item.name;
    }
}

TEST(PngFiles, ReadInterlacedRows)
{
    // Every one of the 11 x 9 pixels has its own value, so a pixel put in the wrong place by one
    // of the seven passes shows up.
    Bytes greys;
    for (int i = 0; i < 99; ++i) {
        greys.push_back(static_cast<uint8_t>(i));
    }
    YBitmap bitmap;
    EXPECT_EQ(
        LoadPng(bitmap, MakePng(PNG_COLOR_TYPE_GRAY, 8, PNG_INTERLACE_ADAM7, 11, 9, greys)), kNothingThrown);
    // Grey of 8 bits is loaded with a palette, and the indexes are the grey values themselves.
    EXPECT_EQ(Bytes(bitmap.GetIndexes(), bitmap.GetIndexes() + 99), greys);
}

TEST(PngFiles, DamagedOnesFail)
{
    const Bytes whole = MakePng(PNG_COLOR_TYPE_RGB, 8, PNG_INTERLACE_NONE, 2, 1, {1, 2, 3, 4, 5, 6});
    YBitmap bitmap;
    // Nothing at all, an end within the header chunk, and an end within the compressed pixels.
    for (const size_t length : {size_t{0}, size_t{20}, size_t{45}}) {
        EXPECT_EQ(LoadPng(bitmap, Bytes(whole.begin(), whole.begin() + length)), "Error loading a PNG file.")
            << length;
    }
    Bytes huge = MakePng(PNG_COLOR_TYPE_RGB, 8, PNG_INTERLACE_NONE, 30000, 1, Bytes(90000));
    // Bytes 20 to 23 are the height with the high byte first, so 200 * 256 + 1 is 51,201. At
    // 30,000 pixels a row, that needs more than 4 GB.
    huge[22] = 200; // the height becomes 51,201
    // The checksum covers the chunk's type and its 13 bytes of data. It has to match again, or the
    // file would fail as damaged before its size mattered.
    png_save_uint_32(&huge[29], crc32(0, &huge[12], 17));
    EXPECT_EQ(LoadPng(bitmap, huge), "Could not create system bitmap with direct access.");

    YMemoryStream stream;
    EXPECT_EQ(MessageOf([&] { SavePng(YBitmap(), stream); }), "Empty image cannot be saved to PNG.");
}

TEST(PngFiles, FailuresOfTheStreamAreTheirOwn)
{
    class FullStream : public YStream {
    public:
        // Fails at the first byte written, with a message that would be recognised if it came
        // through.
        void Write(const void*, int32_t) override { throw YException("full"); }
    } stream;
    // The caller gets the general PNG message, which is the same for saving as for loading, and
    // not the stream's "full".
    EXPECT_EQ(MessageOf([&] {
        SavePng(YBitmap({1, 1}, YBitmapMemory::Plain), stream);
    }),
        "Error loading a PNG file.");
}
