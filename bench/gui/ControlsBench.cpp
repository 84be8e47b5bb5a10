/*
 * Times building, resizing, repainting and moving the mouse over a window crowded with nested
 * controls. Measure makes the window on a desktop in memory, checks its sizes, clicks a button and
 * then runs the whole timed loop inside one call on the GUI thread, so that the handover between
 * threads is not part of a step. Each step receives a running count, from which some derive a size
 * or a position.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/window/YControlContent.h"
#include "gui/window/YControlInvalidator.h"
#include "tests/gui/YDesktopDriver.h"

#include <benchmark/benchmark.h>

namespace {

constexpr YSize kWindowSize{1000, 700};

// 516 controls in six levels: 4 rows of 2 panels of 3 lines of 2 groups of 3 cells, each with a button of
// 40 x 40 and a label.
class YCrowdedWindow : public YWindow {
public:
    YCrowdedWindow()
    {
        Divide(*this, 0);
        Realize();
        SetSize(kWindowSize);
        ShowWindow();
        UpdateWindow();
    }

    std::vector<YControl*> buttons;

private:
    // Calls itself once for each part until level 5, which has no entry in kParts and gets the
    // button and the label. That makes 4 + 8 + 24 + 48 + 144 containers and 2 x 144 controls in
    // the cells, 516 in all.
    void Divide(YControl& control, size_t level)
    {
        constexpr std::array kParts{4, 2, 3, 2, 3};
        const YAxis along = level == 0 || level == 2 ? YAxis::Vertical : YAxis::Horizontal;
        YLayout& layout = control.AddLayout<YLayoutClient>(along);
        layout.layoutSpace = -2; // so that all fits
        // Has to come before the loop, which would otherwise read kParts past its end.
        if (level == kParts.size()) {
            return FillCell(layout);
        }
        for (int32_t i = 0; i < kParts[level]; ++i) {
            YControl& part = layout.Add<YControl>({});
            part.controlType = level % 2 ? YControlType::Panel : YControlType::Empty;
            Divide(part, level + 1);
        }
    }

    void FillCell(YLayout& layout)
    {
        auto& button = layout.Add<YControlContent>({}, YContentData::CreateWithStdIcon(YStdIcon::Play));
        button.minClientSize = {36, 36};
        button.layoutRatio = {};
        button.hotTracking = true;
        buttons.push_back(&button);
        layout.Add<YControlContent>({}, YContentData::CreateWithText("Mix")).controlType =
            YControlType::Static;
    }
};

// Runs the steps on the GUI thread.
template <typename Step> void Measure(benchmark::State& state, const Step& step)
{
    YDesktopDriver desktop;
    auto& window = desktop.Make<YCrowdedWindow>();
    // A time is comparable only for this geometry, so another size ends the run with an error
    // instead of a figure.
    if (window.size != kWindowSize || window.buttons[0]->size != YSize{40, 40}) {
        return state.SkipWithError(
            ("Other sizes than the limits are meant for:\n" + desktop.DescribeWindows()).c_str());
    }
    desktop.Click(*window.buttons[0]);
    desktop.Run([&] {
        int32_t count = 0;
        for (auto _ : state) {
            step(desktop, window, count++);
        }
    });
}

// At most 60 ms. Deleting it is counted too.
void BuildingLayingOutAndFirstPaint(benchmark::State& state)
{
    // The constructor itself lays out, shows and updates the window, so a temporary is the whole
    // step.
    Measure(state, [](YDesktopDriver&, YCrowdedWindow&, int32_t) { YCrowdedWindow(); });
}
BENCHMARK(BuildingLayingOutAndFirstPaint)->Unit(benchmark::kMillisecond);

// At most 25 ms.
void OneStepOfAResize(benchmark::State& state)
{
    Measure(state, [](YDesktopDriver& desktop, YCrowdedWindow& window, int32_t count) {
        // Alternates between 1 and 21 pixels more than kWindowSize, so that no step, not even the
        // first, sets the size that the window already has.
        const int32_t more = 1 + count % 2 * 20;
        window.SetSize(kWindowSize + YSize{more, more});
        desktop.GetMemory().WaitUntilIdle();
    });
}
BENCHMARK(OneStepOfAResize)->Unit(benchmark::kMillisecond);

void RepaintingTheWholeWindow(benchmark::State& state)
{
    Measure(state, [](YDesktopDriver&, YCrowdedWindow& window, int32_t) { window.RepaintNow(); });
}
BENCHMARK(RepaintingTheWholeWindow)->Unit(benchmark::kMillisecond);

// At most 1/30 of that.
void RepaintingOneControl(benchmark::State& state)
{
    Measure(
        state, [](YDesktopDriver&, YCrowdedWindow& window, int32_t) { window.buttons[70]->RepaintNow(); });
}
BENCHMARK(RepaintingOneControl)->Unit(benchmark::kMillisecond);

// At most 0.1 ms, from the desktop to the control. Every 32nd move enters another button, and two repaint.
void AMouseMoveSixLevelsDeep(benchmark::State& state)
{
    Measure(state, [](YDesktopDriver& desktop, YCrowdedWindow& window, int32_t count) {
        // Move 31 is 35 pixels right of the corner of button 0, and move 32 is 4 pixels right of
        // that of button 1. After all 144 buttons it starts again at the first.
        const YPoint corner = window.buttons[count / 32 % window.buttons.size()]->GetScreenPosition();
        desktop.GetMemory().MovePointer({corner.x + 4 + count % 32, corner.y + 20});
        desktop.GetMemory().WaitUntilIdle();
    });
}
BENCHMARK(AMouseMoveSixLevelsDeep)->Unit(benchmark::kMillisecond);

// No lock and no allocation: a few nanoseconds.
void InvalidateAll(benchmark::State& state)
{
    YControlInvalidator invalidator;
    YDesktopDriver desktop;
    invalidator.SetControl(&desktop.Make<YCrowdedWindow>());
    for (auto _ : state) {
        invalidator.InvalidateAll();
    }
    // The invalidator is declared before the desktop and so destroyed after it. It must let go of
    // the window while the desktop still exists.
    desktop.Run([&] { invalidator.SetControl(nullptr); });
}
BENCHMARK(InvalidateAll);

} // namespace
