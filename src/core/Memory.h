#pragma once

#include <cstddef>

// The memory functions that libraries of the same framework exchange at start-up.
struct YAllocatorTable {
    void* (*allocate)(size_t size);
    void (*free)(void* block);
    void* (*reallocate)(void* block, size_t size);
    void (*hook1)();
    void (*hook2)();
};

extern YAllocatorTable AllocatorTable;

void* AllocateMemory(size_t size);
void FreeMemory(void* block);
void* ReallocateMemory(void* block, size_t size); // size 0 frees and gives null
