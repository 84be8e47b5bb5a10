/*
 * Drives a signal generator editor through simulated clicks, drags, keys and wheel turns, and
 * checks what the generator then plays, what the editor displays and which events it sends. The
 * fixture connects one generator, one editor and a desktop driver, and records the events in two
 * logs: item and settings events in one, computations in the other. A typical test loads an XML
 * state, snapshots the period being played, acts through the desktop and compares. The log of told
 * events accumulates until it is taken, so a test empties it before the step it wants to judge.
 * Sound files and presets are written to a folder that the dialogs and preset buttons then read.
 */
#include "gui/generators/YSignalGeneratorEditor.h"

#include "gui/dialogs/YFileDialog.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/generators/YSignalGeneratorViewer.h"
#include "gui/generators/YStepSequencerEditor.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YXmlLoader.h"
#include "gui/lists/YMenu.h"
#include "gui/style/YCaptionPanel.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YControlValue.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YStyle.h"
#include "tests/dsp/samples/EncodedFiles.h"
#include "tests/dsp/samples/SampleFiles.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

#include <numbers>
#include <set>
#include <thread>

#include <sys/stat.h>

namespace {

using enum YSignalGeneratorMode;
using Log = std::vector<std::string>;

// A second of a sine whose period is 100 frames, then one with 200.
std::string MakeWAV()
{
    // At frame 44100 the first sine has finished 441 whole periods and the second stands at 220.5
    // of its own, so both are at zero and the level does not jump where they meet.
    std::string frames;
    for (int i = 0; i < 88200; ++i) {
        // Two bytes a frame. Frame 25 is a quarter of the first period and gives the peak, 16000,
        // about half of what 16 bits can hold.
        frames +=
            Number(std::lround(16000 * std::sin(2 * std::numbers::pi * i / (i < 44100 ? 100 : 200))), 2);
    }
    // The 36 counts the header bytes that follow the size field: 8 + 4 + 16 + 4 + 4. The 88200
    // here is bytes per second, 44100 frames of 2 bytes, and merely equals the number of frames.
    return "RIFF" + Number(36 + frames.size(), 4) + "WAVEfmt " + Number(16, 4) + Number(1, 2) + Number(1, 2)
        + Number(44100, 4) + Number(88200, 4) + Number(2, 2) + Number(16, 2) + "data"
        + Number(frames.size(), 4) + frames;
}

// Writes down what a host would be told.
struct Listener : YEventTarget {
    void Hear(YOnNotifyParams&) { log->push_back(name); }
    // The index is joined to the name, so a change of item 1 heard by the listener "step" is
    // logged as "step1".
    void HearItem(YOnItemParams<int>& change) { log->push_back(name + std::to_string(change.item)); }

    std::string name;
    Log* log = nullptr;
};

// Members are destroyed in reverse order, so the desktop goes before the listeners, logs,
// generator and lock that were handed out by address. Keep it declared after them.
class SignalGeneratorEditor : public testing::Test {
protected:
    // An overriding destructor may not have a looser exception specification than the one in
    // testing::Test, which an implicit one would get from a member whose destructor may throw.
    ~SignalGeneratorEditor() noexcept override { }

    void SetUp() override
    {
        // The same lock is taken by the player thread in the last test, which changes the
        // generator while the editor is in use.
        generator.lock = &lock;
        // A fixed seed makes the generated harmonics repeatable, and gives the tests of the random
        // buttons a known value to compare with.
        generator.harmonics.seed = 1;
        desktop.Show([&](YWindow& window) {
            editor = &window.AddLayout<YLayoutVertical>().Add<YSignalGeneratorEditor>(
                "editor", generator, YEditorMode::Sliders);
            editor->SetCaption("Shape of the test");
            editor->minClientSize = {640, 360};
            // Kept apart from the other events and without a name, because what matters here is
            // how many there were.
            editor->OnChange.AddHandler<&Listener::Hear>(Listen("", computations));
            for (const auto& [name, event] :
                {std::pair("main", &editor->OnMainSettingsChange), {"phase", &editor->OnPhaseChange},
                    {"operations", &editor->OnOperationsChange}, {"custom", &editor->OnCustomShapeChange},
                    {"generator", &editor->OnHarmonicsGeneratorChange}}) {
                event->AddHandler<&Listener::Hear>(Listen(name, told));
            }
            for (const auto& [name, event] : {std::pair("step", &editor->OnStepSequenceChange),
                     {"type", &editor->OnStepTypesChange}, {"amplitude", &editor->OnHarmonicAmplitudeChange},
                     {"angle", &editor->OnHarmonicPhaseChange},
                     {"magnitudes", &editor->OnMagnitudesItemChange},
                     {"phases", &editor->OnPhasesItemChange}}) {
                event->AddHandler<&Listener::HearItem>(Listen(name, told));
            }
        });
    }

    // The listeners live in a std::list because the handlers keep the returned pointer: adding
    // another element does not move the earlier ones, as a growing vector would.
    Listener* Listen(const char* name, Log& log)
    {
        Listener& listener = listeners.emplace_back();
        listener.name = name;
        listener.log = &log;
        return &listener;
    }
    // Empties the log while returning it, so that the next check sees just what was told since
    // this call.
    Log TakeTold() { return std::exchange(told, {}); }
    // Copies the samples of one whole period, so a snapshot stays as it was when the generator
    // computes again.
    std::vector<float> Played() const
    {
        return {generator.GetPeriod(), generator.GetPeriod() + kSignalPeriod};
    }

