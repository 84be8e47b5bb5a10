/*
 * Plays the host for the adapter. Tests reach the effect through the function pointers of its
 * AEffect record, and the adapter passes the calls on to a MIDITestPlugin whose public state shows
 * what arrived. In the other direction the adapter calls AnswerAsHost, which logs the opcode and
 * answers from the members of the running fixture. Those members therefore have to be set before
 * the call that makes the adapter ask, often before Create.
 */
#include "plugin/vst2/YAudioPluginVSTAdapter.h"

#include "tests/AllocationCounter.h"
#include "tests/TextPrinting.h"
#include "tests/plugin/BlockCheck.h"
#include "tests/plugin/midi/MIDITestPlugin.h"

#include <functional>
#include <mutex>
#include <stdexcept>
#include <thread>

using namespace Vst2;

namespace {

// Holds an effect the way a host does: by its record alone. What the host answers may be changed.
class YAudioPluginVSTAdapterTest : public testing::Test {
protected:
    // The callback gets no pointer to the test, so it finds the fixture through this static. It
    // must be set before Create, as the adapter already asks the host while it is being made.
    YAudioPluginVSTAdapterTest() { host = this; }
    // Closing here rather than later keeps the members alive for calls the effect makes while it
    // ends.
    ~YAudioPluginVSTAdapterTest() override { Close(); }

    void Create(const TestPlugin::Make& make = {})
    {
        Close();
        auto made = std::make_unique<MIDITestPlugin>(make);
        // A plain pointer for looking inside. The adapter takes ownership on the next line, so
        // this one is valid until Close.
        plugin = made.get();
        effect = (new YAudioPluginVSTAdapter(AnswerAsHost, std::move(made)))->getRecord();
    }
    void Close()
    {
        // There may be no effect yet, as before the first Create. The adapter is ended by its
        // opcode and not deleted here, the way a host would do it.
        if (effect) {
            EXPECT_EQ(Ask(EffectOpcode::Close), 1);
        }
        effect = nullptr;
    }

    intptr_t Ask(
        EffectOpcode opcode, int32_t index = 0, intptr_t value = 0, void* pointer = nullptr, float option = 0)
    {
        return effect->dispatcher(effect, opcode, index, value, pointer, option);
    }
    std::string AskText(EffectOpcode opcode, int32_t index = 0)
    {
        // Filled beforehand, so an opcode that writes nothing is told apart from one that writes
        // an empty text.
        char text[256] = "old text";
        Ask(opcode, index, 0, text);
        return text;
    }
    // Both channels share one buffer on each side, enough for tests that care little about the
    // sound.
    void Play(float* input, float* output, int32_t count)
    {
        float* inputs[] = {input, input};
        float* outputs[] = {output, output};
        effect->processReplacing(effect, inputs, outputs, count);
    }

    MIDITestPlugin* plugin = nullptr;
    AEffect* effect = nullptr;

    // What the host answers unless a test changes it: version 2400, no time, and process level 0.
    intptr_t hostVersion = 2400;
    VstTimeInfo* hostTime = nullptr;
    intptr_t processLevel = 0;
    // Does nothing rather than being empty, since calling an empty std::function throws.
    std::function<void(int32_t, float)> onAutomated = [](int32_t, float) {};
    std::vector<VstMidiEvent> hostEvents;
    // Guards hostCalls alone. The other members are used without it.
    std::mutex callsLock;
    std::vector<HostOpcode> hostCalls;
    bool wantsEvents = false;

private:
    static intptr_t AnswerAsHost(
        AEffect*, HostOpcode opcode, int32_t index, intptr_t, void* pointer, float option)
    {
        {
            // The lock ends with this small block, before the switch. A handler may call the
            // effect, which may call the host again, and a std::mutex must not be locked twice by
            // one thread.
            const std::lock_guard guard(host->callsLock); // plug-ins call from any thread
            host->hostCalls.push_back(opcode);
        }
        switch (opcode) {
        case HostOpcode::GetVersion: return host->hostVersion;
        case HostOpcode::GetTime: return reinterpret_cast<intptr_t>(host->hostTime);
        case HostOpcode::GetProcessLevel: return host->processLevel;
        case HostOpcode::Automated: host->onAutomated(index, option); return 0;
        case HostOpcode::WantEvents: host->wantsEvents = true; return 1;
        case HostOpcode::ProcessEvents: {
            const auto* events = static_cast<VstEvents*>(pointer);
            for (int32_t i = 0; i < events->count; ++i) {
                // Copies the event itself, so the tests do not depend on how long the pointers
                // last.
                host->hostEvents.push_back(*events->events[i]);
            }
            return 1;
        }
        default: return 0;
        }
    }

