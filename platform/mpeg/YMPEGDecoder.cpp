#include "mpeg/YMPEGDecoder.h"

#include "mpeg/YMPEGHeader.h"
#include "mpeg/YMPEGSource.h"

#include <mpg123.h>

void YMPEGDecoder::HandleDeleter::operator()(mpg123_handle_struct* handle) const { mpg123_delete(handle); }

bool YMPEGDecoder::Open(YMPEGSource& source, const YMPEGHeader& header)
{
    this->source = &source;
    handle.reset(mpg123_new(nullptr, nullptr));

    // Read-ahead would keep a file of one frame silent. Parsing a tag would allocate whatever size it claims.
    // A limit on the search for the next frame would end the audio at the first longer piece of junk.
    constexpr long kAddedFlags = MPG123_QUIET | MPG123_NO_READAHEAD | MPG123_SKIP_ID3V2;
    constexpr long kUnlimited = -1;
    mpg123_handle* const decoder = handle.get();
    return decoder && mpg123_param(decoder, MPG123_ADD_FLAGS, kAddedFlags, 0) == MPG123_OK
        && mpg123_param(decoder, MPG123_REMOVE_FLAGS, MPG123_GAPLESS, 0) == MPG123_OK
        && mpg123_param(decoder, MPG123_RESYNC_LIMIT, kUnlimited, 0) == MPG123_OK
        && mpg123_format_none(decoder) == MPG123_OK
        && mpg123_format(decoder, header.samplingFrequency, header.isStereo ? MPG123_STEREO : MPG123_MONO,
               MPG123_ENC_SIGNED_16)
        == MPG123_OK
        && mpg123_open_feed(decoder) == MPG123_OK;
}

// The library is fed, not given callbacks, so that an exception of the source never crosses it.
int YMPEGDecoder::Read(void* buffer, int count)
{
    int filled = 0;
    while (filled < count) {
        size_t decoded = 0;
        const int status =
            mpg123_read(handle.get(), static_cast<char*>(buffer) + filled, count - filled, &decoded);
        filled += static_cast<int>(decoded);

        if (status == MPG123_NEED_MORE) {
            unsigned char encoded[16384];
            const int size = source->Read(encoded, sizeof encoded);
            if (size <= 0 || mpg123_feed(handle.get(), encoded, size) != MPG123_OK) {
                break;
            }
        } else if (status != MPG123_OK && status != MPG123_NEW_FORMAT) {
            break;
        }
    }
    return filled;
}
