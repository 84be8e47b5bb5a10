/*
 * Handles the modulators as a set: stores them, switches and randomizes them together, and offers
 * their settings to the host as parameters. Work on their targets holds pluginMutex, and driven
 * parameters get their backups back before new targets are drawn. After a random draw, the editor
 * is updated once the guard has ended.
 */
#include "adapter/SpecialParameters.h"
#include "adapter/StoredSettings.h"
#include "adapter/YEffectAdapter.h"
#include "core/RandomDraws.h"
#include "core/text/NumberText.h"

bool YAudioEffectPluginToAudioPluginAdapter::StoreLFO(const YStoreContext& context)
{
    return StoreGuarded("YAudioEffectPluginToAudioPluginAdapter::StoreLFO", [&] {
        YXMLItem& set = context.item->GetOrAddSubItem("LFOs");
        // A state without this switch loads with modulators on. YLFO::Store derives holdsTargets
        // from it, so it has to be loaded before the loop.
        StoreSetting({context.mode, set}, "Enabled", modulatorsEnabled, true); // modulators ask for it
        for (YLFO& modulator : modulators) {
            modulator.StoreInSet({context.mode, set});
        }
        if (!context.IsStoring()) {
            UpdateModulatorCaptions();
        }
    });
}

// Gives driven parameters their own values back without switching a modulator off. RestoreTargets
// clears holdsTargets, so a second call sets nothing, and a modulator that goes on running takes
// new backups in its next block. Callers here may already hold pluginMutex, which therefore has to
// be re-entrant.
void YAudioEffectPluginToAudioPluginAdapter::RestoreModulatedParameters()
{
    const YLockGuard guard(pluginMutex);
    for (YLFO& modulator : modulators) {
        if (modulator.enabled.asSwitch.value) {
            modulator.RestoreTargets();
        }
    }
}

// Unlike RestoreModulatedParameters, this also clears the switch and the box of each modulator, so
// none of them takes its targets again in the next block.
void YAudioEffectPluginToAudioPluginAdapter::RestoreAllModulators()
{
    const YLockGuard guard(pluginMutex);
    for (YLFO& modulator : modulators) {
        modulator.SwitchOff();
    }
}

void YAudioEffectPluginToAudioPluginAdapter::GenerateRandomModulators()
{
    {
        const YLockGuard guard(pluginMutex);
        // The count is below 4: with 2, the modulators with index 0 and 1 are drawn anew and
        // switched on, and the others go off.
        const int32_t count = DrawBelow(4);
        // All of them restore before the first one draws, so new backups are not read from
        // parameters that an old target has moved.
        RestoreModulatedParameters();
        for (YLFO& modulator : modulators) {
            if (modulator.index < count) {
                modulator.RandomizeFromPresets();
                // TakeTarget asks only modulators that are on. A later one that draws the same
                // parameter thus finds the backup of this one.
                modulator.enabled.asSwitch.value = true; // now that the backups are new
                modulator.enableBox = true;
            } else {
                modulator.SwitchOff();
            }
        }
        RestartParameterRamps();
    }
    // The guard has ended, so this function no longer holds pluginMutex while the editor updates.
    UpdateEditor();
}

// Keeps the choice of running modulators: those that are off are skipped, and those that are on
// get new targets and settings.
void YAudioEffectPluginToAudioPluginAdapter::RandomizeEnabledModulators()
{
    {
        const YLockGuard guard(pluginMutex);
        RestoreModulatedParameters();
        for (YLFO& modulator : modulators) {
            if (modulator.enabled.asSwitch.value) {
                modulator.RandomizeFromPresets();
                modulator.enabled.asSwitch.value = true; // whatever the presets say
                modulator.enableBox = true;
            }
        }
        RestartParameterRamps();
    }
    UpdateEditor();
}

void YAudioEffectPluginToAudioPluginAdapter::ToggleModulators()
{
    const YLockGuard guard(pluginMutex);
    modulatorsEnabled = !modulatorsEnabled;
    // Switching back on needs no counterpart. The restore has cleared holdsTargets, so
    // ProcessBlock takes new backups before it drives anything.
    if (!modulatorsEnabled) {
        RestoreModulatedParameters();
    }
}

