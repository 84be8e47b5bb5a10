/*
 * Times how fast the GUI thread answers a call and how fast it closes a window under modal
 * dialogs, and measures the processor time of a window at rest. Each benchmark makes a
 * YOpenEditor, which starts the GUI thread, creates the window on it and also destroys it there.
 */
#include "gui/window/YGUIThread.h"
#include "gui/window/YWindows.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/gui/YPlainStyle.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <latch>
#include <thread>

namespace {

// A window like an editor: 1000 x 700, with the timer of its meters.
class YEditorWindow : public YWindow {
public:
    YEditorWindow()
    {
        minClientSize = {1000, 700};
        SetTimer(50);
    }
    void OnTimer() override { }
};

// The GUI thread with such a window: on the X server that DISPLAY names, or else in memory.
class YOpenEditor {
public:
    explicit YOpenEditor(benchmark::State& state)
    {
        const auto initialize = [] {
            InitializeYWindows(GetModuleInstance(), std::make_unique<YPlainStyle>());
        };
        // If the first Start fails, the desktop in memory has to exist before the second.
        if (!YGUIThread::Start(initialize)) {
            memory.emplace();
            YGUIThread::Start(initialize);
        }
        state.SetLabel(memory ? "in memory, where no timer ticks" : "on X11");
        YGUIThread::Call([this] {
            window.emplace().ShowWindow();
            window->UpdateWindow();
        });
    }
    ~YOpenEditor()
    {
        YGUIThread::CallToClose(nullptr, [this] { window.reset(); });
    }

    std::optional<MemoryDesktop> memory;
    YModuleHold module;
    std::optional<YEditorWindow> window;
};

// ShowModal does not return until its dialog ends, so the next level is posted beforehand and runs
// inside the loop of this dialog. A count of 3 leads to calls with 2 and 1, and the last counts
// down the latch from within the third loop. The posted function refers to locals, which live as
// long as ShowModal runs.
void RunNestedDialogs(YControl& owner, int count, std::latch& innermostRuns)
{
    YWindow dialog;
    dialog.minClientSize = {400, 300};
    dialog.closeOnFocusLoss = false;
    YGUIThread::Post([&] {
        if (count > 1) {
            RunNestedDialogs(dialog, count - 1, innermostRuns);
        } else {
            innermostRuns.count_down();
        }
    });
    dialog.ShowModal(&owner);
}

// At most 0.2 ms.
void CallToTheIdleGUIThread(benchmark::State& state)
{
    const YOpenEditor editor(state);
    for (auto _ : state) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1)); // until it is asleep again
        const auto start = std::chrono::steady_clock::now();
        YGUIThread::Call([] {});
        // Manual time leaves the sleep above out of the result.
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}
BENCHMARK(CallToTheIdleGUIThread)->UseManualTime()->Iterations(1000)->Unit(benchmark::kMillisecond);

// At most 50 ms.
void ClosingUnderThreeModalRuns(benchmark::State& state)
{
    YOpenEditor editor(state);
    for (auto _ : state) {
        state.PauseTiming();
        std::latch innermostRuns(1);
        YGUIThread::Post([&] {
            editor.window->ShowWindow();
            RunNestedDialogs(*editor.window, 3, innermostRuns);
        });
        // The clock may start only when all three dialogs are running.
        innermostRuns.wait();
        state.ResumeTiming();
        YGUIThread::CallToClose(nullptr, [&] { editor.window->HideWindow(); });
    }
}
BENCHMARK(ClosingUnderThreeModalRuns)->UseRealTime()->Iterations(50)->Unit(benchmark::kMillisecond);

// At most 1% of a core, in all threads together.
void AnOpenWindowAtRest(benchmark::State& state)
{
    constexpr int kSeconds = 3;

    const YOpenEditor editor(state);
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    // On POSIX systems this is the processor time of the whole process, so it includes the GUI
    // thread while this one sleeps. 0.03 s used in 3 s give 1 percent.
    const std::clock_t start = std::clock();
    for (auto _ : state) {
        std::this_thread::sleep_for(std::chrono::seconds(kSeconds));
    }
    state.counters["percentOfACore"] = 100.0 * (std::clock() - start) / CLOCKS_PER_SEC / kSeconds;
}
// The percentage is divided by kSeconds just once, so it holds for a single iteration.
BENCHMARK(AnOpenWindowAtRest)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
