/*
 * Stands between the host and a plug-in that it owns: calls of the host go one way, and
 * automation, MIDI and latency reports of the plug-in go the other. Sound, events and parameter
 * changes come in together with process. Parameter values from the host wait in a member of this
 * object until a block hands them to the plug-in. As component and controller are one object, both
 * sides share that member, the state functions and one reference count.
 */
#pragma once

#include "io/module/Module.h"
#include "plugin/YAudioPlugin.h"
#include "plugin/YAudioPluginAdapter.h"
#include "plugin/YScopeCounter.h"
#include "plugin/midi/YOutputEvents.h"
#include "plugin/vst3/YWaitingChanges.h"

#include "vst3/AudioEffect.h"
#include "vst3/EditControllerEx1.h"

// Makes a plug-in a VST 3 effect, whose component and controller are this one object. Nothing that the host
// calls throws.
class YAudioPluginVST3Adapter final : public Steinberg::Vst::AudioEffect,
                                      public Steinberg::Vst::EditControllerEx1,
                                      public Steinberg::Vst::IMidiMapping,
                                      public YAudioPluginAdapter {
public:
    using Result = Steinberg::Result;

    explicit YAudioPluginVST3Adapter(std::unique_ptr<YAudioPlugin> plugin);
    ~YAudioPluginVST3Adapter() override;

    Result queryInterface(const char* interfaceId, void** object) override;
    // More than one base brings a reference count. Sending addRef and release to the same base
    // leaves a single count, whichever interface the host holds; if they went to different bases,
    // the object could be deleted too early or not at all.
    uint32_t addRef() override { return AudioEffect::addRef(); }
    uint32_t release() override { return AudioEffect::release(); }

    // ---- What the host calls of both component and controller

    Result initialize(Steinberg::FUnknown* context) override;
    Result terminate() override;
    // Component and controller both declare this function with the same signature, so this one
    // override answers a call through either of them.
    Result setState(Steinberg::IBStream* stream) override;
    Result getState(Steinberg::IBStream* stream) override;

    // ---- Component and processor

    Result setActive(uint8_t state) override;
    Result setBusArrangements(Steinberg::Vst::SpeakerArrangement* inputs, int32_t inputCount,
        Steinberg::Vst::SpeakerArrangement* outputs, int32_t outputCount) override;
    uint32_t getLatencySamples() override;
    // A VST 3 host calls this while processing is inactive, so here is a place for work that the
    // audio thread must not do.
    Result setupProcessing(Steinberg::Vst::ProcessSetup& setup) override;
    // A VST 3 host may call this without any samples, just to hand over parameter changes.
    Result process(Steinberg::Vst::ProcessData& data) override;
    uint32_t getTailSamples() override;

    // ---- Controller. Values that the host sets here stay here; the plug-in gets them with the next block.

    Result getParamStringByValue(uint32_t id, double value, char16_t* text) override;
    Result getParamValueByString(uint32_t id, char16_t* text, double& value) override;
    double getParamNormalized(uint32_t id) override;
    Steinberg::IPlugView* createView(const char* name) override;
    // VST 3 delivers MIDI controllers as parameter changes, not as events. The host asks here
    // which parameter stands for a controller.
    Result getMidiControllerAssignment(
        int32_t bus, int16_t channel, int16_t controller, uint32_t& id) override;

    // ---- What the plug-in calls

    void SendAutomation(int32_t index, double value) override;
    void BeginGesture(int32_t index) override;
    void EndGesture(int32_t index) override;
    void SendBypassAutomation(bool bypass) override;
    void GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message) override;
    void PlayParameterPoint(const YParameterPoint& point) override;
    void ReportLatency() override;
    bool ChangeEditorSize(const YEditorSize& size) override;
    void ReportUnsavedEdit() override { setDirty(true); }

private:
    class YEditor;

    void CreateBuses();
    void CreateParameters();
    bool IsPluginParameter(uint32_t id) const;
    bool IsEcho(uint32_t id) const;

    void TakeParameterChanges(Steinberg::Vst::IParameterChanges& changes, bool hasSound);
    void ApplyParameterChanges();
    void ApplyParameterChange(uint32_t id, double value);
    void UpdateHostTime(const Steinberg::Vst::ProcessContext& context);
    void TakeEvents(Steinberg::Vst::IEventList& events);
    void TakeEvent(const Steinberg::Vst::Event& event);
    void ProcessAudio(const Steinberg::Vst::ProcessData& data);
    void FlushMIDIOutput(Steinberg::Vst::IEventList* target);
    void PerformEdit(uint32_t id, double value);

    // Members are destroyed in reverse order, so this first one outlives the plug-in and
    // everything else below it.
    const YModuleHold module;
    std::unique_ptr<YAudioPlugin> plugin;
    Steinberg::Vst::SpeakerArrangement inputArrangement = Steinberg::Vst::kStereo; // of every input bus
    Steinberg::Vst::SpeakerArrangement outputArrangement = Steinberg::Vst::kStereo;
    YOutputEvents<Steinberg::Vst::Event> outputEvents;
    // Needs Reset with the number of parameters before it keeps anything, as Set drops a new
    // identifier when no room is left. After the values 0.2 for 5, 0.4 for 7 and 0.9 for 5, it
    // hands over 5 with 0.9, then 7 with 0.4.
    YWaitingChanges waitingChanges; // of the audio thread
    // Null as long as no view is attached. This plain pointer does not keep the view alive.
    YEditor* attachedView = nullptr;
    YScopeCounter activating; // the host asks for the latency afterwards
};
