/*
 * Checks what YStream builds on top of plain reads and writes: lines, runs of zeros, seeking and
 * copying. ForwardStream supplies those basics from a string and logs the size of each request, so
 * that a test can check both the data and the way it was fetched.
 */
#include "core/YStream.h"

#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

namespace {

// A stream that only moves forward, and remembers the counts it was asked for.
class ForwardStream : public YStream {
public:
    explicit ForwardStream(std::string data = {})
        : data(std::move(data))
    {
    }

    int32_t Read(void* buffer, int32_t count) override
    {
        counts.push_back(count);
        // copy takes what is left if that is less than count. It would throw for a position behind
        // the end, which can't occur here because position grows by no more than was taken.
        const size_t taken = data.copy(static_cast<char*>(buffer), count, position);
        position += taken;
        return static_cast<int32_t>(taken);
    }
    void Write(const void* bytes, int32_t count) override
    {
        counts.push_back(count);
        data.append(static_cast<const char*>(bytes), count);
    }
    // Counts what was read; writing appends to the data and doesn't move it.
    int64_t GetPosition() override { return static_cast<int64_t>(position); }

    std::string data;
    size_t position = 0;
    std::vector<int32_t> counts;
};

} // namespace

TEST(YStream, ReadsLines)
{
    const auto line = YLineResult::Line, full = YLineResult::BufferFull, end = YLineResult::EndOfStream;
    // The size includes the ending zero, so 4 leaves room for three characters. A line that fills
    // them is reported as BufferFull even if its line feed comes next, and that line feed then
    // yields an empty line. The s suffix keeps the zero inside its text from ending it.
    const struct {
        const char* what;
        std::string data;
        int32_t size;
        std::vector<std::pair<YLineResult, std::string>> results;
    } cases[] = {
        {"no line feed at the end", "abc", 16, {{line, "abc"}, {end, ""}}},
        {"only a carriage return", "\r", 16, {{end, ""}}},
        {"a zero ends a line", "a\0b\r\n"s, 16, {{line, "a"}, {line, "b"}, {end, ""}}},
        {"exactly full", "abc\nd", 4, {{full, "abc"}, {line, ""}, {line, "d"}, {end, ""}}},
        {"no room at all", "a", 1, {{full, ""}}},
    };
    for (const auto& [what, data, size, results] : cases) {
        ForwardStream stream(data);
        for (const auto& [result, text] : results) {
            // The question mark shows up if an empty result fails to write its ending zero.
            char buffer[16] = "?";
            EXPECT_EQ(stream.ReadLine(buffer, size), result) << what;
            EXPECT_EQ(buffer, text) << what;
        }
    }
}

TEST(YStream, ReadsTextLinesOfAnyLength)
{
    ForwardStream stream("\n\ny");
    // A line of 600 units has to come back whole, however the reader divides it. The empty line
    // after it still counts as a line; false is kept for the end of the stream.
    stream.data.insert(0, 600, 'x');
    YString text;
    EXPECT_TRUE(ReadTextLine(stream, text));
    EXPECT_EQ(text.GetLength(), 600);
    EXPECT_TRUE(ReadTextLine(stream, text));
    EXPECT_TRUE(text.IsEmpty());
    EXPECT_EQ(ToStd(ReadRequiredLine(stream)), "y");
    EXPECT_FALSE(ReadTextLine(stream, text));
    EXPECT_EQ(MessageOf([&] { ReadRequiredLine(stream); }), "Could not load a line from stream.");
}

TEST(YStream, WritesTextsAsUTF8AndZerosInPieces)
{
    ForwardStream stream;
    stream.WriteLine(YString(u"\x00E9"));
    EXPECT_EQ(stream.data, "\xC3\xA9\n");

    stream.counts.clear();
    stream.WriteZeros(2500);
    // 2500 zeros go out as two pieces of 1024 and a rest of 452.
    EXPECT_EQ(stream.counts, (std::vector<int32_t>{1024, 1024, 452}));
}

TEST(YStream, SeeksForwardByReading)
{
    ForwardStream stream(std::string(2010, 'x'));
    // The first seek reads 10 bytes to get there. The next two are already at their goal and must
    // not read at all.
    stream.Seek(10, YSeekOrigin::Start);
    stream.Seek(10, YSeekOrigin::Start);
    stream.Seek(0, YSeekOrigin::Current);
    EXPECT_EQ(stream.counts, (std::vector<int32_t>{10}));

    EXPECT_EQ(MessageOf([&] { stream.Seek(5, YSeekOrigin::Start); }),
        "Service \"backward seek in a stream\" is not implemented.");
    EXPECT_EQ(MessageOf([&] { stream.Seek(0, YSeekOrigin::End); }),
        "Service \"stream size detection\" is not implemented.");
    EXPECT_EQ(MessageOf([&] { stream.Seek(0, YSeekOrigin{3}); }), "Invalid seek origin.");
    // The refused seeks have left the position alone.
    EXPECT_EQ(stream.position, 10u);

    stream.Seek(3000, YSeekOrigin::Current);
    EXPECT_EQ(stream.position, 2010u) << "stops at the end without an error";
}

TEST(YStream, CopiesUntilAShortPiece)
{
    // The data fills two pieces of 4096 exactly, so neither is short. It takes a third read, which
    // gets nothing, to find the end, and that empty piece is not written.
    ForwardStream source(std::string(8192, 'x')), target;
    source.CopyTo(target);
    EXPECT_EQ(target.data, source.data);
    EXPECT_EQ(source.counts.size(), 3u);
    EXPECT_EQ(target.counts.size(), 2u);
}
