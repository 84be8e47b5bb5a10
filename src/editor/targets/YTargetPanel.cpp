/*
 * Lets the user edit the targets of a modulator or a multiparameter. Every refresh goes through
 * UpdateTargetList: CopyRows takes a snapshot of the targets under the container's lock, ShowRows
 * brings the list in line with it, and ShowTarget binds the controls to the record of the current
 * row. The handlers for adding, deleting, checking and choosing change the container first and
 * then refresh. Because the controls work directly on the variables of the selected record, they
 * have to be bound anew before that record goes.
 */
#include "editor/targets/YTargetPanel.h"

#include "adapter/YEffectAdapter.h"
#include "core/text/Translation.h"
#include "editor/targets/ParameterSelector.h"
#include "gui/dialogs/Messages.h"
#include "gui/dialogs/YEditTextDialog.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/layout/YLayoutSwitch.h"
#include "gui/lists/YMenu.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/window/YCaptionButton.h"
#include "io/Configuration.h"

namespace {

// Picks the arrangement, the panel's name and the help texts; the refresh and the handlers are the
// same for both kinds of target.
template <typename Target> constexpr bool kIsModulator = std::is_same_v<Target, YLFOParameter>;

constexpr int32_t kListWidth = 250;
constexpr int32_t kThreeValuesWidth = 420; // side by side, each as wide as the longest label needs
constexpr YSize kLeastShapeSize{200, 170};
constexpr char kWidestPosition[] = "+24.00 semitones"; // of nearly all parameters

// What is typed or chosen for one target must not reach the one that took its row.
void CancelEntriesAndMenus(const YControl& window)
{
    const YArray<YControl*>& present = window.GetOwnedWindows();
    // Cancelling one window may change the array of owned windows, so the loop runs over watches
    // that were made beforehand. For a window that has gone in the meantime both casts fail, and
    // it is skipped.
    const std::vector<YControlWatch> owned(present.begin(), present.end());
    for (const YControlWatch& other : owned) {
        if (dynamic_cast<YEditTextDialog*>(other.Get()) || dynamic_cast<YMenu*>(other.Get())) {
            other->CancelWindow();
        }
    }
}

} // namespace

// `selected` starts at the first target because AddShape needs a shape to show before the first
// refresh has chosen a row.
template <typename Target>
YTargetPanel<Target>::YTargetPanel(YControl* parent, YParameterToEditContainer<Target>& container)
    : YPanel(parent, kIsModulator<Target> ? "LFOParameters" : "MultiParamParameters")
    , container(container)
    , selected(&container.GetFirstTarget())
    , value(*container.owner)
    , maxValue(*container.owner)
    , depth(*container.owner, 1)
{
    SetCaption(TranslateText("Parameters"));
    if (kIsModulator<Target>) {
        ArrangeForModulator();
    } else {
        ArrangeForMultiParameter();
    }
    // `rows` is still empty here, so this first refresh takes the rebuilding path in ShowRows and
    // raises the revision to 1.
    UpdateTargetList();
}

// The controls borrow the values.
template <typename Target> YTargetPanel<Target>::~YTargetPanel() { DeleteChildren(); }

// ---- Building

template <typename Target> void YTargetPanel<Target>::ArrangeForModulator()
{
    SetHelp(TranslateText("<name>Parameters panel</name> defines which parameters the modulator moves, and "
                          "through which ranges."));
    auto& column = AddLayout<YLayoutVertical>();
    column.PlaceControl(AddList());
    list->layoutRatio.y = 0;
    list->minVisibleRows = 8;

    // Has to be set before AddRangeSettings and UpdateTargetList run, as the range controls become
    // its children.
    settings = &column.template Add<YContainer>("ParameterSettings");
    settings->layoutRatio.y = 0;
    auto& form = settings->AddLayout<YLayoutGrid>(2);
    AddParameterButton(form,
        "<name>Parameter</name> defines the parameter to be modulated. You can choose any automatable one.");
    AddRangeSettings(form);
    column.PlaceControl(AddShape(*this));
}

