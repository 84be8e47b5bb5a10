/*
 * Turns raw MIDI into events, counts the notes held and hands the events down a tree of listeners.
 * ProcessMIDIEvent picks a handler by status. Notes go on to ProcessNotePerform, where an end is
 * sent at once, waits in waitingEnds or is left to the pedal; SendNote then stamps the counts and
 * starts the walk through the tree. FinishBlock has to follow each block, or ends that wait may
 * never be sent.
 */
#include "plugin/midi/YMIDIProcessor.h"

// Controllers that mean something to every processor.
static constexpr uint8_t kVolumeController = 7;
static constexpr uint8_t kPanController = 10;
static constexpr uint8_t kAllNotesOffController = 123;
static constexpr uint8_t kMonoModeController = 126;

// Bit n of the mask stands for channel n, so kNoChannel (16) has a bit too; & 31 keeps the shift
// within 32 bits.
bool YMIDIProcessorBase::Accepts(uint8_t channel) const
{
    return (!enableFlag || *enableFlag) && (channelMask >> (channel & 31) & 1);
}

template <typename Action> void YMIDIProcessorBase::ForEachListener(uint8_t channel, const Action& action)
{
    for (YMIDIProcessorBase* child : children) {
        if (child->Accepts(channel)) {
            action(*child);
        }
    }
}

void YMIDIProcessorBase::ProcessNote(const YMIDINoteEvent& event)
{
    ForEachListener(event.channel, [&](YMIDIProcessorBase& child) { child.ProcessNote(event); });
}

void YMIDIProcessorBase::ProcessAllNotesOff(int32_t offset, double time)
{
    // Accepts is not asked: a child disabled or masked after a note began still gets its release.
    for (YMIDIProcessorBase* child : children) {
        child->ProcessAllNotesOff(offset, time);
    }
}

void YMIDIProcessorBase::ProcessMonoMode(int32_t offset, double time, uint8_t channel)
{
    ForEachListener(
        channel, [&](YMIDIProcessorBase& child) { child.ProcessMonoMode(offset, time, channel); });
    // In MIDI, mono mode also ends the notes. The call is virtual, so the root runs its override,
    // which clears the counts.
    ProcessAllNotesOff(offset, time);
}

void YMIDIProcessorBase::ProcessAftertouch(
    int32_t offset, double time, uint8_t channel, uint8_t note, double value)
{
    ForEachListener(channel,
        [&](YMIDIProcessorBase& child) { child.ProcessAftertouch(offset, time, channel, note, value); });
}

void YMIDIProcessorBase::ProcessProgramChange(int32_t offset, double time, uint8_t channel, uint8_t program)
{
    ForEachListener(channel,
        [&](YMIDIProcessorBase& child) { child.ProcessProgramChange(offset, time, channel, program); });
}

void YMIDIProcessorBase::ProcessVolume(int32_t offset, double time, uint8_t channel, double value)
{
    volume = value;
    ForEachListener(
        channel, [&](YMIDIProcessorBase& child) { child.ProcessVolume(offset, time, channel, value); });
}

void YMIDIProcessorBase::ProcessPan(int32_t offset, double time, uint8_t channel, double value)
{
    pan = value;
    ForEachListener(
        channel, [&](YMIDIProcessorBase& child) { child.ProcessPan(offset, time, channel, value); });
}

void YMIDIProcessorBase::ProcessPitchBend(int32_t offset, double time, uint8_t channel, double value)
{
    pitchBend = value;
    ForEachListener(
        channel, [&](YMIDIProcessorBase& child) { child.ProcessPitchBend(offset, time, channel, value); });
}

bool YMIDIProcessorBase::ProcessMIDIController(
    int32_t offset, double time, uint8_t channel, uint8_t controller, double value)
{
    bool used = false;
    ForEachListener(channel, [&](YMIDIProcessorBase& child) {
        // |= does not short-circuit, so later children get the controller although an earlier one
        // used it.
        used |= child.ProcessMIDIController(offset, time, channel, controller, value);
    });
    return used;
}

