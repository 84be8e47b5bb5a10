/*
 * Checks how bytes from a stream become clean text, and that the second argument decides whether
 * reading starts over.
 */
#include "io/streams/StreamText.h"

#include "io/streams/YMemoryStream.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

TEST(StreamText, ReadsUTF8WithTabsAndLinesOnly)
{
    YMemoryStream stream;
    // The explicit length carries the text past its zero byte, which becomes a line end. \x01 and
    // \x1F are dropped.
    stream.Write("a\tb\r\nc\0d\x01\x1F\x7F", 11);
    std::string rest = "\u201Cd\u00E9j\u00E0\u201D "; // its pieces fall on any boundary
    while (rest.size() < 900) {
        rest += rest;
    }
    stream.Write(rest.data(), static_cast<int32_t>(rest.size()));
    EXPECT_EQ(ToStd(ReadStreamText(stream, true)), "a\tb\nc\nd\x7F" + rest);
    EXPECT_EQ(ToStd(ReadStreamText(stream, false)), "");
}
