/*
 * Plays synthetic sounds through the spectral modes and measures what comes out. MakeSine, Sing
 * and Bow make the input, GetPitch tells where a key should put it, and Measure reads level and
 * tuning there, while GetPower and GetDifference compare whole sounds. The SpectralSound tests run
 * for each spectral mode, the rest choose their own. Tests of single settings compare two runs
 * that differ in one thing, so the order of Start, SwitchKey, OnParametersChanged and Play in them
 * is part of what is tested.
 */
#include "effect/YSpectralEngine.h"

#include "tests/effect/HarmonizerPlayer.h"

#include <gtest/gtest.h>

#include <functional>
#include <numeric>

using enum PitchParameter::Index;

namespace {

class SpectralSound : public testing::TestWithParam<int32_t> {
protected:
    // Some modes put the notes of their keys in place of the pitch that comes in.
    double GetPitch(double input, int32_t key) const
    {
        // Key 24 is the unshifted one, and 261.625565 Hz is its note, middle C. With 440 Hz coming
        // in, key 31 gives 659.3 Hz in modes 2 to 4, and 392 Hz in modes 5 and 6 whatever comes
        // in.
        return (GetParam() >= 5 ? 261.625565 : input) * std::exp2((key - 24) / 12.0);
    }
};

// Range leaves out its end, so the last mode tested is kModes - 1.
INSTANTIATE_TEST_SUITE_P(
    Modes, SpectralSound, testing::Range(HarmonizerPlayer::kFirstSpectralMode, HarmonizerPlayer::kModes));

std::vector<float> MakeSine(double frequency, double seconds, double level = 0.1)
{
    // Made for 44100 Hz, so it fits only players that run at that rate.
    std::vector<float> samples(static_cast<size_t>(seconds * 44100));
    for (size_t i = 0; i < samples.size(); ++i) {
        const double turns = frequency * static_cast<double>(i) / 44100;
        samples[i] = static_cast<float>(level * std::sin(2 * std::numbers::pi * turns));
    }
    return samples;
}

std::vector<float> operator+(std::vector<float> a, const std::vector<float>& b)
{
    // Goes by the length of the first sound, so the second must be at least as long.
    std::transform(a.begin(), a.end(), b.begin(), a.begin(), std::plus());
    return a;
}

// An open vowel.
std::vector<float> Sing(double pitch, double seconds)
{
    std::vector<float> samples(static_cast<size_t>(seconds * 44100));
    for (double frequency = pitch; frequency < 6000; frequency += pitch) {
        // Two formants, at 700 and 1200 Hz, over a floor of 0.03 that keeps the high partials from
        // vanishing. At a pitch of 440 Hz, the second partial gets 0.70 + 0.22 + 0.03 = 0.95 and
        // the third 0.01 + 0.44 + 0.03 = 0.49.
        const double level = std::exp(-std::pow((frequency - 700) / 300, 2))
            + 0.5 * std::exp(-std::pow((frequency - 1200) / 350, 2)) + 0.03;
        samples = samples + MakeSine(frequency, seconds, 0.1 * level);
    }
    return samples;
}

// A string: each partial is softer than the one below it.
std::vector<float> Bow(double pitch, double seconds)
{
    std::vector<float> samples(static_cast<size_t>(seconds * 44100));
    for (int partial = 1; partial * pitch < 6000; ++partial) {
        // Phases that grow with the square of the partial's number keep the peaks of the partials
        // from piling up at one moment.
        const double phase = partial * partial;
        for (size_t i = 0; i < samples.size(); ++i) {
            const double turns = partial * pitch * static_cast<double>(i) / 44100;
            samples[i] += static_cast<float>(0.1 / partial * std::sin(2 * std::numbers::pi * turns + phase));
        }
    }
    return samples;
}

double GetPower(const std::vector<float>& samples)
{
    // The first half is left out, as it holds the latency and the onset. The result is a sum and
    // not a mean, so it compares only sounds of equal length, unless it is divided by half their
    // size.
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
            // In decibels of power, so the 6 allowed are a factor of four either way.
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
    // If the rumble moved by as many hertz as the lowest partial, the 14 Hz would become about 124
    // Hz in modes 2 to 4 and 186 Hz in modes 5 and 6, where they can be heard.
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
        // A lone sine comes in at a level of 0.1, so the limits below leave room for some loss but
        // not for a second voice on top of it.
        const Partial found = Measure(player.Play(MakeSine(pitch, 1.5)), GetPitch(pitch, 31));
        EXPECT_NEAR(found.cents, 0, 3) << pitch;
        EXPECT_GT(found.level, 0.07) << pitch;
        EXPECT_LT(found.level, 0.12) << pitch;
    }
}

