#pragma once

#include "dsp/equalizer/YEqualizerBase.h"
#include "gfx/YBitmap.h"
#include "gui/window/YStyle.h"

// The pictures of the band points and of the filter types. One that cannot be loaded is empty.
struct YEqualizerPictures : YObject {
    static constexpr int32_t kTypeCount = static_cast<int32_t>(YAudioFilters::FilterType::Notch) + 1;

    // All editors share them, and they go with the last.
    static std::shared_ptr<YEqualizerPictures> Get();

    // Loads those of the types in the style's size. Those of the points serve at 100 % alone.
    void FollowZoom(const YStyle& style);

    YBitmap points[YEqualizerBase::kBandCount];
    YBitmap types[kTypeCount];
};
