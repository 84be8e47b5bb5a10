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
    "<name>Name</name> specifies name of the parameter, which is shown on the multiparameter button. The "
    "name is also used for active presets - if the name is specified, then the multiparameter serves as a "
    "parameter for the active preset. However if the first character is *, then the parameter is hidden. "
    "This is useful if you need some internal multiparameters, which you don't want to show.";

constexpr char kGroupHelp[] =
    "<name>Group</name> can be used to put some multiparameters into the same group, which results in "
    "placing them in the same panel on the active preset editor.";

constexpr char kModeHelp[] =
    "<name>Mode</name> controls the behaviour of the multiparameter. <value>Normal</value> mode makes the "
    "multiparameter work like any other slider. <value>Switch</value> mode hides the slider and shows a "
    "button instead. The button has 2 states. By pushing the button the multiparameter, the multiparameter "
    "value goes from 0% to 100% over a specified time interval. By unpushing the button the value goes back "
    "to 0%. You could do the same thing having the multiparameter in normal mode and moving the slider from "
    "left to right and then back, but this performs that manually and maintains the time interval. "
    "<value>Trigger</value> mode is similar to switch mode, but the button has only a single state and when "
    "you push it, the value automatically goes from 0% to 100% and then back without any need to push the "
    "button again.";

constexpr char kValueModeHelp[] =
    "<name>Value mode</name> controls units displayed on the multiparameter. <value>Percents</value> mode "
    "lets the plugin display percents from 0% to 100%. <value>By first parameter</value> mode uses the "
    "current value of the first parameter controlled by the multiparameter. For example, if you want to "
    "control a plugin gain, but also in addition to the changed gain control other parameters, you may still "
    "want to call the multiparameter gain and the units should be decibels as usual, not percents which do "
    "not make much sense for that parameter.";

constexpr char kSwitchTimeHelp[] =
    "<name>Switch time</name> defines time needed to switch from the minimum value to the maximum one, or "
    "conversely. It is used only in <value>switch</value> and <value>trigger</value> modes.";

template <typename Control> Control& Label(Control& control, const char* label, const char* help)
{
    AddControlWithLabel(*control.parent, MakeLabel(label), control);
    control.SetHelp(TranslateText(help));
    return control;
}

template <typename Choice> YValueHolder CreateChoice(YSharedValue<Choice>& setting)
{
    auto value = std::make_unique<YValueEnum<Choice>>(setting.GetVariable());
    value->SetDefault(0);
    return value;
}

YValueHolder CreateSwitchTime(YParameterDescriptor& setting)
{
    auto& time = setting.asFloat;
    auto value = std::make_unique<YValueTimeMS>(time.value.GetVariable(), time.min, time.max);
    value->SetDefault(time.defaultValue);
    value->SetExactIncrements(0.001, 0.01);
    return std::make_unique<YValueScaleSqr>(std::move(value));
}

YLayoutGrid& GetGrid(YControl& form) { return static_cast<YLayoutGrid&>(GetOrAddForm(form)); }

} // namespace

YMultiParameterEditor::YMultiParameterEditor(YMultiParameter& multiParameter)
    : YLiveWindow("MultiParameterEditor" + IntegerToString(multiParameter.index + 1),
        TranslateText("Multiparameter ") + IntegerToString(multiParameter.index + 1))
    , multiParameter(multiParameter)
{
    SetHelp(GetModuleInstance().LoadDocumentation("FMultiParameter"));
    minClientSize.x = kLeastWidth;
    outlivesClosing = true; // the information dialog may still be open
    AddCaptionButtons();
    AddGeneralSettings(AddLayout<YLayoutTop>().Add<YContainer>("global"));

    targets = &Add<YTargetPanel<YMultiParameterParameter>>(multiParameter);
    SetClientControl(targets);
    banks = &targets->Add<YBankPanel>(multiParameter, *targets);
    targets->pages->PlaceControl(*banks);
    banks->SetVisible(false);

    ShowTexts();
    UpdateModeLayout();
    modeSwitcher->SetFocus(); // in the name, the space bar that is meant for the host would write a blank
}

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
    form.AddLayout<YLayoutGrid>(4);
    nameEdit = &Label(form.Add<YEdit>("Name"), "Name", kNameHelp);
    nameEdit->OnChange.AddHandler<&YMultiParameterEditor::OnNameChanged>(this);
    groupEdit = &Label(form.Add<YEdit>("Group"), "Group", kGroupHelp);
    groupEdit->OnChange.AddHandler<&YMultiParameterEditor::OnGroupChanged>(this);
    AddModes(form);
    AddButtons(form);
    form.AddLayout<YLayoutOccupyBorder>(0, 4, 0, 0);
}

