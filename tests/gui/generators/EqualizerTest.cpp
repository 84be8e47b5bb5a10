/*
 * Works the equalizer editor in the window of a dynamics follower's side chain on a simulated
 * desktop, and checks by ear what its edits do. Pointer, wheel and typed input change the bands of
 * the equalizer inside the side chain; Hear then sends a sine through that side chain and measures
 * its gain. Changes from a host or automation go through ChangeFromOutside, or straight into the
 * bands when the window is not to know yet. Tests that destroy the window call Open for a new one
 * before using it again.
 */
#include "core/Clipboard.h"
#include "core/text/NumberText.h"
#include "dsp/equalizer/BandTexts.h"
#include "dsp/filters/YSideChainFilter.h"
#include "dsp/followers/YAttackReleaseProcessor.h"
#include "gui/dialogs/YFileDialog.h"
#include "gui/generators/YDynamicsProcessorAdvancedSettings.h"
#include "gui/generators/YEqualizerEditor.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/style/YCaptionPanel.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YControlValue.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YStyle.h"
#include "io/streams/YMemoryStream.h"
#include "io/xml/YStoreContext.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"

#include <cmath>
#include <fstream>
#include <numbers>
#include <random>
#include <thread>

namespace {

using enum YAudioFilters::FilterType;
using BandPoint = YEqualizerBase::BandPoint;

constexpr double kRate = 48000;
// Taken from a default band, so the expected widths follow that default.
constexpr double kUsualWidth = BandPoint().width;

// Members are set up in the order of their declaration: the equalizer is part of the side chain,
// and bands points into the equalizer. The desktop comes after them, so it is destroyed while they
// still exist.
class EqualizerEditor : public testing::Test, public YEventTarget, private YEqualizerBase::Listener {
public:
    ~EqualizerEditor() noexcept override { }

    // Runs on each change the window reports and hands the edited settings to the follower. The
    // lock keeps this apart from a thread that is processing.
    void SetUpFollower()
    {
        const YLockGuard guard(lock);
        follower.Setup(settings);
        ++changes;
    }

protected:
    EqualizerEditor()
    {
        equalizer.lock = &lock;
        sideChain.equalizerEnabled = true;
        sideChain.SetSampleRate(kRate);
        equalizer.automationAdapter.listener = this;
        Open();
    }

    // Makes a new window and finds its editor again, since the pointers from an earlier window do
    // not outlive it.
    void Open()
    {
        window = &desktop.Make<YDynamicsProcessorAdvancedSettings>(
            follower, settings, sideChain, &lock, "Advanced settings", "AdvancedDetectorSettings");
        editor = &desktop.Find<YEqualizerEditor>("EqEditor", window);
        desktop.Run([&] {
            editor->minClientSize.x = 550;
            window->OnChange.AddHandler<&EqualizerEditor::SetUpFollower>(this);
            window->Show(nullptr);
        });
    }

    // Here x is the base 10 logarithm of the frequency, so 3 is 1 kHz, and y is in decibels. The
    // offset is added in pixels, to aim beside a point.
    YTarget At(double x, double y, YPoint offset = {}) const
    {
        const YEqualizerBandGraph& graph = editor->bandGraph;
        return {*editor,
            offset
                + YPoint{TruncatePixel(graph.xMapping.ToPixel(x)), TruncatePixel(graph.yMapping.ToPixel(y))}};
    }
    YTarget Point(int32_t band, YPoint offset = {}) const { return At(bands[band].x, bands[band].y, offset); }

    // Type 0 stands alone; the others share groups of two, named after the first. Types 3 and 4
    // both give first = 3, so they are children 0 and 1 of group "3".
    YControl& TypeButton(YAudioFilters::FilterType type)
    {
        const auto index = static_cast<int32_t>(type);
        const int32_t first = index == 0 ? 0 : index - 1 + index % 2;
        return *desktop.Find(IntegerToString(first), &desktop.Find("bandtype")).children[index - first];
    }

    // Searches by name among the buttons in the caption of a control. FAIL ends just this
    // function, so the test goes on and is marked as failed.
    void ClickInCaption(const YString& captioned, const YString& name)
    {
        for (const YCaptionButton* button : desktop.Find(captioned).captionButtons) {
            if (button->name == name) {
                return desktop.Click(*YCaptionPanel::FindButton(*button));
            }
        }
        FAIL() << "no such button";
    }

