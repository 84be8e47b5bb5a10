/*
 * Times filling, copying and blending over a bitmap of 1000 by 700 pixels with 4 bytes each. The
 * fill and the copy of the drawer each have a counterpart from the C library over the same bytes,
 * and the blend runs with both kinds of bitmap memory. ClobberMemory makes the compiler keep
 * writes that nothing reads.
 */
#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"

#include <benchmark/benchmark.h>

#include <cstring>

// The area of a large window. Copies and fills are to be compared with the C library's.

namespace {

constexpr YVector2DT<int> kSize{1000, 700};
// Right and bottom name the last column and row, not the ones after them.
constexpr YRect kArea{0, 0, 999, 699};
constexpr size_t kBytes = 4 * 1000 * 700;

// To be called after the loop, when the number of passes is known. Each pass counts as 700000
// pixels.
void CountPixels(benchmark::State& state)
{
    state.SetItemsProcessed(state.iterations() * int64_t{kSize.x} * kSize.y);
}

void Memset(benchmark::State& state)
{
    YBitmap bitmap(kSize, YBitmapMemory::Plain);
    for (auto _ : state) {
        std::memset(static_cast<void*>(bitmap.GetPixels()), 100, kBytes);
        benchmark::ClobberMemory();
    }
    CountPixels(state);
}
BENCHMARK(Memset);

void OpaqueFill(benchmark::State& state)
{
    YBitmap bitmap(kSize, YBitmapMemory::Plain);
    YDrawerToYBitmap drawer(&bitmap);
    for (auto _ : state) {
        // At alpha 255 blending yields the color itself, so the result is a plain fill and can be
        // held against Memset.
        drawer.FillRectangle(kArea, {1, 2, 3, 255}, YColorOp::Alphablend);
        benchmark::ClobberMemory();
    }
    CountPixels(state);
}
BENCHMARK(OpaqueFill);

void Memcpy(benchmark::State& state)
{
    YBitmap bitmap(kSize, YBitmapMemory::Plain);
    const YBitmap source(kSize, YBitmapMemory::Plain);
    for (auto _ : state) {
        std::memcpy(static_cast<void*>(bitmap.GetPixels()), source.GetPixels(), kBytes);
        benchmark::ClobberMemory();
    }
    CountPixels(state);
}
BENCHMARK(Memcpy);

void OpaqueCopy(benchmark::State& state)
{
    YBitmap bitmap(kSize, YBitmapMemory::Plain);
    YBitmap source(kSize, YBitmapMemory::Plain);
    YDrawerToYBitmap drawer(&bitmap);
    for (auto _ : state) {
        drawer.BitBlt(kArea, source, {0, 0}, 255, YColorOp::Copy);
        benchmark::ClobberMemory();
    }
    CountPixels(state);
}
BENCHMARK(OpaqueCopy);

// A half transparent picture: with the system's functions into a window's bitmap, and without them.
void Blend(benchmark::State& state, YBitmapMemory memory)
{
    YBitmap bitmap(kSize, memory);
    YBitmap source(kSize, YBitmapMemory::Plain);
    // At alpha 128 each pixel mixes source and target, so a shortcut for opaque or empty pixels
    // can't help.
    std::fill_n(source.GetPixels(), kSize.x * kSize.y, YColor{10, 100, 200, 128});
    YDrawerToYBitmap drawer(&bitmap);
    for (auto _ : state) {
        drawer.BitBlt(kArea, source, {0, 0}, 255, YColorOp::Alphablend);
        benchmark::ClobberMemory();
    }
    CountPixels(state);
}
BENCHMARK_CAPTURE(Blend, System, YBitmapMemory::System);
BENCHMARK_CAPTURE(Blend, Plain, YBitmapMemory::Plain);

} // namespace