YString YAudioEffectPluginToAudioPluginAdapter::GetModulatorCaption(int32_t index) const
{
    // Captions count from 1, so index 0 reads "Modulator 1".
    return modulators[index].IsLearning() ? YString("REC") : "Modulator " + IntegerToString(index + 1);
}

// ---- Host parameters

void YAudioEffectPluginToAudioPluginAdapter::CreateModulatorParameters()
{
    using Part = YSignalGeneratorPart;
    // These are passed on as order keys and are no indices: several parameters may share one, as
    // the synchronization settings do.
    constexpr int32_t kFirstTargetMaximum = 3;
    constexpr int32_t kOtherTargets = 71;
    constexpr int32_t kSynchronization = 75;
    constexpr int32_t kSideChain = 61;
    constexpr int32_t kAutomatedValue = 76;
    constexpr int32_t kShape = 5;
    constexpr int32_t kLaterShapeParts = 78;

    for (YLFO& modulator : modulators) {
        const YString groupName = "LFO " + IntegerToString(modulator.index + 1);
        // Returns the update event, so that each caller can attach the refresh that its parameter
        // needs.
        const auto create = [&](YParameterDescriptor& descriptor,
                                int32_t orderKey) -> YEvent<YOnNotifyParams>& {
            return CreateCustomParameter(descriptor, groupName, orderKey).onUpdate;
        };
        const auto createInEditor = [&](YParameterDescriptor& descriptor, int32_t orderKey) {
            create(descriptor, orderKey).AddHandler<&YEffectAdapter::RefreshModulatorEditors>(this);
        };
        const auto createRate = [&](YParameterDescriptor& descriptor, int32_t orderKey) {
            create(descriptor, orderKey).AddHandler<&YEffectAdapter::RefreshModulatorRate>(this);
        };
        const auto addSpecial = [&](std::unique_ptr<ParameterSpecialBase> parameters, int32_t orderKey) {
            parameters->prefix = groupName;
            parameters->orderKey = orderKey;
            parameters->onUpdate.AddHandler<&YEffectAdapter::RefreshModulatorEditors>(this);
            AddAutomationAdapter(std::move(parameters));
        };

        create(modulator.enabled, 0).AddHandler<&YEffectAdapter::OnModulatorEnabledChange>(this);
        YLFOParameter& first = modulator.GetFirstTarget();
        createInEditor(first.value, 0);
        createInEditor(first.maxValue, kFirstTargetMaximum);
        createInEditor(first.range, 0);
        for (YLFO::Ranges& ranges : modulator.ranges) {
            for (YLFO::Range* range : {&ranges.value, &ranges.maxValue, &ranges.range}) {
                createInEditor(range->descriptor, kOtherTargets);
            }
        }
        createRate(modulator.frequency, 0);
        for (YParameterDescriptor* descriptor :
            {&modulator.sync.length, &modulator.sync.type, &modulator.sync.phase}) {
            createRate(*descriptor, kSynchronization);
        }
        // Layers get the key 5, the other three parts 78.
        for (const Part part : {Part::Layers, Part::StepValues, Part::StepTypes, Part::Transformations}) {
            addSpecial(MakeSignalGeneratorParameters("Shape", nullptr, modulator.signal, part),
                part == Part::Layers ? kShape : kLaterShapeParts);
        }
        createInEditor(modulator.sideChain, kSideChain);
        // RecordValue needs this pointer to tell the host of a new value; while it is null, the
        // value is only kept in the descriptor.
        modulator.automatedValueParameter =
            &CreateCustomParameter(modulator.automatedValue, groupName, kAutomatedValue);

        for (YParameterDescriptor* descriptor : modulator.follower.GetParameters()) {
            create(*descriptor, descriptor->orderKey)
                .AddHandler<&YEffectAdapter::RefreshModulatorFollower>(this);
        }
        // The sources and the follower bring the order keys in their own descriptors.
        const auto createSource = [&](const YLFOSource& source) {
            for (YParameterDescriptor* descriptor : source.GetParameters()) {
                createInEditor(*descriptor, descriptor->orderKey);
            }
        };
        createSource(modulator.envelope);
        addSpecial(MakeADSRParameters("Envelope", nullptr, modulator.envelope.adsr), kShape);
        createSource(modulator.randomizer);
        createSource(modulator.pitch);
    }
}
