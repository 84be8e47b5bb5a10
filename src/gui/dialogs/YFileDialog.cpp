/*
 * Lets the user choose a file from a tree and a list, and checks the choice before the window
 * closes with OK. Folders from the path line, a typed name or the stored state are tested with
 * MayShowFolder, then opened by ShowFolder, which may move the tree's root if the dialog is not
 * confined. The selector reports back through OnDirectoryChange and its click events, which fill
 * the path line and the name field. GetFileName turns that field into a file name with the help of
 * pickedPath and the current filter, and OnOkClick relies on it.
 */
#include "gui/dialogs/YFileDialog.h"

#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/dialogs/FileCommands.h"
#include "gui/dialogs/Messages.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YMenu.h"
#include "gui/richtext/YDORU.h"
#include "gui/trees/YDirectoryTreeControl.h"
#include "gui/trees/YFileListBox.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YStatic.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YWindows.h"

namespace {

constexpr int32_t kLeastRows = 16;
constexpr int32_t kLeastListWidth = 260; // else the buttons under the tree leave it too little
constexpr int32_t kFieldBorder = 4;

// The selector and FindLoneExtension take lists, while the dialog applies one filter at a time.
YArray<FileTypeFilter> ListOf(const FileTypeFilter& filter)
{
    YArray<FileTypeFilter> list;
    list.Add(filter);
    return list;
}

// Where the tree would begin, users have no files.
YString FindStartFolder()
{
    YString folder = kMachineRoot;
    RunGuarded("YFileDialog", [&] {
        for (const YSystemFolder place : {YSystemFolder::UserHome, YSystemFolder::Documents}) {
            const YString candidate = SimplifyPath(GetSystemFolder(place));
            // The later place wins: Documents replaces the home folder if it can be read. If
            // neither can, the machine's root stays.
            folder = IsReadableDirectory(candidate) ? candidate : folder;
        }
    });
    return folder;
}

} // namespace

YArray<FileTypeFilter> CreateFileFilters(const YString& description, const YString& extensions)
{
    FileTypeFilter filter{description, {}};
    // "wav;aif" is split into two extensions, and sorting makes the result independent of the
    // order the caller wrote them in.
    extensions.Split(u';', filter.extensions);
    filter.extensions.Sort();
    return ListOf(filter);
}

YFileDialog::YFileDialog(const YString& name, YFileDialogMode mode, const YString& caption,
    const YArray<FileTypeFilter>& filters, const YString& rootPath, YFileSelectorOptions options)
    : YWindow(name, caption)
    , filters(filters)
    , confinedTo(rootPath.IsEmpty() ? kMachineRoot : SimplifyPath(NormalizePath(rootPath)))
{
    const YRect workArea = YWindows::Get().GetWindowSystem().GetWorkArea(YPoint{}); // of the first monitor
    size = {workArea.GetWidth() / 3, workArea.GetHeight() / 3};
    saveSubControlState = false;
    captionFlags.help = false;
    SetHelp(TranslateText(
        "<p><name>File selection window</name> serves to select a file to save data to or load from. The "
        "file selector in the middle holds a directory tree, in which you move across the file system. It is "
        "often limited to a subtree. Next to it is the list of files in the selected directory. Drag the "
        "splitter between them to change the sizes of both lists.</p>"));
    storedFolderMissing.AddHandler<&YFileDialog::OnStoredFolderMissing>(this);

    // The order matters: the selector's directory handler writes to pathEdit, and AddRows applies
    // the first filter to the selector.
    AddPathLine();
    // Without a tree the line is only hidden, not left out, because OnDirectoryChange still writes
    // to it and LoadState reads its enableSaveState.
    pathEdit->SetVisible(options.showTree);
    AddSelector(options);
    AddRows(mode);
    // A confined dialog stays at the root path that the selector was given.
    if (!IsConfined()) {
        ShowFolder(FindStartFolder());
    }
    if (fileNameEdit) {
        fileNameEdit->SetFocus();
    } else {
        selector->fileList->SetFocus();
    }
}

YFileDialog::~YFileDialog() = default;

