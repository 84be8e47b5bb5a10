#include "plugin/frame/YGainCompensationStage.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <vector>

namespace {

constexpr double kSampleRate = 48000;
constexpr int kBlock = 480;

// A tone of 1 kHz as it enters and, louder or quieter, as it leaves.
class YGainCompensationStageTest : public testing::Test {
protected:
    void SetUp() override { stage.Setup(kSampleRate, 1, 0, kBlock, 0.4); }

    // Returns the last sample's gain.
    double Process(double seconds, float gain)
    {
        std::vector<float> input(kBlock), output(kBlock);
        for (int block = 0; block < seconds * kSampleRate / kBlock; ++block) {
            for (int i = 0; i < kBlock; ++i) {
                input[i] = std::sin(2 * std::numbers::pi * 1000 * (i + 0.5) / kSampleRate) / 8;
                output[i] = input[i] * gain;
            }
            const float* const inputs[] = {input.data()};
            float* const outputs[] = {output.data()};
            stage.ProcessInput(inputs, kBlock);
            stage.ProcessOutput(outputs, kBlock);
        }
        return output.back() / input.back() / gain;
    }

    YGainCompensationStage stage;
};

} // namespace

TEST_F(YGainCompensationStageTest, MakesTheOutputAsLoudAsTheInput)
{
    EXPECT_EQ(stage.GetGain(), 0);
    Process(0.5, 2);
    EXPECT_NEAR(stage.GetGain(), 0.5, 1e-3);
    EXPECT_NEAR(Process(0.1, 2), 0.5, 1e-3);

    Process(1, 0.25f);
    EXPECT_EQ(stage.GetGain(), 1) << "no boost in the first two seconds";
    Process(2, 0.25f);
    EXPECT_NEAR(stage.GetGain(), 4, 1e-2);
    Process(1, 0);
    EXPECT_EQ(stage.GetGain(), 1) << "silence stays silence";
}

TEST_F(YGainCompensationStageTest, BearsAnOutputThatStartsLate)
{
    Process(3, 0);
    Process(0.1, 1e-3f);
    EXPECT_LT(stage.GetGain(), 2);
}

TEST_F(YGainCompensationStageTest, FadesInOverTheFirstBlock)
{
    std::vector<float> sound(kBlock, 0.5f);
    float* const channels[] = {sound.data()};
    stage.ProcessInput(channels, kBlock);
    stage.ProcessOutput(channels, kBlock);
    EXPECT_EQ(sound[0], 0);
    EXPECT_NEAR(sound[kBlock / 2], 0.25f, 1e-3);
    EXPECT_NEAR(sound.back(), 0.5f, 2e-3);
}
