/*
 * Loads and saves bitmaps as PNG through libpng, while a YStream supplies or takes the bytes.
 * PngFile owns libpng's structures, and its Try turns libpng's jump into an exception. Loading
 * takes two main steps, first the header and the row layout, then the rows, because the bitmap
 * gets its size between them, outside of Try, where exceptions may pass. Saving needs a single
 * Try, as the bitmap is complete from the start.
 */
#include "core/text/Translation.h"
#include "gfx/ImageFiles.h"

#include <png.h>

// libpng leaves a failed call with a jump, which runs no destructors, and no exception may pass through it.
// So objects with destructors stand outside of what Try runs, and each callback catches what its stream
// throws.

namespace {

constexpr uint8_t kOpaque = 255;

// The 1 makes setjmp in Try return a second time with a value other than 0, which tells an error
// from the first pass. The message is dropped.
[[noreturn]] void OnError(png_structp png, png_const_charp) { png_longjmp(png, 1); }
void OnWarning(png_structp, png_const_charp) { }

template <typename Action> void CallStream(png_structp png, const Action& action)
{
    bool succeeded = false;
    try {
        succeeded = action(*static_cast<YStream*>(png_get_io_ptr(png)));
    } catch (...) {
        // The jump must not leave this block.
    }
    // The caught exception is gone by now, so the jump skips no cleanup. A throw and a refused
    // action end alike.
    if (!succeeded) {
        png_error(png, "stream error");
    }
}

void PngReadCallback(png_structp png, png_bytep data, size_t length)
{
    CallStream(png, [&](YStream& stream) {
        const auto count = static_cast<int32_t>(length);
        // A short read counts as a failure, so a file that breaks off is not decoded from bytes
        // that were never filled.
        return stream.Read(data, count) == count;
    });
}

void PngWriteCallback(png_structp png, png_bytep data, size_t length)
{
    CallStream(png, [&](YStream& stream) {
        stream.Write(data, static_cast<int32_t>(length));
        return true;
    });
}

void PngFlushCallback(png_structp png)
{
    CallStream(png, [](YStream& stream) {
        stream.Flush();
        return true;
    });
}

enum class PngUse { Read, Write };

// One file on its way.
class PngFile {
public:
    explicit PngFile(PngUse use)
        : use(use)
        , png(use == PngUse::Read
                  ? png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, OnError, OnWarning)
                  : png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, OnError, OnWarning))
    {
        if (!png) {
            throw YException("Could not initialize libpng.");
        }
        info = png_create_info_struct(png);
        if (!info) {
            // A constructor that throws gets no destructor call, so the first structure must be
            // freed here.
            Destroy();
            throw YException("Could not initialize libpng info structure.");
        }
    }
    PngFile(const PngFile&) = delete;
    PngFile& operator=(const PngFile&) = delete;
    ~PngFile() { Destroy(); }

    // Calls action(png, info). Whatever libpng finds wrong ends it and throws.
    template <typename Action> void Try(const Action& action)
    {
        // Set anew in each Try, since a jump may only go back to a function that is still running.
        if (setjmp(png_jmpbuf(png)) != 0) {
            throw TranslatedError(YErrorKind::General, "Error loading a PNG file."); // also when saving
        }
        action(png, info);
    }

private:
    void Destroy()
    {
        if (use == PngUse::Read) {
            png_destroy_read_struct(&png, &info, nullptr);
        } else {
            png_destroy_write_struct(&png, &info);
        }
    }

    PngUse use;
    png_structp png;
    png_infop info = nullptr;
};

struct PngFormat {
    YVector2DT<int> size;
    int colorType;
    // 7 for an interlaced image, otherwise 1.
    int passes;
    size_t rowBytes;
};

// Greys without alpha count as indexes too: ReadPalette gives them a palette in which entry i is
// the grey i.
bool HasIndexes(int colorType)
{
    return colorType == PNG_COLOR_TYPE_GRAY || colorType == PNG_COLOR_TYPE_PALETTE;
}

// Asks for one byte for each index or grey, else for the pixels of a bitmap.
void ReadFormat(png_structp png, png_infop info, PngFormat& format)
{
    png_read_info(png, info);
    format.size = {
        static_cast<int>(png_get_image_width(png, info)), static_cast<int>(png_get_image_height(png, info))};
    format.colorType = png_get_color_type(png, info);
    png_set_strip_16(png);
    if (format.colorType == PNG_COLOR_TYPE_GRAY) {
        // Spreads small greys over the full range, so a 1 in a one-bit image becomes 255 and fits
        // the grey palette. Packed indexes are only unpacked below and keep their numbers.
        png_set_expand_gray_1_2_4_to_8(png);
    } else if (format.colorType == PNG_COLOR_TYPE_PALETTE) {
        png_set_packing(png);
    } else {
        if (format.colorType == PNG_COLOR_TYPE_GRAY_ALPHA) {
            png_set_gray_to_rgb(png);
        }
        // Adds the fourth byte only where the file has no alpha of its own.
        png_set_filler(png, kOpaque, PNG_FILLER_AFTER);
        png_set_bgr(png);
    }
    format.passes = png_set_interlace_handling(png);
    // Makes the requested changes count for the row size, so it must follow all of them and
    // precede png_get_rowbytes.
    png_read_update_info(png, info);
    format.rowBytes = png_get_rowbytes(png, info);
}

