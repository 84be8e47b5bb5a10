/*
 * Checks that keys held by MIDI notes sound like keys that are switched on, yet stay a passing
 * state: they end with their notes and get into no saved state, slot or learned target. Most tests
 * send notes through a HostedInstance, play a block so that they take effect, and compare the keys
 * that are on in a band with the expected set. A host that remembers parameter values stands in
 * where the echo of a played key matters. The tests of block lengths and fades call the plug-in
 * directly, since they choose their own blocks.
 */
#include "tests/product/ProductTest.h"

#include "effect/YPitchAudioEffectPlugin.h"
#include "plugin/YHostMessenger.h"

#include "tests/product/Amplitude.h"
#include "tests/product/HostedInstance.h"

#include <functional>
#include <set>
#include <thread>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace {

constexpr int16_t kMiddleC = 60;
constexpr int32_t kUnshiftedKey = YHarmonyVoices::kUnshiftedKey;
constexpr int16_t ToNote(int32_t key) { return static_cast<int16_t>(key + YHarmony::kFirstNote); }

YHarmony& GetHarmony(YCorvelleAudioEffectPlugin& plugin, int32_t band = 0)
{
    // The cast is unchecked, so the band must hold a pitch effect.
    return static_cast<YPitchAudioEffectPlugin*>(plugin.bands[band].effect)->GetHarmony();
}

using Keys = std::set<int32_t>;

// A key counts as on whether it was switched on in the harmony or is held by a note, so a test
// tells the two apart by what is left after the release.
Keys GetKeys(YCorvelleAudioEffectPlugin& plugin, int32_t band = 0)
{
    Keys keys;
    for (int32_t key = 0; key < YHarmonyVoices::kKeys; ++key) {
        if (GetHarmony(plugin, band).IsOn(key)) {
            keys.insert(key);
        }
    }
    return keys;
}

// Looks in the first band only; the other bands have parameters of their own.
int32_t GetIndex(YCorvelleAudioEffectPlugin& plugin, int32_t key)
{
    return plugin.FindParameterIndex("Band 1 - " + YHarmony::GetKeyName(key));
}

// Remembers the values of all parameters as the plug-in tells them, saves them beside the state, and gives
// them back after it.
class RememberingHost : public HostObject<IComponentHandler> {
public:
    Result beginEdit(uint32_t) override { return Result::Success; }
    Result performEdit(uint32_t id, double value) override
    {
        values[id] = value;
        return Result::Success;
    }
    Result endEdit(uint32_t) override { return Result::Success; }
    Result restartComponent(int32_t) override { return Result::Success; }

    // Also what it has learnt of an edit that waits.
    double GetValue(HostedInstance& instance, int32_t index)
    {
        // Edits may still wait for the host's thread, and this thread plays that part. It delivers
        // until none is left for this parameter; only then is the remembered value up to date.
        while (instance.plugin.GetHostAdapter()->IsEcho(index)) {
            instance.plugin.GetHostAdapter()->DeliverOnHostThread();
        }
        const auto known = values.find(static_cast<uint32_t>(index));
        // A parameter that the host was never told of still has the value that the plug-in
        // reports.
        return known == values.end() ? instance.plugin.GetParameter(index) : known->second;
    }

    std::map<uint32_t, double> values;
};

} // namespace

class PlayedKeys : public ProductTest { };

