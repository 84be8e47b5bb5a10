#include "dsp/samples/AudioFiles.h"
#include "tests/dsp/samples/SampleFiles.h"

#include <FLAC/stream_encoder.h>

#include <memory>
#include <stdexcept>
#include <vector>

namespace {

constexpr int kLength = 5000;

// The encoder goes back to the start in the end, to write the length and the checksum there.
struct YFLACFile {
    std::string bytes;
    size_t position = 0;
};

FLAC__StreamEncoderWriteStatus Write(
    const FLAC__StreamEncoder*, const FLAC__byte* bytes, size_t size, uint32_t, uint32_t, void* data)
{
    auto& file = *static_cast<YFLACFile*>(data);
    file.bytes.resize(std::max(file.bytes.size(), file.position + size));
    std::copy_n(bytes, size, file.bytes.begin() + file.position);
    file.position += size;
    return FLAC__STREAM_ENCODER_WRITE_STATUS_OK;
}

FLAC__StreamEncoderSeekStatus Seek(const FLAC__StreamEncoder*, FLAC__uint64 position, void* data)
{
    static_cast<YFLACFile*>(data)->position = position;
    return FLAC__STREAM_ENCODER_SEEK_STATUS_OK;
}

FLAC__StreamEncoderTellStatus Tell(const FLAC__StreamEncoder*, FLAC__uint64* position, void* data)
{
    *position = static_cast<YFLACFile*>(data)->position;
    return FLAC__STREAM_ENCODER_TELL_STATUS_OK;
}

std::string File(int channelCount, int bits, int sampleRate = 44100)
{
    std::vector<FLAC__int32> samples;
    for (int frame = 0; frame < kLength; ++frame) {
        for (int channel = 0; channel < channelCount; ++channel) {
            samples.push_back(static_cast<FLAC__int32>(GetWholeLevel(channel, frame, bits)));
        }
    }
    YFLACFile file;
    const std::unique_ptr<FLAC__StreamEncoder, decltype(&FLAC__stream_encoder_delete)> encoder(
        FLAC__stream_encoder_new(), FLAC__stream_encoder_delete);
    FLAC__stream_encoder_set_channels(encoder.get(), channelCount);
    FLAC__stream_encoder_set_bits_per_sample(encoder.get(), bits);
    FLAC__stream_encoder_set_sample_rate(encoder.get(), sampleRate);
    EXPECT_EQ(FLAC__stream_encoder_init_stream(encoder.get(), Write, Seek, Tell, nullptr, &file),
        FLAC__STREAM_ENCODER_INIT_STATUS_OK);
    EXPECT_TRUE(FLAC__stream_encoder_process_interleaved(encoder.get(), samples.data(), kLength));
    EXPECT_TRUE(FLAC__stream_encoder_finish(encoder.get()));
    return file.bytes;
}

} // namespace

TEST(FLACReader, ReadsEveryDepth)
{
    const struct {
        int channelCount, bits;
    } cases[] = {{1, 8}, {2, 12}, {2, 16}, {8, 24}, {2, 32}};
    for (const auto& [channelCount, bits] : cases) {
        SCOPED_TRACE(bits);
        YSampleBuffer buffer;
        Load(LoadFLAC, buffer, File(channelCount, bits, 48000));
        ExpectLevels(buffer, channelCount, kLength, bits);
        EXPECT_EQ(buffer.GetSampleRate(), 48000);
    }
}

TEST(FLACReader, RefusesCutDamagedAndUnsuitableFiles)
{
    const std::string good = File(2, 16);
    std::string damaged = good;
    damaged[good.size() / 2] ^= 1;

    // The channel count of the stream stands in three bits of the 21st byte, that of a frame in the frame.
    std::string otherChannels = good;
    otherChannels[20] ^= 4;

    std::string withoutLength = good;
    withoutLength[21] &= '\xF0';
    std::fill_n(withoutLength.begin() + 22, 4, '\0');

    for (const std::string& file : {std::string(), std::string("RIFF0000WAVE"), good.substr(0, 30),
             good.substr(0, good.size() - 100), damaged, otherChannels, withoutLength, File(1, 16, 8000)}) {
        EXPECT_EQ(FailureOf(LoadFLAC, file), "Could not load flac file.");
    }
}

TEST(FLACReader, LetsAnExceptionOfTheStreamPass)
{
    class YFailingStream : public YStream {
    public:
        int32_t Read(void*, int32_t) override { throw std::runtime_error("disk removed"); }
    };
    YFailingStream stream;
    YSampleBuffer buffer;
    EXPECT_THROW(LoadFLAC(buffer, stream), std::runtime_error);
}
