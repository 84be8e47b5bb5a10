#pragma once

#include "vst3/FUnknown.h"
#include "vst3/Text.h"

namespace Steinberg::Vst {

enum class MediaType : int32_t { Audio, Event };
enum class BusDirection : int32_t { Input, Output };
enum class BusType : int32_t { Main, Auxiliary };

struct BusInfo {
    enum Flags : uint32_t { DefaultActive = 1 };

    MediaType mediaType;
    BusDirection direction;
    int32_t channelCount;
    Text name;
    BusType busType;
    uint32_t flags;
};
static_assert(sizeof(BusInfo) == 276);

// One channel of one bus, for questions about the way that sound takes. Never read here.
struct RoutingInfo;

// The half of a plug-in that has buses and makes sound.
class IComponent : public IPluginBase {
public:
    static constexpr Identifier iid = MakeIdentifier(0xE831FF31, 0xF2D54301, 0x928EBBEE, 0x25697802);

    virtual Result getControllerClassId(char* classId) = 0;
    virtual Result setIoMode(int32_t mode) = 0;
    virtual int32_t getBusCount(MediaType media, BusDirection direction) = 0;
    virtual Result getBusInfo(MediaType media, BusDirection direction, int32_t index, BusInfo& info) = 0;
    virtual Result getRoutingInfo(RoutingInfo& input, RoutingInfo& output) = 0;
    virtual Result activateBus(MediaType media, BusDirection direction, int32_t index, uint8_t state) = 0;
    virtual Result setActive(uint8_t state) = 0;
    virtual Result setState(IBStream* state) = 0;
    virtual Result getState(IBStream* state) = 0;
};

// Hosts connect component and controller through this, so that the two can send each other messages.
class IConnectionPoint : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x70A4156F, 0x6E6E4026, 0x989148BF, 0xAA60D8D1);

    virtual Result connect(IConnectionPoint* other) = 0;
    virtual Result disconnect(IConnectionPoint* other) = 0;
    virtual Result notify(FUnknown* message) = 0;
};

} // namespace Steinberg::Vst
