/*
 * Panels in which MIDI controllers and notes are assigned to parameters, and a controller to the
 * switching of presets. A slot group has one set of controls for all its rows: Actualise binds
 * them to the slot of the selected row, so that edits go straight into the adapter. Learn takes
 * the other way, from an incoming message into the slots that are learning. The constructors of
 * the derived groups add the rows, and Actualise needs these to be there.
 */
#include "editor/midi/MIDIGroups.h"

#include "adapter/midi/ControllerSlots.h"
#include "core/text/Translation.h"
#include "editor/frame/YAdapterEditor.h"
#include "editor/targets/ParameterSelector.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/YCaptionButton.h"
#include "plugin/midi/MIDIChannels.h"

#include <array>

// The controls borrow the values, so each group deletes them while it still has those.

namespace {

constexpr int32_t kListWidth = 150;
constexpr int32_t kChannelCount = std::ssize(kMIDIChannelNames);
constexpr char kTicksHelp[] = "Only the rows that are ticked move their parameters.";

// The text is both the button's name and its label. The state may be null at first if it is bound
// later, as the slot groups do with "Learn".
YCaptionButton& AddSwitch(YControl& panel, const char* text, bool* state)
{
    return panel.AddCaptionButton(std::make_unique<YCaptionButton>(text, MakeLabel(text), state));
}

YCaptionButton& AddLearnSwitch(YControl& panel, bool* isLearning)
{
    YCaptionButton& button = AddSwitch(panel, "Learn", isLearning);
    button.help = TranslateText("<name>Learn</name> takes the channel and the controller or note from the "
                                "MIDI messages that come while it is on.");
    return button;
}

} // namespace

// ---- Any group

YMIDIGroup::YMIDIGroup(YControl* parent, const char* name, const char* title, YSharedValue<bool>& isOn)
    : YPanel(parent, name)
    , isOn(isOn)
{
    SetCaption(TranslateText(title));
    YCaptionButton& enable = AddSwitch(*this, "Enable", isOn.GetVariable());
    enable.separatorBefore = true;
    enable.OnClick.AddHandler<&YMIDIGroup::Actualise>(this);
}

void YMIDIGroup::Actualise()
{
    // The switch is read once, so that the stored and the compared value agree even if it changes
    // meanwhile. Going from on to off, exchange returns true, which differs from false, and the
    // panel is redrawn; the next call finds both equal.
    if (const bool on = isOn; std::exchange(contentEnabled, on) != on) {
        Invalidate();
    }
    // The followers are refreshed even if the switch is unchanged, since their values may have
    // changed or been bound anew.
    RefreshControlList(followers);
}

// The control becomes a child of the form's owner, and the form only places it beside its label.
// It joins the followers, so each later Actualise refreshes it too.
template <typename Control>
Control& YMIDIGroup::AddValue(
    YLayout& form, const char* controlName, const char* label, YValue& value, const char* helpText)
{
    Control& control = form.owner.Add<Control>(controlName, &value);
    control.SetHelp(TranslateText(helpText));
    AddControlWithLabel(form, MakeLabel(label), control);
    followers.Add(&control);
    return control;
}

void YMIDIGroup::AddChannel(YLayout& form, YValue& value)
{
    AddValue<YSwitcher>(
        form, "Channel", "Channel", value, "<name>Channel</name> defines the MIDI channel to listen to.");
}

void YMIDIGroup::AddController(YLayout& form, YValue& value)
{
    YSwitcher& switcher = AddValue<YSwitcher>(form, "Controller", "Controller", value,
        "<name>Controller</name> defines the MIDI controller to listen to.");
    switcher.layoutRatio.x *= 3; // beside a channel, it has the longer names
}

// A controller that moves sends the same source all the time.
bool YMIDIGroup::TakeSource(const Source& source, YSharedValue<int32_t>& channel, YSharedValue<int32_t>& code)
{
    // False spares the callers a refresh. One difference is enough to go on: with the channel
    // equal and the code 7 instead of 74, both are written.
    if (channel == source.channel && code == source.code) {
        return false;
    }
    root->BeforeInput(); // as if the user had chosen it here
    channel = source.channel;
    code = source.code;
    return true;
}

// ---- Slots of either kind

