/*
 * Times single calls that compare strings, turn numbers into text and back, and fill in a format.
 * The strings to compare or parse are built before the loop, so their construction isn't measured.
 * Each result goes to DoNotOptimize, or the compiler could drop the call.
 */
#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "core/text/YFormatter.h"

#include <benchmark/benchmark.h>

// Attribute names as a saved project has them: parsed ones looked up with literals.
static void CompareNames(benchmark::State& state)
{
    // Both names start with the same 17 characters, so a comparison from the front gets that far
    // before they differ.
    const YString parsed(u"ModulatorEnvelopeAttack");
    const YString literal = "ModulatorEnvelopeRelease";
    for (auto _ : state) {
        benchmark::DoNotOptimize(CompareNoCase(parsed, literal));
    }
}
BENCHMARK(CompareNames);

static void CompareAccentedNames(benchmark::State& state)
{
    const YString a(u"R\u00E9sonance pr\u00E9cise"), b(u"resonance precise");
    for (auto _ : state) {
        benchmark::DoNotOptimize(CompareNoCase(a, b));
    }
}
BENCHMARK(CompareAccentedNames);

static void WriteNumber(benchmark::State& state)
{
    double value = 0.1;
    for (auto _ : state) {
        benchmark::DoNotOptimize(DoubleToString(value, 12));
        // Each pass converts another number, not just the short 0.1.
        value += 0.01;
    }
}
BENCHMARK(WriteNumber);

static void ReadNumber(benchmark::State& state)
{
    const YString text(u"0.123456789012");
    for (auto _ : state) {
        benchmark::DoNotOptimize(StringToDouble(text));
    }
}
BENCHMARK(ReadNumber);

static void FormatValue(benchmark::State& state)
{
    for (auto _ : state) {
        benchmark::DoNotOptimize(FormatText("Attack {0.2} ms", 12.5));
    }
}
BENCHMARK(FormatValue);
