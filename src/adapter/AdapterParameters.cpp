/*
 * Turns the descriptors of an effect into the parameters that the host can automate, and keeps
 * them up to date when an effect's parameters change. CreateParameters walks the fixed descriptors
 * and then the extra ones, and hands generators, envelopes and the like to
 * CreateSpecialParameters. What comes from the extra lists is marked as temporary.
 * RebuildParameters relies on that mark: it removes the temporary ones, creates them again with
 * ExtraOnly, renews the index and only then lets modulators, multi-parameters and controllers look
 * up their targets.
 */
#include "adapter/SpecialParameters.h"
#include "adapter/YEffectAdapter.h"
#include "core/text/Translation.h"
#include "plugin/parameters/YSpecialParameter.h"

// The host parameters that the adapter makes.

using Kind = YParameterDescriptor::Kind;

static bool MakesHostParameter(const YParameterDescriptor& descriptor)
{
    switch (descriptor.kind) {
    case Kind::None:
    case Kind::Text: return false;
    // A group gets a parameter only if it can be switched; otherwise it just lends its name to
    // those that follow.
    case Kind::GroupSwitch: return descriptor.asGroup.enabled != nullptr;
    // An Action marked for the host ends the whole creation with an exception, rather than being
    // left out silently.
    case Kind::Action: throw TranslatedError(YErrorKind::General, "Invalid plugin parameter type.");
    default: return true;
    }
}

// ---- Of effects

void YAudioEffectPluginToAudioPluginAdapter::InitParameters(ParameterList list)
{
    if (effect) {
        CreateParameters(*effect, parameterPanel, {}, list);
    }
}

void YAudioEffectPluginToAudioPluginAdapter::CreateParameters(YPlugin& source,
    const YSharedValue<YParameterPanelLink*>& panel, const YString& prefix, ParameterList list)
{
    source.lock = &pluginMutex; // one lock for all that takes part in a block
    source.info.environment = &hostContext;
    usesHostTime = true;
    receivesMIDI = true;

    const YPluginInfo& info = source.info;
    const bool hasExtra = info.flags.Has(YPluginInfo::HasExtraParameters);
    // Joined with the earlier value, so that one source without extras doesn't undo what another
    // has set. RebuildParameters does nothing while this is false.
    hasExtraParameters |= hasExtra;

    YString groupName;
    const int32_t extraCount = hasExtra ? info.extraDescriptors.GetCount() : 0;
    for (int32_t i = 0; i < info.descriptorCount + extraCount; ++i) {
        // One index runs through both lists: with 10 fixed descriptors, 12 means the third extra
        // one. The parameter gets this joint index as its own.
        const bool isExtra = i >= info.descriptorCount;
        YParameterDescriptor& descriptor =
            isExtra ? *info.extraDescriptors[i - info.descriptorCount] : info.descriptors[i];
        // Tested before the flag for the host, so that a descriptor the host never sees can still
        // end a group.
        if (descriptor.flags.Has(YParameterDescriptor::EndsGroup)) {
            groupName = {};
        }
        if (!descriptor.flags.Has(YParameterDescriptor::HostParameter)) {
            continue;
        }
        // The name is set before the parameter is made, so a switch belongs to its own group. It
        // is also followed when only extras are wanted, because an extra parameter may continue a
        // group that a fixed descriptor began.
        if (descriptor.kind == Kind::GroupSwitch) {
            groupName = descriptor.displayName;
        }
        if (MakesHostParameter(descriptor) && (isExtra || list == ParameterList::All)) {
            auto parameter = std::make_unique<ParameterBase>(descriptor, i, source, panel);
            parameter->groupName = groupName;
            parameter->prefix = prefix;
            parameter->temporary = isExtra;
            AddAutomationAdapter(std::move(parameter));
        }
    }

    for (int32_t i = 0; i < info.specialParameterCount && list == ParameterList::All; ++i) {
        CreateSpecialParameters(source, info.specialParameters[i], prefix, false);
    }
    // Extras are made in both modes, the fixed special ones above only with All.
    for (int32_t i = 0; i < info.extraSpecialParameters.GetCount() && hasExtra; ++i) {
        CreateSpecialParameters(source, *info.extraSpecialParameters[i], prefix, true);
    }
    StartAutomationUpdates();
}

