/*
 * Operates the pages of the modulator window with simulated input and judges the outcome by the
 * plug-in's settings, by what the host is told and by the sound. Open shows the window of the
 * second modulator, to which the fixture's references are bound, and Reach turns to a page and
 * walks down its panels by name; turning to a page also changes the modulator's mode. For tests by
 * ear, DriveAParameter has to run first, because it ties the modulator to a band's gain, whose
 * position Hear reads back from the peak of the output.
 */
#include "tests/editor/EditorTest.h"

#include "adapter/ParameterBase.h"
#include "editor/modulators/YLFOEditor.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YSelector.h"
#include "gui/widgets/YTabSet.h"
#include "io/Configuration.h"
#include "tests/adapter/TestEffect.h"
#include "tests/gui/YRandomUser.h"

#include <set>

namespace {

using Path = std::vector<const char*>; // of names, from the page down

// In the order of the tabs: Reach uses the position of a name as the index of the tab.
constexpr const char* kPages[] = {"Normal", "Follower", "Envelope", "Random", "Pitch"};

class ModulatorPages : public EditorTest {
protected:
    void Open(YEditorMode kind = YEditorMode::Sliders)
    {
        SetEditorMode(kind);
        host.Open();
        desktop.Click("lfo1");
        window = &desktop.GetTopWindow();
    }

    // Clicks the tab of its page.
    YControl& Reach(const Path& path)
    {
        auto& tabs = desktop.Find<YTabSet>("Mode", window);
        const auto page = static_cast<int32_t>(std::ranges::find(kPages, std::string_view(path[0])) - kPages);
        if (tabs.GetSelected() != page) {
            const YRect tab = desktop.Run([&] { return tabs.GetItemRect(page); });
            desktop.Click({tabs, YPoint{tab.left + 20, tab.top + 8}});
        }
        YControl* control = &desktop.Find("ModePanel", window);
        for (const char* const name : path) {
            // Emptied before the search, so a name missing at one level is reported and not
            // replaced by its parent. Direct children alone are compared, and the last one of that
            // name wins.
            YControl* const parent = std::exchange(control, nullptr);
            for (YControl* const child : parent->children) {
                control = child->name == name ? child : control; // the panel "Advanced", not the button
            }
            if (!control) {
                throw std::runtime_error(name);
            }
        }
        return *control;
    }

    void Enter(YControl& control, const YString& text)
    {
        desktop.Click(control, YKey::Shift);
        desktop.Type(text);
        desktop.PressKey(YKeyCode::Enter);
    }

    void Switch(const Path& panel) { desktop.Click(FindCaptionButton("enabled", &Reach(panel))); }

    YString GetText(YControl& control)
    {
        return desktop.Run([&] { return dynamic_cast<YControlContent&>(control).GetContent()->GetText(); });
    }

    bool IsEnabled(const Path& path)
    {
        YControl& control = Reach(path);
        return desktop.Run([&] { return control.IsEnabled(); });
    }

    // Returns the parameters reported to the host since the last call and checks that each report
    // matches the plug-in's present value. Taking the reports also empties them, so tests call
    // TakeAutomation beforehand to drop what opening the window or earlier steps caused.
    std::set<int32_t> TakeAutomated()
    {
        std::set<int32_t> indexes;
        for (const auto& [index, position] : host.TakeAutomation()) {
            EXPECT_NEAR(position, plugin.GetParameter(index), 1e-9);
            indexes.insert(index);
        }
        return indexes;
    }

    // Where the band's gain stands after so many blocks of a tone, from 0 to 1, judged by the output alone.
    double Hear(int32_t blockCount, double frequency = 440, double amplitude = 0.25)
    {
        // The gain covers 48 dB with no change in the middle: a peak equal to the amplitude gives
        // 0.5, 12 dB more gives 0.75 and 24 dB less gives 0.
        constexpr double kRangeDecibels = 48;
        host.Play(blockCount - 1, frequency, amplitude);
        const double peak = std::ranges::max(host.Play(1, frequency, amplitude));
        return 0.5 + 20 * std::log10(peak / amplitude) / kRangeDecibels;
    }

