#pragma once

#include "core/YObject.h"
#include "core/text/YString.h"

enum class YSeekOrigin : int32_t { Start = 0, Current = 1, End = 2 };

// Whether YStream::ReadLine met the end of the line, filled the buffer first, or found nothing left to read.
enum class YLineResult { Line = 0, BufferFull = 1, EndOfStream = 2 };

// A stream of bytes: a file, memory, hexadecimal text, compressed data, a digest, a connection. What a stream
// does not support throws "Service "{0}" is not implemented.".
class YStream : public YObject {
public:
    virtual YStream& GetSubstream();

    virtual void Write(const void* bytes, int32_t count); // all of them, or it throws
    virtual void WriteZeros(int32_t count);
    virtual int32_t Read(void* buffer, int32_t count); // fewer only at the end of the data

    // At most size - 1 bytes, always ended by a zero byte. A line feed or a zero ends the line, carriage
    // returns vanish.
    virtual YLineResult ReadLine(char* buffer, int32_t size);

    virtual void WriteString(const YString& text); // as UTF-8
    virtual void WriteLine(const YString& text);

    // By default forward only, by reading.
    virtual void Seek(int64_t offset, YSeekOrigin origin);
    virtual int64_t GetPosition();
    virtual void Flush();
    virtual bool IsEnd();
    virtual void Truncate();
    virtual int64_t GetSize();
    virtual bool IsOpen();

    void CopyTo(YStream& target);
};

// A line of any length, each byte as one unit; false at the end of the stream.
bool ReadTextLine(YStream& stream, YString& text);
YString ReadRequiredLine(YStream& stream);

void ReadRequired(YStream& stream, void* buffer, int32_t count); // throws when there are fewer bytes

// For readers that got fewer bytes than their data needs.
[[noreturn]] void ThrowStreamReadError();

// For readers whose data makes no sense: "Invalid file contents. " and the reason.
[[noreturn]] void ThrowInvalidContents(const char* reason);

// For Seek with an origin that is none of the three.
[[noreturn]] void ThrowInvalidSeekOrigin();
