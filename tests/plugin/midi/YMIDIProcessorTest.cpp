/*
 * Feeds raw MIDI messages and note events to processors and compares what comes out. Root is the
 * top of the tree and keeps the last message it was told to send, while Listener records the
 * events that reach it, as root or as child. Root::Send closes the block after its message, so
 * ends of notes that were put off arrive before it returns. Tests that need several messages in
 * one block call ProcessMIDIEvent themselves and FinishBlock afterwards.
 */
#include "plugin/midi/YMIDIResetProcessor.h"
#include "tests/TextPrinting.h"

#include <vector>

namespace {

// Writes down what reaches a node of the tree.
template <typename Base> class Listener : public Base {
public:
    // Records first and then hands the event to Base, so listening does not replace what the
    // processor does with a note.
    void ProcessNote(const YMIDINoteEvent& event) override
    {
        notes.push_back(event);
        Base::ProcessNote(event);
    }
    void ProcessAllNotesOff(int32_t offset, double time) override
    {
        ++allNotesOff;
        Base::ProcessAllNotesOff(offset, time);
    }
    // This and the program change are logged without a call of Base. Offset, time and channel are
    // dropped, so the log compares kind, number and value.
    void ProcessAftertouch(int32_t, double, uint8_t, uint8_t note, double value) override
    {
        log.push_back({"aftertouch", note, value});
    }
    void ProcessProgramChange(int32_t, double, uint8_t, uint8_t program) override
    {
        log.push_back({"program", program, 0});
    }

    struct Entry {
        std::string kind;
        int32_t number;
        double value;
        bool operator==(const Entry&) const = default;
    };

    std::vector<YMIDINoteEvent> notes;
    std::vector<Entry> log;
    int allNotesOff = 0;
};

class Root : public Listener<YMIDIProcessor> {
public:
    void GenerateMIDIEvent(int32_t, const YMIDIMessage& message) override { sent = message; }

    // In a block of its own.
    bool Send(const YMIDIMessage& message)
    {
        // The answer is taken before FinishBlock, which may call ProcessNote again for an end that
        // was put off.
        const bool isUsed = ProcessMIDIEvent(0, message);
        FinishBlock();
        return isUsed;
    }

    YMIDIMessage sent;
};

// The part of a note event that the tests on counting compare. The order of the fields matters,
// since TakeNotes and the expected lists fill them by position.
struct Counts {
    int32_t note, channel;
    bool on, sustained;
    bool operator==(const Counts&) const = default;
};

std::vector<Counts> TakeNotes(Root& root)
{
    std::vector<Counts> counts;
    for (const YMIDINoteEvent& event : root.notes) {
        counts.push_back({event.noteCount, event.channelNoteCount, event.on, event.sustained});
    }
    // Cleared so that the next call sees just the events since this one.
    root.notes.clear();
    return counts;
}

} // namespace

TEST(YMIDIProcessor, ReadsMessages)
{
    Root root;
    using Entry = Root::Entry;

    // In 0x93 the upper half says note on and the lower half is the channel, counted from zero.
    // Velocity 127 is expected to read as 126 / 127, a little below 1.
    EXPECT_TRUE(root.Send({0x93, 60, 127}));
    ASSERT_EQ(root.notes.size(), 1u);
    EXPECT_EQ(root.notes[0].channel, 3);
    EXPECT_EQ(root.notes[0].note, 60);
    EXPECT_DOUBLE_EQ(root.notes[0].velocity, 126 / 127.0);
    EXPECT_TRUE(root.notes[0].on);
    EXPECT_TRUE(root.Send({0x93, 60, 0})) << "the other way to end a note";
    EXPECT_FALSE(root.notes.back().on);

    EXPECT_TRUE(root.Send({0xA0, 61, 127}));
    // Channel pressure names no note, so it arrives as aftertouch of note 255, with 127 read as 1.
    EXPECT_TRUE(root.Send({0xD0, 127, 0}));
    // The program change is answered with false and still reaches the listener, as the log shows.
    EXPECT_FALSE(root.Send({0xC0, 5, 0}));
    EXPECT_EQ(
        root.log, (std::vector<Entry>{{"aftertouch", 61, 1}, {"aftertouch", 255, 1}, {"program", 5, 0}}));

    // The second data byte holds the upper seven bits: 0x40 << 7 is 8192. Dividing by 8191.5 and
    // taking off 1 maps 0 to 16383 onto -1 to 1, so this middle position comes out slightly above
    // zero.
    EXPECT_TRUE(root.Send({0xE0, 0, 0x40}));
    EXPECT_DOUBLE_EQ(root.GetPitchBend(), 8192 / 8191.5 - 1);
    EXPECT_TRUE(root.Send({0xB0, 10, 0}));
    EXPECT_EQ(root.GetPan(), -1);
    EXPECT_TRUE(root.Send({0xB0, 7, 127}));
    EXPECT_EQ(root.GetVolume(), 1);

    EXPECT_FALSE(root.Send({0xB0, 20, 127})) << "nobody uses this controller";
    // A system message and a first byte without its top bit, which is no status at all, are both
    // turned down.
    EXPECT_FALSE(root.Send({0xF0, 1, 1}));
    EXPECT_FALSE(root.Send({0x45, 1, 1}));
}

