#include "io/streams/StreamText.h"

#include "io/streams/YMemoryStream.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

TEST(StreamText, KeepsTabsAndLinesOnly)
{
    YMemoryStream stream;
    stream.Write("a\tb\r\nc\0d\x01\x1F\x7F", 11);
    const std::string rest(300, 'x');
    stream.Write(rest.data(), 300);
    EXPECT_EQ(ToStd(ReadStreamText(stream, true)), "a\tb\nc\nd\x7F" + rest);
    EXPECT_EQ(ToStd(ReadStreamText(stream, false)), "");
}
