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
constexpr int32_t kPanelIndent = 3;
constexpr int32_t kLabelWidth = 92;

// ---- Values. Unless a page says otherwise, they have the range and the default of their setting.

using Setting = YParameterDescriptor;
using Binder = YValueHolder (*)(Setting& setting);

template <typename Value> std::unique_ptr<Value> Bind(Setting& setting)
{
    Setting::Float& number = setting.asFloat;
    auto value = std::make_unique<Value>(number.value.GetVariable(), number.min, number.max);
    value->SetDefault(number.defaultValue);
    return value;
}

template <typename Value> YValueHolder BindAs(Setting& setting) { return Bind<Value>(setting); }

constexpr Binder BindPercents = BindAs<YValuePercents>;
constexpr Binder BindDegrees = BindAs<YValueDegreesFrom01>;
constexpr Binder BindFrequencyLog = BindAs<YValueFrequencyLog>;

YValueHolder BindNumber(Setting& setting)
{
    auto value = Bind<YValueNumber<double>>(setting);
    value->SetFormat(setting.units);
    return value;
}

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

YValueHolder BindTimeUpTo(Setting& setting, double longest, double defaultTime)
{
    auto value = std::make_unique<YValueTimeMS>(setting.asFloat.value.GetVariable(), 0, longest);
    value->SetExactIncrements(0.001, 0.01);
    value->SetDefault(defaultTime);
    return std::make_unique<YValueScaleSqr>(std::move(value));
}

YValueHolder BindTime(Setting& setting)
{
    return BindTimeUpTo(setting, setting.asFloat.max, setting.asFloat.defaultValue);
}

// Ten times as far as hosts can set the follower's.
YValueHolder BindRMSLength(Setting& setting) { return BindTimeUpTo(setting, 0.1, 0.01); }

template <typename Value> std::unique_ptr<YValue> BindLevel(Setting& setting)
{
    auto value = Bind<Value>(setting);
    value->SetIncrements(0.0004, 0.1);
    return value;
}

YValueHolder BindThreshold(Setting& setting)
{
    return std::make_unique<YValueScaleSqr>(BindLevel<YValuePower>(setting));
}

YValueHolder BindPitchThreshold(Setting& setting) { return BindLevel<YValueVolume>(setting); }

YValueHolder BindQ(Setting& setting)
{
    auto value = Bind<YValueNumber<double>>(setting);
    value->SetFormat(setting.units);
    return std::make_unique<YValueScalePower<4>>(std::move(value));
}

// ---- What all pages are made of

struct Row {
    const char* name;
    const char* label;
    Setting& setting;
    Binder bind;
    const char* help;
};

std::vector<YControl*> AddRows(YLFOEditor& editor, YControl& form, std::initializer_list<Row> rows)
{
    std::vector<YControl*> controls;
    for (const Row& row : rows) {
        controls.push_back(
            &editor.AddValueControl(form, row.name, row.label, row.bind(row.setting), row.help, row.setting));
    }
    return controls;
}

// For so many values side by side; sliders stand one below the other.
YLayoutGrid& StartGrid(const YLFOEditor& editor, YControl& form, int32_t valuesInRow)
{
    return form.AddLayout<YLayoutGrid>(editor.kind == YEditorMode::Sliders ? 2 : 2 * valuesInRow);
}

YControl& AddPage(YLFOEditor& editor, const char* title, const char* help)
{
    YControl& page = editor.AddPage(title);
    page.SetHelp(TranslateText(help));
    return page;
}

void AddGap(YControl& page) { page.AddLayout<YLayoutOccupyBorder>(0, kPanelGap, 0, 0); }

YPanel& AddPanel(YControl& page, const char* name, const YString& caption, const YString& help)
{
    AddGap(page);
    YPanel& panel = page.AddLayout<YLayoutTop>().Add<YPanel>(name);
    panel.SetCaption(TranslateText(caption), YCaptionType::Small);
    panel.SetHelp(TranslateText(help));
    return panel;
}

