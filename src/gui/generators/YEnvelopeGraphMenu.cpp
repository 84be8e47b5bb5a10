/*
 * Builds a popup menu for chosen points of an envelope graph and for settings of the whole
 * envelope. The rows are filled from a snapshot, while the handlers change the live envelope
 * through the graph. What links the two is `listed`, the sorted addresses of the chosen points:
 * EditListed looks them up among the live points at each change, and EditEach builds on it to
 * leave out locked ones. The Locked box enables and disables the controls collected in
 * pointControls.
 */
#include "gui/generators/YEnvelopeGraphMenu.h"

#include "core/RandomDraws.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "gfx/YTextFlags.h"
#include "gui/generators/YStepSequencerEditor.h"
#include "gui/graphs/YEnvelopeSnapshot.h"
#include "gui/graphs/YGraphEditor.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/lists/YMenu.h"
#include "gui/widgets/YButtonWithInfo.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YSelector.h"
#include "gui/window/EnabledControls.h"
#include "gui/window/YStyle.h"

namespace {

constexpr int32_t kFewestUnits = 3;
constexpr int32_t kMostUnits = 16;
constexpr double kRandomShare = 0.1; // of the range, up or down

YString GetTitle(int32_t listedCount, int32_t pointCount)
{
    // Tested first, so the only point of an envelope counts as all points. With 3 listed of 8 the
    // title names 3 points; the number is put in after translation, so one translated text serves
    // every count.
    if (listedCount == pointCount) {
        return TranslateText("Properties of all points");
    }
    return listedCount == 1 ? TranslateText("Point properties")
                            : FormatText(TranslateText("Properties of {0} points"), listedCount);
}

YCheckBox& AddBox(YLayout& row, const char* name, const char* title, const char* explanation, bool isOn)
{
    return row.Add<YCheckBoxWithInfo>(name, TranslateText(title), TranslateText(explanation), isOn);
}

YButton& AddButton(YLayout& row, const char* name, const char* title, const char* explanation, YStdIcon icon)
{
    return row.Add<YButtonWithInfo>(name, TranslateText(title), TranslateText(explanation), icon);
}

YPanel& AddPanel(YControl& window, const char* title)
{
    // The untranslated title doubles as the control's name, so that stays the same in each
    // language.
    auto& panel = window.AddLayout<YLayoutTop>().Add<YPanel>(title);
    panel.SetCaption(TranslateText(title));
    return panel;
}

// In place of all points, the fixed ones too.
void SetStairs(YEnvelope& envelope, std::span<const float> levels)
{
    envelope.points.Clear();
    for (size_t i = 0; i < levels.size(); ++i) {
        // Divides by the number of levels, not by one less: 4 levels over 0 to 1 start at 0, 0.25,
        // 0.5 and 0.75. No point is set at maxX, which leaves the last level a share as wide as
        // the others.
        const double x = YGraphRange{envelope.minX, envelope.maxX}.At(static_cast<double>(i) / levels.size());
        envelope.points.Add(std::make_unique<YEnvelopePoint>(x, levels[i]))->type =
            YEnvelopePointType::Stairs;
    }
}

// The cast is unchecked, so this is only for handlers that are connected to a check box.
bool IsChecked(const YOnNotifyParams& change) { return static_cast<YCheckBox*>(change.sender)->IsChecked(); }

bool IsLocked(const YEnvelopePoint& point) { return (point.flags & YEnvelopePoint::Locked) != 0; }

// The points are live addresses, but their flags are read from the copies in the snapshot. Each
// point must belong to the envelope that the snapshot was taken of, since the result of FindCopy
// is used without a test.
bool AreLocked(const YEnvelopePointRefs& points, const YEnvelopeSnapshot& shown)
{
    return std::ranges::all_of(
        points, [&](const YEnvelopePoint* point) { return IsLocked(*shown.FindCopy(point)); });
}

void SetFlag(YEnvelopePoint& point, YEnvelopePoint::Flag flag, bool isOn)
{
    point.flags = isOn ? point.flags | flag : point.flags & ~flag;
}

} // namespace

