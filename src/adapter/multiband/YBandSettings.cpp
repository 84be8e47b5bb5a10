/*
 * Carries out what the user does with the effect of one band. Presets, pasting, reset and random
 * settings all change it through ChangeEffect, while saving, copying and the backup read it
 * through SaveEffect. Both take the modulation off under the plug-in's lock first, so that
 * momentary values of modulators never end up as settings.
 */
#include "adapter/multiband/YBandSettings.h"

#include "adapter/YReportedChange.h"
#include "adapter/YSettingsBackup.h"
#include "adapter/multiband/SettingsClipboard.h"
#include "adapter/multiband/YMultiBandAdapter.h"
#include "plugin/HeldKeys.h"
#include "plugin/YAudioEffectPlugin.h"
#include "presets/Crossbreeding.h"

YBandSettings::YBandSettings(YMultiBandAdapter& adapter, int32_t band)
    : presets("Velmora", *this)
    , adapter(adapter)
    , band(band)
{
}

// Changes the effect with blocks kept away, and shows what came of it.
template <typename Change> void YBandSettings::ChangeEffect(const Change& change)
{
    // Lives outside the inner block, so it ends only after the lock is released and the editor is
    // up to date.
    const YReportedChange reported(adapter);
    {
        const YLockGuard guard(adapter.pluginMutex);
        adapter.RestoreModulatedParameters(); // the modulators go on from the new values
        change(*adapter.bands[band].effect);
        adapter.BeginNewSound();
    }
    adapter.UpdateEditor();
    adapter.OnGlobalChange(YMultiBandAdapter::BandChange::Structure);
}

void YBandSettings::SaveEffect(YXMLItem& settings)
{
    const YLockGuard guard(adapter.pluginMutex);
    adapter.RestoreModulatedParameters();
    adapter.bands[band].effect->SaveSettings(settings);
}

bool YBandSettings::LoadPreset(YXMLItem& preset, YControlLink*)
{
    ChangeEffect([&](YPlugin& effect) { effect.LoadSettings(preset); });
    return true;
}

bool YBandSettings::AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing)
{
    if (!AskNewPresetName(preset, presetCount, owner, replacing)) {
        return false;
    }
    // Comes after the question, so a cancelled dialog leaves no settings in the preset.
    SaveEffect(preset);
    return true;
}

void YBandSettings::OnCopyClick()
{
    YXMLItem settings("Settings");
    SaveEffect(settings);
    CopySettings(settings);
}

void YBandSettings::OnPasteClick()
{
    YXMLItem settings;
    if (ReadCopiedSettings(YCopiedSettings::OfBand, settings)) {
        LoadPreset(settings, nullptr);
    }
}

void YBandSettings::OnResetClick()
{
    ChangeEffect([this](YPlugin&) { adapter.ResetEffect(band); });
}

void YBandSettings::OnRandomClick(uint32_t keys)
{
    constexpr double kVariation = 0.1;

    // A reference, so that the new backup stays with the band for a later click.
    std::shared_ptr<YSettingsBackup>& backup = adapter.bands[band].beforeRandom;
    // Shift goes before the other keys and takes back the last random change. Without a backup
    // nothing happens.
    if (keys & YKey::Shift) {
        if (backup) {
            backup->Restore([this](YXMLItem& settings) { LoadPreset(settings, nullptr); });
        }
        return;
    }
    backup = std::make_shared<YSettingsBackup>(adapter);
    // Has to come before the change. Each random click replaces the backup, so there is only one
    // step back.
    backup->Keep([this](YXMLItem& settings) { SaveEffect(settings); });
    if (keys & (YKey::Ctrl | YKey::Alt)) {
        // Ctrl wins when both keys are held: it varies by 0.1, Alt alone by 1.
        ChangeEffect([&](YPlugin& effect) { effect.Randomize(keys & YKey::Ctrl ? kVariation : 1); });
    } else {
        Randomize();
    }
}

void YBandSettings::Randomize()
{
    // The presets have their turn first. Their answer decides whether all is drawn anew or only
    // the special parameters and the groups.
    const bool isAllNew = NeedsMoreVariety(presets.RandomizeFromPresets());
    ChangeEffect([&](YPlugin& effect) {
        if (isAllNew) {
            effect.Randomize(1);
        } else {
            effect.RandomizeSpecialParameters();
            effect.RandomizeParameterGroups();
        }
    });
}