template <typename Control, typename... Arguments>
Control& AddLabelled(
    YLFOEditor& editor, YControl& form, const char* name, const YString& label, Arguments&&... arguments)
{
    Control& control = form.Add<Control>(name, std::forward<Arguments>(arguments)...);
    AddControlWithLabel(form, MakeLabel(label), control);
    editor.Follow(control);
    return control;
}

template <typename Mode>
YControl& AddModeSwitcher(YLFOEditor& editor, YControl& form, YSharedValue<Mode>& mode)
{
    return AddLabelled<YSwitcher>(
        editor, form, "Mode", "Mode", std::make_unique<YValueEnum<Mode>>(mode.GetVariable()));
}

YControl& AddCheckBox(
    YLFOEditor& editor, YLayout& layout, const char* name, const char* label, YSharedValue<bool>& state)
{
    YCheckBox& box = layout.Add<YCheckBox>(name, TranslateText(label), state.GetVariable());
    box.layoutRatio.x = 0;
    editor.Follow([&box, &state, shown = static_cast<bool>(state)]() mutable {
        if (const bool on = state; std::exchange(shown, on) != on) {
            box.Repaint();
        }
    });
    return box;
}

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
    const auto widenLabels = [](YControl& form, int32_t width) {
        for (YControl* const control : form.children) {
            if (control->linkedControl) {
                control->linkedControl->minClientSize.x = width;
            }
        }
    };
    if (editor.kind == YEditorMode::Sliders) {
        widenLabels(page, kLabelWidth + kPanelIndent);
        for (YControl* const panel : page.children) {
            widenLabels(*panel, kLabelWidth);
        }
    }
}

void AddSideChainOption(YLFOEditor& editor, YControl& page)
{
    if (editor.modulator.owner->GetInputGroupCount() < 2) {
        return;
    }
    AddCheckBox(editor, page.AddLayout<YLayoutTop>(), "SideChain", "Use side-chain",
        editor.modulator.sideChain.asSwitch.value)
        .SetHelp(TranslateText("<name>Use side-chain</name> makes the any detection in follower or envelope "
                               "modes use side-chain instead of regular input."));
}

// The help texts call the source by the first word, and differ in the second.
void AddProjectionPanel(YLFOEditor& editor, YControl& page, YLFOShaping& shaping, const YString& source,
    const YString& preposition)
{
    YPanel& panel = AddPanel(page, "Project", "Project onto the LFO shape",
        "<name>Project onto the LFO shape panel</name> contains parameters of projection onto the LFO "
        "oscillator shape, which takes the value generated by the "
            + source
            + " and puts it onto the oscillator shape. This features is useful for several creative "
              "effects.");
    editor.AddPanelSwitch(panel, shaping.project,
        "<name><img icon=enable> button</name> enables or disables the projection onto the LFO oscillator "
        "shape.");
    StartGrid(editor, panel, 2);
    AddRows(editor, panel,
        {{"Phase", "Phase", shaping.phaseShift, BindDegrees,
            "<name>Phase</name> defines offset of zero on the signal curve. By default it is 75%, because "
            "when you look at common oscillator shapes, such as a sine or triangle, at position 75% its "
            "value is minimal. Then when you look at the right side, the value is growing up to the 25%, "
            "where it becomes maximum."}});
    editor.AddValueControl(panel, "Interval", "Interval", BindDegrees(shaping.intervalSize),
        "<name>Interval</name> defines size of the interval from the oscillator shape in addition to "
        "<control>Phase</control>. As a result, phase defines where you start on the shape and interval "
        "specifies size of the window on the shape. Default value is 50% as for example sine grows from "
        "minimum to maximum "
            + preposition + " 50% of the period.",
        shaping.intervalSize);
}

// ---- Normal

