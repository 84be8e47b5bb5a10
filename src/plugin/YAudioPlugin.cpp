/*
 * Connects a host adapter with an effect. Events wait in a queue until ProcessHostBlock cuts the
 * host's block at their places, plays those that are due and gives each part to the processing
 * frame under the block's locks. Upsampling and channel counts are only requested by their setters
 * and come into force in InitProcessing, so a block never sees them change halfway. News for the
 * host goes through a messenger, and a change of latency found under a FrameGuard waits until that
 * guard is gone.
 */
#include "plugin/YAudioPlugin.h"

#include "core/Globals.h"
#include "core/YException.h"
#include "io/Configuration.h"
#include "io/module/Module.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YHostMessenger.h"
#include "plugin/YWindowSystemLink.h"
#include "plugin/frame/YProcessingFrame.h"
#include "plugin/parameters/AutomationUpdateRequestThread.h"

YAudioPlugin::YAudioPlugin()
    : frame(std::make_unique<YProcessingFrame>(*this))
    , updates(std::make_unique<AutomationUpdateRequestThread>(*this))
{
    ReadFactoryPresets();
}

// Clearing the adapters also stops the update thread, which has to happen while the members it
// uses still exist.
YAudioPlugin::~YAudioPlugin() noexcept(false) { ClearAutomationAdapters(); }

// Not every product brings some along. What cannot be read is missing from the list.
void YAudioPlugin::ReadFactoryPresets()
{
    RunGuarded("YAudioPlugin::ReadFactoryPresets", [this] {
        if (auto* const resource = GetModuleInstance().GetResources().FindResource("ypresets")) {
            ReadXMLFromStream(factoryPresetDocument, resource->OpenStream());
        }
    });
    YXMLItemIterator preset(factoryPresetDocument, "preset");
    while (const YXMLItem* item = preset.Next()) {
        // The list points into factoryPresetDocument, so that document must stay unchanged as long
        // as the list is used.
        factoryPresets.Add(item);
    }
}

void DeleteHostedPlugin(std::unique_ptr<YAudioPlugin>& plugin)
{
    if (LibraryUnloading) { // by a static destructor of the host: what all instances share is gone
        static_cast<void>(plugin.release());
        return;
    }
    RunGuarded("DeleteHostedPlugin", [&] {
        plugin->StopAutomationUpdates(); // the GUI thread must not wait for one that may be inside the host
        RunInstanceDeletion(plugin->GetEditor(), [&] { delete plugin.get(); });
    });
    // The object was deleted through the raw pointer, so the owner has to let go of it without
    // deleting it again.
    static_cast<void>(plugin.release());
}

// ---- Host

void YAudioPlugin::SetHostAdapter(YAudioPluginAdapter* adapter)
{
    if (!messenger) {
        messenger = std::make_unique<YHostMessenger>(GetParameterCount());
    }
    if (adapter) {
        messenger->SetHost(*adapter);
    }
    // Without an adapter only this pointer becomes null. The messenger itself lives on, so a
    // thread that has just read the pointer still finds an object there.
    hostAdapter = adapter ? messenger.get() : nullptr;
}

YString YAudioPlugin::GetCompactName() const
{
    YString compact;
    for (int i = 0; i < name.GetLength(); ++i) {
        // Drops spaces and control characters: "Pitch Shift" becomes "PitchShift".
        if (name[i] > u' ') {
            compact.Append(name[i]);
        }
    }
    return compact;
}

double YAudioPlugin::SetHostSampleRate(double rate)
{
    const YLockGuard mutex(pluginMutex);
    hostSampleRate = rate;
    // The processing runs at the multiplied rate: 44100 with a factor of 2 gives 88200.
    hostTime.sampleRate = upsamplingFactor * rate;
    return hostTime.sampleRate;
}

void YAudioPlugin::SetHostChannelsPerGroup(int32_t inputs, int32_t outputs)
{
    hostInputsPerGroup = inputs;
    hostOutputsPerGroup = outputs;
    const int32_t most = std::max(inputs, outputs);
    // Only the larger count matters: going from 1 in and 2 out to 2 in and 2 out keeps 2 and
    // initialises nothing.
    if (requestedChannelsPerGroup.exchange(most) != most) {
        InitProcessing(); // takes it over under its locks
    }
}

