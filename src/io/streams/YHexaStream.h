#pragma once

#include "core/YStream.h"

// A stream that turns its bytes into others on their way to and from a target. The target must outlive it.
class YDispatchStream : public YStream {
public:
    explicit YDispatchStream(YStream& target)
        : target(target)
    {
    }

    void Flush() override { target.Flush(); }
    bool IsEnd() override { return target.IsEnd(); }

protected:
    YStream& target;
};

// Bytes as pairs of upper-case hexadecimal digits, the high half first. Reading takes lower case too.
class YHexaStream : public YDispatchStream {
public:
    using YDispatchStream::YDispatchStream;

    void Write(const void* bytes, int32_t count) override;
    int32_t Read(void* buffer, int32_t count) override;
    void Seek(int64_t offset, YSeekOrigin origin) override { target.Seek(offset * 2, origin); }
    int64_t GetPosition() override { return target.GetPosition() / 2; }
    int64_t GetSize() override { return target.GetSize() / 2; }
};

// The bytes from the current position on, or all of them, as upper-case hexadecimal text.
YString ReadStreamAsHexText(YStream& stream, bool fromStart);
