#pragma once

#include "core/text/YStringList.h"

class YAudioEffectPluginToAudioPluginAdapter;
using YEffectAdapter = YAudioEffectPluginToAudioPluginAdapter;
struct YControllerTarget;

// What a user does to the slots of MIDI control. These take the lock that they need.

// The controller slot that names the parameter; else one that is off, set up for it. It comes on, and so do
// controllers as a whole. Throws when all slots are on, and has changed nothing then.
int32_t ReserveController(YEffectAdapter& adapter, const YString& parameterName);

void AssignSlotParameter(YEffectAdapter& adapter, YControllerTarget& slot, int32_t parameterIndex);

// Slots that were never used drive a parameter without naming it.
void NameUnusedSlots(YEffectAdapter& adapter);

YStringList ListControllerNames(); // by YControllerCode
