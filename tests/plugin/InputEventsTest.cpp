/*
 * Checks when MIDI events reach a plug-in whose host hands over sound in large blocks. Events are
 * queued first, and ProcessHostBlock then splits the block at them, so that a note arrives just
 * before the part of the sound it belongs to. ListeningPlugin writes notes and block lengths into
 * one line of text, which makes the order of calls easy to compare. The tests also cover song
 * time, a plug-in that is locked by another thread, and events without any sound to follow.
 */
#include "tests/TextPrinting.h"
#include "tests/plugin/TestPlugin.h"

#include "io/module/Module.h"
#include "tests/ScratchFolder.h"

#include <thread>

namespace {

// Writes down what it hears in one line: the notes as they begin and end, and the lengths of the blocks.
class ListeningPlugin final : public TestPlugin {
public:
    // The members have their initial values by now, so a note during the setup would find onNote
    // callable.
    ListeningPlugin() { InitProcessing(); }

    void ProcessNote(const YMIDINoteEvent& event) override
    {
        heard += (event.on ? " +" : " -") + std::to_string(event.note);
        // Called after the note is written down, so a test can act in the middle of a block.
        onNote(event);
    }
    void Process(float* const* inputs, float* const* outputs, int32_t count) override
    {
        heard += ' ' + std::to_string(count);
        TestPlugin::Process(inputs, outputs, count);
    }

    void Add(int32_t place, uint8_t note, bool on)
    {
        // A note-on with velocity 0 is the MIDI way to end a note.
        AddInputEvent({place, YMIDIMessage{0x90, note, static_cast<uint8_t>(on ? 100 : 0)}});
    }
    void Play(int32_t count)
    {
        const std::vector<float> sound(count, 0.5f);
        // The 9 is neither sound nor silence, so samples that nobody writes stay visible.
        output.assign(count, 9);
        const float* const inputs[] = {sound.data(), sound.data()}; // no more than it has
        float* const outputs[] = {output.data(), output.data()};
        ProcessHostBlock(inputs, outputs, count, YOutputMode::Replace);
    }

    std::string heard;
    std::vector<float> output;
    std::function<void(const YMIDINoteEvent&)> onNote = [](const YMIDINoteEvent&) {};
};

} // namespace

// The module is destroyed before the folder, since members go in reverse order.
class InputEvents : public testing::Test {
protected:
    const ScratchFolder folder;
    const YModuleHold module;
};

TEST_F(InputEvents, TakeEffectWhereTheyLie)
{
    ListeningPlugin plugin;
    struct Event {
        int32_t place;
        uint8_t note;
        bool on = true;
    };
    // Places are rounded down to multiples of 64: 127 becomes 64 and 500 becomes 448, which gives
    // parts of 64, 384 and 552. Places outside the block are pulled in, -5 to 0 and 5000 to 960,
    // and events at the same place keep their order. A note that would begin and end at one place
    // gets its end 64 samples later, or after the last part if the block is over by then.
    const struct {
        std::vector<Event> events;
        const char* heard;
    } cases[] = {
        {{}, " 1000"},
        {{{63, 1}}, " +1 1000"},
        {{{64, 1}, {127, 2}, {500, 1, false}}, " 64 +1 +2 384 -1 552"},
        {{{700, 3}, {-5, 1}, {700, 4}, {5000, 5}, {0, 2}}, " +1 +2 640 +3 +4 320 +5 40"},
        {{{100, 1}, {110, 1, false}}, " 64 +1 64 -1 872"}, // not until the end of the block
        {{{990, 1}, {999, 1, false}}, " 960 +1 40 -1"},
    };
    for (const auto& each : cases) {
        plugin.heard.clear();
        for (const Event& event : each.events) {
            plugin.Add(event.place, event.note, event.on);
        }
        // Has no note, so it must not split the block: no 256 turns up in the expected lines.
        plugin.AddInputEvent({300, YMIDIMessage{0xF8}}); // a clock
        plugin.Play(1000);
        EXPECT_EQ(plugin.heard, each.heard);
        // The sound passes unchanged, which shows that the parts join without a gap.
        EXPECT_EQ(plugin.output, std::vector<float>(1000, 0.5f));
        // Ends the notes that a row leaves held, so they can't reach into the next one.
        plugin.ReleaseKeysAndPedal();
    }
}

