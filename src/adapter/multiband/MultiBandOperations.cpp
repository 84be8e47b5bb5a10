/*
 * Changes the bands as a whole and carries out the commands of the band menu. Bands live in fixed
 * slots, of which the first bandCount are in use, with one limit between neighbours, so insertion
 * and deletion shift both slots and limits. Insertion, deletion, creation, resizing and loading a
 * layout work under pluginMutex and end with OnGlobalChange, which derives the sound settings
 * anew. The layout document carries limits, mutes and bypasses, but no effects, gains or
 * panoramas.
 */
#include "adapter/StoredSettings.h"
#include "adapter/YSettingsBackup.h"
#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/Clipboard.h"
#include "core/Globals.h"
#include "core/text/Translation.h"
#include "io/xml/XMLDocuments.h"
#include "plugin/YAudioEffectPlugin.h"

#include <cmath>

void YAudioEffectPluginToAudioPluginMultiBandAdapter::SetBandCount(int32_t count)
{
    // A count out of range is bent into it, so 0 gives one band. Callers that must refuse such a
    // count check it beforehand.
    bandCount = std::clamp(count, 1, kMaxBands);
    expandedBand = -1; // it would let the sound of all bands through in each new one
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::SetDefaultLimits()
{
    // Row n - 1 has the n - 1 limits of n bands, in Hz and in rising order. A change of kMaxBands
    // needs a matching row here.
    static constexpr double kFrequencies[kMaxBands][kMaxCrossovers] = {
        {}, {1000}, {200, 2000}, {200, 1000, 5000}, {100, 500, 2000, 8000}, {100, 300, 1000, 3000, 8000}};

    for (int32_t i = 0; i < bandCount - 1; ++i) {
        // Limits are kept as the decimal logarithm of the frequency, so 1000 Hz becomes 3.
        // GetCrossoverLayout turns them back.
        limits[i].asFloat.value = std::log10(kFrequencies[bandCount - 1][i]);
    }
}

// ---- Changes of the bands as a whole

void YAudioEffectPluginToAudioPluginMultiBandAdapter::ResetEffect(int32_t band)
{
    const YLockGuard guard(pluginMutex);
    YXMLItem settings = defaultEffectSettings; // loading may add to them
    bands[band].effect->LoadSettings(settings);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::ResetBand(int32_t band)
{
    // Leaves gain and panorama alone, which InsertBand relies on. RenewBand clears those as well.
    bands[band].mute = false;
    bands[band].bypass = false;
    bands[band].beforeRandom.reset();
    ResetEffect(band);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::RenewBand(int32_t band)
{
    bands[band].gain.asFloat.value = 0;
    bands[band].panorama.asFloat.value = 0;
    ResetBand(band);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::CopyBand(int32_t from, int32_t to)
{
    // Overwrites the target without a lock of its own, so callers hold pluginMutex. The effect's
    // settings travel through a temporary document, and both slots keep their own effect objects.
    const Band& source = bands[from];
    Band& target = bands[to];
    target.gain.asFloat.value = source.gain.asFloat.value;
    target.panorama.asFloat.value = source.panorama.asFloat.value;
    target.mute = source.mute;
    target.bypass = source.bypass;
    const bool isOfThisSlot = source.beforeRandom && source.beforeRandom->CanRestore();
    target.beforeRandom = isOfThisSlot ? source.beforeRandom : nullptr;
    YXMLItem settings("temp");
    source.effect->SaveSettings(settings);
    target.effect->LoadSettings(settings);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::InsertBand(int32_t position, double newLimit, Side side)
{
    // The methods called below lock the same mutex again, so it has to be one that its owner can
    // enter repeatedly.
    const YLockGuard guard(pluginMutex);
    const int32_t count = bandCount;
    // Position names an existing band, so count itself is refused. A band at the very top comes
    // from the last position with Side::After.
    if (count == kMaxBands || position < 0 || position >= count) {
        return;
    }
    RestoreModulatedParameters(); // bands move with their own values
    // Runs from the top down, or a limit would be overwritten before it has moved. With limits a,
    // b and position 1 the outcome is a, newLimit, b.
    for (int32_t i = count - 1; i > position; --i) {
        limits[i].asFloat.value = limits[i - 1].asFloat.value;
    }
    limits[position].asFloat.value = newLimit;
    // The band at position stays and is also copied one slot up, so both halves of the split range
    // start out alike. For position 1 of 3 bands, 2 goes to 3 and then 1 to 2.
    for (int32_t i = count; i > position; --i) {
        CopyBand(i - 1, i);
    }
    // Only this half gets the default effect. The other one goes on with the old settings.
    const int32_t newBand = side == Side::Before ? position : position + 1;
    ResetBand(newBand); // gain and panorama stay those of the band that it was part of
    SetBandCount(count + 1);
    SelectBand(newBand);
    OnGlobalChange(BandChange::Structure);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::DeleteBand(int32_t position)
{
    const YLockGuard guard(pluginMutex);
    const int32_t count = bandCount;
    if (count == 1 || position < 0 || position >= count) {
        return;
    }
    RestoreModulatedParameters(); // bands move with their own values
    // Drops the upper limit of the deleted band, so the next band above takes over its range. For
    // the last band nothing moves, and its lower limit falls out of use as the count shrinks.
    for (int32_t i = position; i < count - 2; ++i) {
        limits[i].asFloat.value = limits[i + 1].asFloat.value;
    }
    // Runs upwards, since each slot has to be read before the next copy overwrites it.
    for (int32_t i = position; i < count - 1; ++i) {
        CopyBand(i + 1, i);
    }
    SetBandCount(count - 1);
    OnGlobalChange(BandChange::Structure);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::CreateDefaultBands(int32_t count)
{
    const YLockGuard guard(pluginMutex);
    RestoreModulatedParameters();
    SetBandCount(count);
    // Needs the new count, which chooses the row of frequencies.
    SetDefaultLimits();
    for (int32_t i = 0; i < bandCount; ++i) {
        RenewBand(i);
    }
    // The middle band, or the upper one of the two in the middle: 1 of 3 bands, 2 of 4.
    SelectBand(bandCount / 2);
    OnGlobalChange(BandChange::Structure);
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::ResizeTo(int32_t count)
{
    const YLockGuard guard(pluginMutex);
    const int32_t oldCount = bandCount;
    SetBandCount(count);
    // A single band has no limit to start from, so all of them come from the table.
    if (oldCount == 1) {
        SetDefaultLimits();
    }
    for (int32_t i = oldCount; i < bandCount; ++i) {
        RenewBand(i);
        if (oldCount > 1) { // they share the range of the last one
            const double start = limits[i - 2].asFloat.value;
            // Each step takes an equal part of what is left. From 2 to 4 bands the first new limit
            // lies a third of the way from start to LogFrequencyMax and the next one half of the
            // rest, which makes three equal ranges on the logarithmic scale.
            limits[i - 1].asFloat.value = start + (LogFrequencyMax - start) / (bandCount - i + 1);
        }
    }
    OnGlobalChange(BandChange::Structure);
}

// ---- The layout of the bands as a document. Its keys are words that lose one more letter with each band.

static YString GetLayoutKey(const char* word, int32_t index) { return word + index; }

void YAudioEffectPluginToAudioPluginMultiBandAdapter::SaveBandLayout(YXMLItem& item) const
{
    item.SetIntAttribute("BandCount", bandCount);
    for (int32_t i = 0; i < bandCount - 1; ++i) {
        item.SetDoubleAttribute(GetLayoutKey("BandLimit", i), limits[i].asFloat.value);
    }
    for (int32_t i = 0; i < bandCount; ++i) {
        item.SetIntAttribute(GetLayoutKey("BandMute", i), bands[i].mute);
        item.SetIntAttribute(GetLayoutKey("BandBypass", i), bands[i].bypass);
    }
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::LoadBandLayout(YXMLItem& item)
{
    const YStoreContext context(YStoreMode::Load, item);
    // Starts as the present count, which is the value handed to StoreKeptNumber.
    int32_t count = bandCount;
    StoreKeptNumber(context, "BandCount", count);
    // Checked before the lock and before any change, so a bad document leaves the bands as they
    // were. SetBandCount would bend the number silently.
    if (count < 1 || count > kMaxBands) {
        throw TranslatedError(YErrorKind::General, "Invalid number of bands.");
    }
    const YLockGuard guard(pluginMutex);
    SetBandCount(count);
    for (int32_t i = 0; i < count - 1; ++i) {
        double limit = limits[i].asFloat.value;
        StoreKeptNumber(context, GetLayoutKey("BandLimit", i), limit);
        limits[i].asFloat.value = limit;
    }
    for (int32_t i = 0; i < count; ++i) {
        StoreKeptSetting(context, GetLayoutKey("BandMute", i), bands[i].mute);
        StoreKeptSetting(context, GetLayoutKey("BandBypass", i), bands[i].bypass);
    }
    OnGlobalChange(BandChange::Structure);
}

static int32_t GetLayoutFormat() { return RegisterClipboardFormatName("YMultiBandBandSettings"); }

// ---- Commands

void YAudioEffectPluginToAudioPluginMultiBandAdapter::OnBandMenu(
    int32_t command, int32_t index, double newLimit)
{
    // Bound for every command, so index has to name a slot even where the command concerns all
    // bands. It stays with the slot: after an insertion or deletion another band may be in it.
    Band& band = bands[index];
    const auto changeBands = [this](const auto& change) { ChangeEverything("OnBandMenu", change); };
    // Takes the parameter as a pointer to member, so that gain and panorama share the code for one
    // band and for all. Given the whole array, it also clears slots that are not in use.
    const auto reset = [&](YParameterDescriptor Band::*value, std::span<Band> resetBands) {
        for (Band& resetBand : resetBands) {
            (resetBand.*value).asFloat.value = 0;
        }
        OnGlobalChange(BandChange::Structure);
    };
    if ((command >= BandCommand::Solo && command <= BandCommand::ResetAllPanoramas)
        || command == BandCommand::Expand) {
        const YLockGuard guard(pluginMutex);
        BeginNewSound(); // before it comes, or it may burst out
    }
    switch (command) {
    case BandCommand::InsertBefore: changeBands([&] { InsertBand(index, newLimit, Side::Before); }); break;
    case BandCommand::InsertAfter: changeBands([&] { InsertBand(index, newLimit, Side::After); }); break;
    case BandCommand::Delete: changeBands([&] { DeleteBand(index); }); break;
    case BandCommand::CopyLayout:
        RunGuarded("OnBandMenu", [this] {
            YXMLItem layout("Settings");
            SaveBandLayout(layout);
            CopyXMLToClipboard(GetLayoutFormat(), layout);
        });
        break;
    case BandCommand::PasteLayout:
        RunGuarded("OnBandMenu", [&] { // there may be none
            YXMLItem layout("Settings");
            ReadXMLFromClipboard(GetLayoutFormat(), layout);
            // Starts only after the clipboard has been read, so a read that throws doesn't begin a
            // change.
            changeBands([&] { LoadBandLayout(layout); });
        });
        break;
    case BandCommand::Solo:
        SetSolo(index, !band.solo);
        // Read again, since SetSolo has just changed it. Only a band that became solo is selected.
        if (band.solo) {
            SelectBand(index);
        }
        break;
    case BandCommand::Mute:
        band.mute = !band.mute;
        RecomputeSoloFlags();
        break;
    case BandCommand::Bypass: band.bypass = !band.bypass; break;
    case BandCommand::EditPanorama:
        editBandPanorama = !editBandPanorama;
        OnGlobalChange(BandChange::Structure);
        break;
    case BandCommand::ResetGain: reset(&Band::gain, {&band, 1}); break;
    case BandCommand::ResetAllGains: reset(&Band::gain, bands); break;
    case BandCommand::ResetPanorama: reset(&Band::panorama, {&band, 1}); break;
    case BandCommand::ResetAllPanoramas: reset(&Band::panorama, bands); break;
    case BandCommand::Expand: {
        // Choosing the expanded band again ends the expansion, and its solo along with it.
        const bool expands = expandedBand != index;
        expandedBand = expands ? index : -1;
        SetSolo(index, expands);
        break;
    }
    default:
        // The commands for creating bands follow each other by count: CreateOneBand + 2 makes
        // three bands.
        if (command >= BandCommand::CreateOneBand && command < BandCommand::CreateOneBand + kMaxBands) {
            changeBands([&] { CreateDefaultBands(command - BandCommand::CreateOneBand + 1); });
        }
    }
    MeasureGainAnew();
    RefreshBandGraph();
}
