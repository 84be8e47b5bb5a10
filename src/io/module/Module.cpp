/*
 * Makes the module on first demand and counts the holds that keep it alive. A hold takes holdLock
 * and then creationLock, and the last one to go first runs the BeforeLastHoldGoes callback and
 * then deletes the module. A later hold makes a new one.
 */
#include "io/module/Module.h"

#include "core/Globals.h"
#include "core/YException.h"

#include <utility>

[[gnu::init_priority(kIOGlobals)]] static YLock holdLock; // taken before the other
static int32_t holds = 0;

[[gnu::init_priority(kIOGlobals)]] static YLock creationLock;
static Module* instance = nullptr;

std::atomic<void (*)()> BeforeLastHoldGoes = nullptr;

void Module::Initialize()
{
    SetDocumentationPrefix("DocEffects");
    YWindowsModule::Initialize();
    // Fixed names, like those in Documentation.cpp: the manual takes in what its authors put there.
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
            // The half-started module must go, or the next call would find the pointer set and
            // return it.
            DestroyModuleInstance();
            throw;
        }
    }
    return *instance;
}

void DestroyModuleInstance()
{
    const YLockGuard guard(creationLock);
    // Deleting null does nothing, so a call after the last hold has gone is harmless.
    RunGuarded("DestroyModuleInstance", [] { delete std::exchange(instance, nullptr); });
}

YModuleHold::YModuleHold()
{
    const YLockGuard guard(holdLock);
    // Comes before the count: when this throws, no destructor runs for the hold, and the count
    // must not have risen.
    EnsureModuleInstance();
    ++holds;
}

YModuleHold::~YModuleHold()
{
    if (LibraryUnloading) {
        return; // the module is gone, and so is the lock
    }
    const YLockGuard guard(holdLock);
    if (--holds == 0) {
        if (const auto end = BeforeLastHoldGoes.load()) {
            RunGuarded("YModuleHold::~YModuleHold", end);
        }
        DestroyModuleInstance();
    }
}
