/*
 * Checks how the four bytes of an MPEG audio header are turned into version, layer, sampling
 * frequency, channels and bit rate, and which bytes are refused. Both tests run a table through
 * ProbeMPEGHeader on a fresh memory source. The probe has to leave the source where it was, so
 * that decoding can start at the same header.
 */
#include "mpeg/YMPEGHeader.h"
#include "tests/mpeg/YMemorySource.h"

#include <gtest/gtest.h>

TEST(ProbeMPEGHeader, ReadsVersionLayerRateAndChannels)
{
    // In the first row 0x94 holds bit rate index 9, which is 128,000 in Layer III, and frequency
    // index 1, which is 48,000. The top two bits of the last byte give the channels: 0xC0 alone is
    // mono, while 0x40 and 0x80 are two other ways to store two channels.
    const struct {
        YBytes bytes;
        YMPEGHeader expected;
    } cases[] = {
        {{0xFF, 0xFB, 0x94, 0x00}, {1, 3, 48000, true, 128000}},
        {{0xFF, 0xFA, 0xE0, 0xC0}, {1, 3, 44100, false, 320000}},
        {{0xFF, 0xFD, 0xA8, 0x40}, {1, 2, 32000, true, 192000}},
        {{0xFF, 0xFF, 0x10, 0x80}, {1, 1, 44100, true, 32000}},
        {{0xFF, 0xF3, 0x84, 0xC0}, {2, 3, 24000, false, 64000}},
        {{0xFF, 0xF7, 0xE8, 0x00}, {2, 1, 16000, true, 256000}},
    };
    for (const auto& [bytes, expected] : cases) {
        YMemorySource source(bytes);
        const auto header = ProbeMPEGHeader(source);
        // Ends the test on a missing header, since the lines below read through it.
        ASSERT_TRUE(header) << testing::PrintToString(bytes);
        EXPECT_EQ(header->version, expected.version);
        EXPECT_EQ(header->layer, expected.layer);
        EXPECT_EQ(header->samplingFrequency, expected.samplingFrequency);
        EXPECT_EQ(header->isStereo, expected.isStereo);
        EXPECT_EQ(header->bitRate, expected.bitRate);
        EXPECT_EQ(source.GetPosition(), 0) << "the probe consumes nothing";
    }
}

TEST(ProbeMPEGHeader, RejectsWhatIsNoUsableHeader)
{
    // The first five rows are the valid header FF FB 94 00 with one byte changed, so each is
    // refused for the reason it names.
    const struct {
        const char* what;
        YBytes bytes;
    } cases[] = {
        {"free format", {0xFF, 0xFB, 0x04, 0x00}},
        {"bit rate that isn't defined", {0xFF, 0xFB, 0xF4, 0x00}},
        {"frequency that isn't defined", {0xFF, 0xFB, 0x9C, 0x00}},
        {"layer that isn't defined", {0xFF, 0xF9, 0x94, 0x00}},
        {"damaged sync", {0xFF, 0x7B, 0x94, 0x00}},
        {"cut header", {0xFF, 0xFB, 0x94}},
        {"nothing at all", {}},
    };
    for (const auto& [what, bytes] : cases) {
        YMemorySource source(bytes);
        EXPECT_FALSE(ProbeMPEGHeader(source)) << what;
    }
}