    // The position is in pixels within the control, so the value reached depends on its width.
    // Tests therefore check that something changed rather than an exact value.
    void Slide(const char* tracker, int32_t x)
    {
        desktop.Click({desktop.Find<YControlValue>(tracker), YPoint{x, 10}});
    }
    std::string TextOf(const char* tracker)
    {
        auto& control = desktop.Find<YControlValue>(tracker);
        return desktop.Run([&] { return ToStd(control.GetContent()->GetText()); });
    }
    // Three children of the editor share this name and are told apart by their order: 0 is the
    // normal mode, 1 converts, 2 is the harmonics mode.
    void ClickMode(YSignalGeneratorMode mode) { ClickNamed(*editor, "ModeNormal", mode == Normal ? 0 : 2); }
    void Convert() { ClickNamed(*editor, "ModeNormal", 1); }
    // The edit buttons beside the trackers share a name too: the first opens the custom shape, the
    // second the steps.
    void EditCustomShape() { ClickNamed(desktop.Find("Trackers"), "edit", 0); }
    void EditSteps() { ClickNamed(desktop.Find("Trackers"), "edit", 1); }
    // The index counts matching children alone, since it is decremented after the name has
    // matched: 1 skips the first match and clicks the second. With fewer matches nothing is
    // clicked.
    void ClickNamed(const YControl& parent, const char* name, int index)
    {
        for (const YControl* child : parent.children) {
            if (child->name == name && index-- == 0) {
                return desktop.Click(*child);
            }
        }
    }
    // Caption buttons are listed apart from the children, so the entry is found by name first and
    // then translated into the control that can be clicked. An unknown name fails the test.
    void ClickInCaption(const YControl& control, const char* name)
    {
        for (const YCaptionButton* button : control.captionButtons) {
            if (button->name == name) {
                return desktop.Click(*YCaptionPanel::FindButton(*button));
            }
        }
        ADD_FAILURE() << name;
    }
    // Turns fractions of the graph area into a pixel, with y counted upwards from the bottom. In
    // an area from left 10 to right 110, an x of 0.3 is pixel 40; a y of 1 is the top edge.
    YTarget In(const char* graph, double x, double y)
    {
        const auto& view = desktop.Find<YGraphEditor>(graph);
        const YRect& area = view.GetGraphArea();
        return {view,
            YPoint{RoundPixel(std::lerp(area.left, area.right, x)),
                RoundPixel(std::lerp(area.bottom, area.top, y))}};
    }
    // Needs the viewer to be on screen, so the editor must be in normal mode. The first 16 rows
    // are the shapes, in the order of their shape positions.
    void ChooseInMenu(int32_t index)
    {
        desktop.RightClick("Viewer");
        auto& menu = desktop.Find<YMenu>("SignalTypeMenu");
        const YRect row = desktop.Run([&] { return menu.GetItemRect(index); });
        desktop.Click({menu, YPoint{row.left + 5, row.top + 5}});
    }
    // A dialog must already be open. It is sent to the user data folder, where the tests put their
    // files, and the name need not be that of a readable sound.
    void ChooseFile(const char* name)
    {
        auto& dialog = desktop.Find<YFileDialog>("AudioFileAnalysis");
        desktop.Run([&] {
            dialog.GoToPath(GetSystemFolder(YSystemFolder::UserData));
            dialog.SetFileName(name);
        });
        desktop.Click(desktop.Find("ok", &dialog));
    }
    void SavePresetOf(const YControl& owner)
    {
        ClickInCaption(owner, "presetbutton");
        desktop.Click(desktop.Find<YButton>("add", &desktop.Find("listbox")));
        desktop.PressKey(YKeyCode::Enter); // with the name that is offered
    }
    // Restores a state as a host would: the generator is changed behind the editor's back, and
    // Actualise then makes the editor show it.
    void Load(const std::string& state)
    {
        YXMLItem item = Parse(state);
        generator.LoadFromXml(item);
        desktop.Run([&] { editor->Actualise(); });
    }

