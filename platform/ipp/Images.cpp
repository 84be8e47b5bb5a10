/*
 * Copies or fills rectangles of four-byte pixels row by row, and treats the image as a single run
 * when its rows follow each other without gaps.
 */
#include "ipp/ipp.h"

#include <cstddef>
#include <cstring>
#include <emmintrin.h>

namespace {

// Rows without gaps are one long row.
struct Rows {
    // A size of 10 by 4 gives 4 runs of 10 pixels with gaps, and 1 run of 40 without.
    Rows(IppiSize size, bool hasGaps)
        : pixels(static_cast<std::size_t>(size.width) * (hasGaps ? 1 : size.height))
        , count(hasGaps ? size.height : 1)
    {
    }

    std::size_t pixels;
    int count;
};

// Negative sides count as empty too; in Rows they would turn into huge unsigned counts.
bool IsEmpty(IppiSize size) { return size.width <= 0 || size.height <= 0; }

void FillPixels(std::uint8_t* target, std::size_t pixels, std::uint32_t value)
{
    const __m128i four = _mm_set1_epi32(static_cast<int>(value));
    std::size_t i = 0;
    // 40 pixels take two rounds of 16 here and leave 8 for the loop below.
    for (; i + 16 <= pixels; i += 16) {
        auto* place = reinterpret_cast<__m128i*>(target + 4 * i);
        _mm_storeu_si128(place, four);
        _mm_storeu_si128(place + 1, four);
        _mm_storeu_si128(place + 2, four);
        _mm_storeu_si128(place + 3, four);
    }
    for (; i < pixels; ++i) {
        std::memcpy(target + 4 * i, &value, 4);
    }
}

} // namespace

IppStatus ippiCopy_8u_C4R(
    const std::uint8_t* source, int sourceStep, std::uint8_t* target, int targetStep, IppiSize size)
{
    if (!IsEmpty(size)) {
        // Both steps must equal the bytes of a row, since one memcpy then runs across the row ends
        // of both images.
        const Rows rows(size, sourceStep != 4 * size.width || targetStep != 4 * size.width);
        for (int y = 0; y < rows.count; ++y) {
            std::memcpy(target + std::ptrdiff_t{y} * targetStep, source + std::ptrdiff_t{y} * sourceStep,
                4 * rows.pixels);
        }
    }
    return ippStsNoErr;
}

IppStatus ippiSet_8u_C4R(const std::uint8_t value[4], std::uint8_t* target, int targetStep, IppiSize size)
{
    if (!IsEmpty(size)) {
        std::uint32_t pixel;
        std::memcpy(&pixel, value, 4);
        const Rows rows(size, targetStep != 4 * size.width);
        for (int y = 0; y < rows.count; ++y) {
            FillPixels(target + std::ptrdiff_t{y} * targetStep, rows.pixels, pixel);
        }
    }
    return ippStsNoErr;
}
