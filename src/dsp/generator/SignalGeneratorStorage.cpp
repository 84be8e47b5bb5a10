/*
 * Writes a signal generator to XML and reads it back. The same functions serve both directions and
 * ask the context which one it is, so names and order are given once. Saving and loading take the
 * lock and pass through Store, which settles the mode first, then handles the settings of that
 * mode and, if everything is wanted, those of the idle one. Loaded numbers are clamped because
 * other code uses them as counts and indexes.
 */
#include "core/YException.h"
#include "dsp/generator/YSignalGenerator.h"

#include "core/text/NumberText.h"
#include "io/xml/StoredNumbers.h"
#include "io/xml/ValueLists.h"

#include <algorithm>
#include <cmath>
#include <vector>

// How signal generators are stored. Everything loads within its range, whatever a document says.

namespace {

// Counts bound loops and set the size of buffers, so a loaded one is forced into 1 to most before
// anybody uses it.
void StoreKeptCount(const YStoreContext& context, const YString& name, int32_t& count, int32_t most)
{
    StoreKeptNumber(context, name, count);
    if (!context.IsStoring()) {
        count = std::clamp(count, 1, most);
    }
}

// Levels are floats or shared ones.

template <typename Level> void SetLevels(Level* levels, const std::vector<float>& loaded, float lowest)
{
    // The test for finite values comes first because clamp would let a NaN through. With a lowest
    // of -1, a level of 3 becomes 1, while infinity becomes 0.
    std::ranges::transform(loaded, levels,
        [lowest](float level) { return std::isfinite(level) ? std::clamp(level, lowest, 1.0f) : 0; });
}

template <typename Level> void SaveLevels(YXMLItem& item, const Level* levels, int32_t count)
{
    // The copy turns shared levels into plain floats in a row, whose bytes can be packed.
    const std::vector<float> saved(levels, levels + count);
    item.SetCompressedText(saved.data(), count * static_cast<int32_t>(sizeof(float)), true);
}

// Those that were not saved become 0. Damaged text throws and changes no level.
template <typename Level>
void LoadLevels(const YXMLItem& item, Level* levels, int32_t count, int32_t savedCount, float lowest)
{
    // The saved count must not exceed count, as its bytes are unpacked into this buffer. Callers
    // see to that.
    std::vector<float> loaded(count);
    item.GetCompressedText(loaded.data(), savedCount * static_cast<int32_t>(sizeof(float)), true);
    SetLevels(levels, loaded, lowest);
}

// One attribute for each.
void StoreSingleLevels(const YStoreContext& context, const YString& prefix, YSharedValue<float>* levels,
    int32_t count, float lowest, int32_t firstIndex = 0)
{
    // The first index only affects the names: with levels + 5, a count of 1 and a first index of
    // 5, the attribute is Item5.
    std::vector<float> values(levels, levels + count);
    StoreFloatArray(context, values.data(), count, prefix, firstIndex);
    if (!context.IsStoring()) {
        SetLevels(levels, values, lowest);
    }
}

// When loading, a curve the document doesn't have stays as it is.
void StoreCurve(const YStoreContext& context, const YString& name, YEnvelope& curve)
{
    if (context.IsStoring()) {
        YXMLItem& item = context.item->GetOrAddSubItem(name);
        item.Clear(); // it may hold the points of an earlier state
        curve.Store({context.mode, item});
    } else if (YXMLItem* item = context.item->FindSubItem(name)) {
        curve.Store({context.mode, *item});
    }
}

} // namespace

// One lock spans the whole save, so the stored settings belong to the same state. With a smaller
// extent the item is not cleared, and what it already holds for the idle mode remains.
void YSignalGenerator::SaveToXml(YXMLItem& item, YSignalSettings extent)
{
    const YLockGuard guard(GetLock());
    if (extent == YSignalSettings::All) {
        item.Clear(); // of what the other mode had
    }
    Store({YStoreMode::Store, item}, extent);
}

void YSignalGenerator::LoadFromXml(YXMLItem& item, YSignalSettings extent)
{
    // Has to stand before the guard: locals are destroyed in reverse order, so this reference goes
    // last. StoreHarmonics may drop the member's reference while the lock is held.
    std::shared_ptr<const YSampleBuffer> lastSample; // a large one is freed once the lock is free
    const YLockGuard guard(GetLock());
    lastSample = analysedSample;
    loadCount = loadCount + 1;
    Store({YStoreMode::Load, item}, extent);
    // Comes last, when all settings are in place, and still under the lock.
    Compute();
}

