/*
 * Builds two gallery windows and offers them as three pages, two of which run a script once the
 * window exists. The meter window makes its own signal: Play feeds one block of invented levels to
 * both meter groups and then has the listed meters renew their peak texts. The constructor calls
 * Play directly, and the timer keeps calling it afterwards. The piano window is static and sets up
 * its pianos and vector editors once, in the constructor.
 */
#include "core/text/NumberText.h"
#include "gui/graphs/YPeakMeter.h"
#include "gui/graphs/YPiano.h"
#include "gui/graphs/YVector2DEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YSpacer.h"
#include "gui/widgets/YStatic.h"
#include "tests/gallery/YGalleryPage.h"

#include <cmath>

namespace {

using Side = YMeterAxis::Side;

class YMetersWindow : public YWindow {
public:
    YMetersWindow()
        : YWindow({}, "Meters")
    {
        mainGroup.SetUp(2, kRate);
        bandGroup.SetUp(4, kRate);
        AddPlainBars();
        auto& row = AddLayout<YLayoutHorizontal>();
        AddMainMeters(AddWell(row));
        AddBandMeters(AddWell(row));
        // Thirty blocks of 50 ms put 1.5 s of signal into the groups before the timer runs. The
        // meters have to be in the list by now, because Play also updates their texts.
        for (int32_t i = 0; i < 30; ++i) {
            Play();
        }
    }

    // Members are destroyed before the base class destructor runs. Deleting the children here
    // makes the meters go while the groups they were given still exist.
    ~YMetersWindow() override { DeleteChildren(); }

    void UpdateWindowRect() override
    {
        YWindow::UpdateWindowRect();
        // The rectangle can be updated many times; a timer that runs already is left alone.
        if (!timerRunning) {
            SetTimer(kBlockMilliseconds);
        }
    }

    void OnTimer() override { Play(); }

private:
    static constexpr int32_t kRate = 48000;
    static constexpr int32_t kBlockMilliseconds = 50;

    static YLayout& AddWell(YLayout& row)
    {
        auto& well = row.Add<YControl>({});
        well.layoutRatio.x = 0;
        well.minClientSize.y = 230;
        well.tabStop = false;
        well.AddLayout<YLayoutOccupyBorder>(4);
        return well.AddLayout<YLayoutHorizontal>();
    }

    void AddMainMeters(YLayout& row)
    {
        row.Add<YMeterAxis>({}, Side::Left, -20.0, 0.0);
        meters.push_back(&row.Add<YGainReductionMeterLogarithmic>("R", mainGroup, -20));
        row.Add<YMeterAxis>({}, Side::Left, YPeakText::Shown);
        meters.push_back(&row.Add<YGainReductionMeter>("R", mainGroup));
        // Only the first entry names std::pair. It fixes the element type into which the braces
        // after it are converted.
        for (const auto& [title, slot] : {std::pair("In", YMeterSlot::Input), {"Side", YMeterSlot::SideChain},
                 {"Out", YMeterSlot::Output}}) {
            row.Add<YSpacer>("Spacer", YSize{2, 2});
            meters.push_back(&row.Add<YPeakMeter>(title, mainGroup, slot, YPeakText::Shown));
        }
        row.Add<YMeterAxis>({}, Side::Right, YPeakText::Shown);
    }

    void AddBandMeters(YLayout& row)
    {
        const auto add = [&](const YString& title, YMeterSlot slot) {
            meters.push_back(&row.Add<YPeakMeter>(title, bandGroup, slot, YPeakText::Hidden));
        };
        row.Add<YMeterAxis>({}, Side::Left, YPeakText::Hidden);
        for (int32_t band = 0; band < 6; ++band) {
            // Titles count from 1 and slots from 0, so the meter "3" shows band 2.
            add(IntegerToString(band + 1), GetBandMeterSlot(band));
        }
        row.Add<YSpacer>("Spacer", YSize{4, 2});
        add("In", YMeterSlot::Input);
        add("Out", YMeterSlot::Output);
        row.Add<YMeterAxis>({}, Side::Right, YPeakText::Hidden);
    }

    void AddPlainBars()
    {
        auto& column = AddLayout<YLayoutRight>();
        auto& upright = column.Add<YBarMeter>("upright", YBarMeter::TextPlace::Below, YStdFont::Small, 16);
        auto& lying = AddLayout<YLayoutBottom>().Add<YBarMeter>(
            "lying", YBarMeter::TextPlace::Right, YStdFont::Small, 40);
        upright.segmentPitch = 4;
        lying.segmentPitch = 6;
        for (YBarMeter* bar : {&upright, &lying}) {
            bar->text->SetContent(YContentData::CreateWithText("70%"));
            auto& range = bar->AddRange<YBarMeter::Range2Colors>();
            range.lowColor.standard = YStdColor::Green;
            range.to.Set(0.7);
        }
    }