// Below these, the frames can't tell the partials apart, and some of them go to other pitches.
TEST_P(SpectralSound, PlaysNotesAsLowAsItsHelpSays)
{
    // One entry for each spectral mode, in their order. Another mode needs another entry, or the
    // index runs past the end. Mode 2 has half the latency of mode 3 and reaches only half as low.
    constexpr double kLowest[] = {123.5, 61.7, 61.7, 140, 70};
    const double lowest = kLowest[GetParam() - HarmonizerPlayer::kFirstSpectralMode];
    for (const double sampleRate : {44100, 48000}) {
        HarmonizerPlayer player(GetParam(), {36});
        player.Get(Tune).SetFloat(1);
        player.Start(sampleRate);
        const std::vector<float>& output = player.Play(Tone{lowest, sampleRate}.Make(1.2));
        double power = 0;
        for (const int32_t partial : {1, 2, 3, 4, 5, 6}) {
            const double frequency = partial * GetPitch(lowest, 36);
            // A sine of level a has a mean power of a * a / 2. The sum of six partials is set
            // against the mean power of the whole output, so whatever went to other pitches counts
            // as missing.
            power += std::pow(Measure(output, frequency, sampleRate).level, 2) / 2;
        }
        EXPECT_GT(power, 0.8 * GetPower(output) / (static_cast<double>(output.size()) / 2)) << sampleRate;
    }
}

// Where the highest keys put it, the timbre of a low string has little left.
TEST_P(SpectralSound, KeepsHighVoicesOfLowNotesSoft)
{
    if (GetParam() >= 5) {
        return;
    }
    for (const double pitch : {55.0, 82.4, 98.0, 110.0}) {
        // Key 55 lies 31 semitones up, about six times the pitch, which takes a string of 55 Hz to
        // 330 Hz.
        HarmonizerPlayer player(GetParam(), {55});
        player.Start();
        const std::vector<float> string = Bow(pitch, 0.6);
        EXPECT_LT(10 * std::log10(GetPower(player.Play(string)) / GetPower(string)), -7) << pitch;
    }
}

// Whichever bin their peaks fall into, and though a file has some noise.
TEST_P(SpectralSound, PlaysNeighbouringLowNotesAlike)
{
    const auto getLevel = [](double pitch) {
        HarmonizerPlayer player(GetParam(), {48});
        player.Start();
        std::vector<float> note = MakeSine(pitch, 0.6);
        for (float& sample : note) {
            // Rounds to steps of 2^-15, as samples of 16 bits have them.
            sample = std::round(sample * 0x1p15f) * 0x1p-15f;
        }
        return 10 * std::log10(GetPower(player.Play(note)));
    };
    EXPECT_NEAR(getLevel(51), getLevel(58), 4);
}

TEST_P(SpectralSound, PlaysLowStringsWithoutNoise)
{
    if (GetParam() >= 5) {
        return;
    }
    const double lowest = GetParam() == 2 ? 110 : 55; // whose partials the frames can tell apart
    // Each row has the pitch of the string, the key, and the share of the power that must lie in
    // the right partials. The last string is lower than the frames can fully resolve, so less is
    // asked of it.
    for (const auto& [string, key, wanted] :
        {std::tuple(lowest, 19, 0.95), {lowest, 28, 0.95}, {lowest, 36, 0.95}, {0.75 * lowest, 12, 0.8}}) {
        HarmonizerPlayer player(GetParam(), {key});
        player.Start();
        const std::vector<float>& output = player.Play(Bow(string, 1.2));
        double power = 0;
        for (double pitch = GetPitch(string, key), partial = pitch; partial < 7000; partial += pitch) {
            power += std::pow(Measure(output, partial).level, 2) / 2;
        }
        // GetPower adds up the second half only, hence half the size.
        const double samples = static_cast<double>(output.size()) / 2;
        EXPECT_GT(power, wanted * GetPower(output) / samples) << key;
    }
}