YEnvelopeGraphMenu::YEnvelopeGraphMenu(YGraphEditor& editor, YEnvelopeGraph& graph,
    const YEnvelopeSnapshot& shown, const YEnvelopePointRefs& points, std::optional<YPoint> insertAt)
    : YWindowMenu("EnvelopeMenu")
    , editor(&editor)
    , graph(graph)
    , listed(points)
    , insertAt(insertAt)
{
    // Sorted by address for the binary searches in EditListed and OnClearPoints. The order along
    // the envelope is lost by this, so nothing may take listed[0] for the first point.
    std::ranges::sort(listed);
    AdoptOwnerStyle(&editor);
    SetCaption(GetTitle(static_cast<int32_t>(listed.size()), shown.GetCount()));
    SetControlType(YControlType::Window);
    movableByCaption = false;

    auto& ok = AddLayout<YLayoutBottom>().Add<YButton>("okbutton", YStdButton::Ok);
    ok.minClientSize.y = 20;
    ok.SetDefault();

    AddModeRow(shown);
    AddSnapRow(editor, shown.envelope);
    AddCreationRow(shown.envelope);
    // Without points, only the rows that concern the envelope as a whole are shown.
    if (points.empty()) {
        AddLayout<YLayoutOccupyBorder>(0, 2, 0, 0);
        return;
    }
    AddActionRow(shown.envelope);
    // The panels show the values of the caller's first point, even if the others differ. A change
    // then goes to all listed points that are not locked. It has to be `points` here, as `listed`
    // is in order of address.
    AddCurvaturePanel(*shown.FindCopy(points[0]));
    AddSmoothingPanel(*shown.FindCopy(points[0]));
    // Done last, when the rows above have filled pointControls. If only some points are locked,
    // the controls stay enabled, and EditEach skips the locked ones.
    SetEnabledForControls(pointControls, !AreLocked(listed, shown));
}

YEnvelopeGraphMenu::~YEnvelopeGraphMenu() = default;

void YEnvelopeGraphMenu::ExecuteMenu()
{
    UpdateMinimalSize();
    SetScreenPosition(editor->GetScreenPosition() + editor->GetCursorPosition());
    Show(editor.Get());
}

// ---- Rows

void YEnvelopeGraphMenu::AddModeRow(const YEnvelopeSnapshot& shown)
{
    YLayout& row = AddLayout<YLayoutTop>();
    AddBox(row, "DrawingMode", "Drawing mode",
        "Drawing mode hides smoothing and curvatures and lets you draw the shape.",
        shown.envelope.drawingMode)
        .OnChange.AddHandler<&YEnvelopeGraphMenu::OnGlobalChange<&YEnvelope::drawingMode>>(this);
    AddBox(row, "Locked", "Locked", "Locked points cannot be moved or changed.", AreLocked(listed, shown))
        .OnChange.AddHandler<&YEnvelopeGraphMenu::OnLockedChange>(this);
}

void YEnvelopeGraphMenu::AddSnapRow(const YGraphEditor& graphEditor, const YEnvelope& shown)
{
    YLayout& row = AddLayout<YLayoutTop>();
    // The settings are template arguments because the handlers are templates on them: each axis
    // thus gets handlers of its own and they need not find out which box or button sent the event.
    const auto add = [&]<bool YEnvelope::*snap, int32_t YEnvelope::*units>(
                         const char* key, const char* title) {
        YCheckBox& box = AddBox(row, key, title,
            "In snap to grid mode most operations are moved to the nearest grid.", shown.*snap);
        box.OnChange.AddHandler<&YEnvelopeGraphMenu::OnGlobalChange<snap>>(this);
        auto& button = box.AddLayout<YLayoutRight>().Add<YButton>(
            "Menu", YContentData::CreateWithStdIcon(YStdIcon::Process));
        button.OnClick.AddHandler<&YEnvelopeGraphMenu::OnOverrideUnits<units>>(this);
    };
    // An axis without grid values has nothing to snap to, so it gets no box.
    if (!graphEditor.xAxis.gridValues.empty()) {
        add.operator()<&YEnvelope::snapToGridX, &YEnvelope::overrideUnitsX>("SnaptogridX", "Snap to grid X");
    }
    if (!graphEditor.yAxis.gridValues.empty()) {
        add.operator()<&YEnvelope::snapToGridY, &YEnvelope::overrideUnitsY>("SnaptogridY", "Snap to grid Y");
    }
}

