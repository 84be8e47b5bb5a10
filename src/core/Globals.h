#pragma once

#include "core/ProcessorFeatures.h"
#include "core/YRandom.h"
#include "core/text/YStringList.h"
#include "core/threads/YBlockLock.h"
#include "core/threads/YEventLock.h"
#include "core/threads/YEventProcessor.h"

#include <atomic>

// What all instances of the plug-in in one process share, from the loading of the library to its unloading.

// When the globals of each folder are made (init_priority); they are destroyed the other way round. Each
// folder defines its own in one file, since the order holds within a file but not between two.
inline constexpr int kCoreGlobals = 1000;
inline constexpr int kIOGlobals = 2000;
inline constexpr int kLibraryEntry = 60000; // attaches last and detaches first

// The ends of the logarithmic frequency axis: the decimal logarithms of 20 Hz and 20 kHz.
inline constexpr double LogFrequencyMin = 1.3010299956639813;
inline constexpr double LogFrequencyMax = 4.301029995663981;

// Note 60 in Hz: 440 * 2^0.25.
inline constexpr double NoteReferenceFrequency = 523.2511306011972;

// Held briefly: all instances wait for them, their audio threads too.
extern YBlockLock ModulatorsLock;
extern YBlockLock MultiParametersLock;

extern YRandom<uint32_t> SharedRandom;
uint64_t NextSignalGeneratorSeed();

// Further text files that the documentation takes in.
extern YStringList DocumentationInsertFiles;

extern YProcessorFeatures ProcessorFeatures;

// Threads that are still there when this is set are ended by force.
extern std::atomic<bool> LibraryUnloading;
