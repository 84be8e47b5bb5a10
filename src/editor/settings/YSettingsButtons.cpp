/*
 * Puts two buttons in the caption and runs what their menus offer. A click builds a menu through
 * ShowMenu, which notes the event that is to receive the choice; OnMenuClose posts the chosen id
 * to that event, and the handler behind it runs later. Main menu ids go through RunCommand, where
 * a YException becomes an error message; channel modes go to the product link. Update keeps the
 * mode button's text current, and CloseWindows drops the open windows together with choices still
 * in the queue.
 */
#include "editor/settings/YSettingsButtons.h"

#include "adapter/multiband/YMultiBandAdapter.h"
#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/Translation.h"
#include "editor/frame/YProductLink.h"
#include "editor/midi/YControllerEditor.h"
#include "editor/settings/ChannelModes.h"
#include "editor/settings/SupportCommands.h"
#include "editor/settings/YSettingsWindow.h"
#include "gui/dialogs/Messages.h"
#include "gui/lists/YMenu.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YPluginEditor.h"
#include "gui/window/YWindows.h"
#include "io/Configuration.h"
#include "io/module/Module.h"
#include "io/xml/XMLDocuments.h"
#include "plugin/YHostMessenger.h"

static YString GetShortName(YChannelMode mode) { return GetChannelModeTexts(mode).shortName; }

// AddButton uses window, so window must stay declared before channelModeButton in the class:
// members are initialized in the order of their declaration, not of this list.
YSettingsButtons::YSettingsButtons(YAdapterEditor& editor, YMultiBandAdapter& adapter, YProductLink& product)
    : editor(editor)
    , adapter(adapter)
    , product(product)
    , window(editor.GetWindow())
    , channelModeButton(&AddButton("ChannelMode", GetShortName(adapter.GetChannelMode()), "FChannelMode"))
{
    channelModeButton->minClientSize = {36, 0};
    channelModeButton->OnClick.AddHandler<&YSettingsButtons::ShowChannelModeMenu>(this);

    YCaptionButton& settings = AddButton("settings", TranslateText("Settings"), "FPluginSettings");
    settings.separatorBefore = true;
    settings.OnClick.AddHandler<&YSettingsButtons::ShowMainMenu>(this);

    OnChannelMode.AddHandler<&YSettingsButtons::OnChannelModeChosen>(this);
    OnCommand.AddHandler<&YSettingsButtons::OnCommandChosen>(this);
}

YSettingsButtons::~YSettingsButtons() = default;

// The new text is compared with the one shown, so that a change of another global control causes
// no repaint. The button gets a new content object instead of an edit of the old one.
void YSettingsButtons::Update(uint32_t changed)
{
    const YString text = GetShortName(adapter.GetChannelMode());
    if (changed & YEffectAdapterView::GlobalControls && text != channelModeButton->content->text) {
        channelModeButton->content = YContentData::CreateWithText(text);
        window.Invalidate();
    }
}

// The queues are emptied last, so a choice posted before or while the windows go is dropped too.
void YSettingsButtons::CloseWindows()
{
    menu.reset();
    settingsWindow.reset();
    OnChannelMode.CancelQueued();
    OnCommand.CancelQueued();
}

// ---- Buttons and menus

YCaptionButton& YSettingsButtons::AddButton(const YString& name, const YString& text, const YString& helpName)
{
    auto button = std::make_unique<YCaptionButton>(name, YContentData::CreateWithText(text));
    button->help = GetModuleInstance().LoadDocumentation(helpName);
    return window.AddCaptionButton(std::move(button));
}

void YSettingsButtons::ShowChannelModeMenu() { ShowMenu(CreateChannelModeMenu(), OnChannelMode); }

void YSettingsButtons::ShowMainMenu()
{
    // One free direction is enough: resizableX true and resizableY false give Resizable.
    const auto sizing =
        window.resizableX || window.resizableY ? YEditorSizing::Resizable : YEditorSizing::Fixed;
    try {
        ShowMenu(CreateMainMenu(adapter.editorMode, sizing), OnCommand);
    } catch (const YException& error) {
        ShowErrorMessage(error.GetMessage(), &window);
    }
}

// Replacing menu deletes the one before, so at most one is held. menuChoice and the close handler
// must be set before Show, since the choice is passed on through both.
void YSettingsButtons::ShowMenu(std::unique_ptr<YMenu> created, YEvent<Choice>& chosen)
{
    menu = std::move(created);
    menuChoice = &chosen;
    menu->OnClose.AddHandler<&YSettingsButtons::OnMenuClose>(this);
    menu->Show(&window);
}

