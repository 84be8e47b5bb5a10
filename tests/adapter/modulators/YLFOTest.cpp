/*
 * Tests a modulator through a rig in which it moves one parameter, `driven`, of an adapter. A test
 * sets fields, processes blocks of samples, then reads the output (-1 to 1) or the parameter (0 to
 * 1). Samples are the clock: at 44100 a second, 11025 make a quarter of a cycle at 1 Hz, and a
 * final block of one sample reads the output at that moment. Many of the later tests turn on one
 * rule: the value a parameter had before modulation is kept as a backup and comes back when
 * modulation ends, unless the host switches off without restoring.
 */
#include "io/xml/YStoreContext.h"
#include "tests/AllocationCounter.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"
#include "tests/adapter/TestHost.h"
#include "tests/adapter/modulators/ModulatorRig.h"

#include <functional>
#include <set>

using Mode = YModulatorMode;

// ---- The waveform and its time

TEST(YLFO, FollowsItsWaveformAtItsRate)
{
    ModulatorRig rig;
    rig.modulator.frequency.asFloat.value = 1;
    rig.Process(0, 1);
    EXPECT_NEAR(rig.GetOutput(), 0, 1e-3);
    // One sample is already done, so 11024 more make 11025, a quarter of 44100. The single sample
    // after that shows the peak.
    rig.Process(0, 11024);
    rig.Process(0, 1);
    EXPECT_NEAR(rig.GetOutput(), 1, 1e-3) << "a quarter of a second";

    rig.modulator.hiSpeed = true;
    // At ten times the speed 2205 samples count as 22050, half a cycle: from the peak at 0.25 to
    // the trough at 0.75.
    rig.Process(0, 2205);
    rig.Process(0, 1);
    EXPECT_NEAR(rig.GetOutput(), -1, 1e-3) << "half a cycle more in a tenth of the time";

    rig.modulator.signal.shapePosition = static_cast<double>(YSignalShape::Rectangle);
    // The shape is written straight into its field, so the update has to be requested by hand. The
    // sign depends on the phase, which does not matter here, so only the size of the output is
    // compared.
    rig.modulator.signal.RequestUpdate();
    rig.Process(0, 1);
    EXPECT_NEAR(std::abs(rig.GetOutput()), 1, 1e-6) << "a new waveform counts from the next block on";
}

TEST(YLFO, KeepsInStepWithTheSong)
{
    // Positions are in quarter notes. The position divided by the note length, plus the phase,
    // gives cycles, and their fraction counts: 4.25 is at 0.25, the peak, and 0.5 more is the
    // trough. Position 1 is a quarter of a whole note. Triplets run 1.5 times as fast, so 4.5
    // becomes 6.75. A double near 1e15 has steps of 0.125 and still holds the 0.25, and -3.75 lies
    // 0.25 above -4.
    static constexpr struct {
        double position, phase;
        int32_t length, type;
        bool retriggered;
        double output;
    } cases[] = {
        {4.25, 0, 9, 0, false, 1}, // one cycle for each quarter note
        {4.25, 0.5, 9, 0, false, -1}, {1, 0, 7, 0, false, 1}, // one for each whole note
        {4.5, 0, 9, 1, false, -1}, // triplets: 6.75 cycles
        {1e15 + 0.25, 0, 9, 0, false, 1}, {-3.75, 0, 9, 0, false, 1}, // a count-in
        {4.25, 0, 9, 0, true, 0}, // notes lead the phase
    };
    for (const auto& each : cases) {
        ModulatorRig rig;
        YAudioPluginHostSync& sync = rig.modulator.sync;
        sync.enabled = true;
        sync.length.asEnum.value = each.length;
        sync.type.asEnum.value = each.type;
        sync.phase.asFloat.value = each.phase;
        // With this on, the song position no longer sets the phase. No note is sent, so the output
        // stays at the start of the wave even at 4.25.
        rig.modulator.settings.enabled = each.retriggered;
        rig.PlayFrom(each.position);
        rig.Process(0, 1);
        EXPECT_NEAR(rig.GetOutput(), each.output, 1e-3) << each.position << " " << each.type;
    }
}

