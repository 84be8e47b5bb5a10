/*
 * Checks the preset library on real files: what is compressed and decoded, when saving is refused,
 * and how additions from several threads or processes come together. Most tests put a file in a
 * LibraryFolder, work on it through a YPresetLibrary and then look at the bytes on disk. The
 * recurring rule is that a file which exists is replaced only after it was read whole, and that a
 * failed save leaves the old content in place.
 */
#include "presets/YPresetLibrary.h"

#include "core/files/Paths.h"
#include "core/text/NumberText.h"
#include "io/xml/XMLLimits.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

static YString GetLibraryPath() { return GetSystemFolder(YSystemFolder::UserData) + "/library.xml"; }

TEST(YPresetLibrary, KeepsPresetsCompressedAndGivesThemBack)
{
    const LibraryFolder folder;
    const std::string plain = R"(<preset name="Bell" depth="0.5">note<band gain="-3" /></preset>)";
    {
        YPresetLibrary library(GetLibraryPath(), "presets");
        // With no file Read returns false, but saving is allowed afterwards, unlike after a
        // damaged file.
        EXPECT_FALSE(library.Read()) << "there is none yet";
        library.root.AddSubItem("Directory").AddSubItem("preset").Assign(Parse(plain));
        library.Save();
    }
    // The attribute's name would stand in the file if the preset had been stored as plain XML.
    EXPECT_EQ(folder.Read("library.xml").find("depth"), std::string::npos);

    YPresetLibrary library(GetLibraryPath(), "presets");
    const YArray<YXMLItem*> presets = library.ReadPresets();
    ASSERT_EQ(presets.GetCount(), 1);
    EXPECT_EQ(presets[0]->GetAttribute("name"), "Bell");
    // The stored preset shows its name and the mark that it is compressed; depth comes back with
    // DecodePreset.
    EXPECT_EQ(presets[0]->GetAttributes().GetCount(), 2);
    YXMLItem decoded;
    DecodePreset(*presets[0], decoded);
    EXPECT_EQ(ToXML(decoded), ToXML(Parse(plain)));
}

TEST(YPresetLibrary, CompressesUpToThePresetWithoutAName)
{
    YXMLItem root = Parse(R"(<r><preset name="a" x="1"/><preset name="b" compressed="0">3C</preset>)"
                          R"(<Directory Name="f"><preset name="c"/></Directory></r>)");
    // Counts a and the c inside the folder. The b is marked as compressed already, whatever the
    // value of the mark, and is passed over, as all three are in the second call.
    EXPECT_EQ(CompressPresets(root), 2);
    EXPECT_EQ(CompressPresets(root), 0);

    root = Parse(R"(<r><preset name="a" x="1"/><preset value="2"/><preset name="c" x="3"/></r>)");
    // A result of 0 does not mean that nothing changed: a is compressed before the nameless preset
    // ends the work, and c after it stays plain.
    EXPECT_EQ(CompressPresets(root), 0);
    const YList<YXMLItem>& presets = root.GetSubItems();
    EXPECT_EQ(presets[0]->GetAttribute("compressed"), "1");
    EXPECT_EQ(ToXML(*presets[1]), R"(<preset value="2"/>)");
    EXPECT_EQ(presets[2]->GetAttribute("x"), "3");
}

TEST(YPresetLibrary, DecodesWhatOthersWrote)
{
    const auto decode = [](const std::string& text) {
        YXMLItem plain;
        DecodePreset(Parse("<preset compressed=\"0\">" + text + "</preset>"), plain);
        return ToXML(plain);
    };
    // Two digits make one byte: 3C, 61, 2F and 3E are the characters of <a/>. Bytes that hold
    // plain XML are accepted although the preset is marked as compressed.
    EXPECT_EQ(decode("3C612F3E"), "<a/>") << "digits of plain XML";
    EXPECT_EQ(decode("3c612f3e3"), "<a/>") << "small digits, one too many";
    EXPECT_EQ(MessageOf([&] { decode("3C61zz"); }), "Invalid character to be converted to a number.");
    for (const char* damaged : {"", "AB12"}) {
        EXPECT_EQ(MessageOf([&] { decode(damaged); }), "The XML does not contain any elements.");
    }
}

