/*
 * Runs the file dialog against a real folder tree in a scratch directory, which the dialog sees as
 * drive C:. Start makes a dialog and runs it modally without blocking the test, which then types,
 * clicks and reads back what is shown. Two strings carry most checks: Shown gives the path line
 * and the listed files, and TakeChanges gives what has gone from or come to the disk since the
 * last snapshot. Messages are read from the top window and answered with the default button, so a
 * "Yes" has to be clicked on purpose. The dialog stores its state under the user's home, which
 * lets later dialogs in a test begin where earlier ones ended.
 */
#include "gui/dialogs/YFileDialog.h"

#include "gui/dialogs/Messages.h"
#include "gui/lists/YMenu.h"
#include "gui/trees/YDirectoryTreeControl.h"
#include "gui/trees/YFileListBox.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"

#include <fstream>
#include <random>
#include <set>

#include <linux/capability.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;
using enum YFileDialogMode;

constexpr const char* kNoFile = "You have to select a file.";
constexpr const char* kNoAccess = "Sorry, this directory is not accessible.";

// The calling thread obeys the permissions of files from now on, also as the superuser.
void ObeyPermissions()
{
    // Process id 0 means the calling thread. Version 3 of the interface passes 64 bits of
    // capabilities as two structures, hence the array of two.
    __user_cap_header_struct header{_LINUX_CAPABILITY_VERSION_3, 0};
    __user_cap_data_struct rights[2]{};
    syscall(SYS_capget, &header, rights);
    // The first 32 capabilities include those that override file permissions. Only the effective
    // set is cleared, and only for this thread, so the test hands the function to desktop.Run,
    // where the dialog's code works.
    rights[0].effective = 0;
    syscall(SYS_capset, &header, rights);
}

class FileDialog : public testing::Test {
protected:
    using Disk = std::map<std::string, std::string>;

    FileDialog()
    {
        // The names cover the awkward cases: pairs that differ only in case, a folder that starts
        // with two dots, a backslash within a name and a byte that is not valid UTF-8.
        Make({"home/user/Desktop/", "home/user/Documents/Songs/tune.wav", "Outside/kept.wav",
            "Music/.hidden/", "Music/A/upper.wav", "Music/a/lower.wav", "Music/a/..data/.x",
            "Music/back\\slash/no\xFF utf8.wav", "Music/Take.WAV", "Music/take.wav", "Music/notes.txt"});
        // The links lead out of Music to Outside/kept.wav. A deletion that followed one would show
        // up as the loss of that file.
        fs::create_directory_symlink(top / "Outside", top / "Music/link");
        fs::create_directory_symlink(top / "Outside", top / "Music/a/inner");
        fs::create_symlink(top / "Outside/kept.wav", top / "Music/a/linked.wav");
        // Make took its snapshot before the links existed, so a new one is needed or they would be
        // reported as changes.
        before = ReadDisk();
    }

    // ---- The disk. A path that ends with a slash is a folder.

