#pragma once

#include "host/ChannelPointers.h"
#include "host/HostedPlugin.h"
#include "host/Vst3Frame.h"
#include "host/Vst3HostObjects.h"

#include "vst3/IEditController.h"
#include "vst3/IPluginFactory.h"

#include <atomic>
#include <optional>
#include <thread>

// The first audio effect of a factory. Component and controller must be one object. Takes the library's
// entry, so that a program which holds the plug-in itself can host it too.
class Vst3Plugin final : public HostedPlugin {
public:
    using Entry = Steinberg::IPluginFactory*();

    explicit Vst3Plugin(Entry* entry);
    ~Vst3Plugin() override;

    std::string GetName() override;
    std::vector<HostedParameter> GetParameters() override;
    std::vector<char> SaveState() override;
    void LoadState(std::vector<char> state) override;
    void SetParameter(const ParameterChange& change) override;
    void Start(double sampleRate, int maxFrames, int channelCount) override;
    int GetLatency() override;
    void Process(const HostBlock& block) override;
    void Stop() override;
    bool OpenEditor(uint32_t parentWindow, const EditorResize& onResize) override;
    EditorSize GetEditorSize() override;
    bool ResizeEditor(EditorSize size) override;
    void IdleEditor() override;
    bool SendKey(char16_t character, int virtualKey) override;
    void CloseEditor() override;

private:
    // All buses of one direction. The channels of the first are the ones that are played.
    class Buses {
    public:
        void Prepare(Steinberg::Vst::IComponent& component, Steinberg::Vst::BusDirection direction,
            int playedCount, int maxFrames);
        Steinberg::Vst::AudioBusBuffers* Fill(float** played);

        std::vector<Steinberg::Vst::AudioBusBuffers> buffers;

    private:
        ChannelPointers channels;
    };

    void ArrangeBuses(int channelCount, int maxFrames);
    void AddMidi(const MidiEvent& message);
    void OnEdit(uint32_t id, double value);

    std::optional<HostComponentHandler> handler; // threads of the plug-in may call it until the end
    Reference<Steinberg::IPluginFactory> factory;
    Reference<Steinberg::Vst::IComponent> component;
    Reference<Steinberg::Vst::IAudioProcessor> processor;
    Reference<Steinberg::Vst::IEditController> controller;
    Reference<Steinberg::Vst::IMidiMapping> midiMapping; // null when the plug-in takes notes only
    std::optional<Vst3Frame> frame;
    Reference<Steinberg::IPlugView> view;
    std::atomic<std::thread::id> editorThread; // while there is one
    std::string name;
    std::vector<Steinberg::Vst::ParameterInfo> parameters; // those that hosts may automate

    Steinberg::Vst::ProcessContext time{};
    Buses inputs;
    Buses outputs;
    HostParameterChanges changes;
    HostEventList events;
};
