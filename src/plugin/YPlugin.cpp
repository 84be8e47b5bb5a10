/*
 * Translates a host's numbered requests into calls of the effect's virtual methods and sends the
 * effect's messages back through the host's entry function. Storing, loading, randomizing and the
 * block-start values all work on the one descriptor table in the info record. Loading and
 * Randomize both lead to OnParametersChanged, so that derived state follows the new values.
 * SetHost has to come before messages can reach a host; until then SendToHost answers -1.
 */
#include "plugin/YPlugin.h"

#include "core/RandomDraws.h"
#include "io/xml/YStoreContext.h"
#include "plugin/parameters/ParameterStorage.h"
#include "plugin/parameters/YParameterDescriptor.h"
#include "plugin/parameters/YSpecialParameter.h"

#include <cmath>
#include <span>

int64_t YPlugin::Dispatch(uint64_t opcode, YPluginCallArgs& arguments)
{
    switch (opcode) {
    case YPluginOpcode::SetHost:
        SetHost(arguments.Get<void*>(0), arguments.Get<YPluginEntry>(1));
        // EnterPlugin casts the context of later calls back to YPlugin*, so it has to be this
        // exact address.
        return reinterpret_cast<int64_t>(this);
    case YPluginOpcode::Destroy:
        // Waits for a holder on another thread. The lock may be the member ownLock, so it is let
        // go again before the deletion, after which nothing here may touch the object.
        WaitForLock();
        delete this;
        return 0;
    case YPluginOpcode::GetInfo: return reinterpret_cast<int64_t>(&info);
    case YPluginOpcode::HostConnected: OnHostConnected(); return 0;
    case YPluginOpcode::ParameterChanged: {
        const int32_t index = arguments.Get<int32_t>(0);
        OnParameterChange(index);
        // The range is tested before the table is read. With 10 descriptors, -1 and 10 both count
        // as a change of all; 3 does so only if its descriptor has UpdatesAll.
        if (index < 0 || index >= info.descriptorCount
            || info.descriptors[index].flags.Has(YParameterDescriptor::UpdatesAll)) {
            OnParametersChanged();
        }
        return 0;
    }
    case YPluginOpcode::CreateEditorContents:
        CreateEditorContents(arguments.Get<YPluginEditorAreas*>(0));
        return 0;
    case YPluginOpcode::DestroyEditorContents:
        DestroyEditorContents(arguments.Get<YPluginEditorAreas*>(0));
        return 0;
    case YPluginOpcode::SaveSettings: return SaveSettings(*arguments.Get<YXMLItem*>(0));
    case YPluginOpcode::LoadSettings: return LoadSettings(*arguments.Get<YXMLItem*>(0));
    case YPluginOpcode::Unused13: return 0;
    case YPluginOpcode::Randomize: Randomize(*arguments.Get<const double*>(0)); return 0;
    default: return -1;
    }
}

void YPlugin::SetHost(void* context, YPluginEntry entry)
{
    hostContext = context;
    hostEntry = entry;
}

void YPlugin::UpdateIfParametersChanged()
{
    // The mark goes first, so that a change during the update counts for the next one.
    if (info.flags.Take(YPluginInfo::ParametersChanged)) {
        OnParametersChanged();
    }
}

void YPlugin::CommitBlockStartValues()
{
    for (YParameterDescriptor& descriptor : GetDescriptors()) {
        if (descriptor.kind == YParameterDescriptor::Kind::Float) {
            descriptor.asFloat.blockStartValue = descriptor.GetFloat();
        }
    }
}

void YPlugin::Randomize(double amount)
{
    for (YParameterDescriptor& descriptor : GetDescriptors()) {
        descriptor.Randomize(amount);
    }
    // Doubles next to 1 differ from it by about 1e-16, so only an amount of exactly 1 passes.
    if (std::abs(amount - 1) < 1e-50) {
        RandomizeSpecialParameters();
    }
    OnParametersChanged();
}

