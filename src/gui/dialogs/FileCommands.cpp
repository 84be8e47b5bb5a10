/*
 * Lets the user create, rename and delete folders from a directory tree, rename and delete files
 * from a list, and move the tree to some system folders. A command that changes the disk notes the
 * selected path, asks for a name or a yes, and runs the operation inside Attempt, which shows a
 * failure as a message. Then it finds the row again by its path and corrects the tree or the list,
 * without reading everything anew where one row will do. Renaming and deleting refuse vital
 * folders before they ask anything.
 */
#include "gui/dialogs/FileCommands.h"

#include "core/files/DirectorySearch.h"
#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"
#include "gui/dialogs/Messages.h"
#include "gui/dialogs/YEditTextDialog.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/trees/YDirectoryTreeControl.h"
#include "gui/trees/YFileListBox.h"
#include "gui/widgets/YButton.h"

#include "windows/kernel/Places.h"

// Each command takes its path before it asks. Other events run during a question, so no row is kept across
// one: it is looked for again, by its exact name.

namespace {

constexpr const char* kCannotRename = "Could not rename file \"{0}\" to \"{1}\".";
constexpr const char* kCannotRemove = "Could not remove directory \"{0}\".";

// Also under the scroll bar, whose layout stays the last. A further row stands above the former.
YLayout& AddButtonRow(YControl& control)
{
    YLayout& row = control.AddLayout<YLayoutBottom>();
    // The new row was added at the end; this puts it before the layout that was last. With three
    // layouts afterwards it goes to index 1, so the control needs a layout of its own before the
    // first row is added.
    control.MoveLastLayoutTo(control.layouts.GetCount() - 2);
    return row;
}

template <auto handler, typename Control>
void AddButton(YLayout& row, const char* name, const char* text, Control* target)
{
    auto& button = row.Add<YButton>(name, TranslateText(text));
    button.tabStop = false;
    button.minimalSizeToLayoutRatio = true;
    // The handler is a template argument, so each button is bound to its method at compile time.
    // The target has to live as long as the button can be clicked.
    button.OnClick.AddHandler<handler>(target);
}

// Trimmed. Nothing for Cancel, for an empty name and the old one, or when the owner is gone.
std::optional<YString> AskForName(YControl& owner, const char* pattern, YString oldName = {})
{
    // The owner can be destroyed while the dialog runs, after which the watch tests false.
    const YControlWatch watch(&owner);
    const std::optional<YString> entered =
        RunEditTextDialog(FormatText(TranslateText(pattern), oldName), oldName, &owner);
    const YString name = TrimmedCopy(entered.value_or(YString()));
    // After Cancel the name is empty, so the test ends before it reads a value that is not there.
    if (!watch || name.IsEmpty() || *entered == oldName) {
        return std::nullopt;
    }
    return name;
}

bool AskToDelete(YControl& owner, const char* pattern, const YString& name)
{
    const YControlWatch watch(&owner);
    // The watch is tested after the answer, since the owner may go while the question is open.
    return AskYesNoQuestion(FormatText(TranslateText(pattern), name), &owner, YDefaultAnswer::No) && watch;
}

// Shows what it throws. After true the owner is still there.
template <typename Operation> bool Attempt(YControl& owner, const Operation& operation)
{
    YString failure;
    try {
        operation();
        return true;
    } catch (const YException& thrown) {
        failure = thrown.GetMessage();
    }
    // Shown outside the handler, when the exception is done with. Events run during the message,
    // so after false a caller needs its own watch before it touches the owner.
    ShowErrorMessage(failure, &owner);
    return false;
}

// With the message of the operation itself. No new name has been asked for yet.
[[noreturn]] void Refuse(const char* pattern, const YString& path)
{
    SetLastError(ERROR_ACCESS_DENIED);
    // The dots take the place of the new name in the pattern for renaming; the one for removing
    // has no {1}.
    throw SystemError(pattern, ToMachinePath(path), "...");
}

// There is no bin, and the system would let all of these go.
void RefuseIfVital(const char* pattern, const YString& folder)
{
    // Kept in a variable because the pointers taken from it below must outlive this statement.
    const YCharBuffer path = folder.ToWideChars();
    const auto holds = [&](YSystemFolder place) {
        // A folder above the place counts too, as it would take the place along.
        return Machine::IsOrHolds(path.GetWideChars(), GetSystemFolder(place).ToWideChars().GetWideChars());
    };
    if (Machine::IsMountPoint(path.GetWideChars()) || holds(YSystemFolder::Documents)
        || holds(YSystemFolder::Desktop)) { // home holds the documents
        Refuse(pattern, folder);
    }
}

YString JoinTypedName(const YString& folder, const YString& name)
{
    const YString path = FromMachinePath(name);
    // A typed path with a drive stands for itself, anything else starts at the folder: in "C:/a",
    // "b/c" gives "C:/a/b/c" and "D:/b" stays "D:/b".
    return SimplifyPath(HasDrive(path) ? path : folder + "/" + path);
}

YDirectoryTreeDynamic* FindFolderRow(YDirectoryTreeControl& tree, const YString& path)
{
    // A path outside the tree's root has no row. A row that is found counts only if its own path
    // is exactly the one asked for.
    const std::optional<YString> relative = FindPathBelow(tree.GetRootPath(), path);
    YDirectoryTreeDynamic* node = relative ? tree.FindItemByPath(*relative) : nullptr;
    return node && node->GetPath() == path ? node : nullptr;
}

// Empty for the root row, which the tree selects by itself.
YString GetChosenFolder(const YDirectoryTreeControl& tree)
{
    return tree.GetSelectedRelativePath().IsEmpty() ? YString() : tree.GetSelectedPath();
}

void ListAnew(YDirectoryTreeControl& tree, const YString& folder)
{
    if (YDirectoryTreeDynamic* node = FindFolderRow(tree, folder)) {
        tree.UnloadChildren(*node);
    }
    // Posted even if no row was found and the selection is the same, because what the folder holds
    // may have changed.
    tree.OnSelect.Post({&tree});
}

void SelectFolder(YDirectoryTreeControl& tree, const YString& folder)
{
    if (const std::optional<YString> relative = FindPathBelow(tree.GetRootPath(), folder)) {
        tree.SelectPath(*relative);
    }
}

YFileListBoxItem* FindFileRow(const YFileListBox& list, const YString& path)
{
    YFileListBoxItem* item = list.GetItem(list.FindItemByName(GetFileName(path)));
    // The list may show another folder by now, with a file of the same name; comparing the whole
    // path keeps that row from being taken.
    return item && JoinPath(list.GetPath(), item->name) == path ? item : nullptr;
}

} // namespace

