/*
 * Feeds levels into a MeterGroup and checks what it reports and what the meters built on it draw.
 * The first tests use the group alone, without a window. The Meters fixture puts one group behind
 * four meters and two axes; its tests feed the group, then helpers refresh the captions and read
 * pixels, captions or axis labels, with positions compared as window rows. Show has to come first
 * in a fixture test, since it creates the desktop and the meters. The last test drives a YBarMeter
 * by itself.
 */
#include "gui/graphs/YPeakMeter.h"

#include "gui/layout/YLayoutClient.h"
#include "gui/widgets/YButton.h"
#include "gui/window/YStyle.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"

#include <cmath>
#include <thread>

namespace {

constexpr int32_t kRate = 48000;
constexpr YMeterSlot kIn = YMeterSlot::Input, kOut = YMeterSlot::Output;
constexpr YMeterSlot kReduction = YMeterSlot::GainReduction;

// Time passes in samples: 0.6 s is 28800 of them at 48000 and 57600 at 96000, both whole numbers
// of blocks. In that time the level falls from 0.5 to 0.5 / e, about 0.184. The peak is still held
// after 6 + 13 = 19 tenths of a second and has given way to the current 0.001 after 20.
TEST(MeterGroup, LevelsFallAndPeaksAreHeldAlikeAtAnyBlockLength)
{
    MeterGroup group;
    for (const auto& [rate, blockLength] : {std::pair(48000, 32), {96000, 32}, {96000, 960}}) {
        SCOPED_TRACE(testing::Message() << rate << " in blocks of " << blockLength);
        group.SetUp(2, rate);
        // The group is reused for each pair, so the 0.5 of the previous round must go before the
        // highest peak is compared again.
        group.ResetLevels();
        const auto play = [&](double level, int32_t tenths) {
            for (int32_t done = 0; done < rate / 10 * tenths; done += blockLength) {
                group.Feed(kIn, 1, level, blockLength);
            }
        };
        group.Feed(kIn, 1, 0.5, blockLength);
        play(0.001, 6);
        EXPECT_NEAR(group.GetLevel(kIn, 1), 0.5 / std::exp(1), 1e-6);
        play(0.001, 13);
        EXPECT_EQ(group.GetHeldPeak(kIn, 1), 0.5);
        play(0.001, 1);
        EXPECT_EQ(group.GetHeldPeak(kIn, 1), 0.001);
        EXPECT_EQ(group.GetHighestPeak(kIn), 0.5);
        EXPECT_EQ(group.GetLevel(kIn, 0) + group.GetLevel(kOut, 1), 0);

        group.Feed(kIn, 1, 0.25, blockLength);
        play(0.001, 19);
        EXPECT_EQ(group.GetHeldPeak(kIn, 1), 0.25) << "and so is each later one";
    }
}

TEST(MeterGroup, WhatIsNoLevelLeavesNoTrace)
{
    MeterGroup group;
    group.SetUp(2, kRate);
    // A reduction is fed as a gain factor, so 1.2 would be an amplification and is refused like
    // NaN. Nothing is reset between the cases, so a trace of one would also show in the next case
    // of the same slot.
    for (const auto& [slot, level] :
        {std::pair<YMeterSlot, double>(kIn, NAN), {kIn, INFINITY}, {kReduction, NAN}, {kReduction, 1.2}}) {
        group.Feed(slot, 0, level, 32);
        EXPECT_LT(group.GetLevel(slot, 0), 1e-6);
        EXPECT_EQ(group.GetHighestPeak(slot), 0);
    }
}

TEST(MeterGroup, OnlyTheShownChannelsCount)
{
    MeterGroup group(2);
    group.SetUp(6, kRate);
    group.SetFirstChannel(3);
    for (int32_t channel = 0; channel < 6; ++channel) {
        group.Feed(kIn, channel, (channel + 1) / 8.0, 32);
    }
    // Feed numbers the channels among all six, the getters among the two shown. Index 0 is
    // therefore channel 3 with 4/8, and the 6/8 on channel 5 stays out of the highest peak.
    EXPECT_EQ(group.GetHeldPeak(kIn, 0), 4 / 8.0);
    EXPECT_EQ(group.GetHighestPeak(kIn), 5 / 8.0);

    // With fewer channels the first shown one moves back so that both places stay filled: 3
    // becomes 4 - 2 = 2. A single channel leaves 0 as the only possible start.
    group.SetUp(4, kRate);
    EXPECT_EQ(group.GetFirstChannel(), 2);
    group.SetUp(1, kRate);
    EXPECT_EQ(group.GetFirstChannel(), 0);
    EXPECT_EQ(group.GetShownCount(), 1);
}

// In the built-in style, whose measures decide whether bars and axes line up.
class Meters : public testing::Test {
protected:
    ~Meters() noexcept override { }

