#include "adapter/StoredSettings.h"
#include "adapter/YEffectAdapter.h"
#include "core/YException.h"
#include "core/text/NumberText.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/parameters/YNameGuessingLimit.h"

// ---- What stands before the settings of effects and modulation

static void StoreSurroundChannels(const YStoreContext& context, YSharedValue<bool> (&channels)[8])
{
    static const YString kName = "SurroundChannelsEnable";

    if (context.IsStoring()) {
        YString text;
        for (const bool isEnabled : channels) {
            text.Append(isEnabled ? u'1' : u'0');
        }
        context.item->SetAttribute(kName, text);
        return;
    }
    const YString text = context.GetAttribute(kName); // a shorter one leaves the others as they are
    for (int32_t i = 0; i < std::min<int32_t>(text.GetLength(), 8); ++i) {
        channels[i] = text[i] != u'0';
    }
}

// Without the surround configuration there is no such mode.
static void DropUnknownMode(YProcessingSettings& settings, int32_t groupSize)
{
    if (settings.channelMode == YChannelMode::Surround && groupSize <= 2) {
        settings.channelMode = YChannelMode::LeftAndRight;
    }
}

static void StoreChannelMode(const YStoreContext& context, YProcessingSettings& settings, int32_t groupSize)
{
    YXMLItem& item = *context.item;
    if (context.IsStoring()) {
        DropUnknownMode(settings, groupSize);
        item.SetAttribute("ChannelMode", GetChannelModeName(settings.channelMode));
    } else if (item.HasAttribute("ChannelMode")) {
        settings.channelMode = ParseChannelMode(item.GetCachedAttribute());
    }
    if (settings.channelMode == YChannelMode::Surround) {
        StoreSurroundChannels(context, settings.surroundChannels);
    }
    if (!context.IsStoring()) {
        if (item.HasAttribute("EnableSurroundProcessing")) { // of early versions
            const bool isSurround = StringToInteger(item.GetCachedAttribute()) != 0;
            settings.channelMode = isSurround ? YChannelMode::Surround : YChannelMode::LeftAndRight;
        }
        DropUnknownMode(settings, groupSize);
    }
}

static bool HaveSameChannels(const YProcessingSettings& a, const YProcessingSettings& b)
{
    return a.channelMode == b.channelMode && std::ranges::equal(a.surroundChannels, b.surroundChannels);
}

bool YAudioEffectPluginToAudioPluginAdapter::Store(const YStoreContext& context)
{
    if (context.IsStoring()) {
        const YLockGuard guard(editorLock); // blocks wait only for the live settings
        return StoreState(context);
    }
    CloseMultiParameterEditors(); // they point into what is loaded anew
    const LockAll lock(*this);
    const YNameGuessingLimit guesses;
    const YProcessingSettings before = settings;
    const bool isComplete = StoreState(context);
    if (!HaveSameChannels(settings, before) || settings.gainCompensation != before.gainCompensation) {
        InitProcessing();
    }
    return isComplete;
}

bool YAudioEffectPluginToAudioPluginAdapter::StoreState(const YStoreContext& context)
{
    const bool isComplete = StoreGuarded("YAudioEffectPluginToAudioPluginAdapter::Store", [&] {
        constexpr int32_t kFirstStateVersion = 0x50300;
        constexpr int32_t kFirstBlockSize = 256;

        if (!context.IsStoring()) {
            ++loadedStateCount;
            hasJustLoaded = true;
            hostContext.stateVersion = kFirstStateVersion;
        }
        StoreKeptNumber(context, "Version", hostContext.stateVersion);
        StoreChannelMode(context, settings, GetLayout().groupSize);
        StoreSetting(context, "ControllersEnabled", controllersEnabled);
        StoreSetting(context, "NoteControllersEnabled", noteControllersEnabled);

        YXMLItem& trigger = context.item->GetOrAddSubItem("PreviousNextPresetController");
        StoreSetting({context.mode, trigger}, "Enabled", presetTrigger.enabled);
        StoreRangedSetting(
            {context.mode, trigger}, "Controller", presetTrigger.controller, 0, YControllerCode::VelocityOn);
        StoreRangedSetting({context.mode, trigger}, "Channel", presetTrigger.channel, 0, 16);

        StoreRangedSetting(context, "PresetTriggerPrevious", presetTriggerPrevious, 0);
        StoreRangedSetting(context, "PresetTriggerNext", presetTriggerNext, 0);

        playedParameters.Store(context, *this);
        StoreSetting(context, "Bypass", settings.bypass);
        StoreSetting(context, "MaxLFOBlockSize", maxLFOBlockSize, kFirstBlockSize);
        if (maxLFOBlockSize < 1) {
            maxLFOBlockSize = kFirstBlockSize;
        }
    });
    return StoreSettings(context) && isComplete;
}

// ---- Settings, which presets hold as well

bool YAudioEffectPluginToAudioPluginAdapter::StoreSettings(const YStoreContext& context)
{
    static constexpr char kEntry[] = "YAudioEffectPluginToAudioPluginAdapter::StoreSettings";

    bool isComplete = false;
    const auto store = [&] {
        RunGuarded(kEntry, [&] {
            const bool hasEffects = StoreEffects(context);
            isComplete = StoreStandardSettings(context) && hasEffects;
        });
    };
    if (context.IsStoring()) {
        const LockBetweenBlocks lock(*this);
        store();
        return isComplete;
    }
    const YNameGuessingLimit guesses;
    ChangeEverything(kEntry, store);
    RunGuarded(kEntry, [&] {
        YAudioPlugin::Store(context);
        ActualiseAfterLoading();
    });
    return isComplete;
}

bool YAudioEffectPluginToAudioPluginAdapter::StoreEffects(const YStoreContext& context)
{
    if (effect) {
        context.IsStoring() ? effect->SaveSettings(*context.item) : effect->LoadSettings(*context.item);
    }
    return true;
}

bool YAudioEffectPluginToAudioPluginAdapter::StoreStandardSettings(const YStoreContext& context)
{
    bool isComplete = StoreLFO(context);
    isComplete &= StoreControllers(context);
    isComplete &= StoreMultiParameters(context);
    StoreActivePresets(context);
    StoreKeptNumber(context, "CurrentPresetIndex", currentPresetIndex);
    return isComplete;
}

void YAudioEffectPluginToAudioPluginAdapter::StoreActivePresets(const YStoreContext& context)
{
    static const YString kName = "ActivePreset";

    if (!context.IsStoring() && !context.item->HasSubItem(kName)) {
        activePresetEdit = true;
        return;
    }
    const YStoreContext active(context.mode, context.item->GetOrAddSubItem(kName));
    StoreSetting(active, "Edit", activePresetEdit);
    StoreSetting(active, "CurrentActivePreset", currentActivePreset);
}

// ---- Presets

bool YAudioEffectPluginToAudioPluginAdapter::LoadPreset(YXMLItem& preset, YControlLink*)
{
    const bool isComplete = StoreSettings({YStoreMode::Load, preset});
    SendAllAutomation();
    return isComplete;
}

bool YAudioEffectPluginToAudioPluginAdapter::AddPreset(
    YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing)
{
    return AskNewPresetName(preset, presetCount, owner, replacing)
        && StoreSettings({YStoreMode::Store, preset});
}
