#include "io/streams/StreamText.h"

#include "core/YStream.h"

#include <algorithm>

YString ReadStreamText(YStream& stream, bool fromStart)
{
    if (fromStart) {
        stream.Seek(0, YSeekOrigin::Start);
    }
    YString text;
    char piece[256];
    for (int32_t count; (count = stream.Read(piece, sizeof(piece))) > 0;) {
        std::replace(piece, piece + count, '\0', '\n');
        const char* const end = std::remove_if(piece, piece + count,
            [](unsigned char byte) { return byte < ' ' && byte != '\t' && byte != '\n'; });
        text.Append(YString::CopyFromChars(piece, static_cast<int>(end - piece)));
    }
    return text;
}
