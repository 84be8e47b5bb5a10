/*
 * Times real Fourier transforms in both directions for sizes from 512 to 16384, and the same with
 * FFTW where it is available. Both work in place on zeros, which stay zeros however often they are
 * transformed, so that repeated passes cannot make the values grow.
 */
#include "ipp/ipp.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <vector>

#ifdef HAS_FFTW
#include <fftw3.h>
#endif

namespace {

enum Direction { kForward, kInverse };

void EachSize(benchmark::internal::Benchmark* benchmark)
{
    benchmark->ArgNames({"points", "inverse"});
    // Two directions with six sizes each make 12 runs.
    for (const int direction : {kForward, kInverse})
        for (int order = 9; order <= 14; ++order)
            benchmark->Args({1 << order, direction});
}

void Transform(benchmark::State& state)
{
    int order = 0, bytes = 0;
    // Finds the exponent that the library wants instead of the size: 512 gives 9.
    while (1 << order < state.range(0))
        ++order;
    IppsFFTSpec_R_32f* spec = nullptr;
    // The inverse is divided by the number of points. FFTW leaves its inverse unscaled and so
    // saves that step.
    ippsFFTInitAlloc_R_32f(&spec, order, IPP_FFT_DIV_INV_BY_N, ippAlgHintFast);
    ippsFFTGetBufSize_R_32f(spec, &bytes);
    std::vector<std::uint8_t> buffer(bytes);
    std::vector<float> samples(1 << order);
    const auto run = state.range(1) == kForward ? ippsFFTFwd_RToPerm_32f_I : ippsFFTInv_PermToR_32f_I;
    for (auto _ : state) {
        run(samples.data(), spec, buffer.data());
        benchmark::ClobberMemory();
    }
    ippsFFTFree_R_32f(spec);
}
BENCHMARK(Transform)->Apply(EachSize);

#ifdef HAS_FFTW
void TransformByFFTW(benchmark::State& state)
{
    const int size = static_cast<int>(state.range(0));
    // A real transform of n points yields n / 2 + 1 complex numbers: 512 points need 257 pairs, or
    // 514 floats, hence the two extra.
    auto* samples = static_cast<float*>(fftwf_malloc((size + 2) * sizeof(float)));
    auto* spectrum = reinterpret_cast<fftwf_complex*>(samples);
    const fftwf_plan plan = state.range(1) == kForward
        ? fftwf_plan_dft_r2c_1d(size, samples, spectrum, FFTW_MEASURE)
        : fftwf_plan_dft_c2r_1d(size, spectrum, samples, FFTW_MEASURE);
    // Must follow the planning, since FFTW_MEASURE overwrites the arrays while it tries out
    // algorithms.
    std::fill_n(samples, size + 2, 0.0f);
    for (auto _ : state) {
        fftwf_execute(plan);
        benchmark::ClobberMemory();
    }
    fftwf_destroy_plan(plan);
    fftwf_free(samples);
}
BENCHMARK(TransformByFFTW)->Apply(EachSize);
#endif

} // namespace
