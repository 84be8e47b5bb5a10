/*
 * Passes a VST 2 host's calls on to a plug-in, and the plug-in's edits, MIDI and latency back to
 * the host. The constructor ties the two together, fits the channel layout to the host's version
 * and then makes the editor. For a block with sound, PerformProcessing takes over the host's time,
 * spreads the channels over the places of their groups, lets the plug-in process and sends the
 * MIDI events gathered meanwhile. Many calls run within RunGuarded with their result preset to a
 * failure, so the host gets a definite answer even when the plug-in fails. Texts go through
 * GiveText, which keeps them within the host's room.
 */
#include "plugin/vst2/YAudioPluginVSTAdapter.h"

#include "core/YException.h"
#include "io/streams/YMemoryStream.h"
#include "plugin/PluginState.h"
#include "plugin/YHostMessenger.h"
#include "plugin/YWindowSystemLink.h"
#include "plugin/parameters/AutomationAdapter.h"
#include "plugin/vst2/ShortNames.h"

#include <string_view>

namespace Vst2 {
namespace {

// "Bxlt"
constexpr int32_t kUniqueID = 0x42786C74;

// Hosts don't tell how much room they have for a text; this much they do.
constexpr int32_t kParameterTextLength = 24;
constexpr int32_t kEffectNameLength = 31;
constexpr int32_t kProductTextLength = 63;

// Fills the host's text, which stays empty when that fails.
template <typename Getter>
bool GiveText(const char* entry, char* target, int32_t mostBytes, const Getter& getText)
{
    if (!target) {
        return false;
    }
    *target = 0;
    RunGuarded(entry, [&] {
        const YString text = getText();
        const YCharBuffer characters = text.ToUTF8();
        // mostBytes leaves out the closing zero, so the host's buffer must hold one byte more.
        int32_t length = std::min(characters.GetSize() - 1, mostBytes);
        // Looks at the first byte left out: if it continues a UTF-8 character, the cut moves back
        // to where that character starts. With "é" as C3 A9 and the limit between the two bytes,
        // both are dropped. When the whole text fits, that byte is the closing zero and nothing
        // moves.
        while ((characters.GetChars()[length] & 0xC0) == 0x80) {
            --length; // not within a character
        }
        std::copy_n(characters.GetChars(), length, target);
        target[length] = 0;
    });
    return true;
}

// Hosts put all channels one behind the other, the plug-in gives each group its own places.
void SpreadGroups(float* const* hostChannels, int32_t groupCount, int32_t groupSize, float** channels)
{
    for (int32_t group = 0; hostChannels && group < groupCount; ++group) {
        // With groups of 2, the host's channels 2 and 3 go to places kGroupStride and kGroupStride
        // + 1. Places that no channel fills keep what the caller put there.
        std::copy_n(hostChannels + group * groupSize, groupSize, channels + group * kGroupStride);
    }
}

} // namespace

// The base class is initialised before `plugin`, so the parameter count is read from newPlugin
// while it still owns the plug-in.
YAudioPluginVSTAdapter::YAudioPluginVSTAdapter(HostCallback host, std::unique_ptr<YAudioPlugin> newPlugin)
    : AudioEffectX(host, 0, newPlugin->GetParameterCount())
    , plugin(std::move(newPlugin))
{
    RunGuarded("YAudioPluginVSTAdapter::YAudioPluginVSTAdapter", [this] {
        // Comes first, since CreateEditor takes the messenger from the plug-in's host adapter. The
        // layout follows before resume activates the plug-in and before the latency is computed.
        plugin->SetHostAdapter(this);
        FitLayoutToHost();
        setUniqueID(kUniqueID);
        programsAreChunks();
        CreateEditor();
        // A plug-in that takes MIDI and has no inputs is announced as an instrument.
        isSynth(plugin->ReceivesMIDI() && plugin->GetLayout().inputNames.IsEmpty());
        resume();
        ReportLatency();
    });
}

// Hosts before version 2.3 know two channels for each input group and two outputs at most.
void YAudioPluginVSTAdapter::FitLayoutToHost()
{
    const int32_t hostVersion = getHostVersion();
    YChannelLayout layout = plugin->GetLayout();
    if (hostVersion < 2300 && !layout.inputNames.IsEmpty()) {
        // The group count is taken while the layout is still whole. Two input groups of 8 channels
        // become 4 inputs in groups of 2, with at most 2 outputs. Layouts without inputs are left
        // alone.
        layout.inputNames.SetCount(std::min(layout.inputNames.GetCount(), layout.GetInputGroupCount() * 2));
        layout.outputNames.SetCount(std::min(layout.outputNames.GetCount(), 2));
        layout.groupSize = std::min(layout.groupSize, 2);
        plugin->SetLayout(layout);
    }
    const int32_t inputCount = layout.inputNames.GetCount();
    // Hosts below version 100 are told of at least two inputs. PerformProcessing goes by the
    // plug-in's own groups, so the additional ones are not read.
    setNumInputs(hostVersion < 100 ? std::max(inputCount, 2) : inputCount);
    setNumOutputs(layout.outputNames.GetCount());
}

YAudioPluginVSTAdapter::~YAudioPluginVSTAdapter() { DeleteHostedPlugin(plugin); }

// ---- Processing

void YAudioPluginVSTAdapter::setSampleRate(float rate)
{
    AudioEffectX::setSampleRate(rate);
    // Lower rates reach the base class but not the plug-in, which keeps the rate it had. The new
    // rate must be set before InitProcessing, which prepares the plug-in for it.
    if (rate > 100) {
        RunGuarded("YAudioPluginVSTAdapter::setSampleRate", [&] {
            plugin->SetHostSampleRate(rate);
            plugin->InitProcessing();
        });
    }
}

void YAudioPluginVSTAdapter::resume()
{
    // Also called by the constructor, so the plug-in is active even if the host never calls resume
    // itself.
    RunGuarded("YAudioPluginVSTAdapter::resume", [this] {
        if (plugin->ReceivesMIDI()) {
            wantEvents();
        }
        plugin->Activate();
    });
}

void YAudioPluginVSTAdapter::process(float** inputs, float** outputs, int32_t frames)
{
    RunGuarded("YAudioPluginVSTAdapter::process",
        [&] { PerformProcessing(inputs, outputs, frames, YOutputMode::Add); });
}

void YAudioPluginVSTAdapter::processReplacing(float** inputs, float** outputs, int32_t frames)
{
    RunGuarded("YAudioPluginVSTAdapter::processReplacing",
        [&] { PerformProcessing(inputs, outputs, frames, YOutputMode::Replace); });
}

void YAudioPluginVSTAdapter::PerformProcessing(
    float** inputs, float** outputs, int32_t frames, YOutputMode mode)
{
    const YHostMessenger::Postponement postponement(plugin->GetHostAdapter());
    // A call without frames or outputs can still follow MIDI events from processEvents, so these
    // are played before returning; the host's time is not read then.
    if (frames <= 0 || !outputs) {
        plugin->PlayEventsWithoutSound();
        return;
    }
    plugin->rendersOffline = isRenderingOffline();
    PrepareProcessing();
    // Zeroed, so that places without a host channel are null for the plug-in.
    float* spreadInputs[kMostChannels] = {};
    float* spreadOutputs[kMostChannels] = {};
    const int32_t groupSize = plugin->GetLayout().groupSize;
    SpreadGroups(inputs, plugin->GetInputGroupCount(), groupSize, spreadInputs);
    SpreadGroups(outputs, plugin->GetOutputGroupCount(), groupSize, spreadOutputs);
    // Has a guard of its own inside that of the callers, so that FlushMIDIOutput still runs when
    // the block fails.
    RunGuarded("YAudioPluginVSTAdapter::PerformProcessing",
        [&] { plugin->ProcessHostBlock(spreadInputs, spreadOutputs, frames, mode); });
    FlushMIDIOutput();
}

// A host may keep no time.
void YAudioPluginVSTAdapter::PrepareProcessing()
{
    if (!plugin->UsesHostTime()) {
        return;
    }
    // A host that gives no time leaves hostTime and playState as the last block had them.
    if (const VstTimeInfo* const time = getTimeInfo(VstTimeInfo::TransportChanged
            | VstTimeInfo::TransportPlaying | VstTimeInfo::CycleActive | VstTimeInfo::AutomationWriting
            | VstTimeInfo::AutomationReading | VstTimeInfo::PpqPositionValid | VstTimeInfo::TempoValid
            | VstTimeInfo::BarsValid | VstTimeInfo::CyclePositionValid | VstTimeInfo::TimeSignatureValid)) {
        YMIDIState& hostTime = plugin->hostTime;
        hostTime.position = time->ppqPosition;
        hostTime.tempo = time->tempo;
        hostTime.numerator = time->timeSignatureNumerator;
        hostTime.denominator = time->timeSignatureDenominator;
        hostTime.SetBarStart(time->barStartPosition);
        hostTime.SetLoop(time->cycleStartPosition, time->cycleEndPosition);
        plugin->playState.Update(time->flags & VstTimeInfo::TransportPlaying, time->ppqPosition);
    }
}

int32_t YAudioPluginVSTAdapter::processEvents(VstEvents* events)
{
    // Made before the guard, so it stands until the whole call ends, even when adding an event
    // fails.
    const YHostMessenger::Postponement postponement(plugin->GetHostAdapter());
    RunGuarded("YAudioPluginVSTAdapter::processEvents", [&] {
        for (int32_t i = 0; events && i < events->count; ++i) {
            const VstMidiEvent* const event = events->events[i];
            // Missing events and those of other types are passed over; the rest of the list still
            // counts.
            if (event && event->type == VstMidiEvent::kMidiType) {
                const uint8_t(&bytes)[4] = event->midiData;
                plugin->AddInputEvent(
                    {event->deltaFrames, YMIDIMessage{bytes[0], bytes[1], bytes[2], bytes[3]}});
            }
        }
        if (YWindowSystemLink* windowSystem = WindowSystemLink) {
            windowSystem->SetWorkPending();
        }
    });
    return 1;
}

void YAudioPluginVSTAdapter::FlushMIDIOutput()
{
    outputEvents.Flush([this](std::vector<VstMidiEvent>& events) {
        // A block of events has room for one pointer; the others lie behind it.
        constexpr size_t kMostEvents = 256;
        alignas(VstEvents)
            std::byte storage[offsetof(VstEvents, events) + kMostEvents * sizeof(VstMidiEvent*)];
        VstEvents* const block = new (storage) VstEvents{};
        // Each round moves on by the count that its body has just set: 600 events go out as 256,
        // 256 and 88. The block holds pointers into `events`, so the vector must stay unchanged
        // until sendEvents returns.
        for (size_t sent = 0; sent < events.size(); sent += block->count) {
            block->count = static_cast<int32_t>(std::min(events.size() - sent, kMostEvents));
            for (int32_t i = 0; i < block->count; ++i) {
                block->events[i] = &events[sent + i];
            }
            sendEvents(block);
        }
    });
}

// ---- Parameters

// Hosts give values back after loading a project. A setting can be finer than its position, or lie beyond it.
void YAudioPluginVSTAdapter::setParameter(int32_t index, float value)
{
    // An echo is a value of the plug-in's own that the host gives back, and setting it would
    // replace the exact setting by its rounded position.
    if (!plugin->GetHostAdapter()->IsEcho(index)) {
        plugin->SetParameterIfChanged(index, value, YParameterChange::Notify);
    }
}

float YAudioPluginVSTAdapter::getParameter(int32_t index)
{
    return static_cast<float>(plugin->GetParameter(index));
}

void YAudioPluginVSTAdapter::getParameterLabel(int32_t index, char* label)
{
    GiveText("YAudioPluginVSTAdapter::getParameterLabel", label, kParameterTextLength,
        [&] { return plugin->GetParameterUnitsName(index); });
}

void YAudioPluginVSTAdapter::getParameterDisplay(int32_t index, char* text)
{
    GiveText("YAudioPluginVSTAdapter::getParameterDisplay", text, kParameterTextLength,
        [&] { return plugin->GetParameterValueName(index); });
}

void YAudioPluginVSTAdapter::getParameterName(int32_t index, char* name)
{
    GiveText("YAudioPluginVSTAdapter::getParameterName", name, kParameterTextLength,
        [&] { return GetShortName(index); });
}

// Made when the first is asked for, since they depend on each other.
YString YAudioPluginVSTAdapter::GetShortName(int32_t index)
{
    // Hosts may ask from several threads: one makes the list while the others wait. If making it
    // throws, call_once leaves the flag unset and the next request tries again.
    std::call_once(shortNamesMade, [this] {
        std::vector<YString> names;
        for (int32_t i = 0; i < plugin->GetParameterCount(); ++i) {
            names.push_back(plugin->GetParameterID(i));
        }
        shortNames = ShortenNames(names, kParameterTextLength);
    });
    // An index outside the list gives an empty name.
    return index >= 0 && index < std::ssize(shortNames) ? shortNames[index] : YString();
}

int32_t YAudioPluginVSTAdapter::getAutomationState()
{
    constexpr int32_t kReadAndWrite = 4;
    return plugin->GetParameterCount() > 0 ? kReadAndWrite : 0;
}

// ---- State

int32_t YAudioPluginVSTAdapter::getChunk(void** data, bool /*isPreset*/)
{
    int32_t size = 0;
    RunGuarded("YAudioPluginVSTAdapter::getChunk", [&] {
        if (data) {
            // Kept in a member because the host gets just a pointer to the bytes. They must last
            // beyond this call, and the next getChunk replaces them. The size stays 0 when storing
            // fails. Whether the host asks for a preset or a bank makes no difference, as both get
            // the whole state.
            chunk = StorePluginState(*plugin);
            *data = chunk.MakeWritable();
            size = chunk.GetSize();
        }
    });
    return size;
}

int32_t YAudioPluginVSTAdapter::setChunk(void* data, int32_t byteSize, bool /*isPreset*/)
{
    bool isLoaded = false;
    RunGuarded("YAudioPluginVSTAdapter::setChunk", [&] {
        // A size of 0 is let through, and LoadPluginState decides about it; a negative one is
        // refused before the stream sees it.
        if (data && byteSize >= 0) {
            YMemoryStream state;
            state.Attach(data, byteSize);
            isLoaded = LoadPluginState(*plugin, state);
        }
    });
    return isLoaded;
}

// ---- Channels

bool YAudioPluginVSTAdapter::getInputProperties(int32_t index, VstPinProperties* properties)
{
    return DescribePin(plugin->GetLayout().inputNames, index, properties);
}

bool YAudioPluginVSTAdapter::getOutputProperties(int32_t index, VstPinProperties* properties)
{
    return DescribePin(plugin->GetLayout().outputNames, index, properties);
}

bool YAudioPluginVSTAdapter::DescribePin(
    const YStringList& names, int32_t index, VstPinProperties* properties) const
{
    if (!properties || index < 0 || index >= names.GetCount()) {
        return false;
    }
    *properties = {};
    // The group size decides for all pins alike. Sizes other than 1 and 2 name their arrangement
    // explicitly through UseSpeaker.
    switch (plugin->GetLayout().groupSize) {
    case 1:
        properties->flags = VstPinProperties::IsActive;
        properties->arrangementType = VstSpeakerArrangement::Mono;
        break;
    case 2:
        properties->flags = VstPinProperties::IsActive | VstPinProperties::IsStereo;
        properties->arrangementType = VstSpeakerArrangement::Stereo;
        break;
    default:
        properties->flags = VstPinProperties::IsActive | VstPinProperties::UseSpeaker;
        properties->arrangementType = VstSpeakerArrangement::Music80;
    }
    // One byte of the label is kept for the closing zero. The answer stays true even if making the
    // text fails, which leaves the label empty.
    return GiveText("YAudioPluginVSTAdapter::DescribePin", properties->label, sizeof properties->label - 1,
        [&] { return names[index]; });
}

bool YAudioPluginVSTAdapter::setSpeakerArrangement(
    VstSpeakerArrangement* input, VstSpeakerArrangement* output)
{
    const YChannelLayout& layout = plugin->GetLayout();
    // Just too many channels are refused. Fewer are accepted and limit how many each group uses.
    if ((input && input->channelCount > layout.inputNames.GetCount())
        || (output && output->channelCount > layout.outputNames.GetCount())) {
        return false;
    }
    // 0 means that the plug-in has no inputs, -1 that it has some but the host named no
    // arrangement for them. With groups of 2, a host that offers one input channel gives 1.
    int32_t inputsPerGroup = 0;
    if (layout.GetInputGroupCount() > 0) {
        inputsPerGroup = input ? std::min(input->channelCount, layout.groupSize) : -1;
    }
    // Never below 1: an absent or empty output arrangement counts as one channel per group.
    const int32_t outputsPerGroup =
        output ? std::max(std::min(output->channelCount, layout.groupSize), 1) : 1;

    bool isSet = false;
    RunGuarded("YAudioPluginVSTAdapter::setSpeakerArrangement", [&] {
        plugin->SetHostChannelsPerGroup(inputsPerGroup, outputsPerGroup);
        // Reached only when the call before it succeeds, so a failure answers false.
        isSet = true;
    });
    return isSet;
}

bool YAudioPluginVSTAdapter::getSpeakerArrangement(
    VstSpeakerArrangement** input, VstSpeakerArrangement** output)
{
    // Both pointers are cleared although the answer is false, so that a host which ignores it
    // finds null instead of whatever stood there.
    for (VstSpeakerArrangement** arrangement : {input, output}) {
        if (arrangement) {
            *arrangement = nullptr;
        }
    }
    return false;
}

// ---- Identity and abilities

bool YAudioPluginVSTAdapter::getEffectName(char* name)
{
    return GiveText(
        "YAudioPluginVSTAdapter::getEffectName", name, kEffectNameLength, [&] { return plugin->GetName(); });
}

bool YAudioPluginVSTAdapter::getVendorString(char* text)
{
    return GiveText("YAudioPluginVSTAdapter::getVendorString", text, kProductTextLength,
        [&] { return plugin->GetMakerName(); });
}

bool YAudioPluginVSTAdapter::getProductString(char* text)
{
    return GiveText("YAudioPluginVSTAdapter::getProductString", text, kProductTextLength,
        [&] { return plugin->GetName(); });
}

int32_t YAudioPluginVSTAdapter::canDo(const char* text)
{
    constexpr int32_t kYes = 1, kNo = -1, kUnknown = 0;
    // A null text becomes an empty one, which matches no ability and ends as unknown.
    const std::string_view asked = text ? text : "";
    for (const char* ability :
        {"receiveVstEvents", "receiveVstEvent", "receiveVstMidiEvents", "receiveVstMidiEvent"}) {
        if (asked == ability) {
            // Depends on the plug-in, so a definite no is given here, while abilities that aren't
            // listed are answered as unknown.
            return plugin->ReceivesMIDI() ? kYes : kNo;
        }
    }
    for (const char* ability : {"sendVstEvents", "sendVstEvent", "sendVstMidiEvents", "sendVstMidiEvent"}) {
        if (asked == ability) {
            return plugin->SendsMIDI() ? kYes : kNo;
        }
    }
    for (const char* ability : {"plugAsChannelInsert", "canMono", "plugAsSend", "receiveVstTimeInfo"}) {
        if (asked == ability) {
            return kYes;
        }
    }
    return asked == "bypass" ? kNo : kUnknown;
}

// ---- What the plug-in calls

void YAudioPluginVSTAdapter::SendAutomation(int32_t index, double value)
{
    // Must come before the edit and on the same thread, as BeginGesture and EndGesture do it too.
    PrepareThreadForEdits();
    setParameterAutomated(index, static_cast<float>(value));
}

void YAudioPluginVSTAdapter::BeginGesture(int32_t index)
{
    PrepareThreadForEdits();
    beginEdit(index);
}

void YAudioPluginVSTAdapter::EndGesture(int32_t index)
{
    PrepareThreadForEdits();
    endEdit(index);
}

// Ardour 7 keeps a tempo map for each thread, and gives it only to one that asks the time. It crashes when
// another, such as that of its editors, tells it an edit that it records.
void YAudioPluginVSTAdapter::PrepareThreadForEdits() { getTimeInfo(0); }

// Only queues the event. FlushMIDIOutput sends it after the block, and `offset` tells the host
// where in that block it belongs.
void YAudioPluginVSTAdapter::GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message)
{
    VstMidiEvent event{};
    event.type = VstMidiEvent::kMidiType;
    event.byteSize = sizeof event;
    event.deltaFrames = offset;
    const uint8_t bytes[] = {message.status, message.data1, message.data2, message.mark};
    std::copy(std::begin(bytes), std::end(bytes), event.midiData);
    outputEvents.Add(event);
}

void YAudioPluginVSTAdapter::ReportLatency()
{
    RunGuarded("YAudioPluginVSTAdapter::PrepareProcessing", [this] {
        {
            // Covers both the computing and the setting, so two threads can't set their results in
            // the wrong order. It ends before ioChanged, so a host that calls back from there
            // doesn't meet a held lock.
            const YLockGuard guard(latencyLock); // or an older value could come last
            setInitialDelay(plugin->ComputeLatency());
        }
        ioChanged();
    });
}

// Some hosts take nothing but a parameter for a change, even one that stays as it is. They may record it.
void YAudioPluginVSTAdapter::ReportUnsavedEdit()
{
    updateDisplay();
    for (int32_t i = 0; i < plugin->GetParameterCount(); ++i) {
        // One placeholder parameter is enough: its present value is sent again, which changes no
        // sound setting. Without such a parameter the host gets the updateDisplay call alone.
        if (plugin->GetParameterName(i) == YAudioPlugin::AutomationAdapter::kUnusedName) {
            SendAutomation(i, plugin->GetParameter(i));
            return;
        }
    }
}

} // namespace Vst2
