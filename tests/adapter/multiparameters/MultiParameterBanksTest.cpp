/*
 * Checks the operations on the banks of a multiparameter: sorting, moving, saving, loading,
 * randomizing and levelling. A bank is one value per target at the same index, so an operation
 * that reorders banks has to treat all targets alike. Most tests build a knob with known bank
 * values, run one operation and compare the values, the driven parameter or the stored state.
 * Levelling also needs sound, which the test supplies through the Wait callback.
 */
#include "adapter/multiparameters/MultiParameterBanks.h"

#include "effect/YPitchAudioEffectPlugin.h"
#include "io/xml/YStoreContext.h"
#include "tests/adapter/multiband/TestBands.h"
#include "tests/adapter/multiparameters/TestMultiParameter.h"
#include "tests/presets/XMLTexts.h"

using Banks = std::vector<float>;

struct Harmonizer : TestAdapter {
    Harmonizer()
        : TestAdapter(Order::ByKey, YPitchAudioEffectPluginInterface)
    {
    }
    using TestAdapter::effect;
};

// Copies just the banks in use; values behind bankCount have to be read from bankValues itself.
static Banks GetBanks(const TestMultiParameter& test, int32_t target = 0)
{
    const YSharedValue<float>* const values = test.knob.GetTargets()[target]->bankValues;
    return Banks(values, values + test.knob.bankCount);
}

TEST(MultiParameterBanks, ChangeTheirOrderForAllTargetsTogether)
{
    // All cases start from 0.2, 0.8, 0.4, 0.1 with the knob at 0.5. Moving a bank sets the knob to
    // its new place: place 2 of 0 to 3 is 2 / 3. A target number of 9 or a place outside 0 to 3
    // changes nothing.
    static const struct {
        void (*change)(YMultiParameter& knob);
        Banks first;
        double knob;
    } cases[] = {
        {[](YMultiParameter& knob) { SortBanks(knob, 0, YSortOrder::Up); }, {0.1f, 0.2f, 0.4f, 0.8f}, 0.5},
        {[](YMultiParameter& knob) { SortBanks(knob, 0, YSortOrder::Down); }, {0.8f, 0.4f, 0.2f, 0.1f}, 0.5},
        {[](YMultiParameter& knob) { SortBanks(knob, 9, YSortOrder::Down); }, {0.2f, 0.8f, 0.4f, 0.1f}, 0.5},
        {[](YMultiParameter& knob) { ReverseBanks(knob); }, {0.1f, 0.4f, 0.8f, 0.2f}, 0.5},
        {[](YMultiParameter& knob) { MoveBank(knob, 0, 2); }, {0.8f, 0.4f, 0.2f, 0.1f}, 2 / 3.0},
        {[](YMultiParameter& knob) { MoveBank(knob, 3, 1); }, {0.2f, 0.1f, 0.8f, 0.4f}, 1 / 3.0},
        {[](YMultiParameter& knob) { MoveBank(knob, 0, 4); }, {0.2f, 0.8f, 0.4f, 0.1f}, 0.5},
        {[](YMultiParameter& knob) { MoveBank(knob, -1, 1); }, {0.2f, 0.8f, 0.4f, 0.1f}, 0.5},
    };
    for (const auto& each : cases) {
        TestMultiParameter test;
        test.AddBankTarget(kOther, {0.2f, 0.8f, 0.4f, 0.1f});
        test.AddBankTarget(kGain, {0.02f, 0.08f, 0.04f, 0.01f});
        const int32_t number = static_cast<int32_t>(&each - cases);

        each.change(test.knob);
        EXPECT_EQ(GetBanks(test), each.first) << number;
        for (int32_t bank = 0; bank < 4; ++bank) {
            // The second target began with a tenth of the first one's values. It must keep that
            // ratio, or settings of different banks would have been mixed.
            EXPECT_FLOAT_EQ(GetBanks(test, 1)[bank], each.first[bank] / 10) << number;
        }
        EXPECT_EQ(test.knob.value.asFloat.value, each.knob) << number;
    }
}

