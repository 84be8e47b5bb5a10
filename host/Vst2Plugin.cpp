#include "host/Vst2Plugin.h"

#include "host/SongTime.h"

#include <stdexcept>

using namespace Vst2;

namespace {

constexpr int kHostVersion = 2400;
constexpr int kNoteOn = 0x90;
constexpr int kNoteOff = 0x80;

VstSpeakerArrangement ArrangementOf(int channelCount)
{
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
        parameters.push_back({AskText(EffectOpcode::GetParameterName, i), effect->getParameter(effect, i),
            AskText(EffectOpcode::GetParameterDisplay, i) + (units.empty() ? "" : " " + units)});
    }
    return parameters;
}

std::vector<char> Vst2Plugin::SaveState()
{
    void* bytes = nullptr;
    const intptr_t size = Ask(EffectOpcode::GetChunk, 0, 0, &bytes);
    if (size <= 0 || !bytes)
        throw std::runtime_error("The plug-in gave no state to save.");
    return {static_cast<char*>(bytes), static_cast<char*>(bytes) + size};
}

void Vst2Plugin::LoadState(std::vector<char> state)
{
    // The answer says nothing: many plug-ins answer 0 whatever happened.
    Ask(EffectOpcode::SetChunk, 0, static_cast<intptr_t>(state.size()), state.data());
}

void Vst2Plugin::Start(double sampleRate, int maxFrames, int channelCount)
{
    Stop();
    VstSpeakerArrangement arrangement = ArrangementOf(channelCount);
    void* const input = effect->inputCount > 0 ? &arrangement : nullptr;
    const bool isTaken =
        Ask(EffectOpcode::SetSpeakerArrangement, 0, reinterpret_cast<intptr_t>(input), &arrangement);
    if (!isTaken && channelCount != effect->outputCount)
        throw ChannelsRefused(channelCount);

    Ask(EffectOpcode::SetSampleRate, 0, 0, nullptr, static_cast<float>(sampleRate));
    Ask(EffectOpcode::SetBlockSize, 0, maxFrames);
    inputs.Resize(effect->inputCount, channelCount, maxFrames);
    outputs.Resize(effect->outputCount, channelCount, maxFrames);
    time.sampleRate = sampleRate;
    time.tempo = SongTime::kTempo;
    time.timeSignatureNumerator = time.timeSignatureDenominator = SongTime::kBeatsPerBar;
    time.flags = VstTimeInfo::TransportPlaying | VstTimeInfo::PpqPositionValid | VstTimeInfo::TempoValid
        | VstTimeInfo::BarsValid | VstTimeInfo::TimeSignatureValid;
    Ask(EffectOpcode::SetRunning, 0, 1);
}

int Vst2Plugin::GetLatency() { return effect->initialDelay; }

void Vst2Plugin::Process(const HostBlock& block)
{
    const SongTime now(block.songPosition, time.sampleRate);
    time.samplePosition = static_cast<double>(block.songPosition);
    time.ppqPosition = now.position;
    time.barStartPosition = now.barStart;

    for (const auto& [parameter, value] : block.changes)
        effect->setParameter(effect, parameter, static_cast<float>(value));
    if (!block.notes.empty())
        SendNotes(block.notes);
    effect->processReplacing(
        effect, inputs.Fill(block.inputs), outputs.Fill(block.outputs), block.frameCount);
}

void Vst2Plugin::Stop() { Ask(EffectOpcode::SetRunning, 0, 0); }

intptr_t Vst2Plugin::AnswerEffect(AEffect* effect, HostOpcode opcode, int32_t /*index*/, intptr_t /*value*/,
    void* /*pointer*/, float /*option*/)
{
    if (opcode == HostOpcode::GetVersion)
        return kHostVersion;
    // While the entry still makes the effect, nobody knows its host.
    if (opcode == HostOpcode::GetTime && effect && effect->reserved[0])
        return reinterpret_cast<intptr_t>(&reinterpret_cast<Vst2Plugin*>(effect->reserved[0])->time);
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

void Vst2Plugin::SendNotes(std::span<const NoteEvent> notes)
{
    noteEvents.clear();
    for (const NoteEvent& note : notes) {
        VstMidiEvent& event = noteEvents.emplace_back();
        event.type = VstMidiEvent::kMidiType;
        event.byteSize = sizeof event;
        event.deltaFrames = note.frame;
        event.midiData[0] = static_cast<uint8_t>((note.velocity > 0 ? kNoteOn : kNoteOff) | note.channel);
        event.midiData[1] = static_cast<uint8_t>(note.key);
        event.midiData[2] = static_cast<uint8_t>(note.velocity);
    }

    eventList.resize(offsetof(VstEvents, events) + notes.size() * sizeof(VstMidiEvent*));
    auto* const events = reinterpret_cast<VstEvents*>(eventList.data());
    events->count = static_cast<int32_t>(notes.size());
    for (size_t i = 0; i < notes.size(); ++i)
        events->events[i] = &noteEvents[i];
    Ask(EffectOpcode::ProcessEvents, 0, 0, events);
}