    static inline YAudioPluginVSTAdapterTest* host = nullptr;
};

} // namespace

TEST_F(YAudioPluginVSTAdapterTest, DescribesItself)
{
    // Two input groups of two channels make 4 inputs, beside the usual 2 outputs.
    Create({.inputGroups = 2, .latency = 100});
    EXPECT_EQ(effect->uniqueID, 'B' << 24 | 'x' << 16 | 'l' << 8 | 't');
    EXPECT_EQ(effect->flags, AEffect::CanReplace | AEffect::ProgramsAreChunks);
    EXPECT_EQ(effect->parameterCount, 2);
    EXPECT_EQ(effect->inputCount, 4);
    EXPECT_EQ(effect->outputCount, 2);
    EXPECT_EQ(effect->initialDelay, 100);
    EXPECT_TRUE(wantsEvents);

    EXPECT_EQ(AskText(EffectOpcode::GetEffectName), "Test Gain");
    EXPECT_EQ(AskText(EffectOpcode::GetVendorName), "Corvelle");
    VstPinProperties pin;
    // Pins count from zero, so index 3 is the fourth input and the last one. The loop below tries
    // the index on either side of the range.
    EXPECT_EQ(Ask(EffectOpcode::GetInputProperties, 3, 0, &pin), 1);
    EXPECT_STREQ(pin.label, "In 4");
    EXPECT_EQ(pin.flags, VstPinProperties::IsActive | VstPinProperties::IsStereo);
    for (const int32_t index : {-1, 4}) {
        EXPECT_EQ(Ask(EffectOpcode::GetInputProperties, index, 0, &pin), 0);
    }

    // In VST 2, 1 means yes, -1 no and 0 unknown. The row with a trailing blank shows that the
    // whole text has to match.
    const std::pair<const char*, int> abilities[] = {{"receiveVstMidiEvent", 1}, {"sendVstEvents", 1},
        {"receiveVstTimeInfo", 1}, {"bypass", -1}, {"bypass ", 0}, {"", 0}};
    for (const auto& [text, answer] : abilities) {
        EXPECT_EQ(Ask(EffectOpcode::CanDo, 0, 0, const_cast<char*>(text)), answer) << text;
    }

    // An effect without inputs presents itself as an instrument.
    Create({.inputGroups = 0});
    EXPECT_TRUE(effect->flags & AEffect::IsSynth);
}

TEST_F(YAudioPluginVSTAdapterTest, ShowsOldHostsTwoChannelsOfEachGroup)
{
    const struct {
        intptr_t version;
        int32_t inputs;
        int32_t outputs;
        int32_t groupSize;
    } cases[] = {{2300, 16, 8, 8}, {2299, 4, 2, 2}, {0, 4, 2, 2}};
    for (const auto& expected : cases) {
        hostVersion = expected.version;
        Create({.groupSize = 8, .inputGroups = 2});
        EXPECT_EQ(effect->inputCount, expected.inputs) << expected.version;
        EXPECT_EQ(effect->outputCount, expected.outputs);
        EXPECT_EQ(plugin->GetLayout().groupSize, expected.groupSize);
    }
    // The version is still 0 from the last row, so even a group of one channel is shown as two.
    Create({.groupSize = 1});
    EXPECT_EQ(effect->inputCount, 2) << "the least that the oldest hosts take";
}