    // Makes the band's gain follow the modulator, so that Hear can read the modulator's position.
    // The target stands at 0.5 with a range of 1, which lets it reach both ends.
    void DriveAParameter()
    {
        plugin.SetParameter(
            plugin.FindParameterIndex("Band 1 - Sound settings - Dry/wet"), 0, YParameterChange::Notify);
        modulator.AssignTarget(0, plugin.FindParameterIndex("Band gain 1"));
        YLFOParameter& target = modulator.GetFirstTarget();
        target.parameterEnabled = true;
        target.value.SetFloat(0.5);
        target.range.SetFloat(1);
        modulator.SwitchByBox(true);
    }

    // Index 1 is the button lfo1 and the parameters named LFO 2, as buttons count from zero and
    // names from one.
    YLFO& modulator = plugin.modulators[1];
    YLFOFollower& follower = modulator.follower;
    YLFOEnvelope& envelope = modulator.envelope;
    YLFORandomizer& randomizer = modulator.randomizer;
    YLFOPitch& pitch = modulator.pitch;
    YControl* window = nullptr;
};

struct ModulatorPagesOfEachKind : ModulatorPages, testing::WithParamInterface<YEditorMode> { };

TEST_P(ModulatorPagesOfEachKind, EveryValueIsTypedRecordedAndLoaded)
{
    // Holds what is typed in the unit on the screen against what is stored. Times turn from
    // milliseconds into seconds (30 to 0.03), angles into turns (90 to 0.25) and band limits into
    // decimal logarithms (1000 to 3). Entries outside the range end at its limit, such as 5000 for
    // the follower's release, which gives 1.
    const struct {
        Path path;
        const char* typed;
        YParameterDescriptor& setting;
        // The follower and envelope thresholds are stored as power, so -20 dB is 0.01; that of the
        // pitch detector is an amplitude, where 0.01 is -40 dB.
        double value;
    } cases[] = {
        {{"Normal", "Frequency", "Frequency"}, "0.5", modulator.frequency, 0.5},
        {{"Follower", "Attack"}, "30", follower.attack, 0.03},
        {{"Follower", "Release"}, "5000", follower.release, 1},
        {{"Follower", "Hold"}, "40", follower.hold, 0.04},
        {{"Follower", "RMSLength"}, "50", follower.rmsLength, 0.05},
        {{"Follower", "LevelMin"}, "-200", follower.levelMin, -120},
        {{"Follower", "LevelMax"}, "-6", follower.levelMax, -6},
        {{"Follower", "LFOAmount"}, "11", follower.shaping.lfoModulation, 0.11},
        {{"Follower", "Advanced", "Threshold"}, "-20", follower.threshold, 0.01},
        {{"Follower", "Project", "Phase"}, "90", follower.shaping.phaseShift, 0.25},
        {{"Follower", "Project", "Interval"}, "540", follower.shaping.intervalSize, 1.5},
        {{"Follower", "BandPass", "Minimum"}, "100", follower.bandPassMin, 2},
        {{"Follower", "BandPass", "Maximum"}, "1000", follower.bandPassMax, 3},
        {{"Follower", "BandPass", "Q"}, "4", follower.bandPassQ, 4},
        {{"Envelope", "Threshold On"}, "-20", envelope.thresholdOn, 0.01},
        {{"Envelope", "Threshold Off"}, "-40", envelope.thresholdOff, 0.0001},
        {{"Envelope", "RMSLength"}, "500", envelope.rmsLength, 0.1},
        {{"Envelope", "LFOAmount"}, "12", envelope.shaping.lfoModulation, 0.12},
        {{"Envelope", "Project", "Phase"}, "36", envelope.shaping.phaseShift, 0.1},
        {{"Envelope", "Project", "Interval"}, "900", envelope.shaping.intervalSize, 2},
        {{"Random", "Speed"}, "-300", randomizer.speed, -3},
        {{"Random", "Smoothness"}, "20", randomizer.smoothness, 0.2},
        {{"Random", "LFOAmount"}, "13", randomizer.shaping.lfoModulation, 0.13},
        {{"Random", "Project", "Phase"}, "72", randomizer.shaping.phaseShift, 0.2},
        {{"Random", "Project", "Interval"}, "360", randomizer.shaping.intervalSize, 1},
        {{"Pitch", "MinFrequency"}, "100", pitch.minFrequency, 2},
        {{"Pitch", "MaxFrequency"}, "10000", pitch.maxFrequency, 4},
        {{"Pitch", "LFOAmount"}, "14", pitch.lfoModulation, 0.14},
        {{"Pitch", "Detector", "MinFrequencyRec"}, "100", pitch.minFrequencyRec, 2},
        {{"Pitch", "Detector", "MaxFrequencyRec"}, "1000", pitch.maxFrequencyRec, 3},
        {{"Pitch", "Detector", "Stabilization"}, "70", pitch.stabilization, 0.07},
        {{"Pitch", "Detector", "Speed"}, "15", pitch.speed, 0.15},
        {{"Pitch", "Detector", "Accuracy"}, "16", pitch.accuracy, 0.16},
        {{"Pitch", "Detector", "Threshold"}, "-40", pitch.threshold, 0.01},
        {{"Pitch", "Shift", "Octaves"}, "-2", pitch.shiftOctaves, -2},
        {{"Pitch", "Shift", "Semitones"}, "30", pitch.shiftSemitones, 24},
        {{"Pitch", "Shift", "Cents"}, "12.5", pitch.shiftCents, 12.5},
        {{"Pitch", "Auto-tune", "Speed"}, "17", pitch.autoTuneSpeed, 0.17},
        {{"Pitch", "Auto-tune", "Depth"}, "18", pitch.autoTuneDepth, 0.18},
    };
    // Controls in these panels are disabled while their switch is off and would not take the typed
    // text.
    follower.shaping.project = envelope.shaping.project = randomizer.shaping.project = true;
    pitch.autoTuneEnable = true;
    DriveAParameter();
    modulator.SwitchByBox(false);
    const YXMLItem before = host.SaveState();
    Open(GetParam());
    host.TakeAutomation();

    std::vector<std::pair<YControl*, YString>> shownBefore;
    for (const auto& [path, typed, setting, value] : cases) {
        SCOPED_TRACE(testing::Message() << path.front() << ", " << path.back());
        YControl& control = Reach(path);
        shownBefore.emplace_back(&control, GetText(control));
        Enter(control, typed);
        const bool isWhole = setting.kind == YParameterDescriptor::Kind::Integer;
        EXPECT_NEAR(isWhole ? setting.GetInteger() : setting.GetFloat(), value, 1e-6);
        EXPECT_NE(GetText(control), shownBefore.back().second);
        // Exactly one parameter may be reported. The follower's threshold is expected to cause no
        // report, and the condition keeps its customParameter from being read.
        EXPECT_EQ(TakeAutomated(),
            &setting == &follower.threshold ? std::set<int32_t>()
                                            : std::set{setting.customParameter->firstIndex});
    }

    host.LoadState(before);
    desktop.Settle();
    // The controls live on while other pages are shown, so their texts can be compared without
    // turning the tabs again.
    for (const auto& [control, text] : shownBefore) {
        EXPECT_EQ(GetText(*control), text);
    }
}

INSTANTIATE_TEST_SUITE_P(, ModulatorPagesOfEachKind,
    testing::Values(YEditorMode::Sliders, YEditorMode::Knobs, YEditorMode::Buttons));

TEST_F(ModulatorPages, ARightClickGivesTheDefaultNotWhatTheWindowFound)
{
    // Set before the window opens and unlike the defaults, so a control that took the value it
    // found as its default would fail here.
    follower.release.SetFloat(0.7);
    follower.rmsLength.SetFloat(0.002);
    follower.levelMin.SetFloat(-10);
    Open();
    for (const char* const name : {"Release", "RMSLength", "LevelMin"}) {
        desktop.RightClick(Reach({"Follower", name}));
    }
    EXPECT_NEAR(follower.release.GetFloat(), 0.1, 1e-9);
    EXPECT_NEAR(follower.rmsLength.GetFloat(), 0.01, 1e-9);
    EXPECT_NEAR(follower.levelMin.GetFloat(), -50, 1e-9);
}

TEST_F(ModulatorPages, TheyScrollOnTheLowScreenOfTheirEditor)
{
    // The low screen is 1366 wide and 728 high and begins where the high one ends, at 1920. The
    // host's window is moved there, and the modulator window has to follow and fit its height.
    constexpr RECT kHigh{0, 0, 1920, 1080}, kLow{1920, 0, 3286, 728};
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), kHigh, kHigh}, {sizeof(MONITORINFO), kLow, kLow}});
    desktop.GetMemory().MoveForeignWindow(host.hostWindow, kLow);
    SetEditorMode(YEditorMode::Knobs);
    host.Open();
    desktop.Run([&button = desktop.Find<YButton>("lfo1")] { button.Click(); }); // it may lie below the screen
    window = &desktop.GetTopWindow();
    EXPECT_LE(window->size.y, 728);
    EXPECT_GE(desktop.Run([&] { return window->GetScreenPosition().x; }), kLow.left);

    Switch({"Normal", "MIDIResetEditor"});
    desktop.TurnWheel(desktop.Find("vscrollbar", window), -30);
    YControl& last = desktop.Find("Channel", window);
    const YString before = GetText(last);
    desktop.TurnWheel(last, 1);
    EXPECT_NE(GetText(last), before);
}

