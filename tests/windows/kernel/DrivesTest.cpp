/*
 * Checks how Windows paths lead to files of the host system, and back. The first test translates
 * path strings alone, the second sends awkward host names through a directory search and deletes
 * what it finds, the third asks for the user's folders. The drives belong to Machine as a whole
 * and not to a test, so the tests set up what they need before they translate a path.
 */
#include "tests/EnvironmentVariable.h"
#include "tests/ScratchFolder.h"
#include "windows/Windows.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(Drives, LeadEveryPathIntoTheShownFolder)
{
    const ScratchFolder scratch;
    const std::string root = std::filesystem::canonical(scratch.path).string();
    Machine::AddDrive('D', root + "/second");

    // Either slash separates, the drive letter may have either case, and dots are resolved before
    // the folder is put in front: a/./b/../c becomes a/c. A drive that does not exist and an empty
    // path both give an empty string.
    const struct {
        const char16_t* path;
        std::string native;
    } cases[] = {
        {u"C:", root},
        {u"C:\\", root},
        {u"c:\\a/b\\", root + "/a/b"},
        {u"C:/a/./b/../c", root + "/a/c"},
        {u"C:/../../etc/passwd", root + "/etc/passwd"}, // never above the drive
        {u"/a", root + "/a"},
        {u"a", root + "/a"}, // the current folder is not shown, so it reads as the drive's own
        {u"D:/\u00E9\U0001F3B5", root + "/second/\u00E9\U0001F3B5"},
        {u"E:/a", ""},
        {u"", ""},
    };
    for (const auto& [path, native] : cases) {
        EXPECT_EQ(Machine::NativePath(path), native);
    }
    // Drives outlast the test that adds them, so this one is taken away again.
    Machine::RemoveDrive('D');
}

TEST(Drives, GiveEachOddNameItsOwnFile)
{
    const ScratchFolder scratch;
    std::filesystem::create_directory(scratch.path / "folder");
    std::ofstream(scratch.path / "victim") << "outside";
    // To the host a backslash is an ordinary character, so the first is one file name and not a
    // path upwards. The next three are not valid UTF-8, yet each needs a UTF-16 name that leads
    // back to the same bytes.
    const std::string names[] = {"..\\victim", "\xFF\xC3", "\xC0\xAF", "\xED\xA0\x80", "plain"};
    for (const std::string& name : names) {
        std::ofstream(scratch.path / "folder" / name) << name;
    }

    WIN32_FIND_DATAW found;
    const HANDLE search = FindFirstFileW(u"C:/folder/*", &found);
    ASSERT_NE(search, INVALID_HANDLE_VALUE);
    int files = 0;
    do {
        // Leaves out the entries for the folder itself and its parent, which a search also
        // reports.
        if (!(found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY)) {
            EXPECT_TRUE(DeleteFileW((std::u16string(u"C:/folder/") + found.cFileName).c_str()));
            files++;
        }
    } while (FindNextFileW(search, &found));
    FindClose(search);

    // Had two files been given the same name, one of them would have survived the loop.
    EXPECT_EQ(files, 5);
    EXPECT_TRUE(std::filesystem::is_empty(scratch.path / "folder"));
    EXPECT_TRUE(std::filesystem::exists(scratch.path / "victim"));
}

TEST(Drives, NameFoldersInTheUsersLanguage)
{
    const ScratchFolder scratch;
    const std::string home = std::filesystem::canonical(scratch.path).string();
    std::filesystem::create_directory(scratch.path / "settings");
    // The first entry sits behind a comment sign and must be ignored in favour of the later one.
    std::ofstream(scratch.path / "settings/user-dirs.dirs")
        << "# "
           "XDG_DOCUMENTS_DIR=\"$HOME/No\"\nXDG_DESKTOP_DIR=\"$HOME/\"\nXDG_DOCUMENTS_DIR=\"$HOME/"
           "Dokumente\"\n";
    const EnvironmentVariable homeFolder("HOME", home);
    const EnvironmentVariable settingsFolder("XDG_CONFIG_HOME", home + "/settings");
    // With the whole file system shown, the home folder can be reached wherever it lies.
    Machine::ShowFolder("/");

    const auto folder = [](int number) {
        char16_t path[MAX_PATH] = u"";
        EXPECT_EQ(SHGetFolderPathW(nullptr, number, nullptr, 0, path), 0);
        return Machine::NativePath(path);
    };
    EXPECT_EQ(folder(5), home + "/Dokumente");
    EXPECT_EQ(folder(16), home + "/Desktop") << "the home folder itself is no desktop";
}