TEST(YLFO, TakesOnlyTheRateFromASongThatStands)
{
    // PlayFrom is not called, so there is no moving position to follow and the wave has to advance
    // by itself at the synced rate. A cycle takes 22050 samples, and 5512 is a quarter of that,
    // rounded down.
    ModulatorRig rig;
    rig.modulator.sync.enabled = true;
    rig.Process(0, 5512); // a quarter of a cycle at two cycles a second
    rig.Process(0, 1);
    EXPECT_NEAR(rig.GetOutput(), 1, 1e-3);
}

TEST(YLFO, StartsAnewWithNotes)
{
    ModulatorRig rig;
    rig.modulator.frequency.asFloat.value = 1;
    rig.modulator.settings.phase = 0.25;
    // Half a cycle brings the wave to 0. A restart at the set phase of 0.25 would give 1 instead,
    // so the first check shows that the note changed nothing.
    rig.Process(0, 22050);
    rig.SendNote(60, true);
    rig.Process(0, 1);
    EXPECT_NEAR(rig.GetOutput(), 0, 1e-3) << "not asked to";

    rig.modulator.settings.enabled = true;
    rig.SendNote(62, true);
    rig.Process(0, 1);
    EXPECT_NEAR(rig.GetOutput(), 1, 1e-3);
}

TEST(YLFO, SharesPhaseAndRateInAGroup)
{
    ModulatorRig rig;
    YLFO& first = rig.modulator;
    YLFO& second = rig.adapter.modulators[1];
    // The second modulator gets a parameter of its own, so that its output can be read apart from
    // that of the first.
    const int32_t driven = rig.adapter.FindParameterIndex("LFO 3 - Automated value");
    second.AssignTarget(0, driven);
    second.GetFirstTarget().parameterEnabled = true;
    second.SwitchByBox(true);
    // Alone, these rates would drift apart. In a common group the second one follows the phase and
    // the 1 Hz of the first.
    first.phaseSyncGroup = second.phaseSyncGroup = 2;
    first.frequency.asFloat.value = 1;
    second.frequency.asFloat.value = 0.5;

    for (int32_t i = 0; i < 10; ++i) {
        rig.Process(0, 1000);
        // The parameter runs from 0 to 1 and the output from -1 to 1, so 2p - 1 puts both on one
        // scale.
        EXPECT_DOUBLE_EQ(2 * rig.adapter.GetParameter(driven) - 1, rig.GetOutput());
    }
    rig.Process(0, 1025); // a quarter of a second in all
    first.SwitchOff();
    // The second modulator goes on from the shared phase of 0.25. At 0.5 Hz, 22050 samples add
    // another 0.25, and at 0.5 the wave crosses 0. Starting over would end at 0.25, with an output
    // of 1.
    rig.Process(0, 22050);
    rig.Process(0, 1);
    EXPECT_NEAR(2 * rig.adapter.GetParameter(driven) - 1, 0, 1e-3) << "a quarter of a cycle at its own rate";
}

// ---- All sources

// What was processed counts, not how the host cut it into blocks.
TEST(YLFO, PutsOutTheSameForAnyBlockSize)
{
    std::vector<float> signal = ModulatorRig::MakeTone(330, 0.3, 9600);
    // The last third is quiet and has no tone, so sources that listen to the audio must also
    // handle a fall at the same sample for each block size.
    std::fill(signal.begin() + 6400, signal.end(), 0.01f);

    for (const Mode mode : {Mode::Normal, Mode::Envelope, Mode::MIDIEnvelope, Mode::Random, Mode::Pitch}) {
        for (const bool plays : {false, true}) {
            std::vector<double> outputs;
            // 37 does not divide 9600: after 259 blocks 17 samples are left, so borders fall at
            // uneven places. 9600 takes the whole signal in one call.
            for (const int32_t blockSize : {32, 37, 480, 9600}) {
                ModulatorRig rig;
                rig.modulator.mode = mode;
                rig.modulator.frequency.asFloat.value = 1;
                rig.modulator.randomizer.smoothness.asFloat.value = 0;
                rig.modulator.envelope.mode = YLFOEnvelopeMode::MIDI;
                rig.modulator.envelope.adsr.attack = 1;
                rig.modulator.envelope.adsr.Update();
                rig.SendNote(60, true);
                if (plays) {
                    rig.PlayFrom(100);
                }
                for (size_t start = 0; start < signal.size(); start += blockSize) {
                    const size_t end = std::min(start + blockSize, signal.size());
                    rig.Process({signal.begin() + start, signal.begin() + end}, blockSize);
                    if (plays) {
                        // The song moves two quarter notes a second. The position is set to where
                        // the next block starts, so it depends on the samples done and not on the
                        // number of calls.
                        rig.PlayFrom(100 + end * 2 / ModulatorRig::kSampleRate);
                    }
                }
                rig.Process(0, 1);
                outputs.push_back(rig.GetOutput());
            }
            // Random is held to this too: new rigs have to draw the same values, and at the same
            // samples, however many calls it takes.
            for (const double output : outputs) {
                EXPECT_NEAR(output, outputs[0], 1e-6) << static_cast<int>(mode) << plays;
            }
        }
    }
}

