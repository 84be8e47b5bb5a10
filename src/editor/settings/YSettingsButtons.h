#pragma once

#include "editor/frame/YAdapterEditor.h"
#include "editor/settings/SettingsMenus.h"

class YAudioEffectPluginToAudioPluginMultiBandAdapter;
class YProductLink;

// The last two buttons of the editor's caption, the channel mode and "Settings", with their menus and what
// these do.
class YSettingsButtons : public YEditorPart {
public:
    YSettingsButtons(YAdapterEditor& editor, YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter,
        YProductLink& product);
    ~YSettingsButtons() override;

    void Update(uint32_t changed) override;
    void CloseWindows() override;

private:
    using Choice = YOnItemParams<int64_t>;

    YCaptionButton& AddButton(const YString& name, const YString& text, const YString& helpName);
    void ShowChannelModeMenu();
    void ShowMainMenu();
    void ShowMenu(std::unique_ptr<YMenu> created, YEvent<Choice>& chosen);
    void OnMenuClose();

    void OnChannelModeChosen(Choice& choice);
    void OnCommandChosen(Choice& choice);
    void RunCommand(YMainCommand command);
    void ShowSettingsWindow();
    void OnEditStyle();
    void ResetSizeAndStyle();
    void ChangeEditorMode(YEditorMode mode);
    void Inform(const YString& text);

    YAdapterEditor& editor;
    YAudioEffectPluginToAudioPluginMultiBandAdapter& adapter;
    YProductLink& product;
    YControl& window;
    YCaptionButton* channelModeButton;

    // A menu closes under its window's lock, so the choice is posted.
    YEvent<Choice> OnChannelMode, OnCommand;
    YEvent<Choice>* menuChoice = nullptr; // that of the last menu
    std::unique_ptr<YMenu> menu;
    std::unique_ptr<YControl> settingsWindow;
};
