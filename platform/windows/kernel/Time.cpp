/*
 * Answers the Windows time calls from the system's clocks, or from values set by StopClock and
 * StopTicks, which stand still until they are changed or cleared. The date and the ticks are
 * stopped independently.
 */
#include "windows/Windows.h"
#include "windows/kernel/Machine.h"

#include <atomic>
#include <ctime>
#include <optional>

namespace {

constinit std::optional<SYSTEMTIME> stoppedAt;
constinit std::atomic<int64_t> stoppedTicks = -1;

void GetTime(SYSTEMTIME* time, tm* (*split)(const time_t*, tm*))
{
    // The stopped time goes out unconverted, so GetSystemTime and GetLocalTime then give the same.
    if (stoppedAt) {
        *time = *stoppedAt;
        return;
    }
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    tm parts;
    split(&now.tv_sec, &parts);
    const auto word = [](long value) { return static_cast<uint16_t>(value); };
    *time = {word(parts.tm_year + 1900), word(parts.tm_mon + 1), word(parts.tm_wday), word(parts.tm_mday),
        word(parts.tm_hour), word(parts.tm_min), word(parts.tm_sec), word(now.tv_nsec / 1000000)};
}

} // namespace

void Machine::StopClock(const SYSTEMTIME* time) { stoppedAt = time ? std::optional(*time) : std::nullopt; }

void Machine::StopTicks(std::optional<uint32_t> milliseconds)
{
    stoppedTicks = milliseconds ? int64_t{*milliseconds} : -1;
}

uint32_t timeGetTime()
{
    // -1 means running; the 64-bit type leaves room for it beside every 32-bit tick value.
    if (const int64_t ticks = stoppedTicks; ticks >= 0) {
        return static_cast<uint32_t>(ticks);
    }
    timespec now;
    clock_gettime(CLOCK_MONOTONIC, &now);
    // Wraps to 0 after 2^32 ms, about 49.7 days.
    return static_cast<uint32_t>(now.tv_sec * 1000 + now.tv_nsec / 1000000);
}

void GetSystemTime(SYSTEMTIME* time) { GetTime(time, gmtime_r); }

void GetLocalTime(SYSTEMTIME* time) { GetTime(time, localtime_r); }