TEST_F(YAudioPluginVSTAdapterTest, HandsOverParametersAndTheirTexts)
{
    Create();
    // The host's range of 0 to 1 covers a gain of 0 to 2, so 0.75 becomes 1.5.
    effect->setParameter(effect, TestPlugin::Gain, 0.75f);
    EXPECT_EQ(plugin->gain, 1.5);
    EXPECT_EQ(effect->getParameter(effect, TestPlugin::Gain), 0.75f);
    EXPECT_EQ(AskText(EffectOpcode::GetParameterName, TestPlugin::Gain), "Gain");
    EXPECT_EQ(AskText(EffectOpcode::GetParameterDisplay, TestPlugin::Gain), "1.500");
    EXPECT_EQ(AskText(EffectOpcode::GetParameterLabel, TestPlugin::Gain), "");

    // There are two parameters, so both indices lie just outside. Setting them changes nothing and
    // reading them gives 0.
    for (const int32_t index : {-1, 2}) {
        effect->setParameter(effect, index, 0.1f);
        EXPECT_EQ(effect->getParameter(effect, index), 0);
    }
    EXPECT_EQ(plugin->gain, 1.5);

    // A gain of 0.3 is 0.15 to the host, which a float cannot hold exactly. Writing it back would
    // shift the gain slightly, so a value equal to the one last read must leave it alone.
    plugin->gain = 0.3;
    effect->setParameter(effect, TestPlugin::Gain, effect->getParameter(effect, TestPlugin::Gain));
    EXPECT_EQ(plugin->gain, 0.3) << "the host gave back what it had read";
}

TEST_F(YAudioPluginVSTAdapterTest, TellsParametersApartWithinTheRoomOfNames)
{
    const struct {
        YString prefix;
        const char* name;
    } cases[] = {
        {"A band with a name that goes on", "Gain"},
        {YString(u"7\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0"),
            "7\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0\u00B0"}, // no half characters
    };
    for (const auto& [prefix, name] : cases) {
        Create();
        plugin->GetAutomationAdapters()[0]->prefix = prefix;
        EXPECT_EQ(AskText(EffectOpcode::GetParameterName, TestPlugin::Gain), name);
    }
}

TEST_F(YAudioPluginVSTAdapterTest, ReportsAutomationWithoutHearingItsEcho)
{
    Create();
    int calls = 0;
    onAutomated = [&](int32_t index, float value) {
        ++calls;
        EXPECT_EQ(index, TestPlugin::Gain);
        EXPECT_EQ(value, 0.25f);
        // The host answers the report by setting the parameter, as hosts do. This must be ignored
        // while the report is under way, so the gain stays 1.
        effect->setParameter(effect, TestPlugin::Gain, 0.9f);
    };
    plugin->OnParameterChange(TestPlugin::Gain, 0.25);
    // Neither index belongs to a parameter, so the host must not hear of them.
    plugin->OnParameterChange(2, 0.25);
    plugin->OnParameterChange(-1, 0.25);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(plugin->gain, 1);

    // The exception passes through the adapter to the caller. Whatever blocks the echo has to be
    // undone on that way too, or the next setParameter would be ignored.
    onAutomated = [](int32_t, float) { throw std::runtime_error("host"); };
    EXPECT_THROW(plugin->OnParameterChange(TestPlugin::Gain, 0.25), std::runtime_error);
    effect->setParameter(effect, TestPlugin::Gain, 0.9f);
    EXPECT_NE(plugin->gain, 1) << "a failure of the host must not silence it for ever";
}

// Changes made during a block are kept and told afterwards, one by one and in order, once the lock
// of the plug-in is free. A host that waits for another thread in its handler would otherwise
// hang.
TEST_F(YAudioPluginVSTAdapterTest, TellsWhatABlockChangesOnceThePluginIsFree)
{
    Create();
    plugin->onBlock = [this] {
        for (int i = 1; i <= 3; ++i) {
            plugin->OnParameterChange(TestPlugin::Gain, i);
        }
    };
    std::vector<float> told;
    onAutomated = [&](int32_t, float value) {
        told.push_back(value);
        // Tries the lock without waiting and from another thread, since a thread that already
        // holds a lock may be let in again.
        std::thread([this] { EXPECT_NO_THROW(YLockGuard(plugin->pluginMutex, 0)); }).join();
    };
    float samples[] = {0};
    Play(samples, samples, 1);
    EXPECT_EQ(told, (std::vector<float>{1, 2, 3}));
}

TEST_F(YAudioPluginVSTAdapterTest, AsksTheTimeBeforeItTellsAnEdit)
{
    Create({});
    // Creation has made calls of its own, which would spoil the comparison.
    hostCalls.clear();
    plugin->OnParameterChange(TestPlugin::Gain, 0.25);
    EXPECT_EQ(hostCalls, (std::vector{HostOpcode::GetTime, HostOpcode::Automated}))
        << "Ardour crashes while it records, when the thread has not asked";
}

