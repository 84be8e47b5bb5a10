/*
 * Describes a library and its classes to a host in records of fixed layout, and makes objects by
 * class id. A host counts the classes, asks for the record at an index and names the class it
 * wants to createInstance. Each later interface derives from the one before and only appends
 * methods, so the older calls keep their slots.
 */
#pragma once

#include "vst3/FUnknown.h"

namespace Steinberg {

struct PFactoryInfo {
    enum Flags : int32_t { Unicode = 16 };

    char vendor[64];
    char url[256];
    char email[128];
    int32_t flags;
};
static_assert(sizeof(PFactoryInfo) == 452);

struct PClassInfo {
    static constexpr int32_t kManyInstances = 0x7FFFFFFF;

    Identifier cid;
    int32_t cardinality;
    char category[32];
    char name[64];
};
static_assert(sizeof(PClassInfo) == 116);

struct PClassInfo2 : PClassInfo {
    uint32_t classFlags;
    char subCategories[128];
    char vendor[64];
    char version[64];
    char sdkVersion[64];
};
// The 116 bytes of the base come first, then 4 + 128 + 3 x 64 = 324.
static_assert(sizeof(PClassInfo2) == 440);

// Not derived from PClassInfo, because the name takes 128 bytes here instead of 64 and moves what
// follows.
struct PClassInfoW {
    Identifier cid;
    int32_t cardinality;
    char category[32];
    char16_t name[64];
    uint32_t classFlags;
    char subCategories[128];
    char16_t vendor[64];
    char16_t version[64];
    char16_t sdkVersion[64];
};
static_assert(sizeof(PClassInfoW) == 696);

// Tells a host which classes the library holds, and makes their objects.
class IPluginFactory : public FUnknown {
public:
    static constexpr Identifier iid = MakeIdentifier(0x7A4D811C, 0x52114A1F, 0xAED9D2EE, 0x0B43BF9F);

    virtual Result getFactoryInfo(PFactoryInfo* info) = 0;
    virtual int32_t countClasses() = 0;
    virtual Result getClassInfo(int32_t index, PClassInfo* info) = 0;
    virtual Result createInstance(const char* classId, const char* interfaceId, void** object) = 0;
};

class IPluginFactory2 : public IPluginFactory {
public:
    static constexpr Identifier iid = MakeIdentifier(0x0007B650, 0xF24B4C0B, 0xA464EDB9, 0xF00B2ABB);

    virtual Result getClassInfo2(int32_t index, PClassInfo2* info) = 0;
};

class IPluginFactory3 : public IPluginFactory2 {
public:
    static constexpr Identifier iid = MakeIdentifier(0x4555A2AB, 0xC1234E57, 0x9B122910, 0x36878931);

    virtual Result getClassInfoUnicode(int32_t index, PClassInfoW* info) = 0;
    virtual Result setHostContext(FUnknown* context) = 0;
};

} // namespace Steinberg