    LibraryFolder files;
    YLock lock;
    YSignalGenerator generator;
    Log told, computations;
    std::list<Listener> listeners;
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    // Not owned here: one test deletes the editor itself, after which this pointer must not be
    // used.
    YSignalGeneratorEditor* editor = nullptr;
};

TEST_F(SignalGeneratorEditor, EachTrackerChangesTheWaveformAndTellsWhatItIs)
{
    // Expects exactly one event for each tracker, or none where the second entry is null. The
    // snapshot is taken anew for every tracker, as the changes add up.
    const auto check = [&](std::initializer_list<std::pair<const char*, const char*>> trackers) {
        for (const auto& [tracker, event] : trackers) {
            const std::vector<float> before = Played();
            Slide(tracker, 37);
            EXPECT_NE(Played(), before) << tracker;
            EXPECT_EQ(TakeTold(), event ? Log{event} : Log{}) << tracker;
        }
    };
    check({{"Shape", "main"}, {"EnvelopeDepth", "main"}, {"StepDepth", "main"}, {"Smoothness", "main"}});
    desktop.Click("Advanced");
    check({{"Phase", "operations"}, {"Skew", "operations"}, {"FullSkew", "operations"},
        {"Halve", "operations"}});
    // The trackers are named after the harmonic, the events count from zero: tracker "2" tells
    // "amplitude0" and tracker "8" tells "amplitude6".
    for (int index = 0; index < 7; ++index) {
        const std::string harmonic = std::to_string(index + 2), item = std::to_string(index);
        // The pointers come from temporary strings, which live until the end of the whole
        // statement and thus throughout the call.
        check({{harmonic.c_str(), ("amplitude" + item).c_str()},
            {(harmonic + "phase").c_str(), ("angle" + item).c_str()}});
    }
    desktop.Click("okbutton");

    Convert();
    check({{"Count", nullptr}});
    desktop.Click("Generator");
    for (const char* tracker : {"Fullness", "Harmonicity", "Slope", "FundamentalMinimum", "Sharpen", "Noise",
             "Clean", "Compress", "Harmonize"}) {
        check({{tracker, "generator"}});
    }
    // The loop above has moved this tracker away, so finding 0.75 afterwards shows that the right
    // click replaced the value.
    desktop.RightClick({"FundamentalMinimum", YPoint{5, 10}});
    EXPECT_EQ(generator.harmonics.fundamentalMinimum, 0.75);
    const std::vector<float> before = Played();
    desktop.Click("NewSeed");
    EXPECT_NE(Played(), before);
}

// Writes the fields directly, as automation does, and expects the controls to follow without
// sending anything back, which a host would take for an edit by the user.
TEST_F(SignalGeneratorEditor, ShowsAutomationWithoutEchoAndWithoutRoundingIt)
{
    desktop.Click("Advanced");
    // Has more decimals than a slider would keep. If the editor wrote back what it displays, the
    // last ones would be lost.
    generator.shapePosition = 11.0004;
    generator.smoothness = 0.25;
    generator.operations.skew = -0.5;
    generator.RequestUpdate();
    desktop.Run([&] { editor->Actualise(); });
    EXPECT_EQ(TextOf("Smoothness"), "25.0%");
    EXPECT_EQ(TextOf("Skew"), "-50.0%");
    EXPECT_NEAR(generator.GetValue(0.1), 1, 0.01) << "a rectangle by now";
    EXPECT_EQ(told, Log{});
    EXPECT_EQ(computations, Log{});

    desktop.Click("okbutton");
    // An edit of a different tracker must leave the shape position alone, so the exact value is
    // compared once more.
    Slide("StepDepth", 50);
    EXPECT_EQ(generator.shapePosition, 11.0004);

    EditSteps();
    // The step window is open at this point, so it has to follow the new state as well as the main
    // editor.
    Load(R"(<s><Step StepItemCount="5"/></s>)");
    EXPECT_EQ(TextOf("Count"), "5");
    desktop.Click("okbutton");
    ClickMode(Harmonics);
    desktop.Click("Generator");
    generator.harmonics.noise = 0.25;
    desktop.Run([&] { editor->Actualise(); });
    EXPECT_EQ(TextOf("Noise"), "25.0%");
}

// Two hundred edits are made within one Run, so they are all waiting when the editor gets to
// handle them. They must lead to one computation that uses the last values.
TEST_F(SignalGeneratorEditor, ComputesOnceForABatchOfEdits)
{
    auto& depth = desktop.Find<YControlValue>("StepDepth");
    auto& shape = desktop.Find<YControlValue>("Shape");
    desktop.Run([&] {
        for (int i = 1; i <= 100; ++i) {
            depth.SetNormalized(i / 100.0);
            shape.SetNormalized(i / 100.0);
        }
        // The generator still holds the old values here. Were they copied into the trackers now,
        // the waiting edits would be lost and the shape would not arrive at 15.
        editor->Actualise(); // before the edits are heard
    });
    EXPECT_EQ(computations.size(), 1u);
    EXPECT_EQ(generator.shapePosition, 15);
    EXPECT_EQ(generator.GetValue(0.2), -1) << "the second step";
}

TEST_F(SignalGeneratorEditor, ComputesOnceForQueuedMovesOfABarOrTheMark)
{
    const auto drag = [&](const char* graph, double fromX, double toX) {
        auto& view = desktop.Find<YGraphEditor>(graph);
        const YPoint from = *In(graph, fromX, 0.2).point, to = *In(graph, toX, 0.9).point;
        // The press may change the waveform by itself, so the snapshot is taken and the count
        // cleared after it. What follows is due to the moves alone.
        desktop.Press({view, from});
        const std::vector<float> before = Played();
        computations.clear();
        desktop.Run([&] { // past the desktop, which would merge them
            for (int i = 1; i <= 100; ++i) {
                // HandleEvent takes window coordinates, hence the position of the view is added.
                // The moves go in a straight line: number 50 is halfway.
                const YPoint point =
                    view.windowPosition + from + YPoint{(to.x - from.x) * i / 100, (to.y - from.y) * i / 100};
                view.HandleEvent({.type = YEventType::MouseMove,
                    .x = point.x,
                    .y = point.y,
                    .modifiers = YMouseButton::Left});
            }
        });
        EXPECT_NE(Played(), before) << graph;
        EXPECT_LE(computations.size(), 2u) << graph;
        desktop.Release();
    };
    // Full step depth makes the steps audible; otherwise dragging a bar might not alter the
    // period.
    Load(R"(<s><Step StepDepth="1"/></s>)");
    EditSteps();
    drag("graph", 0.1, 0.9);
    desktop.Click("okbutton");

    files.Write("tone.wav", MakeWAV());
    ClickMode(Harmonics);
    drag("Magnitudes", 0.1, 0.9);
    // Puts the mark where the drag will begin. Its end, 0.7, lies in the second half of the file,
    // where the tone has another period.
    generator.harmonics.samplePosition = 0.1;
    desktop.Click("Generator");
    desktop.Click("File");
    ChooseFile("tone.wav");
    drag("Sample", 0.1, 0.7);
}

// Reads pixels to compare the drawing with the sound. The curve is filled from the middle, so a
// sine colours the upper part at 0.25 and the lower part at 0.75.
TEST_F(SignalGeneratorEditor, TheViewerShowsWhatPlaysAndShiftsItsPhase)
{
    auto& viewer = desktop.Find<YSignalGeneratorViewer>("Viewer");
    const YRect area = viewer.GetCurveRect();
    const auto isFilled = [&](double x, double y) {
        const YPoint point{
            RoundPixel(std::lerp(area.left, area.right, x)), RoundPixel(std::lerp(area.bottom, area.top, y))};
        return desktop.GetPixel({viewer, point}).green > 60;
    };
    EXPECT_TRUE(isFilled(0.25, 0.9) && !isFilled(0.25, 0.1) && isFilled(0.75, 0.1) && !isFilled(0.05, 0.9));

    desktop.Press({viewer, YPoint{20, 20}});
    // Half the width is half a period, which turns the sine's peak at 0.25 into its trough.
    desktop.MoveBy({viewer.innerRect.GetWidth() / 2, 0});
    // A purely vertical move must not count: the log below holds a single phase event for both
    // moves.
    desktop.MoveBy({0, 7});
    EXPECT_NEAR(generator.GetValue(0.25), -1, 0.001);
    EXPECT_TRUE(!isFilled(0.25, 0.9) && isFilled(0.25, 0.1));
    EXPECT_EQ(TakeTold(), Log{"phase"});
    // Goes far beyond the end of the range, where the phase has to stop at 1.
    desktop.MoveBy({400, 0});
    EXPECT_EQ(generator.operations.phase, 1);

    // Losing the focus ends the drag. Whatever was told until then is dropped, so that the move
    // after it can be shown to tell nothing.
    desktop.FocusOtherProgram();
    TakeTold();
    desktop.MoveTo(viewer);
    desktop.Release();
    EXPECT_EQ(told, Log{}) << "the drag has ended";
    // The phase was at 1. Ending at -0.03 after three notches down means that the double click
    // brought it to 0 and that a notch is worth 0.01.
    desktop.DoubleClick(viewer);
    desktop.TurnWheel(viewer, -3);
    EXPECT_NEAR(generator.operations.phase, -0.03, 1e-9);
}

TEST_F(SignalGeneratorEditor, TheMenuOffersShapesAndPresets)
{
    ChooseInMenu(12);
    EXPECT_EQ(TextOf("Shape"), "Saw");
    EXPECT_NEAR(generator.GetValue(0.5), 0.5, 0.01);
    EXPECT_EQ(TakeTold(), Log{"main"});
    desktop.RightClick("Viewer");
    desktop.PressKey(YKeyCode::Escape);
    auto& slider = desktop.Find<YTracker>("Shape");
    // A point near the right end of the slider, where its text is. Either mouse button opens the
    // menu there instead of moving the value.
    const YTarget text{slider, YPoint{slider.size.x - 10, slider.size.y / 2}};
    for (const bool isRight : {false, true}) {
        isRight ? desktop.RightClick(text) : desktop.Click(text);
        desktop.Find<YMenu>("SignalTypeMenu");
        desktop.PressKey(YKeyCode::Escape);
    }
    EXPECT_EQ(generator.shapePosition, 12);

    // Both presets hold the rectangle, so stepping to the next one gives the same shape whichever
    // of them is reached.
    files.Write("YSignalGeneratorpresets.xml",
        R"(<p><preset name="a" value="11"/><preset name="b" value="11"/></p>)");
    ChooseInMenu(19);
    EXPECT_EQ(TextOf("Shape"), "Rectangle");
    // Moves away from the rectangle first; without this the next check would pass even if the
    // button did nothing.
    ChooseInMenu(1);
    ClickInCaption(*editor, "presetnext");
    EXPECT_EQ(TextOf("Shape"), "Rectangle");
    ChooseInMenu(18);
    EXPECT_NE(&desktop.GetTopWindow(), editor->root);
}

TEST_F(SignalGeneratorEditor, TheMenuDrawsEachShape)
{
    desktop.RightClick("Viewer");
    auto& menu = desktop.Find<YMenu>("SignalTypeMenu");
    const YBitmap picture = desktop.TakePicture(menu);
    // Equal drawings collapse into one entry, so 16 entries prove that no two shapes look alike.
    std::set<std::vector<uint8_t>> drawings;
    for (int32_t shape = 0; shape < 16; ++shape) {
        const YRect row = desktop.Run([&] { return menu.GetItemRect(shape); });
        std::vector<uint8_t> drawing;
        for (int32_t i = 0; i < 50 * row.GetHeight(); ++i) { // before the name begins
            drawing.push_back(picture.GetRow(row.top + i / 50)[row.left + i % 50].green);
        }
        drawings.insert(drawing);
    }
    EXPECT_EQ(drawings.size(), 16u);
}

TEST_F(SignalGeneratorEditor, PresetsAreSavedSteppedAndMixed)
{
    Load(R"(<s value="12" Smoothness="0.5"/>)");
    const std::vector<float> first = Played();
    SavePresetOf(*editor);
    Load(R"(<s value="11" Smoothness="0.25"/>)");
    SavePresetOf(*editor);
    // The preset saved last is the current one, so one step back must restore the first, down to
    // the samples.
    ClickInCaption(*editor, "presetprevious");
    EXPECT_EQ(Played(), first);
    EXPECT_EQ(TextOf("Smoothness"), "50.0%");

    // True when exactly one of the two settings comes from the first preset: a saw with 25%
    // smoothness, or a rectangle with 50%. An unmixed preset makes both comparisons agree.
    const auto isMixed = [&] { return (TextOf("Shape") == "Saw") != (TextOf("Smoothness") == "50.0%"); };
    for (int i = 0; i < 40 && !isMixed(); ++i) { // every other one is
        ClickInCaption(*editor, "Random");
    }
    EXPECT_TRUE(isMixed());
}

TEST_F(SignalGeneratorEditor, ConvertsAndDrawsHarmonics)
{
    ClickMode(Normal); // it stays on
    EXPECT_TRUE(desktop.Find<YButton>("ModeNormal").IsSwitched());
    ChooseInMenu(11);
    Convert();
    EXPECT_TRUE(desktop.IsShown("Magnitudes") && !desktop.IsShown("Viewer"));
    EXPECT_FALSE(desktop.Find<YButton>("ModeNormal").IsSwitched());
    // Index 2 is the third harmonic, which in a square wave has a third of the fundamental's
    // amplitude. The expected value is the root of that, about 0.58, so magnitudes are kept as
    // square roots.
    EXPECT_NEAR(generator.harmonics.magnitudes[2], std::sqrt(1.0 / 3), 0.03);

    Load(R"(<s Mode="1" value="11"><Harmonics Count="4" X0="1"/></s>)");
    EXPECT_EQ(desktop.Find<YGraphEditor>("Magnitudes").xAxis.renderer->labels.size(), 5u);
    TakeTold();
    // With four harmonics a bar takes a quarter of the width, so 0.4 falls in bar 1 and 0.1 in bar
    // 0. The right click silences the fundamental and leaves the octave, whose peak would be at
    // 0.125.
    desktop.Click(In("Magnitudes", 0.4, 1));
    desktop.RightClick(In("Magnitudes", 0.1, 0.5));
    desktop.Click(In("Phases", 0.4, 0.5));
    EXPECT_EQ(TakeTold(), (Log{"magnitudes1", "magnitudes0", "phases1"}));
    EXPECT_NEAR(generator.GetValue(0.125), -1, 0.01) << "the octave alone, upside down";

    const std::vector<float> drawn = Played();
    // With Ctrl the settings are randomized and the seed stays; the plain click further down draws
    // a new seed.
    desktop.Click("Randomize", YKey::Ctrl);
    EXPECT_NEAR(generator.harmonics.slope, -0.5, 0.11);
    EXPECT_EQ(generator.harmonics.seed, 1u);
    EXPECT_NE(Played(), drawn);
    desktop.Click("Randomize");
    EXPECT_NE(generator.harmonics.seed, 1u);
    // The shape loaded along with the harmonics has been kept, so the normal mode plays the
    // rectangle again.
    ClickMode(Normal);
    EXPECT_TRUE(desktop.IsShown("Viewer"));
    EXPECT_NEAR(generator.GetValue(0.05), 1, 0.01);
}

TEST_F(SignalGeneratorEditor, CancelTakesADrawnShapeOutOfTheSound)
{
    // The envelope has to be at full depth for the drawn shape to be heard.
    Load(R"(<s EnvelopeDepth="1"/>)");
    const std::vector<float> before = Played();
    EditCustomShape();
    desktop.DragTo(In("graph", 0.25, 1), In("graph", 0.1, 0.8));
    EXPECT_NE(Played(), before);
    EXPECT_EQ(told.at(0), "custom");
    desktop.Click("cancelbutton");
    EXPECT_EQ(Played(), before);
}

TEST_F(SignalGeneratorEditor, TransformationsAreDrawnOnlyWhileTheyAreOn)
{
    const std::vector<float> before = Played();
    desktop.Click("Advanced");
    const YControl& transform = desktop.Find("AmplitudeTransform");
    // Searched below its own panel, because the other transformation has a graph of the same name.
    const auto& view = desktop.Find<YGraphEditor>("Graph", &transform);
    EXPECT_FALSE(view.IsEnabled());
    ClickInCaption(transform, "Enabled");
    EXPECT_TRUE(generator.operations.amplitudeTransformEnabled && !generator.operations.transformEnabled);
    const YRect& area = view.GetGraphArea();
    // Pulls the right end of the line down by half the height, so an input of 1 now gives 0. The
    // sine's peak at 0.25 therefore becomes 0.
    desktop.DragBy({view, YPoint{area.right, area.top}}, {0, area.GetHeight() / 2});
    EXPECT_NEAR(generator.GetValue(0.25), 0, 0.03);
    // Switching off must bring back the old sound even though the graph has been edited.
    ClickInCaption(transform, "Enabled");
    EXPECT_EQ(Played(), before);
    Load(R"(<s><Operations AmplitudeTransformEnable="1"/></s>)");
    EXPECT_TRUE(view.IsEnabled());
}

TEST_F(SignalGeneratorEditor, StepsAreDrawnShapedAndTakenBack)
{
    Load(R"(<s><Step StepDepth="1" StepItemCount="4" Item0="1" Item1="-1" Item2="1" Item3="-1"/></s>)");
    const std::vector<float> before = Played();
    EditSteps();
    // A reference, not a copy: the same labels are read again after the base has been switched.
    const std::vector<YAxisLabel>& levels = desktop.Find<YGraphEditor>("graph").yAxis.renderer->labels;
    EXPECT_EQ(levels.front().text, "0%");
    // Four steps are a quarter wide each, so 0.3 is in step 1. A height of 0.75 on a scale from -1
    // to 1 is a level of 0.5.
    desktop.Click(In("graph", 0.3, 0.75));
    EXPECT_NEAR(generator.GetValue(0.3), 0.5, 0.02);
    desktop.Click("Type1"); // rises in a line
    desktop.Click(In("graph", 0.9, 1));
    // The middle of the last step, which runs from 0.75 to 1. A line that ends at 1 and reads 0
    // here began at -1; the 0.5 expected after the switch means that it begins at 0.
    EXPECT_NEAR(generator.GetValue(0.875), 0, 0.02);
    ClickInCaption(desktop.GetTopWindow(), "StepBaseLowest");
    EXPECT_NEAR(generator.GetValue(0.875), 0.5, 0.02);
    EXPECT_EQ(levels.front().text, "-100%");
    // A second click releases the shape: the next click tells "step2" with no "type2" before it.
    desktop.Click("Type1");
    desktop.Click(In("graph", 0.6, 0));
    EXPECT_EQ(TakeTold(), (Log{"step1", "type3", "step3", "step2"}));

    for (const char* control : {"RandomValues", "RandomShapes", "Count"}) {
        const std::vector<float> last = Played();
        desktop.Click(control);
        EXPECT_NE(Played(), last) << control;
    }
    // Takes back the values, shapes and count together, but not the choice of the base, which is
    // checked separately.
    desktop.Click("cancelbutton");
    EXPECT_EQ(Played(), before);
    EXPECT_TRUE(generator.steps.baseLowest);

    EditSteps();
    desktop.Press(In("graph", 0.3, 0.75));
    desktop.MoveTo(In("graph", 0.6, 0.75));
    EXPECT_NE(Played(), before);
    // Escape in the middle of a drag restores the steps, and letting go of the button afterwards
    // must not apply them again.
    desktop.PressKey(YKeyCode::Escape);
    desktop.Release();
    EXPECT_EQ(Played(), before);
}

TEST_F(SignalGeneratorEditor, StepPresetsAreKeptAndLoadWithinRange)
{
    Load(R"(<s><Step StepDepth="1" StepItemCount="3" Item0="1" Item1="-0.5" Types1="7"/></s>)");
    const std::vector<float> before = Played();
    EditSteps();
    auto& window = desktop.Find<YStepSequencerEditor>("StepSequencerEditor");
    YXMLItem kept("preset");
    // Stores the loaded steps in a preset held by the test, to be loaded again once the presets
    // from the file have replaced them.
    desktop.Run([&] { window.AddPreset(kept, 0, &window, true); });

    // Values outside their ranges must be pulled in: a count of 900 becomes 32 and -3 becomes 2,
    // 1e40 becomes 1, nan becomes 0, -7 becomes -1, and types 99 and -4 become 36 and 0.
    files.Write("YStepSequencepresets.xml",
        R"(<p><preset name="a" Count="900" Item0="1e40" Item1="nan" Item2="-7" Types0="99" Types31="-4"/>
              <preset name="b" Count="-3"/></p>)");
    // The first click arrives at the second preset, whose count shows as 2; the next one returns
    // to the first.
    ClickInCaption(window, "presetnext");
    EXPECT_EQ(TextOf("Count"), "2");
    ClickInCaption(window, "presetnext");
    const auto& steps = generator.steps;
    EXPECT_EQ(steps.count, 32);
    EXPECT_EQ(std::vector<float>(steps.values, steps.values + 3), (std::vector<float>{1, 0, -1}));
    EXPECT_TRUE(steps.types[0] == 36 && steps.types[31] == 0);

    desktop.Run([&] { window.LoadPreset(kept, &window); });
    EXPECT_EQ(Played(), before);
}

TEST_F(SignalGeneratorEditor, StepPresetsAreSavedAndMixed)
{
    EditSteps();
    const YControl& window = desktop.Find("StepSequencerEditor");
    Load(R"(<s><Step StepDepth="1" StepItemCount="2" Item0="0.5" Item1="0.5"/></s>)");
    SavePresetOf(window);
    Load(R"(<s><Step StepDepth="1" StepItemCount="2" Item0="-0.5" Item1="-0.5"/></s>)");
    SavePresetOf(window);

    // The two positions are the middles of the two steps. Within either preset both have the same
    // sign and the product is positive; it turns negative once each step comes from a different
    // preset.
    const auto getProduct = [&] { return generator.GetValue(0.25) * generator.GetValue(0.75); };
    for (int i = 0; i < 40 && getProduct() > 0; ++i) { // every other mixture takes a step of each
        ClickInCaption(window, "Random");
    }
    EXPECT_LT(getProduct(), 0);
    // Exactly -0.25 means that the values were taken over whole and not blended.
    EXPECT_EQ(generator.steps.values[0] * generator.steps.values[1], -0.25f);
}

TEST_F(SignalGeneratorEditor, AFileBecomesTheCustomSample)
{
    files.Write("tone.wav", MakeWAV());
    files.Write("empty.wav", "");
    desktop.Click("Advanced");
    const YControl& panel = desktop.Find("CustomSample");
    EXPECT_FALSE(desktop.Find<YControlValue>("Depth").IsEnabled());
    ClickInCaption(panel, "Load");
    ChooseFile("tone.wav");
    Slide("Depth", 20);
    // The click on the slider has given it the focus, so the key moves it to its end and the
    // sample is heard at full depth.
    desktop.PressKey(YKeyCode::End);
    // The sine at 21 of its 100 frames, with a full amplitude of 1 although the file peaks at
    // about half scale.
    EXPECT_NEAR(generator.GetValue(2.0 / kSignalPeriod), std::sin(2 * std::numbers::pi * 0.21), 0.001);

    const std::vector<float> before = Played();
    ClickInCaption(panel, "Load");
    ChooseFile("empty.wav");
    EXPECT_EQ(desktop.GetTopWindow().GetCaption(), "Error");
    desktop.PressKey(YKeyCode::Enter);
    // Forces a new computation, which would reveal a sample that had been dropped or damaged by
    // the failed load.
    generator.Compute();
    EXPECT_EQ(Played(), before);
}

TEST_F(SignalGeneratorEditor, AFileIsAnalysedAtTheMark)
{
    files.Write("tone.wav", MakeWAV());
    // Thirty bytes end inside the 44 bytes of the header, so no sound data is left.
    files.Write("damaged.wav", MakeWAV().substr(0, 30));
    // One hundredth of 88200 is frame 882, in the first tone. The drag to 0.7 reaches frame 61740,
    // in the second.
    generator.harmonics.samplePosition = 0.01;
    ClickMode(Harmonics);
    desktop.Click("Generator");
    desktop.Click("File");
    ChooseFile("tone.wav");
    const auto& log = desktop.Find<YEdit>("Log");
    EXPECT_TRUE(ToStd(log.GetText()).ends_with("period 101 samples")) << ToStd(log.GetText());
    desktop.DragTo(In("Sample", 0.01, 0.5), In("Sample", 0.7, 0.5));
    EXPECT_TRUE(ToStd(log.GetText()).ends_with("period 201 samples")) << ToStd(log.GetText());
    EXPECT_NEAR(generator.GetValue(0.25), 1, 0.05);
    const std::vector<float> analysed = Played();
    Slide("SampleRatio", 37);
    EXPECT_NE(Played(), analysed);

    // A failed load must keep the previous file as a whole: its path, its samples and its picture.
    desktop.Click("File");
    ChooseFile("damaged.wav");
    EXPECT_EQ(desktop.GetTopWindow().GetCaption(), "Error");
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_TRUE(ToStd(generator.sampleFilePath).ends_with("tone.wav"));
    EXPECT_EQ(generator.analysedSample->GetLength(), 88200);
    EXPECT_GT(desktop.GetPixel(In("Sample", 0.6, 0.6)).green, 90) << "its picture stays too";
}

TEST_F(SignalGeneratorEditor, CompressedFilesAreHeardAndAnalysed)
{
    constexpr int kPeriods = 180;
    // The period is 128 frames and the peak is 0.5, so the samples for the lossless file reach
    // 16000.
    const auto getLevel = [](int frame) { return std::sin(2 * std::numbers::pi * frame / 128) / 2; };
    std::vector<int32_t> samples;
    for (int frame = 0; frame < kPeriods * 128; ++frame) {
        samples.push_back(static_cast<int32_t>(32000 * getLevel(frame)));
    }
    files.Write("tone.flac", EncodeFLAC(samples, 1, 16, 32000));
    // Each of the 60 encoded units stands for three periods. The level is asked for every 32
    // frames, a quarter of a period, so it runs 0, 0.5, 0, -0.5.
    files.Write("tone.mp3", EncodeMPEG(kPeriods / 3, 1, [&](int, int step) { return getLevel(32 * step); }));

    for (const std::string name : {"tone.flac", "tone.mp3"}) {
        SCOPED_TRACE(name);
        // The round before ended in the harmonics mode, which has no "Advanced" button to offer.
        Load("<s/>");
        desktop.Click("Advanced");
        ClickInCaption(desktop.Find("CustomSample"), "Load");
        ChooseFile(name.c_str());
        Slide("Depth", 20);
        desktop.PressKey(YKeyCode::End);
        const std::vector<float> played = Played();
        int rises = 0;
        for (size_t i = 1; i < played.size(); ++i) {
            // Counts how often the level climbs through 0.5, which a sine does once in a period.
            // The whole file is spread over the played period, so all 180 should be found.
            rises += played[i - 1] < 0.5 && played[i] >= 0.5;
        }
        EXPECT_NEAR(rises, kPeriods, 3) << "less what the decoder lags";
        desktop.Click("okbutton");

        ClickMode(Harmonics);
        generator.harmonics.samplePosition = 0.3;
        desktop.Click("Generator");
        desktop.Click("File");
        ChooseFile(name.c_str());
        const std::string log = ToStd(desktop.Find<YEdit>("Log").GetText());
        EXPECT_TRUE(log.ends_with("period 129 samples")) << log;
        EXPECT_TRUE(ToStd(generator.sampleFilePath).ends_with(name));
        desktop.Click("closebutton");
    }
}

TEST_F(SignalGeneratorEditor, ARememberedPathIsReadOnlyIfItNamesASoundFile)
{
    files.Write("tone.wav", MakeWAV());
    // Opening a pipe for reading blocks until someone writes to it, so the test would hang here if
    // the editor or generator tried. The link to /dev/zero is the counterpart that never ends.
    ASSERT_EQ(mkfifo(files.GetPath("pipe.wav").c_str(), 0600), 0);
    std::filesystem::create_symlink("/dev/zero", files.GetPath("endless"));
    const auto remember = [&](const std::string& name) {
        const std::string folder = ToStd(GetSystemFolder(YSystemFolder::UserData));
        Load(R"(<s Mode="1"><Harmonics X0="1" SampleFilePath=")" + folder + "/" + name + R"("/></s>)");
    };
    remember("pipe.wav");
    desktop.Click("Generator");
    // The good file comes after bad ones and before others, so the sample must both appear and
    // disappear as the states change.
    for (const std::string name : {"pipe.wav", "tone.wav", "missing.wav", "endless", "tone.wav"}) {
        remember(name);
        EXPECT_EQ(generator.analysedSample != nullptr, name == "tone.wav") << name;
        EXPECT_EQ(desktop.GetPixel(In("Sample", 0.6, 0.6)).green > 90, name == "tone.wav") << name;
    }
    EXPECT_EQ(desktop.Find<YEdit>("Log").GetText(), "") << "nothing was analysed";
}

TEST_F(SignalGeneratorEditor, ADescribedOneHasItsOwnGeneratorAndStoresIt)
{
    YWindow& window = desktop.Show([](YWindow& filled) {
        // The type is matched without regard to case, and the editor built this way plays a saw
        // from a generator of its own.
        YXmlLoader::BuildChildren(filled, Parse(R"(<w><top><signalgeneratoreditor type="sAW"/></top></w>)"));
    });
    auto& own = dynamic_cast<YSignalGeneratorEditor&>(*window.children[0]);
    EXPECT_NEAR(own.GetGenerator().GetValue(0.5), 0.5, 0.01);
    // The state travels through XML from one editor to the other, which has a different generator
    // and starts with a sine.
    desktop.Run([&] {
        YXMLItem state("state");
        own.StoreState(state);
        editor->LoadState(state);
    });
    EXPECT_NEAR(generator.GetValue(0.5), 0.5, 0.01);
    EXPECT_THROW(desktop.Run([&] {
        YXmlLoader::BuildChildren(window, Parse(R"(<w><signalgeneratoreditor type="x"/></w>)"));
    }),
        YException);
}

TEST_F(SignalGeneratorEditor, ItsWindowsLetItBeUsed)
{
    for (const auto& [mode, opener] : {std::pair{Normal, "Advanced"}, {Harmonics, "Generator"}}) {
        SCOPED_TRACE(opener);
        ClickMode(mode);
        desktop.Click(opener);
        YControl& window = desktop.GetTopWindow();
        // Moves the window out of the way of the editor, whose slider is used next while the
        // window stays open.
        desktop.Run([&] { window.SetScreenPosition({1100, 500}); });
        desktop.FocusOtherProgram();
        const char* const slider = mode == Normal ? "Smoothness" : "Count";
        const std::string before = TextOf(slider);
        Slide(slider, 40);
        EXPECT_NE(TextOf(slider), before);
        desktop.Click(opener);
        EXPECT_EQ(&desktop.GetTopWindow(), &window) << "the same one comes to the front";
        desktop.Run([&] { window.CancelWindow(); });
    }
}

TEST_F(SignalGeneratorEditor, MayBeDeletedUnderItsDialogs)
{
    desktop.Click("Advanced");
    ClickInCaption(desktop.Find("CustomSample"), "Load");
    // The settings window and the file dialog are both open and must close with the editor,
    // leaving the window that contained it.
    desktop.Run([&] { delete editor; });
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u);
}

