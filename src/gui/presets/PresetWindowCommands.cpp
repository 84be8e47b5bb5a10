/*
 * Carries out what the user starts from the preset window. A click or key reaches Run, which lists
 * the selected folder, blocks further commands, calls the handler, and afterwards reloads the
 * window and reports a failure. The handlers take listedFolder and the selected row from the copy
 * that is shown, and hand them to functions that change the manager's library. A dialog may end
 * with the window gone, so a YControlWatch travels along and tells whether members may still be
 * used. A handler that wants something selected after the reload leaves a function in afterReload.
 */
#include "core/text/Translation.h"
#include "gui/dialogs/YEditTextDialog.h"
#include "gui/dialogs/YFileDialog.h"
#include "gui/presets/YPresetWindow.h"
#include "gui/trees/YTreeControlBase.h"
#include "io/xml/XMLDocuments.h"
#include "presets/PresetChanges.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"
#include "presets/YPresetTree.h"

// Each command asks first and then changes the file. Meanwhile the window lists nothing anew, so its folder,
// its rows and their items stay what the user saw.

namespace {

// True means both that the user agreed and that the window still exists, so the caller may go on
// using members without another test.
bool Confirm(const char* question, const YControlWatch& window)
{
    return AskYesNoQuestion(TranslateText(question), window.Get()) && window;
}

// A text entered for a window that has gone counts as cancelled, so a result with a value also
// tells that the members are still there.
std::optional<YString> AskForText(const char* question, const YString& proposal, const YControlWatch& window)
{
    const std::optional<YString> text = RunEditTextDialog(TranslateText(question), proposal, window.Get());
    return window ? text : std::nullopt;
}

std::optional<YString> AskForPresetFile(YControl& window, YFileDialogMode mode, const char* caption)
{
    return AskForFile(window, "ExportPresets", mode, TranslateText(caption),
        CreateFileFilters(TranslateText("Preset directories"), "ypresets"));
}

} // namespace

void YPresetWindow::Run(Command command)
{
    if (commandRunning || !visible) { // a second click that was waiting
        return;
    }
    // This has to come before commandRunning is set, because Actualise returns at once while it
    // is. It makes listedFolder and listedPresets match the selection in the tree, and the
    // handlers work on these.
    Actualise();
    const YControlWatch self(this);
    // Shares ownership of the shown copy, so the items that the command points to outlive the
    // window if that is deleted during a dialog.
    const std::shared_ptr<YPresetLibrary> shown = library;
    std::optional<YString> failure;
    commandRunning = true;
    try {
        (this->*command)(self);
    } catch (const YException& thrown) {
        failure = thrown.GetMessage();
    }
    // With the window gone no member may be touched, so the failure is dropped too.
    if (!self) {
        return;
    }
    // Reload does nothing while this is set, so it is cleared first.
    commandRunning = false;
    Reload();
    if (failure && visible) {
        // Set again for the message, so that neither a click nor a reload gets through while it is
        // open.
        commandRunning = true;
        ShowErrorMessage(*failure, this);
        if (self) {
            commandRunning = false;
        }
    }
}

// ---- Presets

void YPresetWindow::OnLoadPreset(const YControlWatch& self)
{
    if (const YXMLItem* preset = GetSelectedPreset()) {
        // The window may be gone when this returns. The preset is still valid then, since Run
        // shares the library it belongs to.
        manager.LoadPresetItem(*preset, this);
        if (self) {
            manager.currentPresetIndex = GetPresetIndex(*preset); // the preset has brought its own
        }
    }
}

void YPresetWindow::OnAddPreset(const YControlWatch& self)
{
    YXMLItem preset("preset");
    // The target fills the new item and may refuse. Until it has agreed and the window is known to
    // exist, the library stays untouched.
    if (manager.target.AddPreset(preset, static_cast<int32_t>(listedPresets.size()), this, false) && self) {
        CloseOnPreset(AddPresetToFolder(manager.GetLibrary(), *listedFolder, preset));
    }
}

void YPresetWindow::OnReplacePreset(const YControlWatch& self)
{
    const YXMLItem* old = GetSelectedPreset();
    if (!old || !Confirm("Are you sure you want to replace the selected preset?", self)) {
        return;
    }
    YXMLItem preset = CreateReplacement(*old);
    if (manager.target.AddPreset(preset, static_cast<int32_t>(listedPresets.size()), this, true) && self) {
        CloseOnPreset(ReplacePreset(manager.GetLibrary(), *old, preset));
    }
}

