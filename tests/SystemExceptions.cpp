/*
 * Routes exceptions that host entries swallow to one listener: normally it fails the running test,
 * and while an ExpectSystemExceptions lives it counts them instead.
 */
#include "tests/SystemExceptions.h"

#include "core/YException.h"

#include <gtest/gtest.h>

#include <atomic>
#include <exception>

static void FailTest(const char* entry)
{
    // The bare throw raises the current exception again to learn its type, so this has to be
    // called from inside a handler; without a current exception it ends the process.
    try {
        throw;
    } catch (const std::exception& exception) {
        ADD_FAILURE() << entry << " swallows an exception: " << exception.what();
    } catch (...) {
        ADD_FAILURE() << entry << " swallows an exception.";
    }
}

static const bool isListening = (ListenToSystemExceptions(FailTest), true);

static std::atomic<int> expectedCount;

ExpectSystemExceptions::ExpectSystemExceptions()
{
    expectedCount = 0;
    ListenToSystemExceptions([](const char*) { ++expectedCount; });
}

ExpectSystemExceptions::~ExpectSystemExceptions()
{
    ListenToSystemExceptions(FailTest);
    EXPECT_GT(expectedCount, 0) << "no exception was swallowed";
}
