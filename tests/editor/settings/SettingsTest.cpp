/*
 * Tests the channel mode button, the settings window, the main menu and the web service commands
 * of a hosted plugin editor, through clicks, keys and wheel turns. A typical test writes the
 * configuration, opens the host, chooses a menu command and answers the resulting message. It then
 * checks the plugin, the files on disk or a second YHostedProduct, which shows what a new instance
 * picks up. Web tests queue their answers on the local server before the command that asks for
 * them, and opened addresses are recorded for inspection.
 */
#include "core/files/Paths.h"
#include "editor/settings/ChannelModes.h"
#include "editor/settings/SettingsMenus.h"
#include "gui/dialogs/Messages.h"
#include "gui/lists/YMenu.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YKnob.h"
#include "gui/widgets/YSelector.h"
#include "gui/window/YWindows.h"
#include "io/Configuration.h"
#include "io/xml/XMLDocuments.h"
#include "presets/YPresetManager.h"
#include "tests/editor/EditorTest.h"
#include "tests/gui/HelpCheck.h"
#include "tests/io/network/TestServer.h"

namespace {

using enum YMainCommand;

// Ends with the blank line that closes the header, so a test can append a body directly.
const std::string kFine = "HTTP/1.0 200 OK\r\n\r\n";
constexpr char kNoConnection[] =
    "Couldn't connect to Corvelle server. Please check your internet connection.";

// Adds a local server, a record of opened addresses and menu helpers to the editor fixture. The
// helpers work on what is on screen, so the host must be open before they are called.
class EditorSettings : public EditorTest {
protected:
    EditorSettings() { Machine::RecordOpened(&opened); }
    ~EditorSettings() noexcept override
    {
        // The recorder holds a pointer to opened, which is about to be destroyed, so it is
        // withdrawn first. TabletMode is put back because a test switches it on.
        Machine::RecordOpened(nullptr);
        TabletMode = false;
    }

    // Takes ready XML attribute text, quotes included, and writes the whole file anew. Attributes
    // from an earlier call are gone afterwards, which a test uses to remove the web service with
    // an empty string.
    void Configure(const std::string& attributes)
    {
        folder.Write("YPluginConfiguration.xml", "<Configuration " + attributes + "/>");
    }
    void UseServer() { Configure("WebServiceHost=\"127.0.0.1:" + std::to_string(server.port) + '"'); }

    // Expects a menu as the top window; the reference cast throws for anything else. Rows are
    // searched by id, so the tests do not depend on their order, and a null item marks the end of
    // the menu.
    void ClickRow(int64_t id)
    {
        auto& menu = dynamic_cast<YMenu&>(desktop.GetTopWindow());
        int32_t index = 0;
        while (menu.GetItem(index) && menu.GetItem(index)->id != id) {
            ++index;
        }
        // This leaves only ClickRow when it fails; the calling test carries on.
        ASSERT_TRUE(menu.GetItem(index)) << "no row " << id;
        const YRect row = desktop.Run([&] { return menu.GetItemRect(index); });
        desktop.Click({menu, YPoint{row.left + 30, row.top + 10}});
    }
    void Choose(YMainCommand command)
    {
        desktop.Click(FindCaptionButton("settings"));
        ClickRow(static_cast<int64_t>(command));
    }
    void Choose(YChannelMode mode)
    {
        desktop.Click(FindCaptionButton("ChannelMode"));
        ClickRow(static_cast<int64_t>(mode));
    }
    std::string GetShownMode()
    {
        return ToStd(dynamic_cast<YControlContent&>(FindCaptionButton("ChannelMode")).GetContent()->text);
    }

    // Counts check boxes only, from zero, and skips other children of the panel: index 2 is the
    // third box. The settings window must be open, and an index past the last box throws.
    YCheckBox& GetBox(const YString& panel, size_t index)
    {
        std::vector<YCheckBox*> boxes;
        for (YControl* child : desktop.Find(panel, &desktop.Find<YWindow>("Settings")).children) {
            if (auto* box = dynamic_cast<YCheckBox*>(child)) {
                boxes.push_back(box);
            }
        }
        return *boxes.at(index);
    }

