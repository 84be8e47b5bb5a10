/*
 * Drives the harmonizer effect as a host, an editor and a keyboard would, and checks what each of
 * them sees: latency, parameter texts, key reports, stored settings and locking. Most tests build
 * a HarmonizerPlayer for a mode, start it at a sample rate, change keys or parameters, and then
 * read a pitch ratio or the peak of what Play returns. Where key reports matter, a RecordingPlugin
 * takes the host's place in the effect's key adapter for as long as it lives. Keys count from note
 * 36, so key 24 is note 60, which plays the sound unshifted.
 */
#include "tests/effect/HarmonizerPlayer.h"

#include "plugin/YPluginHost.h"
#include "tests/TextPrinting.h"

#include <atomic>
#include <thread>
#include <vector>

using enum PitchParameter::Index;

namespace {

// Knows the keys of an effect as host parameters, behind ten others.
class RecordingPlugin : public YAudioPlugin {
public:
    // Unlike 0, this offset tells host indices from key numbers, so mixing up the two would show
    // in the reports.
    static constexpr int32_t kFirstIndex = 10;

    // The effect has to outlive this object, which keeps a reference to the effect's own adapter.
    // The tests declare it after the player, so it goes first.
    explicit RecordingPlugin(YPitchAudioEffectPlugin& effect)
        : keys(*effect.info.specialParameters[0].adapter)
    {
        keys.plugin = this;
        keys.firstIndex = kFirstIndex;
    }
    // The player is still there after this object, and its adapter would otherwise hold a dangling
    // pointer.
    ~RecordingPlugin() override { keys.plugin = nullptr; }

    void OnParameterChange(int32_t index, double value) override
    {
        // Turns the host's index back into a key: index 41 is recorded as key 31.
        reports.emplace_back(index - kFirstIndex, value);
    }
    void Process(float* const*, float* const*, int32_t) override { }

