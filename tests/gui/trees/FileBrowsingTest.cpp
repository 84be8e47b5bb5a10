/*
 * Runs a window with a folder tree and a file list over real folders on the disk. Selecting a
 * folder in the tree raises OnSelect, and the window's handler then reads that folder into the
 * list. The tests make files in a scratch folder, which the controls see as C:/Music, act through
 * the desktop driver and compare rows, paths and icons. The tree does not notice changes on the
 * disk by itself, so several tests change folders behind its back.
 */
#include "gui/trees/FileBrowsing.h"

#include "core/files/DirectorySearch.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/trees/YDirectoryTreeControl.h"
#include "gui/trees/YFileListBox.h"
#include "gui/window/YStyle.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"

#include <fstream>
#include <random>

#include <sys/inotify.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;

fs::path ToNative(const YString& path) { return Machine::NativePath(path.ToWideChars().GetWideChars()); }

// Tells whether anybody has opened a folder.
class FolderWatch {
public:
    // The watch sees only what happens after it is set, so it has to exist before the window is
    // shown.
    explicit FolderWatch(const fs::path& folder) { inotify_add_watch(handle, folder.c_str(), IN_OPEN); }
    ~FolderWatch() { close(handle); }

    bool WasRead()
    {
        char events[4096];
        // The handle does not block: without events, read fails at once instead of waiting.
        // Reading also takes the events out, so a second call asks about the time since the first.
        return read(handle, events, sizeof events) > 0;
    }

private:
    int handle = inotify_init1(IN_NONBLOCK);
};

class YBrowserWindow : public YWindow {
public:
    explicit YBrowserWindow(const YString& rootPath)
        : YWindow("Browser")
    {
        auto& row = AddLayout<YLayoutHorizontal>();
        tree = &row.Add<YDirectoryTreeControl>("tree", rootPath);
        list = &row.Add<YFileListBox>("list");
        tree->minClientSize = list->minClientSize = {160, 240};
        // The handler uses both controls, so it is connected after both exist.
        tree->OnSelect.AddHandler<&YBrowserWindow::ListSelectedFolder>(this);
    }

    YDirectoryTreeControl* tree;
    YFileListBox* list;
    int selections = 0;

private:
    void ListSelectedFolder()
    {
        ++selections;
        RunGuarded("List", [&] { list->ReadDirectory(tree->GetSelectedPath()); });
    }
};

class FileBrowsing : public testing::Test {
protected:
    // A path that ends with a slash is a folder.
    void Make(std::initializer_list<std::string> paths)
    {
        for (const std::string& path : paths) {
            fs::create_directories((music / path).parent_path());
            // For a path that ends with a slash, the line above has made the folder and this
            // stream fails to open without a word. A file gets its own path as its text, which is
            // therefore no valid picture.
            std::ofstream(music / path) << path;
        }
    }
    void Show(const YString& rootPath = "C:/Music")
    {
        window = &desktop.Show<YBrowserWindow>(rootPath);
        tree = window->tree;
        list = window->list;
        // Key presses go to the control with the focus, and the tests steer the tree with them.
        desktop.Run([&] { tree->SetFocus(); });
    }

    // Below the root, with * before the selected one and + behind those that can be opened.
    std::string TreeRows()
    {
        return desktop.Run([&] {
            std::string rows;
            // Index 0 is the root, so the rows start at 1, and the first index without a node ends
            // the loop. A selected root thus leaves no star in the string.
            for (int32_t i = 1; YTreeNode* node = tree->GetItemByIndex(i); ++i) {
                rows += (node == tree->GetSelectedItem() ? "*" : "") + ToStd(node->GetText())
                    + (!node->open && node->HasChildren() ? "+ " : " ");
            }
            return rows;
        });
    }
    static std::string Rows(const YFileListBox& of)
    {
        std::string rows;
        for (const YFileListBoxItem* item : of.GetItems()) {
            rows += ToStd(item->GetContent()->GetText()) + " ";
        }
        return rows;
    }
    void Select(const YString& path)
    {
        desktop.Run([&] { tree->SelectPath(path, YNotify::Yes); });
    }
    void WriteIcon(const std::string& folder, YSize size)
    {
        SavePicture(YBitmap(size, YBitmapMemory::Plain), music / folder / ".directoryicon");
    }

    ScratchFolder scratch;
    // Built from the scratch folder's path, so it has to stay below that member.
    const fs::path music = scratch.path / "Music";
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YBrowserWindow* window = nullptr;
    YDirectoryTreeControl* tree = nullptr;
    YFileListBox* list = nullptr;
};