void YMultiParameterEditor::AddModes(YControl& form)
{
    modeSwitcher = &Label(form.Add<YSwitcher>("Mode", CreateChoice(multiParameter.mode)), "Mode", kModeHelp);
    valueModeSwitcher = &Label(form.Add<YSwitcher>("ValueMode", CreateChoice(multiParameter.valueMode)),
        "Value mode", kValueModeHelp);
    for (YControl* const switcher : {modeSwitcher, valueModeSwitcher}) {
        switcher->OnChange.AddHandler<&YMultiParameterEditor::OnModeChanged>(this);
    }
    switchTimeTracker = &Label(form.Add<YTracker>("SwitchTime", CreateSwitchTime(multiParameter.switchTime)),
        "Switch time", kSwitchTimeHelp);
    GetGrid(form).SetHorizontalSpan(*switchTimeTracker, 3);
}

void YMultiParameterEditor::AddButtons(YControl& form)
{
    YLayoutGrid& grid = GetGrid(form);
    YButton& setDefault = grid.Add<YButton>("SetDefault", TranslateText("Set current value as defaut"));
    grid.SetHorizontalSpan(setDefault, 2);
    setDefault.SetHelp(TranslateText("<name>Set current value as defaut</name> stores current value as "
                                     "default one for the multiparameter."));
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
        for (YControl* const control : {modeSwitcher, valueModeSwitcher, switchTimeTracker}) {
            control->Actualise();
        }
    } else if (parts & (MultiParameterCaptions | MultiParameterControls)) {
        banks->Actualise();
    }
}

void YMultiParameterEditor::ShowTexts()
{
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
    switchTimeTracker->SetEnabled(multiParameter.IsSwitch());
    YControl* const page =
        multiParameter.mode == YMultiParameterMode::Banks ? static_cast<YControl*>(banks) : targets->settings;
    if (!page->visible) {
        SwitchVisibleControl(*targets->pages, page);
    }
}

// ---- What the user does

void YMultiParameterEditor::OnPaste()
{
    try {
        multiParameter.PasteFromClipboard();
    } catch (const YException& failure) {
        ShowErrorMessage(failure.GetMessage(), this);
    }
}

void YMultiParameterEditor::OnNameChanged()
{
    shownTexts.name = nameEdit->GetText();
    SetMultiParameterText(multiParameter, &YMultiParameter::name, shownTexts.name);
}

void YMultiParameterEditor::OnGroupChanged()
{
    shownTexts.group = groupEdit->GetText();
    SetMultiParameterText(multiParameter, &YMultiParameter::group, shownTexts.group);
}

void YMultiParameterEditor::OnModeChanged()
{
    UpdateModeLayout();
    multiParameter.owner->UpdateMultiParameterCaptions();
}

void YMultiParameterEditor::OnSetDefault()
{
    multiParameter.defaultValue = multiParameter.value.GetFloat();
    multiParameter.owner->UpdateMultiParameterCaptions();
}

void YMultiParameterEditor::OnInfoClick()
{
    infoDialog.reset();
    infoDialog = ShowEditTextDialog(YString(), GetMultiParameterTexts(multiParameter).info,
        YHandler<YOnStringParams>::To<&YMultiParameterEditor::OnInfoChanged>(this), nullptr,
        {.caption = TranslateText("Specify multiparameter information")});
}

void YMultiParameterEditor::OnInfoChanged(YOnStringParams& accepted)
{
    SetMultiParameterText(multiParameter, &YMultiParameter::info, accepted.text);
}
