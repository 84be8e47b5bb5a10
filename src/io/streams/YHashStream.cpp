/*
 * Cuts written bytes into blocks and has the derived class digest each full one; a remainder waits
 * for the next Write or Finish.
 */
#include "io/streams/YHashStream.h"

#include "core/text/Translation.h"
#include "io/streams/YHexaStream.h"
#include "io/streams/YMemoryStream.h"

#include <algorithm>
#include <cstring>

void YHashStream::Write(const void* bytes, int32_t count)
{
    if (block.empty()) {
        throw TranslatedError(YErrorKind::General, "Cryptographic hash stream has not been initialized.");
    }
    const int32_t blockSize = static_cast<int32_t>(block.size());
    const uint8_t* next = static_cast<const uint8_t*>(bytes);
    while (count > 0) {
        // With 60 of 64 bytes filled, a write of 10 first takes 4, digests the block and then
        // keeps 6.
        const int32_t piece = std::min(count, blockSize - filled);
        std::memcpy(block.data() + filled, next, piece);
        next += piece;
        count -= piece;
        filled += piece;
        if (filled == blockSize) {
            Transform();
            filled = 0;
        }
    }
}

void YHashStream::Finish()
{
    if (filled > 0) {
        WriteZeros(static_cast<int32_t>(block.size()) - filled);
    }
}

YString YHashStream::GetDigestText()
{
    YMemoryStream digest;
    WriteDigest(digest);
    // Writing has left the position at the end, so reading must start over.
    return ReadStreamAsHexText(digest, true);
}
