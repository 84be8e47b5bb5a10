/*
 * Makes a plug-in a VST 3 effect whose processor and controller are one object, so both sides work
 * on the same plug-in. initialize creates buses and parameters; setBusArrangements and
 * setupProcessing adapt them to the host. Each block takes parameter changes first, then the time
 * and the events, then makes sound and hands over MIDI output. Parameter values pass through
 * waitingChanges until the plug-in is locked for them, while notes and controllers in a sounding
 * block become input events with offsets. Edits, gestures and latency go back through the host's
 * component handler, if there is one.
 */
#include "plugin/vst3/YAudioPluginVST3Adapter.h"

#include "core/YException.h"
#include "core/text/NumberText.h"
#include "io/streams/YMemoryStream.h"
#include "plugin/PluginState.h"
#include "plugin/YHostMessenger.h"

#include <bit>
#include <cmath>
#include <string>

using namespace Steinberg;
using namespace Steinberg::Vst;

// The names by which the log knows the entries are fixed. Several are those of the adapter for VST 2.

namespace {

// Behind those of the plug-in: its bypass, and one parameter for each MIDI controller, since hosts hand over
// controllers in no other way.
constexpr uint32_t kBypassId = 0x7FFF;
// A plug-in parameter has its index as id and must stay below 10000; controllers take 10000 to
// 10129, and the bypass lies above both at 32767. Hosts store automation under these ids, so
// changing them would cut old projects off from their parameters.
constexpr uint32_t kFirstControllerId = 10000;
// VST 3 numbers the MIDI controllers 0 to 127, channel aftertouch 128 and the pitch wheel 129.
constexpr uint32_t kControllerCount = 130;
constexpr uint32_t kPitchBend = 129;
// The bypass has the highest id, so this check covers the controllers too.
static_assert(kBypassId < YWaitingChanges::kIdCount);

std::u16string ToUnits(const YString& text)
{
    const YCharBuffer units = text.ToWideChars();
    return units.GetWideChars();
}

// What a host wants the buses of one direction to carry, as far as the plug-in's groups have the channels.
struct Proposal {
    // An arrangement has one bit for each speaker, so popcount gives the channels. With groups of
    // 2, a proposal of stereo for the first bus and six speakers for the second gives mostChannels
    // 6, which is too many: it becomes stereo with 2 channels, marked as refused. Without a
    // proposal the current arrangement stays.
    Proposal(SpeakerArrangement current, const SpeakerArrangement* proposed, int32_t count, int32_t groupSize)
        : arrangement(proposed && count > 0 ? *proposed : current)
        , mostChannels(std::popcount(arrangement))
    {
        for (int32_t i = 1; proposed && i < count; ++i) {
            mostChannels = std::max(mostChannels, std::popcount(proposed[i]));
        }
        if (mostChannels > groupSize) {
            arrangement = groupSize == 2 ? kStereo : kEightChannels;
            mostChannels = groupSize;
            isRefused = true;
        }
    }

    // Must stay declared before mostChannels, whose initial value is computed from it.
    SpeakerArrangement arrangement;
    int32_t mostChannels;
    bool isRefused = false;
};

// The channels of each bus take the first places of a group. Null stands for what the host leaves out.
void SpreadBuses(AudioBusBuffers* buses, int32_t busCount, int32_t groupCount, float** channels)
{
    for (int32_t i = 0; buses && i < std::min(busCount, groupCount); ++i) {
        if (buses[i].channels) {
            // A bus cannot run into the next group, and a negative count copies nothing. The
            // second bus starts at channels[kGroupStride], however few channels the first one has.
            const int32_t count = std::clamp(buses[i].channelCount, 0, kGroupStride);
            std::copy_n(buses[i].channels, count, channels + i * kGroupStride);
        }
    }
}

} // namespace

YAudioPluginVST3Adapter::YAudioPluginVST3Adapter(std::unique_ptr<YAudioPlugin> plugin)
    : plugin(std::move(plugin))
{
}

