#pragma once

#include <cstdlib>

// Counts the allocations of this thread, whoever makes them, from its construction on. A path that must not
// allocate shows a count of 0.
class AllocationCounter {
public:
    AllocationCounter()
        : start(made)
    {
    }

    int GetCount() const { return made - start; }

    static void Count(const volatile void*, size_t) { ++made; }

private:
    static inline thread_local int made = 0;
    int start;
};

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)

extern "C" int __sanitizer_install_malloc_and_free_hooks(
    void (*allocated)(const volatile void*, size_t), void (*freed)(const volatile void*));

inline const int kAllocationHook =
    __sanitizer_install_malloc_and_free_hooks(AllocationCounter::Count, [](const volatile void*) {});

#else

// These take the place of the C library's own in the whole test program; operator new ends in them too.
#define COUNTED_ALLOCATION extern "C" [[gnu::visibility("default"), gnu::used]] inline

extern "C" void* __libc_malloc(size_t size);
extern "C" void* __libc_calloc(size_t count, size_t size);
extern "C" void* __libc_realloc(void* block, size_t size);
extern "C" void* __libc_memalign(size_t alignment, size_t size);

COUNTED_ALLOCATION void* malloc(size_t size) noexcept
{
    AllocationCounter::Count(nullptr, size);
    return __libc_malloc(size);
}

COUNTED_ALLOCATION void* calloc(size_t count, size_t size) noexcept
{
    AllocationCounter::Count(nullptr, size);
    return __libc_calloc(count, size);
}

COUNTED_ALLOCATION void* realloc(void* block, size_t size) noexcept
{
    AllocationCounter::Count(nullptr, size);
    return __libc_realloc(block, size);
}

COUNTED_ALLOCATION void* aligned_alloc(size_t alignment, size_t size) noexcept
{
    AllocationCounter::Count(nullptr, size);
    return __libc_memalign(alignment, size);
}

#undef COUNTED_ALLOCATION

#endif
