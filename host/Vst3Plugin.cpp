/*
 * Drives a VST 3 effect whose component, processor and controller are one object. The constructor
 * makes and initializes it, sets a handler for its edits and lists the parameters that can be
 * automated; callers number parameters by their place in this list, which is turned into ids and
 * back. Start agrees on the buses and prepares their buffers before it activates the plug-in, and
 * Process then refills the shared time, changes and events for each block. Edits come back through
 * the handler to OnEdit.
 */
#include "host/Vst3Plugin.h"

#include "host/SongTime.h"

#include "windows/kernel/NativeText.h"

#include <algorithm>
#include <bit>
#include <stdexcept>
#include <string_view>
#include <utility>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace {

// Behind the controllers that MIDI numbers itself.
constexpr int16_t kAftertouch = 128;
constexpr int16_t kPitchBend = 129;

// As WAV files order their channels: left, right, centre, bass, surrounds.
SpeakerArrangement ArrangementOf(int channelCount)
{
    // Each bit is a speaker. Four channels take bits 0, 1, 4 and 5, the front and surround pairs,
    // where the general rule would give centre and bass. Six take the lowest six bits, 0x3F.
    constexpr SpeakerArrangement kMono = 1 << 19, kFourCorners = 0x33;
    return channelCount == 1 ? kMono
        : channelCount == 4  ? kFourCorners
        : channelCount < 8   ? (1 << channelCount) - 1
                             : kEightChannels;
}

// Null when the object lacks it.
template <typename Interface> Reference<Interface> Query(FUnknown& object)
{
    // A successful query hands over a counted reference, which Reference releases in the end.
    void* found = nullptr;
    const Result result = object.queryInterface(Interface::iid.bytes, &found);
    return Reference<Interface>(result == Result::Success ? static_cast<Interface*>(found) : nullptr);
}

PClassInfo FindAudioEffect(IPluginFactory* factory)
{
    PClassInfo info{};
    // A null factory skips the loop and ends in the exception, so the constructor can use its
    // factory after this call.
    for (int i = 0; factory && i < factory->countClasses(); ++i) {
        if (factory->getClassInfo(i, &info) == Result::Success
            && std::string_view(info.category) == "Audio Module Class")
            return info;
    }
    throw std::runtime_error("The library holds no VST 3 audio effect.");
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
    // Asked of the component itself, so an effect that keeps its controller in a separate object
    // is refused below. Only midiMapping may stay null.
    controller = Query<IEditController>(*component);
    midiMapping = Query<IMidiMapping>(*component);
    if (!processor || !controller)
        throw std::runtime_error("The library's audio effect lacks an interface that hosts need.");
    name = info.name;

    if (component->initialize(nullptr) != Result::Success)
        throw std::runtime_error("The plug-in failed to start.");
    handler.emplace(
        *processor, *controller, [this](uint32_t id, double value) { OnEdit(id, value); }, openGestures);
    controller->setComponentHandler(&*handler);
    for (int i = 0; i < controller->getParameterCount(); ++i) {
        ParameterInfo parameter{};
        controller->getParameterInfo(i, parameter);
        // Positions shift when a parameter is left out: if the second of three can't be automated,
        // position 1 is the plug-in's index 2.
        if (parameter.flags & ParameterInfo::CanAutomate)
            parameters.push_back(parameter);
    }
}

