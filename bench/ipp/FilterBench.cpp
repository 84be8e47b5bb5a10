/*
 * Compares a chain of second-order filter sections run by FilterChain with the same filter written
 * as a plain loop. Both take blocks of 256 constant samples and keep the memory of their sections
 * from one block to the next.
 */
#include "ipp/ipp.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <vector>

namespace {

constexpr int kBlock = 256;
// Three feed-forward factors, then three for feedback, of which the first is 1. Both groups add up
// to 0.08, so a constant input of 0.5 settles at 0.5, but for the tiny offset.
constexpr double kLowPass[] = {0.02, 0.04, 0.02, 1, -1.56, 0.64};

void FilterSections(benchmark::State& state)
{
    std::vector<IppsIIRState_64f*> sections(state.range(0));
    for (auto& section : sections)
        ippsIIRInitAlloc_BiQuad_64f(&section, kLowPass, 1, nullptr);
    const std::vector<double> source(kBlock, 0.5);
    std::vector<double> target(kBlock);
    for (auto _ : state) {
        FilterChain(
            source.data(), target.data(), kBlock, sections.data(), static_cast<int>(sections.size()), 1e-15);
        benchmark::ClobberMemory();
    }
    for (auto* section : sections)
        ippsIIRFree_64f(section);
}
BENCHMARK(FilterSections)->Arg(1)->Arg(4)->Arg(10)->Arg(44);

void FilterSectionsByHand(benchmark::State& state)
{
    struct Memory {
        double first = 0, second = 0;
    };
    std::vector<Memory> sections(state.range(0));
    std::vector<double> target(kBlock);
    for (auto _ : state) {
        // The loop below filters in place, so the input has to be renewed; this is part of the
        // time.
        std::fill(target.begin(), target.end(), 0.5);
        for (Memory& section : sections) {
            // A local copy can stay in registers, whereas writes through the reference might alias
            // the samples. It is stored back after the block, so that the next one continues from
            // it.
            Memory memory = section;
            for (double& sample : target) {
                const double input = sample;
                sample = kLowPass[0] * input + memory.first;
                memory.first = kLowPass[1] * input - kLowPass[4] * sample + memory.second;
                memory.second = kLowPass[2] * input - kLowPass[5] * sample;
                // Comes last, so that the offset reaches the next section but not this one's own
                // memory.
                sample += 1e-15;
            }
            section = memory;
        }
        benchmark::ClobberMemory();
    }
}
BENCHMARK(FilterSectionsByHand)->Arg(1)->Arg(4)->Arg(10)->Arg(44);

} // namespace