YAudioPluginVST3Adapter::~YAudioPluginVST3Adapter() { DeleteHostedPlugin(plugin); }

Result YAudioPluginVST3Adapter::queryInterface(const char* interfaceId, void** object)
{
    if (IEditController::iid == interfaceId) {
        *object = static_cast<IEditController*>(this);
    } else if (IMidiMapping::iid == interfaceId) {
        *object = static_cast<IMidiMapping*>(this);
    } else {
        // The base class counts the reference for what it hands out, so addRef below is only for
        // the two interfaces answered here. Each cast is needed, as the bases lie at different
        // addresses within the object.
        return AudioEffect::queryInterface(interfaceId, object);
    }
    addRef();
    return Result::Success;
}

// ---- Component and controller

Result YAudioPluginVST3Adapter::initialize(FUnknown* context)
{
    // Processor and controller are the same object, so it can be initialized twice. Going on would
    // add every bus and parameter a second time.
    if (AudioEffect::initialize(context) == Result::False) {
        return Result::Success; // the host's call for the other side
    }
    RunGuarded("YAudioPluginVST3Adapter::initialize", [this] {
        plugin->SetHostAdapter(this);
        // Stereo holds until setBusArrangements brings something else.
        inputArrangement = outputArrangement = kStereo;
        plugin->SetHostChannelsPerGroup(2, 2);
        CreateBuses();
        constexpr int32_t kMIDIChannels = 16;
        if (plugin->ReceivesMIDI()) {
            addEventBus(BusDirection::Input, u"Midi In", kMIDIChannels);
        }
        if (plugin->SendsMIDI()) {
            addEventBus(BusDirection::Output, u"Midi Out", kMIDIChannels);
        }
        CreateParameters();
        // A rate to begin with, so that the plug-in can work before setupProcessing tells the real
        // one.
        plugin->SetHostSampleRate(44100);
        plugin->InitProcessing();
    });
    return Result::Success;
}

void YAudioPluginVST3Adapter::CreateBuses()
{
    // setBusArrangements comes here again, so the old audio buses must go first. The event buses
    // do not depend on arrangements and stay.
    removeBuses(MediaType::Audio);
    const int32_t inputCount = plugin->GetInputGroupCount();
    // One group makes the main input and a second one the sidechain. Any other number makes no
    // input bus.
    if (inputCount == 1 || inputCount == 2) {
        addAudioBus(BusDirection::Input, u"Stereo In", inputArrangement);
    }
    if (inputCount == 2) {
        addAudioBus(BusDirection::Input, u"Sidechain", inputArrangement, BusType::Auxiliary, 0);
    }
    const int32_t outputCount = plugin->GetOutputGroupCount();
    for (int32_t i = 1; i <= outputCount; ++i) {
        const YString name = outputCount == 1 ? "Stereo Out" : "Stereo Out " + IntegerToString(i);
        addAudioBus(BusDirection::Output, ToUnits(name), outputArrangement);
    }
}

static bool IsController(uint32_t id)
{
    return id >= kFirstControllerId && id < kFirstControllerId + kControllerCount;
}

// Where a controller is that nobody moves: the pitch wheel in its centre. Hosts may send it back.
static float GetRestingValue(uint32_t id) { return id == kFirstControllerId + kPitchBend ? 0.5f : 0; }