TEST_F(PlayedKeys, AreNeitherSavedNorBroughtBackByAHostThatRemembersThem)
{
    std::string state;
    // Outlives the instances, so what it learnt from the played one can be given to those opened
    // later. Each instance lets go of it before the instance itself ends.
    RememberingHost host;
    {
        HostedInstance played(MakePlugin());
        played.adapter.setComponentHandler(&host);
        for (const int32_t key : {kUnshiftedKey, 28, 31}) {
            played.PlayNote(ToNote(key), true);
        }
        played.Play(1);
        EXPECT_EQ(GetKeys(played.plugin), (Keys{kUnshiftedKey, 28, 31}));
        state = played.Save();
        EXPECT_EQ(host.GetValue(played, GetIndex(played.plugin, 28)), 1) << "it may record what is played";
        played.adapter.setComponentHandler(nullptr);
    }
    // The second round loads what the first one saved, so a key that slipped into that state would
    // show up here.
    for (int opening = 0; opening < 2; ++opening) {
        HostedInstance opened(MakePlugin());
        opened.adapter.setComponentHandler(&host);
        ASSERT_TRUE(opened.Load(state));
        // All remembered values come with the first block after the load, among them the 1 that
        // the host learnt for key 28 while it was played.
        for (const auto& [id, value] : host.values) {
            opened.changes.Set(id, value);
        }
        opened.Play(1);
        EXPECT_EQ(GetKeys(opened.plugin), Keys{kUnshiftedKey});
        EXPECT_EQ(host.GetValue(opened, GetIndex(opened.plugin, 28)), 0) << "or it would save it again";
        // Saved before the automation below switches the key on, which would rightly be part of
        // the state.
        state = opened.Save();

        // 690 blocks of 64 are 44160 samples, just over a second at 44100 Hz. After that a value
        // from the host is no longer taken for a remembered one.
        opened.Play(44100 / 64 + 1);
        opened.changes.Set(static_cast<uint32_t>(GetIndex(opened.plugin, 28)), 1);
        opened.Play(1);
        EXPECT_EQ(GetKeys(opened.plugin), (Keys{kUnshiftedKey, 28})) << "automation that comes later counts";
        opened.adapter.setComponentHandler(nullptr);
    }
}

// A bypassed plug-in, or one that is not even asked for sound, would else ignore the user for ever.
TEST_F(PlayedKeys, AreSetByTheUserWhetherTheLoadedProjectSoundsOrNot)
{
    std::string state;
    {
        HostedInstance played(MakePlugin());
        played.PlayNote(ToNote(28), true);
        played.Play(1);
        // Set after the note has sounded and before saving, so the loaded project starts out
        // bypassed.
        played.plugin.settings.bypass = true;
        state = played.Save();
    }
    for (const bool hasBlocks : {true, false}) {
        RememberingHost host;
        HostedInstance opened(MakePlugin());
        opened.adapter.setComponentHandler(&host);
        ASSERT_TRUE(opened.Load(state));
        const int32_t index = GetIndex(opened.plugin, 28);
        if (hasBlocks) {
            // Lets more than a second of sound pass, so that the very first change afterwards has
            // to count as the user's.
            opened.Play(44100 / 64 + 1);
        } else {
            // Without blocks no time passes in sound. The first change is taken for the host's
            // memory and refused, and the host is told 0; the same change made again below has to
            // work.
            opened.plugin.SetParameterIfChanged(index, 1, YParameterChange::Notify);
            EXPECT_EQ(GetKeys(opened.plugin), Keys{kUnshiftedKey}) << "the host gives back what it saved";
            EXPECT_EQ(host.GetValue(opened, index), 0);
        }
        opened.plugin.SetParameterIfChanged(index, 1, YParameterChange::Notify);
        EXPECT_EQ(GetKeys(opened.plugin), (Keys{kUnshiftedKey, 28})) << hasBlocks;
        opened.adapter.setComponentHandler(nullptr);
    }
}

TEST_F(PlayedKeys, SoundOnThroughALoadAndAChangeOfSlotWithoutStayingThere)
{
    HostedInstance instance(MakePlugin());
    // Taken before the note, so the load further down brings a state in which key 28 is off, and
    // only the held note can keep it on.
    const std::string state = instance.Save();
    instance.PlayNote(ToNote(28), true);
    instance.Play(1);
    instance.plugin.SelectSlot(1);
    EXPECT_EQ(GetKeys(instance.plugin), (Keys{kUnshiftedKey, 28}));
    ASSERT_TRUE(instance.Load(state));
    EXPECT_EQ(GetKeys(instance.plugin), (Keys{kUnshiftedKey, 28}));

    instance.PlayNote(ToNote(28), false);
    instance.Play(1);
    // Both slots are looked at, since the note began in the first one and ended in the second. A
    // key left behind in either would come back with the change of slot.
    for (const int32_t slot : {0, 1}) {
        instance.plugin.SelectSlot(slot);
        EXPECT_EQ(GetKeys(instance.plugin), Keys{kUnshiftedKey}) << slot;
    }
}

