/*
 * Builds a window of controls over a generator's shape settings and keeps the two in step. The
 * sliders work on the generator's own variables, the two envelope editors on its curves under its
 * lock, and the switches of those curves on copies that are carried over by hand. An edit travels
 * from a control to OnChange and, for operations and added harmonics, on to a narrower event.
 * Actualise goes the other way and brings the controls up to the generator's state; it relies on
 * the pointers and lists that the Add methods fill, so these run first.
 */
#include "gui/generators/YSignalGeneratorEditorAdvanced.h"

#include "core/text/NumberText.h"
#include "core/text/Translation.h"
#include "dsp/generator/YSignalGenerator.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/generators/AudioFileChoice.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/ValueControls.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/YCaptionButton.h"
#include "values/UnitValues.h"

namespace {

constexpr YSize kLeastGraphSize{390, 206}; // holds the caption beside its buttons, and all labels
// The entry at index 0 of the added harmonics is the second harmonic, so index 3 is labelled "5".
constexpr int32_t kFirstAddedHarmonic = 2;

// The caption and the help come in untranslated and are translated here.
YPanel& AddPanel(YControl& container, const char* name, const char* caption, const char* help)
{
    auto& panel = container.AddLayout<YLayoutTop>().Add<YPanel>(name);
    panel.SetCaption(TranslateText(caption));
    panel.SetHelp(TranslateText(help));
    return panel;
}

// The slider edits the setting's own variable, so there is no copy to write back. The range ends
// at 1 and begins at `lowest`: -1 for settings that work both ways from 0, and 0 for plain
// amounts. The label must come in ready to show, since the harmonics pass bare numbers, while the
// help is translated here.
template <typename Value = YValuePercents>
YControlValue& AddTracker(YLayout& form, const YString& name, const YString& label,
    YSharedValue<double>& setting, double lowest, const char* help)
{
    YControlValue& tracker =
        CreateTrackerWithLabel(form, YEditorMode::Sliders, YContentData::CreateWithText(label), name,
            std::make_unique<Value>(setting.GetVariable(), lowest, 1.0));
    tracker.SetHelp(TranslateText(help));
    return tracker;
}

// Actualise calls this at each refresh, so the control is repainted only if the state differs from
// the one it had.
void EnableContent(YControl& control, bool isEnabled)
{
    if (std::exchange(control.contentEnabled, isEnabled) != isEnabled) {
        control.Invalidate();
    }
}

} // namespace

YSignalGeneratorEditorAdvanced::YSignalGeneratorEditorAdvanced(YSignalGenerator& generator)
    : YWindow("AdvancedShapeEditor", TranslateText("Advanced settings"))
    , generator(generator)
{
    saveSubControlState = false;
    minClientSize.x = 300;
    SetCaptionType(YCaptionType::Normal);
    // Edits go into the generator at once and the window keeps no earlier state, so a Cancel
    // button would have nothing to restore.
    CreateOkCancelButtonRow(*this, YCancelButton::Without);

    auto& container = AddLayout<YLayoutTop>().Add<YContainer>("Container");
    AddCustomSamplePanel(container);
    AddShapePanel(container);
    AddHarmonicsPanel(container);
    AddTransformations();
    // This has to come last, as it uses the sample panel and both envelope editors without a check
    // for null. The qualified name says that this class's version runs, as it would in any case
    // during construction.
    YSignalGeneratorEditorAdvanced::Actualise();
}

// The caption buttons hold pointers to `enabled.shown`, and the controls pass their changes on to
// this class's events. These members are gone by the time the base destructor runs, so the
// children have to go before them.
YSignalGeneratorEditorAdvanced::~YSignalGeneratorEditorAdvanced() { DeleteChildren(); }