TEST(YMIDIProcessor, TellsTheTimeOfEachEventInTheSong)
{
    Root root;
    root.hostTime.position = 8;
    root.hostTime.sampleRate = 48000;
    root.ProcessMIDIEvent(0, {0x90, 60, 100});
    // After the shift by one this lies 24000 samples in, half a second at 48000 Hz. That is one
    // beat at 120 beats a minute, the default tempo this test relies on, so 8 becomes 9. The
    // offset 0 above stays 0 and does not turn negative.
    root.ProcessMIDIEvent(24001, {0x90, 60, 100});
    ASSERT_EQ(root.notes.size(), 2u);
    EXPECT_EQ(root.notes[0].offset, 0);
    EXPECT_EQ(root.notes[0].time, 8);
    EXPECT_EQ(root.notes[1].offset, 24000) << "offsets count from one";
    EXPECT_EQ(root.notes[1].time, 9);
}

TEST(YMIDIProcessor, CountsHeldNotes)
{
    Root root;
    // Velocity 0 ends a note, so this is two presses and three releases of one key. The counts go
    // 1, 2, 1, 0, and the third release yields no event.
    for (const uint8_t velocity : {100, 100, 0, 0, 0}) {
        root.Send({0x90, 60, velocity});
    }
    EXPECT_EQ(TakeNotes(root),
        (std::vector<Counts>{
            {1, 1, true, false}, {2, 2, true, false}, {1, 1, false, false}, {0, 0, false, false}}))
        << "the last one ended a note that was not held";

    // Tries the limits from both sides: channel 16 passes although a MIDI message can name no more
    // than 15, channel 17 does not, and note 127 is the highest.
    root.ProcessNotePerform({.channel = 16, .note = 127, .on = true});
    root.ProcessNotePerform({.channel = 17, .note = 0, .on = true});
    root.ProcessNotePerform({.channel = 0, .note = 128, .on = true});
    EXPECT_EQ(TakeNotes(root).size(), 1u) << "only the first one is a note";
}

TEST(YMIDIProcessor, HoldsNotesWhileThePedalIsDown)
{
    Root root;
    // Controller 64 is the sustain pedal. The test shows where it switches: 64 holds notes, 63
    // lets go of them.
    const auto setPedal = [&](uint8_t channel, uint8_t value) {
        root.Send({static_cast<uint8_t>(0xB0 | channel), 64, value});
    };
    const YMIDIMessage press = {0x90, 60, 100};
    const YMIDIMessage release = {0x80, 60, 0};

    setPedal(0, 127);
    root.Send(press);
    root.Send(release);
    root.Send(release);
    // The first release gives an event with on false, but the note still counts as 1 because the
    // pedal sustains it. The second release gives nothing.
    EXPECT_EQ(TakeNotes(root), (std::vector<Counts>{{1, 1, true, true}, {1, 1, false, true}}));
    setPedal(1, 0);
    EXPECT_TRUE(root.notes.empty()) << "the pedal of another channel";
    root.Send(release);
    EXPECT_TRUE(root.notes.empty()) << "its end has come already";
    setPedal(0, 63);
    // With the pedal up the note really ends, and now the counts drop to 0.
    EXPECT_EQ(TakeNotes(root), (std::vector<Counts>{{0, 0, false, false}}));

    setPedal(0, 64);
    root.Send(press);
    root.Send(release);
    TakeNotes(root);
    // Controller 123 ends the note at once although the pedal is still down, so raising the pedal
    // afterwards has nothing left to end.
    EXPECT_TRUE(root.Send({0xB0, 123, 0}));
    EXPECT_EQ(TakeNotes(root), (std::vector<Counts>{{0, 0, false, false}}));
    setPedal(0, 0);
    EXPECT_TRUE(root.notes.empty()) << "all notes off ended it";
}

