/*
 * Gives streams their default behaviour. The basic services throw until a derived class overrides
 * them, while the rest are built on top: WriteZeros, WriteString and WriteLine need just Write,
 * and ReadLine, CopyTo and a seek from the current position need just Read. The free functions
 * below add text lines of any length and reads that throw when data is missing.
 */
#include "core/YStream.h"

#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"

#include <algorithm>

YStream& YStream::GetSubstream() { ThrowNotImplemented("return substream"); }

void YStream::Write(const void*, int32_t) { ThrowNotImplemented("write to stream"); }

void YStream::WriteZeros(int32_t count)
{
    static constexpr uint8_t kZeros[1024] = {};
    // Goes out in blocks: 2500 zeros become 1024, 1024 and 452. A count of 0 or less writes
    // nothing.
    for (; count > 0; count -= int32_t{sizeof(kZeros)}) {
        Write(kZeros, std::min(count, int32_t{sizeof(kZeros)}));
    }
}

int32_t YStream::Read(void*, int32_t) { ThrowNotImplemented("read from stream"); }

YLineResult YStream::ReadLine(char* buffer, int32_t size)
{
    YLineResult result = YLineResult::EndOfStream;
    // One byte of the buffer is kept for the closing zero. Reading byte by byte takes nothing from
    // the stream beyond the end of the line.
    while (size > 1) {
        char byte;
        if (Read(&byte, 1) < 1) {
            *buffer = 0;
            // Still EndOfStream if no byte was stored; a last line without a line feed counts as a
            // Line.
            return result;
        }
        if (byte == 0 || byte == '\n') {
            *buffer = 0;
            return YLineResult::Line;
        }
        if (byte != '\r') {
            *buffer++ = byte;
            --size;
            result = YLineResult::Line;
        }
    }
    // With a size of 0 or less there is no room even for the zero, so the buffer is left alone.
    if (size == 1) {
        *buffer = 0;
    }
    return YLineResult::BufferFull;
}

void YStream::WriteString(const YString& text)
{
    // The local buffer keeps the bytes alive until Write has returned.
    const YCharBuffer bytes = text.ToUTF8(false);
    Write(bytes.GetBytes(), bytes.GetSize());
}

void YStream::WriteLine(const YString& text)
{
    WriteString(text);
    Write("\n", 1);
}

void YStream::Seek(int64_t offset, YSeekOrigin origin)
{
    // Each origin is turned into a distance from the current position. From the end with offset
    // -10, at position 30 of 100, it is -10 - 30 + 100 = 60 bytes ahead.
    int64_t distance = offset;
    switch (origin) {
    case YSeekOrigin::Start: distance -= GetPosition(); break;
    case YSeekOrigin::Current: break;
    case YSeekOrigin::End:
        distance -= GetPosition();
        distance += GetSize();
        break;
    default: ThrowInvalidSeekOrigin();
    }
    if (distance < 0) {
        ThrowNotImplemented("backward seek in a stream");
    }
    uint8_t skipped[1024];
    while (distance > 0) {
        const int32_t piece = static_cast<int32_t>(std::min<int64_t>(distance, sizeof(skipped)));
        // The data ended before the target; the seek stops there without an error.
        if (Read(skipped, piece) < piece) {
            return;
        }
        distance -= piece;
    }
}

int64_t YStream::GetPosition() { ThrowNotImplemented("get stream position"); }

void YStream::Flush() { ThrowNotImplemented("flush stream"); }

bool YStream::IsEnd() { ThrowNotImplemented("end of stream test"); }

void YStream::Truncate() { ThrowNotImplemented("truncate stream"); }

int64_t YStream::GetSize() { ThrowNotImplemented("stream size detection"); }

bool YStream::IsOpen() { return true; }

void YStream::CopyTo(YStream& target)
{
    uint8_t piece[4096];
    int32_t count;
    do {
        count = Read(piece, sizeof(piece));
        if (count > 0) {
            // A short read marks the end: 10000 bytes travel as 4096, 4096 and 1808, while exactly
            // 8192 take a third read that returns 0.
            target.Write(piece, count);
        }
    } while (count == int32_t{sizeof(piece)});
}

bool ReadTextLine(YStream& stream, YString& text)
{
    text.Clear();
    char piece[256];
    YLineResult result;
    // A piece holds up to 255 bytes, so longer lines are joined from several. A line of exactly
    // 255 fills the buffer before its line feed is read, and the next piece is empty.
    do {
        result = stream.ReadLine(piece, sizeof(piece));
        text.Append(piece);
    } while (result == YLineResult::BufferFull);
    // The text is tested too, because the stream may end right after a full piece. An empty line
    // still counts as a line.
    return !text.IsEmpty() || result != YLineResult::EndOfStream;
}

YString ReadRequiredLine(YStream& stream)
{
    YString text;
    if (!ReadTextLine(stream, text)) {
        throw TranslatedError(YErrorKind::StreamData, "Could not load a line from stream.");
    }
    return text;
}

void ReadRequired(YStream& stream, void* buffer, int32_t count)
{
    if (stream.Read(buffer, count) != count) {
        ThrowStreamReadError();
    }
}

void ThrowStreamReadError()
{
    throw TranslatedError(YErrorKind::StreamData, "Could not read required data from stream.");
}

void ThrowInvalidContents(const char* reason)
{
    // Prefix and reason are translated separately, so each needs its own entry in the translation.
    throw YException(
        TranslateText("Invalid file contents. ") + TranslateText(reason), YErrorKind::StreamData);
}

void ThrowInvalidSeekOrigin() { throw YException("Invalid seek origin.", YErrorKind::InvalidArgument); }
