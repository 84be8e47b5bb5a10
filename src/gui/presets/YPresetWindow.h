#pragma once

#include "gui/window/YWindow.h"

#include <functional>

class YButton;
class YListBox;
class YPresetLibrary;
class YPresetManager;
class YPresetTree;
template <typename Node> class YTreeControlT;

// Shows the library of one manager, folders at the left and the presets of one of them at the right, and lets
// the user load, organise, export and import them. The manager outlives it.
//
//     auto window = std::make_unique<YPresetWindow>(manager, &owner);
//     window->Open(owner);
class YPresetWindow : public YWindow {
public:
    // The subject is what the presets belong to, for the title; empty for the whole plug-in.
    YPresetWindow(YPresetManager& manager, YControl* ownerControl, const YString& subject = {});
    ~YPresetWindow() override;

    void Open(YControl& host); // beside it; an exchange that is due follows

    // Shows the file as it is now, with the same folders open and the same rows selected. While a command
    // runs, that is left to its end.
    void Reload();

    // One of its dialogs is open then, and the window should not be replaced.
    bool IsCommandRunning() const { return commandRunning; }

    void Actualise() override; // lists the selected folder, unless it is listed already
    void UpdateWindowRect() override;
    void ComputeMinimalSize() override;
    void LoadState(YXMLItem& item) override;

private:
    void AddFolderTree(YControl& splitter);
    void AddPresetList(YControl& splitter);
    void CompressLibrary();

    YPresetTree* FindNode(const YXMLItem* folder) const;
    void ListPresets(const YXMLItem& folder);
    void SelectPreset(const YXMLItem& preset);
    const YXMLItem* GetSelectedPreset() const;

    // The commands, in PresetWindowCommands.cpp. Each may find the window deleted after a dialog.
    using Command = void (YPresetWindow::*)(const YControlWatch& self);
    void Run(Command command);
    template <Command command> void OnCommand() { Run(command); }

    void OnLoadPreset(const YControlWatch& self);
    void OnAddPreset(const YControlWatch& self);
    void OnReplacePreset(const YControlWatch& self);
    void OnDeletePreset(const YControlWatch& self);
    void OnAddFolder(const YControlWatch& self);
    void OnRenameFolder(const YControlWatch& self);
    void OnDeleteFolder(const YControlWatch& self);
    void OnExportPresetDirectory(const YControlWatch& self);
    void OnImportPresetDirectory(const YControlWatch& self);
    void OnExchangePresets(const YControlWatch& self);
    void CloseOnPreset(int32_t index);

    YEvent<YOnNotifyParams> OnExchangeDue;
    YPresetManager& manager;
    std::shared_ptr<YPresetLibrary> library; // what is shown, never saved; a running command shares it
    YXMLItem* listedFolder = nullptr;
    std::vector<const YXMLItem*> listedPresets; // one for each row
    const YXMLItem* pendingPreset = nullptr; // the current one, which wins over the stored state
    bool rowsOutdated = true;
    bool commandRunning = false;
    std::function<void()> afterReload; // what the running command wants to be seen

    YTreeControlT<YPresetTree>* folderTree = nullptr;
    YListBox* presetList = nullptr;
    std::vector<YButton*> subFolderButtons; // not for the root
    std::vector<YButton*> presetButtons; // not for an empty list
};

// The dialog behind PresetNameQuestion.
bool AskPresetNameInDialog(YString& name, YControlLink* owner);