void YAudioPluginVST3Adapter::CreateParameters()
{
    for (int32_t i = 0; i < plugin->GetParameterCount(); ++i) {
        // The index is the id, so no table is needed to get back from one to the other. One step
        // makes a switch, none a continuous parameter.
        addParameter(static_cast<uint32_t>(i), ToUnits(plugin->GetParameterID(i)),
            plugin->GetParameterType(i) == YParameterType::Switch ? 1 : 0,
            static_cast<float>(plugin->GetParameterDefaultValue(i)), ParameterInfo::CanAutomate);
    }
    addParameter(kBypassId, u"Bypass", 1, 0, ParameterInfo::CanAutomate | ParameterInfo::IsBypass);
    // Hosts may drop the moves of a controller whose parameter cannot be automated.
    for (uint32_t i = 0; i < kControllerCount; ++i) {
        // The names count from 1 and the controllers from 0: the modulation wheel, controller 1,
        // has the id 10001 and the name "Controller 2".
        addParameter(kFirstControllerId + i, ToUnits("Controller " + IntegerToString(i + 1)), 0,
            GetRestingValue(kFirstControllerId + i), ParameterInfo::CanAutomate);
    }
    // Comes last, so that the count includes the bypass and the controllers.
    waitingChanges.Reset(getParameterCount());
}

// Takes back what initialize has added, so that another initialize starts with empty lists.
// Without the handler, later edits of the plug-in reach no host. The plug-in itself lives until
// the destructor.
Result YAudioPluginVST3Adapter::terminate()
{
    removeBuses(MediaType::Audio);
    removeBuses(MediaType::Event);
    removeParameters();
    setComponentHandler(nullptr);
    return AudioEffect::terminate();
}

// What a host's stream holds up to its end, or up to a failure on the way. Nothing when it fails at once.
static std::optional<YMemoryStream> ReadAll(IBStream& stream)
{
    YMemoryStream bytes;
    while (true) {
        char piece[1024];
        int32_t count = 0; // a host that fails may leave it alone
        const Result result = stream.read(piece, sizeof piece, &count);
        // Only a read that brings no bytes ends the loop: 2500 bytes come as 1024, 1024 and 452,
        // and the fourth read finds the end. The minimum guards against a host that reports more
        // than the piece can hold.
        if (count > 0) {
            bytes.Write(piece, std::min<int32_t>(count, sizeof piece));
        } else if (result != Result::Success && bytes.GetSize() == 0) {
            return {};
        } else {
            // The reader starts at the current position, which is behind the last byte after
            // writing. An empty stream that reports success arrives here too and gives an empty
            // result, not a missing one.
            bytes.Seek(0, YSeekOrigin::Start);
            return bytes;
        }
    }
}

// Hosts may take a part at a time.
static Result WriteAll(IBStream& stream, YCharBuffer bytes)
{
    // Put into count before each write. If it is still there after a success, the host has not
    // said how much it took.
    constexpr int32_t kUntold = -1;

    uint8_t* const start = bytes.MakeWritable();
    for (int32_t written = 0; written < bytes.GetSize();) {
        int32_t count = kUntold;
        const Result result = stream.write(start + written, bytes.GetSize() - written, &count);
        if (count == kUntold && result == Result::Success) {
            break; // it has taken all
        }
        // A host that takes nothing would otherwise keep the loop running for ever. One that
        // reports a failure but took some bytes is offered the rest.
        if (count <= 0) {
            return Result::False;
        }
        written += count;
    }
    return Result::Success;
}

Result YAudioPluginVST3Adapter::setState(IBStream* stream)
{
    bool isLoaded = false;
    RunGuarded("YAudioPluginVSTAdapter::setState", [&] {
        // A missing stream, and one that fails before its first byte, leave the plug-in as it is
        // and give False.
        if (std::optional<YMemoryStream> state = stream ? ReadAll(*stream) : std::nullopt) {
            isLoaded = LoadPluginState(*plugin, *state);
        }
    });
    return isLoaded ? Result::Success : Result::False;
}

Result YAudioPluginVST3Adapter::getState(IBStream* stream)
{
    Result result = Result::False;
    RunGuarded("YAudioPluginVSTAdapter::getState", [&] {
        YCharBuffer state = StorePluginState(*plugin);
        // An empty state counts as a failure, so the host does not store nothing as if it were a
        // state.
        if (stream && state.GetSize() > 0) {
            result = WriteAll(*stream, std::move(state));
        }
    });
    return result;
}

