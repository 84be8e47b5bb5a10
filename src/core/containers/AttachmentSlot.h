#pragma once

#include "core/YObject.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <utility>

// What others hang on an object without a field of their own in it: nothing, a number, somebody else's
// object, or an object that goes with the slot.
class AttachmentSlot {
public:
    AttachmentSlot() = default;
    explicit AttachmentSlot(std::integral auto number)
        : kind(Kind::Borrowed)
        , number(static_cast<int64_t>(number))
    {
    }
    explicit AttachmentSlot(YObject* borrowed)
        : kind(Kind::Borrowed)
        , object(borrowed)
    {
    }
    explicit AttachmentSlot(std::unique_ptr<YObject> owned)
        : kind(Kind::Owned)
        , object(owned.release())
    {
    }
    AttachmentSlot(AttachmentSlot&& other) noexcept
        : kind(std::exchange(other.kind, Kind::Empty))
        , number(other.number)
        , object(other.object)
    {
    }
    AttachmentSlot& operator=(AttachmentSlot other) noexcept
    {
        std::swap(kind, other.kind);
        std::swap(number, other.number);
        std::swap(object, other.object);
        return *this;
    }
    ~AttachmentSlot()
    {
        if (kind == Kind::Owned) {
            delete object;
        }
    }

    bool IsEmpty() const { return kind == Kind::Empty; }
    int64_t GetNumber() const { return number; }

    // The caller knows the type from the place where it found the slot.
    template <typename T> T* GetObject() const { return static_cast<T*>(object); }

private:
    enum class Kind : int32_t { Empty = 0, Borrowed = 1, Owned = 2 };

    Kind kind = Kind::Empty;
    int64_t number = 0;
    YObject* object = nullptr;
};