TEST(YLFO, AllocatesNothingWhileItRuns)
{
    ModulatorRig rig;
    const std::vector<float> signal = ModulatorRig::MakeTone(330, 0.3, 4096);
    rig.modulator.automationW = true;
    rig.modulator.follower.bandPassMin.asFloat.value = 2;
    rig.modulator.follower.rmsLength.asFloat.value = 0.01;
    rig.modulator.AddTarget(0, rig.adapter.FindParameterIndex("Tone - Gain"));
    rig.modulator.envelope.mode = YLFOEnvelopeMode::Audio;
    // Two channels are given, matching the 2 passed to ProcessBlock. Any further pointers are null
    // through the initialization.
    const float* const inputs[kGroupStride] = {signal.data(), signal.data()};
    const YPluginTimeInfo time;
    for (const Mode mode : {Mode::Normal, Mode::Envelope, Mode::MIDIEnvelope, Mode::Random, Mode::Pitch}) {
        rig.modulator.mode = mode;
        // ProcessBlock is called directly and not through the rig, so the test takes the adapter's
        // lock itself.
        const YLockGuard guard(rig.adapter.pluginMutex);
        // The largest block comes first, before counting starts, so buffers may still grow here.
        // The blocks of 1, 2, 4 and so on up to 4096 then have to do with what is there.
        rig.modulator.ProcessBlock(time, inputs, 4096, 2);
        const AllocationCounter allocations;
        for (int32_t count = 1; count <= 4096; count *= 2) {
            rig.modulator.ProcessBlock(time, inputs, count, 2);
        }
        EXPECT_EQ(allocations.GetCount(), 0) << static_cast<int>(mode);
    }
}

// ---- Targets

TEST(YLFO, LeadsFurtherTargetsByTheRangeOfTheFirst)
{
    ModulatorRig rig;
    const int32_t other = rig.adapter.FindParameterIndex("LFO 3 - Automated value");
    rig.modulator.AddTarget(0, other);
    YLFOParameter& first = rig.modulator.GetFirstTarget();
    YLFOParameter& second = *rig.modulator.GetTargets()[1];
    first.rangeMode = YRangeMode::Interval;
    first.value.asFloat.value = 0.2;
    first.maxValue.asFloat.value = 0.6;
    second.invert = true;
    // The output now comes from automatedValue, and 1 is its top. The first target goes to the
    // upper end of 0.2 to 0.6, the inverted second one to the lower end of its range.
    rig.modulator.automationR = true; // a steady output
    rig.modulator.automatedValue.asFloat.value = 1;

    rig.Process(0, 1);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), 0.6);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(other), 0) << "all of its own range";

    // Inverted within the first target's 0.2 to 0.6, the top of the output becomes 0.2.
    second.useFirstRange = true;
    rig.Process(0, 1);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(other), 0.2);

    // Half the range around the middle runs from 0.25 to 0.75, and the inverted top lands on 0.25.
    second.useFirstRange = false;
    rig.adapter.SetParameter(
        rig.adapter.FindParameterIndex("LFO 1 - Parameter 2 Range"), 0.5, YParameterChange::Notify);
    rig.Process(0, 1);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(other), 0.25) << "as the host sets it";
}