// ---- Component and processor

Result YAudioPluginVST3Adapter::setActive(uint8_t state)
{
    if (state) {
        // As long as this scope lives, ReportLatency stays silent, so that Activate does not ask
        // the host for a restart in the middle of the host's own call.
        const YScopeCounter::Scope scope(activating);
        RunGuarded("YAudioPluginVST3Adapter::setActive", [this] { plugin->Activate(); });
    }
    return Result::Success;
}

Result YAudioPluginVST3Adapter::setBusArrangements(
    SpeakerArrangement* inputs, int32_t inputCount, SpeakerArrangement* outputs, int32_t outputCount)
{
    // More buses than the plug-in has groups are refused before anything changes. Fewer are
    // accepted.
    if (inputCount > plugin->GetInputGroupCount() || outputCount > plugin->GetOutputGroupCount()) {
        return Result::False;
    }
    const int32_t groupSize = plugin->GetLayout().groupSize;
    const Proposal input(inputArrangement, inputs, inputCount, groupSize);
    const Proposal output(outputArrangement, outputs, outputCount, groupSize);
    // A refusal still changes the buses. If the groups have 2 channels and the host wants six
    // speakers, the buses become stereo and the answer is False; the host can then read the stereo
    // buses and propose them.
    const bool isRefused = input.isRefused || output.isRefused;
    if (!isRefused && input.arrangement == inputArrangement && output.arrangement == outputArrangement) {
        return Result::Success;
    }
    Result result = Result::False;
    RunGuarded("YAudioPluginVSTAdapter::setBusArrangements", [&] {
        inputArrangement = input.arrangement;
        outputArrangement = output.arrangement;
        CreateBuses();
        plugin->SetHostChannelsPerGroup(input.mostChannels, output.mostChannels);
        result = isRefused ? Result::False : Result::Success; // False: the host looks at the buses again
    });
    return result;
}

uint32_t YAudioPluginVST3Adapter::getLatencySamples()
{
    return static_cast<uint32_t>(plugin->ComputeLatency());
}

Result YAudioPluginVST3Adapter::setupProcessing(ProcessSetup& setup)
{
    // A rate of 100 or less is taken for no rate at all, and the plug-in keeps the one it has.
    if (setup.sampleRate > 100) {
        RunGuarded("YAudioPluginVSTAdapter::setupProcessing", [&] {
            // Rounds to whole hertz: 47999.7 becomes 48000.
            plugin->SetHostSampleRate(std::floor(setup.sampleRate + 0.5));
            plugin->InitProcessing();
        });
    }
    return AudioEffect::setupProcessing(setup);
}

uint32_t YAudioPluginVST3Adapter::getTailSamples()
{
    const int32_t tail = plugin->GetHostTailSize();
    // A negative size stands for a tail without end. Cast directly, it would become some huge but
    // finite number.
    return tail < 0 ? kInfiniteTail : static_cast<uint32_t>(tail);
}

Result YAudioPluginVST3Adapter::process(ProcessData& data)
{
    // Stands outside the guarded part, so that it lasts until process returns, however the block
    // ends.
    const YHostMessenger::Postponement postponement(plugin->GetHostAdapter());
    RunGuarded("YAudioPluginVST3Adapter::process", [&] {
        // Either the block or the setup may say that the host renders offline, and one of them is
        // enough.
        plugin->rendersOffline =
            data.processMode == ProcessMode::Offline || processSetup.processMode == ProcessMode::Offline;
        const bool hasSound = data.sampleCount > 0;
        if (data.inputParameterChanges) {
            TakeParameterChanges(*data.inputParameterChanges, hasSound);
        }
        // Called even when the host sends no changes, because some may still wait from an earlier
        // block. It comes before the sound, so that the block is played with the new values.
        ApplyParameterChanges();
        if (hasSound && data.processContext && plugin->UsesHostTime()) {
            UpdateHostTime(*data.processContext);
        }
        if (data.inputEvents) {
            TakeEvents(*data.inputEvents);
        }
        if (!hasSound) { // hosts that play nothing hand over changes and the ends of notes in this way
            plugin->PlayEventsWithoutSound();
            return;
        }
        // A guard of its own keeps a failure in the sound apart from the MIDI output that is
        // flushed next.
        RunGuarded("YAudioPluginVST3Adapter::ProcessAudio", [&] { ProcessAudio(data); });
        FlushMIDIOutput(data.outputEvents);
    });
    return Result::Success;
}

