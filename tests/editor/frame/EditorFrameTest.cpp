/*
 * Drives the plugin's editor with clicks, keys and drags on a test desktop and checks what the
 * sound, the host and the saved state make of it. A test typically prepares the plugin, opens the
 * window through the host, acts on controls found by name, and reads the effect back as a measured
 * gain, as reported automation or as state XML. Time passes in two separate ways: Play feeds
 * blocks to the plugin, while AdvanceClock moves the timers, so a test that needs both asks for
 * both. Taking the automation also empties the record, so some tests take it once beforehand.
 */
#include "tests/editor/EditorTest.h"

#include "core/Clipboard.h"
#include "core/files/Paths.h"
#include "core/text/NumberText.h"
#include "gui/help/Documentation.h"
#include "gui/presets/YMorphWindow.h"
#include "gui/widgets/YSelector.h"
#include "gui/window/YGUIThread.h"
#include "io/Configuration.h"
#include "tests/AllocationCounter.h"
#include "tests/gui/HelpCheck.h"

#include <future>
#include <random>

namespace {

// The sound must not be empty, since std::ranges::max has no result for an empty range.
double GetPeak(const std::vector<float>& sound)
{
    // The projection only decides which sample wins; max still returns the sample itself with its
    // sign. For {0.1, -0.5} it yields -0.5, and the outer abs makes that 0.5.
    return std::abs(std::ranges::max(sound, {}, [](float sample) { return std::abs(sample); }));
}

class EditorFrame : public EditorTest {
protected:
    static constexpr int32_t kBlocksToCompensate = 260; // it raises nothing for two seconds
    // Text by which the tests recognise that the window of a running measurement is open.
    static constexpr char kSetWindow[] = "Computing optimal output gain using AGC";

    // In dB, once the sound has settled.
    double MeasureGain()
    {
        // The first 30 blocks are thrown away so that smoothing and delays don't count, and only
        // the last 2 are measured. A peak of 0.0625 gives 20 * log10(0.0625 / 0.25), about -12 dB.
        // The call plays 32 blocks itself, so a compensation that is switched on hears them too.
        constexpr double kAmplitude = 0.25;
        host.Play(30, 440, kAmplitude);
        return 20 * std::log10(GetPeak(host.Play(2, 440, kAmplitude)) / kAmplitude);
    }

    // As a host does it.
    void SetOutputGain(double decibels)
    {
        // The value takes the way through text: -12 becomes "-12 dB", which the plugin parses into
        // the parameter's own range. Notify makes it count as a change that others are told of. It
        // applies to the slot that is active at the time.
        const int32_t index = plugin.FindParameterIndex("Output gain");
        const YString text = DoubleToString(decibels, 0) + " dB";
        plugin.SetParameter(index, plugin.ParseParameterValueName(index, text), YParameterChange::Notify);
    }

    void ClickItem(const char* selectorName, int32_t index)
    {
        auto& selector = desktop.Find<YSelector>(selectorName);
        // The rectangle is read inside Run, as the selector belongs to the GUI. The click lands 5
        // pixels inside the item's corner, clear of the border to its neighbour.
        const YRect cell = desktop.Run([&] { return selector.GetItemRect(index); });
        desktop.Click({selector, YPoint{cell.left + 5, cell.top + 5}});
    }