TEST_F(FileBrowsing, EveryNameShowsAndLeadsToItsOwnFile)
{
    // The names stand in the order of the tree's rows, because each press of Down in the loop must
    // reach the next one. Two differ only in case, and the last has a byte that is not valid
    // UTF-8.
    const std::vector<std::string> names{"..data", ".x", "<b>", "A", "a", "back\\slash", "no\xFF utf8"};
    for (const std::string& name : names) {
        Make({name + "/" + name});
    }
    Show();
    for (const std::string& name : names) {
        desktop.PressKey(YKeyCode::Down);
        // Each folder holds one file of its own name, so a mix-up of two folders shows in the
        // path.
        ASSERT_EQ(list->GetItemCount(), 1) << name;
        EXPECT_EQ(ToNative(list->GetSelectedFilePath()), fs::weakly_canonical(music) / name / name);

        const YString relative = tree->GetSelectedRelativePath();
        // The path must lead back to the very same node, even where a name has a backslash in it.
        EXPECT_EQ(desktop.Run([&] { return tree->FindItemByPath(relative); }), tree->GetSelectedItem())
            << name;
    }

    Select("a");
    // Closing stores the selection, and the new window below finds it again, with a and A still
    // told apart.
    desktop.Run([&] {
        window->Close();
        delete window;
    });
    Show();
    EXPECT_EQ(tree->GetSelectedPath(), "C:/Music/a");
}

TEST_F(FileBrowsing, LinksDoNoHarm)
{
    Make({"Rock/"});
    // The link leads back to the folder above it, so the tree has no end and must be read step by
    // step.
    fs::create_directory_symlink(music, music / "Rock/circle");
    fs::create_symlink("nowhere", music / "Rock/broken");
    Show({});
    Select("music/Rock/circle/Rock/missing/circle");
    // The search ignores the case of music, follows the link, and stops at the last folder before
    // the missing one.
    EXPECT_EQ(tree->GetSelectedPath(), "C:/Music/Rock/circle/Rock");
    // A link that leads nowhere is listed as a file, while the circle counts as a folder and is
    // left out.
    EXPECT_EQ(Rows(*list), "broken ");
}

TEST_F(FileBrowsing, ReadsOnlyTheFoldersThatAreShown)
{
    Make({"Jazz/Hidden/Deep/", "Rock/Live/1970/", "Soul/Hidden/"});
    // These 26 folders are more than the tree can show, which pushes Zz out of view.
    for (char letter = 'a'; letter <= 'z'; ++letter) {
        Make({std::string("Z") + letter + "/"});
    }
    FolderWatch closed(music / "Jazz/Hidden"), outOfView(music / "Zz"), shown(music / "Soul");
    Show();
    Select("Rock/Live");
    desktop.Run([&] {
        tree->itemChecks = true;
        // Storing and restoring the state, with check marks on, must not open hidden folders
        // either.
        YXMLItem state;
        tree->StoreState(state);
        tree->LoadState(state);
    });
    EXPECT_EQ(tree->GetSelectedPath(), "C:/Music/Rock/Live");
    // Soul is read although it is closed, because its row has to tell whether it can be opened.
    EXPECT_TRUE(shown.WasRead());
    EXPECT_FALSE(closed.WasRead());
    EXPECT_FALSE(outOfView.WasRead());
}

TEST_F(FileBrowsing, TheTreeFollowsTheDiskWhenItListsAnew)
{
    Make({"Jazz/", "Rock/Live/", "Soul/"});
    Show();
    Select("Rock/Live");
    Make({"Jazz/Cool/", "Rock/Art/"});
    // Up goes from Live to Rock. The first Enter closes Rock and the second opens it, which lists
    // it anew and finds Art. Jazz is not listed again and shows no plus for its new folder.
    desktop.PressKey(YKeyCode::Up);
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(TreeRows(), "Jazz *Rock+ Soul ");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(TreeRows(), "Jazz *Rock Art Live Soul ");

    Select("Soul");
    desktop.Run([&] {
        // Forgetting the children makes the tree look again, so Jazz gets its plus. Removing the
        // selected Soul moves the selection to the row above, Live.
        tree->UnloadChildren(*tree->FindItemByPath("Jazz"));
        tree->RemoveItem(*tree->GetSelectedItem());
    });
    EXPECT_EQ(TreeRows(), "Jazz+ Rock Art *Live ");

    window->selections = 0;
    desktop.Run([&] { tree->SetRootPath("C:/Music/Rock", YNotify::Yes); });
    EXPECT_EQ(TreeRows(), "Art Live ");
    // A new root moves the selection to it and must report that once, not once for each node that
    // goes away.
    EXPECT_EQ(window->selections, 1);
    EXPECT_EQ(list->GetPath(), "C:/Music/Rock");
}

