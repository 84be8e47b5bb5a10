#pragma once

#include "core/Memory.h"
#include "core/text/YString.h"
#include "core/threads/YSynchronizer.h"

class YModule;

// The library's own handle, known from its loading on.
extern HANDLE LibraryInstance;

// What a host of the same framework shares with a library it has loaded. The layout is fixed.
struct YLibraryInitRecord {
    const YAllocatorTable* allocators;
    YSynchronizer* eventLock;
    YString name;
};
static_assert(sizeof(YLibraryInitRecord) == 32);

// Takes over what the host shares and gives the library's module; null when it cannot be made.
extern "C" [[gnu::visibility("default")]] YModule* YLibraryDLLInitialize(YLibraryInitRecord* record);