TEST_F(PlayedKeys, EndWhenTheHostOrTheUserStartsThePluginAnew)
{
    const auto switchOn = [](HostedInstance& instance) {
        instance.adapter.setActive(0);
        instance.adapter.setActive(1);
    };
    const auto panic = [](HostedInstance& instance) { instance.plugin.ResetProcessing(); };
    // The plus turns each lambda, which captures nothing, into a plain function pointer, so that
    // both fit in one list.
    for (void (*const start)(HostedInstance&) : {+switchOn, +panic}) {
        HostedInstance instance(MakePlugin());
        // Key 31 is both switched on and played. The new start may take away only the note, so
        // this key stays while key 28 goes.
        GetHarmony(instance.plugin).keys[31] = true;
        instance.PlayNote(ToNote(28), true);
        instance.PlayNote(ToNote(31), true);
        instance.Play(1);
        start(instance);
        EXPECT_EQ(GetKeys(instance.plugin), (Keys{kUnshiftedKey, 31}));
        // A new note has to work after the start, and not only the old ones end.
        instance.PlayNote(ToNote(35), true);
        instance.Play(1);
        EXPECT_EQ(GetKeys(instance.plugin), (Keys{kUnshiftedKey, 31, 35}));
    }
}

// Another thread of the host may wait for the plug-in while it holds what the host needs for the answer.
TEST_F(PlayedKeys, AreToldWhileThePluginIsFree)
{
    class CallingHost : public RememberingHost {
    public:
        // Registers itself here and leaves in the destructor, so it has to be declared after the
        // instance and go before it.
        explicit CallingHost(HostedInstance& instance)
            : instance(instance)
        {
            instance.adapter.setComponentHandler(this);
        }
        ~CallingHost() { instance.adapter.setComponentHandler(nullptr); }
        Result performEdit(uint32_t id, double value) override
        {
            // The locks are tried from another thread, because the calling one might be let in
            // again by a lock that it holds itself. Joining before the return keeps the plug-in
            // inside its call meanwhile.
            std::thread([this] {
                for (YLock* lock :
                    std::initializer_list<YLock*>{&instance.plugin.frameLock, &instance.plugin.pluginMutex}) {
                    // A wait of 0 gives up at once, so a held lock fails the test and does not
                    // hang it.
                    const bool isFree = lock->Lock(0) == 0;
                    EXPECT_TRUE(isFree);
                    if (isFree) {
                        lock->Unlock();
                    }
                }
            }).join();
            return RememberingHost::performEdit(id, value);
        }

    private:
        HostedInstance& instance;
    };
    constexpr uint32_t kAllNotesOffId = 10123;

    HostedInstance instance(MakePlugin());
    CallingHost host(instance);
    const auto index = static_cast<uint32_t>(GetIndex(instance.plugin, 28));
    // Each ending begins with a fresh press. The check for 1 makes sure that the 0 expected later
    // is a change that the host was told of, not a value that was there before.
    const auto press = [&] {
        instance.PlayNote(ToNote(28), true);
        instance.Play(1);
        EXPECT_EQ(host.values[index], 1);
    };
    const std::pair<const char*, std::function<void()>> endings[] = {
        {"release", [&] { instance.PlayNote(ToNote(28), false); }},
        {"all notes off", [&] { instance.changes.Set(kAllNotesOffId, 1); }},
        {"activation", [&] { instance.adapter.setActive(1); }},
    };
    for (const auto& [name, end] : endings) {
        SCOPED_TRACE(name);
        press();
        end();
        instance.Play(1);
        EXPECT_EQ(host.values[index], 0);
    }
}

