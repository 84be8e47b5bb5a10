/*
 * Drives the editor of a hosted plug-in with simulated mouse, wheel and keys, then checks the
 * outcome from several sides: the sound that comes out, the automation the host was told, the
 * saved state, and what the controls show. The fixture turns frequencies and decibels into points
 * on the band graph and finds panels, buttons and menu rows by name or command. The host gathers
 * automation until it is taken, so each check covers only what happened since the one before. Most
 * tests call Open first; the few that prepare bands, presets or states before it do so on purpose.
 * Later tests interrupt drags, menus and windows by loading states, closing or deleting.
 */
#include "editor/bands/YMultiBandEditor.h"

#include "adapter/multiband/SettingsClipboard.h"
#include "core/Clipboard.h"
#include "core/text/NumberText.h"
#include "editor/bands/YBandGraph.h"
#include "editor/bands/YBandPanel.h"
#include "editor/bands/YModulatorMenu.h"
#include "effect/PitchParameters.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "gui/lists/YMenu.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YControlValue.h"
#include "io/Configuration.h"
#include "plugin/HeldKeys.h"
#include "tests/editor/EditorTest.h"

#include <complex>
#include <random>
#include <set>

namespace {

// One in each of the three bands that the tests begin with, which meet at 200 and 2000 Hz.
constexpr double kLow = 60, kMiddle = 630, kHigh = 7000;
constexpr double kSilent = -30; // dB; the neighbours let a little through

using Command = YMultiBandAdapter::BandCommand;
// The order counts: ClickButton multiplies the value by the row height for the first two and
// places the third by itself.
enum BandButton { kMute, kSolo, kBypass };

// Band numbers come in two kinds here: panels, meters and parameter names count from 1, while
// plugin.bands, limits and the helpers that take a band count from 0.
class MultiBandEditor : public EditorTest {
protected:
    void Open(int32_t bandCount = 3)
    {
        plugin.CreateDefaultBands(bandCount);
        plugin.InitProcessing();
        host.Open();
        // Throws away what creating and opening have reported, so that a test sees only its own
        // changes.
        host.TakeAutomation();
    }

    YBandGraph& GetGraph() { return desktop.Find<YBandGraph>("bands", &host.GetWindow()); }
    YControl& GetPanel(int32_t number)
    {
        return desktop.Find("BandParameters" + IntegerToString(number), &host.GetWindow());
    }

