/*
 * Runs one modulator in the modes that take their output from the input's level, envelopes, chance
 * or pitch. The rig sends sound, notes or song positions through blocks, and the result is read
 * from the parameter that the modulator leads, spread from 0..1 to -1..1. Sources carry their
 * state from block to block, so the order of the blocks in a test matters.
 */
#include "tests/adapter/modulators/ModulatorRig.h"

#include <gtest/gtest.h>

#include <limits>

using Mode = YModulatorMode;

// ---- The level of the input

static void FollowAtOnce(YLFOFollower& follower)
{
    follower.attack.asFloat.value = follower.release.asFloat.value = 0.0;
}

TEST(YLFOFollower, ShowsLevelsInEachMode)
{
    using Follower = YLFOFollowerMode;
    // An input of 0.5 is -6.02 dB. From -20 to 0 dB, or 0.1 to 1, the linear mode gives (0.5 -
    // 0.1) / 0.9, the squared one the root of that, and the logarithmic one 13.98 / 20. In the
    // last case the upper level is below the lower one and is raised to -5.5 dB: (-6.02 + 6.5) / 1
    // is 0.48.
    static constexpr struct {
        Follower mode;
        bool maximize;
        double levelMin, levelMax;
        double position;
    } cases[] = {
        {Follower::Linear, false, -20, 0, 0.4 / 0.9}, {Follower::Squared, false, -20, 0, 0.6666667},
        {Follower::Logarithmic, false, -20, 0, 0.69897}, {Follower::Direct, false, -20, 0, 0.6 / 1.1},
        {Follower::Linear, true, -120, 0, 0.7071065}, // a power of 1 for two channels
        {Follower::Logarithmic, false, -6.5, -20, 0.4794}, // the range is at least 1 dB wide
    };
    for (const auto& each : cases) {
        ModulatorRig rig;
        rig.modulator.mode = Mode::Envelope;
        YLFOFollower& follower = rig.modulator.follower;
        FollowAtOnce(follower);
        follower.mode = each.mode;
        follower.maximize = each.maximize;
        follower.levelMin.asFloat.value = each.levelMin;
        follower.levelMax.asFloat.value = each.levelMax;
        rig.Process(0.5f, 32);
        EXPECT_DOUBLE_EQ(rig.GetOutput(), -1) << "the block before was silent";
        rig.Process(0.5f, 32);
        EXPECT_NEAR(rig.GetOutput(), 2 * each.position - 1, 1e-4) << static_cast<int>(each.mode);
    }
}

TEST(YLFOFollower, HearsItsBandAlone)
{
    ModulatorRig rig;
    rig.modulator.mode = Mode::Envelope;
    YLFOFollower& follower = rig.modulator.follower;
    FollowAtOnce(follower);
    follower.rmsLength.asFloat.value = 0.01;
    follower.mode = YLFOFollowerMode::Linear;
    const std::vector<float> tone = ModulatorRig::MakeTone(100, 0.9, 22050);
    rig.Process(tone, 22050);
    const double loud = rig.GetOutput();
    follower.bandPassMin.asFloat.value = 3.5;
    rig.Process(tone, 22050);
    EXPECT_GT(loud, 0);
    EXPECT_LT(rig.GetOutput(), -0.95);
}

// Times that a preset or an undo brought count without a new start.
TEST(YLFOFollower, TakesNewTimesWhileItRuns)
{
    ModulatorRig rig;
    rig.modulator.mode = Mode::Envelope;
    rig.modulator.follower.mode = YLFOFollowerMode::Linear;
    rig.modulator.follower.attack.asFloat.value = 1;
    rig.Process(0.5f, 64);
    EXPECT_LT(rig.GetOutput(), -0.9);
    // The times are written straight into the running follower. Without them the level 0.5 is
    // reached at once, and 2 * 0.5 - 1 is 0.
    FollowAtOnce(rig.modulator.follower);
    rig.Process(0.5f, 64);
    EXPECT_NEAR(rig.GetOutput(), 0, 0.01);
}

TEST(YLFOFollower, RecoversFromBrokenSound)
{
    for (const Mode mode : {Mode::Envelope, Mode::MIDIEnvelope}) {
        ModulatorRig rig;
        rig.modulator.mode = mode;
        // Switches the band filter on, which feeds back its own output: a NaN in its state would
        // stay there. The comparisons below fail for NaN, so a stuck filter can't pass.
        rig.modulator.follower.bandPassMin.asFloat.value = 2;

        // Past the frame, which would silence it.
        for (const float broken :
            {std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity()}) {
            const std::vector<float> samples(32, broken);
            const float* const inputs[kGroupStride] = {samples.data(), samples.data()};
            rig.modulator.ProcessBlock({}, inputs, 32, 2);
        }
        const std::vector<float> tone = ModulatorRig::MakeTone(1000, 0.9, 22050);
        rig.Process(tone, 512);
        EXPECT_GE(rig.GetOutput(), 0) << static_cast<int>(mode);
        rig.Process(std::vector<float>(5 * 44100), 512);
        EXPECT_LT(rig.GetOutput(), -0.5) << static_cast<int>(mode);
    }
}

