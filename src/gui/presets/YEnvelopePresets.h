#pragma once

#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

class YControl;
class YEnvelopeGraph;

// The presets of the envelope that a graph shows. They have no names: lists show their curves. All
// envelopes share the library, and each takes only those that have its own ranges.
class YEnvelopePresets final : public YPresetTarget {
public:
    YEnvelopePresets(YEnvelopeGraph& graph, YControl& editor); // which gets the bar

    bool LoadPreset(YXMLItem& preset, YControlLink* owner) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* owner, bool replacing) override;
    bool Suits(const YXMLItem& preset) const override;
    YContentRef GetPresetCaption(const YXMLItem& preset, YControlLink* list) override;

private:
    YEnvelopeGraph& graph;
    YControl& editor;
    YPresetManager manager{"yenvelope", *this};
};