TEST(MultiParameterBanks, AreSavedFromTheTargetsAndLoadedBack)
{
    TestMultiParameter test;
    test.AddBankTarget(kGain, {0.5f, 0.5f, 0.5f});
    test.plugin.SetParameter(test.Find(kGain), 0.25, YParameterChange::Notify);
    SaveBank(test.knob, 1);
    // With three banks the last index is 2, so this must write nothing, even though the array has
    // room for it.
    SaveBank(test.knob, 3);
    EXPECT_EQ(GetBanks(test), (Banks{0.5f, 0.25f, 0.5f}));
    EXPECT_EQ(test.knob.GetFirstTarget().bankValues[3], 0.5f) << "there is no such bank";

    LoadBank(test.knob, 0);
    EXPECT_EQ(test.Get(kGain), 0.5);
    LoadBank(test.knob, 1);
    EXPECT_EQ(test.Get(kGain), 0.25);

    Harmonizer harmonizer;
    YMultiParameter& knob = harmonizer.multiParameters[0];
    const int32_t key = harmonizer.FindParameterIndex(YHarmony::GetKeyName(28));
    knob.AssignTarget(0, key);
    // The note raises the key's parameter to 1 for as long as it sounds. A bank that took over
    // this 1 would keep the key on after the note, so saving has to store 0.
    harmonizer.effect->info.midiProcessor->ProcessNote({.note = YHarmony::kFirstNote + 28, .on = true});
    ASSERT_EQ(harmonizer.GetParameter(key), 1);
    SaveBank(knob, 0);
    EXPECT_EQ(knob.GetFirstTarget().bankValues[0], 0) << "the note ends, the bank stays";
}

TEST(MultiParameterBanks, LightUpByTheirWeight)
{
    static constexpr struct {
        double knob;
        uint8_t levels[5];
    } cases[] = {{0.5, {0, 127, 128, 0, 0}}, {1, {0, 0, 0, 255, 0}}, {0, {255, 0, 0, 0, 0}}};
    for (const auto& each : cases) {
        TestMultiParameter test;
        test.knob.value.asFloat.value = each.knob;
        uint8_t levels[YMultiParameterParameter::kMostBanks];
        GetBankLevels(test.knob, levels);
        EXPECT_TRUE(std::equal(std::begin(each.levels), std::end(each.levels), levels)) << each.knob;
    }
}

TEST(MultiParameterBanks, TakeRandomSettingsAndLeaveTheRestAlone)
{
    TestMultiParameter test;
    test.AddBankTarget(kGain, {0.5f, 0.5f, 0.5f});
    test.knob.name = "Mine";
    YMultiParameter& other = test.plugin.multiParameters[1];
    other.name = "Drives nothing";
    other.bankCount = 7; // though it is in another mode now
    other.GetFirstTarget().bankValues[6] = 0.25f;
    YLFO& idle = test.plugin.modulators[3];
    idle.frequency.asFloat.value = 0.75;
    const auto store = [&] {
        YStoreDocument state(YStoreMode::Store, "Settings");
        test.plugin.StoreSettings(state);
        return ToXML(state.root);
    };
    // Puts the parameter on the value of bank 1 before the state is taken, so that the same call
    // at the end can restore it.
    LoadBank(test.knob, 1);
    const std::string before = store();
    RandomizeBank(test.knob, 1);
    const Banks banks = GetBanks(test);
    EXPECT_EQ(test.Get(kGain), banks[1]) << "is heard at once";
    EXPECT_NE(banks[1], 0.5f);
    EXPECT_EQ(other.name, "Drives nothing");
    EXPECT_EQ(other.bankCount, 7);
    EXPECT_EQ(other.GetFirstTarget().bankValues[6], 0.25f);
    EXPECT_EQ(idle.frequency.GetFloat(), 0.75);

    SaveBank(test.knob, 0);
    // Only banks 0 and 1 are put back by hand. If randomizing or saving had touched bank 2,
    // another multiparameter or any other stored setting, the final comparison would fail.
    test.knob.GetFirstTarget().bankValues[0] = test.knob.GetFirstTarget().bankValues[1] = 0.5f;
    LoadBank(test.knob, 1);
    EXPECT_EQ(store(), before);
}

