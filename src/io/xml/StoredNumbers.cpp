/*
 * Moves single numbers and flags between variables and the attributes of an item, in the direction
 * the context gives. The flags go through the integer versions, and those with a default drop the
 * attribute when the value equals it. The kept versions write each time and leave the variable
 * alone when the attribute is missing.
 */
#include "io/xml/StoredNumbers.h"

#include "core/text/NumberText.h"

#include <cmath>

void StoreNumber(const YStoreContext& context, const YString& name, double& value, double defaultValue)
{
    if (!context.IsStoring()) {
        const YString* const text = context.item->FindAttribute(name);
        value = text ? StringToDouble(*text) : defaultValue;
    } else if (std::abs(value - defaultValue) < 1e-50) {
        // Removed and not just skipped, as the item may hold one from before. The tolerance
        // matters near zero: 1e-60 counts as a default of 0, while the doubles next to 1 are some
        // 1e-16 away.
        context.item->RemoveAttribute(name);
    } else {
        context.item->SetDoubleAttribute(name, value);
    }
}

void StoreNumber(const YStoreContext& context, const YString& name, int32_t& value, int32_t defaultValue)
{
    if (!context.IsStoring()) {
        const YString* const text = context.item->FindAttribute(name);
        value = text ? static_cast<int32_t>(StringToInteger(*text)) : defaultValue;
    } else if (value == defaultValue) {
        context.item->RemoveAttribute(name);
    } else {
        context.item->SetIntAttribute(name, value);
    }
}

void StoreFlag(const YStoreContext& context, const YString& name, bool& value, bool defaultValue)
{
    int32_t number = value;
    StoreNumber(context, name, number, defaultValue);
    if (!context.IsStoring()) {
        // Any number but 0 loads as true, so "2" does too.
        value = number != 0;
    }
}

void StoreKeptNumber(const YStoreContext& context, const YString& name, double& value)
{
    if (context.IsStoring()) {
        context.item->SetDoubleAttribute(name, value);
    } else if (const YString* const text = context.item->FindAttribute(name)) {
        value = StringToDouble(*text);
    }
}

void StoreKeptNumber(const YStoreContext& context, const YString& name, int32_t& value)
{
    if (context.IsStoring()) {
        context.item->SetIntAttribute(name, value);
    } else if (const YString* const text = context.item->FindAttribute(name)) {
        value = static_cast<int32_t>(StringToInteger(*text));
    }
}

void StoreKeptFlag(const YStoreContext& context, const YString& name, bool& value)
{
    // Starts from the present flag, which thereby survives a missing attribute.
    int32_t number = value;
    StoreKeptNumber(context, name, number);
    if (!context.IsStoring()) {
        value = number != 0;
    }
}

void StoreKeptAmount(const YStoreContext& context, const YString& name, YSharedValue<double>& setting,
    double lowest, double highest)
{
    double value = setting;
    StoreKeptNumber(context, name, value);
    if (!context.IsStoring()) {
        // With the default range of 0 to 1, a stored "1.5" loads as 1. Storing writes the value
        // without clamping it.
        setting = std::clamp(value, lowest, highest);
    }
}
