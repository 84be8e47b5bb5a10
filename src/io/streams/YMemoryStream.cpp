/*
 * Holds bytes in a buffer that may be longer than the stream: size marks where the content ends,
 * position where the next read or write starts, and 0 <= position <= size holds after each call.
 * Writing past the buffer's end grows it first. Reading and seeking stop at size, so spare bytes
 * behind it are not handed out.
 */
#include "io/streams/YMemoryStream.h"

#include "core/containers/YArray.h"

#include <algorithm>
#include <climits>
#include <cstring>

void YMemoryStream::Attach(const void* block, int32_t blockSize)
{
    ShareBuffer(YCharBuffer::Borrow(block, blockSize));
}

void YMemoryStream::ShareBuffer(const YCharBuffer& shared)
{
    buffer = shared;
    size = buffer.GetSize();
    position = 0;
}

void YMemoryStream::Reset() { ShareBuffer(YCharBuffer()); }

void YMemoryStream::Compact()
{
    if (size == 0) {
        Reset();
    } else {
        buffer.Resize(size);
    }
}

void YMemoryStream::SetCapacity(int64_t needed)
{
    if (needed > INT_MAX) {
        ThrowOutOfMemory();
    }
    int64_t capacity = buffer.GetSize();
    if (needed == capacity) {
        return;
    }
    if (capacity == 0) {
        capacity = needed;
    }
    // Doubling spares a resize for each small write: from 100 bytes, a need of 250 goes over 200
    // to 400. The sum is kept in 64 bits, so passing INT_MAX does not overflow before it is cut
    // back below.
    while (capacity < needed) {
        capacity *= 2;
    }
    buffer.Resize(static_cast<int>(std::min<int64_t>(capacity, INT_MAX)));
    size = static_cast<int32_t>(std::min<int64_t>(size, needed));
    position = static_cast<int32_t>(std::min<int64_t>(position, needed));
}

void YMemoryStream::Write(const void* bytes, int32_t count)
{
    if (count <= 0) {
        return;
    }
    const int64_t end = int64_t{position} + count;
    if (end > buffer.GetSize()) {
        SetCapacity(end);
    }
    // Fetched after any growth, as a resize may move the bytes.
    std::memcpy(buffer.MakeWritable() + position, bytes, count);
    position = static_cast<int32_t>(end);
    size = std::max(size, position);
}

int32_t YMemoryStream::Read(void* target, int32_t count)
{
    count = std::min(count, size - position);
    if (count > 0) {
        std::memcpy(target, GetCurrentData(), count);
        position += count;
    }
    return count;
}

YLineResult YMemoryStream::ReadLine(char* line, int32_t lineSize)
{
    if (position >= size) {
        *line = 0;
        return YLineResult::EndOfStream;
    }
    // One byte is kept for the closing zero. With a lineSize of 4, "abcd\n" gives "abc" as
    // BufferFull, and the next call gives "d" as Line.
    const char* const lineEnd = line + lineSize - 1;
    const uint8_t* const bytes = buffer.GetBytes();
    while (position < size) {
        const char byte = static_cast<char>(bytes[position++]);
        if (byte == '\n') {
            break;
        }
        if (byte == '\r') {
            continue;
        }
        *line++ = byte;
        if (line == lineEnd) {
            *line = 0;
            return YLineResult::BufferFull;
        }
    }
    *line = 0;
    return YLineResult::Line;
}

void YMemoryStream::Seek(int64_t offset, YSeekOrigin origin)
{
    int64_t target = offset;
    switch (origin) {
    case YSeekOrigin::Start: break;
    case YSeekOrigin::Current: target += position; break;
    case YSeekOrigin::End: target += size; break;
    default: ThrowInvalidSeekOrigin();
    }
    position = static_cast<int32_t>(std::clamp<int64_t>(target, 0, size));
}
