#pragma once

#include "core/containers/AttachmentSlot.h"

#include <type_traits>

// The arguments of a call between an effect and its host: up to four numbers or addresses. Whoever is called
// may hand back an object, which goes with the record.
class YPluginCallArgs {
public:
    template <typename... Values>
    requires(sizeof...(Values) <= 4 && (std::is_scalar_v<Values> && ...)) explicit YPluginCallArgs(
        Values... values)
        : slots{MakeSlot(values)...}
    {
    }

    template <typename T = int64_t> T Get(int32_t slot) const
    {
        if constexpr (std::is_pointer_v<T>) {
            return reinterpret_cast<T>(slots[slot].GetNumber());
        } else {
            return static_cast<T>(slots[slot].GetNumber());
        }
    }

    void HandBack(int32_t slot, std::unique_ptr<YObject> object)
    {
        slots[slot] = AttachmentSlot(std::move(object));
    }
    template <typename T> T* GetObject(int32_t slot) const { return slots[slot].GetObject<T>(); }

private:
    template <typename T> static AttachmentSlot MakeSlot(T value)
    {
        static_assert(!std::is_floating_point_v<T>, "these go by their address");
        if constexpr (std::is_pointer_v<T>) {
            return AttachmentSlot(reinterpret_cast<int64_t>(value));
        } else {
            return AttachmentSlot(static_cast<int64_t>(value));
        }
    }

    AttachmentSlot slots[4];
};
