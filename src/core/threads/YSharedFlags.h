#pragma once

#include <atomic>
#include <cstdint>

// Flags that threads set and clear without a lock. Whoever finds one set also sees what was written before it
// was set.
class YSharedFlags {
public:
    explicit YSharedFlags(uint32_t flags)
        : flags(flags)
    {
    }
    YSharedFlags(const YSharedFlags& other)
        : flags(other.Get())
    {
    }
    YSharedFlags& operator=(const YSharedFlags& other)
    {
        flags.store(other.Get(), std::memory_order_release);
        return *this;
    }

    uint32_t Get() const { return flags.load(std::memory_order_acquire); }
    bool Has(uint32_t flag) const { return (Get() & flag) != 0; }

    void Set(uint32_t flag, bool on = true)
    {
        if (on) {
            flags.fetch_or(flag, std::memory_order_acq_rel);
        } else {
            flags.fetch_and(~flag, std::memory_order_acq_rel);
        }
    }

    // Clears the flag and tells whether it was set.
    bool Take(uint32_t flag)
    {
        return Has(flag) && (flags.fetch_and(~flag, std::memory_order_acq_rel) & flag);
    }

private:
    std::atomic<uint32_t> flags;
};
