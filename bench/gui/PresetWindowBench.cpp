/*
 * Times a preset library with thousands of presets: reading it, changing it, opening the window
 * that lists it and deleting from that window. Each benchmark builds its own LargeLibrary before
 * its loop, and the window benchmarks show theirs on the desktop that belongs to it.
 */
#include "core/text/NumberText.h"
#include "gui/lists/YListBox.h"
#include "gui/presets/YPresetWindow.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/presets/SamplePresets.h"

#include <benchmark/benchmark.h>

namespace {

// Presets of 200 values each, all in one folder.
struct LargeLibrary final : SamplePresets {
    explicit LargeLibrary(int64_t count)
    {
        YPresetLibrary library = manager.GetLibrary();
        // All presets are added within one Change, so its cost arises once and not for each
        // preset.
        library.Change([&] {
            for (int32_t i = 0; i < count; ++i) {
                YXMLItem& preset = library.root.AddSubItem("preset");
                preset.SetAttribute("name", "Preset " + IntegerToString(i));
                for (int32_t k = 0; k < 200; ++k) {
                    // Even preset 7,999 with k at 199 gives a product of only 49,352,000, which
                    // fits an int32_t.
                    preset.SetIntAttribute("p" + IntegerToString(k), (i + 1) * k * 31 % 10007);
                }
            }
        });
    }

    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
};

void PresetLibraryReads(benchmark::State& state)
{
    LargeLibrary presets(state.range(0));
    for (auto _ : state) {
        presets.manager.GetLibrary().Read();
    }
}

void PresetLibraryReadsAndSaves(benchmark::State& state)
{
    LargeLibrary presets(state.range(0));
    for (auto _ : state) {
        // The empty function adds no work, so the time is that of Change itself.
        presets.manager.GetLibrary().Change([] {});
    }
}

void PresetWindowOpens(benchmark::State& state)
{
    LargeLibrary presets(state.range(0));
    for (auto _ : state) {
        presets.desktop.Show<YPresetWindow>(presets.manager, nullptr);
    }
}

void PresetWindowDeletesAPreset(benchmark::State& state)
{
    LargeLibrary presets(state.range(0));
    YDesktopDriver& desktop = presets.desktop;
    desktop.Show<YPresetWindow>(presets.manager, nullptr);
    auto& list = desktop.Find<YListBox>("listbox");
    for (auto _ : state) {
        state.PauseTiming();
        // The click is left out; only the Enter that carries out the deletion is timed.
        desktop.Click(desktop.Find("delete", &list));
        state.ResumeTiming();
        desktop.PressKey(YKeyCode::Enter);
    }
    if (list.GetItemCount() != state.range(0) - state.iterations()) {
        state.SkipWithError("The presets are still there.");
    }
}

void FiveTimesWith2000(benchmark::internal::Benchmark* benchmark)
{
    benchmark->Arg(2000)->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK(PresetLibraryReads)->Apply(FiveTimesWith2000);
BENCHMARK(PresetLibraryReadsAndSaves)->Apply(FiveTimesWith2000);
// Runs with 2,000 and with 8,000 presets, both with the iterations and the unit set by
// FiveTimesWith2000.
BENCHMARK(PresetWindowOpens)->Apply(FiveTimesWith2000)->Arg(8000);
BENCHMARK(PresetWindowDeletesAPreset)->Apply(FiveTimesWith2000);

} // namespace