void YAudioEffectPluginToAudioPluginAdapter::CreateSpecialParameters(
    YPlugin& source, const YSpecialParameter& special, const YString& prefix, bool isExtra)
{
    // Shared by adapters made here and the one that exists already, so both kinds are named,
    // ordered and marked alike.
    const auto place = [&](AutomationAdapter& adapter, int32_t orderKey) {
        adapter.prefix = prefix;
        adapter.temporary = isExtra;
        adapter.fullName = JoinParameterName(special.nameGroup, special.nameItem);
        adapter.orderKey = orderKey;
    };
    const auto add = [&](std::unique_ptr<AutomationAdapter> adapter, int32_t orderKey) {
        place(*adapter, orderKey);
        AddAutomationAdapter(std::move(adapter));
    };

    switch (special.kind) {
    case YSpecialParameter::Kind::Generator:
    case YSpecialParameter::Kind::HarmonicsGenerator: {
        using Part = YSignalGeneratorPart;
        constexpr int32_t kLaterParts = 78;

        for (const Part part : {Part::Layers, Part::StepValues, Part::StepTypes, Part::Transformations,
                 Part::ShapeHarmonics, Part::Harmonics}) {
            // Harmonics exist only for the other of the two kinds.
            if (part == Part::Harmonics && special.kind == YSpecialParameter::Kind::Generator) {
                continue;
            }
            const bool isLater = part != Part::Layers;
            // Layers keep the given order key, while the other parts move to 78 or later. A key of
            // 40 gives 40 for the layers and 78 for the rest; a key of 90 gives 90 for all.
            add(MakeSignalGeneratorParameters(special.name, &source, *special.generator, part),
                isLater ? std::max(special.orderKey, kLaterParts) : special.orderKey);
        }
        break;
    }
    case YSpecialParameter::Kind::ADSR:
        add(MakeADSRParameters(special.name, &source, *special.adsr), special.orderKey);
        break;
    case YSpecialParameter::Kind::Envelope:
    case YSpecialParameter::Kind::EnvelopeGraph:
        add(MakeEnvelopeParameters(special.name, &source, *special.envelope), special.orderKey);
        break;
    case YSpecialParameter::Kind::Adapter:
        // This adapter was made elsewhere, so it is added by reference and not handed over like
        // the others.
        place(*special.adapter, special.orderKey);
        AddAutomationAdapter(*special.adapter);
        break;
    }
}

void YAudioEffectPluginToAudioPluginAdapter::OnParameterEdited(const YPlugin& source, int32_t descriptorIndex)
{
    // The search goes on after a match, so every parameter made from this descriptor sends its
    // value. Adapters of other types are skipped by the cast.
    for (AutomationAdapter* adapter : GetAutomationAdapters()) {
        const auto* parameter = dynamic_cast<const ParameterBase*>(adapter);
        if (parameter && parameter->IsOf(source, descriptorIndex)) {
            adapter->SendAllAutomation();
        }
    }
}

// ---- The plug-in's own

ParameterBaseCustom& YAudioEffectPluginToAudioPluginAdapter::CreateCustomParameter(
    YParameterDescriptor& descriptor, const YString& prefix, int32_t orderKey)
{
    auto created = std::make_unique<ParameterBaseCustom>(descriptor);
    // Taken before the pointer is moved into the list. The object stays where it is, so the
    // reference and the descriptor's link hold as long as the list keeps the adapter.
    ParameterBaseCustom& parameter = *created;
    parameter.prefix = prefix;
    parameter.orderKey = orderKey;
    descriptor.customParameter = &parameter;
    AddAutomationAdapter(std::move(created));
    return parameter;
}

ParameterBaseCustom& YAudioEffectPluginToAudioPluginAdapter::CreateCustomFloatParameter(
    YParameterDescriptor& descriptor)
{
    descriptor.flags.Set(YParameterDescriptor::Randomizable, false);
    ParameterBaseCustom& parameter = CreateCustomParameter(descriptor, {}, descriptor.orderKey);
    parameter.onUpdate.AddHandler<&YEffectAdapter::RefreshGlobalControls>(this);
    return parameter;
}

void YAudioEffectPluginToAudioPluginAdapter::CreatePresetTriggerParameters()
{
    constexpr int32_t kOrderKey = 73;

    CreateCustomParameter(presetTriggerPrevious, {}, kOrderKey);
    CreateCustomParameter(presetTriggerNext, {}, kOrderKey);
}

void YAudioEffectPluginToAudioPluginAdapter::ReleaseTriggersAndNotes()
{
    // A trigger fires only on its way up, so one left high could not fire again until it had come
    // down.
    presetTriggerPrevious.SetFloat(0);
    presetTriggerNext.SetFloat(0);
    playedParameters = {};
    // While this is set, the next block ignores presses of the triggers. Clearing it lets the next
    // press count.
    hasJustLoaded = false;
}

void YAudioEffectPluginToAudioPluginAdapter::FinishParameters()
{
    // Must come after the last parameter has been added, and before the search, which uses the
    // index.
    RebuildParameterIndex();
    FindParameterIndexByLegacyName("?"); // the first search takes its time, which no block has
}

// ---- Effects whose parameters come and go

void YAudioEffectPluginToAudioPluginAdapter::RemoveExtraParameters()
{
    const YLockGuard guard(pluginMutex);
    RemoveTemporaryAutomationAdapters();
}

void YAudioEffectPluginToAudioPluginAdapter::RebuildParameters()
{
    if (!hasExtraParameters) {
        return;
    }
    {
        // Held for the whole exchange, because the effects use the same mutex. Processing thus
        // never meets a list with parameters gone or targets that are not resolved yet.
        const YLockGuard guard(pluginMutex);
        RemoveTemporaryAutomationAdapters();
        InitParameters(ParameterList::ExtraOnly);
        FinishParameters();
        for (YLFO& modulator : modulators) {
            modulator.ResolveTargets();
        }
        for (YMultiParameter& multiParameter : multiParameters) {
            multiParameter.ResolveTargets();
        }
        for (YController& controller : controllers) {
            // The name stays the same, but the parameter behind it may be a new object, so the
            // controller has to find it again.
            controller.Assign(controller.parameterName, *this);
        }
        for (YNoteController& controller : noteControllers) {
            controller.Assign(controller.parameterName, *this);
        }
    }
}