    // Gives the point of a frequency and level on the graph. The frequency axis is logarithmic:
    // 630 Hz lies at (2.80 - 1.30) / 3, just about the middle. The level axis runs from the bottom
    // up, so -12 dB lies a quarter of the height above the lower edge.
    YTarget At(double frequency, double decibels = -12)
    {
        const YRect area = GetGraph().GetGraphArea();
        const YAxisMapping x({std::log10(20), std::log10(20'000)}, area.left, area.right);
        const YAxisMapping y({-24, 24}, area.bottom, area.top);
        return {GetGraph(),
            YPoint{RoundPixel(x.ToPixel(std::log10(frequency))), RoundPixel(y.ToPixel(decibels))}};
    }

    // Takes the frequency at which the band begins, since the buttons keep a fixed distance in
    // pixels from its left edge. Mute lies 8 pixels below the top, solo 21, and bypass 8 above the
    // bottom.
    void ClickButton(double lowerLimit, BandButton button)
    {
        const YRect area = GetGraph().GetGraphArea();
        const int32_t y = button == kBypass ? area.bottom - 8 : area.top + 8 + 13 * button;
        desktop.Click({GetGraph(), YPoint{At(lowerLimit).point->x + 8, y}});
    }

    // The cast to a reference throws if the click has brought up anything but a menu, which ends
    // the test at once.
    YMenu& OpenMenu(double frequency)
    {
        desktop.RightClick(At(frequency));
        return dynamic_cast<YMenu&>(desktop.GetTopWindow());
    }
    // Looks for the row by its command, so that a test does not depend on the order of the rows.
    // The menu must be the top window already.
    void ClickRow(int32_t command)
    {
        auto& menu = dynamic_cast<YMenu&>(desktop.GetTopWindow());
        for (int32_t row = 0; row < menu.GetItemCount(); ++row) {
            if (menu.GetItem(row)->id == command) {
                const YRect place = desktop.Run([&] { return menu.GetItemRect(row); });
                return desktop.Click({menu, YPoint{place.left + 40, place.top + 5}});
            }
        }
        // Ends only this function; the calling test goes on with a failure noted.
        FAIL() << "There is no such row.";
    }
    void Choose(double frequency, int32_t command)
    {
        OpenMenu(frequency);
        ClickRow(command);
    }

    // How much of a tone comes out at its own frequency, in dB.
    double Hear(double played)
    {
        constexpr double kAmplitude = 0.05;
        // This sound is thrown away: 8192 samples, about 0.19 s, in which the effect settles after
        // a change. The host keeps the phase, so the measured part follows without a click.
        host.Play(16, played, kAmplitude);
        const std::vector<float> sound = host.Play(8, played, kAmplitude);
        // The tone's angle per sample. Turning the sound by it brings the tone to a standstill, so
        // that it adds up while others cancel out.
        const double turn = 2 * std::numbers::pi * played / YHostedProduct::kRate;
        const auto length = static_cast<double>(sound.size());
        std::complex<double> sum;
        for (int32_t i = 0; i < length; ++i) {
            // The Hann window keeps a tone that does not fit the length in whole periods from
            // smearing, and keeps neighbouring tones out. Its mean is 1, so it needs no correction
            // of the level.
            sum += sound[i] * (1 - std::cos(2 * std::numbers::pi * i / length)) * std::polar(1.0, turn * i);
        }
        // A sine of amplitude a sums to a * length / 2, hence the factor 2. An output of 0.2
        // against the 0.05 played gives 12 dB. The tiny addend keeps the logarithm finite: silence
        // reads -200 dB.
        return 20 * std::log10(2 * std::abs(sum) / length / kAmplitude + 1e-10);
    }

    // Gives the names of the parameters the host was told of and forgets them, so a second call
    // sees only what came later.
    std::set<std::string> TakeReported()
    {
        std::set<std::string> names;
        for (const auto& [index, value] : host.TakeAutomation()) {
            // The host keeps only the latest value of each parameter, and that one must be what
            // the plug-in now holds.
            EXPECT_NEAR(value, plugin.GetParameter(index), 1e-6);
            names.insert(ToStd(plugin.GetParameterID(index)));
        }
        return names;
    }

    // Limits are kept as the decimal logarithm of their frequency: 2.301 stands for 200 Hz.
    double GetLimit(int32_t index) { return std::pow(10, plugin.limits[index].GetFloat()); }
    // Hands out the descriptor itself. Writing to it goes past the editor and the host, so a test
    // that wants to hear the change calls OnParametersChanged afterwards.
    YParameterDescriptor& GetOctaves(int32_t band)
    {
        return plugin.bands[band].effect->info.descriptors[PitchParameter::Octaves];
    }
    // The settings as text, so that one comparison covers them all.
    std::string GetEffectSettings(int32_t band)
    {
        YXMLItem settings("Settings");
        plugin.bands[band].effect->SaveSettings(settings);
        return ToXML(settings);
    }
    void ClickInCaption(int32_t number, const char* name, uint32_t keys = 0)
    {
        desktop.Click(FindCaptionButton(name, &GetPanel(number)), keys);
    }
    // Reads what the user would see, which may lag behind the parameter until the editor has
    // caught up.
    YString GetShownText(int32_t number, const char* key)
    {
        return desktop.Find<YControlValue>(key, &GetPanel(number)).GetContent()->GetText();
    }
    // Sets a parameter from the host's side. The position is normalised: 0.5 is the middle, which
    // for gains is 0 dB. Such changes are not expected to be reported back to the host.
    void SetAsHost(const YString& name, double position)
    {
        plugin.SetParameter(plugin.FindParameterIndex(name), position, YParameterChange::Notify);
    }
    // The cast is unchecked and relies on the effect of each band being a pitch effect.
    YPitchAudioEffectPlugin& GetEffect(int32_t band)
    {
        return static_cast<YPitchAudioEffectPlugin&>(*plugin.bands[band].effect);
    }
    bool IsMeterShown(const char* name) { return desktop.Find(name, &desktop.Find("Meters")).visible; }
};

using Names = std::set<std::string>;

TEST_F(MultiBandEditor, DraggedLevelsAndLimitsAreHeardAndReported)
{
    Open();
    const double before = Hear(kMiddle);
    // Grabs the level line of the middle band at 400 Hz, away from the tone. The gain belongs to
    // the whole band, so the tone at 630 Hz rises too.
    desktop.DragTo(At(400, 0), At(400, 12));
    EXPECT_NEAR(Hear(kMiddle) - before, 12, 0.7);
    // Dragging a level reports the panorama along with the gain, although only the gain has moved.
    EXPECT_EQ(TakeReported(), (Names{"Band gain 2", "Band panorama 2"}));

    desktop.DragTo(At(200), At(5000)); // pushes the next one along
    // The tolerance allows for the limit landing on a whole pixel, which is many hertz wide up
    // here.
    EXPECT_NEAR(GetLimit(0), 5000, 200);
    EXPECT_NEAR(GetLimit(1), 5000, 200);
    EXPECT_NEAR(Hear(kMiddle) - before, 0, 0.7) << "the tone lies in the first band now";
    EXPECT_EQ(TakeReported(), (Names{"Band limit 1", "Band limit 2"}));

    // Both limits now lie in the same place. Dragging to the left must take the first one alone
    // and leave the second behind.
    desktop.DragTo(At(GetLimit(0)), At(200));
    EXPECT_EQ(TakeReported(), Names{"Band limit 1"});

    // A double click counts only on the level line, hence the current gain as its height. It
    // resets the gain and, unlike a drag, reports nothing else.
    desktop.DoubleClick(At(400, plugin.bands[1].gain.GetFloat()));
    EXPECT_NEAR(Hear(kMiddle) - before, 0, 0.3);
    EXPECT_EQ(TakeReported(), Names{"Band gain 2"});
}

TEST_F(MultiBandEditor, EditsPanoramasInPlaceOfGains)
{
    Open();
    desktop.Click(At(kMiddle));
    desktop.TurnWheel(At(kMiddle), 5);
    EXPECT_EQ(TakeReported(), (Names{"Band gain 2", "Band panorama 2"}));
    // From here on the same line and gestures work on the panorama instead of the gain.
    Choose(kMiddle, Command::EditPanorama);
    // The top edge is fully right, and Hear listens to the left channel alone.
    desktop.DragTo(At(400, 0), At(400, 24));
    EXPECT_LT(Hear(kMiddle), kSilent) << "nothing is left on the left";

    desktop.DoubleClick(At(400, 24));
    EXPECT_EQ(plugin.bands[1].panorama.GetFloat(), 0);
    // The gain from the five wheel notches, 0.48 dB each, must have survived the reset of the
    // panorama.
    EXPECT_NEAR(plugin.bands[1].gain.GetFloat(), 2.4, 1e-6);
}

TEST_F(MultiBandEditor, ButtonsMuteSoloAndBypassBands)
{
    Open();
    ClickButton(200, kMute);
    EXPECT_LT(Hear(kMiddle), kSilent);
    desktop.DragTo(At(400, 0), At(400, 12));
    EXPECT_EQ(plugin.bands[1].gain.GetFloat(), 0) << "a muted band has no level to drag";

    // Solo on the third band silences the others. The click also selects that band, so its panel
    // comes up.
    ClickButton(2000, kSolo);
    EXPECT_LT(Hear(kLow), kSilent);
    EXPECT_NEAR(Hear(kHigh), 0, 3);
    EXPECT_TRUE(GetPanel(3).visible);

    // The menu switches off what the button switched on. The middle band is then heard again
    // although its mute button was clicked only once, so soloing must have lifted the mute.
    Choose(kHigh, Command::Solo);
    EXPECT_NEAR(Hear(kMiddle), 0, 3);

    // An octave up moves the tone from 630 to 1260 Hz and leaves little at 630. Bypassing the band
    // brings it back.
    GetOctaves(1).SetInteger(1);
    plugin.OnParametersChanged();
    EXPECT_LT(Hear(kMiddle), -15);
    ClickButton(200, kBypass);
    EXPECT_NEAR(Hear(kMiddle), 0, 3);
}

TEST_F(MultiBandEditor, InsertsAndDeletesBandsWithTheirPanelsAndMeters)
{
    Open(1);
    const int32_t narrow = desktop.Find("Meters").size.x;
    EXPECT_FALSE(IsMeterShown("2"));
    // Marks the only band with -12 dB, so that the sound later tells which band is which.
    desktop.DragTo(At(400, 0), At(400, -12));

    // The band is split at the frequency of the click, and the new band to the right becomes the
    // selected one.
    Choose(2000, Command::InsertAfter);
    EXPECT_EQ(plugin.GetBandCount(), 2);
    EXPECT_NEAR(GetLimit(0), 2000, 60);
    EXPECT_TRUE(GetPanel(2).visible && !GetPanel(1).visible && IsMeterShown("2"));
    EXPECT_GT(desktop.Find("Meters").size.x, narrow);

    // Resets the new band at whatever gain it was given. The next click keeps away from the level
    // line of the first band, so that it only selects.
    desktop.DoubleClick(At(kHigh, plugin.bands[1].gain.GetFloat()));
    desktop.Click(At(kMiddle, 12));
    EXPECT_TRUE(GetPanel(1).visible && !GetPanel(2).visible);
    EXPECT_NEAR(Hear(kMiddle), -12, 3);

    desktop.Click(At(kHigh));
    // Deletes the first band. The tone at 0 dB proves that the second one has remained, now under
    // the first panel.
    Choose(kMiddle, Command::Delete);
    EXPECT_NEAR(Hear(kMiddle), 0, 3);
    EXPECT_TRUE(GetPanel(1).visible && !IsMeterShown("2"));
    EXPECT_EQ(desktop.Find("Meters").size.x, narrow);
}

TEST_F(MultiBandEditor, TheMenuResetsLevels)
{
    // Without this a question would open in front of the menu's effect and the following clicks
    // would miss.
    SetConfirmationEnabled(false);
    Open();
    // Each case names what its command must reset when chosen on the second band. The first band
    // is at its default all along, so even the commands for all bands have nothing to report about
    // it.
    const std::pair<int32_t, Names> cases[] = {
        {Command::ResetGain, {"Band gain 2"}},
        {Command::ResetAllGains, {"Band gain 2", "Band gain 3"}},
        {Command::ResetPanorama, {"Band panorama 2"}},
        {Command::ResetAllPanoramas, {"Band panorama 2", "Band panorama 3"}},
    };
    for (const auto& [command, reset] : cases) {
        const Names levels = {"Band gain 2", "Band gain 3", "Band panorama 2", "Band panorama 3"};
        for (const std::string& name : levels) {
            // Set anew for each case, since the one before has reset some of them. Changes by the
            // host do not turn up in TakeReported below.
            SetAsHost(name.c_str(), 0.25);
        }
        Choose(kMiddle, command);
        for (const std::string& name : levels) {
            EXPECT_EQ(plugin.GetParameter(plugin.FindParameterIndex(name.c_str())),
                reset.contains(name) ? 0.5 : 0.25)
                << name;
        }
        EXPECT_EQ(TakeReported(), reset);
    }
}

TEST_F(MultiBandEditor, AnExpandedBandGetsAllTheSound)
{
    Open();
    desktop.DragTo(At(400, 0), At(400, -12));
    // The expanded band takes in the whole range, so the tone at 7000 Hz gets the middle band's
    // -12 dB. Choosing the command again gives the bands their old ranges back.
    Choose(kMiddle, Command::Expand);
    EXPECT_NEAR(Hear(kHigh), -12, 3);
    Choose(kMiddle, Command::Expand);
    EXPECT_NEAR(Hear(kHigh), 0, 3);
}

TEST_F(MultiBandEditor, CopiesAndPastesTheBands)
{
    SetConfirmationEnabled(false);
    Open();
    // Text that holds no bands must leave the state as it is when pasted.
    desktop.Run([] { SetClipboardText("no bands"); });
    const std::string before = ToXML(host.SaveState());
    Choose(kLow, Command::PasteLayout);
    EXPECT_EQ(ToXML(host.SaveState()), before);

    // The mute serves as a mark: it must go with the copied layout, vanish with the single band
    // and return with the paste.
    ClickButton(200, kMute);
    Choose(kLow, Command::CopyLayout);
    Choose(kLow, Command::CreateOneBand);
    EXPECT_NEAR(Hear(kMiddle), 0, 3);
    Choose(kLow, Command::PasteLayout);
    EXPECT_LT(Hear(kMiddle), kSilent);
    EXPECT_EQ(GetGraph().GetShownBandCount(), 3);
}

// A host that saves the values it knows of would bring the old ones back with the project.
TEST_F(MultiBandEditor, TheHostKnowsAllValuesAfterEachCommand)
{
    SetConfirmationEnabled(false);
    Open();
    // A value off its default, so that it matters when bands move up or down by one index.
    SetAsHost("Band gain 1", 0.75);
    // Plays the memory of the host: filled once, then changed only by what is reported. A value
    // that changes unreported stays old here and fails the comparison.
    std::vector<double> known(plugin.GetParameterCount());
    for (int32_t i = 0; i < std::ssize(known); ++i) {
        known[i] = plugin.GetParameter(i);
    }
    // Buttons named copy and paste also exist in the band panels, so the search is confined to the
    // column that holds AGC.
    const auto clickInColumn = [&](const char* name) {
        desktop.Click(desktop.Find(name, desktop.Find("AGC").parent));
    };
    // The order matters: the settings are copied before a band is inserted, so that the later
    // paste brings back another layout. The inserted band lies lowest, which is why 30 Hz hits it
    // for deletion.
    const std::pair<const char*, std::function<void()>> commands[] = {
        {"random band", [&] { ClickInCaption(1, "random", YKey::Alt); }},
        {"insert", [&] { clickInColumn("copy"), Choose(kLow, Command::InsertBefore); }},
        {"delete", [&] { Choose(30, Command::Delete); }},
        {"reset band", [&] { ClickInCaption(1, "reset"); }},
        {"paste", [&] { clickInColumn("paste"); }},
        {"default bands", [&] { Choose(kLow, Command::CreateOneBand + 1); }},
    };
    for (const auto& [name, command] : commands) {
        command();
        const std::map<int32_t, double> reported = host.TakeAutomation();
        // A command that did nothing at all would otherwise pass.
        EXPECT_FALSE(reported.empty()) << name;
        for (const auto& [index, value] : reported) {
            known[index] = value;
        }
        for (int32_t i = 0; i < std::ssize(known); ++i) {
            ASSERT_NEAR(known[i], plugin.GetParameter(i), 1e-6)
                << name << ": " << ToStd(plugin.GetParameterID(i));
        }
    }
}

TEST_F(MultiBandEditor, PanelsShowTheSettingsThatMoveToThem)
{
    Open();
    desktop.Click(At(kLow));
    desktop.TurnWheel(desktop.Find("Octaves", &GetPanel(1)), 1);
    // The edited band becomes the second one. Its panel must now show +1, and the first panel must
    // show the defaults of the new band, as the third does.
    Choose(kLow, Command::InsertBefore);
    EXPECT_EQ(GetShownText(2, "Octaves"), "+1");
    EXPECT_EQ(GetShownText(1, "Octaves"), GetShownText(3, "Octaves"));

    GetOctaves(0).SetInteger(-2); // silently, as morphing does
    GetOctaves(0).flags.Set(YParameterDescriptor::Enabled, false);
    plugin.UpdateEditor();
    // The controls take over the values only once the desktop has worked off what is waiting.
    desktop.Settle();
    EXPECT_EQ(GetShownText(1, "Octaves"), "-2");
    EXPECT_FALSE(desktop.Find("Octaves", &GetPanel(1)).enabled);
}

TEST_F(MultiBandEditor, AutomationAndNotesMoveControlsAndKeys)
{
    Open(1);
    const YControl& grainSize = desktop.Find("GrainSize", &GetPanel(1));
    // Makes sure that the control starts out disabled, as otherwise its later state would prove
    // nothing.
    ASSERT_FALSE(grainSize.enabled);
    for (int32_t i = 0; i < plugin.GetParameterCount(); ++i) {
        if (const std::string name = ToStd(plugin.GetParameterID(i));
            name.starts_with("Band 1") && name.ends_with("Mode")) {
            // Position 0 is the first choice of the mode, the one in which the grain size can be
            // set.
            plugin.SetParameter(i, 0, YParameterChange::Notify);
        }
    }
    host.Play(1);
    auto& mode = desktop.Find<YControlValue>("Mode", &GetPanel(1));
    // The editor follows automation in its own time, hence the wait instead of a direct check.
    EXPECT_TRUE(WaitUntil(
        [&] { return grainSize.enabled && mode.GetContent()->GetText() == "Granular (adaptive)"; }));
    // What the host has set itself must not come back to it as an edit.
    EXPECT_EQ(TakeReported(), Names{});

    // The middle of the 19th of 35 white keys.
    const YControl& piano = desktop.Find("piano", &GetPanel(1));
    // 18 whole keys and a half make 18.5 / 35 = 37 / 70 of the width. The note sent below is 31
    // semitones up: two octaves with 14 white keys, then 7 semitones to the fifth white key, so
    // the 19th.
    const YTarget key(piano, YPoint{piano.size.x * 37 / 70, piano.size.y * 2 / 3});
    const YColor silent = desktop.GetPixel(key);
    // A note-on for the first channel with velocity 100.
    plugin.ProcessMIDIEvent(0, {0x90, YHarmony::kFirstNote + 31, 100});
    // The limit runs in real time, while the desktop's own clock is moved on by hand in steps of
    // 50 ms.
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (desktop.GetPixel(key) == silent && std::chrono::steady_clock::now() < limit) {
        desktop.AdvanceClock(50);
    }
    EXPECT_NE(desktop.GetPixel(key), silent);
}

TEST_F(MultiBandEditor, TheEnvelopeWindowChangesNothingAndFollowsAState)
{
    const double sustain = GetEffect(0).GetADSR().sustain;
    // Builds a state with another sustain to load later, then puts the old value back. The two
    // states must differ, or the window would have nothing to follow.
    GetEffect(0).GetADSR().sustain = 0.25;
    GetEffect(0).GetADSREnabled() = true;
    const YXMLItem quiet = host.SaveState();
    GetEffect(0).GetADSR().sustain = sustain;
    Open(1);
    const std::string before = ToXML(host.SaveState());
    const auto openEnvelope = [&] {
        desktop.Click(FindCaptionButton("Envelope", &desktop.Find("Harmony", &GetPanel(1))));
    };
    openEnvelope();
    // Confirming the window without an edit must neither change the state by rounding nor report
    // anything.
    desktop.Click("okbutton");
    EXPECT_EQ(ToXML(host.SaveState()), before);
    EXPECT_EQ(TakeReported(), Names{});

    openEnvelope();
    // Watches the window without owning it and turns false once the window is gone, which a plain
    // reference could not tell.
    const YControlWatch window(&desktop.GetTopWindow());
    const YString shown = desktop.Find<YControlValue>("Sustain").GetContent()->GetText();
    host.LoadState(quiet);
    desktop.Settle();
    EXPECT_NE(desktop.Find<YControlValue>("Sustain").GetContent()->GetText(), shown);
    // Closing the editor has to take the envelope window with it, and must not write the window's
    // values over the loaded state.
    host.Close();
    EXPECT_FALSE(window);
    EXPECT_EQ(ToXML(host.SaveState()), ToXML(quiet));
}

TEST_F(MultiBandEditor, TheWindowsOfABandLetTheEditorBeUsedUntilAnotherBandIsSelected)
{
    Open();
    // The same course for both windows a band can open: first the envelope, then the presets.
    for (const bool arePresets : {false, true}) {
        SCOPED_TRACE(arePresets);
        desktop.Click(At(kLow));
        YControl& panel = GetPanel(1);
        const auto open = [&] {
            desktop.Click(arePresets ? FindCaptionButton("presetbutton", &panel)
                                     : FindCaptionButton("Envelope", &desktop.Find("Harmony", &panel)));
            YControl& window = desktop.GetTopWindow();
            // Otherwise the window could cover the graph and catch the clicks meant for it.
            desktop.Run([&] { window.SetScreenPosition({1000, 40}); }); // beside the editor
        };
        open();
        open(); // again, which leaves one
        // The editor and one window; the second click must not have opened another.
        EXPECT_EQ(desktop.GetShownWindows().size(), 2u);

        const YControlWatch window(&desktop.GetTopWindow());
        desktop.FocusOtherProgram();
        // Read afresh, since the first round leaves the band muted and the second one unmutes it.
        const bool wasMuted = plugin.bands[0].mute;
        ClickButton(20, kMute);
        EXPECT_NE(plugin.bands[0].mute, wasMuted) << "the first click counts";
        EXPECT_TRUE(window && window->visible);

        desktop.Click(At(kHigh));
        EXPECT_EQ(desktop.GetShownWindows().size(), 1u) << "it would edit what nobody sees";
    }
}

TEST_F(MultiBandEditor, AValueThatIsConfirmedUnchangedStays)
{
    Open(1);
    const std::string before = ToXML(host.SaveState());
    for (const char* key : {"DryWet", "Pitch", "DryWet.Editor", "OutputGain.Editor"}) {
        desktop.Click(desktop.Find<YControlValue>(key, &host.GetWindow()), YKey::Shift);
        // Without this check a click that opened nothing would pass as an unchanged value.
        EXPECT_NE(&desktop.GetTopWindow(), &host.GetWindow()) << key;
        desktop.PressKey(YKeyCode::Enter);
        // Compares the whole state, so a value rounded to its displayed text on confirmation would
        // show.
        EXPECT_EQ(ToXML(host.SaveState()), before) << key;
    }
}

TEST_F(MultiBandEditor, MoreMetersDoNotSqueezeTheKnobs)
{
    SetEditorMode(YEditorMode::Knobs);
    YHostedProduct other(desktop);
    other.Open();
    // Adds the meters while the editor is open, so the existing layout has to make room for them.
    desktop.Run([&] { other.plugin.CreateDefaultBands(6); });
    const YControl& knob = desktop.Find("OutputGain.Editor", &other.GetWindow());
    EXPECT_GE(knob.size.x, knob.minimalSize.x);
}

TEST_F(MultiBandEditor, TheGraphTakesTheSpareHeightAndGivesItBack)
{
    Open();
    YControl& window = host.GetWindow();
    const YSize least = window.size;
    const int32_t graphHeight = GetGraph().size.y;
    // First 100 pixels more, then back to the least height. The graph alone must take up the
    // difference both times.
    for (const int32_t spare : {100, 0}) {
        desktop.Run([&] {
            window.SetSize(least + YSize{0, spare});
            window.UpdateMinimalSize();
        });
        EXPECT_EQ(GetGraph().size.y, graphHeight + spare);
    }
}

TEST_F(MultiBandEditor, AsksBeforeSettingsAreLostUntilToldNotTo)
{
    Open();
    Choose(kLow, Command::CreateOneBand + 5);
    desktop.Click("No");
    EXPECT_EQ(plugin.GetBandCount(), 3);

    Choose(kLow, Command::CreateOneBand + 5);
    // The tick has to come first, because Yes answers and closes the question.
    desktop.Click("Never show this window again.");
    desktop.Click("Yes");
    EXPECT_EQ(plugin.GetBandCount(), 6);
    EXPECT_TRUE(GetPanel(4).visible);

    YMenu& menu = OpenMenu(kLow);
    EXPECT_FALSE(menu.GetItem(0)->enabled || menu.GetItem(1)->enabled) << "there is no seventh band";
    // With the question switched off, the command takes effect straight away.
    ClickRow(Command::CreateOneBand);
    EXPECT_EQ(plugin.GetBandCount(), 1);
    EXPECT_FALSE(OpenMenu(kLow).GetItem(2)->enabled) << "the last band stays";
}

TEST_F(MultiBandEditor, ShiftAndRandomTakeNothingBackInAnotherSlotOrProject)
{
    Open();
    const YXMLItem project = host.SaveState();
    const std::pair<const char*, std::function<void(uint32_t)>> buttons[] = {
        {"of the plug-in", [&](uint32_t keys) { desktop.Click(FindCaptionButton("random"), keys); }},
        {"of a band", [&](uint32_t keys) { ClickInCaption(1, "random", keys); }},
    };
    for (const auto& [name, clickRandom] : buttons) {
        SCOPED_TRACE(name);
        host.LoadState(project);
        desktop.Settle();
        const std::string before = GetEffectSettings(0);
        clickRandom(YKey::Alt);
        desktop.Click("A/B");
        // Gives the other slot settings of its own, so that a random draw wrongly taken back there
        // would show.
        SetAsHost("Band 1 - Global pitch - Octaves", 1);
        const std::string other = GetEffectSettings(0);
        // Shift takes back the last random draw, but that one was made in the other slot, so
        // nothing may change here.
        clickRandom(YKey::Shift);
        EXPECT_EQ(GetEffectSettings(0), other);
        desktop.Click("A/B");
        clickRandom(YKey::Shift);
        EXPECT_EQ(GetEffectSettings(0), before) << "back in its own slot";

        clickRandom(YKey::Alt);
        YXMLItem next = project;
        host.LoadState(next);
        desktop.Settle();
        // The loaded project with this one change equals the settings of the other slot above,
        // which is why the last comparison can use them. Shift must not bring back anything from
        // before the load.
        SetAsHost("Band 1 - Global pitch - Octaves", 1);
        clickRandom(YKey::Shift);
        EXPECT_EQ(GetEffectSettings(0), other);
    }
}

TEST_F(MultiBandEditor, CopiesResetsAndRandomisesABand)
{
    Open();
    const std::string initial = GetEffectSettings(0);
    auto& octaves = desktop.Find<YControlValue>("Octaves", &GetPanel(1));
    desktop.Run([&] { octaves.Step(1); });
    const std::string edited = GetEffectSettings(0);

    desktop.Run([] { SetClipboardText("no settings"); });
    ClickInCaption(1, "paste");
    EXPECT_EQ(GetEffectSettings(0), edited);

    ClickInCaption(1, "copy");
    // Selects the second band, since only the panel of the selected band can be clicked.
    desktop.Click(At(kMiddle));
    ClickInCaption(2, "paste");
    // The pasted octave moves the tone away from its own frequency, so the paste is heard and not
    // only shown.
    EXPECT_LT(Hear(kMiddle), -15) << "the tone has moved up";
    EXPECT_EQ(desktop.Find<YControlValue>("Octaves", &GetPanel(2)).GetContent()->GetText(), "+1");

    ClickInCaption(2, "random");
    EXPECT_NE(GetEffectSettings(1), edited);
    ClickInCaption(2, "random", YKey::Shift);
    // Shift brings back what stood before the random draw, which is the pasted settings and not
    // the defaults.
    EXPECT_EQ(GetEffectSettings(1), edited);

    ClickInCaption(2, "reset");
    desktop.Click("Yes");
    EXPECT_EQ(GetEffectSettings(1), initial);
    EXPECT_EQ(GetEffectSettings(0), edited);
}

TEST_F(MultiBandEditor, EachPasteTakesOnlyItsOwnKindOfSettings)
{
    Open();
    const auto clickInColumn = [&](const char* name) {
        desktop.Click(desktop.Find(name, desktop.Find("AGC").parent));
    };
    // Reads the message and closes it with Enter, as it would otherwise stand in the way of the
    // next click.
    const auto takeMessage = [&] {
        const YString text = desktop.Find<YControlContent>("Info").GetContent()->text;
        desktop.PressKey(YKeyCode::Enter);
        return ToStd(text);
    };
    const std::string before = ToXML(host.SaveState());
    ClickInCaption(1, "copy");
    clickInColumn("paste");
    EXPECT_EQ(
        takeMessage(), "The clipboard holds the settings of one band. Paste them with the button of a band.");
    clickInColumn("copy");
    ClickInCaption(1, "paste");
    EXPECT_EQ(takeMessage(),
        "The clipboard holds the settings of the whole plugin. Paste them with the button below the slots A "
        "to H.");
    // Both refused pastes must have left everything as it was.
    EXPECT_EQ(ToXML(host.SaveState()), before);

    // Early versions had but one effect.
    YXMLItem early = Parse(GetEffectSettings(0));
    early.SetIntAttribute("parameterOctaves", 1);
    early.AddSubItem("LFOs");
    desktop.Run([&] { CopySettings(early); });
    clickInColumn("paste");
    // Settings of a single effect are taken as those of a whole plug-in with one band.
    EXPECT_EQ(plugin.GetBandCount(), 1);
    EXPECT_EQ(GetShownText(1, "Octaves"), "+1");
}

TEST_F(MultiBandEditor, StepsThroughBandPresetsAndLinksBands)
{
    GetOctaves(0).SetInteger(-2);
    YXMLItem preset = Parse(GetEffectSettings(0));
    preset.SetName("preset");
    preset.SetAttribute("name", "Deep");
    folder.Write("Velmorapresets.xml", "<Velmorapresets>" + ToXML(preset) + "</Velmorapresets>");
    Open();
    ClickInCaption(1, "presetnext");
    EXPECT_EQ(GetOctaves(0).GetInteger(), -2);
    EXPECT_EQ(GetOctaves(2).GetInteger(), 0);

    ClickInCaption(1, "link");
    desktop.TurnWheel(desktop.Find<YControlValue>("Octaves", &GetPanel(1)), 1);
    // The link passes on the value and not the step: the first band goes from -2 to -1 and the
    // third follows to -1, where a step would have led from 0 to +1.
    EXPECT_EQ(GetOctaves(2).GetInteger(), -1);
    auto& linked = desktop.Find<YControlValue>("Octaves", &GetPanel(3));
    EXPECT_TRUE(WaitUntil([&] { return linked.GetContent()->GetText() == "-1"; }));
    desktop.Click(At(kHigh));
    EXPECT_TRUE(dynamic_cast<YButton&>(FindCaptionButton("link", &GetPanel(3))).IsSwitched());
}

TEST_F(MultiBandEditor, MasterControlsAndTheHostFollowEachOther)
{
    // Set before the opening, so that the editor starts from a value other than the default.
    plugin.outputGain.SetFloat(-6);
    Open();
    const double before = Hear(kMiddle);
    auto& output = desktop.Find<YControlValue>("OutputGain.Editor");
    desktop.RightClick(output);
    EXPECT_NEAR(Hear(kMiddle) - before, 6, 0.3) << "the default is not what stood there at the opening";
    EXPECT_EQ(TakeReported(), Names{"Output gain"});

    // The point lies between the old level of 0 dB and the new one of 12, so its colour changes
    // when the line moves past it.
    const YColor ground = desktop.GetPixel(At(400, 6));
    plugin.SetParameter(plugin.FindParameterIndex("Output gain"), 0.75, YParameterChange::Notify);
    plugin.SetParameter(plugin.FindParameterIndex("Band gain 2"), 0.75, YParameterChange::Notify);
    EXPECT_TRUE(WaitUntil([&] { return output.GetContent()->GetText() == "+12.00 dB"; }));
    EXPECT_NE(desktop.GetPixel(At(400, 6)), ground);
    EXPECT_EQ(TakeReported(), Names{});
}

TEST_F(MultiBandEditor, AtMostOneCompareButtonIsOn)
{
    Open(1);
    // Dry and processed sound must differ, or the comparison by ear below would prove nothing.
    GetOctaves(0).SetInteger(1);
    plugin.OnParametersChanged();
    desktop.Click("drywetb100");
    // The second button releases the first, and the tone comes out untouched by the pitch shift.
    desktop.Click("drywetb0");
    EXPECT_NEAR(Hear(kMiddle), 0, 0.3);
    desktop.Click("drywetb100");
    EXPECT_TRUE(plugin.dryWet100 && !plugin.dryWet0);
    desktop.Click("drywetb100");
    EXPECT_FALSE(plugin.dryWet100 || plugin.dryWet0);
}

TEST_F(MultiBandEditor, AutoLevelsTheOutputAlsoWhenAStateCameBetween)
{
    plugin.bands[0].gain.SetFloat(-12);
    const YXMLItem quietBand = host.SaveState();
    Open();
    desktop.Click("Auto");
    // The state arrives while the level is being measured. The result belongs to the old settings,
    // so the output gain must stay where the loaded state put it.
    host.LoadState(quietBand);
    desktop.AdvanceClock(4000);
    EXPECT_EQ(plugin.outputGain.GetFloat(), 0);

    desktop.Click("Auto");
    // 340 blocks are about 3.9 s of sound, nearly all of the 4 s that then pass on the desktop's
    // clock.
    host.Play(340);
    desktop.AdvanceClock(4000);
    EXPECT_NEAR(Hear(440), 0, 3);
    EXPECT_GT(desktop.Find<YControlValue>("OutputGain.Editor").GetNormalized(), 0.65);
}

TEST_F(MultiBandEditor, TheGraphExplainsItselfInThreeLines)
{
    Open();
    YXMLItem help;
    YBandGraph& graph = GetGraph();
    desktop.Run([&] { graph.CollectHelp(help); });
    int32_t aboutBands = 0;
    for (const YXMLItem* item : help.GetSubItems()) {
        // The comparison counts as 0 or 1, since the search gives a negative position when the
        // word is missing.
        aboutBands += item->GetText().FindNoCase("band") >= 0;
        EXPECT_LT(item->GetText().FindNoCase("interval"), 0);
    }
    EXPECT_EQ(aboutBands, 3);
}

TEST_F(MultiBandEditor, TheModulatorMenuModulatesBandsAndSwitchesThatOff)
{
    // Commands of the menu's rows; the four from kBandLimits on are run through in order below.
    constexpr int32_t kPresets = 0, kRandomize = 2, kRandomizeEnabled = 3, kEnable = 5, kBandLimits = 10;

    Open();
    auto& menu = desktop.Make<YModulatorMenu>(host.GetWindow(), plugin);
    const auto choose = [&](int32_t command) {
        desktop.MoveTo(GetGraph());
        desktop.Run([&] { menu.Show(&host.GetWindow()); });
        ClickRow(command);
    };
    const auto countEnabled = [&] {
        return std::ranges::count_if(
            plugin.modulators, [](const YLFO& each) { return bool{each.enabled.asSwitch.value}; });
    };
    // Strings all targets together, so that any change in them shows in one comparison.
    const auto nameTargets = [&] {
        YString names;
        for (const YLFO& modulator : plugin.modulators) {
            for (const YLFOParameter* target : modulator.GetTargets()) {
                names = names + target->parameterName + "/";
            }
        }
        return names;
    };
    // With no modulator enabled, this command has nothing to work on and must not enable any.
    choose(kRandomizeEnabled);
    EXPECT_EQ(countEnabled(), 0);
    for (int32_t tries = 0; tries < 30 && countEnabled() == 0; ++tries) { // it may draw none
        choose(kRandomize);
    }
    EXPECT_GT(countEnabled(), 0);
    EXPECT_FALSE(host.TakeAutomation().empty());
    const auto enabledCount = countEnabled();
    const YString targets = nameTargets();
    // Now it draws new targets for the enabled modulators but leaves their number alone.
    choose(kRandomizeEnabled);
    EXPECT_EQ(countEnabled(), enabledCount);
    EXPECT_NE(nameTargets(), targets);

    int32_t command = kBandLimits;
    for (const char* target : {"Band limit", "Band limit", "Band gain", "Band panorama"}) {
        choose(command++);
        // Position 0 means that the name of the target begins with the word.
        EXPECT_EQ(plugin.modulators[0].GetTargets()[0]->parameterName.FindNoCase(target), 0) << target;
    }

    choose(kEnable);
    EXPECT_FALSE(plugin.modulatorsEnabled);
    choose(kPresets);
    EXPECT_TRUE(plugin.modulatorSetPresets.manager.presetWindow);
    EXPECT_EQ(desktop.GetTopWindow().caption, "Presets: Modulators");
    host.Close();
    EXPECT_FALSE(plugin.modulatorSetPresets.manager.presetWindow);
}

// ---- What comes between

TEST_F(MultiBandEditor, AStateWithFewerBandsEndsDragsAndMenusOfTheOthers)
{
    plugin.CreateDefaultBands(2);
    const YXMLItem twoBands = host.SaveState();
    Open(6);
    const YXMLItem sixBands = host.SaveState();

    // Each pair begins something on the six bands and finishes it after only two are left. The
    // finishing half must find nothing to change.
    const std::pair<std::function<void()>, std::function<void()>> interrupted[] = {
        {[&] { desktop.Press(At(100)); },
            [&] {
                desktop.MoveBy({30, 0}), desktop.Release();
            }},
        {[&] { desktop.Press(At(14'000, 0)); },
            [&] {
                desktop.MoveBy({0, -20}), desktop.Release();
            }},
        {[&] { OpenMenu(14'000); }, [&] { ClickRow(Command::Solo); }},
    };
    for (const auto& [begin, finish] : interrupted) {
        host.LoadState(sixBands);
        desktop.Settle();
        begin();
        host.LoadState(twoBands);
        // Taken right after loading, before the editor has reacted, so that anything the editor
        // writes back shows as a difference.
        const std::string loaded = ToXML(host.SaveState());
        desktop.Settle();
        finish();
        EXPECT_EQ(ToXML(host.SaveState()), loaded);
        EXPECT_FALSE(IsMeterShown("3"));
    }
}

TEST_F(MultiBandEditor, ClosingOrDeletingInTheMiddleOfAnythingDoesNoHarm)
{
    Open();
    const std::string untouched = ToXML(host.SaveState());
    // The yardstick for windows left behind, as the fixture's own editor stays open throughout.
    const size_t windowCount = desktop.GetShownWindows().size();

    // Each gets the window to act in, because they run in a second product and the fixture's
    // helpers look only in the first.
    const std::function<void(YControl&)> beginnings[] = {
        [&](YControl& window) {
            auto& graph = desktop.Find<YBandGraph>("bands", &window);
            const YRect area = graph.GetGraphArea();
            // Halfway up is 0 dB, the level of an untouched band, so this begins a drag of the
            // gain.
            desktop.Press({graph, YPoint{area.left + 40, (area.top + area.bottom) / 2}});
        },
        [&](YControl& window) { desktop.Click(desktop.Find("Auto", &window)); },
        [&](YControl& window) { desktop.RightClick(desktop.Find("bands", &window)); },
        [&](YControl& window) {
            desktop.RightClick(desktop.Find("bands", &window));
            ClickRow(Command::CreateOneBand + 5);
        },
        [&](YControl& window) {
            desktop.Click(FindCaptionButton("reset", &desktop.Find("BandParameters1", &window)));
        },
        [&](YControl& window) {
            desktop.Click(FindCaptionButton("presetbutton", &desktop.Find("BandParameters1", &window)));
        },
        [&](YControl& window) {
            desktop.Click(FindCaptionButton("Envelope", &desktop.Find("Harmony", &window)));
        },
    };
    for (const auto& begin : beginnings) {
        {
            YHostedProduct other(desktop, {300, 60});
            other.Open();
            const std::string state = ToXML(other.SaveState());
            begin(other.GetWindow());
            // Closes in the middle of the action; the mouse button is let go only afterwards, when
            // its target is gone.
            other.Close();
            desktop.Release();
            EXPECT_EQ(desktop.GetShownWindows().size(), windowCount);

            other.Open();
            // A drag that outlived the closing would now go on and change the state.
            desktop.MoveBy({5, -15});
            EXPECT_EQ(ToXML(other.SaveState()), state);
            // Begun again so that the end of the block destroys the product in the middle of it,
            // this time without closing first.
            begin(other.GetWindow());
        }
        desktop.Release();
        EXPECT_EQ(desktop.GetShownWindows().size(), windowCount);
    }
    // The product beside it must have noticed nothing.
    EXPECT_EQ(ToXML(host.SaveState()), untouched);
}

TEST_F(MultiBandEditor, RandomInputWhileTheHostPlaysAndLoadsLeavesItInStep)
{
    SetConfirmationEnabled(false);
    plugin.CreateDefaultBands(2);
    const YXMLItem twoBands = host.SaveState();
    Open(6);
    const YXMLItem sixBands = host.SaveState();
    {
        // The thread is asked to stop and joined at the end of the block, so the checks after it
        // run undisturbed.
        const std::jthread audio([&](std::stop_token stop) {
            for (int32_t turn = 0; !stop.stop_requested(); ++turn) {
                RunGuarded("Play", [&] { host.Play(4); }); // another band count drops blocks, by an exception
                plugin.ProcessUpdate();
                host.LoadState(turn % 2 == 0 ? twoBands : sixBands);
                std::this_thread::sleep_for(std::chrono::milliseconds(40)); // lets the editor come to rest
            }
        });
        // The fixed seed repeats the same draws in each run, though the timing against the other
        // thread still varies.
        std::mt19937 random(21);
        // Fixed once as a point on the screen, because the graph behind it keeps changing its
        // bands.
        const YPoint corner = desktop.Locate({GetGraph(), YPoint{60, 8}});
        const auto draw = [&](int32_t count) { return static_cast<int32_t>(random() % count); };
        for (int32_t step = 0; step < 40; ++step) {
            const YTarget place = YTarget::OnScreen(corner + YPoint{draw(200), draw(55)});
            switch (draw(4)) {
            case 0: desktop.DragBy(place, {draw(200) - 100, draw(80) - 40}, draw(2) ? YKey::Ctrl : 0u); break;
            case 1: desktop.DoubleClick(place); break;
            case 2: desktop.TurnWheel(place, draw(9) - 4); break;
            default:
                desktop.RightClick(place);
                // Presses Down up to 17 times and then Enter, which picks an arbitrary row. It
                // stops early as soon as no menu is on top.
                for (int32_t rows = 1 + draw(18); rows > 0 && dynamic_cast<YMenu*>(&desktop.GetTopWindow());
                     --rows) {
                    desktop.PressKey(rows > 1 ? YKeyCode::Down : YKeyCode::Enter);
                }
                // Closes whatever the chosen row or an abandoned menu has left open.
                desktop.PressKey(YKeyCode::Escape);
            }
        }
    }
    desktop.Settle();
    EXPECT_EQ(GetGraph().GetShownBandCount(), plugin.GetBandCount());
    // The edited band counts from 0 and the panels from 1.
    EXPECT_TRUE(GetPanel(plugin.GetEditedBand() + 1).visible);
}

} // namespace
