/*
 * Corrects the output gain from a gain measurement. If compensation is on, the value measured so
 * far is taken and applied at once; otherwise a measurement runs behind a modal progress window
 * and is applied only if its time ran out without a cancel.
 */
#include "editor/frame/OptimalOutputGain.h"

#include "adapter/YEffectAdapter.h"
#include "adapter/YGainMeasurement.h"
#include "core/text/Translation.h"
#include "gui/dialogs/YProgressWindow.h"
#include "gui/window/YWindows.h"
#include "windows/Windows.h"

namespace {

// Together these give the measuring time: 40 steps of 100 ms are 4 seconds.
constexpr int32_t kStepCount = 40;
constexpr int32_t kStepMilliseconds = 100;

// Ends with OK when the time is up. It waits by its timer, so that all windows live on meanwhile.
class YMeasuringWindow : public YProgressWindow {
public:
    explicit YMeasuringWindow(YControl& ownerControl)
        : YProgressWindow(
            TranslateText("Computing optimal output gain using AGC"), &ownerControl, {.maximum = kStepCount})
    {
    }

    void UpdateWindowRect() override
    {
        // This method may be called repeatedly, and the timer must be started only once.
        if (!timerRunning) {
            SetTimer(kStepMilliseconds);
        }
        YProgressWindow::UpdateWindowRect();
    }

    void OnTimer() override
    {
        YProgressWindow::OnTimer();
        // Progress follows the clock, not the number of timer calls, so late calls do not lengthen
        // the measurement: 1234 ms give step 12. Unsigned subtraction stays right when timeGetTime
        // wraps around to 0.
        const uint32_t steps = (timeGetTime() - startTime) / kStepMilliseconds;
        if (IsCancelled()) {
            EndModal(YModalValue::Cancel);
        } else if (steps >= kStepCount) {
            EndModal(YModalValue::OK);
        } else {
            RunGuarded("ComputeOptimalOutputGain", [&] { SetProgress(steps); });
        }
    }

private:
    void OnCancelled() override { EndModal(YModalValue::Cancel); }

    const uint32_t startTime = timeGetTime();
};

} // namespace

void ComputeOptimalOutputGain(YEffectAdapter& plugin, YControl& owner)
{
    if (plugin.settings.gainCompensation) {
        plugin.ApplyGainCorrection(plugin.TakeMeasuredGain());
        return;
    }
    // Begun before the window opens and in scope until the function returns, so it spans the whole
    // wait.
    YGainMeasurement measurement(plugin);
    const YCursorOverride busy(YStdCursor::Wait);
    YMeasuringWindow window(owner);
    // The time may run out while the user is asked whether to cancel.
    if (window.ShowModal(&owner) == YModalValue::OK && !window.IsCancelled()) {
        measurement.Apply();
    }
}
