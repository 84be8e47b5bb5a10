/*
 * Shows a waveform from a cached bitmap. Each paint describes what the editor shows as sample
 * indexes, amplitudes and opaque colours, and compares that and the area's size with what the
 * bitmap was made for. Where they differ the bitmap is filled anew, and in either case it is
 * blended onto the graph.
 */
#include "gui/graphs/YAudioImageGraph.h"

#include "dsp/samples/YSampleBuffer.h"
#include "gfx/YDrawer.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/window/YRenderer.h"
#include "gui/window/YStyle.h"

void YAudioImageGraph::SetSample(const YSampleBuffer* shown)
{
    sample = shown;
    // The view does not say which sample it belongs to, so without this another sample of the same
    // length would keep the old picture.
    image.Release();
}

void YAudioImageGraph::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    if (!sample || sample->GetLength() < 1) {
        return;
    }
    const YRect& area = editor.GetGraphArea();
    const YWaveformView view = DescribeView(editor);
    if (view != imageView || image.GetWidth() != area.GetWidth() || image.GetHeight() != area.GetHeight()) {
        RebuildImage(editor, view);
    }
    drawer.BitBlt(area, image, {}, blitAlpha, YColorOp::Alphablend);
}

YWaveformView YAudioImageGraph::DescribeView(const YGraphEditor& editor) const
{
    const bool isTurned = timeAxis == YTimeAxis::BottomToTop;
    const YGraphRange& times = isTurned ? editor.GetView().y : editor.GetView().x;
    const YGraphRange amplitudes = YGraphRange{scale == YAmplitudeScale::Signed ? -1.0 : 0.0, 1}.GetPart(
        isTurned ? editor.GetView().x : editor.GetView().y);

    // A fraction of 1 would be one past the end: of 1000 samples it gives 999. The clamp needs a
    // length of at least 1, which Paint has checked.
    const auto sampleAt = [length = sample->GetLength()](double fraction) {
        return static_cast<int32_t>(std::clamp(fraction * length, 0.0, length - 1.0));
    };
    // The waveform is opaque in the bitmap, as blitAlpha makes the whole of it translucent later.
    const auto opaque = [&editor](YStdColor name) {
        YColor color = editor.GetColor(name);
        color.alpha = 255;
        return color;
    };
    return {timeAxis, sampleAt(times.from), sampleAt(times.to), static_cast<float>(amplitudes.from),
        static_cast<float>(amplitudes.to), scale, opaque(YStdColor::Blue), opaque(YStdColor::Red),
        opaque(YStdColor::Shape)};
}

void YAudioImageGraph::RebuildImage(const YGraphEditor& editor, const YWaveformView& view)
{
    constexpr YColor kClear{255, 255, 255, 0};
    const YRect& area = editor.GetGraphArea();
    image.SetSize({area.GetWidth(), area.GetHeight()}, YBitmapMemory::Plain);
    std::fill_n(image.GetPixels(), int64_t{area.GetWidth()} * area.GetHeight(), kClear);

    std::vector<const float*> channels;
    for (int32_t channel = 0; channel < sample->GetChannelCount(); ++channel) {
        channels.push_back(sample->GetChannel(channel));
    }
    RenderWaveform({channels.data(), sample->GetChannelCount(), sample->GetLength()}, image, view);
    editor.GetStyle().GetRenderer().UpdateBitmap(image);
    // Stored last, as the view that the next paint compares with.
    imageView = view;
}
