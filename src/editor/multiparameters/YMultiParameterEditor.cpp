/*
 * Edits one multiparameter in a window that follows changes made elsewhere. Below a form with the
 * texts and modes stands the target panel, in whose pages the bank panel takes turns with the
 * ranges, depending on the mode. The switchers and the tracker write straight into the settings,
 * while the texts go through handlers that first note what was typed. Changes come back through
 * Update, which renews the whole window for the editor part and just the banks for captions and
 * controls.
 */
#include "editor/multiparameters/YMultiParameterEditor.h"

#include "adapter/YEffectAdapter.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/multiparameters/YBankPanel.h"
#include "gui/dialogs/YEditTextDialog.h"
#include "gui/layout/SwitchVisibleControl.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/YCaptionButton.h"
#include "io/module/Module.h"
#include "values/YValueScalePower.h"

namespace {

constexpr int32_t kLeastWidth = 700;

constexpr char kNameHelp[] =
    "<name>Name</name> is shown on the multiparameter's button. With active presets, each multiparameter "
    "that has a name appears beside them, unless the name begins with *.";

constexpr char kGroupHelp[] =
    "<name>Group</name> puts multiparameters with the same group into one panel beside the active presets.";

constexpr char kModeHelp[] =
    "<name>Mode</name> controls the behaviour of the multiparameter. <value>Normal</value> mode is a slider. "
    "<value>Switch</value> mode is a button with 2 states. The value goes from 0% to 100% in the "
    "<reference>Switch time</reference> when you push it, and back when you push it again. "
    "<value>Trigger</value> mode is a button that takes the value from 0% to 100% and back by itself. "
    "<value>Banks</value> mode is a slider that goes through several stored settings of all parameters.";

constexpr char kValueModeHelp[] =
    "<name>Value mode</name> controls the units displayed on the multiparameter. <value>Percents</value> "
    "mode shows 0% to 100%. <value>By first parameter</value> mode shows the value of the first parameter in "
    "the list, for example the decibels of a gain.";

constexpr char kSwitchTimeHelp[] = "<name>Switch time</name> defines the time from one end to the other. It "
                                   "is used only in <value>Switch</value> and <value>Trigger</value> modes.";

template <typename Control>
Control& Label(YLayout& form, Control& control, const char* label, const char* help)
{
    AddControlWithLabel(form, MakeLabel(label), control);
    control.SetHelp(TranslateText(help));
    return control;
}

template <typename Choice> YValueHolder CreateChoice(YSharedValue<Choice>& setting)
{
    auto value = std::make_unique<YValueEnum<Choice>>(setting.GetVariable());
    // Resetting the control picks the entry with number 0.
    value->SetDefault(0);
    return value;
}

YValueHolder CreateSwitchTime(YParameterDescriptor& setting)
{
    auto& time = setting.asFloat;
    // Limits and default come from the parameter itself, so the tracker offers the same range.
    auto value = std::make_unique<YValueTimeMS>(time.value.GetVariable(), time.min, time.max);
    value->SetDefault(time.defaultValue);
    value->SetExactIncrements(0.001, 0.01);
    // The scale takes over the time value, so all settings of that value have to be made before
    // this move.
    return std::make_unique<YValueScaleSqr>(std::move(value));
}

} // namespace

YMultiParameterEditor::YMultiParameterEditor(YMultiParameter& multiParameter)
    : YLiveWindow("MultiParameterEditor" + IntegerToString(multiParameter.index + 1),
        TranslateText("Multiparameter ") + IntegerToString(multiParameter.index + 1))
    , multiParameter(multiParameter)
{
    SetHelp(GetModuleInstance().LoadDocumentation("FMultiParameter"));
    minClientSize.x = kLeastWidth;
    // Closing the window therefore doesn't destroy it, and with it infoDialog, whose handler is
    // bound to this object.
    outlivesClosing = true; // the information dialog may still be open
    AddCaptionButtons();
    AddGeneralSettings(AddLayout<YLayoutTop>().Add<YContainer>("global"));

    targets = &Add<YTargetPanel<YMultiParameterParameter>>(multiParameter);
    SetClientControl(targets);
    // The bank panel gets the target panel as well as the multiparameter, since its rows follow
    // that list. The target panel has to exist first.
    banks = &targets->Add<YBankPanel>(multiParameter, *targets);
    targets->pages->PlaceControl(*banks);
    // Has to be hidden before UpdateModeLayout runs. That switches only to a page that isn't
    // visible yet, so with visible banks it would do nothing in Banks mode and leave the settings
    // page showing.
    banks->SetVisible(false);

    // shownTexts is still empty, so only a name or group that isn't empty is written into the new
    // fields.
    ShowTexts();
    UpdateModeLayout();
    modeSwitcher->SetFocus(); // in the name, the space bar that is meant for the host would write a blank
}

