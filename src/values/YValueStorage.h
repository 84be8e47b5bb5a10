#pragma once

#include <atomic>

// Where a value lives: in the storage itself, or in a variable of the object that is being edited. The sound
// thread may read that variable at the same time.
template <typename T> class YValueStorage {
public:
    YValueStorage(T value = T{})
        : own(value)
        , target(&own)
        , assigned(true)
    {
    }
    // Without a variable the storage holds a value of its own that nobody has set.
    YValueStorage(T* variable)
        : target(variable ? variable : &own)
        , assigned(variable != nullptr)
    {
    }
    // Else a storage of bool would take any other pointer for the value true.
    template <typename Other> YValueStorage(Other* variable) = delete;
    YValueStorage(const YValueStorage& other)
        : own(other.own)
        , target(other.IsOutside() ? other.target : &own)
        , assigned(other.assigned)
    {
    }
    YValueStorage& operator=(const YValueStorage&) = delete;

    // Takes over the source's variable, or else its value; a source that nobody has set ends the binding.
    // Tells whether anything changed.
    bool Bind(const YValueStorage& source)
    {
        const T* const oldTarget = target;
        const T oldValue = Get();
        if (source.IsOutside()) {
            target = source.target;
            assigned = true;
        } else if (source.assigned) {
            Set(source.own);
        } else {
            target = &own;
        }
        return target != oldTarget || Get() != oldValue;
    }

    bool IsOutside() const { return target != &own; }
    bool IsAssigned() const { return assigned; }

    T Get() const { return std::atomic_ref<T>(*target).load(std::memory_order_relaxed); }
    void Set(T value)
    {
        std::atomic_ref<T>(*target).store(value, std::memory_order_relaxed);
        assigned = true;
    }

private:
    T own{};
    T* target;
    bool assigned;
};
