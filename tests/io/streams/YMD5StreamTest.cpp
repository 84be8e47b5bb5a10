/*
 * Compares digests with known MD5 results, feeding the same text once as a whole and once byte by
 * byte. One stream serves all cases, so the order is Write, Finish, GetDigestText, and then Reset
 * before the next text.
 */
#include "io/streams/YMD5Stream.h"

#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

TEST(YMD5Stream, GivesThePublishedDigests)
{
    // Lengths 55, 56 and 64 lie around the 64-byte block: the end mark and length take 9 bytes,
    // which still fit after 55 but not after 56.
    const struct {
        std::string text;
        const char* digest;
    } cases[] = {
        {"", "D41D8CD98F00B204E9800998ECF8427E"},
        {"abc", "900150983CD24FB0D6963F7D28E17F72"},
        {std::string(55, 'a'), "EF1772B6DFF9A122358552954AD0DF65"},
        {std::string(56, 'a'), "3B0C8AC703F828B04C6C197006D17218"},
        {std::string(64, 'a'), "014842D480B571495A4A0363793F7367"},
        {std::string(1000, 'a'), "CABE45DCC9AE5B66BA86600CCA6B8BA8"},
    };
    YMD5Stream stream;
    for (const auto& [text, digest] : cases) {
        stream.Write(text.data(), static_cast<int32_t>(text.size()));
        stream.Finish();
        EXPECT_EQ(ToStd(stream.GetDigestText()), digest) << text.size();

        stream.Reset();
        for (const char byte : text) {
            stream.Write(&byte, 1);
        }
        stream.Finish();
        EXPECT_EQ(ToStd(stream.GetDigestText()), digest) << text.size() << " byte by byte";
        stream.Reset();
    }
    EXPECT_EQ(
        MessageOf([&] { stream.Read(nullptr, 1); }), "Service \"read from stream\" is not implemented.");
}