void YPresetWindow::OnDeletePreset(const YControlWatch& self)
{
    const YXMLItem* preset = GetSelectedPreset();
    if (preset && Confirm("Are you sure you want to delete the selected preset?", self)) {
        // The row is not removed here: the Reload at the end of Run lists the folder again.
        DeletePreset(manager.GetLibrary(), *preset);
    }
}

// The index is kept in the manager since the window closes: the next one built for that manager
// starts with this preset selected.
void YPresetWindow::CloseOnPreset(int32_t index)
{
    manager.currentPresetIndex = index;
    EndModal(YModalValue::Cancel);
}

// ---- Folders. The shown copy follows a new name and a deletion, since the paths of namesakes change with
// them, and Reload goes by paths.

void YPresetWindow::OnAddFolder(const YControlWatch& self)
{
    if (const auto text =
            AskForText("Enter the name of the new folder", TranslateText("New folder "), self)) {
        // The folder is added at once, while the function is being created; only the selection
        // waits. It keeps a path and no item, because Reload replaces the shown copy, and looks
        // the path up in the new one.
        afterReload = [this, path = AddPresetFolder(manager.GetLibrary(), *listedFolder, *text)] {
            folderTree->SetSelectedItem(FindNode(FindFolder(library->root, path)));
        };
    }
}

void YPresetWindow::OnRenameFolder(const YControlWatch& self)
{
    if (!listedFolder->GetParent()) {
        return;
    }
    if (const auto text =
            AskForText("Enter the new name of the folder", listedFolder->GetAttribute("Name"), self)) {
        // The library comes first: should that throw, the shown copy keeps the old name and Reload
        // can still find the folder by its path.
        RenamePresetFolder(manager.GetLibrary(), *listedFolder, *text);
        listedFolder->SetAttribute("Name", *text);
    }
}

void YPresetWindow::OnDeleteFolder(const YControlWatch& self)
{
    if (!listedFolder->GetParent()
        || !Confirm(
            "Are you sure you want to delete the selected folder with all its presets and subfolders?",
            self)) {
        return;
    }
    DeletePresetFolder(manager.GetLibrary(), *listedFolder);

    // The node refers to the folder's item, so it is looked up and removed before the item is
    // deleted. The parent is selected first, so that the selection does not rest on a removed node
    // and Reload has a folder to go to.
    YPresetTree& node = *FindNode(listedFolder);
    folderTree->SetSelectedItem(node.GetParent());
    folderTree->RemoveItem(node);
    // These pointers lead into the folder that is about to be deleted. With listedFolder null as
    // well, Reload treats the parent as a newly chosen folder.
    listedPresets.clear();
    YXMLItem::Delete(std::exchange(listedFolder, nullptr));
}

void YPresetWindow::OnExportPresetDirectory(const YControlWatch& self)
{
    // Writes the shown item with everything below it; the library stays as it is.
    if (const auto path = AskForPresetFile(*self, YFileDialogMode::Save, "Export preset directory")) {
        WriteXMLFile(*listedFolder, *path);
    }
}

void YPresetWindow::OnImportPresetDirectory(const YControlWatch& self)
{
    const auto path = AskForPresetFile(*self, YFileDialogMode::Open, "Import preset directory");
    if (!path) {
        return;
    }
    // Read before the question, so a file that cannot be read ends the command with the folder
    // untouched.
    const YXMLItem source = ReadPresetFolderFile(*path, *listedFolder);
    if (!Confirm("This replaces everything in the selected folder, with all its sub-folders and their "
                 "presets, by the presets from the file. Are you sure you want to continue?",
            self)) {
        return;
    }
    ReplaceFolderContents(manager.GetLibrary(), *listedFolder, source);
    // Reload calls this after it has closed the folders that were closed before. Building the
    // nodes anew undoes that, and the root becomes the selection, whichever folder was imported
    // into.
    afterReload = [this] { // all folders are open again
        YPresetTree& top = *folderTree->GetRootItem();
        folderTree->ClearChildren(top);
        top.LoadFromXml(library->root);
        folderTree->SetSelectedItem(&top);
    };
}

// The name changes only when true is returned. An owner that is null or no YControl gives a dialog
// without an owner, and then the watch is not consulted, as it has nothing to watch.
bool AskPresetNameInDialog(YString& name, YControlLink* owner)
{
    auto* ownerControl = dynamic_cast<YControl*>(owner);
    const YControlWatch watch(ownerControl);
    const auto entered =
        RunEditTextDialog(TranslateText("Enter the name of the new preset"), name, ownerControl);
    if (!entered || (ownerControl && !watch)) { // the target may have gone with its window
        return false;
    }
    name = *entered;
    return true;
}
