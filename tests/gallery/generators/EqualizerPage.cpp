/*
 * Shows the equalizer editor within the advanced settings of a dynamics processor, and alone with
 * areas, a cut line and a panel of controls for each band. Both windows take their data from
 * Follower, a base listed first, so it exists before the controls that point into it and outlives
 * them. In the second window the controls write straight into the bands and then tell the editor,
 * which is how graph and panels stay in step.
 */
#include "core/text/NumberText.h"
#include "dsp/equalizer/BandTexts.h"
#include "dsp/filters/YSideChainFilter.h"
#include "dsp/followers/YAttackReleaseProcessor.h"
#include "gui/generators/YBandWindow.h"
#include "gui/generators/YDynamicsProcessorAdvancedSettings.h"
#include "gui/generators/YEqualizerEditor.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/style/BandColors.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YValueButton.h"
#include "tests/gallery/YGalleryPage.h"
#include "values/UnitValues.h"

namespace {

using YAudioFilters::FilterType;

struct Follower {
    Follower()
    {
        YEqualizerProcessor& equalizer = sideChain.equalizer;
        // The x values are decimal logarithms of the frequency: 1.9 is about 79 Hz and 3.1 about
        // 1260 Hz. Bands that are not set here keep their defaults.
        equalizer.bands[0] = {.x = 1.9, .y = 9, .type = FilterType::LowShelf};
        equalizer.bands[2] = {.x = 2.6, .y = -13, .width = QToWidth(2)};
        equalizer.bands[3] = {.x = 3.1, .y = 15, .width = QToWidth(6), .harmonicsDepth = 0.6};
        equalizer.bands[5] = {.x = 4.1, .type = FilterType::LowPass6, .order = 1};
        sideChain.equalizerEnabled = true;
        sideChain.SetSampleRate(48000);
        settings.attackMode = YAttackReleaseMode::Custom;
        processor.attackShape.points[1]->y = 3;
    }

    YSideChainFilter sideChain;
    YDynamicsProcessorFollower::YAttackReleaseProcessor processor;
    YAttackReleaseSettings settings;
};

class YAdvancedWindow : private Follower, public YDynamicsProcessorAdvancedSettings {
public:
    explicit YAdvancedWindow(bool isOn = true)
        : YDynamicsProcessorAdvancedSettings(processor, settings, sideChain, nullptr, "Advanced settings", {})
    {
        // Follower has switched the equalizer on, and the base window was built in that state, so
        // a change here needs Actualise to reach the controls.
        sideChain.equalizerEnabled = isOn;
        Actualise();
    }
};

// With all that the product leaves out. Nothing plays it, so its controls work on the bands themselves.
class YEqualizerWindow : private Follower, public YWindow {
public:
    YEqualizerWindow()
        : YWindow({}, "Equalizer")
        , editor(Add<YEqualizerEditor>(sideChain.equalizer))
    {
        editor.minClientSize = {760, 320};
        editor.offersBandFiles = true;
        SetClientControl(&editor);
        AddCut();
        AddAreas();
        auto& row = AddLayout<YLayoutBottom>();
        for (int32_t i = 0; i < YEqualizerBase::kBandCount; ++i) {
            AddBand(row.Add<YPanel>({}), i);
        }
        // No control has changed yet, so the editor is told once by hand, after all the panels are
        // connected.
        editor.OnBandSettingChange();
    }
    // The editor holds the cut line and watches the panels' controls, so the children go while the
    // members still exist.
    ~YEqualizerWindow() override { DeleteChildren(); }

private:
    void AddCut()
    {
        // The equalizer and the line get the same pointer, so moving the line changes the cut
        // itself, and the handler below only has to report it.
        sideChain.equalizer.highPassFrequency = cutLine.value = &cutFrequency;
        cutLine.OnChange.AddHandler<&YEqualizerEditor::OnBandSettingChange>(&editor);
        editor.AddGraph(cutLine);
    }