void YEnvelopeGraphMenu::AddCreationRow(const YEnvelope& shown)
{
    YLayout& row = AddLayout<YLayoutTop>();
    if (insertAt) {
        YButton& insert =
            AddButton(row, "Insert", "Insert point", "Creates a point at mouse position.", YStdIcon::Pencil);
        // Judged once from the snapshot, as inserting closes the menu anyway.
        insert.enabled = shown.points.GetCount() < graph.maxPointCount;
        insert.OnClick.AddHandler<&YEnvelopeGraphMenu::OnInsert>(this);
    }
    AddButton(row, "StepSequencer", "Step sequencer", "Generates the envelope from step sequencer.",
        YStdIcon::Process)
        .OnClick.AddHandler<&YEnvelopeGraphMenu::OnStepSequencer>(this);
}

void YEnvelopeGraphMenu::AddActionRow(const YEnvelope& shown)
{
    YLayout& row = AddLayout<YLayoutTop>();
    // The first and the last point stay in place, so it takes at least a third to have one to
    // move.
    if (listed.size() > 2) {
        YButton& distribute = AddButton(
            row, "Distribute", "Distribute points", "Makes all points equally spaced.", YStdIcon::Process);
        distribute.OnClick.AddHandler<&YEnvelopeGraphMenu::OnDistribute>(this);
        pointControls.emplace_back(&distribute);
    }
    YButton& randomize =
        AddButton(row, "Randomize", "Randomize", "Modifies Y coordinates slightly.", YStdIcon::Process);
    randomize.OnClick.AddHandler<&YEnvelopeGraphMenu::OnRandomize>(this);
    pointControls.emplace_back(&randomize);
    YButton& clear =
        AddButton(row, "Clear", "Clear points", "Deletes these points except locked ones.", YStdIcon::Delete);
    clear.OnClick.AddHandler<&YEnvelopeGraphMenu::OnClearPoints>(this);
    // Only a button that may be used joins pointControls. At the least number of points it stays
    // out, or else unlocking the points would enable it through SetEnabledForControls.
    if (shown.points.GetCount() > graph.minPointCount) {
        pointControls.emplace_back(&clear);
    } else {
        clear.enabled = false;
    }
}

void YEnvelopeGraphMenu::AddCurvaturePanel(const YEnvelopePoint& first)
{
    YPanel& panel = AddPanel(*this, "Curvature");
    pointControls.emplace_back(&panel);
    auto& selector = panel.AddLayout<YLayoutTop>().Add<YSelector>("Value");
    selector.controlType = YControlType::NoBackground;
    // Items are added in the order of the enumeration, so an item's index is its type. The
    // selection below and OnCurvatureChange both rely on that.
    for (int32_t i = 0; i < kSegmentTypeCount; ++i) {
        const auto type = static_cast<YEnvelopePointType>(i);
        DrawSegmentIcon(
            icons[i], type, editor->GetColor(YStdColor::Shape), editor->GetStyle().ScaleX(kSegmentIconSize));
        YContentRef item = YContentData::CreateWithTextAndBitmap(
            TranslateText(GetEnvelopePointTypeName(type)), &icons[i], YContentArrangement::ImageAbove);
        item.MakeWritable().textFlags = TextHCenter | TextVCenter | TextSingleLine;
        selector.AddItem(item);
    }
    selector.SetSelectedSource(static_cast<int32_t>(first.type));
    selector.OnChange.AddHandler<&YEnvelopeGraphMenu::OnCurvatureChange>(this);

    AddButton(panel.AddLayout<YLayoutTop>(), "Clear", "Clear curvature",
        "Makes the curvature default value, thus straight line.", YStdIcon::Delete)
        .OnClick.AddHandler<&YEnvelopeGraphMenu::OnClearCurvature>(this);
}

void YEnvelopeGraphMenu::AddSmoothingPanel(const YEnvelopePoint& first)
{
    YPanel& panel = AddPanel(*this, "Smoothing");
    pointControls.emplace_back(&panel);
    YLayout& row = panel.AddLayout<YLayoutTop>();
    AddBox(row, "LockSides", "Lock sides", "If enabled smoothing factor will be equal on both sides.",
        first.flags & YEnvelopePoint::LockSides)
        .OnChange.AddHandler<&YEnvelopeGraphMenu::OnFlagChange<YEnvelopePoint::LockSides>>(this);
    AddBox(row, "Proportional", "Proportional",
        "If enabled the smoothing area size will be defined by the smaller side.",
        first.flags & YEnvelopePoint::Proportional)
        .OnChange.AddHandler<&YEnvelopeGraphMenu::OnFlagChange<YEnvelopePoint::Proportional>>(this);
    AddBox(panel.AddLayout<YLayoutTop>(), "FasterSmoothness", "Faster smoothing",
        "Enables slightly faster algorithm, which can however often cause unnecessary curving.",
        first.smoothingType != YEnvelopeSmoothingType::Mode1)
        .OnChange.AddHandler<&YEnvelopeGraphMenu::OnSmoothnessCheckChange>(this);
    AddButton(panel.AddLayout<YLayoutTop>(), "Clear", "Clear smoothing",
        "Makes the smoothing length zero, thus disabled.", YStdIcon::Delete)
        .OnClick.AddHandler<&YEnvelopeGraphMenu::OnClearSmoothing>(this);
}

