/*
 * Builds the window in which the steps of a period are edited, and keeps its controls and the
 * steps in agreement. A change of the count or the base is written into `steps` under the
 * generator's lock; after that ShowChange or ShowNewSteps refreshes the controls from a copy and
 * tells the listeners. Without a generator there is no lock, and the base button, the types and
 * the random row are left out. `backup` holds what QueryClose brings back, and FollowLoads renews
 * it after a load.
 */
#include "gui/generators/YStepSequencerEditor.h"

#include "core/RandomDraws.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "gfx/YDrawer.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/generators/SignalDrawing.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/presets/PresetBar.h"
#include "gui/presets/PresetFormats.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/window/XMLAttributes.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YStyle.h"
#include "io/xml/ValueLists.h"
#include "values/YValueNumber.h"

#include <cmath>

namespace {

constexpr int32_t kMostSteps = YSignalGenerator::kMostSteps;
constexpr YGraphRange kLevels{-1, 1};
constexpr YSize kLeastGraphSize{420, 200};
constexpr int32_t kTypeIconSize = 32;
constexpr int32_t kTypeColumns = 4;

// The clamp works on 64 bits before the cast, so a count too large for 32 bits ends at kMostSteps
// instead of wrapping. A count of 1 becomes 2.
int32_t LimitCount(int64_t count)
{
    return static_cast<int32_t>(std::clamp<int64_t>(count, YStepSequencerEditor::kFewestSteps, kMostSteps));
}

} // namespace

// ---- The graph

void YStepSequencerGraphBase::Paint(YGraphEditor& editor, YDrawer& drawer)
{
    if (!generator || !editor.HasGraphArea()) {
        return YBarGraph::Paint(editor, drawer);
    }
    YSignalGenerator::Period rendered;
    {
        // The lock covers the rendering alone. The drawing below works on the rendered copy and
        // does not hold up others who need the generator.
        const YLockGuard guard(generator->GetLock());
        generator->RenderSteps(rendered.data(), 1);
    }

    const YRect& area = editor.GetGraphArea();
    // Pixel rows count downwards, so the lowest visible level goes with the bottom of the area.
    const YAxisMapping rows(kLevels.GetPart(editor.GetView().y), area.bottom, area.top);
    std::vector<double> heights(area.GetWidth());
    for (size_t i = 0; i < heights.size(); ++i) {
        // One sample is picked for each column: with 2000 samples over 500 columns, column 10
        // takes sample 40.
        heights[i] = rows.ToPixel(kLevels.Clamp(rendered[i * rendered.size() / heights.size()]));
    }
    const RestoreDrawerClip clip(drawer);
    // The old clip is narrowed, not replaced, so nothing outside it gets painted. `clip` has to
    // exist before this, as it puts the old one back.
    drawer.SetClipRect(drawer.GetClipRect().ClippedTo(area));
    DrawFilledCurve(drawer, area.left, heights, RoundPixel(rows.ToPixel(baseValue)), GetGraphColor(drawer),
        YColorOp::Alphablend);
}

// The type is stored before the value, so whoever hears of the new value already finds the type
// that goes with it.
void YStepSequencerGraphBase::SetBarValue(int32_t index, double value)
{
    if (generator && currentType >= 0) {
        generator->steps.types[index] = static_cast<int8_t>(currentType);
        OnTypeChange.Post({this, index});
    }
    YBarGraph::SetBarValue(index, value);
}

// ---- The window

YStepSequencerEditor::YStepSequencerEditor(
    const YString& name, const YString& caption, YSignalGenerator& generator)
    : YStepSequencerEditor(name, caption, generator.steps, &generator, kLevels)
{
}

YStepSequencerEditor::YStepSequencerEditor(
    const YString& name, const YString& caption, Steps& steps, const YGraphRange& range, double baseValue)
    : YStepSequencerEditor(name, caption, steps, nullptr, range)
{
    // This stands, although the other constructor has already called Actualise: UpdateBase leaves
    // the base alone without a generator.
    graph.baseValue = baseValue;
}

YStepSequencerEditor::YStepSequencerEditor(const YString& name, const YString& caption, Steps& steps,
    YSignalGenerator* generator, const YGraphRange& range)
    : YWindow(name, caption)
    , steps(steps)
{
    saveSubControlState = false;
    SetCaptionType(YCaptionType::Normal);
    SetCaptionFlags({.help = true});
    graph.generator = generator;
    graph.values = steps.values;
    graph.range = range;
    {
        // The count is limited before the backup is taken, so closing never brings back a count
        // out of range: steps opened with 1 come back with 2.
        const YLockGuard guard(GetLock());
        steps.count = LimitCount(steps.count);
        backup = steps;
    }
    // The tracker made next is bound to count.shown, which must hold the real count by then.
    count.Follow(backup.count);

    AddCountRow();
    AddButtonRow();
    if (generator) {
        AddBaseButton();
        AddTypePanel();
        AddRandomRow();
    }
    AddGraph();
    CreateRandomButton(presets, *this);
    CreatePresetBar(presets, *this);
    // This uses countTracker and graphEditor, so it has to follow the calls that create them.
    YStepSequencerEditor::Actualise();
}

