#include "io/module/Module.h"

#include "core/Globals.h"
#include "core/YException.h"

#include <utility>

[[gnu::init_priority(kIOGlobals)]] static YLock creationLock; // guards both of the following
static Module* instance = nullptr;
static int32_t holds = 0;

void Module::Initialize()
{
    SetDocumentationPrefix("DocEffects");
    ControlDefaultFlag = true;
    YWindowsModule::Initialize();
    if (DocumentationInsertFiles.IsEmpty()) {
        for (const char* file : {"C:/GENDOC_LFO.txt", "C:/GENDOC_MULTIPARAM.txt", "C:/GENDOC_MIDI.txt"}) {
            DocumentationInsertFiles.Add(file);
        }
    }
}

void EnsureModuleInstance() { GetModuleInstance(); }

Module& GetModuleInstance()
{
    const YLockGuard guard(creationLock);
    if (!instance) {
        instance = new Module;
        try {
            instance->Initialize();
        } catch (...) {
            DestroyModuleInstance();
            throw;
        }
    }
    return *instance;
}

void DestroyModuleInstance()
{
    const YLockGuard guard(creationLock);
    RunGuarded("DestroyModuleInstance", [] { delete std::exchange(instance, nullptr); });
}

YModuleHold::YModuleHold()
{
    const YLockGuard guard(creationLock);
    EnsureModuleInstance();
    ++holds;
}

YModuleHold::~YModuleHold()
{
    const YLockGuard guard(creationLock);
    if (--holds == 0) {
        DestroyModuleInstance();
    }
}