bool YMIDIProcessor::ProcessMIDIEvent(int32_t offset, const YMIDIMessage& message)
{
    if (offset > 0) {
        --offset;
    }
    // Samples to quarter notes: at tempo 120 and 44100 Hz, offset 22051 becomes 22050, and 22050 *
    // 120 / 2646000 = 1 after position.
    const double time = offset * hostTime.tempo / (hostTime.sampleRate * 60) + hostTime.position;
    const uint8_t channel = message.status & 0x0F;
    const uint8_t data1 = message.data1 & 0x7F;
    const uint8_t data2 = message.data2 & 0x7F;

    switch (message.status & 0xF0) {
    case 0x80:
    case 0x90:
        ProcessNotePerform({.offset = offset,
            .time = time,
            .channel = channel,
            .note = data1,
            .velocity = data2 > 0 ? (data2 - 1) / 127.0 : 0,
            .on = (message.status & 0xF0) == 0x90 && data2 > 0});
        return true;
    case 0xA0: ProcessAftertouch(offset, time, channel, data1, data2 / 127.0); return true;
    case 0xB0: return ProcessMIDIController(offset, time, channel, data1, data2 / 127.0);
    case 0xC0: ProcessProgramChange(offset, time, channel, data1); return false;
    case 0xD0: ProcessAftertouch(offset, time, channel, kWholeChannel, data1 / 127.0); return true;
    // 14 bits, low seven in data1: 0 gives -1, 16383 gives 1 and the centre 8192 about 0.00006,
    // which IsWheelCentred lets pass.
    case 0xE0: ProcessPitchBend(offset, time, channel, (data2 * 128 + data1) / 8191.5 - 1); return true;
    default: return false;
    }
}

void YMIDIProcessor::ProcessNotePerform(YMIDINoteEvent event)
{
    if (event.channel >= kChannels || event.note >= kNotes) {
        return;
    }
    // Stored in the event, since an end that waits has to remember the pedal as it was.
    event.sustained = sustain;
    if (event.on) {
        // What ended it before must not end a key that is down again.
        EndWaitingNote(event.channel, event.note);
        // Has to follow EndWaitingNote, which may turn a waiting end into one that the pedal
        // holds.
        EndSustainedNote(event.offset, event.time, event.channel, event.note);
        newNotes[event.channel].set(event.note);
        ++noteCounts[event.channel][event.note];
        ++channelNoteCounts[event.channel];
        SendNote(event);
    } else if (newNotes[event.channel].test(event.note)) {
        waitingEnds.push_back(event);
    } else {
        ReleaseKey(event);
    }
}

void YMIDIProcessor::ReleaseKey(YMIDINoteEvent event)
{
    int32_t& noteCount = noteCounts[event.channel][event.note];
    int32_t& heldCount = heldNoteOffs[event.channel][event.note];
    // No key is down beyond what the pedal holds, so this end is a duplicate or comes after
    // ProcessAllNotesOff.
    if (noteCount <= heldCount) {
        return;
    }
    // One note released under the pedal keeps noteCount 1 with heldCount 1, so pressedCount is
    // sent as 0; without the pedal noteCount itself drops to 0.
    if (event.sustained) {
        ++heldCount;
    } else {
        --noteCount;
        --channelNoteCounts[event.channel];
    }
    SendNote(event);
}

void YMIDIProcessor::SendNote(YMIDINoteEvent event)
{
    event.noteCount = noteCounts[event.channel][event.note];
    event.pressedCount = event.noteCount - heldNoteOffs[event.channel][event.note];
    event.channelNoteCount = channelNoteCounts[event.channel];
    ProcessNote(event);
}

void YMIDIProcessor::FinishBlock()
{
    for (std::bitset<kNotes>& notes : newNotes) {
        notes.reset();
    }
    for (const YMIDINoteEvent& event : waitingEnds) {
        ReleaseKey(event);
    }
    waitingEnds.clear();
}

