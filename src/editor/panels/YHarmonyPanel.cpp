/*
 * Builds a panel that edits the harmony of a pitch effect: a piano for the keys, root buttons and
 * chord settings from which the effect builds chords, and caption buttons for reset and the
 * envelope. The values belong to the effect, and the panel class itself stores none of them.
 * Clicks go to the effect, which changes the harmony; Actualise then brings the controls in line,
 * also when the effect raises OnHarmonyChanged. The envelope editor lives in a window of its own,
 * built at the first opening and kept until DeleteEnvelopeWindow or the end of the panel.
 */
#include "editor/panels/YHarmonyPanel.h"

#include "core/text/Translation.h"
#include "effect/YPitchAudioEffectPlugin.h"
#include "gui/generators/YADSREditor.h"
#include "gui/graphs/YPiano.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YSelector.h"
#include "gui/window/YCaptionButton.h"
#include "values/StyleIdentifiers.h"

namespace {

constexpr YSize kEnvelopeWindowSize = {520, 380};
constexpr int32_t kPianoHeight = 58;
// Twelve semitones upwards from C. The position of a name becomes the root number in
// OnRootNoteClick, and the length of the list serves as the size of an octave, so the order and
// the count both matter.
constexpr const char* kRootNames[] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};

// The help texts are kept untranslated and pass through TranslateText where they are attached to a
// control.
constexpr const char* kKeysHelp =
    "<name>Harmony keys</name> add a voice each, at their distance from the C of octave 0, which is the "
    "sound "
    "as it comes. What you click stays on. MIDI notes play the keys as well: these are blue, and go off with "
    "their notes unless you click them meanwhile.";
constexpr const char* kResetHelp =
    "<name>Reset button</name> leaves only the C of octave 0 on, hence a single voice at its own pitch. All "
    "MIDI notes end, in all bands.";
constexpr const char* kEnvelopeHelp =
    "<name>Envelope button</name> displays the ADSR envelope of the voices. In the granular modes it takes "
    "much more CPU power while it is enabled.";
constexpr const char* kEnabledHelp = "<name><img icon=enable> button</name> enables the envelope.";
constexpr const char* kRootHelp =
    "<name>Root notes</name> set the keys to a chord on this note, in place of those that were on. Choose "
    "the type of the chord below first, then click its root.";
constexpr const char* kTypeHelp =
    "<name>Chord type</name> defines the chord that the next click on a root note builds.";
constexpr const char* kExtensionHelp =
    "<name>9, 11 and 13</name> add these notes to the chord that the next click on a root note builds.";
constexpr const char* kSpreadHelp =
    "<name>Chord spread</name> defines over how many octaves the next click on a root note spreads the "
    "chord. The full ones double some of its notes.";

YCaptionButton& AddTextButton(YControl& panel, const char* text, const char* help)
{
    YCaptionButton& button = panel.AddCaptionButton(
        std::make_unique<YCaptionButton>(text, YContentData::CreateWithText(TranslateText(text))));
    button.help = TranslateText(help);
    return button;
}

YSelector& AddChoice(
    YLayout& row, const char* name, std::span<const char* const> items, YSharedValue<int32_t>& chosen)
{
    YSelector& selector = row.Add<YSelector>(name);
    for (const char* const item : items) {
        selector.AddItem(TranslateText(item));
    }
    selector.alwaysTinted = true;
    selector.SetSelectedSource(chosen.GetVariable());
    return selector;
}

} // namespace

YHarmonyPanel::YHarmonyPanel(YControl* parent, const YString& name, YPitchAudioEffectPlugin& effect)
    : YPanel(parent, name)
    , effect(effect)
{
    SetCaption(TranslateText("Harmony"));
    AddCaptionButtons();
    AddPiano();
    AddRootNotes();
    AddChordSettings();
    // Connected last, when the controls that Actualise goes through exist.
    effect.OnHarmonyChanged.AddHandler<&YHarmonyPanel::Actualise>(this);
}

void YHarmonyPanel::Actualise()
{
    RefreshControlList(boundControls);
    Repaint();
    // A hidden window is left as it is, because ShowEnvelopeWindow refreshes it at the next
    // opening.
    if (envelopeWindow && envelopeWindow->IsWindowVisible()) {
        envelopeWindow->clientControl->Actualise();
        envelopeWindow->Repaint();
    }
}

void YHarmonyPanel::AddCaptionButtons()
{
    AddTextButton(*this, "Reset", kResetHelp).OnClick.AddHandler<&YHarmonyPanel::OnResetClick>(this);
    AddTextButton(*this, "Envelope", kEnvelopeHelp)
        .OnClick.AddHandler<&YHarmonyPanel::ShowEnvelopeWindow>(this);
}

