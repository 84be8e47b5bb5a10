#pragma once

#include "vst3/FUnknown.h"

// On Linux a plug-in has no share in the host's event loop but through these.
namespace Steinberg::Linux {

class IEventHandler : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x561E65C9, 0x13A0496F, 0x813A2C35, 0x654D7983);

    virtual void onFDIsSet(int descriptor) = 0;
};

class ITimerHandler : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x10BDD94F, 0x41424774, 0x821FAD8F, 0xECA72CA9);

    virtual void onTimer() = 0;
};

// Comes from the frame of a view.
class IRunLoop : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x18C35366, 0x97764F1A, 0x9C5B8385, 0x7A871389);

    virtual Result registerEventHandler(IEventHandler* handler, int descriptor) = 0;
    virtual Result unregisterEventHandler(IEventHandler* handler) = 0;
    virtual Result registerTimer(ITimerHandler* handler, uint64_t milliseconds) = 0;
    virtual Result unregisterTimer(ITimerHandler* handler) = 0;
};

} // namespace Steinberg::Linux