TEST_F(SignalGeneratorEditor, TheEnvelopeMenuTurnsStepsIntoStairs)
{
    YEnvelope& envelope = generator.operations.transform;
    desktop.Click("Advanced");
    ClickInCaption(desktop.Find("Transform"), "Enabled");
    desktop.RightClick({desktop.Find("Graph", &desktop.Find("Transform")), YPoint{80, 30}});
    desktop.Click("StepSequencer");
    desktop.Click(In("graph", 0.1, 0.5));
    desktop.Click("cancelbutton");
    EXPECT_EQ(envelope.points.GetCount(), 2);

    // Needs no new right click, as the menu is still there after cancelling. Confirming, by
    // contrast, closes it.
    desktop.Click("StepSequencer");
    desktop.TurnWheel("Count", -4);
    // Sets step 1 of 4 to a quarter of the height. The envelope then gets one point for each step,
    // at 0, 0.25, 0.5 and 0.75.
    desktop.Click(In("graph", 0.3, 0.25));
    desktop.Click("okbutton");
    ASSERT_EQ(envelope.points.GetCount(), 4);
    EXPECT_EQ(envelope.points[0]->y, 0);
    EXPECT_EQ(envelope.points[3]->x, 0.75);
    // Position 0.48 lies in the step from 0.25 to 0.5, which is mapped to 0.25, where the sine
    // peaks. Unmapped, the sine would be about 0.13 here.
    EXPECT_NEAR(generator.GetValue(0.48), 1, 0.01) << "the peak of the sine is held";
    EXPECT_FALSE(desktop.IsShown("StepSequencer"));

    desktop.RightClick({desktop.Find("Graph", &desktop.Find("Transform")), YPoint{80, 30}});
    desktop.Click("StepSequencer");
    EXPECT_EQ(TextOf("Count"), "4") << "the graph remembers its steps";
}

