/*
 * Checks that a part of a source behaves like a source of its own, with positions that start at 0
 * and an end at the last byte of the part.
 */
#include "mpeg/YMPEGSubSource.h"
#include "tests/mpeg/YMemorySource.h"

#include <gtest/gtest.h>

TEST(YMPEGSubSource, GivesOnlyTheBytesOfItsRange)
{
    // A negative length gives an empty range. Start 4 with the greatest length would overflow if
    // the two were simply added, and start 100 lies behind the eight bytes there are.
    const struct {
        int64_t start, length;
        YBytes expected;
    } cases[] = {
        {2, 3, {2, 3, 4}},
        {0, 0, {}},
        {4, -1, {}},
        {4, INT64_MAX, {4, 5, 6, 7}},
        {100, 5, {}},
    };
    for (const auto& [start, length, expected] : cases) {
        YMemorySource whole({0, 1, 2, 3, 4, 5, 6, 7});
        YMPEGSubSource range(whole, start, length);
        EXPECT_EQ(ReadToEnd(range, 2), expected) << start << ", " << length;
        EXPECT_TRUE(range.IsEnd());
    }
}

TEST(YMPEGSubSource, PeeksSkipsAndSeeksInsideItsRange)
{
    YMemorySource whole({0, 1, 2, 3, 4, 5, 6, 7});
    YMPEGSubSource range(whole, 2, 4);

    range.Skip(2);
    uint8_t next[4] = {};
    // The range holds 2, 3, 4, 5 and stands before 4. Two bytes are left in it, though the whole
    // source has four.
    EXPECT_EQ(range.Peek(next, 4), 2);
    EXPECT_EQ(next[0], 4);
    EXPECT_EQ(range.GetPosition(), 2) << "peeking consumes nothing";

    range.Skip(INT64_MAX);
    EXPECT_EQ(whole.GetPosition(), 6) << "skipping stops at the end of the range";

    // Seeking is held between 0 and the length of the range, 4, and returns the position reached.
    EXPECT_EQ(range.Seek(-5), 0);
    EXPECT_EQ(range.Seek(1), 1);
    EXPECT_EQ(ReadToEnd(range, 8), (YBytes{3, 4, 5}));
    EXPECT_EQ(range.Seek(100), 4);
}
