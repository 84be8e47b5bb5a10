#pragma once

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <random>
#include <vector>

// White noise from -1 to 1, the same in every run.
template <typename Sample> std::vector<Sample> Noise(int count)
{
    std::minstd_rand random;
    std::vector<Sample> noise(count);
    for (Sample& sample : noise) {
        sample = std::uniform_real_distribution<Sample>(-1, 1)(random);
    }
    return noise;
}

template <typename Sample> std::vector<Sample> Impulse(int count)
{
    std::vector<Sample> impulse(count);
    impulse[0] = 1;
    return impulse;
}

// How a filter with this impulse response changes a sine; the frequency is a fraction of the sample rate.
template <typename Sample>
std::complex<double> ResponseAt(const std::vector<Sample>& impulseResponse, double frequency)
{
    const std::complex<double> turn = std::polar(1.0, -2 * std::numbers::pi * frequency);
    std::complex<double> sum;
    for (size_t i = impulseResponse.size(); i-- > 0;) {
        sum = sum * turn + std::complex<double>(impulseResponse[i]);
    }
    return sum;
}

inline double Decibels(std::complex<double> response) { return 20 * std::log10(std::abs(response)); }

// Runs `process(offset, count)` over a signal in blocks of changing and awkward lengths.
template <typename Process> void InUnevenBlocks(int total, const Process& process)
{
    static constexpr int lengths[] = {1, 64, 3, 700, 17, 2500, 2, 333};
    for (int offset = 0, i = 0; offset < total; ++i) {
        const int count = std::min(lengths[i % std::size(lengths)], total - offset);
        process(offset, count);
        offset += count;
    }
}