void YSignalGeneratorEditorAdvanced::AddCustomSamplePanel(YControl& container)
{
    customSamplePanel = &AddPanel(container, "CustomSample", "Custom sample",
        "<name>Custom sample panel</name> lets you load a sample and mix it with the shape.");
    Watch(AddTracker(customSamplePanel->AddLayout<YLayoutGrid>(2), "Depth", TranslateText("Depth"),
        generator.customDepth, 0,
        "<name>Depth</name> blends the shape with the sample. With 100% only the sample is left."));
    // The button goes into the caption, not among the content that Actualise disables while no
    // sample is loaded.
    auto load = std::make_unique<YCaptionButton>("Load", MakeLabel("Load sample"));
    load->OnClick.AddHandler<&YSignalGeneratorEditorAdvanced::OnLoadSample>(this);
    customSamplePanel->AddCaptionButton(std::move(load));
}

void YSignalGeneratorEditorAdvanced::AddShapePanel(YControl& container)
{
    YPanel& panel = AddPanel(container, "Shape", "Shape",
        "<name>Shape panel</name> contains parameters that modify the shape of the signal.");
    auto& form = panel.AddLayout<YLayoutGrid>(2);
    YSignalGenerator::OperationsPart& operations = generator.operations;
    const std::vector<YControlValue*> rows = {
        &AddTracker<YValueDegreesFrom01>(form, "Phase", TranslateText("Phase"), operations.phase, -1,
            "<name>Phase</name> moves the shape to the right, or to the left below 0. What leaves the period "
            "at "
            "one end comes back at the other."),
        &AddTracker(form, "Skew", TranslateText("Skew"), operations.skew, -1,
            "<name>Skew</name> stretches the middle of the shape and shortens both of its ends. Below 0% it "
            "does the opposite."),
        &AddTracker(form, "FullSkew", TranslateText("Full skew"), operations.fullSkew, -1,
            "<name>Full skew</name> stretches the beginning of the shape and shortens its end. Below 0% it "
            "does the opposite."),
        &AddTracker(form, "Halve", TranslateText("Halve"), operations.halve, -1,
            "<name>Halve</name> makes the first half of the shape longer and the second one shorter. Below "
            "0% "
            "it does the opposite.")};
    ShareValueWidth(rows);
    for (YControlValue* const row : rows) {
        Watch(*row).OnChange.PassOnTo(OnOperationsChange);
    }
}

void YSignalGeneratorEditorAdvanced::AddHarmonicsPanel(YControl& container)
{
    YPanel& panel = AddPanel(container, "Harmonics", "Harmonics",
        "<name>Harmonics panel</name> adds harmonics of the original signal.");
    YLayout& grid = panel.AddLayout<YLayoutGrid>(3);
    YSignalGenerator::OperationsPart& operations = generator.operations;
    for (int32_t i = 0; i < std::ssize(operations.harmonicAmounts); ++i) {
        const YString number = IntegerToString(kFirstAddedHarmonic + i);
        // Each harmonic takes one row of three cells: its label, its amount and its phase. The
        // amount has to be added before the phase, because OnAdvancedHarmonicChange works out the
        // harmonic from the place in this list.
        harmonicTrackers.Add(&AddTracker(grid, number, number, operations.harmonicAmounts[i], -1,
            "<name>Level</name> defines how much of this harmonic is added to the shape. Below 0% it is "
            "turned "
            "upside down."));
        auto& phase = grid.Add<YTracker>(number + "phase",
            std::make_unique<YValueDegreesFrom01>(operations.harmonicPhases[i].GetVariable(), 0.0, 1.0));
        phase.SetHelp(TranslateText("<name>Phase</name> defines where in its period this harmonic begins."));
        harmonicTrackers.Add(&phase);
    }
    for (YControl* tracker : harmonicTrackers) {
        Watch(*tracker).OnChange.AddHandler<&YSignalGeneratorEditorAdvanced::OnAdvancedHarmonicChange>(this);
    }
}