    void Make(std::initializer_list<std::string> paths)
    {
        for (const std::string& path : paths) {
            // For a path with a slash at its end, parent_path is the folder itself, so
            // "Music/.hidden/" creates both levels. Opening a stream on such a path then fails and
            // writes nothing.
            fs::create_directories((top / path).parent_path());
            // A file contains the path it was made under, so it can be recognised after a rename.
            std::ofstream(top / path) << path;
        }
        // What a test makes itself counts as known and doesn't appear in the next TakeChanges.
        before = ReadDisk();
    }
    Disk ReadDisk() const
    {
        Disk disk;
        // The iterator lists links to folders but doesn't enter them, so Outside is read once,
        // under its own path.
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(top)) {
            const std::string path = entry.path().lexically_relative(top).string();
            if (!path.starts_with("home/user/.local")) { // the states of windows
                std::string& content = disk[path];
                // is_regular_file follows links, so links are ruled out first. They and the
                // folders stay in the map with empty content.
                if (!entry.is_symlink() && entry.is_regular_file()) {
                    std::getline(std::ifstream(entry.path()), content);
                }
            }
        }
        return disk;
    }
    // What has gone and what has come since the last call.
    std::string TakeChanges()
    {
        // The new snapshot is read before the exchange, so from here on "before" is the present
        // state. Losses come first, then gains, both in path order: a rename gives
        // "-Music/take.wav +Music/Alto.wav". A file with new content appears in both.
        const Disk old = std::exchange(before, ReadDisk());
        std::string changes;
        const auto note = [&](const char* sign, const Disk& of, const Disk& other) {
            for (const auto& [path, content] : of) {
                if (!other.contains(path) || other.at(path) != content) {
                    changes += (changes.empty() ? "" : " ") + (sign + path);
                }
            }
        };
        note("-", old, before);
        note("+", before, old);
        return changes;
    }

    // ---- The dialog

    void MakeDialog(YFileDialogMode mode, const YString& rootPath = {}, YFileSelectorOptions options = {})
    {
        // Showing is left to RunDialog, so a test can still adjust the dialog in between. The
        // three pointers move on to the new dialog with each call.
        dialog = &desktop.Make<YFileDialog>("Files", mode, "Choose", filters, rootPath, options);
        tree = &desktop.Find<YDirectoryTreeControl>("DirectoryTree", dialog);
        list = &desktop.Find<YFileListBox>("FileList", dialog);
    }
    void RunDialog()
    {
        result = desktop.Begin([&] { return dialog->ShowModal(&editor); });
    }
    void Start(YFileDialogMode mode, const YString& rootPath = {})
    {
        MakeDialog(mode, rootPath);
        RunDialog();
    }
    void StartIn(const YString& folder, YFileDialogMode mode = Open)
    {
        Start(mode);
        GoTo(folder);
    }
    void Fill(const char* field, const YString& text)
    {
        desktop.Click(field);
        // Selecting and deleting first makes an empty text work too: the field is then really
        // empty instead of keeping its old content.
        desktop.Run([&] { desktop.Find<YEdit>(field).SelectAll(); });
        desktop.PressKey(YKeyCode::Delete);
        desktop.Type(text);
    }
    void GoTo(const YString& path)
    {
        Fill("path", path);
        desktop.PressKey(YKeyCode::Enter);
    }
    YTarget FileRow(int32_t index)
    {
        const YRect row = desktop.Run([&] { return list->GetItemRect(index); });
        // The point near the right end of the row keeps clear of what stands at its left, such as
        // the expander in the tree.
        return {*list, YPoint{row.right - 5, row.top + 5}};
    }
    YTarget FolderRow(const YString& path)
    {
        const YRect row = desktop.Run([&] { return tree->GetItemRect(tree->FindItemByPath(path)); });
        return {*tree, YPoint{row.right - 5, row.top + 5}};
    }
    void Press(const char* button, const YControl* under)
    {
        // Tree and list both have buttons called "delete" and "rename", so the search is confined
        // to one of them.
        desktop.Click(desktop.Find<YButton>(button, under));
    }
    void EnterName(const YString& name)
    {
        Fill("Editor", name);
        desktop.PressKey(YKeyCode::Enter);
    }

    // The text of the window above the dialog, up to the system's reason.
    std::string Message()
    {
        YControl& window = desktop.GetTopWindow();
        // With the dialog or its owner on top there is no message, and the result is empty.
        if (&window == dialog || &window == &editor) {
            return "";
        }
        const std::string text =
            ToStd(desktop.Find<YControlContent>("Info", &window).GetContent()->GetText());
        // A text that ends with a line break carries the system's reason, which differs between
        // machines. It is cut after the last quote and full stop: what remains is, for example,
        // Could not delete file "/Music/take.wav".
        return text.substr(0, text.ends_with('\n') ? text.rfind("\". ") + 2 : text.npos);
    }
    // With the default answer.
    std::string TakeMessage()
    {
        const std::string text = Message();
        // Without a message the key must not be sent, as it would reach the dialog itself and
        // could accept it.
        if (!text.empty()) {
            desktop.PressKey(YKeyCode::Enter);
        }
        return text;
    }

    // The path line, and the files of the folder, with * before the current one.
    std::string Shown()
    {
        // Each use also checks that the list and the tree agree on the folder.
        EXPECT_EQ(list->GetPath(), tree->GetSelectedPath());
        std::string text = ToStd(desktop.Find<YEdit>("path", dialog).GetText()) + ":";
        for (const YFileListBoxItem* item : list->GetItems()) {
            text += (item == list->GetCurrentItem() ? " *" : " ") + ToStd(item->text);
        }
        return text;
    }
    std::string Accepted()
    {
        // The answer is asked for only once it is given, so an open dialog yields an empty text,
        // just as a cancelled one does.
        return result.IsGiven() && result.Get() == YModalValue::OK ? ToStd(dialog->GetFilePath()) : "";
    }

    ScratchFolder scratch;
    const fs::path top = scratch.path;
    Disk before;
    YArray<FileTypeFilter> filters = CreateFileFilters("Sounds", "wav");
    YAnswer<YModalValue> result;
    // Destruction runs in reverse, so the desktop and its windows go before the result, the
    // filters and the folder on disk.
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YWindow& editor = desktop.Show<YWindow>();
    YFileDialog* dialog = nullptr;
    YDirectoryTreeControl* tree = nullptr;
    YFileListBox* list = nullptr;
};

