/*
 * Builds the panel that chooses which MIDI notes restart an oscillator and at which phase: a
 * caption button that enables it, check boxes for the note events, numbers for the ranges and the
 * phase, and a channel switcher. Each control is bound to the variable of its shared setting, so
 * an edit has nothing to copy back. Only the enable button has a handler, because the panel's
 * contentEnabled has to follow that setting. Actualise goes the other way and brings the panel and
 * its controls in line with the settings.
 */
#include "gui/generators/YMIDIResetProcessorEditor.h"

#include "core/text/Translation.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/window/YCaptionButton.h"
#include "plugin/midi/MIDIChannels.h"
#include "plugin/midi/YMIDIResetProcessor.h"
#include "values/UnitValues.h"
#include "values/YValueList.h"

namespace {

constexpr int32_t kLeastWidth = 200;
constexpr int32_t kHighestNote = 127;

// Binds a setting that runs from 0 to 1; Value decides how it reads, so the velocities show as
// percentages and the phase as degrees, while the stored number stays a fraction.
template <typename Value> YValueHolder BindFraction(YSharedValue<double>& setting, double defaultValue)
{
    auto value = std::make_unique<Value>(setting.GetVariable(), 0, 1);
    value->SetDefault(defaultValue);
    return value;
}

YValueHolder BindNote(YSharedValue<int32_t>& setting)
{
    auto value = std::make_unique<YValueNumber<int32_t>>(setting.GetVariable(), 0, kHighestNote);
    value->SetExactIncrements(1, 10);
    return value;
}

} // namespace

YMIDIResetProcessorEditor::YMIDIResetProcessorEditor(
    YControl* parent, YMIDIResetProcessor& processor, YEditorMode kind)
    : YPanel(parent, "MIDIResetEditor")
    , settings(processor.settings)
{
    if (!parent) {
        MakeTopLevelWindow(nullptr, "MIDI reset settings", YWindowKind::Tool);
        SetControlType(YControlType::Window);
    }
    minClientSize.x = kLeastWidth;
    saveSubControlState = false;
    // Set directly here, as nothing is on screen yet; later changes go through OnEnableChange,
    // which also redraws.
    contentEnabled = settings.enabled;
    SetCaption(TranslateText("MIDI reset"), YCaptionType::Small);
    SetHelp(TranslateText(
        "<name>MIDI reset panel</name> makes MIDI notes start the oscillator anew, so that it is in sync "
        "with your playing. While this is enabled, the oscillator does not stay in phase with the host."));

    AddEnableButton();
    AddNoteSwitches();
    // Sliders get two grid columns and the other kinds four. The channel is added after the
    // numbers and joins their grid, except with knobs, where it gets a grid of its own with two
    // columns.
    auto& numbers = AddLayout<YLayoutGrid>(kind == YEditorMode::Sliders ? 2 : 4);
    AddNumbers(numbers, kind);
    AddChannel(kind == YEditorMode::Knobs ? AddLayout<YLayoutGrid>(2) : numbers);
}

void YMIDIResetProcessorEditor::Actualise()
{
    // The enabled state also lives in contentEnabled, which refreshing the children would not
    // touch, so it is brought up to date separately.
    OnEnableChange();
    RefreshControlList(children);
}

void YMIDIResetProcessorEditor::AddEnableButton()
{
    YCaptionButton& button = AddCaptionButton(std::make_unique<YCaptionButton>(
        "enabled", YContentData::CreateWithStdIcon(YStdIcon::Enable), settings.enabled.GetVariable()));
    button.help = TranslateText("<name><img icon=enable> button</name> enables or disables the feature.");
    button.OnClick.AddHandler<&YMIDIResetProcessorEditor::OnEnableChange>(this);
}

void YMIDIResetProcessorEditor::AddNoteSwitches()
{
    const struct {
        const char* name;
        const char* label;
        YSharedValue<bool>& setting;
        const char* help;
    } rows[] = {
        {"NoteOn", "Note-on", settings.noteOn, "<name>Note-on</name> resets when a note is pressed."},
        {"NoteOnOnlyFirst", "Note-on only first", settings.noteOnOnlyFirst,
            "<name>Note-on only first</name> resets when a note is pressed while no other one is held."},
        {"NoteOff", "Note-off", settings.noteOff, "<name>Note-off</name> resets when a note is released."},
        {"NoteOffOnlyLast", "Note-off only last", settings.noteOffOnlyLast,
            "<name>Note-off only last</name> resets when a note is released and no other one is held."},
    };
    YLayout& layout = AddLayout<YLayoutTop>();
    for (const auto& row : rows) {
        layout.Add<YCheckBox>(row.name, YString(row.label), row.setting.GetVariable())
            .SetHelp(TranslateText(row.help));
    }
}

void YMIDIResetProcessorEditor::AddNumbers(YLayout& form, YEditorMode kind)
{
    // Not const, unlike the rows of the check boxes, because each value is moved out of its row
    // into the control that then owns it.
    struct {
        const char* name;
        const char* label;
        YValueHolder value;
        const char* help;
    } rows[] = {
        {"MinVelocity", "Min velocity", BindFraction<YValuePercents>(settings.minVelocity, 0),
            "<name>Min velocity</name> defines the lowest velocity that resets the oscillator."},
        {"MaxVelocity", "Max velocity", BindFraction<YValuePercents>(settings.maxVelocity, 1),
            "<name>Max velocity</name> defines the highest velocity that resets the oscillator."},
        {"MinNote", "Min note", BindNote(settings.minNote),
            "<name>Min note</name> defines the lowest note that resets the oscillator."},
        {"MaxNote", "Max note", BindNote(settings.maxNote),
            "<name>Max note</name> defines the highest note that resets the oscillator."},
        {"Phase", "Phase", BindFraction<YValueDegreesFrom01>(settings.phase, 0),
            "<name>Phase</name> defines the phase of the oscillator after a reset."},
    };
    std::vector<YControlValue*> controls;
    for (auto& row : rows) {
        controls.push_back(
            &CreateValueControl(form, kind, MakeLabel(row.label), row.name, std::move(row.value)));
        controls.back()->SetHelp(TranslateText(row.help));
    }
    // Comes after the loop, since the common width can only be found once all five controls exist.
    ShareValueWidth(controls);
}

void YMIDIResetProcessorEditor::AddChannel(YLayout& form)
{
    auto& switcher = Add<YSwitcher>("Channel",
        std::make_unique<YValueList>(
            settings.channel.GetVariable(), kMIDIChannelNames, std::ssize(kMIDIChannelNames)));
    switcher.SetHelp(TranslateText(
        "<name>Channel</name> defines the MIDI channel of the notes that reset the oscillator."));
    AddControlWithLabel(form, MakeLabel("Channel"), switcher);
}

void YMIDIResetProcessorEditor::OnEnableChange()
{
    const YWindowLock lock(*this);
    // The setting is read once into isOn, so that the comparison and the assignment work with the
    // same value. If the state is unchanged nothing is redrawn, which makes it cheap for Actualise
    // to call this each time.
    if (const bool isOn = settings.enabled; isOn != contentEnabled) {
        contentEnabled = isOn;
        Invalidate();
    }
}