TEST_F(PlayedKeys, EndWithTheLastOfTheirNotes)
{
    constexpr uint32_t kPedalId = 10064;

    struct Step {
        int16_t channel;
        bool on;
        std::optional<bool> pedal = {}; // moves before the note
    };
    // The key may go off only with the last step of each case. In the third, the pedal keeps the
    // note of channel 6 after its release; when the pedal rises, channel 7 still holds the key
    // until its own release. In the fourth, the rising pedal must not end the note that was
    // pressed again.
    const std::vector<Step> cases[] = {
        {{6, true}, {6, true}, {6, false}, {6, false}}, {{6, true}, {7, true}, {6, false}, {7, false}},
        {{6, true, true}, {7, true}, {6, false}, {7, false, false}}, // the first one's end arrives twice
        {{6, true, true}, {6, false}, {6, true}, {6, false, false}}, // the note is pressed again
    };
    for (const std::vector<Step>& steps : cases) {
        HostedInstance instance(MakePlugin());
        for (const Step& step : steps) {
            if (step.pedal) {
                instance.changes.Set(kPedalId, *step.pedal);
                // The pedal gets a block of its own, so that it has surely moved before the note
                // arrives.
                instance.Play(1);
            }
            // Compares addresses, which works because the loop goes over the steps by reference.
            // Here all but the last step are done, and the key must still be on.
            if (&step == &steps.back()) {
                EXPECT_TRUE(GetHarmony(instance.plugin).IsOn(28)) << &steps - cases;
            }
            instance.PlayNote(ToNote(28), step.on, step.channel);
            instance.Play(1);
        }
        EXPECT_FALSE(GetHarmony(instance.plugin).IsOn(28)) << &steps - cases;
    }
}

// A pulled cable takes the ends of notes along, and that of the pedal.
TEST_F(PlayedKeys, EndInAllBandsWithAResetOfOne)
{
    constexpr uint32_t kPedalId = 10064;

    HostedInstance instance(MakePlugin());
    YCorvelleAudioEffectPlugin& plugin = instance.plugin;
    plugin.CreateDefaultBands(3);
    // Switched on in the second band only, so the reset, which ends what is played in all bands,
    // can be seen to leave this key alone.
    GetHarmony(plugin, 1).keys[31] = true;
    const auto checkKeys = [&](const Keys& played) {
        for (int32_t band = 0; band < 3; ++band) {
            Keys expected = played;
            expected.insert(kUnshiftedKey);
            if (band == 1) {
                expected.insert(31);
            }
            EXPECT_EQ(GetKeys(plugin, band), expected) << band;
        }
    };
    for (const bool pedal : {false, true}) {
        SCOPED_TRACE(pedal);
        // In the second round the pedal goes down and is never raised. The release further down
        // can end the key only if the reset has forgotten the pedal too.
        instance.changes.Set(kPedalId, pedal);
        // Key 28 is pressed twice without a release. If the reset left a count behind, the single
        // press and release below would not switch the key off again.
        for (const int32_t key : {28, 28, 35}) {
            instance.PlayNote(ToNote(key), true);
        }
        instance.Play(1);
        checkKeys({28, 35});
        static_cast<YPitchAudioEffectPlugin*>(plugin.bands[0].effect)->OnResetClick();
        checkKeys({});
        EXPECT_EQ(plugin.GetParameter(GetIndex(plugin, 28)), 0);
        for (const bool on : {true, false}) {
            instance.PlayNote(ToNote(28), on);
            instance.Play(1);
            checkKeys(on ? Keys{28} : Keys{});
        }
    }
}

