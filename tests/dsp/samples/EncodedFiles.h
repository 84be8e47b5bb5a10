#pragma once

#include <FLAC/stream_encoder.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// The samples of the channels stand by turns.
inline std::string EncodeFLAC(const std::vector<int32_t>& samples, int channelCount, int bits, int sampleRate)
{
    // The encoder goes back to the start in the end, to write the length and the checksum there.
    struct File {
        std::string bytes;
        size_t position = 0;
    } file;
    const auto write = [](const FLAC__StreamEncoder*, const FLAC__byte* bytes, size_t size, uint32_t,
                           uint32_t, void* data) {
        auto& written = *static_cast<File*>(data);
        // Grows the string only when writing past its end. When the encoder returns to the header,
        // the bytes after it stay as they are.
        written.bytes.resize(std::max(written.bytes.size(), written.position + size));
        std::copy_n(bytes, size, written.bytes.begin() + written.position);
        written.position += size;
        return FLAC__STREAM_ENCODER_WRITE_STATUS_OK;
    };
    const auto seek = [](const FLAC__StreamEncoder*, FLAC__uint64 position, void* data) {
        static_cast<File*>(data)->position = position;
        return FLAC__STREAM_ENCODER_SEEK_STATUS_OK;
    };
    const auto tell = [](const FLAC__StreamEncoder*, FLAC__uint64* position, void* data) {
        *position = static_cast<File*>(data)->position;
        return FLAC__STREAM_ENCODER_TELL_STATUS_OK;
    };

    const std::unique_ptr<FLAC__StreamEncoder, decltype(&FLAC__stream_encoder_delete)> encoder(
        FLAC__stream_encoder_new(), FLAC__stream_encoder_delete);
    // The format must be set before the stream is initialised; the library refuses such changes
    // later.
    FLAC__stream_encoder_set_channels(encoder.get(), channelCount);
    FLAC__stream_encoder_set_bits_per_sample(encoder.get(), bits);
    FLAC__stream_encoder_set_sample_rate(encoder.get(), sampleRate);
    EXPECT_EQ(FLAC__stream_encoder_init_stream(encoder.get(), write, seek, tell, nullptr, &file),
        FLAC__STREAM_ENCODER_INIT_STATUS_OK);
    // The library counts samples per channel, not single numbers.
    EXPECT_TRUE(FLAC__stream_encoder_process_interleaved(
        encoder.get(), samples.data(), samples.size() / channelCount));
    // Writes out the last incomplete block and then goes back to the header, so the bytes are
    // complete only after this.
    EXPECT_TRUE(FLAC__stream_encoder_finish(encoder.get()));
    return file.bytes;
}

// Layer I frames of 384 samples at 32 kHz. Only the lowest of their 32 bands sounds, for which `getLevel` is
// asked once in 32 samples.
inline std::string EncodeMPEG(
    int frameCount, int channelCount, const std::function<double(int channel, int step)>& getLevel)
{
    constexpr int kBands = 32, kSteps = 12, kDepth = 15, kFullScale = 3, kFrameSize = 672;
    std::string file(frameCount * kFrameSize, '\0');
    for (int frame = 0; frame < frameCount; ++frame) {
        int place = 8 * kFrameSize * frame;
        const auto put = [&](int value, int size) {
            // Writes the highest bit first and only ever sets bits, which is why the file starts
            // out as zeros. For example, put(5, 3) at a byte's start yields 0xA0.
            for (; size-- > 0; ++place) {
                file[place / 8] |= static_cast<char>((value >> size & 1) << (7 - place % 8));
            }
        };
        put(0xFFFFE8, 24);
        put(channelCount == 1 ? 0xC0 : 0, 8);
        for (int i = 0; i < kBands * channelCount; ++i) {
            // The code 14 stands for 15 bits per sample and 0 for a band that is left out. The
            // bands come in order with their channels side by side, so the first channelCount
            // entries are the lowest band.
            put(i < channelCount ? kDepth - 1 : 0, 4);
        }
        for (int channel = 0; channel < channelCount; ++channel) {
            // Scale factor 3 is 1.0, so levels come through unscaled. Bands that are left out have
            // none.
            put(kFullScale, 6);
        }
        for (int i = 0; i < kSteps * channelCount; ++i) {
            const double level = getLevel(i % channelCount, frame * kSteps + i / channelCount);
            // Level 0.5 becomes 1.5 * 16384 - 1 = 24575. Levels must stay between -1 and 1 without
            // reaching them, as both ends would give fifteen ones, which the format does not
            // allow.
            put(static_cast<int>(std::lround((level + 1) * (1 << (kDepth - 1)))) - 1, kDepth);
        }
    }
    return file;
}
