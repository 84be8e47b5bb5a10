/*
 * Edits a signal generator on two pages, one for the shape and one for the harmonics, with further
 * windows for the details. An edit writes its setting into the generator and calls Request, which
 * gathers the work until a queued event reaches ShowChange; that computes the signal, refreshes
 * the controls and reports the change. Actualise carries values from the generator to the
 * controls. The shape position and the harmonic count pass through field copies, since they are
 * written under the generator's lock. The generator must outlive the editor, whose destructor
 * still finishes work that is due.
 */
#include "gui/generators/YSignalGeneratorEditor.h"

#include "core/YException.h"
#include "core/text/Translation.h"
#include "gui/generators/ModeIcons.h"
#include "gui/generators/SignalDrawing.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/generators/YSignalGeneratorEditorAdvanced.h"
#include "gui/generators/YSignalGeneratorEditorHarmonicsGenerator.h"
#include "gui/generators/YSignalGeneratorViewer.h"
#include "gui/generators/YStepSequencerEditor.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/help/HelpTexts.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/lists/YMenu.h"
#include "gui/presets/PresetBar.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"
#include "io/xml/YXMLItem.h"
#include "presets/YSignalGeneratorPresets.h"
#include "values/UnitValues.h"
#include "values/ValueText.h"

namespace {

constexpr YSize kShapePictureSize{54, 25};
// The id of a shape in the menu is its number, counted from 0, so these two must stay above the
// last shape.
constexpr int64_t kPresetsItem = 100, kRandomizeItem = 101; // the shapes have their own numbers

// Passes over a window that was never made or has been closed. A closed one needs no refresh,
// because MakeRoomForWindow destroys it and the next opening builds a new one.
void ActualiseIfOpen(YControl* window)
{
    if (window && window->IsWindowShown()) {
        window->Actualise();
    }
}

// One that is still open comes to the front instead.
bool MakeRoomForWindow(std::unique_ptr<YControl>& last)
{
    if (last && last->IsWindowShown()) {
        last->Activate();
        return false;
    }
    // A closed window still exists, only hidden. It is destroyed here, before its successor is
    // built; the assignment in MakeWindow alone would construct the new one first and have both
    // exist for a moment.
    last.reset();
    return true;
}

template <typename Window, typename... Arguments>
Window& MakeWindow(std::unique_ptr<YControl>& holder, Arguments&&... arguments)
{
    // The holder knows its window only as a YControl. Returning the concrete type lets the caller
    // connect events that YControl does not have.
    holder = std::make_unique<Window>(std::forward<Arguments>(arguments)...);
    return static_cast<Window&>(*holder);
}

} // namespace

YSignalGeneratorEditor::YSignalGeneratorEditor(YControl* parent, const YString& name,
    YSignalGenerator& generator, YEditorMode kind, Arrangement arrangement)
    : YControl(parent, name)
    , generator(generator)
    , kind(kind)
    , presets(std::make_unique<YSignalGeneratorPresets>(generator))
{
    controlType = YControlType::Panel;
    tabStop = false;
    saveSubControlState = false;
    workIsDue.AddHandler<&YSignalGeneratorEditor::ShowChange>(this);

    CreateRandomButton(presets->manager, *this);
    CreatePresetBar(presets->manager, *this);
    presets->manager.OnPresetLoaded.AddHandler<&YSignalGeneratorEditor::ShowChange>(this);
    presets->manager.OnPresetLoaded.PassOnTo(OnSignalReplaced);

    AddModeButtons();
    YLayout& pages = AddLayout<YLayoutSwitch>();
    AddShapePage(pages, arrangement);
    AddHarmonicsPage(pages);
    // The call is qualified because, while this constructor runs, an override in a derived class
    // could not be reached anyway.
    YSignalGeneratorEditor::Actualise();
}

YSignalGeneratorEditor::YSignalGeneratorEditor(YControl* parent, const YString& name)
    : YSignalGeneratorEditor(parent, name, std::make_unique<YSignalGenerator>())
{
}