// An export may use long blocks, and has to sound as what was heard.
TEST_F(PlayedKeys, SoundWhereTheyLieInBlocksOfAnyLength)
{
    // A multiple of all three block sizes, so the last block is full: 65536 samples are 1024
    // blocks of 64 or 8 of 8192.
    constexpr int32_t kLength = 8 * 8192;
    constexpr uint8_t kFifth = kMiddleC + 7, kOctave = kMiddleC + 12;
    // Has to be sorted by time. The first three events share a block even at 64 samples, at the
    // offsets 16, 36 and 46 of the block that starts at 9984. The octave from 45000 to 47000
    // begins and ends within one block of 8192.
    const std::pair<int32_t, YMIDIMessage> song[] = {{10000, {0x9F, kFifth, 100}},
        {10020, {0x9F, kOctave, 100}}, {10030, {0x8F, kOctave, 0}}, {30000, {0x8F, kFifth, 0}},
        {45000, {0x9F, kOctave, 100}}, {47000, {0x8F, kOctave, 0}}};
    // Seven semitones make a ratio of about 1.498, so the tone of 440 Hz is expected at 659.3 Hz.
    // In mode 6 the note itself counts, the G above middle C at 392 Hz.
    const double fifth = std::exp2(7 / 12.0);
    const double middleC = 440 * std::exp2(-9 / 12.0); // the harmonizer sings the notes themselves
    for (const auto& [mode, frequency] :
        {std::pair(0, 440 * fifth), {1, 440 * fifth}, {3, 440 * fifth}, {6, middleC * fifth}}) {
        std::vector<float> expected;
        // The shortest blocks come first and give the sound that the longer ones are compared
        // with.
        for (const int32_t blockSize : {64, 1024, 8192}) {
            SCOPED_TRACE(testing::Message() << "mode " << mode << ", blocks of " << blockSize);
            const auto plugin = MakePlugin();
            plugin->CreateDefaultBands(1);
            plugin->bands[0].effect->info.descriptors[PitchParameter::Mode].asEnum.value = mode;
            plugin->InitProcessing();
            std::vector<float> sound(kLength), right(kLength);
            for (int32_t i = 0; i < kLength; ++i) {
                const double angle = 2 * M_PI * 440 * i / 44100;
                sound[i] = static_cast<float>(0.4 * std::sin(angle) + 0.3 * std::sin(2 * angle)
                    + 0.2 * std::sin(3 * angle)); // of a voice, for the modes that look for its pitch
            }
            auto event = std::begin(song);
            for (int32_t start = 0; start < kLength; start += blockSize) {
                // The event goes on from block to block and stops at the first one beyond the
                // block. Offsets count from the start of the block: with blocks of 1024, the note
                // at 10000 lies 784 samples into the one that starts at 9216.
                for (; event != std::end(song) && event->first < start + blockSize; ++event) {
                    plugin->AddInputEvent({event->first - start, event->second});
                }
                // The same buffers serve as input and output, so the tone is replaced by the
                // result block by block.
                float* const channels[kGroupStride] = {&sound[start], &right[start]};
                plugin->ProcessHostBlock(channels, channels, blockSize, YOutputMode::Replace);
            }
            // Output lags behind the input by the latency, so the window is moved by as much. Its
            // 4096 samples then belong to the stretches before the fifth begins at 10000, while it
            // sounds, and between its end at 30000 and the octave at 45000.
            const auto measure = [&](int32_t start) {
                return GetAmplitude(
                    std::span(sound).subspan(start + plugin->ComputeLatency(), 4096), frequency);
            };
            EXPECT_LT(measure(3000), 0.01) << "before it";
            EXPECT_GT(measure(20000), 0.1);
            EXPECT_LT(measure(36000), 0.01) << "after it";
            if (expected.empty()) {
                expected = sound;
            }
            for (int32_t i = 0; i < kLength; ++i) {
                ASSERT_NEAR(sound[i], expected[i], 1e-5) << i;
            }
        }
    }
}

