/*
 * Times a drag on the colour strip that a click on a colour button brings up. The pointer is
 * pressed once and then moved in a loop on the GUI thread, which also handles the events and waits
 * for the painting within each step. The button changes the local colour, which shows whether a
 * step had an effect.
 */
#include "gui/dialogs/YColorSelectButton.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

namespace {

// At most 4 ms, from the desktop to the finished picture.
void OneDragStepOnTheColorStrip(benchmark::State& state)
{
    YColor color{40, 80, 200, 255};
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    desktop.Show(
        [&](YWindow& window) { window.AddLayout<YLayoutTop>().Add<YColorSelectButton>("color", &color); });
    desktop.Click("color");
    const YTarget strip("field", YPoint{284, 128});
    const YPoint middle = desktop.Locate(strip);
    desktop.Press(strip);
    desktop.Run([&] {
        int32_t way = 20;
        for (auto _ : state) {
            const YColor before = color;
            // The pointer swings between 20 pixels above and below the middle.
            way = -way;
            desktop.GetMemory().MovePointer({middle.x, middle.y + way});
            desktop.GetMemory().WaitUntilIdle();
            YGUIThread::ExecuteEvents();
            desktop.GetMemory().WaitUntilIdle();
            if (color == before) {
                state.SkipWithError("The colour did not change.");
                break;
            }
        }
    });
}
BENCHMARK(OneDragStepOnTheColorStrip)->Unit(benchmark::kMillisecond);

} // namespace