    // What the selector displays, which may differ from plugin.GetActiveSlot() until the editor
    // has caught up.
    int32_t GetShownSlot() { return desktop.Find<YSelector>("presets").GetSelected(); }
};

// ---- The caption

TEST_F(EditorFrame, BypassGoesToTheSoundAndTheHost)
{
    // With -12 dB set, a gain of 0 dB can only come from the bypass. The automation is compared as
    // a whole map, so a report for another parameter would fail as well.
    SetOutputGain(-12);
    host.Open();
    desktop.Click(FindCaptionButton("Bypass"));
    EXPECT_NEAR(MeasureGain(), 0, 0.1);
    EXPECT_EQ(host.TakeAutomation(), (std::map<int32_t, double>{{YHostMessenger::kBypass, 1}}));
}

TEST_F(EditorFrame, TheBypassButtonFollowsTheHost)
{
    host.Open();
    // A point near the corner of the button, which shows its surface. The colour before any change
    // serves as the reference for "off".
    const YTarget surface{FindCaptionButton("Bypass"), YPoint{3, 3}};
    const YColor off = desktop.GetPixel(surface);
    for (const bool isBypassed : {true, false}) {
        // Written straight into the settings, without a click, so that the button can change only
        // by following UpdateEditor.
        plugin.settings.bypass = isBypassed;
        plugin.UpdateEditor();
        desktop.Settle();
        EXPECT_EQ(desktop.GetPixel(surface) != off, isBypassed);
    }
}

TEST_F(EditorFrame, PanicEndsWhatStillSounds)
{
    // A linear-phase crossover delays the sound, so something is still to come after the input has
    // fallen silent. The assertion on the silent block makes sure of that; without a tail the
    // check after the click would prove nothing.
    plugin.CreateDefaultBands(2);
    plugin.ChooseCrossover(YBandCrossover::Kind::LinearPhase);
    host.Open();
    host.Play(20);
    ASSERT_GT(GetPeak(host.Play(1, 440, 0)), 0.1);
    desktop.Click(FindCaptionButton("Panic"));
    EXPECT_LT(GetPeak(host.Play(10, 440, 0)), 1e-6);
}

TEST_F(EditorFrame, StepsThroughPresets)
{
    // The two gains tell by ear which preset is loaded. The first step forward has to arrive at
    // "b" with -9 dB and the step back at "a" with -3 dB.
    folder.Write("Brisaltopresets.xml",
        R"(<presets><preset name="a" OutputGain="-3"/><preset name="b" OutputGain="-9"/></presets>)");
    host.Open();
    desktop.Click(FindCaptionButton("presetnext"));
    EXPECT_NEAR(MeasureGain(), -9, 0.5);
    desktop.Click(FindCaptionButton("presetprevious"));
    EXPECT_NEAR(MeasureGain(), -3, 0.5);

    desktop.Click(FindCaptionButton("presetbutton"));
    // The watch turns false once the control is gone, so it can be asked after the host has
    // closed. The assertion excludes the editor itself, which would end with Close anyway and make
    // the test pass without a preset window.
    const YControlWatch presetWindow(&desktop.GetTopWindow());
    ASSERT_NE(presetWindow.Get(), &host.GetWindow());
    host.Close();
    EXPECT_FALSE(presetWindow);
}

TEST_F(EditorFrame, PresetWindowsTellWhatTheyBelongTo)
{
    host.Open();
    // The button is looked up inside the given control, because the editor, each band and each
    // modulator have a preset button of the same name.
    const auto getTitle = [&](YControl& captioned) {
        desktop.Click(FindCaptionButton("presetbutton", &captioned));
        YControl& window = desktop.GetTopWindow();
        desktop.Run([&] { window.Close(); });
        return window.caption;
    };
    EXPECT_EQ(getTitle(host.GetWindow()), "Presets");
    EXPECT_EQ(getTitle(desktop.Find("BandParameters1")), "Presets: Band 1");
    // The button counts from 0 and the editor from 1, so "lfo2" opens "ModulatorEditor3". The
    // generator within it adds its own name behind that of the modulator.
    desktop.Click("lfo2");
    EXPECT_EQ(getTitle(desktop.Find("ModulatorEditor3")), "Presets: Modulator 3");
    EXPECT_EQ(getTitle(desktop.Find("SignalGenerator")), "Presets: Modulator 3 - Modulator shape");
}

TEST_F(EditorFrame, BringsBackASoundThatWasSavedUnderATypedName)
{
    // Searched for below the list only, so that a control of the same name elsewhere in the editor
    // is not hit.
    const auto pressUnderList = [&](const char* button) {
        desktop.Click(desktop.Find(button, &desktop.Find("listbox")));
    };
    plugin.CreateDefaultBands(1);
    SetOutputGain(-9);
    host.Open();
    const double saved = MeasureGain();
    desktop.Click(FindCaptionButton("presetbutton"));
    pressUnderList("add");
    // The name field already holds "Preset 1". End moves the caret behind it, so the typed letter
    // is appended instead of replacing or preceding the text.
    desktop.PressKey(YKeyCode::End);
    desktop.Type(YString(u"\u00e9"));
    desktop.PressKey(YKeyCode::Enter);
    // The letter U+00E9 has to reach the file as UTF-8, which is the two bytes C3 A9.
    EXPECT_NE(folder.Read("Brisaltopresets.xml").find("name=\"Preset 1\xC3\xA9\""), std::string::npos);

    // Both the number of bands and the gain differ from what was stored, so the load has to bring
    // back more than one parameter.
    plugin.CreateDefaultBands(3);
    SetOutputGain(3);
    desktop.Click(FindCaptionButton("presetbutton"));
    pressUnderList("load");
    EXPECT_NEAR(MeasureGain(), saved, 0.2);
    EXPECT_TRUE(desktop.IsShown("Brisaltopresets")) << "though the bands have changed";
}

TEST_F(EditorFrame, RandomIsTakenBackWithShift)
{
    host.Open();
    // States are compared as XML text, which covers all that is saved and not just the parameters.
    const std::string before = ToXML(host.SaveState());
    desktop.Click(FindCaptionButton("random"), YKey::Alt);
    EXPECT_NE(ToXML(host.SaveState()), before);
    EXPECT_FALSE(host.TakeAutomation().empty());
    desktop.Click(FindCaptionButton("random"), YKey::Shift);
    EXPECT_EQ(ToXML(host.SaveState()), before);
}

TEST_F(EditorFrame, KnowsTheExchangeOnlyWhileTheUserWantsIt)
{
    host.Open();
    YXMLItem configuration;
    // What the read returns is handed to the write below, so the two belong together and the read
    // comes first.
    const YConfigurationFile met = ReadAllPluginsConfiguration(configuration);
    EXPECT_EQ(configuration.GetAttribute("OnlinePresetExchange"), "0");
    // The loopback address keeps the exchange on this machine once it is enabled.
    configuration.SetAttribute("WebServiceHost", "127.0.0.1");
    WriteAllPluginsConfiguration(configuration, met);

    for (const bool isWanted : {true, false}) {
        // The setting is changed while the editor is closed, because the test expects it to be
        // taken up on opening. Trying true and then false shows that the URL is also cleared
        // again.
        host.Close();
        SetOnlinePresetExchangeEnabled(isWanted);
        host.Open();
        EXPECT_EQ(plugin.settingsPresets->exchangeURL.IsEmpty(), !isWanted);
    }
}

// ---- The column

TEST_F(EditorFrame, SwitchesCopiesAndPastesSlots)
{
    SetOutputGain(-12);
    host.Open();
    // Text that holds no settings must leave the slot as it is. Had this paste changed anything,
    // the copy that follows would not carry the -12 dB expected below.
    desktop.Run([] { SetClipboardText("No settings"); });
    desktop.Click("paste");
    desktop.Click("copy");
    ClickItem("presets", 2);
    // Slot 2 was never touched and so still has 0 dB, which proves that the selector really
    // switched and that copying alone alters no other slot.
    EXPECT_NEAR(MeasureGain(), 0, 0.5);

    desktop.Click("A/B");
    EXPECT_EQ(GetShownSlot(), 0);
    EXPECT_NEAR(MeasureGain(), -12, 0.5);

    ClickItem("presets", 7);
    desktop.Click("paste");
    EXPECT_EQ(plugin.GetActiveSlot(), 7);
    EXPECT_NEAR(MeasureGain(), -12, 0.5);
}

TEST_F(EditorFrame, PastingWhatIsThereTellsTheHostNothing)
{
    for (int32_t i = 0; i < plugin.GetParameterCount(); ++i) {
        if (plugin.GetParameterType(i) == YParameterType::Float) { // values with more digits than are stored
            plugin.SetParameter(i, 1.0 / 3, YParameterChange::Notify);
        }
    }
    host.Open();
    desktop.Click("copy");
    // Drops the reports of the loop above, so that what is counted afterwards comes from the paste
    // alone.
    host.TakeAutomation();
    desktop.Click("paste");
    EXPECT_TRUE(host.TakeAutomation().empty());
}

TEST_F(EditorFrame, ProgramChangesSelectSlotsOnlyWhileItIsShown)
{
    host.Open();
    // 0xC0 is a program change on the first channel. The slots A to H are eight, and program 10
    // wraps around to slot 10 - 8 = 2.
    plugin.ProcessMIDIEvent(0, {0xC0, 10});
    desktop.Settle();
    EXPECT_EQ(GetShownSlot(), 2);

    host.Close();
    // Program 5 would select slot 5 if it were still obeyed, so slot 2 shows that it was ignored.
    plugin.ProcessMIDIEvent(0, {0xC0, 5});
    EXPECT_EQ(plugin.GetActiveSlot(), 2);
}

TEST_F(EditorFrame, MorphsTowardsAnotherSlot)
{
    // Slot 1 gets the -12 dB and slot 0 keeps 0 dB, which makes the two ends of the morph audibly
    // different.
    plugin.SelectSlot(1);
    SetOutputGain(-12);
    plugin.SelectSlot(0);
    host.Open();
    desktop.Click("Morph");
    auto& pad = desktop.Find<YMorphWindow>("ABCDEditor");
    // A drag of 400 pixels to the right has to bring the marker fully to slot 1, or the measured
    // gain would lie between 0 and -12 dB. After the confirmation the result is in slot 4, so the
    // slots it was made from are not overwritten.
    desktop.DragBy({pad, desktop.Run([&] { return pad.GetMarkerCenter(); })}, {400, 0});
    desktop.PressKey(YKeyCode::Enter);
    desktop.Click("Yes");
    EXPECT_EQ(GetShownSlot(), 4);
    EXPECT_NEAR(MeasureGain(), -12, 0.5);
}

TEST_F(EditorFrame, UpsamplingIsSetAndFollowsAState)
{
    // Saved before the change, this state still has a factor of 1. Loading it shows that the label
    // follows the host and not just the user's own choice.
    const YXMLItem before = host.SaveState();
    host.Open();
    desktop.Click("upsampling");
    desktop.PressKey(YKeyCode::Down);
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(plugin.GetUpsamplingFactor(), 2);
    EXPECT_TRUE(desktop.IsShown("2x"));

    host.LoadState(before);
    desktop.Settle();
    EXPECT_TRUE(desktop.IsShown("1x"));
}

// The output gain is -12 dB, so the compensation must add about 12 dB to reach 0. Set has to move
// these 12 dB into the output gain itself, for the level must stay at 0 dB after the compensation
// is switched off.
TEST_F(EditorFrame, SetKeepsAtOnceWhatTheRunningCompensationHasMeasured)
{
    SetOutputGain(-12);
    host.Open();
    desktop.Click("AGC");
    host.Play(kBlocksToCompensate);
    EXPECT_NEAR(MeasureGain(), 0, 1);

    desktop.Click("SetAGC");
    host.Play(4);
    // If this click added the same 12 dB once more, the last measurement would show about 12 dB
    // instead of 0.
    desktop.Click("SetAGC"); // a second time too many
    desktop.Click("AGC");
    EXPECT_FALSE(plugin.settings.gainCompensation);
    EXPECT_NEAR(MeasureGain(), 0, 1);
}

// Slot 0 plays at 0 dB and needs no correction, slot 1 needs 12 dB. If the blocks heard before the
// switch still counted, the correction would fall short of 12 dB and miss the tolerance of 1 dB.
TEST_F(EditorFrame, SetCountsNoSoundFromBeforeTheLastChange)
{
    plugin.SelectSlot(1);
    SetOutputGain(-12);
    plugin.SelectSlot(0);
    host.Open();
    desktop.Click("AGC");
    host.Play(kBlocksToCompensate);
    ClickItem("presets", 1);
    host.Play(kBlocksToCompensate / 2);
    desktop.Click("SetAGC");
    desktop.Click("AGC");
    EXPECT_NEAR(MeasureGain(), 0, 1);
}

TEST_F(EditorFrame, SetMeasuresForFourSeconds)
{
    SetOutputGain(-12);
    host.Open();
    desktop.Click("SetAGC");
    // The blocks give the measurement its sound but don't end it. Only the clock does: the window
    // must still be there after 3900 ms and be gone at 3900 + 100 = 4000 ms.
    host.Play(kBlocksToCompensate);
    desktop.AdvanceClock(3900);
    EXPECT_TRUE(desktop.IsShown(kSetWindow));
    desktop.AdvanceClock(100);
    EXPECT_FALSE(desktop.IsShown(kSetWindow));
    EXPECT_FALSE(plugin.settings.measuresGain);
    EXPECT_NEAR(MeasureGain(), 0, 1);
    // The corrected gain has to reach the host as automation, or the host would not know of the
    // new value.
    EXPECT_TRUE(host.TakeAutomation().contains(plugin.FindParameterIndex("Output gain")));
}

TEST_F(EditorFrame, SetLeavesASlotAloneThatWasChosenMeanwhile)
{
    SetOutputGain(-12);
    host.Open();
    desktop.Click("SetAGC");
    host.Play(kBlocksToCompensate);
    // Selects slot 1 while slot 0 is being measured. Slot 0 needs 12 dB more, and its correction
    // must not end up in slot 1, whose gain has to stay at 0.
    plugin.ProcessMIDIEvent(0, {0xC0, 1});
    desktop.AdvanceClock(4000);
    EXPECT_FALSE(desktop.IsShown(kSetWindow));
    EXPECT_EQ(GetShownSlot(), 1);
    EXPECT_EQ(plugin.outputGain.GetFloat(), 0);
}

TEST_F(EditorFrame, CorrectingAllPresetsStopsWhenASlotIsChosen)
{
    constexpr char kFile[] = "Brisaltopresets.xml";
    // The preset is 12 dB too quiet, so a correction that went on would rewrite the file. That the
    // file is unchanged at the end shows that the work was given up.
    folder.Write(kFile, R"(<presets><preset name="a" OutputGain="-12"/></presets>)");
    const std::string before = folder.Read(kFile);
    host.Open();
    // All three modifier keys together turn the button's action from the current sound to the
    // stored presets.
    desktop.Click("SetAGC", YKey::Ctrl | YKey::Alt | YKey::Shift);
    EXPECT_TRUE(desktop.IsShown("Processing presets"));
    plugin.ProcessMIDIEvent(0, {0xC0, 1});
    host.Play(kBlocksToCompensate);
    desktop.AdvanceClock(5000);
    EXPECT_FALSE(desktop.IsShown("Processing presets"));
    EXPECT_EQ(plugin.outputGain.GetFloat(), 0);
    EXPECT_EQ(folder.Read(kFile), before);
}

TEST_F(EditorFrame, SetChangesNothingWhenItCannotEnd)
{
    // Each entry ends a measurement in its own way, and the state must be the same during and
    // after it. "closed" has to stay last, because nothing in the loop opens the editor again for
    // the next click.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"no sound", [&] { desktop.AdvanceClock(4000); }},
        {"cancelled", [&] { host.Play(50), desktop.Click("Cancel"), desktop.Click("Yes"); }},
        {"cancelled, and confirmed after the end",
            [&] {
                host.Play(50);
                desktop.Click("Cancel");
                // The time runs out while the question is still open, so the answer comes for a
                // measurement that no longer exists.
                desktop.AdvanceClock(4000);
                desktop.Click("Yes");
            }},
        {"closed", [&] { host.Play(50), host.Close(); }},
    };
    // At 6 dB a measurement that did take effect would change the gain and thus the state.
    SetOutputGain(6);
    const std::string before = ToXML(host.SaveState());
    host.Open();
    for (const auto& [name, end] : cases) {
        desktop.Click("SetAGC");
        EXPECT_EQ(ToXML(host.SaveState()), before) << name;
        end();
        EXPECT_FALSE(desktop.IsShown(kSetWindow)) << name;
        EXPECT_EQ(ToXML(host.SaveState()), before) << name;
    }
}

