/*
 * Copies, scales and blends pixels from the bitmap of one context into that of another. After
 * checking its arguments, each public function lets ForEachSpan hand it target rows with a first
 * and an exclusive end column, and works back to the source pixels that belong there. BitBlt clips
 * to the source beforehand, StretchBlt skips what lies outside it, and AlphaBlend refuses such a
 * rectangle. Blending runs by spans through BlendRow, four pixels at a time.
 */
#include "windows/graphics/GraphicsRecords.h"

#include <cstring>
#include <emmintrin.h>

namespace {

// Which source pixel each target pixel takes: the one nearest to its centre.
struct Scale {
    int64_t target;
    int64_t targetSize;
    int64_t source;
    int64_t sourceSize;

    // Shrinking 4 pixels to 2 takes source pixels 1 and 3; enlarging 2 to 4 takes 0, 0, 1 and 1.
    // The target size must not be 0, which holds for a position inside the target area.
    int64_t operator()(int64_t position) const
    {
        const double centre = static_cast<double>(position - target) + 0.5;
        return source + static_cast<int64_t>(centre * sourceSize / targetSize);
    }
};

// The source columns of all columns that the context's bitmap has in the target area.
class SourceColumns {
public:
    // Cut to the bitmap, so that a huge target costs no more than its width. From -3 with 10
    // columns on a bitmap 5 wide, entries for columns 0 to 4 remain.
    SourceColumns(const DeviceContext& context, const Scale& scale)
        : first(static_cast<int>(std::clamp<int64_t>(scale.target, 0, context.bitmap->width)))
    {
        const int64_t end = std::min<int64_t>(scale.target + scale.targetSize, context.bitmap->width);
        columns.reserve(std::max<int64_t>(end - first, 0));
        for (int64_t x = first; x < end; ++x) {
            columns.push_back(scale(x));
        }
    }

    int64_t operator[](int x) const { return columns[x - first]; }

private:
    int first;
    std::vector<int64_t> columns;
};

struct Blend {
    explicit Blend(BLENDFUNCTION function)
        : constantAlpha(_mm_set1_epi16(function.SourceConstantAlpha))
        , leastAlpha(function.AlphaFormat == AC_SRC_ALPHA ? _mm_setzero_si128() : constantAlpha)
    {
    }

    // Stays declared before leastAlpha, whose initializer reads it.
    __m128i constantAlpha;
    __m128i leastAlpha; // a source without alpha counts as opaque
};

// x / 255 of eight products of bytes.
__m128i DivideBy255(__m128i x)
{
    // Exact, rounded down. The largest product gives 65025 + 1 + 254 = 65280, which still fits 16
    // bits; 200 x 128 = 25600 gives 25701 >> 8 = 100.
    const __m128i sum = _mm_add_epi16(_mm_add_epi16(x, _mm_set1_epi16(1)), _mm_srli_epi16(x, 8));
    return _mm_srli_epi16(sum, 8);
}

// Two pixels with 16 bits for each byte.
__m128i BlendTwo(__m128i target, __m128i source, const Blend& blend)
{
    source = DivideBy255(_mm_mullo_epi16(source, blend.constantAlpha));
    const __m128i ownAlpha = _mm_shufflehi_epi16(_mm_shufflelo_epi16(source, 0xFF), 0xFF);
    // The source is scaled by now, so its alpha cannot exceed the constant, and for a source
    // without alpha the maximum is the constant itself. With 128, a source of 200 over 100 gives
    // 100 + 100 x 127 / 255 = 149.
    const __m128i rest = _mm_sub_epi16(_mm_set1_epi16(255), _mm_max_epi16(ownAlpha, blend.leastAlpha));
    return _mm_add_epi16(source, DivideBy255(_mm_mullo_epi16(target, rest)));
}

__m128i BlendFour(__m128i target, __m128i source, const Blend& blend)
{
    const __m128i zero = _mm_setzero_si128();
    // The pack caps at 255, which a sum can pass when a source colour is larger than its alpha.
    return _mm_packus_epi16(BlendTwo(_mm_unpacklo_epi8(target, zero), _mm_unpacklo_epi8(source, zero), blend),
        BlendTwo(_mm_unpackhi_epi8(target, zero), _mm_unpackhi_epi8(source, zero), blend));
}

void BlendRow(uint32_t* target, const uint32_t* source, int count, const Blend& blend)
{
    // With a least alpha of 0 a zero pixel leaves the target as it is. With a higher one it is
    // black that covers, and must be blended.
    const bool skipsZeros = _mm_cvtsi128_si32(blend.leastAlpha) == 0;
    const __m128i zero = _mm_setzero_si128();
    int x = 0;
    for (; x + 4 <= count; x += 4) {
        const __m128i four = _mm_loadu_si128(reinterpret_cast<const __m128i*>(source + x));
        if (skipsZeros && _mm_movemask_epi8(_mm_cmpeq_epi32(four, zero)) == 0xFFFF) {
            continue;
        }
        auto* place = reinterpret_cast<__m128i*>(target + x);
        _mm_storeu_si128(place, BlendFour(_mm_loadu_si128(place), four, blend));
    }
    // The last one to three pixels go singly, so that nothing past the span is read or written.
    for (; x < count; ++x) {
        target[x] =
            _mm_cvtsi128_si32(BlendFour(_mm_cvtsi32_si128(target[x]), _mm_cvtsi32_si128(source[x]), blend));
    }
}

bool IsInside(const BitmapObject& bitmap, int x, int y, int width, int height)
{
    // Compares with the room that is left, because x + width could overflow.
    return width > 0 && height > 0 && x >= 0 && y >= 0 && width <= bitmap.width - x
        && height <= bitmap.height - y;
}

} // namespace

