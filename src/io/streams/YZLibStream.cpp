/*
 * Puts zlib between the caller and another stream. Writing compresses the given bytes and passes
 * the output on in blocks; reading fetches compressed blocks and unpacks them into the caller's
 * buffer. Both directions share one block buffer and one zlib state, whose presence tells that the
 * stream is at work. Compressing takes Open, any number of writes, then Terminate, which adds the
 * ending that zlib still holds back.
 */
#include "io/streams/YZLibStream.h"

#include "core/text/Translation.h"

#include <algorithm>
#include <exception>
#include <utility>
#include <zlib.h>

namespace {

YException InvalidContent(YErrorKind kind)
{
    return TranslatedError(kind, "Source compressed stream has invalid content.");
}

[[noreturn]] void ThrowNotTerminated()
{
    throw YException("ZLIB stream has not been terminated.", YErrorKind::StreamData);
}

} // namespace

YZLibStream::YZLibStream() = default;

YZLibStream::~YZLibStream() noexcept(false)
{
    // Asked before ReleaseState, which empties the state this depends on.
    const bool unterminated = state && mode == YZLibMode::Compress;
    ReleaseState();
    if (unterminated && std::uncaught_exceptions() == 0) {
        ThrowNotTerminated();
    }
}

void YZLibStream::Open(YStream& newStream, YZLibMode newMode, int32_t quality)
{
    // Must come before the mode changes, because ReleaseState chooses between deflateEnd and
    // inflateEnd by it.
    Close();
    mode = newMode;
    total = 0;
    endPending = false;
    state = std::make_unique<z_stream_s>();
    // 100 gives 99 / 10 = 9, 50 gives 4, and 1 to 10 give 0, which stores without compressing.
    const int result = mode == YZLibMode::Compress
        ? deflateInit(state.get(), std::clamp((quality - 1) / 10, 0, 9))
        : inflateInit(state.get());
    if (result != Z_OK) {
        state.reset();
        throw TranslatedError(YErrorKind::CannotOpen,
            mode == YZLibMode::Compress ? "Could not initialize deflating."
                                        : "Could not initialize inflating.");
    }
    stream = &newStream;
}

void YZLibStream::Terminate()
{
    // Each Write has already used up its input, so this adds none and lets zlib finish.
    state->avail_in = 0;
    Deflate(Z_FINISH);
    ReleaseState();
}

void YZLibStream::Close()
{
    if (state && mode == YZLibMode::Compress) {
        ThrowNotTerminated();
    }
    ReleaseState();
    stream = nullptr;
}

YStream& YZLibStream::GetSubstream() { return *stream; }

void YZLibStream::Write(const void* bytes, int32_t count)
{
    if (count <= 0) {
        return;
    }
    state->next_in = static_cast<Bytef*>(const_cast<void*>(bytes)); // zlib only reads it
    state->avail_in = count;
    Deflate(Z_NO_FLUSH);
    total += count;
}

int32_t YZLibStream::Read(void* target, int32_t count)
{
    // The end came together with the last byte of a full buffer: it shows as one empty read.
    if (count <= 0 || std::exchange(endPending, false)) {
        return 0;
    }
    state->next_out = static_cast<Bytef*>(target);
    state->avail_out = count;
    while (state->avail_out > 0) {
        // Input left from the last call is used first. As the source is read in blocks, it may end
        // up standing beyond the end of the compressed data.
        if (state->avail_in == 0) {
            const int32_t filled = stream->Read(buffer, kBlockSize);
            if (filled <= 0) {
                throw InvalidContent(YErrorKind::General);
            }
            state->next_in = buffer;
            state->avail_in = filled;
        }
        const int result = inflate(state.get(), Z_SYNC_FLUSH);
        if (result == Z_STREAM_END) {
            // With 200 bytes read in hundreds, the second read can fill its buffer and meet the
            // end at once; the third then returns 0 without calling inflate again.
            endPending = state->avail_out == 0;
            break;
        }
        if (result != Z_OK && result != Z_BUF_ERROR) {
            throw InvalidContent(YErrorKind::StreamData);
        }
    }
    const int32_t produced = count - static_cast<int32_t>(state->avail_out);
    total += produced;
    return produced;
}

void YZLibStream::Flush() { stream->Flush(); }

bool YZLibStream::IsEnd() { return stream->IsEnd(); }

void YZLibStream::Deflate(int flush)
{
    do {
        state->next_out = buffer;
        state->avail_out = kBlockSize;
        deflate(state.get(), flush);
        const int32_t produced = kBlockSize - static_cast<int32_t>(state->avail_out);
        if (produced > 0) {
            // A full block means that more may be waiting: 10000 bytes of output leave as 4096,
            // 4096 and 1808. The loop ends with the input used up, so the caller's bytes are not
            // needed afterwards.
            stream->Write(buffer, produced);
        }
    } while (state->avail_out == 0);
}

void YZLibStream::ReleaseState() noexcept
{
    if (state) {
        if (mode == YZLibMode::Compress) {
            deflateEnd(state.get());
        } else {
            inflateEnd(state.get());
        }
        state.reset();
    }
}
