#pragma once

#include "gui/graphs/YEnvelopeGraph.h"
#include "gui/presets/YEnvelopePresets.h"
#include "gui/window/YWindow.h"

// Both editors work on the caller's envelope, under its lock; that is null for one that nobody shares. They
// post OnChange after each edit.

// Shows the envelope that it is pointed at. Without one it is disabled.
class YEnvelopeEditorControl : public YControl {
public:
    // The axes are labelled for this first envelope, and stay so.
    YEnvelopeEditorControl(YControl* parent, const YString& name, YEnvelope* envelope, YSynchronizer* lock);
    ~YEnvelopeEditorControl() override;

    void SetEnvelope(YEnvelope* envelope, YSynchronizer* lock);
    void Actualise() override { Repaint(); }

    YEnvelopeGraph graph;

private:
    YAxisRendererPercents xAxis, yAxis;
    YEnvelopePresets presets{graph, *this};
};

// A window in which the Cancel button, Escape and the close button take the edits back.
class YEnvelopeEditor : public YWindow {
public:
    YEnvelopeEditor(const YString& name, const YString& caption, YEnvelope& envelope, YSynchronizer* lock);
    ~YEnvelopeEditor() override;

    bool QueryClose() override;

    YEnvelopeGraph graph;

private:
    YEnvelope backup;
    YAxisRendererPercents xAxis, yAxis;
    YEnvelopePresets presets{graph, *this};
};
