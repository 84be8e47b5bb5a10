/*
 * Times feeding one level at a time to a meter group, with another level at each call.
 */
#include "gui/graphs/MeterGroup.h"

#include <benchmark/benchmark.h>

namespace {

// At most 20 ns.
void FeedingOneLevelToAMeter(benchmark::State& state)
{
    MeterGroup group(2);
    group.SetUp(2, 48000);
    uint32_t step = 0;
    for (auto _ : state) {
        ++step;
        group.Feed(YMeterSlot::Input, step & 1, (step * 37 % 1024) / 1024.0, 32);
    }
}
BENCHMARK(FeedingOneLevelToAMeter);

} // namespace
