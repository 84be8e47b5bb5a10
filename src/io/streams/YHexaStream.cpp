/*
 * Converts between bytes and hexadecimal digits, for a target stream or straight into a text. Both
 * ways work in pieces of at most 128 bytes, so the buffers on the stack stay small whatever the
 * count.
 */
#include "io/streams/YHexaStream.h"

#include "core/text/NumberText.h"

#include <algorithm>

namespace {

constexpr int32_t kPieceSize = 128;

// The digit type is char for streams and char16_t for text. The byte 0xAF gives "A" and then "F".
template <typename Digit> void EncodeHex(const uint8_t* bytes, int32_t count, Digit* digits)
{
    for (int32_t i = 0; i < count; ++i) {
        *digits++ = "0123456789ABCDEF"[bytes[i] >> 4];
        *digits++ = "0123456789ABCDEF"[bytes[i] & 15];
    }
}

} // namespace

void YHexaStream::Write(const void* bytes, int32_t count)
{
    const uint8_t* next = static_cast<const uint8_t*>(bytes);
    char digits[2 * kPieceSize];
    while (count > 0) {
        const int32_t piece = std::min(count, kPieceSize);
        EncodeHex(next, piece, digits);
        target.Write(digits, 2 * piece);
        next += piece;
        count -= piece;
    }
}

int32_t YHexaStream::Read(void* buffer, int32_t count)
{
    uint8_t* const bytes = static_cast<uint8_t*>(buffer);
    char digits[2 * kPieceSize];
    int32_t total = 0;
    while (total < count) {
        const int32_t piece = std::min(count - total, kPieceSize);
        // A failed read of -1 counts as no digits, and an odd last digit is dropped: 5 digits make
        // 2 pairs.
        const int32_t pairs = std::max(target.Read(digits, 2 * piece), 0) / 2;
        for (int32_t i = 0; i < pairs; ++i) {
            const int high = HexDigitValue(digits[2 * i]);
            bytes[total++] = static_cast<uint8_t>(high << 4 | HexDigitValue(digits[2 * i + 1]));
        }
        // Fewer pairs than requested are taken for the end of the target.
        if (pairs < piece) {
            break;
        }
    }
    return total;
}

YString ReadStreamAsHexText(YStream& stream, bool fromStart)
{
    if (fromStart) {
        stream.Seek(0, YSeekOrigin::Start);
    }
    YString text;
    uint8_t bytes[kPieceSize];
    char16_t digits[2 * kPieceSize];
    for (int32_t count; (count = stream.Read(bytes, kPieceSize)) > 0;) {
        EncodeHex(bytes, count, digits);
        text.AppendUnits(digits, 2 * count);
    }
    return text;
}