// Controllers are played where they lie, as notes are. Of everything else the last point counts.
void YAudioPluginVST3Adapter::TakeParameterChanges(IParameterChanges& changes, bool hasSound)
{
    const int32_t count = changes.getParameterCount();
    // A host that hands over every parameter has loaded a project. Nobody moved a controller then.
    const bool isRestoring = count >= getParameterCount();
    for (int32_t i = 0; i < count; ++i) {
        IParamValueQueue* const queue = changes.getParameterData(i);
        const int32_t pointCount = queue ? queue->getPointCount() : 0;
        if (pointCount <= 0) {
            continue;
        }
        const uint32_t id = queue->getParameterId();
        // Skips what the host merely sends back after an edit of the plug-in, and controllers that
        // come with a loaded project.
        if (IsEcho(id) || (isRestoring && IsController(id))) {
            continue;
        }
        const bool isPlayed = hasSound && IsController(id);
        // With points at 0, 64 and 128, a controller becomes three input events, while a plug-in
        // parameter takes only the value at 128. Without sound there are no places to play at, so
        // a controller's last point counts as well.
        for (int32_t point = isPlayed ? 0 : pointCount - 1; point < pointCount; ++point) {
            int32_t offset = 0;
            double value = 0;
            // NaN has to be caught here, since clamp would let it through.
            if (queue->getPoint(point, offset, value) != Result::Success || std::isnan(value)) {
                continue;
            }
            value = std::clamp(value, 0.0, 1.0);
            if (isPlayed) {
                plugin->AddInputEvent({offset, YParameterPoint{id, value}});
            } else {
                waitingChanges.Set(id, value);
            }
        }
    }
}

bool YAudioPluginVST3Adapter::IsEcho(uint32_t id) const
{
    const YHostMessenger* const messenger = plugin->GetHostAdapter();
    // Controllers and unknown ids are never echoes, as the plug-in sends no edits for them.
    if (!messenger || (id != kBypassId && !IsPluginParameter(id))) {
        return false;
    }
    return messenger->IsEcho(id == kBypassId ? YHostMessenger::kBypass : static_cast<int32_t>(id));
}

// Those that meet a busy plug-in wait for the next block.
void YAudioPluginVST3Adapter::ApplyParameterChanges()
{
    // Static, so that both lambdas can use it without capturing it.
    static constexpr char kEntry[] = "YAudioPluginVST3Adapter::ApplyParameterChange";

    if (!waitingChanges.IsEmpty()) {
        RunGuarded(kEntry, [this] {
            // Taken before Flush, so that nothing leaves waitingChanges without the lock.
            const YAudioPlugin::LockForBlock lock(*plugin);
            waitingChanges.Flush([this](uint32_t id, double value) {
                // Each change has its own guard, so that a failure concerns that change and not
                // those behind it.
                RunGuarded(kEntry, [&] { ApplyParameterChange(id, value); });
            });
        });
    }
}