YCheckBoxState YControllerListBoxItem::GetCheck() const
{
    return slot.enabled.asSwitch.value ? YCheckBoxState::On : YCheckBoxState::Off;
}

void YControllerListBoxItem::SetCheck(YCheckBoxState state)
{
    // Any state but Off counts as on. The shown copy is set along with the slot, so that ShowRows
    // finds no difference afterwards and does not redraw the row again.
    slot.enabled.asSwitch.value = shown.isOn = state != YCheckBoxState::Off;
}

// Lays out what controllers and notes share. There are no rows yet, so nothing can be bound here,
// and "Learn" starts without a state.
YSlotGroup::YSlotGroup(YControl* parent, YEffectAdapter& adapter, const char* name, const char* title,
    const char* listName, YSharedValue<bool>& isOn)
    : YMIDIGroup(parent, name, title, isOn)
    , adapter(adapter)
    , value(adapter, 0)
    , maxValue(adapter, 1)
    , channel(0, kMIDIChannelNames, kChannelCount)
{
    AddList(listName);
    AddParameterButton();

    YControl& sourcePanel = AddSubPanel("MIDI");
    learnButton = &AddLearnSwitch(sourcePanel, nullptr);
    learnButton->help.Append(" " + TranslateText(kTicksHelp));
    // Four cells to a row hold two labels with their controls: the channel, and the controller or
    // note that the derived class adds. The form for the values has one such pair to a row.
    sourceForm = &sourcePanel.AddLayout<YLayoutGrid>(4);
    AddChannel(*sourceForm, channel);

    valuesForm = &AddSubPanel("Values").AddLayout<YLayoutGrid>(2);
}

// Selecting the row first lets Actualise bind the button to its flag. If that row was bound
// already, Bind may report no change although the flag has just been set, hence the repaint of its
// own.
void YSlotGroup::StartLearn(int32_t slot)
{
    list->SetSelected(slot);
    list->GetCurrentItem()->isLearning = true;
    Actualise();
    RepaintCaptionButton(*learnButton);
}

void YSlotGroup::Learn(const Source& source)
{
    bool hasChanged = false;
    for (YControllerListBoxItem* const row : list->GetItems()) {
        // Several rows can learn at once. The operator |= evaluates its right side each time, so a
        // second learning row gets the source even after the first has changed. The flags stay
        // set, so a later source replaces this one.
        hasChanged |= row->isLearning && TakeSource(source, row->slot.channel, row->code);
    }
    if (hasChanged) {
        Actualise();
    }
}

// Shows the selected row in the shared controls. The order matters: ShowRows renews the copies
// that are read below, and the group's own Actualise comes last, because it refreshes controls
// that must already be bound to the new slot.
void YSlotGroup::Actualise()
{
    ShowRows();
    YControllerListBoxItem& row = *list->GetCurrentItem();
    if (parameterButton->GetContent()->GetText() != row.shown.name) {
        parameterButton->SetContent(YContentData::CreateWithText(row.shown.name));
    }
    // Each row has a learning flag of its own, so the button changes its variable with the
    // selection.
    if (learnButton->state.Bind(&row.isLearning)) {
        RepaintCaptionButton(*learnButton);
    }
    channel.Bind(row.slot.channel.GetVariable());
    // The index comes from the copy, so the values belong to the same parameter as the name on the
    // button.
    value.Bind(row.slot.value.asFloat.value.GetVariable(), row.shown.parameterIndex);
    maxValue.Bind(row.slot.maxValue.asFloat.value.GetVariable(), row.shown.parameterIndex);
    BindToSlot(list->GetCurrentIndex());
    YMIDIGroup::Actualise();
}

// The row refers to the slot and does not copy it. The code is passed separately, since
// controllers and notes keep it in different members. Slots have to be added in the order of the
// adapter's array, because BindToSlot uses the row's index there.
void YSlotGroup::AddSlot(YControllerTarget& slot, YSharedValue<int32_t>& code) { list->AddItem(slot, code); }

void YSlotGroup::AddList(const char* listName)
{
    list = &AddLayout<YLayoutLeft>().Add<YListBoxT<YControllerListBoxItem>>(listName);
    list->minClientSize.x = kListWidth;
    list->itemChecks = true;
    list->SetHelp(
        TranslateText("<name>Parameters list</name> selects the parameter that you set up beside it.") + " "
        + TranslateText(kTicksHelp));
    list->OnSelectionChange.AddHandler<&YSlotGroup::Actualise>(this);
}

