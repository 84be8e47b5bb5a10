#pragma once

#include "vst3/IPluginFactory.h"

#include <atomic>
#include <vector>

namespace Steinberg {

// The factory that the library's entry point hands to hosts. The last release deletes it.
class CPluginFactory final : public IPluginFactory3 {
public:
    // Answers a new object with one reference, or null when it can't be made.
    using CreateFunction = FUnknown* (*)(void* context);

    // The factory that all callers of the entry point share. Whoever makes it sets this; its end clears it.
    static inline CPluginFactory* shared = nullptr;

    explicit CPluginFactory(const PFactoryInfo& info)
        : factoryInfo(info)
    {
    }

    void registerClass(const PClassInfo2& info, CreateFunction create, void* context);

    Result queryInterface(const char* interfaceId, void** object) override;
    uint32_t addRef() override;
    uint32_t release() override;

    Result getFactoryInfo(PFactoryInfo* info) override;
    int32_t countClasses() override;
    Result getClassInfo(int32_t index, PClassInfo* info) override;
    Result createInstance(const char* classId, const char* interfaceId, void** object) override;
    Result getClassInfo2(int32_t index, PClassInfo2* info) override;
    Result getClassInfoUnicode(int32_t index, PClassInfoW* info) override;
    Result setHostContext(FUnknown* context) override;

private:
    struct Class {
        PClassInfo2 info;
        CreateFunction create;
        void* context;
    };

    ~CPluginFactory();
    const PClassInfo2* classInfoAt(int32_t index) const;

    PFactoryInfo factoryInfo;
    std::vector<Class> classes;
    std::atomic<uint32_t> references = 1;
};

} // namespace Steinberg