YPalette ReadPalette(PngFile& file, int colorType)
{
    YPalette colors{};
    if (colorType == PNG_COLOR_TYPE_GRAY) {
        for (int i = 0; i < 256; ++i) {
            const auto grey = static_cast<uint8_t>(i);
            colors[i] = {grey, grey, grey, kOpaque};
        }
        return colors;
    }
    // The arrays belong to libpng and live as long as the file does, so they can be read after
    // Try.
    png_colorp stored = nullptr;
    int count = 0;
    png_bytep alphas = nullptr;
    int alphaCount = 0;
    file.Try([&](png_structp png, png_infop info) {
        png_get_PLTE(png, info, &stored, &count);
        png_get_tRNS(png, info, &alphas, &alphaCount, nullptr);
    });
    if (count > static_cast<int>(colors.size())) {
        throw TranslatedError(YErrorKind::General, "Error loading PNG palette.");
    }
    for (int i = 0; i < count; ++i) {
        // A file may store fewer alphas than colours. With 2 alphas for 4 colours, the last two
        // are opaque.
        colors[i] = {stored[i].blue, stored[i].green, stored[i].red, i < alphaCount ? alphas[i] : kOpaque};
    }
    return colors;
}

void WritePalette(png_structp png, png_infop info, const YPalette& colors)
{
    png_color stored[256];
    png_byte alphas[256];
    for (int i = 0; i < 256; ++i) {
        stored[i] = {colors[i].red, colors[i].green, colors[i].blue};
        alphas[i] = colors[i].alpha;
    }
    png_set_PLTE(png, info, stored, 256);
    // Written only when needed, since ReadPalette takes missing alphas as opaque.
    if (std::any_of(alphas, alphas + 256, [](png_byte alpha) { return alpha != kOpaque; })) {
        png_set_tRNS(png, info, alphas, 256, nullptr);
    }
}

// The bytes of a row, indexes or pixels.
template <typename Bitmap> auto GetRowBytes(Bitmap& bitmap, int32_t y)
{
    using Byte = std::remove_reference_t<decltype(*bitmap.GetIndexes())>;
    // Index rows follow each other without gaps. The product is formed in 64 bits because it can
    // outgrow 32 in a large image.
    return bitmap.IsPaletted() ? bitmap.GetIndexes() + int64_t{y} * bitmap.GetWidth()
                               : reinterpret_cast<Byte*>(bitmap.GetRow(y));
}

} // namespace

void LoadPng(YBitmap& bitmap, YStream& stream, int32_t longestSide)
{
    bitmap.Release();
    PngFile file(PngUse::Read);
    PngFormat format;
    file.Try([&](png_structp png, png_infop info) {
        // This and the limits must be set before ReadFormat, which starts reading.
        png_set_read_fn(png, &stream, PngReadCallback);
        png_set_user_limits(png, longestSide, longestSide);

        // Only what makes the pixels is read: a few bytes of packed comments may unpack to gigabytes.
        png_set_keep_unknown_chunks(png, PNG_HANDLE_CHUNK_NEVER, nullptr, -1);
        ReadFormat(png, info, format);
    });
    if (HasIndexes(format.colorType)) {
        bitmap.SetSizePaletted(format.size, ReadPalette(file, format.colorType));
    } else {
        bitmap.SetSize(format.size, YBitmapMemory::System);
    }
    file.Try([&](png_structp png, png_infop) {
        // Keeps libpng from writing past a row of the bitmap: a width of 100 needs exactly 100
        // bytes with a palette and 400 without.
        if (format.rowBytes != (bitmap.IsPaletted() ? 1 : sizeof(YColor)) * size_t{1} * bitmap.GetWidth()) {
            png_error(png, "unexpected row size");
        }
        // Each pass of an interlaced image goes over all rows and adds pixels to what earlier
        // passes left there, so the rows must persist between passes.
        for (int pass = 0; pass < format.passes; ++pass) {
            for (int32_t y = 0; y < bitmap.GetHeight(); ++y) {
                png_read_row(png, GetRowBytes(bitmap, y), nullptr);
            }
        }
    });
}

void SavePng(const YBitmap& bitmap, YStream& stream)
{
    if (bitmap.GetWidth() < 1 || bitmap.GetHeight() < 1) {
        throw YException("Empty image cannot be saved to PNG.");
    }
    PngFile file(PngUse::Write);
    file.Try([&](png_structp png, png_infop info) {
        png_set_write_fn(png, &stream, PngWriteCallback, PngFlushCallback);
        png_set_compression_level(png, 9);
        png_set_IHDR(png, info, bitmap.GetWidth(), bitmap.GetHeight(), 8,
            bitmap.IsPaletted() ? PNG_COLOR_TYPE_PALETTE : PNG_COLOR_TYPE_RGB_ALPHA, PNG_INTERLACE_NONE,
            PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
        if (bitmap.IsPaletted()) {
            WritePalette(png, info, bitmap.GetPalette());
        } else {
            // Lets libpng swap blue and red while it writes, so the bitmap itself stays untouched.
            png_set_bgr(png);
        }
        // Writes the header and the palette, so both must be set by now.
        png_write_info(png, info);
        for (int32_t y = 0; y < bitmap.GetHeight(); ++y) {
            png_write_row(png, GetRowBytes(bitmap, y));
        }
        png_write_end(png, info);
    });
}