// ---- Active presets

TEST_F(EditorFrame, OffersActivePresetsInPlaceOfTheParameters)
{
    // Written before the second instance is created, so that it finds the list. Each preset
    // carries its settings as escaped XML inside the outer XML.
    folder.Write("Brisaltopresets.active",
        R"(<list><preset Name="Soft">&lt;s OutputGain="-6"/&gt;</preset>)"
        R"(<preset Name="Softer">&lt;s OutputGain="-12"/&gt;</preset></list>)");
    YHostedProduct other(desktop);
    other.Open();
    EXPECT_FALSE(desktop.IsShown("ActivePresetsEditor"));

    ClickItem("Selector", 1);
    EXPECT_TRUE(other.TakeAutomation().contains(other.plugin.FindParameterIndex("Output gain")));
    // An amplitude of 0.5 is 20 * log10(0.5) = -6.02 dB at the input. The chosen preset takes off
    // another 12 dB, which gives about -18.0 at the output.
    other.Play(30, 440, 0.5);
    desktop.AdvanceClock(50);
    EXPECT_TRUE(desktop.IsShown("-6.02")); // the peaks of both meters
    EXPECT_TRUE(desktop.IsShown("-18.0"));

    desktop.Click(FindCaptionButton("EditButton", &other.GetWindow()));
    EXPECT_TRUE(desktop.IsShown("ActivePresetsEditor"));
    EXPECT_FALSE(desktop.IsShown("Selector"));

    // Sets the index first and then loads, as LoadActivePreset takes no argument. The editor has
    // to return from the parameters to the selector by itself.
    other.plugin.currentActivePreset = 0;
    other.plugin.LoadActivePreset();
    desktop.Settle();
    EXPECT_TRUE(desktop.IsShown("Selector"));
    EXPECT_EQ(desktop.Find<YSelector>("Selector").GetSelected(), 0);
}