TEST_P(SpectralSound, PlaysTheHighestKeysInTuneAndAtFullLevel)
{
    for (const int32_t key : {45, 50, 55, 59}) {
        HarmonizerPlayer player(GetParam(), {key});
        // With formants kept, the partials would take on the timbre of their new places. Without,
        // they must keep the levels of the input. Key 59 puts the first at about 3322 Hz and the
        // third near 10 kHz.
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

// Plays different sounds on the left and on the right.
std::array<std::vector<float>, 2> PlayStereo(
    HarmonizerPlayer& player, std::array<std::vector<float>, 2> sound, int32_t blockSize)
{
    const int32_t count = static_cast<int32_t>(sound[0].size());
    for (int32_t start = 0; start < count; start += blockSize) {
        // Input and output are the same buffers, so the effect works in place on the copies taken
        // by value, and these are returned. Both sides must have the same length.
        float* const channels[] = {&sound[0][start], &sound[1][start]};
        player.effect.Process(nullptr, channels, channels, std::min(blockSize, count - start));
    }
    return sound;
}

// A voice in the middle glides across an instrument on the left, and then rests below it.
TEST_P(SpectralSound, KeepsAnInstrumentOnItsSideOfAMix)
{
    constexpr double kSeconds = 1.1;
    std::vector<float> voice = MakeSine(440, kSeconds) + MakeSine(880, kSeconds, 0.06);
    double turns = 0;
    for (size_t i = 4000; i < 24000; ++i) {
        // Adds up the turns sample by sample, so the phase stays continuous while the frequency
        // climbs 1 Hz every 20 samples, from 800 to 1800. It passes a guitar at 1250 Hz at sample
        // 13000.
        turns += (800 + static_cast<double>(i - 4000) / 20) / 44100;
        voice[i] = static_cast<float>(0.15 * std::sin(2 * std::numbers::pi * turns));
    }
    const auto play = [&](double guitar, double keepPhase, int32_t blockSize, bool hasEnvelope = false) {
        HarmonizerPlayer player(GetParam(), {28});
        player.Get(KeepPhase).SetFloat(keepPhase);
        player.Get(KeepFormants).SetFloat(0);
        // At full sustain, an envelope leaves the balance of the sides as it is.
        player.effect.GetADSR().sustain = 1;
        player.effect.GetADSREnabled() = hasEnvelope;
        player.Start(44100, 2);
        // The guitar is twice as loud on the left, which is 20 * log10(2), or about 6 dB.
        const auto output = PlayStereo(player,
            {voice + MakeSine(guitar, kSeconds, 0.05), voice + MakeSine(guitar, kSeconds, 0.025)}, blockSize);
        // The instrument moves by the same ratio as the voice at 440 Hz, also in the modes that
        // choose the voice's note themselves.
        const double pitch = guitar * GetPitch(440, 28) / 440;
        return 20 * std::log10(Measure(output[0], pitch).level / Measure(output[1], pitch).level);
    };
    EXPECT_NEAR(play(1250, 1, 64), 6, 0.2);
    EXPECT_NEAR(play(1250, 1, 1024), 6, 0.2);
    EXPECT_NEAR(play(1250, 1, 300, true), 6, 0.2);

    // Without it, how far off a single instrument is depends on chance.
    const auto getError = [&](double keepPhase) {
        double sum = 0;
        for (double guitar = 1100; guitar < 1500; guitar += 25) {
            // The mean over 16 guitars, from 1100 to 1475 Hz, since a single one may be right by
            // luck.
            sum += std::abs(play(guitar, keepPhase, 300) - 6) / 16;
        }
        return sum;
    };
    const double apart = getError(0), between = getError(0.5);
    EXPECT_GT(apart, 2);
    EXPECT_GT(between, 0.5);
    EXPECT_LT(between, 0.8 * apart);
}

// Wherever it lies between two spectra, with linked channels and without.
TEST_P(SpectralSound, PlaysAShortNoteOnce)
{
    // The odd 43 samples place each note a little later against any grid that divides 8192, so the
    // notes fall on different points between two spectra.
    constexpr int32_t kNote = 100, kStep = 8192 + 43;
    const std::vector<float> tone = Tone{220}.Make(3);
    for (const double width : {0, 3}) {
        HarmonizerPlayer player(GetParam(), {});
        player.Get(Width).SetFloat(width);
        player.Start(44100, 2);
        std::vector<double> powers;
        for (auto start = tone.begin(); tone.end() - start >= kStep; start += kStep) {
            const auto end = start + kNote;
            double power = 0;
            for (const bool on : {true, false}) {
                player.SwitchKey(31, on);
                // The note comes in blocks of 10 samples, and the rest of the step in a single
                // block. Round brackets matter here: with braces, these would be vectors of two
                // iterators.
                player.Play(on ? std::vector(start, end) : std::vector(end, start + kStep), on ? 10 : kStep);
                for (const std::vector<float>& output : player.outputs) {
                    // Adds up both channels over the whole step, rest included, because the
                    // latency brings the note out after its key has gone off.
                    power += std::inner_product(output.begin(), output.end(), output.begin(), 0.0);
                }
            }
            powers.push_back(power);
        }
        // The first one lies at the start of the sound.
        const auto [lowest, highest] = std::minmax_element(powers.begin() + 1, powers.end());
        // A note that was lost or played twice would lie far outside these ten percent.
        EXPECT_GT(*lowest, 0.9 * *highest) << width;
    }
}

// The levels of the first partials of a vowel at 440 Hz.
std::vector<double> SingThrough(
    int32_t key, std::initializer_list<std::pair<PitchParameter::Index, double>> values)
{
    HarmonizerPlayer player(3, {key});
    for (const auto& [index, value] : values) {
        player.Get(index).SetFloat(value);
    }
    player.Start();
    const std::vector<float>& output = player.Play(Sing(440, 1.2));
    std::vector<double> levels;
    // Partials count from 1 and the result from 0, so index 2 holds the third partial.
    for (int32_t partial = 1; partial <= 4; ++partial) {
        levels.push_back(Measure(output, partial * 440 * std::exp2((key - 24) / 12.0)).level);
    }
    return levels;
}

TEST(SpectralTimbre, MovesWithFormantShiftAndSharpness)
{
    const std::vector<double> vowel = SingThrough(24, {});
    // The third partial lies above the vowel's main formant.
    EXPECT_GT(SingThrough(24, {{FormantShift, 5}})[2], 1.3 * vowel[2]);
    // Five semitones down, the formants at 700 and 1200 Hz move to about 524 and 899 Hz, further
    // away from this partial at 1320 Hz.
    EXPECT_LT(SingThrough(24, {{FormantShift, -5}})[2], 0.7 * vowel[2]);

    const std::vector<double> sharp = SingThrough(24, {{Sharpness, 0.5}});
    const std::vector<double> blunt = SingThrough(24, {{Sharpness, -0.5}});
    // Sharpness should widen the gap between loud and soft partials, here the second at 880 Hz and
    // the fourth at 1760 Hz. Ratios leave out any change of the overall level.
    EXPECT_LT(sharp[3] / sharp[1], 0.7 * vowel[3] / vowel[1]);
    EXPECT_GT(blunt[3] / blunt[1], 1.4 * vowel[3] / vowel[1]);
}

TEST(SpectralTimbre, StaysAsFarAsFormantsAreKept)
{
    // A fifth up, the second partial leaves the main formant.
    const double moved = SingThrough(31, {{KeepFormants, 0}})[1];
    const double half = SingThrough(31, {{KeepFormants, 0.5}})[1];
    // Leaves KeepFormants at its default, which must therefore keep more than the half above.
    const double kept = SingThrough(31, {})[1];
    EXPECT_LT(half, 0.9 * moved);
    EXPECT_LT(kept, 0.9 * half);
}

// Or the noise around it would be heard.
TEST(SpectralTimbre, RaisesNoPartialByMoreThanTwelveDecibels)
{
    // At 1760 Hz the vowel gives this partial 0.07. An octave down it lands at 880 Hz, where the
    // vowel has 0.95, nearly 14 times as much. Twelve decibels are a factor of 3.98, so the lift
    // has to stop there.
    const double weak = SingThrough(24, {})[3];
    const double inTheFormant = SingThrough(12, {})[3];
    EXPECT_GT(inTheFormant, 3 * weak);
    EXPECT_LT(inTheFormant, 4.1 * weak);
}

TEST(SpectralQuality, RisesWithTheOverlap)
{
    for (const auto& [mode, pitch] : {std::pair(4, 300.0), {6, 261.625565}}) {
        HarmonizerPlayer player(mode, {28});
        player.Get(Tune).SetFloat(1);
        player.Start();
        const std::vector<float>& output = player.Play(MakeSine(300, 1.2));
        const double beside =
            pitch * std::exp2(4 / 12.0) + 44100.0 / 512; // where plain overlap leaves a tone
        // In mode 4 the tone goes to 378 Hz, and this looks 86 Hz above it, at 464 Hz. The limit
        // lies 80 dB below the input.
        EXPECT_LT(Measure(output, beside).level, 1e-5) << mode;
    }
}

// From `start` on, the largest difference between two sounds of which the first is as much later.
float GetDifference(
    const std::vector<float>& late, const std::vector<float>& sound, size_t delay = 0, size_t start = 10000)
{
    float difference = 0;
    // Start must not be less than the delay, or the index below would wrap around. A sound no
    // longer than start yields 0, which looks like a perfect match, so the inputs have to be long
    // enough.
    for (size_t i = start; i < late.size(); ++i) {
        difference = std::max(difference, std::abs(late[i] - sound[i - delay]));
    }
    return difference;
}

// At the highest rates, only some of the samples go through the frames.
TEST(SpectralRates, LeaveStereoSoundAsItIs)
{
    constexpr double kRate = 768000;
    // A different tone on each side, so that mixed or swapped channels would show.
    const std::array<std::vector<float>, 2> sound = {
        Tone{330, kRate}.Make(0.15), Tone{500, kRate}.Make(0.15)};
    // Neither size is a power of two, so blocks end in the midst of frames.
    for (const int32_t blockSize : {7, 3000}) {
        HarmonizerPlayer player(3);
        player.Start(kRate, 2);
        const auto output = PlayStereo(player, sound, blockSize);
        const auto latency = static_cast<size_t>(player.effect.GetLatency());
        for (const size_t channel : {0, 1}) {
            EXPECT_LT(GetDifference(output[channel], sound[channel], latency, 2 * latency), 1e-3f)
                << blockSize;
        }
    }
}

// An unshifted voice is the sound itself. If it kept the phases of a shift that has ended, it and what else
// is heard would cancel each other out.
TEST(SpectralPhases, ReturnWhenTheShiftEnds)
{
    using Change = void (*)(HarmonizerPlayer&, bool);
    // As a number, the flag is 1 or 0, so the shift is three semitones while it lasts and none
    // once it ends.
    const Change bend = [](HarmonizerPlayer& player, bool begins) { player.Get(Pitch).SetFloat(begins * 3); };
    const Change widen = [](HarmonizerPlayer& player, bool begins) { player.Get(Width).SetFloat(begins); };
    const Change refine = [](HarmonizerPlayer& player, bool begins) {
        player.Get(Mode).asEnum.value = begins ? 4 : 3;
    };
    const std::vector<float> input = Tone{330}.Make(0.5);
    // The change of mode goes back to 3, so it is tried only with a player that begins there.
    for (const auto& [mode, name, change] : {std::tuple(2, "pitch", bend), {3, "pitch", bend},
             {4, "pitch", bend}, {3, "width", widen}, {3, "mode", refine}}) {
        HarmonizerPlayer player(mode);
        player.Start(44100, 2);
        player.Play(input);
        for (const bool begins : {true, false}) {
            change(player, begins);
            player.effect.OnParametersChanged();
            player.Play(input);
        }
        const auto latency = static_cast<size_t>(player.effect.GetLatency());
        // The comparison skips the first 10000 samples, in which the end of the shift may still be
        // heard.
        EXPECT_LT(GetDifference(player.Play(input), input, latency), 0.01f) << mode << " " << name;
    }
}

TEST(SpectralPhases, BeginWithTheSoundWhenAKeyGoesOn)
{
    const std::vector<float> input = Tone{333}.Make(0.5);
    HarmonizerPlayer player(3);
    player.Start();
    player.Play(input);
    player.SwitchKey(24, false);
    // Another tone passes while the key is off. Phases left from before, or taken from this tone,
    // would not fit the sound that follows.
    player.Play(Tone{277}.Make(0.3));
    player.SwitchKey(24, true);
    // 2048 is the latency of mode 3. Counting starts at sample 6000, earlier than elsewhere, to
    // show that the voice doesn't drift into place slowly.
    EXPECT_LT(GetDifference(player.Play(input), input, 2048, 6000), 0.01f) << "at once";
}

// Shifted voices go on from the phases that they had at another pitch.
TEST(SpectralReset, LetsThePhasesStartAnew)
{
    HarmonizerPlayer player(3), fresh(3);
    const std::vector<float> input = Tone{330}.Make(0.5);
    player.Start();
    fresh.Start();
    fresh.Get(Pitch).SetFloat(4);
    fresh.effect.OnParametersChanged();
    // Only this player comes to 4 by way of 3. The other has been at 4 from the beginning, and
    // both hear the same input.
    for (const double pitch : {3.0, 4.0}) {
        player.Get(Pitch).SetFloat(pitch);
        player.effect.OnParametersChanged();
        player.Play(input);
        fresh.Play(input);
    }
    // Shows that the histories do make a difference, without which the check after the reset would
    // mean nothing.
    EXPECT_GT(GetDifference(player.Play(input), fresh.Play(input)), 0.1f);
    player.effect.OnResetClick();
    fresh.effect.OnResetClick();
    EXPECT_LT(GetDifference(player.Play(input), fresh.Play(input)), 0.01f);
}

// It would burst out with other settings.
TEST(SpectralReset, LetsNoShortNoteWait)
{
    const std::vector<float> input = Tone{330}.Make(0.2);
    const std::pair<const char*, std::function<void(HarmonizerPlayer&)>> changes[] = {
        {"reset", [](HarmonizerPlayer& player) { player.effect.OnResetClick(); }},
        {"load",
            [](HarmonizerPlayer& player) {
                YXMLItem state("state");
                player.effect.SaveSettings(state);
                player.effect.LoadSettings(state);
            }},
        {"mode",
            [](HarmonizerPlayer& player) {
                player.Get(Mode).asEnum.value = 4;
                player.effect.OnParametersChanged();
            }},
        {"width",
            [&](HarmonizerPlayer& player) {
                // Here the sound goes on before the change, so the note is long over, and the new
                // width must not bring it back.
                player.Play(input);
                player.Get(Width).SetFloat(3);
                player.effect.OnParametersChanged();
            }},
    };
    for (const auto& [name, change] : changes) {
        std::vector<float> outputs[2];
        for (const bool isPlayed : {false, true}) {
            HarmonizerPlayer player(3);
            player.Start(44100, 2);
            player.Play(input);
            player.SwitchKey(31, isPlayed);
            // Just 20 samples, so in one of the two runs the note is on and off again before the
            // change comes.
            player.Play(std::vector<float>(input.begin(), input.begin() + 20));
            player.SwitchKey(31, false);
            change(player);
            outputs[isPlayed] = player.Play(input);
        }
        // Compared from the first sample and without tolerance: both runs must be identical, as if
        // the key had not been touched.
        EXPECT_EQ(GetDifference(outputs[0], outputs[1], 0, 0), 0) << name;
    }
}

TEST(SpectralKeys, SoundOnceABlockHasHadThem)
{
    const std::vector<float> input = Tone{330}.Make(0.2);
    const std::vector<float> some(input.begin(), input.begin() + 40); // of the way to the next spectrum
    // Each case plays with and without the key, and isHeard says whether the difference must still
    // be found in the sound that comes after the key has gone off.
    const struct {
        const char* name;
        bool isHeard;
        std::function<void(HarmonizerPlayer& player, bool isOn)> play;
    } cases[] = {
        {"with a new mode", true,
            [&](HarmonizerPlayer& player, bool isOn) {
                player.Get(Mode).asEnum.value = 4;
                player.SwitchKey(31, isOn);
                player.Play(some);
            }},
        {"again, before the next spectrum", true,
            [&](HarmonizerPlayer& player, bool isOn) {
                player.SwitchKey(31, true);
                player.Play(input);
                player.SwitchKey(31, false);
                player.Play(some);
                // The key has sounded and rested in both runs. Only one of them takes it up again,
                // for 40 samples, and that short note must not get lost.
                player.SwitchKey(31, isOn);
                player.Play(some);
            }},
        {"between two blocks", false,
            [](HarmonizerPlayer& player, bool isOn) { player.SwitchKey(31, isOn); }},
    };
    for (const auto& [name, isHeard, play] : cases) {
        std::vector<float> outputs[2];
        for (const bool isOn : {false, true}) {
            HarmonizerPlayer player(3);
            player.Start(44100, 2);
            player.Play(input);
            play(player, isOn);
            // Off in both runs, so that a difference can only stem from what came before.
            player.SwitchKey(31, false);
            outputs[isOn] = player.Play(input);
        }
        EXPECT_EQ(GetDifference(outputs[0], outputs[1], 0, 0) > 0.01, isHeard) << name;
    }
}

} // namespace