// Notes keep their channels, but wheels and pedals have lost theirs.
void YAudioPluginVST3Adapter::ApplyParameterChange(uint32_t id, double value)
{
    const double time = plugin->hostTime.position;
    if (id == kBypassId) {
        // The editor is updated only when the bypass really flips, not when a host repeats the
        // value.
        if (const bool bypass = value > 0.5; std::exchange(plugin->settings.bypass, bypass) != bypass) {
            plugin->UpdateEditor();
        }
    } else if (id < kFirstControllerId) {
        plugin->SetParameterIfChanged(static_cast<int32_t>(id), value, YParameterChange::Notify);
    } else if (id == kFirstControllerId + kPitchBend) {
        // Turns 0 to 1 into -1 to 1, with 0.5 as the centre at 0. The wheel's id lies in the range
        // of the controllers, so it must be tested before them.
        plugin->ProcessPitchBend(0, time, YMIDIProcessor::kNoChannel, value * 2 - 1);
    } else if (id < kFirstControllerId + kControllerCount) {
        const uint8_t controller = static_cast<uint8_t>(id - kFirstControllerId);
        plugin->ProcessMIDIController(0, time, 0, controller, value);
        // MIDI counts 64 and above as a pressed pedal. 63 / 127 is about 0.496 and releases the
        // notes, 64 / 127 is about 0.504 and holds them.
        if (controller == YMIDIProcessor::kSustainController && value < 0.5) {
            plugin->EndSustainedNotes(0, time);
        }
    }
}

void YAudioPluginVST3Adapter::UpdateHostTime(const ProcessContext& context)
{
    // The host marks with a bit which fields it has filled in. The others may hold anything, so
    // the plug-in keeps its former values for them.
    YMIDIState& time = plugin->hostTime;
    if (context.state & ProcessContext::ProjectTimeMusicValid) {
        time.position = context.projectTimeMusic;
    }
    if (context.state & ProcessContext::TempoValid) {
        time.tempo = context.tempo;
    }
    if (context.state & ProcessContext::TimeSignatureValid) {
        time.numerator = context.timeSignatureNumerator;
        time.denominator = context.timeSignatureDenominator;
    }
    if (context.state & ProcessContext::BarPositionValid) {
        time.SetBarStart(context.barPosition);
    }
    if (context.state & ProcessContext::CycleActive) {
        time.SetLoop(context.cycleStart, context.cycleEnd);
    } else {
        // An empty range stands for no loop. Without this, the last loop would stay after the host
        // has switched it off.
        time.SetLoop(0, 0);
    }
    // Comes last, as it needs the position that was set above.
    plugin->playState.Update(context.state & ProcessContext::Playing, time.position);
}

void YAudioPluginVST3Adapter::TakeEvents(IEventList& events)
{
    const int32_t count = events.getEventCount();
    for (int32_t i = 0; i < count; ++i) {
        Event event{};
        if (events.getEvent(i, event) == Result::Success) {
            TakeEvent(event);
        }
    }
}

void YAudioPluginVST3Adapter::TakeEvent(const Event& event)
{
    const auto takeNote = [&](int16_t channel, int16_t pitch, float velocity, bool on) {
        // Checked before the casts to uint8_t, which would turn a channel of -1 into 255.
        if (channel >= 0 && channel < YMIDIProcessor::kChannels && pitch >= 0
            && pitch < YMIDIProcessor::kNotes) {
            plugin->AddInputEvent({event.sampleOffset,
                YMIDINoteEvent{.channel = static_cast<uint8_t>(channel),
                    .note = static_cast<uint8_t>(pitch),
                    .velocity = velocity,
                    .on = on}});
        }
    };
    switch (event.type) {
    case Event::NoteOn: // without velocity it ends the note, as in MIDI
        takeNote(event.noteOn.channel, event.noteOn.pitch, event.noteOn.velocity, event.noteOn.velocity > 0);
        break;
    case Event::NoteOff:
        takeNote(event.noteOff.channel, event.noteOff.pitch, event.noteOff.velocity, false);
        break;
    case Event::Data:
        if (event.data.bytes && event.data.size > 0) {
            // Missing bytes are zero and those after the third are dropped: C0 05 becomes C0 05
            // 00.
            uint8_t bytes[3] = {};
            std::copy_n(event.data.bytes, std::min<uint32_t>(event.data.size, sizeof bytes), bytes);
            plugin->AddInputEvent({event.sampleOffset, YMIDIMessage{bytes[0], bytes[1], bytes[2]}});
        }
        break;
    default: break;
    }
}

