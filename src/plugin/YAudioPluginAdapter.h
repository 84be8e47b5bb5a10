#pragma once

#include <cstdint>

struct YEditorSize;
struct YMIDIMessage;
struct YParameterPoint;

// The host as the plug-in sees it; every host adapter implements it. Any thread may call, the audio thread
// too, and the host may set parameters while it is told of one.
class YAudioPluginAdapter {
public:
    virtual void SendAutomation(int32_t index, double value) = 0;
    virtual void SendBypassAutomation(bool bypass) = 0;
    virtual void GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message) = 0;
    virtual void ReportLatency() = 0; // it asks the plug-in for the new one
    virtual bool ChangeEditorSize(const YEditorSize& size) = 0; // whether the host agrees
    virtual void ReportUnsavedEdit() { } // of what is no host parameter, or it would not ask to save it

    // An input event of its own has come to its place.
    virtual void PlayParameterPoint(const YParameterPoint&) { }

    // Around the values of one move by the user. Only between them do hosts record in their mode "Touch".
    virtual void BeginGesture(int32_t /*index*/) { }
    virtual void EndGesture(int32_t /*index*/) { }

protected:
    ~YAudioPluginAdapter() = default;
};
