/*
 * Checks that multiparameters survive being stored, loaded, moved and copied, and that old or
 * damaged text loads into valid settings. Store and Load wrap the same member function, with the
 * mode deciding the direction. Tests of a single multiparameter use these two, while those on
 * StoreMultiParameters cover the whole list, where entries can be missing. A load replaces the
 * former settings, so several tests fill the receiver first and look for leftovers.
 */
#include "tests/adapter/multiparameters/TestMultiParameter.h"

#include "adapter/multiparameters/MultiParameterOrder.h"
#include "core/Clipboard.h"
#include "io/xml/YStoreContext.h"
#include "tests/presets/XMLTexts.h"

using Mode = YMultiParameterMode;

static std::string Store(YMultiParameter& multiParameter)
{
    YStoreDocument document(YStoreMode::Store, "MultiParameter");
    multiParameter.Store(document);
    return ToXML(document.root);
}

static void Load(YMultiParameter& multiParameter, const std::string& text)
{
    YXMLItem item = Parse(text);
    multiParameter.Store({YStoreMode::Load, item});
}

TEST(MultiParameterStorage, KeepsEverySetting)
{
    // Each bank takes eight hexadecimal digits, so these 24 hold three banks.
    static constexpr char kBanks[] = "000000000000003F0000803F";
    const std::string settings =
        R"(<MultiParameter BankCount="3" DefaultValue="0.25" Enabled="1" Group="Space" Info="How wet")"
        R"( Mode="Banks" Name="Wetness" SwitchTime="2.5" Value="0.75" ValueMode="By first parameter">)"
        R"(<Parameter FullRange="4" Interpolate="0" MaxValue="0.5" ParameterName="Tone - Gain" Value="0.25">)";

    TestMultiParameter test;
    Load(test.knob, settings + kBanks + "</Parameter></MultiParameter>");
    EXPECT_EQ(test.plugin.GetMultiParameterCaption(0), "Wetness");
    EXPECT_EQ(test.knob.GetFirstTarget().bankValues[2], 1);
    EXPECT_FALSE(test.knob.GetFirstTarget().interpolate);

    const std::string stored = Store(test.knob);
    // The attributes stand in the order in which they are stored, so the text can be compared as a
    // prefix. The banks are only searched for, which leaves room for further ones behind them.
    EXPECT_EQ(stored.substr(0, settings.size()), settings);
    EXPECT_NE(stored.find(kBanks), std::string::npos);

    TestMultiParameter other;
    Load(other.knob, stored);
    EXPECT_EQ(Store(other.knob), stored);
}

TEST(MultiParameterStorage, LeavesOutWhatDrivesNothing)
{
    TestMultiParameter test;
    const YString kRemoved = "MultiParameter0";
    YXMLItem state("Settings");
    // A leftover entry of an earlier store. Multiparameter 0 has nothing to store now, so storing
    // must remove the entry and not just skip it.
    state.GetOrAddSubItem("MultiParameters").AddSubItem(kRemoved);
    test.plugin.multiParameters[2].GetFirstTarget().parameterEnabled = true;
    test.plugin.multiParameters[2].name = "Third";
    test.plugin.StoreMultiParameters({YStoreMode::Store, state});
    const YList<YXMLItem>& stored = state.FindSubItem("MultiParameters")->GetSubItems();
    ASSERT_EQ(stored.GetCount(), 1);
    // The entry carries the index of its multiparameter, so gaps in the list do not shift the
    // others.
    EXPECT_EQ(stored[0]->GetName(), "MultiParameter2");

    test.AddTarget(kGain);
    test.knob.mode = Mode::Trigger;
    test.plugin.multiParameters[2].name = {};
    // The state has no entry for the first multiparameter, which therefore has to lose its target
    // and its mode instead of keeping them.
    test.plugin.StoreMultiParameters({YStoreMode::Load, state});
    EXPECT_TRUE(test.knob.IsEmpty());
    EXPECT_EQ(test.knob.mode, Mode::Normal);
    EXPECT_EQ(test.plugin.GetMultiParameterCaption(2), "Third");
}

