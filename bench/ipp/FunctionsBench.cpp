/*
 * Compares vector functions for sine and cosine and for magnitude and phase with loops over the C
 * library. Each pair gets the same 2048 computed inputs, prepared outside the timed loop.
 */
#include "ipp/ipp.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <vector>

namespace {

constexpr int kCount = 2048;

std::vector<double> Angles()
{
    std::vector<double> angles(kCount);
    // Spreads the angles from -9 to just below 9, more than a full turn either way. Index 0 gives
    // -9, and index 11 gives 18.7 - 18 - 9 = -8.3.
    for (int i = 0; i < kCount; ++i)
        angles[i] = std::fmod(i * 1.7, 18.0) - 9;
    return angles;
}

std::vector<Ipp32fc> Points()
{
    std::vector<Ipp32fc> points(kCount);
    // The two different steps scatter the points over all quadrants. The first is 0, 0, for which
    // the C library returns 0 as magnitude and as phase.
    for (int i = 0; i < kCount; ++i)
        points[i] = {std::sin(i * 1.7f), std::sin(i * 0.9f)};
    return points;
}

void SineAndCosine(benchmark::State& state)
{
    const auto angles = Angles();
    std::vector<double> sines(kCount), cosines(kCount);
    for (auto _ : state) {
        // In IPP's naming, A53 asks for 53 correct bits, the full precision of a double, which
        // makes the C library a fair rival.
        ippsSinCos_64f_A53(angles.data(), sines.data(), cosines.data(), kCount);
        // Makes the compiler assume that memory is read here, so that it cannot drop the stores to
        // the results.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(SineAndCosine);

void SineAndCosineByCLibrary(benchmark::State& state)
{
    const auto angles = Angles();
    std::vector<double> sines(kCount), cosines(kCount);
    for (auto _ : state) {
        for (int i = 0; i < kCount; ++i) {
            sines[i] = std::sin(angles[i]);
            cosines[i] = std::cos(angles[i]);
        }
        benchmark::ClobberMemory();
    }
}
BENCHMARK(SineAndCosineByCLibrary);

void MagnitudeAndPhase(benchmark::State& state)
{
    const auto points = Points();
    std::vector<float> magnitudes(kCount), phases(kCount);
    for (auto _ : state) {
        // Two passes over the points, where the loop by the C library does both for one point at a
        // time.
        ippsMagnitude_32fc(points.data(), magnitudes.data(), kCount);
        ippsPhase_32fc(points.data(), phases.data(), kCount);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(MagnitudeAndPhase);

void MagnitudeAndPhaseByCLibrary(benchmark::State& state)
{
    const auto points = Points();
    std::vector<float> magnitudes(kCount), phases(kCount);
    for (auto _ : state) {
        for (int i = 0; i < kCount; ++i) {
            magnitudes[i] = std::hypot(points[i].re, points[i].im);
            phases[i] = std::atan2(points[i].im, points[i].re);
        }
        benchmark::ClobberMemory();
    }
}
BENCHMARK(MagnitudeAndPhaseByCLibrary);

} // namespace