    // Waits for the next message, and answers it with Enter.
    std::string TakeMessage()
    {
        const auto isMessage = [](YControl* window) {
            return window->visible && dynamic_cast<YMessageDialogWindow*>(window);
        };
        if (!WaitUntil([&] { return std::ranges::any_of(YWindows::Get().windows, isMessage); })) {
            // A text is returned instead of a failure, so the caller's own comparison fails and
            // shows what happened.
            return "no message";
        }
        desktop.Settle();
        // The text is copied before Enter, because the key closes the window that holds it.
        const YString text = desktop.Find<YControlContent>("Info").GetContent()->text;
        desktop.PressKey(YKeyCode::Enter);
        return ToStd(text);
    }
    bool IsEditorAlone() { return desktop.GetShownWindows() == std::vector{&host.GetWindow()}; }

    // Looks at the second half only, so that a change made just before playing has time to take
    // effect. Of 8 samples it reads numbers 4 to 7. The result is the largest signed value, and
    // the samples must not be empty.
    static float GetPeak(const std::vector<float>& samples)
    {
        return *std::max_element(samples.begin() + samples.size() / 2, samples.end());
    }

    TestServer server;
    std::vector<Machine::Opened> opened;
};

// ---- The channel mode

TEST_F(EditorSettings, TheChannelModeButtonChoosesAndFollowsTheMode)
{
    host.Open();
    // Saved before the gain is lowered and the mode changed, so loading it later has to bring the
    // button back to L+R.
    const YXMLItem stereo = host.SaveState();
    // The low output gain marks processed sound: it peaks below 0.1, while sound that bypasses the
    // processing stays near 0.25.
    plugin.outputGain.SetFloat(-20);
    EXPECT_LT(GetPeak(host.Play(40)), 0.1);

    Choose(YChannelMode::Right);
    EXPECT_EQ(GetShownMode(), "R");
    EXPECT_NEAR(GetPeak(host.Play(40)), 0.25, 0.01) << "the left channel passes";

    Choose(YChannelMode::Surround);
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_EQ(plugin.GetChannelMode(), YChannelMode::Right) << "surround is off";
    EXPECT_TRUE(IsEditorAlone());

    host.LoadState(stereo);
    desktop.Settle();
    EXPECT_EQ(GetShownMode(), "L+R");
    EXPECT_EQ(desktop.Run([&] { return FindHelpFaults(host.GetWindow()); }), "");
}

TEST_F(EditorSettings, SurroundProcessesTheTickedChannels)
{
    host.Open();
    Choose(Settings);
    EXPECT_FALSE(GetBox("Channel", 7).enabled);
    EXPECT_FALSE(desktop.IsShown("Surround settings"));
    desktop.Click("SurroundActivated");
    EXPECT_TRUE(TakeMessage().starts_with("Please restart your host"));
    host.Close();

    // The surround choice asks for a restart, so a new instance stands in for the restarted host.
    // The box that was disabled in the first one can be clicked here.
    YHostedProduct next(desktop);
    next.plugin.outputGain.SetFloat(-20);
    next.Open();
    desktop.Click(FindCaptionButton("settings", &next.GetWindow()));
    ClickRow(static_cast<int64_t>(Settings));
    desktop.Click(GetBox("Channel", 7));
    desktop.Click("Surround settings");
    desktop.Click("check2");
    // All eight channels start ticked, so the click on check2 leaves 7.
    EXPECT_EQ(next.plugin.GetProcessingInputChannelCount(), 7);
    EXPECT_LT(GetPeak(next.Play(40)), 0.1);
    const YXMLItem ticked = next.SaveState();

    // The list omits check2, which is already clear; another click would tick it again. With no
    // channel left to process, the sound passes at its full level in spite of the low gain.
    for (const char* box : {"check1", "check3", "check4", "check5", "check6", "check7", "check8"}) {
        desktop.Click(box);
    }
    EXPECT_NEAR(GetPeak(next.Play(40)), 0.25, 0.01);

    next.LoadState(ticked);
    EXPECT_LT(GetPeak(next.Play(40)), 0.1);
}

// ---- The settings window

TEST_F(EditorSettings, TheInstancesSettingsHoldAtOnceAndComeBackWithItsState)
{
    plugin.CreateDefaultBands(3);
    host.Open();
    // Measured before the slope and the crossover kind change, so 3072 is what the two add
    // together.
    const int32_t latency = plugin.ComputeLatency();
    Choose(Settings);
    EXPECT_TRUE(GetBox("Modulator", 2).IsChecked());

    auto& slopes = desktop.Find<YSelector>("CrossoverMode");
    const YRect steepest = slopes.GetItemRect(5);
    desktop.Click({slopes, YPoint{steepest.left + 5, steepest.top + 5}});
    desktop.Click("hybridcrossover");
    EXPECT_EQ(plugin.ComputeLatency(), latency + 3072);
    desktop.Click(GetBox("Channel", 5));
    EXPECT_EQ(GetShownMode(), "M+S");
    desktop.Click(GetBox("Modulator", 3));
    desktop.Click("hqupsampling");
    desktop.Click("DryWetAffectsInputGain");
    // The click on the gain box must leave the pan setting alone, so this is checked before the
    // pan box gets its own click.
    EXPECT_TRUE(plugin.dryWetAffectsInputPan);
    desktop.Click("DryWetAffectsInputPan");

    // The settings window is still open here, and the editor's buttons must respond all the same.
    desktop.Click(FindCaptionButton("Bypass"));
    EXPECT_TRUE(plugin.settings.bypass) << "the editor stays usable";

    YHostedProduct next(desktop, {1000, 40});
    // The state goes to an instance whose editor is not opened, so the checks below read the
    // plugin itself and not its controls.
    next.LoadState(host.SaveState());
    EXPECT_EQ(next.plugin.GetCrossoverKind(), YBandCrossover::Kind::Hybrid);
    EXPECT_EQ(next.plugin.crossoverSlope, YBandCrossover::Slope::Slope120);
    EXPECT_EQ(next.plugin.GetChannelMode(), YChannelMode::MonoAndStereo);
    EXPECT_EQ(next.plugin.maxLFOBlockSize, 8);
    EXPECT_FALSE(next.plugin.settings.highQualityUpsampling);
    EXPECT_FALSE(next.plugin.dryWetAffectsInputGain);
    EXPECT_FALSE(next.plugin.dryWetAffectsInputPan);

    Choose(Settings);
    EXPECT_EQ(desktop.GetShownWindows().size(), 2u) << "the new window replaces the old one";
    // The replacement window has to start from the instance's current values, not from defaults.
    EXPECT_TRUE(desktop.Find<YCheckBox>("hybridcrossover").IsChecked());
    EXPECT_EQ(desktop.Find<YSelector>("CrossoverMode").GetSelected(), 5);
}

TEST_F(EditorSettings, PreferencesAndDefaultsReachTheFilesAndTheNextInstance)
{
    // Foreign is an attribute the settings window does not offer. It must survive when the file is
    // rewritten.
    Configure(R"(WebServiceHost="127.0.0.1:9" Foreign="kept")");
    // 99 is beyond the range and is cut to the maximum: one wheel step down later gives 5, so the
    // starting point was 6.
    SetDefaultBandCount(99);
    host.Open();
    Choose(Settings);
    desktop.Click("enableonlinepresetexchange");
    EXPECT_EQ(plugin.settingsPresets->exchangeURL, "http://127.0.0.1:9/yonlinepresetexchange.php");
    desktop.Click("showconfirmations");
    desktop.Click("TabletMode");
    EXPECT_TRUE(TabletMode);
    desktop.Click("automationcompatibilitymode");
    EXPECT_TRUE(TakeMessage().starts_with("The automation compatibility mode has been changed."));
    desktop.TurnWheel("DefaultBands", -1);

    YXMLItem stored;
    ReadAllPluginsConfiguration(stored);
    // Only the first entry names std::pair; the braced ones take their type from it.
    for (const auto& [name, value] : {std::pair("OnlinePresetExchange", "1"), {"ConfirmationEnabled", "0"},
             {"TabletMode", "1"}, {"Foreign", "kept"}}) {
        EXPECT_EQ(stored.GetAttribute(name), value) << name;
    }
    const YHostedProduct next(desktop, {1000, 40});
    EXPECT_EQ(next.plugin.GetBandCount(), 5) << "one less than the most";
    EXPECT_FALSE(next.plugin.sortsAdapters);

    desktop.Click("enableonlinepresetexchange");
    EXPECT_EQ(plugin.settingsPresets->exchangeURL, "");
    // Replacing the file removes the host, so the exchange has no address left to use.
    Configure("");
    desktop.Click("Exchange now!");
    EXPECT_TRUE(TakeMessage().starts_with("No web service is set."));
}

TEST_F(EditorSettings, ANumberOfBandsThatIsChosenAfterTheDefaultSettingsHolds)
{
    plugin.CreateDefaultBands(2);
    // Limits are stored as base-10 logarithms: 500 becomes about 2.7, and expectNext raises 10 to
    // the stored value to compare.
    plugin.limits[0].SetFloat(std::log10(500));
    plugin.bands[0].gain.SetFloat(-3);
    plugin.bands[1].gain.SetFloat(-6);
    plugin.bands[3].mute = true; // one that is not in use
    host.Open();
    Choose(SetDefaultSettings);
    TakeMessage();
    Choose(Settings);
    // Each call creates a new instance, which picks up the defaults as they stand at that moment.
    // There is one limit fewer than there are bands, so a single band comes with an empty list.
    const auto expectNext = [&](const std::vector<double>& gains, const std::vector<double>& limits) {
        const YHostedProduct next(desktop, {1000, 40});
        ASSERT_EQ(next.plugin.GetBandCount(), std::ssize(gains));
        for (size_t band = 0; band < gains.size(); ++band) {
            EXPECT_EQ(next.plugin.bands[band].gain.GetFloat(), gains[band]) << band;
            EXPECT_FALSE(next.plugin.bands[band].mute) << band;
        }
        for (size_t limit = 0; limit < limits.size(); ++limit) {
            EXPECT_NEAR(std::pow(10, next.plugin.limits[limit].GetFloat()), limits[limit], 1) << limit;
        }
    };
    expectNext({-3, -6}, {500});
    desktop.TurnWheel("DefaultBands", 2);
    // Two steps up from 2 bands give 4. The stored bands keep their gains, and the added ones
    // start at 0 and unmuted, although band 3 was muted when the defaults were saved. Each limit
    // is about 3.42 times the one before: 500, 1710, 5848.
    expectNext({-3, -6, 0, 0}, {500, 1710, 5848});
    desktop.TurnWheel("DefaultBands", -3);
    // Three steps down from 4 leave 1 band, and no limit.
    expectNext({-3}, {});

    Choose(SetDefaultSettings);
    TakeMessage();
    // Saving the defaults again takes the count from the plugin, which still has 2 bands, and so
    // replaces the 1 chosen with the wheel.
    expectNext({-3, -6}, {500});
}

TEST_F(EditorSettings, AFileThatCannotBeWrittenGivesAnError)
{
    host.Open();
    for (const YString& path :
        {GetAllPluginsConfigurationPath(), GetProductConfigurationPath(), GetStyleConfigurationPath()}) {
        RunGuarded("", [&] { DeleteFile(path); });
        // Creates a folder at the very path of the file, with another inside it, so the file can
        // no longer be written there.
        CreatePath(JoinPath(path, "in the way"));
    }
    const auto takeError = [&] {
        // The caption is read before Enter closes the window.
        const bool isError = desktop.GetTopWindow().caption == "Error";
        desktop.PressKey(YKeyCode::Enter);
        return isError;
    };
    for (const YMainCommand command : {SetDefaultEditorSize, SetDefaultSettings, Knobs}) {
        Choose(command);
        EXPECT_TRUE(takeError()) << static_cast<int>(command);
    }
    Choose(Style);
    // Nothing fails when the style window opens; the error is expected once it is left, even by
    // Escape.
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_TRUE(takeError());

    Choose(Settings);
    // Every box saves at once, so each click must bring its own error, which is dismissed before
    // the next click.
    for (const char* box : {"enableonlinepresetexchange", "showconfirmations", "automationcompatibilitymode",
             "TabletMode", "SurroundActivated"}) {
        desktop.Click(box);
        EXPECT_TRUE(takeError()) << box;
    }
    desktop.TurnWheel("DefaultBands", 1);
    EXPECT_TRUE(takeError());
}

// ---- The main menu

TEST_F(EditorSettings, SizeStyleAndSettingsBecomeDefaultsUntilTheyAreReset)
{
    host.Open();
    const YSize first = host.GetWindow().size;
    // Only the width grows, so the later check of the height sees the effect of the style alone.
    const YSize larger = first + YSize{60, 0};
    desktop.Run([&] { plugin.GetPluginEditor().ChangeEditorSize(larger); });
    plugin.CreateDefaultBands(2);
    Choose(SetDefaultEditorSize);
    EXPECT_EQ(TakeMessage(), "Default editor size has successfully been set.");
    Choose(SetDefaultSettings);
    EXPECT_EQ(TakeMessage(), "Default settings have successfully been set.");
    {
        YHostedProduct next(desktop, {1000, 40});
        next.Open();
        EXPECT_EQ(next.GetWindow().size, larger);
        EXPECT_EQ(next.plugin.GetBandCount(), 2);
    }

    Choose(Style);
    desktop.TurnWheel("resizey", 20);
    desktop.Click("ok");
    EXPECT_GT(host.GetWindow().size.y, larger.y);
    EXPECT_EQ(host.GetToldSize(), host.GetWindow().size);
    YXMLItem style;
    ReadXMLFile(style, GetStyleConfigurationPath());
    EXPECT_GT(std::stod(ToStd(style.GetAttribute("ResizeY"))), 1);

    Choose(ResetSizeAndStyle);
    // Enter picks the preselected answer, so a hasty key press deletes nothing. The loop below has
    // to click Yes.
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_TRUE(FileExists(GetStyleConfigurationPath())) << "No is the default";
    for (int round = 0; round < 2; ++round) { // the second one finds no file
        Choose(ResetSizeAndStyle);
        desktop.Click("Yes");
        EXPECT_TRUE(TakeMessage().starts_with("Default editor size and style have successfully"));
        EXPECT_FALSE(FileExists(GetStyleConfigurationPath()));
    }
    // A width of 0 shows that no default size is stored any more.
    EXPECT_EQ(GetDefaultSize(plugin).width, 0);
}

TEST_F(EditorSettings, TheModesRebuildTheEditorWhileTheSoundGoesOn)
{
    host.Open();
    const std::string state = ToXML(host.SaveState());
    const int32_t buttonCount = host.GetWindow().captionButtons.GetCount();
    // The lambda calls itself to search the whole tree of children, which is why it is held in a
    // std::function with a declared type.
    const std::function<bool(const YControl&)> hasKnob = [&](const YControl& control) {
        return dynamic_cast<const YKnob*>(&control)
            || std::ranges::any_of(control.children, [&](YControl* child) { return hasKnob(*child); });
    };

    // Plays single blocks on a second thread while the editor is rebuilt on this one. An exception
    // from Play counts as a dropped block.
    std::jthread sound([&](const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            EXPECT_NO_THROW(host.Play(1)) << "a block was dropped";
            std::this_thread::yield();
        }
    });
    // Leaves the settings window open, so that the first mode change also has to close it.
    Choose(Settings);
    for (const auto& [command, mode] : {std::pair(Knobs, YEditorMode::Knobs), {Buttons, YEditorMode::Buttons},
             {Sliders, YEditorMode::Sliders}}) {
        Choose(command);
        EXPECT_TRUE(IsEditorAlone());
        EXPECT_EQ(GetEditorMode(plugin), mode);
        EXPECT_EQ(hasKnob(host.GetWindow()), mode == YEditorMode::Knobs);
        EXPECT_EQ(host.GetWindow().captionButtons.GetCount(), buttonCount);
        EXPECT_EQ(host.GetToldSize(), host.GetWindow().size);
    }
    // Assigning an empty jthread asks the old one to stop and joins it. No block is playing when
    // the state is compared.
    sound = {};
    EXPECT_EQ(ToXML(host.SaveState()), state);