TEST(MultiParameterBanks, BecomeEquallyLoud)
{
    struct Host : YBankLeveling {
        void OnStep() override { }
        void Wait(int32_t milliseconds) override
        {
            // Roughly 44 samples make a millisecond at 44100 Hz, so the plug-in plays about as
            // much sound as the levelling wants to wait for.
            plugin.Play({MakeTone(500, milliseconds * 44), MakeTone(500, milliseconds * 44)});
        }

        // Declared before the plug-in and therefore constructed first, so the folder is in place
        // when the plug-in starts up.
        const ScratchFolder withoutUserFiles;
        TestBands plugin;
    } host;
    YMultiParameter& knob = host.plugin.multiParameters[0];
    knob.mode = YMultiParameterMode::Banks;
    knob.bankCount = 3;
    YMultiParameterParameter& effectGain = knob.GetFirstTarget();
    effectGain.AssignParameter(host.plugin, host.plugin.FindParameterIndex("Band 1 - Tone - Gain"));
    effectGain.bankValues[0] = 0.25f; // half and twice as loud, and a tenth of that
    effectGain.bankValues[1] = 1;
    effectGain.bankValues[2] = 0.1f;
    // Gives the knob a second target that also changes the loudness. Its bank values are not set
    // here.
    YMultiParameterParameter& outputGain = knob.AppendTarget(std::make_unique<YMultiParameterParameter>());
    outputGain.AssignParameter(host.plugin, host.plugin.FindParameterIndex("Output gain"));
    effectGain.parameterEnabled = outputGain.parameterEnabled = true;

    LevelBanks(knob, host);
    for (const int32_t bank : {0, 1, 2}) {
        LoadBank(knob, bank);
        // The tone goes in with level 1, so the banks have to match the input and not just each
        // other.
        EXPECT_NEAR(GetLevel(host.plugin.Play({MakeTone(500), MakeTone(500)})[0], 500), 1, 0.05) << bank;
    }
}

TEST(MultiParameterBanks, MeasureOnlyWhileTheyAreLevelled)
{
    // Stands for the window that shows the progress, and for the host, which plays on meanwhile.
    struct Observer : YBankLeveling {
        void OnStep() override
        {
            EXPECT_TRUE(test.plugin.settings.measuresGain);
            // The count starts at 0 and only grows, so the initial stopAt of -1 never matches and
            // the first run goes through.
            if (++steps == stopAt) {
                throw YException("Processing has been cancelled.");
            }
        }
        void Wait(int32_t milliseconds) override { test.plugin.ProcessSteady(0.1f, milliseconds * 44); }

        TestMultiParameter test;
        int32_t steps = 0;
        int32_t stopAt = -1;
    };

    Observer observer;
    TestMultiParameter& test = observer.test;
    // This target drives a controller value instead of the gain, and levelling has to leave its
    // banks as they are.
    test.AddBankTarget(kOther, {0.25f, 0.75f});
    LevelBanks(test.knob, observer);
    EXPECT_EQ(observer.steps, 2 * YBankLeveling::kStepsPerBank);
    EXPECT_EQ(GetBanks(test), (Banks{0.25f, 0.75f}));
    EXPECT_FALSE(test.plugin.settings.measuresGain);

    // The steps of the first run are still counted, so this stops the second run at its 50th step.
    // The exception has to pass through LevelBanks, which must still switch the measuring off.
    observer.stopAt = observer.steps + 50;
    EXPECT_EQ(MessageOf([&] { LevelBanks(test.knob, observer); }), "Processing has been cancelled.");
    EXPECT_FALSE(test.plugin.settings.measuresGain);
}