// Defined here because the header only declares YEditTextDialog, and the unique_ptr needs the
// complete type to delete it.
YMultiParameterEditor::~YMultiParameterEditor() = default;

// ---- Building

void YMultiParameterEditor::AddCaptionButtons()
{
    const auto add = [this](const char* buttonName, YStdIcon icon) -> YCaptionButton& {
        return AddCaptionButton(
            std::make_unique<YCaptionButton>(buttonName, YContentData::CreateWithStdIcon(icon)));
    };
    add("Copy", YStdIcon::ClipboardCopy).OnClick.AddHandler<&YMultiParameterEditor::OnCopy>(this);
    add("Paste", YStdIcon::ClipboardPaste).OnClick.AddHandler<&YMultiParameterEditor::OnPaste>(this);
}

void YMultiParameterEditor::AddGeneralSettings(YControl& form)
{
    // Four columns take two pairs of label and control. Name and group fill the first row and the
    // two modes the second. The switch time has one label and a span of 3, and the two buttons
    // below span 2 each, so that every row adds up to 4.
    auto& grid = form.AddLayout<YLayoutGrid>(4);
    nameEdit = &Label(grid, form.Add<YEdit>("Name"), "Name", kNameHelp);
    nameEdit->OnChange.AddHandler<&YMultiParameterEditor::OnNameChanged>(this);
    groupEdit = &Label(grid, form.Add<YEdit>("Group"), "Group", kGroupHelp);
    groupEdit->OnChange.AddHandler<&YMultiParameterEditor::OnGroupChanged>(this);
    AddModes(grid);
    AddButtons(grid);
    form.AddLayout<YLayoutOccupyBorder>(0, 4, 0, 0);
}

void YMultiParameterEditor::AddModes(YLayoutGrid& grid)
{
    YControl& form = grid.owner;
    modeSwitcher =
        &Label(grid, form.Add<YSwitcher>("Mode", CreateChoice(multiParameter.mode)), "Mode", kModeHelp);
    valueModeSwitcher = &Label(grid, form.Add<YSwitcher>("ValueMode", CreateChoice(multiParameter.valueMode)),
        "Value mode", kValueModeHelp);
    // One handler serves both. For the value mode its layout step finds the right page already
    // visible and changes nothing, but the captions are still renewed.
    for (YControl* const switcher : {modeSwitcher, valueModeSwitcher}) {
        switcher->OnChange.AddHandler<&YMultiParameterEditor::OnModeChanged>(this);
    }
    switchTimeTracker =
        &Label(grid, form.Add<YTracker>("SwitchTime", CreateSwitchTime(multiParameter.switchTime)),
            "Switch time", kSwitchTimeHelp);
    grid.SetHorizontalSpan(*switchTimeTracker, 3);
}

void YMultiParameterEditor::AddButtons(YLayoutGrid& grid)
{
    YButton& setDefault = grid.Add<YButton>("SetDefault", TranslateText("Set current value as default"));
    grid.SetHorizontalSpan(setDefault, 2);
    setDefault.SetHelp(TranslateText("<name>Set current value as default</name> makes the current value of "
                                     "the multiparameter its default one."));
    setDefault.OnClick.AddHandler<&YMultiParameterEditor::OnSetDefault>(this);

    YButton& info = grid.Add<YButton>("Info", TranslateText("Edit information about the multiparameter"));
    grid.SetHorizontalSpan(info, 2);
    info.OnClick.AddHandler<&YMultiParameterEditor::OnInfoClick>(this);
}

