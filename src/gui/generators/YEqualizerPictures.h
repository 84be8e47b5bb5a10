#pragma once

#include "dsp/equalizer/YEqualizerBase.h"
#include "gfx/YBitmap.h"

// The pictures of the band points and of the filter types. One that cannot be loaded is empty.
struct YEqualizerPictures : YObject {
    static constexpr int32_t kTypeCount = static_cast<int32_t>(YAudioFilters::FilterType::Notch) + 1;

    // All editors share them, and they go with the last.
    static std::shared_ptr<YEqualizerPictures> Get();

    YBitmap points[YEqualizerBase::kBandCount];
    YBitmap types[kTypeCount];
};