void YPlugin::RandomizeSpecialParameters()
{
    using Kind = YSpecialParameter::Kind;
    for (const YSpecialParameter& special :
        std::span(info.specialParameters, static_cast<size_t>(info.specialParameterCount))) {
        // Drawn for each one, whatever comes of it.
        const int32_t drawn = DrawBits();
        const bool isGenerator = special.kind == Kind::Generator || special.kind == Kind::HarmonicsGenerator;
        // With a chance of 4, a draw of 8 applies a preset and a draw of 9 does not.
        if (isGenerator && special.presets && drawn % special.chance == 0) {
            special.presets->ApplyRandomPreset();
        }
    }
}

void YPlugin::RandomizeParameterGroups()
{
    for (const YParameterDescriptor& descriptor : GetDescriptors()) {
        if (YPluginPresets* presets = descriptor.asGroup.presets.Get()) {
            presets->ApplyRandomPreset();
        }
    }
}

bool YPlugin::SaveSettings(YXMLItem& item)
{
    const YStoreContext context(YStoreMode::Store, item);
    for (YParameterDescriptor& descriptor : GetDescriptors()) {
        StoreParameter(descriptor, context, YParameterKeys::Own);
    }
    Store(context);
    return false;
}

bool YPlugin::LoadSettings(YXMLItem& item)
{
    const YStoreContext context(YStoreMode::Load, item);
    for (YParameterDescriptor& descriptor : GetDescriptors()) {
        StoreParameter(descriptor, context, YParameterKeys::Own);
    }
    {
        // Covers the effect's own Store alone; the scope ends before FinishLoading, whose hooks
        // run without this guard.
        const YLockGuard guard(lock);
        Store(context);
    }
    FinishLoading();
    return false;
}

void YPlugin::SaveParameterGroup(int32_t first, YXMLItem& item)
{
    for (YParameterDescriptor& descriptor : GetGroup(first)) {
        StoreParameter(descriptor, {YStoreMode::Store, item}, YParameterKeys::OfGroup);
    }
}

void YPlugin::LoadParameterGroup(int32_t first, YXMLItem& item)
{
    for (YParameterDescriptor& descriptor : GetGroup(first)) {
        StoreParameter(descriptor, {YStoreMode::Load, item}, YParameterKeys::OfGroup);
    }
    FinishLoading();
    // Comes last, so that a host that asks back on this message finds the derived state up to
    // date.
    NotifyParametersChanged();
}

int64_t YPlugin::SendToHost(uint64_t opcode, YPluginCallArgs& arguments)
{
    return hostEntry ? hostEntry(hostContext, opcode, arguments, 0) : -1;
}

void YPlugin::NotifyParametersChanged()
{
    YPluginCallArgs none;
    SendToHost(YHostOpcode::ParametersChanged, none);
}

void YPlugin::NotifyPresetChange(int32_t index)
{
    YPluginCallArgs arguments(index);
    SendToHost(YHostOpcode::ParameterChanged, arguments);
}

std::span<YParameterDescriptor> YPlugin::GetDescriptors() const
{
    // The info starts with a null table and a count of 0, which gives an empty span and loops that
    // do nothing.
    return {info.descriptors, static_cast<size_t>(info.descriptorCount)};
}

std::span<YParameterDescriptor> YPlugin::GetGroup(int32_t first) const
{
    // Starts behind first, whose own GroupSwitch would end the search at once. With switches at 3
    // and 6, a first of 3 gives the descriptors 3, 4 and 5; the last group runs to the end of the
    // table. The caller passes a valid index.
    int32_t end = first + 1;
    while (
        end < info.descriptorCount && info.descriptors[end].kind != YParameterDescriptor::Kind::GroupSwitch) {
        ++end;
    }
    return GetDescriptors().subspan(static_cast<size_t>(first), static_cast<size_t>(end - first));
}

void YPlugin::WaitForLock() const { const YLockGuard guard(lock); }

void YPlugin::FinishLoading()
{
    // Goes first, so that whatever this hook sets is there for the computing that follows.
    OnSettingsLoaded();
    OnParametersChanged();
}
