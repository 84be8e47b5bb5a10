/*
 * Shows four graph editors in a grid of two columns: frequency bands, bars, and a mono and a
 * stereo waveform. The window owns the values, graphs and axis renderers, and the editors and
 * graphs hold pointers to them. One page rests the pointer on the stereo graph, the other turns
 * the wheel over two graphs and presses a border between bands.
 */
#include "dsp/samples/YSampleBuffer.h"
#include "gui/graphs/YAudioImageGraph.h"
#include "gui/graphs/YBarGraph.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/graphs/YGraphIntervals.h"
#include "gui/graphs/YLineGraphVertical.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/style/BandColors.h"
#include "tests/gallery/YGalleryPage.h"
#include "values/UnitValues.h"

#include <cmath>
#include <deque>

namespace {

// Its layers are members, so it deletes its editors first.
class YGraphsWindow : public YWindow {
public:
    YGraphsWindow()
        : YWindow({}, "Graphs")
        , table(AddLayout<YLayoutGrid>(2))
    {
        AddBands();
        AddBars();
        // The line goes into this editor alone, although AddWaveform sets it up on both calls,
        // with the same values.
        AddWaveform("Mono, with a line above it", mono, monoImage, 1).AddGraph(line);
        YGraphEditor& both = AddWaveform("Stereo, with a read-out", stereo, stereoImage, 2);
        both.cursorReadOut = both.rightAxis.hasLabels = true;
    }
    ~YGraphsWindow() override { DeleteChildren(); }

private:
    YGraphEditor& AddEditor(const char* title)
    {
        auto& editor = table.Add<YGraphEditor>(title);
        editor.SetCaption(title);
        editor.minClientSize = {520, 220};
        return editor;
    }

    void AddBands()
    {
        // Five borders separate the six intervals that the next loop adds.
        for (const double frequency : {80, 250, 800, 2500, 7000}) {
            // The deque keeps its elements in place as it grows, so this pointer stays valid. A
            // vector could move them. The levels below rely on the same.
            bands.borders.push_back(&crossovers.emplace_back(frequency));
        }
        for (const double level : {0.6, 0.42, 0.75, 0.55, 0.3, 0.66}) {
            // Taken before the interval is added, so it is that interval's own index. It selects
            // the colour and the mute flag, and both arrays need an entry for each level.
            const size_t index = bands.intervals.size();
            bands.intervals.push_back({&levels.emplace_back(level, 0, 1), BandColors[index],
                {{&muted[index], YContentData::CreateWithStdIcon(YStdIcon::Eye),
                    YContentData::CreateWithStdIcon(YStdIcon::Cancel), YAlignment::RightTop}}});
        }
        bands.handleLevel = 0.5;
        bands.selection = 2;
        bands.OnButtonClick.AddHandler<&YGraphsWindow::ToggleMute>(this);
        decibels.SetRange(-24, 24, 6, true);

        YGraphEditor& editor = AddEditor("Bands");
        editor.SetZoomable(false, false);
        editor.xAxis.renderer = &frequencies;
        editor.yAxis.renderer = &decibels;
        editor.AddGraph(bands);
    }

    void ToggleMute(YOnItemParams<YPoint>& click)
    {
        // The x of the item is the index of the interval. Its button holds a pointer to this flag,
        // so flipping it and repainting is enough.
        muted[click.item.x] = !muted[click.item.x];
        Repaint();
    }

    void AddBars()
    {
        for (size_t i = 0; i < harmonics.size(); ++i) {
            // Every second bar is lower, and all fall with the root of their number: 1, 0.32,
            // 0.58, 0.23 and so on. None exceeds 1.
            harmonics[i] = (i % 2 == 0 ? 1.0f : 0.45f) / std::sqrt(static_cast<float>(i + 1));
        }
        bars.values = harmonics;
        // Must not exceed the size of the harmonics array, and matches the end of the axis below.
        bars.count = 32;
        numbers.SetRange(0, 32, 4);
        percents.SetRange(0, 100, 25);

        YGraphEditor& editor = AddEditor("Bars");
        editor.xAxis.renderer = &numbers;
        editor.yAxis.renderer = &percents;
        editor.AddGraph(bars);
    }

    YGraphEditor& AddWaveform(
        const char* title, YSampleBuffer& sample, YAudioImageGraph& image, int32_t channels)
    {
        sample.Resize(channels, 20'000);
        for (int32_t channel = 0; channel < channels; ++channel) {
            for (int32_t i = 0; i < sample.GetLength(); ++i) {
                // The tone starts anew every 5000 samples, four times in all, and by then has
                // faded to about 0.004. The second channel is 2500 samples ahead, half a period,
                // so the two channels look different.
                const int32_t age = (i + 2500 * channel) % 5000;
                sample.GetChannel(channel)[i] =
                    static_cast<float>(std::sin(age * 0.11) * std::exp(-age / 900.0));
            }
        }
        // The image gets the address of the sample, which therefore has to be a member as well.
        image.SetSample(&sample);
        line.value = &linePosition;
        line.overlay = true;

        YGraphEditor& editor = AddEditor(title);
        editor.yAxis.range = {-1, 1};
        editor.AddGraph(image);
        return editor;
    }

    YLayoutGrid& table;
    YAxisRendererFrequencyLog frequencies{std::log10(20), std::log10(20'000)};
    YAxisRendererVolumedBValues decibels;
    YAxisRendererIntegers numbers;
    YAxisRendererPercents percents;

    std::deque<YValueFrequency> crossovers;
    std::deque<YValuePercents> levels;
    // The fifth band starts muted. The sixth has no initialiser and so is false.
    bool muted[6] = {false, false, false, false, true};
    YGraphIntervals bands;
    std::array<YSharedValue<float>, 32> harmonics;
    YBarGraph bars;
    YSampleBuffer mono, stereo;
    YAudioImageGraph monoImage, stereoImage;
    double linePosition = 0.4;
    YLineGraphVertical line;
};

const YGalleryPage page("graphs", YGalleryPage::Make<YGraphsWindow>,
    [](YDesktopDriver& desktop) { desktop.MoveTo("Stereo, with a read-out"); });

const YGalleryPage zoomed("graphs-zoomed", YGalleryPage::Make<YGraphsWindow>, [](YDesktopDriver& desktop) {
    desktop.TurnWheel({"Bars", YPoint{120, 180}}, 1);
    desktop.TurnWheel({"Bars", YPoint{120, 180}}, 1);
    for (int notch = 0; notch < 14; ++notch) {
        desktop.TurnWheel({"Mono, with a line above it", YPoint{180, 120}}, 1);
    }
    const YRect area = desktop.Find<YGraphEditor>("Bands").GetGraphArea();
    // Repeats the axis of the bands to find the border at 800 Hz. It lies at (log10(800) -
    // log10(20)) / 3, about 0.53 of the width. This holds because that editor cannot be zoomed.
    const YAxisMapping frequencies({std::log10(20), std::log10(20'000)}, area.left, area.right);
    // No release follows, so the button is still down during the move by one pixel and when the
    // picture is taken.
    desktop.Press({"Bands", YPoint{RoundPixel(frequencies.ToPixel(std::log10(800))), area.top + 40}});
    desktop.MoveBy({1, 0});
});

} // namespace