void ReportInaccessibleFolder(YControl* owner)
{
    ShowErrorMessage(TranslateText("Sorry, this directory is not accessible."), owner);
}

// ---- Under the tree

void YDirectoryTreeControl::AddButtons()
{
    using Tree = YDirectoryTreeControl;
    YLayout& commands = AddButtonRow(*this);
    AddButton<&Tree::OnCreateClick>(commands, "create", "Create", this);
    AddButton<&Tree::OnRenameClick>(commands, "rename", "Rename", this);
    AddButton<&Tree::OnDeleteClick>(commands, "delete", "Delete", this);
    // Tested once, when the buttons are made. A tree that starts at a narrower root gets no
    // buttons that lead out of it.
    if (GetRootPath() != kMachineRoot) {
        return;
    }
    YLayout& places = AddButtonRow(*this);
    AddButton<&Tree::OnRootClick>(places, "0", "Root", this);
    AddButton<&Tree::OnFolderButtonClick<YSystemFolder::Documents>>(places, "1", "Documents", this);
    AddButton<&Tree::OnFolderButtonClick<YSystemFolder::UserHome>>(places, "2", "Home", this);
    AddButton<&Tree::OnFolderButtonClick<YSystemFolder::Desktop>>(places, "3", "Desktop", this);
}

void YDirectoryTreeControl::OnCreateClick()
{
    const YString folder = GetSelectedPath();
    const std::optional<YString> folderName = AskForName(*this, "Enter new directory name");
    if (!folderName) {
        return;
    }
    const YString path = JoinTypedName(folder, *folderName);
    const YControlWatch self(this);
    // The result is not used: the folder is listed anew after a failure too, and whether the path
    // exists decides what gets selected.
    Attempt(*this, [&] { CreatePath(path); });
    if (self) {
        ListAnew(*this, folder);
        SelectFolder(*this, DirectoryExists(path) ? path : folder);
    }
}