void YSlotGroup::AddParameterButton()
{
    parameterButton = &AddLayout<YLayoutTop>().Add<YButton>("Parameter");
    parameterButton->SetHelp(TranslateText("<name>Parameter button</name> lets you choose the parameter to "
                                           "be controlled, from all automatable ones."));
    parameterButton->OnClick.AddHandler<&YSlotGroup::OnParameterButton>(this);
}

YControl& YSlotGroup::AddSubPanel(const char* title)
{
    YPanel& panel = AddLayout<YLayoutTop>().Add<YPanel>(title);
    panel.SetCaption(TranslateText(title), YCaptionType::Small);
    return panel;
}

// Copies what the rows show while the mutex is held, and compares and redraws after its release,
// so that others wait only for the copying.
void YSlotGroup::ShowRows()
{
    // Both kinds of group use this size, so each list must have kControllerCount rows before the
    // first call.
    std::array<YControllerListBoxItem::Copy, YEffectAdapter::kControllerCount> copies;
    {
        const YLockGuard guard(adapter.pluginMutex);
        for (int32_t index = 0; index < std::ssize(copies); ++index) {
            const YControllerTarget& slot = list->GetItem(index)->slot;
            copies[index] = {slot.parameterName, slot.parameterIndex, slot.enabled.asSwitch.value};
        }
    }
    for (int32_t index = 0; index < std::ssize(copies); ++index) {
        // The new copy is passed as an lvalue, so exchange copies it and it can still be compared
        // with the old one. Moving it would spoil the comparison. Only rows that differ are
        // redrawn.
        if (std::exchange(list->GetItem(index)->shown, copies[index]) != copies[index]) {
            list->InvalidateItem(index);
        }
    }
}

void YSlotGroup::OnParameterButton()
{
    // The slot is taken before the choice, so the result goes to the row that was current at the
    // click. It lies in the adapter, not in the row.
    YControllerTarget& slot = list->GetCurrentItem()->slot;
    const int32_t parameterIndex = SelectParameter(adapter, *this, slot.parameterIndex);
    // Without a choice the slot keeps its parameter.
    if (parameterIndex != kNoParameterChosen) {
        AssignSlotParameter(adapter, slot, parameterIndex);
        Actualise();
    }
}

// ---- Controllers

YControllersGroup::YControllersGroup(
    YControl* parent, YEffectAdapter& adapter, const YStringList& controllerNames)
    : YSlotGroup(parent, adapter, "Controllers", "Controllers", "Controllers", adapter.controllersEnabled)
    , controller(0, controllerNames)
    , depth(adapter, 1)
    , rangeMode(YRangeMode::Interval)
{
    SetHelp(
        TranslateText("<name>Controllers panel</name> contains the parameters that MIDI controllers move."));
    for (YController& slot : adapter.controllers) {
        AddSlot(slot, slot.controller);
    }
    AddController(*sourceForm, controller);

    AddValue<YTracker>(*valuesForm, "Value", "Value", value,
        "<name>Value</name> defines the center of the range, or its beginning in the range mode "
        "<value>Interval</value>.");
    maxValueControl = &AddValue<YTracker>(*valuesForm, "MaxValue", "Max value", maxValue,
        "<name>Max value</name> defines the end of the range. It is used only in the range mode "
        "<value>Interval</value>.");
    depthControl = &AddValue<YTracker>(*valuesForm, "Depth", "Depth", depth,
        "<name>Depth</name> defines the size of the range. It is not used in the range mode "
        "<value>Interval</value>.");
    // A new mode changes which of "Max value" and "Depth" applies, so the group is updated at
    // once.
    AddValue<YSwitcher>(*valuesForm, "Range mode", "Range mode", rangeMode, kRangeModeHelp)
        .OnChange.AddHandler<&YControllersGroup::Actualise>(this);

    invertBox = &valuesForm->owner.AddLayout<YLayoutTop>().Add<YCheckBox>("Invert", TranslateText("Invert"));
    invertBox->SetHelp(TranslateText(
        "<name>Invert</name> checkbox turns the range around, so that the minimum becomes the maximum."));
    // The box is not made by AddValue, so it has to be added to the followers by hand.
    followers.Add(invertBox);
}

