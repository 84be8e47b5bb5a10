/*
 * Loads a YAF file, whose fixed header is followed by the samples of one channel after the other.
 * Header, stream size and length limit are checked before the buffer is shaped. The samples are
 * then read piece by piece straight into their channel and scaled by the amplitude of the header.
 */
#include "core/containers/TaggedTable.h"
#include "dsp/samples/AudioFiles.h"
#include "dsp/samples/SampleReading.h"
#include "dsp/samples/YSampleBuffer.h"

#include <algorithm>

namespace {

struct YAFHeader {
    int32_t magic;
    int32_t unused[8];
    int32_t sampleRate;
    int32_t channelCount;
    int32_t length;
    float amplitude;
    int32_t unusedEnd[2];
};
// The header is read in one go and the samples follow at once, so padding or a new field would
// shift them all.
static_assert(sizeof(YAFHeader) == 60);

} // namespace

// Its samples are whole numbers of 32 bits, channel after channel.
void LoadYAF(YSampleBuffer& buffer, YStream& stream)
{
    buffer.Release();
    YAFHeader header;
    if (!ReadValue(stream, header)) {
        ThrowInvalidContents("No YAF header found.");
    }
    if (header.magic != MakeTag("YAF1") || header.length <= 0
        || !IsValidFormat(header.channelCount, header.sampleRate)) {
        ThrowInvalidContents("Invalid YAF header.");
    }
    // The leading 64 bit factor makes the whole product 64 bits wide; the channels and length of a
    // header could overflow 32 bits.
    if (!HoldsBytes(stream, int64_t{4} * header.channelCount * header.length)) {
        ThrowInvalidContents("Could not load samples.");
    }
    RefuseTooLong(header.length, header.channelCount);
    buffer.Setup(header.channelCount, header.sampleRate, header.length);
    buffer.SetSource({.bits = 32, .amplitude = header.amplitude});

    // The largest integer comes out as the amplitude itself: with 0.5, the sample 2147483647
    // becomes 0.5.
    const double gain = header.amplitude / 2147483647.0;
    int32_t piece[4096];
    for (int32_t channel = 0; channel < header.channelCount; ++channel) {
        float* target = buffer.GetChannel(channel);
        for (int32_t left = header.length; left > 0;) {
            // A piece never crosses into the next channel. For 10000 samples the counts are 4096,
            // 4096 and 1808.
            const int32_t count = std::min(left, int32_t{std::size(piece)});
            if (stream.Read(piece, count * 4) < count * 4) {
                ThrowInvalidContents("Could not load samples.");
            }
            target = std::transform(piece, piece + count, target,
                [=](int32_t value) { return static_cast<float>(value * gain); });
            left -= count;
        }
    }
}