void YAudioPluginVST3Adapter::ProcessAudio(const ProcessData& data)
{
    // Every place starts as null, so a channel that the host does not supply reaches
    // ProcessHostBlock as null.
    float* inputs[kMostChannels] = {};
    float* outputs[kMostChannels] = {};
    SpreadBuses(data.inputs, data.inputCount, plugin->GetInputGroupCount(), inputs);
    SpreadBuses(data.outputs, data.outputCount, plugin->GetOutputGroupCount(), outputs);
    for (int32_t i = 0; data.outputs && i < data.outputCount; ++i) {
        data.outputs[i].silenceFlags = 0; // hosts need not listen to channels that are marked
    }
    plugin->ProcessHostBlock(inputs, outputs, data.sampleCount, YOutputMode::Replace);
}

void YAudioPluginVST3Adapter::FlushMIDIOutput(IEventList* target)
{
    outputEvents.Flush([target](std::vector<Event>& events) {
        for (Event& event : events) {
            // Events are taken out even if the host has no list for them. Otherwise they would
            // pile up and sound late.
            if (target) {
                target->addEvent(event);
            }
        }
    });
}

// ---- Controller

bool YAudioPluginVST3Adapter::IsPluginParameter(uint32_t id) const
{
    // The upper limit keeps a plug-in with very many parameters from claiming the ids of the
    // controllers.
    return id < std::min(static_cast<uint32_t>(plugin->GetParameterCount()), kFirstControllerId);
}

Result YAudioPluginVST3Adapter::getParamStringByValue(uint32_t id, double value, char16_t* text)
{
    *text = 0;
    if (std::isnan(value)) {
        return Result::InvalidArgument;
    }
    // The bypass and the controllers are unknown to the plug-in, so the base class writes their
    // text.
    if (!IsPluginParameter(id)) {
        return EditControllerEx1::getParamStringByValue(id, value, text);
    }
    // The text is already empty at this point, so a failure leaves the host a valid string.
    RunGuarded("YAudioPluginVST3Adapter::getParamStringByValue", [&] {
        CopyText(ToUnits(plugin->GetParameterValueNameFrom01(static_cast<int32_t>(id), value)), text);
    });
    return Result::Success;
}

Result YAudioPluginVST3Adapter::getParamValueByString(uint32_t id, char16_t* text, double& value)
{
    if (!IsPluginParameter(id)) {
        return EditControllerEx1::getParamValueByString(id, text, value);
    }
    Result result = Result::False;
    RunGuarded("YAudioPluginVST3Adapter::getParamValueByString", [&] {
        const auto index = static_cast<int32_t>(id);
        const YString entered = TrimmedCopy(YString(text));
        // Users who leave the text as it was expect the value to stay, and not to be rounded.
        value = entered == plugin->GetParameterValueName(index)
            ? std::nan("")
            : plugin->ParseParameterValueName(index, entered);
        // NaN stands for keeping the value. If 0.12345 is shown as 12.3 % and confirmed unchanged,
        // it stays 0.12345; text that the plug-in parses to NaN has the same effect.
        if (std::isnan(value)) {
            value = plugin->GetParameter(index);
        }
        result = Result::Success;
    });
    return result;
}

double YAudioPluginVST3Adapter::getParamNormalized(uint32_t id)
{
    if (id == kBypassId) {
        return plugin->settings.bypass ? 1 : 0;
    }
    // Values come straight from the plug-in, so there is no second copy that could grow stale. A
    // controller gives its resting value wherever it was last moved, since its position is not
    // kept here.
    return IsPluginParameter(id) ? plugin->GetParameter(static_cast<int32_t>(id)) : GetRestingValue(id);
}

