/*
 * Stands between a VST 2 host and a plug-in. The host's calls arrive through the overrides of
 * AudioEffectX, and what the plug-in has to tell the host leaves through those of
 * YAudioPluginAdapter, so one object serves both directions. Both ways of processing have the same
 * signature, and PerformProcessing takes the output mode as an argument, which lets one body serve
 * them. The adapter owns the plug-in.
 */
#pragma once

#include "core/text/YCharBuffer.h"
#include "io/module/Module.h"
#include "plugin/YAudioPlugin.h"
#include "plugin/YAudioPluginAdapter.h"
#include "plugin/midi/YOutputEvents.h"

#include "vst2/AudioEffectX.h"

#include <mutex>
#include <vector>

namespace Vst2 {

// Makes a plug-in a VST 2 effect. Nothing that the host calls throws.
class YAudioPluginVSTAdapter final : public AudioEffectX, public YAudioPluginAdapter {
public:
    // Takes the plug-in over; the caller's pointer is empty afterwards.
    YAudioPluginVSTAdapter(HostCallback host, std::unique_ptr<YAudioPlugin> newPlugin);
    ~YAudioPluginVSTAdapter() override;

    // ---- What the host calls

    void setSampleRate(float rate) override;
    void resume() override;

    void process(float** inputs, float** outputs, int32_t frames) override;
    void processReplacing(float** inputs, float** outputs, int32_t frames) override;
    int32_t processEvents(VstEvents* events) override;

    void setParameter(int32_t index, float value) override;
    float getParameter(int32_t index) override;
    void getParameterLabel(int32_t index, char* label) override;
    void getParameterDisplay(int32_t index, char* text) override;
    void getParameterName(int32_t index, char* name) override;
    int32_t getAutomationState() override;

    int32_t getChunk(void** data, bool isPreset) override;
    int32_t setChunk(void* data, int32_t byteSize, bool isPreset) override;

    bool getInputProperties(int32_t index, VstPinProperties* properties) override;
    bool getOutputProperties(int32_t index, VstPinProperties* properties) override;
    bool setSpeakerArrangement(VstSpeakerArrangement* input, VstSpeakerArrangement* output) override;
    bool getSpeakerArrangement(VstSpeakerArrangement** input, VstSpeakerArrangement** output) override;

    bool getEffectName(char* name) override;
    bool getVendorString(char* text) override;
    bool getProductString(char* text) override;
    int32_t getVendorVersion() override { return 1; }
    int32_t canDo(const char* text) override;

    // ---- What the plug-in calls

    void SendAutomation(int32_t index, double value) override;
    void BeginGesture(int32_t index) override;
    void EndGesture(int32_t index) override;
    // The value is dropped and the call goes on to ReportUnsavedEdit, so no automation is recorded
    // for the bypass.
    void SendBypassAutomation(bool) override { ReportUnsavedEdit(); } // VST 2 has no such parameter
    void GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message) override;
    void ReportLatency() override;
    bool ChangeEditorSize(const YEditorSize& size) override;
    void ReportUnsavedEdit() override;

private:
    class YEditor;

    void FitLayoutToHost();
    void CreateEditor();
    void PerformProcessing(float** inputs, float** outputs, int32_t frames, YOutputMode mode);
    void PrepareProcessing();
    void FlushMIDIOutput();
    void PrepareThreadForEdits();
    YString GetShortName(int32_t index);
    bool DescribePin(const YStringList& names, int32_t index, VstPinProperties* properties) const;

    // Members are destroyed in reverse order, so the first one goes last. Keep it above the
    // plug-in, the names and the buffers, so that they are gone before the hold ends.
    const YModuleHold module;
    std::unique_ptr<YAudioPlugin> plugin;
    std::vector<YString> shortNames;
    // A once_flag cannot be reset: what it guards is made at most once for each adapter.
    std::once_flag shortNamesMade;
    YCharBuffer chunk; // the host reads it until it asks for the next one
    YOutputEvents<VstMidiEvent> outputEvents;
    YLock latencyLock;
};

} // namespace Vst2