TEST(YLFOFollower, BlendsWithTheWaveform)
{
    ModulatorRig rig;
    rig.modulator.mode = Mode::Envelope;
    YLFOShaping& shaping = rig.modulator.follower.shaping;
    shaping.project = true;
    // One sample at a time keeps the waveform's own phase near its start, where the sine is about
    // 0. The blend below then is 0.5 * -1 + 0.5 * 0.
    rig.Process(0, 1);
    EXPECT_NEAR(rig.GetOutput(), -1, 1e-6) << "silence reads the sine at three quarters";
    shaping.lfoModulation.asFloat.value = 0.5;
    rig.Process(0, 1);
    EXPECT_NEAR(rig.GetOutput(), -0.5, 1e-3) << "half of it, and the waveform still near 0";
}

// ---- Envelopes

static void PlayAtOnce(YLFOEnvelope& envelope)
{
    envelope.adsr.attack = envelope.adsr.decay = envelope.adsr.release = 0.001;
    envelope.adsr.sustain = 1;
    envelope.adsr.Update();
}

TEST(YLFOEnvelope, LastsFromTheFirstNoteToTheLast)
{
    ModulatorRig rig;
    rig.modulator.mode = Mode::MIDIEnvelope;
    rig.modulator.envelope.mode = YLFOEnvelopeMode::MIDI;
    PlayAtOnce(rig.modulator.envelope);
    // The envelope counts held notes and closes with the last one. The second release of 64 must
    // not take the count below 0, or note 62 would bring it just to 0 and not open it.
    static constexpr struct {
        uint8_t note;
        bool on;
        double output;
    } steps[] = {
        {60, false, -1}, // without a start
        {60, true, 1},
        {64, true, 1},
        {60, false, 1},
        {64, false, -1},
        {64, false, -1},
        {62, true, 1},
        {62, false, -1},
    };
    for (const auto& step : steps) {
        rig.SendNote(step.note, step.on);
        rig.Process(0, 2000);
        EXPECT_NEAR(rig.GetOutput(), step.output, 1e-6) << &step - steps;
    }
}

TEST(YLFOEnvelope, LetsGoOfNotesWhenItsModeChanges)
{
    ModulatorRig rig;
    YLFOEnvelope& envelope = rig.modulator.envelope;
    rig.modulator.mode = Mode::MIDIEnvelope;
    PlayAtOnce(envelope);
    for (const bool changesSource : {false, true}) {
        envelope.mode = YLFOEnvelopeMode::MIDI;
        rig.SendNote(60, true);
        rig.Process(0, 2000);
        EXPECT_NEAR(rig.GetOutput(), 1, 1e-6) << changesSource;

        // Note 60 is released while the envelope doesn't listen, once because it follows the audio
        // and once because the modulator is in another mode. So the change itself has to drop the
        // note, or it would be held on.
        if (changesSource) {
            rig.modulator.mode = Mode::Normal;
        } else {
            envelope.mode = YLFOEnvelopeMode::Audio;
        }
        rig.SendNote(60, false);
        rig.modulator.mode = Mode::MIDIEnvelope;
        rig.Process(0, 2000);
        EXPECT_NEAR(rig.GetOutput(), -1, 1e-6) << changesSource;
    }
}

TEST(YLFOEnvelope, OpensAndClosesAtTheShownLevels)
{
    ModulatorRig rig;
    rig.modulator.mode = Mode::MIDIEnvelope;
    YLFOEnvelope& envelope = rig.modulator.envelope;
    PlayAtOnce(envelope);
    for (const auto& [name, typed] : {std::pair("Threshold on", "-3 dB"), {"Threshold off", "-10 dB"}}) {
        const int32_t parameter = rig.adapter.FindParameterIndex(YString("LFO 1 - Envelope - ") + name);
        rig.adapter.SetParameter(
            parameter, rig.adapter.ParseParameterValueName(parameter, typed), YParameterChange::Notify);
    }
    // Two channels of 0.55 have the power 0.605, or -2.2 dB, which opens; 0.45 gives -3.9 dB and
    // doesn't. Between the thresholds the state stays: 0.3, at -7.4 dB, holds it open, and the
    // last 0.45 leaves it closed.
    static constexpr struct {
        float level; // of each of the two channels, so 3 dB less than their sum
        double output;
    } steps[] = {{0.45f, -1}, {0.55f, 1}, {0.3f, 1}, {0.2f, -1}, {0.45f, -1}};
    for (const double length : {0.0, 0.005}) {
        envelope.rmsLength.asFloat.value = length;
        for (const auto& step : steps) {
            rig.Process(step.level, 4410);
            EXPECT_NEAR(rig.GetOutput(), step.output, 1e-6) << step.level << " " << length;
        }
    }
}