TEST_F(YAudioPluginVSTAdapterTest, PlaysBlocksOfAnySize)
{
    Create({.latency = 70});
    // The sample rate travels in the last argument, the float, and not in the integer value.
    Ask(EffectOpcode::SetSampleRate, 0, 0, nullptr, 48000);
    EXPECT_EQ(plugin->GetHostSampleRate(), 48000);
    Ask(EffectOpcode::SetRunning, 0, 1);
    plugin->gain = 0.5;
    ExpectPlays([this](float** inputs, float** outputs,
                    int32_t count) { effect->processReplacing(effect, inputs, outputs, count); },
        70, 0.5f);

    Create();
    float input[] = {1, 2}, output[] = {10, 10};
    float *inputs[] = {input, input}, *outputs[] = {output, input};
    // The new plug-in has gain 1, so the second sample is 10 + 2. With processReplacing it would
    // be 2.
    effect->process(effect, inputs, outputs, 2);
    EXPECT_FLOAT_EQ(output[1], 12) << "process adds";
}

TEST_F(YAudioPluginVSTAdapterTest, FindsTheChannelsOfEachGroup)
{
    Create({.inputGroups = 2, .outputGroups = 2});
    // Four different values, so swapped channels or groups would show.
    float inputs[4] = {1, 2, 3, 4}, outputs[4] = {};
    float* inputPointers[] = {&inputs[0], &inputs[1], &inputs[2], &inputs[3]};
    float* outputPointers[] = {&outputs[0], &outputs[1], &outputs[2], &outputs[3]};
    effect->processReplacing(effect, inputPointers, outputPointers, 1);
    for (int i = 0; i < 4; ++i) {
        EXPECT_FLOAT_EQ(outputs[i], inputs[i]);
    }
    EXPECT_EQ(inputPointers[3], &inputs[3]) << "the host's arrays stay as they are";
}

TEST_F(YAudioPluginVSTAdapterTest, SurvivesMissingBuffers)
{
    VstTimeInfo time{};
    // Serves as a trace: a block that is played would carry 7 into the plug-in, so a position of 0
    // proves that the three calls below stopped early.
    time.ppqPosition = 7;
    hostTime = &time;
    Create();
    float input[] = {1}, output[] = {5};
    float *inputs[] = {input, input}, *outputs[] = {output, output}, *none[] = {nullptr, nullptr};
    effect->processReplacing(effect, inputs, nullptr, 1);
    effect->processReplacing(effect, inputs, outputs, 0);
    effect->processReplacing(effect, inputs, outputs, -1);
    EXPECT_EQ(plugin->hostTime.position, 0) << "nothing was played";
    EXPECT_EQ(output[0], 5);

    // Here the arrays exist but their channels are null. Missing outputs must not be written, and
    // missing inputs count as silence.
    effect->processReplacing(effect, inputs, none, 1);
    effect->processReplacing(effect, none, outputs, 1);
    EXPECT_NEAR(output[0], 0, 1e-6);
    // Set again, so that the silence below is known to come from the next call.
    output[0] = 5;
    effect->processReplacing(effect, nullptr, outputs, 1);
    EXPECT_NEAR(output[0], 0, 1e-6);
}

TEST_F(YAudioPluginVSTAdapterTest, FollowsTheHostsTime)
{
    Create();
    VstTimeInfo time{};
    time.ppqPosition = 1.5;
    time.tempo = 90;
    time.timeSignatureNumerator = 7;
    time.timeSignatureDenominator = 8;
    // In 7/8 a beat is half a quarter, so the plug-in gets the nearest half, 1.5.
    time.barStartPosition = 1.4;
    time.cycleStartPosition = 1;
    time.cycleEndPosition = 9;
    time.flags = VstTimeInfo::TransportPlaying;
    hostTime = &time;
    float samples[] = {0};
    Play(samples, samples, 1);

    const YMIDIState& state = plugin->hostTime;
    EXPECT_EQ(state.position, 1.5);
    EXPECT_EQ(state.tempo, 90);
    EXPECT_EQ(state.numerator, 7);
    EXPECT_EQ(state.barStart, 1.5) << "on a beat";
    EXPECT_EQ(state.loopEnd, 9);
    EXPECT_TRUE(plugin->playState.IsPlaying());
}

