/*
 * Moves values between a modulator and the parameters it drives: takes backups, drives the targets
 * and gives the backups back. The flag holdsTargets ties this together: BackUpTargets sets it
 * while modulators are enabled as a whole, and RestoreTargets clears it. Values reach the
 * parameters through SetTargets, which collects them under the lock of the targets. Drawing new
 * targets restores the old ones first and backs up the new ones last.
 */
#include "adapter/YEffectAdapter.h"
#include "core/RandomDraws.h"
#include "io/xml/YStoreContext.h"
#include "plugin/HeldKeys.h"

#include <cmath>
#include <optional>

// Sets the parameters of those targets for which there is a value. That may take its time, and all instances
// wait for the lock, so it is free again by then.
template <typename GetValue> void YLFO::SetTargets(const GetValue& getValue)
{
    targetValues.clear();
    {
        const YLockGuard guard(lock);
        for (const YLFOParameter* target : GetTargets()) {
            // This tests whether there is a value, not whether it is zero: 0 is set like any
            // other.
            if (const std::optional<double> value = getValue(*target)) {
                targetValues.push_back({target->parameterIndex, *value});
            }
        }
    }
    for (const TargetValue& target : targetValues) {
        owner->SetParameter(target.parameterIndex, target.value, YParameterChange::Notify);
    }
}

static std::optional<double> GetBackup(const YLFOParameter& target)
{
    // A negative backup means that there is none, and the parameter then stays as it is.
    return target.valueBackup >= 0 ? std::optional(target.valueBackup) : std::nullopt;
}

void YLFO::DriveTargets(double value)
{
    SetTargets([&](const YLFOParameter& target) {
        // The range from -1 to 1 becomes 0 to 1 for MapTarget: -1 gives 0, and 0.5 gives 0.75.
        return target.parameterEnabled ? std::optional(MapTarget(target, (value + 1) / 2)) : std::nullopt;
    });
}

void YLFO::RestoreTargets()
{
    const YLockGuard guard(owner->pluginMutex);
    // The flag is cleared as it is read, so a second call cannot put old backups over what has
    // been set since.
    if (std::exchange(holdsTargets, false)) {
        SetTargets([](const YLFOParameter& target) {
            return target.parameterEnabled ? GetBackup(target) : std::nullopt;
        });
    }
}

void YLFO::ReleaseTarget(const YLFOParameter& released)
{
    if (holdsTargets && enabled.asSwitch.value) {
        SetTargets([&](const YLFOParameter& target) {
            // Compares addresses, not parameter indices, so only this very target is given back.
            // The flag stays set for the others.
            return &target == &released && target.parameterEnabled ? GetBackup(target) : std::nullopt;
        });
    }
}

// While another target drives the parameter, that one knows its value.
void YLFO::TakeTarget(YLFOParameter& taken)
{
    taken.valueBackup = owner->GetLastingValue(taken.parameterIndex);
    for (const YLFO& other : owner->modulators) {
        if (!other.enabled.asSwitch.value || !other.holdsTargets) {
            continue;
        }
        for (const YLFOParameter* target : other.GetTargets()) {
            if (target != &taken && target->parameterEnabled
                && target->parameterIndex == taken.parameterIndex) {
                // If another modulator drives the parameter at 0.8 and has 0.3 as its backup, 0.3
                // is taken here too. Whichever of them ends last then still restores 0.3.
                taken.valueBackup = target->valueBackup;
                return;
            }
        }
    }
}

void YLFO::BackUpTargets()
{
    // The plug-in's mutex comes before the lock of the targets, as in RandomizeTargets; the
    // opposite order elsewhere could deadlock.
    const YLockGuard mutex(owner->pluginMutex);
    const YLockGuard guard(lock);
    // TakeTarget searches this modulator as well, and with the flag still set it could copy an
    // outdated backup from one of its own targets.
    holdsTargets = false; // the old ones no longer count
    for (YLFOParameter* target : GetTargets()) {
        TakeTarget(*target);
    }
    holdsTargets = owner->modulatorsEnabled; // else the first block does this again
}

// ---- Switching

void YLFO::SwitchByBox(bool on)
{
    const YLockGuard guard(owner->pluginMutex);
    enableBox = on;
    enabled.asSwitch.value = on;
    if (on) {
        BackUpTargets();
    } else {
        RestoreTargets();
    }
}

void YLFO::SwitchOff()
{
    const YLockGuard guard(owner->pluginMutex);
    // A modulator that is already off has nothing to give back here, so only its switch and box
    // are cleared.
    if (enabled.asSwitch.value) {
        RestoreTargets();
    }
    enabled.asSwitch.value = false;
    enableBox = false;
}

// ---- Random targets

void YLFO::RandomizeTargets()
{
    const YLockGuard guard(owner->pluginMutex);
    const YLockGuard targetsGuard(lock);
    KeepFirstTarget();
    GetFirstTarget().AssignRandomParameter(*owner);

    // The fourth root makes more targets likelier. Draws of 0 to 15 leave just the first target,
    // 16 to 80 ask for two, and 81 to 255 for three.
    const int32_t count = static_cast<int32_t>(std::sqrt(std::sqrt(DrawBelow(256))));
    for (int32_t i = 1; i < count; ++i) {
        auto target = std::make_unique<YLFOParameter>();
        target->AssignRandomParameter(*owner);
        const bool isTaken = std::any_of(GetTargets().begin(), GetTargets().end(),
            [&](const YLFOParameter* other) { return other->parameterIndex == target->parameterIndex; });
        // A parameter that is already taken is dropped and not drawn again, so there may be fewer
        // targets than the count.
        if (!isTaken) {
            AppendTarget(std::move(target));
        }
    }
}

// The order matters: the old targets are restored while they are still known, and backups are
// taken only when the new targets are settled. The presets mixed in between carry no targets.
void YLFO::RandomizeFromPresets()
{
    const YLockGuard guard(owner->pluginMutex);
    if (enabled.asSwitch.value) {
        RestoreTargets();
    }
    RandomizeTargets();
    presets.RandomizeFromPresets();
    ResolveTargets();
    BackUpTargets();
}

bool YLFO::OnRandomClick(uint32_t keys, YSettingsBackup& backup)
{
    if (keys & YKey::Shift) {
        // Shift brings back what was kept. That includes targets and switch, hence Replace and not
        // a plain Store.
        backup.Restore([this](YXMLItem& item) { Replace({YStoreMode::Load, item}); });
        owner->UpdateModulatorCaptions(); // its box may have been switched since
        owner->RefreshModulatorEditors();
        return true;
    }
    // Handed over before the mixture changes anything, or there would be no former state to return
    // to.
    backup.Keep([this](YXMLItem& item) { Store({YStoreMode::Store, item}, YModulatorSettings::All); });
    return presets.RandomizeFromPresets() > 0;
}

void YLFO::ApplyFollowerSettings()
{
    const YLockGuard guard(owner->pluginMutex);
    follower.ApplySettings();
}
