#pragma once

#include "core/threads/YSharedValue.h"

#include <array>
#include <atomic>
#include <cstdint>

// What a meter measures. The reduction is fed a gain, where 1 means none; all others are fed a peak.
enum class YMeterSlot : int32_t { Input, SideChain, Output, GainReduction, FirstBand };

constexpr YMeterSlot GetBandMeterSlot(int32_t band)
{
    return static_cast<YMeterSlot>(static_cast<int32_t>(YMeterSlot::FirstBand) + band);
}

// The levels of meters that stand together, and which of the plug-in's channels they show. It knows no
// window: the sound feeds it, and YPeakMeter reads it.
class MeterGroup {
public:
    static constexpr int32_t kSlotCount = static_cast<int32_t>(GetBandMeterSlot(6));
    static constexpr int32_t kMostChannels = 8;

    explicit MeterGroup(int32_t channelLimit = kMostChannels); // of the bars of one meter

    // ---- For the sound: any thread, one at a time. None of these waits or allocates.

    void SetUp(int32_t newChannelCount, double sampleRate);
    void Feed(YMeterSlot slot, int32_t channel, double level, int32_t sampleCount); // any of the channels
    void ResetLevels();

    // ---- For the meters, at any time

    int32_t GetChannelLimit() const { return channelLimit; }
    int32_t GetChannelCount() const { return channelCount; }
    int32_t GetShownCount() const;
    int32_t GetFirstChannel() const;
    void SetFirstChannel(int32_t channel) { firstChannel = channel; }

    // Amplitudes; for the reduction, what is missing of a gain of 1. Bar 0 shows the first channel.
    double GetLevel(YMeterSlot slot, int32_t bar) const; // rises at once and falls slowly
    double GetHeldPeak(YMeterSlot slot, int32_t bar) const;
    double GetHighestPeak(YMeterSlot slot) const; // of all bars, since it was reset

    void ResetPeak(YMeterSlot slot);
    void ResetPeaks();

private:
    struct Bar {
        YSharedValue<double> energy;
        YSharedValue<double> heldPeak;
        int64_t heldFor = 0; // samples
    };

    struct Meter {
        std::array<Bar, kMostChannels> bars;
        std::atomic<double> highestPeak = 0;

        // How far the energy falls in a block of the length that was fed last.
        int32_t blockLength = 0;
        double blockDecay = 1;
    };

    Meter& GetMeter(YMeterSlot slot) { return meters[static_cast<size_t>(slot)]; }
    const Meter& GetMeter(YMeterSlot slot) const { return meters[static_cast<size_t>(slot)]; }

    const int32_t channelLimit;
    YSharedValue<int32_t> channelCount;
    YSharedValue<int32_t> firstChannel = 0; // limited when it is read, as the count may change meanwhile
    double sampleDecay;
    double holdLength; // samples
    std::array<Meter, kSlotCount> meters;
};
