/*
 * Runs searches, tree listings and tree walks on real files in a scratch folder that the tested
 * functions see as drive C:. A test writes files by their path inside that folder and then asks
 * for the same places as "C:/...". The results are flattened into one line of text, so an
 * expectation checks names, kinds and order at once. Drives added to the shared Machine are taken
 * away again by the same test.
 */
#include "core/files/DirectorySearch.h"
#include "core/files/YFile.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

#include <fstream>

class DirectorySearchTest : public testing::Test {
protected:
    void Write(const std::string& name) const
    {
        // Makes the folders on the way, so a test can name "Data/A/z.xml" without further setup.
        std::filesystem::create_directories((scratch.path / name).parent_path());
        std::ofstream(scratch.path / name) << "x";
    }

    // Keeps the order of the search and ends each entry with a blank: a file B.txt and a folder c
    // give "B.txt c/ ".
    static std::string Names(const YString& path, const DirectoryContents& wanted)
    {
        std::string names;
        DirectorySearch search(path, wanted);
        for (DirectoryEntry entry; search.Next(entry);) {
            names += ToStd(entry.name) + (entry.isFolder ? "/ " : " ");
        }
        return names;
    }

    static std::string Listed(const DirectoryContents& wanted, const YString& base, const YString& path,
        bool recurse, FolderFilter* filter = nullptr)
    {
        YStringList list;
        ListFiles(wanted, base, path, recurse, list, filter);
        return ToStd(list.Join(" "));
    }

    const ScratchFolder scratch;
};

TEST_F(DirectorySearchTest, LeavesOutSomeDotNamesUnlessAllAreWanted)
{
    // The search covers direct children alone, so "a/c/d" shows up as the folder c. Of the dot
    // names, .dirsettings passes without allNames.
    for (const char* name : {"a/.x", "a/..hidden", "a/.dirsettings", "a/B.txt", "a/c/d"}) {
        Write(name);
    }
    EXPECT_EQ(Names("C:/a", {.folders = true, .files = true}), ".dirsettings B.txt c/ ");
    EXPECT_EQ(Names("C:/a", {.folders = true, .files = true, .allNames = true}),
        "..hidden .dirsettings .x B.txt c/ ");
    EXPECT_EQ(Names("C:/a", {.folders = true}), "c/ ");
    EXPECT_EQ(Names("C:/a/c/", {.folders = true}), "");
    EXPECT_TRUE(MessageOf([] {
        Names("C:/missing", {.files = true});
    }).starts_with("Could not access path \"/missing\" to get file list. "));
}

TEST_F(DirectorySearchTest, ShowsTheDrivesForTheEmptyPath)
{
    Machine::AddDrive('X', scratch.path, true);
    // Drives count as folders, so the empty path yields nothing when just files are wanted. X: is
    // listed although its contents cannot be.
    EXPECT_EQ(Names("", {.folders = true}), "C:/ X:/ ");
    EXPECT_EQ(Names("", {.files = true}), "");
    EXPECT_TRUE(MessageOf([] { Names("X:", {.files = true}); }).starts_with("Could not access path \"X:\""));
    Machine::RemoveDrive('X');
}

TEST_F(DirectorySearchTest, ChoosesFilesByType)
{
    Write("a/B.YPRESETS");
    Write("a/b.xml");
    Write("a/none");
    YArray<FileTypeFilter> filters;
    // An empty filter array accepts no file, while a filter without extensions accepts even
    // "none". Sorting ignores case: b.xml precedes B.YPRESETS because x comes before y.
    EXPECT_EQ(Names("C:/a", {.files = true, .filters = &filters}), "");
    filters.Add({"Presets", {}}).extensions.Add("ypresets");
    EXPECT_EQ(Names("C:/a", {.files = true, .filters = &filters}), "B.YPRESETS ");
    filters.Add({"All files", {}});
    EXPECT_EQ(Names("C:/a", {.files = true, .filters = &filters}), "b.xml B.YPRESETS none ");
}

