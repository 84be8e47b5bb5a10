/*
 * Checks the path functions with tables of inputs and expected texts. The functions work on the
 * text of a path, apart from NormalizePath, which puts the current folder before a relative one.
 * Several rows fix results that are easy to change by accident, such as which ".." stays and where
 * a path with mixed separators is split.
 */
#include "core/files/Paths.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

TEST(Paths, AreBroughtToOneForm)
{
    const ScratchFolder scratch; // the current folder lies outside it and so reads as "C:"
    // Normalizing turns backslashes into slashes and drops one slash at the end, so "b//" keeps
    // one. It does not resolve "..", and "/tmp/a" counts as relative, hence the double slash after
    // "C:".
    const struct {
        const char *path, *normalized;
    } cases[] = {
        {"", ""},
        {"C:\\Data\\Presets\\", "C:/Data/Presets"},
        {"C:", "C:"},
        {"C:\\", "C:"},
        {"presets.xml", "C:/presets.xml"},
        {"a", "C:/a"},
        {"/tmp/a", "C://tmp/a"},
        {"D:/a/../b//", "D:/a/../b/"},
    };
    for (const auto& [path, normalized] : cases) {
        EXPECT_EQ(NormalizePath(path), normalized);
    }
}

TEST(Paths, AreShownAndTypedInTheMachinesForm)
{
    const std::pair<const char*, const char*> cases[] = {
        {"C:/home/ann", "/home/ann"},
        {"C:/", "/"},
        {"D:/music", "D:/music"},
        {"songs/a.wav", "songs/a.wav"},
        {"", ""},
    };
    // Each row must hold in both directions. The backslash case stands apart below because its way
    // back would give slashes.
    for (const auto& [path, shown] : cases) {
        EXPECT_EQ(ToMachinePath(path), shown);
        EXPECT_EQ(FromMachinePath(shown), path);
    }
    EXPECT_EQ(ToMachinePath("C:\\home"), "/home");
    // The folder of "C:/home" is the bare "C:", which must still be shown as the root.
    EXPECT_EQ(ToMachinePath(GetDirectoryPart("C:/home")), "/");
}

TEST(Paths, FallIntoFolderNameAndExtension)
{
    // A backslash takes precedence as separator, so "a/b\c/d" has the name "c/d". A dot counts
    // only within the name. For "a." RemoveExtension keeps the dot, while ChangeExtension replaces
    // it and gives "a.wav".
    const struct {
        const char *path, *folder, *name, *bareName, *extension, *withoutExtension, *asWave;
    } cases[] = {
        {"C:/x/a.txt", "C:/x", "a.txt", "a", "txt", "C:/x/a", "C:/x/a.wav"},
        {"a/b\\c/d", "a/b", "c/d", "c/d", "", "a/b\\c/d", "a/b\\c/d.wav"},
        {"name", "", "name", "name", "", "name", "name.wav"},
        {"dir.old/file", "dir.old", "file", "file", "", "dir.old/file", "dir.old/file.wav"},
        {"a.tar.gz", "", "a.tar.gz", "a.tar", "gz", "a.tar", "a.tar.wav"},
        {"C:/x/a.", "C:/x", "a.", "a", "", "C:/x/a.", "C:/x/a.wav"},
        {"C:/x/.hidden", "C:/x", ".hidden", "", "hidden", "C:/x/", "C:/x/.wav"},
    };
    for (const auto& expected : cases) {
        const YString path = expected.path;
        EXPECT_EQ(GetDirectoryPart(path), expected.folder);
        EXPECT_EQ(GetFileName(path), expected.name);
        EXPECT_EQ(GetFileNameWithoutExtension(path), expected.bareName);
        EXPECT_EQ(GetFileExtension(path), expected.extension);
        EXPECT_EQ(RemoveExtension(path), expected.withoutExtension);
        EXPECT_EQ(ChangeExtension(path, "wav"), expected.asWave);
    }
}

TEST(Paths, AreJoinedAndTakenApartAgain)
{
    // A ".." in the relative part takes away one folder of the base. Those left over stay in
    // front, and a ".." already in the base is not taken away: "x/.." with "../y" becomes
    // "x/../../y".
    const struct {
        const char *base, *relative, *joined;
    } joins[] = {
        {"", "b", "b"},
        {"a", "", "a"},
        {"C:/a/", "/b", "C:/a/b"},
        {"a/b", "../c", "a/c"},
        {"a/b", "..", "a/"},
        {"a", "../../c", "../c"},
        {"x/../", "../y", "x/../../y"},
        {"C:/a", "..b", "C:/a/..b"},
    };
    for (const auto& [base, relative, joined] : joins) {
        EXPECT_EQ(JoinPath(base, relative), joined);
    }

    // Folders are compared without case. From C:/a/d to C:/a/b/c.txt one step leads up from d,
    // then b/c.txt follows. Across drives the path comes back unchanged.
    const struct {
        const char *path, *base, *relative;
    } relatives[] = {
        {"C:/a/b/c.txt", "C:/a/d", "../b/c.txt"},
        {"C:/a/b", "C:/a/d/e", "../../b"},
        {"C:/Data/x", "c:/data", "x"},
        {"C:/a", "C:/A", ""},
        {"C:/a", "D:/x", "C:/a"},
    };
    for (const auto& [path, base, relative] : relatives) {
        EXPECT_EQ(MakeRelativePath(path, base), relative);
    }
    // The base is a file here, so its name goes first and ".." then leaves C:/help.
    EXPECT_EQ(ResolveRelativePath("C:/help/index.html", "../images/a.png"), "C:/images/a.png");
}
