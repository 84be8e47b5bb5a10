/*
 * Times the painting of a window with 200 value controls, and one step of a mouse drag on one of
 * them. Both fill the window in the same way. Painting loops inside a single Run call, and the
 * drag moves the pointer to and fro and checks that the value follows.
 */
#include "core/text/NumberText.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/widgets/ValueControls.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"
#include "values/UnitValues.h"

#include <benchmark/benchmark.h>

namespace {

// 200 value controls in the built-in style: knobs, trackers and value buttons in turn.
YWindow& ShowValueControls(YDesktopDriver& desktop)
{
    return desktop.Show([](YWindow& window) {
        auto& grid = window.AddLayout<YLayoutGrid>(20);
        for (int32_t i = 0; i < 200; ++i) {
            // The mode repeats 0, 1, 2, and the name carries the index, by which the drag finds
            // "value94" again.
            CreateValueControl(grid, static_cast<YEditorMode>(i % 3), YContentData::CreateWithText("Depth"),
                "value" + IntegerToString(i), std::make_unique<YValueFrequency>());
        }
    });
}

void PaintingTwoHundredValueControls(benchmark::State& state)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    YWindow& window = ShowValueControls(desktop);
    desktop.Run([&] {
        // The loop is inside Run, so that entering it is not paid for in each iteration.
        for (auto _ : state) {
            window.RepaintNow();
        }
    });
}
BENCHMARK(PaintingTwoHundredValueControls)->Unit(benchmark::kMillisecond);

// At most 1/20 of that and 1 ms, from the desktop to the finished picture.
void OneStepOfADraggedKnob(benchmark::State& state)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    ShowValueControls(desktop);
    auto& knob = desktop.Find<YControlValue>("value94");
    const YTarget face(knob, YPoint{20, 20});
    // Located once, before the press: all later moves are relative to this point and cannot drift.
    const YPoint anchor = desktop.Locate(face);
    desktop.Press(face);
    desktop.Run([&] {
        int32_t way = 3;
        for (auto _ : state) {
            const double before = knob.GetNormalized();
            // Alternates between -3 and 3, so that after the first step the pointer jumps by 6 and
            // the value does not creep to the end of its range.
            way = -way;
            desktop.GetMemory().MovePointer({anchor.x, anchor.y + way});
            desktop.GetMemory().WaitUntilIdle();
            // A step without effect would make the time meaningless. SkipWithError does not leave
            // the loop, hence the break.
            if (knob.GetNormalized() == before) {
                state.SkipWithError("The knob did not move.");
                break;
            }
        }
    });
}
BENCHMARK(OneStepOfADraggedKnob)->Unit(benchmark::kMillisecond);

} // namespace
