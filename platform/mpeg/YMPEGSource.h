#pragma once

#include <cstdint>

// The bytes that an MPEG decoder reads. A user of the decoder derives from it to wrap a stream, and keeps the
// defaults of what that stream has no use for.
class YMPEGSource {
public:
    virtual ~YMPEGSource() = default;

    virtual int Close() { return 0; }

    // Both return how many bytes came: fewer than asked for only at the end, 0 or less when there are none.
    virtual int Read(void* buffer, int count) = 0;
    virtual int Peek(void* buffer, int count) = 0;

    virtual int Write(const void* /*buffer*/, int /*count*/) { return 0; }

    // Returns where the source stands afterwards. One that can't seek stays where it is.
    virtual int64_t Seek(int64_t /*position*/) { return GetPosition(); }

    virtual int Control(int /*request*/, void* /*value*/) { return 0; }

    virtual int64_t GetPosition() = 0;

    // Reads and discards; stops early at the end.
    void Skip(int64_t count);

    bool IsEnd();
};