TEST_F(InputEvents, KnowTheTimeOfTheirPartOfTheBlock)
{
    ListeningPlugin plugin;
    plugin.SetHostSampleRate(48000);
    plugin.hostTime.position = 8;
    plugin.playState.Update(true, 8); // a song that has jumped plays from the second block on
    plugin.notesParts = true;
    std::vector<double> times;
    plugin.onNote = [&](const YMIDINoteEvent& event) {
        EXPECT_EQ(event.offset, 0);
        EXPECT_TRUE(plugin.playState.IsPlaying());
        times.push_back(event.time);
    };
    plugin.Add(24000, 1, true);
    // Both places are multiples of 64, so neither is moved. This one comes as a finished note
    // event instead of a raw message.
    plugin.AddInputEvent({36032, YMIDINoteEvent{.note = 2, .on = true}});
    plugin.Play(48000);
    // The song starts the block at 8 and moves on by 1 in 24,000 samples. Sample 24,000 is thus at
    // 9, and sample 36,032 at 8 + 1.5 + 32 / 24000.
    EXPECT_EQ(times, (std::vector<double>{9, 9.5 + 32 / 24000.0}));
    // The parts begin at samples 0, 24,000 and 36,032, and a note's time equals the position of
    // its part.
    ASSERT_EQ(plugin.parts.size(), 3u);
    EXPECT_EQ(plugin.parts[2].position, times[1]);
}

// The user may load a preset in the middle of a block.
TEST_F(InputEvents, AllArriveThoughThePluginIsBusy)
{
    ListeningPlugin plugin;
    std::thread user;
    YSemaphore isDone;
    plugin.onNote = [&](const YMIDINoteEvent& event) {
        if (event.note == 1 && event.on) {
            YSemaphore isBusy;
            user = std::thread([&] {
                // Taken while the plug-in is inside ProcessNote, so the lock must be free during
                // that call. It is then held until the test signals isDone.
                const YLockGuard guard(plugin.frameLock);
                isBusy.Unlock();
                isDone.Lock(-1);
            });
            // Waits until the other thread really has the lock; otherwise the next part might
            // still be processed.
            isBusy.Lock(-1);
        }
    };
    plugin.Add(256, 1, true);
    plugin.Add(600, 2, true);
    plugin.Add(800, 2, false);
    plugin.Add(900, 3, true);
    // Part one plays and the rest can't, yet the later events are delivered before the exception
    // leaves.
    EXPECT_THROW(plugin.Play(1000), YException);
    isDone.Unlock();
    user.join();
    // Note 2 began and ended in the lost part, so its end is put off until after +3, as for a note
    // without length.
    EXPECT_EQ(plugin.heard, " 256 +1 +2 +3 -2") << "what began and ended meanwhile is not heard later";
    EXPECT_EQ(plugin.output[255], 0.5f);
    // The part that could not be played is filled with silence and does not keep the 9.
    EXPECT_EQ(plugin.output[999], 0);
}

TEST_F(InputEvents, WaitForNoSoundThatNeverComes)
{
    ListeningPlugin plugin;
    constexpr int32_t kNotes = 2000; // with their ends more than there is room for
    int32_t count = 0;
    plugin.onNote = [&](const YMIDINoteEvent&) { ++count; };
    for (int32_t i = 0; i < kNotes; ++i) {
        plugin.Add(i, 1, true);
        plugin.Add(i, 1, false);
    }
    // The queue can't hold 4000 events, so some have to be delivered before any block is played.
    EXPECT_GT(count, 0);
    plugin.Add(0, 2, true);
    plugin.Activate();
    // The 4000 events, then the beginning of note 2 and the end that Activate adds for it.
    EXPECT_EQ(count, 2 * kNotes + 2) << "the last note ends too";
    plugin.heard.clear();
    plugin.Play(1000);
    // Nothing is left over from before the activation to split the block or sound late.
    EXPECT_EQ(plugin.heard, " 1000");
}