    // Beats that die away, each channel at its own pace. The side chain is silent.
    void Play()
    {
        ++block;
        for (int32_t index = 0; index < MeterGroup::kSlotCount; ++index) {
            const auto slot = static_cast<YMeterSlot>(index);
            // The slot test in the loop condition makes the loop end at once for the side chain,
            // so nothing is fed to it.
            for (int32_t channel = 0; channel < 4 && slot != YMeterSlot::SideChain; ++channel) {
                // The remainder counts the blocks since the last beat. For index 0 and channel 0,
                // block 11 gives 0 and a beat of 1, block 12 gives 0.74, block 21 gives 0.05, and
                // block 22 starts again. A higher index lengthens the period by one block; a
                // higher channel comes one block earlier.
                const double beat = std::exp(-0.3 * ((block + 2 * index + channel) % (11 + index)));
                // Gain reduction runs the other way: a full beat gives 0.3, and the value climbs
                // back towards 1. Elsewhere a full beat at index 0 gives 0.98 on channel 0 and
                // 0.98 / 1.6, about 0.61, on channel 3.
                const double level = slot == YMeterSlot::GainReduction
                    ? 1 - 0.7 * beat
                    : beat * (0.98 - 0.1 * index) / (1 + 0.2 * channel);
                // 48000 * 50 / 1000 is 2400 samples, as much signal as one timer interval lasts.
                mainGroup.Feed(slot, channel, level, kRate * kBlockMilliseconds / 1000);
                bandGroup.Feed(slot, channel, level, kRate * kBlockMilliseconds / 1000);
            }
        }
        for (YPeakMeter* meter : meters) {
            meter->UpdatePeakText();
        }
    }

    MeterGroup mainGroup;
    MeterGroup bandGroup{2};
    // Points to children of the window, which owns them. Axes and spacers are not listed.
    std::vector<YPeakMeter*> meters;
    int32_t block = 0;
};

class YPianosWindow : public YWindow {
public:
    YPianosWindow()
        : YWindow({}, "Piano and vector editor")
    {
        for (const int32_t key : {24, 27, 31, 34, 38, 42}) {
            keys[key] = true;
            // The shift by 17 turns keys 24 to 42 into 7 to 25, so both sets stay inside their 60
            // entries.
            otherKeys[key - 17] = true;
        }
        auto& vectors = AddLayout<YLayoutRight>();
        vectors.Add<YVector2DEditor>("vector").SetVector({3, -2});
        vectors.Add<YVector2DEditor>("no vector");

        auto& panel = AddLayout<YLayoutVertical>().Add<YPanel>("panel");
        auto& table = panel.AddLayout<YLayoutGrid>(2);
        for (const bool isEnabled : {true, false}) {
            table.Add<YStatic>({}, isEnabled ? "Harmony" : "Disabled");
            auto& piano = table.Add<YPiano>("harmony");
            piano.octaveCount = 5;
            piano.selection = keys;
            piano.selectionColor.standard = YStdColor::Green;
            piano.enabled = isEnabled;
            piano.SetNavigationVisible(false);
        }
        table.Add<YStatic>({}, "Scroll bar");
        auto& single = table.Add<YPiano>("single");
        single.selectedKey.Set(4);
        single.highlights = otherKeys;
        table.Add<YStatic>({}, "Buttons");
        auto& labelled = table.Add<YPiano>("labelled", YPiano::Navigation::Buttons);
        // Taken from the array, so that there is one label for each octave.
        labelled.octaveCount = std::size(kLabels);
        labelled.octaveLabels = kLabels;
        labelled.selectedKey.Set(15);
    }

private:
    static constexpr const char* kLabels[] = {
        "Contra", "Great", "Small", "One-line", "Two-line", "Three-line"};

    YSharedValue<bool> keys[60];
    YSharedValue<bool> otherKeys[60];
};

const YGalleryPage metersPage("graphs-meters", YGalleryPage::Make<YMetersWindow>);
const YGalleryPage menuPage(
    "graphs-meters-menu", YGalleryPage::Make<YMetersWindow>, [](YDesktopDriver& desktop) {
        desktop.RightClick(desktop.Find("Channel0", &desktop.Find<YPeakMeter>("3")));
    });
const YGalleryPage pianosPage("graphs-piano", YGalleryPage::Make<YPianosWindow>, [](YDesktopDriver& desktop) {
    desktop.MoveTo({"single", YPoint{60, 10}});
});

} // namespace