TEST_F(ModulatorPages, EachSwitchEnablesItsOwnPanel)
{
    const struct {
        const char* page;
        const char* panel;
        const char* control;
        YSharedValue<bool>& state;
    } cases[] = {
        {"Normal", "Sync", "synclength", modulator.sync.enabled},
        {"Follower", "Project", "Phase", follower.shaping.project},
        {"Envelope", "Project", "Interval", envelope.shaping.project},
        {"Random", "Project", "Phase", randomizer.shaping.project},
        {"Pitch", "Auto-tune", "Depth", pitch.autoTuneEnable},
    };
    // Starts with the states off, whatever the defaults are, because Switch merely toggles.
    for (const auto& each : cases) {
        each.state = false;
    }
    Open();
    for (const auto& [page, panel, control, state] : cases) {
        SCOPED_TRACE(page);
        EXPECT_FALSE(IsEnabled({page, panel, control}));
        Switch({page, panel});
        EXPECT_TRUE(state);
        EXPECT_TRUE(IsEnabled({page, panel, control}));
    }
}

TEST_F(ModulatorPages, SynchronisationTakesThePlaceOfTheFrequency)
{
    Open();
    desktop.Click(Reach({"Normal", "Frequency", "High-speed"}));
    EXPECT_TRUE(modulator.hiSpeed);
    auto& groups = dynamic_cast<YSelector&>(Reach({"Normal", "Frequency", "PhaseSyncGroup"}));
    // Five pixels from the right edge lies the last item, group 4.
    desktop.Click({groups, YPoint{groups.size.x - 5, 8}});
    EXPECT_EQ(modulator.phaseSyncGroup, 4);

    Switch({"Normal", "Sync"});
    for (const char* const name : {"Frequency", "High-speed", "PhaseSyncGroup"}) {
        EXPECT_FALSE(IsEnabled({"Normal", "Frequency", name})) << name;
    }
    host.TakeAutomation();
    YAudioPluginHostSync& sync = modulator.sync;
    desktop.TurnWheel(Reach({"Normal", "Sync", "synclength"}), 1);
    desktop.TurnWheel(Reach({"Normal", "Sync", "synctype"}), 1);
    Enter(Reach({"Normal", "Sync", "syncphase"}), "180");
    // One notch each on length and type leads to 8 * 1.5 = 12, and 180 degrees are half a turn.
    EXPECT_EQ(sync.Compute(), 8 * 1.5);
    EXPECT_EQ(sync.GetPhase(), 0.5);
    EXPECT_EQ(TakeAutomated(),
        (std::set{sync.length.customParameter->firstIndex, sync.type.customParameter->firstIndex,
            sync.phase.customParameter->firstIndex}));

    // The change comes from the host's side this time: position 1 is the last type, the window
    // shows it after a while, and nothing may be reported back to the host.
    plugin.SetParameter(sync.type.customParameter->firstIndex, 1, YParameterChange::Notify);
    auto& type = dynamic_cast<YControlContent&>(Reach({"Normal", "Sync", "synctype"}));
    EXPECT_TRUE(WaitUntil([&] { return type.GetContent()->GetText() == "Tuplets"; }));
    EXPECT_TRUE(TakeAutomated().empty());

    Switch({"Normal", "Sync"});
    EXPECT_TRUE(IsEnabled({"Normal", "Frequency", "Frequency"}));
    Switch({"Normal", "MIDIResetEditor"});
    EXPECT_TRUE(modulator.settings.enabled);
}

