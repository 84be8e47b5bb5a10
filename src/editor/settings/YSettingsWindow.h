#pragma once

#include "gui/widgets/YCheckBox.h"
#include "gui/window/YWindow.h"
#include "values/SoundIdentifiers.h"

#include <functional>

class YAudioEffectPluginToAudioPluginMultiBandAdapter;
class YProductLink;

// The settings that are no host parameters: the user's preferences, defaults for new instances, and how this
// one processes. It reads them once, and each change holds at once.
class YSettingsWindow : public YWindow {
public:
    YSettingsWindow(YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter, YProductLink& product);

private:
    using Apply = std::function<void(bool isChecked)>;

    void AddGeneralPanel(YControl& panel);
    void AddExchangeRow(YControl& panel);
    void AddDefaultBands(YControl& panel);
    void AddCrossoverPanel(YControl& panel);
    void AddSlopeSelector(YControl& panel);
    void AddChannelModePanel(YControl& panel);
    void AddProtectionPanel(YControl& panel);

    // In a strip of its own, which is the panel's last layout afterwards.
    YCheckBox& AddOption(
        YControl& panel, const YString& name, const YString& markup, const YCheckSource& state, Apply apply);

    void OnOptionChange(YOnNotifyParams& change);
    void OnExchangeNowClick();
    void OnDefaultBandsChange();
    void OnCrossoverSlopeChange();
    void OnSurroundSettingsClick();
    void ChangeAutomationCompatibility(bool isOn);
    void ActivateSurround(bool isOn);
    void RunReportingErrors(const std::function<void()>& change);

    YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter;
    YProductLink& product;

    struct Option {
        const YCheckBox* box;
        Apply apply;
    };
    std::vector<Option> options;
    YCheckBoxGroup crossoverGroup, channelModeGroup, protectionGroup;
    YAudioFilters::CrossoverGeneralizedType crossoverSlope;
    int32_t defaultBandCount;
};
