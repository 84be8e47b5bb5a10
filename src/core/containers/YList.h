#pragma once

#include "core/containers/YArray.h"

// Whether removing an item from a list deletes it or only lets it go.
enum class YListItem { Delete, Keep };

// A growable sequence that owns its items, which stay at their addresses while the list moves.
template <typename T> class YList {
public:
    YList() = default;
    YList(const YList& other)
        : YList()
    {
        AppendAll(other);
    }
    YList(YList&& other) noexcept = default;
    YList& operator=(const YList& other)
    {
        if (this != &other) {
            YList copy(other); // first, since the other may belong to one of these items
            items.Swap(copy.items);
        }
        return *this;
    }
    YList& operator=(YList&& other) noexcept
    {
        YList moved(std::move(other));
        items.Swap(moved.items);
        return *this;
    }
    ~YList() { Clear(); }

    int32_t GetCount() const { return items.GetCount(); }
    int32_t GetCapacity() const { return items.GetCapacity(); }
    bool IsEmpty() const { return items.IsEmpty(); }
    T* operator[](int32_t index) const { return items[index]; }
    T* const* begin() const { return items.begin(); }
    T* const* end() const { return items.end(); }
    T** GetItems() { return items.GetItems(); } // for sorting, which swaps the pointers

    T* Add(std::unique_ptr<T> item)
    {
        items.Add(item.get());
        return item.release();
    }

    int32_t Insert(int32_t index, std::unique_ptr<T> item)
    {
        index = items.Insert(index, item.get());
        item.release();
        return index;
    }

    // Throws "Index out of range." and changes nothing for a bad index.
    void RemoveAt(int32_t index, YListItem fate = YListItem::Delete)
    {
        if (index < 0 || index >= GetCount()) {
            ThrowIndexOutOfRange();
        }
        std::unique_ptr<T> item(items[index]);
        items.RemoveAt(index);
        if (fate == YListItem::Keep) {
            item.release();
        }
    }

    // Both indexes must exist.
    void MoveItem(int32_t from, int32_t to)
    {
        if (to < 0 || to >= GetCount() || from < 0 || from >= GetCount()) {
            ThrowIndexOutOfRange();
        }
        T** const first = items.begin() + std::min(from, to);
        T** const end = items.begin() + std::max(from, to) + 1;
        std::rotate(first, from < to ? first + 1 : end - 1, end);
    }

    void Clear(YListItem fate = YListItem::Delete)
    {
        YArray<T*> old;
        old.Swap(items);
        if (fate == YListItem::Delete) {
            for (T* item : old) {
                delete item;
            }
        }
    }

    // Appends copies of the other list's items.
    void AppendAll(const YList& other)
    {
        items.Reserve(int64_t{GetCount()} + other.GetCount());
        for (const T* item : other) {
            Add(std::make_unique<T>(*item));
        }
    }

    // Hands all items over to the end of the target; an empty one takes the whole block.
    void MoveAllTo(YList& target)
    {
        if (target.IsEmpty()) {
            target.items = std::move(items);
            return;
        }
        target.items.Reserve(int64_t{target.GetCount()} + GetCount());
        for (T* item : items) {
            target.items.Add(item);
        }
        items.Clear();
    }

private:
    YArray<T*> items;
};
