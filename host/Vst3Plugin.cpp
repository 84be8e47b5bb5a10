#include "host/Vst3Plugin.h"

#include "host/SongTime.h"

#include "windows/NativeText.h"

#include <algorithm>
#include <bit>
#include <stdexcept>
#include <string_view>
#include <utility>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace {

constexpr SpeakerArrangement kMono = 1 << 19;

SpeakerArrangement ArrangementOf(int channelCount)
{
    return channelCount == 1 ? kMono : channelCount == 2 ? kStereo : kEightChannels;
}

template <typename Interface> Reference<Interface> Query(FUnknown& object)
{
    void* found = nullptr;
    if (object.queryInterface(Interface::iid.bytes, &found) != Result::Success)
        throw std::runtime_error("The library's audio effect lacks an interface that hosts need.");
    return Reference<Interface>(static_cast<Interface*>(found));
}

PClassInfo FindAudioEffect(IPluginFactory* factory)
{
    PClassInfo info{};
    for (int i = 0; factory && i < factory->countClasses(); ++i) {
        if (factory->getClassInfo(i, &info) == Result::Success
            && std::string_view(info.category) == "Audio Module Class")
            return info;
    }
    throw std::runtime_error("The library holds no VST 3 audio effect.");
}

Event MakeEvent(const NoteEvent& note)
{
    Event event{};
    event.sampleOffset = note.frame;
    const auto channel = static_cast<int16_t>(note.channel), pitch = static_cast<int16_t>(note.key);
    if (note.velocity > 0) {
        event.type = Event::NoteOn;
        event.noteOn = {channel, pitch, 0, static_cast<float>(note.velocity) / 127, 0, -1};
    } else {
        event.type = Event::NoteOff;
        event.noteOff = {channel, pitch, 0, -1, 0};
    }
    return event;
}

} // namespace

Vst3Plugin::Vst3Plugin(Entry* entry)
    : factory(entry())
{
    const PClassInfo info = FindAudioEffect(factory.get());
    void* made = nullptr;
    if (factory->createInstance(info.cid.bytes, IComponent::iid.bytes, &made) != Result::Success)
        throw std::runtime_error("The library failed to make its audio effect.");
    component.reset(static_cast<IComponent*>(made));
    processor = Query<IAudioProcessor>(*component);
    controller = Query<IEditController>(*component);
    name = info.name;

    if (component->initialize(nullptr) != Result::Success)
        throw std::runtime_error("The plug-in failed to start.");
    for (int i = 0; i < controller->getParameterCount(); ++i) {
        ParameterInfo parameter{};
        controller->getParameterInfo(i, parameter);
        if (parameter.flags & ParameterInfo::CanAutomate)
            parameters.push_back(parameter);
    }
}

Vst3Plugin::~Vst3Plugin()
{
    Stop();
    component->terminate();
}

std::string Vst3Plugin::GetName() { return name; }

std::vector<HostedParameter> Vst3Plugin::GetParameters()
{
    std::vector<HostedParameter> result;
    for (const ParameterInfo& parameter : parameters) {
        const double value = controller->getParamNormalized(parameter.id);
        Text text = {};
        controller->getParamStringByValue(parameter.id, value, text);
        const std::string units = ToNativeText(parameter.units);
        result.push_back(
            {ToNativeText(parameter.title), value, ToNativeText(text) + (units.empty() ? "" : " " + units)});
    }
    return result;
}

std::vector<char> Vst3Plugin::SaveState()
{
    HostStream stream;
    if (component->getState(&stream) != Result::Success || stream.bytes.empty())
        throw std::runtime_error("The plug-in gave no state to save.");
    return std::move(stream.bytes);
}

void Vst3Plugin::LoadState(std::vector<char> state)
{
    HostStream stream(std::move(state));
    if (component->setState(&stream) != Result::Success)
        throw std::runtime_error("The plug-in can't read the state.");
    stream.seek(0, HostStream::FromStart, nullptr);
    controller->setComponentState(&stream);
}