// ---- Choosing

TEST_F(FileDialog, OpensTheClickedFileIfItIsStillThere)
{
    Start(Open);
    desktop.Click("ok");
    EXPECT_EQ(TakeMessage(), kNoFile);
    desktop.Click(FolderRow("Music"));
    EXPECT_EQ(Shown(), "/Music: *Take take");

    // The list still has the row of the removed file, so the double click meets a name that no
    // longer exists. The dialog must stay open for the second choice.
    fs::remove(top / "Music/Take.WAV");
    desktop.DoubleClick(FileRow(0));
    EXPECT_EQ(TakeMessage(), kNoFile);
    desktop.PressKey(YKeyCode::Down);
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Accepted(), "C:/Music/take.wav");
}

TEST_F(FileDialog, CompletesATypedNameAndCreatesNothing)
{
    const struct {
        const char *extensions, *folder, *typed, *accepted;
        // Set where the typed text names an existing folder: "ok" then goes there, without a
        // message and without ending the dialog.
        const char* opened = nullptr; // in place of a name
    } cases[] = {
        {"wav", "/Music", "song", "C:/Music/song.wav"},
        {"wav", "/Music", "song.wav", "C:/Music/song.wav.wav"},
        {"wav;mp3", "/Music", "a/song", "C:/Music/a/song"},
        {"wav", "", "C:/Music/song", "C:/Music/song.wav"},
        {"wav", "/Music", "/Outside/song", "C:/Outside/song.wav"},
        {"wav", "/Music", "/Outside", "", "/Outside"},
        {"wav", "/", "song", "C:/song.wav"},
        {"wav", "/Music", "", ""},
        {"wav", "/Music", "a/", "", "/Music/a"},
        {"", "/Music", "a", "", "/Music/a"},
    };
    for (const auto& [extensions, folder, typed, accepted, opened] : cases) {
        filters = CreateFileFilters("Sounds", extensions);
        StartIn(folder, Save);
        Fill("filename", typed);
        desktop.FocusOtherProgram();
        desktop.Click("ok");
        EXPECT_EQ(Accepted(), accepted) << typed;
        if (!result.IsGiven()) {
            EXPECT_EQ(TakeMessage(), opened ? "" : kNoFile) << typed;
            EXPECT_EQ(desktop.Find<YEdit>("path", dialog).GetText(), opened ? opened : folder);
            desktop.Click("cancel");
            EXPECT_EQ(result.Get(), YModalValue::Cancel);
        }
    }
    EXPECT_EQ(TakeChanges(), "");
}

TEST_F(FileDialog, RewritesOnlyThePickedFileAndOnlyAfterYes)
{
    StartIn("/Music", Save);
    // A double click on an existing file leads to the question, and neither its default answer nor
    // closing it counts as a yes.
    desktop.DoubleClick(FileRow(0));
    EXPECT_EQ(TakeMessage(), "Are you sure you want to rewrite file \"/Music/Take.WAV\"?");
    desktop.Click("ok");
    desktop.RequestClose(desktop.GetTopWindow());
    EXPECT_FALSE(result.IsGiven());
    EXPECT_EQ(desktop.Find<YEdit>("filename").GetText(), "Take");

    GoTo("/Outside");
    // Going to another folder drops the pick but keeps the name, which is completed with the
    // filter's .wav instead of the .WAV of the picked file.
    EXPECT_EQ(dialog->GetFilePath(), "C:/Outside/Take.wav") << "nothing was picked here";
    desktop.Click(FileRow(0));
    desktop.Click("ok");
    desktop.Click("Yes");
    EXPECT_EQ(Accepted(), "C:/Outside/kept.wav");
    // Even after the yes the dialog just returns the path; writing is left to the caller.
    EXPECT_EQ(TakeChanges(), "");
}

