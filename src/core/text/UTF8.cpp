#include "core/text/UTF8.h"

int YUTF8Encoder::EncodeWide(char16_t unit, uint8_t* bytes)
{
    const bool isLowSurrogate = unit >= 0xDC00 && unit <= 0xDFFF;
    uint32_t codePoint = unit;
    if (highSurrogate != 0) {
        codePoint = 0x10000 + ((highSurrogate - 0xD800u) << 10) + (unit - 0xDC00u);
        highSurrogate = 0;
        if (!isLowSurrogate) {
            return 0;
        }
    } else if (isLowSurrogate) {
        return 0;
    } else if (unit >= 0xD800 && unit <= 0xDBFF) {
        highSurrogate = unit;
        return 0;
    }

    const auto continuation = [&](int shift) {
        return static_cast<uint8_t>(0x80 | ((codePoint >> shift) & 0x3F));
    };
    if (codePoint < 0x800) {
        bytes[0] = static_cast<uint8_t>(0xC0 | (codePoint >> 6));
        bytes[1] = continuation(0);
        return 2;
    }
    if (codePoint < 0x10000) {
        bytes[0] = static_cast<uint8_t>(0xE0 | (codePoint >> 12));
        bytes[1] = continuation(6);
        bytes[2] = continuation(0);
        return 3;
    }
    bytes[0] = static_cast<uint8_t>(0xF0 | (codePoint >> 18));
    bytes[1] = continuation(12);
    bytes[2] = continuation(6);
    bytes[3] = continuation(0);
    return 4;
}

YCharBuffer EncodeUTF8(const YString& text, bool terminated)
{
    YCharBuffer buffer;
    buffer.Resize(text.GetLength() * 3 + 1); // a pair of units gives 4 bytes, any single one at most 3
    uint8_t* const start = buffer.MakeWritable();
    uint8_t* end = start;
    YUTF8Encoder encoder;
    for (int i = 0; i < text.GetLength(); ++i) {
        end += encoder.Encode(text[i], end);
    }
    if (terminated) {
        *end++ = 0;
    }
    buffer.Resize(static_cast<int>(end - start));
    return buffer;
}