template <typename Target> void YTargetPanel<Target>::ArrangeForMultiParameter()
{
    SetHelp(TranslateText("<name>Parameters panel</name> defines which parameters the multiparameter sets, "
                          "and through which ranges."));
    minClientSize.x = 150;
    AddLayout<YLayoutLeft>().PlaceControl(AddList());
    // The button stands outside the switch layout, so it does not depend on the page that is shown
    // there.
    AddParameterButton(AddLayout<YLayoutGrid>(2),
        "<name>Parameter</name> defines the parameter to be controlled. You can choose any automatable one.");

    pages = &AddLayout<YLayoutSwitch>();
    settings = &pages->Add<YContainer>("Normal");
    AddRangeSettings(settings->AddLayout<YLayoutGrid>(2));
    settings->AddLayout<YLayoutVertical>().PlaceControl(AddShape(*settings));
}

template <typename Target> YControl& YTargetPanel<Target>::AddList()
{
    list = &Add<YStringListBox>("List");
    list->minClientSize.x = kListWidth;
    list->itemChecks = true;
    // A new selection needs no handler of its own: the refresh reads the current index and binds
    // the controls to that target.
    list->OnSelectionChange.AddHandler<&YTargetPanel::UpdateTargetList>(this);
    list->OnItem.AddHandler<&YTargetPanel::OnTargetCheck>(this);
    list->OnLeftDoubleClick.AddHandler<&YTargetPanel::OnListDoubleClick>(this);

    YLayout& buttons = list->AddLayout<YLayoutTop>();
    YButton& add = buttons.Add<YButton>("add", YContentData::CreateWithStdIcon(YStdIcon::Add));
    add.SetHelp(TranslateText(kIsModulator<Target>
            ? "<name><img icon=add> button</name> adds a parameter to the list. You can also use "
              "<reference>Learn</reference> in the menu of the modulator's button."
            : "<name><img icon=add> button</name> adds a parameter to the list. You can also use "
              "<reference>Learn</reference> in the menu of the multiparameter's button."));
    add.OnClick.AddHandler<&YTargetPanel::OnAddTarget>(this);

    YButton& remove = buttons.Add<YButton>("delete", YContentData::CreateWithStdIcon(YStdIcon::Delete));
    remove.SetHelp(
        TranslateText("<name><img icon=delete> button</name> deletes the selected parameter from the list."));
    remove.OnClick.AddHandler<&YTargetPanel::OnDeleteTarget>(this);
    return *list;
}

template <typename Target> void YTargetPanel<Target>::AddParameterButton(YLayout& form, const char* help)
{
    // The button becomes a child of the control that owns the layout: `settings` for a modulator,
    // the panel itself for a multiparameter.
    parameterButton = &form.owner.Add<YButton>("Parameter");
    parameterButton->SetHelp(TranslateText(help));
    parameterButton->OnClick.AddHandler<&YTargetPanel::OnSelectTargetParameter>(this);
    AddControlWithLabel(form, MakeLabel("Parameter"), *parameterButton);
}

template <typename Target> void YTargetPanel<Target>::AddRangeSettings(YLayout& form)
{
    rangeModeSwitcher = &settings->Add<YSwitcher>("RangeMode", &rangeMode);
    rangeModeSwitcher->SetHelp(TranslateText(kRangeModeHelp));
    // The mode decides which of the maximal value and the depth is enabled, so a change runs the
    // whole refresh.
    rangeModeSwitcher->OnChange.AddHandler<&YTargetPanel::UpdateTargetList>(this);
    AddControlWithLabel(form, MakeLabel("Range mode"), *rangeModeSwitcher);

    YLayout* positions = &form;
    // Sliders go below each other in the form of two columns. The other kinds get a grid of their
    // own, whose six columns hold the three values in one row, two columns for each.
    if (GetEditorMode(*container.owner) != YEditorMode::Sliders) {
        settings->minClientSize.x = kThreeValuesWidth;
        positions = &settings->AddLayout<YLayoutGrid>(6);
    }
    valueControl = &AddPosition<&YParameterToEdit::value>(*positions, "Value", "Value", value,
        "<name>Value</name> defines the value around which the parameter moves, or one end of the range in "
        "the other range modes.");
    maxValueControl = &AddPosition<&YParameterToEdit::maxValue>(*positions, "MaxValue", "Maximal value",
        maxValue,
        "<name>Maximal value</name> defines the other end of the range. It is used only in the range mode "
        "<value>Interval</value>.");
    depthControl = &AddPosition<&YParameterToEdit::range>(*positions, "Depth", "Depth", depth,
        "<name>Depth</name> defines the size of the range. It is not used in the range mode "
        "<value>Interval</value>.");

    YLayout& boxes = settings->AddLayout<YLayoutTop>();
    invertBox = &boxes.Add<YCheckBox>("Invert", TranslateText("Invert"));
    invertBox->SetHelp(TranslateText(
        "<name>Invert</name> checkbox turns the range around, so that the minimum becomes the maximum."));
    useFirstRangeBox = &boxes.Add<YCheckBox>("UseFirstRange", TranslateText("Use first parameter's range"));
    useFirstRangeBox->SetHelp(TranslateText(
        "<name>Use first parameter's range</name> makes the parameter use the same range as the first one in "
        "the list, so that you can set the range of many parameters at once."));
    // Borrowing the first range disables the controls of the target's own range, which ShowTarget
    // does in the refresh.
    useFirstRangeBox->OnChange.AddHandler<&YTargetPanel::UpdateTargetList>(this);
}