void AddShapeEditor(YLFOEditor& editor, YControl& page)
{
    auto& shape = page.AddLayout<YLayoutTop>().Add<YSignalGeneratorEditor>(
        "SignalGenerator", editor.modulator.signal, editor.kind);
    shape.SetCaption(TranslateText("Modulator shape"));
    shape.SetHelp(TranslateText("<name>Signal generator</name> defines modulation LFO shape."));
    editor.Connect(shape);
}

YControl& AddSyncGroupSelector(YLFOEditor& editor, YControl& form)
{
    auto& selector = AddLabelled<YSelector>(editor, form, "PhaseSyncGroup", "Sync group");
    selector.AddItem(TranslateText("Disabled"));
    for (int32_t group = 1; group <= YPhaseSyncGroups::kCount; ++group) {
        selector.AddItem(IntegerToString(group));
    }
    selector.SetSelectedSource(editor.modulator.phaseSyncGroup.GetVariable());
    selector.alwaysTinted = true;
    selector.SetHelp(TranslateText(
        "<name>Sync group</name> lets you synchronize the modulators between each other and potentially with "
        "other parts of the plugin. It can be controlled only when to-host synchronization is disabled, "
        "because in that case it doesn't make sense to use it. By using the same group for all modulators "
        "you ensure they will always be in-sync despite no other synchronization is used. This can be "
        "useful, for example, when you want to modulate different parameters with different shapes or using "
        "some more advanced method, such as using a follower. When the synchronization is enabled, it works "
        "on the 'first is the leader' basis, hence the first modulator controls the rest of them."));
    return selector;
}

void AddFrequencyPanel(YLFOEditor& editor, YControl& page)
{
    YLFO& modulator = editor.modulator;
    YPanel& panel = AddPanel(page, "Frequency", "Frequency",
        "<name>Frequency panel</name> controls the LFO frequency and is available only when the to-host "
        "synchronization is off.");
    panel.SetCaptionType(YCaptionType::Normal);
    auto& grid = panel.AddLayout<YLayoutGrid>(3);

    YControl& frequency =
        editor.AddValueControl(panel, "Frequency", "Frequency", BindRate(modulator.frequency),
            "<name>Frequency</name> defines modulation speed.", modulator.frequency);
    frequency.minClientSize.x = 250;
    YControl& highSpeed = AddCheckBox(editor, grid, "High-speed", "High-speed", modulator.hiSpeed);
    highSpeed.SetHelp(TranslateText("<name>High-speed</name> checkbox makes the modulator 10x faster."));
    YControl& group = AddSyncGroupSelector(editor, panel);
    grid.SetHorizontalSpan(group, 2);

    EnableWhile(editor, {&frequency, &highSpeed, &group}, [&modulator] { return !modulator.sync.enabled; });
}