void YSettingsButtons::OnMenuClose()
{
    // unique_ptr::reset empties the pointer before it deletes, so if a close is reported during
    // CloseWindows, menu is null here and nothing is posted. The comparison is with kNothingChosen
    // because 0 is a real id, that of MIDISettings.
    if (menu && menu->chosenId != YMenu::kNothingChosen) {
        menuChoice->Post({this, menu->chosenId});
    }
}

// ---- What they do

void YSettingsButtons::OnChannelModeChosen(Choice& choice)
{
    product.ChooseChannelMode(static_cast<YChannelMode>(choice.item));
}

void YSettingsButtons::OnCommandChosen(Choice& choice)
{
    try {
        RunCommand(static_cast<YMainCommand>(choice.item));
    } catch (const YException& error) {
        ShowErrorMessage(error.GetMessage(), &window);
    }
}

// The store calls come before Inform, so when one throws, no success is reported and
// OnCommandChosen shows the error instead. An id without a case does nothing.
void YSettingsButtons::RunCommand(YMainCommand command)
{
    switch (command) {
    case YMainCommand::Settings: return ShowSettingsWindow();
    case YMainCommand::MIDISettings: OpenControllerEditor(editor); return;
    case YMainCommand::Style: return OnEditStyle();
    case YMainCommand::SetDefaultEditorSize:
        StoreEditorSizeAsDefault(adapter);
        return Inform("Default editor size has successfully been set.");
    case YMainCommand::ResetSizeAndStyle: return ResetSizeAndStyle();
    case YMainCommand::SetDefaultSettings:
        StoreDefaultSettings(adapter);
        return Inform("Default settings have successfully been set.");
    case YMainCommand::Sliders: return ChangeEditorMode(YEditorMode::Sliders);
    case YMainCommand::Knobs: return ChangeEditorMode(YEditorMode::Knobs);
    case YMainCommand::Buttons: return ChangeEditorMode(YEditorMode::Buttons);
    case YMainCommand::UpdateCheck: return CheckForUpdates(adapter.GetName(), window);
    case YMainCommand::Home: return OpenProductPage(adapter.GetName());
    case YMainCommand::AudioTutorials: return OpenTutorialsPage();
    case YMainCommand::ContactSupport: return RunNoteSubmission(adapter.GetName(), window);
    case YMainCommand::MailSupport: return RunMailSupport(adapter.GetName(), window);
    }
}

void YSettingsButtons::ShowSettingsWindow()
{
    settingsWindow.reset(); // leaves its place for the new one
    settingsWindow = std::make_unique<YSettingsWindow>(adapter, product);
    settingsWindow->ShowBeside(window);
}

// The style is stored whatever the user did in the window, since no result is looked at. The
// folder is made before the file is written, as it may not exist yet.
void YSettingsButtons::OnEditStyle()
{
    YStyle& style = YWindows::Get().GetDefaultStyle();
    style.ShowConfigurationWindow(&window);
    if (YHostMessenger* const host = adapter.GetHostAdapter()) { // the zoom may be another
        host->ChangeEditorSize({window.GetEffectiveSize().x, window.GetEffectiveSize().y});
    }

    YXMLItem configuration("StyleConfiguration");
    style.StoreConfiguration(configuration);
    const YString path = GetStyleConfigurationPath();
    CreatePath(GetDirectoryPart(path));
    WriteXMLFile(configuration, path);
}

void YSettingsButtons::ResetSizeAndStyle()
{
    if (!AskYesNoQuestion(TranslateText("Are you sure you want to reset the default editor size and style?"),
            &window, YDefaultAnswer::No)) {
        return;
    }
    // An error here ends the reset before the style file is touched, and goes to OnCommandChosen.
    RemoveDefaultSize(adapter);
    RunGuarded("ResetSizeAndStyle", [] { DeleteFile(GetStyleConfigurationPath()); }); // there may be none
    Inform("Default editor size and style have successfully been reverted to original settings. Please "
           "restart your host for the changes to take effect.");
}

// The rebuilding deletes this object, so it waits until no handler runs. It also follows a failed write.
void YSettingsButtons::ChangeEditorMode(YEditorMode mode)
{
    adapter.editorMode = mode;
    // The function does not capture this, since this object may be gone by then; it takes the
    // plugin editor by reference and asks the watch whether the window still exists.
    YWindows::RunFromOutermostLoop(
        [&pluginEditor = product.GetPluginEditor(), shown = YControlWatch(&window)] {
            if (shown) {
                pluginEditor.RecreateEditorContents();
            }
        });
    SetEditorMode(mode);
}

void YSettingsButtons::Inform(const YString& text) { ShowInformationMessage(TranslateText(text), &window); }