// The children point to members such as count.shown, graph and typeIcons. Members are destroyed
// before the base class, so the children have to go first.
YStepSequencerEditor::~YStepSequencerEditor() { DeleteChildren(); }

void YStepSequencerEditor::AddCountRow()
{
    // The tracker writes to count.shown and not to the steps. OnCountChange carries the number
    // over under the lock.
    auto value = std::make_unique<YValueNumber<int32_t>>(&count.shown, kFewestSteps, kMostSteps);
    value->SetExactIncrements(1, 10);
    countTracker = &CreateTrackerWithLabel(AddLayout<YLayoutGrid>(2), YEditorMode::Sliders,
        MakeLabel("Number of steps"), "Count", std::move(value));
    countTracker->SetHelp(
        TranslateText("<name>Number of steps</name> defines into how many steps the period is divided."));
    countTracker->OnChange.AddHandler<&YStepSequencerEditor::OnCountChange>(this);
}

void YStepSequencerEditor::AddButtonRow()
{
    YButton& cancel = *CreateOkCancelButtonRow(*this).cancel;
    cancel.modalValue = YModalValue::None; // the window would end before the posted click is heard
    cancel.OnClick.AddHandler<&YControl::OnCloseButton>(this);
}

void YStepSequencerEditor::AddBaseButton()
{
    AddCaptionButton(
        std::make_unique<YCaptionButton>("StepBaseLowest", MakeLabel("Base on 0%"), &baseLowest.shown))
        .OnClick.AddHandler<&YStepSequencerEditor::OnBaseChange>(this);
}

// The group ties the buttons to graph.currentType, which SetBarValue reads while bars are drawn.
// Type 0 has a row to itself, and the others fill a grid of four columns.
void YStepSequencerEditor::AddTypePanel()
{
    auto& panel = AddLayout<YLayoutLeft>().Add<YContainer>("Types");
    YLayout& plainRow = panel.AddLayout<YLayoutTop>();
    YLayout& grid = panel.AddLayout<YLayoutGrid>(kTypeColumns);
    const auto group = std::make_shared<YButtonGroup>(&graph.currentType);
    const YSize iconSize{GetStyle().ScaleX(kTypeIconSize), GetStyle().ScaleY(kTypeIconSize)};
    const YColor color = GetStyle().GetColor(YStdColor::Shape, nullptr, {}); // no control has its look yet
    for (int32_t type = 0; type < kStepShapes; ++type) {
        // The button below gets the address of this bitmap, which is why the pictures are kept in
        // a member and not in a local.
        DrawShapePicture(typeIcons[type], iconSize, {GetStepShape(type), kStepShapePoints}, {0, 1}, color);
        auto& button = (type == 0 ? plainRow : grid)
                           .Add<YButton>("Type" + IntegerToString(type),
                               YContentData::CreateWithBitmap(&typeIcons[type]));
        button.JoinGroup(group, type);
        // With no type pressed, the user can draw values and keep the types as they are.
        button.maySwitchOff = true;
    }
}

void YStepSequencerEditor::AddRandomRow()
{
    YLayout& row = AddLayout<YLayoutTop>();
    row.Add<YButton>("RandomValues", TranslateText("Random values"))
        .OnClick.AddHandler<&YStepSequencerEditor::OnRandomValues>(this);
    row.Add<YButton>("RandomShapes", TranslateText("Random shapes"))
        .OnClick.AddHandler<&YStepSequencerEditor::OnRandomShapes>(this);
}

void YStepSequencerEditor::AddGraph()
{
    graphEditor = &Add<YGraphEditor>("graph");
    graphEditor->AddGraph(graph);
    graphEditor->SetZoomable(false, false);
    graphEditor->minClientSize = kLeastGraphSize;
    graphEditor->xAxis.renderer = &stepAxis;
    graphEditor->xAxis.gridSubdivisions = 1;
    graphEditor->yAxis.renderer = &percentAxis;
    SetClientControl(graphEditor);
    // The graph already shows what was drawn in it, so this goes straight to PostChange without
    // Actualise.
    graph.OnChange.AddHandler<&YStepSequencerEditor::PostChange>(this);
}

// The controls are fed from one copy made under the lock, so the count and the base they show
// belong together.
void YStepSequencerEditor::Actualise()
{
    FollowLoads();
    const Steps shown = CopySteps();
    count.Follow(shown.count);
    // The base button sits in the caption, outside the graph, so a new state needs the whole
    // window painted.
    if (baseLowest.Follow(shown.baseLowest)) {
        Repaint();
    }
    countTracker->Actualise();
    graph.count = shown.count;
    stepAxis.SetRange(0, shown.count, 1);
    UpdateBase();
    graphEditor->Repaint();
}