TEST_F(FileBrowsing, ATreeWithFilesShowsThemBehindTheFolders)
{
    Make({"a.wav", "z/"});
    YDirectoryTreeDynamic folder("C:/Music", {.files = true});
    ASSERT_EQ(folder.GetChildCount(), 2);
    YDirectoryTreeDynamic& file = folder.GetChild(1);
    EXPECT_EQ(file.GetPath(), "C:/Music/a.wav");
    // A node that has not been read yet says that it may have children. Asking for their count
    // reads it and corrects the answer.
    EXPECT_TRUE(file.HasChildren());
    EXPECT_EQ(file.GetChildCount(), 0);
    EXPECT_FALSE(file.HasChildren());
}

TEST_F(FileBrowsing, TheListFiltersAndHidesALoneExtension)
{
    Make({"b.WAV", "A.wav", "A b.wav", "c.mp3", "plain", "a folder/"});
    const auto filter = [](const char* extensions) {
        FileTypeFilter made{"Sounds", {}};
        YString(extensions).Split(u';', made.extensions);
        return made;
    };
    EXPECT_EQ(GetFilterText(filter("mp3;wav")), "Sounds (mp3;wav)");
    EXPECT_EQ(GetFilterText(filter("")), "Sounds");

    Show();
    auto& all = desktop.Run([&]() -> auto& {
        return window->Add<YFileListBox>("all", YFileListOptions{.folders = true});
    });
    // The extension is hidden where each filter has at most one, and the order follows what is
    // shown: A stands before A b, but A b.wav before A.wav, as a space sorts before a dot. A
    // filter without extensions lets all files through, while an empty list of filters leaves only
    // the folder.
    const struct {
        std::vector<const char*> filters;
        const char* rows;
    } cases[] = {
        {{"wav"}, "A A b b a folder "},
        {{"mp3;wav"}, "A b.wav A.wav b.WAV c.mp3 a folder "},
        {{"mp3", ""}, "A A b b c plain a folder "},
        {{}, "a folder "},
    };
    for (const auto& [extensions, rows] : cases) {
        YArray<FileTypeFilter> filters;
        for (const char* ofOne : extensions) {
            filters.Add(filter(ofOne));
        }
        desktop.Run([&] { all.ReadDirectory("C:/Music", &filters); });
        EXPECT_EQ(Rows(all), rows);
    }
    EXPECT_EQ(all.GetSelectedFilePath(), "") << "a folder is current";
}

TEST_F(FileBrowsing, TheListKnowsItsFilesByTheirNames)
{
    Make({"Take.wav", "take.wav", "Zither.wav"});
    YArray<FileTypeFilter> filters;
    filters.Add({"Sounds", {}});
    filters[0].extensions.Add("wav");
    Show();
    const YRect second = desktop.Run([&] {
        list->ReadDirectory("C:/Music", &filters);
        return list->GetItemRect(1);
    });
    // The click is near the right end of the row, away from the text, and must still select the
    // item.
    desktop.Click({*list, YPoint{second.right - 5, second.top + 5}});
    EXPECT_EQ(list->GetSelectedFilePath(), "C:/Music/take.wav");
    EXPECT_TRUE(list->GetCurrentItem()->GetContent()->bitmap) << "its icon";

    // The new file moves take.wav from index 1 to 2, so a state that stored the index would select
    // Take.wav.
    Make({"Alto.wav"});
    desktop.Run([&] {
        YXMLItem state;
        list->StoreState(state);
        list->ReadDirectory("C:/Music", &filters);
        list->LoadState(state);
        EXPECT_EQ(list->GetSelectedFileName(), "take.wav");
        // The search ignores case but wants the whole name, even though the list hides the
        // extension.
        EXPECT_EQ(list->FindItemByName("ZITHER.WAV"), 3);
        EXPECT_EQ(list->FindItemByName("Zither"), -1);
    });
}