// To pack a sample takes milliseconds, which no save should, since blocks may wait for it.
void YSignalGenerator::SetCustomSample(const Period& waveform)
{
    YXMLItem packed;
    SaveLevels(packed, waveform.data(), kSignalPeriod);

    // Waveform and packed text are replaced together, so StoreLayers can write the text as it
    // stands and it matches what is heard.
    const YLockGuard guard(GetLock());
    customWaveform = waveform;
    customText = packed.GetText();
    customSampleLoaded = true;
}

void YSignalGenerator::Store(const YStoreContext& context, YSignalSettings extent)
{
    using Mode = YSignalGeneratorMode;
    if (context.IsStoring()) {
        context.item->SetIntAttribute("Mode", static_cast<int32_t>(YSignalGeneratorMode{mode}));
    } else {
        // Anything but 1 loads as the normal mode, so an unknown number can't get into the enum.
        const bool usesHarmonics = StringToInteger(context.GetAttribute("Mode")) == 1;
        mode = usesHarmonics ? Mode::Harmonics : Mode::Normal;
    }
    // Needs the mode from above, since it decides which settings are read.
    StoreMode(context, mode);
    if (extent == YSignalSettings::All) {
        StoreIdleMode(context, mode == Mode::Harmonics ? Mode::Normal : Mode::Harmonics);
    }
    StoreKeptSetting(context, "CurrentPresetIndex", currentPresetIndex);
}

void YSignalGenerator::StoreMode(const YStoreContext& context, YSignalGeneratorMode stored)
{
    if (stored == YSignalGeneratorMode::Harmonics) {
        // Harmonics live in an item of their own, while layers put their attributes directly on
        // the generator's item. A missing item is added even when loading.
        StoreHarmonics({context.mode, context.item->GetOrAddSubItem("Harmonics")});
    } else {
        StoreLayers(context);
        StoreOperations({context.mode, context.item->GetOrAddSubItem("Operations")});
    }
}

// Left out while it is as in a new generator, but for the seed: each one draws its own.
void YSignalGenerator::StoreIdleMode(const YStoreContext& context, YSignalGeneratorMode idle)
{
    using Mode = YSignalGeneratorMode;
    // Made once, on first use, and then shared. It calls StoreMode rather than Store, because
    // Store with all settings would come back into this function while the static is still being
    // initialized.
    static const auto kNewSettings = [] {
        const auto generator = std::make_unique<YSignalGenerator>();
        std::array<YXMLItem, 2> settings;
        for (const Mode each : {Mode::Normal, Mode::Harmonics}) {
            generator->StoreMode({YStoreMode::Store, settings[static_cast<size_t>(each)]}, each);
        }
        return settings;
    }();

    // A copy, so that the seed can be filled in without touching the shared one. With this
    // generator's own seed, a difference in the seed alone doesn't count as a change when saving,
    // and loading from these settings keeps the seed.
    YXMLItem newSettings = kNewSettings[static_cast<size_t>(idle)];
    if (idle == Mode::Harmonics) {
        newSettings.GetRequiredSubItem("Harmonics").SetUInt64Attribute("Seed", harmonics.seed);
    }
    if (context.IsStoring()) {
        // Stored apart first, so the whole can be compared before anything reaches the document.
        // Attributes and sub-items are then copied separately, as the normal mode has both.
        YXMLItem settings;
        StoreMode({context.mode, settings}, idle);
        if (!settings.HasSameContents(newSettings)) {
            for (const YAttribute* attribute : settings.GetAttributes()) {
                context.item->SetAttribute(attribute->name, attribute->value);
            }
            context.item->CopySubItems(settings);
        }
        return;
    }
    // The presence of one telling entry decides: the sub-item for harmonics, the shape position
    // for layers. If it is missing, the idle mode is loaded from new settings, so nothing of the
    // state before the load survives in it.
    const bool isStored =
        idle == Mode::Harmonics ? context.item->HasSubItem("Harmonics") : context.item->HasAttribute("value");
    StoreMode({context.mode, isStored ? *context.item : newSettings}, idle);
}