// The setting is a template argument, so each control has a handler that reports exactly its own
// descriptor. The handler reads `selected` when it runs and so follows the selection without being
// attached again.
template <typename Target>
template <typename YTargetPanel<Target>::Setting setting>
YControl& YTargetPanel<Target>::AddPosition(
    YLayout& form, const char* controlName, const char* label, YValue& position, const char* help)
{
    const YEditorMode kind = GetEditorMode(*container.owner);
    YControlValue& control = CreateValueControl(form, kind, MakeLabel(label), controlName, &position);
    if (kind == YEditorMode::Sliders) { // knobs and buttons share the width
        control.widestText = kWidestPosition;
    }
    control.SetHelp(TranslateText(help));
    control.OnChange.AddHandler<&YTargetPanel::OnTargetValueChange<setting>>(this);
    return control;
}

template <typename Target> YControl& YTargetPanel<Target>::AddShape(YControl& holder)
{
    // The first target's shape is only the start; ShowTarget puts in the shape of the selected
    // one.
    shapeGraph = &holder.Add<YEnvelopeEditorControl>("Shape", &selected->shape, &container.GetLock());
    shapeGraph->SetCaption(TranslateText("Shape"), YCaptionType::Small);
    shapeGraph->SetHelp(TranslateText("<name>Shape graph</name> bends the way from one end of the range to "
                                      "the other. The X axis shows the original values, the Y axis the "
                                      "results. Enable it by the <img icon=enable> button in its caption."));
    shapeGraph->minClientSize = kLeastShapeSize;
    shapeGraph->OnChange.AddHandler<&YTargetPanel::OnShapeChange>(this);

    shapeSwitch = &shapeGraph->AddCaptionButton(std::make_unique<YCaptionButton>(
        "ShapeEnabled", YContentData::CreateWithStdIcon(YStdIcon::Enable), false));
    // ShowTarget copies the button's new state to the graph's contentEnabled.
    shapeSwitch->OnClick.AddHandler<&YTargetPanel::UpdateTargetList>(this);
    return *shapeGraph;
}

// ---- The refresh

template <typename Target> void YTargetPanel<Target>::UpdateTargetList()
{
    // The rows come first, because ShowRows may have to move the selection when the list gets
    // shorter. The index is therefore read after it.
    ShowRows(CopyRows());
    const int32_t index = list->GetCurrentIndex();
    ShowTarget(rows[index], index == 0);
    OnRefreshed.Fire({this});
}

