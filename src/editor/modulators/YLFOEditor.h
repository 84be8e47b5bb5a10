#pragma once

#include "adapter/YSettingsBackup.h"
#include "core/threads/YSharedValue.h"
#include "editor/targets/YLiveWindows.h"
#include "gui/widgets/YControlValue.h"
#include "io/YEditorMode.h"
#include "values/SoundIdentifiers.h"

#include <functional>

class YADSREditor;
class YLFO;
class YParameterDescriptor;
class YSignalGeneratorEditor;
class YTabSet;
struct YLFOParameter;
template <typename Target> class YTargetPanel;

// The window of one modulator: a page for each of its modes, and beside them its targets.
class YLFOEditor : public YLiveWindow {
public:
    explicit YLFOEditor(YLFO& modulator);
    ~YLFOEditor() override;

    void Update(uint32_t parts) override;
    void Actualise() override; // all that the pages have handed in below; it tells the host nothing

    // ---- What pages are built with

    // A new page without a background, with its tab. They come in the order of the modes.
    YControl& AddPage(const char* title);

    // In the parent's last layout. The window follows it, and ties it to the host parameter of the setting.
    YControlValue& AddValueControl(YLayout& form, const YString& controlName, const char* label,
        YValueHolder value, const YString& helpText, const YParameterDescriptor& setting);

    // The switch "enabled" in the caption of a panel, whose content is enabled while it is on.
    YCaptionButton& AddPanelSwitch(YControl& panel, YSharedValue<bool>& state, const char* helpText);

    void Follow(YControl& control); // Actualise reaches it
    void Follow(std::function<void()> refresh); // runs in each Actualise, as to enable what can be used

    // The window follows them, and the host hears of their edits.
    void Connect(YSignalGeneratorEditor& editor);
    void Connect(YADSREditor& editor);

    void OnFollowerTimeChange(); // a handler for all that the follower must be set up for anew
    void OnAdvancedDetectorSettingsClick();

    YLFO& modulator;
    const YEditorMode kind; // of all value controls

private:
    YCaptionButton& AddSwitch(YControl& host, const char* buttonName, YContentRef content,
        YSharedValue<bool>& state, const char* helpText);
    void AddCaptionButtons();
    void AddModeTabs(YControl& holder);

    void OnModeTabChange();
    void OnRandomClick();
    void OnCopyModulator();
    void OnPasteModulator();

    YTabSet* modeTabs = nullptr;
    YLayout* pages = nullptr;
    YTargetPanel<YLFOParameter>* targets = nullptr;
    YModulatorMode shownMode = YModulatorMode::Normal; // at the last refresh
    std::vector<std::function<void()>> refreshes;
    YSettingsBackup beforeRandom;
    std::unique_ptr<YControl> detectorWindow;
};
