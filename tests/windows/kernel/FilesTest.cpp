/*
 * Exercises moving, attributes, removal and exclusive opening on real files in a scratch folder
 * that appears as drive C. The calls go through the Windows functions, while the outcome is
 * checked with std::filesystem, so a wrong answer cannot confirm itself. Much of it is about what
 * a call must leave untouched: the source of a refused move, the target of a link, the contents of
 * a file already in use.
 */
#include "tests/ScratchFolder.h"
#include "windows/Windows.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(Files, AreReplacedOnlyWhenAsked)
{
    const ScratchFolder scratch;
    std::ofstream(scratch.path / "new") << "new";
    std::ofstream(scratch.path / "old") << "old";

    // The name is taken, so the move fails and the source stays where it was.
    EXPECT_FALSE(MoveFileW(u"C:/new", u"C:/old"));
    EXPECT_EQ(std::filesystem::file_size(scratch.path / "new"), 3u);
    EXPECT_TRUE(MoveFileExW(u"C:/new", u"C:/old", MOVEFILE_REPLACE_EXISTING));
    EXPECT_FALSE(std::filesystem::exists(scratch.path / "new"));
}

TEST(Files, TellLinksApartAndLeaveTheirTargetsAlone)
{
    const ScratchFolder scratch;
    std::filesystem::create_directory(scratch.path / "target");
    std::ofstream(scratch.path / "protected") << "x";
    SetFileAttributesW(u"C:/protected", FILE_ATTRIBUTE_READONLY);
    std::filesystem::create_symlink("target", scratch.path / "folder link");
    std::filesystem::create_symlink("protected", scratch.path / "file link");
    std::filesystem::create_symlink("nowhere", scratch.path / "dangling");

    // The directory flag comes from what the link points to. A dangling link has no target to ask
    // but still exists, unlike the missing file.
    EXPECT_EQ(GetFileAttributesW(u"C:/folder link"), FILE_ATTRIBUTE_REPARSE_POINT | FILE_ATTRIBUTE_DIRECTORY);
    EXPECT_EQ(GetFileAttributesW(u"C:/dangling"), FILE_ATTRIBUTE_REPARSE_POINT);
    EXPECT_EQ(GetFileAttributesW(u"C:/missing"), INVALID_FILE_ATTRIBUTES);

    // Clearing the attributes through the link must not reach the file behind it, which stays
    // read-only.
    EXPECT_TRUE(SetFileAttributesW(u"C:/file link", 0));
    EXPECT_EQ(GetFileAttributesW(u"C:/protected"), FILE_ATTRIBUTE_READONLY);

    EXPECT_FALSE(DeleteFileW(u"C:/folder link")) << "it counts as a folder";
    EXPECT_TRUE(RemoveDirectoryW(u"C:/folder link"));
    EXPECT_TRUE(std::filesystem::exists(scratch.path / "target"));
}

TEST(Files, OpenedForOneselfRefuseTheNext)
{
    const ScratchFolder scratch;
    std::FILE* first = _wfsopen(u"C:/file", u"w+b", _SH_DENYRW);
    ASSERT_TRUE(first);
    std::fputs("text", first);
    // Brings the four bytes to the file while it is still open, or its size below would read 0.
    std::fflush(first);

    // Mode w empties a file on opening, so the refusal has to come before the cut.
    EXPECT_FALSE(_wfsopen(u"C:/file", u"w+b", _SH_DENYRW));
    EXPECT_EQ(std::filesystem::file_size(scratch.path / "file"), 4u) << "the refused one must not cut it";

    std::fclose(first);
    std::FILE* next = _wfsopen(u"C:/file", u"w+b", _SH_DENYRW);
    ASSERT_TRUE(next);
    std::fclose(next);

    std::filesystem::create_symlink("file", scratch.path / "link");
    std::ofstream(scratch.path / "file") << "text";
    // Nobody holds the file any more; it is refused because the name is a link, and its target
    // keeps its four bytes.
    EXPECT_FALSE(_wfsopen(u"C:/link", u"wb", _SH_DENYRW));
    EXPECT_EQ(std::filesystem::file_size(scratch.path / "file"), 4u);
}