template <typename Target> auto YTargetPanel<Target>::CopyRows() -> std::vector<Row>
{
    std::vector<Row> copies;
    // Space for as many rows as last time is allocated before the lock is taken, so the vector
    // grows under the lock only when targets were added.
    copies.reserve(rows.size());
    {
        // The lock covers the copying alone. Looking up names, enabling targets and rebuilding the
        // list all happen after its release.
        const YLockGuard guard(container.GetLock());
        container.ApplyRangeValues(); // no block does that while nothing is driven
        for (Target* const target : container.GetTargets()) {
            copies.push_back(
                {target, target->parameterName, target->parameterIndex, target->parameterEnabled});
        }
    }
    // An empty name marks a target that was never used, and stays as long as that is off.
    for (Row& row : copies) {
        if (row.name.IsEmpty()) {
            // This changes the copy, not the record: an index of -1 becomes 0, and the row shows
            // the name of parameter 0. While the target stays off, each refresh derives the same
            // name again, so the row counts as unchanged.
            row.parameterIndex = std::max(row.parameterIndex, 0);
            row.name = container.owner->GetParameterID(row.parameterIndex);
            if (row.enabled) {
                container.EnableTarget(*row.record, true);
            }
        }
    }
    return copies;
}

template <typename Target> void YTargetPanel<Target>::ShowRows(std::vector<Row> newRows)
{
    // The check is not compared. When nothing but checks differ, they are set in place, and the
    // revision, the scroll position and open text entries stay as they are.
    const auto isSameTarget = [](const Row& a, const Row& b) {
        return a.record == b.record && a.parameterIndex == b.parameterIndex && a.name == b.name;
    };
    const auto checkOf = [](const Row& row) {
        return row.enabled ? YCheckBoxState::On : YCheckBoxState::Off;
    };
    // `rows` takes the new state before the comparison, so the early return leaves it up to date
    // as well.
    const std::vector<Row> oldRows = std::exchange(rows, std::move(newRows));
    if (std::ranges::equal(rows, oldRows, isSameTarget)) {
        for (int32_t index = 0; index < std::ssize(rows); ++index) {
            if (rows[index].enabled != oldRows[index].enabled) {
                list->SetItemCheck(index, checkOf(rows[index]));
            }
        }
        return;
    }

    // Raised before the cancelling and the rebuilding, so a handler that either of them sets off
    // already sees the new revision.
    ++revision;
    CancelEntriesAndMenus(*root);
    // Both positions are read while the old items still exist, and put back once the new ones are
    // in.
    const int32_t current = list->GetCurrentIndex();
    const int32_t firstVisible = list->GetFirstVisible();
    list->RemoveAllItems();
    for (const Row& row : rows) {
        list->GetItems().Add(std::make_unique<YStringListBoxItem>(row.name))->SetCheck(checkOf(row));
    }
    list->Actualise();
    list->SetFirstVisible(firstVisible);
    // The row number is kept, not the target. If row 4 of five was current and two rows have gone,
    // min(4, 2) selects row 2, now the last one.
    list->SetSelected(std::min(current, list->GetItemCount() - 1));
}

template <typename Target> void YTargetPanel<Target>::ShowTarget(const Row& row, bool isFirst)
{
    // `selected` moves together with the bindings below, so that an edit is reported for the same
    // record whose variable it changed.
    Target& target = *(selected = row.record);
    // These two are positions of the parameter and get its index, so they are shown and typed as
    // its own values. The depth is a size, not a position, and is bound without an index.
    value.Bind(target.value.asFloat.value.GetVariable(), row.parameterIndex);
    maxValue.Bind(target.maxValue.asFloat.value.GetVariable(), row.parameterIndex);
    depth.Bind(target.range.asFloat.value.GetVariable());
    rangeMode.Bind(target.rangeMode.GetVariable());
    invertBox->SetCheck(target.invert.GetVariable());
    useFirstRangeBox->SetCheck(target.useFirstRange.GetVariable());
    shapeSwitch->state.Bind(target.shapeEnabled.GetVariable());
    // A refresh that keeps the target passes the same envelope again, and a drag in it has to
    // survive that.
    shapeGraph->SetEnvelope(&target.shape, &container.GetLock());
    shapeGraph->contentEnabled = target.shapeEnabled;
    if (parameterButton->GetContent()->GetText() != row.name) {
        parameterButton->SetContent(YContentData::CreateWithText(row.name));
    }
    // Binding only exchanges the variable behind a control; Actualise makes the control show it.
    for (YControl* const control : std::initializer_list<YControl*>{
             rangeModeSwitcher, valueControl, maxValueControl, depthControl, invertBox, useFirstRangeBox}) {
        control->Actualise();
    }

    // The first target has its own range even if its flag is set, which can happen when the target
    // before it is deleted and it moves up to row 0. Its check box is then disabled, but its range
    // stays editable.
    const bool hasOwnRange = isFirst || !target.useFirstRange;
    // With an own range, Interval enables the maximal value and disables the depth, and the other
    // modes do the reverse. With a borrowed range the mode, the value, the maximal value and the
    // depth are all disabled.
    const bool isInterval = target.rangeMode == YRangeMode::Interval;
    useFirstRangeBox->SetEnabled(!isFirst);
    rangeModeSwitcher->SetEnabled(hasOwnRange);
    valueControl->SetEnabled(hasOwnRange);
    maxValueControl->SetEnabled(hasOwnRange && isInterval);
    depthControl->SetEnabled(hasOwnRange && !isInterval);
}