// ---- The editor as a whole

TEST_F(EditorFrame, OpeningAndClosingChangesNothing)
{
    {
        // The block destroys the other instance before the state is compared, so anything it left
        // behind for later editors would show up below.
        YHostedProduct other(desktop);
        other.Open();
        desktop.Click(FindCaptionButton("random", &other.GetWindow()), YKey::Alt);
        desktop.Click("AGC");
        other.Close();
    }
    plugin.CreateDefaultBands(4);
    plugin.SelectBand(2);
    SetOutputGain(-5);
    host.TakeAutomation();
    const std::string before = ToXML(host.SaveState());
    for (int32_t i = 0; i < 2; ++i) {
        host.Open();
        // Gives the editor's timers time to run, since a change could also come from them and not
        // only from opening or closing.
        desktop.AdvanceClock(200);
        host.Close();
    }
    EXPECT_EQ(ToXML(host.SaveState()), before);
    EXPECT_EQ(host.TakeAutomation().size(), 0u);
}

TEST_F(EditorFrame, TheSoundGoesOnWhileTheWindowStandsStill)
{
    const YXMLItem state = host.SaveState();
    host.Open();
    std::promise<void> standing, goOn;
    // Keeps the GUI thread busy with the window locked until goOn is set. The future of "standing"
    // makes sure that the lock is really held before the test goes on.
    YGUIThread::Post([&] {
        const YWindowLock lock(host.GetWindow());
        standing.set_value();
        goOn.get_future().wait();
    });
    standing.get_future().wait();
    // Load, program change, parameter and sound all run on the test's thread here. If one of them
    // waited for the window, the test would never reach goOn.set_value().
    host.LoadState(state);
    plugin.ProcessMIDIEvent(0, {0xC0, 1});
    SetOutputGain(-6);
    EXPECT_NEAR(MeasureGain(), -6, 0.5);
    // Must come before Settle, which needs the GUI thread. Only then can the selector show the
    // slot that was chosen in the meantime.
    goOn.set_value();
    desktop.Settle();
    EXPECT_EQ(GetShownSlot(), 1);
}