TEST_F(ModulatorPages, EachModeIsHeard)
{
    DriveAParameter();
    Open();
    // Takes 30 readings three blocks apart. The set is sorted, so its last element minus its first
    // is the distance between the highest and the lowest.
    const auto measureSwing = [&] {
        std::set<double> heard;
        for (int32_t step = 0; step < 30; ++step) {
            heard.insert(Hear(3));
        }
        return *heard.rbegin() - *heard.begin();
    };
    Enter(Reach({"Normal", "Frequency", "Frequency"}), "1");
    EXPECT_GT(measureSwing(), 0.9);
    Enter(Reach({"Random", "Speed"}), "300");
    EXPECT_GT(measureSwing(), 0.3);

    Enter(Reach({"Follower", "LevelMin"}), "-30");
    // An amplitude of 0.5 is about -6 dB, well above LevelMin at -30, and lifts the gain; 0.01 is
    // -40 dB, below it, and lets the gain sink to the bottom after the release.
    EXPECT_GT(Hear(20, 440, 0.5), 0.6);
    EXPECT_LT(Hear(90, 440, 0.01), 0.1);
    desktop.Click(Reach({"Follower", "Advanced", "Maximize"}));
    Enter(Reach({"Follower", "Advanced", "Threshold"}), "-100");
    EXPECT_GT(Hear(20, 440, 0.01), 0.7);
    desktop.TurnWheel(Reach({"Follower", "Advanced", "Mode"}), 1);
    EXPECT_EQ(follower.mode, YLFOFollowerMode::Direct);

    Enter(Reach({"Pitch", "MinFrequency"}), "220");
    Enter(Reach({"Pitch", "MaxFrequency"}), "880");
    // Pitch is placed on a logarithmic scale: 440 lies one octave above 220 in a range of two,
    // which is 0.5. Six semitones more are half an octave, a quarter of the range, hence 0.75.
    EXPECT_NEAR(Hear(60), 0.5, 0.03);
    Enter(Reach({"Pitch", "Shift", "Semitones"}), "6");
    EXPECT_NEAR(Hear(60), 0.75, 0.03);

    YControl& trigger = Reach({"Envelope", "Mode"});
    EXPECT_LT(Hear(20, 440, 0.001), 0.1);
    EXPECT_GT(Hear(20, 440, 0.9), 0.4);
    EXPECT_TRUE(IsEnabled({"Envelope", "RMSLength"}));
    // One notch back turns the trigger from the sound's level to notes, so even a loud tone leaves
    // the gain low and the settings for the level are disabled.
    desktop.TurnWheel(trigger, -1);
    EXPECT_LT(Hear(100, 440, 0.9), 0.1) << "it waits for notes";
    for (const char* const name : {"Threshold On", "Threshold Off", "RMSLength"}) {
        EXPECT_FALSE(IsEnabled({"Envelope", name})) << name;
    }
}

