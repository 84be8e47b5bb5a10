#pragma once

#include <cstdint>
#include <cstdlib>
#include <memory>

// How the file held the samples.
struct YSampleSource {
    int32_t bits = 16;
    bool isFloat = true;
    float amplitude = 0; // what full scale stands for, where the file says so
};

// A decoded audio sample: up to 8 channels of the same length. Each has a zero before its first sample and
// one after its last, for readers that interpolate.
class YSampleBuffer {
public:
    static constexpr int32_t kMostChannels = 8;

    YSampleBuffer() = default;
    YSampleBuffer(const YSampleBuffer&) = delete;
    YSampleBuffer& operator=(const YSampleBuffer&) = delete;

    // Both keep the samples of an unchanged shape; else all become silent.
    void Resize(int32_t newChannelCount, int32_t newLength);
    void Setup(int32_t newChannelCount, double newSampleRate, int32_t newLength);
    void SetSource(const YSampleSource& newSource) { source = newSource; }

    YSampleBuffer& Assign(const YSampleBuffer& other);
    void Swap(YSampleBuffer& other) noexcept; // moves no samples
    void Release(); // as new: no samples, 44100 Hz

    int32_t GetChannelCount() const { return channelCount; }
    int32_t GetLength() const { return length; }
    double GetSampleRate() const { return sampleRate; }
    const YSampleSource& GetSource() const { return source; }

    // Null as long as the buffer has never had a shape.
    float* GetChannel(int32_t channel) { return samples ? samples.get() + GetStart(channel) : nullptr; }
    const float* GetChannel(int32_t channel) const
    {
        return const_cast<YSampleBuffer*>(this)->GetChannel(channel);
    }

private:
    struct FreeBlock {
        void operator()(float* block) const { std::free(block); }
    };

    size_t GetStart(int32_t channel) const { return channel * (size_t{2} + length) + 1; }

    std::unique_ptr<float[], FreeBlock> samples; // channel after channel
    int32_t channelCount = 1;
    int32_t length = 0;
    double sampleRate = 44100;
    YSampleSource source;
};
