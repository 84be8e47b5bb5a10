#pragma once

#include <atomic>

// A plain value that one thread sets while others read it. Nothing else is ordered by it. Editors bind the
// variable itself through a YValueStorage, which goes the same way.
template <typename T> class YSharedValue {
public:
    YSharedValue(T value = T{})
        : value(value)
    {
    }
    YSharedValue(const YSharedValue& other)
        : value(other)
    {
    }
    YSharedValue& operator=(const YSharedValue& other) { return *this = static_cast<T>(other); }

    operator T() const { return std::atomic_ref<T>(value).load(std::memory_order_relaxed); }
    YSharedValue& operator=(T newValue)
    {
        std::atomic_ref<T>(value).store(newValue, std::memory_order_relaxed);
        return *this;
    }

    T* GetVariable() { return &value; }

private:
    mutable T value; // std::atomic_ref takes no constants
};