// ---- Changes

void YEnvelopeGraphMenu::EditListed(const std::function<void(YEnvelope&, const Points&)>& change)
{
    // Reserved before the edit, so that collecting the points needs no allocation within it; there
    // can be no more matches than listed points.
    Points found;
    found.reserve(listed.size());
    graph.Edit([&](YEnvelope& edited) {
        // Goes through the live points and only compares the listed addresses, so a point deleted
        // meanwhile is skipped and never dereferenced. The result is in the order of the envelope,
        // which OnDistribute needs.
        std::ranges::copy_if(edited.points, std::back_inserter(found),
            [&](const YEnvelopePoint* point) { return std::ranges::binary_search(listed, point); });
        change(edited, found);
        return true;
    });
}

void YEnvelopeGraphMenu::EditEach(const std::function<void(YEnvelopePoint&)>& change)
{
    EditListed([&](YEnvelope&, const Points& points) {
        for (YEnvelopePoint* point : points) {
            // Asks the live point, not the snapshot, because the lock can change while the menu is
            // open.
            if (!IsLocked(*point)) {
                change(*point);
            }
        }
    });
}

template <bool YEnvelope::*setting> void YEnvelopeGraphMenu::OnGlobalChange(YOnNotifyParams& change)
{
    graph.EditSettings([isOn = IsChecked(change)](YEnvelope& edited) { edited.*setting = isOn; });
}

void YEnvelopeGraphMenu::OnLockedChange(YOnNotifyParams& change)
{
    const bool isOn = IsChecked(change);
    // Not EditEach, which skips locked points and so could never unlock one.
    EditListed([&](YEnvelope&, const Points& points) {
        for (YEnvelopePoint* point : points) {
            SetFlag(*point, YEnvelopePoint::Locked, isOn);
        }
    });
    SetEnabledForControls(pointControls, !isOn);
}

template <YEnvelopePoint::Flag flag> void YEnvelopeGraphMenu::OnFlagChange(YOnNotifyParams& change)
{
    EditEach([isOn = IsChecked(change)](YEnvelopePoint& point) { SetFlag(point, flag, isOn); });
}

template <int32_t YEnvelope::*units> void YEnvelopeGraphMenu::OnOverrideUnits()
{
    // Remembers which axis was asked for, since the choice arrives later in OnUnitsChosen, when
    // the units menu closes.
    askedUnits = units;
    const int32_t present = graph.CopyEnvelope().*units;
    unitsMenu = std::make_unique<YMenu>(this);
    const auto add = [&](const YString& text, int32_t count) {
        // The count is also the item's id. The ids are thus 0 for Disable and 3 to 16 for the
        // grids, and the one now in use is ticked.
        unitsMenu->AddItem(text, count == present ? YStdIcon::CheckBoxOn : YStdIcon::CheckBoxOff, count);
    };
    add(TranslateText("Disable"), 0);
    for (int32_t count = kFewestUnits; count <= kMostUnits; ++count) {
        add(IntegerToString(count), count);
    }
    unitsMenu->OnClose.AddHandler<&YEnvelopeGraphMenu::OnUnitsChosen>(this);
    unitsMenu->Show(this);
}

void YEnvelopeGraphMenu::OnUnitsChosen()
{
    // A negative id means that nothing was chosen. 0 has to pass, as it is the choice that
    // disables the override.
    if (const auto count = static_cast<int32_t>(unitsMenu->chosenId); count >= 0) {
        graph.EditSettings([&](YEnvelope& edited) { edited.*askedUnits = count; });
    }
}

void YEnvelopeGraphMenu::OnInsert()
{
    // The position is present here, because AddCreationRow only adds the button when there is one.
    graph.AddPoint(*insertAt);
    EndModalOk();
}