TEST_F(SignalGeneratorEditor, SurvivesRandomInputWhileItPlays)
{
    files.Write("tone.wav", MakeWAV());
    YXMLItem states[] = {
        Parse(R"(<s StepDepth="1"><Step StepItemCount="1"/><Operations TransformEnable="1"/></s>)"),
        Parse(R"(<s Mode="1"><Harmonics Count="200" X0="1" SampleFilePath="x"/></s>)"),
        Parse(R"(<s Mode="1"><Harmonics X0="1" SampleFilePath=")"
            + ToStd(GetSystemFolder(YSystemFolder::UserData)) + R"(/tone.wav"/></s>)")};
    std::atomic<int> blocksDue = 0;
    std::atomic<bool> isSound = true;
    std::thread player([&] {
        // Waits while the number of blocks due equals the block's own, so each increment lets one
        // more block run: at 1, block 0 plays and block 1 waits. A negative number ends the loop.
        for (int block = 0; blocksDue.wait(block), blocksDue >= 0; ++block) {
            const YLockGuard guard(lock);
            // Loads a whole new state at blocks 0, 7, 14 and so on; since 7 leaves 1 when divided
            // by 3, these go through the three states in turn.
            if (block % 7 == 0) {
                generator.LoadFromXml(states[block % 3]);
            }
            generator.steps.values[block % 32] = generator.operations.skew = std::sin(block);
            generator.RequestUpdate();
            generator.UpdateIfPending();
            isSound = isSound && std::isfinite(generator.GetValue(0.013 * block));
        }
    });

    constexpr int kDragsInEachWindow = 8;
    std::mt19937 random(23);
    const auto anywhere = [&](const YControl& window) {
        const YPoint corner = desktop.Run([&] { return window.GetScreenPosition(); });
        // Keeps the point off the borders and the caption: a width of 100 gives 8 to 91. The lower
        // bound of 1 avoids a division by zero in a tiny window.
        const int x = 8 + random() % std::max(1, window.size.x - 16),
                  y = 36 + random() % std::max(1, window.size.y - 70);
        return YTarget::OnScreen(corner + YPoint{x, y});
    };
    const auto closeAll = [&] {
        while (&desktop.GetTopWindow() != editor->root) {
            YControl& top = desktop.GetTopWindow();
            desktop.Run([&] { top.CancelWindow(); });
        }
    };
    for (const char* opener : {"", "Advanced", "Generator", "EnvelopeDepth", "StepDepth"}) {
        for (int i = 0; i < kDragsInEachWindow; ++i) {
            // Opens the window anew at the first and fifth drag, because the random input may have
            // closed or covered it. The empty name stands for the editor itself.
            if (*opener && i % 4 == 0) {
                const YControl& found = desktop.Find(opener, editor);
                const auto& siblings = found.parent->children;
                // Takes the first button at or after the control that was found: the control
                // itself if it is a button, or the edit button that follows a tracker.
                auto* button = dynamic_cast<YButton*>(*std::find_if(std::ranges::find(siblings, &found),
                    siblings.end(), [](YControl* control) { return dynamic_cast<YButton*>(control); }));
                closeAll();
                desktop.Run([&] { button->Click(); }); // whichever page the player has turned to
            }
            ++blocksDue;
            blocksDue.notify_one();
            const YControl& top = desktop.GetTopWindow();
            const YTarget from = anywhere(top), to = anywhere(top);
            desktop.DragTo(from, to, random() % 4 ? 0 : +YKey::Ctrl,
                random() % 6 ? MouseButton::Left : MouseButton::Right);
            desktop.Run([&] { editor->Actualise(); });
        }
    }
    blocksDue = -1;
    blocksDue.notify_one();
    // The thread uses local variables and the fixture's generator, so it has to be finished before
    // the result is read and they are destroyed.
    player.join();
    EXPECT_TRUE(isSound);
}

} // namespace
