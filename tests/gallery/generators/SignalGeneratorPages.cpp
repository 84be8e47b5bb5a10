/*
 * Fills a signal generator with steps, operations, harmonics and a computed sample, and shows its
 * editor. The data is the same on each page; template arguments choose the kind of controls and
 * the generator's mode, and poses open the further windows. The sample has to be set before it is
 * analysed, and the mode before Compute.
 */
#include "dsp/generator/YSignalGenerator.h"
#include "gui/generators/YSignalGeneratorEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "tests/gallery/YGalleryPage.h"

#include <cmath>

namespace {

// A plucked string.
std::shared_ptr<YSampleBuffer> MakeSample()
{
    const auto sample = std::make_shared<YSampleBuffer>();
    sample->Setup(1, 44100, 44100);
    for (int32_t i = 0; i < sample->GetLength(); ++i) {
        // At 44100 samples a second, 0.03 per sample is about 210 Hz, and the other two are its
        // second and fifth harmonics. The amplitudes add up to 0.95, so the wave stays below 1.
        // After 44100 samples the decay has reached about 0.11.
        const double wave = 0.6 * std::sin(0.03 * i) + 0.2 * std::sin(0.06 * i) + 0.15 * std::sin(0.15 * i);
        sample->GetChannel(0)[i] = static_cast<float>(wave * std::exp(-i / 20000.0));
    }
    return sample;
}

class YGeneratorWindow : public YWindow {
public:
    YGeneratorWindow(YEditorMode kind, YSignalGeneratorMode mode)
        : YWindow({}, "Signal generator")
    {
        generator.shapePosition = 6.4;
        generator.steps.depth = 0.3;
        for (int32_t i = 0; i < generator.steps.count; ++i) {
            // The remainders run 0, 3, 6, 1, 4, 7, 2, 5, so the values are 1, 0.4, -0.2, 0.8, 0.2,
            // -0.4, 0.6, 0 and then repeat.
            generator.steps.values[i] = 1 - 0.2f * (i * 3 % 8);
            // Neighbouring steps differ by three types. The cast holds up to index 42, as 3 * 42
            // is 126.
            generator.steps.types[i] = static_cast<int8_t>(3 * i);
        }
        generator.operations.skew = 0.3;
        generator.operations.transformEnabled = true;
        generator.analysedSample = MakeSample();
        generator.harmonics.sampleRatio = 0.6;
        generator.harmonics.seed = 3;
        generator.AnalyseCustomSample();
        generator.mode = mode;
        generator.Compute();

        auto& editor = AddLayout<YLayoutVertical>().Add<YSignalGeneratorEditor>("editor", generator, kind);
        editor.SetCaption("Modulator shape");
        editor.minClientSize = {620, 300};
    }
    // The editor works on the generator, a member, and must go first.
    ~YGeneratorWindow() override { DeleteChildren(); }

private:
    YSignalGenerator generator;
};

template <YEditorMode kind, YSignalGeneratorMode mode = YSignalGeneratorMode::Normal>
std::unique_ptr<YControl> Make()
{
    return std::make_unique<YGeneratorWindow>(kind, mode);
}

using enum YEditorMode;
constexpr auto kHarmonics = YSignalGeneratorMode::Harmonics;

void OpenSteps(YDesktopDriver& desktop)
{
    const YControl& depth = desktop.Find("StepDepth");
    // The point is relative to the control but lies 20 pixels beyond its right edge, at half its
    // height: a control of 200 by 22 is clicked at (220, 11).
    desktop.Click({depth, YPoint{depth.size.x + 20, depth.size.y / 2}}); // its Edit button
    desktop.Click("Type17");
}

void OpenGenerator(YDesktopDriver& desktop) { desktop.Click("Generator"); }

const YGalleryPage shape("generators-signal", Make<Sliders>);
const YGalleryPage buttons("generators-signal-buttons", Make<Buttons>);
const YGalleryPage harmonics("generators-signal-harmonics", Make<Sliders, kHarmonics>);
const YGalleryPage menu(
    "generators-signal-menu", Make<Sliders>, [](YDesktopDriver& desktop) { desktop.RightClick("Viewer"); });
const YGalleryPage steps("generators-signal-steps", Make<Sliders>, OpenSteps);
const YGalleryPage advanced(
    "generators-signal-advanced", Make<Sliders>, [](YDesktopDriver& desktop) { desktop.Click("Advanced"); });
const YGalleryPage analyzer("generators-signal-analyzer", Make<Sliders, kHarmonics>, OpenGenerator);
const YGalleryPage knobs("generators-signal-analyzer-knobs", Make<Knobs, kHarmonics>, OpenGenerator);

} // namespace