TEST(YMIDIProcessor, KeepsAKeyThatIsDownAgainWhenThePedalGoesUp)
{
    Root root;
    const YMIDIMessage press = {0x90, 60, 100};
    const YMIDIMessage release = {0x80, 60, 0};

    root.Send({0xB0, 64, 127});
    root.Send(press);
    root.Send(release);
    TakeNotes(root);
    root.Send(press);
    // Pressing a key whose note still sounds by the pedal first ends the old note, with count 0,
    // and then starts the new one. The count thus stays at 1 and does not climb to 2.
    EXPECT_EQ(TakeNotes(root), (std::vector<Counts>{{0, 0, false, false}, {1, 1, true, true}}))
        << "the note that sounds on ends before the new one";
    root.Send({0xB0, 64, 0});
    EXPECT_TRUE(root.notes.empty()) << "the key is still down";
    root.Send(release);
    EXPECT_EQ(TakeNotes(root), (std::vector<Counts>{{0, 0, false, false}}));
}

// A release that comes in the same block as its press waits for FinishBlock, so the note can sound
// for that block. Here atOnce is what arrives before FinishBlock and after is what it brings.
TEST(YMIDIProcessor, LetsNotesSoundThatAreShorterThanABlock)
{
    const YMIDIMessage press = {0x90, 60, 100};
    const YMIDIMessage release = {0x80, 60, 0};
    const YMIDIMessage pedalDown = {0xB0, 64, 127};
    const YMIDIMessage pedalUp = {0xB0, 64, 0};
    const struct {
        const char* name;
        std::vector<YMIDIMessage> messages; // before one block
        std::vector<Counts> atOnce, after;
    } cases[] = {
        {"short", {press, release}, {{1, 1, true, false}}, {{0, 0, false, false}}},
        {"repeated", {press, release, press, release},
            {{1, 1, true, false}, {0, 0, false, false}, {1, 1, true, false}}, {{0, 0, false, false}}},
        {"pressed again", {press, release, press},
            {{1, 1, true, false}, {0, 0, false, false}, {1, 1, true, false}}, {}},
        {"held by the pedal", {pedalDown, press, release}, {{1, 1, true, true}}, {{1, 1, false, true}}},
        {"no longer held", {pedalDown, press, release, pedalUp}, {{1, 1, true, true}},
            {{0, 0, false, false}}},
        {"ended before the pedal", {press, release, pedalDown}, {{1, 1, true, false}},
            {{0, 0, false, false}}},
        {"all notes off", {press, release, {0xB0, 123, 0}}, {{1, 1, true, false}, {0, 0, false, false}}, {}},
    };
    for (const auto& [name, messages, atOnce, after] : cases) {
        SCOPED_TRACE(name);
        Root root;
        for (const YMIDIMessage& message : messages) {
            // Not Send, which would finish the block after each message and leave no release
            // waiting.
            root.ProcessMIDIEvent(0, message);
        }
        EXPECT_EQ(TakeNotes(root), atOnce);
        root.FinishBlock();
        EXPECT_EQ(TakeNotes(root), after);
    }
}

