/*
 * Drives a VST 2 effect through the function pointers and the dispatcher of its AEffect. The
 * constructor has the entry make the effect and ties it to this object through reserved[0], by
 * which AnswerEffect gets from the effect's calls back to the object. Start must settle channels,
 * rate and block size before Process, which updates the time and then hands over parameters, MIDI
 * and audio in that order. While an editor is open, editorThread tells AnswerEffect whether a call
 * comes from the thread that opened it.
 */
#include "host/Vst2Plugin.h"

#include "host/SongTime.h"

#include <algorithm>
#include <stdexcept>

using namespace Vst2;

namespace {

constexpr int kHostVersion = 2400;

VstSpeakerArrangement ArrangementOf(int channelCount)
{
    // Counts other than 1 and 2 share one type and differ only in the count beside it: 6 gives
    // {Music80, 6}.
    const int32_t type = channelCount == 1 ? VstSpeakerArrangement::Mono
        : channelCount == 2                ? VstSpeakerArrangement::Stereo
                                           : VstSpeakerArrangement::Music80;
    return {type, channelCount};
}

} // namespace

Vst2Plugin::Vst2Plugin(Entry* entry)
    : effect(entry(AnswerEffect))
{
    if (!effect || effect->magic != AEffect::kMagic)
        throw std::runtime_error("The library made no VST 2 effect.");
    // Must come before Open, since effects call the host while they open, and until this is set
    // AnswerEffect tells them only the version.
    effect->reserved[0] = reinterpret_cast<intptr_t>(this);
    Ask(EffectOpcode::Open);
}

Vst2Plugin::~Vst2Plugin()
{
    Stop();
    Ask(EffectOpcode::Close);
}

std::string Vst2Plugin::GetName() { return AskText(EffectOpcode::GetEffectName); }

std::vector<HostedParameter> Vst2Plugin::GetParameters()
{
    std::vector<HostedParameter> parameters;
    for (int i = 0; i < effect->parameterCount; ++i) {
        const std::string units = AskText(EffectOpcode::GetParameterLabel, i);
        // A display of "-6.0" with the label "dB" becomes "-6.0 dB"; without a label no space is
        // added.
        parameters.push_back({AskText(EffectOpcode::GetParameterName, i), effect->getParameter(effect, i),
            AskText(EffectOpcode::GetParameterDisplay, i) + (units.empty() ? "" : " " + units)});
    }
    return parameters;
}

void Vst2Plugin::SetParameter(const ParameterChange& change)
{
    effect->setParameter(effect, change.parameter, static_cast<float>(change.value));
}

std::vector<char> Vst2Plugin::SaveState()
{
    void* bytes = nullptr;
    // Index 0 asks for the whole bank. The effect keeps the memory it points to, so the bytes are
    // copied out at once.
    const intptr_t size = Ask(EffectOpcode::GetChunk, 0, 0, &bytes);
    if (size <= 0 || !bytes)
        throw std::runtime_error("The plug-in gave no state to save.");
    return {static_cast<char*>(bytes), static_cast<char*>(bytes) + size};
}

void Vst2Plugin::LoadState(std::vector<char> state)
{
    if (!Ask(EffectOpcode::SetChunk, 0, static_cast<intptr_t>(state.size()), state.data()))
        throw std::runtime_error("The plug-in can't read the state.");
}

void Vst2Plugin::Start(double sampleRate, int maxFrames, int channelCount)
{
    // Effects take a new arrangement, rate or block size only while they are suspended.
    Stop();
    VstSpeakerArrangement arrangement = ArrangementOf(channelCount);
    void* const input = effect->inputCount > 0 ? &arrangement : nullptr;
    const bool isTaken =
        Ask(EffectOpcode::SetSpeakerArrangement, 0, reinterpret_cast<intptr_t>(input), &arrangement);
    // An effect that refuses can still play if its own output count fits: with 2 outputs, 2
    // channels go on and 6 throw, which leaves it stopped.
    if (!isTaken && channelCount != effect->outputCount)
        throw ChannelsRefused(channelCount);

    Ask(EffectOpcode::SetSampleRate, 0, 0, nullptr, static_cast<float>(sampleRate));
    Ask(EffectOpcode::SetBlockSize, 0, maxFrames);
    // The counts are read only now, as an effect may change them when it takes an arrangement.
    inputs.Resize(effect->inputCount, channelCount, maxFrames);
    outputs.Resize(effect->outputCount, channelCount, maxFrames);
    time.sampleRate = sampleRate;
    time.timeSignatureNumerator = time.timeSignatureDenominator = SongTime::kBeatsPerBar;
    Ask(EffectOpcode::SetRunning, 0, 1);
}

int Vst2Plugin::GetLatency() { return effect->initialDelay; }

void Vst2Plugin::Process(const HostBlock& block)
{
    const SongTime now(block.songPosition, time.sampleRate, block.tempo);
    // The effect can fetch the time by GetTime during the calls below, so all of it is set first.
    time.samplePosition = static_cast<double>(block.songPosition);
    time.ppqPosition = now.position;
    time.barStartPosition = now.barStart;
    time.tempo = block.tempo;
    time.flags = VstTimeInfo::PpqPositionValid | VstTimeInfo::TempoValid | VstTimeInfo::BarsValid
        | VstTimeInfo::TimeSignatureValid | (block.isPlaying ? VstTimeInfo::TransportPlaying : 0);

    for (const ParameterChange& change : block.changes)
        SetParameter(change);
    // Events belong to the block that is played next, so they go ahead of the audio.
    if (!block.midi.empty())
        SendEvents(block.midi);
    effect->processReplacing(effect, block.inputs ? inputs.Fill(block.inputs) : nullptr,
        outputs.Fill(block.outputs), block.frameCount);
}