TEST_F(FileDialog, TypingReplacesTheNameOfTheLastTime)
{
    StartIn("/Music", Save);
    desktop.Click(FileRow(1));
    desktop.Click("cancel");
    Start(Save);
    // The name from last time is in the field when the dialog opens. If it weren't selected, the
    // result would contain "take" as well as "Lead".
    desktop.Type("Lead");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(Accepted(), "C:/Music/Lead.wav");
}

TEST_F(FileDialog, TheFilterMenuChangesListAndExtension)
{
    filters.Add(CreateFileFilters("<Texts>", "txt")[0]);
    filters.Add({"All", {}});
    StartIn("/Music", Save);
    desktop.Click(FileRow(1));
    // The menu opens at its first entry, so "downs" equals the index in filters: 1 is the texts
    // and 2 is everything, also when another filter is the current one.
    const auto choose = [&](int downs, YKeyCode end) {
        desktop.Click("filter");
        for (int i = 0; i < downs; ++i) {
            desktop.PressKey(YKeyCode::Down);
        }
        desktop.PressKey(end);
    };
    choose(1, YKeyCode::Escape);
    EXPECT_EQ(Shown(), "/Music: Take *take");
    choose(2, YKeyCode::Enter);
    // Without extensions in the filter the full names are listed, and the current file stays
    // current.
    EXPECT_EQ(Shown(), "/Music: notes.txt Take.WAV *take.wav");
    choose(1, YKeyCode::Enter);
    EXPECT_EQ(dialog->GetFilePath(), "C:/Music/take.txt");
    desktop.Click("cancel");

    Start(Save);
    EXPECT_TRUE(desktop.IsShown("<Texts> (txt)"));
    choose(2, YKeyCode::Enter);
    desktop.Click("cancel");
    // The last dialog stored this filter. The next one can't find it and falls back to the first.
    filters.RemoveAt(2);
    Start(Save);
    EXPECT_TRUE(desktop.IsShown("Sounds (wav)")) << "the stored filter is gone";
}

// ---- Finding the way

TEST_F(FileDialog, GoesToTheTypedFolderOrTellsWhyNot)
{
    StartIn("/Music/A");
    // The new folder differs from "link" in case only and is unknown to the tree, so the dialog
    // has to look at the disk and take the exact name.
    Make({"Music/LINK/"}); // behind the tree's back
    const struct {
        const char *button, *typed, *shown;
    } cases[] = {
        {nullptr, "/Music/LINK", "/Music/LINK:"},
        {nullptr, "c:\\Music\\A\\..\\.\\\\a\\", "/Music/a: *linked lower"},
        {nullptr, "/../Music/link/../A", "/Music/A: *upper"},
        {nullptr, "/Music/missing", nullptr},
        {nullptr, "/Music/take.wav", nullptr},
        {nullptr, "Music", "/Music: *Take take"},
        {"Documents", "Songs", "/home/user/Documents/Songs: *tune"},
        {"Home", "Desktop", "/home/user/Desktop:"},
        {"Desktop", "../../../Outside", "/Outside: *kept"},
        {"Home", "/home/user/Desktop", "/home/user/Desktop:"},
    };
    for (const auto& [button, typed, shown] : cases) {
        if (button) {
            desktop.Click(button);
        }
        const YString folder = tree->GetSelectedPath();
        GoTo(typed);
        EXPECT_EQ(TakeMessage(), shown ? "" : kNoAccess) << typed;
        if (shown) {
            EXPECT_EQ(Shown(), shown);
        } else {
            EXPECT_EQ(tree->GetSelectedPath(), folder);
        }
    }
    EXPECT_EQ(dialog->GetRootPath(), "C:");

    desktop.DoubleClick(FolderRow("home/user"));
    EXPECT_EQ(Shown(), "/home/user:");
    GoTo("/Music/a");
    // The click closes Music while its subfolder is selected. The selection can't stay on a hidden
    // row and moves up to the closed folder.
    const YRect expander = desktop.Run([&] {
        const YTreeNode* music = tree->FindItemByPath("Music");
        return tree->GetExpanderColumn(*music, tree->GetItemRect(music));
    });
    desktop.Click({*tree, YPoint{expander.left + 7, expander.top + 9}});
    EXPECT_EQ(Shown(), "/Music: *Take take") << "the folder has closed over the selection";
}