TEST(YMIDIProcessor, PassesEventsToThoseWhoListen)
{
    Root root;
    Listener<YMIDIProcessorBase> some;
    Listener<YMIDIProcessorBase> none;
    YSharedValue<bool> enabled = false;
    // One bit for each channel: 0x41 has bits 0 and 6 set, so two of the sixteen notes get
    // through.
    some.SetChannelMask(0x41);
    none.SetEnableFlag(&enabled);
    root.AddChild(some);
    root.AddChild(none);

    for (uint8_t channel = 0; channel < 16; ++channel) {
        root.Send({static_cast<uint8_t>(0x90 | channel), 60, 100});
    }
    ASSERT_EQ(some.notes.size(), 2u);
    EXPECT_EQ(some.notes[1].channel, 6);
    EXPECT_TRUE(none.notes.empty());

    root.Send({0xB0, 126, 0});
    EXPECT_EQ(none.allNotesOff, 1) << "mono mode ends notes, and everybody hears of that";
    // Two presses and two ends. The note on channel 6 ended as well, although the message named
    // channel 0.
    EXPECT_EQ(some.notes.size(), 4u);
}

TEST(YMIDIProcessor, SendsNotes)
{
    Root root;
    root.GenerateNoteEvent(0, 3, 60, 0.5, true);
    EXPECT_EQ(root.sent.status, 0x93);
    EXPECT_EQ(root.sent.data1, 60);
    // 0.5 * 127 is 63.5, sent as 63.
    EXPECT_EQ(root.sent.data2, 63);
    EXPECT_EQ(root.sent.mark, 1);
    root.GenerateNoteEvent(0, 3, 60, 0, false);
    // The end goes out as a true note off, 0x80 plus the channel, and not as a note on with
    // velocity 0.
    EXPECT_EQ(root.sent.status, 0x83);
}

// Each row changes one thing in otherwise default, enabled settings and tells whether the event
// then causes a reset. The rows also pin down that the limits of note and velocity include their
// ends.
TEST(YMIDIResetProcessor, ResetsOnTheNotesOfItsSettings)
{
    class Counter : public YMIDIResetProcessor {
    public:
        void Reset() override { ++count; }
        int count = 0;
    };
    using Settings = YMIDITriggerSettings;
    const YMIDINoteEvent press = {
        .channel = 2, .note = 60, .velocity = 0.5, .on = true, .noteCount = 1, .channelNoteCount = 1};
    YMIDINoteEvent secondPress = press;
    secondPress.channelNoteCount = 2;
    // The counts stay at 1, so another note is still held after this release. That is why the row
    // for the last release expects no reset.
    YMIDINoteEvent release = press;
    release.on = false;

    const struct {
        const char* name;
        void (*change)(Settings&);
        YMIDINoteEvent event;
        bool resets;
    } cases[] = {
        {"press", [](Settings&) {}, press, true},
        {"off", [](Settings& settings) { settings.enabled = false; }, press, false},
        {"no presses", [](Settings& settings) { settings.noteOn = false; }, press, false},
        {"first press", [](Settings& settings) { settings.noteOnOnlyFirst = true; }, press, true},
        {"second press", [](Settings& settings) { settings.noteOnOnlyFirst = true; }, secondPress, false},
        {"release", [](Settings&) {}, release, false},
        {"wanted release", [](Settings& settings) { settings.noteOff = true; }, release, true},
        {"not the last release",
            [](Settings& settings) { settings.noteOff = settings.noteOffOnlyLast = true; }, release, false},
        {"its channel", [](Settings& settings) { settings.channel = 3; }, press, true},
        {"another channel", [](Settings& settings) { settings.channel = 2; }, press, false},
        {"too low", [](Settings& settings) { settings.minNote = 61; }, press, false},
        {"highest", [](Settings& settings) { settings.maxNote = 60; }, press, true},
        {"too soft", [](Settings& settings) { settings.minVelocity = 0.51; }, press, false},
        {"loudest", [](Settings& settings) { settings.maxVelocity = 0.5; }, press, true},
    };
    for (const auto& test : cases) {
        Counter counter;
        counter.settings.enabled = true;
        test.change(counter.settings);
        // Called directly, so the counts written in the event are the ones that decide. The
        // comparison with a bool also fails if one event resets twice.
        counter.ProcessNote(test.event);
        EXPECT_EQ(counter.count, test.resets) << test.name;
    }
}
