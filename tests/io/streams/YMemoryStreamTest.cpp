/*
 * Checks a growing memory stream: its capacity, overwriting, seeking and line reading. A stream
 * may also borrow bytes through Attach or share a buffer with another stream, and a write must
 * then leave the other side's bytes as they were.
 */
#include "io/streams/YMemoryStream.h"

#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

#include <climits>

using namespace std::string_literals;

namespace {

// Takes the length from GetSize, as the buffer's own size is the capacity and may be larger. The
// position plays no part.
std::string ContentOf(YMemoryStream& stream)
{
    return std::string(reinterpret_cast<const char*>(stream.GetBuffer().GetBytes()), stream.GetSize());
}

} // namespace

TEST(YMemoryStream, GrowsByDoublingFromItsFirstWrite)
{
    YMemoryStream stream;
    const std::string piece(100, 'x');
    // The first 100 bytes fit exactly; 200 doubles the capacity, and 300 no longer fits in 200, so
    // it doubles to 400.
    for (const int capacity : {100, 200, 400}) {
        stream.Write(piece.data(), 100);
        EXPECT_EQ(stream.GetBuffer().GetSize(), capacity);
    }
    EXPECT_EQ(stream.GetSize(), 300);
    stream.Compact();
    EXPECT_EQ(stream.GetBuffer().GetSize(), 300);

    EXPECT_EQ(MessageOf([&] { stream.SetCapacity(int64_t{INT_MAX} + 1); }), "Out of memory.");
    EXPECT_EQ(ContentOf(stream), std::string(300, 'x'));
}

TEST(YMemoryStream, OverwritesInTheMiddleAndAppendsAtTheEnd)
{
    YMemoryStream stream;
    stream.Write("abcdef", 6);
    stream.Seek(4, YSeekOrigin::Start);
    // Two bytes replace "ef" and the third extends the content: 4 + 3 = 7.
    stream.Write("XYZ", 3);
    EXPECT_EQ(ContentOf(stream), "abcdXYZ");
    EXPECT_TRUE(stream.IsEnd());
}

TEST(YMemoryStream, CopiesBytesOfOthersBeforeItWrites)
{
    char block[] = "abc";
    YMemoryStream borrowing;
    borrowing.Attach(block, 3);
    YMemoryStream sharing;
    sharing.ShareBuffer(borrowing.GetBuffer());

    // Two others look at these bytes, the array and the sharing stream, and both must still read
    // "abc".
    borrowing.Write("X", 1);
    EXPECT_STREQ(block, "abc");
    EXPECT_EQ(ContentOf(borrowing), "Xbc");
    EXPECT_EQ(ContentOf(sharing), "abc");

    YMemoryStream second;
    second.ShareBuffer(borrowing.GetBuffer());
    second.Seek(0, YSeekOrigin::End);
    second.Write("d", 1);
    EXPECT_EQ(ContentOf(borrowing), "Xbc");
    EXPECT_EQ(ContentOf(second), "Xbcd");
}

TEST(YMemoryStream, SeeksWithinItsContent)
{
    YMemoryStream stream;
    stream.Write("0123456789", 10);
    // The cases build on each other, since a Current offset counts from where the one before
    // stopped: 4 + 3 = 7, then -1000 stops at 0. Targets outside 0 to 10 end at the nearer edge.
    // The last offset would become 0 if it were cut to 32 bits.
    const struct {
        int64_t offset;
        YSeekOrigin origin;
        int64_t position;
    } cases[] = {
        {-5, YSeekOrigin::Start, 0},
        {4, YSeekOrigin::Start, 4},
        {3, YSeekOrigin::Current, 7},
        {-1000, YSeekOrigin::Current, 0},
        {5, YSeekOrigin::End, 10},
        {-2, YSeekOrigin::End, 8},
        {int64_t{1} << 40, YSeekOrigin::Start, 10},
    };
    for (const auto& [offset, origin, position] : cases) {
        stream.Seek(offset, origin);
        EXPECT_EQ(stream.GetPosition(), position) << offset;
    }
    EXPECT_EQ(MessageOf([&] { stream.Seek(0, YSeekOrigin{3}); }), "Invalid seek origin.");
}

TEST(YMemoryStream, ReadsLinesWithTheirZeroBytes)
{
    YMemoryStream stream;
    stream.Write("a\0b\r\ncd", 7);
    stream.Seek(0, YSeekOrigin::Start);
    char line[256];
    EXPECT_EQ(stream.ReadLine(line, sizeof(line)), YLineResult::Line);
    EXPECT_EQ(std::string(line, 4), "a\0b\0"s);
    // "cd" and its closing zero fill the three bytes, so the end of the stream is reported by the
    // next call.
    EXPECT_EQ(stream.ReadLine(line, 3), YLineResult::BufferFull);
    EXPECT_STREQ(line, "cd");
    EXPECT_EQ(stream.ReadLine(line, sizeof(line)), YLineResult::EndOfStream);
}