TEST(YLFO, GivesValuesBackWhenItIsSwitchedOff)
{
    enum class Way { Box, SwitchOff, Host, HostWithRestoring, HostAfterPreparing };
    for (const Way way :
        {Way::Box, Way::SwitchOff, Way::Host, Way::HostWithRestoring, Way::HostAfterPreparing}) {
        ModulatorRig rig;
        const int32_t enabled = rig.adapter.FindParameterIndex("LFO 1 - Enabled");
        // The modulator is off while 0.3 is set, so switching it on again takes 0.3 as the value
        // to give back.
        rig.modulator.SwitchByBox(false);
        rig.adapter.SetParameter(rig.driven, 0.3, YParameterChange::Notify);
        rig.modulator.SwitchByBox(true);
        rig.modulator.mode = Mode::Random;
        rig.Process(0, 1000);
        const double modulated = rig.adapter.GetParameter(rig.driven);
        ASSERT_GT(std::abs(modulated - 0.3), 1e-3);

        switch (way) {
        case Way::Box: rig.modulator.SwitchByBox(false); break;
        case Way::SwitchOff: rig.modulator.SwitchOff(); break;
        // The cases build on each other by falling through. Preparing again while the parameter is
        // modulated must not turn the modulated value into the backup.
        case Way::HostAfterPreparing: rig.adapter.InitProcessing(); [[fallthrough]];
        case Way::HostWithRestoring: rig.modulator.restoreWhenDisabled = true; [[fallthrough]];
        case Way::Host: rig.adapter.SetParameter(enabled, 0, YParameterChange::Notify); break;
        }
        // A switch by the host may take effect as late as the next block, and a modulator still
        // running would move the parameter in it.
        rig.Process(0, 32);
        EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), way == Way::Host ? modulated : 0.3)
            << static_cast<int>(way);
        EXPECT_FALSE(rig.modulator.IsRunning());
    }
}

TEST(YLFO, RemembersTheValuesFromWhichTheHostSwitchesItOn)
{
    ModulatorRig rig;
    const int32_t enabled = rig.adapter.FindParameterIndex("LFO 1 - Enabled");
    rig.modulator.SwitchByBox(false);
    rig.modulator.restoreWhenDisabled = true;
    rig.modulator.mode = Mode::Random;
    // The second round uses another value, so a backup left from the first round would show up as
    // 0.3 instead of 0.7.
    for (const double before : {0.3, 0.7}) {
        rig.adapter.SetParameter(rig.driven, before, YParameterChange::Notify);
        rig.adapter.SetParameter(enabled, 1, YParameterChange::Notify);
        rig.Process(0, 1000);
        ASSERT_GT(std::abs(rig.adapter.GetParameter(rig.driven) - before), 1e-3);
        rig.adapter.SetParameter(enabled, 0, YParameterChange::Notify);
        rig.Process(0, 32);
        EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), before);
    }

    rig.modulator.restoreWhenDisabled = false;
    // Without restoring, the host's switching off leaves the modulated value in place. The backup
    // from that run must not be written later, when the target changes, over the 0.4 set in
    // between.
    for (const double on : {1, 0}) {
        rig.adapter.SetParameter(enabled, on, YParameterChange::Notify);
        rig.Process(0, 1000);
    }
    rig.adapter.SetParameter(rig.driven, 0.4, YParameterChange::Notify);
    rig.modulator.AssignTarget(0, 0);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), 0.4) << "it was not driving";
}

TEST(YLFO, EditsItsTargets)
{
    ModulatorRig rig;
    YLFO& modulator = rig.modulator;
    const int32_t gain = rig.adapter.FindParameterIndex("Tone - Gain");
    const int32_t steps = rig.adapter.FindParameterIndex("Tone - Steps");
    const auto getParameters = [&] {
        std::vector<int32_t> parameters;
        for (const YLFOParameter* target : modulator.GetTargets()) {
            parameters.push_back(target->parameterIndex);
        }
        return parameters;
    };
    EXPECT_FALSE(modulator.DeleteTarget(0)) << "one always stays";
    EXPECT_TRUE(modulator.GetFirstTarget().parameterEnabled);

    const double backup = rig.adapter.GetParameter(gain);
    modulator.AddTarget(0, gain);
    // A new target goes right behind the given index, so steps, added last, comes before gain.
    modulator.AddTarget(0, steps);
    EXPECT_EQ(getParameters(), (std::vector{rig.driven, steps, gain}));

    for (const int32_t parameter : {rig.driven, gain}) {
        rig.adapter.SetParameter(parameter, 0.9, YParameterChange::Notify); // as if modulated
    }
    const YLFOParameter* const first = &modulator.GetFirstTarget();
    // Deleting the first target gives its parameter back, and the next target's settings move into
    // the same object. The object itself has to stay, as the check of its address shows.
    EXPECT_TRUE(modulator.DeleteTarget(0));
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), 0.5);
    // Pointing a target elsewhere ends the modulation of its old parameter, so gain gets its
    // backup back.
    modulator.AssignTarget(1, rig.driven);
    EXPECT_EQ(getParameters(), (std::vector{steps, rig.driven}));
    EXPECT_EQ(&modulator.GetFirstTarget(), first) << "host parameters are bound to it";
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(gain), backup);
}

