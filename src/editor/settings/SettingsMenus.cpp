/*
 * Builds the main menu and the channel mode menu, and leaves acting on the chosen item to others.
 * Items carry a number, either the YMainCommand or the YChannelMode, which tells what was chosen.
 * Check marks and disabled rows are worked out while a menu is built, so a menu kept over a change
 * of the editor mode or the surround setting shows the old state.
 */
#include "editor/settings/SettingsMenus.h"

#include "core/text/Translation.h"
#include "editor/settings/ChannelModes.h"
#include "gui/lists/YMenu.h"
#include "gui/richtext/YDORU.h"
#include "gui/window/ContentLoading.h"
#include "io/Configuration.h"

namespace {

using enum YMainCommand;

// Title and description are given in English and translated here; the command itself becomes the
// number of the item.
void AddCommand(YMenu& menu, YMainCommand id, YStdIcon icon, const YString& title, const YString& description)
{
    menu.AddItem(TranslateText(title), TranslateText(description), icon, static_cast<int64_t>(id));
}

void AddWindowCommands(YMenu& menu)
{
    AddCommand(menu, Settings, YStdIcon::Process, "Settings",
        "Displays plugin processing settings defining mostly audio quality and performance.");
    AddCommand(menu, MIDISettings, YStdIcon::Process, "MIDI settings",
        "Displays the setup of MIDI controllers and notes.");
    AddCommand(menu, Style, YStdIcon::Eye, "Style",
        "Shows a style configuration, which defines appearance and size of the plugin.");
}

void AddDefaultCommands(YMenu& menu, YEditorSizing sizing)
{
    // Without resizing there is no size to store, but the reset below stays, as it covers the
    // style too.
    if (sizing == YEditorSizing::Resizable) {
        AddCommand(menu, SetDefaultEditorSize, YStdIcon::Process, "Set default editor size",
            "Sets current size of the GUI as default for all new instances of this plugin.");
    }
    AddCommand(menu, ResetSizeAndStyle, YStdIcon::Process, "Reset default editor size and style",
        "Reverts to original style and default size of the GUI.");
    AddCommand(menu, SetDefaultSettings, YStdIcon::Process, "Set default settings",
        "Sets current settings as defaults which will be used every time the plugin is opened.");
}

void AddModeCommands(YMenu& menu, YEditorMode present)
{
    // The three items act as one choice: the box is on only for the present mode.
    const auto add = [&](YMainCommand id, YEditorMode mode, const YString& title) {
        menu.AddItem(title,
            TranslateText("Changes the editor mode for all instances of the plugin. You may need to restart "
                          "your host."),
            mode == present ? YStdIcon::CheckBoxOn : YStdIcon::CheckBoxOff, static_cast<int64_t>(id));
    };
    // Sliders, Knobs and Buttons alone name commands, through the using enum above; the modes of
    // the same names need their prefix.
    add(Sliders, YEditorMode::Sliders, "Sliders");
    add(Knobs, YEditorMode::Knobs, "Knobs");
    add(Buttons, YEditorMode::Buttons, "Buttons");
}

// As markup. A new installation has no addresses.
YString NameAddress(const YString& address, const char* inWords)
{
    // An address of blanks counts as none. A real one is escaped, since in markup an angle
    // bracket, for example, would be read as the start of a tag; inWords is taken as it is.
    return TrimmedCopy(address).IsEmpty() ? YString(inWords) : EscapeMarkup(address);
}

void AddSupportCommands(YMenu& menu)
{
    AddCommand(
        menu, UpdateCheck, YStdIcon::Process, "Check for updates", "Asks the Corvelle server for updates.");
    AddCommand(menu, Home, YStdIcon::WWW, "Home",
        "Opens " + NameAddress(GetWebServiceHost(), "the Corvelle web site."));
    AddCommand(menu, AudioTutorials, YStdIcon::WWW, "Audio tutorials",
        "Opens the Corvelle page with audio processing tutorials.");
    AddCommand(
        menu, ContactSupport, YStdIcon::Pencil, "Contact support", "Lets you write a message to Corvelle.");
    AddCommand(menu, MailSupport, YStdIcon::Mail, "Mail support",
        "Opens " + NameAddress(GetSupportMailAddress(), "a message to Corvelle") + " in your mail client.");
}

} // namespace

std::unique_ptr<YMenu> CreateMainMenu(YEditorMode mode, YEditorSizing sizing)
{
    auto menu = std::make_unique<YMenu>(nullptr, "MixerModeMenu");
    AddWindowCommands(*menu);
    menu->AddSeparator();
    AddDefaultCommands(*menu, sizing);
    menu->AddSeparator();
    AddModeCommands(*menu, mode);
    menu->AddSeparator();
    AddSupportCommands(*menu);
    return menu;
}

std::unique_ptr<YMenu> CreateChannelModeMenu()
{
    auto menu = std::make_unique<YMenu>(nullptr, "ChannelModeMenu");
    for (int32_t i = 0; i < kChannelModeCount; ++i) {
        const YChannelMode mode{i};
        YContentRef row = YContentRef::Create();
        SetDORU(row.MakeWritable(), ChannelModeHelpText(mode));
        // Surround stays in the menu when the surround setting is off, but cannot be chosen.
        menu->AddItem(std::move(row), i).enabled = mode != YChannelMode::Surround || GetSurroundSetting();
    }
    return menu;
}
