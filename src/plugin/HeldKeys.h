#pragma once

#include <atomic>
#include <cstdint>

// The keys that change what a click does, as handlers get them.
struct YKey {
    enum : uint32_t { Ctrl = 16, Alt = 32, Shift = 64 };
};

// Those that are down now. The window system keeps it; none are without one.
inline constinit std::atomic<uint32_t> HeldKeys = 0;
