/*
 * Checks the bridge between the C record that a VST 2 host sees and the virtual methods of
 * AudioEffectX. Calls go in through the function pointers of the record, mostly as numbered
 * operations, and TestEffect and TestEditor note them in a shared log. Calls to the host end in
 * AnswerAsHost, which records them and gives back a prepared answer. The fixture creates an effect
 * for each test and ends it with the close operation, as a host would.
 */
#include "vst2/AudioEffectX.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <string>
#include <vector>

using namespace Vst2;

namespace {

// What the effect asked of the host, and what the host answers.
struct HostCall {
    HostOpcode opcode;
    int32_t index;
    intptr_t value;
    void* pointer;
    float option;
};
// Global because the host callback is a bare function without a pointer to the test. The fixture
// empties both for each test.
std::vector<HostCall> hostCalls;
intptr_t hostAnswer = 0;

intptr_t AnswerAsHost(AEffect*, HostOpcode opcode, int32_t index, intptr_t value, void* pointer, float option)
{
    hostCalls.push_back({opcode, index, value, pointer, option});
    return hostAnswer;
}

class TestEditor : public AEffEditor {
public:
    explicit TestEditor(std::string& log)
        : log(log)
    {
    }
    ~TestEditor() override { log += "deleted "; }

    bool getRect(ERect** rect) override
    {
        // Static, since the caller gets only a pointer and reads it after this call has returned.
        static ERect size{0, 0, 200, 300};
        *rect = &size;
        return true;
    }
    bool open(void* parentWindow) override { return parentWindow != nullptr; }
    void close() override { log += "closed "; }
    void idle() override { log += "idle "; }
    bool onKeyDown(const VstKeyCode& key) override
    {
        return key.character == 'a' && key.virtualKey == 11 && key.modifiers == 2;
    }

private:
    std::string& log;
};

// Notes what the host asks, in the words of the operations.
class TestEffect : public AudioEffectX {
public:
    // The two numbers are the programs and the parameters. The output count is not set here, so
    // the record keeps the base class's 2.
    TestEffect(std::string& log, HostCallback host = AnswerAsHost)
        : AudioEffectX(host, 0, 3)
        , log(log)
    {
        setNumInputs(4);
        setUniqueID(0x54657374);
        setInitialDelay(64);
        programsAreChunks();
        isSynth();
        // Takes back the flag set just before. The test of the record finds no synth flag and so
        // shows that it can be cleared.
        isSynth(false);
    }
    ~TestEffect() override { log += "effect deleted "; }

    void suspend() override { log += "suspend "; }
    void resume() override { log += "resume "; }
    // Adds to the output and ignores the gain, while processReplacing overwrites the output and
    // applies it. The results tell which of the two has been called.
    void process(float** inputs, float** outputs, int32_t frames) override
    {
        for (int i = 0; i < frames; ++i)
            outputs[0][i] += inputs[0][i];
    }
    void processReplacing(float** inputs, float** outputs, int32_t frames) override
    {
        for (int i = 0; i < frames; ++i)
            outputs[0][i] = inputs[0][i] * gain;
    }
    int32_t processEvents(VstEvents* events) override
    {
        for (int i = 0; i < events->count; ++i)
            log += std::to_string(events->events[i]->midiData[1]) + " ";
        return 1;
    }
    void setParameter(int32_t index, float value) override
    {
        if (index == 2)
            gain = value;
    }
    float getParameter(int32_t index) override { return index == 2 ? gain : 0; }
    void getParameterName(int32_t index, char* name) override { std::snprintf(name, 24, "Gain %d", index); }
    // Hands out memory of the effect itself, so the pointer is valid only as long as the effect
    // lives. The size of 4 leaves out the closing zero.
    int32_t getChunk(void** data, bool isPreset) override
    {
        *data = isPreset ? presetChunk : bankChunk;
        return 4;
    }
    int32_t setChunk(void* data, int32_t byteSize, bool) override
    {
        // The data has no closing zero that could be relied on, so the size limits the copy.
        log += std::string(static_cast<char*>(data), byteSize) + " ";
        return 1;
    }
    bool setSpeakerArrangement(VstSpeakerArrangement* input, VstSpeakerArrangement* output) override
    {
        return !input && output->channelCount == 2;
    }
    // By the convention of VST 2, -1 means a clear no and 0 means that the answer isn't known.
    int32_t canDo(const char* text) override { return std::string(text) == "bypass" ? -1 : 0; }

