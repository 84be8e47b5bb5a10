/*
 * Times typing into a long text and pasting into a single line, with keys sent to an edit that
 * ShowEdit has shown and clicked. The loops run outside the GUI thread, and real time also covers
 * what that thread does. A check of the length at the end turns lost keys into an error.
 */
#include "core/Clipboard.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/widgets/YEdit.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"

#include <benchmark/benchmark.h>

namespace {

YString MakeWords(int64_t length)
{
    YString text;
    // Overshoots and then cuts: for 20,000 characters, 1,429 repeats of 14 make 20,006.
    while (text.GetLength() < length) {
        text.Append("a third above ");
    }
    return text.SubString(0, static_cast<int>(length));
}

template <typename Edit> YEdit& ShowEdit(YDesktopDriver& desktop, const YString& text, YSize size)
{
    desktop.Show([&](YWindow& window) {
        window.AddLayout<YLayoutVertical>().Add<Edit>("edit", text).minClientSize = size;
    });
    desktop.Click("edit");
    return desktop.Find<YEdit>("edit");
}

// At most 5 ms, from the desktop to the finished picture.
void TypingInto20000Characters(benchmark::State& state)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    const YEdit& edit = ShowEdit<YMultiLineEdit>(desktop, MakeWords(20'000), {600, 400});
    for (auto _ : state) {
        desktop.Type("x");
    }
    if (edit.GetText().GetLength() != 20'000 + state.iterations()) {
        state.SkipWithError("Nothing was typed.");
    }
}
BENCHMARK(TypingInto20000Characters)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(200);

// Ten times the text costs at most 15 times as much.
void PastingIntoOneLine(benchmark::State& state)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    const YEdit& edit = ShowEdit<YEdit>(desktop, {}, {300, 0});
    desktop.Run([&] { SetClipboardText(MakeWords(state.range(0))); });
    for (auto _ : state) {
        // Selects the previous paste, so that the next one replaces it and the length stays the
        // same however many iterations run.
        desktop.PressKey(KeyCodeOf('A'), YKey::Ctrl);
        desktop.PressKey(KeyCodeOf('V'), YKey::Ctrl);
    }
    if (edit.GetText().GetLength() != state.range(0)) {
        state.SkipWithError("Nothing was pasted.");
    }
}
BENCHMARK(PastingIntoOneLine)->Unit(benchmark::kMillisecond)->UseRealTime()->Arg(10'000)->Arg(100'000);

} // namespace