// ---- The refresh

void YMultiParameterEditor::Update(uint32_t parts)
{
    using enum YEffectAdapterView::Part;
    if (parts & MultiParameterEditors) {
        targets->UpdateTargetList(); // the banks follow it
        ShowTexts();
        UpdateModeLayout();
        // These controls are bound to the settings, so they only have to read them again, for
        // example after a paste.
        for (YControl* const control : {modeSwitcher, valueModeSwitcher, switchTimeTracker}) {
            control->Actualise();
        }
    } else if (parts & (MultiParameterCaptions | MultiParameterControls)) {
        // Reached only without the editor part, whose list update already refreshes the banks, so
        // they aren't refreshed twice.
        banks->Actualise();
    }
}

void YMultiParameterEditor::ShowTexts()
{
    // The new texts are compared with those last shown, not with the contents of the fields. If
    // only the group has changed, the name field isn't touched and keeps its cursor.
    const YMultiParameterTexts before = std::exchange(shownTexts, GetMultiParameterTexts(multiParameter));
    if (shownTexts.name != before.name) {
        nameEdit->SetText(shownTexts.name);
    }
    if (shownTexts.group != before.group) {
        groupEdit->SetText(shownTexts.group);
    }
}

void YMultiParameterEditor::UpdateModeLayout()
{
    // Without a switch mode the time has no use, so it can't be edited then.
    switchTimeTracker->SetEnabled(multiParameter.IsSwitch());
    // The cast gives both branches the same pointer type, which the conditional operator needs.
    YControl* const page =
        multiParameter.mode == YMultiParameterMode::Banks ? static_cast<YControl*>(banks) : targets->settings;
    // This runs at every full refresh, so the pages are switched only if the wanted one is hidden.
    if (!page->visible) {
        SwitchVisibleControl(*targets->pages, page);
    }
}

// ---- What the user does

void YMultiParameterEditor::OnPaste()
{
    // The clipboard may hold something that can't be pasted. The failure is shown as a message, so
    // that no exception leaves the event handler.
    try {
        multiParameter.PasteFromClipboard();
    } catch (const YException& failure) {
        ShowErrorMessage(failure.GetMessage(), this);
    }
}

void YMultiParameterEditor::OnNameChanged()
{
    // Noted before the text is set. A refresh that follows then finds no difference in ShowTexts
    // and doesn't overwrite the field while the user types.
    shownTexts.name = nameEdit->GetText();
    SetMultiParameterText(multiParameter, &YMultiParameter::name, shownTexts.name);
}

void YMultiParameterEditor::OnGroupChanged()
{
    // The order matters as it does for the name.
    shownTexts.group = groupEdit->GetText();
    SetMultiParameterText(multiParameter, &YMultiParameter::group, shownTexts.group);
}

void YMultiParameterEditor::OnModeChanged()
{
    // Update changes the layout only for the editor part, so the page is switched here, whatever
    // part the request for captions announces.
    UpdateModeLayout();
    multiParameter.owner->UpdateMultiParameterCaptions();
}

void YMultiParameterEditor::OnSetDefault()
{
    // The knobs take their default from this field in their next refresh, which is why the
    // captions are requested.
    multiParameter.defaultValue = multiParameter.value.GetFloat();
    multiParameter.owner->UpdateMultiParameterCaptions();
}

void YMultiParameterEditor::OnInfoClick()
{
    // Destroys an earlier dialog first. With the assignment alone, the new dialog would open while
    // the old one still exists.
    infoDialog.reset();
    infoDialog = ShowEditTextDialog(YString(), GetMultiParameterTexts(multiParameter).info,
        YHandler<YOnStringParams>::To<&YMultiParameterEditor::OnInfoChanged>(this), nullptr,
        {.caption = TranslateText("Specify multiparameter information")});
}

void YMultiParameterEditor::OnInfoChanged(YOnStringParams& accepted)
{
    // No field of this window shows the information, so shownTexts needs no update. The dialog
    // reads the text afresh each time it is opened.
    SetMultiParameterText(multiParameter, &YMultiParameter::info, accepted.text);
}
