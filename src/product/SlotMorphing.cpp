#include "product/YCorvelleAudioEffectPlugin.h"

#include "adapter/YReportedChange.h"
#include "core/text/Translation.h"
#include "io/xml/YStoreContext.h"

#include <cmath>

// The corners go through an instance of their own, since the sound of this one must not end for them. Nobody
// loads or saves settings meanwhile.
int32_t YCorvelleAudioEffectPlugin::BeginMorph()
{
    const YLockGuard editorGuard(editorLock);
    auto begun = std::make_unique<Morph>();
    if (!StoreSettings({YStoreMode::Store, begun->backup})) {
        throw TranslatedError(YErrorKind::General, "The settings could not be stored.");
    }
    slots[activeSlot] = begun->backup;

    const auto reader = std::make_unique<YCorvelleAudioEffectPlugin>();
    if (!reader->Initialize()) {
        throw TranslatedError(YErrorKind::General, "Error creating plugin.");
    }
    std::vector<int32_t> indices; // there, where the user's options may give the parameters another order
    for (int32_t i = 0; i < GetTotalParameterCount(); ++i) {
        indices.push_back(reader->FindParameterIndex(GetParameterID(i)));
        reader->SetParameter(indices[i], GetLastingValue(i), YParameterChange::Silent); // for what slots lack
    }
    begun->corners.resize(indices.size());
    for (int32_t slot = 0; slot < kCornerCount; ++slot) {
        reader->StoreSettings({YStoreMode::Load, slots[slot]});
        for (size_t i = 0; i < indices.size(); ++i) {
            begun->corners[i][slot] = reader->GetLastingValue(indices[i]);
        }
    }
    const YLockGuard guard(pluginMutex);
    morph = std::move(begun);
    morphing = true;
    return activeSlot;
}

void YCorvelleAudioEffectPlugin::ApplyMorph(double x, double y)
{
    constexpr double kLeastChange = 0.00001;

    const YLockGuard guard(pluginMutex);
    if (!morph) {
        return;
    }
    morph->isMoved = true;
    for (int32_t i = 0; i < std::ssize(morph->corners); ++i) {
        const auto& [a, b, c, d] = morph->corners[i];
        const double value = (1 - x) * ((1 - y) * a + y * c) + x * ((1 - y) * b + y * d);
        if (std::abs(value - GetLastingValue(i)) > kLeastChange) {
            SetParameter(i, value, YParameterChange::Silent);
            // Not the override, which would copy the value to linked bands: they have their own.
            YEffectAdapter::OnParameterChange(i, GetParameter(i));
        }
    }
    RestartParameterRamps();
    OnParametersChanged();
    UpdateEditor();
}

void YCorvelleAudioEffectPlugin::AbandonMorph()
{
    morph.reset();
    morphing = false;
}

bool YCorvelleAudioEffectPlugin::HasMorphMoved()
{
    const YLockGuard guard(pluginMutex);
    return morph && morph->isMoved;
}

void YCorvelleAudioEffectPlugin::EndMorph(YMorphEnd end)
{
    std::optional<YReportedChange> change;
    if (end == YMorphEnd::Restore && HasMorphMoved()) {
        change.emplace(*this); // the host was told the blend
    }
    {
        const LockAll lock(*this);
        const std::unique_ptr<Morph> ended = std::move(morph);
        morphing = false;
        if (ended && change) {
            StoreSettings({YStoreMode::Load, ended->backup});
        } else if (ended && end == YMorphEnd::KeepAsSlotE) {
            if (requestedSlot == activeSlot) {
                requestedSlot = kCornerCount;
            }
            activeSlot = kCornerCount;
        }
    }
    OnChangePreset(); // a slot that MIDI asked for meanwhile
    RequestViewUpdate(YEffectAdapterView::PresetSlots);
}