void Vst3Plugin::Start(double sampleRate, int maxFrames, int channelCount)
{
    Stop();
    ArrangeBuses(channelCount, maxFrames);

    ProcessSetup setup{0, SampleSize::Bits32, maxFrames, sampleRate};
    if (processor->setupProcessing(setup) != Result::Success || component->setActive(true) != Result::Success)
        throw std::runtime_error("The plug-in can't play at this sample rate or block size.");
    processor->setProcessing(true);

    time.state = ProcessContext::Playing | ProcessContext::ProjectTimeMusicValid | ProcessContext::TempoValid
        | ProcessContext::BarPositionValid | ProcessContext::TimeSignatureValid;
    time.sampleRate = sampleRate;
    time.tempo = SongTime::kTempo;
    time.timeSignatureNumerator = time.timeSignatureDenominator = SongTime::kBeatsPerBar;
}

int Vst3Plugin::GetLatency() { return static_cast<int>(processor->getLatencySamples()); }

void Vst3Plugin::Process(const HostBlock& block)
{
    const SongTime now(block.songPosition, time.sampleRate);
    time.projectTimeMusic = now.position;
    time.barPosition = now.barStart;

    changes.queues.clear();
    for (const auto& [parameter, value] : block.changes)
        changes.Set(parameters[parameter].id, value);
    events.events.clear();
    for (const NoteEvent& note : block.notes)
        events.events.push_back(MakeEvent(note));

    ProcessData data{};
    data.sampleCount = block.frameCount;
    data.inputCount = static_cast<int32_t>(inputs.buffers.size());
    data.outputCount = static_cast<int32_t>(outputs.buffers.size());
    data.inputs = inputs.Fill(block.inputs);
    data.outputs = outputs.Fill(block.outputs);
    data.inputParameterChanges = changes.queues.empty() ? nullptr : &changes;
    data.inputEvents = events.events.empty() ? nullptr : &events;
    data.processContext = &time;
    processor->process(data);
}

void Vst3Plugin::Stop()
{
    processor->setProcessing(false);
    component->setActive(false);
}

void Vst3Plugin::ArrangeBuses(int channelCount, int maxFrames)
{
    const int inputCount = component->getBusCount(MediaType::Audio, BusDirection::Input);
    const int outputCount = component->getBusCount(MediaType::Audio, BusDirection::Output);
    std::vector<SpeakerArrangement> arrangements(
        std::max(inputCount, outputCount), ArrangementOf(channelCount));
    processor->setBusArrangements(arrangements.data(), inputCount, arrangements.data(), outputCount);

    // Plug-ins that play in one way only refuse every proposal, also the right one.
    SpeakerArrangement taken = 0;
    processor->getBusArrangement(BusDirection::Output, 0, taken);
    if (std::popcount(taken) != channelCount)
        throw ChannelsRefused(channelCount);

    inputs.Prepare(*component, BusDirection::Input, channelCount, maxFrames);
    outputs.Prepare(*component, BusDirection::Output, channelCount, maxFrames);
}

void Vst3Plugin::Buses::Prepare(IComponent& component, BusDirection direction, int playedCount, int maxFrames)
{
    int channelCount = 0;
    buffers.clear();
    for (const MediaType media : {MediaType::Audio, MediaType::Event}) {
        for (int i = 0; i < component.getBusCount(media, direction); ++i) {
            BusInfo info{};
            component.getBusInfo(media, direction, i, info);
            component.activateBus(media, direction, i, info.flags & BusInfo::DefaultActive);
            if (media == MediaType::Audio) {
                buffers.push_back({info.channelCount, 0, nullptr});
                channelCount += info.channelCount;
            }
        }
    }
    channels.Resize(channelCount, playedCount, maxFrames);
}

AudioBusBuffers* Vst3Plugin::Buses::Fill(float** played)
{
    float** next = channels.Fill(played);
    for (AudioBusBuffers& bus : buffers) {
        bus.channels = next;
        next += bus.channelCount;
    }
    return buffers.data();
}