TEST_F(FileDialog, ARootPathIsMadeAndNeverLeft)
{
    Start(Open, "C:\\Music\\New\\Root\\");
    EXPECT_EQ(TakeChanges(), "+Music/New +Music/New/Root");
    EXPECT_FALSE(desktop.IsShown("Home"));
    desktop.Click("cancel");

    Start(Open, "C:/Music");
    EXPECT_EQ(Shown(), ": *Take take");
    // With a root path, typed paths start at that root and are shown relative to it, so "/A" below
    // means C:/Music/A. The last of these goes down one level and up two, which ends outside as
    // well.
    for (const char* outside : {"../Outside", "/Outside", "C:/Outside", "a/../.."}) {
        GoTo(outside);
        EXPECT_EQ(TakeMessage(), kNoAccess) << outside;
    }
    GoTo("/A");
    desktop.Click("cancel");
    Start(Open, "C:/Music");
    EXPECT_EQ(Shown(), "A: *upper");
}

TEST_F(FileDialog, StartsInTheUsersDocumentsOrElseAtHome)
{
    for (const char* expected : {"/home/user/Documents:", "/home/user:"}) {
        Start(Save);
        EXPECT_EQ(Shown(), expected);
        // An empty rectangle would mean that the selected row is not in view.
        EXPECT_FALSE(desktop.Run([&] { return tree->GetItemRect(tree->GetSelectedItem()).IsEmpty(); }));
        desktop.Click("cancel");
        fs::remove_all(top / "home/user/Documents");
        // Otherwise the second round would open from the stored state and not from the default
        // place.
        fs::remove_all(top / "home/user/.local"); // what the dialog remembers
    }
}

TEST_F(FileDialog, ReopensWhereItWas)
{
    Make({"home/user/Documents/Songs/waltz.WAV"});
    for (char letter = 'a'; letter <= 'z'; ++letter) {
        Make({std::string("home/") + letter + "/"}); // more than the tree has rows for
    }
    for (const YFileDialogMode mode : {Open, Save}) {
        Start(mode);
        desktop.Click("Documents");
        desktop.Click(FolderRow("Songs"));
        desktop.Click(FileRow(1));
        desktop.Click("cancel");

        Start(mode);
        EXPECT_EQ(Shown(), "/home/user/Documents/Songs: tune *waltz");
        EXPECT_EQ(dialog->GetFileName(), "waltz.WAV");
        // Opening starts in the list, saving in the name field, where typing can begin at once.
        EXPECT_EQ(dialog->GetFocusedControl()->GetName(), mode == Open ? "FileList" : "filename");
        EXPECT_FALSE(desktop.Run([&] { return tree->GetItemRect(tree->GetSelectedItem()).IsEmpty(); }));
        desktop.Click("cancel");
    }

    MakeDialog(Save);
    // The folder is set before the dialog is shown, and the stored one must not replace it. The
    // stored name is still used: "waltz" gets .wav, as no file is picked here.
    desktop.Run([&] { dialog->GoToPath("/Outside", YStoredChoice::Ignored); });
    RunDialog();
    EXPECT_EQ(dialog->GetFilePath(), "C:/Outside/waltz.wav");
    // Two dots at the start of a longer name don't mean the parent folder.
    GoTo("/Music/a/..data");
    desktop.Click("cancel");

    fs::remove_all(top / "Music/a");
    Start(Open);
    EXPECT_TRUE(dialog->IsWindowVisible());
    // The remembered folder is gone, so the dialog tells so and settles for the nearest parent
    // that is left.
    EXPECT_EQ(TakeMessage(), kNoAccess);
    EXPECT_EQ(Shown(), "/Music: *Take take");
}

