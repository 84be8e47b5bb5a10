#pragma once

#include "plugin/YPlugin.h"

// Where the host's song stands.
struct YPluginTimeInfo {
    static constexpr int32_t kNone = -1; // what the host doesn't tell

    double tempo = kNone; // quarter notes per minute
    double position = kNone; // in quarter notes
    double barStart = kNone;
    int32_t numerator = kNone; // of the time signature
    int32_t denominator = kNone;

    // How far gains that the host moves come in this block, on the way to their new values. The host's own
    // block may be longer.
    double glideShare = 1;
};

// An effect that processes sound.
class YAudioEffectPlugin : public YPlugin {
public:
    int64_t Dispatch(uint64_t opcode, YPluginCallArgs& arguments) override;

    // Also between blocks, whenever channels or sample rate change; OnParametersChanged follows.
    virtual int32_t InitProcessing(int32_t channelCount, double sampleRate) = 0;
    virtual void InitProcessingGUI() { } // the part of it that belongs to the GUI thread

    // One pointer for each channel. Inputs and outputs may be the same.
    virtual void Process(
        const YPluginTimeInfo* time, const float* const* inputs, float* const* outputs, int32_t count) = 0;

    // Several times a second while the editor is shown; the effect's band and two numbers of the editor's.
    virtual void ProcessUpdate(int32_t, int32_t, int32_t) { }

    virtual int32_t GetLatency() const { return 0; } // in samples, from any thread
    virtual bool KnowsLatency() const { return true; } // else the sound may come some time later
    virtual int32_t GetTailSize() const { return -1; } // in samples; negative: unknown
};
