/*
 * Stores and loads the multiparameters, gives the captions of their knobs, and makes the host
 * parameters for the knobs and for the values and ranges of their targets. Storing and loading run
 * through the same calls, and the mode of the context decides the direction. A host change of a
 * knob goes on to ApplyValue, while updates of the other parameters made here refresh the editors.
 */
#include "adapter/StoredSettings.h"
#include "adapter/YEffectAdapter.h"
#include "core/Globals.h"
#include "core/text/NumberText.h"
#include "io/xml/StoredParts.h"

bool YAudioEffectPluginToAudioPluginAdapter::StoreMultiParameters(const YStoreContext& context)
{
    return StoreGuarded("YAudioEffectPluginToAudioPluginAdapter::StoreMultiParameters", [&] {
        YXMLItem& list = context.item->GetOrAddSubItem("MultiParameters");
        for (YMultiParameter& multiParameter : multiParameters) {
            // The item name has the index as it is, while the names for the host count from 1:
            // index 0 is stored as "MultiParameter0" and shown as "MultiParameter 1".
            StoreUnlessNew({context.mode, list}, "MultiParameter" + IntegerToString(multiParameter.index),
                newMultiParameter, [&](const YStoreContext& item) { multiParameter.Store(item); });
        }
        if (!context.IsStoring()) {
            // This needs a loop of its own after the loading: a glide may only be finished once
            // all have their new settings, as one multiparameter can drive another.
            for (YMultiParameter& multiParameter : multiParameters) { // which may lead each other
                multiParameter.FinishGlide();
            }
            UpdateMultiParameterCaptions();
        }
    });
}

YString YAudioEffectPluginToAudioPluginAdapter::GetMultiParameterCaption(int32_t index) const
{
    const YMultiParameter& multiParameter = multiParameters[index];
    // Held until the name has been copied into the result. Learning goes before the name, so even
    // a named one shows "REC" meanwhile.
    const YLockGuard guard(MultiParametersLock);
    if (multiParameter.IsLearning()) {
        return "REC";
    }
    return multiParameter.name.IsEmpty() ? "Multiparameter " + IntegerToString(index + 1)
                                         : multiParameter.name;
}

// ---- Host parameters

static void OnMultiParameterHostValueChanged(YMultiParameter* multiParameter, YOnNotifyParams&)
{
    multiParameter->ApplyValue(YMultiParameter::Notify::Nobody);
}

void YAudioEffectPluginToAudioPluginAdapter::CreateMultiParameterParameters()
{
    constexpr int32_t kFirstTargetOrderKey = 3;
    constexpr int32_t kOtherTargetsOrderKey = 71;

    for (YMultiParameter& multiParameter : multiParameters) {
        const YString groupName = "MultiParameter " + IntegerToString(multiParameter.index + 1);

        YParameterDescriptor& knob = multiParameter.value;
        knob.displayName = groupName;
        // Otherwise a random draw could turn the knob, and its targets would move with it.
        knob.flags.Set(YParameterDescriptor::Randomizable, false);
        multiParameter.valueParameter = &CreateCustomParameter(knob, {}, knob.orderKey);
        multiParameter.valueParameter->onChange.AddHandler<&OnMultiParameterHostValueChanged>(
            &multiParameter);
        multiParameter.valueParameter->onUpdate.AddHandler<&YEffectAdapter::RefreshMultiParameterControls>(
            this);

        // Unlike the knob, these get no onChange handler here: an update only has the editors show
        // the new state.
        const auto create = [&](YParameterDescriptor& descriptor, int32_t orderKey) {
            CreateCustomParameter(descriptor, groupName, orderKey)
                .onUpdate.AddHandler<&YEffectAdapter::RefreshMultiParameterEditors>(this);
        };
        YMultiParameterParameter& first = multiParameter.GetFirstTarget();
        for (YParameterDescriptor* descriptor :
            {&first.value, &first.maxValue, &first.range, &multiParameter.switchTime}) {
            descriptor->flags.Set(YParameterDescriptor::Randomizable, false);
            create(*descriptor, kFirstTargetOrderKey);
        }
        // The flag for random settings is left alone for these, unlike for the first target above.
        for (YMultiParameter::Ranges& ranges : multiParameter.ranges) {
            for (YMultiParameter::Range* range : {&ranges.value, &ranges.maxValue, &ranges.range}) {
                create(range->descriptor, kOtherTargetsOrderKey);
            }
        }
    }
}
