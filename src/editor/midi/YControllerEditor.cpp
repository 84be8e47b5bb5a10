/*
 * Builds the window for the MIDI settings from three panels, one for controllers, one for notes
 * and one for switching presets, and passes learnt MIDI messages on to them. The adapter's two
 * events bring the messages: a controller goes to two panels, a note to one. Refreshing the window
 * first names unused slots, then has each panel show its settings again.
 */
#include "editor/midi/YControllerEditor.h"

#include "adapter/midi/ControllerSlots.h"
#include "core/text/Translation.h"
#include "editor/midi/MIDIGroups.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/presets/PresetBar.h"

YControllerEditor::YControllerEditor(YEffectAdapter& adapter)
    : YLiveWindow("MIDISettings", TranslateText("MIDI settings"))
    , adapter(adapter)
    , presets(adapter)
    , controllerNames(ListControllerNames())
{
    SetHelp(TranslateText(
        "<name>MIDI settings</name> window defines how the plugin reacts to MIDI messages. Controllers and "
        "notes can move parameters, and one controller can switch presets while you play."));
    minClientSize.x = 600;
    CreatePresetBar(presets.manager, *this);

    YControl& groups = Add<YPanel>("Groups", YBackground::None);
    controllers = &groups.Add<YControllersGroup>(adapter, controllerNames);
    notes = &groups.Add<YNotesGroup>(adapter);
    presetTrigger = &groups.Add<YPresetTriggerGroup>(adapter, controllerNames);
    // The panels are placed in the order of GetGroups, so that array also decides how they stand
    // in the window.
    for (YControl* const group : GetGroups()) {
        groups.AddLayout<YLayoutTop>().PlaceControl(*group);
    }
    SetClientControl(&groups);
    CreateOkCancelButtonRow(*this, YCancelButton::Without);
    // Needs the three panels, as it calls each of them. The handlers below use them too and are
    // therefore added last.
    YControllerEditor::Actualise();

    adapter.midiEvent.AddHandler<&YControllerEditor::OnControllerLearned>(this);
    adapter.midiNoteEvent.AddHandler<&YControllerEditor::OnNoteLearned>(this);
}

// The controls borrow the names.
YControllerEditor::~YControllerEditor() { DeleteChildren(); }

void YControllerEditor::LearnController(int32_t slot) { controllers->StartLearn(slot); }

void YControllerEditor::Update(uint32_t parts)
{
    // The parts are bits, so one update may name several; the others don't concern this window.
    if (parts & YEffectAdapterView::ControllerEditor) {
        Actualise();
    }
}

void YControllerEditor::Actualise()
{
    NameUnusedSlots(adapter); // a state may have left them without
    for (YControl* const group : GetGroups()) {
        group->Actualise();
    }
}

std::array<YControl*, 3> YControllerEditor::GetGroups() const { return {controllers, notes, presetTrigger}; }

// Once closed, the window may have to wait for another one's modal run until it is deleted.

void YControllerEditor::OnControllerLearned(Received& source)
{
    if (!IsDismissed()) {
        // One message can serve both: a slot that learns and the preset trigger take the same
        // controller.
        controllers->Learn(source.item);
        presetTrigger->Learn(source.item);
    }
}

void YControllerEditor::OnNoteLearned(Received& source)
{
    if (!IsDismissed()) {
        notes->Learn(source.item);
    }
}

YControllerEditor& OpenControllerEditor(YAdapterEditor& editor)
{
    return editor.GetLiveWindows().Open<YControllerEditor>(editor.adapter.controllerWindow, editor.adapter);
}

void AttachMIDIController(YAdapterEditor& editor, const YString& parameterName)
{
    // Reserved before the window opens, because this may throw, and opening replaces the window
    // there was.
    const int32_t slot = ReserveController(editor.adapter, parameterName);
    OpenControllerEditor(editor).LearnController(slot);
}
