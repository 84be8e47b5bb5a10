/*
 * Checks file operations and the starting of programs against a scratch folder that reads as drive
 * C:. Failures are compared by their message, which shows the path in the machine's form, "/file"
 * for "C:/file". Besides the message, the tests look at the disk afterwards, so a refused
 * operation is also shown to have left its files alone.
 */
#include "core/files/YFile.h"
#include "core/text/YStringList.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

#include <fstream>

class YFileTest : public testing::Test {
protected:
    // Creates no folders, so a test must make "folder" before it writes "folder/file".
    void Write(const char* name) const { std::ofstream(scratch.path / name) << name; }

    const ScratchFolder scratch;
};

TEST_F(YFileTest, TellsWhatExists)
{
    Write("file");
    MakeDirectory("C:/folder");
    // FileExists also answers true for folders. A bare drive name passes as a folder even if there
    // is no such drive, as with "Q:"; IsAccessibleDirectory tells the difference.
    const struct {
        const char* path;
        bool file, folder, accessible;
    } cases[] = {
        {"", true, true, true},
        {"C:", true, true, true},
        {"Q:", false, true, false},
        {"C:\\folder", true, true, true},
        {"C:/file", true, false, false},
        {"C:/missing", false, false, false},
    };
    for (const auto& expected : cases) {
        EXPECT_EQ(FileExists(expected.path), expected.file) << expected.path;
        EXPECT_EQ(DirectoryExists(expected.path), expected.folder) << expected.path;
        EXPECT_EQ(IsAccessibleDirectory(expected.path), expected.accessible) << expected.path;
    }
}

TEST_F(YFileTest, MakesAllFoldersOfAPath)
{
    CreatePath("C:/new/a/b");
    // Folders that exist already are no error, so the call can be repeated.
    CreatePath("C:/new/a/b");
    EXPECT_TRUE(std::filesystem::is_directory(scratch.path / "new/a/b"));

    Write("file");
    // The message names the part that stands in the way, not the whole path asked for.
    EXPECT_EQ(MessageOf([] { CreatePath("C:/file/a/b"); }),
        "Could not create path \"/file\". A file or folder of this name exists already.\r\n");
}

TEST_F(YFileTest, RenamesWithoutReplacing)
{
    Write("resume");
    Write("other");
    // Renaming a file to its own name must pass, although the target exists.
    RenameFile("C:/resume", "C:/resume");
    // CompareNoCase takes these two names for equal, so they must not be treated as the same file
    // by that measure.
    RenameFile("C:/resume", YString(u"C:/r\u00E9sum\u00E9"));
    EXPECT_TRUE(std::filesystem::exists(scratch.path / "r\u00E9sum\u00E9")) << "accents make another name";

    EXPECT_TRUE(MessageOf([] {
        RenameFile("C:/other", YString(u"C:/r\u00E9sum\u00E9"));
    }).starts_with("Could not rename file \"/other\" to \"/r\u00E9sum\u00E9\". "));
    EXPECT_TRUE(std::filesystem::exists(scratch.path / "other"));
}

TEST_F(YFileTest, DeletesProtectedFilesButNoFullFolders)
{
    CreatePath("C:/folder");
    Write("folder/file");
    // Leaves the file without write permission, which DeleteFile has to overcome.
    std::filesystem::permissions(scratch.path / "folder/file", std::filesystem::perms::owner_read);

    EXPECT_EQ(MessageOf([] { RemoveEmptyDirectory("C:/folder"); }),
        "Could not remove directory \"/folder\". The folder is not empty.\r\n");
    DeleteFile("C:/folder/file");
    RemoveEmptyDirectory("C:/folder");
    EXPECT_FALSE(FileExists("C:/folder"));
    // The folder is gone by now, so this shows that deleting a missing path fails too.
    EXPECT_TRUE(
        MessageOf([] { DeleteFile("C:/folder"); }).starts_with("Could not delete file \"/folder\". "));
}

TEST_F(YFileTest, StartsProgramsAndOpensEverythingElse)
{
    std::vector<Machine::Opened> opened;
    Machine::RecordOpened(&opened);

    YStringList arguments;
    arguments.Add("-c");
    arguments.Add(YString(u"test \u00E9 = \"$(printf '\\303\\251')\" && exit 5"));
    EXPECT_EQ(YFile::Execute("sh", arguments, "", true), 5);
    EXPECT_TRUE(opened.empty());

    // Opens nothing: six calls from here on leave five records.
    YFile::ExecuteWWW("");
    YFile::ExecuteWWW("example.org");
    YFile::ExecuteWWW("ftp://example.org");
    YFile::ExecuteMail("a@example.org", "");
    YFile::ExecuteMail("a@example.org", "Two words");
    EXPECT_EQ(YFile::Execute("C:/manual.pdf", arguments, "", true), 0);
    // Ends the recording before the last call, which has to fail for real, and before the vector
    // goes away.
    Machine::RecordOpened(nullptr);

    const char16_t* const expected[] = {u"http://example.org", u"ftp://example.org", u"mailto: a@example.org",
        u"mailto: a@example.org?subject=Two words", u"C:/manual.pdf"};
    // Stops the test on a wrong count, since the loop indexes both lists and back() needs an
    // entry.
    ASSERT_EQ(opened.size(), std::size(expected));
    for (size_t i = 0; i < opened.size(); i++) {
        EXPECT_EQ(opened[i].file, expected[i]);
    }
    EXPECT_TRUE(opened.back().parameters.starts_with(u"-c test"));

    EXPECT_TRUE(MessageOf([] {
        YFile::Execute("C:/missing.pdf", {}, "", false);
    }).starts_with("Could not execute file \"/missing.pdf\". "));
}
