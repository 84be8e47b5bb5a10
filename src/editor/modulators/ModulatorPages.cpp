/*
 * Builds the five pages of a modulator's editor: Normal, Follower, Envelope, Random and Pitch.
 * Each page function creates its page and then adds rows and panels to it in order. For a row, a
 * binder wraps the setting's own variable in a value with a range and a default, and the editor
 * makes a labelled control for it, so that a control works on the modulator's data directly. What
 * has to react to later changes, such as check boxes or controls that are disabled at times, is
 * registered with the editor while the page is built.
 */
#include "editor/modulators/ModulatorPages.h"

#include "adapter/YEffectAdapter.h"
#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "editor/modulators/YLFOEditor.h"
#include "editor/targets/HostAutomation.h"
#include "gui/generators/YADSREditor.h"
#include "gui/generators/YMIDIResetProcessorEditor.h"
#include "gui/generators/YSignalGeneratorEditor.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YSelector.h"
#include "gui/widgets/YStatic.h"
#include "gui/widgets/YSwitcher.h"
#include "gui/widgets/YTracker.h"
#include "values/UnitValues.h"
#include "values/YValueEnum.h"
#include "values/YValueList.h"
#include "values/YValueScalePower.h"

namespace {

constexpr int32_t kPanelGap = 12;
// How much further in the contents of a panel start than those of the page. AlignSliders makes up
// for it.
constexpr int32_t kPanelIndent = 3;
constexpr int32_t kLabelWidth = 92;

// ---- Values. Unless a page says otherwise, they have the range and the default of their setting.

using Setting = YParameterDescriptor;
using Binder = YValueHolder (*)(Setting& setting);

// For float settings only, since it reads asFloat. The value gets the setting's variable, not its
// present number. It is returned with its full type, so that a binder can still set a format or
// increments before it becomes a YValueHolder.
template <typename Value> std::unique_ptr<Value> Bind(Setting& setting)
{
    Setting::Float& number = setting.asFloat;
    auto value = std::make_unique<Value>(number.value.GetVariable(), number.min, number.max);
    value->SetDefault(number.defaultValue);
    return value;
}

// Bind itself can't stand in a Row: it returns a pointer to the exact type, and a function pointer
// of type Binder needs YValueHolder as the return type.
template <typename Value> YValueHolder BindAs(Setting& setting) { return Bind<Value>(setting); }

constexpr Binder BindPercents = BindAs<YValuePercents>;
constexpr Binder BindDegrees = BindAs<YValueDegreesFrom01>;
constexpr Binder BindFrequencyLog = BindAs<YValueFrequencyLog>;

// For float settings that have a unit of their own, such as the follower's levels and the cents of
// the pitch shift.
YValueHolder BindNumber(Setting& setting)
{
    auto value = Bind<YValueNumber<double>>(setting);
    value->SetFormat(setting.units);
    return value;
}

// The counterpart of BindNumber for settings that keep an integer. Row accepts any binder with any
// setting, so whoever writes a row has to choose the one that reads the right member, asInteger or
// asFloat.
YValueHolder BindWholeNumber(Setting& setting)
{
    Setting::Integer& number = setting.asInteger;
    auto value = std::make_unique<YValueNumber<int32_t>>(number.value.GetVariable(), number.min, number.max);
    value->SetDefault(number.defaultValue);
    value->SetFormat(setting.units);
    return value;
}

YValueHolder BindRate(Setting& setting)
{
    auto value = Bind<YValueFrequency>(setting);
    value->SetIncrements(1, 10);
    return value;
}

// Ignores the range and the default of the setting: the time starts at 0, and the caller gives the
// rest. BindRMSLength, for one, gets 0 to 0.1 with the default 0.01. Increments and default have
// to be set before the value moves into its scale, as the local pointer is empty afterwards.
YValueHolder BindTimeUpTo(Setting& setting, double longest, double defaultTime)
{
    auto value = std::make_unique<YValueTimeMS>(setting.asFloat.value.GetVariable(), 0, longest);
    value->SetExactIncrements(0.001, 0.01);
    value->SetDefault(defaultTime);
    return std::make_unique<YValueScaleSqr>(std::move(value));
}

// Takes the maximum and the default from the setting, but not its minimum, which BindTimeUpTo
// replaces by 0.
YValueHolder BindTime(Setting& setting)
{
    return BindTimeUpTo(setting, setting.asFloat.max, setting.asFloat.defaultValue);
}

// Ten times as far as hosts can set the follower's.
YValueHolder BindRMSLength(Setting& setting) { return BindTimeUpTo(setting, 0.1, 0.01); }

// Returns the base type, so that one caller can wrap the value in a scale and another can hand it
// out as it is. Both kinds of threshold share these increments.
template <typename Value> std::unique_ptr<YValue> BindLevel(Setting& setting)
{
    auto value = Bind<Value>(setting);
    value->SetIncrements(0.0004, 0.1);
    return value;
}

// For the thresholds of follower and envelope. The pitch detector's has another value type and no
// square scale, so the two binders can't be exchanged.
YValueHolder BindThreshold(Setting& setting)
{
    return std::make_unique<YValueScaleSqr>(BindLevel<YValuePower>(setting));
}

YValueHolder BindPitchThreshold(Setting& setting) { return BindLevel<YValueVolume>(setting); }

// BindNumber with a scale of the fourth power around it. The unit is set on the inner value,
// before it moves into the scale.
YValueHolder BindQ(Setting& setting)
{
    auto value = Bind<YValueNumber<double>>(setting);
    value->SetFormat(setting.units);
    return std::make_unique<YValueScalePower<4>>(std::move(value));
}

// ---- What all pages are made of

struct Row {
    // Repeats from panel to panel: the pitch page has a "Speed" both in its detector and in its
    // auto-tuner.
    const char* name;
    const char* label;
    // A reference, because the binder takes the variable out of the setting itself. A copy would
    // leave the control working on a temporary.
    Setting& setting;
    Binder bind;
    const char* help;
};

// Returns the controls in the order of the rows, for callers that go on to add handlers or to
// disable them together. The others ignore the result. The rows themselves are needed only during
// the call.
std::vector<YControl*> AddRows(YLFOEditor& editor, YLayout& form, std::initializer_list<Row> rows)
{
    std::vector<YControl*> controls;
    for (const Row& row : rows) {
        // The setting goes in twice: bound, as the value that the control changes, and plain, for
        // the editor.
        controls.push_back(
            &editor.AddValueControl(form, row.name, row.label, row.bind(row.setting), row.help, row.setting));
    }
    return controls;
}

// For so many values side by side; sliders stand one below the other.
YLayoutGrid& StartGrid(const YLFOEditor& editor, YControl& panel, int32_t valuesInRow)
{
    // A value takes two columns, one for its label and one for its control. Three values in a row
    // thus need 2 * 3 = 6 columns, while sliders get 2 whatever was asked for.
    return panel.AddLayout<YLayoutGrid>(editor.kind == YEditorMode::Sliders ? 2 : 2 * valuesInRow);
}

// Translates the help, but passes the title on as it is. The rows' texts go to the editor
// untranslated too, whereas SetHelp is given translated text throughout.
YControl& AddPage(YLFOEditor& editor, const char* title, const char* help)
{
    YControl& page = editor.AddPage(title);
    page.SetHelp(TranslateText(help));
    return page;
}

// Takes up space without a control. It has to come before the layout of whatever is to stand below
// the gap.
void AddGap(YControl& page) { page.AddLayout<YLayoutOccupyBorder>(0, kPanelGap, 0, 0); }

// Brings its own gap and its own layout, so panels stand in the order of these calls. Caption and
// help are expected untranslated.
YPanel& AddPanel(YControl& page, const char* name, const YString& caption, const YString& help)
{
    AddGap(page);
    YPanel& panel = page.AddLayout<YLayoutTop>().Add<YPanel>(name);
    panel.SetCaption(TranslateText(caption), YCaptionType::Small);
    panel.SetHelp(TranslateText(help));
    return panel;
}

// For controls that the editor's AddValueControl doesn't make, such as switchers and selectors.
// The control becomes a child of the form's owner, and the form only arranges it beside its label.
// Without Follow, it would not be among the controls that the editor keeps up to date.
template <typename Control, typename... Arguments>
Control& AddLabelled(
    YLFOEditor& editor, YLayout& form, const char* name, const YString& label, Arguments&&... arguments)
{
    Control& control = form.owner.Add<Control>(name, std::forward<Arguments>(arguments)...);
    AddControlWithLabel(form, MakeLabel(label), control);
    editor.Follow(control);
    return control;
}

// Leaves the help and any reaction to a change to the caller, since follower and envelope differ
// in both.
template <typename Mode>
YControl& AddModeSwitcher(YLFOEditor& editor, YLayout& form, YSharedValue<Mode>& mode)
{
    return AddLabelled<YSwitcher>(
        editor, form, "Mode", "Mode", std::make_unique<YValueEnum<Mode>>(mode.GetVariable()));
}

YControl& AddCheckBox(
    YLFOEditor& editor, YLayout& layout, const char* name, const char* label, YSharedValue<bool>& state)
{
    YCheckBox& box = layout.Add<YCheckBox>(name, TranslateText(label), state.GetVariable());
    box.layoutRatio.x = 0;
    // The box works on the variable itself, so a change from elsewhere needs no more than a
    // repaint. The lambda remembers the state last seen: when it goes from false to true, exchange
    // returns false, which differs, and the box is repainted; on the next run it returns true and
    // nothing happens. Box and state are held by reference and must outlive this follower.
    editor.Follow([&box, &state, shown = static_cast<bool>(state)]() mutable {
        if (const bool on = state; std::exchange(shown, on) != on) {
            box.Repaint();
        }
    });
    return box;
}

// The condition is asked anew on each run of the follower, once for all the controls. List and
// condition are moved into the lambda, which lives on after this call; whatever the condition
// refers to has to live as long.
void EnableWhile(YLFOEditor& editor, std::vector<YControl*> controls, std::function<bool()> condition)
{
    editor.Follow([controls = std::move(controls), condition = std::move(condition)] {
        const bool holds = condition();
        for (YControl* const control : controls) {
            control->SetEnabled(holds);
        }
    });
}

// Sliders start at one line, on a page and in all its panels.
void AlignSliders(const YLFOEditor& editor, YControl& page)
{
    // Finds the labels through the controls they are linked to. Children without a link, such as
    // buttons, are left alone.
    const auto widenLabels = [](YControl& form, int32_t width) {
        for (YControl* const control : form.children) {
            if (control->linkedControl) {
                control->linkedControl->minClientSize.x = width;
            }
        }
    };
    if (editor.kind == YEditorMode::Sliders) {
        // Labels on the page itself get 92 + 3 = 95. Those in a panel start 3 further in and get
        // 92, so the sliders behind both begin at 95.
        widenLabels(page, kLabelWidth + kPanelIndent);
        // Goes just one level down and sees only what exists by now, which is why the pages call
        // AlignSliders at their very end.
        for (YControl* const panel : page.children) {
            widenLabels(*panel, kLabelWidth);
        }
    }
}

// Three pages offer this box, and all three work on the same switch. The follower in AddCheckBox
// repaints the other two when one is clicked.
void AddSideChainOption(YLFOEditor& editor, YControl& page)
{
    // With a single input group there is no side-chain to listen to, so the page gets no box. This
    // is decided once, when the page is built.
    if (editor.modulator.owner->GetInputGroupCount() < 2) {
        return;
    }
    AddCheckBox(editor, page.AddLayout<YLayoutTop>(), "SideChain", "Use side-chain",
        editor.modulator.sideChain.asSwitch.value)
        .SetHelp(TranslateText("<name>Use side-chain</name> makes the follower, envelope and pitch modes "
                               "listen to the side-chain instead of the regular input."));
}

// The help text calls the source by its name.
void AddProjectionPanel(YLFOEditor& editor, YControl& page, YLFOShaping& shaping, const YString& source)
{
    YPanel& panel = AddPanel(page, "Project", "Project onto the LFO shape",
        "<name>Project onto the LFO shape panel</name> takes the value generated by the " + source
            + " as a position on the oscillator's shape, and uses the value that the shape has there.");
    editor.AddPanelSwitch(panel, shaping.project,
        "<name><img icon=enable> button</name> enables the projection onto the shape of the oscillator.");
    // With the defaults that the help names, the lowest value lies at 270 degrees and the highest
    // at 270 + 180 = 450, which is 90 again: on a sine, its minimum and its maximum. The middle
    // value falls on 360, thus 0 degrees, where a sine crosses zero.
    YLayout& grid = StartGrid(editor, panel, 2);
    AddRows(editor, grid,
        {{"Phase", "Phase", shaping.phaseShift, BindDegrees,
            "<name>Phase</name> defines where on the shape the lowest value lies. The default is 270 "
            "degrees, where common shapes such as a sine or triangle have their minimum. From there they "
            "grow up to 90 degrees."}});
    editor.AddValueControl(grid, "Interval", "Interval", BindDegrees(shaping.intervalSize),
        "<name>Interval</name> defines how far the highest value lies from the <control>Phase</control>. The "
        "default is 180 degrees, since a sine grows from its minimum to its maximum in half a period.",
        shaping.intervalSize);
}

// ---- Normal

void AddShapeEditor(YLFOEditor& editor, YControl& page)
{
    auto& shape = page.AddLayout<YLayoutTop>().Add<YSignalGeneratorEditor>(
        "SignalGenerator", editor.modulator.signal, editor.kind);
    shape.SetCaption(TranslateText("Modulator shape"));
    shape.SetHelp(TranslateText("<name>Signal generator</name> defines the shape of the oscillator."));
    editor.Connect(shape);
}

// The selection is tied straight to the number of the group, so the position of an item is its
// meaning: "Disabled" has to stay first, as 0, and group 1 has to follow as item 1.
YControl& AddSyncGroupSelector(YLFOEditor& editor, YLayout& form)
{
    auto& selector = AddLabelled<YSelector>(editor, form, "PhaseSyncGroup", "Sync group");
    selector.AddItem(TranslateText("Disabled"));
    for (int32_t group = 1; group <= YPhaseSyncGroups::kCount; ++group) {
        selector.AddItem(IntegerToString(group));
    }
    selector.SetSelectedSource(editor.modulator.phaseSyncGroup.GetVariable());
    selector.alwaysTinted = true;
    selector.SetHelp(
        TranslateText("<name>Sync group</name> keeps all modulators of the same group in phase. The first of "
                      "them leads the others. It is available only when the synchronization to the host is "
                      "off, which keeps them together by itself."));
    return selector;
}

void AddFrequencyPanel(YLFOEditor& editor, YControl& page)
{
    YLFO& modulator = editor.modulator;
    YPanel& panel = AddPanel(page, "Frequency", "Frequency",
        "<name>Frequency panel</name> controls the frequency of the oscillator. It is available only when "
        "the synchronization to the host is off.");
    // Replaces the small caption that AddPanel gives to every panel.
    panel.SetCaptionType(YCaptionType::Normal);
    // Three columns for sliders too, unlike StartGrid: label, frequency and check box share the
    // first line.
    auto& grid = panel.AddLayout<YLayoutGrid>(3);

    YControl& frequency =
        editor.AddValueControl(grid, "Frequency", "Frequency", BindRate(modulator.frequency),
            "<name>Frequency</name> defines the speed of the modulation.", modulator.frequency);
    frequency.minClientSize.x = 250;
    YControl& highSpeed = AddCheckBox(editor, grid, "High-speed", "High-speed", modulator.hiSpeed);
    highSpeed.SetHelp(TranslateText("<name>High-speed</name> checkbox makes the modulator 10 times faster."));
    YControl& group = AddSyncGroupSelector(editor, grid);
    // The second line has just a label and the selector, which therefore takes the two columns
    // that are left.
    grid.SetHorizontalSpan(group, 2);

    // Modulator is itself a reference, so the lambda refers to the modulator and not to a local
    // variable of this function. That keeps the condition valid after the function has returned.
    EnableWhile(editor, {&frequency, &highSpeed, &group}, [&modulator] { return !modulator.sync.enabled; });
}

// The modulator computes the note length itself, for each block.
void AddSyncPanel(YLFOEditor& editor, YControl& page)
{
    YAudioPluginHostSync& sync = editor.modulator.sync;
    YPanel& panel = AddPanel(page, "Sync", sync.enableSwitch.displayName, sync.enableSwitch.help);
    editor.AddPanelSwitch(panel, sync.enabled, "");
    auto& grid = panel.AddLayout<YLayoutGrid>(2);

    // Gives a control the help of its setting, ties it to the host's automation, and reports its
    // changes to sync.OnChange. There they meet the handler added at the end of this function,
    // which refreshes the editor.
    const auto tie = [&](YControl& control, const Setting& setting) {
        control.SetHelp(TranslateText(setting.help));
        control.OnChange.PassOnTo(sync.OnChange);
        TieControlToAutomation(control, setting);
    };
    // Label, choices and their count all come from the setting, so a new choice there appears here
    // by itself.
    const auto addSwitcher = [&](const char* name, Setting& setting) {
        Setting::Enumeration& choice = setting.asEnum;
        tie(AddLabelled<YSwitcher>(editor, grid, name, setting.displayName,
                std::make_unique<YValueList>(choice.value.GetVariable(), choice.names, choice.count)),
            setting);
    };
    addSwitcher("synclength", sync.length);
    addSwitcher("synctype", sync.type);
    // A tracker whatever the kind of the editor, as the control is made here and not by
    // AddValueControl.
    tie(AddLabelled<YTracker>(editor, grid, "syncphase", sync.phase.displayName, BindDegrees(sync.phase)),
        sync.phase);
    sync.OnChange.AddHandler<&YLFOEditor::Actualise>(&editor);
}

void AddOscillatorPage(YLFOEditor& editor)
{
    YControl& page = AddPage(editor, "Normal",
        "<name>Normal mode</name> makes the modulator work as a traditional low-frequency oscillator (LFO).");
    AddShapeEditor(editor, page);
    AddFrequencyPanel(editor, page);
    AddSyncPanel(editor, page);
    // The editor for the reset is no panel from AddPanel, so it needs a gap of its own.
    AddGap(page);
    YControl& reset = page.Add<YMIDIResetProcessorEditor>(editor.modulator, editor.kind);
    page.AddLayout<YLayoutTop>().PlaceControl(reset);
    editor.Follow(reset);
    AlignSliders(editor, page);
}

// ---- Follower

void AddFollowerTimes(YLFOEditor& editor, YLayout& form, YLFOFollower& follower)
{
    const std::vector<YControl*> times = AddRows(editor, form,
        {
            {"Attack", "Attack", follower.attack, BindTime,
                "<name>Attack</name> defines how quickly the followed level can rise."},
            {"Release", "Release", follower.release, BindTime,
                "<name>Release</name> defines how quickly the followed level can fall."},
            {"Hold", "Hold", follower.hold, BindTime,
                "<name>Hold</name> defines how long the maximum level is held after the actual level has "
                "fallen."},
            {"RMSLength", "RMS length", follower.rmsLength, BindRMSLength,
                "<name>RMS length</name> defines the length of the window that smooths the input. In most "
                "cases the input waveform contains lots of separate peaks and short transients. RMS smooths "
                "them out."},
        });
    // All four times report their changes, the RMS length included. The levels that join the same
    // grid later don't, which is why the times have a function to themselves.
    for (YControl* const time : times) {
        time->OnChange.AddHandler<&YLFOEditor::OnFollowerTimeChange>(&editor);
    }
}

void AddAdvancedPanel(YLFOEditor& editor, YControl& page, YLFOFollower& follower)
{
    YPanel& panel = AddPanel(page, "Advanced", "Advanced",
        "<name>Advanced panel</name> contains more features of the level follower.");
    // The first line holds the label and the switcher of the mode. In the second, the check box
    // stands where a label would, beside the threshold it belongs to.
    auto& grid = panel.AddLayout<YLayoutGrid>(2);
    AddModeSwitcher(editor, grid, follower.mode)
        .SetHelp(TranslateText(
            "<name>Mode</name> controls the way the audio level is treated. <value>Linear</value> mode uses "
            "the level directly, which often results in very low values. <value>Squared</value> mode is a "
            "compromise between linear and logarithmic modes. <value>Logarithmic</value> mode is usually the "
            "most natural one, as it is close to human hearing.<p><value>Direct</value> mode doesn't follow "
            "the level. It takes the audio itself without any attack or release, and uses the average value, "
            "(min + max)/2, of each audio block. This is mostly useful for control signals.<p><example>For "
            "example, let the audio level be -40 dB, with the default range from -50 dB to 0 dB. Then linear "
            "mode makes 1% of it, squared mode 8%, and logarithmic mode 20%, because -40 dB lies at 20% of "
            "the way from -50 dB to 0 dB.</example>"));
    AddCheckBox(editor, grid, "Maximize", "Maximize", follower.maximize);

    YControl& threshold = grid.Add<YTracker>("Threshold", BindThreshold(follower.threshold));
    threshold.SetHelp(
        TranslateText("<name>Maximize</name> treats each input sample as 1 when it is above the threshold, "
                      "and else as 0. This gives very fast and sharp transitions."));
    // The threshold was added to the grid directly, without AddLabelled or AddRows, so it has to
    // be registered by hand.
    editor.Follow(threshold);
}

void AddBandPassPanel(YLFOEditor& editor, YControl& page, YLFOFollower& follower)
{
    YPanel& panel = AddPanel(page, "BandPass", "Bandpass",
        "<name>Bandpass panel</name> contains parameters of the follower band-pass. It makes the follower "
        "detect the level of just a part of the spectrum. For example, from 20 Hz to 100 Hz the modulator "
        "reacts mainly to the bass drum.");
    // All three values fit on one line, unless they are sliders. Q has a binder of its own for its
    // steeper scale.
    AddRows(editor, StartGrid(editor, panel, 3),
        {
            {"Minimum", "Minimum", follower.bandPassMin, BindFrequencyLog,
                "<name>Minimum</name> defines the high-pass filter cutoff frequency. The bandpass is "
                "disabled if both frequencies are set to their limits, thus from 20Hz to 20kHz."},
            {"Maximum", "Maximum", follower.bandPassMax, BindFrequencyLog,
                "<name>Maximum</name> defines the low-pass filter cutoff frequency. The bandpass is disabled "
                "if both frequencies are set to their limits, thus from 20Hz to 20kHz."},
            {"Q", "Q", follower.bandPassQ, BindQ,
                "<name>Q</name> defines the bandwidth for the high-pass and low-pass filters."},
        });
}

void AddFollowerPage(YLFOEditor& editor)
{
    YLFOFollower& follower = editor.modulator.follower;
    YControl& page =
        AddPage(editor, "Follower", "<name>Follower mode</name> makes the modulator follow the input level.");
    YLayoutGrid& grid = StartGrid(editor, page, 2);
    AddFollowerTimes(editor, grid, follower);
    AddRows(editor, grid,
        {
            {"LevelMin", "Level min", follower.levelMin, BindNumber,
                "<name>Level min</name> defines the minimum input level transformed into 0%. For example "
                "when you set the range to -50dB..-20dB, then input level of -50dB or lower results in value "
                "0% and input level at -20dB or above results in 100%."},
            {"LevelMax", "Level max", follower.levelMax, BindNumber,
                "<name>Level max</name> defines the maximum input level transformed into 100%. For example "
                "when you set the range to -50dB..-20dB, then input level of -50dB or lower results in value "
                "0% and input level at -20dB or above results in 100%."},
        });

    YButton& advanced = grid.Add<YButton>("Advanced", TranslateText("Advanced detector settings"));
    advanced.OnClick.AddHandler<&YLFOEditor::OnAdvancedDetectorSettingsClick>(&editor);
    // The button fills two columns, as much as a label and its control. In the grid of four
    // columns it shares its line with the LFO modulation added next; with sliders there are only
    // two columns, and it has the line to itself.
    grid.SetHorizontalSpan(advanced, 2);

    AddRows(editor, grid,
        {{"LFOAmount", "LFO modulation", follower.shaping.lfoModulation, BindPercents,
            "<name>LFO modulation</name> mixes the oscillator in. With 0% the modulator uses only the "
            "follower, with 100% it does the same as in <value>Normal</value> mode, where you set the "
            "oscillator."}});
    AddSideChainOption(editor, page);
    AddAdvancedPanel(editor, page, follower);
    AddProjectionPanel(editor, page, follower.shaping, "follower");
    AddBandPassPanel(editor, page, follower);
    AlignSliders(editor, page);
}

// ---- Envelope

void AddEnvelopePage(YLFOEditor& editor)
{
    YLFOEnvelope& envelope = editor.modulator.envelope;
    YControl& page = AddPage(editor, "Envelope",
        "<name>Envelope mode</name> makes the modulator generate envelopes, started by MIDI notes or by the "
        "level of the input.");
    auto& modeRow = page.AddLayout<YLayoutGrid>(2);
    YControl& mode = AddModeSwitcher(editor, modeRow, envelope.mode);
    mode.SetHelp(TranslateText("<name>Mode</name> defines what starts the envelope. In <value>MIDI</value> "
                               "mode it is a note, in <value>Audio</value> mode the level of the input."));
    // Refreshes the editor at once, so that the detector's rows below are enabled or disabled as
    // soon as the mode changes.
    mode.OnChange.AddHandler<&YLFOEditor::Actualise>(&editor);
    // Sliders go on in the grid of the mode, which has the two columns they need. Otherwise the
    // values get a second grid of 2 * 2 = 4 columns, and the mode keeps a line of its own.
    YLayout& grid = editor.kind == YEditorMode::Sliders ? modeRow : StartGrid(editor, page, 2);
    const std::vector<YControl*> detector = AddRows(editor, grid,
        {
            {"Threshold On", "Threshold On", envelope.thresholdOn, BindThreshold,
                "<name>Threshold On</name> defines the input level that starts the envelope, like a note "
                "that begins."},
            {"Threshold Off", "Threshold Off", envelope.thresholdOff, BindThreshold,
                "<name>Threshold Off</name> defines the input level below which the release of the envelope "
                "starts, like a note that ends."},
            {"RMSLength", "RMS length", envelope.rmsLength, BindRMSLength,
                "<name>RMS length</name> defines the length of the window that smooths the input. In most "
                "cases the input waveform contains lots of separate peaks and short transients. Each of them "
                "would start the envelope. RMS smooths them out. A longer window delays the start, a shorter "
                "one may start the envelope too often."},
        });
    // Only the two thresholds and the RMS length depend on the mode. The LFO modulation is added
    // separately below, and so stays enabled in MIDI mode as well.
    EnableWhile(editor, detector, [&envelope] { return envelope.mode == YLFOEnvelopeMode::Audio; });
    AddRows(editor, grid,
        {{"LFOAmount", "LFO modulation", envelope.shaping.lfoModulation, BindPercents,
            "<name>LFO modulation</name> mixes the oscillator in. With 0% the modulator uses only the "
            "envelope, with 100% it does the same as in <value>Normal</value> mode, where you set the "
            "oscillator."}});
    AddSideChainOption(editor, page);
    AddProjectionPanel(editor, page, envelope.shaping, "envelope");

    AddGap(page);
    auto& shape = page.Add<YADSREditor>("Envelope.ADSR", envelope.adsr, editor.kind);
    shape.SetCaption(TranslateText("Shape"), YCaptionType::Small);
    // The shape is the page's client control and is not placed in a layout, unlike the shape
    // editor of the oscillator.
    page.SetClientControl(&shape);
    editor.Connect(shape);
    AlignSliders(editor, page);
}

// ---- Random

void AddRandomPage(YLFOEditor& editor)
{
    YLFORandomizer& randomizer = editor.modulator.randomizer;
    YControl& page =
        AddPage(editor, "Random", "<name>Random mode</name> makes the modulator generate random values.");
    // One value in a row makes two columns for either kind of editor, so this page is arranged the
    // same way in both.
    AddRows(editor, StartGrid(editor, page, 1),
        {
            {"Speed", "Speed", randomizer.speed, BindPercents,
                "<name>Speed</name> defines the speed of the random changes. With 0% they follow the beats "
                "of your song, and each 100% more doubles the speed."},
            {"Smoothness", "Smoothness", randomizer.smoothness, BindPercents,
                "<name>Smoothness</name> defines how smoothly the values change."},
            {"LFOAmount", "LFO modulation", randomizer.shaping.lfoModulation, BindPercents,
                "<name>LFO modulation</name> mixes the oscillator in. With 0% the modulator uses only the "
                "random values, with 100% it does the same as in <value>Normal</value> mode, where you set "
                "the oscillator."},
        });
    AddProjectionPanel(editor, page, randomizer.shaping, "randomizer");
    AlignSliders(editor, page);
}

// ---- Pitch

void AddDetectorPanel(YLFOEditor& editor, YControl& page, YLFOPitch& pitch)
{
    YPanel& panel = AddPanel(page, "Detector", "Detector",
        "<name>Detector panel</name> contains parameters of the pitch detection, which make it work well "
        "with your audio material.");
    // The stabilization uses the plain time value and not BindTime: it keeps the minimum of its
    // setting and has no square scale. The two frequencies here limit what is recognized; the pair
    // on the page itself sets the range of the result.
    AddRows(editor, StartGrid(editor, panel, 2),
        {
            {"MinFrequencyRec", "Min frequency", pitch.minFrequencyRec, BindFrequencyLog,
                "<name>Min frequency</name> defines the minimum recognizable frequency. Any frequency below "
                "this value is ignored. For example, female vocals rarely go below 100 Hz, so with this "
                "limit the detector won't pick up hum or noises."},
            {"MaxFrequencyRec", "Max frequency", pitch.maxFrequencyRec, BindFrequencyLog,
                "<name>Max frequency</name> defines the maximum recognizable frequency. Any frequency above "
                "this value is ignored, so leave it above the highest note that is sung or played."},
            {"Stabilization", "Stabilization", pitch.stabilization, BindAs<YValueTimeMS>,
                "<name>Stabilization</name> defines how long the pitch must stay before a bigger change "
                "counts. This is useful for voices, whose short noises would make the detector jump."},
            {"Speed", "Speed", pitch.speed, BindPercents,
                "<name>Speed</name> defines how quickly the pitch can change. Lower values suit parameters "
                "that do not handle abrupt changes well."},
            {"Accuracy", "Accuracy", pitch.accuracy, BindPercents,
                "<name>Accuracy</name> defines how quickly and accurately the detector works. Higher values "
                "take more CPU."},
            {"Threshold", "Threshold", pitch.threshold, BindPitchThreshold,
                "<name>Threshold</name> defines the minimum input level for the pitch to change. It keeps "
                "out the beginnings and ends of notes, where the pitch fluctuates a lot, and the noise "
                "between them."},
        });
}

void AddShiftPanel(YLFOEditor& editor, YControl& page, YLFOPitch& pitch)
{
    YPanel& panel = AddPanel(page, "Shift", "Shift",
        "<name>Shift panel</name> shifts the detected pitch. All its parameters do the same in different "
        "units.");
    // Octaves and semitones are integer settings, cents a float one, hence the different binders.
    // As an example of the units, 1 octave, 7 semitones and 50 cents are 12 + 7 + 0.5 = 19.5
    // semitones.
    AddRows(editor, StartGrid(editor, panel, 3),
        {
            {"Octaves", "Octaves", pitch.shiftOctaves, BindWholeNumber,
                "<name>Octaves</name> shifts the detected pitch by octaves."},
            {"Semitones", "Semitones", pitch.shiftSemitones, BindWholeNumber,
                "<name>Semitones</name> shifts the detected pitch by semitones."},
            {"Cents", "Cents", pitch.shiftCents, BindNumber,
                "<name>Cents</name> shifts the detected pitch by cents of a semitone."},
        });
}

void AddAutoTunePanel(YLFOEditor& editor, YControl& page, YLFOPitch& pitch)
{
    YPanel& panel = AddPanel(page, "Auto-tune", "Auto-tune",
        "<name>Auto-tune panel</name> moves the detected pitch to the nearest note. The sound itself is not "
        "changed.");
    editor.AddPanelSwitch(panel, pitch.autoTuneEnable,
        "<name><img icon=enable> button</name> enables or disables the auto-tuner.");
    // This speed is the auto-tuner's own setting, apart from the detector's, though both rows have
    // the same name and label.
    AddRows(editor, StartGrid(editor, panel, 2),
        {
            {"Speed", "Speed", pitch.autoTuneSpeed, BindPercents,
                "<name>Speed</name> defines how quickly the pitch moves to a new note. Higher speed is in "
                "tune at once, but less natural."},
            {"Depth", "Depth", pitch.autoTuneDepth, BindPercents,
                "<name>Depth</name> defines how near to the note the pitch gets. With 100% it is exactly in "
                "tune."},
        });
}

// Differs from the follower, envelope and random pages in its data: the LFO modulation is a member
// of the pitch settings themselves, not of a shaping object, and there is no projection panel.
void AddPitchPage(YLFOEditor& editor)
{
    YLFOPitch& pitch = editor.modulator.pitch;
    YControl& page = AddPage(
        editor, "Pitch", "<name>Pitch mode</name> makes the modulator follow the pitch of the input.");
    AddRows(editor, StartGrid(editor, page, 2),
        {
            {"MinFrequency", "Min frequency", pitch.minFrequency, BindFrequencyLog,
                "<name>Min frequency</name> defines the frequency at which the modulated parameters have "
                "their minimum value."},
            {"MaxFrequency", "Max frequency", pitch.maxFrequency, BindFrequencyLog,
                "<name>Max frequency</name> defines the frequency at which the modulated parameters have "
                "their maximum value."},
            {"LFOAmount", "LFO modulation", pitch.lfoModulation, BindPercents,
                "<name>LFO modulation</name> mixes the oscillator in. With 0% the modulator uses only the "
                "detected pitch, with 100% it does the same as in <value>Normal</value> mode, where you set "
                "the oscillator."},
        });
    AddSideChainOption(editor, page);
    AddDetectorPanel(editor, page, pitch);
    AddShiftPanel(editor, page, pitch);
    AddAutoTunePanel(editor, page, pitch);
    AlignSliders(editor, page);
}

} // namespace

// Builds every page at once, whichever mode the modulator is in, so the followers of all five are
// registered from the start. The editor receives the pages in the order of these calls.
void AddModulatorPages(YLFOEditor& editor)
{
    AddOscillatorPage(editor);
    AddFollowerPage(editor);
    AddEnvelopePage(editor);
    AddRandomPage(editor);
    AddPitchPage(editor);
}
