/*
 * Times how long a file dialog takes to open again in a large folder. The files are made and the
 * first dialog is sent to the folder before the loop; each iteration then closes the dialog with
 * the clock stopped and times the making of the next.
 */
#include "gui/dialogs/YFileDialog.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

#include <fstream>

namespace {

// From its making until it is painted and idle.
void FileDialogReopensIn10000Files(benchmark::State& state)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    const std::filesystem::path folder = Machine::NativePath(u"C:/Takes");
    std::filesystem::create_directories(folder);
    for (int i = 0; i < 10000; ++i) {
        std::ofstream(folder / ("Take " + std::to_string(i) + ".wav"));
    }
    YArray<FileTypeFilter> filters = CreateFileFilters("Audio files", "wav;mp3");
    filters.Add({"All files", {}});
    const auto show = [&]() -> YFileDialog& {
        return desktop.Show<YFileDialog>("Takes", YFileDialogMode::Open, "Load", filters);
    };

    YFileDialog* dialog = &show();
    desktop.Run([&] { dialog->GoToPath("C:/Takes"); });
    for (auto _ : state) {
        state.PauseTiming();
        desktop.Run([&] { dialog->Close(); });
        state.ResumeTiming();
        dialog = &show();
    }
    // No path was given to the later dialogs, so this proves that the last one came back to the
    // folder.
    if (dialog->GetFilePath() != "C:/Takes/Take 0.wav") {
        state.SkipWithError("The dialog opened elsewhere.");
    }
}
BENCHMARK(FileDialogReopensIn10000Files)->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