TEST(YPresetLibrary, IsNeverWrittenOverWhenItDidNotReadWhole)
{
    const LibraryFolder folder;
    const std::string cut = R"(<r><preset name="a" x="1"/><preset name="b")";
    folder.Write("library.xml", cut);
    YPresetLibrary library(GetLibraryPath(), "presets");
    const std::string refusal = "Error reading from file \"" + ToStd(ToMachinePath(GetLibraryPath())) + "\".";
    // Saving before reading would replace presets that this object has never seen, so it fails
    // with a reading error.
    EXPECT_EQ(MessageOf([&] { library.Save(); }), refusal) << "not read yet";
    EXPECT_FALSE(library.Read());
    EXPECT_EQ(MessageOf([&] { library.Save(); }), refusal);
    EXPECT_EQ(folder.Read("library.xml"), cut);

    folder.Write("library.xml", ""); // as a loss of power may leave it
    // An empty file holds nothing that could be lost, so it counts as a new library and may be
    // written.
    library.AddPreset(YXMLItem("preset"));
    EXPECT_EQ(library.ReadPresets().GetCount(), 1);
}

// As when the network loses the home folder for a moment: that it cannot be reached does not mean that it is
// empty.
TEST(YPresetLibrary, IsNotWrittenOverWhenItWasOutOfReach)
{
    const LibraryFolder folder;
    const std::string old = R"(<r><preset name="a" compressed="1">3C612F3E</preset></r>)";
    folder.Write("library.xml", old);
    const std::filesystem::path place = folder.GetPath("library.xml").parent_path();
    const std::filesystem::path elsewhere = place.string() + "-elsewhere";
    std::filesystem::rename(place, elsewhere);
    // Opening a path through this link fails with an error other than "not found", which is the
    // difference the library has to notice.
    std::filesystem::create_directory_symlink(place, place); // leads in a circle
    YPresetLibrary library(GetLibraryPath(), "presets");
    EXPECT_FALSE(library.Read());

    std::filesystem::remove(place);
    std::filesystem::rename(elsewhere, place);
    // The file is back in its place, but this object still has not read it, so saving must throw.
    EXPECT_NE(MessageOf([&] { library.Save(); }), "(nothing thrown)");
    EXPECT_EQ(folder.Read("library.xml"), old);
}

// As in a session with several instances of the plug-in, and in others that run beside it.
TEST(YPresetLibrary, KeepsWhatOthersAddAtTheSameTime)
{
    const LibraryFolder folder;
    std::filesystem::create_symlink("library.xml", folder.GetPath("link"));
    std::filesystem::create_symlink("link", folder.GetPath("second link"));
    folder.Write("other file", "text");
    // The name that a lock file might take is in use already, as a link to a file that must not be
    // changed.
    std::filesystem::create_symlink("other file", folder.GetPath("library.xml.lock"));
    constexpr int kWriters = 3;
    constexpr int kPresets = 10;
    // Builds a new library object for each preset, so nothing but the file carries presets from
    // one addition to the next.
    const auto add = [](const char* name) {
        const YString path = JoinPath(GetDirectoryPart(GetLibraryPath()), name);
        YPresetLibrary(path, "presets").AddPreset(Parse(R"(<preset name="a"/>)"));
    };
    // Both links lead to nothing yet. The preset has to end up in library.xml itself, where the
    // final count looks for it.
    add("second link"); // there was no library yet
    std::vector<std::thread> writers;
    for (const char* name : {"library.xml", "link", "second link"}) {
        writers.emplace_back([&add, name] {
            for (int added = 0; added < kPresets; ++added) {
                add(name);
            }
        });
    }
    for (std::thread& writer : writers) {
        writer.join();
    }
    // 1 + 3 * 10 = 31. Writers that read the same state and saved one after the other would lose a
    // preset, so all three names must lead to the same lock.
    EXPECT_EQ(YPresetLibrary(GetLibraryPath(), "presets").ReadPresets().GetCount(), 1 + kWriters * kPresets);
    EXPECT_FALSE(std::filesystem::exists(folder.GetPath("library.xml.lock.lock")));
    EXPECT_EQ(folder.Read("library.xml.lock"), "text") << "a link, and none of the library's";
}

TEST(YPresetLibrary, KeepsWhatAnotherProcessAddsAtTheSameTime)
{
    const LibraryFolder folder;
    const YXMLItem preset = Parse(R"(<preset name="a"/>)");
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    // Parent and child both run this loop, which gives 2 * 20 = 40 presets.
    RunGuarded("adding", [&] {
        for (int added = 0; added < 20; ++added) {
            YPresetLibrary(GetLibraryPath(), "presets").AddPreset(preset);
        }
    });
    if (child == 0) {
        // Leaves without running destructors, so the child neither removes the parent's scratch
        // folder nor goes on with the remaining tests.
        _exit(0);
    }
    waitpid(child, nullptr, 0);
    EXPECT_EQ(YPresetLibrary(GetLibraryPath(), "presets").ReadPresets().GetCount(), 40);
}