    const YSize size = host.GetWindow().size;
    // The drag starts 2 pixels inside the right edge, where the window can be resized. Moving by
    // 30 should widen it by 30, give or take 2.
    desktop.DragBy({host.GetWindow(), YPoint{size.x - 2, size.y / 2}}, {30, 0});
    EXPECT_NEAR(host.GetWindow().size.x, size.x + 30, 2);
    desktop.DragBy({host.GetWindow(), YPoint{size.x / 2, size.y - 2}}, {0, 40});
    EXPECT_NEAR(host.GetWindow().size.y, size.y + 40, 2);
    EXPECT_EQ(host.GetToldSize(), host.GetWindow().size);
}

// ---- The maker

TEST_F(EditorSettings, WithoutAddressesNothingIsOpenedOrAsked)
{
    host.Open();
    // Opening the menu and leaving it with Escape must run no command.
    desktop.Click(FindCaptionButton("settings"));
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_TRUE(IsEditorAlone());

    for (const YMainCommand command : {UpdateCheck, Home, AudioTutorials, ContactSupport}) {
        Choose(command);
        EXPECT_TRUE(TakeMessage().starts_with("No web service is set."));
    }
    Choose(MailSupport);
    EXPECT_TRUE(TakeMessage().starts_with("No support address is set."));
    EXPECT_TRUE(opened.empty());

    // The file is written while the host is open, so the addresses have to be read when a command
    // is chosen, not when the editor opens.
    Configure(R"(WebServiceHost="example.org" SupportMailAddress="help@example.org")");
    for (const YMainCommand command : {Home, AudioTutorials, MailSupport}) {
        Choose(command);
    }
    ASSERT_EQ(opened.size(), 3u);
    EXPECT_EQ(opened[0].file, u"http://example.org/plugins/product.php?id=Brisalto");
    EXPECT_EQ(opened[1].file, u"http://example.org/audiotutorials/");
    EXPECT_EQ(opened[2].file, u"mailto: help@example.org?subject=Brisalto");
}