int32_t YAudioPlugin::CountChannelsInUse() const
{
    // A negative count means that the host told none, which gives the whole group. Otherwise the
    // group is the limit: 6 channels in a group of 2 give 2.
    return channelsPerGroup < 0 ? layout.groupSize : std::min<int32_t>(channelsPerGroup, layout.groupSize);
}

void YAudioPlugin::InitProcessing()
{
    const YLockGuard editor(editorLock);
    const YLockGuard mutex(pluginMutex);
    // The requested values come into force before the frame chooses channels and lengths, since
    // CountChannelsInUse already reads the new count.
    upsamplingFactor = requestedUpsamplingFactor;
    hostTime.sampleRate = upsamplingFactor * hostSampleRate;
    channelsPerGroup = requestedChannelsPerGroup;
    frame->ChooseChannels(CountChannelsInUse());
    frame->FitToLatency();
    ResetMeters();
}

void YAudioPlugin::Activate()
{
    {
        const YHostMessenger::Postponement postponement(GetHostAdapter());
        PlayEventsWithoutSound(); // what still waits must not be heard now
        // Taken only after the events have been played, because a program change among them takes
        // all locks, and this one is the last in their order.
        const YLockGuard mutex(pluginMutex);
        ReleaseKeysAndPedal();
    }
    // Stands outside the scope so that the mutex is free again: InitProcessing takes editorLock
    // before it.
    InitProcessing();
}

void YAudioPlugin::FitToLatency()
{
    const YLockGuard editor(editorLock);
    const YLockGuard mutex(pluginMutex);
    frame->FitToLatency();
}

int32_t YAudioPlugin::ComputeLatency() const
{
    // The effect counts in samples of the processing, the frame in those of the host: 256 samples
    // at a factor of 4 add 64.
    return GetLatency() / upsamplingFactor + frame->GetUpsamplingLatency();
}

int32_t YAudioPlugin::GetHostTailSize() const
{
    constexpr int32_t kUpsamplingTail = 16384;
    const int32_t tail = GetTailSize();
    const int32_t hostTail = tail > 0 ? tail / upsamplingFactor : tail;
    return upsamplingFactor > 1 ? hostTail + kUpsamplingTail : hostTail;
}

void YAudioPlugin::UpdateLatency()
{
    // The destructor of the outermost FrameGuard picks this up once the lock is free, since the
    // host must not be called under it.
    if (HoldsFrameGuard()) {
        untold.latency = true;
        return;
    }
    const int32_t latency = ComputeLatency();
    // The exchange lets only one of several threads that find the same new latency report it.
    if (reportedLatency.exchange(latency) != latency && hostAdapter) {
        GetHostAdapter()->ReportLatency();
    }
}

// ---- What the host plays

static constexpr int32_t kEventStep = 64; // to which the places of events are rounded down

void YAudioPlugin::AddInputEvent(const YInputEvent& event)
{
    constexpr uint8_t kFirstSystemMessage = 0xF0;

    const auto* const message = std::get_if<YMIDIMessage>(&event.content);
    if (message && message->status >= kFirstSystemMessage) {
        return; // clocks and the like are for nobody here, and would cut the block
    }
    // When the queue takes no more, playing everything in it makes room for the same event.
    if (!inputEvents.Add(event)) { // the host sends them, but wants no sound
        PlayEventsWithoutSound();
        inputEvents.Add(event);
    }
}