    using AudioEffectX::getHostVersion;
    using AudioEffectX::getTimeInfo;
    using AudioEffectX::setEditor;
    using AudioEffectX::setParameterAutomated;
    using AudioEffectX::sizeWindow;

    float gain = 1;
    char bankChunk[5] = "bank";
    char presetChunk[5] = "prst";

private:
    std::string& log;
};

class AudioEffectXTest : public testing::Test {
protected:
    AudioEffectXTest()
    {
        // The effect was created by the member initialisers before this body runs, so calls it
        // made to the host while being built are dropped here too.
        hostCalls.clear();
        hostAnswer = 0;
    }
    // Operation 1 closes the effect and makes it delete itself, so there is no delete here, and
    // the record must not be used afterwards. The log is still there to receive the last entry.
    ~AudioEffectXTest() override
    {
        EXPECT_EQ(Ask(1), 1);
        EXPECT_TRUE(log.ends_with("effect deleted "));
    }

    // Hosts know the operations by number, and so do these tests.
    intptr_t Ask(int opcode, int32_t index = 0, intptr_t value = 0, void* pointer = nullptr, float option = 0)
    {
        return record->dispatcher(record, static_cast<EffectOpcode>(opcode), index, value, pointer, option);
    }

    std::string log;
    // Stays below log, which the effect writes to through a reference, and above record, which is
    // taken from it.
    TestEffect* const effect = new TestEffect(log);
    AEffect* const record = effect->getRecord();
};

} // namespace

TEST_F(AudioEffectXTest, DescribesTheEffectInItsRecord)
{
    EXPECT_EQ(record->magic, 0x56737450);
    EXPECT_EQ(record->parameterCount, 3);
    EXPECT_EQ(record->inputCount, 4);
    EXPECT_EQ(record->outputCount, 2);
    EXPECT_EQ(record->uniqueID, 0x54657374);
    EXPECT_EQ(record->initialDelay, 64);
    // The replacing flag comes from the base class, the chunk flag from TestEffect. There is no
    // editor flag until an editor is set.
    EXPECT_EQ(record->flags, AEffect::CanReplace | AEffect::ProgramsAreChunks);
}

TEST_F(AudioEffectXTest, RunsSoundAndParametersThroughTheRecord)
{
    float input[] = {1, 2}, output[] = {5, 5};
    float *inputs[] = {input}, *outputs[] = {output};

    record->setParameter(record, 2, 0.5f);
    EXPECT_EQ(record->getParameter(record, 2), 0.5f);
    record->processReplacing(record, inputs, outputs, 2);
    // 2 * 0.5 = 1 replaces the 5. The next call adds the plain input: 1 + 2 = 3.
    EXPECT_EQ(output[1], 1);
    record->process(record, inputs, outputs, 2);
    EXPECT_EQ(output[1], 3);
}

TEST_F(AudioEffectXTest, TurnsOpcodesIntoOperations)
{
    // The same operation switches on with 1 and off with 0, and leads to resume and suspend.
    Ask(12, 0, 1);
    Ask(12, 0, 0);
    char state[] = "state";
    EXPECT_EQ(Ask(24, 0, 5, state), 1);
    VstMidiEvent first{}, second{};
    first.midiData[1] = 60;
    second.midiData[1] = 64;
    // The list of events ends in an array of pointers. The second pointer is placed right behind
    // it, where the effect looks for events[1]; the 64 in the log shows that it was found.
    struct {
        VstEvents events;
        VstMidiEvent* next;
    } block{{2, 0, {&first}}, &second};
    EXPECT_EQ(Ask(25, 0, 0, &block), 1);
    EXPECT_EQ(log, "resume suspend state 60 64 ");

    char text[32] = "old text";
    Ask(8, 1, 0, text);
    EXPECT_STREQ(text, "Gain 1");
    Ask(5, 0, 0, text);
    // TestEffect has no program name, yet the old text must go, or the host would show what
    // happened to be in its buffer.
    EXPECT_STREQ(text, "");

    void* chunk = nullptr;
    // The index tells the preset (1) from the bank (0), and the pointer receives the address of
    // the chunk.
    EXPECT_EQ(Ask(23, 1, 0, &chunk), 4);
    EXPECT_EQ(chunk, effect->presetChunk);

    VstSpeakerArrangement stereo{VstSpeakerArrangement::Stereo, 2};
    EXPECT_EQ(Ask(42, 0, 0, &stereo), 1);
    // The arrangement of the inputs travels as an address in the value, that of the outputs in the
    // pointer. TestEffect accepts only a missing input arrangement, so the first call succeeds and
    // this one fails.
    EXPECT_EQ(Ask(42, 0, reinterpret_cast<intptr_t>(&stereo), &stereo), 0);

    char bypass[] = "bypass";
    EXPECT_EQ(Ask(51, 0, 0, bypass), -1);
    EXPECT_EQ(Ask(58), 2400);
    // An operation that nobody knows gets 0 instead of an error.
    EXPECT_EQ(Ask(9999), 0);
}