TEST_F(EditorFrame, WorksWhileABlockHoldsItsLock)
{
    // Held by the test's thread until the end, so opening, dragging or closing would hang if the
    // GUI waited for it.
    const YLockGuard block(plugin.frameLock);
    host.Open();
    desktop.DragBy("OutputGain.Editor", {-40, 0});
    desktop.AdvanceClock(50);
    host.Close();
    EXPECT_NE(plugin.outputGain.GetFloat(), 0);
}

TEST_F(EditorFrame, BlocksAllocateNothingWhileItIsShown)
{
    plugin.CreateDefaultBands(6);
    host.Open();
    // Lets whatever the first blocks allocate happen before counting starts.
    host.Play(4);
    const int32_t gain = plugin.FindParameterIndex("Output gain");
    float left[YHostedProduct::kBlockSize] = {1}, right[YHostedProduct::kBlockSize] = {1};
    float* const channels[kGroupStride] = {left, right};

    // Counts from here on, so the buffers and the parameter index are prepared above.
    const AllocationCounter allocations;
    for (int32_t i = 0; i < 8; ++i) {
        // Steps through 0, 0.125 and so on up to 0.875, so that every block meets a new value
        // while the editor has to be told of it.
        plugin.SetParameter(gain, i / 8.0, YParameterChange::Notify);
        plugin.ProcessHostBlock(channels, channels, YHostedProduct::kBlockSize, YOutputMode::Replace);
    }
    EXPECT_EQ(allocations.GetCount(), 0);
}