    void Enter(const YString& control, const YString& text)
    {
        auto& value = desktop.Find<YControlValue>(control);
        desktop.Run([&] { value.OnValueTextEntered(text); });
    }
    YString Shown(const YString& control) { return desktop.Find<YControlValue>(control).GetContent()->text; }

    // The filters are updated before the window is refreshed, so the window shows the new state.
    // With an empty change this is a plain refresh.
    void ChangeFromOutside(const std::function<void()>& change)
    {
        desktop.Run([&] {
            change();
            equalizer.UpdateFilters();
            window->Actualise();
        });
    }

    // Decibels that the side chain gives a sine.
    double Hear(double logFrequency)
    {
        // 12000 samples are a quarter of a second at this rate.
        std::vector<float> sine(12000), heard(sine.size());
        for (size_t i = 0; i < sine.size(); ++i) {
            sine[i] =
                static_cast<float>(std::sin(2 * std::numbers::pi * std::pow(10, logFrequency) * i / kRate));
        }
        YSideChainFilter::ChannelState state;
        sideChain.Process(state, sine.data(), heard.data(), std::ssize(sine));
        double given = 0, got = 0;
        // The first 4000 samples are skipped while the filters settle. The rest is weighted by a
        // squared sine that fades in and out, so it hardly matters where in its cycle the tone is
        // cut off.
        for (size_t i = 4000; i < sine.size(); ++i) {
            const double weight = std::pow(std::sin(std::numbers::pi * (i - 4000) / 8000), 2);
            given += weight * sine[i] * sine[i];
            got += weight * heard[i] * heard[i];
        }
        // The sums hold squares, hence 10 and not 20: twice the amplitude is four times the sum,
        // or 6 dB.
        return 10 * std::log10(got / given);
    }

    // Each band has seven parameters in a row, so band 3 begins at 21; its frequency is 22 and its
    // gain 23.
    void OnParameterChange(int32_t index, double) override { reported.push_back(index); }
    void RequestAutomationUpdate() override { }

    YLock lock;
    YSideChainFilter sideChain;
    YEqualizerProcessor& equalizer = sideChain.equalizer;
    BandPoint* const bands = equalizer.bands;
    YDynamicsProcessorFollower::YAttackReleaseProcessor follower;
    YAttackReleaseSettings settings;
    std::vector<int32_t> reported;
    int changes = 0;

