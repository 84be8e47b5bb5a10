/*
 * Manages the one memory block that holds all channels of a sample. Setup and Assign get their
 * memory through Resize, and Release swaps the contents with those of a fresh buffer, whose
 * destructor frees the old block.
 */
#include "dsp/samples/YSampleBuffer.h"

#include "core/containers/YArray.h"

#include <algorithm>
#include <utility>

void YSampleBuffer::Resize(int32_t newChannelCount, int32_t newLength)
{
    // A new buffer already counts as one channel of length 0 but has no block, so the shape alone
    // does not tell.
    if (samples && newChannelCount == channelCount && newLength == length) {
        return;
    }
    // Frees the old block first, so that both never need memory together. With the length at 0 the
    // buffer stays consistent if the allocation throws.
    samples.reset();
    length = 0;
    // The system hands out large blocks zeroed, so that silence costs nothing.
    samples.reset(static_cast<float*>(std::calloc(newChannelCount * (size_t{2} + newLength), sizeof(float))));
    if (!samples) {
        ThrowOutOfMemory();
    }
    channelCount = newChannelCount;
    length = newLength;
}

void YSampleBuffer::Setup(int32_t newChannelCount, double newSampleRate, int32_t newLength)
{
    Resize(newChannelCount, newLength);
    sampleRate = newSampleRate;
}

YSampleBuffer& YSampleBuffer::Assign(const YSampleBuffer& other)
{
    Setup(other.channelCount, other.sampleRate, other.length);
    source = other.source;
    for (int32_t channel = 0; channel < channelCount; ++channel) {
        std::copy_n(other.GetChannel(channel), length, GetChannel(channel));
    }
    return *this;
}

void YSampleBuffer::Swap(YSampleBuffer& other) noexcept
{
    std::swap(samples, other.samples);
    std::swap(channelCount, other.channelCount);
    std::swap(length, other.length);
    std::swap(sampleRate, other.sampleRate);
    std::swap(source, other.source);
}

void YSampleBuffer::Release()
{
    YSampleBuffer empty;
    Swap(empty);
}
