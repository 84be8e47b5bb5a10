#pragma once

#include "gui/dialogs/YFileSelector.h"
#include "gui/window/YWindow.h"

class YButton;
class YEdit;
class YMenu;

enum class YFileDialogMode { Open, Save };

// Whether what the dialog stored the last time replaces, once it is shown, what its caller has set before.
enum class YStoredChoice { Wins, Ignored };

// A list of one filter, such as CreateFileFilters("Audio files", "wav;aif").
YArray<FileTypeFilter> CreateFileFilters(const YString& description, const YString& extensions);

// Lets the user choose a file, which it neither opens nor creates. Under its name it remembers folder, file
// and filter.
//
//     YFileDialog dialog("ExportPresets", YFileDialogMode::Save, caption, filters);
//     if (dialog.ShowModal(this) == YModalValue::OK) {
//         Export(dialog.GetFilePath());
//     }
class YFileDialog : public YWindow {
public:
    YFileDialog(const YString& name, YFileDialogMode mode, const YString& caption,
        const YArray<FileTypeFilter>& filters = {}, const YString& rootPath = {},
        YFileSelectorOptions options = {});
    ~YFileDialog() override;

    // The path counts from the tree's root. Unless the dialog is confined to a root path it may also be a
    // full one, in the system's form or the machine's. A folder that cannot be read gives a message.
    void GoToPath(const YString& path, YStoredChoice stored = YStoredChoice::Wins);
    void SetFileName(const YString& fileName, YStoredChoice stored = YStoredChoice::Wins);

    YString GetRootPath() const { return selector->GetRootPath(); }
    YString GetCurrentPath() const { return selector->GetCurrentPath(); }

    // A typed name gets the extension of a filter that has just one, even when it ends with it.
    YString GetFileName() const;
    YString GetFilePath() const;

    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    YContainer* customArea = nullptr; // above OK and Cancel, for the caller's own controls

private:
    void AddPathLine();
    void AddSelector(YFileSelectorOptions options);
    void AddRows(YFileDialogMode mode);
    void AddFileNameLine(YLayout& row);
    void AddFilterButton(YLayout& row);

    bool IsConfined() const;
    bool IsFullPath(const YString& path) const;
    YString ResolvePath(const YString& path) const;
    bool MayShowFolder(const YString& folder) const;
    void SetTreeRoot(const YString& folder);
    void ShowFolder(const YString& folder);
    void OnPathEnter();
    void OnDirectoryChange();

    YString GetLoneExtension() const;
    YString ToTypedName(const YString& fileName) const;
    void ShowFileName(const YString& fileName);
    void TakeSelectedFileName();
    void OnFileDoubleClick();

    void ApplyFilter();
    void OnFilterClick();
    void OnFilterMenuClose();

    enum class Typed { File, Folder, Inaccessible };
    Typed FollowTypedPath();
    bool IsFileChosen() const;
    void OnOkClick();

    void RestoreFolder(const YString& wanted);
    void OnStoredFolderMissing();

    const YArray<FileTypeFilter> filters;
    int32_t filterIndex = 0;
    const YString confinedTo; // the root path, perhaps that of the machine
    YString pickedPath; // the listed file whose name was last put into the field

    YEdit* pathEdit = nullptr;
    YFileSelector* selector = nullptr;
    YEdit* fileNameEdit = nullptr; // only for saving
    YButton* filterButton = nullptr; // only with filters
    std::unique_ptr<YMenu> filterMenu;
    YEvent<YOnNotifyParams> storedFolderMissing;
};

// Runs such a dialog. Nothing comes back unless the user confirms and the owner is still there.
std::optional<YString> AskForFile(YControl& owner, const YString& dialogName, YFileDialogMode mode,
    const YString& caption, const YArray<FileTypeFilter>& filters);