// The delegated constructor needs the generator before the member ownGenerator can be assigned, so
// the parameter owns it until then. Moving the pointer afterwards does not move the generator, and
// the references taken to it stay valid.
YSignalGeneratorEditor::YSignalGeneratorEditor(
    YControl* parent, const YString& name, std::unique_ptr<YSignalGenerator> given)
    : YSignalGeneratorEditor(parent, name, *given, YEditorMode::Sliders)
{
    ownGenerator = std::move(given);
}

YSignalGeneratorEditor::~YSignalGeneratorEditor()
{
    // An edit may still be waiting for its queued event, so its work is done here directly.
    DoDueWork(); // the generator plays on
    // The menu and the windows work on the generator and report to this editor, so they go first,
    // while both still exist.
    typeMenu.reset();
    advancedWindow.reset();
    stepSequencerWindow.reset();
    harmonicsGeneratorWindow.reset();
    presets->manager.presetWindow.reset();
    DeleteChildren();
}

// ---- The pages

void YSignalGeneratorEditor::AddModeButtons()
{
    shapeIcon.LoadFromMemory(kShapeModeIcon, kShapeModeIconSize);
    harmonicsIcon.LoadFromMemory(kHarmonicsModeIcon, kHarmonicsModeIconSize);
    YLayout& column = AddLayout<YLayoutLeft>();
    const auto add = [&](YContentRef content, const char* text) {
        auto& button = column.Add<YButton>("ModeNormal", std::move(content));
        button.SetHelp(TranslateText(text));
        return &button;
    };

    shapeButton = add(YContentData::CreateWithAlphaMask(&shapeIcon),
        "<name>Shape button</name> lets you edit the shape of the oscillator. This suits slow oscillators, "
        "such as those of modulators.");
    shapeButton->switchable = true;
    shapeButton->OnChange.AddHandler<&YSignalGeneratorEditor::OnModeButton<YSignalGeneratorMode::Normal>>(
        this);

    convertButton = add(YContentData::CreateWithStdIcon(YStdIcon::Down),
        "<name><img icon=down> button</name> converts the current shape into harmonics. Since their number "
        "is limited, the result only resembles the original shape.");
    convertButton->layoutRatio.y = 0;
    convertButton->OnClick.AddHandler<&YSignalGeneratorEditor::OnConvertToHarmonics>(this);

    harmonicsButton = add(YContentData::CreateWithAlphaMask(&harmonicsIcon),
        "<name>Harmonics button</name> lets you edit the levels and phases of the harmonics. This suits fast "
        "oscillators, which generate sound.");
    harmonicsButton->switchable = true;
    harmonicsButton->OnChange
        .AddHandler<&YSignalGeneratorEditor::OnModeButton<YSignalGeneratorMode::Harmonics>>(this);
}

void YSignalGeneratorEditor::AddShapePage(YLayout& pages, Arrangement arrangement)
{
    shapePage = &pages.Add<YContainer>("ModeNormal");
    auto& rows = shapePage->AddLayout<YLayoutTop>().Add<YContainer>("Trackers");
    YLayout& side = rows.AddLayout<YLayoutRight>();

    // A label and its tracker take two cells, and an Edit button takes one. In five columns the
    // rows are shape, custom shape and Edit, then smoothness, step sequencer and Edit: 2 + 2 + 1
    // each. In three columns each setting has its own row, and a tracker without a button spans
    // two cells to fill it: 1 + 2.
    const bool pairsUp = arrangement == Arrangement::TwoPerRow
        || (arrangement == Arrangement::ForKind && kind == YEditorMode::Buttons);
    auto& grid = rows.AddLayout<YLayoutGrid>(pairsUp ? 5 : 3);
    const auto finishWithoutButton = [&](YControl& control) {
        if (!pairsUp) {
            grid.SetHorizontalSpan(control, 2);
        }
    };
    const auto addEditButton = [&]() -> YButton& {
        auto& button = grid.Add<YButton>("edit", TranslateText("Edit"));
        button.layoutRatio.x = 0;
        return button;
    };
    const auto addSmoothness = [&] {
        finishWithoutButton(AddAmountRow(grid, "Smoothness", "Smoothness", generator.smoothness,
            "<name>Smoothness</name> rounds the edges of the shape."));
    };

    finishWithoutButton(AddShapeRow(grid));
    AddAmountRow(grid, "EnvelopeDepth", "Custom shape", generator.envelopeDepth,
        "<name>Custom shape</name> blends the main shape with the one that you draw, which the "
        "<reference>Edit</reference> button beside it shows. With 100% only the drawn one is left.");
    addEditButton().OnClick.AddHandler<&YSignalGeneratorEditor::OnEditCustomShape>(this);
    // The cells are filled in the order of the calls. With pairs, smoothness has to come before
    // the step sequencer so that the Edit button ends the row; otherwise it comes last, in a row
    // of its own.
    if (pairsUp) {
        addSmoothness();
    }
    AddAmountRow(grid, "StepDepth", "Step sequencer", generator.steps.depth,
        "<name>Step sequencer</name> blends the shape with the steps, which the <reference>Edit</reference> "
        "button beside it shows. With 100% only the steps are left.");
    addEditButton().OnClick.AddHandler<&YSignalGeneratorEditor::OnEditStepSequence>(this);
    if (!pairsUp) {
        addSmoothness();
    }
    side.Add<YButton>("Advanced", TranslateText("Advanced"))
        .OnClick.AddHandler<&YSignalGeneratorEditor::OnAdvanced>(this);

    auto& viewer = shapePage->Add<YSignalGeneratorViewer>("Viewer", generator);
    shapePage->SetClientControl(&viewer);
    viewer.phase = &generator.operations.phase;
    viewer.OnChange.AddHandler<&YSignalGeneratorEditor::OnSettingsChange>(this);
    viewer.OnPhaseChange.PassOnTo(OnPhaseChange);
    viewer.OnRightClick.AddHandler<&YSignalGeneratorEditor::ShowSignalTypeMenu>(this);
}