    void AddAreas()
    {
        YFrequencyAreas& areas = sideChain.equalizer.areas;
        areas.maximizeRows = false;
        areas.alpha = 0.9;
        // Bass and Voice overlap from 2 to 2.4, about 100 to 250 Hz, while Air stands apart from
        // both.
        for (const YFrequencyArea& area : {YFrequencyArea{"Bass", 1.6, 2.4, BandColors[0]},
                 YFrequencyArea{"Voice", 2, 3.5, BandColors[1], 3, 1},
                 YFrequencyArea{"Air", 3.8, 4.3, BandColors[2]}}) {
            areas.areas.Add(std::make_unique<YFrequencyArea>(area));
        }
    }

    void AddBand(YControl& panel, int32_t index)
    {
        YEqualizerBase::BandPoint& band = sideChain.equalizer.bands[index];
        // Each call adds another top layout, so the order of the calls is the order of the rows:
        // check box and type, frequency, gain, Q.
        const auto addRow = [&]() -> YLayout& { return panel.AddLayout<YLayoutTop>(); };
        // Makes the editor hear of each change of the control, and returns a watch on it for the
        // editor's record of the band.
        const auto connect = [&](YControl& control) {
            control.OnChange.AddHandler<&YEqualizerEditor::OnBandSettingChange>(&editor);
            return YControlWatch(&control);
        };
        auto gain = std::make_unique<YValueNumber<double>>(&band.y, -24, 24);
        gain->SetFormat("{+0.2} dB");
        // The button gets the limits of the graph's own axis, so a frequency entered there stays
        // within the graph.
        const YGraphRange frequencies = GetEqualizerRanges().x;

        // The index must be that of the band in the equalizer. The caption counts from 1, so index
        // 0 reads "Band 1".
        YEqualizerEditor::BandControls& controls = editor.bandControls[index];
        YLayout& head = addRow();
        controls.value =
            connect(head.Add<YCheckBox>({}, "Band " + IntegerToString(index + 1), &band.enabled));
        controls.type = &head.Add<YStatic>({});
        controls.type->minClientSize = {36, 22};
        const YControlWatch frequency = connect(addRow().Add<YValueButton>(
            {}, std::make_unique<YValueFrequencyLog>(&band.x, frequencies.from, frequencies.to)));
        controls.gain = {connect(addRow().Add<YValueButton>({}, std::move(gain)))};
        controls.q = connect(addRow().Add<YValueButton>({}, std::make_unique<YValueQ>(&band.width)));
        // The frequency control has no field of its own and reaches the editor through this list
        // alone.
        controls.switched = {frequency, controls.gain[0], controls.q};
    }

    YEqualizerEditor& editor;
    YLineGraphVerticalLogFrequency cutLine;
    double cutFrequency = 1.5;
};

// The band counts from 0: 5 is the low pass set up in Follower, 3 the band with harmonics. The
// kind is set before the window opens, and both steps run together on the GUI thread.
YGalleryPage::Pose OpenBand(int32_t band, YEditorMode kind)
{
    return [=](YDesktopDriver& desktop) {
        auto& editor = desktop.Find<YEqualizerEditor>("EqEditor");
        desktop.Run([&] {
            editor.controlKind = kind;
            editor.OpenBandWindow(band);
        });
    };
}

const YGalleryPage follower("generators-follower", YGalleryPage::Make<YAdvancedWindow>);
const YGalleryPage switchedOff(
    "generators-follower-off", [] { return std::make_unique<YAdvancedWindow>(false); });
const YGalleryPage graph("generators-equalizer", YGalleryPage::Make<YEqualizerWindow>);
const YGalleryPage band(
    "generators-equalizer-band", YGalleryPage::Make<YEqualizerWindow>, OpenBand(5, YEditorMode::Sliders));
const YGalleryPage knobs(
    "generators-equalizer-knobs", YGalleryPage::Make<YEqualizerWindow>, OpenBand(3, YEditorMode::Knobs));

} // namespace
