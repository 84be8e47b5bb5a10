#pragma once

#include "core/threads/YSharedValue.h"
#include "io/xml/YStoreContext.h"

// Single numbers in settings, one attribute each.

// Left out while it has its default, which a missing attribute loads as.
void StoreNumber(const YStoreContext& context, const YString& name, double& value, double defaultValue = 0);
void StoreNumber(const YStoreContext& context, const YString& name, int32_t& value, int32_t defaultValue = 0);
void StoreFlag(const YStoreContext& context, const YString& name, bool& value, bool defaultValue = false);

// Always written; a missing attribute leaves the number as it is.
void StoreKeptNumber(const YStoreContext& context, const YString& name, double& value);
void StoreKeptNumber(const YStoreContext& context, const YString& name, int32_t& value);
void StoreKeptNumber(const YStoreContext& context, const YString& name, YSharedValue<int32_t>& value);
void StoreKeptAmount(const YStoreContext& context, const YString& name, YSharedValue<double>& setting,
    double lowest = 0, double highest = 1); // loads within these
void StoreKeptFlag(const YStoreContext& context, const YString& name, bool& value);
