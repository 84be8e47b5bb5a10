#pragma once

#include "core/YEvent.h"
#include "plugin/YParameterDescriptor.h"

// Settings of something that runs in step with the host's tempo, and the note length that follows from them.
class YAudioPluginHostSync : public YEventTarget {
public:
    YAudioPluginHostSync();

    // Has to follow every change. 1 is the length of index 7; each index more doubles it.
    double Compute();
    double GetNoteLength() const { return noteLength; }
    double GetPhase() const { return phase ? phase->GetFloat() : 0; }

    YEvent<YOnNotifyParams> OnChange;

private:
    YParameterDescriptor own[4];

public:
    // An owner may put descriptors of its own in their place, which must outlive this object.
    YParameterDescriptor* enabled = &own[0];
    YParameterDescriptor* length = &own[1];
    YParameterDescriptor* type = &own[2]; // straight, triplets, dotted, tuplets
    YParameterDescriptor* phase = &own[3];

private:
    double noteLength = 0;
};
