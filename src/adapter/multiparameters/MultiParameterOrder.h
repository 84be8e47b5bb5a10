#pragma once

#include "adapter/multiparameters/YMultiParameter.h"

// The ones that the panel of the active presets shows, group by group: all that have a name, unless it starts
// with "*".
YArray<YMultiParameter*> ListNamedMultiParameters(YEffectAdapter& adapter);

// Takes the settings of one multiparameter to another place; those between make room. Host parameters, and
// all that refers to them, stay with their places.
void MoveMultiParameter(YEffectAdapter& adapter, int32_t from, int32_t to);
