/*
 * Checks that the audio of one stream is taken out of an MPEG program stream and handed on as if
 * its bytes lay side by side. The tests build packs and packets by hand, and ReadAudio opens a
 * demultiplexer on them and reads it to the end. ReadAudio gives no bytes both when opening fails
 * and when there is nothing to read, so the test of failing streams calls Open itself.
 */
#include "mpeg/YMPEGDemultiplexer.h"
#include "tests/mpeg/YMemorySource.h"

#include <gtest/gtest.h>

namespace {

constexpr uint8_t kAudio = 0xC0;
constexpr uint8_t kVideo = 0xE0;

const YBytes kPackMPEG1 = {0, 0, 1, 0xBA, 0x21, 0, 1, 0, 1, 0x80, 0, 1};
// The low three bits of 0xF9 announce one stuffing byte, the 0xFF at the end, which has to be
// skipped with the pack.
const YBytes kPackMPEG2 = {0, 0, 1, 0xBA, 0x44, 0, 4, 0, 4, 1, 0, 0, 7, 0xF9, 0xFF};
const YBytes kSystemHeader = {0, 0, 1, 0xBB, 0, 6, 0x80, 0, 1, 0, 0, 1};
const YBytes kEnd = {0, 0, 1, 0xB9};

YBytes Packet(uint8_t stream, const YBytes& content)
{
    // The length takes two bytes, high one first, and counts the packet's own header as part of
    // the content. Content must stay below 65,536 bytes to fit.
    const auto size = content.size();
    return YBytes{0, 0, 1, stream, static_cast<uint8_t>(size >> 8), static_cast<uint8_t>(size)} + content;
}

YBytes ReadAudio(const YBytes& programStream, int pieceSize = 4096)
{
    YMemorySource source(programStream);
    YMPEGDemultiplexer audio(source, kAudio);
    return audio.Open() ? ReadToEnd(audio, pieceSize) : YBytes{};
}

} // namespace

TEST(YMPEGDemultiplexer, StripsEveryKindOfPacketHeader)
{
    const struct {
        const char* what;
        YBytes header;
    } cases[] = {
        {"MPEG-1 without time stamps", {0x0F}},
        {"MPEG-1 with stuffing and buffer size", {0xFF, 0xFF, 0x40, 0x20, 0x0F}},
        {"MPEG-1 with one time stamp", {0x21, 0, 1, 0, 1}},
        {"MPEG-1 with everything", {0xFF, 0x40, 0x20, 0x31, 0, 1, 0, 1, 0x11, 0, 1, 0, 1}},
        {"MPEG-2 without time stamps", {0x80, 0, 0}},
        {"MPEG-2 with a time stamp and stuffing", {0x84, 0x80, 7, 0x21, 0, 1, 0, 1, 0xFF, 0xFF}},
    };
    // The frame starts with 0xFF, the value that also serves as stuffing in MPEG-1 packets, so
    // stripping must stop exactly where the header ends.
    const YBytes frame = {0xFF, 0xFB, 0x94, 0x00};
    for (const auto& [what, header] : cases) {
        // The pack is of MPEG-1 even for the MPEG-2 headers, so the kind of header has to be told
        // from the packet itself.
        EXPECT_EQ(ReadAudio(kPackMPEG1 + Packet(kAudio, header + frame)), frame) << what;
    }
}

TEST(YMPEGDemultiplexer, JoinsThePacketsOfItsStreamAlone)
{
    // A complete audio packet inside a video packet. Its 99 would turn up if the video were
    // searched for start codes instead of being skipped by its length.
    const YBytes hiddenAudio = Packet(kAudio, {0x0F, 99});
    const YBytes programStream = kPackMPEG2 + kSystemHeader + Packet(kVideo, hiddenAudio)
        + Packet(kAudio, {0x80, 0, 0, 1, 2, 3}) + Packet(kAudio, {0x80, 0, 0}) + YBytes{0, 0, 55, 1}
        + kPackMPEG2 + Packet(0xC1, {0x80, 0, 0, 77}) + Packet(kAudio, {0x80, 0, 0, 4, 5}) + kEnd;

    // In pieces of two, the second read has to join 3 and 4 across an empty packet, stray bytes, a
    // pack and a foreign stream. A short read there would end ReadToEnd too early.
    for (const int pieceSize : {1, 2, 4096}) {
        EXPECT_EQ(ReadAudio(programStream, pieceSize), (YBytes{1, 2, 3, 4, 5})) << pieceSize;
    }

    YMemorySource source(programStream);
    YMPEGDemultiplexer audio(source, kAudio);
    ASSERT_TRUE(audio.Open());
    audio.Skip(2);
    uint8_t next[2] = {};
    EXPECT_EQ(audio.Peek(next, 2), 2) << "peeking reaches into the next packet";
    EXPECT_EQ(next[1], 4);
    // The position counts bytes of audio, not of the program stream, and peeking leaves it alone.
    EXPECT_EQ(audio.GetPosition(), 2);
}

TEST(YMPEGDemultiplexer, FailsWithoutAPacketOfItsStream)
{
    for (const YBytes& bytes : {YBytes{}, kPackMPEG1, kPackMPEG1 + Packet(kVideo, {0x0F, 1, 2}) + kEnd}) {
        YMemorySource source(bytes);
        EXPECT_FALSE(YMPEGDemultiplexer(source, kAudio).Open());
    }
}

TEST(YMPEGDemultiplexer, KeepsInsideCutAndDamagedPackets)
{
    const YBytes packet = Packet(kAudio, {0x80, 0, 0, 1, 2, 3});
    // The packet announces six bytes and has five: three of header, then 1 and 2.
    EXPECT_EQ(ReadAudio({packet.begin(), packet.end() - 1}), (YBytes{1, 2}));
    // The cut falls between the two bytes of the length.
    EXPECT_EQ(ReadAudio({packet.begin(), packet.begin() + 5}), YBytes{});

    // The header claims 200 more bytes in a packet that has one. Skipping them all would swallow
    // the good packet at the end.
    const YBytes headerBeyondItsPacket = Packet(kAudio, {0x80, 0, 200, 1});
    const YBytes nothingButStuffing = Packet(kAudio, YBytes(20, 0xFF));
    EXPECT_EQ(ReadAudio(headerBeyondItsPacket + nothingButStuffing + packet), (YBytes{1, 2, 3}));
}