TEST_F(EditorSettings, TheUpdateCheckOffersANewerVersion)
{
    UseServer();
    // Two answers for two checks: 7.10 does not count as newer, 8 does. The markup in the second
    // must appear in the message as plain text.
    server.Answer({kFine + "OK\n7.10\n", kFine + "OK\n<b>8\n"});
    host.Open();
    Choose(UpdateCheck);
    EXPECT_EQ(TakeMessage(), "No new updates have been found.");
    Choose(UpdateCheck);
    EXPECT_EQ(TakeMessage(),
        "There is a newer version <b>8 available. Would you like to proceed to the download page?");
    // TakeMessage answered with Enter, which accepts the offer here, so one address was opened.
    ASSERT_EQ(opened.size(), 1u);
    EXPECT_TRUE(opened[0].file.ends_with(u"/updatecheck.php?cmd=redirect&product=Brisalto"));
}

TEST_F(EditorSettings, ANoteIsSentAndForgotten)
{
    UseServer();
    server.Answer({kFine});
    host.Open();
    Choose(ContactSupport);
    // Typed without a click first, so the note field must have the focus when the window opens.
    // The single blank arrives as %20 in the request and is accepted as a note.
    desktop.Type(" ");
    desktop.Click("email");
    desktop.Type("me");
    // Switching to another program and back must not lose what was typed.
    desktop.FocusOtherProgram();
    desktop.Click("okbutton");
    EXPECT_EQ(TakeMessage(), "Your note has successfully been posted.");
    EXPECT_NE(server.GetRequests().at(0).find("email=me&text=%20&subject=BRISALTO%20%28PROG%29&hash="),
        std::string::npos);

    Choose(ContactSupport);
    // A new window starts without the earlier address, and an empty note is refused before
    // anything is sent.
    EXPECT_EQ(desktop.Find<YEdit>("email").GetText(), "");
    desktop.Click("okbutton");
    EXPECT_EQ(TakeMessage(), "You did not specify any note.");
}

