#pragma once

class YParameterDescriptor;
struct YStoreContext;

// The attributes of a group carry no number at their end, so that what one group saved loads into its twin.
enum class YParameterKeys { Own, OfGroup };

// Stores or loads the value as one attribute. A missing one loads as the default, any other into the range.
void StoreParameter(YParameterDescriptor& descriptor, const YStoreContext& context, YParameterKeys keys);
