/*
 * Draws random settings for the bands and for the modulators that move them.
 * GenerateRandomSettingsSmart randomises each band and then lets GenerateRandomSettingsForLFOs
 * reset the modulators, draw them freely or direct them at one kind of band parameter. In the last
 * case GenerateRandomBandModulation deals the numbered parameters out among the modulators, and
 * for limits it takes their ranges from DrawBorders.
 */
#include "adapter/multiband/YBandSettings.h"
#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/RandomDraws.h"
#include "core/text/NumberText.h"

#include <numeric>
#include <vector>

void YAudioEffectPluginToAudioPluginMultiBandAdapter::RandomizeParameters(double amount)
{
    YAudioEffectPluginToAudioPluginAdapter::RandomizeParameters(amount);
    std::vector<double> sorted;
    for (int32_t i = 0; i < bandCount - 1; ++i) {
        sorted.push_back(limits[i].asFloat.value);
    }
    // The limits were drawn independently, but the bands need them in rising order: 3.2 and 2.1
    // become 2.1 and 3.2.
    std::sort(sorted.begin(), sorted.end());
    for (int32_t i = 0; i < bandCount - 1; ++i) {
        limits[i].asFloat.value = sorted[i];
    }
    // Only a full randomisation puts the levels back to neutral. Smaller amounts keep the gains
    // and panoramas drawn above.
    for (int32_t i = 0; amount >= 1 && i < bandCount; ++i) {
        bands[i].gain.asFloat.value = 0;
        bands[i].panorama.asFloat.value = 0;
    }
}

int32_t YAudioEffectPluginToAudioPluginMultiBandAdapter::GenerateRandomSettingsSmart()
{
    constexpr int32_t kAlwaysMixed = 65536; // all bands took presets, so that few callers randomise more

    ChangeEverything("YAudioEffectPluginToAudioPluginMultiBandAdapter::GenerateRandomSettingsSmart", [this] {
        for (int32_t i = 0; i < bandCount; ++i) {
            YBandSettings(*this, i).Randomize();
        }
        GenerateRandomSettingsForLFOs();
    });
    return kAlwaysMixed;
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::GenerateRandomSettingsForLFOs()
{
    const int32_t choice = DrawBelow(6);
    // One draw in six resets the modulators, one makes free ones and the other four modulate the
    // bands.
    if (choice == 0) {
        RestoreAllModulators();
    } else if (choice == 1) {
        GenerateRandomModulators();
    } else {
        // Relies on the order of YBandModulation. Half of the draws are among the limits alone and
        // half among all four kinds, so three in four concern limits.
        const int32_t kinds = DrawCoin() ? 4 : 2; // limits are the first two
        GenerateRandomBandModulation(static_cast<YBandModulation>(DrawBelow(kinds)));
    }
}

// ---- Modulators on the bands

// Values from 0 to 1 that share the range among the bands. Between two of them a limit can move without
// meeting the next one.
static std::vector<double> DrawBorders(int32_t bandCount)
{
    const auto drawMove = [] {
        const double value = DrawPosition() - 0.5;
        // Lies between 0 and 0.25, and squaring makes small moves more frequent than large ones.
        return value * value;
    };
    if (bandCount == 2) {
        // Two bands have one limit, which gets a wide range between borders mirrored around the
        // middle: the lower from 0.25 to 0.375, the upper from 0.625 to 0.75.
        const double border = (drawMove() + 0.5) / 2;
        return {border, 1 - border};
    }
    std::vector<double> borders;
    for (int32_t i = 1; i <= bandCount; ++i) {
        // With three bands the borders start at 0.25, 0.5 and 0.75 and move up by at most 0.0625.
        borders.push_back((drawMove() + i) / (bandCount + 1));
    }
    return borders; // in rising order, since no move reaches the next one
}

void YAudioEffectPluginToAudioPluginMultiBandAdapter::GenerateRandomBandModulation(YBandModulation driven)
{
    using enum YBandModulation;

    RunGuarded("GenerateRandomBandModulation", [&] {
        const LockAll lock(*this);
        // Runs before the check for targets, so a single band asked for limits still ends up with
        // reset modulators.
        RestoreAllModulators();
        const bool isOfLimits = driven == Limits || driven == OverlappingLimits;
        // There is one limit fewer than bands.
        const int32_t targetCount = GetBandCount() - (isOfLimits ? 1 : 0);
        if (targetCount == 0) {
            return;
        }
        // Together with a number from 1 this has to match the name of a parameter, since
        // FindParameterIndex looks it up.
        const YString name = isOfLimits ? "Band limit " : driven == Gains ? "Band gain " : "Band panorama ";
        std::vector<int32_t> numbers(targetCount); // still without a modulator
        std::iota(numbers.begin(), numbers.end(), 1);
        const std::vector<double> borders = DrawBorders(bandCount);
        // From 0.3 to 1 in steps of 0.1, and half of that for gains.
        const double depth = (DrawBelow(8) * 0.1 + 0.3) / (driven == Gains ? 2 : 1);

        const auto setUpTarget = [&](YLFOParameter& target, int32_t number) {
            target.AssignParameter(*this, FindParameterIndex(name + IntegerToString(number)));
            target.parameterEnabled = true;
            if (!isOfLimits) {
                target.rangeMode = YRangeMode::FullRange;
                target.value.SetFloat(0.5);
                target.range.SetFloat(depth);
                return;
            }
            // Limit n moves between borders n - 1 and n, so neighbouring limits share a border but
            // don't cross.
            int32_t first = number - 1;
            int32_t last = number;
            if (driven == OverlappingLimits) {
                first = DrawBelow(number);
                // Widens the range to outer borders, so limits may pass each other. Limit 1 of 3
                // goes from border 0 to border 1 or 2. The last limit has nothing to draw from and
                // keeps its own border.
                last = number + (targetCount > number ? DrawBelow(targetCount - number) : 0);
            }
            target.rangeMode = YRangeMode::Interval;
            target.value.SetFloat(borders[first]);
            target.maxValue.SetFloat(borders[last]);
        };

        for (YLFO& modulator : modulators) {
            if (numbers.empty()) {
                break;
            }
            modulator.RandomizeFromPresets();
            modulator.KeepFirstTarget();
            const int32_t left = static_cast<int32_t>(numbers.size());
            // Takes at least one target, and the last modulator takes all that remain, so no
            // parameter goes without. Modulators after the one that empties the list stay reset.
            const int32_t share = modulator.index == kModulatorCount - 1 ? left : DrawBelow(left) + 1;
            for (int32_t i = 0; i < share; ++i) {
                const YLockGuard targetsGuard(ModulatorsLock);
                // KeepFirstTarget has left one target to reuse, so only further ones are created.
                YLFOParameter& target = i == 0 ? modulator.GetFirstTarget()
                                               : modulator.AppendTarget(std::make_unique<YLFOParameter>());
                // One number goes with each turn, so left - i is the present size of the list.
                const auto drawn = numbers.begin() + DrawBelow(left - i);
                // Copied before erase, which invalidates the iterator.
                const int32_t number = *drawn;
                numbers.erase(drawn);
                // The first target is never inverted, so the others can run with it or against it.
                target.invert = i > 0 && DrawCoin();
                setUpTarget(target, number);
            }
            modulator.enabled.asSwitch.value = true;
            modulator.enableBox = true;
        }
        RestartParameterRamps();
    });
    // Stands outside the guarded part, so the locks taken there have been released.
    UpdateEditor();
}