    ScratchFolder scratch;
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YControl* window = nullptr;
    YEqualizerEditor* editor = nullptr;
};

TEST_F(EqualizerEditor, DraggedBandsAreHeard)
{
    // The point can be grabbed 9 pixels off in both directions, while 10 pixels below, further
    // down, is already beside it.
    desktop.DragTo(Point(3, {9, -9}), At(3.3, 12));
    EXPECT_NEAR(Hear(3.3), 12, 0.3);
    EXPECT_EQ(equalizer.selectedBand, -1);
    EXPECT_GT(std::ranges::count(reported, 3 * 7 + 2), 0) << "its gain";

    const BandPoint before = bands[3];
    desktop.DragBy(Point(3, {0, 10}), {30, 30});
    EXPECT_EQ(bands[3].y, before.y) << "beside the point";
    // With Ctrl 100 pixels make 0.15, or 0.0015 a pixel.
    desktop.DragBy(Point(3), {-100, 0}, YKey::Ctrl);
    EXPECT_NEAR(bands[3].x, before.x - 0.15, 1e-9);
    // Shift holds the frequency, so the 40 pixels sideways are lost. The gain stops at 24 dB
    // however far the pointer goes.
    desktop.DragBy(Point(3), {40, -900}, YKey::Shift);
    EXPECT_NEAR(bands[3].x, before.x - 0.15, 1e-9);
    EXPECT_EQ(bands[3].y, 24);

    desktop.Press(Point(3));
    // Alt holds the gain and also works when pressed in the middle of a drag.
    desktop.HoldKey(YKeyCode::Alt);
    desktop.MoveTo(At(2, 0));
    desktop.Release();
    EXPECT_NEAR(bands[3].x, 2, 0.01);
    EXPECT_EQ(bands[3].y, 24);
}

TEST_F(EqualizerEditor, ThePointOnTopIsTheOneThatIsDragged)
{
    // Puts two bands at the same place. The colour seen there belongs to the upper one, and it has
    // to travel with the drag while the other colour is left behind.
    ChangeFromOutside([&] { bands[5] = bands[3]; });
    const double x = bands[3].x;
    const YColor onTop = desktop.GetPixel(At(x, 0, {0, -6}));
    desktop.DragTo(At(x, 0), At(2, 0));
    EXPECT_EQ(desktop.GetPixel(At(2, 0, {0, -6})), onTop);
    EXPECT_NE(desktop.GetPixel(At(x, 0, {0, -6})), onTop);
}

TEST_F(EqualizerEditor, HandlesAndTheWheelWidenABand)
{
    // Takes the left width handle. The pointer is held in place during the drag, and 20 pixels
    // towards the point narrow the band by 0.1; the 3 pixels downwards do not count.
    desktop.Press(Point(3, {-59, 0}));
    const YPoint pointer = desktop.Run([&] { return editor->GetCursorPosition(); });
    desktop.MoveBy({10, 0});
    desktop.MoveBy({10, 3});
    EXPECT_EQ(desktop.Run([&] { return editor->GetCursorPosition(); }), pointer);
    desktop.Release();
    EXPECT_NEAR(bands[3].width, kUsualWidth - 0.1, 1e-9);

    desktop.TurnWheel(Point(3), 1);
    // One notch widens by 0.025, from 0.1 to 0.075 below the usual width. Band 3 is the one band
    // switched on, so its filter is section 0.
    EXPECT_NEAR(equalizer.GetFilters().bands.sections[0].q, WidthToQ(kUsualWidth - 0.075), 1e-9);
    // A right click on a width handle restores the default width instead of opening the band
    // window.
    desktop.RightClick(Point(3, {30, 0}));
    EXPECT_EQ(bands[3].width, kUsualWidth);

    ChangeFromOutside([&] { bands[3].type = LowPass6; });
    desktop.TurnWheel(Point(3), -1);
    EXPECT_EQ(bands[3].width, kUsualWidth) << "this type has none";
}

TEST_F(EqualizerEditor, DoubleClicksSwitchAndPlaceBands)
{
    ChangeFromOutside([&] {
        bands[3].y = 10;
        // Three bands lie on one spot and just the middle index is on. The double click must
        // switch that one off and not switch on a neighbour.
        bands[1] = bands[5] = bands[3];
        bands[1].enabled = bands[5].enabled = false;
    });
    desktop.DoubleClick(Point(3));
    EXPECT_FALSE(bands[1].enabled || bands[3].enabled || bands[5].enabled) << "the one that is on wins";
    EXPECT_NEAR(Hear(3), 0, 0.01);

    // A click and then a press that is held make a double click that turns into a drag. It places
    // band 0, the first that is off, as a peak and carries it down to -9 dB in one go.
    desktop.Click(At(2, 3));
    desktop.GetMemory().PressButton(MouseButton::Left); // the second click goes on as a drag
    desktop.MoveTo(At(2, -9));
    desktop.Release();
    EXPECT_TRUE(bands[0].enabled);
    EXPECT_EQ(bands[0].type, Peak);
    EXPECT_NEAR(Hear(2), -9, 0.3);
    EXPECT_EQ(equalizer.selectedBand, -1);
}

TEST_F(EqualizerEditor, DrawsWhatTheFiltersDoToSines)
{
    double cut = 4;
    ChangeFromOutside([&] {
        bands[0] = {.x = 2.3, .y = -10, .type = LowShelf};
        bands[1] = {.x = 2.9, .y = 14, .width = QToWidth(3), .harmonicsDepth = -0.7};
        bands[2] = {.x = 1.8, .type = HighPass6, .order = 2};
        // The low pass reads its frequency through this pointer to a local variable, so it is
        // cleared again at the end of the test.
        equalizer.lowPassFrequency = &cut;
    });
    const std::vector<double> places{2.1, 2.5, 2.9, 3.2, 3.5, 4.1};
    const std::vector<double> drawn = editor->responseGraph.GetResponse(places);
    for (size_t i = 0; i < places.size(); ++i) {
        EXPECT_NEAR(drawn[i], Hear(places[i]), 0.1) << places[i];
    }
    for (const double x : {2.1, 4.12}) {
        // The fill runs between the zero line and the curve. Both places are cut, so 1 dB above
        // the curve is filled and 1.5 dB below it is not.
        const auto isFilled = [&](double gain) { return desktop.GetPixel(At(x, gain)).red > 70; };
        EXPECT_TRUE(isFilled(Hear(x) + 1)) << x;
        EXPECT_FALSE(isFilled(Hear(x) - 1.5)) << x;
    }

    desktop.Run([&] { sideChain.SetSampleRate(22050); });
    // Half of 22050 Hz is 11025 Hz, or 4.04 in x. Both places lie above it, where the response is
    // shown as -24 instead of repeating what lies below.
    EXPECT_EQ(editor->responseGraph.GetResponse({4.1, 4.3}), std::vector({-24.0, -24.0}))
        << "no mirror image";
    equalizer.lowPassFrequency = nullptr;
}

TEST_F(EqualizerEditor, ListeningEndsHoweverTheDragEnds)
{
    desktop.Press(At(2, -12));
    EXPECT_FALSE(equalizer.listening) << "neither switched on nor with Shift";
    desktop.Release();

    equalizer.autoListenEnabled = true;
    desktop.Press(At(2, -12));
    const double farther = Hear(2.3);
    desktop.MoveTo(At(2, 12));
    EXPECT_GT(Hear(2.3), farther + 3) << "the higher the pointer, the more around it passes";
    desktop.Release();

    // A drag can end by release, by losing the capture, by closing or deleting the window, or by
    // switching the equalizer off. Listening must not outlast any of them.
    const std::function<void()> endings[] = {
        [&] { desktop.Release(); },
        [&] { desktop.Run([] { ::ReleaseCapture(); }); },
        [&] { desktop.Run([&] { window->Close(); }); },
        [&] { desktop.Run([&] { delete window; }); },
        [&] { ChangeFromOutside([&] { sideChain.equalizerEnabled = false; }); },
    };
    for (const auto& end : endings) {
        for (const bool onBand : {false, true}) {
            SCOPED_TRACE(testing::Message() << "ending " << &end - endings << ", on a band: " << onBand);
            // Keeps track of the window, which one of the endings deletes. What is left of it
            // afterwards is deleted below, before a new one is opened.
            const YControlWatch opened = desktop.Run([&] { return YControlWatch(window); });
            desktop.Press(onBand ? Point(3) : At(2, -12));
            desktop.MoveBy({1, 0});
            // On an empty place the editor listens around the pointer; on a band, the band itself
            // is heard without this flag being set.
            EXPECT_EQ(equalizer.listening, !onBand);
            EXPECT_LT(Hear(4), -15);
            EXPECT_NEAR(Hear(onBand ? bands[3].x : 2), 0, 1) << "what is under the pointer passes";
            end();
            // The last ending switched the equalizer off. It has to be on here, or the flat
            // response would not prove that listening has stopped.
            sideChain.equalizerEnabled = true;
            EXPECT_NEAR(Hear(4), 0, 0.1);

            desktop.Release();
            desktop.Run([&] { delete opened.Get(); });
            Open();
        }
    }
}

TEST_F(EqualizerEditor, TheBandWindowSetsABand)
{
    // A count of 0 is shown as 1 but must stay 0 until this control itself is edited.
    bands[3].harmonicsMaxCount = 0;
    desktop.RightClick(Point(3));
    EXPECT_EQ(desktop.GetTopWindow().GetCaption(), "Band 4 settings");
    reported.clear();
    // Typing a frequency must write the frequency alone. Were the whole band written back from the
    // window, the old width would replace this one.
    bands[3].width = 0.5; // automated, and not shown yet
    Enter("freq", "500");
    EXPECT_EQ(reported, std::vector{3 * 7 + 1});
    EXPECT_EQ(bands[3].width, 0.5);
    EXPECT_EQ(bands[3].harmonicsMaxCount, 0);
    EXPECT_EQ(Shown("maxcount"), "1");

    Enter("Q", "8");
    Enter("Gain", "6");
    ClickInCaption("settings", "InvertGain");
    EXPECT_NEAR(Hear(std::log10(500)), -6, 0.1);
    EXPECT_EQ(Shown("Gain"), "-6.00 dB");

    // In steps of 12 semitones the harmonics of 500 Hz are 1000, 2000 and 4000 Hz, so 1500 Hz is
    // untouched. Steps of 19 semitones put the next one at 1498 Hz, and linear steps of 500 Hz
    // reach 1500 as well.
    Enter("maxcount", "4");
    Enter("Depth", "100");
    EXPECT_NEAR(Hear(std::log10(1500)), 0, 0.5);
    Enter("Semitones", "19");
    EXPECT_NEAR(Hear(std::log10(1500)), -6, 0.5);
    Enter("Semitones", "12");
    ClickInCaption("Harmonics", "Linear");
    EXPECT_NEAR(Hear(std::log10(1500)), -6, 0.5);
    desktop.Click(desktop.Find("1", &desktop.Find("Harmonics")));
    EXPECT_NEAR(Hear(std::log10(1500)), 0, 0.5);

    desktop.Click(TypeButton(LowPass6));
    // Order 1 means two stages of this filter. Each is down 3 dB at its corner frequency, which
    // makes -6.
    desktop.TurnWheel("Order", 1);
    EXPECT_EQ(bands[3].order, 1);
    EXPECT_NEAR(Hear(std::log10(500)), -6, 0.5);

    // A double click on a type both chooses it and closes the band window.
    desktop.DoubleClick(TypeButton(Notch));
    EXPECT_EQ(bands[3].type, Notch);
    EXPECT_EQ(&desktop.GetTopWindow(), window);
}

TEST_F(EqualizerEditor, ControlsFollowTheTypeFromOutside)
{
    YControl *frequency = nullptr, *gain = nullptr;
    desktop.Show([&](YWindow& list) {
        frequency = &list.AddLayout<YLayoutTop>().Add<YButton>("");
        gain = &list.AddLayout<YLayoutTop>().Add<YButton>("");
        // Controls outside the editor can be tied to a band: switched follows whether the band is
        // on, and gain follows whether its type has a gain.
        editor->bandControls[3].switched.emplace_back(frequency);
        editor->bandControls[3].gain.emplace_back(gain);
    });
    desktop.Run([&] { editor->OpenBandWindow(3); });
    for (const auto& [type, hasGain, hasOrder, hasQ] :
        {std::tuple(HighShelf, true, false, true), {HighPass, false, true, true},
            {HighPass6, false, true, false}, {BandPass, false, false, true}}) {
        ChangeFromOutside([this, type = type] { bands[3].type = type; });
        // The button of the chosen type is told apart by having no background, while Peak, which
        // is not among the types tried, keeps the usual look.
        EXPECT_EQ(TypeButton(type).controlType, YControlType::NoBackground);
        EXPECT_EQ(TypeButton(Peak).controlType, YControlType::Button);
        EXPECT_EQ(desktop.Find<YControlValue>("Gain").enabled, hasGain);
        EXPECT_EQ(desktop.Find<YControlValue>("Order").enabled, hasOrder);
        EXPECT_EQ(desktop.Find<YControlValue>("Q").enabled, hasQ);
        EXPECT_EQ(gain->enabled, hasGain);
    }
    EXPECT_TRUE(frequency->enabled);
    ChangeFromOutside([&] { bands[3].enabled = false; });
    EXPECT_FALSE(frequency->enabled);
}

TEST_F(EqualizerEditor, AnEditInTheQueueSurvivesARefresh)
{
    desktop.RightClick(Point(3));
    auto& gain = desktop.Find<YControlValue>("Gain");
    // Both calls happen in one go, so the refresh comes before the queued edit is carried out and
    // must not put the old value back. From -24 to 24 dB, 0.75 is -24 + 36 = 12.
    desktop.Run([&] {
        gain.SetNormalized(0.75);
        window->Actualise();
    });
    EXPECT_NEAR(Hear(bands[3].x), 12, 0.1);
}

TEST_F(EqualizerEditor, QueuedMovesUpdateTheFiltersOnce)
{
    desktop.RightClick(Point(3));
    auto& gain = desktop.Find<YControlValue>("Gain");
    const auto& section = equalizer.GetFilters().bands.sections[0];
    const int32_t before = section.changeCounter;
    // A hundred moves in one go have to end in a single update with the last value, as computing
    // the filters for each would be wasted work.
    desktop.Run([&] {
        for (int i = 1; i <= 100; ++i) {
            gain.SetNormalized(i / 100.0);
        }
    });
    EXPECT_EQ(section.gainDb, 24);
    EXPECT_EQ(section.changeCounter - before, 1);
}

TEST_F(EqualizerEditor, OnlyTheGraphsOwnStateHoldsBands)
{
    desktop.DragTo(Point(3), At(3, 12));
    YXMLItem state;
    // The state is stored from the editor, then the window goes and the bands are reset. A new
    // window must leave them flat; loading the state explicitly brings the 12 dB back.
    desktop.Run([&] {
        editor->StoreState(state);
        window->Close();
        delete window;
        equalizer.ResetBands();
    });
    Open();
    EXPECT_EQ(bands[3].y, 0) << "a window's file must not overwrite the sound";
    desktop.Run([&] { editor->LoadState(state); });
    EXPECT_NEAR(Hear(3), 12, 0.3);
}

TEST_F(EqualizerEditor, ALineIsDraggedAlongTheFrequencies)
{
    double cut = 2;
    YLineGraphVerticalLogFrequency line;
    line.value = &cut;
    desktop.Run([&] { editor->AddGraph(line); });
    desktop.DragTo(At(2, 12), At(3.5, 12));
    EXPECT_NEAR(cut, 3.5, 0.01);
    // The editor refers to the line, and the line to cut. Both are local, so the window is deleted
    // before they go out of scope.
    desktop.Run([&] { delete window; });
}

TEST_F(EqualizerEditor, ABandTravelsThroughClipboardAndFileButRubbishDoesNot)
{
    ChangeFromOutside([&] { bands[3] = {.x = 2.5, .y = 7, .width = 0.25, .order = 2}; });
    editor->offersBandFiles = true;
    const auto click = [&](const char* button) { ClickInCaption("EqBandSettings", button); };
    const auto load = [&] {
        click("load");
        desktop.DoubleClick({"FileList", YPoint{30, 12}});
    };
    desktop.RightClick(Point(3));
    click("copy");
    click("save");
    auto& dialog = desktop.Find<YFileDialog>("EqBandio");
    desktop.Run([&] { dialog.GoToPath("C:/"); });
    desktop.Click("filename");
    desktop.Type("Lead");
    desktop.Click("ok");

    // Pasting into band 0 adds a second boost of 7 dB at the same frequency, so 14 dB are heard.
    // The copy loaded from the file into band 1 makes it 21.
    desktop.Run([&] { editor->OpenBandWindow(0); });
    click("paste");
    EXPECT_NEAR(Hear(2.5), 14, 0.1);
    EXPECT_EQ(Shown("Order"), "36 dB/oct");
    desktop.Run([&] { editor->OpenBandWindow(1); });
    load();
    EXPECT_NEAR(Hear(2.5), 21, 0.1);

    for (const std::string rubbish : {"no band", "<!-- -->", "<EqBand y='3'><Harmonics", "<EqBand y='3'>"}) {
        SCOPED_TRACE(rubbish);
        desktop.Run([&] {
            YMemoryStream block;
            block.Write(rubbish.data(), std::ssize(rubbish));
            block.Compact();
            WriteClipboard(RegisterClipboardFormatName("EqBand"), block.GetBuffer());
        });
        click("paste");
        // The stream is a temporary that closes at the end of the statement, so the file is
        // complete when it is loaded. It replaces the one saved above.
        std::ofstream(scratch.path / "Lead.yeqb") << rubbish;
        load();
        EXPECT_EQ(desktop.GetTopWindow().GetCaption(), "Error");
        desktop.PressKey(YKeyCode::Enter);
        // Two of the broken texts carry a y of 3. Band 1 keeping its 7 shows that nothing is taken
        // over from a text that fails later on.
        EXPECT_NEAR(bands[1].width, 0.25, 1e-6);
        EXPECT_EQ(bands[1].y, 7);
    }
}

TEST_F(EqualizerEditor, AFailedSaveIsTold)
{
    editor->offersBandFiles = true;
    desktop.RightClick(Point(3));
    ClickInCaption("EqBandSettings", "save");
    auto& dialog = desktop.Find<YFileDialog>("EqBandio");
    desktop.Run([&] {
        dialog.GoToPath("C:/");
        dialog.SetFileName(YString::CopyFromChars(std::string(300, 'x').c_str())); // too long
    });
    desktop.Click("ok");
    const std::string message = ToStd(desktop.Find<YControlContent>("Info").GetContent()->GetText());
    EXPECT_TRUE(message.starts_with("Error saving file")) << message;
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(desktop.GetTopWindow().GetCaption(), "Band 4 settings");
}

TEST_F(EqualizerEditor, AreasStandInRows)
{
    YFrequencyAreas& areas = equalizer.areas;
    areas.areas.Add(
        std::make_unique<YFrequencyArea>(YFrequencyArea{"", 2, 2.5, {.red = 255, .alpha = 255}, 1, 3}));
    // This area has its ends the wrong way round and must still cover the stretch between them.
    areas.areas.Add(
        std::make_unique<YFrequencyArea>(YFrequencyArea{"", 2.5, 2, {.blue = 255, .alpha = 255}, 2, 4, 2}));
    // A disabled area must not take part in the layout, however high its row.
    areas.areas.Add(std::make_unique<YFrequencyArea>(YFrequencyArea{.enabled = 0, .row = 50}));
    // Each of the two flags turns the order of the rows round, so setting both is the same as
    // setting neither. For redAt = -1 red is expected at -9 dB and blue at -7 and at 23.
    for (const auto& [fromTop, invert, redAt] :
        {std::tuple(false, false, -1), {true, false, 1}, {false, true, 1}, {true, true, -1}}) {
        areas.fromTop = fromTop;
        areas.invertRows = invert;
        ChangeFromOutside([] {});
        EXPECT_GT(desktop.GetPixel(At(2.25, redAt * 9)).red, 120);
        EXPECT_GT(desktop.GetPixel(At(2.25, redAt * 7)).blue, 120);
        EXPECT_GT(desktop.GetPixel(At(2.25, redAt * -23)).blue, 120);
        EXPECT_LT(desktop.GetPixel(At(2.6, redAt * 9)).red, 60);
    }
}

TEST_F(EqualizerEditor, TheFollowersWindowSwitchesItsParts)
{
    // The window still shows the old state of this setting. Clicking another box must not write
    // that old state back.
    sideChain.threePhaseFiltering = true; // loaded, and not shown yet
    desktop.Click("TrueRMS");
    EXPECT_FALSE(settings.trueRMS);
    EXPECT_TRUE(sideChain.threePhaseFiltering);
    EXPECT_EQ(changes, 1);
    desktop.Click("DynamicsPsychoAcousticPrefiltering");
    EXPECT_TRUE(sideChain.psychoAcousticPrefiltering);
    ChangeFromOutside([] {});
    desktop.Click("ThreePhaseFiltering");
    EXPECT_FALSE(sideChain.threePhaseFiltering);

    // The first click switches the equalizer off, and a drag then has no effect; the second
    // switches it on, and the same drag lowers the band.
    for (const bool isOn : {false, true}) {
        ClickInCaption("SideChainEq", "Enabled");
        EXPECT_EQ(sideChain.equalizerEnabled, isOn);
        desktop.DragBy(Point(3), {0, 20});
        EXPECT_EQ(bands[3].y < 0, isOn);
    }

    auto& shape = desktop.Find<YGraphEditor>("ReleaseShape");
    const YTarget place{shape, YPoint{shape.GetGraphArea().left + 50, shape.GetGraphArea().top + 20}};
    // A shape can be edited only while its mode is a custom one, so this double click adds nothing
    // and the same one after the change of mode does.
    desktop.DoubleClick(place);
    EXPECT_EQ(follower.releaseShape.points.GetCount(), 2);
    desktop.TurnWheel("ReleaseMode", 3);
    EXPECT_EQ(settings.releaseMode, YAttackReleaseMode::Custom);
    EXPECT_FALSE(desktop.Find("AttackShape").enabled);
    changes = 0;
    desktop.DoubleClick(place);
    EXPECT_EQ(follower.releaseShape.points.GetCount(), 3);
    EXPECT_GT(changes, 0);

    ChangeFromOutside([&] { settings.attackMode = YAttackReleaseMode::CustomLogarithmic; });
    EXPECT_EQ(Shown("AttackMode"), "Custom (logarithmic)");
    auto& attack = desktop.Find<YGraphEditor>("AttackShape");
    // Uses the same place in the other graph. Both counts are checked, so an edit that reached the
    // wrong shape would be seen.
    desktop.DoubleClick({attack, place.point});
    EXPECT_EQ(follower.attackShape.points.GetCount(), 3);
    EXPECT_EQ(follower.releaseShape.points.GetCount(), 3);
}

TEST_F(EqualizerEditor, RandomInputHarmsNoListener)
{
    settings.attackMode = settings.releaseMode = YAttackReleaseMode::Custom;
    equalizer.autoListenEnabled = true;
    SetUpFollower();
    YXMLItem saved;
    sideChain.Store({YStoreMode::Store, saved});

    std::atomic<bool> isSound = true;
    std::jthread player([&](std::stop_token stop) {
        std::mt19937 random(5);
        YSideChainFilter::ChannelState filters;
        YAttackReleaseChannel channel;
        for (; !stop.stop_requested(); std::this_thread::yield()) {
            const YLockGuard guard(lock);
            // 42 is six bands of seven parameters, and the values run from 0 to 1 in hundredths.
            equalizer.automationAdapter.SetParameter(random() % 42, random() % 101 / 100.0);
            // Now and then a whole state is loaded and the shapes are reset, as a host may do at
            // any moment, even during a drag.
            if (random() % 50 == 0) {
                sideChain.Store({YStoreMode::Load, saved});
                ResetCustomAttackReleaseShapes(follower.attackShape, follower.releaseShape);
                filters.Reset();
            }
            float block[16] = {0.5f, 0.25f}, filtered[16];
            sideChain.Process(filters, block, filtered, std::size(block));
            follower.ResetState(channel);
            follower.Process(channel, block, std::size(block));

            // The filters' output proves nothing: a hundred boosts in a row pass what a float holds.
            double sum = block[15];
            // Adds up the last sample and two coefficients of each section. One infinite or NaN
            // term is enough to make the sum not finite.
            for (const auto& section : equalizer.GetFilters().bands.sections) {
                sum += section.b0 + section.negA1;
            }
            isSound = isSound && std::isfinite(sum);
        }
    });

    std::mt19937 random(23);
    const auto somewhere = [&] {
        const YControl& top = desktop.GetTopWindow();
        // While the settings window is on top, half of the tries aim at the editor, which would
        // otherwise be hit less often.
        const YControl& aim = &top == window && random() % 2 ? *editor : top;
        // Stays 10 pixels from the sides and in the middle half of the height, clear of the
        // caption and its buttons. For a height of 400 that is 100 to 300.
        const YPoint point{static_cast<int32_t>(10 + random() % (aim.size.x - 20)),
            static_cast<int32_t>(aim.size.y / 4 + random() % (aim.size.y / 2 + 1))};
        return YTarget::OnScreen(desktop.Run([&] { return aim.GetScreenPosition(); }) + point);
    };
    for (int i = 0; i < 60; ++i) {
        // The last 25 steps begin with a band window open, so its controls are used as well.
        if (i == 35) {
            desktop.Run([&] { editor->OpenBandWindow(3); });
        }
        const uint32_t keys = std::array<uint32_t, 3>{0, 0, YKey::Ctrl}[random() % 3];
        switch (random() % 5) {
        case 0: desktop.DoubleClick(somewhere()); break;
        case 1: desktop.TurnWheel(somewhere(), 1); break;
        case 2: desktop.Run([&] { window->Actualise(); }); break;
        default: desktop.DragTo(somewhere(), somewhere(), keys);
        }
    }
    EXPECT_TRUE(isSound);
    // The player is still running, so the fields are read under the lock. The guard is declared
    // after the thread and so ends first; otherwise joining would wait for a player that waits for
    // the lock.
    const YLockGuard guard(lock);
    EXPECT_FALSE(equalizer.listening);
    EXPECT_EQ(equalizer.selectedBand, -1);
}

TEST(BandTexts, NameTheNoteOfAFrequency)
{
    // 445 Hz is 19.6 cents above A4. 460 Hz is 77 cents above it and so nearer to A#4, 23 cents
    // below that note. A frequency of 0 has no note and gives an empty text.
    for (const auto& [frequency, text] : {std::pair(440.0, "A4 (0 cents)"), {445, "A4 (+20 cents)"},
             {460, "A#4 (-23 cents)"}, {15.434, "B-1 (0 cents)"}, {0, ""}}) {
        EXPECT_EQ(FormatNoteWithCents(frequency), text);
    }
}

} // namespace