// With the base at the bottom the same levels are labelled from 0 % up.
void YStepSequencerEditor::UpdateBase()
{
    YGraphRange labelled = graph.range;
    if (graph.generator) {
        // With the base at the bottom, the levels -1, 0 and 1 read 0 %, 50 % and 100 %; otherwise
        // they read -100 %, 0 % and 100 %.
        graph.baseValue = baseLowest.shown ? kLevels.from : 0;
        labelled.from = baseLowest.shown ? 0 : kLevels.from;
    }
    graphEditor->yAxis.range = labelled;
    percentAxis.SetRange(RoundPixel(100 * labelled.from), RoundPixel(100 * labelled.to), 20);
}

void YStepSequencerEditor::ShowChange()
{
    Actualise();
    PostChange();
}

void YStepSequencerEditor::ShowNewSteps()
{
    ShowChange();
    OnStepsReplaced.Post({this});
}

// ---- Presets

bool YStepSequencerEditor::LoadPreset(YXMLItem& preset, YControlLink*)
{
    LoadSteps(preset);
    ShowNewSteps();
    return true;
}

bool YStepSequencerEditor::AddPreset(
    YXMLItem& preset, int32_t presetCount, YControlLink* asker, bool replacing)
{
    // The window may be destroyed while the user is asked for a name. `self` tells so, and is
    // tested before any member is touched again.
    const YControlWatch self(this);
    if (!AskNewPresetName(preset, presetCount, asker, replacing) || !self) {
        return false;
    }
    const Steps stored = CopySteps();
    float values[kMostSteps];
    int8_t types[kMostSteps];
    std::ranges::copy(stored.values, values);
    std::ranges::copy(stored.types, types);
    StoreStepPreset(preset, stored.count, values, graph.generator ? types : nullptr);
    return true;
}

void YStepSequencerEditor::LoadSteps(YXMLItem& preset)
{
    const YStoreContext context(YStoreMode::Load, preset);
    Steps loaded = CopySteps();
    // A preset without a count keeps the present one. The count must be settled here, as it
    // decides how many types are read below.
    loaded.count = LimitCount(FindIntAttribute(preset, "Count").value_or(loaded.count));

    float values[kMostSteps];
    StoreFloatArray32(context, values, "Item");
    // A clamp may let NaN through, so NaN is turned into 0 first.
    std::ranges::transform(values, loaded.values,
        [&](float value) { return static_cast<float>(graph.range.Clamp(std::isnan(value) ? 0 : value)); });
    if (graph.generator) {
        int8_t types[kMostSteps];
        StoreByteArray(context, types, loaded.count, "Types");
        // Steps beyond the count keep the types they had.
        std::transform(types, types + loaded.count, loaded.types,
            [](int8_t type) { return std::clamp<int8_t>(type, 0, kStepShapes - 1); });
    }
    ReplaceSteps(loaded);
}

// ---- Edits

YStepSequencerEditor::Steps YStepSequencerEditor::CopySteps() const
{
    const YLockGuard guard(GetLock());
    return steps;
}

void YStepSequencerEditor::ReplaceSteps(Steps replacement)
{
    // The depth is read and written back under one lock, so a depth set by someone else just
    // before is not lost.
    const YLockGuard guard(GetLock());
    replacement.depth = steps.depth;
    steps = replacement;
}

void YStepSequencerEditor::FollowLoads()
{
    const YLockGuard guard(GetLock());
    // After a load the edits made before it no longer count, and closing must return to the loaded
    // steps.
    if (graph.generator && loadCount.Follow(graph.generator->loadCount)) {
        backup = steps;
    }
}

void YStepSequencerEditor::OnCountChange()
{
    {
        // The block frees the lock before ShowChange runs. OnBaseChange does the same.
        const YLockGuard guard(GetLock());
        steps.count = count.TakeEdit();
    }
    ShowChange();
}

void YStepSequencerEditor::OnBaseChange()
{
    {
        const YLockGuard guard(GetLock());
        steps.baseLowest = baseLowest.TakeEdit();
    }
    ShowChange();
}

void YStepSequencerEditor::OnRandomValues()
{
    // Fifteen random bits are kept: 0x3FFF gives the level 0 and 0x7FFF gives 1. Steps beyond the
    // count are not touched.
    for (int32_t i = 0; i < graph.count; ++i) {
        steps.values[i] = static_cast<float>((DrawBits() & 0x7FFF) - 0x3FFF) / 0x4000;
    }
    ShowNewSteps();
}

void YStepSequencerEditor::OnRandomShapes()
{
    for (int32_t i = 0; i < graph.count; ++i) {
        steps.types[i] = static_cast<int8_t>(DrawBelow(kStepShapes));
    }
    ShowNewSteps();
}

bool YStepSequencerEditor::QueryClose()
{
    {
        // FollowLoads comes first, or a load not yet noticed would be undone. The outer lock keeps
        // another load from slipping in between the two calls; both take the same lock again, so
        // it must allow nested use by one thread.
        const YLockGuard guard(GetLock());
        FollowLoads();
        ReplaceSteps(backup);
    }
    ShowNewSteps();
    return true;
}