TEST(YLFO, GivesBackOnlyWhatItHasMoved)
{
    ModulatorRig rig;
    const auto get = [&] { return rig.adapter.GetParameter(rig.driven); };
    const auto set = [&](double value) {
        rig.adapter.SetParameter(rig.driven, value, YParameterChange::Notify);
    };
    YLFOParameter& target = rig.modulator.GetFirstTarget();
    rig.modulator.mode = Mode::Random;
    rig.Process(0, 1000);
    rig.modulator.EnableTarget(target, false);
    EXPECT_DOUBLE_EQ(get(), 0.5);
    set(0.2);
    // The target is disabled, so this block leaves 0.2 alone. Its backup of 0.5 was used up when
    // it was disabled, and switching off must not write it again.
    rig.Process(0, 1000);
    rig.modulator.SwitchByBox(false);
    EXPECT_DOUBLE_EQ(get(), 0.2) << "the user has set it since";

    rig.modulator.SwitchByBox(true);
    set(0.3);
    // The modulator is already on, so it is enabling the target that has to take 0.3 as the new
    // backup.
    rig.modulator.EnableTarget(target, true);
    rig.Process(0, 1000);
    ASSERT_NE(get(), 0.3);
    rig.modulator.SwitchByBox(false);
    EXPECT_DOUBLE_EQ(get(), 0.3);

    YLFO& unused = rig.adapter.modulators[1];
    unused.SwitchByBox(true);
    rig.adapter.SetParameter(0, 0.9, YParameterChange::Notify);
    // The value is read back instead of assuming 0.9, so the check holds whatever the parameter
    // makes of the number it was given.
    const double moved = rig.adapter.GetParameter(0);
    unused.SwitchByBox(false);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(0), moved) << "a new modulator has no target";
}

TEST(YLFO, SharesAParameterWithOtherTargets)
{
    ModulatorRig twice;
    twice.modulator.mode = Mode::Random;
    twice.Process(0, 1000);
    // The parameter is already modulated when it is added a second time. The new target has to
    // take over the backup of 0.5, not the value of the moment.
    twice.modulator.AddTarget(0, twice.driven);
    twice.modulator.SwitchByBox(false);
    EXPECT_DOUBLE_EQ(twice.adapter.GetParameter(twice.driven), 0.5);

    for (const int32_t firstOff : {0, 1}) {
        ModulatorRig rig;
        YLFO& second = rig.adapter.modulators[1];
        rig.modulator.mode = second.mode = Mode::Random;
        rig.Process(0, 1000);
        // The second modulator joins a parameter that the first is already moving. Whichever is
        // switched off last has to give back 0.5, so neither may keep a modulated value as its
        // backup.
        second.AssignTarget(0, rig.driven);
        second.GetFirstTarget().parameterEnabled = true;
        second.SwitchByBox(true);
        rig.Process(0, 1000);
        rig.adapter.modulators[firstOff].SwitchByBox(false);
        rig.Process(0, 1000);
        rig.adapter.modulators[1 - firstOff].SwitchByBox(false);
        EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), 0.5) << firstOff;
    }
}

