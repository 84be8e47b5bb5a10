#include "core/YException.h"

#include <atomic>

static std::atomic<SystemExceptionListener> systemExceptionListener = nullptr;

void ListenToSystemExceptions(SystemExceptionListener listener) { systemExceptionListener = listener; }

void ReportSystemException(const char* entry)
{
    if (const SystemExceptionListener listener = systemExceptionListener) {
        listener(entry);
    }
}
