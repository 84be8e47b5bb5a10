#include "core/text/NumberText.h"
#include "gui/lists/YListBox.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

namespace {

// The arguments of each benchmark: the number of rows, and whether they are measured, in three columns.
class YListWindow : public YWindow {
public:
    explicit YListWindow(const benchmark::State& state)
        : list(Add<YStringListBox>("list"))
    {
        list.minClientSize = {450, 400};
        if (state.range(1) != 0) {
            list.SetItemHeight(YStringListBox::kMeasuredHeight);
            list.SetColumnCount(3);
        }
        SetClientControl(&list);
        AddRows(state.range(0));
    }

    void AddRows(int64_t count)
    {
        for (int64_t number = 0; number < count; ++number) {
            list.AddItem("Preset " + IntegerToString(10000 + number));
        }
    }

    YStringListBox& list;
};

// Runs the steps on the GUI thread, each up to the finished picture, in the middle of the list.
template <typename Step> void Measure(benchmark::State& state, const Step& step)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    auto& window = desktop.Show<YListWindow>(state);
    desktop.Click(window.list);
    desktop.Run([&] {
        window.list.SetFirstVisible(window.list.GetItemCount() / 2);
        int32_t count = 0;
        for (auto _ : state) {
            step(desktop.GetMemory(), window, count++);
            YWindows::Get().GetWindowSystem().ProcessPendingMessages(); // the scroll bar posts its change
            window.UpdateWindow();
        }
    });
}

// This and the next: with 10,000 rows at most 1.5 times the cost of 500.
void AScrollStepInAList(benchmark::State& state)
{
    Measure(state, [&state](MemoryDesktop& memory, YListWindow& window, int32_t count) {
        if (count == 1 && window.list.GetFirstVisible() <= state.range(0) / 2) {
            state.SkipWithError("The wheel has not scrolled.");
        }
        memory.TurnWheel(count % 2 ? 1 : -1);
    });
}
BENCHMARK(AScrollStepInAList)->ArgsProduct({{500, 10000}, {0, 1}})->Unit(benchmark::kMillisecond);

void AClickInAList(benchmark::State& state)
{
    Measure(state, [](MemoryDesktop&, YListWindow& window, int32_t count) {
        const YPoint point = window.list.windowPosition + YPoint{50, 50 + count % 2 * 100};
        window.DispatchEvent({YEventType::LeftDown, point.x, point.y, YMouseButton::Left});
        window.DispatchEvent({YEventType::LeftUp, point.x, point.y});
    });
}
BENCHMARK(AClickInAList)->ArgsProduct({{500, 10000}, {0, 1}})->Unit(benchmark::kMillisecond);

// 10,000 at most 15 times the cost of 1,000.
void AddingRowsOneByOne(benchmark::State& state)
{
    Measure(state, [&state](MemoryDesktop&, YListWindow& window, int32_t) {
        window.list.RemoveAllItems();
        window.AddRows(state.range(0));
    });
}
BENCHMARK(AddingRowsOneByOne)->ArgsProduct({{1000, 10000}, {0, 1}})->Unit(benchmark::kMillisecond);

} // namespace