TEST_F(EditorFrame, TheWindowsBesideItCloseWhenTheHostOnlyHidesIt)
{
    const auto countWindows = [&] { return desktop.GetMemory().GetShownWindows().size(); };
    // One tick is 50 ms: 5 ticks hide the host's window for 250 ms, 20 ticks for a whole second.
    // Only the long absence may close the windows, so the limit has to lie between the two.
    const auto hideHostFor = [&](int ticks) {
        desktop.GetMemory().ShowForeignWindow(host.hostWindow, false);
        for (int i = 0; i < ticks; ++i) {
            desktop.AdvanceClock(50);
        }
        desktop.GetMemory().ShowForeignWindow(host.hostWindow, true);
        desktop.AdvanceClock(50);
    };
    host.Open();
    desktop.Click("Presets");
    ASSERT_EQ(countWindows(), 2u);
    hideHostFor(20);
    EXPECT_EQ(countWindows(), 1u) << "hidden just as they open";

    YHostedProduct other(desktop, {960, 40});
    other.Open();
    desktop.Click(desktop.Find("Presets", &other.GetWindow()));
    desktop.Click(desktop.Find("Presets", &host.GetWindow()));
    desktop.Click(desktop.Find("lfo0", &host.GetWindow()));
    desktop.AdvanceClock(50);
    // Two editors, a preset window for each and one modulator window make 5. After the long
    // absence the two that belong to the hidden host are gone, which leaves 3.
    ASSERT_EQ(countWindows(), 5u);
    hideHostFor(5);
    EXPECT_EQ(countWindows(), 5u) << "as a new window manager does";
    hideHostFor(20);
    EXPECT_EQ(countWindows(), 3u) << "the other editor keeps its own";
    desktop.Click(desktop.Find("Presets", &host.GetWindow()));
    EXPECT_EQ(countWindows(), 4u);
}

