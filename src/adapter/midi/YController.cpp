/*
 * Sets up, stores and compares the slots through which MIDI controllers and notes drive
 * parameters. Both kinds share one set of target settings with one pair of helpers, and each adds
 * its own settings after these. The same Store functions load and save, and the mode of the
 * context decides which.
 */
#include "adapter/midi/YController.h"

#include "adapter/StoredSettings.h"
#include "adapter/YParameterToEdit.h"
#include "plugin/YAudioPlugin.h"

// ---- Both kinds

void YControllerTarget::Assign(const YString& name, YAudioPlugin& plugin)
{
    parameterName = name;
    // A name that no parameter has leaves a negative index, but the name itself stays and is saved
    // again.
    parameterIndex = plugin.FindParameterIndexByLegacyName(name);
}

static void InitTarget(YControllerTarget& slot)
{
    slot.enabled.InitSwitch("Enabled", {}, {}, false);
    InitPosition(slot.value, "Value", 0);
    InitPosition(slot.maxValue, "MaxValue", 1);
}

static void StoreTarget(
    YControllerTarget& slot, const YStoreContext& context, YAudioPlugin& plugin, double missingMaxValue)
{
    constexpr int32_t kLastChannel = 16;

    StoreSetting(context, "Enabled", slot.enabled);
    if (context.IsStoring()) {
        context.item->SetAttribute("ParameterName", slot.parameterName);
    } else {
        slot.Assign(context.GetAttribute("ParameterName"), plugin);
    }
    StoreRangedSetting(context, "Value", slot.value, 0);
    StoreRangedSetting(context, "MaxValue", slot.maxValue, missingMaxValue);
    StoreRangedSetting(context, "Channel", slot.channel, 0, kLastChannel, 0);
}

// ---- Controllers

YController::YController()
{
    InitTarget(*this);
    InitPosition(range, "Range", 1);
    invert.InitSwitch("Invert", {}, {}, false);
}

void YController::Store(const YStoreContext& context, YAudioPlugin& plugin)
{
    // A stored controller without MaxValue loads as 0, though a new slot starts at 1. Note slots
    // load as 1.
    StoreTarget(*this, context, plugin, 0);
    StoreRangedSetting(context, "Range", range, 1);
    StoreRangedSetting(context, "Controller", controller, 0, YControllerCode::VelocityOn, 1);
    StoreNumberedSetting(context, "FullRange", rangeMode, YRangeMode::Interval, YRangeMode::UpOnly);
    StoreSetting(context, "Invert", invert);
}

bool YController::IsFree(YAudioPlugin& plugin)
{
    YXMLItem own, unused;
    // Comparing what Store writes covers each stored setting, so one that is added there counts
    // here as well.
    Store({YStoreMode::Store, own}, plugin);
    YController().Store({YStoreMode::Store, unused}, plugin);
    // A slot that differs from a new one only by naming parameter 0 is still free; with channel 3
    // it would not be.
    if (parameterName == plugin.GetParameterID(0)) {
        own.SetAttribute("ParameterName", {}); // the editor names what a new slot stands on
    }
    return own.HasSameContents(unused);
}

// ---- Note controllers

YNoteController::YNoteController() { InitTarget(*this); }

void YNoteController::Store(const YStoreContext& context, YAudioPlugin& plugin)
{
    constexpr int32_t kLastNote = 127;

    StoreTarget(*this, context, plugin, 1);
    StoreRangedSetting(context, "Note", note, 0, kLastNote, 48);
    StoreNamedSetting(context, "Mode", mode, YNoteControllerMode::Logarithmic);

    // Early versions had a switch in place of the modes.
    if (!context.IsStoring() && context.item->HasAttribute("Logarithmic")) {
        // This is read after Mode and so overrides it: on gives Logarithmic, off gives Linear.
        YSharedValue<bool> logarithmic = false;
        StoreSetting(context, "Logarithmic", logarithmic);
        mode = logarithmic ? YNoteControllerMode::Logarithmic : YNoteControllerMode::Linear;
    }
}