void YSignalGeneratorEditorAdvanced::AddTransformations()
{
    YLayout& row = AddLayout<YLayoutHorizontal>();
    const auto add = [&](Transformation& added, YEnvelope& curve, const char* key, const char* title,
                         const char* text) {
        // The editor changes the curve in place while the generator may be playing, so it gets the
        // generator's lock together with the curve.
        added.editor = &row.Add<YEnvelopeEditorControl>(key, &curve, &generator.GetLock());
        added.editor->SetCaption(TranslateText(title), YCaptionType::Small);
        added.editor->SetHelp(TranslateText(text));
        added.editor->minClientSize = kLeastGraphSize;
        added.editor->OnChange.PassOnTo(OnChange);
        // The button switches the copy in `enabled.shown`, not the generator's flag.
        // OnEnableChanged then carries the value over under the lock.
        auto button = std::make_unique<YCaptionButton>(
            "Enabled", YContentData::CreateWithStdIcon(YStdIcon::Enable), &added.enabled.shown);
        button->OnClick.AddHandler<&YSignalGeneratorEditorAdvanced::OnEnableChanged>(this);
        added.editor->AddCaptionButton(std::move(button));
    };
    add(transform, generator.operations.transform, "Transform", "Shape transformation",
        "<name>Shape transformation graph</name> bends the signal in time. The X axis is the position in the "
        "result, the Y axis the one in the original signal.");
    add(amplitudeTransform, generator.operations.amplitudeTransform, "AmplitudeTransform",
        "Amplitude transformation",
        "<name>Amplitude transformation graph</name> bends the values of the signal. The X axis shows the "
        "original values, the Y axis the resulting ones.");
}

// Adds the control to those that Actualise refreshes and ties it to OnChange. Call it before
// linking the control to a narrower event, so that OnChange is the first link.
YControl& YSignalGeneratorEditorAdvanced::Watch(YControl& tracker)
{
    trackers.Add(&tracker);
    tracker.OnChange.PassOnTo(OnChange);
    return tracker;
}

void YSignalGeneratorEditorAdvanced::Actualise()
{
    bool hasSample;
    {
        // The lock covers just the reading. The controls are updated after it, so that threads
        // waiting for the generator are not held up by the window.
        const YLockGuard guard(generator.GetLock());
        hasSample = generator.customSampleLoaded;
        transform.enabled.Follow(generator.operations.transformEnabled);
        amplitudeTransform.enabled.Follow(generator.operations.amplitudeTransformEnabled);
    }
    RefreshControlList(trackers);
    EnableContent(*customSamplePanel, hasSample);
    for (const Transformation* shown : {&transform, &amplitudeTransform}) {
        EnableContent(*shown->editor, shown->enabled.shown);
        shown->editor->Actualise();
    }
}

// Amounts stand at even places and phases at odd ones. Place 5 is odd, so it posts
// OnHarmonicPhaseChange with 5 / 2 = 2, the fourth harmonic. The sender is always found, as the
// handler is attached to members of this list alone.
void YSignalGeneratorEditorAdvanced::OnAdvancedHarmonicChange(YOnNotifyParams& change)
{
    const auto place =
        static_cast<int>(std::ranges::find(harmonicTrackers, change.sender) - harmonicTrackers.begin());
    (place % 2 == 0 ? OnHarmonicAmplitudeChange : OnHarmonicPhaseChange).Post({this, place / 2});
}

// Both switches arrive here. The sender is compared with the envelope editor that carries the
// button, not with the button itself.
void YSignalGeneratorEditorAdvanced::OnEnableChanged(YOnItemParams<YCaptionButton*>& click)
{
    {
        const YLockGuard guard(generator.GetLock());
        if (click.sender == transform.editor) {
            generator.operations.transformEnabled = transform.enabled.TakeEdit();
        } else {
            generator.operations.amplitudeTransformEnabled = amplitudeTransform.enabled.TakeEdit();
        }
    }
    // Actualise takes the lock itself, so it is called after the block has released it. It also
    // enables or disables the curve's content to match the switch, before listeners hear of the
    // change.
    Actualise();
    PostChange();
}

void YSignalGeneratorEditorAdvanced::OnLoadSample()
{
    // Without a chosen file nothing changes and nothing is posted.
    if (const auto chosen = ChooseAudioFile(*this, TranslateText("Load custom sample"))) {
        generator.LoadCustomSample(*chosen->sample);
        Actualise();
        PostChange();
    }
}