YControlValue& YSignalGeneratorEditor::AddShapeRow(YLayout& grid)
{
    // Bound to the field copy rather than to the generator, whose position is written under its
    // lock; OnShapeChange carries the edit over. Whole numbers are pure shapes and fractions are
    // blends, so 2.5 lies halfway between shapes 2 and 3.
    auto value = std::make_unique<YValueStepDouble>(&shapePosition.shown, 0.0, double{kLastSignalShape});
    value->SetStep(0.01);
    value->SetTextConverter(SignalGeneratorShapeText);
    YControlValue& control =
        CreateTrackerWithLabel(grid, kind, MakeLabel("Main shape"), "Shape", std::move(value));
    control.SetHelp(
        TranslateText("<name>Main shape</name> defines the shape of the oscillator. Between two shapes it "
                      "blends them. A click on the name of the shape shows a menu of all shapes."));
    control.typingEnabled = false;
    // Depending on the kind of editor the control may be something other than a YTracker. Then it
    // has no text click to connect, and the menu is still reached by a right click on the viewer.
    if (auto* const slider = dynamic_cast<YTracker*>(&control)) {
        slider->OnTextClick.AddHandler<&YSignalGeneratorEditor::ShowSignalTypeMenu>(this);
    }
    // Finds the longest text the control may have to show, by number of characters, so that room
    // can be kept for it. Blends are tried because they name more than a pure shape does. The loop
    // stops before the last shape, as half a step beyond it would leave the range.
    for (int32_t shape = 0; shape < kLastSignalShape; ++shape) {
        const YString blend = FormatSignalGeneratorShape(shape + 0.5);
        if (blend.GetLength() > control.widestText.GetLength()) {
            control.widestText = blend;
        }
    }
    control.OnChange.AddHandler<&YSignalGeneratorEditor::OnShapeChange>(this);
    control.OnChange.PassOnTo(OnMainSettingsChange);
    valueControls.Add(&control);
    return control;
}

// Unlike the shape row, this binds the control straight to the generator's variable, so there is
// no copy to follow and a refresh of the control is enough. The amount is stored from 0 to 1 and
// shown as a percentage.
YControlValue& YSignalGeneratorEditor::AddAmountRow(
    YLayout& grid, const char* controlName, const char* label, YSharedValue<double>& amount, const char* help)
{
    auto value = std::make_unique<YValuePercents>(amount.GetVariable(), 0.0, 1.0);
    value->SetDefault(0);
    YControlValue& control =
        CreateTrackerWithLabel(grid, kind, MakeLabel(label), controlName, std::move(value));
    control.SetHelp(TranslateText(help));
    control.OnChange.AddHandler<&YSignalGeneratorEditor::OnSettingsChange>(this);
    control.OnChange.PassOnTo(OnMainSettingsChange);
    valueControls.Add(&control);
    return control;
}

