/*
 * Moves the settings of the crossover, the bands and their effects between the adapter and an XML
 * item. The same code serves both directions, and context.IsStoring() tells which one is under
 * way. StoreEffects runs StoreBands first, since loading must know the number of bands before
 * StoreBandEffects walks through them. LoadPreset wraps the loading of the base class and keeps
 * two switches out of the preset's reach.
 */
#include "adapter/StoredSettings.h"
#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/text/NumberText.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/parameters/YMoveMarks.h"

// A number that every state holds, but for those that lack it all the same.
static void StoreKeptValue(
    const YStoreContext& context, const YString& name, YParameterDescriptor& descriptor)
{
    // Once this answers true, the plain number is neither written nor read.
    if (YMoveMarks::TakePlace(descriptor.flags, context, name)) {
        return;
    }
    double value = descriptor.asFloat.value;
    StoreKeptNumber(context, name, value);
    if (!context.IsStoring()) {
        // A loaded number may lie outside the range of the parameter. Storing leaves the
        // descriptor as it is.
        descriptor.asFloat.value = descriptor.asFloat.Limit(value);
    }
}

// Always written for all bands. Some states have an item with a "value" in place of the attribute.
static void StoreBandFlag(const YStoreContext& context, const YString& name, YSharedValue<bool>& flag)
{
    if (context.IsStoring()) {
        context.item->SetIntAttribute(name, flag);
        return;
    }
    const YXMLItem* const item = context.item->FindSubItem(name);
    // The item wins when both forms are there. Any number but 0 turns the flag on.
    flag = StringToInteger(item ? item->GetRequiredAttribute("value") : context.GetAttribute(name)) != 0;
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::StoreBands(const YStoreContext& context)
{
    using Slope = YBandCrossover::Slope;

    StoreNamedSetting(context, "CrossoverMode", crossoverSlope, Slope::Slope24);
    StoreKeptSetting(context, "LinearPhaseCrossover", linearPhaseCrossover);
    StoreKeptSetting(context, "LinearPhaseCrossoverFixedQ", linearPhaseCrossoverFixedQ);
    if (!context.IsStoring()) {
        // Has to stand before the read below, or it would wipe out what was just loaded.
        dryWetAffectsInputGain = false; // early versions did not know it
    }
    StoreKeptSetting(context, "DryWetAffectsInputGain", dryWetAffectsInputGain);
    StoreSetting(context, "DryWetAffectsInputPan", dryWetAffectsInputPan, true);

    int32_t count = bandCount;
    StoreKeptNumber(context, "BandCount", count);
    if (!context.IsStoring()) {
        SetBandCount(count); // before the keys of each band
    }

    const auto forEach = [](int32_t end, const char* key, const auto& store) {
        for (int32_t i = 0; i < end; ++i) {
            // Keys count from 0, so the first band has "Mute0".
            store(key + IntegerToString(i), i);
        }
    };
    forEach(kMaxBands, "Mute",
        [&](const YString& key, int32_t i) { StoreBandFlag(context, key, bands[i].mute); });
    forEach(kMaxBands, "Bypass",
        [&](const YString& key, int32_t i) { StoreBandFlag(context, key, bands[i].bypass); });
    StoreKeptSetting(context, "Link", link);
    // Limits lie between bands: four bands use "Limit0" to "Limit2", and a single band has none.
    forEach(bandCount - 1, "Limit",
        [&](const YString& key, int32_t i) { StoreKeptValue(context, key, limits[i]); });
    forEach(bandCount, "Gain",
        [&](const YString& key, int32_t i) { StoreKeptValue(context, key, bands[i].gain); });
    forEach(bandCount, "Pan",
        [&](const YString& key, int32_t i) { StoreKeptValue(context, key, bands[i].panorama); });

    StoreSetting(context, "EditBandPanorama", editBandPanorama);
    StoreRangedSetting(context, "DryWet", dryWet, dryWet.asFloat.defaultValue);
    StoreSetting(context, "DryWet0", dryWet0);
    StoreSetting(context, "DryWet100", dryWet100);
    StoreRangedSetting(context, "InputGain", inputGain, inputGain.asFloat.defaultValue);
    StoreRangedSetting(context, "OutputGain", outputGain, outputGain.asFloat.defaultValue);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::StoreBandEffects(const YStoreContext& context)
{
    // Asked only when loading, since an item that is about to be filled may lack "band0" as well.
    if (!context.IsStoring() && !context.item->HasSubItem("band0")) {
        SetBandCount(1); // the state of a single effect
        bands[0].effect->LoadSettings(*context.item);
        return;
    }
    for (int32_t i = 0; i < bandCount; ++i) {
        // When loading, a band without an item gets an empty one here, and its effect loads from
        // that.
        YXMLItem& item = context.item->GetOrAddSubItem("band" + IntegerToString(i));
        if (context.IsStoring()) {
            // Takes away what an earlier save left, so that the item holds only what the effect
            // writes now.
            item.Clear();
            bands[i].effect->SaveSettings(item);
        } else {
            bands[i].effect->LoadSettings(item);
        }
    }
}

bool YAudioEffectPluginToAudioPluginMultiBandAdapter::StoreEffects(const YStoreContext& context)
{
    // An exception from here leaves the method before any effect is touched.
    StoreBands(context);
    // One effect that cannot be loaded leaves the modulation to those that can.
    return StoreGuarded("YAudioEffectPluginToAudioPluginMultiBandAdapter::StoreSettings plugins",
        [&] { StoreBandEffects(context); });
}

bool YAudioEffectPluginToAudioPluginMultiBandAdapter::LoadPreset(YXMLItem& preset, YControlLink* owner)
{
    // Held until both switches are back, so that nobody who waits for these locks meets the values
    // of the preset.
    const LockAll lock(*this);
    const bool wasDry = dryWet0;
    const bool wasWet = dryWet100;
    const bool isComplete = YAudioEffectPluginToAudioPluginAdapter::LoadPreset(preset, owner);
    dryWet0 = wasDry;
    dryWet100 = wasWet;
    return isComplete;
}
