/*
 * Stores arrays entry by entry, each under a name made of the prefix and its index, and loads them
 * back from either of two layouts. Loading sets each entry of the array, whether or not the item
 * has it.
 */
#include "io/xml/ValueLists.h"

#include "core/text/NumberText.h"

#include <algorithm>
#include <limits>

// Older documents hold the entries as sub-items with a "value"; those win.
static YString LoadEntry(const YXMLItem& item, const YString& name, const YString& defaultValue)
{
    const YXMLItem* const entry = item.FindSubItem(name);
    return entry ? entry->GetRequiredAttribute("value") : item.GetAttribute(name, defaultValue);
}

void StoreByteArray(const YStoreContext& context, int8_t* values, int32_t count, const YString& prefix,
    int32_t firstIndex, int8_t defaultValue)
{
    for (int32_t i = 0; i < count; ++i) {
        // A prefix "v" and a first index of 1 give "v1", "v2" and so on; the sum is made in 64
        // bits so that it cannot overflow.
        const YString name = prefix + IntegerToString(int64_t{firstIndex} + i);
        if (!context.IsStoring()) {
            const YString value = LoadEntry(*context.item, name, IntegerToString(defaultValue));
            values[i] = static_cast<int8_t>(StringToInteger(value));
        } else if ((values[i] != 0) == (defaultValue != 0)) {
            // Compares just zero with not zero: for a default of 1, a 5 is left out and loads as
            // 1, while a 0 is written.
            context.item->RemoveAttribute(name);
        } else {
            context.item->SetAttribute(name, IntegerToString(values[i]));
        }
    }
}

void StoreFloatArray(
    const YStoreContext& context, float* values, int32_t count, const YString& prefix, int32_t firstIndex)
{
    constexpr double kLargest = std::numeric_limits<float>::max();
    for (int32_t i = 0; i < count; ++i) {
        const YString name = prefix + IntegerToString(int64_t{firstIndex} + i);
        if (context.IsStoring()) {
            context.item->SetAttribute(name, DoubleToString(values[i], 6));
        } else {
            const double value = StringToDouble(LoadEntry(*context.item, name, {}));
            // Clamped before the cast, which is undefined for a double beyond the range of float:
            // 1e300 loads as the largest float.
            values[i] = static_cast<float>(std::clamp(value, -kLargest, kLargest));
        }
    }
}