// The window edits a copy of the steps, since the graph may be deleted while it is open.
void YEnvelopeGraphMenu::OnStepSequencer()
{
    YStepSequencerEditor::Steps steps;
    // A negative count marks a graph that has no steps yet. It gets the default count, with each
    // value at the base value, so the sequencer opens flat.
    if (graph.stepCount < 0) {
        graph.stepCount = steps.count;
        graph.stepValues.fill(static_cast<float>(graph.baseValue));
    }
    steps.count = graph.stepCount;
    std::ranges::copy(graph.stepValues, steps.values);

    // The menu can be deleted while the modal window runs. In that case the method must leave
    // without touching its members or the graph.
    const YControlWatch self(this);
    const YModalValue result = YStepSequencerEditor("EnvelopeStepSequencerEditor",
        TranslateText("Step sequencer"), steps, graph.GetRanges().y, graph.baseValue)
                                   .ShowModal(this);
    if (!self) {
        return;
    }
    // Kept after Cancel too, so the next opening shows the same steps. Only OK turns them into
    // points.
    graph.stepCount = steps.count;
    std::ranges::copy(steps.values, graph.stepValues.begin());
    if (result == YModalValue::OK) {
        EditListed([&](YEnvelope& edited, const Points&) {
            // The array has room for more steps than are in use, so only the first steps.count
            // values count. They replace all points, the listed ones included, which is why the
            // menu then closes.
            SetStairs(edited, std::span(graph.stepValues).first(steps.count));
        });
        EndModalOk();
    }
}

// Evenly between the first, the last and the locked ones.
void YEnvelopeGraphMenu::OnDistribute()
{
    EditListed([](YEnvelope& edited, const Points& points) {
        // `from` is the last point that stays, and `to` looks for the next one: a locked point or
        // the last. With points at 0, 0.05, 0.2, 0.8 and 1 and the third locked, the second moves
        // to 0.1, halfway from 0 to 0.2, and the fourth to 0.6, halfway from 0.2 to 1. With fewer
        // than two points the loop does not run.
        for (size_t from = 0, to = 1; to < points.size(); ++to) {
            if (to + 1 < points.size() && !IsLocked(*points[to])) {
                continue;
            }
            const YGraphRange span{points[from]->x, points[to]->x};
            for (size_t i = from + 1; i < to; ++i) {
                points[i]->x = span.At(static_cast<double>(i - from) / (to - from));
            }
            from = to;
        }
        edited.SortPoints(); // they may have passed points that are not listed
    });
}

void YEnvelopeGraphMenu::OnRandomize()
{
    // For a Y range from -1 to 1 this is 0.2. The shift is added to the present value, so repeated
    // clicks add up.
    const double most = kRandomShare * graph.GetRanges().y.GetLength();
    EditEach([&](YEnvelopePoint& point) { point.y += ((DrawBits() & 0x7FFF) - 16383) / 16384.0 * most; });
}

void YEnvelopeGraphMenu::OnClearPoints()
{
    // The search by address works on the live points here as well. The menu then closes, as the
    // points it was opened for have been deleted.
    EditListed([&](YEnvelope& edited, const Points&) {
        DeletePoints(
            edited, [&](const YEnvelopePoint& point) { return std::ranges::binary_search(listed, &point); });
    });
    EndModalOk();
}

void YEnvelopeGraphMenu::OnCurvatureChange(YOnNotifyParams& change)
{
    const auto type = static_cast<YEnvelopePointType>(static_cast<YSelector*>(change.sender)->GetSelected());
    EditEach([&](YEnvelopePoint& point) { point.type = type; });
}

void YEnvelopeGraphMenu::OnClearCurvature()
{
    // The segment's type stays, so the selector above still shows the right item.
    EditEach([](YEnvelopePoint& point) { point.cx = point.c = 0; });
}

void YEnvelopeGraphMenu::OnSmoothnessCheckChange(YOnNotifyParams& change)
{
    // The box shows every type other than Mode1 as ticked, while a click sets just Mode2 or Mode1.
    const auto type = IsChecked(change) ? YEnvelopeSmoothingType::Mode2 : YEnvelopeSmoothingType::Mode1;
    EditEach([&](YEnvelopePoint& point) { point.smoothingType = type; });
}

void YEnvelopeGraphMenu::OnClearSmoothing()
{
    // Only the lengths on the two sides go. The flags and the smoothing type stay as they are, so
    // the boxes of the panel remain right.
    EditEach([](YEnvelopePoint& point) { point.smoothX1 = point.smoothX2 = 0; });
}
