/*
 * Shows the whole plug-in editor in a window of its own and feeds it sound, so that its displays
 * have something to show. The constructor fixes the editor mode, settings and names first, then
 * creates the editor and plays a first stretch. After that a timer keeps playing short stretches.
 * The pages at the end choose the mode, the starting state and the number of bands, and some act
 * on the window once it is open.
 */
#include "core/text/NumberText.h"
#include "editor/frame/YEditorHeader.h"
#include "io/Configuration.h"
#include "product/YCorvelleAudioEffectPlugin.h"
#include "tests/gallery/YGalleryPage.h"

#include <cmath>

namespace {

enum class Start { Parameters, SwitchedBands, ActivePresets, NamedMultiParameters };

// The editor without a host: its bands play a chord on a sawtooth.
class YProductWindow : public YWindow {
public:
    YProductWindow(YEditorMode mode, Start start, int32_t bandCount)
    {
        SetEditorMode(mode);
        plugin.Initialize();
        ChooseSettings(bandCount);
        if (start == Start::NamedMultiParameters) {
            NameMultiParameters();
        }
        if (start == Start::SwitchedBands) {
            plugin.bands[1].mute = true;
            plugin.bands[2].bypass = true;
            plugin.link = true;
        } else if (start != Start::Parameters) {
            // Reached for NamedMultiParameters as well as ActivePresets, so both pages have the
            // five presets.
            plugin.activePresetEdit = false;
            for (const char* title : {"Major chord", "Minor chord", "Octaves", "Fifth above", "Choir"}) {
                plugin.activePresets.Add({title, {}});
            }
        }
        editor = CreateProductEditor(plugin, plugin, *this);
        captionFlags = {.help = true};
        minClientSize.x = YCorvelleAudioEffectPlugin::kLeastEditorWidth;
        editor->Show();
        // 24 blocks of 512 are 12288 samples, a little over a quarter of a second at 44.1 kHz.
        Play(24);
    }

    // The contents go while the window and the plug-in still exist. The members follow in reverse
    // order, the editor before the plug-in it refers to.
    ~YProductWindow() override { editor->DestroyContents(); }

    void UpdateWindowRect() override
    {
        YWindow::UpdateWindowRect();
        // The check keeps later updates of the rectangle from setting the timer again while it
        // runs.
        if (!timerRunning) {
            SetTimer(50);
        }
    }

    void OnTimer() override { Play(4); }

private:
    void ChooseSettings(int32_t bandCount)
    {
        // bandCount must not exceed kMaxBands, which is the length of this array. With fewer bands
        // the first gains are used.
        constexpr double kGains[kMaxBands] = {-3, 2, 0, 4, -2, 6};

        plugin.CreateDefaultBands(bandCount);
        for (int32_t band = 0; band < bandCount; ++band) {
            plugin.bands[band].gain.asFloat.value = kGains[band];
            for (const char* key : {"E 0", "G 0"}) {
                // Bands are numbered from 0 in the array but from 1 in parameter names, so band 0
                // gives "Band 1 - Octave 0 - E 0".
                const YString parameter = "Band " + IntegerToString(band + 1) + " - Octave 0 - " + key;
                plugin.SetParameter(plugin.FindParameterIndex(parameter), 1, YParameterChange::Notify);
            }
        }
        plugin.outputGain.asFloat.value = -4;
        plugin.multiParameters[3].mode = YMultiParameterMode::Switch;
        plugin.OnGlobalChange(YMultiBandAdapter::BandChange::Values);
        plugin.InitProcessing();
    }

    void NameMultiParameters()
    {
        // Looked up by the multiparameter's own index, so there must be a row for each one; four
        // rows cover 0 to 3.
        const char* const texts[][2] = {
            {"Amount", ""}, {"Width", "Choir"}, {"Colour", "Choir"}, {"Octave up", "Voices"}};
        for (YMultiParameter& multiParameter : plugin.multiParameters) {
            multiParameter.name = texts[multiParameter.index][0];
            multiParameter.group = texts[multiParameter.index][1];
        }
    }

    void Play(int32_t blockCount)
    {
        constexpr int32_t kBlockSize = 512;

        for (int32_t block = 0; block < blockCount; ++block) {
            float left[kBlockSize], right[kBlockSize];
            for (int32_t i = 0; i < kBlockSize; ++i) {
                const double time = played++ / plugin.GetHostSampleRate();
                // The sawtooth runs from -0.5 to 0.5 and the slow sine moves its level between 0.5
                // and 0.9, so the left channel stays within 0.45 and the right one within 0.36.
                left[i] =
                    static_cast<float>((std::fmod(82.4 * time, 1) - 0.5) * (0.7 + 0.2 * std::sin(3 * time)));
                right[i] = 0.8f * left[i];
            }
            // Entries after the second, if the stride has more, are null.
            float* const channels[kGroupStride] = {left, right};
            // Input and output are the same buffers. What comes out is dropped when the block
            // ends.
            plugin.ProcessHostBlock(channels, channels, kBlockSize, YOutputMode::Replace);
        }
        // Once for all the blocks, not after each one.
        plugin.ProcessUpdate();
    }

    YCorvelleAudioEffectPlugin plugin;
    std::unique_ptr<YAdapterEditor> editor;
    // Kept between calls, so that the wave goes on where the last call left it.
    int64_t played = 0; // samples
};

template <YEditorMode mode, Start start = Start::Parameters, int32_t bandCount = kMaxBands>
std::unique_ptr<YControl> Make()
{
    return std::make_unique<YProductWindow>(mode, start, bandCount);
}

void Enlarge(YDesktopDriver& desktop)
{
    YControl& window = desktop.GetTopWindow();
    desktop.Run([&] {
        window.SetScreenPosition({});
        // Multiplying first keeps the integer division from losing more than the last fraction:
        // 1000 by 600 becomes 1500 by 750.
        window.SetSize({window.size.x * 3 / 2, window.size.y * 5 / 4});
    });
}

void ShowBandMenu(YDesktopDriver& desktop) { desktop.RightClick({desktop.Find("bands"), YPoint{200, 40}}); }

using enum YEditorMode;

const YGalleryPage pages[] = {
    {"product-sliders", Make<Sliders>},
    {"product-knobs", Make<Knobs>},
    {"product-buttons", Make<Buttons>},
    {"product-large-sliders", Make<Sliders>, Enlarge},
    {"product-large-knobs", Make<Knobs>, Enlarge},
    {"product-large-buttons", Make<Buttons>, Enlarge},
    {"product-one-band", Make<Sliders, Start::Parameters, 1>},
    {"product-switched-bands", Make<Sliders, Start::SwitchedBands>},
    {"product-band-menu", Make<Sliders>, ShowBandMenu},
    {"product-modulators-menu", Make<Sliders>, [](YDesktopDriver& desktop) { desktop.Click("LFOMenu"); }},
    {"product-active-presets", Make<Sliders, Start::ActivePresets>},
    {"product-named-multiparameters", Make<Sliders, Start::NamedMultiParameters>},
};

} // namespace