void Vst2Plugin::Stop() { Ask(EffectOpcode::SetRunning, 0, 0); }

bool Vst2Plugin::OpenEditor(uint32_t parentWindow, const EditorResize& onResize)
{
    onEditorResize = onResize;
    if (!(effect->flags & AEffect::HasEditor)
        || !Ask(EffectOpcode::OpenEditor, 0, 0, reinterpret_cast<void*>(uintptr_t{parentWindow})))
        return false;
    // Set only once the editor is open, so a SizeWindow sent while it opens gets 0 and no resize.
    editorThread = std::this_thread::get_id();
    return true;
}

EditorSize Vst2Plugin::GetEditorSize()
{
    ERect* rect = nullptr;
    Ask(EffectOpcode::GetEditorRect, 0, 0, &rect);
    return rect ? EditorSize{rect->right - rect->left, rect->bottom - rect->top} : EditorSize{};
}

bool Vst2Plugin::ResizeEditor(EditorSize) { return false; }

void Vst2Plugin::IdleEditor() { Ask(EffectOpcode::IdleEditor); }

bool Vst2Plugin::SendKey(char16_t character, int virtualKey)
{
    const bool isTaken = Ask(EffectOpcode::KeyDown, character, virtualKey);
    // Sent even for a key that was refused, so that none stays down; only KeyDown decides the
    // result.
    Ask(EffectOpcode::KeyUp, character, virtualKey);
    return isTaken;
}

void Vst2Plugin::CloseEditor()
{
    // Cleared first, so that callbacks during the close no longer ask for the size or idle.
    editorThread = std::thread::id();
    Ask(EffectOpcode::CloseEditor);
}

intptr_t Vst2Plugin::AnswerEffect(
    AEffect* effect, HostOpcode opcode, int32_t index, intptr_t value, void* /*pointer*/, float option)
{
    RefuseWindowThread();
    if (opcode == HostOpcode::GetVersion)
        return kHostVersion;
    // While the entry still makes the effect, nobody knows its host.
    if (!effect || !effect->reserved[0])
        return 0;
    Vst2Plugin& plugin = *reinterpret_cast<Vst2Plugin*>(effect->reserved[0]);
    if (opcode == HostOpcode::GetTime)
        return reinterpret_cast<intptr_t>(&plugin.time);
    if (opcode == HostOpcode::GetProcessLevel)
        return plugin.isOffline ? kOfflineProcessLevel : 0;

    // Hosts look at the editor from inside these calls.
    const bool isEditorThread = plugin.editorThread == std::this_thread::get_id();
    if (isEditorThread) {
        plugin.GetEditorSize();
        plugin.IdleEditor();
    }
    // A count rather than a flag: two knobs held at once give 2, and it is back at 0 when both are
    // let go.
    if (opcode == HostOpcode::BeginEdit || opcode == HostOpcode::EndEdit)
        plugin.openGestures += opcode == HostOpcode::BeginEdit ? 1 : -1;
    if (opcode == HostOpcode::Automated) {
        effect->getParameter(effect, index); // hosts show the new value at once
        if (plugin.onEdit)
            plugin.onEdit({index, option});
    }
    // Here index carries the width and value the height.
    if (opcode == HostOpcode::SizeWindow && isEditorThread) {
        plugin.onEditorResize({index, static_cast<int>(value)});
        return 1;
    }
    return 0;
}

intptr_t Vst2Plugin::Ask(EffectOpcode opcode, int32_t index, intptr_t value, void* pointer, float option)
{
    return effect->dispatcher(effect, opcode, index, value, pointer, option);
}

std::string Vst2Plugin::AskText(EffectOpcode opcode, int32_t index)
{
    char text[256] = {}; // more than any text may take, since many plug-ins write too much
    Ask(opcode, index, 0, text);
    return text;
}

void Vst2Plugin::SendEvents(std::span<const MidiEvent> midi)
{
    events.clear();
    for (const MidiEvent& message : midi) {
        VstMidiEvent& event = events.emplace_back();
        event.type = VstMidiEvent::kMidiType;
        event.byteSize = sizeof event;
        event.deltaFrames = message.frame;
        std::copy(message.bytes.begin(), message.bytes.end(), event.midiData);
    }

    // VstEvents ends in an array of pointers, so its size depends on the events: three need 24
    // bytes behind the fixed part where pointers take 8. Their addresses are taken only now,
    // because the vector may move its events while it grows.
    eventList.resize(offsetof(VstEvents, events) + events.size() * sizeof(VstMidiEvent*));
    auto* const list = reinterpret_cast<VstEvents*>(eventList.data());
    list->count = static_cast<int32_t>(events.size());
    for (size_t i = 0; i < events.size(); ++i)
        list->events[i] = &events[i];
    Ask(EffectOpcode::ProcessEvents, 0, 0, list);
}