TEST_F(YAudioPluginVSTAdapterTest, KnowsAnExport)
{
    Create();
    float samples[] = {0};
    // Level 4 is the offline level of VST 2 and 2 the realtime one. The order shows that the
    // plug-in also comes back from an export.
    for (const intptr_t level : {4, 2}) {
        processLevel = level;
        Play(samples, samples, 1);
        EXPECT_EQ(plugin->rendersOffline, level == 4);
    }
}

TEST_F(YAudioPluginVSTAdapterTest, TakesAndSendsMIDI)
{
    Create();
    VstMidiEvent note{};
    note.type = VstMidiEvent::kMidiType;
    note.deltaFrames = 611;
    // The velocity has its top bit set, which MIDI does not allow in a data byte. The event must
    // be read as a note all the same.
    std::copy_n(std::begin({0x93, 60, 128 + 127, 0}), 4, note.midiData);
    VstMidiEvent sysex = note;
    sysex.type = 6;
    VstMidiEvent before = note;
    // An event from before the block starts is moved to offset 0.
    before.deltaFrames = -5;
    // The extra pointers lie right behind the one in VstEvents, so a count of 4 runs on into them.
    // Of the four, the null and the sysex are passed over.
    struct {
        VstEvents events;
        VstMidiEvent* others[3];
    } block{{4, 0, {&note}}, {nullptr, &sysex, &before}};
    EXPECT_EQ(Ask(EffectOpcode::ProcessEvents, 0, 0, &block), 1);
    EXPECT_EQ(Ask(EffectOpcode::ProcessEvents), 1);

    // More than the host gets in one go
    for (int i = 0; i < 300; ++i) {
        plugin->GenerateNoteEvent(i, 0, 1, 1, true);
    }
    float samples[700] = {};
    Play(samples, samples, 700);
    ASSERT_EQ(plugin->notes.size(), 2u);
    EXPECT_EQ(plugin->notes[0].offset, 0);
    EXPECT_EQ(plugin->notes[1].channel, 3);
    EXPECT_EQ(plugin->notes[1].note, 60);
    // The 300 notes made above come first, then the answers to the two notes received.
    ASSERT_EQ(hostEvents.size(), 302u);
    EXPECT_EQ(hostEvents[299].deltaFrames, 299);
    // Frame 611 counts from one and becomes 610. The block may be played in parts, but the host
    // needs the offset from its start.
    EXPECT_EQ(hostEvents[301].deltaFrames, 610) << "its place in the whole block";
    EXPECT_EQ(hostEvents[301].midiData[0], 0x93);
    EXPECT_EQ(hostEvents[301].midiData[1], 72);
    EXPECT_EQ(hostEvents[301].byteSize, 32);
    Play(samples, samples, 1);
    EXPECT_EQ(hostEvents.size(), 302u) << "each once";

    // A first round lets the buffers inside grow, and the reserved vectors keep the test itself
    // from allocating. The second round, counted from the next declaration on, must then do
    // without memory from the heap.
    plugin->GenerateNoteEvent(0, 0, 1, 1, true);
    Play(samples, samples, 1);
    hostEvents.reserve(400);
    hostCalls.reserve(400);
    const AllocationCounter allocations;
    plugin->GenerateNoteEvent(0, 0, 1, 1, true);
    Play(samples, samples, 1);
    EXPECT_EQ(allocations.GetCount(), 0);
}

TEST_F(YAudioPluginVSTAdapterTest, EndsAllNotesWhenItIsSwitchedOnAgain)
{
    Create();
    plugin->ProcessNotePerform({.channel = 3, .note = 60, .on = true});
    Ask(EffectOpcode::SetRunning, 0, 0);
    Ask(EffectOpcode::SetRunning, 0, 1);
    // The press and its end. Nothing was played between the two switches, so it is the switching
    // that ends the note.
    ASSERT_EQ(plugin->notes.size(), 2u);
    EXPECT_FALSE(plugin->notes[1].on);
    EXPECT_EQ(plugin->notes[1].noteCount, 0);
}