void YSignalGeneratorEditor::AddHarmonicsPage(YLayout& pages)
{
    harmonicsPage = &pages.Add<YContainer>("ModeHarmonics");
    auto count =
        std::make_unique<YValueNumber<int32_t>>(&harmonicCount.shown, 1, YSignalGenerator::kMostHarmonics);
    count->SetExactIncrements(1, 10);
    // Taken from a freshly constructed part, so the default stays the same as that of a new
    // generator.
    count->SetDefault(YSignalGenerator::HarmonicsPart().count);
    YControl& tracker = CreateTrackerWithLabel(harmonicsPage->AddLayout<YLayoutGrid>(2), YEditorMode::Sliders,
        MakeLabel("Count"), "Count", std::move(count));
    tracker.SetHelp(TranslateText("<name>Count</name> defines how many harmonics the sound has."));
    tracker.OnChange.AddHandler<&YSignalGeneratorEditor::OnCountChange>(this);
    valueControls.Add(&tracker);

    YLayout& buttons = harmonicsPage->AddLayout<YLayoutLeft>();
    auto& opener = buttons.Add<YButton>("Generator", YContentData::CreateWithStdIcon(YStdIcon::Process));
    opener.minClientSize.x = 32;
    opener.SetHelp(TranslateText("<name><img icon=process> button</name> shows the harmonics generator, "
                                 "which creates timbres and can take them from a sample."));
    opener.OnClick.AddHandler<&YSignalGeneratorEditor::OnGenerator>(this);

    auto& random = buttons.Add<YButton>("Random", TranslateText("Randomize"));
    random.SetHelp(
        TranslateText("<name>Randomize button</name> draws random settings for the harmonics generator. Hold "
                      "<control>Ctrl</control> to vary the present ones slightly."));
    random.OnClick.AddHandler<&YSignalGeneratorEditor::OnRandomHarmonics>(this);

    // The values are set only here; afterwards Actualise changes just the number of bars.
    magnitudes.values = generator.harmonics.magnitudes;
    phases.values = generator.harmonics.phases;
    levelLabels.SetRange(0, 100, 50);
    YLayout& column = harmonicsPage->AddLayout<YLayoutVertical>();
    AddBars(column, "Magnitudes", "<name>Magnitudes graph</name> contains the levels of the harmonics.",
        magnitudes, OnMagnitudesItemChange);
    AddBars(column, "Phases", "<name>Phases graph</name> contains the phases of the harmonics.", phases,
        OnPhasesItemChange);
}

void YSignalGeneratorEditor::AddBars(YLayout& column, const char* controlName, const char* helpText,
    YBarGraph& bars, YEvent<YOnItemParams<int>>& relay)
{
    auto& editor = column.Add<YGraphEditor>(controlName);
    editor.SetCaption(TranslateText(controlName), YCaptionType::Small);
    editor.SetHelp(TranslateText(helpText));
    editor.SetZoomable(false, false);
    editor.xAxis.hasLabels = false;
    // Both graphs use the same label renderers, so one call of BuildHarmonicLabels serves the
    // magnitudes and the phases.
    editor.xAxis.renderer = &harmonicLabels;
    editor.xAxis.gridSubdivisions = 1;
    editor.yAxis.renderer = &levelLabels;
    editor.AddGraph(bars, YGraphEditor::Ranges::Take);
    bars.OnChange.AddHandler<&YSignalGeneratorEditor::OnSettingsChange>(this);
    bars.OnChange.PassOnTo(relay);
}

// ---- Following the generator