void YFileDialog::AddPathLine()
{
    pathEdit = &Add<YEdit>("path");
    AddControlWithLabel(
        AddLayout<YLayoutGrid>(2), YContentData::CreateWithText(TranslateText("Path")), *pathEdit);
    pathEdit->layoutBorder.y = kFieldBorder;
    pathEdit->OnEnter.AddHandler<&YFileDialog::OnPathEnter>(this);
    pathEdit->SetHelp(TranslateText(
        "<name>Path</name> contains the current path. Type a different one and press Enter to go there."));
}

void YFileDialog::AddSelector(YFileSelectorOptions options)
{
    selector = &Add<YFileSelector>("fileselector", confinedTo, filters, options);
    selector->tree->minVisibleRows = selector->fileList->minVisibleRows = kLeastRows;
    selector->fileList->minClientSize.x = kLeastListWidth;
    SetClientControl(selector);
    selector->OnDirectoryChange.AddHandler<&YFileDialog::OnDirectoryChange>(this);
    // A click only puts the name into the field, while a double click also does what OK does.
    selector->OnFileClick.AddHandler<&YFileDialog::TakeSelectedFileName>(this);
    selector->OnFileDoubleClick.AddHandler<&YFileDialog::OnFileDoubleClick>(this);
}

// The rows are laid out from the bottom up, and filled from the top down, the way that Tab goes.
void YFileDialog::AddRows(YFileDialogMode mode)
{
    YLayout& buttonRow = AddLayout<YLayoutBottom>();
    YLayout& customRow = AddLayout<YLayoutBottom>();
    YLayout& filterRow = AddLayout<YLayoutBottom>();
    YLayout& nameRow = AddLayout<YLayoutBottom>();
    // When opening, fileNameEdit stays null, and the other methods take that to mean that the
    // selection in the list is the choice.
    if (mode == YFileDialogMode::Save) {
        AddFileNameLine(nameRow);
    }
    if (!filters.IsEmpty()) {
        AddFilterButton(filterRow);
    }
    customArea = &customRow.Add<YContainer>("custom");

    YButton& ok = AddIconButton(buttonRow, "ok", YModalValue::OK);
    ok.modalValue = YModalValue::None; // the choice is checked first
    ok.SetDefault();
    ok.OnClick.AddHandler<&YFileDialog::OnOkClick>(this);
    AddIconButton(buttonRow, "cancel", YModalValue::Cancel);
}

void YFileDialog::AddFileNameLine(YLayout& row)
{
    row.Add<YStatic>("filenamelabel", TranslateText("Filename"));
    fileNameEdit = &row.Add<YEdit>("filename");
    fileNameEdit->layoutBorder = {kFieldBorder, kFieldBorder};
    fileNameEdit->SetHelp(TranslateText(
        "<name>Filename</name> contains the name of the file. Select an existing file, or type a name."));
}

void YFileDialog::AddFilterButton(YLayout& row)
{
    filterButton = &row.Add<YButton>("filter", TranslateText("Filter"));
    // With a single filter there is nothing to choose, and the button just shows which one
    // applies.
    filterButton->SetEnabled(filters.GetCount() > 1);
    filterButton->OnClick.AddHandler<&YFileDialog::OnFilterClick>(this);
    filterButton->SetHelp(TranslateText("<name>Filter button</name> chooses which kinds of files are listed. "
                                        "It may also define the extension of the saved file."));
    // Comes after filterButton is set, since it writes the filter's text on it.
    ApplyFilter();
}

// ---- The folder

void YFileDialog::GoToPath(const YString& path, YStoredChoice stored)
{
    const YString folder = ResolvePath(path);
    if (!MayShowFolder(folder)) {
        return ReportInaccessibleFolder(this);
    }
    if (IsFullPath(path)) {
        // A full path may lie outside the subtree shown now, so the tree first goes back to the
        // machine's root.
        SetTreeRoot(kMachineRoot);
    }
    ShowFolder(folder);
    // LoadState reads this flag. With Ignored it goes back to the folder set here instead of the
    // stored one. A folder refused above leaves the flag as it was.
    pathEdit->enableSaveState = stored == YStoredChoice::Wins;
}

bool YFileDialog::IsConfined() const { return confinedTo != kMachineRoot; }

