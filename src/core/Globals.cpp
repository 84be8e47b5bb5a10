#include "core/Globals.h"

#include "core/YDateTime.h"

namespace {

// A little different at each loading of the library, also within a second.
uint64_t MakeSignalGeneratorSeed()
{
    const YDateTime now = YDateTime::NowLocal();
    const auto microseconds = static_cast<uint64_t>(now.ToSeconds() * 1000000 + now.time.microseconds);
    return microseconds * (microseconds + 1) * 0xABCDEF12;
}

} // namespace

[[gnu::init_priority(kCoreGlobals)]] YBlockLock ModulatorsLock;
[[gnu::init_priority(kCoreGlobals)]] YBlockLock MultiParametersLock;

[[gnu::init_priority(kCoreGlobals)]] static YLock ownEventLock;
YSynchronizer* GlobalEventLock = &ownEventLock;
[[gnu::init_priority(kCoreGlobals)]] YEventProcessor GlobalEventProcessor;

[[gnu::init_priority(kCoreGlobals)]] YRandom<uint32_t> SharedRandom(timeGetTime());
[[gnu::init_priority(kCoreGlobals)]] static YRandom<uint64_t> signalGeneratorSeeds(MakeSignalGeneratorSeed());

uint64_t NextSignalGeneratorSeed() { return signalGeneratorSeeds.Next(); }

[[gnu::init_priority(kCoreGlobals)]] YStringList DocumentationInsertFiles;

YProcessorFeatures ProcessorFeatures;
std::atomic<bool> LibraryUnloading = false;