void YSignalGeneratorEditor::Actualise()
{
    // Has to come first, because a pending update can still change what is read below.
    generator.UpdateIfPending();
    YSignalGeneratorMode mode;
    {
        // The mode and the count are read under one lock, so that they belong together. It is
        // released before any control is refreshed, so that no window code runs while the
        // generator is held up.
        const YLockGuard guard(generator.GetLock());
        mode = generator.mode;
        magnitudes.count = phases.count = generator.harmonics.count;
    }
    // Keeps an edit whose event has not arrived yet. If the user has dragged from 1.0 to 1.5 and
    // the generator still says 1.0, that is no news and 1.5 stays on show; if the generator says
    // 2.0 by then, that replaces the drag.
    shapePosition.Follow(generator.shapePosition);
    if (harmonicCount.Follow(magnitudes.count)) {
        BuildHarmonicLabels();
    }
    RefreshControlList(valueControls);
    UpdateModeControls(mode);
    Repaint();

    RefreshAdvancedWindow();
    RefreshStepSequencerWindow();
    RefreshHarmonicsGeneratorWindow();
    // This window lives on the stack of OnEditCustomShape, so it is reached through a watch
    // instead of an owning pointer.
    ActualiseIfOpen(customShapeWindow.Get());
}

void YSignalGeneratorEditor::RefreshAdvancedWindow() { ActualiseIfOpen(advancedWindow.get()); }

void YSignalGeneratorEditor::RefreshStepSequencerWindow() { ActualiseIfOpen(stepSequencerWindow.get()); }

void YSignalGeneratorEditor::RefreshHarmonicsGeneratorWindow()
{
    ActualiseIfOpen(harmonicsGeneratorWindow.get());
}

void YSignalGeneratorEditor::UpdateModeControls(YSignalGeneratorMode mode)
{
    // Anything but Normal counts as harmonics. The buttons are set before the pages, since the
    // last line reads the shape button again instead of trusting this value, which a nested call
    // may have made stale.
    const bool editsShape = mode == YSignalGeneratorMode::Normal;
    shapeButton->SetSwitched(editsShape);
    harmonicsButton->SetSwitched(!editsShape);
    convertButton->SetEnabled(editsShape);

    // Each of these lays the editor out, which comes back here and may find yet another mode.
    (editsShape ? harmonicsPage : shapePage)->SetVisible(false);
    (shapeButton->IsSwitched() ? shapePage : harmonicsPage)->SetVisible(true);
}

// Uses the count on show, so it has to run after Follow or TakeEdit has settled that number.
void YSignalGeneratorEditor::BuildHarmonicLabels() { harmonicLabels.SetRange(0, harmonicCount.shown, 1); }

// Each new layout ends in a refresh. That is how UpdateModeControls can be entered again while it
// is still switching the pages.
void YSignalGeneratorEditor::UpdateWindowRect()
{
    YControl::UpdateWindowRect();
    Actualise();
}

void YSignalGeneratorEditor::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::SignalGeneratorEditor);
}

// The attribute is optional, and without it the shape stays as it is. A known name selects the
// pure shape, with no blend; an unknown one throws before the generator is touched. The update is
// only requested here and is carried out by the next UpdateIfPending, for instance in Actualise.
void YSignalGeneratorEditor::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    if (const YString* const type = item.FindAttribute("type")) {
        const int32_t shape = IdentifiersOf(YSignalShape{}).Find(*type);
        if (shape < 0) {
            throw YException(FormatText("Invalid signal shape identifier to parse ({0}).", *type));
        }
        SetShapePosition(shape);
        generator.RequestUpdate();
    }
}

bool YSignalGeneratorEditor::StoreState(YXMLItem& item)
{
    YControl::StoreState(item);
    generator.SaveToXml(item.GetOrAddSubItem("value"));
    return true;
}

void YSignalGeneratorEditor::LoadState(YXMLItem& item)
{
    YControl::LoadState(item);
    generator.LoadFromXml(item.GetOrAddSubItem("value"));
    // Only the display follows. Unlike ShowChange, this does not post a change, so restoring a
    // state is not reported as an edit.
    Actualise();
}

// ---- Edits

// The event goes to the end of the queue, behind the other edits that wait there.
void YSignalGeneratorEditor::Request(Work work)
{
    // Posted only when no work is waiting, so a quick run of edits, such as a drag, shares one
    // computation.
    if (dueWork == Work::None) {
        workIsDue.Post({this});
    }
    // Relies on the enumeration rising from None through Compute to AnalyseAndCompute. Once an
    // analysis has been asked for, a later request for Compute does not cancel it.
    dueWork = std::max(dueWork, work);
}

