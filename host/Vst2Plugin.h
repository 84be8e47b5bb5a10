/*
 * Wraps a VST 2 effect as a HostedPlugin. Requests to its dispatcher go out through Ask, and the
 * effect's own calls come in through the static AnswerEffect. What the effect may still look at
 * after a call has returned, such as the time and the events, lives in members rather than on the
 * stack.
 */
#pragma once

#include "host/ChannelPointers.h"
#include "host/HostedPlugin.h"

#include "vst2/AEffect.h"

#include <atomic>
#include <cstddef>
#include <thread>

// Takes the library's entry, so that a program which holds the plug-in itself can host it too.
class Vst2Plugin final : public HostedPlugin {
public:
    using Entry = Vst2::AEffect*(Vst2::HostCallback);

    explicit Vst2Plugin(Entry* entry);
    ~Vst2Plugin() override;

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
    // Static, because the effect holds a plain function pointer; the object is found through
    // reserved[0].
    static intptr_t AnswerEffect(Vst2::AEffect* effect, Vst2::HostOpcode opcode, int32_t index,
        intptr_t value, void* pointer, float option);

    intptr_t Ask(Vst2::EffectOpcode opcode, int32_t index = 0, intptr_t value = 0, void* pointer = nullptr,
        float option = 0);
    std::string AskText(Vst2::EffectOpcode opcode, int32_t index = 0);
    void SendEvents(std::span<const MidiEvent> midi);

    Vst2::AEffect* const effect;
    EditorResize onEditorResize;
    // Atomic, since AnswerEffect reads it on whatever thread the effect calls from.
    std::atomic<std::thread::id> editorThread; // while it is open
    Vst2::VstTimeInfo time{};
    ChannelPointers inputs;
    ChannelPointers outputs;
    // Effects may look at the events until the block is played.
    std::vector<Vst2::VstMidiEvent> events;
    // Holds a VstEvents whose pointers lead into events, so the two must change together.
    std::vector<std::byte> eventList;
};
