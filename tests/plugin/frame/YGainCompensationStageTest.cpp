/*
 * Sends a 1 kHz tone through a gain stage, at levels that each test picks for the input and the
 * output, and checks how fast and how far the stage brings the two to the same loudness. Process
 * works in blocks of 10 ms, input first and then output, and returns the gain found at the last
 * sample. The stage keeps its state between calls, so the calls of a test form one timeline and
 * their order matters.
 */
#include "plugin/frame/YGainCompensationStage.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <numeric>
#include <vector>

namespace {

constexpr double kSampleRate = 48000;
constexpr int kBlock = 480;

// A tone of 1 kHz as it enters and, louder or quieter, as it leaves.
class YGainCompensationStageTest : public testing::Test {
protected:
    void SetUp() override { stage.Setup(kSampleRate, 1, 0, kBlock, 0.4); }

    // Returns the last sample's gain.
    double Process(double seconds, float inputLevel, float outputLevel)
    {
        std::vector<float> output(kBlock);
        double lastTone = 0;
        for (int block = 0; block < seconds * kSampleRate / kBlock; ++block) {
            std::vector<float> input(kBlock);
            for (int i = 0; i < kBlock; ++i) {
                // A block holds 10 whole periods of 48 samples, so blocks join without a jump. The
                // half sample keeps the last value off zero, as the return divides by it.
                lastTone = std::sin(2 * std::numbers::pi * 1000 * (i + 0.5) / kSampleRate) / 8;
                input[i] = static_cast<float>(lastTone * inputLevel);
                output[i] = static_cast<float>(lastTone * outputLevel);
            }
            const float* const inputs[] = {input.data()};
            float* const outputs[] = {output.data()};
            stage.ProcessInput(inputs, kBlock);
            stage.ProcessOutput(outputs, kBlock, glideLength);
            lastEnergy = std::inner_product(output.begin(), output.end(), output.begin(), 0.0);
        }
        // With an outputLevel of 0 this is 0 / 0; such calls serve to change the stage's state,
        // and their result is ignored.
        return output.back() / lastTone / outputLevel;
    }

    YGainCompensationStage stage;
    int glideLength = kBlock;
    double lastEnergy = 0; // of the last block
};

} // namespace

TEST_F(YGainCompensationStageTest, MakesTheOutputAsLoudAsTheInput)
{
    EXPECT_NEAR(Process(0.5, 1, 2), 0.5, 1e-3);
    // The levels ask for a gain of 4, but only 1.5 seconds have passed when this ends.
    EXPECT_NEAR(Process(1, 1, 0.25f), 1, 1e-3) << "no boost in the first two seconds";
    EXPECT_NEAR(Process(2, 1, 0.25f), 4, 1e-2);
    Process(1, 1, 0);
    EXPECT_LT(Process(0.01, 1, 1e-3f), 2) << "silence stays silence, and an output may start late";
}

TEST_F(YGainCompensationStageTest, LetsThePhraseBehindAPauseStartAtItsLevel)
{
    for (int phrase = 0; phrase < 4; ++phrase) {
        // From the second phrase on, this follows the faint output at the end of the loop. Weighed
        // against the silent input, that would have pulled the gain towards 0.
        EXPECT_GT(Process(0.03, 1, 1), 0.9) << phrase;
        Process(1, 1, 1);
        Process(1, 0, 0);
        Process(0.02, 0, 1e-3f); // spectra spread an attack to the time before it
    }
}

TEST_F(YGainCompensationStageTest, KeepsItsGainInAPause)
{
    for (const float level : {4.0f, 0.25f}) {
        for (const float hiss : {0.0f, 1e-3f}) {
            stage.Setup(kSampleRate, 1, 0, kBlock, 0.4);
            Process(3, 1, level);
            // Equal levels would pull the gain to 1, away from the 0.25 or 4 it has learnt.
            Process(2, hiss, hiss); // what the effect does to it tells nothing
            EXPECT_NEAR(Process(0.01, 1, level) * level, 1, 0.1) << level << ", " << hiss;
        }
    }
    // Ten times the hiss above and still measured: the gain has to move from 4 to 0.01 / 0.04 =
    // 0.25.
    Process(6, 0.01f, 0.04f);
    EXPECT_NEAR(Process(0.1, 0.01f, 0.04f), 0.25, 0.01) << "who goes on softly makes no pause";
}

TEST_F(YGainCompensationStageTest, LeavesWhatRingsOnInAPause)
{
    Process(1, 1, 1);
    Process(0.2, 0, 1);
    for (int edit = 0; edit < 8; ++edit) { // as a knob is turned
        // The input is silent while the output sounds, so measuring these moments alone would mute
        // the ringing.
        stage.MeasureAnew();
        EXPECT_GT(Process(0.01, 0, 1), 0.75) << edit;
    }
    stage.Switch(false, true);
    Process(0.1, 0, 1);
    stage.Switch(true, true);
    EXPECT_NEAR(Process(0.2, 0, 1), 1, 0.01) << "switched on meanwhile";
}

TEST_F(YGainCompensationStageTest, LetsTheFirstAttackStartAtItsLevel)
{
    for (const int editCount : {0, 8}) {
        Process(1, 0, 0);
        for (int edit = 0; edit < editCount; ++edit) { // as a knob is turned
            stage.MeasureAnew();
            Process(0.01, 0, 0);
        }
        Process(0.02, 0, 1e-3f); // spectra spread an attack to the time before it
        Process(0.01, 1, 4);
        const double firstEnergy = lastEnergy;
        Process(1, 1, 4);
        // Left at a gain of 1, the first block would have 4 * 4 = 16 times the settled energy.
        EXPECT_LT(firstEnergy, 1.1 * lastEnergy) << editCount;
    }
}