void YSignalGeneratorEditor::DoDueWork()
{
    // Cleared before the work starts, so that a request made meanwhile posts a new event. If the
    // work was done early by a direct call, the event still arrives, finds None and computes
    // nothing.
    const Work work = std::exchange(dueWork, Work::None);
    if (work == Work::AnalyseAndCompute) {
        generator.AnalyseCustomSample();
    }
    if (work != Work::None) {
        generator.Compute();
    }
}

// The order matters: the computation may write settings back, so the controls are refreshed after
// it, and listeners hear of the change only when signal and display agree.
void YSignalGeneratorEditor::ShowChange()
{
    DoDueWork();
    Actualise();
    PostChange();
}

void YSignalGeneratorEditor::OnShapeChange()
{
    // Taking the edit makes the new position the known one. After a drag from 1.0 to 1.5, a
    // generator that is later set back to 1.0 then counts as news; otherwise the control would go
    // on showing 1.5.
    SetShapePosition(shapePosition.TakeEdit());
    Request(Work::Compute);
}

// Under the lock, since a computation writes the position back.
void YSignalGeneratorEditor::SetShapePosition(double position)
{
    const YLockGuard guard(generator.GetLock());
    generator.shapePosition = position;
}

// Neither button is set here. UpdateModeControls later sets both from the mode, whatever the click
// has done to them, so a click on the button of the present mode leaves it switched on.
template <YSignalGeneratorMode mode> void YSignalGeneratorEditor::OnModeButton()
{
    const YLockGuard guard(generator.GetLock());
    generator.mode = mode;
    Request(Work::Compute);
}

void YSignalGeneratorEditor::OnConvertToHarmonics()
{
    // Edits that still wait are worked in first, since the harmonics are derived from the computed
    // period and would otherwise describe an older shape.
    DoDueWork();
    generator.UpdateIfPending();
    generator.SetFromWaveform(generator.GetPeriod());
    ShowChange();
    // Tells that the signal as a whole is new, as after loading a preset, rather than that a
    // single setting has changed.
    OnSignalReplaced.Post({this});
}

void YSignalGeneratorEditor::OnCountChange()
{
    {
        const YLockGuard guard(generator.GetLock());
        generator.harmonics.count = harmonicCount.TakeEdit();
    }
    // Needed here because TakeEdit has already made this count the known one: Follow in Actualise
    // will see no news and will not rebuild the labels.
    BuildHarmonicLabels();
    Request(Work::Compute);
}

void YSignalGeneratorEditor::OnRandomHarmonics()
{
    const bool isSlight = WindowSystem().GetKeyModifiers() & YKey::Ctrl;
    generator.RandomizeHarmonicsGenerator(isSlight ? 0.1 : 1);
    // The harmonics generator can take its timbre from a sample, so its new settings go through
    // the analysis as well as the computation.
    Request(Work::AnalyseAndCompute);
    OnHarmonicsGeneratorChange.Post({this});
}

// ---- The menu and the windows

void YSignalGeneratorEditor::ShowSignalTypeMenu()
{
    typeMenu = std::make_unique<YMenu>(this, "SignalTypeMenu");
    typeMenu->SetColumnCount(2);
    const YSize pictureSize{GetStyle().ScaleX(kShapePictureSize.x), GetStyle().ScaleY(kShapePictureSize.y)};
    for (int32_t i = 0; i < kSignalShapes; ++i) {
        const auto shape = static_cast<YSignalShape>(i);
        // The pictures are kept from one opening to the next and drawn again only when the scaled
        // width differs, as on the first use or after a change of zoom.
        if (shapePictures[i].GetWidth() != pictureSize.x) {
            DrawShapePicture(shapePictures[i], pictureSize, {GetSignalShape(shape), kSignalPeriod}, {-1, 1},
                GetColor(YStdColor::Shape));
        }
        YContentRef row = YContentData::CreateWithTextAndBitmap(GetSignalShapeName(shape), &shapePictures[i]);
        row.MakeWritable().spacing = GetStyle().ScaleX(8);
        typeMenu->AddItem(row, i);
    }
    typeMenu->AddSeparator(); // one for each column
    typeMenu->AddSeparator();
    typeMenu->AddItem(TranslateText("Presets"), TranslateText("Shows preset manager window."),
        YStdIcon::Process, kPresetsItem);
    typeMenu->AddItem(TranslateText("Randomize"), TranslateText("Generates random settings using presets."),
        YStdIcon::Process, kRandomizeItem);
    typeMenu->OnClose.AddHandler<&YSignalGeneratorEditor::OnSignalTypeMenu>(this);
    typeMenu->Show(this);
}

