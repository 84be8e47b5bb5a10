/*
 * Logs an exception that ends at a guarded entry point and then tells the listener, if one is set.
 */
#include "core/YException.h"

#include <atomic>
#include <exception>

static std::atomic<SystemExceptionListener> systemExceptionListener = nullptr;

void ListenToSystemExceptions(SystemExceptionListener listener) { systemExceptionListener = listener; }

static void LogCurrentException(const char* entry)
{
    try {
        // Rethrows the exception being handled to learn its type, so this must run inside a catch
        // block; elsewhere it would end the program.
        throw;
    } catch (const std::exception& exception) {
        WriteToLog(entry, exception.what()); // without a copy: there may be no memory left
    } catch (...) {
        WriteToLog(entry, "An exception of unknown kind.");
    }
}

void ReportSystemException(const char* entry)
{
    LogCurrentException(entry);
    // Loaded once, so that the pointer tested is the one called even if another thread changes it
    // meanwhile.
    if (const SystemExceptionListener listener = systemExceptionListener) {
        listener(entry);
    }
}
