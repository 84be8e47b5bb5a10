#pragma once

#include "gui/widgets/YPanel.h"

class YPiano;
class YPitchAudioEffectPlugin;

// The keys of the harmony, the buttons that build chords on them, and the way to their envelope.
class YHarmonyPanel : public YPanel {
public:
    YHarmonyPanel(YControl* parent, const YString& name, YPitchAudioEffectPlugin& effect);

    void Actualise() override; // keys, chord settings and an open envelope window
    void DeleteEnvelopeWindow() { envelopeWindow.reset(); }

private:
    void AddCaptionButtons();
    void AddPiano();
    void AddRootNotes();
    void AddChordSettings();

    void OnRootNoteClick(YOnClickParams& click);
    void OnResetClick();
    void ShowEnvelopeWindow();
    void CreateEnvelopeWindow();

    YPitchAudioEffectPlugin& effect;
    YArray<YControl*> rootButtons;
    YArray<YControl*> boundControls;
    std::unique_ptr<YControl> envelopeWindow; // stays, hidden, for the next opening
};