void YSignalGeneratorEditor::OnSignalTypeMenu()
{
    // A negative id means that nothing was chosen, and no branch takes it. Otherwise an id below
    // the two commands is the shape itself: 3 becomes position 3.0, without a blend.
    const int64_t chosen = typeMenu->chosenId;
    if (chosen == kPresetsItem) {
        OpenPresetWindow(presets->manager, *this);
    } else if (chosen == kRandomizeItem) {
        MixPresets(presets->manager, *this);
    } else if (chosen >= 0) {
        SetShapePosition(static_cast<double>(chosen));
        Request(Work::Compute);
        // The main shape tracker normally passes this event on, but a choice in the menu bypasses
        // it, so it is posted by hand.
        OnMainSettingsChange.Post({this});
    }
}

void YSignalGeneratorEditor::OnEditCustomShape()
{
    // ShowModal returns only after the window has closed, and this editor may have been deleted by
    // then. The watch tells whether its members may still be used.
    const YControlWatch self(this);
    YEnvelopeEditor window("signalenvelopeeditor", TranslateText("Edit signal shape"),
        generator.shapeEnvelope, &generator.GetLock(), &generator.loadCount);
    // Lets Actualise reach the window while it is open.
    customShapeWindow = &window;
    window.OnChange.AddHandler<&YSignalGeneratorEditor::OnSettingsChange>(this);
    window.OnChange.PassOnTo(OnCustomShapeChange);
    window.ShowModal(this);
    if (self) {
        Request(Work::Compute); // a last change may still wait in the queue, and go with the window
    }
}

void YSignalGeneratorEditor::OnEditStepSequence()
{
    if (!MakeRoomForWindow(stepSequencerWindow)) {
        return;
    }
    {
        // The count is read under the lock, and the scope ends before the window is built, so its
        // constructor runs without this lock.
        const YLockGuard guard(generator.GetLock());
        if (generator.steps.count < YStepSequencerEditor::kFewestSteps) {
            Request(Work::Compute);
        }
    }
    auto& window = MakeWindow<YStepSequencerEditor>(
        stepSequencerWindow, "StepSequencerEditor", TranslateText("Step sequencer"), generator);
    window.OnChange.AddHandler<&YSignalGeneratorEditor::OnSettingsChange>(this);
    window.graph.OnChange.PassOnTo(OnStepSequenceChange);
    window.graph.OnTypeChange.PassOnTo(OnStepTypesChange);
    window.OnStepsReplaced.PassOnTo(OnStepsReplaced);
    window.Show(this);
}

void YSignalGeneratorEditor::OnAdvanced()
{
    if (!MakeRoomForWindow(advancedWindow)) {
        return;
    }
    auto& window = MakeWindow<YSignalGeneratorEditorAdvanced>(advancedWindow, generator);
    window.OnChange.AddHandler<&YSignalGeneratorEditor::OnSettingsChange>(this);
    window.OnOperationsChange.PassOnTo(OnOperationsChange);
    window.OnHarmonicAmplitudeChange.PassOnTo(OnHarmonicAmplitudeChange);
    window.OnHarmonicPhaseChange.PassOnTo(OnHarmonicPhaseChange);
    // Not modal: this editor stays usable beside the window, and Actualise keeps the two in step.
    window.ShowBeside(*this);
}

void YSignalGeneratorEditor::OnGenerator()
{
    if (!MakeRoomForWindow(harmonicsGeneratorWindow)) {
        return;
    }
    auto& window =
        MakeWindow<YSignalGeneratorEditorHarmonicsGenerator>(harmonicsGeneratorWindow, generator, kind);
    window.OnChange.AddHandler<&YSignalGeneratorEditor::OnGeneratorChange>(this);
    // The same event that the Randomize button posts, so a listener hears of new harmonics
    // generator settings from either source.
    window.OnValueChange.PassOnTo(OnHarmonicsGeneratorChange);
    window.ShowBeside(*this);
}
