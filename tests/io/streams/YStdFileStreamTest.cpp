/*
 * Checks file streams against real files in a scratch folder, where "C:/file" reaches what the
 * fixture's helpers write and read as "file". Create mode must replace a file as a whole: the old
 * content stays until Close, and a stream destroyed earlier leaves it alone. Later tests try this
 * with links, long names, several threads and killed processes. CountFiles shows whether saving
 * has left other files beside the target.
 */
#include "io/streams/YStdFileStream.h"
#include "tests/ScratchFolder.h"
#include "tests/TextPrinting.h"

#include <fstream>
#include <random>
#include <thread>

#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

class YStdFileStreamTest : public testing::Test {
protected:
    // Uses the standard library instead of the stream under test, so that the two check each
    // other.
    void Write(const char* name, const std::string& text) const
    {
        std::ofstream(scratch.path / name) << text;
    }

    std::string Read(const char* name) const
    {
        std::ifstream file(scratch.path / name);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    // Counts the entries directly in the folder, links and folders included, without descending.
    int CountFiles() const
    {
        return static_cast<int>(std::distance(std::filesystem::directory_iterator(scratch.path), {}));
    }

    const ScratchFolder scratch;
};

TEST_F(YStdFileStreamTest, ReadsAFileToItsEnd)
{
    Write("ten", "0123456789");
    YStdFileStream file("C:/ten", YFileMode::Read);
    char buffer[16];
    EXPECT_EQ(file.GetSize(), 10);
    // Three before the end of ten is index 7, where the digit is '7'.
    file.Seek(-3, YSeekOrigin::End);
    EXPECT_EQ(file.Read(buffer, 1), 1);
    EXPECT_EQ(buffer[0], '7');
    EXPECT_FALSE(file.IsEnd());
    file.Seek(0, YSeekOrigin::Start);
    EXPECT_EQ(file.Read(buffer, 16), 10);
    EXPECT_EQ(file.Read(buffer, 16), 0);
    EXPECT_TRUE(file.IsEnd());
    EXPECT_EQ(MessageOf([&] { file.Seek(-1, YSeekOrigin::Start); }), "Could not perform file seek.");
    // The refused seek must not count as a failed read. An exception here would fail the test by
    // itself.
    file.CheckRead();

    file.Close();
    EXPECT_FALSE(file.IsOpen());
    EXPECT_EQ(MessageOf([&] { file.Read(buffer, 1); }), "File stream is not initialized.");
    // An empty path opens the file that the stream had before.
    file.Open("", YFileMode::Read);
    EXPECT_EQ(file.Read(buffer, 16), 10);
}

TEST_F(YStdFileStreamTest, ReplacesAFileOnlyOnceItIsWhole)
{
    Write("file", "old");
    YStdFileStream file("C:/file", YFileMode::Create);
    // The new content starts empty although "old" is still in place.
    EXPECT_TRUE(file.IsEnd());
    file.WriteLine("new text");
    // Even flushed text must stay out of sight until Close.
    file.Flush();
    EXPECT_EQ(Read("file"), "old");
    file.Close();
    EXPECT_EQ(Read("file"), "new text\n");
    EXPECT_EQ(CountFiles(), 1);

    // Change works on the existing content, so cutting "new text" after three bytes leaves "new".
    file.Open("", YFileMode::Change);
    file.Seek(3, YSeekOrigin::Start);
    file.Truncate();
    file.Close();
    EXPECT_EQ(Read("file"), "new");
}

TEST_F(YStdFileStreamTest, SavesThroughALinkAndKeepsTheRights)
{
    const auto& folder = scratch.path;
    std::filesystem::create_directories(folder / "synced/music");
    std::filesystem::create_directory_symlink("synced/music", folder / "music");
    Write("synced/music/file", "old");
    std::filesystem::permissions(folder / "synced/music/file", std::filesystem::perms(0600));
    // "file" leads through an absolute link to this one, and from here through a relative link to
    // synced/music/file.
    std::filesystem::create_symlink("../synced/music/file", folder / "synced/second");
    std::filesystem::create_symlink(std::filesystem::absolute(folder / "synced/second"), folder / "file");
    // This link really lies in synced/music, so "../new" means synced/new. Resolved from the
    // spelled path music/dangling it would wrongly mean "new" in the scratch folder.
    std::filesystem::create_symlink("../new", folder / "music/dangling");

    for (const auto& [link, target] :
        {std::pair("file", "synced/music/file"), std::pair("music/dangling", "synced/new")}) {
        YStdFileStream file(YString("C:/") + link, YFileMode::Create);
        file.WriteString("new");
        file.Close();
        // Putting the new file in the link's place would cut the link off from its target.
        EXPECT_TRUE(std::filesystem::is_symlink(folder / link));
        EXPECT_EQ(Read(target), "new");
    }
    EXPECT_EQ(
        std::filesystem::status(folder / "synced/music/file").permissions(), std::filesystem::perms(0600));

    std::filesystem::create_symlink("circle", folder / "circle"); // fails like a network folder that is gone
    // One target lies in a folder that does not exist, the other behind a link to itself. Both
    // must fail and leave the link alone, as its target may come back.
    for (const char* target : {"unmounted/file", "circle/file"}) {
        std::filesystem::create_symlink(target, folder / "lost");
        EXPECT_NE(MessageOf([] { YStdFileStream("C:/lost", YFileMode::Create); }), "") << target;
        EXPECT_TRUE(std::filesystem::is_symlink(folder / "lost"));
        std::filesystem::remove(folder / "lost");
    }
}

TEST_F(YStdFileStreamTest, CreatesFilesWithTheLongestNames)
{
    // Linux file systems commonly allow 255 bytes for a name. U+4E2D takes three bytes in UTF-8,
    // so 85 of them are 255 as well, and a temporary name made by adding to either would be too
    // long.
    for (const std::u16string& name : {std::u16string(255, u'n'), std::u16string(85, u'\u4E2D')}) {
        const YString path = "C:/" + YString(name.c_str());
        YStdFileStream file(path, YFileMode::Create);
        file.WriteString("text");
        file.Close();
        EXPECT_EQ(YStdFileStream(path, YFileMode::Read).GetSize(), 4);
    }
    EXPECT_EQ(CountFiles(), 2);
}

TEST_F(YStdFileStreamTest, KeepsTheOldFileWhenWritingEndsEarly)
{
    Write("file", "old");
    try {
        YStdFileStream file("C:/file", YFileMode::Create);
        file.WriteString("half");
        // The exception destroys the stream without Close, which has to discard "half".
        throw 1;
    } catch (int) {
    }
    EXPECT_EQ(Read("file"), "old");
    EXPECT_EQ(CountFiles(), 1);
}

TEST_F(YStdFileStreamTest, ReportsAFullDisk)
{
    Write("file", "old");
    YStdFileStream full("C:/file", YFileMode::Change);
    // The text must still wait in the buffer when the limit drops, so that Flush is the call that
    // meets it.
    full.WriteString("text");

    // For a moment no file of this process may hold anything.
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // The hard limit stays as it was, because an ordinary process could not raise it again
    // afterwards.
    const rlimit nothing{0, usual.rlim_max};
    // Writing beyond the limit raises SIGXFSZ, which ends the process by default. When it is
    // ignored, the write fails with an error instead.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &nothing);
    // The messages are kept and compared once the limit is back, since reporting a failed
    // expectation may itself write to a file.
    const std::string ofFlush = MessageOf([&] { full.Flush(); });
    const std::string ofClose = MessageOf([&] { full.Close(); });
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);

