/*
 * Draws random values for the host parameters, the multi parameters and the modulators. Changes
 * made here run inside ChangeEverything, while the smart variant first takes values from presets
 * under RunGuarded alone and goes on only if that gave a positive result. Both ways can end in
 * GenerateRandomSettingsForLFOs, where a coin decides between new modulators and restoring all of
 * them.
 */
#include "adapter/YEffectAdapter.h"
#include "core/RandomDraws.h"
#include "plugin/YAudioEffectPlugin.h"

#include <cmath>

void YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettings(double amount)
{
    ChangeEverything("YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettings",
        [&] { RandomizeParameters(amount); });
}

void YAudioEffectPluginToAudioPluginAdapter::RandomizeParameters(double amount)
{
    for (AutomationAdapter* adapter : GetAutomationAdapters()) {
        adapter->Randomize(amount);
    }
    // Doubles next to 1 differ from it by about 1e-16, so this tolerance admits exactly 1 and
    // nothing else. An amount of 0.999 moves the parameters but leaves the modulators alone.
    if (std::abs(amount - 1) < 1e-50) {
        GenerateRandomSettingsForLFOs();
    }
}

int32_t YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsSmart()
{
    static constexpr char kEntry[] = "YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsSmart";

    int32_t result = 0;
    RunGuarded(kEntry, [&] { // without locks, since the preset tells the host of its values
        result = settingsPresets ? settingsPresets->RandomizeFromPresets() : 0;
    });
    // Without presets the result is 0, and then neither the special parameters nor the modulators
    // are touched.
    if (result > 0) {
        ChangeEverything(kEntry, [&] {
            if (effect) {
                effect->RandomizeSpecialParameters();
                effect->RandomizeParameterGroups();
            }
            GenerateRandomSettingsForLFOs();
        });
    }
    return result;
}

static bool IsNamed(const YMultiParameter& multiParameter)
{
    // Held only for reading the name, so it is free again before the caller randomizes and applies
    // the value.
    const YLockGuard guard(MultiParametersLock);
    return !multiParameter.name.IsEmpty();
}

void YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsForMultiParameters(double amount)
{
    ChangeEverything("YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsForMultiParameters", [&] {
        for (YMultiParameter& multiParameter : multiParameters) {
            if (IsNamed(multiParameter)) {
                multiParameter.value.Randomize(amount, true);
                multiParameter.ApplyValue(YMultiParameter::Notify::Nobody);
            }
        }
    });
}

void YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsForLFOs()
{
    if (DrawCoin()) {
        GenerateRandomModulators();
    } else {
        RestoreAllModulators();
    }
}
