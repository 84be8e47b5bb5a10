#pragma once

#include "core/threads/YSharedValue.h"
#include "io/xml/YStoreContext.h"

#include <algorithm>
#include <type_traits>

// Single values in settings, one attribute each. A "setting" is one that other threads may read or change at
// the same time: storing changes none, loading sets each one once.
//
//                           written             missing: loads as  out of range: loads as
//   StoreNumber, StoreFlag  unless the default  the default        itself
//   StoreSetting            unless the default  the default        itself
//   StoreRangedSetting      unless the default  the default        the nearest end
//   StoreKeptNumber, -Flag  always              what it was        itself
//   StoreKeptSetting        always              what it was        itself
//   StoreKeptAmount         always              what it was        the nearest end
//
// adapter/StoredSettings.h has the second and the third for parameters too. Members of enumerations, there
// and in values/StoredNames.h:
//
//                           written             missing: loads as  unknown: loads as
//   StoreName               unless the default  the default        the first one
//   StoreKeptName           always              what it was        a given one, else the first
//   StoreNamedSetting       always              a given one        the first one
//   StoreNumberedSetting    always, by number   a given one        the nearest
//
// What is a quirk of one format stands beside it.

void StoreNumber(const YStoreContext& context, const YString& name, double& value, double defaultValue = 0);
void StoreNumber(const YStoreContext& context, const YString& name, int32_t& value, int32_t defaultValue = 0);
void StoreFlag(const YStoreContext& context, const YString& name, bool& value, bool defaultValue = false);

void StoreKeptNumber(const YStoreContext& context, const YString& name, double& value);
void StoreKeptNumber(const YStoreContext& context, const YString& name, int32_t& value);
void StoreKeptFlag(const YStoreContext& context, const YString& name, bool& value);

template <typename T>
void StoreSetting(const YStoreContext& context, const YString& name, YSharedValue<T>& setting,
    std::type_identity_t<T> defaultValue = {})
{
    T value = setting;
    if constexpr (std::is_same_v<T, bool>) {
        StoreFlag(context, name, value, defaultValue);
    } else {
        StoreNumber(context, name, value, defaultValue);
    }
    if (!context.IsStoring()) {
        setting = value;
    }
}

template <typename T>
void StoreRangedSetting(const YStoreContext& context, const YString& name, YSharedValue<T>& setting,
    std::type_identity_t<T> lowest, std::type_identity_t<T> highest,
    std::type_identity_t<T> defaultValue = {})
{
    T value = setting;
    StoreNumber(context, name, value, defaultValue);
    if (!context.IsStoring()) {
        setting = std::clamp(value, lowest, highest);
    }
}

template <typename T>
void StoreKeptSetting(const YStoreContext& context, const YString& name, YSharedValue<T>& setting)
{
    T value = setting;
    if constexpr (std::is_same_v<T, bool>) {
        StoreKeptFlag(context, name, value);
    } else {
        StoreKeptNumber(context, name, value);
    }
    if (!context.IsStoring()) {
        setting = value;
    }
}

void StoreKeptAmount(const YStoreContext& context, const YString& name, YSharedValue<double>& setting,
    double lowest = 0, double highest = 1);