// Comes under no lock: a program change takes all of them.
bool YAudioPlugin::PlayEvents(int32_t last)
{
    bool hasPlayedMIDI = false;
    while (const std::optional<YInputEvent> event = inputEvents.TakeUntil(last)) {
        if (const auto* const point = std::get_if<YParameterPoint>(&event->content)) {
            GetHostAdapter()->PlayParameterPoint(*point);
            // Parameter points don't count as MIDI, so a queue with nothing else asks for no
            // FinishBlock.
            continue;
        }
        hasPlayedMIDI = true;
        // Places count from the start of the host's block, offsets from that of the part: place
        // 200 in a part from 192 on gives 8.
        const int32_t offset = std::max(event->place - partStart, 0); // it may have come just now
        RunGuarded("YAudioPlugin::PlayEvents", [&] {
            if (const auto* const message = std::get_if<YMIDIMessage>(&event->content)) {
                ProcessMIDIEvent(offset, *message);
                return;
            }
            YMIDINoteEvent note = std::get<YMIDINoteEvent>(event->content);
            note.offset = offset;
            note.time = usesHostTime ? hostTime.position + offset * GetQuartersPerSample() : 0;
            const YLockGuard guard(pluginMutex); // the user may be ending all notes
            ProcessNotePerform(note);
        });
    }
    return hasPlayedMIDI;
}

void YAudioPlugin::PlayEventsWithoutSound()
{
    if (PlayEvents(INT_MAX)) { // controllers alone must not make the host wait for a busy plug-in
        const YLockGuard guard(pluginMutex);
        FinishBlock();
    }
}

// Uses the host's rate, as places are in its samples: a tempo of 120 at 48000 Hz gives 1/24000, so
// 24000 samples make a quarter note.
double YAudioPlugin::GetQuartersPerSample() const { return hostTime.tempo / (hostSampleRate * 60); }

// Notes take effect where they lie, so the block is cut there. To the plug-in each part is a block of its
// own.
void YAudioPlugin::ProcessHostBlock(
    const float* const* inputs, float* const* outputs, int32_t count, YOutputMode mode)
{
    // A call without outputs or samples still lets the waiting events take effect.
    if (!outputs || !outputs[0] || count <= 0) {
        PlayEventsWithoutSound();
        return;
    }
    const struct Scope {
        // Runs on a throw as well, so events played between blocks never count from a part that is
        // over.
        ~Scope() { start = 0; }
        YSharedValue<int32_t>& start;
    } scope{partStart};
    inputEvents.FitInto(count);
    // Each part's position is computed from this one, not from the part before, so rounding errors
    // don't add up.
    const double songPosition = hostTime.position;
    YHostBlock part{inputs, outputs, 0, count, mode, hostInputsPerGroup, hostOutputsPerGroup};
    while (true) {
        // Plays what lies in the first 64 samples of the part: for a start of 128, places up to
        // 191.
        PlayEvents(part.start + kEventStep - 1);
        ProcessPart(part);
        part.start += part.count;
        // ProcessPart may have shortened the count. After 192 of 512 samples the next part starts
        // at 192 with 320 left.
        part.count = count - part.start;
        if (part.count == 0) {
            break;
        }
        partStart = part.start;
        if (usesHostTime) {
            hostTime.position = songPosition + part.start * GetQuartersPerSample();
            playState.Continue(hostTime.position);
        }
    }
}

// Shortens the part to the next event.
void YAudioPlugin::ProcessPart(YHostBlock& part)
{
    std::optional<LockForBlock> lock;
    try {
        lock.emplace(*this);
    } catch (const YException&) {
        // The part still reaches to the end of the host's block here, so the silence covers all
        // that is left. No lock is held, as the events below require.
        if (part.mode == YOutputMode::Replace) {
            frame->WriteSilence(part);
        }
        frame->JoinToLastBlock(part, YProcessingFrame::BlockFate::Dropped);
        PlayEventsWithoutSound();
        throw;
    }
    // A note that has ended already must not hold until the next event.
    const int32_t nextCut = HasWaitingEnds() ? 0 : inputEvents.GetNextPlace() / kEventStep * kEventStep;
    // With the next event at 200, a part from 0 on ends at 192, and the event then opens the next
    // one. Even with ends waiting a part gets 64 samples, if that many are left, so the loop
    // always moves on.
    const int32_t longest = std::max(nextCut - part.start, kEventStep);
    const int32_t left = std::exchange(part.count, std::min(part.count, longest));
    // A part of 192 samples with 512 left has a share of 0.375; the last part has 1.
    partShare = static_cast<double>(part.count) / left;
    frame->ProcessHostBlock(part);
    FinishBlock();
    frame->JoinToLastBlock(part, YProcessingFrame::BlockFate::Processed);
}

