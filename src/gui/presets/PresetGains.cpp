/*
 * Goes through the presets of a library, lets the plugin measure the gain of each and replaces the
 * preset by a corrected one. A modal progress window drives this from its timer: a preset is
 * loaded, left to play for a fixed time, then stored before the next is loaded. The index, the
 * library copy and the pointer to the measured preset carry the state from one tick to the next.
 */
#include "gui/presets/PresetGains.h"

#include "core/YException.h"
#include "core/text/Translation.h"
#include "gui/dialogs/YProgressWindow.h"
#include "gui/window/YWindows.h"
#include "plugin/YAudioPlugin.h"
#include "presets/PresetChanges.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"
#include "windows/Windows.h"

namespace {

constexpr double kMeasuredSeconds = 3;
// This is waiting time for each preset and exceeds the 3 seconds of kMeasuredSeconds. Twenty
// presets thus take at least 100 seconds.
constexpr uint32_t kMillisecondsPerPreset = 5000;
constexpr int32_t kTickMilliseconds = 250;

// Its timer does the work, so that all windows live on while a preset is measured.
class YPresetGainsWindow : public YProgressWindow {
public:
    YPresetGainsWindow(YAudioPlugin& plugin, YPresetManager& manager, int32_t count, YControl* ownerControl,
        std::function<bool()> isObsolete)
        : YProgressWindow(TranslateText("Processing presets"), ownerControl,
            {.maximum = static_cast<double>(count), .caption = TranslateText("Processing presets")})
        , plugin(plugin)
        , manager(manager)
        , count(count)
        , isObsolete(std::move(isObsolete))
    {
    }

    // Gives the message of what has stopped it, if anything.
    std::optional<YString> Run(YControl* ownerControl)
    {
        // With no preset that can be loaded the window is not shown, and the result is empty as
        // after a success.
        if (LoadNextPreset()) {
            ShowModal(ownerControl);
        }
        return failure;
    }

    void UpdateWindowRect() override
    {
        if (!timerRunning) {
            SetTimer(kTickMilliseconds);
        }
        YProgressWindow::UpdateWindowRect();
    }

    void OnTimer() override
    {
        YProgressWindow::OnTimer();
        // This comes before any use of the plugin or the manager in this tick. Ending here leaves
        // the failure empty, so no message follows.
        if (isObsolete()) {
            return EndModal(YModalValue::Cancel);
        }
        // The unsigned difference stays right when the millisecond counter wraps: from 0xFFFFFF00
        // to 0x00000100 it gives 512.
        if (!measured || timeGetTime() - startTime < kMillisecondsPerPreset
            || YWindows::AreRunsEnding(*this)) {
            return;
        }
        try {
            // The pointer is cleared before the work begins, so a tick that arrives during the
            // storing finds null and returns above instead of storing twice.
            StoreCorrected(*std::exchange(measured, nullptr));
            SetProgress(index + 1);
            if (LoadNextPreset()) {
                return;
            }
        } catch (const YException& error) {
            // An error ends the whole run. Its text is kept for Run to return once the window has
            // closed.
            failure = error.GetMessage();
        }
        EndModal(YModalValue::OK);
    }

private:
    bool LoadNextPreset() // that can be loaded
    {
        // The library is fetched again for every preset, since the previous step may have replaced
        // one in it. It is a member because the measured pointer leads into it until the next tick
        // that stores.
        library.emplace(manager.GetLibrary());
        const YArray<YXMLItem*> presets = library->ReadPresets();
        // The index starts at -1 and also moves past presets that fail to load. The smaller bound
        // covers a library that has shrunk since the count was taken.
        while (++index < std::min(count, presets.GetCount())) {
            bool isLoaded = false;
            RunGuarded("ProcessPresetGains",
                [&] { isLoaded = manager.LoadPresetItem(*presets[index], GetOwner()); });
            if (isLoaded) {
                // StoreCorrected compares this with the index to tell whether the measured preset
                // is still the loaded one.
                manager.currentPresetIndex = index;
                measured = presets[index];
                startTime = timeGetTime();
                plugin.InitProcessing(); // starts to measure anew
                return true;
            }
        }
        return false;
    }

    void StoreCorrected(const YXMLItem& old)
    {
        if (manager.currentPresetIndex != index) {
            return; // MIDI or the host has loaded another one
        }
        if (!plugin.ApplyGainCorrection(plugin.TakeMeasuredGain())) {
            throw TranslatedError(YErrorKind::General, "No sound has been processed.");
        }
        YXMLItem preset = CreateReplacement(old);
        // The old preset is replaced only if the target has agreed to fill the new one; otherwise
        // it stays as it was and the run continues.
        if (manager.target.AddPreset(preset, count, GetOwner(), true)) {
            ReplacePreset(manager.GetLibrary(), old, preset);
        }
    }

    YAudioPlugin& plugin;
    YPresetManager& manager;
    const int32_t count;
    const std::function<bool()> isObsolete;
    int32_t index = -1;
    std::optional<YPresetLibrary> library; // as it was when that preset was loaded
    const YXMLItem* measured = nullptr;
    uint32_t startTime = 0;
    std::optional<YString> failure;
};

} // namespace

void ProcessPresetGains(
    YAudioPlugin& plugin, YPresetManager& manager, YControl* owner, std::function<bool()> isObsolete)
{
    plugin.settings.gainCompensation = true;
    plugin.settings.gainCompensationSeconds = kMeasuredSeconds;
    plugin.InitProcessing();

    const YControlWatch watchedOwner(owner);
    const int32_t count = manager.GetLibrary().ReadPresets().GetCount();
    const std::optional<YString> failure =
        YPresetGainsWindow(plugin, manager, count, owner, std::move(isObsolete)).Run(owner);
    // The watch is tested first, so an owner that has been deleted is not dereferenced. Without an
    // owner from the start, the message is still shown.
    const bool isLeft = owner && (!watchedOwner || YWindows::AreRunsEnding(*owner));
    if (failure && !isLeft) {
        ShowErrorMessage(*failure, owner);
    }
}
