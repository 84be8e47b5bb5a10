#pragma once

#include "core/text/YCharBuffer.h"
#include "core/text/YString.h"

#include <memory>

class YStream;

// The buffered source of a text that is read line by line; the codec may change between lines.
class YTextReader {
public:
    YTextReader(YStream& source, int32_t capacity);

    // The next byte, or -1 at the end. A source that fails has ended as well.
    int ReadByte() { return position < filled || FillBuffer() ? buffer[position++] : -1; }

private:
    bool FillBuffer();

    YStream& source;
    std::unique_ptr<uint8_t[]> buffer;
    int32_t capacity;
    int32_t filled = 0;
    int32_t position = 0;
};

// The buffered target of a text. Its owner flushes it at the end; what it still holds when it goes away is
// dropped.
class YTextWriter {
public:
    YTextWriter(YStream& target, int32_t capacity);

    void WriteByte(uint8_t byte)
    {
        if (filled == capacity) {
            Flush();
        }
        buffer[filled++] = byte;
    }
    void Flush();

private:
    YStream& target;
    std::unique_ptr<uint8_t[]> buffer;
    int32_t capacity;
    int32_t filled = 0;
};

namespace YEncoding {

// Turns text into bytes and back. Codecs are static and without state: nobody owns one.
class Codec {
public:
    virtual YString GetName() const = 0;
    virtual YString Decode(const YCharBuffer& bytes) const = 0;
    virtual YCharBuffer Encode(const YString& text, bool terminated) const = 0;

    // The byte-order mark, straight from and to the bare stream.
    virtual void ReadHeader(YStream& source) const = 0;
    virtual void WriteHeader(YStream& target) const = 0;

    // One line without its end; false when nothing was left.
    virtual bool ReadText(YTextReader& reader, YString& line) const = 0;
    virtual void WriteText(YTextWriter& writer, const YString& text) const = 0;
    void WriteLine(YTextWriter& writer, const YString& text) const;

protected:
    ~Codec() = default;
};

// Throws "No codec found for encoding {0}." for an unknown name.
const Codec& GetCodec(const YString& name);

} // namespace YEncoding