TEST(YLFO, RemembersWhatChangesWhileAllAreOff)
{
    ModulatorRig rig;
    rig.modulator.mode = Mode::Random;
    // Storing and loading while modulators are off rebuilds their settings, which must not bring
    // back an older backup.
    const auto loadAgain = [&] {
        YXMLItem state("settings");
        rig.adapter.StoreLFO({YStoreMode::Store, state});
        rig.adapter.StoreLFO({YStoreMode::Load, state});
    };
    const auto switchAgain = [&] {
        rig.modulator.SwitchByBox(false);
        rig.modulator.SwitchByBox(true);
    };
    // The value differs in each round, so one remembered from the round before cannot pass.
    double value = 0.1;
    for (const std::function<void()>& action :
        std::initializer_list<std::function<void()>>{[] {}, loadAgain, switchAgain}) {
        rig.Process(0, 1000);
        rig.adapter.ToggleModulators();
        action();
        // The parameter is set after the action, while everything is off. This value, not the one
        // from before the first toggle, has to be the backup once the modulators are on again.
        rig.adapter.SetParameter(rig.driven, value, YParameterChange::Notify);
        rig.adapter.ToggleModulators();
        rig.Process(0, 1000);
        ASSERT_NE(rig.adapter.GetParameter(rig.driven), value);
        rig.adapter.ToggleModulators();
        EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), value);
        // The fourth toggle of the round leaves the modulators on, as the next round expects.
        rig.adapter.ToggleModulators();
        value += 0.1;
    }
}

TEST(YLFO, StandsStillWhileItLearns)
{
    ModulatorRig rig;
    EXPECT_EQ(ToStd(rig.adapter.GetModulatorCaption(0)), "Modulator 1");
    rig.modulator.StartLearn(YLearn::KeepTargets);
    EXPECT_EQ(ToStd(rig.adapter.GetModulatorCaption(0)), "REC");
    // Learning pauses the modulation, so the parameter keeps 0.3 through the next block.
    rig.adapter.SetParameter(rig.driven, 0.3, YParameterChange::Notify);
    rig.Process(0, 1000);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), 0.3);

    // Clearing the targets gives the parameter its old value of 0.5, although 0.3 was set while
    // learning.
    rig.modulator.StartLearn(YLearn::ClearTargets);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), 0.5) << "it is no target any more";
}

// Hosts move parameters on the audio thread.
TEST(YLFO, LearnsWhatTheHostMovesButNotWhatModulatorsDo)
{
    ModulatorRig rig;
    // The first modulator keeps moving its target and also writes its own value as a host
    // parameter. The learner must take neither of them, so it ends up with a single target.
    rig.modulator.automationW = true;
    YLFO& learner = rig.adapter.modulators[1];
    learner.SwitchByBox(true);
    learner.StartLearn(YLearn::ClearTargets);
    const int32_t moved = rig.adapter.FindParameterIndex("Tone - Gain");
    // Moves can arrive on the audio thread, where waiting for memory could interrupt the sound, so
    // noting them must not allocate.
    const AllocationCounter allocations;
    // The lowest and highest values become the range, 0.25 to 0.75. The last one, 0.4, is inside
    // it and is what the parameter gets back later.
    for (const double value : {0.25, 0.75, 0.4}) {
        rig.adapter.SetParameterIfChanged(moved, value, YParameterChange::Notify);
    }
    EXPECT_EQ(allocations.GetCount(), 0);
    for (int i = 0; i < 10; ++i) {
        rig.Process(0, 1000);
    }
    learner.FinishLearn();
    ASSERT_EQ(learner.GetTargets().GetCount(), 1);
    const YLFOParameter& target = learner.GetFirstTarget();
    EXPECT_EQ(target.parameterName, "Tone - Gain");
    EXPECT_DOUBLE_EQ(target.value.GetFloat(), 0.25);
    EXPECT_DOUBLE_EQ(target.maxValue.GetFloat(), 0.75);

    rig.Process(0, 1000);
    ASSERT_NE(rig.adapter.GetParameter(moved), 0.4);
    learner.SwitchByBox(false);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(moved), 0.4) << "as the host left it";
}

// ---- As a host parameter