    // Replaces the whole desktop, so pointers in meters and references from Find hold only until
    // the next call. The group survives it with its levels, which is why a test that calls this
    // twice resets them itself.
    void Show(int32_t channelCount, double zoom = 1)
    {
        desktop.reset();
        desktop.emplace([zoom] { return CreateGalleryStyle(zoom); });
        group.SetUp(channelCount, kRate);
        desktop->Show([&](YWindow& window) {
            window.minClientSize.y = 300;
            auto& row = window.AddLayout<YLayoutHorizontal>();
            row.Add<YMeterAxis>("axis", YMeterAxis::Side::Left, YPeakText::Shown);
            row.Add<YMeterAxis>("even axis", YMeterAxis::Side::Left, -20.0, 0.0);
            meters = {&row.Add<YPeakMeter>("In", group, kIn, YPeakText::Shown),
                &row.Add<YPeakMeter>("Out", group, kOut, YPeakText::Shown),
                &row.Add<YGainReductionMeter>("R", group),
                &row.Add<YGainReductionMeterLogarithmic>("Even", group, -20)};
        });
    }

    void Update()
    {
        // Tests feed the group directly, so the captions have to be brought up to date before they
        // are read or a picture is taken.
        desktop->Run([&] { std::ranges::for_each(meters, &YPeakMeter::UpdatePeakText); });
    }

    template <typename Control = YControl> Control& Find(const char* panel, const char* part)
    {
        return desktop->Find<Control>(part, &desktop->Find<YContainer>(panel));
    }

    YString ReadCaption(const char* meter)
    {
        Update();
        return desktop->Run([&] { return Find<YButton>(meter, "Content").GetContent()->text; });
    }

    // Rows count in the window, from the top.
    std::vector<int32_t> FindLitRows(const char* meter, bool onlyRed = false)
    {
        Update();
        const YControl& bar = Find(meter, "Channel0");
        const YBitmap picture = desktop->TakePicture(bar);
        std::vector<int32_t> rows;
        for (int32_t y = 0; y < bar.size.y; ++y) {
            const YColor color = picture.GetRow(y)[bar.size.x / 2];
            // The middle column stands for the whole bar. Any bright red component counts as lit,
            // which takes in the red zone too; onlyRed also wants red to exceed blue by more than
            // 50.
            if (color.red > 128 && (!onlyRed || color.red > color.blue + 50)) {
                rows.push_back(bar.windowPosition.y + y);
            }
        }
        // The -1 lets callers use front() and back() on a dark bar. It also means that a size of 1
        // can stand for no lit row at all.
        return rows.empty() ? std::vector{-1} : rows;
    }

    double FindMark(const char* panel, const YString& text)
    {
        const auto& axis = Find<YStaticAxis>(panel, "dB");
        // Renders the axis again with its own font and rectangle to learn where a label lands. A
        // text that is not among the labels gives NAN, which fails every EXPECT_NEAR.
        return desktop->Run([&] {
            const auto placed = axis.renderer->Render(*axis.GetFont(), axis.innerRect, YAxis::Vertical, {});
            const auto label = std::ranges::find(placed.labels, text, &YAxisRenderResult::Label::text);
            return label != placed.labels.end() ? axis.windowPosition.y + label->pixel : NAN;
        });
    }

