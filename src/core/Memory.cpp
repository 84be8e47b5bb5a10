#include "core/Memory.h"

#include "core/YException.h"
#include "core/containers/YArray.h"

#include <cstdlib>

namespace {

void* CheckMemory(void* block)
{
    if (!block) {
        ThrowOutOfMemory();
    }
    return block;
}

} // namespace

YAllocatorTable AllocatorTable = {AllocateMemory, FreeMemory, ReallocateMemory, [] {}, [] {}};

void* AllocateMemory(size_t size) { return CheckMemory(std::malloc(size)); }

void FreeMemory(void* block)
{
    if (!block) {
        throw YException("NULL cannot be released.");
    }
    std::free(block);
}

void* ReallocateMemory(void* block, size_t size)
{
    if (size == 0) {
        if (block) {
            AllocatorTable.free(block);
        }
        return nullptr;
    }
    if (!block) {
        return AllocatorTable.allocate(size);
    }
    if (AllocatorTable.reallocate != ReallocateMemory) {
        return AllocatorTable.reallocate(block, size);
    }
    return CheckMemory(std::realloc(block, size));
}
