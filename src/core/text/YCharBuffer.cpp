#include "core/text/YCharBuffer.h"

#include "core/Memory.h"
#include "core/containers/YArray.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <new>
#include <utility>

namespace {

alignas(char16_t) uint8_t zeroUnit[sizeof(char16_t)] = {};

}

// All empty buffers share this record, whose own reference keeps it for good.
constinit YCharBuffer::Record YCharBuffer::noBytes = {zeroUnit, 0, 1};

YCharBuffer::YCharBuffer() noexcept
    : record(&noBytes)
{
    record->references.fetch_add(1, std::memory_order_relaxed);
}

YCharBuffer YCharBuffer::Borrow(const void* data, int size)
{
    uint8_t* bytes = static_cast<uint8_t*>(const_cast<void*>(data)); // never written: see MakeWritable
    return YCharBuffer(new (AllocateMemory(sizeof(Record))) Record{bytes, size, 1});
}

YCharBuffer::YCharBuffer(const YCharBuffer& other) noexcept
    : record(other.record)
{
    record->references.fetch_add(1, std::memory_order_relaxed);
}

YCharBuffer::YCharBuffer(YCharBuffer&& other) noexcept
    : YCharBuffer()
{
    std::swap(record, other.record);
}

YCharBuffer& YCharBuffer::operator=(YCharBuffer other) noexcept
{
    std::swap(record, other.record);
    return *this;
}

YCharBuffer::~YCharBuffer()
{
    if (record->references.fetch_sub(1, std::memory_order_acq_rel) == 1) {
        std::free(record);
    }
}

uint8_t* YCharBuffer::MakeWritable()
{
    if (!IsOwn()) {
        Resize(GetSize());
    }
    return record->data;
}

void YCharBuffer::Resize(int size)
{
    const size_t needed = sizeof(Record) + static_cast<size_t>(size);
    if (IsOwn()) {
        void* block = std::realloc(static_cast<void*>(record), needed);
        if (!block) {
            ThrowOutOfMemory();
        }
        record = static_cast<Record*>(block);
    } else {
        Record* copy = new (AllocateMemory(needed)) Record{nullptr, 0, 1};
        std::memcpy(copy->GetOwnBytes(), record->data, static_cast<size_t>(std::min(size, GetSize())));
        *this = YCharBuffer(copy);
    }
    record->data = record->GetOwnBytes();
    record->size = size;
}

// Whether nobody else can see or owns the bytes.
bool YCharBuffer::IsOwn() const
{
    return record->data == record->GetOwnBytes() && record->references.load(std::memory_order_acquire) == 1;
}
