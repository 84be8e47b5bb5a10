/*
 * Draws the samples of a recording as traces along one axis of a bitmap, one trace for each
 * channel. RenderWaveform picks sample range and colour and hands each channel to WaveformPainter.
 * That joins the samples with lines while there is at least one pixel for each, and otherwise
 * draws one bar for each pixel. Both ways find positions through PositionOf. Bars leave a mark in
 * the alpha of their pixels, by which a later channel knows them, and the blur follows once all
 * channels are drawn.
 */
#include "gfx/WaveformImage.h"

#include "core/YException.h"
#include "gfx/BitmapTransforms.h"
#include "gfx/ColorOperations.h"
#include "gfx/Raster.h"
#include "ipp/ipp.h"

#include <cmath>

namespace {

// Also the mark by which DrawBar knows a pixel of an earlier trace, so the background must not
// have this alpha.
constexpr uint8_t kTraceAlpha = 240;
constexpr float kBlurStrength = 0.2f;

// Maps loudness to a scale where amplitude 1 gives 1 and the threshold about 0. With a range of
// 90, 0.1 gives 1 - 20 / 90, about 0.78. The threshold also keeps zero away from the logarithm.
double ToDecibels(double amplitude, double silence, double range)
{
    return amplitude < silence ? 0 : 1 + 20 * std::log10(amplitude) * (1 / range);
}

double ApplyScale(double sample, YAmplitudeScale scale)
{
    switch (scale) {
    case YAmplitudeScale::Signed: return sample;
    case YAmplitudeScale::Absolute: return std::abs(sample);
    case YAmplitudeScale::Squared: return sample * sample;
    case YAmplitudeScale::Decibels90: return ToDecibels(std::abs(sample), 3.16227766e-5, 90);
    case YAmplitudeScale::Decibels120: return ToDecibels(std::abs(sample), 1e-6, 120);
    }
    return sample;
}

// Draws the traces of one view, each over the ones before.
class WaveformPainter {
public:
    WaveformPainter(YBitmap& bitmap, const YWaveformView& view)
        : bitmap(bitmap)
        , view(view)
        , isHorizontal(view.axis == YTimeAxis::LeftToRight)
        , timeLength(isHorizontal ? bitmap.GetWidth() : bitmap.GetHeight())
        , amplitudeLength(isHorizontal ? bitmap.GetHeight() : bitmap.GetWidth())
        , pixelsPerUnit(amplitudeLength / (static_cast<double>(view.high) - view.low))
    {
    }

    void DrawTrace(const float* samples, int32_t count, YColor color)
    {
        // With more samples than pixels, each pixel has at least one sample, which DrawRanges
        // needs for its minimum and maximum.
        if (count <= timeLength) {
            color.alpha = kTraceAlpha;
            DrawLines(samples, count, color);
        } else {
            DrawRanges(samples, count, color);
        }
    }

private:
    YVector2DT<int> PointAt(int32_t time, int32_t amplitude) const
    {
        return isHorizontal ? YVector2DT<int>{time, amplitude} : YVector2DT<int>{amplitude, time};
    }

    // Recordings may hold any number; the line's own clipping deals with points far away.
    int32_t PositionOf(double sample) const
    {
        // The high amplitude lands on 0 and the low one on amplitudeLength: with 100 pixels for -1
        // to 1, 0 lands on 50.
        const double position = (view.high - ApplyScale(sample, view.scale)) * pixelsPerUnit;
        // Converting a double outside the range of int32_t is undefined, so it is limited first;
        // fmax also turns NaN into INT32_MIN.
        return static_cast<int32_t>(std::fmin(std::fmax(position, INT32_MIN), INT32_MAX));
    }

    void DrawLines(const float* samples, int32_t count, YColor color)
    {
        YVector2DT<int>& pen = bitmap.penPosition;
        if (count == 1) {
            const int32_t amplitude = PositionOf(samples[0]);
            pen = PointAt(isHorizontal ? 0 : timeLength, amplitude);
            return DrawLineTo(PointAt(isHorizontal ? timeLength : 0, amplitude), color);
        }
        pen = PointAt(isHorizontal ? 0 : timeLength - 1, amplitudeLength / 2);
        // The last sample lands one past the last pixel: 5 samples on 100 pixels get 0, 25, 50, 75
        // and 100. A single sample, which would divide by zero, was handled above.
        const double step = static_cast<double>(timeLength) / (count - 1);
        for (int32_t i = 0; i < count; ++i) {
            const auto time = static_cast<int32_t>((isHorizontal ? i : count - 1 - i) * step);
            DrawLineTo(PointAt(time, PositionOf(samples[i])), color);
        }
    }

