#pragma once

#include "plugin/parameters/YParameterDescriptor.h"
#include "values/SoundIdentifiers.h"

class YAudioPlugin;
struct YStoreContext;

// Where a value comes from: the number of a MIDI controller, or one of these.
enum YControllerCode : int32_t {
    Aftertouch = 128,
    PitchBend = 129,
    VelocityOnAndOff = 130,
    VelocityOn = 131
};

// What a slot listens to and sets. MIDI comes with `pluginMutex` held, under which names and lists change
// too.
struct YControllerTarget {
    void Assign(const YString& name, YAudioPlugin& plugin); // also by the names of earlier versions
    bool AcceptsChannel(int32_t eventChannel) const { return channel == 0 || channel == eventChannel; }

    YParameterDescriptor enabled;
    YSharedValue<int32_t> parameterIndex = 0; // negative when no parameter has the name
    YString parameterName;
    YParameterDescriptor value;
    YParameterDescriptor maxValue;
    YSharedValue<int32_t> channel = 0; // 1 to 16; 0: any
};

// Sets a parameter from a controller, from pressure, pitch bend or velocity.
struct YController : YControllerTarget {
    YController();
    void Store(const YStoreContext& context, YAudioPlugin& plugin);
    bool IsFree(YAudioPlugin& plugin); // off, and nobody has set it up

    YParameterDescriptor range;
    YSharedValue<YRangeMode> rangeMode = YRangeMode::Interval;
    YParameterDescriptor invert;
    YSharedValue<int32_t> controller = 1; // a YControllerCode
};

// Sets a parameter from notes: from their pitch, or as a key that switches.
struct YNoteController : YControllerTarget {
    YNoteController();
    void Store(const YStoreContext& context, YAudioPlugin& plugin);

    YSharedValue<YNoteControllerMode> mode = YNoteControllerMode::Logarithmic;
    YSharedValue<int32_t> note = 48;
};