void YMIDIProcessor::EndWaitingNote(uint8_t channel, uint8_t note)
{
    std::erase_if(waitingEnds, [&](const YMIDINoteEvent& event) {
        const bool isMeant = event.channel == channel && event.note == note;
        if (isMeant) {
            ReleaseKey(event);
        }
        return isMeant;
    });
}

void YMIDIProcessor::ProcessAllNotesOff(int32_t offset, double time)
{
    YMIDIProcessorBase::ProcessAllNotesOff(offset, time);
    for (uint8_t channel = 0; channel < kChannels; ++channel) {
        for (uint8_t note = 0; note < kNotes; ++note) {
            // Zeroed first, or pressedCount would turn negative: with 2 notes, both held, the
            // first EndNote would send 1 - 2 = -1.
            heldNoteOffs[channel][note] = 0;
            // Ends still in waitingEnds find a count of 0 later, and ReleaseKey drops them.
            while (noteCounts[channel][note] > 0) {
                EndNote(offset, time, channel, note);
            }
        }
    }
}

bool YMIDIProcessor::ProcessMIDIController(
    int32_t offset, double time, uint8_t channel, uint8_t controller, double value)
{
    const bool used = YMIDIProcessorBase::ProcessMIDIController(offset, time, channel, controller, value);
    switch (controller) {
    case kVolumeController: ProcessVolume(offset, time, channel, value); return true;
    case kPanController: ProcessPan(offset, time, channel, value * 2 - 1); return true;
    case kSustainController:
        // 64 / 127 = 0.504 counts as down, 63 / 127 = 0.496 as up.
        sustain = value >= 0.5;
        if (!sustain && channel < kChannels) {
            EndSustainedNotes(offset, time, channel);
        }
        return true;
    case kAllNotesOffController: ProcessAllNotesOff(offset, time); return true;
    case kMonoModeController: ProcessMonoMode(offset, time, channel); return true;
    default: return used;
    }
}

void YMIDIProcessor::GenerateNoteEvent(
    int32_t offset, uint8_t channel, uint8_t note, double velocity, bool on)
{
    // The channel must be 0 to 15, as it shares a byte with the status: 16 would turn 0x80 into
    // 0x90.
    GenerateMIDIEvent(offset,
        {.status = static_cast<uint8_t>((on ? 0x90 : 0x80) | channel),
            .data1 = note,
            .data2 = static_cast<uint8_t>(velocity * 127)});
}

void YMIDIProcessor::ReleaseKeysAndPedal()
{
    // Otherwise the pedal would go on holding notes released later.
    sustain = false;
    ProcessAllNotesOff(0, hostTime.position);
}

void YMIDIProcessor::EndSustainedNotes(int32_t offset, double time)
{
    // Leaves sustain as it is: while it is set, keys released later are held again.
    for (uint8_t channel = 0; channel < kChannels; ++channel) {
        EndSustainedNotes(offset, time, channel);
    }
}

void YMIDIProcessor::EndSustainedNotes(int32_t offset, double time, uint8_t channel)
{
    for (YMIDINoteEvent& event : waitingEnds) {
        // Clears the mark for this channel and keeps it for others. Without this, ReleaseKey would
        // hand these ends to the pedal after it went up, and the notes would hang.
        event.sustained &= event.channel != channel;
    }
    for (uint8_t note = 0; note < kNotes; ++note) {
        EndSustainedNote(offset, time, channel, note);
    }
}

void YMIDIProcessor::EndSustainedNote(int32_t offset, double time, uint8_t channel, uint8_t note)
{
    int32_t& held = heldNoteOffs[channel][note];
    while (held > 0) {
        // Both counts fall together, so pressedCount stays: 3 notes with 2 held become 2 with 1,
        // then 1 with 0.
        --held;
        EndNote(offset, time, channel, note);
    }
}

void YMIDIProcessor::EndNote(int32_t offset, double time, uint8_t channel, uint8_t note)
{
    // Callers make sure that the count is above 0. The event leaves on and sustained false, so it
    // reads as an end that no pedal delays.
    --noteCounts[channel][note];
    --channelNoteCounts[channel];
    SendNote({.offset = offset, .time = time, .channel = channel, .note = note});
}