TEST_F(FileDialog, ProtectedFoldersGiveMessages)
{
    Make({"Music/A/Z/locked.wav"});
    desktop.Run(ObeyPermissions);
    // The three kinds are: no access at all, a folder that can be passed through but not listed,
    // and one that can be listed but not changed.
    const std::pair<const char*, fs::perms> protections[] = {
        {"Outside", fs::perms::none},
        {"home", fs::perms::owner_exec},
        {"Music/A/Z", fs::perms::owner_exec | fs::perms::owner_read},
    };
    for (const auto& [folder, left] : protections) {
        fs::permissions(top / folder, left);
    }
    StartIn("/Outside");
    EXPECT_EQ(TakeMessage(), kNoAccess);
    GoTo("/home/user/Documents/Songs");
    EXPECT_EQ(Shown(), "/home/user/Documents/Songs: *tune");

    GoTo("/Music/A/Z");
    Press("create", tree);
    EnterName("New");
    EXPECT_EQ(TakeMessage(), "Could not create path \"/Music/A/Z/New\".");
    Press("delete", list);
    desktop.Click("Yes");
    EXPECT_EQ(TakeMessage(), "Could not delete file \"/Music/A/Z/locked.wav\".");
    EXPECT_EQ(Shown(), "/Music/A/Z: *locked");

    GoTo("/Music/A");
    Press("delete", tree);
    desktop.Click("Yes");
    EXPECT_EQ(TakeMessage(), "Could not delete file \"/Music/A/Z/locked.wav\".");
    // The deletion had removed upper.wav before it met the protected subfolder, so the list has to
    // be read again after a failure too.
    EXPECT_EQ(Shown(), "/Music/A:") << "what went before the failure is no longer listed";

    // The rights come back before the disk is read, since the iterator throws on a folder it may
    // not open.
    for (const auto& [folder, left] : protections) {
        fs::permissions(top / folder, fs::perms::owner_all);
    }
    EXPECT_EQ(TakeChanges(), "-Music/A/upper.wav");
}

// ---- Changing the disk

TEST_F(FileDialog, CreatesAndRenamesFolders)
{
    Start(Open);
    Press("Root", tree);
    Press("create", tree);
    EnterName("First");
    EXPECT_EQ(TakeChanges(), "+First");
    EXPECT_EQ(Shown(), "/First:");

    GoTo("/Music");
    Press("create", tree);
    // Spaces around the name are cut and the backslash separates folders, so one entry creates two
    // levels.
    EnterName("  New\\Deep ");
    EXPECT_EQ(TakeChanges(), "+Music/New +Music/New/Deep");
    EXPECT_EQ(Shown(), "/Music/New/Deep:");
    Press("rename", tree);
    // A leading slash counts from the root, so renaming also moves: Deep leaves New, which stays
    // behind empty.
    EnterName("/Music/Moved");
    EXPECT_EQ(TakeChanges(), "-Music/New/Deep +Music/Moved");
    EXPECT_EQ(Shown(), "/Music/Moved:");

    GoTo("/Music/A");
    Press("rename", tree);
    EXPECT_EQ(Message(), "Rename directory \"A\" to");
    EnterName("Moved");
    EXPECT_EQ(TakeMessage(), "Could not rename file \"/Music/A\" to \"/Music/Moved\".");
    Press("rename", tree);
    EnterName("B");
    EXPECT_EQ(TakeChanges(), "-Music/A -Music/A/upper.wav +Music/B +Music/B/upper.wav");
    EXPECT_EQ(Shown(), "/Music/B: *upper");
}

TEST_F(FileDialog, RenamesTheShownFileAndReplacesNone)
{
    StartIn("/Music");
    desktop.Click(FileRow(1));
    Press("rename", list);
    // A blank name changes nothing and gives no message, as if the question had been cancelled.
    EnterName(" ");
    Press("rename", list);
    desktop.Type("Other");
    desktop.PressKey(YKeyCode::Escape);
    EXPECT_EQ(TakeChanges(), "");

    Press("rename", list);
    EXPECT_EQ(Message(), "Rename file \"take\" to");
    EnterName("Alto ");
    EXPECT_EQ(TakeChanges(), "-Music/take.wav +Music/Alto.wav");
    EXPECT_EQ(Shown(), "/Music: *Alto Take");

    desktop.Click(FileRow(1));
    Press("rename", list);
    EnterName("Alto");
    // The typed name is completed to Alto.wav, which exists, and a rename must not replace it.
    EXPECT_EQ(TakeMessage(), "Could not rename file \"/Music/Take.WAV\" to \"/Music/Alto.wav\".");
    Press("rename", list);
    EnterName("A/Take");
    EXPECT_EQ(TakeChanges(), "-Music/Take.WAV +Music/A/Take.wav");
    EXPECT_EQ(Shown(), "/Music: *Alto");
}