bool YFileDialog::IsFullPath(const YString& path) const
{
    // In a confined dialog no path counts as full, so even one with a drive is appended to the
    // root by ResolvePath.
    return !IsConfined() && HasDrive(FromMachinePath(path));
}

YString YFileDialog::ResolvePath(const YString& path) const
{
    if (IsFullPath(path)) {
        return SimplifyPath(FromMachinePath(path));
    }
    // With the root /music, the path loops becomes /music/loops.
    return SimplifyPath(GetRootPath() + "/" + path);
}

bool YFileDialog::MayShowFolder(const YString& folder) const
{
    // Tests against confinedTo and not the tree's present root, which may be narrower after
    // ShowFolder has moved it.
    return FindPathBelow(confinedTo, folder) && IsReadableDirectory(folder);
}

void YFileDialog::SetTreeRoot(const YString& folder)
{
    // Does nothing in a confined dialog, so callers need not check that themselves.
    if (!IsConfined() && folder != GetRootPath()) {
        selector->tree->SetRootPath(folder);
    }
}

void YFileDialog::ShowFolder(const YString& folder)
{
    // GoToDirectory takes a path that counts from the root, so a folder outside the present root
    // needs a wider one first.
    if (!FindPathBelow(GetRootPath(), folder)) {
        SetTreeRoot(kMachineRoot);
    }
    selector->GoToDirectory(FindPathBelow(GetRootPath(), folder).value_or(YString()));
    // Checks whether the selector really arrived. A difference in case alone does not count as a
    // miss.
    if (CompareNoCase(selector->GetSelectedPath(), folder) != 0) {
        SetTreeRoot(folder); // one above it may be passed, but not listed
        selector->RefreshFileList();
    }
    // Called directly so that the path line is right whether or not the selector has reported a
    // change.
    OnDirectoryChange();
}

void YFileDialog::OnPathEnter() { GoToPath(pathEdit->GetText()); }

// Of a long path the end shows.
void YFileDialog::OnDirectoryChange()
{
    // A confined dialog shows the path within its root, others the full path in the machine's
    // form. GoToPath accepts either one back from the line.
    const YString path = IsConfined() ? GetCurrentPath() : ToMachinePath(selector->GetSelectedPath());
    pathEdit->SetText(path);
    pathEdit->SetCaretPosition(path.GetLength());
}

// ---- The file

void YFileDialog::SetFileName(const YString& fileName, YStoredChoice stored)
{
    // The file is selected first, because ShowFileName compares the name with the selection to set
    // pickedPath.
    selector->SelectFile(fileName);
    selector->enableSaveState = stored == YStoredChoice::Wins;
    ShowFileName(fileName);
}

YString YFileDialog::GetFileName() const
{
    if (!fileNameEdit) {
        return selector->GetSelectedFileName();
    }
    const YString& typed = fileNameEdit->GetText();
    const YString picked = ::GetFileName(pickedPath);
    // A name picked from the list and left unedited, in the same folder, is returned as it is on
    // disk. With the lone extension wav, a picked Kick.WAV shows as Kick and comes back as
    // Kick.WAV, while a typed Snare becomes Snare.wav.
    if (!picked.IsEmpty() && typed == ToTypedName(picked)
        && GetDirectoryPart(pickedPath) == selector->GetSelectedPath()) {
        return picked;
    }
    const YString extension = GetLoneExtension();
    return extension.IsEmpty() ? typed : AddExtension(typed, extension);
}

YString YFileDialog::GetFilePath() const { return JoinPath(selector->GetSelectedPath(), GetFileName()); }

YString YFileDialog::GetLoneExtension() const
{
    // Looks at the current filter only, so choosing another one can change the name that
    // GetFileName returns.
    return filters.IsEmpty() ? YString()
                             : FindLoneExtension(ListOf(filters[filterIndex])).value_or(YString());
}

YString YFileDialog::ToTypedName(const YString& fileName) const
{
    // The extension is hidden in the field only if GetFileName would add it again. Other
    // extensions stay visible.
    return CompareNoCase(GetFileExtension(fileName), GetLoneExtension()) == 0 ? RemoveExtension(fileName)
                                                                              : fileName;
}

