/*
 * Loads an MPEG audio stream into a sample buffer as floats. LoadMPEG wraps the stream in an
 * adapter, OpenAudio looks at the first four bytes to find where the frames lie, and the probe
 * reads the format from there. Decode then collects the whole sound as 16 bit samples in memory,
 * and ConvertSamplesToFloat turns them into channels. All the steps share one stream position, so
 * each helper has to leave it where the next one starts reading.
 */
#include "core/containers/TaggedTable.h"
#include "dsp/samples/AudioFiles.h"
#include "dsp/samples/SampleConversion.h"
#include "dsp/samples/SampleReading.h"
#include "dsp/samples/YSampleBuffer.h"
#include "io/streams/YMemoryStream.h"
#include "mpeg/YMPEGDecoder.h"
#include "mpeg/YMPEGDemultiplexer.h"
#include "mpeg/YMPEGHeader.h"
#include "mpeg/YMPEGSubSource.h"

#include <memory>

namespace {

// What the decoder reads from.
class YMPEGInputAdapter : public YMPEGSource {
public:
    explicit YMPEGInputAdapter(YStream& stream)
        : stream(stream)
    {
    }

    int Read(void* buffer, int count) override { return stream.Read(buffer, count); }
    int Peek(void* buffer, int count) override
    {
        // Near the end fewer bytes may come than asked for, so the way back is what was really
        // read and not the requested count.
        const int got = stream.Read(buffer, count);
        stream.Seek(-got, YSeekOrigin::Current);
        return got;
    }
    int64_t Seek(int64_t position) override
    {
        stream.Seek(position, YSeekOrigin::Start);
        return stream.GetPosition();
    }
    int64_t GetPosition() override { return stream.GetPosition(); }

private:
    YStream& stream;
};

struct YChunkHeader {
    int32_t identifier = 0;
    int32_t length = 0;
};

// Here no pad byte follows a chunk of odd length.
std::unique_ptr<YMPEGSource> OpenWAVEData(YMPEGSource& input)
{
    constexpr int kFileHeaderSize = 12;
    input.Skip(kFileHeaderSize);
    for (;;) {
        YChunkHeader chunk;
        // A file without a data chunk ends here with a short read. A negative length is refused
        // because skipping by it would go backwards and could repeat the same chunks for ever.
        if (input.Read(&chunk, sizeof chunk) < int{sizeof chunk} || chunk.length < 0) {
            ThrowInvalidContents("Invalid MPEG header in WAVE file.");
        }
        if (chunk.identifier == MakeTag("data")) {
            return std::make_unique<YMPEGSubSource>(input, input.GetPosition(), chunk.length);
        }
        input.Skip(chunk.length);
    }
}

void SkipInfo(YMPEGSource& input)
{
    YChunkHeader header;
    input.Read(&header, sizeof header);
    // The length is stored highest byte first, so this one value is turned around like a single
    // sample of 4 bytes.
    SwapSampleBytes(&header.length, sizeof header.length, sizeof header.length);
    if (header.length < 0) {
        ThrowInvalidContents("Invalid MPEG header in WAVE file.");
    }
    input.Skip(header.length);
}

void SkipID3(YMPEGSource& input)
{
    uint8_t header[10] = {};
    input.Read(header, sizeof header);
    // The size has four digits of 7 bits each and does not count the 10 bytes of the header: the
    // bytes 0, 0, 2, 1 give 2 * 128 + 1 = 257.
    input.Skip((header[6] << 21) + (header[7] << 14) + (header[8] << 7) + header[9]);
}

// A header of MPEG 2.5, for 8 to 12 kHz, which the reader does not take.
bool IsLowRateHeader(const uint8_t (&bytes)[3])
{
    const int bitRateIndex = bytes[2] >> 4;
    return bytes[0] == 0xFF && (bytes[1] & 0xFE) == 0xE2 && bitRateIndex != 0 && bitRateIndex != 15
        && (bytes[2] & 0x0C) != 0x0C;
}

// A frame starts with 12 set bits. The search never goes into a frame, whose bytes may look like a header.
void FindFirstFrame(YMPEGSource& input)
{
    // When no header turns up within this many bytes, the function returns without an error, and
    // the probe in LoadMPEG has to decide about what follows.
    constexpr int kMostSkipped = 1024;
    uint8_t bytes[3];
    int highest = 0xFF;
    for (int skipped = 0; skipped < kMostSkipped && input.Peek(bytes, 3) == 3; ++skipped) {
        if ((bytes[0] == 0xFF && bytes[1] >= 0xF0 && bytes[1] <= highest) || IsLowRateHeader(bytes)) {
            return;
        }
        highest = 0xFE; // in front of the first frame, 16 set bits are padding
        input.Skip(1);
    }
}

// The part of the file that holds the audio frames.
std::unique_ptr<YMPEGSource> OpenAudio(YMPEGSource& input, int64_t inputSize)
{
    constexpr uint8_t kFirstAudioStream = 0xC0;
    int32_t identifier = 0;
    // Peek leaves the position alone, so the branches below still see the file from its first
    // byte. In a shorter file the missing bytes stay 0.
    input.Peek(&identifier, sizeof identifier);
    if (identifier == MakeTag("\0\0\1\xBA")) {
        auto demultiplexer = std::make_unique<YMPEGDemultiplexer>(input, kFirstAudioStream);
        if (!demultiplexer->Open()) {
            ThrowInvalidContents("MPEG stream header error.");
        }
        return demultiplexer;
    }
    if (identifier == MakeTag("RIFF")) {
        return OpenWAVEData(input);
    }
    if (identifier == MakeTag("INFO")) {
        SkipInfo(input);
    } else if ((identifier & 0xFFFFFF) == MakeTag("ID3\0")) {
        SkipID3(input);
    } else {
        FindFirstFrame(input);
    }
    return std::make_unique<YMPEGSubSource>(input, input.GetPosition(), inputSize);
}

YMemoryStream Decode(YMPEGSource& audio, const YMPEGHeader& header)
{
    const auto fail = [] { ThrowInvalidContents("Error decompressing MPEG stream."); };
    YMPEGDecoder decoder;
    if (!decoder.Open(audio, header)) {
        fail();
    }
    constexpr int kSampleSize = 2;
    YMemoryStream samples;
    char piece[65536];
    while (const int size = decoder.Read(piece, sizeof piece)) {
        samples.Write(piece, size);
        // Checked after each piece, so that a small file that decodes to a huge sound stops early.
        // All channels count together here, hence the channel count of 1. The limit also keeps the
        // byte count within the int32_t that LoadMPEG casts it to.
        RefuseTooLong(samples.GetSize() / kSampleSize, 1);
    }
    return samples;
}

} // namespace

void LoadMPEG(YSampleBuffer& buffer, YStream& stream)
{
    buffer.Release();
    // Declared before the audio source that is built on it, and so destroyed after it.
    YMPEGInputAdapter input(stream);
    const std::unique_ptr<YMPEGSource> audio = OpenAudio(input, stream.GetSize());
    const auto header = ProbeMPEGHeader(*audio);
    if (!header) {
        ThrowInvalidContents("Error initializing MPEG decoder.");
    }
    YMemoryStream samples = Decode(*audio, *header);
    ConvertSamplesToFloat(buffer, samples.GetBuffer().GetBytes(), static_cast<int32_t>(samples.GetSize()), 16,
        header->isStereo ? 2 : 1, false);
    // The conversion sets the shape but no rate. Setup with the same shape keeps the samples and
    // changes the rate alone.
    buffer.Setup(buffer.GetChannelCount(), header->samplingFrequency, buffer.GetLength());
}
