/*
 * Loads TGA pictures into a bitmap, either as palette indexes or as colours. The header is read
 * and checked before memory is taken for the picture, and its colour map flag then decides between
 * the two ways. Both share one reader for run-length encoded data, which hands over single stored
 * values with their place in the bitmap.
 */
#include "gfx/ImageFiles.h"

namespace {

// Filled straight from the stream, so the fields must keep their order, sizes and packing. Sides
// above 32767 turn negative in the signed fields and count as no picture.
struct TgaHeader {
    uint8_t idLength;
    uint8_t hasColorMap;
    uint8_t type;
    uint8_t firstColor[2]; // not used, the colours go from index 0 on
    uint16_t colorCount;
    int8_t colorBits;
    uint16_t origin[2]; // not used
    int16_t width;
    int16_t height;
    uint8_t pixelBits;
    uint8_t descriptor;
} __attribute__((packed));
static_assert(sizeof(TgaHeader) == 18);

constexpr uint8_t kRunLengthEncoded = 0x08; // of the type
constexpr uint8_t kTopRowFirst = 0x20; // of the descriptor
constexpr int32_t kLongestPacket = 128;

// A few damaged bytes can claim a picture that takes gigabytes and minutes to tint, zoom or draw.
constexpr int32_t kLongestSide = 2048;

YColor DecodePixel(const uint8_t* stored, int32_t bits)
{
    switch (bits) {
    case 32: return {stored[0], stored[1], stored[2], stored[3]};
    case 24: return {stored[0], stored[1], stored[2], 255};
    case 16: {
        // Five bits for each channel, so the brightest is 31 << 3 = 248, and the top bit gives
        // alpha 128 or 0.
        const int value = stored[0] | stored[1] << 8;
        const auto channel = [=](int shift) { return static_cast<uint8_t>((value >> shift & 0x1F) << 3); };
        return {channel(0), channel(5), channel(10), static_cast<uint8_t>(value >> 15 << 7)};
    }
    default: return {stored[0], stored[0], stored[0], 255};
    }
}

int32_t GetTargetRow(const TgaHeader& header, int32_t row)
{
    // Without the flag the bottom row comes first: of 10 rows, stored row 0 goes to row 9.
    return header.descriptor & kTopRowFirst ? row : header.height - 1 - row;
}

// Calls store(x, y, bytes) for each stored value.
template <typename Store>
void ReadPixels(YStream& stream, const TgaHeader& header, int32_t bytesPerPixel, const Store& store)
{
    int64_t left = int64_t{header.width} * header.height;
    int32_t x = 0;
    int32_t row = 0;
    while (left > 0) {
        uint8_t packet = kLongestPacket - 1; // that many pixels and one more, each with its own value
        if (header.type & kRunLengthEncoded) {
            ReadRequired(stream, &packet, 1);
        }
        const int32_t step = packet < kLongestPacket ? bytesPerPixel : 0; // a run repeats one value
        // A packet byte of 2 announces three values, 130 one value for three pixels. Packets may
        // run on into the next row, but the cap at the pixels left stops a last one from writing
        // past the picture.
        const auto count = static_cast<int32_t>(std::min<int64_t>(packet % kLongestPacket + 1, left));
        uint8_t values[kLongestPacket * sizeof(YColor)];
        ReadRequired(stream, values, step ? count * step : bytesPerPixel);
        for (int32_t i = 0; i < count; ++i) {
            store(x, GetTargetRow(header, row), values + i * step);
            if (++x == header.width) {
                x = 0;
                ++row;
            }
        }
        left -= count;
    }
}

void LoadIndexes(YBitmap& bitmap, YStream& stream, const TgaHeader& header)
{
    // Cleared, as the file may bring fewer colours than the palette holds. LoadTga has checked
    // that it does not bring more.
    YPalette colors{};
    if (header.colorBits == 24 || header.colorBits == 32) {
        for (int32_t i = 0; i < header.colorCount; ++i) {
            uint8_t stored[sizeof(YColor)];
            ReadRequired(stream, stored, header.colorBits / 8);
            colors[i] = DecodePixel(stored, header.colorBits);
        }
    }
    bitmap.SetSizePaletted({header.width, header.height}, colors);
    const auto rowAt = [&](int32_t y) { return bitmap.GetIndexes() + int64_t{y} * header.width; };
    if (header.type & kRunLengthEncoded) {
        ReadPixels(
            stream, header, 1, [&](int32_t x, int32_t y, const uint8_t* stored) { rowAt(y)[x] = *stored; });
        return;
    }
    // Here missing data is no error: the rest keeps the first colour.
    int32_t row = 0;
    // Unpacked indexes are one byte each, so whole rows go straight into the bitmap until one
    // comes up short.
    while (
        row < header.height && stream.Read(rowAt(GetTargetRow(header, row)), header.width) == header.width) {
        ++row;
    }
}

} // namespace

void LoadTga(YBitmap& bitmap, YStream& stream, YBitmapMemory memory)
{
    // Comes first, so a file that is refused does not leave the old picture behind.
    bitmap.Release();
    TgaHeader header;
    if (stream.Read(&header, sizeof header) != int32_t{sizeof header}) {
        ThrowInvalidContents("No TGA header present.");
    }
    // The identification text between header and colours has a length of its own.
    stream.Seek(header.idLength, YSeekOrigin::Current);
    if (header.hasColorMap && (header.colorCount > std::tuple_size_v<YPalette> || header.colorBits < 24)) {
        ThrowInvalidContents("Invalid TGA header.");
    }
    // Leaves the bitmap released, without an error.
    if (header.width <= 0 || header.height <= 0) {
        return;
    }
    if (std::max<int32_t>(header.width, header.height) > kLongestSide) {
        ThrowInvalidContents("The picture is too large.");
    }
    if (header.hasColorMap) {
        return LoadIndexes(bitmap, stream, header);
    }
    bitmap.SetSize({header.width, header.height}, memory);
    const int32_t bits = header.pixelBits;
    // Other depths read no pixels. These take at most 4 bytes each, which is what the buffer in
    // ReadPixels has room for.
    if (bits == 8 || bits == 16 || bits == 24 || bits == 32) {
        ReadPixels(stream, header, bits / 8, [&](int32_t x, int32_t y, const uint8_t* stored) {
            bitmap.GetRow(y)[x] = DecodePixel(stored, bits);
        });
    }
}

void LoadTgaFromResource(YBitmap& bitmap, YResourceArchive::Resource& resource, YBitmapMemory memory)
{
    LoadTga(bitmap, resource.OpenStream(), memory);
}