// The modulator computes the note length itself, for each block.
void AddSyncPanel(YLFOEditor& editor, YControl& page)
{
    YAudioPluginHostSync& sync = editor.modulator.sync;
    YPanel& panel = AddPanel(page, "Sync", sync.enableSwitch.displayName, sync.enableSwitch.help);
    editor.AddPanelSwitch(panel, sync.enabled, "");

    const auto tie = [&](YControl& control, const Setting& setting) {
        control.SetHelp(TranslateText(setting.help));
        control.OnChange.PassOnTo(sync.OnChange);
        TieControlToAutomation(control, setting);
    };
    const auto addSwitcher = [&](const char* name, Setting& setting) {
        Setting::Enumeration& choice = setting.asEnum;
        tie(AddLabelled<YSwitcher>(editor, panel, name, setting.displayName,
                std::make_unique<YValueList>(choice.value.GetVariable(), choice.names, choice.count)),
            setting);
    };
    addSwitcher("synclength", sync.length);
    addSwitcher("synctype", sync.type);
    tie(AddLabelled<YTracker>(editor, panel, "syncphase", sync.phase.displayName, BindDegrees(sync.phase)),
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
    AddGap(page);
    YControl& reset = page.Add<YMIDIResetProcessorEditor>(editor.modulator, editor.kind);
    page.AddLayout<YLayoutTop>().PlaceControl(reset);
    editor.Follow(reset);
    AlignSliders(editor, page);
}

// ---- Follower

void AddFollowerTimes(YLFOEditor& editor, YControl& page, YLFOFollower& follower)
{
    const std::vector<YControl*> times = AddRows(editor, page,
        {
            {"Attack", "Attack", follower.attack, BindTime,
                "<name>Attack</name> defines level follower attack time, thus how quickly the level can "
                "rise."},
            {"Release", "Release", follower.release, BindTime,
                "<name>Release</name> defines level follower release time, thus how quickly the level can "
                "fall."},
            {"Hold", "Hold", follower.hold, BindTime,
                "<name>Hold</name> defines level follower hold time, thus how long the maximum input level "
                "should be held. It is useful to stabilize the level and keep it high longer even after the "
                "actual level falls."},
            {"RMSLength", "RMS length", follower.rmsLength, BindRMSLength,
                "<name>RMS length</name> defines window length used for smoothing the input. In most cases "
                "the input waveform contains lots of separate peaks and short transients. RMS can be used to "
                "smoothen them out."},
        });
    for (YControl* const time : times) {
        time->OnChange.AddHandler<&YLFOEditor::OnFollowerTimeChange>(&editor);
    }
}

void AddAdvancedPanel(YLFOEditor& editor, YControl& page, YLFOFollower& follower)
{
    YPanel& panel = AddPanel(page, "Advanced", "Advanced",
        "<name>Advanced panel</name> contains some more advanced features of the level follower.");
    auto& grid = panel.AddLayout<YLayoutGrid>(2);
    AddModeSwitcher(editor, panel, follower.mode)
        .SetHelp(TranslateText(
            "<name>Mode</name> controls the way the audio level is treated. <value>Linear</value> mode takes "
            "the audio level and uses it directly. This often tends to result in very low values. "
            "<value>Squared</value> mode treats the squared levels. This is some kind of compromise between "
            "linear and logarithmic modes. <value>Logarithmic</value> mode is the most aggressive one and "
            "usually also the most natural as it emulates the human logarithmic audition system "
            "behaviour.<p><value>Direct</value> mode is quite different as it doesn't really follow the "
            "level but instead takes the audio directly without any attack/release processing. It always "
            "takes the average value, (min + max)/2, from each audio block. This is mostly useful for "
            "control signals.<p><example>For example, let's say your audio level is now -40dB. Then in "
            "linear mode it is treated as 1%, because the value of -40dB equals 0.01. In squared mode it "
            "becomes 10%. And finally in logarithmic mode it is 33%, because -40dB is in 33% from -60dB to "
            "0dB.</example>"));
    AddCheckBox(editor, grid, "Maximize", "Maximize", follower.maximize);

    YControl& threshold = grid.Add<YTracker>("Threshold", BindThreshold(follower.threshold));
    threshold.SetHelp(TranslateText(
        "<name>Maximize</name> enables threshold-based maximization. Normally the input signal is used to "
        "drive the level follower. In this mode however each input sample is treated as 0 or 1, depending on "
        "if it is above the threshold. As a result you can get very fast and sharp transitions."));
    editor.Follow(threshold);
}

void AddBandPassPanel(YLFOEditor& editor, YControl& page, YLFOFollower& follower)
{
    YPanel& panel = AddPanel(page, "BandPass", "Bandpass",
        "<name>Bandpass panel</name> contains parameters of the follower band-pass. Using this feature you "
        "can make the follower detect level of just part of the spectrum instead of the all frequencies. For "
        "example, when using band-pass from 20Hz to 100Hz the modulator will react mainly to bass-drum.");
    StartGrid(editor, panel, 3);
    AddRows(editor, panel,
        {
            {"Minimum", "Minimum", follower.bandPassMin, BindFrequencyLog,
                "<name>Minimum</name> defines the high-pass filter cutoff frequency. The bandpass is "
                "disabled if both frequencies are set to their limits, thus from 20Hz to 20kHz."},
            {"Maximum", "Maximum", follower.bandPassMax, BindFrequencyLog,
                "<name>Maximum</name> defines the low-pass filter cutoff frequency.The bandpass is disabled "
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
    AddFollowerTimes(editor, page, follower);
    AddRows(editor, page,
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
    grid.SetHorizontalSpan(advanced, 2);

    AddRows(editor, page,
        {{"LFOAmount", "LFO modulation", follower.shaping.lfoModulation, BindPercents,
            "<name>LFO modulation</name> defines the amount of LFO modulation in addition to the follower. "
            "With 0% the modulator uses only the follower, with 100% the modulator does the same job as "
            "being in <value>Normal</value> mode. Switch to normal mode temporarily to set LFO features."}});
    AddSideChainOption(editor, page);
    AddAdvancedPanel(editor, page, follower);
    AddProjectionPanel(editor, page, follower.shaping, "follower", "in");
    AddBandPassPanel(editor, page, follower);
    AlignSliders(editor, page);
}

// ---- Envelope

void AddEnvelopePage(YLFOEditor& editor)
{
    YLFOEnvelope& envelope = editor.modulator.envelope;
    YControl& page = AddPage(editor, "Envelope",
        "<name>Envelope mode</name> makes the modulator generate arbitrary envelopes from input MIDI or by "
        "analyzing audio input level.");
    AddModeSwitcher(editor, page, envelope.mode).OnChange.AddHandler<&YLFOEditor::Actualise>(&editor);
    if (editor.kind != YEditorMode::Sliders) {
        StartGrid(editor, page, 2);
    }
    const std::vector<YControl*> detector = AddRows(editor, page,
        {
            {"Threshold On", "Threshold On", envelope.thresholdOn, BindThreshold,
                "<name>Threshold On</name> defines level which, when reached, starts the envelope, thus it "
                "reacts like note-on event."},
            {"Threshold Off", "Threshold Off", envelope.thresholdOff, BindThreshold,
                "<name>Threshold Off</name> defines note off level. When input level reaches "
                "<reference>Threshold on</reference>, the envelope is started. Then it stays in sustain "
                "until the level goes below this threshold off, when the release stage is initiated."},
            {"RMSLength", "RMS length", envelope.rmsLength, BindRMSLength,
                "<name>RMS length</name> defines window length used for smoothing the input. In most cases "
                "the input waveform contains lots of separate peaks and short transients. All of them would "
                "generate note-on events and spaces between them would similarly cause note-offs. Therefore "
                "RMS is used to smoothen the input. The longer the window is, the longer interval it takes "
                "and the longer delay it exhibits. If it is too short, an unpredictable behaviour can be "
                "expected."},
        });
    EnableWhile(editor, detector, [&envelope] { return envelope.mode == YLFOEnvelopeMode::Audio; });
    AddRows(editor, page,
        {{"LFOAmount", "LFO modulation", envelope.shaping.lfoModulation, BindPercents,
            "<name>LFO modulation</name> defines the amount of LFO modulation in addition to the envelope. "
            "With 0% the modulator uses only the envelope, with 100% the modulator does the same job as "
            "being in <value>Normal</value> mode. Switch to normal mode temporarily to set LFO features."}});
    AddSideChainOption(editor, page);
    AddProjectionPanel(editor, page, envelope.shaping, "envelope", "on");

    AddGap(page);
    auto& shape = page.Add<YADSREditor>("Envelope.ADSR", envelope.adsr, editor.kind);
    shape.SetCaption(TranslateText("Shape"), YCaptionType::Small);
    page.SetClientControl(&shape);
    editor.Connect(shape);
    AlignSliders(editor, page);
}

// ---- Random

void AddRandomPage(YLFOEditor& editor)
{
    YLFORandomizer& randomizer = editor.modulator.randomizer;
    YControl& page = AddPage(
        editor, "Random", "<name>Random mode</name> makes the modulator generate pseudorandom sequence.");
    StartGrid(editor, page, 1);
    AddRows(editor, page,
        {
            {"Speed", "Speed", randomizer.speed, BindPercents,
                "<name>Speed</name> defines speed of the random changes proportional to the current tempo. "
                "0% means the speed is the same as your song's tempo."},
            {"Smoothness", "Smoothness", randomizer.smoothness, BindPercents,
                "<name>Smoothness</name> defines amount of smoothing of the randomizer curve in order to "
                "minimize abrupt edges."},
            {"LFOAmount", "LFO modulation", randomizer.shaping.lfoModulation, BindPercents,
                "<name>LFO modulation</name> defines the amount of LFO modulation in addition to the random "
                "generator. With 0% the modulator uses only the randomizer, with 100% the modulator does the "
                "same job as being in <value>Normal</value> mode. Switch to normal mode temporarily to set "
                "LFO features."},
        });
    AddProjectionPanel(editor, page, randomizer.shaping, "randomizer", "on");
    AlignSliders(editor, page);
}

// ---- Pitch

void AddDetectorPanel(YLFOEditor& editor, YControl& page, YLFOPitch& pitch)
{
    YPanel& panel = AddPanel(page, "Detector", "Detector",
        "<name>Detector panel</name> contains parameters affecting the pitch detection. These you can use to "
        "make the detector work well with your audio material.");
    StartGrid(editor, panel, 2);
    AddRows(editor, panel,
        {
            {"MinFrequencyRec", "Min frequency", pitch.minFrequencyRec, BindFrequencyLog,
                "<name>Min frequency</name> defines the minimum recognizable frequency. Any frequency below "
                "this value will be considered an error an ignored. For example fundamental frequency of "
                "female vocals rarely goes below 100 Hz, so it may be useful to set this value to this limit "
                "to ensure the detector won't pick hum or vocal tract noises."},
            {"MaxFrequencyRec", "Max frequency", pitch.maxFrequencyRec, BindFrequencyLog,
                "<name>Max frequency</name> defines the maximum recognizable frequency. Any frequency above "
                "this value will be considered an error an ignored. For example fundamental frequency of "
                "female vocals rarely goes below 100 Hz, so it may be useful to set this value to this limit "
                "to ensure the detector won't pick hum or vocal tract noises."},
            {"Stabilization", "Stabilization", pitch.stabilization, BindAs<YValueTimeMS>,
                "<name>Stabilization</name> specifies how quickly can the pitch make bigger changes. This "
                "can be useful for more complicated material, such as voice, which often contains short "
                "pieces of inharmonic material, which would normally make the detector jump too quickly."},
            {"Speed", "Speed", pitch.speed, BindPercents,
                "<name>Speed</name> specifies how quickly can the pitch change. By lowering this value the "
                "pitch won't be able to change quickly, which can improve audio quality when modulating "
                "parameters, which are not handling abrubt changes well. It can also be used creatively."},
            {"Accuracy", "Accuracy", pitch.accuracy, BindPercents,
                "<name>Accuracy</name> defines how quickly and accurately the detector will work at the the "
                "expense of higher CPU usage."},
            {"Threshold", "Threshold", pitch.threshold, BindPitchThreshold,
                "<name>Threshold</name> controls the minimum input level for the pitch to change. This is "
                "provided to minimize artifacts caused by beginning and ending sections of vocals for "
                "example, where the pitch usually fluctuates a lot. It also makes the detector ignore noise "
                "in between actual performances."},
        });
}

void AddShiftPanel(YLFOEditor& editor, YControl& page, YLFOPitch& pitch)
{
    YPanel& panel = AddPanel(page, "Shift", "Shift",
        "<name>Shift panel</name> lets you shift the detected frequency by specified different amounts. All "
        "parameters do basically the same thing, but in different units.");
    StartGrid(editor, panel, 3);
    AddRows(editor, panel,
        {
            {"Octaves", "Octaves", pitch.shiftOctaves, BindWholeNumber,
                "<name>Octaves</name> shifts the detected pitch by specified number of octaves."},
            {"Semitones", "Semitones", pitch.shiftSemitones, BindWholeNumber,
                "<name>Semitones</name> shifts the detected pitch by specified number of semitones."},
            {"Cents", "Cents", pitch.shiftCents, BindNumber,
                "<name>Cents</name> shifts the detected pitch by specified number of cents of a semitone."},
        });
}

void AddAutoTunePanel(YLFOEditor& editor, YControl& page, YLFOPitch& pitch)
{
    YPanel& panel = AddPanel(page, "Auto-tune", "Auto-tune",
        "<name>Auto-tune panel</name> contains the automatic tuner parameters. When the pitch detector "
        "computes the pitch of the input signal, it can further adjust this value the same way as an "
        "automatic tuner plugin, such as Sorrelvox, works. Note that there are no modifications in the input "
        "signal, only the pitch is detected differently.");
    editor.AddPanelSwitch(panel, pitch.autoTuneEnable,
        "<name><img icon=enable> button</name> enables or disables the auto-tuner.");
    StartGrid(editor, panel, 2);
    AddRows(editor, panel,
        {
            {"Speed", "Speed", pitch.autoTuneSpeed, BindPercents,
                "<name>Speed</name> defines how quickly the plugin adjusts, when a note has been changed. "
                "Higher speed makes the results immediately in tune, but can cause less natural results."},
            {"Depth", "Depth", pitch.autoTuneDepth, BindPercents,
                "<name>Depth</name> defines how accurate the output should be. With 100% depth the output of "
                "the dector shall be exactly in tune. With lower depth the plugin tolerates more "
                "deviations."},
        });
}

void AddPitchPage(YLFOEditor& editor)
{
    YLFOPitch& pitch = editor.modulator.pitch;
    YControl& page =
        AddPage(editor, "Pitch", "<name>Pitch mode</name> makes the modulator detect input pitch.");
    StartGrid(editor, page, 2);
    AddRows(editor, page,
        {
            {"MinFrequency", "Min frequency", pitch.minFrequency, BindFrequencyLog,
                "<name>Min frequency</name> defines the frequency, which will cause the modulated parameters "
                "to have minimum value. This basically manipulates the range of the parameters, but it is "
                "based on frequency rather than parameter values."},
            {"MaxFrequency", "Max frequency", pitch.maxFrequency, BindFrequencyLog,
                "<name>Max frequency</name> defines the frequency, which will cause the modulated parameters "
                "to have maximum value. This basically manipulates the range of the parameters, but it is "
                "based on frequency rather than parameter values."},
            {"LFOAmount", "LFO modulation", pitch.lfoModulation, BindPercents,
                "<name>LFO modulation</name> defines the amount of LFO modulation in addition to the pitch "
                "detector. With 0% the modulator uses only the pitch detector, with 100% the modulator does "
                "the same job as being in <value>Normal</value> mode. Switch to normal mode temporarily to "
                "set LFO features."},
        });
    AddSideChainOption(editor, page);
    AddDetectorPanel(editor, page, pitch);
    AddShiftPanel(editor, page, pitch);
    AddAutoTunePanel(editor, page, pitch);
    AlignSliders(editor, page);
}

} // namespace

void AddModulatorPages(YLFOEditor& editor)
{
    AddOscillatorPage(editor);
    AddFollowerPage(editor);
    AddEnvelopePage(editor);
    AddRandomPage(editor);
    AddPitchPage(editor);
}
