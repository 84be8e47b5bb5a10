#pragma once

#include "vst3/FUnknown.h"
#include "vst3/IPlugView.h"
#include "vst3/Text.h"

namespace Steinberg::Vst {

struct ParameterInfo {
    enum Flags : int32_t { CanAutomate = 1, IsBypass = 65536 };

    uint32_t id;
    Text title;
    Text shortTitle;
    Text units;
    // The number of states less one, or 0 for a continuous parameter.
    int32_t stepCount;
    double defaultValue;
    int32_t unitId;
    int32_t flags;
};
static_assert(sizeof(ParameterInfo) == 792);

// The host's ear for changes that the plug-in makes itself.
class IComponentHandler : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x93A0BEA3, 0x0BD045DB, 0x8E890B0C, 0xC1E46AC6);
    enum RestartFlags : int32_t { LatencyChanged = 8 };

    virtual Result beginEdit(uint32_t id) = 0;
    virtual Result performEdit(uint32_t id, double value) = 0;
    virtual Result endEdit(uint32_t id) = 0;
    virtual Result restartComponent(int32_t flags) = 0;
};

// What later hosts' handlers offer besides.
class IComponentHandler2 : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0xF040B4B3, 0xA36045EC, 0xABCDC045, 0xB4D5A2CC);

    virtual Result setDirty(int8_t state) = 0; // whether the project holds changes that were not saved
    virtual Result requestOpenEditor(const char* name) = 0;
    virtual Result startGroupEdit() = 0;
    virtual Result finishGroupEdit() = 0;
};

// The half of a plug-in that names its parameters and shows its editor. Normalised values run from 0 to 1.
// The texts that it fills have the room of a Text.
class IEditController : public IPluginBase {
public:
    static constexpr Identifier iid = MakeIdentifier(0xDCD7BBE3, 0x7742448D, 0xA874AACC, 0x979C759E);

    virtual Result setComponentState(IBStream* state) = 0;
    virtual Result setState(IBStream* state) = 0;
    virtual Result getState(IBStream* state) = 0;
    virtual int32_t getParameterCount() = 0;
    virtual Result getParameterInfo(int32_t index, ParameterInfo& info) = 0;
    virtual Result getParamStringByValue(uint32_t id, double value, char16_t* text) = 0;
    virtual Result getParamValueByString(uint32_t id, char16_t* text, double& value) = 0;
    virtual double normalizedParamToPlain(uint32_t id, double value) = 0;
    virtual double plainParamToNormalized(uint32_t id, double value) = 0;
    virtual double getParamNormalized(uint32_t id) = 0;
    virtual Result setParamNormalized(uint32_t id, double value) = 0;
    virtual Result setComponentHandler(IComponentHandler* handler) = 0;
    virtual IPlugView* createView(const char* name) = 0;
};

// Tells the host which parameter a MIDI controller moves.
class IMidiMapping : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0xDF0FF9F7, 0x49B74669, 0xB63AB732, 0x7ADBF5E5);

    virtual Result getMidiControllerAssignment(
        int32_t bus, int16_t channel, int16_t controller, uint32_t& id) = 0;
};

} // namespace Steinberg::Vst