TEST(MultiParameterStorage, KeepsWhatTheUserSetBeforeChoosingParameters)
{
    TestMultiParameter test, loaded;
    // None of these three has a target, but each differs from a new one in a single setting. That
    // is enough to be stored, and loading must not invent a target for it.
    test.knob.info = "For the chorus";
    test.plugin.multiParameters[1].mode = Mode::Trigger;
    test.plugin.multiParameters[2].switchTime.SetFloat(5);
    YXMLItem state("Settings");
    test.plugin.StoreMultiParameters({YStoreMode::Store, state});
    loaded.plugin.StoreMultiParameters({YStoreMode::Load, state});
    EXPECT_EQ(loaded.knob.info, "For the chorus");
    EXPECT_EQ(loaded.plugin.multiParameters[1].mode, Mode::Trigger);
    EXPECT_EQ(loaded.plugin.multiParameters[2].switchTime.GetFloat(), 5);
    EXPECT_TRUE(loaded.knob.IsEmpty());
}

// In each mode and on every way that settings take, those behind a lowered number of banks too.
TEST(MultiParameterStorage, KeepsAllBanks)
{
    for (const Mode mode : {Mode::Normal, Mode::Switch, Mode::Banks}) {
        TestMultiParameter test, loaded;
        test.AddBankTarget(kGain, {0.25f, 0.75f, 0.5f, 0.5f, 0.125f}).interpolate = false;
        test.knob.mode = mode;
        // Five values were set and the count is lowered afterwards, so banks 3 and 4 are hidden
        // but must not be lost. The mode is also set late, because AddBankTarget switches to
        // Banks.
        test.knob.bankCount = 3;
        const auto expectBanks = [&](const YMultiParameter& multiParameter, const char* way) {
            const YMultiParameterParameter& target = multiParameter.GetFirstTarget();
            EXPECT_EQ(multiParameter.mode, mode) << way;
            EXPECT_EQ(multiParameter.bankCount, 3) << way;
            EXPECT_FALSE(target.interpolate) << way;
            EXPECT_TRUE(std::ranges::equal(target.bankValues, test.knob.GetFirstTarget().bankValues)) << way;
        };
        YXMLItem state("Settings");
        test.plugin.StoreMultiParameters({YStoreMode::Store, state});
        loaded.plugin.StoreMultiParameters({YStoreMode::Load, state});
        expectBanks(loaded.knob, "state");
        YMultiParameter& moved = loaded.plugin.multiParameters[3];
        // The settings move while the objects stay where they are, so the reference taken before
        // now shows what came from place 0.
        MoveMultiParameter(loaded.plugin, 0, 3);
        expectBanks(moved, "order");
        moved.CopyToClipboard();
        loaded.knob.PasteFromClipboard();
        expectBanks(loaded.knob, "clipboard");

        YXMLItem old("Settings");
        loaded.plugin.StoreMultiParameters({YStoreMode::Load, old});
        // An empty state brings back the defaults, 4 banks at 0.5, also for the values that were
        // set before.
        EXPECT_EQ(moved.bankCount, 4);
        EXPECT_EQ(moved.GetFirstTarget().bankValues[0], 0.5f) << "nothing of the old settings is left";
    }
}

TEST(MultiParameterStorage, KeepsATargetThatIsOffForNow)
{
    TestMultiParameter test, loaded;
    // The target is assigned and then switched off. Being off must not count as being absent, or
    // its name and range would be gone when the user switches it on again.
    test.AddTarget(kGain, YRangeMode::Interval, 0.2, 0.7).parameterEnabled = false;
    YXMLItem state("Settings");
    test.plugin.StoreMultiParameters({YStoreMode::Store, state});
    loaded.plugin.StoreMultiParameters({YStoreMode::Load, state});
    EXPECT_EQ(loaded.knob.GetFirstTarget().parameterName, kGain);
    EXPECT_NEAR(loaded.knob.GetFirstTarget().maxValue.asFloat.value, 0.7, 1e-6);
}