    EXPECT_EQ(ofFlush, "Error writing to file \"/file\". Probably disk full.");
    EXPECT_EQ(ofClose, ofFlush);
}

TEST_F(YStdFileStreamTest, RefusesWhatItCannotOpen)
{
    Write("protected", "old");
    std::filesystem::permissions(scratch.path / "protected", std::filesystem::perms::owner_read);
    std::filesystem::create_directory(scratch.path / "folder");
    const auto messageOf = [](const char* path, YFileMode mode) {
        return MessageOf([&] { YStdFileStream(path, mode); });
    };
    // The messages show the path without its "C:".
    const auto opening = [](const std::string& path) {
        return "File \"" + path + "\" could not be opened. Make sure it exists.";
    };
    const auto creating = [](const std::string& path) {
        return "File \"" + path
            + "\" could not be created. Make sure there is no write-protected file already existing.";
    };
    EXPECT_EQ(messageOf("C:/missing", YFileMode::Read), opening("/missing"));
    EXPECT_EQ(messageOf("C:/missing", YFileMode::Change), opening("/missing"));
    EXPECT_EQ(messageOf("C:/folder", YFileMode::Read), opening("/folder"));
    EXPECT_EQ(messageOf("C:/protected", YFileMode::Change), opening("/protected"));
    // Replacing a file by renaming needs rights to the folder, not to the file, so write
    // protection has to be respected separately.
    EXPECT_EQ(messageOf("C:/protected", YFileMode::Create), creating("/protected"));
    EXPECT_EQ(messageOf("C:/folder", YFileMode::Create), creating("/folder"));
    EXPECT_EQ(messageOf("C:/missing/file", YFileMode::Create), creating("/missing/file"));
    EXPECT_EQ(messageOf("", YFileMode::Create), creating(""));
    EXPECT_EQ(Read("protected"), "old");
}

TEST_F(YStdFileStreamTest, LetsWritersMeet)
{
    std::vector<std::thread> writers;
    for (char letter = 'a'; letter < 'e'; letter++) {
        writers.emplace_back([letter] {
            for (int i = 0; i < 20; i++) {
                YStdFileStream file("C:/file", YFileMode::Create);
                file.Write(std::string(10000, letter).data(), 10000);
                file.Close();
            }
        });
    }
    for (std::thread& writer : writers) {
        writer.join();
    }
    const std::string text = Read("file");
    // Whoever closes last wins, but the file must hold one writer's letter 10000 times. The '?'
    // avoids indexing an empty text and makes the comparison fail.
    EXPECT_EQ(text, std::string(10000, text.empty() ? '?' : text[0]));
    EXPECT_EQ(CountFiles(), 1);
}

TEST_F(YStdFileStreamTest, LeavesAWholeFileWhenTheProcessIsKilled)
{
    Write("file", std::string(100000, 'z'));
    std::minstd_rand random(std::random_device{}());
    for (int round = 0; round < 20; round++) {
        // The child saves in an endless loop until it is killed, so it does not return into the
        // test framework.
        const pid_t saver = fork();
        if (saver == 0) {
            for (char letter = 'a';; letter = letter == 'z' ? 'a' : letter + 1) {
                YStdFileStream file("C:/file", YFileMode::Create);
                for (int part = 0; part < 1000; part++) {
                    file.Write(std::string(100, letter).data(), 100);
                    // Flushing after 100 bytes lets the kill hit files that are partly on disk.
                    file.Flush();
                }
                file.Close();
            }
        }
        ASSERT_GT(saver, 0);
        usleep(random() % 5000);
        kill(saver, SIGKILL);
        // Once the child is gone, nothing changes the folder while it is checked.
        waitpid(saver, nullptr, 0);

        const std::string text = Read("file");
        ASSERT_EQ(text, std::string(100000, text.empty() ? '?' : text[0]));
        ASSERT_LE(CountFiles(), 2) << "what killed savers leave behind must not pile up";
    }
}
