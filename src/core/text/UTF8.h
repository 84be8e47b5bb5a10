#pragma once

#include "core/text/YCharBuffer.h"
#include "core/text/YString.h"

// Turns UTF-16 into UTF-8 unit by unit. Half a surrogate pair is dropped, together with the unit that came in
// place of its other half.
class YUTF8Encoder {
public:
    static constexpr int kMaxBytes = 4;

    // Writes the bytes that the next unit completes and returns their number.
    int Encode(char16_t unit, uint8_t* bytes)
    {
        if (unit < 0x80 && highSurrogate == 0) {
            bytes[0] = static_cast<uint8_t>(unit);
            return 1;
        }
        return EncodeWide(unit, bytes);
    }

private:
    int EncodeWide(char16_t unit, uint8_t* bytes);

    char16_t highSurrogate = 0;
};

YCharBuffer EncodeUTF8(const YString& text, bool terminated);