// The base destructor would be too late: by then the controller, depth and range mode that the
// controls point to are gone.
YControllersGroup::~YControllersGroup() { DeleteChildren(); }

// Adds what only controllers have to the bindings of YSlotGroup::Actualise.
void YControllersGroup::BindToSlot(int32_t slot)
{
    YController& bound = adapter.controllers[slot];
    controller.Bind(bound.controller.GetVariable());
    depth.Bind(bound.range.asFloat.value.GetVariable());
    rangeMode.Bind(bound.rangeMode.GetVariable());
    invertBox->SetCheck(bound.invert.asSwitch.value.GetVariable());

    // Exactly one of the two is enabled: in Interval mode the range runs to the maximum value, in
    // the others the depth gives its size.
    const bool isInterval = bound.rangeMode == YRangeMode::Interval;
    maxValueControl->SetEnabled(isInterval);
    depthControl->SetEnabled(!isInterval);
}

// ---- Notes

YNotesGroup::YNotesGroup(YControl* parent, YEffectAdapter& adapter)
    : YSlotGroup(parent, adapter, "Notes", "Notes", "NoteControllers", adapter.noteControllersEnabled)
{
    SetHelp(TranslateText("<name>Notes panel</name> contains the parameters that MIDI notes move."));
    for (YNoteController& slot : adapter.noteControllers) {
        AddSlot(slot, slot.note);
    }
    AddValue<YSwitcher>(*sourceForm, "Note", "Note", note,
        "<name>Note</name> defines the note to listen to. It is used only in the On/off and Switch modes.");

    AddValue<YSwitcher>(*valuesForm, "Mode", "Mode", mode,
        "<name>Mode</name> controls what the notes do. In <value>Linear</value> and "
        "<value>Logarithmic</value> mode, higher notes give higher values. Logarithmic suits frequencies. In "
        "<value>On/off</value> mode, one note sets the maximum value while it is held, and then the minimum. "
        "In <value>Switch</value> mode, each press of the note goes to the other value. With all octaves, "
        "the note counts in any octave.");
    // The same two values as for controllers, but here the first is the lower end of the range and
    // both are used in each mode, so neither is ever disabled.
    AddValue<YTracker>(*valuesForm, "MinValue", "Min value", value,
        "<name>Min value</name> defines the minimum value of the parameter.");
    AddValue<YTracker>(*valuesForm, "MaxValue", "Max value", maxValue,
        "<name>Max value</name> defines the maximum value of the parameter.");
}

YNotesGroup::~YNotesGroup() { DeleteChildren(); }

// The row's index is that of the note controller, as the constructor has added them in this order.
void YNotesGroup::BindToSlot(int32_t slot)
{
    note.Bind(adapter.noteControllers[slot].note.GetVariable());
    mode.Bind(adapter.noteControllers[slot].mode.GetVariable());
}

// ---- The preset trigger

YPresetTriggerGroup::YPresetTriggerGroup(
    YControl* parent, YEffectAdapter& adapter, const YStringList& controllerNames)
    : YMIDIGroup(parent, "PresetSwitchTrigger", "Preset switch trigger", adapter.presetTrigger.enabled)
    , trigger(adapter.presetTrigger)
    , channel(trigger.channel.GetVariable(), kMIDIChannelNames, kChannelCount)
    , controller(trigger.controller.GetVariable(), controllerNames)
{
    SetHelp(TranslateText("<name>Preset switch trigger panel</name> lets a MIDI controller switch presets, "
                          "like the arrows beside the main presets button. When its value falls below 33%, "
                          "the previous preset is loaded. When it rises above 66%, the next one is loaded."));
    AddLearnSwitch(*this, &isLearning);
    channel.SetDefault(0);
    controller.SetDefault(0);
    auto& form = AddLayout<YLayoutGrid>(2);
    AddChannel(form, channel);
    AddController(form, controller);
}

YPresetTriggerGroup::~YPresetTriggerGroup() { DeleteChildren(); }

void YPresetTriggerGroup::Learn(const Source& source)
{
    // The flag is tested first, so a message leaves the trigger alone unless it is learning. It
    // stays set afterwards, and the last source that arrives wins.
    if (isLearning && TakeSource(source, trigger.channel, trigger.controller)) {
        Actualise();
    }
}
