#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>

// Both leave the array as it was.
[[noreturn]] void ThrowIndexOutOfRange();
[[noreturn]] void ThrowOutOfMemory();

// The slots that an array of `count` elements has: the next power of two.
constexpr int32_t CapacityFor(int32_t count)
{
    return count <= 0 ? 0 : static_cast<int32_t>(std::bit_ceil(static_cast<uint32_t>(count)));
}

// The growable sequence of the whole system, with its elements by value. Indexes given to [] are not checked.
template <typename T> class YArray {
public:
    YArray() = default;
    YArray(const YArray& other)
        : YArray()
    {
        if (other.count > 0) {
            Reallocate(CapacityFor(other.count));
            std::uninitialized_copy(other.begin(), other.end(), items);
            count = other.count;
        }
    }
    YArray(YArray&& other) noexcept { Swap(other); }
    YArray& operator=(const YArray& other)
    {
        if (this != &other) {
            YArray copy(other); // first, since the other may stand inside one of these elements
            Swap(copy);
        }
        return *this;
    }
    YArray& operator=(YArray&& other) noexcept
    {
        YArray moved(std::move(other));
        Swap(moved);
        return *this;
    }
    ~YArray() { Clear(); }

    int32_t GetCount() const { return count; }
    int32_t GetCapacity() const { return capacity; }
    bool IsEmpty() const { return count == 0; }
    T* GetItems() { return items; }
    const T* GetItems() const { return items; }
    T& operator[](int32_t index) { return items[index]; }
    const T& operator[](int32_t index) const { return items[index]; }
    T* begin() { return items; }
    T* end() { return items + count; }
    const T* begin() const { return items; }
    const T* end() const { return items + count; }

    T& Add(T item)
    {
        Reserve(int64_t{count} + 1);
        return *new (items + count++) T(std::move(item));
    }

    // An index beyond the ends is taken as the end it passed. Returns the index used.
    int32_t Insert(int32_t index, T item)
    {
        index = std::clamp(index, 0, count);
        Add(std::move(item));
        std::rotate(items + index, items + count - 1, items + count);
        return index;
    }

    // Throws "Index out of range." and changes nothing for a bad index.
    void RemoveAt(int32_t index)
    {
        if (index < 0 || index >= count) {
            ThrowIndexOutOfRange();
        }
        std::move(items + index + 1, items + count, items + index);
        SetCount(count - 1);
    }

    // New elements of plain types hold nothing meaningful. Shrinking gives memory back.
    void SetCount(int32_t newCount)
    {
        newCount = std::max(newCount, 0);
        if (newCount > count) {
            Reserve(newCount);
            if constexpr (!std::is_trivially_default_constructible_v<T>) {
                std::uninitialized_value_construct(items + count, items + newCount);
            }
            count = newCount;
        } else {
            std::destroy(items + newCount, items + count);
            count = newCount;
            if (CapacityFor(count) != capacity) {
                Reallocate(CapacityFor(count));
            }
        }
    }

    // Makes room ahead of time, for code that must not allocate later. Removing an element gives it back.
    void Reserve(int64_t slots)
    {
        if (slots > (int64_t{1} << 30)) {
            ThrowOutOfMemory();
        }
        if (slots > capacity) {
            Reallocate(CapacityFor(static_cast<int32_t>(slots)));
        }
    }

    void Clear()
    {
        std::destroy(items, items + count);
        std::free(items);
        items = nullptr;
        capacity = count = 0;
    }

    void Swap(YArray& other) noexcept
    {
        std::swap(capacity, other.capacity);
        std::swap(items, other.items);
        std::swap(count, other.count);
    }

private:
    void Reallocate(int32_t slots)
    {
        if (slots == 0) {
            std::free(items);
            items = nullptr;
            capacity = 0;
            return;
        }
        const size_t size = static_cast<size_t>(slots) * sizeof(T);
        if constexpr (std::is_trivially_copyable_v<T>) {
            void* block = std::realloc(static_cast<void*>(items), size);
            if (!block) {
                ThrowOutOfMemory();
            }
            items = static_cast<T*>(block);
        } else {
            T* block = static_cast<T*>(std::malloc(size));
            if (!block) {
                ThrowOutOfMemory();
            }
            std::uninitialized_move(items, items + count, block);
            std::destroy(items, items + count);
            std::free(items);
            items = block;
        }
        capacity = slots;
    }

    int32_t capacity = 0;
    T* items = nullptr;
    int32_t count = 0;
};