void YFileDialog::ShowFileName(const YString& fileName)
{
    if (fileNameEdit) {
        const bool isListed = fileName == selector->GetSelectedFileName();
        // A name that is not selected in the list clears pickedPath, and GetFileName then treats
        // the field as typed.
        pickedPath = isListed ? selector->fileList->GetSelectedFilePath() : YString();
        fileNameEdit->SetText(ToTypedName(fileName));
        fileNameEdit->SelectAll();
    }
}

void YFileDialog::TakeSelectedFileName()
{
    // If no file is selected, what the user typed stays in the field.
    if (const YString fileName = selector->GetSelectedFileName(); !fileName.IsEmpty()) {
        ShowFileName(fileName);
    }
}

void YFileDialog::OnFileDoubleClick()
{
    // The field has to be filled first, since for saving OnOkClick goes by the field and not by
    // the list.
    TakeSelectedFileName();
    OnOkClick();
}

// ---- The filter

void YFileDialog::ApplyFilter()
{
    selector->SetFilters(ListOf(filters[filterIndex]));
    filterButton->SetContent(YContentData::CreateWithText(GetFilterText(filters[filterIndex])));
}

void YFileDialog::OnFilterClick()
{
    // Kept in a member because OnFilterMenuClose still reads the choice from it.
    filterMenu = std::make_unique<YMenu>(nullptr, "FilterMenu");
    for (int32_t index = 0; index < filters.GetCount(); ++index) {
        // The item's id is the filter's index, which OnFilterMenuClose casts back.
        filterMenu->AddItem(EscapeMarkup(GetFilterText(filters[index])), kNoIcon, index);
    }
    filterMenu->OnClose.AddHandler<&YFileDialog::OnFilterMenuClose>(this);
    filterMenu->Show(this);
}

void YFileDialog::OnFilterMenuClose()
{
    // A menu closed without a choice leaves the filter as it was.
    if (filterMenu->chosenId != YMenu::kNothingChosen) {
        filterIndex = static_cast<int32_t>(filterMenu->chosenId);
        ApplyFilter();
    }
}

// ---- Accepting

bool YFileDialog::IsFileChosen() const
{
    const YString path = GetFilePath();
    // An existing folder is refused in both modes. Beyond that, saving needs only a name that is
    // not blank, while opening needs a file that exists.
    if (DirectoryExists(path)) {
        return false;
    }
    return fileNameEdit ? !TrimmedCopy(fileNameEdit->GetText()).IsEmpty() : FileExists(path);
}

// Whoever types a folder in place of a name, or a full path, goes there by that.
YFileDialog::Typed YFileDialog::FollowTypedPath()
{
    const YString typed = fileNameEdit ? TrimmedCopy(fileNameEdit->GetText()) : YString();
    // Also the way out when opening, where there is no field. Below this, fileNameEdit is set and
    // typed has a last character to look at.
    if (typed.IsEmpty()) {
        return Typed::File;
    }
    const bool isFull = IsFullPath(typed);
    const bool isMeantAsFolder = IsSeparator(typed[typed.GetLength() - 1]);
    // In the folder /music, "loops/" leads to /music/loops, while "kick" is taken as GetFilePath
    // gives it, with the filter's lone extension if there is one.
    const YString path = isFull ? ResolvePath(typed)
        : isMeantAsFolder       ? SimplifyPath(JoinPath(selector->GetSelectedPath(), typed))
                                : GetFilePath();
    const bool isFolder = isMeantAsFolder || MayShowFolder(path);
    if (!isFull && !isFolder) {
        return Typed::File;
    }
    // For a full path to a file, its folder is opened and only the name stays in the field, so
    // that OnOkClick can go on with it as a File.
    const YString folder = isFolder ? path : GetDirectoryPart(path);
    if (!MayShowFolder(folder)) {
        return Typed::Inaccessible;
    }
    ShowFolder(folder);
    // After a folder has been opened the field is emptied, and the next OK does not follow the
    // same text again.
    fileNameEdit->SetText(isFolder ? YString() : ::GetFileName(path));
    return isFolder ? Typed::Folder : Typed::File;
}

