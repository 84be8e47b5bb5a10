/*
 * Checks a stream that compresses into, or decompresses from, another stream. Compress and
 * Decompress make up the round trip: Compress has to call Terminate to finish the data, and it
 * rewinds the target so that Decompress can start at once. Other tests cover damaged input,
 * seeking, and the complaint about a compressor that was not terminated.
 */
#include "io/streams/YZLibStream.h"

#include "io/streams/YMemoryStream.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

namespace {

// Text that still takes several blocks when it is compressed.
std::string Noise(size_t size)
{
    std::string bytes;
    uint32_t state = 1;
    while (bytes.size() < size) {
        // The unsigned state wraps at 32 bits, so each run gives the same bytes. The top eight
        // bits are used because the low bits of such a generator repeat after a few steps.
        state = state * 214013 + 2531011;
        bytes += static_cast<char>(state >> 24);
    }
    return bytes;
}

void Compress(const std::string& bytes, YStream& target, int32_t quality = 100)
{
    YZLibStream stream;
    stream.Open(target, YZLibMode::Compress, quality);
    stream.Write(bytes.data(), static_cast<int32_t>(bytes.size()));
    // The position counts the bytes before compression.
    EXPECT_EQ(stream.GetPosition(), static_cast<int64_t>(bytes.size()));
    stream.Terminate();
    target.Seek(0, YSeekOrigin::Start);
}

// Reads in pieces until a short one, as all readers do.
std::string Decompress(YStream& source, int32_t pieceSize)
{
    YZLibStream stream;
    stream.Open(source, YZLibMode::Decompress);
    std::string bytes, piece(pieceSize, '\0');
    int32_t count;
    // Data that ends with a full piece takes one more read, which gives 0: 8192 bytes in pieces of
    // 4096 need three reads.
    do {
        count = stream.Read(piece.data(), pieceSize);
        bytes.append(piece, 0, count);
    } while (count == pieceSize);
    return bytes;
}

} // namespace

TEST(YZLibStream, GivesBackWhatWasCompressed)
{
    // Also sizes that end exactly with a full piece.
    for (const size_t size : {0, 1, 5000, 4096, 8192, 100000}) {
        const std::string bytes = Noise(size);
        for (const int32_t pieceSize : {1, 4096}) {
            YMemoryStream compressed;
            Compress(bytes, compressed);
            EXPECT_EQ(Decompress(compressed, pieceSize), bytes) << size << ' ' << pieceSize;
        }
    }
}

TEST(YZLibStream, QualityPicksTheLevel)
{
    const std::string bytes(10000, 'x');
    YMemoryStream best;
    Compress(bytes, best);
    // A zlib header: the top two bits of 0xDA are 3, the mark of the strongest compression.
    EXPECT_EQ(best.GetCurrentData()[0], 0x78);
    EXPECT_EQ(best.GetCurrentData()[1], 0xDA);
    EXPECT_LT(best.GetSize(), 100);
    // At low quality the bytes are stored unpacked, so the header and checksum make the result
    // longer than its input. A negative quality must act like the low end.
    for (const int32_t quality : {10, 0, -50}) {
        YMemoryStream stored;
        Compress(bytes, stored, quality);
        EXPECT_GT(stored.GetSize(), 10000) << quality;
    }
}

TEST(YZLibStream, ReportsDamagedAndShortenedData)
{
    const char* const message = "Source compressed stream has invalid content.";
    // Without a failure the text is empty, so a missing exception shows up as a wrong message.
    const auto failureOf = [](YStream& source) {
        try {
            Decompress(source, 4096);
        } catch (const YException& failure) {
            return std::pair(ToStd(failure.GetMessage()), failure.GetKind());
        }
        return std::pair(std::string(), YErrorKind::General);
    };
    YMemoryStream plain;
    plain.Attach("<?xml version=\"1.0\"?>", 21);
    EXPECT_EQ(failureOf(plain), std::pair(std::string(message), YErrorKind::StreamData));

    YMemoryStream whole;
    Compress(Noise(5000), whole);
    YMemoryStream shortened;
    // Compress has rewound the stream, so the current data is its first byte. The byte cut off
    // belongs to the checksum at the end, so the content itself is complete.
    shortened.Attach(whole.GetCurrentData(), static_cast<int32_t>(whole.GetSize()) - 1);
    EXPECT_EQ(failureOf(shortened), std::pair(std::string(message), YErrorKind::General));
}

TEST(YZLibStream, SkipsForward)
{
    const std::string bytes = Noise(5000);
    YMemoryStream compressed;
    Compress(bytes, compressed);
    YZLibStream stream;
    stream.Open(compressed, YZLibMode::Decompress);
    stream.Seek(3000, YSeekOrigin::Current);
    char byte;
    stream.Read(&byte, 1);
    EXPECT_EQ(byte, bytes[3000]);
    // The unpacked size is not known in advance, so there is no end to count from.
    EXPECT_EQ(MessageOf([&] { stream.Seek(0, YSeekOrigin::End); }),
        "Service \"stream size detection\" is not implemented.");
}

TEST(YZLibStream, InsistsOnItsEnd)
{
    const char* const message = "ZLIB stream has not been terminated.";
    YMemoryStream target;
    // The complaint comes from the destructor, as nothing else runs after Open.
    EXPECT_EQ(MessageOf([&] {
        YZLibStream stream;
        stream.Open(target, YZLibMode::Compress);
    }),
        message);
    EXPECT_EQ(MessageOf([&] {
        YZLibStream stream;
        stream.Open(target, YZLibMode::Compress);
        // While this exception is passing, the destructor must keep quiet: a second one would end
        // the program.
        throw YException("Disk full.");
    }),
        "Disk full.");

    YZLibStream stream;
    stream.Open(target, YZLibMode::Compress);
    EXPECT_EQ(MessageOf([&] { stream.Open(target, YZLibMode::Decompress); }), message);
    // The refused Open leaves the compressor open, and it still has to be finished before the test
    // ends.
    stream.Terminate();
    stream.Close();
}