    AutomationAdapter& keys;
    std::vector<std::pair<int32_t, double>> reports;
};

using Reports = decltype(RecordingPlugin::reports);

// Asks the voices for their ratio and not the sound, so nothing has to be played first. Without
// other shifts it is 2^((key - 24) / 12). The channel matters once Width sets the two sides apart.
double GetRatio(const HarmonizerPlayer& player, int32_t key, int32_t channel = 0)
{
    return player.effect.GetVoices().GetRatio(key, channel);
}

TEST(YPitchAudioEffectPlugin, IsMadeAndDrivenThroughItsEntry)
{
    std::unique_ptr<YPluginHost> host;
    // Asserts, as the next lines dereference the host, which stays empty if creation fails.
    ASSERT_EQ(YPluginSystem::CreatePlugin("Harmonizer", YPitchAudioEffectPluginInterface, host),
        YPluginSystem::Result::Success);
    const YPluginInfo& info = *host->GetInfo();
    EXPECT_EQ(info.flags.Get(), 0x26u);
    EXPECT_EQ(info.descriptorCount, 17);
    EXPECT_EQ(info.specialParameters[0].name, "Harmony");
    EXPECT_EQ(info.specialParameters[0].adapter->GetParameterCount(), 60);

    // Frames are sized by the sample rate, which is unknown until InitProcessing, so there is no
    // latency to report yet.
    EXPECT_EQ(host->SendOpcode(YPluginOpcode::GetLatency), 0);
    const double sampleRate = 44100;
    // The rate is handed over by its address, so the variable must live until the opcode has been
    // sent.
    YPluginCallArgs arguments(2, &sampleRate);
    EXPECT_EQ(host->SendOpcode(YPluginOpcode::InitProcessing, arguments), 0);
    EXPECT_EQ(host->SendOpcode(YPluginOpcode::GetLatency), 2048);
    EXPECT_EQ(host->SendOpcode(YPluginOpcode::GetTailSize), 4096);
}

TEST(YPitchAudioEffectPlugin, FitsTheFramesToTheSampleRate)
{
    // Modes 0 and 1 work without delay. In the others the latency grows in powers of two with the
    // rate: mode 6 has 2048 at 44100, and at 3072000, which is 64 times 48000, it has 64 * 2048 =
    // 131072.
    const struct {
        int32_t mode;
        double sampleRate;
        int32_t latency;
    } cases[] = {{0, 44100, 0}, {1, 44100, 0}, {2, 44100, 1024}, {3, 48000, 2048}, {3, 96000, 4096},
        {4, 176400, 8192}, {5, 22050, 512}, {6, 44100, 2048}, {6, 16 * 192000, 131072}};
    for (const auto& [mode, sampleRate, latency] : cases) {
        HarmonizerPlayer player(mode);
        player.Start(sampleRate);
        EXPECT_EQ(player.effect.GetLatency(), latency) << mode << " at " << sampleRate;
        // With a shorter tail, a host could stop asking for sound before the delayed end has come
        // out.
        EXPECT_GE(player.effect.GetTailSize(), latency) << mode << " at " << sampleRate;
    }
}

// Else it would depend on what was called before whether an address is taken from there.
[[gnu::noinline]] void LeaveNoAddressesOnTheStack()
{
    // Volatile, or the compiler could drop writes to an array that nobody reads. The 32 KB lie
    // where the next call will have its own locals.
    volatile uint64_t places[4096];
    for (volatile uint64_t& place : places) {
        place = ~uint64_t{0};
    }
}

TEST(YPitchAudioEffectPlugin, BearsThatAllChannelsAreOff)
{
    for (int32_t mode = 0; mode < HarmonizerPlayer::kModes; ++mode) {
        HarmonizerPlayer player(mode);
        // With no channels, the null pointers given to Process are valid as long as nothing reads
        // through them.
        player.Start(44100, 0);
        LeaveNoAddressesOnTheStack();
        player.effect.Process(nullptr, nullptr, nullptr, 64);
    }
}

TEST(YPitchAudioEffectPlugin, EnablesTheParametersOfTheMode)
{
    // One mode of each kind: 1 works without frames, 3 shifts the pitch that comes in, and 6 puts
    // its own notes in place of it.
    for (const int32_t mode : {1, 3, 6}) {
        HarmonizerPlayer player(mode);
        player.Start();
        const auto isEnabled = [&](PitchParameter::Index index) {
            return player.Get(index).flags.Has(YParameterDescriptor::Enabled);
        };
        EXPECT_EQ(isEnabled(GrainSize), mode == 1);
        EXPECT_EQ(isEnabled(Sharpness), mode != 1);
        EXPECT_EQ(isEnabled(Tune), mode == 6);
    }
}

TEST(YPitchAudioEffectPlugin, ReadsAndWritesTheDryWetText)
{
    HarmonizerPlayer player(3);
    YParameterDescriptor& dryWet = player.Get(DryWet);
    EXPECT_EQ(dryWet.GetValueText(), "100% wet, 0% dry");
    // Text is read in percent, so 150 becomes 1.5. Beyond 1 the wet part stays full and the excess
    // is the dry part.
    EXPECT_EQ(dryWet.converter(dryWet, "150"), "");
    EXPECT_EQ(dryWet.GetFloat(), 1.5);
    EXPECT_EQ(dryWet.GetValueText(), "100% wet, 50% dry");
    dryWet.SetFloat(0.5);
    EXPECT_EQ(dryWet.GetValueText(), "50% wet, 100% dry");
}

TEST(YPitchAudioEffectPlugin, AddsUpThePitch)
{
    HarmonizerPlayer player(3, {24, 36});
    player.Start(44100, 2);
    EXPECT_EQ(GetRatio(player, 24), 1);
    EXPECT_EQ(GetRatio(player, 36), 2);

    // These add up to -12 + 2 - 0.5 - 1.5 = -12 semitones, which cancels the octave of key 36.
    // What remains is the width of 12, half of it down on the left and half up on the right:
    // 2^(-6/12) and 2^(6/12).
    player.Get(Octaves).SetInteger(-1);
    player.Get(Semitones).SetInteger(2);
    player.Get(Cents).SetFloat(-50);
    player.Get(Pitch).SetFloat(-1.5);
    player.Get(Width).SetFloat(12);
    player.effect.OnParametersChanged();
    EXPECT_NEAR(GetRatio(player, 36, 0), std::sqrt(0.5), 1e-12);
    EXPECT_NEAR(GetRatio(player, 36, 1), std::sqrt(2), 1e-12);
}

TEST(YPitchAudioEffectPlugin, FollowsThePitchBend)
{
    HarmonizerPlayer player(3);
    player.Start();
    YMIDIProcessorBase& midi = *player.effect.info.midiProcessor;
    // A wheel pushed all the way up raises the pitch by two semitones.
    midi.ProcessPitchBend(0, 0, 0, 1);
    EXPECT_NEAR(GetRatio(player, 24), std::exp2(2 / 12.0), 1e-12);
    // A wheel of 14 bits has no exact middle: 8192 of 16383, scaled to -1 to 1, is 0.00006. The
    // ratio must still be exactly 1, or a wheel at rest would detune the voices.
    midi.ProcessPitchBend(0, 0, 0, 0.00006); // the wheel's centre
    EXPECT_EQ(GetRatio(player, 24), 1);
}

TEST(YPitchAudioEffectPlugin, ReportsKeysToTheHost)
{
    HarmonizerPlayer player(3);
    player.Start();
    RecordingPlugin host(player.effect);
    YMIDIProcessorBase& midi = *player.effect.info.midiProcessor;

    // The opposite value goes first, for hosts that ignore a value they know.
    midi.ProcessNote({.note = 67, .on = true});
    // The key is on already, so the repeated note adds no report.
    midi.ProcessNote({.note = 67, .on = true});
    EXPECT_EQ(host.reports, (Reports{{31, 0}, {31, 1}}));
    // One note below the lowest key and one above the highest, as the 60 keys span notes 36 to 95.
    midi.ProcessNote({.note = 35, .on = true});
    midi.ProcessNote({.note = 96, .on = true});
    EXPECT_EQ(host.reports.size(), 2u) << "these notes belong to no key";

    host.reports.clear();
    // The chord consists of keys 24, 28 and 31. Key 24 was on by hand before and is not reported,
    // while 31, so far held by its note, is reported again.
    player.effect.OnRootNoteClick(0);
    EXPECT_EQ(host.reports, (Reports{{28, 0}, {28, 1}, {31, 0}, {31, 1}})) << "now by hand";

    host.reports.clear();
    player.effect.OnResetClick();
    EXPECT_EQ(host.reports, (Reports{{28, 1}, {28, 0}, {31, 1}, {31, 0}}));
}

TEST(YPitchAudioEffectPlugin, ReportsAndReleasesKeysThatTheHostOrAStateHasSwitchedOn)
{
    HarmonizerPlayer player(3);
    // With envelopes, a key that goes off has to release its voice, so a missed release can be
    // heard.
    player.effect.GetADSREnabled() = true;
    player.Start();
    RecordingPlugin host(player.effect);
    YXMLItem state("state");
    host.keys.SetParameter(31, 1, YParameterChange::Notify);
    player.effect.SaveSettings(state);

    // The first round has key 31 from the host, the second from the stored state. Both must leave
    // the effect knowing that the key is on, or switching it off would neither be reported nor end
    // the voice.
    for (const bool isLoaded : {false, true}) {
        if (isLoaded) {
            player.effect.LoadSettings(state);
        }
        host.reports.clear();
        // Writing to the keys tells nobody. ApplyKeyChanges finds what differs, reports it and
        // releases the voices.
        player.effect.GetHarmony().keys[31] = false; // a click on the piano
        player.effect.ApplyKeyChanges();
        EXPECT_EQ(host.reports, (Reports{{31, 1}, {31, 0}}));
        player.effect.GetHarmony().keys[24] = false;
        player.effect.ApplyKeyChanges();
        // A second for the release and the latency to run out before silence is expected.
        player.Play(Tone{440}.Make(1), 64);
        EXPECT_LT(FindPeak(player.Play(Tone{440}.Make(0.2), 64)), 0.001) << "a voice hangs";
        player.effect.OnResetClick();
    }
}

TEST(YPitchAudioEffectPlugin, TellsTheEditorOfClicksOutsideItsLock)
{
    struct Editor : YEventTarget {
        void OnHarmony(YOnNotifyParams& params)
        {
            // Another thread can take the lock meanwhile.
            auto& effect = static_cast<YPitchAudioEffectPlugin&>(*params.sender);
            // Trying on this thread would prove nothing if the lock lets its owner in twice. The
            // join keeps the click waiting inside its notification until the attempt is over.
            std::thread([&] {
                gotLock = effect.lock->Lock(0) == 0;
                if (gotLock) {
                    effect.lock->Unlock();
                }
            }).join();
        }
        // Stays false if the handler isn't called at all, so the one check at the end covers that
        // too.
        bool gotLock = false;
    };
    HarmonizerPlayer player(3);
    Editor editor;
    player.effect.OnHarmonyChanged.AddHandler<&Editor::OnHarmony>(&editor);
    player.effect.OnRootNoteClick(5);
    EXPECT_TRUE(editor.gotLock);
}

TEST(YPitchAudioEffectPlugin, AutomatesKeys)
{
    HarmonizerPlayer player(3);
    player.Start();
    RecordingPlugin host(player.effect);
    host.keys.SetParameter(31, 1, YParameterChange::Notify);
    EXPECT_EQ(host.keys.GetParameter(31), 1);
    EXPECT_EQ(host.keys.GetParameterValueName(31), "On");
    // Exactly one half still counts as off.
    EXPECT_EQ(host.keys.GetParameterValueNameFrom01(31, 0.5), "Off");
    for (const auto& [text, value] : {std::pair("1", 1), {"0", 0}, {"On", 1}, {"Off", 0}}) {
        EXPECT_EQ(host.keys.ParseParameterValueName(31, text), value) << text;
    }
    EXPECT_NEAR(GetRatio(player, 31), std::exp2(7 / 12.0), 1e-12);
    EXPECT_TRUE(host.reports.empty()) << "the host knows already";

    host.keys.Randomize(0.5);
    EXPECT_EQ(host.keys.GetParameter(31), 1) << "only a full randomisation draws keys";
}

// A modulator sets its key anew many times a second, which must not start the note again.
TEST(YPitchAudioEffectPlugin, StartsTheEnvelopeOnlyWhenAKeyChanges)
{
    HarmonizerPlayer player(1, {});
    player.effect.GetADSR().attack = 0.05;
    player.effect.GetADSR().sustain = 1;
    player.effect.GetADSREnabled() = true;
    player.Start();
    YAudioPlugin::AutomationAdapter& keys = *player.effect.info.specialParameters[0].adapter;
    const std::vector<float> input = Tone{440}.Make(0.02);
    float peak = 0;
    // Each round lasts 20 ms of an attack of 50 ms. If setting the key restarted the envelope,
    // even the last round would end early in the attack, whereas ten rounds without a restart last
    // 200 ms.
    for (int32_t i = 0; i < 10; ++i) {
        keys.SetParameter(31, 1, YParameterChange::Notify);
        peak = FindPeak(player.Play(input));
    }
    EXPECT_GT(peak, 0.3f);
}

TEST(YPitchAudioEffectPlugin, KeepsAKeyThatIsOnByHandWhenItsNoteEnds)
{
    for (const bool hasEnvelope : {false, true}) {
        HarmonizerPlayer player(1);
        player.effect.GetADSR().attack = player.effect.GetADSR().release = 0.05;
        player.effect.GetADSREnabled() = hasEnvelope;
        player.Start();
        RecordingPlugin host(player.effect);
        YMIDIProcessorBase& midi = *player.effect.info.midiProcessor;
        const std::vector<float> input = Tone{441}.Make(0.3); // whole periods
        const auto play = [&] { return FindPeak(player.Play(input)); };
        // Lets the attack pass, so that the level is that of a settled voice.
        play();
        const float level = play();
        midi.ProcessNote({.note = 60, .on = true});
        EXPECT_EQ(play() > 1.5f * level, hasEnvelope) << "the note has its own attack";
        midi.ProcessNote({.note = 60, .on = false});
        EXPECT_NEAR(play(), level, 0.02f * level);
        EXPECT_EQ(host.reports, Reports());
    }
}

TEST(YPitchAudioEffectPlugin, LetsHeldNotesSoundOnThroughALoad)
{
    HarmonizerPlayer player(1, {});
    player.effect.GetADSR().attack = 0.2;
    player.effect.GetADSR().sustain = 1;
    player.effect.GetADSREnabled() = true;
    player.Start();
    player.effect.info.midiProcessor->ProcessNote({.note = 67, .on = true});
    player.Play(Tone{441}.Make(0.5));
    // Ten milliseconds are a twentieth of the attack, so a restarted envelope would still be far
    // below the level measured before.
    const std::vector<float> input = Tone{441}.Make(0.01);
    const float level = FindPeak(player.Play(input));
    YXMLItem state("state");
    player.effect.SaveSettings(state);
    player.effect.LoadSettings(state);
    EXPECT_GT(FindPeak(player.Play(input)), 0.9f * level) << "the attack starts again";
}

TEST(YPitchAudioEffectPlugin, StoresAndLoadsEverything)
{
    HarmonizerPlayer saved(6, {3, 24, 59});
    saved.effect.GetHarmony().chordType = 4;
    saved.effect.GetADSREnabled() = true;
    saved.effect.GetADSR().attack = 0.25;
    saved.Get(Strumming).SetFloat(0.05);
    YXMLItem item("Settings");
    EXPECT_FALSE(saved.effect.SaveSettings(item));

    HarmonizerPlayer loaded(1);
    // Running in another mode and at another rate, so loading has to switch a player that is
    // already at work.
    loaded.Start(48000);
    EXPECT_FALSE(loaded.effect.LoadSettings(item));
    EXPECT_EQ(loaded.effect.GetHarmony().GetKeys(), saved.effect.GetHarmony().GetKeys());
    EXPECT_EQ(loaded.effect.GetHarmony().chordType, 4);
    EXPECT_TRUE(loaded.effect.GetADSREnabled());
    EXPECT_EQ(loaded.effect.GetADSR().attack, 0.25);
    EXPECT_EQ(loaded.Get(Strumming).GetFloat(), 0.05);
    EXPECT_EQ(loaded.effect.GetLatency(), 2048);
    EXPECT_GT(FindPeak(loaded.Play(Tone{440, 48000}.Make(0.5))), 0.1) << "its envelopes have begun";

    // Settings without an envelope bring back its defaults and don't keep the 0.25 loaded before.
    // The sample rate comes from Start and must survive.
    item.RemoveSubItems("ADSR");
    loaded.effect.LoadSettings(item);
    EXPECT_EQ(loaded.effect.GetADSR().attack, YADSR().attack);
    EXPECT_EQ(loaded.effect.GetADSR().sampleRate, 48000) << "no setting";
}

// Sound, editor and host each have a thread of their own. What would go wrong shows under the sanitizers.
TEST(YPitchAudioEffectPlugin, PlaysWhileEverybodyChangesIt)
{
    for (const int32_t mode : {0, 1, 2}) {
        HarmonizerPlayer player(mode);
        player.effect.GetADSREnabled() = true;
        player.Start(44100, 2);
        std::atomic<bool> isPlaying = true;
        std::thread editor([&] {
            for (int32_t i = 0; isPlaying; ++i) {
                player.effect.GetHarmony().chordSpread = i % 5;
                player.effect.OnRootNoteClick(i % 12);
                player.effect.OnResetClick();
                player.effect.GetADSR().Update();
            }
        });
        std::thread host([&] {
            for (int32_t i = 0; isPlaying; ++i) {
                player.Get(Pitch).SetFloat(i % 12);
                player.Get(DryWet).SetFloat(i % 3);
                player.effect.info.specialParameters[0].adapter->SetParameter(
                    i % 60, i % 2, YParameterChange::Notify);
                player.effect.GetLatency();
                const uint8_t note = static_cast<uint8_t>(YHarmony::kFirstNote + i % 60);
                // A note goes on in one round and off 60 rounds later, so all keys are held before
                // the first is let go.
                player.effect.info.midiProcessor->ProcessNote({.note = note, .on = i % 120 < 60});
            }
        });
        const float peak = FindPeak(player.Play(Tone{440}.Make(0.2), 64));
        // Set only after the sound has been played, so the other threads interfere throughout, and
        // before the joins, which would otherwise wait forever.
        isPlaying = false;
        editor.join();
        host.join();
        EXPECT_LT(peak, 10);
    }
}

} // namespace
