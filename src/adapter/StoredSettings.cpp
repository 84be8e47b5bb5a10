/*
 * Loads or stores the value of a parameter descriptor as an attribute, in the type that its kind
 * asks for, unless `YMoveMarks::TakePlace` reports that it has dealt with the setting.
 */
#include "adapter/StoredSettings.h"

#include "plugin/parameters/YMoveMarks.h"
#include "plugin/parameters/YParameterDescriptor.h"

void StoreSetting(
    const YStoreContext& context, const YString& name, YParameterDescriptor& descriptor, double defaultValue)
{
    using Kind = YParameterDescriptor::Kind;
    if (YMoveMarks::TakePlace(descriptor.flags, context, name)) {
        return;
    }
    switch (descriptor.kind) {
    case Kind::Float: StoreSetting(context, name, descriptor.asFloat.value, defaultValue); break;
    case Kind::Integer:
        // The cast cuts off decimals, so a default of 2.9 becomes 2.
        StoreSetting(context, name, descriptor.asInteger.value, static_cast<int32_t>(defaultValue));
        break;
    case Kind::Switch: StoreSetting(context, name, descriptor.asSwitch.value, defaultValue != 0); break;
    default: break;
    }
}

void StoreRangedSetting(
    const YStoreContext& context, const YString& name, YParameterDescriptor& descriptor, double defaultValue)
{
    if (YMoveMarks::TakePlace(descriptor.flags, context, name)) {
        return;
    }
    // Loading goes through a copy, so that the descriptor receives just the limited number.
    // Storing leaves the descriptor unwritten.
    double value = descriptor.asFloat.value;
    StoreNumber(context, name, value, defaultValue);
    if (!context.IsStoring()) {
        descriptor.asFloat.value = descriptor.asFloat.Limit(value);
    }
}