// Whatever window a click has opened, the host may load, close or delete next.
TEST_F(EditorFrame, BearsRandomUseBesideAnotherInstance)
{
    const YXMLItem state = host.SaveState();
    YHostedProduct other(desktop, {1000, 40});
    other.Open();
    // The fixed seed gives the same sequence in each run, so a failing round can be repeated.
    std::mt19937 random(7);
    host.Open();
    for (int32_t round = 0; round < 12; ++round) {
        const char* const names[] = {
            "AGC", "SetAGC", "presets", "AH", "Morph", "copy", "paste", "upsampling"};
        desktop.Click(desktop.Find(names[random() % std::size(names)], &host.GetWindow()));
        host.Play(1);
        if (random() % 2) {
            host.LoadState(state);
        }
        host.Close();
        host.Open();
        // Just the two editors may be left, whatever the click had opened before the host closed
        // and reopened its own.
        ASSERT_EQ(desktop.GetShownWindows().size(), 2u) << round;
        EXPECT_EQ(
            desktop.Find<YSelector>("presets", &host.GetWindow()).GetSelected(), plugin.GetActiveSlot());
    }
    // Starts a measurement that is still running when the instance is destroyed at the end of the
    // test.
    desktop.Click(desktop.Find("SetAGC", &other.GetWindow()));
}