    MeterGroup group{2};
    std::vector<YPeakMeter*> meters;
    // Declared last and so destroyed first, while the group that its meters were given still
    // exists.
    std::optional<YDesktopDriver> desktop;
};

TEST_F(Meters, BarsEndAtTheMarksOfTheirAxes)
{
    for (const double zoom : {1.0, 1.5}) {
        SCOPED_TRACE(zoom);
        Show(2, zoom);
        group.ResetLevels();
        group.Feed(kIn, 0, std::pow(10, -6 / 20.0), 32);
        group.Feed(kReduction, 0, std::pow(10, -12 / 20.0), 32);
        // A level bar grows upwards from silence, so its first lit row marks the level. A
        // reduction hangs down from 0 dB, so there the last lit row does.
        EXPECT_NEAR(FindLitRows("In").front(), FindMark("axis", "-6 dB"), 2);
        EXPECT_NEAR(FindLitRows("In").back(), FindMark("axis", "silence"), 2);
        EXPECT_NEAR(FindLitRows("R").front(), FindMark("axis", "0 dB"), 2);
        EXPECT_NEAR(FindLitRows("R").back(), FindMark("axis", "-12 dB"), 2);

        group.Feed(kReduction, 0, std::pow(10, -15 / 20.0), 32);
        EXPECT_NEAR(FindLitRows("Even").back(), FindMark("even axis", "-15 dB"), 2);
    }
}

TEST_F(Meters, ThePeakStaysWhileTheBarFallsAndTheTopIsRed)
{
    Show(2);
    group.Feed(kIn, 0, 0.8, 32);
    EXPECT_EQ(FindLitRows("In", true).front(), -1);
    group.Feed(kIn, 0, 4, 32);
    const std::vector<int32_t> full = FindLitRows("In");
    // A level of 4 is about +12 dB and fills the bar, whose upper tenth is then red. The 0.8
    // before it, about -2 dB, stayed below that zone.
    EXPECT_NEAR(FindLitRows("In", true).size(), full.size() / 10.0, 2);

    // One block of 91200 samples, 1.9 s, is just short of the time a peak is held. Falling by 1 /
    // e every 0.6 s, 4 would sink to about 0.17, below the 0.25 being fed, so the bar rests at -12
    // dB. The peak is left as a single row at the top, which makes fallen[1] the top of the bar.
    group.Feed(kIn, 0, std::pow(10, -12 / 20.0), kRate * 19 / 10);
    const std::vector<int32_t> fallen = FindLitRows("In");
    ASSERT_GT(fallen.size(), 1u);
    EXPECT_EQ(fallen[0], full[0]) << "even above the scale";
    EXPECT_NEAR(fallen[1], FindMark("axis", "-12 dB"), 2);
}

TEST_F(Meters, CaptionsShowTheHighestPeakUntilTheyAreClicked)
{
    Show(2);
    const auto feed = [&] {
        group.Feed(kIn, 1, 0.5, 32);
        group.Feed(kIn, 0, 0.2, 32);
        group.Feed(kOut, 0, 0.01, 32);
        group.Feed(kReduction, 0, 0.25, 32);
    };
    feed();
    // The caption takes the higher of the two channels: 0.5 gives 20 * log10(0.5) = -6.02,
    // although the lower 0.2 came later.
    EXPECT_EQ(ReadCaption("In"), "-6.02");
    EXPECT_EQ(ReadCaption("R"), "-12.0");

    // With Ctrl a click clears just the meter it hits, without it the others as well. A cleared
    // reduction reads 0.00, not silence.
    desktop->Click(Find("In", "Content"), YKey::Ctrl);
    EXPECT_EQ(ReadCaption("In"), "silence");
    EXPECT_EQ(ReadCaption("Out"), "-40.0");

    desktop->Click(Find("In", "Content"));
    EXPECT_EQ(ReadCaption("Out"), "silence");
    EXPECT_EQ(ReadCaption("R"), "0.00");
}

TEST_F(Meters, TheMenuChoosesChannelsWhenThereAreMoreThanBars)
{
    Show(1);
    EXPECT_FALSE(Find("In", "Channel1").visible);
    desktop->RightClick(Find("In", "Channel0"));
    EXPECT_EQ(desktop->GetShownWindows().size(), 1u);

    group.SetUp(4, kRate);
    desktop->Run([&] { meters[0]->UpdateChannels(); });
    desktop->RightClick(Find("In", "Channel1"));
    // The last entry starts at the last channel pair, 4 - 2 = 2.
    desktop->PressKey(YKeyCode::End);
    desktop->PressKey(YKeyCode::Enter);
    EXPECT_EQ(group.GetFirstChannel(), 2);

    desktop->RightClick(Find("In", "Content"));
    EXPECT_EQ(desktop->GetShownWindows().size(), 2u);
    desktop->PressKey(YKeyCode::Escape);
    EXPECT_EQ(group.GetFirstChannel(), 2);
}

TEST_F(Meters, TheSoundFeedsThemWhateverTheWindowDoes)
{
    Show(4);
    desktop->Run([&] {
        // The window stays locked while another thread feeds. If Feed waited for that lock, join
        // would never return and the test would hang.
        const YWindowLock lock(*meters[0]);
        std::jthread([&] { group.Feed(kIn, 0, 0.5, 32); }).join();
    });
    EXPECT_EQ(ReadCaption("In"), "-6.02");

    // The counters deliberately run out of step: channels up to 6 meet groups of 0 to 8, blocks
    // may be empty, and the rate may be 0. Leaving the scope requests the stop and joins the
    // thread before the fixture is torn down.
    const std::jthread sound([&](const std::stop_token& stop) {
        for (int32_t i = 0; !stop.stop_requested(); ++i) {
            group.Feed(static_cast<YMeterSlot>(i % 4), i % 7, i % 13 / 8.0, i % 100);
            if (i % 1000 == 0) {
                group.SetUp(i / 1000 % 9, i % 3 * kRate);
                group.ResetLevels();
            }
        }
    });
    for (int32_t i = 0; i < 20; ++i) {
        desktop->Run([&] {
            std::ranges::for_each(meters, &YPeakMeter::UpdateChannels);
            group.SetFirstChannel(i % 8);
            group.ResetPeaks();
        });
        EXPECT_EQ(ReadCaption("Even").FindNoCase("nan"), -1);
    }
}

TEST(YBarMeter, LightsTheSegmentsOfARange)
{
    // Eleven pixels cover 10 to 20, so pixel x stands for 10 + x. Segments repeat every two
    // pixels, one lit and one dark: 14 lights pixel 4, while 15 falls on a gap and the light
    // starts at pixel 6. A range that is reversed, outside, NAN or ends at the minimum lights
    // nothing.
    const struct {
        double from, to;
        const char* lit;
    } cases[] = {{10, 20, "#.#.#.#.#.#"}, {14, 14, "....#......"}, {15, 99, "......#.#.#"},
        {16, 12, "..........."}, {0, 10, "..........."}, {20.01, 30, "..........."},
        {NAN, 15, "..........."}};

    YDesktopDriver desktop;
    YBarMeter* bar = nullptr;
    YBarMeter::RangeColor* range = nullptr;
    constexpr YColor kOwn{1, 2, 250, 255};
    desktop.Show([&](YWindow& window) {
        bar = &window.Add<YBarMeter>("bar");
        bar->size = {11, 10};
        bar->minimum = 10;
        bar->maximum = 20;
        range = &bar->AddRange<YBarMeter::RangeColor>();
        range->color.own = kOwn;
    });
    for (const auto& [from, to, lit] : cases) {
        desktop.Run([&] {
            range->from.Set(from);
            range->to.Set(to);
            bar->Repaint();
        });
        const YBitmap picture = desktop.TakePicture(*bar);
        std::string row;
        for (int32_t x = 0; x < bar->size.x; ++x) {
            row += picture.GetRow(5)[x].red > 240 ? '#' : '.';
        }
        EXPECT_EQ(row, lit) << from << " to " << to;
    }
}

} // namespace