TEST_F(ModulatorPages, TheDetectorsWindowIsHeardAndFollowsLoads)
{
    DriveAParameter();
    Open();
    Enter(Reach({"Follower", "Release"}), "1000");
    const YXMLItem before = host.SaveState();
    // A loud stretch fills the follower, then a tone at -80 dB lets it fall. The longer the
    // release, the higher the position after 30 blocks.
    const auto hearRelease = [&] {
        host.Play(20, 440, 0.5);
        return Hear(30, 440, 1e-4);
    };
    const double usual = hearRelease();
    EXPECT_GT(usual, 0.3) << "with the first release time it would have fallen by now";

    desktop.Click("Advanced detector settings");
    YControl& shape = desktop.Find("ReleaseMode");
    desktop.Click({*window, YPoint{20, 12}}); // which raises it
    EXPECT_EQ(&desktop.GetTopWindow(), window);
    // The window is still open, so the button raises it again instead of making a second one;
    // shape.root proves that it is the same.
    desktop.Click("Advanced detector settings");
    EXPECT_EQ(&desktop.GetTopWindow(), shape.root);
    const YString usualName = GetText(shape);
    desktop.TurnWheel(shape, -2);
    EXPECT_NE(GetText(shape), usualName);
    EXPECT_GT(std::abs(hearRelease() - usual), 0.03);

    host.LoadState(before);
    desktop.Settle();
    EXPECT_EQ(GetText(shape), usualName);
    EXPECT_NEAR(hearRelease(), usual, 0.01);

    desktop.Run([&] { modulator.CopyToClipboard(); });
    desktop.TurnWheel(shape, -2);
    EXPECT_GT(std::abs(hearRelease() - usual), 0.03);
    desktop.Run([&] { modulator.PasteFromClipboard(); });
    EXPECT_NEAR(hearRelease(), usual, 0.01);
    host.Close();
    EXPECT_TRUE(desktop.GetShownWindows().empty());
}