TEST_F(FileDialog, DeletesOnlyAfterYesAndFollowsNoLink)
{
    StartIn("/Music/a");
    for (const YControl* under : std::initializer_list<YControl*>{tree, list}) {
        // For both panes the question is answered once by its default and once by closing its
        // window. Neither may delete.
        Press("delete", under);
        EXPECT_NE(TakeMessage(), "");
        Press("delete", under);
        desktop.RequestClose(desktop.GetTopWindow());
    }
    EXPECT_EQ(TakeChanges(), "");

    const auto deleteUnder = [&](const YControl* under) {
        Press("delete", under);
        desktop.Click("Yes");
        return TakeChanges();
    };
    // Only the link goes. Had its target been deleted, "-Outside/kept.wav" would be in the text.
    EXPECT_EQ(deleteUnder(list), "-Music/a/linked.wav");
    EXPECT_EQ(Shown(), "/Music/a: *lower");
    EXPECT_EQ(
        deleteUnder(tree), "-Music/a -Music/a/..data -Music/a/..data/.x -Music/a/inner -Music/a/lower.wav");
    EXPECT_EQ(Shown(), "/Music/A: *upper");

    desktop.Click(FolderRow("Music/link"));
    EXPECT_EQ(deleteUnder(tree), "-Music/link");
    // With the link gone, the selection has moved on to the folder with the backslash. Its file is
    // deleted although its name is not valid UTF-8, so the exact bytes must be kept.
    EXPECT_EQ(deleteUnder(list), "-Music/back\\slash/no\xFF utf8.wav");
    Press("delete", list);
    Press("rename", list);
    EXPECT_EQ(Message(), "") << "there is no file";
    EXPECT_EQ(deleteUnder(tree), "-Music/back\\slash");
}

TEST_F(FileDialog, LeavesRootsMountsAndTheUsersPlacesAlone)
{
    fs::rename(top / "home", top / "Music/homes");
    // The target is relative and is resolved from the folder of the link. The user's home can now
    // be reached as /home/user, /Music/homes/user and /shortcut.
    fs::create_directory_symlink("Music/homes", top / "home");
    fs::create_directory_symlink("Music/homes/user", top / "shortcut");
    fs::remove_all(top / "home/user/.local");
    // This makes /Outside the root of a second drive as well as a folder of the first.
    Machine::AddDrive('E', (top / "Outside").string());
    TakeChanges();

    MakeDialog(Open);
    // The state would be written through the link to Music/homes/user/.local, which ReadDisk
    // doesn't leave out, and would count as a change.
    dialog->autoSaveState = false;
    RunDialog();
    for (const std::string folder :
        {"/Outside", "/home", "/Music", "/Music/homes/user", "/shortcut/Documents", "/home/user/Desktop"}) {
        GoTo(YString::CopyFromChars(folder.c_str()));
        Press("delete", tree);
        EXPECT_EQ(TakeMessage(), "Could not remove directory \"" + folder + "\".");
        Press("rename", tree);
        // The refusal comes before a new name is asked for, hence the dots as the target. If a
        // question appeared instead, the following steps would type into it, so the test stops
        // here.
        ASSERT_EQ(TakeMessage(), "Could not rename file \"" + folder + "\" to \"...\".");
    }
    Machine::RemoveDrive('E');
    GoTo("/shortcut");
    // The link may go although its target may not, as deleting it leaves the home folder in place.
    Press("delete", tree);
    desktop.Click("Yes");
    EXPECT_EQ(TakeChanges(), "-shortcut");
    desktop.Click("cancel");

    Start(Open, "C:/Outside");
    Press("delete", tree);
    Press("rename", tree);
    EXPECT_EQ(Message(), "");
}

TEST_F(FileDialog, ActsOnWhatItAskedAboutWhateverHappensMeanwhile)
{
    StartIn("/Music");
    desktop.Click(FileRow(1));
    Press("delete", list);
    // The click is made in code because the open question blocks the mouse. A second question
    // about the same file now lies on the first; the first yes deletes it, and the other finds
    // nothing left.
    desktop.Run([&] { desktop.Find<YButton>("delete", list).Click(); });
    desktop.Click("Yes");
    desktop.Click("Yes");
    EXPECT_EQ(TakeMessage(), "Could not delete file \"/Music/take.wav\".");
    EXPECT_EQ(TakeChanges(), "-Music/take.wav");
    EXPECT_EQ(Shown(), "/Music: *Take");

    // A file of the same name waits in the folder the dialog moves to, so deleting by the current
    // folder instead of the one in the question would hit the wrong file.
    Make({"Outside/Take.WAV"});
    Press("delete", list);
    desktop.Run([&] { dialog->GoToPath("/Outside"); });
    desktop.Click("Yes");
    EXPECT_EQ(TakeChanges(), "-Music/Take.WAV");
    EXPECT_EQ(Shown(), "/Outside: *kept Take");

    GoTo("/Music/A");
    Press("delete", tree);
    // Setting the root anew during the question must not matter, so the deletion can't rely on a
    // row it noted earlier.
    desktop.Run([&] { tree->SetRootPath({}, YNotify::Yes); });
    desktop.Click("Yes");
    EXPECT_EQ(TakeChanges(), "-Music/A -Music/A/upper.wav");
    EXPECT_TRUE(desktop.Run([&] { return tree->FindItemByPath("Music/a"); })) << "the row of its namesake";
}

