#pragma once

#include <ctime>
#include <fstream>

// What the process uses of the machine. Times are the processor's, so other load hardly changes them.

inline double GetClockSeconds(clockid_t clock)
{
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

inline double GetThreadSeconds() { return GetClockSeconds(CLOCK_THREAD_CPUTIME_ID); }

inline double GetProcessSeconds() { return GetClockSeconds(CLOCK_PROCESS_CPUTIME_ID); }

inline double GetResidentMegabytes()
{
    constexpr double kPage = 4096;
    std::ifstream pages("/proc/self/statm");
    double total = 0, resident = 0;
    pages >> total >> resident;
    return resident * kPage / 1e6;
}