// The host moves a gain once a block, and the block is cut at each note.
TEST_F(PlayedKeys, LeaveFadesAsTheyAre)
{
    constexpr int32_t kBlockSize = 1024, kLength = 8 * kBlockSize;
    // Filled by the round without notes, which has to come first, and compared with in the round
    // with them.
    std::vector<float> steady;
    for (const bool isPlayed : {false, true}) {
        const auto plugin = MakePlugin();
        std::vector<float> sound(kLength, 0.5f), right(kLength, 0.5f);
        for (int32_t start = 0; start < kLength; start += kBlockSize) {
            // The gains jump in the middle, after four blocks, so the fades start from a settled
            // sound.
            if (start == kLength / 2) {
                for (const char* const name : {"Output gain", "Band gain 1", "Dry/wet"}) {
                    plugin->SetParameter(plugin->FindParameterIndex(name), 0.4, YParameterChange::Notify);
                }
            }
            if (isPlayed) {
                // The note changes no voice and merely cuts each block into 100 and 924 samples. A
                // fade that was finished within the first piece would leave the curve of the uncut
                // block.
                plugin->AddInputEvent({100, YMIDIMessage{0x90, 10, 100}}); // lower than all keys
            }
            float* const channels[kGroupStride] = {&sound[start], &right[start]};
            plugin->ProcessHostBlock(channels, channels, kBlockSize, YOutputMode::Replace);
        }
        if (isPlayed) {
            for (int32_t i = 0; i < kLength; ++i) {
                ASSERT_NEAR(sound[i], steady[i], 0.01) << i;
            }
        }
        steady = sound;
    }
}

// Hosts that play nothing hand notes over without sound. All of them would burst out with the next block.
TEST_F(PlayedKeys, AreNotHeardWhenTheyBeginAndEndWithoutSound)
{
    // The second state turns the envelope on, so the notes are tried with and without one.
    for (const char* const state : {"<settings/>", "<settings><band0 ADSREnabled=\"1\"/></settings>"}) {
        std::vector<float> silent;
        for (const bool isPlayed : {false, true}) {
            HostedInstance instance(MakePlugin());
            ASSERT_TRUE(instance.Load(state));
            instance.Play(100);
            for (const bool on : {true, false}) {
                // The condition sits in the loop so that the silent round makes the same calls to
                // the adapter, only without notes. That leaves the notes as the sole difference
                // between the two sounds.
                for (int16_t key = 25; isPlayed && key < 40; ++key) {
                    instance.PlayNote(ToNote(key), on);
                }
                // Zeroed, it has no samples and no buses: the call brings nothing but the events.
                ProcessData data{};
                data.inputEvents = &instance.events;
                instance.adapter.process(data);
                instance.events.events.clear();
            }
            const std::vector<float> sound = instance.Play(200);
            if (isPlayed) {
                // Exact equality is fair, as each round has a new instance whose tone starts at
                // phase 0.
                EXPECT_TRUE(sound == silent) << state;
            }
            silent = sound;
        }
    }
}

TEST_F(PlayedKeys, SoundInTheBandsOfTheirChannelAndThoseLinkedToThem)
{
    HostedInstance instance(MakePlugin());
    YCorvelleAudioEffectPlugin& plugin = instance.plugin;
    plugin.CreateDefaultBands(3);
    const auto findBands = [&] {
        Keys playing;
        for (int32_t band = 0; band < plugin.GetBandCount(); ++band) {
            // Middle C is played along with key 28, and its release must not switch off the
            // unshifted voice, which was on before.
            EXPECT_TRUE(GetHarmony(plugin, band).IsOn(kUnshiftedKey)) << "the singer fell silent in " << band;
            if (GetHarmony(plugin, band).IsOn(28)) {
                playing.insert(band);
            }
        }
        return playing;
    };
    for (const bool isLinked : {false, true}) {
        for (const int16_t channel : {0, 2, 6, 15}) {
            plugin.link = isLinked;
            // With three bands, channels 0 and 2 reach the band of the same number, while 6 and 15
            // lie beyond the bands and reach all of them. Linked bands all take the note, whatever
            // its channel.
            const Keys expected = isLinked || channel >= 6 ? Keys{0, 1, 2} : Keys{channel};
            // Two presses and two releases give 1, 2, 1, 0, so the key has to outlast the first
            // release.
            int32_t held = 0;
            for (const bool on : {true, true, false, false}) {
                held += on ? 1 : -1;
                instance.PlayNote(kMiddleC, on, channel);
                instance.PlayNote(ToNote(28), on, channel);
                instance.Play(1);
                EXPECT_EQ(findBands(), held > 0 ? expected : Keys{}) << channel;
                // The releases must find the bands that the first press reached, not those that
                // the link would give now.
                plugin.link = false; // before the end
            }
        }
    }
}