TEST_F(FileBrowsing, AFolderTakesTheNearestIconThatCanBeRead)
{
    Make({"Damaged/.directoryicon", "Endless/", "Huge/", "Own/", "Pipe/", "Plain/Below/", "song.wav"});
    // These are fetched before the music folder gets an icon of its own, which would take the
    // place of the common one.
    const YFileIcon drive = GetFileIcon("C:"), folder = GetFileIcon("C:/Music"),
                    file = GetFileIcon("C:/Music/song.wav");
    ASSERT_TRUE(drive && folder && file);
    const auto areEqual = [](const YFileIcon& a, const YFileIcon& b) {
        // The row after the last one marks the end, so this compares all pixels as one block.
        return std::equal(a->GetRow(0), a->GetRow(kFileIconSize), b->GetRow(0));
    };
    EXPECT_FALSE(areEqual(drive, folder) || areEqual(folder, file) || areEqual(file, drive));
    EXPECT_EQ(folder->GetWidth(), 16);
    EXPECT_EQ(GetFileIcon("C:/Music", 24)->GetWidth(), 24) << "at a zoom of 150 %";
    EXPECT_EQ(GetFileIcon("C:/missing"), nullptr);

    WriteIcon(".", {5, 5});
    WriteIcon("Own", {1024, 1});
    // An icon may be up to 1024 wide. One pixel more and the folder falls back to the icon of its
    // parent.
    WriteIcon("Huge", {1025, 1});
    // Opening a pipe for reading can wait forever for a writer, and the link on the next line
    // leads to a file without an end. Neither may stop the listing.
    mkfifo((music / "Pipe/.directoryicon").c_str(), 0600);
    fs::create_symlink("/dev/zero", music / "Endless/.directoryicon");
    YDirectoryTreeDynamic listed("C:/Music", {.files = true, .icons = true});
    std::vector<int32_t> widths;
    for (int32_t i = 0; i < listed.GetChildCount(); ++i) {
        widths.push_back(listed.GetChild(i).GetContent()->bitmap->GetWidth());
    }
    EXPECT_EQ(widths, (std::vector{5, 5, 5, 1024, 5, 5, /* the two files */ 16, 16}));
    // Neither Below nor Plain has an icon, so the search goes up two levels to the music folder.
    EXPECT_EQ(GetFileIcon("C:/Music/Plain/Below")->GetWidth(), 5);
}

TEST_F(FileBrowsing, AFolderMayAskForAFont)
{
    Make({"Rock/"});
    const fs::path settings = music / "Rock/.dirsettings";
    // Neither the attribute's name nor its value depends on case. An unknown font gives the normal
    // one, but no attribute or no XML gives none. The last text is valid but followed by 65536
    // spaces, which makes the file too long to be read.
    const struct {
        std::string text;
        std::optional<YStdFont> font;
    } cases[] = {
        {R"(<s FONT="BOLD"/>)", YStdFont::Bold},
        {R"(<s font="heavy"/>)", YStdFont::Normal},
        {"<s/>", {}},
        {R"(font="bold")", {}},
        {R"(<s font="bold"/>)" + std::string(64 << 10, ' '), {}},
    };
    for (const auto& [text, font] : cases) {
        std::ofstream(settings) << text;
        // The tree is built anew for each case, so the settings are read again. Without a font the
        // content has -1.
        EXPECT_EQ(YDirectoryTreeDynamic("C:/Music", {.icons = true}).GetChild(0).GetContent()->font,
            font ? static_cast<int32_t>(*font) : -1)
            << text.substr(0, 20);
    }
    // A pipe cannot be made under a name that is taken. Reading it must give no settings instead
    // of waiting.
    fs::remove(settings);
    mkfifo(settings.c_str(), 0600);
    EXPECT_FALSE(ReadFolderSettings("C:/Music/Rock"));
}

TEST_F(FileBrowsing, SurvivesRandomInputWhileFoldersVanish)
{
    using enum YKeyCode;
    // The fixed seed gives the same numbers in each run, so a failure can be repeated.
    std::mt19937 random(19);
    const auto below = [&](int32_t limit) { return static_cast<int32_t>(random() % limit); };
    const auto anyFolder = [&] {
        std::string path;
        // Gives a path of one to three folders, such as a/B/. With four names, which come in pairs
        // that differ only in case, paths often meet.
        for (int depth = below(3); depth >= 0; --depth) {
            path += {"abAB"[below(4)], '/'};
        }
        return path;
    };
    for (int i = 0; i < 40; ++i) {
        Make({anyFolder() + "file"});
    }
    Show();
    for (int step = 0; step < 150; ++step) {
        // Three of four points lie on the tree, the others on the list.
        const YTarget point{
            below(4) ? static_cast<YControl&>(*tree) : *list, YPoint{5 + below(70), 5 + below(200)}};
        switch (below(8)) {
        case 0: desktop.Click(point); break;
        case 1: desktop.DoubleClick(point); break;
        case 2: desktop.TurnWheel(point, below(7) - 3); break;
        case 3: desktop.PressKey(std::array{Up, Down, PageDown, End, Enter}[below(5)]); break;
        // The folder may be selected, open or not there at all, and the tree is not told.
        case 4: fs::remove_all(music / anyFolder()); break;
        case 5: Make({anyFolder() + "file"}); break;
        case 6: Select(YString::CopyFromChars(anyFolder().c_str())); break;
        default:
            desktop.Run([&] {
                // Either folder may have vanished, so the closest match is taken, which gives a
                // node to unload in any case.
                tree->UnloadChildren(
                    *tree->FindItemByPath(below(2) ? "a" : "B", YDirectoryTreeControl::Match::Closest));
            });
        }
        // Whatever has happened, the selected node must still be one of the tree's rows. Checking
        // after each step stops the test at the step that broke it.
        ASSERT_GE(desktop.Run([&] { return tree->GetItemIndex(tree->GetSelectedItem()); }), 0);
    }
}

} // namespace
