/*
 * Plays tones, noise, silence and damaged samples through the whole effect and checks pitch,
 * level, timing, smoothness and memory use of the result. The parameterized tests run once for
 * each of the seven modes and loosen or move their expectations by mode, while the later suites
 * pick the modes that they are about. A test sets up a player, starts it and plays; parameter
 * values written after that are followed by OnParametersChanged before the next sound. Many checks
 * rest on exact sample counts, so changing a tone length, block size or rate means working out the
 * numbers again.
 */
#include "tests/effect/HarmonizerPlayer.h"

#include "tests/AllocationCounter.h"

#include <gtest/gtest.h>

#include <random>

using enum PitchParameter::Index;

namespace {

class HarmonizerSound : public testing::TestWithParam<int32_t> {
protected:
    // Modes 2 to 6 count as spectral and get other tolerances than modes 0 and 1.
    bool IsSpectral() const { return GetParam() >= HarmonizerPlayer::kFirstSpectralMode; }
    // In modes 5 and 6 a key stands for a note, whatever the input's pitch. In the others it
    // stands for an interval from the input.
    bool TracksPitch() const { return GetParam() >= 5; }
};

INSTANTIATE_TEST_SUITE_P(Modes, HarmonizerSound, testing::Range(0, HarmonizerPlayer::kModes));

// Key 24 is the unshifted one and a key is a semitone. In modes 0 to 4, key 31 turns 440 Hz into
// 440 * 2^(7/12), about 659.3 Hz; in modes 5 and 6 it lands on about 392 Hz, seven semitones above
// 261.6 Hz. The first three partials are measured one by one, so a voice with the right pitch but
// lost overtones fails too.
TEST_P(HarmonizerSound, PlaysEachVoiceAtItsInterval)
{
    constexpr double kPitch = 440; // whole periods in half a grain
    for (const int32_t key : {12, 24, 31}) {
        SCOPED_TRACE(key);
        HarmonizerPlayer player(GetParam(), {key});
        player.Get(KeepFormants).SetFloat(0);
        player.Get(Tune).SetFloat(0); // an A stays an A, only the octave is that of the key
        player.Start();
        const std::vector<float>& output = player.Play(Tone{kPitch}.Make(1.2));

        const double unshifted = TracksPitch() ? 261.625565 : kPitch;
        const double pitch = unshifted * std::exp2((key - 24) / 12.0);
        for (const int32_t partial : {1, 2, 3}) {
            const Partial found = Measure(output, partial * pitch);
            EXPECT_NEAR(found.cents, 0, IsSpectral() ? 3 : 5) << partial;
            const double wanted = Tone::kLevels[partial - 1];
            EXPECT_GT(found.level, 0.7 * wanted) << partial;
            EXPECT_LT(found.level, 1.1 * wanted) << partial;
        }
    }
}

// Upsampling brings the highest ones. Partials of low notes lie close together.
TEST_P(HarmonizerSound, SoundsAlikeAtAnyRate)
{
    const double pitch = GetParam() == 2 || GetParam() == 5 ? 220 : 110;
    const auto play = [&](double sampleRate) {
        HarmonizerPlayer player(GetParam(), {31});
        player.Get(Tune).SetFloat(0);
        player.Start(sampleRate);
        // 0.9 seconds leave Measure its 0.52 seconds at the end, well after the onset.
        const std::vector<float>& output = player.Play(Tone{pitch, sampleRate}.Make(0.9));
        std::vector<Partial> found;
        for (const int32_t partial : {1, 2, 3}) {
            const double unshifted = TracksPitch() ? 261.625565 : pitch;
            found.push_back(Measure(output, partial * unshifted * std::exp2(7 / 12.0), sampleRate));
        }
        return found;
    };
    // The result at 48000 Hz is the yardstick, so this compares rates with one another and says
    // nothing about absolute pitch or level.
    const std::vector<Partial> usual = play(48000);
    for (const double sampleRate : {192000.0, 768000.0}) {
        const std::vector<Partial> found = play(sampleRate);
        for (size_t i = 0; i < usual.size(); ++i) {
            EXPECT_NEAR(found[i].cents, usual[i].cents, 2) << i << " at " << sampleRate;
            EXPECT_NEAR(found[i].level / usual[i].level, 1, 0.3) << i << " at " << sampleRate;
        }
    }
}

TEST_P(HarmonizerSound, DelaysTheDrySignalByTheReportedLatency)
{
    HarmonizerPlayer player(GetParam());
    player.Get(DryWet).SetFloat(0);
    player.Start(48000, 2);
    // Made for 44100 Hz but played at 48000 Hz. That does no harm, since the output is compared
    // with the same samples and not with a frequency.
    const std::vector<float> input = Tone{300}.Make(0.3);
    player.Play(input, 64);

    const size_t latency = static_cast<size_t>(player.effect.GetLatency());
    for (const std::vector<float>& output : player.outputs) {
        float difference = 0;
        // Starts at the latency, as an earlier sample has no input to be compared with and the
        // index would wrap below zero.
        for (size_t i = latency; i < input.size(); ++i) {
            difference = std::max(difference, std::abs(output[i] - input[i - latency]));
        }
        EXPECT_LT(difference, 5e-4f);
    }
}

TEST_P(HarmonizerSound, LeavesSilenceSilent)
{
    HarmonizerPlayer player(GetParam(), {24, 28, 31});
    player.Start(44100, 2);
    EXPECT_LT(FindPeak(player.Play(std::vector<float>(20000))), 1e-9f);
}

TEST_P(HarmonizerSound, EndsWithinItsTail)
{
    for (const auto& [grainSize, sampleRate] : {std::pair(0.05, 44100), {0.3, 44100}, {0.05, 192000}}) {
        HarmonizerPlayer player(GetParam(), {12, 24, 31});
        player.Get(GrainSize).SetFloat(grainSize);
        // Three keys make the last voice begin two steps of 0.1 seconds late, which the reported
        // tail has to cover as well.
        player.Get(Strumming).SetFloat(0.1);
        player.Start(sampleRate);
        player.Play(Tone{110}.Make(1.3));
        // Plays silence for exactly the latency and the tail. Whatever still sounds in the block
        // after it came later than reported.
        player.Play(std::vector<float>(player.effect.GetLatency() + player.effect.GetTailSize()));
        EXPECT_LT(FindPeak(player.Play(std::vector<float>(100000))), 1e-6f) << grainSize;
    }
}

// Plucks that begin at different places of a frame.
TEST_P(HarmonizerSound, AddsNoBurstToAnAttackAfterSilence)
{
    // Noise that decays by a factor of e every 700 samples begins abruptly at samples 8000, 20100
    // and 32450, each time after silence.
    std::vector<float> input;
    std::minstd_rand random;
    for (const size_t silence : {8000, 8100, 8350}) {
        input.resize(input.size() + silence);
        for (int32_t i = 0; i < 4000; ++i) {
            const double noise = static_cast<double>(random()) / std::minstd_rand::max() - 0.5;
            input.push_back(static_cast<float>(noise * std::exp(-i / 700.0)));
        }
    }
    // Gives a delayed last pluck room to come out before the peak is taken.
    input.resize(input.size() + 4096);
    for (const int32_t key : {12, 24, 31}) {
        HarmonizerPlayer player(GetParam(), {key});
        player.Start();
        EXPECT_LT(FindPeak(player.Play(input)), 2 * FindPeak(input)) << key;
    }
}

TEST_P(HarmonizerSound, DoesNotDependOnTheBlockSize)
{
    const std::vector<float> input = Tone{250}.Make(0.2);
    std::vector<float> outputs[2];
    for (const int32_t blockSize : {1, 3000}) {
        HarmonizerPlayer player(GetParam(), {20, 31});
        player.Start(44100, 2);
        // Blocks of one sample go to index 1 and blocks of 3000 to index 0. The assignment copies,
        // as the player ends with this loop.
        outputs[blockSize == 1] = player.Play(input, blockSize);
    }
    for (size_t i = 0; i < input.size(); ++i) {
        ASSERT_NEAR(outputs[0][i], outputs[1][i], 1e-4f) << i;
    }
}

// Or a song would not sound the same each time that it is exported.
TEST_P(HarmonizerSound, StartsAnewWhenItIsPreparedAgain)
{
    HarmonizerPlayer player(GetParam(), {20, 31});
    player.Start();
    // A copy, since the next Play overwrites the channel that it returns.
    const std::vector<float> first = player.Play(Tone{250}.Make(0.3));
    player.Play(Tone{330}.Make(0.25));
    player.Start();
    // Exact equality: any grain position, phase or filter state left over from the 330 Hz tone
    // would show in some sample.
    EXPECT_EQ(player.Play(Tone{250}.Make(0.3)), first);
}

TEST_P(HarmonizerSound, BringsNoOldSoundBackWithAKeyOrAMode)
{
    HarmonizerPlayer player(GetParam(), {24, 31});
    player.Get(Strumming).SetFloat(0.03);
    player.Start();
    const std::vector<float> tone = Tone{250}.Make(0.3), silence(30000);
    const auto switchKey = [&](bool on) { player.SwitchKey(31, on); };
    const auto choose = [&](int32_t mode) {
        player.Get(Mode).asEnum.value = mode;
        player.effect.OnParametersChanged();
    };

    player.Play(tone);
    // The key goes off while the tone runs on, and comes back after 30000 samples of silence. A
    // voice that had kept its old sound while it was off would now play it.
    switchKey(false);
    player.Play(tone);
    player.Play(silence);
    switchKey(true);
    EXPECT_LT(FindPeak(player.Play(silence)), 1e-6f);

    for (const int32_t other : {0, 1, 3}) {
        player.Play(tone);
        choose(other);
        player.Play(silence);
        choose(GetParam());
        // If the other mode is the tested one, nothing was switched and there is nothing to check.
        // Otherwise the mode was left right after a tone, and its buffers must not sound when it
        // returns.
        if (other != GetParam()) {
            EXPECT_LT(FindPeak(player.Play(silence)), 1e-6f) << other;
        }
    }
}

// A NaN, an infinity and a huge value hit sound that is otherwise normal. FindPeak reports
// infinity for an output that is not finite, so the limit of 10 also rules out that they get
// through. The clean tone afterwards has to be heard again, which shows that the state has not
// stayed damaged or muted.
TEST_P(HarmonizerSound, RecoversFromDamagedInput)
{
    HarmonizerPlayer player(GetParam(), {24, 31});
    player.Start();
    std::vector<float> damaged = Tone{440}.Make(0.1);
    damaged[500] = NAN;
    damaged[1500] = INFINITY;
    damaged[2500] = -1e30f;
    EXPECT_LT(FindPeak(player.Play(damaged)), 10);
    const float peak = FindPeak(player.Play(Tone{440}.Make(0.1)));
    EXPECT_GT(peak, 0.1f);
    EXPECT_LT(peak, 10);
}

// Every parameter jumps and ramps between its ends while keys go on and off.
TEST_P(HarmonizerSound, StaysBoundedWhateverChanges)
{
    // The seed depends on the mode alone, so a failure can be repeated.
    std::minstd_rand random(static_cast<uint32_t>(GetParam()) + 1);
    const auto draw = [&](int32_t count) {
        return static_cast<int32_t>(random() / 16 % static_cast<uint32_t>(count));
    };
    for (const double sampleRate : {22050.0, 44100.0, 192000.0}) {
        SCOPED_TRACE(sampleRate);
        HarmonizerPlayer player(GetParam());
        player.Start(sampleRate, 2);
        player.effect.GetADSREnabled() = true;
        player.effect.OnEnvelopeEnabledChange();
        std::vector<float> input = Tone{330, sampleRate}.Make(0.04);
        for (float& sample : input) {
            // Adds 0 to 0.3996 at random to each sample, which gives the tone noise and a constant
            // offset.
            sample += static_cast<float>(draw(1000)) / 2500;
        }
        for (int32_t change = 0; change < 60; ++change) {
            YParameterDescriptor& descriptor =
                player.effect.info.descriptors[1 + draw(PitchParameter::Count - 1)];
            const double position = draw(3) / 2.0;
            if (descriptor.kind == YParameterDescriptor::Kind::Float) {
                const double from = descriptor.FloatToPosition(descriptor.GetFloat());
                const int32_t steps = draw(2) == 0 ? 1 : 5;
                for (int32_t step = 1; step <= steps; ++step) {
                    // One step jumps to the low end, the middle or the high end; five steps ramp
                    // there, with 32 samples played after each.
                    descriptor.SetFloat(descriptor.PositionToFloat(from + (position - from) * step / steps));
                    player.effect.OnParametersChanged();
                    player.Play(std::vector<float>(input.begin(), input.begin() + 32));
                }
            } else if (descriptor.kind == YParameterDescriptor::Kind::Integer) {
                const YParameterDescriptor::Integer& range = descriptor.asInteger;
                descriptor.SetInteger(range.min + static_cast<int32_t>(position * (range.max - range.min)));
            } else if (descriptor.kind == YParameterDescriptor::Kind::Enumeration) {
                // Visits a random mode and then returns to the tested one, so the limit below
                // keeps fitting the mode.
                for (const int32_t mode : {draw(HarmonizerPlayer::kModes), GetParam()}) {
                    descriptor.asEnum.value = mode;
                    player.effect.OnParametersChanged();
                    player.Play(input);
                }
            }
            // Notes 36 to 95 are the keys 0 to 59. One event in four switches a key on, so keys go
            // off more often than on.
            const YMIDINoteEvent note{.note = static_cast<uint8_t>(36 + draw(60)), .on = draw(4) == 0};
            player.effect.info.midiProcessor->ProcessNote(note);
            player.effect.OnParametersChanged();
            player.Play(input);
            for (const std::vector<float>& output : player.outputs) {
                ASSERT_LT(FindPeak(output), IsSpectral() ? 20 : 3) << change;
            }
        }
    }
}

TEST_P(HarmonizerSound, AllocatesNothingOnceItPlays)
{
    HarmonizerPlayer player(GetParam(), {20, 24, 31});
    player.Get(Strumming).SetFloat(0.05);
    player.Get(Octaves).SetInteger(-3); // slow voices keep their grains for long
    player.Start(44100, 2);
    const std::vector<float> input = Tone{220}.Make(0.4);
    // Runs before the counter exists and sizes the outputs to 17640 samples. The longest block
    // below has 231, so both arrays are large enough.
    player.Play(input);

    // The second channel runs one sample ahead, so the two differ.
    const float* inputs[] = {input.data(), input.data() + 1};
    float* outputs[] = {player.outputs[0].data(), player.outputs[1].data()};
    const AllocationCounter allocations;
    for (int32_t i = 0; i < 1000; ++i) {
        player.Get(Pitch).SetFloat(i % 24 - 12);
        player.Get(GrainSize).SetFloat(0.02 + 0.00005 * i);
        if (i % 25 == 0) {
            uint8_t note = static_cast<uint8_t>(50 + i / 25);
            player.effect.info.midiProcessor->ProcessNote({.note = note, .on = true});
            // A note goes off five steps after it went on: note 50 starts at i = 0 and ends at i =
            // 125, when note 55 starts.
            note -= 5;
            player.effect.info.midiProcessor->ProcessNote({.note = note, .on = false});
        }
        player.effect.OnParametersChanged();
        player.effect.Process(nullptr, inputs, outputs, 32 + i % 200);
    }
    EXPECT_EQ(allocations.GetCount(), 0);
}

// The envelope has to take the same time however many channels replay it.
TEST_P(HarmonizerSound, ShapesVoicesByTheEnvelope)
{
    for (const int32_t channelCount : {1, 3}) {
        SCOPED_TRACE(channelCount);
        HarmonizerPlayer player(GetParam(), {31});
        player.effect.GetADSR().attack = 0.4;
        player.effect.GetADSR().sustain = 1;
        player.effect.GetADSR().release = 0.2;
        player.effect.GetADSREnabled() = true;
        player.Start(44100, channelCount);
        const std::vector<float> input = Tone{440}.Make(0.1);
        // Each call advances the envelope by 0.1 seconds. The last channel is the one looked at,
        // as it would show an envelope that had moved on with the channels before it.
        const auto play = [&] {
            player.Play(input);
            return FindPeak(player.outputs.back());
        };

        play();
        // Covers 0.1 to 0.2 seconds of an attack of 0.4. If three channels each advanced the
        // envelope, the attack would be over after about 0.13 seconds and this would be as loud as
        // the end.
        const float quiet = play();
        play();
        play();
        play();
        // The sixth call covers 0.5 to 0.6 seconds, when the attack is over and the voice is held
        // at full sustain.
        const float loud = play();
        EXPECT_GT(quiet, 0.1f * loud);
        EXPECT_LT(quiet, 0.7f * loud);

        // Changing the attack under a held key must not start the envelope again or silence the
        // voice.
        player.effect.GetADSR().attack = 0.01;
        player.effect.GetADSR().Update();
        play();
        EXPECT_GT(play(), 0.7f * loud) << "a held key sounds on";

        player.SwitchKey(31, false);
        EXPECT_GT(play(), 0.3f * loud) << "the release sounds";
        for (int32_t i = 0; i < 3; ++i) {
            play();
        }
        // The fifth call after the key went off covers 0.4 to 0.5 seconds, twice the release of
        // 0.2, so the voice has to be gone.
        EXPECT_LT(play(), 1e-4f * loud);

        player.SwitchKey(31, true);
        play();
        player.SwitchKey(31, false);
        play();
        EXPECT_GT(play(), 0.2f * loud) << "so does that of a new note";
    }
}

TEST(HarmonizerTuning, PutsVoicesOnTheNotesOfTheirKeys)
{
    for (const auto& [tune, cents] : {std::pair(1.0, 0.0), {0.0, 30.0}}) {
        HarmonizerPlayer player(6, {28});
        player.Get(KeepFormants).SetFloat(0);
        player.Get(Tune).SetFloat(tune);
        player.Start();
        // The input is 30 cents sharp. With a Tune of 1 the voice sits exactly on the note of key
        // 28, 329.6 Hz; with 0 it keeps the 30 cents.
        const double offPitch = 220 * std::exp2(30 / 1200.0);
        const std::vector<float>& output = player.Play(Tone{offPitch}.Make(1.2));
        EXPECT_NEAR(Measure(output, 329.627557).cents, cents, 3);
    }
}

// Of a vowel, the partials at its two formants are far louder than the others.
TEST(HarmonizerTuning, KnowsThePitchOfEachVowel)
{
    struct Vowel {
        char name;
        double formants[2];
    };
    constexpr Vowel kVowels[] = {
        {'a', {730, 1090}}, {'e', {530, 1840}}, {'i', {270, 2290}}, {'o', {570, 840}}, {'u', {300, 870}}};
    for (const int32_t mode : {5, 6}) {
        for (const auto& [name, formants] : kVowels) {
            for (int32_t note = 50; note <= 74; note += 4) {
                const double pitch = 440 * std::exp2((note - 69) / 12.0);
                std::vector<float> sound(44100);
                for (int32_t partial = 1; partial <= 20; ++partial) {
                    double level = 0.2 / partial;
                    for (const double formant : formants) {
                        const double place = partial * pitch / formant;
                        // Divides by 0.15 at the formant itself, so a partial there grows almost
                        // sevenfold. For the a on note 58, 233 Hz, partial 3 at 699 Hz reaches
                        // about 0.67 and the first one about 0.23: the loudest partial is not the
                        // pitch.
                        level /= std::hypot(1 - place * place, 0.15 * place);
                    }
                    for (size_t i = 0; i < sound.size(); ++i) {
                        const double turns = partial * pitch * static_cast<double>(i) / 44100;
                        sound[i] += static_cast<float>(level * std::sin(2 * std::numbers::pi * turns));
                    }
                }
                HarmonizerPlayer player(mode, {28});
                player.Get(KeepFormants).SetFloat(0);
                player.Start();
                EXPECT_NEAR(Measure(player.Play(sound), 329.627557).cents, 0, 5)
                    << name << " on note " << note << ", mode " << mode;
            }
        }
    }
}

TEST(HarmonizerFormants, KeepsTheTimbreWhenThePitchMoves)
{
    // Partials 1 to 6 of 300 Hz end at 1800 Hz. An octave up they reach 3600 Hz, but the timbre does not.
    double levels[2];
    for (const double keep : {0.0, 1.0}) {
        HarmonizerPlayer player(3, {36});
        player.Get(KeepFormants).SetFloat(keep);
        player.Start();
        // 3000 Hz is partial 5 of the shifted tone at 600 Hz. The input has nothing above 1800 Hz,
        // so a kept timbre leaves little there.
        levels[keep == 1] = Measure(player.Play(Tone{300}.Make(1)), 3000).level;
    }
    EXPECT_LT(levels[1], 0.2 * levels[0]);
}

// Without a width, the spectra are those of the middle and the sides.
TEST(HarmonizerWidth, LeavesBothChannelsTheirLevelAsItComesAndGoes)
{
    HarmonizerPlayer player(3);
    player.Start(44100, 2);
    const std::vector<float> tone = Tone{220}.Make(0.5);
    const float level = FindPeak(player.Play(tone));
    for (const double width : {0.01, 0.0}) {
        player.Get(Width).SetFloat(width);
        player.effect.OnParametersChanged();
        player.Play(tone);
        for (const std::vector<float>& output : player.outputs) {
            // Looks at the first 4096 samples after the change in pieces of 512. Each holds about
            // two and a half periods of 220 Hz, so its peak shows the level even where a short dip
            // or bump would be lost in the whole.
            for (auto start = output.begin(); start < output.begin() + 4096; start += 512) {
                ASSERT_NEAR(FindPeak({start, start + 512}), level, 0.2f * level) << width;
            }
        }
    }
}

TEST(GranularHarmonizer, PlaysTheUnshiftedVoiceHalfAGrainLate)
{
    HarmonizerPlayer player(1);
    player.Get(GrainSize).SetFloat(0.01);
    player.Start();
    const std::vector<float> input = Tone{440}.Make(0.1);
    const std::vector<float>& output = player.Play(input);
    for (size_t i = 500; i < input.size(); ++i) {
        // Half of a 441-sample grain is 220 samples after truncation, and one more makes the delay
        // 221.
        ASSERT_NEAR(output[i], input[i - 220 - 1], 1e-6f);
    }
}

TEST(GranularHarmonizer, StrumsOneVoiceAfterTheOther)
{
    const std::vector<float> input = Tone{440}.Make(0.1);
    const auto play = [&](std::initializer_list<int32_t> keys) {
        HarmonizerPlayer player(1, keys);
        player.Get(Strumming).SetFloat(0.01);
        player.Start(48000);
        return player.Play(input);
    };
    const std::vector<float> all = play({24, 31, 36}), first = play({24}), second = play({31}),
                             third = play({36});
    for (size_t i = 2400; i < input.size(); ++i) {
        // A step of 0.01 seconds is 480 samples, and the voices come in 479 and 959 samples after
        // the first. Three voices are each scaled by 1 / sqrt(3), which the factor undoes. The
        // loop starts late enough for all of them to sound.
        ASSERT_NEAR(all[i] * std::sqrt(3.0f), first[i] + second[i - 479] + third[i - 959], 1e-5f);
    }
}

// In a long block, its voices fade and come back with nothing between.
TEST(GranularHarmonizer, StrumsAChordThatComesBackSoon)
{
    const std::vector<float> input = Tone{440}.Make(0.2);
    // Bit 0 chooses the mode and bit 1 the envelope.
    for (int32_t variant = 0; variant < 4; ++variant) {
        std::vector<float> outputs[2];
        for (const bool isChord : {false, true}) {
            HarmonizerPlayer player(variant & 1, {});
            player.effect.GetADSREnabled() = (variant & 2) != 0;
            player.Get(Strumming).SetFloat(0.1);
            player.Start();
            for (const bool on : {true, false, true}) {
                player.SwitchKey(24, on);
                player.SwitchKey(31, on && isChord);
                // Keeps the last of three passes, each one block of 8820 samples: keys on, off,
                // and on again.
                outputs[isChord] = player.Play(input, 8820);
            }
        }
        // Key 31 follows key 24 by 0.1 seconds, 4410 samples. Until then the chord has to equal
        // the single voice, so nothing of its first appearance may linger; after that it has to
        // differ.
        EXPECT_TRUE(std::equal(outputs[0].begin(), outputs[0].begin() + 4400, outputs[1].begin())) << variant;
        EXPECT_FALSE(outputs[0] == outputs[1]) << variant;
    }
}

// However many voices there are, together they are as loud as one. Strummed ones move to other places.
TEST(GranularHarmonizer, SingsOnAtItsLevelAsOtherVoicesComeAndGo)
{
    constexpr double kAngle = 2 * std::numbers::pi * 200 / 48000; // of one sample
    // Bit 0 chooses the mode, bit 1 the envelope and bit 2 the strumming.
    for (int32_t variant = 0; variant < 8; ++variant) {
        SCOPED_TRACE(variant);
        const bool hasEnvelope = variant & 2, strums = variant & 4;
        HarmonizerPlayer player(variant & 1);
        player.effect.GetADSR().attack = player.effect.GetADSR().release = 0.05;
        player.effect.GetADSR().sustain = 1;
        player.effect.GetADSREnabled() = hasEnvelope;
        player.Get(Strumming).SetFloat(strums ? 0.05 : 0);
        player.Start(48000);
        double last = 0;
        for (int32_t block = 0; block < 400; ++block) {
            for (const int32_t key : {12, 36}) { // above and below the singer
                // Keys 12 and 36 go on at blocks 112 and 136 and off at 262 and 286, while key 24
                // sounds throughout.
                if (block == 100 + key || block == 250 + key) {
                    const uint8_t note = static_cast<uint8_t>(36 + key);
                    player.effect.info.midiProcessor->ProcessNote({.note = note, .on = block < 200});
                }
            }
            std::vector<float> input(480); // whole periods of all voices
            for (int32_t i = 0; i < 480; ++i) {
                input[i] = static_cast<float>(std::sin(kAngle * (480 * block + i)));
            }
            double power = 0;
            for (const float sample : player.Play(input)) {
                // A full sine at 200 Hz moves by at most kAngle per sample and one an octave up by
                // twice that, so a larger step is a click. The last sample carries over to catch
                // clicks between blocks.
                ASSERT_LT(std::abs(sample - last), 2.5 * kAngle) << block;
                // A sine of level 1 has a mean square of 1/2, so 480 samples divided by 240 add up
                // to 1, which is 0 dB.
                power += sample * sample / 240;
                last = sample;
            }
            if (block > 20) {
                ASSERT_NEAR(10 * std::log10(power), 0, 1.5) << block;
            }
        }
    }
}

TEST(GranularHarmonizer, ComesBackFromABentPitchWithoutAClick)
{
    constexpr double kAngle = 2 * std::numbers::pi * 200 / 44100; // of one sample
    for (const int32_t mode : {0, 1}) {
        HarmonizerPlayer player(mode);
        player.Start();
        double last = 0;
        for (int32_t block = 0; block < 1000; ++block) {
            // The last argument switches between 0 and 1 every 70 blocks, 4480 samples or about a
            // tenth of a second.
            player.effect.info.midiProcessor->ProcessPitchBend(0, 0, 0, block / 70 % 2);
            std::vector<float> input(64);
            for (int32_t i = 0; i < 64; ++i) {
                input[i] = static_cast<float>(std::sin(kAngle * (64 * block + i)));
            }
            for (const float sample : player.Play(input)) {
                ASSERT_LT(std::abs(sample - last), 1.5 * kAngle) << mode << " " << block;
                last = sample;
            }
        }
    }
}

TEST(GranularHarmonizer, KeepsPlayingWhenTheGrainSizeChanges)
{
    HarmonizerPlayer player(1, {31});
    player.Start();
    const std::vector<float> input = Tone{440}.Make(0.1);
    const float level = FindPeak(player.Play(input));
    for (const double seconds : {0.2, 0.05}) {
        player.Get(GrainSize).SetFloat(seconds);
        player.effect.OnParametersChanged();
        // 400 samples are 9 ms, far less than either grain size, so a voice that fell silent until
        // a grain of the new size was ready would fail.
        EXPECT_GT(
            FindPeak(player.Play(std::vector<float>(input.begin(), input.begin() + 400))), 0.3f * level);
    }
}

TEST(GranularHarmonizer, SlidesToEachGrainSizeWithoutClicks)
{
    HarmonizerPlayer player(1, {28});
    player.Start();
    constexpr double kAngle = 2 * std::numbers::pi * 200 / 44100; // of one sample
    // Key 28 is four semitones up, so the voice's own sine climbs this much per sample at most.
    const double steepest = kAngle * std::exp2(4 / 12.0);
    double last = 0;
    for (int32_t block = 0; block < 4000; ++block) {
        // Rests at first, runs to 2 and 98 ms, and rests again.
        const double swing = std::clamp((block - 500) / 150.0, 0.0, 5 * std::numbers::pi);
        player.Get(GrainSize).SetFloat(0.05 - 0.048 * std::sin(swing));
        player.effect.OnParametersChanged();
        std::vector<float> input(32);
        for (int32_t i = 0; i < 32; ++i) {
            input[i] = static_cast<float>(std::sin(kAngle * (32 * block + i)));
        }
        // The swing ends at block 2856, five half turns of 150 * pi blocks after block 500. The
        // limit tightens again about 0.1 seconds later.
        const bool rests = block < 500 || block > 3000;
        for (const float sample : player.Play(input)) {
            ASSERT_LT(std::abs(sample - last), (rests ? 1.1 : 3) * steepest) << block;
            last = sample;
        }
    }
}

} // namespace
