#pragma once

#include "core/threads/YSharedValue.h"
#include "gui/generators/YFieldCopy.h"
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

// A window in which the Cancel button, Escape and the close button take the edits back, but not those from
// before the envelope was loaded. `loads` counts that, for an envelope that may be loaded meanwhile.
class YEnvelopeEditor : public YWindow {
public:
    YEnvelopeEditor(const YString& name, const YString& caption, YEnvelope& envelope, YSynchronizer* lock,
        const YSharedValue<uint32_t>* loads = nullptr);
    ~YEnvelopeEditor() override;

    void Actualise() override;
    bool QueryClose() override;

    YEnvelopeGraph graph;

private:
    bool IsNewlyLoaded(); // once after each load

    YEnvelope backup; // from the opening or the last load
    const YSharedValue<uint32_t>* const loads;
    YFieldCopy<uint32_t> loadCount;
    YAxisRendererPercents xAxis, yAxis;
    YEnvelopePresets presets{graph, *this};
};
