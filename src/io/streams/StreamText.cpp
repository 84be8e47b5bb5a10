/*
 * Gathers all bytes of a stream, decodes them and filters the control characters.
 */
#include "io/streams/StreamText.h"

#include "core/YStream.h"
#include "core/text/YEncoding.h"

#include <algorithm>
#include <string>

YString ReadStreamText(YStream& stream, bool fromStart)
{
    if (fromStart) {
        stream.Seek(0, YSeekOrigin::Start);
    }
    std::string bytes;
    char piece[256];
    for (int32_t count; (count = stream.Read(piece, sizeof(piece))) > 0;) {
        bytes.append(piece, count);
    }
    std::ranges::replace(bytes, '\0', '\n');

    // Decoded only when complete, since the bytes of one character may lie in two pieces.
    const YString decoded = YEncoding::GetCodec("utf-8").Decode(
        YCharBuffer::Borrow(bytes.data(), static_cast<int>(bytes.size())));
    std::u16string units(decoded.GetUnits(), decoded.GetLength());
    // Carriage returns go as well, so "\r\n" ends up as a single line feed.
    std::erase_if(units, [](char16_t unit) { return unit < u' ' && unit != u'\t' && unit != u'\n'; });
    return YString::CopyFromUnits(units.data(), static_cast<int>(units.size()));
}