void YFileDialog::OnOkClick()
{
    switch (FollowTypedPath()) {
    case Typed::Inaccessible: return ReportInaccessibleFolder(this);
    case Typed::Folder: return; // it is open now
    case Typed::File: break;
    }
    if (!IsFileChosen()) {
        return ShowInformationMessage(TranslateText("You have to select a file."), this);
    }
    const YString path = GetFilePath();
    if (fileNameEdit && FileExists(path)) {
        const YControlWatch self(this);
        const YString question =
            FormatText(TranslateText("Are you sure you want to rewrite file \"{0}\"?"), ToMachinePath(path));
        // The dialog may be gone or show another choice once the question is answered. The watch
        // is tested before GetFilePath touches the dialog, and a yes counts only for the path that
        // was asked about.
        if (!AskYesNoQuestion(question, this, YDefaultAnswer::No) || !self || GetFilePath() != path) {
            return;
        }
    }
    EndModalOk();
}

// ---- The stored state. Its paths count from the root that the next dialog will start with.

bool YFileDialog::StoreState(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YWindow::StoreState(item);
    // ShowFolder may have moved the root, and the state of a tree with another root would not fit
    // the next dialog.
    selector->tree->enableSaveState = GetRootPath() == confinedTo;
    selector->StoreState(item.GetOrAddSubItem("Selector"));
    customArea->StoreState(item.GetOrAddSubItem("Custom"));
    if (filters.GetCount() > 1) {
        item.SetIntAttribute("filterindex", filterIndex);
    }
    // A confined dialog stores the path within its root, and LoadState puts confinedTo in front of
    // it again.
    item.SetAttribute("Path", IsConfined() ? GetCurrentPath() : selector->GetSelectedPath());
    item.SetAttribute("FileName", GetFileName());
    return true;
}

void YFileDialog::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    YWindow::LoadState(item);
    // Read before the selector loads its own state, which may lead to another folder.
    const YString presentFolder = selector->GetSelectedPath();
    if (selector->enableSaveState) {
        selector->LoadState(item.GetOrAddSubItem("Selector"));
    }
    customArea->LoadState(item.GetOrAddSubItem("Custom"));
    if (const std::optional<int32_t> index = FindIntAttribute(item, "filterindex");
        index && filters.GetCount() > 1) {
        // The list of filters may be shorter than when the index was stored: 5 among three filters
        // falls back to 0.
        filterIndex = *index >= 0 && *index < filters.GetCount() ? *index : 0;
        ApplyFilter();
    }

    // Read before the folder changes, so that the name can be selected again afterwards.
    const YString presentName = GetFileName();
    // A folder set with Ignored is kept, otherwise the stored one is restored. If none is stored,
    // the dialog stays where it is.
    if (!pathEdit->enableSaveState) {
        RestoreFolder(presentFolder);
    } else if (const YString* path = item.FindAttribute("Path")) {
        RestoreFolder(SimplifyPath(IsConfined() ? confinedTo + "/" + *path : *path));
    }
    selector->SelectFile(presentName);
    if (const YString* fileName = item.FindAttribute("FileName"); fileName && selector->enableSaveState) {
        SetFileName(*fileName, YStoredChoice::Ignored);
    }
}

// Goes to what is left of it. The message waits until the dialog shows.
void YFileDialog::RestoreFolder(const YString& wanted)
{
    YString folder = wanted;
    // Climbs until a folder can be shown: if /music/loops/old is gone, /music/loops opens. If
    // nothing is left, confinedTo is shown.
    while (!folder.IsEmpty() && !MayShowFolder(folder)) {
        folder = GetDirectoryPart(folder);
    }
    ShowFolder(folder.IsEmpty() ? confinedTo : folder);
    if (folder != wanted) {
        storedFolderMissing.Post({this});
    }
}

void YFileDialog::OnStoredFolderMissing() { ReportInaccessibleFolder(this); }

std::optional<YString> AskForFile(YControl& owner, const YString& dialogName, YFileDialogMode mode,
    const YString& caption, const YArray<FileTypeFilter>& filters)
{
    const YControlWatch watch(&owner);
    YFileDialog dialog(dialogName, mode, caption, filters);
    // The watch is read only after the modal run, during which the owner may have gone.
    return dialog.ShowModal(&owner) == YModalValue::OK && watch ? std::optional(dialog.GetFilePath())
                                                                : std::nullopt;
}