TEST(YLFO, RecordsAndPlaysItsValue)
{
    ModulatorRig rig;
    TestHost host(rig.adapter);
    const int32_t recorded = rig.adapter.FindParameterIndex("LFO 1 - Automated value");
    rig.modulator.mode = Mode::Random;
    // With both on, writing comes first: the random source still runs and its value goes to the
    // host. Reading alone would have left the default of 0.5.
    rig.modulator.automationR = rig.modulator.automationW = true;
    rig.Process(0, 500);
    const double value = rig.adapter.GetParameter(rig.driven);
    EXPECT_NE(value, 0.5);
    EXPECT_DOUBLE_EQ(host.values[recorded], value);

    // Once writing is off, the host's value replaces the source, and over the full range 0.75
    // arrives unchanged.
    rig.modulator.automationW = false;
    rig.adapter.SetParameter(recorded, 0.75, YParameterChange::Notify);
    rig.Process(0, 500);
    EXPECT_DOUBLE_EQ(rig.adapter.GetParameter(rig.driven), 0.75);
}

TEST(YLFO, ShowsItsSettingsToHosts)
{
    TestAdapter adapter(TestAdapter::Order::OfCreation);
    const int32_t first = adapter.FindParameterIndex("LFO 1 - Enabled");
    // Offsets count from the modulator's first parameter. Each modulator takes 140, so offset 140
    // is already the next one's Enabled. A parameter inserted in between shifts those behind it
    // and fails here, as does a changed default or text format.
    static constexpr struct {
        int32_t offset;
        const char* identifier;
        const char* text;
    } cases[] = {
        {3, "LFO 1 - Range", "100.0%"},
        {12, "LFO 1 - Parameter 4 Range", "100.0%"},
        {13, "LFO 1 - Frequency", "0.1000 Hz"},
        {14, "LFO 1 - Length", "1 / 4"},
        {90, "LFO 1 - Automated value", "50.0%"},
        {103, "LFO 1 - Follower - Bandpass Q", "0.71"},
        {105, "LFO 1 - Envelope - Threshold on", "-7.50 dB"},
        {125, "LFO 1 - Randomizer - Interval size", "180\u00b0 (50.0%)"},
        {133, "LFO 1 - Pitch - Max recognized frequency", "2000 Hz"},
        {139, "LFO 1 - Pitch - Auto-tune depth", "50.0%"},
        {140, "LFO 2 - Enabled", "Off"},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(ToStd(adapter.GetParameterID(first + each.offset)), each.identifier);
        EXPECT_EQ(ToStd(adapter.GetParameterValueName(first + each.offset)), each.text) << each.identifier;
    }
}

// ---- By chance

TEST(YLFO, GetsRandomTargetsOfItsOwn)
{
    // Declared before the rig, the folder is destroyed after it and so exists for as long as the
    // rig does.
    const ScratchFolder withoutPresets;
    ModulatorRig rig;
    YEffectAdapter& adapter = rig.adapter;
    for (int32_t i = 0; i < 20; ++i) {
        adapter.RestoreAllModulators();
        const int32_t former = adapter.modulators[0].GetFirstTarget().parameterIndex;
        // A stale backup is planted on the target about to be replaced. If generating gave it
        // back, the parameter would jump from 0 to 0.9.
        adapter.modulators[0].GetFirstTarget().valueBackup = 0.9; // of long ago
        adapter.SetParameter(former, 0, YParameterChange::Notify);
        const double before = adapter.GetParameter(former);
        adapter.GenerateRandomModulators();
        EXPECT_DOUBLE_EQ(adapter.GetParameter(former), before);

        bool isEnabled = true;
        for (const YLFO& modulator : adapter.modulators) {
            // False counts as less than true, so once one modulator is off, a later one that is on
            // fails.
            EXPECT_LE(modulator.enabled.asSwitch.value, isEnabled) << "the first ones are on";
            isEnabled = modulator.enabled.asSwitch.value;
            std::set<int32_t> parameters;
            for (const YLFOParameter* target : modulator.GetTargets()) {
                if (isEnabled) {
                    EXPECT_DOUBLE_EQ(target->valueBackup, adapter.GetParameter(target->parameterIndex));
                }
                // Inserting fails for a parameter that is already in the set, so two targets of
                // one modulator cannot share one. Together with the size check, this limits a
                // modulator to three targets.
                EXPECT_TRUE(parameters.insert(target->parameterIndex).second);
            }
            EXPECT_LE(parameters.size(), 3u);
        }
    }
}
