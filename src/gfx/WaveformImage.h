#pragma once

#include "core/YColor.h"

#include <cstdint>

class YBitmap;

// The samples of a recording, one array for each channel.
struct YWaveform {
    const float* const* channels;
    int32_t channelCount;
    int32_t sampleCount;
};

enum class YTimeAxis { LeftToRight, BottomToTop };

// What is drawn of a sample.
enum class YAmplitudeScale : int32_t { Signed, Absolute, Squared, Decibels90, Decibels120 };

struct YWaveformView {
    bool operator==(const YWaveformView&) const = default;

    YTimeAxis axis = YTimeAxis::LeftToRight;
    int32_t firstSample = 0; // both must be samples of the waveform
    int32_t lastSample = 0;
    float low = -1; // the amplitudes at the far and the near edge
    float high = 1;
    YAmplitudeScale scale = YAmplitudeScale::Signed;
    YColor evenColor{}; // of the first, third and further channels
    YColor oddColor{};
    YColor singleColor{.alpha = 255}; // of the only channel, and where ranges of several meet
};

// Draws over a bitmap that has its size and background already.
void RenderWaveform(const YWaveform& waveform, YBitmap& bitmap, const YWaveformView& view);
