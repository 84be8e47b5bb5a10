#pragma once

#include "core/threads/YEvent.h"
#include "plugin/parameters/YParameterDescriptor.h"

struct YPluginTimeInfo;
struct YStoreContext;

// Settings of something that runs in step with the host's tempo, and the note length that follows from them.
class YAudioPluginHostSync : public YEventTarget {
public:
    YAudioPluginHostSync();

    void Store(const YStoreContext& context);

    // Has to follow every change. 1 is the length of index 7; each index more doubles it.
    double Compute();
    double GetPhase() const { return phase.GetFloat(); }

    // Where the song has the cycle now, any whole number of cycles further on, and how much of one passes
    // with each sample. Both stay as they are when synchronisation is off or the host doesn't tell.
    void ComputeSyncedRate(
        const YPluginTimeInfo& time, double sampleRate, double& cyclePhase, double& cycleRate) const;

    YEvent<YOnNotifyParams> OnChange;

    YSharedValue<bool> enabled = false;
    YParameterDescriptor enableSwitch; // sets it, in panels of parameters
    YParameterDescriptor length;
    YParameterDescriptor type; // straight, triplets, dotted, tuplets
    YParameterDescriptor phase;

private:
    double noteLength = 0;
};