void YHarmonyPanel::AddPiano()
{
    YPiano& piano = AddLayout<YLayoutTop>().Add<YPiano>("piano");
    // Whole octaves only: 60 keys would give 5, and a remainder of keys would be cut off.
    piano.octaveCount = YHarmonyVoices::kKeys / std::size(kRootNames);
    piano.selection = effect.GetHarmony().keys;
    piano.highlights = effect.GetHarmony().playedKeys;
    piano.selectionColor = {YStdColor::Highlight};
    piano.fillsWidth = true;
    piano.minClientSize.y = kPianoHeight;
    piano.SetNavigationVisible(false);
    piano.SetHelp(TranslateText(kKeysHelp));
    // Key clicks go straight to the effect, without a handler of the panel in between.
    piano.OnChange.AddHandler<&YPitchAudioEffectPlugin::ApplyKeyChanges>(&effect);
    boundControls.Add(&piano);
}

void YHarmonyPanel::AddRootNotes()
{
    auto& row = AddLayout<YLayoutTop>();
    for (const char* const note : kRootNames) {
        YButton& button = row.Add<YButton>(note, YString(note));
        button.SetFont(YStdFont::Large1);
        button.SetHelp(TranslateText(kRootHelp));
        // All twelve share one help text, so only the first, added while the list is still empty,
        // is marked as documented.
        button.documented = rootButtons.GetCount() == 0;
        button.OnClick.AddHandler<&YHarmonyPanel::OnRootNoteClick>(this);
        rootButtons.Add(&button);
    }
}

void YHarmonyPanel::AddChordSettings()
{
    YHarmony& harmony = effect.GetHarmony();
    auto& row = AddLayout<YLayoutTop>();
    YSelector& type = AddChoice(row, "ChordType", YHarmony::ChordTypeNames, harmony.chordType);
    type.SetFont(YStdFont::Bold);
    type.SetHelp(TranslateText(kTypeHelp));
    boundControls.Add(&type);

    const std::pair<const char*, YSharedValue<bool>*> extensions[] = {
        {"9", &harmony.enable9}, {"11", &harmony.enable11}, {"13", &harmony.enable13}};
    for (const auto& [text, state] : extensions) {
        YButton& button = row.Add<YButton>(text, YString(text));
        button.switchable = true;
        button.SetSwitchedSource(state->GetVariable());
        button.SetHelp(TranslateText(kExtensionHelp));
        // As with the root notes, one button stands for the three that share this help.
        button.documented = state == &harmony.enable9;
        button.layoutRatio.x = 0;
        button.minClientSize.x = 24;
    }
    YSelector& spread =
        AddChoice(AddLayout<YLayoutTop>(), "ChordSpread", YHarmony::ChordSpreadNames, harmony.chordSpread);
    spread.SetHelp(TranslateText(kSpreadHelp));
    boundControls.Add(&spread);
}

void YHarmonyPanel::OnRootNoteClick(YOnClickParams& click)
{
    // The buttons were added in the order of kRootNames, so the position found is the number of
    // semitones above C: a click on D# gives 3.
    const auto button = std::find(rootButtons.begin(), rootButtons.end(), click.sender);
    effect.OnRootNoteClick(static_cast<int32_t>(button - rootButtons.begin()));
    Actualise();
}

void YHarmonyPanel::OnResetClick()
{
    effect.OnResetClick();
    Actualise();
}

void YHarmonyPanel::ShowEnvelopeWindow()
{
    if (!envelopeWindow) {
        CreateEnvelopeWindow();
    }
    envelopeWindow->ShowBeside(*this);
    // Comes after showing, as Actualise skips an envelope window that is not visible.
    Actualise();
}

void YHarmonyPanel::CreateEnvelopeWindow()
{
    envelopeWindow = std::make_unique<YControl>(nullptr, "Envelope");
    YControl& window = *envelopeWindow;
    // The controls in here show the effect's own values, so the window has no state of theirs to
    // keep.
    window.saveSubControlState = false;
    window.minClientSize = kEnvelopeWindowSize;
    window.MakeTopLevelWindow(root, TranslateText("Envelope"), YWindowKind::Tool);
    // The editor mode is asked for only here, as the window is built, and not at later openings.
    window.SetClientControl(&window.Add<YADSREditor>(
        "ADSR", effect.GetADSR(), effect.info.environment->GetEditorMode(), &window));

    YCaptionButton& enable = window.AddCaptionButton(std::make_unique<YCaptionButton>(
        "Enabled", YContentData::CreateWithStdIcon(YStdIcon::Enable), effect.GetADSREnabled().GetVariable()));
    enable.help = TranslateText(kEnabledHelp);
    enable.OnClick.AddHandler<&YPitchAudioEffectPlugin::OnEnvelopeEnabledChange>(&effect);

    window.AddLayout<YLayoutBottom>().Add<YButton>("okbutton", YStdButton::Ok).SetDefault();
}
