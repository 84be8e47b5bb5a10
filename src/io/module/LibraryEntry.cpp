/*
 * Ties the library's start and end to one static object and hands its module to a host of the same
 * framework. Loading does not make the module; the first request does.
 */
#include "io/module/LibraryEntry.h"

#include "core/Globals.h"
#include "core/YException.h"
#include "io/module/Module.h"

#include "ipp/ipp.h"

HANDLE LibraryInstance = nullptr;

namespace {

template <typename Action> void RunEntry(const Action& action)
{
    // An exception that left a static constructor or destructor would end the process.
    try {
        action();
    } catch (...) {
        MessageBoxW(
            nullptr, u"Fatal exception occurred. Please contact the developer.", nullptr, MB_ICONWARNING);
    }
}

// Attaches after all other globals are there, and detaches before the first of them goes.
class LibraryEntry {
public:
    LibraryEntry()
    {
        RunEntry([] {
            ProcessorFeatures = GetProcessorFeatures(ReadCpuidFeaturesECX(), ReadCpuidFeaturesEDX());
            ippStaticInit();
            LibraryInstance = GetModuleHandleW(nullptr);
        });
    }

    ~LibraryEntry()
    {
        // Set first, so that holds which go later leave the destroyed locks alone.
        LibraryUnloading = true;
        RunEntry(DestroyModuleInstance);
    }
};

[[gnu::init_priority(kLibraryEntry)]] const LibraryEntry entry;

} // namespace

YModule* YLibraryDLLInitialize(YLibraryInitRecord* record)
{
    YModule* module = nullptr;
    RunGuarded("YLibraryDLLInitialize", [&] {
        // Set before the module is made, so that its construction already finds what the host
        // shares.
        AllocatorTable = *record->allocators;
        GlobalEventLock = record->eventLock;
        module = &GetModuleInstance();
    });
    return module;
}