TEST_F(ModulatorPages, TheHostHearsOfShapesThatAreReplacedAsAWhole)
{
    // Written before the window opens, so that its presets are there to be read. Both are alike,
    // so it does not matter which one the next button picks.
    folder.Write("YSignalGeneratorpresets.xml",
        R"(<p><preset name="a" value="11"/><preset name="b" value="11"/></p>)");
    Open();
    const int32_t shape = plugin.FindParameterIndex("LFO 2 - Shape - Shape");
    const int32_t step = plugin.FindParameterIndex("LFO 2 - Shape - Step sequencer - Value 2");
    YControl& editor = Reach({"Normal", "SignalGenerator"});
    host.TakeAutomation();
    desktop.Click(FindCaptionButton("presetnext", &editor));
    EXPECT_NEAR(host.TakeAutomation()[shape], 11.0 / 15, 1e-9);

    const double before = plugin.GetParameter(step);
    const YControl& depth = desktop.Find("StepDepth", &editor);
    desktop.Click({depth, YPoint{depth.size.x + 15, 8}}); // "Edit"
    desktop.Click("Random values");
    const double drawn = plugin.GetParameter(step);
    EXPECT_NE(drawn, before);
    EXPECT_EQ(host.TakeAutomation()[step], drawn);
    // Cancel brings back the value from before the draw, and the host has to hear of that as well,
    // or it would keep the discarded one.
    desktop.Click("Cancel");
    EXPECT_EQ(host.TakeAutomation()[step], before);
}

TEST_F(ModulatorPages, RandomInputWhileAnotherThreadPlaysAndLoads)
{
    DriveAParameter();
    const int32_t attack = follower.attack.customParameter->firstIndex;
    YRandomUser user(desktop, 24);
    for (const YModulatorMode mode :
        {YModulatorMode::Normal, YModulatorMode::Envelope, YModulatorMode::MIDIEnvelope}) {
        modulator.mode = mode;
        const YXMLItem state = host.SaveState();
        Open();
        std::jthread other([&] {
            for (int32_t block = 0; block < 20; ++block) {
                EXPECT_TRUE(std::isfinite(host.Play(1).back()));
                plugin.SetParameter(attack, block / 20.0, YParameterChange::Notify);
            }
            host.LoadState(state);
        });
        for (int32_t action = 0; action < 15; ++action) {
            user.Act();
        }
        // Joined by hand, because the thread uses the host until its end and Close follows within
        // the same scope.
        other.join();
        host.Close();
    }
}

struct EffectWithSideChain : TestEffect {
    EffectWithSideChain() { info.inputGroupCount = 2; }
};

TEST(ModulatorSideChain, IsOfferedOnlyWithASecondInput)
{
    const ScratchFolder scratch;
    TestAdapter plain, withSideChain(TestAdapter::Order::ByKey, EnterPlugin<EffectWithSideChain>);
    YLFO& modulator = withSideChain.modulators[0];
    // Pitch mode offers the box in the second adapter below, so its absence here is due to the
    // single input.
    plain.modulators[0].mode = YModulatorMode::Pitch;
    YDesktopDriver desktop;
    desktop.Show<YLFOEditor>(plain.modulators[0]);
    EXPECT_FALSE(desktop.IsShown("Use side-chain"));

    auto& window = desktop.Show<YLFOEditor>(modulator);
    for (const YModulatorMode mode :
        {YModulatorMode::Envelope, YModulatorMode::MIDIEnvelope, YModulatorMode::Pitch}) {
        modulator.mode = mode;
        // The mode is set past the window, which has to be told before it shows the box for that
        // mode.
        desktop.Run([&] { window.Update(YEffectAdapterView::ModulatorEditors); });
        // The clicks toggle one shared setting from pass to pass, so the test looks for a change
        // and not for a fixed value.
        const bool wasOn = modulator.sideChain.asSwitch.value;
        desktop.Click("Use side-chain");
        EXPECT_NE(modulator.sideChain.asSwitch.value, wasOn);
    }
}

} // namespace
