#pragma once

#include "core/containers/YArray.h"
#include "core/threads/YSharedValue.h"
#include "plugin/midi/YMIDIState.h"

#include <bitset>
#include <cmath>
#include <vector>

// A message as hosts hand it over. What the plug-in sends carries 1 in the fourth byte.
struct YMIDIMessage {
    uint8_t status = 0;
    uint8_t data1 = 0;
    uint8_t data2 = 0;
    uint8_t mark = 1;
};

struct YMIDINoteEvent {
    int32_t offset = 0; // in the block, in samples
    double time = 0; // in quarter notes
    uint8_t channel = 0;
    uint8_t note = 0;
    double velocity = 0; // 0 to 1
    bool on = false;

    // Filled in on the way: how often the note and how many notes are held on this channel now.
    int32_t noteCount = 0;
    int32_t pressedCount = 0; // the part of it that the pedal does not hold alone
    int32_t channelNoteCount = 0;
    bool sustained = false; // the pedal is down
};

// Whether the pitch wheel is at rest. Its centre arrives as a little more than 0.
inline bool IsWheelCentred(double value) { return std::abs(value) < 1e-4; }

// A node of the tree through which MIDI reaches everything that listens. Every event goes on to the children
// that accept its channel.
class YMIDIProcessorBase {
public:
    static constexpr uint8_t kWholeChannel = 255; // as the note of an aftertouch

    virtual void ProcessNote(const YMIDINoteEvent& event);
    virtual void ProcessAllNotesOff(int32_t offset, double time);
    virtual void ProcessMonoMode(int32_t offset, double time, uint8_t channel);
    virtual void ProcessAftertouch(int32_t offset, double time, uint8_t channel, uint8_t note, double value);
    virtual void ProcessProgramChange(int32_t offset, double time, uint8_t channel, uint8_t program);
    virtual void ProcessVolume(int32_t offset, double time, uint8_t channel, double value);
    virtual void ProcessPan(int32_t offset, double time, uint8_t channel, double value); // -1 to 1
    virtual void ProcessPitchBend(int32_t offset, double time, uint8_t channel, double value); // -1 to 1

    // Whether anybody made use of it.
    virtual bool ProcessMIDIController(
        int32_t offset, double time, uint8_t channel, uint8_t controller, double value);

    void AddChild(YMIDIProcessorBase& child) { children.Add(&child); } // which must outlive this one
    void SetChannelMask(uint32_t mask) { channelMask = mask; }
    void SetEnableFlag(const YSharedValue<bool>* flag) { enableFlag = flag; } // null: always enabled
    bool Accepts(uint8_t channel) const;

    double GetVolume() const { return volume; }
    double GetPan() const { return pan; }
    double GetPitchBend() const { return pitchBend; }

protected:
    ~YMIDIProcessorBase() = default;

private:
    template <typename Action> void ForEachListener(uint8_t channel, const Action& action);

    double volume = 0.5;
    double pan = 0;
    double pitchBend = 0;
    YArray<YMIDIProcessorBase*> children;
    uint32_t channelMask = ~0u;
    const YSharedValue<bool>* enableFlag = nullptr;
};

// The root of the tree: takes raw messages and notes from the host, keeps track of the notes held and of the
// sustain pedal, and sends MIDI out.
class YMIDIProcessor : public YMIDIProcessorBase {
public:
    static constexpr uint8_t kNoChannel = 16; // of events that belong to none
    static constexpr int32_t kChannels = kNoChannel + 1;
    static constexpr int32_t kNotes = 128;
    static constexpr uint8_t kSustainController = 64;

    // What comes from the host. Notes outside the tables are dropped, and so is the end of one that isn't
    // held.
    virtual bool ProcessMIDIEvent(int32_t offset, const YMIDIMessage& message);
    void ProcessNotePerform(YMIDINoteEvent event);
    void FinishBlock(); // after each one: ends the notes that were too short for it
    bool HasWaitingEnds() const { return !waitingEnds.empty(); } // of such notes
    void EndSustainedNotes(int32_t offset, double time); // of all channels
    void ReleaseKeysAndPedal(); // when their own release may have been lost

    void ProcessAllNotesOff(int32_t offset, double time) override;
    bool ProcessMIDIController(
        int32_t offset, double time, uint8_t channel, uint8_t controller, double value) override;

    virtual void GenerateNoteEvent(int32_t offset, uint8_t channel, uint8_t note, double velocity, bool on);
    virtual void GenerateMIDIEvent(int32_t, const YMIDIMessage&) { }

    YMIDIState hostTime;

protected:
    YMIDIProcessor() { waitingEnds.reserve(kNotes); }
    ~YMIDIProcessor() = default;

private:
    void ReleaseKey(YMIDINoteEvent event);
    void EndWaitingNote(uint8_t channel, uint8_t note);
    void EndSustainedNotes(int32_t offset, double time, uint8_t channel);
    void EndSustainedNote(int32_t offset, double time, uint8_t channel, uint8_t note);
    void EndNote(int32_t offset, double time, uint8_t channel, uint8_t note);
    void SendNote(YMIDINoteEvent event); // with the present counts

    bool sustain = false; // one pedal for all channels
    int32_t heldNoteOffs[kChannels][kNotes] = {}; // until the pedal goes up
    int32_t noteCounts[kChannels][kNotes] = {};
    int32_t channelNoteCounts[kChannels] = {};

    // A note that begins and ends before the same block would never be heard, so its end waits for the next.
    std::bitset<kNotes> newNotes[kChannels]; // since the last block
    std::vector<YMIDINoteEvent> waitingEnds; // of these
};