Vst3Plugin::~Vst3Plugin()
{
    Stop();
    // With no thread set, OnEdit leaves the view alone. The view belongs to the controller, so it
    // goes before the component is terminated.
    editorThread = std::thread::id();
    view.reset();
    controller->setComponentHandler(nullptr);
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

void Vst3Plugin::SetParameter(const ParameterChange& change)
{
    controller->setParamNormalized(parameters[change.parameter].id, change.value);
}

std::vector<char> Vst3Plugin::SaveState()
{
    HostStream stream;
    if (component->getState(&stream) != Result::Success || stream.bytes.empty())
        throw std::runtime_error("The plug-in gave no state to save.");
    // A member isn't moved on return by itself, so this saves a copy of the bytes.
    return std::move(stream.bytes);
}

void Vst3Plugin::LoadState(std::vector<char> state)
{
    HostStream stream(std::move(state));
    if (component->setState(&stream) != Result::Success)
        throw std::runtime_error("The plug-in can't read the state.");
    // The component has already read from the stream; without this the controller would start
    // where it stopped.
    stream.seek(0, HostStream::FromStart, nullptr);
    controller->setComponentState(&stream);
}

void Vst3Plugin::Start(double sampleRate, int maxFrames, int channelCount)
{
    Stop();
    ArrangeBuses(channelCount, maxFrames);

    ProcessSetup setup{ProcessMode::Realtime, SampleSize::Bits32, maxFrames, sampleRate};
    // The setup has to precede activation, and processing follows both; Stop undoes the last two
    // in reverse.
    if (processor->setupProcessing(setup) != Result::Success || component->setActive(true) != Result::Success)
        throw std::runtime_error("The plug-in can't play at this sample rate or block size.");
    processor->setProcessing(true);

    time.sampleRate = sampleRate;
    time.timeSignatureNumerator = time.timeSignatureDenominator = SongTime::kBeatsPerBar;
}

int Vst3Plugin::GetLatency() { return static_cast<int>(processor->getLatencySamples()); }

void Vst3Plugin::Process(const HostBlock& block)
{
    const SongTime now(block.songPosition, time.sampleRate, block.tempo);
    time.projectTimeMusic = now.position;
    time.barPosition = now.barStart;
    time.tempo = block.tempo;
    // Built anew for each block, so Playing goes away when the song stops.
    time.state = ProcessContext::ProjectTimeMusicValid | ProcessContext::TempoValid
        | ProcessContext::BarPositionValid | ProcessContext::TimeSignatureValid;
    if (block.isPlaying)
        time.state |= ProcessContext::Playing;

    changes.queues.clear();
    // These values land on frame 0. MIDI comes after them, so a controller on frame 0 that moves
    // the same parameter replaces the value set here.
    for (const auto& [parameter, value] : block.changes)
        changes.Set(parameters[parameter].id, value);
    events.events.clear();
    for (const MidiEvent& message : block.midi)
        AddMidi(message);

    ProcessData data{};
    data.processMode = isOffline ? ProcessMode::Offline : ProcessMode::Realtime;
    data.sampleCount = block.frameCount;
    data.inputCount = block.inputs ? static_cast<int32_t>(inputs.buffers.size()) : 0;
    data.outputCount = static_cast<int32_t>(outputs.buffers.size());
    data.inputs = block.inputs ? inputs.Fill(block.inputs) : nullptr;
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
    // Both directions read from the start of this one array, so it must be as long as the larger
    // count.
    std::vector<SpeakerArrangement> arrangements(
        std::max(inputCount, outputCount), ArrangementOf(channelCount));
    processor->setBusArrangements(arrangements.data(), inputCount, arrangements.data(), outputCount);

    // Plug-ins that play in one way only refuse every proposal, also the right one.
    SpeakerArrangement taken = 0;
    // The first output bus decides, whatever the proposal returned. Stereo, 0x3, has two bits set
    // and so two channels; if nothing is filled in, taken stays 0 and is refused.
    processor->getBusArrangement(BusDirection::Output, 0, taken);
    if (std::popcount(taken) != channelCount)
        throw ChannelsRefused(channelCount);

    // Comes after the agreement, since that can change the channel counts of the buses.
    inputs.Prepare(*component, BusDirection::Input, channelCount, maxFrames);
    outputs.Prepare(*component, BusDirection::Output, channelCount, maxFrames);
}

// Notes are events; controllers move the parameters that the plug-in names for them. Nothing carries the
// rest.
void Vst3Plugin::AddMidi(const MidiEvent& message)
{
    const auto [status, first, second] = message.bytes;
    // The low four bits: 0x93 is a note-on for channel 3, counted from 0.
    const auto channel = static_cast<int16_t>(status & 0xF);
    const auto moveController = [&](int16_t controller, double value) {
        uint32_t id = 0;
        if (midiMapping
            && midiMapping->getMidiControllerAssignment(0, channel, controller, id) == Result::Success)
            changes.Set(id, value, message.frame);
    };

    Event event{};
    event.sampleOffset = message.frame;
    switch (status & 0xF0) {
    case 0x80:
        event.type = Event::NoteOff;
        // Velocity 127 becomes 1.0, and -1 means that the note has no id. The fields of noteOn
        // come in another order, with the tuning ahead of the velocity.
        event.noteOff = {channel, first, static_cast<float>(second) / 127, -1, 0};
        events.events.push_back(event);
        break;
    case 0x90:
        event.type = Event::NoteOn;
        event.noteOn = {channel, first, 0, static_cast<float>(second) / 127, 0, -1};
        events.events.push_back(event);
        break;
    case 0xB0: moveController(first, second / 127.0); break;
    case 0xD0: moveController(kAftertouch, first / 127.0); break;
    // Fourteen bits with the low seven first: bytes 0 and 64 make 8192, about 0.5, and 127 twice
    // makes 16383, which is 1.0.
    case 0xE0: moveController(kPitchBend, (second * 128 + first) / 16383.0); break;
    default: break;
    }
}

void Vst3Plugin::Buses::Prepare(IComponent& component, BusDirection direction, int playedCount, int maxFrames)
{
    int channelCount = 0;
    buffers.clear();
    for (const MediaType media : {MediaType::Audio, MediaType::Event}) {
        for (int i = 0; i < component.getBusCount(media, direction); ++i) {
            BusInfo info{};
            component.getBusInfo(media, direction, i, info);
            // Follows the plug-in's default. An audio bus that stays off still gets an entry in
            // buffers, because process is given the whole list.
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
        // Hands each bus its stretch of one pointer list: after a bus of 2 channels the next
        // starts at index 2. The counts are those that Prepare summed, so the buses end where the
        // list does.
        bus.channels = next;
        next += bus.channelCount;
    }
    return buffers.data();
}

// ---- The editor

bool Vst3Plugin::OpenEditor(uint32_t parentWindow, const EditorResize& onResize)
{
    constexpr char kPlatform[] = "X11EmbedWindowID";
    view.reset(controller->createView("editor"));
    if (!view || view->isPlatformTypeSupported(kPlatform) != Result::Success)
        return false;
    // Set before attaching, since the view may want to register timers or resize from in there.
    view->setFrame(&frame.emplace(onResize));
    if (view->attached(reinterpret_cast<void*>(uintptr_t{parentWindow}), kPlatform) != Result::Success) {
        view.reset();
        return false;
    }
    // Set last, so that edits made during attached don't look at a view that is still being set
    // up.
    editorThread = std::this_thread::get_id();
    return true;
}

EditorSize Vst3Plugin::GetEditorSize()
{
    ViewRect rect{};
    view->getSize(&rect);
    return {rect.right - rect.left, rect.bottom - rect.top};
}

bool Vst3Plugin::ResizeEditor(EditorSize size)
{
    ViewRect rect{0, 0, size.width, size.height};
    return view->onSize(&rect) == Result::Success;
}

void Vst3Plugin::IdleEditor() { frame->RunTimers(); }

bool Vst3Plugin::SendKey(char16_t character, int virtualKey)
{
    const auto key = static_cast<int16_t>(virtualKey);
    const bool isTaken = view->onKeyDown(character, key, 0) == Result::Success;
    view->onKeyUp(character, key, 0);
    return isTaken;
}

void Vst3Plugin::CloseEditor()
{
    // Cleared first, so that OnEdit no longer touches a view that is closing. The frame itself
    // stays until the next opening, so timers can still be unregistered late.
    editorThread = std::thread::id();
    if (view) {
        view->removed();
        view->setFrame(nullptr);
        view.reset();
    }
}

// Hosts look at the editor from inside this call.
void Vst3Plugin::OnEdit(uint32_t id, double value)
{
    if (editorThread == std::this_thread::get_id()) {
        GetEditorSize();
        IdleEditor();
    }
    if (!onEdit)
        return;
    // Turns the plug-in's id into a place in the list; a parameter that can't be automated isn't
    // there, and its edit is dropped.
    const auto parameter = std::ranges::find(parameters, id, &ParameterInfo::id);
    if (parameter != parameters.end())
        onEdit({static_cast<int>(parameter - parameters.begin()), value});
}