// ---- What the user does

template <typename Target> void YTargetPanel<Target>::OnTargetCheck(YOnItemParams<YStringListBoxItem*>& check)
{
    const YList<YStringListBoxItem>& items = list->GetItems();
    // The event brings the item, not its index. Its place in the list is also its place in `rows`,
    // because ShowRows adds one item per row in the same order.
    Row& row = rows[std::ranges::find(items, check.item) - items.begin()];
    // The list already shows the new check. With the row updated too, the refresh finds no
    // difference unless the container decided otherwise.
    row.enabled = check.item->GetCheck() != YCheckBoxState::Off;
    container.EnableTarget(*row.record, row.enabled);
    UpdateTargetList();
}

// On a check box these are two quick clicks, and its target need not be the selected one.
template <typename Target> void YTargetPanel<Target>::OnListDoubleClick(YOnClickParams& click)
{
    const YPoint point{click.x, click.y};
    if (!list->GetCheckBoxRect(list->ItemFromPoint(point)).Contains(point)) {
        OnSelectTargetParameter();
    }
}

template <typename Target> void YTargetPanel<Target>::OnAddTarget()
{
    const int32_t parameterIndex = SelectParameter(*container.owner, *this, 0);
    // SelectParameter also returns this when the panel was deleted during the modal run, so no
    // member may be touched before this test.
    if (parameterIndex == kNoParameterChosen) {
        return;
    }
    // Read after the modal run, since the list may have changed while the window was open.
    const int32_t current = list->GetCurrentIndex();
    container.AddTarget(current, parameterIndex);
    // The list needs the new row before it can be selected: with row 1 current, the new target is
    // row 2. The last refresh then binds the controls to it.
    ShowRows(CopyRows());
    list->SetSelected(current + 1);
    UpdateTargetList();
}

template <typename Target> void YTargetPanel<Target>::OnDeleteTarget()
{
    // False means that the last remaining target was kept. After a deletion `selected` still
    // points to the old record until the refresh. The row number stays: deleting row 2 of five
    // selects the former row 3, and deleting row 4 selects row 3.
    if (container.DeleteTarget(list->GetCurrentIndex())) {
        UpdateTargetList();
    } else {
        ShowInformationMessage(TranslateText("There must be at least one parameter."), this);
    }
}

template <typename Target> void YTargetPanel<Target>::OnSelectTargetParameter()
{
    const int32_t current = list->GetCurrentIndex();
    // Taken together with the row number before the modal run, to tell afterwards whether that
    // number still means the same target.
    const int64_t revisionBefore = revision;
    const int32_t parameterIndex = SelectParameter(*container.owner, *this, rows[current].parameterIndex);
    if (parameterIndex == kNoParameterChosen) {
        return;
    }
    // Targets may have changed without a refresh so far. This one raises the revision if they did,
    // which makes the comparison below valid.
    UpdateTargetList();
    if (revision == revisionBefore) {
        // With an equal revision, row `current` still has the same record and parameter. Otherwise
        // the choice is dropped, so it cannot reach a target that took over the row.
        container.AssignTarget(current, parameterIndex);
        UpdateTargetList();
    }
}

// The member functions are defined in this source alone, so both kinds are instantiated here to
// match the extern declarations in the header.
template class YTargetPanel<YLFOParameter>;
template class YTargetPanel<YMultiParameterParameter>;
