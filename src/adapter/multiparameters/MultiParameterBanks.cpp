/*
 * Works on the banks of a multiparameter, which lie evenly spaced along the way of its knob. A
 * bank is no object of its own: each target holds an array with one value per bank, so a new order
 * means rearranging that array alike in every target. The arrays are read and written under
 * MultiParametersLock, and ApplyValue, which makes the targets follow the knob, comes after its
 * release. Randomizing and levelling also work on the plug-in as a whole, and leave the knob at a
 * bank they have dealt with.
 */
#include "adapter/multiparameters/MultiParameterBanks.h"

#include "adapter/YEffectAdapter.h"
#include "adapter/YGainMeasurement.h"
#include "core/Globals.h"
#include "core/YException.h"
#include "core/containers/Sorting.h"
#include "io/xml/YStoreContext.h"
#include "presets/Crossbreeding.h"
#include "values/ValueText.h"

#include <cmath>
#include <numeric>

static constexpr int32_t kMostBanks = YMultiParameterParameter::kMostBanks;

static bool HasBank(const YMultiParameter& multiParameter, int32_t bank)
{
    return bank >= 0 && bank < multiParameter.bankCount;
}

// ---- One bank

static void SetKnob(YMultiParameter& multiParameter, int32_t bank)
{
    // The first bank is at 0 and the last at 1: with five banks, bank 3 is at 3 / 4 = 0.75. The
    // 1.0 keeps this from being an integer division.
    multiParameter.value.asFloat.value = bank / (multiParameter.bankCount - 1.0);
}

static void TurnKnob(YMultiParameter& multiParameter, int32_t bank)
{
    SetKnob(multiParameter, bank);
    multiParameter.ApplyValue(YMultiParameter::Notify::Nobody);
}

void LoadBank(YMultiParameter& multiParameter, int32_t bank)
{
    if (HasBank(multiParameter, bank)) {
        TurnKnob(multiParameter, bank);
        multiParameter.owner->UpdateMultiParameterCaptions();
    }
}

// The values come in the order of GetTargets, which SetBank relies on to give each one back to its
// target.
static YArray<float> GetTargetValues(const YMultiParameter& multiParameter)
{
    const YLockGuard guard(MultiParametersLock);
    YArray<float> values;
    for (const YMultiParameterParameter* target : multiParameter.GetTargets()) {
        values.Add(static_cast<float>(multiParameter.owner->GetLastingValue(target->parameterIndex)));
    }
    return values;
}

static void SetBank(YMultiParameter& multiParameter, int32_t bank, const YArray<float>& values)
{
    const YLockGuard guard(MultiParametersLock);
    const YList<YMultiParameterParameter>& targets = multiParameter.GetTargets();
    // The lock is free between GetTargetValues and this call, so the number of targets may have
    // changed; the shorter list decides. An empty list of values leaves the bank as it was.
    for (int32_t i = 0; i < std::min(targets.GetCount(), values.GetCount()); ++i) {
        targets[i]->bankValues[bank] = values[i];
    }
}

void SaveBank(YMultiParameter& multiParameter, int32_t bank)
{
    if (HasBank(multiParameter, bank)) {
        SetBank(multiParameter, bank, GetTargetValues(multiParameter));
    }
}

// Draws random settings for the whole plug-in, picks the values of the targets out of them,
// restores everything, and only then writes these values into the bank.
void RandomizeBank(YMultiParameter& multiParameter, int32_t bank)
{
    YEffectAdapter& plugin = *multiParameter.owner;
    const YAudioPlugin::LockAll lock(plugin); // the random settings are neither heard nor saved
    YStoreDocument settings(YStoreMode::Store, "Settings");
    if (!HasBank(multiParameter, bank) || !plugin.StoreSettings(settings)) {
        return; // without a way back
    }
    YXMLItem own;
    // Kept apart from the settings of the plug-in, because the draw may change this multiparameter
    // too. It is loaded again before the values are read, so that they belong to its own targets.
    multiParameter.Store({YStoreMode::Store, own});

    YArray<float> drawnValues;
    RunGuarded("RandomizeBank", [&] {
        if (NeedsMoreVariety(plugin.GenerateRandomSettingsSmart())) {
            plugin.GenerateRandomSettings(1);
        }
        multiParameter.Store({YStoreMode::Load, own});
        drawnValues = GetTargetValues(multiParameter);
    });

    // The same document now serves for reading. The bank is set after that, since restoring could
    // bring back its old values, and LoadBank finally turns the knob to it.
    settings.mode = YStoreMode::Load;
    plugin.StoreSettings(settings);
    SetBank(multiParameter, bank, drawnValues);
    LoadBank(multiParameter, bank);
}

// ---- Their order