// ---- Chance

TEST(YLFORandomizer, RepeatsItselfWithTheSong)
{
    ModulatorRig rig;
    rig.modulator.mode = Mode::Random;
    rig.modulator.randomizer.smoothness.asFloat.value = 0;
    const auto getOutputAt = [&](double position) {
        rig.PlayFrom(position);
        rig.Process(0, 1);
        return rig.GetOutput();
    };
    const double first = getOutputAt(7);
    const double second = getOutputAt(8);
    EXPECT_GT(std::abs(first - second), 1e-3);
    EXPECT_NEAR(getOutputAt(7.25), 0.75 * first + 0.25 * second, 1e-9) << "a straight line between the steps";
    EXPECT_DOUBLE_EQ(getOutputAt(7), first);

    // The speed is an exponent of 2: with -1 a step lasts twice as long, so position 14 is step 7
    // again.
    rig.modulator.randomizer.speed.asFloat.value = -1;
    EXPECT_DOUBLE_EQ(getOutputAt(14), first) << "half as many steps";
    rig.modulator.randomizer.smoothness.asFloat.value = 1;
    EXPECT_NEAR(getOutputAt(16), second, 1e-9) << "smooth curves pass the same points";
    // Positions 12, 14, 16 and 18 are steps 6 to 9, and 15 lies midway between 7 and 8. A cubic
    // whose slopes come from the neighbouring points gives (-p6 + 9 * p7 + 9 * p8 - p9) / 16
    // there.
    const double middle = (9 * (first + second) - getOutputAt(12) - getOutputAt(18)) / 16;
    EXPECT_NEAR(getOutputAt(15), middle, 1e-9) << "and bend towards their neighbours";
}

// ---- Pitch

TEST(YLFOPitch, FollowsTheInput)
{
    ModulatorRig rig;
    rig.modulator.mode = Mode::Pitch;
    YLFOPitch& pitch = rig.modulator.pitch;
    pitch.speed.asFloat.value = 1;
    pitch.stabilization.asFloat.value = 0;
    // A logarithmic scale from 20 Hz to 20 kHz, spread to -1..1: 445 Hz lies at 0.449 and gives
    // -0.10.
    const auto getOutputOf = [](double frequency) { return 2 * std::log10(frequency / 20) / 3 - 1; };

    rig.Process(0, 4096);
    EXPECT_DOUBLE_EQ(rig.GetOutput(), 0) << "no pitch yet";
    rig.Process(ModulatorRig::MakeTone(445, 0.5, 22050), 22050);
    EXPECT_NEAR(rig.GetOutput(), getOutputOf(445), 1e-3);
    rig.Process(0, 22050);
    EXPECT_NEAR(rig.GetOutput(), getOutputOf(445), 5e-3) << "the last one stays";

    pitch.maxFrequencyRec.asFloat.value = std::log10(600);
    rig.Process(ModulatorRig::MakeTone(890, 0.5, 22050), 22050);
    EXPECT_NEAR(rig.GetOutput(), getOutputOf(445), 5e-3) << "above what it is to recognise";

    // The octave up and the 12 semitones down cancel out, which leaves 100 cents, one semitone.
    // Silence will do as input, since the last pitch is kept.
    pitch.shiftOctaves.asInteger.value = 1;
    pitch.shiftSemitones.asInteger.value = -12;
    pitch.shiftCents.asFloat.value = 100;
    rig.Process(0, 32);
    EXPECT_NEAR(rig.GetOutput(), getOutputOf(445 * std::exp2(1 / 12.0)), 5e-3);

    pitch.shiftCents.asFloat.value = 0;
    // 445 Hz is about 20 cents above 440 Hz, the nearest semitone, so tuning at full depth draws
    // it there.
    pitch.autoTuneEnable = true;
    pitch.autoTuneSpeed.asFloat.value = pitch.autoTuneDepth.asFloat.value = 1;
    rig.Process(0, 4410);
    EXPECT_NEAR(rig.GetOutput(), getOutputOf(440), 1e-4);

    pitch.minFrequency.asFloat.value = pitch.maxFrequency.asFloat.value = 3;
    rig.Process(0, 32);
    EXPECT_NEAR(rig.GetOutput(), getOutputOf(440), 1e-4) << "a range without width is the whole one";
}
