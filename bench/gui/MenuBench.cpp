/*
 * Times building and showing a menu of 30 rows, and filling larger ones that are not shown. The
 * menus are made and destroyed inside the loop on the GUI thread, so their destruction counts as
 * well.
 */
#include "core/text/NumberText.h"
#include "gui/lists/YMenu.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

namespace {

void AddRows(YMenu& menu, int64_t count)
{
    for (int64_t number = 0; number < count; ++number) {
        // The remainder keeps the icon between 0 and 29, so row 30 has the same one as row 0.
        menu.AddItem("Command " + IntegerToString(number), static_cast<YStdIcon>(number % 30), number);
    }
}

// At most 20 ms, from the constructor to the finished picture.
void AMenuOf30Rows(benchmark::State& state)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    desktop.Run([&] {
        for (auto _ : state) {
            YMenu menu;
            AddRows(menu, 30);
            menu.Show(nullptr);
            menu.UpdateWindow();
        }
    });
}
BENCHMARK(AMenuOf30Rows)->Unit(benchmark::kMillisecond);

// 10,000 at most 15 times the cost of 1,000.
void AddingRowsToAMenu(benchmark::State& state)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    desktop.Run([&] {
        for (auto _ : state) {
            YMenu menu;
            AddRows(menu, state.range(0));
        }
    });
}
BENCHMARK(AddingRowsToAMenu)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

} // namespace