void YAudioPlugin::GenerateMIDIEvent(int32_t offset, const YMIDIMessage& message)
{
    if (hostAdapter) {
        // Turns an offset within the part into one within the host's block: 10 in a part from 192
        // on becomes 202.
        GetHostAdapter()->GenerateMIDIEvent(partStart + offset, message);
    }
}

// ---- State

bool YAudioPlugin::Store(const YStoreContext& context)
{
    // Only loading changes what the editor shows. The request goes through the update thread, as a
    // load may come on any thread.
    if (!context.IsStoring()) {
        updates->RequestEditorUpdate();
    }
    return true;
}

bool YAudioPlugin::LoadDefaultSettings()
{
    YXMLItem configuration;
    ReadProductConfiguration(configuration);
    const YXMLItem* stored = configuration.FindSubItem("DefaultSettings");
    if (!stored) {
        return false;
    }
    YStoreDocument settings(YStoreMode::Load, {});
    stored->GetCompressedXML(settings.root, true);
    Store(settings);
    return true;
}

// ---- Processing

void YAudioPlugin::SetUpsamplingFactor(int32_t factor)
{
    // Latency and tail are divided by the factor, so 0 must never come into force.
    factor = std::max(factor, 1);
    if (requestedUpsamplingFactor.exchange(factor) != factor) {
        InitProcessing(); // takes it over under its locks
    }
}

double YAudioPlugin::TakeMeasuredGain() { return frame->GetGainCompensation().TakeMeasuredGain(); }

void YAudioPlugin::MeasureGainAnew() { frame->GetGainCompensation().MeasureAnew(); }

void YAudioPlugin::BeginNewSound() { frame->GetGainCompensation().BeginNewSound(); }

void YAudioPlugin::HandOverGain(double factor)
{
    const int32_t delay = frame->GetUpsamplingLatency() / 2; // its other half lies before the effect
    frame->GetGainCompensation().HandOver(factor, delay);
}

void YAudioPlugin::RestartParameterRamps() { frame->GetRamps().Restart(); }

YChannelMode YAudioPlugin::GetChannelMode() const { return frame->GetRouter().GetMode(); }

int32_t YAudioPlugin::GetInputChannelCount() const
{
    // The qualified call passes over overrides: an effect with its own output count doesn't change
    // its input count by that.
    return layout.inputNames.IsEmpty() ? 0 : YAudioPlugin::GetOutputChannelCount();
}

int32_t YAudioPlugin::GetOutputChannelCount() const
{
    return std::min(CountChannelsInUse(), CountChannels(GetChannelMode()).streams);
}

int32_t YAudioPlugin::GetProcessingInputChannelCount() const
{
    return layout.inputNames.IsEmpty()
        ? 0
        : std::min(CountChannelsInUse(), frame->GetRouter().GetProcessedCount());
}

int32_t YAudioPlugin::GetProcessingOutputChannelCount() const
{
    // Without a pair of channels there is nothing to convert.
    const YChannelMode mode = GetChannelMode();
    const bool converts = IsMidSideMode(mode) || mode == YChannelMode::LeftAndRightNegative;
    const int32_t processed = frame->GetRouter().GetProcessedCount();
    if (converts) {
        // Converting takes exactly two input channels. With any other number, all channels in use
        // are counted, whatever the router processes.
        return GetInputChannelCount() == 2 ? processed : CountChannelsInUse();
    }
    return std::min(CountChannelsInUse(), processed);
}

int32_t YAudioPlugin::GetInputGroupCount() const
{
    return std::min(layout.GetInputGroupCount(), kMostGroups);
}

int32_t YAudioPlugin::GetOutputGroupCount() const
{
    return std::min(layout.GetOutputGroupCount(), kMostGroups);
}

void YAudioPlugin::ProcessBypassed(float*, int32_t, int32_t) { }