TEST_F(YAudioPluginVSTAdapterTest, KeepsItsStateThroughChunks)
{
    Create();
    plugin->gain = 0.3;
    void* chunk = nullptr;
    const intptr_t size = Ask(EffectOpcode::GetChunk, 0, 0, &chunk);
    // Copied at once, as the memory belongs to the effect and the tests below need the bytes
    // longer.
    const std::string state(static_cast<char*>(chunk), size);

    const auto load = [this](std::string bytes, intptr_t answer = 1) {
        // A value found in none of the states, so a load that fails can be seen to leave the gain
        // untouched.
        plugin->gain = 1.25;
        EXPECT_EQ(Ask(EffectOpcode::SetChunk, 0, static_cast<intptr_t>(bytes.size()), bytes.data()), answer);
        return static_cast<double>(plugin->gain);
    };
    EXPECT_EQ(load(state), 0.3);
    EXPECT_EQ(load("<settings Gain=\"0.7\"/>"), 0.7) << "not compressed";
    // Half a chunk is refused as a whole: the answer is 0 and nothing is applied.
    EXPECT_EQ(load(state.substr(0, state.size() / 2), 0), 1.25);
    EXPECT_EQ(load("no state at all", 0), 1.25);
    EXPECT_EQ(Ask(EffectOpcode::SetChunk, 0, -1, chunk), 0);
    EXPECT_EQ(Ask(EffectOpcode::SetChunk), 0);
    EXPECT_EQ(Ask(EffectOpcode::GetChunk), 0);
}

TEST_F(YAudioPluginVSTAdapterTest, TakesTheHostsSpeakers)
{
    Create();
    const auto set = [this](int32_t inputs, int32_t outputs) {
        VstSpeakerArrangement input{0, inputs}, output{0, outputs};
        // The inputs travel as an integer that holds a pointer, the outputs as the pointer itself.
        return Ask(EffectOpcode::SetSpeakerArrangement, 0, reinterpret_cast<intptr_t>(&input), &output);
    };
    EXPECT_EQ(set(1, 1), 1);
    EXPECT_EQ(plugin->GetOutputChannelCount(), 1);
    EXPECT_EQ(set(2, 2), 1);
    EXPECT_EQ(plugin->GetOutputChannelCount(), 2);
    // A third channel on either side is refused, while a call with no arrangements at all is
    // answered with 1.
    EXPECT_EQ(set(3, 2), 0);
    EXPECT_EQ(set(2, 3), 0);
    EXPECT_EQ(Ask(EffectOpcode::SetSpeakerArrangement), 1);

    // Start out as something other than null, so the null written by the effect can be seen.
    void *input = this, *output = this;
    EXPECT_EQ(Ask(EffectOpcode::GetSpeakerArrangement, 0, reinterpret_cast<intptr_t>(&input), &output), 0);
    EXPECT_EQ(input, nullptr);
}

// One thread plays blocks and makes notes while the other changes, saves, loads and restarts. The
// test looks for crashes and hangs, and at the end for the one gain that both setParameter and the
// chunks can leave.
TEST_F(YAudioPluginVSTAdapterTest, TakesCallsFromTwoThreads)
{
    Create({.latency = 10});
    std::thread audio([this] {
        std::vector<float> samples(512);
        for (int i = 0; i < 500; ++i) {
            // Lengths run from 1 to 500, which fits the buffer of 512.
            Play(samples.data(), samples.data(), i % 512 + 1);
            plugin->GenerateNoteEvent(0, 0, 60, 1, true);
        }
    });
    for (int i = 0; i < 100; ++i) {
        effect->setParameter(effect, TestPlugin::Gain, 0.5f);
        AskText(EffectOpcode::GetParameterDisplay);
        void* chunk = nullptr;
        const intptr_t size = Ask(EffectOpcode::GetChunk, 0, 0, &chunk);
        // Loads the very memory the effect handed out, so reading it must not disturb it.
        Ask(EffectOpcode::SetChunk, 0, size, chunk);
        Ask(EffectOpcode::SetRunning, 0, 1);
    }
    // Joined before the check and before the fixture closes the effect that the thread uses. The
    // expected gain is 0.5 * 2 = 1.
    audio.join();
    EXPECT_EQ(plugin->gain, 1);
}