TEST_F(DirectorySearchTest, ListsTrees)
{
    for (const char* name : {"Data/b.xml", "Data/A/z.xml", "Data/A/y.xml", "Data/c/d/e.xml"}) {
        Write(name);
    }
    EXPECT_EQ(Listed({.files = true}, "", "C:\\Data\\", true),
        "C:/Data/A/y.xml C:/Data/A/z.xml C:/Data/b.xml C:/Data/c/d/e.xml");
    // Results are relative to the base, and a folder comes before its contents. With an empty
    // base, as above, the paths stay complete.
    EXPECT_EQ(Listed({.folders = true}, "C:/Data", "C:/Data", true), "A c c/d");
    EXPECT_EQ(Listed({.folders = true, .files = true}, "C:/Data", "C:/Data", false), "A b.xml c");
    // A path that names a file lists that file itself.
    EXPECT_EQ(Listed({.files = true}, "C:/Data", "C:/Data/A/z.xml", false), "A/z.xml");
    EXPECT_EQ(Listed({.files = true}, "", "C:/missing", true), "");

    struct : FolderFilter {
        // Receives the full path, not the one relative to the base. Refusing a folder drops its
        // whole subtree, here c/d/e.xml.
        bool Accepts(const YString& folder) override { return !(folder == "C:/Data/c"); }
    } withoutC;
    EXPECT_EQ(Listed({.files = true}, "C:/Data", "C:/Data", true, &withoutC), "A/y.xml A/z.xml b.xml");
}

TEST_F(DirectorySearchTest, ListsLinksInACircleOnlyOnce)
{
    Write("fonts/a.ttf");
    std::filesystem::create_directory_symlink(scratch.path / "fonts", scratch.path / "fonts/self");
    // The link is entered once, giving self/a.ttf, but self/self is not followed.
    EXPECT_EQ(Listed({.files = true}, "C:/fonts", "C:/fonts", true), "a.ttf self/a.ttf");
}

TEST_F(DirectorySearchTest, AWalkStopsBeforeAnotherVolume)
{
    Write("tree/stick/kept");
    // Makes a folder inside the tree the root of another drive, so the walk meets a volume border
    // at tree/stick.
    Machine::AddDrive('E', (scratch.path / "tree/stick").string());
    EXPECT_EQ(MessageOf([] { WalkDirectory("C:/tree", DeleteWalkEntry); }),
        "Could not remove directory \"/tree/stick\". Access is denied.\r\n");
    Machine::RemoveDrive('E');
    EXPECT_TRUE(FileExists("C:/tree/stick/kept"));

    Machine::ShowFolder("/");
    // Throws something other than a YException, so the expectation below fails if the walk visits
    // an entry instead of refusing the folder.
    const WalkCallback mustNotVisit = [](const YString&, void*, bool) { throw std::logic_error("entered"); };
    EXPECT_THROW(WalkDirectory("C:/proc", mustNotVisit), YException);
}

TEST_F(DirectorySearchTest, DeletesATreeWithoutFollowingLinks)
{
    for (const char* name : {"tree/.x", "tree/a/b/file", "outside/kept"}) {
        Write(name);
    }
    std::filesystem::create_directory_symlink(scratch.path / "outside", scratch.path / "tree/a/link");
    // The target does not exist, yet the link itself must go, or the folder would not be empty
    // below.
    std::filesystem::create_symlink("nowhere", scratch.path / "tree/dangling");

    WalkDirectory("C:/tree", DeleteWalkEntry, nullptr, YWalk::ContentsAlone);
    EXPECT_TRUE(std::filesystem::is_empty(scratch.path / "tree"));
    WalkDirectory("C:/tree", DeleteWalkEntry);
    EXPECT_FALSE(FileExists("C:/tree"));
    EXPECT_TRUE(FileExists("C:/outside/kept"));

    // In a search the empty path stands for the drives; a walk refuses it, so nothing is deleted.
    EXPECT_EQ(MessageOf([] { WalkDirectory("", DeleteWalkEntry); }),
        "Could not access path \"\" to get file list.");
    EXPECT_TRUE(FileExists("C:/outside/kept"));
}