TEST(MultiParameterStorage, LoadsTheFormWithOneTarget)
{
    TestMultiParameter test;
    test.AddTarget(kGain);
    test.AddTarget(kOther);
    const YMultiParameterParameter* const first = &test.knob.GetFirstTarget();
    test.knob.StartLearn(YLearn::KeepTargets);
    // In this form the attributes of the only target stand on the multiparameter itself. Loading
    // ends the learning, drops the second target and reuses the object of the first.
    Load(
        test.knob, R"(<M Value="0.5" ParameterName="MIDI controllers - Controller 2 Value" FullRange="4"/>)");

    EXPECT_FALSE(test.knob.IsLearning());
    // Index 1 no longer exists after loading, and the call must leave the remaining target alone.
    test.knob.RemoveTarget(1); // as an editor might that still shows the old ones
    EXPECT_EQ(test.knob.GetTargets().GetCount(), 1);
    EXPECT_EQ(&test.knob.GetFirstTarget(), first) << "host parameters point into it";
    // Value was read as the lower end of the target's range, so the knob at 0 gives 0.5.
    test.TurnKnob(0);
    EXPECT_EQ(test.Get(kThird), 0.5);
}

TEST(MultiParameterStorage, LoadsDamagedSettingsIntoTheirRanges)
{
    static constexpr struct {
        const char* attributes;
        const char* banks;
        int32_t bankCount;
        float first, second;
    } cases[] = {
        {R"(BankCount="2")", "000000400000C0FF", 2, 1, 0.5f}, // 2 and not a number
        {R"(BankCount="2")", "0000803Fxx", 2, 0.5f, 0.5f},
        {R"(BankCount="2")", "0000803F", 2, 1, 0.5f},
        {R"(BankCount="-5" Value="7" SwitchTime="1e99")", "", 2, 0.5f, 0.5f},
        {R"(BankCount="1000000" Value="-7" DefaultValue="-1" ValueMode="?")", "0000803F", 32, 1, 0.5f},
    };
    for (const auto& each : cases) {
        TestMultiParameter test;
        Load(test.knob,
            std::string(R"(<M Mode="Banks" Name="Still read" )") + each.attributes + "><Parameter>"
                + each.banks + "</Parameter><Parameter ParameterName=\"Tone - Gain\"/></M>");
        EXPECT_EQ(test.knob.bankCount, each.bankCount) << each.attributes;
        EXPECT_EQ(test.knob.GetFirstTarget().bankValues[0], each.first) << each.banks;
        EXPECT_EQ(test.knob.GetFirstTarget().bankValues[1], each.second) << each.banks;
        // The damaged first target must not stop the reading of the second.
        EXPECT_EQ(test.knob.GetTargets().GetCount(), 2) << each.banks;
        EXPECT_EQ(
            test.knob.value.asFloat.value, test.knob.value.asFloat.Limit(test.knob.value.asFloat.value));
        EXPECT_GE(test.knob.defaultValue, 0);
        EXPECT_LE(test.knob.switchTime.asFloat.value, 60);
        // Has no result to compare; it shows that the loaded settings can be applied at all.
        test.knob.ApplyValue(YMultiParameter::Notify::Nobody);
    }
}

TEST(MultiParameterStorage, TravelsThroughTheClipboard)
{
    TestMultiParameter test;
    test.AddBankTarget(kGain, {0.25f, 0.75f});
    test.AddTarget(kOther);
    test.knob.name = "Copied";
    test.knob.CopyToClipboard();

    YMultiParameter& copy = test.plugin.multiParameters[3];
    copy.PasteFromClipboard();
    EXPECT_EQ(Store(copy), Store(test.knob));

    // Replaces the content with another format. Pasting has to refuse it before changing anything,
    // so the copy still equals its source afterwards.
    WriteClipboard(RegisterClipboardFormatName("Other"), YString("<M/>").ToChars());
    EXPECT_THROW(copy.PasteFromClipboard(), YException);
    EXPECT_EQ(Store(copy), Store(test.knob));
}
