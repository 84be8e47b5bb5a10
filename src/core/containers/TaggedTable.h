#pragma once

#include "core/containers/AttachmentSlot.h"

#include <array>

// Four letters as they stand in memory.
constexpr int32_t MakeTag(const char (&letters)[5])
{
    return letters[0] | letters[1] << 8 | letters[2] << 16 | letters[3] << 24;
}

[[noreturn]] void ThrowTableFull();

// The attachments of one object, each under the tag of whoever hung it there. The table lives inside the
// object and allocates nothing. It takes no lock.
template <int32_t kSlots> class TaggedTable {
    static_assert((kSlots & (kSlots - 1)) == 0);

public:
    const AttachmentSlot* Find(int32_t tag) const // null when absent
    {
        const int32_t index = FindSlot(tag, tag);
        return index < 0 ? nullptr : &slots[index].attachment;
    }

    // Takes the place of what hung there under the same tag.
    void Attach(int32_t tag, AttachmentSlot attachment)
    {
        int32_t index = FindSlot(tag, tag);
        if (index < 0) {
            index = FindSlot(tag, kFree);
        }
        if (index < 0) {
            ThrowTableFull();
        }
        slots[index].tag = tag;
        slots[index].attachment = std::move(attachment);
    }

    void Detach(int32_t tag)
    {
        if (const int32_t index = FindSlot(tag, tag); index >= 0) {
            slots[index].tag = kFree;
            slots[index].attachment = {};
        }
    }

private:
    static constexpr int32_t kFree = -1;

    struct Slot {
        int32_t tag = kFree;
        AttachmentSlot attachment;
    };

    // Looks all round from the home slot of the tag, since a freed slot may stand before the one that is
    // looked for.
    int32_t FindSlot(int32_t homeTag, int32_t wanted) const
    {
        const int32_t home = homeTag ^ homeTag >> 8 ^ homeTag >> 16 ^ homeTag >> 24;
        for (int32_t step = 0; step < kSlots; ++step) {
            const int32_t index = (home + step) & (kSlots - 1);
            if (slots[index].tag == wanted) {
                return index;
            }
        }
        return -1;
    }

    std::array<Slot, kSlots> slots;
};

using TaggedTable8 = TaggedTable<8>;
using TaggedTable16 = TaggedTable<16>;