// `arrange` gets the numbers of all banks in their order and leaves them in the new one.
template <typename Arrange> static void ArrangeBanks(YMultiParameter& multiParameter, const Arrange& arrange)
{
    {
        const YLockGuard guard(MultiParametersLock);
        const int32_t count = multiParameter.bankCount;
        int32_t banks[kMostBanks];
        std::iota(std::begin(banks), std::end(banks), 0);
        // Afterwards banks[i] is the old number of the bank that goes to place i. An `arrange`
        // that returns early leaves the numbers rising, and so all values where they are.
        arrange(banks, count);

        for (YMultiParameterParameter* target : multiParameter.GetTargets()) {
            // The copy is needed because places are overwritten before they have been read: with
            // the order 1, 2, 0 the values 5, 6, 7 become 6, 7, 5.
            float oldValues[kMostBanks];
            std::copy_n(target->bankValues, kMostBanks, oldValues);
            for (int32_t i = 0; i < count; ++i) {
                target->bankValues[i] = oldValues[banks[i]];
            }
        }
    }
    multiParameter.ApplyValue(YMultiParameter::Notify::Nobody);
    multiParameter.owner->UpdateMultiParameterCaptions();
}

void MoveBank(YMultiParameter& multiParameter, int32_t from, int32_t to)
{
    if (!HasBank(multiParameter, from) || !HasBank(multiParameter, to)) {
        return;
    }
    // Only sets the value. ArrangeBanks applies it once the banks have moved, so the targets go
    // straight to the moved bank and not to the one that was at this place before.
    SetKnob(multiParameter, to);
    ArrangeBanks(multiParameter, [&](int32_t* banks, int32_t) {
        // Moving 1 to 3 turns 0 1 2 3 into 0 2 3 1, and moving 3 to 1 gives 0 3 1 2. With equal
        // places the second rotation changes nothing.
        if (from < to) {
            std::rotate(banks + from, banks + from + 1, banks + to + 1);
        } else {
            std::rotate(banks + to, banks + from, banks + from + 1);
        }
    });
}

void ReverseBanks(YMultiParameter& multiParameter)
{
    // The knob stays where it is, so it may stand at another bank afterwards.
    ArrangeBanks(multiParameter, [](int32_t* banks, int32_t count) { std::reverse(banks, banks + count); });
}

void SortBanks(YMultiParameter& multiParameter, int32_t targetIndex, YSortOrder order)
{
    ArrangeBanks(multiParameter, [&](int32_t* banks, int32_t count) {
        const YList<YMultiParameterParameter>& targets = multiParameter.GetTargets();
        if (targetIndex < 0 || targetIndex >= targets.GetCount()) {
            return;
        }
        const YSharedValue<float>* const values = targets[targetIndex]->bankValues;
        const float sign = order == YSortOrder::Up ? 1 : -1;
        // Sorts the numbers of the banks, not the values, which stay untouched until ArrangeBanks
        // rearranges them for all targets.
        QuickSortRange(banks, 0, count - 1, [&](int32_t a, int32_t b) {
            const float difference = sign * (values[a] - values[b]);
            return std::abs(difference) < 1e-20f ? 0 : difference < 0 ? -1 : 1;
        });
    });
}

// ---- Indicators

void GetBankLevels(const YMultiParameter& multiParameter, uint8_t* levels)
{
    std::fill_n(levels, kMostBanks, uint8_t{0});
    const int32_t last = multiParameter.bankCount - 1;
    // The whole part is the bank below the knob, the fraction the share of the next one. With five
    // banks and the knob at 0.3 the place is 1.2: bank 1 gets 204 and bank 2 gets 51, together
    // 255.
    const double place = multiParameter.value.asFloat.value * last;
    const int32_t bank = static_cast<int32_t>(place);
    const int32_t level = static_cast<int32_t>(RoundHalfUp((place - bank) * 255));
    levels[bank] = static_cast<uint8_t>(255 - level);
    // With the knob at 1 there is no next bank, and the last one has the full 255.
    if (bank < last) {
        levels[bank + 1] = static_cast<uint8_t>(level);
    }
}

// ---- Equal loudness

void LevelBanks(YMultiParameter& multiParameter, YBankLeveling& observer)
{
    constexpr int32_t kStepMilliseconds = 100;

    YEffectAdapter& plugin = *multiParameter.owner;
    {
        YGainMeasurement measurement(plugin);
        for (int32_t bank = 0; bank < multiParameter.bankCount; ++bank) {
            TurnKnob(multiParameter, bank);
            // Each bank needs a measurement of its own, begun after the knob has been turned; 40
            // steps of 100 ms then give it four seconds of sound.
            plugin.MeasureGainAnew();
            for (int32_t step = 0; step < YBankLeveling::kStepsPerBank; ++step) {
                observer.OnStep();
                observer.Wait(kStepMilliseconds);
            }
            // Ends the whole work: this bank and those after it keep their values, and those
            // before it stay corrected.
            if (!measurement.Apply()) {
                break;
            }
            SaveBank(multiParameter, bank);
        }
    }
    plugin.UpdateMultiParameterCaptions();
}
