#pragma once

#include "core/YException.h"
#include "core/threads/YSharedValue.h"
#include "io/xml/StoredNumbers.h"
#include "values/YIdentifierTable.h"

#include <type_traits>

class YParameterDescriptor;

// Loads or stores a part of the settings whose failure must not stop the other parts. False when it broke
// off.
template <typename Action> bool StoreGuarded(const char* entry, const Action& action)
{
    bool isComplete = false;
    RunGuarded(entry, [&] {
        action();
        isComplete = true;
    });
    return isComplete;
}

// Single settings as attributes. How these differ from each other and from their relatives stands in
// io/xml/StoredNumbers.h.

// The value of a float, an integer or a switch, which may lie outside its range.
void StoreSetting(const YStoreContext& context, const YString& name, YParameterDescriptor& descriptor,
    double defaultValue = 0);
void StoreRangedSetting( // of a float, within its own range
    const YStoreContext& context, const YString& name, YParameterDescriptor& descriptor, double defaultValue);

// Always written, by its name. An unknown name loads as the first one.
template <typename E>
void StoreNamedSetting(
    const YStoreContext& context, const YString& name, YSharedValue<E>& setting, E missing = {})
{
    if (context.IsStoring()) {
        context.item->SetAttribute(name, YIdentifierName<E>()(setting));
    } else {
        const YString* const text = context.item->FindAttribute(name);
        setting = text ? YIdentifierParser<E>()(*text) : missing;
    }
}

// Always written, by its number. One outside the enumeration loads as the nearest.
template <typename E>
void StoreNumberedSetting(const YStoreContext& context, const YString& name, YSharedValue<E>& setting,
    std::type_identity_t<E> last, std::type_identity_t<E> missing)
{
    int32_t number = static_cast<int32_t>(context.IsStoring() ? E{setting} : missing);
    StoreKeptNumber(context, name, number);
    if (!context.IsStoring()) {
        setting = static_cast<E>(std::clamp(number, 0, static_cast<int32_t>(last)));
    }
}