TEST_F(PlayedKeys, StayWhenTheyAreClickedMeanwhile)
{
    HostedInstance instance(MakePlugin());
    YCorvelleAudioEffectPlugin& plugin = instance.plugin;
    plugin.CreateDefaultBands(2);
    plugin.link = true;
    for (const int32_t key : {28, 31}) {
        instance.PlayNote(ToNote(key), true);
    }
    instance.Play(1);
    // Key 28 is switched on as a click does it, and the link carries it to the second band. It
    // therefore stays after the release.
    GetHarmony(plugin).keys[28] = true;
    static_cast<YPitchAudioEffectPlugin*>(plugin.bands[0].effect)->ApplyKeyChanges();
    // Key 31 only gets the value back that the host was told when the note began. Taken for a
    // click, it would stay on for good.
    instance.changes.Set(static_cast<uint32_t>(GetIndex(plugin, 31)), 1); // the echo of the note
    for (const int32_t key : {28, 31}) {
        instance.PlayNote(ToNote(key), false);
    }
    instance.Play(1);
    for (const int32_t band : {0, 1}) {
        EXPECT_EQ(GetKeys(plugin, band), (Keys{kUnshiftedKey, 28})) << band;
    }
}

TEST_F(PlayedKeys, AreNotWhatModulationGivesBack)
{
    HostedInstance instance(MakePlugin());
    YCorvelleAudioEffectPlugin& plugin = instance.plugin;
    instance.PlayNote(ToNote(28), true);
    instance.Play(1);
    // Assigned while the note holds the key on, so that the modulator meets a value of 1 that is
    // not the key's own setting.
    plugin.modulators[0].AssignTarget(0, GetIndex(plugin, 28));
    plugin.modulators[0].EnableTarget(plugin.modulators[0].GetFirstTarget(), true);
    plugin.modulators[0].SwitchByBox(true);
    instance.Play(1);
    // Switching off gives the target its earlier value back. If that were the 1 of the note, key
    // 28 would still be on after the release below.
    plugin.modulators[0].SwitchByBox(false);
    instance.PlayNote(ToNote(28), false);
    instance.Play(1);
    EXPECT_EQ(GetKeys(plugin), Keys{kUnshiftedKey});
}

TEST_F(PlayedKeys, AreNotLearned)
{
    HostedInstance instance(MakePlugin());
    YCorvelleAudioEffectPlugin& plugin = instance.plugin;
    plugin.CreateDefaultBands(2);
    const int32_t turned = plugin.FindParameterIndex("Band gain 2");
    // Generic, because modulators and multi-parameters are different types with the same calls for
    // learning.
    const auto checkLearning = [&](auto& learner) {
        learner.StartLearn(YLearn::ClearTargets);
        for (const bool on : {true, false}) {
            instance.PlayNote(ToNote(28), on);
            // The gain is moved in the same block as the note, and to two different values, so the
            // learner has one real change to find beside the key's.
            plugin.OnParameterChange(turned, on ? 0.25 : 0.75);
            instance.Play(1);
        }
        learner.FinishLearn();
        EXPECT_EQ(learner.GetTargets().GetCount(), 1);
        EXPECT_EQ(learner.GetFirstTarget().parameterName, "Band gain 2");
    };
    checkLearning(plugin.modulators[0]);
    checkLearning(plugin.multiParameters[0]);
}

// Else hosts draw ramps between the values that they have recorded, and the keys come on and go off half-way.
TEST_F(PlayedKeys, AreSwitchesToHosts)
{
    HostedInstance instance(MakePlugin());
    ParameterInfo info{};
    instance.adapter.getParameterInfo(GetIndex(instance.plugin, 28), info);
    // One step means two states in VST 3, whereas 0 would announce a continuous parameter.
    EXPECT_EQ(info.stepCount, 1);
}