void YDirectoryTreeControl::OnRenameClick()
{
    const YString path = GetChosenFolder(*this);
    // Vital folders are refused here, before the user has typed a name in vain.
    if (path.IsEmpty() || !Attempt(*this, [&] { RefuseIfVital(kCannotRename, path); })) {
        return;
    }
    const std::optional<YString> newName =
        AskForName(*this, "Rename directory \"{0}\" to", GetFileName(path));
    if (!newName) {
        return;
    }
    const YString folder = GetDirectoryPart(path);
    const YString newPath = JoinTypedName(folder, *newName);
    if (!Attempt(*this, [&] { RenameFile(path, newPath); })) {
        return;
    }

    const YWindowLock lock(*this);
    // The tree still knows the folder by its old path, so that one is looked for. If the parent
    // stays the same, changing the row's name is enough and the rows below it remain.
    if (YDirectoryTreeDynamic* node = FindFolderRow(*this, path);
        node && GetDirectoryPart(newPath) == folder) {
        node->name = GetFileName(newPath);
        InvalidateItem(node);
        OnSelect.Post({this});
    } else { // a name with separators has moved it
        ListAnew(*this, folder);
        SelectFolder(*this, newPath);
    }
}

void YDirectoryTreeControl::OnDeleteClick()
{
    const YString path = GetChosenFolder(*this);
    // The order counts: without a chosen folder nothing happens, a vital one is refused, and only
    // then comes the question.
    if (path.IsEmpty() || !Attempt(*this, [&] { RefuseIfVital(kCannotRemove, path); })
        || !AskToDelete(*this, "Are you sure you want to delete directory \"{0}\" and all subdirectories?",
            GetFileName(path))) {
        return;
    }
    const YControlWatch self(this);
    // Entries are deleted one by one, so a failure can leave a part of them. In that case the
    // folder is listed anew to show what remains.
    if (Attempt(*this, [&] { WalkDirectory(path, DeleteWalkEntry); })) {
        // The row may have gone during the question, while the folder itself was still to be
        // deleted.
        if (YDirectoryTreeDynamic* node = FindFolderRow(*this, path)) {
            RemoveItem(*node);
        }
        OnSelect.Post({this});
    } else if (self) {
        ListAnew(*this, path);
    }
}

void YDirectoryTreeControl::OnRootClick() { SetRootPath({}, YNotify::Yes); }

template <YSystemFolder place> void YDirectoryTreeControl::OnFolderButtonClick()
{
    YString folder;
    // Looking up the place can throw as well, and then the tree keeps its root.
    if (!Attempt(*this, [&] { folder = SimplifyPath(GetSystemFolder(place)); })) {
        return;
    }
    // Tested before the root changes, so an unreadable folder does not replace a tree that works.
    if (IsReadableDirectory(folder)) {
        SetRootPath(folder, YNotify::Yes);
    } else {
        ReportInaccessibleFolder(this);
    }
}

// ---- Under the list

void YFileListBox::AddButtons()
{
    const YWindowLock lock(*this);
    YLayout& commands = AddButtonRow(*this);
    AddButton<&YFileListBox::OnRenameClick>(commands, "rename", "Rename", this);
    AddButton<&YFileListBox::OnDeleteClick>(commands, "delete", "Delete", this);
}

void YFileListBox::OnRenameClick()
{
    const YString filePath = GetSelectedFilePath();
    if (filePath.IsEmpty()) {
        return;
    }
    // Copied, since the list may have moved to another folder when the name has been entered.
    const YString folder = path;
    // With a single extension in the filters the user types the name without it, and it is added
    // again below: "notes" becomes "notes.txt" where that one is txt.
    const std::optional<YString> hiddenExtension = filters ? FindLoneExtension(*filters) : std::nullopt;
    const std::optional<YString> typed = AskForName(*this, "Rename file \"{0}\" to", GetCurrentItem()->text);
    if (!typed) {
        return;
    }
    const YString newPath =
        JoinTypedName(folder, hiddenExtension ? AddExtension(*typed, *hiddenExtension) : *typed);
    if (!Attempt(*this, [&] { RenameFile(filePath, newPath); })) {
        return;
    }

    const YWindowLock lock(*this);
    YFileListBoxItem* item = FindFileRow(*this, filePath);
    // A file that stays in its folder keeps its row. The shown text is made from the new name, so
    // the name is set first; selecting comes last, as sorting can move the row.
    if (item && GetDirectoryPart(newPath) == folder) {
        item->name = GetFileName(newPath);
        item->text = GetItemDisplayName(*item);
        SortItems();
        Actualise();
        SelectFile(item->name);
    } else { // a name with separators has moved it
        RemoveItem(item);
    }
}

void YFileListBox::OnDeleteClick()
{
    const YString filePath = GetSelectedFilePath();
    // Each step depends on the one before: no selection asks nothing, and a No or a failed
    // deletion leaves the row in place.
    if (!filePath.IsEmpty()
        && AskToDelete(*this, "Are you sure you want to delete file \"{0}\"?", GetCurrentItem()->text)
        && Attempt(*this, [&] { DeleteFile(filePath); })) {
        RemoveItem(FindFileRow(*this, filePath));
    }
}