Result YAudioPluginVST3Adapter::getMidiControllerAssignment(
    int32_t /*bus*/, int16_t /*channel*/, int16_t controller, uint32_t& id)
{
    // Checked before the cast, since a negative number would become a huge id.
    if (controller < 0 || controller >= static_cast<int16_t>(kControllerCount)) {
        return Result::False;
    }
    // Bus and channel are ignored, so the same controller on all channels shares one parameter.
    // The pitch wheel, 129, gets 10129.
    id = kFirstControllerId + static_cast<uint32_t>(controller);
    return Result::Success;
}

// ---- What the plug-in calls

void YAudioPluginVST3Adapter::SendAutomation(int32_t index, double value)
{
    PerformEdit(static_cast<uint32_t>(index), value);
}

void YAudioPluginVST3Adapter::BeginGesture(int32_t index)
{
    // There is no handler before the host has set one or after terminate. The gesture is then
    // dropped.
    if (const auto handler = getComponentHandler()) {
        handler->beginEdit(static_cast<uint32_t>(index));
    }
}

void YAudioPluginVST3Adapter::EndGesture(int32_t index)
{
    if (const auto handler = getComponentHandler()) {
        handler->endEdit(static_cast<uint32_t>(index));
    }
}

void YAudioPluginVST3Adapter::SendBypassAutomation(bool bypass) { PerformEdit(kBypassId, bypass ? 1 : 0); }

// Edits of parameters and of the bypass both leave through here. To make one gesture for the host,
// they have to lie between beginEdit and endEdit for the same id.
void YAudioPluginVST3Adapter::PerformEdit(uint32_t id, double value)
{
    if (const auto handler = getComponentHandler()) {
        RunGuarded("YAudioPluginVSTAdapter::SendAutomation", [&] { handler->performEdit(id, value); });
    }
}

void YAudioPluginVST3Adapter::GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message)
{
    // The low four bits of the status are the channel, the high four the kind of message. 93 3C 7F
    // in hexadecimal is a note-on in channel 3, counted from 0, with pitch 60 and velocity 1.
    const int16_t channel = message.status & 0x0F;
    const int16_t pitch = message.data1;
    const float velocity = message.data2 / 127.0f;
    Event event{};
    event.sampleOffset = offset;
    switch (message.status & 0xF0) {
    case 0x90:
        event.type = Event::NoteOn;
        // The two structures order their fields differently: here velocity comes after the tuning,
        // below it comes before the note id. In both, -1 says that the note has no id.
        event.noteOn = {channel, pitch, 0, velocity, 0, -1};
        break;
    case 0x80:
        event.type = Event::NoteOff;
        event.noteOff = {channel, pitch, velocity, -1, 0};
        break;
    default: return; // the interface carries notes only
    }
    // The event waits here until FlushMIDIOutput hands it to the host at the end of a block with
    // sound.
    RunGuarded("YAudioPluginVSTAdapter::GenerateMIDIEvent", [&] { outputEvents.Add(event); });
}

void YAudioPluginVST3Adapter::PlayParameterPoint(const YParameterPoint& point)
{
    // Takes the same way as the host's other changes, so a controller point that meets a busy
    // plug-in waits and is not lost.
    waitingChanges.Set(point.id, point.value);
    ApplyParameterChanges();
}

void YAudioPluginVST3Adapter::ReportLatency()
{
    const auto handler = getComponentHandler();
    // Silent during setActive, as activating shows. At other times the host is asked to read the
    // latency again, which getLatencySamples computes afresh.
    if (handler && !activating.IsInside()) {
        RunGuarded("YAudioPluginVST3Adapter::ReportLatency",
            [&] { handler->restartComponent(IComponentHandler::LatencyChanged); });
    }
}