TEST(YPresetLibrary, SavesNoDeeperThanItReads)
{
    const LibraryFolder folder;
    YPresetLibrary library(GetLibraryPath(), "presets");
    const auto nest = [&](int32_t levels) {
        library.Change([&] {
            YXMLItem* item = &library.root;
            // The root is level 1, so this adds one folder fewer than there are levels.
            for (int32_t level = 1; level < levels; ++level) {
                item = &item->AddSubItem("Directory");
            }
        });
    };
    nest(YXMLItem::kDeepestNesting);
    EXPECT_EQ(MessageOf([&] { nest(YXMLItem::kDeepestNesting + 1); }), "Elements are nested too deeply.");
    // The change that was refused has not reached the file, which still reads whole.
    EXPECT_TRUE(library.Read());
}

TEST(YPresetLibrary, GrowsNoLargerThanItReads)
{
    const LibraryFolder folder;
    YPresetLibrary library(GetLibraryPath(), "presets");
    library.AddPreset(Parse(R"(<preset name="kept"/>)"));

    YXMLItem withText, withAttributes;
    // The division drops at most 999 bytes in all, while the tags of 1000 pieces add 15 bytes
    // each, so the document passes the limit.
    withText.SetText(YString::CopyFromChars(std::string(kMostXMLBytes / 1000, 'x').c_str()));
    for (int32_t i = 0; i < kMostXMLAttributes / 1000; ++i) {
        withAttributes.SetAttribute("a" + IntegerToString(i), {});
    }
    for (const YXMLItem* piece : {&withText, &withAttributes}) {
        const auto addPieces = [&] {
            for (int32_t i = 0; i < 1000; ++i) {
                // The pieces have no name of their own, so it is set after Assign.
                library.root.AddSubItem("piece").Assign(*piece).SetName("piece");
            }
        };
        EXPECT_EQ(MessageOf([&] { library.Change(addPieces); }), "The XML document is too large.");
        EXPECT_EQ(library.ReadPresets().GetCount(), 1);
    }
}

TEST(YPresetLibrary, OutlivesAFullDisk)
{
    const LibraryFolder folder;
    const std::string old = R"(<r><preset name="a" compressed="1">3C612F3E</preset></r>)";
    folder.Write("library.xml", old);
    YPresetLibrary library(GetLibraryPath(), "presets");
    ASSERT_EQ(library.ReadPresets().GetCount(), 1);
    library.root.AddSubItem("preset").SetAttribute("name", "b");

    // Files that may not grow fail like those on a full disk.
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // Lowers the soft limit to 100 bytes and leaves the hard one, since an ordinary process could
    // not raise that again.
    const rlimit full = {100, limit.rlim_max};
    // Without this the signal would end the process; when it is ignored, the write fails with an
    // error instead.
    const auto oldHandler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const std::string failure = MessageOf([&] { library.Save(); });
    // Put back before the checks, because the second Save below needs to write again.
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, oldHandler);

    EXPECT_NE(failure.find("Probably disk full."), std::string::npos) << failure;
    EXPECT_EQ(folder.Read("library.xml"), old);
    // The failed attempt neither dropped the added preset nor barred the object from saving.
    library.Save();
    EXPECT_EQ(library.ReadPresets().GetCount(), 2);
}

TEST(YPresetLibrary, IsWrittenOverOnlyWhenItWasReadWhole)
{
    const LibraryFolder folder;
    const struct {
        const char* ending;
        // A comment after the root is allowed. Text, a second root or an unfinished tag there
        // makes the file damaged, though its first preset can still be read.
        bool isWhole;
    } cases[] = {{"</r>\n <!-- a note -->\n", true}, {"", false}, {"<preset na", false},
        {"</r><r><preset/></r>", false}, {"</r>text", false}, {"</r><", false}};
    for (const auto& [ending, isWhole] : cases) {
        SCOPED_TRACE(ending);
        const std::string text = std::string(R"(<r><preset name="a"/>)") + ending;
        folder.Write("library.xml", text);
        YPresetLibrary library(GetLibraryPath(), "presets");
        EXPECT_EQ(library.ReadPresets().GetCount(), 1);
        EXPECT_EQ(MessageOf([&] { library.Save(); }) == "(nothing thrown)", isWhole);
        // A successful Save changes the text, so an unchanged file shows that nothing was written.
        EXPECT_EQ(folder.Read("library.xml") != text, isWhole);
    }
}
