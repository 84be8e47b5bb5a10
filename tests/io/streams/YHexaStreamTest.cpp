/*
 * Checks a stream that writes bytes as hexadecimal digits into another stream, so that one byte
 * above is two characters below. A YMemoryStream holds the digits, and the first test compares
 * sizes and positions on both sides.
 */
#include "io/streams/YHexaStream.h"

#include "io/streams/YMemoryStream.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

TEST(YHexaStream, WritesDigitsAndReadsThemBack)
{
    std::string bytes;
    // 7 and 256 share no factor, so the first 256 rounds give every byte value once.
    for (int i = 0; i < 300; ++i) {
        bytes += static_cast<char>(i * 7);
    }
    YMemoryStream digits;
    YHexaStream stream(digits);
    stream.Write(bytes.data(), 300);
    EXPECT_EQ(digits.GetSize(), 600);
    EXPECT_EQ(stream.GetSize(), 300);

    stream.Seek(0, YSeekOrigin::Start);
    std::string back(400, '?');
    EXPECT_EQ(stream.Read(back.data(), 400), 300);
    EXPECT_EQ(back.substr(0, 300), bytes);

    stream.Seek(1, YSeekOrigin::Start);
    EXPECT_EQ(digits.GetPosition(), 2);
    EXPECT_EQ(stream.GetPosition(), 1);
}

TEST(YHexaStream, TakesLowerCaseAndRefusesOtherCharacters)
{
    YMemoryStream digits;
    YHexaStream stream(digits);
    uint8_t bytes[4] = {};
    // "0a" makes one byte; the "1" left over has no partner and is not counted.
    digits.Attach("0a1", 3);
    EXPECT_EQ(stream.Read(bytes, 4), 1) << "half a byte is none";
    EXPECT_EQ(bytes[0], 0x0A);

    // 0xC1 is 'A' with its top bit set and must not pass for a digit.
    for (const char* bad : {"0G", "0\xC1"}) {
        digits.Attach(bad, 2);
        EXPECT_EQ(
            MessageOf([&] { stream.Read(bytes, 1); }), "Invalid character to be converted to a number.");
    }
}

TEST(YHexaStream, GivesTheRestOfAStreamAsText)
{
    YMemoryStream stream;
    EXPECT_EQ(ToStd(ReadStreamAsHexText(stream, true)), "");
    stream.Write("\x00\xAB\xFF", 3);
    // The write left the position at the end, so nothing remains; with true the text starts from
    // the beginning.
    EXPECT_EQ(ToStd(ReadStreamAsHexText(stream, false)), "");
    EXPECT_EQ(ToStd(ReadStreamAsHexText(stream, true)), "00ABFF");

    stream.WriteZeros(197);
    EXPECT_EQ(ReadStreamAsHexText(stream, true).GetLength(), 400);
}
