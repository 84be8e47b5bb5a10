#pragma once

#include "gfx/WaveformImage.h"
#include "gfx/YBitmap.h"
#include "gui/graphs/YGraph.h"

class YSampleBuffer;

// The waveform of a sample. It is drawn once for each size and view, and only copied in between.
class YAudioImageGraph : public YGraph {
public:
    // The owner keeps the sample alive and unchanged. Null shows nothing.
    void SetSample(const YSampleBuffer* shown);

    void Paint(YGraphEditor& editor, YDrawer& drawer) override;

    uint8_t blitAlpha = 200;
    YAmplitudeScale scale = YAmplitudeScale::Signed;
    YTimeAxis timeAxis = YTimeAxis::LeftToRight;

private:
    YWaveformView DescribeView(const YGraphEditor& editor) const;
    void RebuildImage(const YGraphEditor& editor, const YWaveformView& view);

    const YSampleBuffer* sample = nullptr;
    YBitmap image;
    YWaveformView imageView;
};