    void DrawLineTo(const YVector2DT<int>& point, YColor color)
    {
        YVector2DT<int>& pen = bitmap.penPosition;
        if (point != pen) {
            Raster::DrawLine<YColorOp::Copy>(bitmap, pen, point, color);
            pen = point;
        }
    }

    // One bar for each pixel of the time axis, from the smallest to the largest of its samples. It reaches
    // its neighbour, so that the trace has no gaps.
    void DrawRanges(const float* samples, int32_t count, YColor color)
    {
        float previousLowest = 0;
        float previousHighest = 0;
        for (int32_t time = 0; time < timeLength; ++time) {
            // The products need 64 bits for long recordings. The ranges meet without overlap: 10
            // samples on 4 pixels give 0-1, 2-4, 5-6 and 7-9.
            const auto first = static_cast<int32_t>(int64_t{time} * count / timeLength);
            const auto end = static_cast<int32_t>((int64_t{time} + 1) * count / timeLength);
            float lowest = 0;
            float highest = 0;
            ippsMinMax_32f(samples + first, end - first, &lowest, &highest);
            // After a bar from 0.1 to 0.2, a range of 0.5 to 0.6 is widened to 0.2 to 0.6. The
            // zeros at the start make the first bar touch zero.
            lowest = std::min(std::max(lowest, -1.0f), previousHighest);
            highest = std::max(std::min(highest, 1.0f), previousLowest);
            previousLowest = lowest;
            previousHighest = highest;

            // The other scales fold negative samples upwards. In Absolute, the ends of -0.8 to 0.3
            // alone would give a bar from 0.3 to 0.8, although the range includes zero, so it runs
            // from 0.8 to the far edge.
            const bool isFromZero = view.scale != YAmplitudeScale::Signed && lowest < 0 && highest > 0;
            const int32_t near = PositionOf(isFromZero ? std::max(-lowest, highest) : highest);
            const int32_t far = isFromZero ? amplitudeLength - 1 : PositionOf(lowest);
            DrawBar(isHorizontal ? time : timeLength - 1 - time, near, far, color);
        }
    }

    void DrawBar(int32_t time, int32_t from, int32_t to, YColor color)
    {
        const YVector2DT<int> start = PointAt(time, std::min(from, to));
        const YVector2DT<int> end = PointAt(time, std::max(from, to));
        const YRect bar = YRect{start.x, start.y, end.x, end.y}.ClippedTo(bitmap.GetDrawingArea());
        for (int32_t y = bar.top; y <= bar.bottom; ++y) {
            for (int32_t x = bar.left; x <= bar.right; ++x) {
                YColor& pixel = bitmap.GetRow(y)[x];
                if (pixel.alpha == kTraceAlpha) { // of another channel, whose colour would darken this one
                    pixel = view.singleColor;
                } else {
                    BlendPixel<YColorOp::Modulate>(pixel, color, 255);
                }
                pixel.alpha = kTraceAlpha;
            }
        }
    }

    YBitmap& bitmap;
    const YWaveformView& view;
    // Declared before the lengths, and they before pixelsPerUnit, because members are initialized
    // in this order and use the earlier ones.
    bool isHorizontal;
    int32_t timeLength;
    int32_t amplitudeLength;
    double pixelsPerUnit;
};

} // namespace

void RenderWaveform(const YWaveform& waveform, YBitmap& bitmap, const YWaveformView& view)
{
    if (bitmap.GetWidth() <= 0) {
        throw YException("Bitmap is not initialized.");
    }
    if (waveform.sampleCount < 1) {
        return;
    }
    WaveformPainter painter(bitmap, view);
    const int32_t count = view.lastSample - view.firstSample + 1;
    for (int32_t channel = 0; count > 0 && channel < waveform.channelCount; ++channel) {
        const YColor color = waveform.channelCount == 1 ? view.singleColor
            : channel % 2 == 0                          ? view.evenColor
                                                        : view.oddColor;
        painter.DrawTrace(waveform.channels[channel] + view.firstSample, count, color);
    }
    Blur(bitmap, kBlurStrength);
}