TEST_F(AudioEffectXTest, ReachesTheEditorOnlyWhileThereIsOne)
{
    ERect* rect = nullptr;
    EXPECT_EQ(Ask(13, 0, 0, &rect), 0);

    effect->setEditor(std::make_unique<TestEditor>(log));
    EXPECT_TRUE(record->flags & AEffect::HasEditor);
    EXPECT_EQ(Ask(13, 0, 0, &rect), 1);
    EXPECT_EQ(rect->right, 300);
    // Any address will do as parent window, since TestEditor only checks that there is one.
    EXPECT_EQ(Ask(14, 0, 0, &rect), 1);
    // A key arrives in pieces: the character as index, the virtual key as value, the modifiers as
    // option. Operation 60 is the release of the key, which TestEditor doesn't handle.
    EXPECT_EQ(Ask(59, 'a', 11, nullptr, 2), 1);
    EXPECT_EQ(Ask(60, 'a', 11, nullptr, 2), 0);
    Ask(19);
    Ask(15);

    // Removing the editor deletes it and clears the flag in the record, so the host no longer asks
    // for one.
    effect->setEditor(nullptr);
    EXPECT_FALSE(record->flags & AEffect::HasEditor);
    EXPECT_EQ(log, "idle closed deleted ");
}

TEST_F(AudioEffectXTest, AsksTheHost)
{
    hostAnswer = 2400;
    EXPECT_EQ(effect->getHostVersion(), 2400);

    VstTimeInfo time{};
    // The host hands out its time as an address in the plain integer answer, which getTimeInfo
    // turns back into a pointer.
    hostAnswer = reinterpret_cast<intptr_t>(&time);
    EXPECT_EQ(effect->getTimeInfo(VstTimeInfo::TempoValid), &time);
    EXPECT_EQ(hostCalls.back().value, 1024);

    effect->setParameterAutomated(2, 0.25f);
    // The effect changes its own parameter first-hand and also tells the host by operation 0, so
    // that it can record the movement.
    EXPECT_EQ(effect->gain, 0.25f);
    EXPECT_EQ(static_cast<int>(hostCalls.back().opcode), 0);
    EXPECT_EQ(hostCalls.back().index, 2);
    EXPECT_EQ(hostCalls.back().option, 0.25f);

    // True because the host's answer, still the address from above, is not zero. Width and height
    // travel as index and value.
    EXPECT_TRUE(effect->sizeWindow(640, 480));
    EXPECT_EQ(hostCalls.back().index, 640);
    EXPECT_EQ(hostCalls.back().value, 480);
}

TEST(AudioEffectX, WorksWithoutAHost)
{
    // Declared before the effect, whose destructor still writes to it. This effect lives on the
    // stack and so must not be closed by operation 1, which deletes it.
    std::string log;
    TestEffect effect(log, nullptr);

    EXPECT_EQ(effect.getHostVersion(), 0);
    EXPECT_EQ(effect.getTimeInfo(0), nullptr);
    // With no host to tell, the parameter must still change.
    effect.setParameterAutomated(2, 0.5f);
    EXPECT_EQ(effect.gain, 0.5f);
}
