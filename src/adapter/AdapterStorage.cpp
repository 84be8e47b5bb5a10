/*
 * Writes the state of the plug-in to XML items and reads it back through the same methods, with
 * context.IsStoring() choosing the direction. Store takes the locks and calls StoreState, which
 * handles what belongs to the plug-in as a whole, such as version, channels and bypass, and then
 * passes on to StoreSettings for what presets hold too. LoadPreset and AddPreset enter at
 * StoreSettings directly, so a preset leaves the channel mode and bypass as they are. The results
 * are combined so that a step reported as incomplete doesn't keep the next one from running.
 */
#include "adapter/StoredSettings.h"
#include "adapter/YEffectAdapter.h"
#include "core/YException.h"
#include "core/text/NumberText.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/parameters/YNameGuessingLimit.h"

// ---- What stands before the settings of effects and modulation

// Which channels the mode "Surround" processes. They stay chosen in other modes and where there is no
// surround.
static void StoreSurroundChannels(const YStoreContext& context, YProcessingSettings& settings)
{
    static const YString kName = "SurroundChannelsEnable";
    static const YString kAll = "11111111";

    if (context.IsStoring()) {
        YString text;
        for (const bool isEnabled : settings.surroundChannels) {
            text.Append(isEnabled ? u'1' : u'0');
        }
        // A missing attribute reads as all eight channels, so it can be left out for that choice
        // in other modes. Removing it also clears what an earlier store left in the same item. In
        // surround mode it is written in any case.
        if (text == kAll && settings.channelMode != YChannelMode::Surround) {
            context.item->RemoveAttribute(kName);
        } else {
            context.item->SetAttribute(kName, text);
        }
        return;
    }
    const YString text =
        context.item->GetAttribute(kName, kAll); // a shorter one leaves the others as they are
    // Whichever is shorter, the text or the eight channels, ends the loop. "0101" switches the
    // first four channels off, on, off, on and doesn't touch the last four; any character but '0'
    // counts as on.
    for (int32_t i = 0; i < std::min<int32_t>(text.GetLength(), 8); ++i) {
        settings.surroundChannels[i] = text[i] != u'0';
    }
}

static void StoreChannelMode(const YStoreContext& context, YProcessingSettings& settings)
{
    YXMLItem& item = *context.item;
    if (context.IsStoring()) {
        item.SetAttribute("ChannelMode", GetChannelModeName(settings.channelMode));
    } else if (const YString* const mode = item.FindAttribute("ChannelMode")) {
        settings.channelMode = ParseChannelMode(*mode);
    }
    StoreSurroundChannels(context, settings);
    // Looked at after "ChannelMode", so where an item has both, this one decides: 0 gives
    // LeftAndRight, any other number Surround.
    const YString* const surround = item.FindAttribute("EnableSurroundProcessing"); // of early versions
    if (!context.IsStoring() && surround) {
        const bool isSurround = StringToInteger(*surround) != 0;
        settings.channelMode = isSurround ? YChannelMode::Surround : YChannelMode::LeftAndRight;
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
    // Loading replaces live settings, so it holds all locks until processing has been set up
    // again, unlike storing, which takes only the editor's lock here.
    const LockAll lock(*this);
    const YNameGuessingLimit guesses;
    const YProcessingSettings before = settings;
    const bool isComplete = StoreState(context);
    // The copy taken before loading shows whether anything changed that processing is set up for.
    // A state with the same channels and gain compensation is loaded without InitProcessing.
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
            // Reset before "Version" is read, so that the version of a previously loaded state
            // can't carry over into this one.
            hostContext.stateVersion = kFirstStateVersion;
        }
        StoreKeptNumber(context, "Version", hostContext.stateVersion);
        StoreChannelMode(context, settings);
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
        // A block size of 0 or less, whether loaded or already in place, goes back to 256.
        if (maxLFOBlockSize < 1) {
            maxLFOBlockSize = kFirstBlockSize;
        }
    });
    // StoreSettings stands on the left because && would skip it if the part above were incomplete.
    // The effect and modulation settings are thus still handled, and the result is true only if
    // both parts are complete.
    return StoreSettings(context) && isComplete;
}

// ---- Settings, which presets hold as well

bool YAudioEffectPluginToAudioPluginAdapter::StoreSettings(const YStoreContext& context)
{
    static constexpr char kEntry[] = "YAudioEffectPluginToAudioPluginAdapter::StoreSettings";

    // Stays false if the guarded work ends before it reaches the assignment.
    bool isComplete = false;
    const auto store = [&] {
        RunGuarded(kEntry, [&] {
            // Kept in a variable of its own, so that the effects come first and the standard
            // settings follow whatever the effects reported.
            const bool hasEffects = StoreEffects(context);
            isComplete = StoreStandardSettings(context) && hasEffects;
        });
    };
    if (context.IsStoring()) {
        // Storing only reads, so it needs neither ChangeEverything nor the steps that follow
        // loading.
        const LockBetweenBlocks lock(*this);
        store();
        return isComplete;
    }
    const YNameGuessingLimit guesses;
    ChangeEverything(kEntry, store);
    // Comes after the change as a whole, because ActualiseAfterLoading has to find the new
    // settings in place.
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
    // The results are joined with &= rather than &&, which would skip the controllers and multi
    // parameters once the modulators were incomplete.
    bool isComplete = StoreLFO(context);
    isComplete &= StoreControllers(context);
    isComplete &= StoreMultiParameters(context);
    StoreActivePresets(context);
    StoreKeptSetting(context, "CurrentPresetIndex", currentPresetIndex);
    return isComplete;
}

void YAudioEffectPluginToAudioPluginAdapter::StoreActivePresets(const YStoreContext& context)
{
    static const YString kName = "ActivePreset";

    // Asked before GetOrAddSubItem, which would add the item to what is being loaded. Without it
    // editing the active preset is switched on, and currentActivePreset keeps its value.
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
    // The host learns the new values only after all of them are loaded, even when the preset was
    // incomplete.
    const bool isComplete = StoreSettings({YStoreMode::Load, preset});
    SendAllAutomation();
    return isComplete;
}

bool YAudioEffectPluginToAudioPluginAdapter::AddPreset(
    YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing)
{
    // Without a name nothing is stored: && ends here when the question isn't answered with one.
    return AskNewPresetName(preset, presetCount, owner, replacing)
        && StoreSettings({YStoreMode::Store, preset});
}
