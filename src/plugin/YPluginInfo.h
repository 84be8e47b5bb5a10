#pragma once

#include "core/containers/YArray.h"
#include "core/threads/YSharedFlags.h"
#include "core/threads/YSharedValue.h"
#include "io/YEditorMode.h"

#include <climits>

class YMIDIProcessorBase;
class YParameterDescriptor;
struct YSpecialParameter;

// What surrounds an effect and what the effect tells it while processing. All effects of one plug-in share
// the one of their adapter.
struct YPluginEnvironment {
    YPluginEnvironment() { ResetChannelFactors(); }
    void ResetChannelFactors();
    YEditorMode GetEditorMode() const
    {
        return editorMode ? static_cast<YEditorMode>(*editorMode) : YEditorMode::Sliders;
    }

    YSharedValue<double> channelFactors[8]; // the gain reduction of each output channel
    int32_t stateVersion = 0; // of the state loaded last
    YSharedValue<bool> midSide = false; // the channels are mid and side
    YSharedValue<bool> editorVisible = true;
    const YSharedValue<YEditorMode>* editorMode = nullptr;
};

// What an effect says of itself. The tables belong to the effect.
struct YPluginInfo {
    enum Flag : uint32_t {
        Standard = 1 << 1, // set in every effect
        PanelWithoutScrolling = 1 << 2,
        PanelWithAreas = 1 << 3,
        PanelWithRightArea = 1 << 4,
        PanelInTwoColumns = 1 << 5, // when it has areas
        HasExtraParameters = 1 << 7,
        ReportsGainReduction = 1 << 9,
        ParametersChanged = 1 << 10, // YPlugin::UpdateIfParametersChanged
    };

    YPluginInfo() = default;
    YPluginInfo(const YPluginInfo&) = delete;
    YPluginInfo& operator=(const YPluginInfo&) = delete;

    YSharedFlags flags{Standard | PanelInTwoColumns};
    YParameterDescriptor* descriptors = nullptr;
    int32_t descriptorCount = 0;
    YSpecialParameter* specialParameters = nullptr;
    int32_t specialParameterCount = 0;
    YArray<YParameterDescriptor*> extraDescriptors; // these come and go while the effect lives
    YArray<YSpecialParameter*> extraSpecialParameters;
    int32_t inputGroupCount = 1; // the main input and the side-chains
    YMIDIProcessorBase* midiProcessor = nullptr;
    int32_t maxBlockSize = INT_MAX;

    YPluginEnvironment ownEnvironment; // until an adapter brings its own
    YPluginEnvironment* environment = &ownEnvironment;
};
