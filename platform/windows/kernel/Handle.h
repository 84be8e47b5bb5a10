#pragma once

#include <cstdint>

// What a HANDLE of something that can be waited for points at: a mutex, a semaphore, a thread or a process.
// CloseHandle deletes it.
class Handle {
public:
    virtual ~Handle() = default;

    // Answers like WaitForSingleObject.
    virtual uint32_t Wait(uint32_t milliseconds) = 0;
};
