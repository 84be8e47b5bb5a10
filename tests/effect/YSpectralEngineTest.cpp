#include "effect/YSpectralEngine.h"

#include "tests/effect/HarmonizerPlayer.h"

#include <gtest/gtest.h>

#include <numeric>

using enum PitchParameter::Index;

namespace {

class SpectralSound : public testing::TestWithParam<int32_t> {
protected:
    // Some modes put the notes of their keys in place of the pitch that comes in.
    double GetPitch(double input, int32_t key) const
    {
        return (GetParam() >= 5 ? 261.625565 : input) * std::exp2((key - 24) / 12.0);
    }
};

INSTANTIATE_TEST_SUITE_P(
    Modes, SpectralSound, testing::Range(HarmonizerPlayer::kFirstSpectralMode, HarmonizerPlayer::kModes));

std::vector<float> MakeSine(double frequency, double seconds, double level = 0.1)
{
    std::vector<float> samples(static_cast<size_t>(seconds * 44100));
    for (size_t i = 0; i < samples.size(); ++i) {
        const double turns = frequency * static_cast<double>(i) / 44100;
        samples[i] = static_cast<float>(level * std::sin(2 * std::numbers::pi * turns));
    }
    return samples;
}

std::vector<float> operator+(std::vector<float> a, const std::vector<float>& b)
{
    std::transform(a.begin(), a.end(), b.begin(), a.begin(), std::plus());
    return a;
}

// An open vowel.
std::vector<float> Sing(double pitch, double seconds)
{
    std::vector<float> samples(static_cast<size_t>(seconds * 44100));
    for (double frequency = pitch; frequency < 6000; frequency += pitch) {
        const double level = std::exp(-std::pow((frequency - 700) / 300, 2))
            + 0.5 * std::exp(-std::pow((frequency - 1200) / 350, 2)) + 0.03;
        samples = samples + MakeSine(frequency, seconds, 0.1 * level);
    }
    return samples;
}

double GetPower(const std::vector<float>& samples)
{
    const auto middle = samples.begin() + samples.size() / 2;
    return std::inner_product(middle, samples.end(), middle, 0.0);
}

TEST_P(SpectralSound, KeepsAddedVoicesAudibleOnHighNotes)
{
    for (const double pitch : {220.0, 440.0, 659.3}) {
        const std::vector<float> voice = Sing(pitch, 0.6);
        for (const int32_t key : {28, 31}) {
            HarmonizerPlayer player(GetParam(), {key});
            player.Get(Tune).SetFloat(0);
            player.Start();
            const double gain = 10 * std::log10(GetPower(player.Play(voice)) / GetPower(voice));
            EXPECT_NEAR(gain, 0, 6) << pitch << " Hz, key " << key;
        }
    }
}

TEST_P(SpectralSound, LeavesRumbleInaudible)
{
    HarmonizerPlayer player(GetParam(), {31});
    player.Start();
    const std::vector<float>& output = player.Play(Sing(220, 1.2) + MakeSine(14, 1.2));
    const double hum = GetPitch(220, 31) - 220 + 14; // moved along with the lowest partial
    EXPECT_LT(Measure(output, hum).level, 0.001);
}

TEST_P(SpectralSound, PlaysLowNotes)
{
    if (GetParam() >= 5) {
        return; // those follow a melody
    }
    for (const double pitch : {41.2, 55.0, 65.4, 82.4}) {
        HarmonizerPlayer player(GetParam(), {31});
        player.Start();
        const Partial found = Measure(player.Play(MakeSine(pitch, 1.5)), GetPitch(pitch, 31));
        EXPECT_NEAR(found.cents, 0, 3) << pitch;
        EXPECT_GT(found.level, 0.07) << pitch;
        EXPECT_LT(found.level, 0.12) << pitch;
    }
}

TEST_P(SpectralSound, PlaysTheHighestKeysInTuneAndAtFullLevel)
{
    for (const int32_t key : {45, 50, 55, 59}) {
        HarmonizerPlayer player(GetParam(), {key});
        player.Get(KeepFormants).SetFloat(0);
        player.Get(Tune).SetFloat(0);
        player.Start();
        const std::vector<float>& output = player.Play(Tone{440}.Make(1.2));
        for (const int32_t partial : {1, 2, 3}) {
            const Partial found = Measure(output, partial * GetPitch(440, key));
            EXPECT_NEAR(found.cents, 0, 1) << key << " " << partial;
            EXPECT_GT(found.level, 0.9 * Tone::kLevels[partial - 1]) << key << " " << partial;
        }
    }
}

} // namespace
