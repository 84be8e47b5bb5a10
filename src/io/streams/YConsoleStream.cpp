/*
 * Serves reads and writes from two separate C file handles, which it borrows: closing only forgets
 * them.
 */
#include "io/streams/YConsoleStream.h"

#include <cstring>

YConsoleStream::YConsoleStream(std::FILE* input, std::FILE* output)
{
    readHandle = input;
    writeHandle = output;
}

void YConsoleStream::Write(const void* bytes, int32_t count)
{
    CheckOpen();
    if (count > 0) {
        std::fwrite(bytes, 1, count, writeHandle);
    }
}

int32_t YConsoleStream::Read(void* buffer, int32_t count)
{
    CheckOpen();
    // A negative count would become a huge size_t in fread.
    return count > 0 ? static_cast<int32_t>(std::fread(buffer, 1, count, readHandle)) : 0;
}

YLineResult YConsoleStream::ReadLine(char* buffer, int32_t size)
{
    CheckOpen();
    if (!std::fgets(buffer, size, readHandle)) {
        return YLineResult::EndOfStream;
    }
    size_t length = std::strlen(buffer);
    // The line feed must go first: "ab\r\n" becomes "ab\r" and then "ab".
    for (const char end : {'\n', '\r'}) {
        if (length > 0 && buffer[length - 1] == end) {
            buffer[--length] = 0;
        }
    }
    return YLineResult::Line;
}