void YSignalGenerator::StoreLayers(const YStoreContext& context)
{
    StoreKeptAmount(context, "value", shapePosition, 0, kLastSignalShape);
    StoreKeptAmount(context, "Smoothness", smoothness);
    if (!context.IsStoring()) {
        // Reset before loading, so that the depth from before doesn't live on when a document has
        // none.
        envelopeDepth = 0;
    }
    StoreKeptAmount(context, "EnvelopeDepth", envelopeDepth);
    StoreCurve(context, "Envelope", shapeEnvelope);

    if (context.IsStoring()) {
        StoreSteps({context.mode, context.item->GetOrAddSubItem("Step")});
        // Removed even if no sample is loaded, since the item may still hold one from an earlier
        // save.
        context.item->RemoveSubItems("CustomSample");
        if (customSampleLoaded) {
            YXMLItem& item = context.item->AddSubItem("CustomSample");
            item.SetDoubleAttribute("Depth", customDepth);
            item.SetText(customText);
        }
        return;
    }
    // Without this item the steps stay as they are.
    if (YXMLItem* item = context.item->FindSubItem("Step")) {
        StoreSteps({context.mode, *item});
    }
    YXMLItem* sample = context.item->FindSubItem("CustomSample");
    // Becomes true only as the last act of a complete load. A missing or damaged sample therefore
    // leaves it false, and the depth is set to 0 below.
    customSampleLoaded = false;
    if (sample) {
        RunGuarded("YSignalGenerator::StoreLayers", [&] { // a damaged text counts as a missing one
            LoadLevels(*sample, customWaveform.data(), kSignalPeriod, kSignalPeriod, -1);
            StoreKeptAmount({context.mode, *sample}, "Depth", customDepth);
            customText = sample->GetText();
            customSampleLoaded = true;
        });
    }
    if (!customSampleLoaded) {
        customDepth = 0;
    }
}

// Handles the steps in use as a block and those beyond the count one by one, so that raising the
// count again brings them back. The count has to be first, as it decides where one part ends.
void YSignalGenerator::StoreSteps(const YStoreContext& context)
{
    // The lists are as long as this says.
    StoreKeptCount(context, "StepItemCount", steps.count, kMostSteps);
    StoreKeptAmount(context, "StepDepth", steps.depth);
    StoreFlag(context, "StepBaseLowest", steps.baseLowest, true);
    StoreSingleLevels(context, "Item", steps.values, steps.count, -1);
    for (int32_t i = steps.count; i < kMostSteps; ++i) { // the user may have lowered the count for now
        const YString name = "Item" + IntegerToString(i);
        // An unused step that equals a new one is not written, and an attribute left from an
        // earlier save is removed. On loading, a missing one becomes a new step again, so both
        // directions agree.
        if (context.IsStoring() && steps.values[i] == GetNewStep(i)) {
            context.item->RemoveAttribute(name);
        } else if (context.IsStoring() || context.item->HasAttribute(name)) {
            StoreSingleLevels(context, "Item", steps.values + i, 1, -1, i);
        } else {
            steps.values[i] = GetNewStep(i);
        }
    }
    int8_t types[kMostSteps];
    std::ranges::copy(steps.types, types);
    StoreByteArray(context, types, kMostSteps, "Types");
    if (!context.IsStoring()) {
        // Types are used as indexes into the step shape tables without a further check, so a
        // loaded one must be brought into range here.
        std::ranges::transform(
            types, steps.types, [](int8_t type) { return std::clamp<int8_t>(type, 0, kStepShapes - 1); });
    }
}

void YSignalGenerator::StoreOperations(const YStoreContext& context)
{
    StoreRangedSetting(context, "Phase", operations.phase, -1, 1);
    StoreRangedSetting(context, "Skew", operations.skew, -1, 1);
    StoreRangedSetting(context, "FullSkew", operations.fullSkew, -1, 1);
    StoreRangedSetting(context, "Halve", operations.halve, -1, 1);
    for (int32_t i = 0; i < static_cast<int32_t>(std::size(operations.harmonicAmounts)); ++i) {
        // The fundamental has no entry, so index 0 is stored as Harmonic2 and HarmonicPhase2.
        const YString multiple = IntegerToString(i + 2);
        StoreRangedSetting(context, "Harmonic" + multiple, operations.harmonicAmounts[i], -1, 1);
        StoreRangedSetting(context, "HarmonicPhase" + multiple, operations.harmonicPhases[i], 0, 1);
    }
    StoreFlag(context, "TransformEnable", operations.transformEnabled);
    StoreFlag(context, "AmplitudeTransformEnable", operations.amplitudeTransformEnabled);
    StoreCurve(context, "Transform", operations.transform);
    StoreCurve(context, "AmplitudeTransform", operations.amplitudeTransform);
}