TEST_F(EditorSettings, ASilentServiceIsLeftByCancelOrWithAnError)
{
    UseServer();
    server.Answer({kFine, kFine}, TestServer::After::StaySilent);
    host.Open();
    Choose(UpdateCheck);
    // Cancelling asks for confirmation, so a second click is needed to leave the pending check.
    desktop.Click("cancel");
    desktop.Click("Yes");
    EXPECT_TRUE(IsEditorAlone());

    Choose(ContactSupport);
    desktop.Click("text");
    desktop.Type("Hello");
    desktop.Click("okbutton");
    // Moves the clock past the time limit, so the test need not wait for it.
    desktop.AdvanceClock(61000);
    EXPECT_EQ(TakeMessage(), kNoConnection);
}

TEST_F(EditorSettings, ClosingOrDeletingEndsWhateverIsOpen)
{
    // With surround set in the file from the start, the button for its settings is there without a
    // restart.
    Configure("Surround=\"1\" WebServiceHost=\"127.0.0.1:" + std::to_string(server.port) + '"');
    server.Answer({kFine, kFine}, TestServer::After::StaySilent);
    const auto click = [&](YMainCommand command) { ClickRow(static_cast<int64_t>(command)); };
    // Each entry starts from the open main menu. The first does nothing and so leaves the menu
    // itself open; the last stacks one window on another.
    const std::function<void()> openers[] = {
        [] {},
        [&] { click(UpdateCheck); },
        [&] { click(ContactSupport); },
        [&] { click(Style); },
        [&] {
            click(Settings);
            desktop.Click("Surround settings");
        },
    };
    const auto open = [&](YHostedProduct& product, const std::function<void()>& opener) {
        product.Open();
        desktop.Click(FindCaptionButton("settings", &product.GetWindow()));
        opener();
        EXPECT_GT(desktop.GetShownWindows().size(), 1u);
    };
    for (const auto& opener : openers) {
        open(host, opener);
        const std::vector<YControl*> shown = desktop.GetShownWindows();
        // Watches everything but the editor window. A watch gives null once its control is
        // deleted, which tells deletion from hiding.
        const std::list<YControlWatch> watched(shown.begin(), shown.end() - 1); // the editor is the last
        host.Close();
        EXPECT_TRUE(std::ranges::none_of(watched, &YControlWatch::Get))
            << "they are deleted, not only hidden";
        EXPECT_TRUE(desktop.GetShownWindows().empty());
    }
    host.Open();
    EXPECT_TRUE(IsEditorAlone()) << "nothing comes back";
    host.Close();

    for (const auto& opener : openers) {
        {
            // Here the product is destroyed at the end of the block without a call to Close, so
            // its destructor has to remove the windows.
            YHostedProduct deleted(desktop);
            open(deleted, opener);
        }
        EXPECT_TRUE(desktop.GetShownWindows().empty());
    }
}

} // namespace
