#pragma once

#include "io/xml/YStoreContext.h"

// Lists of small numbers in settings: one attribute for each entry, named by a prefix and the entry's index.
// A missing entry loads as its default.

// An entry that is zero or not as the default is need not be written.
void StoreByteArray(const YStoreContext& context, int8_t* values, int32_t count, const YString& prefix,
    int32_t firstIndex = 0, int8_t defaultValue = 0);
void StoreFloatArray(const YStoreContext& context, float* values, int32_t count, const YString& prefix,
    int32_t firstIndex = 0);

inline void StoreByteArray16(const YStoreContext& context, int8_t (&values)[16], const YString& prefix,
    int32_t firstIndex = 0, int8_t defaultValue = 0)
{
    StoreByteArray(context, values, 16, prefix, firstIndex, defaultValue);
}
inline void StoreFloatArray32(
    const YStoreContext& context, float (&values)[32], const YString& prefix, int32_t firstIndex = 0)
{
    StoreFloatArray(context, values, 32, prefix, firstIndex);
}