TEST_F(FileDialog, AClosingEditorAnswersNo)
{
    StartIn("/Music/A");
    Press("rename", list);
    desktop.Type("Other");
    // Again clicked in code, to put the question about the folder on top of the open rename
    // window.
    desktop.Run([&] { desktop.Find<YButton>("delete", tree).Click(); });
    EXPECT_EQ(Message(), "Are you sure you want to delete directory \"A\" and all subdirectories?");
    // The dialog is deleted in the callback, after the nested windows have ended. The result must
    // remain readable without it.
    YGUIThread::CallToClose(nullptr, [&] { delete dialog; });
    EXPECT_EQ(result.Get(), YModalValue::Cancel);
    EXPECT_EQ(TakeChanges(), "");
}

TEST_F(FileDialog, RandomInputWithoutYesLosesNoFile)
{
    const auto contents = [&] {
        // Files are compared by content, which is the path they were made under. Moves and renames
        // leave the set unchanged, while a deleted or overwritten file would be missing.
        std::multiset<std::string> all;
        for (const auto& [path, content] : ReadDisk()) {
            if (!content.empty()) {
                all.insert(content);
            }
        }
        return all;
    };
    const auto atStart = contents();
    // The fixed seed gives the same steps in each run, so a failure can be repeated.
    std::mt19937 random(18);
    const auto anyOf = [&]<typename T>(
                           std::initializer_list<T> all) { return all.begin()[random() % all.size()]; };
    StartIn("/Music", Save);
    for (int step = 0; step < 60; ++step) {
        YControl* pane = anyOf({static_cast<YControl*>(tree), static_cast<YControl*>(list)});
        const YTarget row{
            *pane, YPoint{5 + static_cast<int32_t>(random() % 80), 5 + static_cast<int32_t>(random() % 200)}};
        switch (random() % 6) {
        case 0: desktop.Click(row); break;
        case 1: desktop.DoubleClick(row); break;
        case 2: Press(anyOf({"create", "Home", "Root"}), tree); break;
        case 3: desktop.Run([&] { dialog->GoToPath(anyOf({"/Music", "/Music/a", ".."})); }); break;
        // Two of the six numbers end here, and "rename" stands twice, so it is drawn twice as
        // often as "delete".
        default: Press(anyOf({"rename", "rename", "delete"}), pane);
        }
        if (desktop.IsShown("Editor")) {
            desktop.Type(anyOf({"a", "take", "..", "a/b", "../x"}));
        }
        // Enter also confirms a name typed just before, which may lead to a further message, so
        // this goes on until the dialog is on top again.
        while (!TakeMessage().empty()) { }
        // Called for its check that tree and list show the same folder.
        Shown();
    }
    EXPECT_EQ(contents(), atStart);
}

TEST_F(FileDialog, ASelectorWorksAloneAndWithoutItsTree)
{
    desktop.Show([](YWindow& window) {
        window.LoadFromXml(Parse(R"(<window><vertical><fileselector id="alone"/></vertical></window>)"));
    });
    auto& alone = desktop.Find<YFileSelector>("alone");
    desktop.Run([&] {
        // The case of the name doesn't matter here: it finds Take.WAV, the first of the two files
        // that fit.
        alone.GoToDirectory("Music", "TAKE.wav");
        YXMLItem state;
        alone.StoreState(state);
        // Going elsewhere first makes sure that it is LoadState that brings the folder and the
        // file back.
        alone.GoToDirectory("Outside");
        alone.LoadState(state);
    });
    EXPECT_EQ(alone.fileList->GetSelectedFilePath(), "C:/Music/Take.WAV");

    MakeDialog(Open, "C:/Outside", {.showTree = false});
    RunDialog();
    // The tree still exists, as Shown and MakeDialog expect, but it is not visible.
    EXPECT_FALSE(desktop.IsShown("Path") || tree->IsShown());
    desktop.DoubleClick(FileRow(0));
    EXPECT_EQ(Accepted(), "C:/Outside/kept.wav");
}

} // namespace