TEST_F(EditorFrame, ScrollsOnAScreenThatIsTooSmallForIt)
{
    const RECT screen{0, 0, 1024, 600};
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), screen, screen}});
    host.Open();
    const int32_t height = host.GetWindow().size.y;
    EXPECT_LT(height, 600);

    const YControl& lowest = desktop.Find("MultiParameters");
    // The lowest control starts below the visible part. Dragging the bar by the full height takes
    // it to its end, after which the control's lower edge must lie within the window.
    EXPECT_GT(lowest.windowPosition.y, height);
    desktop.DragBy(desktop.Find("vscrollbar", &host.GetWindow()), {0, height});
    EXPECT_LT(lowest.windowPosition.y + lowest.size.y, height);
}

TEST_F(EditorFrame, LeavesRoomForTheTitleAndTheBarsOfItsHost)
{
    host.Open();
    const YSize whole = host.GetWindow().size;
    // The screen leaves exactly 60 pixels besides the whole editor. A frame of 60 therefore fits,
    // while one of 75 costs the editor 75 - 60 = 15 pixels of height.
    const RECT screen{0, 0, 1920, whole.y + 60};
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), screen, screen}});
    const auto reopen = [&](POINT frame) {
        host.Close();
        // During Open the frame is still empty, so the editor can't know its real height yet. It
        // has to look again later, for which the clock is moved on.
        desktop.GetMemory().SetHostFrame({});
        host.Open();
        desktop.GetMemory().SetHostFrame(frame); // the host's window shows only now
        desktop.AdvanceClock(100);
        return host.GetWindow().size;
    };
    EXPECT_EQ(reopen({1, 60}), whole);
    EXPECT_EQ(reopen({1, 75}).y, whole.y - 15);
    EXPECT_TRUE(desktop.Find("vscrollbar", &host.GetWindow()).visible);
    // The host must be told of the reduced height too, or its window would not match the editor.
    EXPECT_EQ(host.GetToldSize(), host.GetWindow().size);
}

TEST_F(EditorFrame, HasAWholeManual)
{
    host.Open();
    desktop.Run([&] {
        EXPECT_EQ(FindHelpFaults(host.GetWindow()), "");
        WriteDocumentation(
            host.GetWindow(), JoinPath(GetSystemFolder(YSystemFolder::UserData), "manual.htm"));
    });
    const std::string manual = folder.Read("manual.htm");
    for (const char* text : {"is a multiband harmonizer", "Presets button", "Random button", "! button",
             "AGC button", "Set button", "A-H presets selector", "opens a pad", "Upsampling", "Band editor",
             "Output gain", "Band panel"}) {
        EXPECT_NE(manual.find(text), std::string::npos) << text;
    }
}

} // namespace
