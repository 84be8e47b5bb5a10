/*
 * Times a tree and a file list that hold about 10,000 entries. The controls are shown alone in a
 * window of a desktop driver and are filled or changed through its Run, while key presses go
 * through the driver itself. Listing the file names without any control gives the base against
 * which the file list can be judged.
 */
#include "core/files/DirectorySearch.h"
#include "core/text/NumberText.h"
#include "gui/trees/YFileListBox.h"
#include "gui/trees/YTreeControl.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

#include <fstream>

namespace {

constexpr int32_t kCount = 10000;

template <typename Control> Control& ShowAlone(YDesktopDriver& desktop)
{
    // Set inside the callback and dereferenced after Show, which must therefore have run the
    // callback before it returns.
    Control* control = nullptr;
    desktop.Show([&](YWindow& window) {
        control = &window.Add<Control>("shown");
        control->minClientSize = {300, 600};
        window.SetClientControl(control);
    });
    return *control;
}

// Near the end, where the walks are longest. Each step scrolls.
void TreeDownKey(benchmark::State& state)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    auto& tree = ShowAlone<YTreeControl>(desktop);
    desktop.Run([&] {
        YTreeControlItem& root = tree.CreateRootItem("Root");
        // 100 folders with 99 children each: with the folders themselves that is 100 * 100 =
        // 10,000 items below the root.
        for (int32_t group = 0; group < kCount / 100; ++group) {
            YTreeControlItem& folder = root.AddChild(IntegerToString(group));
            for (int32_t i = 1; i < 100; ++i) {
                folder.AddChild(IntegerToString(i));
            }
        }
        // Index 9000, which leaves room for the 900 key presses fixed below. With many more
        // iterations the selection could reach the end, where a press has nothing left to do.
        tree.SetSelectedItem(tree.GetItemByIndex(kCount - 1000));
        tree.EnsureVisible(tree.GetSelectedItem());
        tree.SetFocus();
    });
    for (auto _ : state) {
        desktop.PressKey(YKeyCode::Down);
    }
}
BENCHMARK(TreeDownKey)->Iterations(900)->UseRealTime()->Unit(benchmark::kMillisecond);

void MakeFiles()
{
    const std::filesystem::path folder = Machine::NativePath(u"C:/Files");
    std::filesystem::create_directories(folder);
    for (int32_t i = 0; i < kCount; ++i) {
        // The temporary stream creates an empty file and closes it at the end of the statement, so
        // no more than one is open at a time.
        std::ofstream(folder / ("Take " + std::to_string(i) + ".wav"));
    }
}

void FileNamesAlone(benchmark::State& state)
{
    const ScratchFolder scratch;
    MakeFiles();
    for (auto _ : state) {
        // A new list for each pass, so that names do not pile up.
        YStringList names;
        ListFiles({.files = true}, "C:/Files", "C:/Files", false, names);
    }
}
BENCHMARK(FileNamesAlone)->Iterations(10)->UseRealTime()->Unit(benchmark::kMillisecond);

void FileListWithIcons(benchmark::State& state)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    MakeFiles();
    auto& list = ShowAlone<YFileListBox>(desktop);
    for (auto _ : state) {
        desktop.Run([&] { list.ReadDirectory("C:/Files"); });
    }
}
// By the wall clock, since the processor time of the calling thread would miss what other threads
// do.
BENCHMARK(FileListWithIcons)->Iterations(10)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