// Counts up to the last harmonic with a level or a phase, but never below the count in use. With a
// count of 16 and a last entry at index 39, the result is 40. What is dropped is all 0, which is
// what loading fills in.
static int32_t CountLevels(const YSignalGenerator::HarmonicsPart& part)
{
    int32_t count = YSignalGenerator::kMostHarmonics;
    while (count > part.count && part.magnitudes[count - 1] == 0 && part.phases[count - 1] == 0) {
        --count;
    }
    return count;
}

void YSignalGenerator::StoreHarmonics(const YStoreContext& context)
{
    HarmonicsPart& part = harmonics;
    // Must come before the levels are counted, because the count is their lower bound.
    StoreKeptCount(context, "Count", part.count, kMostHarmonics);
    YXMLItem& item = *context.item;
    int32_t levelCount = CountLevels(part); // the user may have lowered the count for now
    StoreNumber(context, "LevelCount", levelCount, part.count);
    // A loaded count decides how many floats are unpacked, so it must not exceed the space for
    // kMostHarmonics.
    levelCount = std::clamp(levelCount, part.count, kMostHarmonics);
    if (context.IsStoring()) {
        SaveLevels(item.GetOrAddSubItem("Magnitudes"), part.magnitudes, levelCount);
        SaveLevels(item.GetOrAddSubItem("Phases"), part.phases, levelCount);
    } else if (const YXMLItem* magnitudes = item.FindSubItem("Magnitudes")) {
        LoadLevels(*magnitudes, part.magnitudes, kMostHarmonics, levelCount, 0);
        if (const YXMLItem* phases = item.FindSubItem("Phases")) {
            LoadLevels(*phases, part.phases, kMostHarmonics, levelCount, 0);
        } else {
            // Phases from before the load don't belong to the new magnitudes.
            std::ranges::fill(part.phases, 0.0f);
        }
    } else {
        // Older documents
        StoreSingleLevels(context, "X", part.magnitudes, part.count, 0);
        StoreSingleLevels(context, "Y", part.phases, part.count, 0);
    }
    StoreKeptAmount(context, "Harmonicity", part.harmonicity, -1);
    StoreKeptAmount(context, "Slope", part.slope, -1);
    StoreKeptAmount(context, "Fullness", part.fullness);
    StoreKeptAmount(context, "FundamentalMinimum", part.fundamentalMinimum);
    if (context.IsStoring()) {
        item.SetUInt64Attribute("Seed", part.seed);
        item.SetAttribute("SampleFilePath", sampleFilePath);
    } else {
        // Tells an analysis that is running without the lock that its result is out of date;
        // AnalyseCustomSample compares this count before it writes.
        ++harmonicsLoadCount;
        pending.fetch_and(kPendingTable, std::memory_order_relaxed); // no analysis is due any more
        // A document without a seed leaves the present one.
        if (const YString* const seed = item.FindAttribute("Seed")) {
            part.seed = static_cast<uint64_t>(StringToInteger(*seed));
        }
        const YString path = item.GetAttribute("SampleFilePath", sampleFilePath);
        if (path != sampleFilePath) {
            sampleFilePath = path;
            analysedSample.reset(); // which came from the other file
        }
    }
    StoreKeptAmount(context, "SampleRatio", part.sampleRatio);
    StoreKeptAmount(context, "SamplePosition", part.samplePosition);
    StoreRangedSetting(context, "PostProcess.Sharpen", part.sharpen, -1, 1);
    StoreRangedSetting(context, "PostProcess.Noise", part.noise, 0, 1);
    StoreRangedSetting(context, "PostProcess.Clean", part.clean, 0, 1);
    StoreRangedSetting(context, "PostProcess.Compress", part.compress, 0, 1);
    StoreRangedSetting(context, "PostProcess.Harmonize", part.harmonize, 0, 1);
}
