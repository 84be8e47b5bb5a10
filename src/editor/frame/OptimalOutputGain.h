#pragma once

class YAudioEffectPluginToAudioPluginAdapter;
class YControl;

// Adds to the output gain what the gain compensation has measured. When that is off, it is switched on for
// four seconds of the host's sound first, under a progress window that can be cancelled.
void ComputeOptimalOutputGain(YAudioEffectPluginToAudioPluginAdapter& plugin, YControl& owner);