int BitBlt(
    HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY, uint32_t operation)
{
    if (!target || !source || !source->bitmap->CanDraw() || operation != SRCCOPY) {
        return 0;
    }
    const BitmapObject& from = *source->bitmap;
    const int64_t originX = int64_t{x} - sourceX; // where the source's first pixel lands
    const int64_t originY = int64_t{y} - sourceY;
    // With x = 10 and sourceX = -3, originX is 13: columns 10 to 12 stay untouched and 13 takes
    // source column 0.
    ForEachSpan(*target, std::max<int64_t>(x, originX), std::max<int64_t>(y, originY),
        std::min(int64_t{x} + width, originX + from.width),
        std::min(int64_t{y} + height, originY + from.height), [&](int row, int first, int end) {
            std::memcpy(target->bitmap->GetRow(row) + first, from.GetRow(row - originY) + (first - originX),
                sizeof(uint32_t) * (end - first));
        });
    return 1;
}

int StretchBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
    int sourceWidth, int sourceHeight, uint32_t operation)
{
    if (!target || !source || !source->bitmap->CanDraw() || operation != SRCCOPY) {
        return 0;
    }
    const BitmapObject& from = *source->bitmap;
    const SourceColumns columns(*target, {x, width, sourceX, sourceWidth});
    const Scale rows{y, height, sourceY, sourceHeight};
    ForEachSpan(*target, x, y, int64_t{x} + width, int64_t{y} + height, [&](int row, int first, int end) {
        const int64_t sourceRow = rows(row);
        if (sourceRow < 0 || sourceRow >= from.height) {
            return;
        }
        uint32_t* pixels = target->bitmap->GetRow(row);
        for (int column = first; column < end; ++column) {
            // Where the source has no pixel, the target keeps its own.
            if (const int64_t sourceColumn = columns[column];
                sourceColumn >= 0 && sourceColumn < from.width) {
                pixels[column] = from.GetRow(sourceRow)[sourceColumn];
            }
        }
    });
    return 1;
}

int AlphaBlend(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
    int sourceWidth, int sourceHeight, BLENDFUNCTION function)
{
    if (!target || !source || !source->bitmap->CanDraw() || function.BlendOp != AC_SRC_OVER
        || !IsInside(*source->bitmap, sourceX, sourceY, sourceWidth, sourceHeight)) {
        return 0;
    }
    const BitmapObject& from = *source->bitmap;
    const Blend blend(function);
    const Scale rows{y, height, sourceY, sourceHeight};
    const auto forEachRow = [&](const auto& blendSpan) {
        ForEachSpan(*target, x, y, int64_t{x} + width, int64_t{y} + height, [&](int row, int first, int end) {
            // Needs no range check: the source rectangle lies inside its bitmap, and rows of the
            // target area map into that rectangle.
            blendSpan(target->bitmap->GetRow(row), from.GetRow(rows(row)), first, end);
        });
    };
    // Equal widths let the source row be read in place; the heights may still differ, as `rows`
    // scales them.
    if (width == sourceWidth) {
        forEachRow([&](uint32_t* pixels, const uint32_t* sourcePixels, int first, int end) {
            BlendRow(pixels + first, sourcePixels + sourceX + (first - int64_t{x}), end - first, blend);
        });
        return 1;
    }
    const SourceColumns columns(*target, {x, width, sourceX, sourceWidth});
    // Indexed by target column and reused, as each span fills the part that it blends.
    std::vector<uint32_t> stretched(target->bitmap->width);
    forEachRow([&](uint32_t* pixels, const uint32_t* sourcePixels, int first, int end) {
        for (int column = first; column < end; ++column) {
            stretched[column] = sourcePixels[columns[column]];
        }
        BlendRow(pixels + first, stretched.data() + first, end - first, blend);
    });
    return 1;
}