TEST_F(YGainCompensationStageTest, LetsNotesOfAKeyboardStartAtTheirLevel)
{
    for (const float level : {4.0f, 0.25f}) {
        stage.Setup(kSampleRate, 1, 0, kBlock, 0.4);
        Process(3, 1, level);
        for (int note = 0; note < 6; ++note) {
            EXPECT_NEAR(Process(0.01, 1, level) * level, 1, 0.12) << level << ", " << note;
            Process(0.1, 1, level);
            Process(0.3, 1, 0); // the input goes on
        }
    }
}

TEST_F(YGainCompensationStageTest, LetsNoNewSoundBurstOut)
{
    Process(4, 1, 0.1f);
    stage.BeginNewSound();
    // The gain of 10 learnt from the old sound would play this one at 20 times the input.
    EXPECT_LT(Process(0.01, 1, 2), 0.6) << "and not 10";
    EXPECT_NEAR(Process(0.3, 1, 2), 0.5, 0.02);
    stage.BeginNewSound();
    Process(0.5, 1, 1);
    EXPECT_NEAR(Process(0.5, 1, 1), 1, 0.01) << "a softer one gets its level too";

    Process(4, 1, 0.1f);
    Process(0.1, 1e-3f, 1e-4f);
    stage.BeginNewSound();
    Process(0.5, 1e-3f, 1e-4f);
    Process(0.01, 1, 2);
    const double burst = lastEnergy;
    Process(1, 1, 2);
    // A gain still at 10 instead of 0.5 would give 20 * 20 = 400 times the settled energy.
    EXPECT_LT(burst, 1.5 * lastEnergy) << "nor one that comes in a pause";
}

TEST_F(YGainCompensationStageTest, WaitsForGainsThatGlideBeforeTheLatency)
{
    constexpr int kBlocks = 20;
    glideLength = kBlocks * kBlock;
    stage.Setup(kSampleRate, 1, glideLength, kBlock, 0.4);
    Process(4, 1, 0.1f);
    stage.BeginNewSound();
    // Lasts as long as one glide, 20 blocks of 10 ms, so the old level goes on after the new sound
    // is announced.
    Process(0.2, 1, 0.1f);
    double loudest = 0;
    for (int block = 1; block <= 2 * kBlocks; ++block) {
        const float level = std::lerp(0.1f, 4.0f, std::min(1.0f, static_cast<float>(block) / kBlocks));
        loudest = std::max(loudest, level * Process(0.01, 1, level));
    }
    EXPECT_LT(loudest, 1.3);
}

TEST_F(YGainCompensationStageTest, MeasuresNothingFromBeforeTheValueWasTaken)
{
    Process(1, 1, 4);
    EXPECT_NEAR(stage.TakeMeasuredGain(), 0.25, 0.01);
    for (int click = 0; click < 3; ++click) {
        Process(0.1, 1, 1); // corrected
        // A take drops what was gathered even when it returns 0: three times 0.1 seconds do not
        // add up, whereas 0.2 seconds in one go are enough below.
        EXPECT_EQ(stage.TakeMeasuredGain(), 0);
    }
    Process(0.2, 1, 1);
    EXPECT_NEAR(stage.TakeMeasuredGain(), 1, 0.01);
}

TEST_F(YGainCompensationStageTest, MeasuresAcrossPauses)
{
    EXPECT_EQ(stage.TakeMeasuredGain(), 0);
    Process(1, 1, 2);
    Process(1, 0, 0);
    Process(0.05, 0, 1e-3f);
    EXPECT_NEAR(stage.TakeMeasuredGain(), 0.5, 0.01);
    EXPECT_EQ(stage.TakeMeasuredGain(), 0) << "it measures anew";
    Process(0.5, 1, 4);
    EXPECT_NEAR(stage.TakeMeasuredGain(), 0.25, 0.01);
    Process(0.5, 0, 0);
    // Drops the moments of the tone, so that the next value rests on silence alone.
    stage.TakeMeasuredGain();
    Process(0.5, 0, 0);
    EXPECT_EQ(stage.TakeMeasuredGain(), 1) << "silence needs no correction";
}

TEST_F(YGainCompensationStageTest, FadesInOverTheFirstBlock)
{
    for (const auto& [count, fadeLength] : {std::pair(kBlock, kBlock), {8192, 1024}}) {
        stage.Setup(kSampleRate, 1, 0, count, 0.4);
        std::vector<float> sound(count, 0.5f);
        float* const channels[] = {sound.data()};
        stage.ProcessInput(channels, count);
        stage.ProcessOutput(channels, count, count);
        EXPECT_EQ(sound[0], 0);
        // Half way the gain is 0.5, hence 0.5 * 0.5 = 0.25. At the last sample of a fade over 480
        // it is about 479 / 480, which gives 0.499.
        EXPECT_NEAR(sound[fadeLength / 2], 0.25f, 1e-3);
        EXPECT_NEAR(sound[fadeLength - 1], 0.5f, 2e-3);
        EXPECT_NEAR(sound.back(), 0.5f, 2e-3);
    }
}
