#pragma once

#include <memory>

class YMPEGSource;
struct YMPEGHeader;
struct mpg123_handle_struct;

// Decodes MPEG-1 and MPEG-2 audio of Layers I to III to 16-bit samples.
class YMPEGDecoder {
public:
    // Output has the sampling frequency and the channels of the header, which is that of the source's first
    // frame. The source must outlive the reading. False when the decoder can't be set up.
    bool Open(YMPEGSource& source, const YMPEGHeader& header);

    // Writes interleaved samples and returns their size in bytes: less than asked for only at the end.
    int Read(void* buffer, int count);

private:
    struct HandleDeleter {
        void operator()(mpg123_handle_struct* handle) const;
    };

    std::unique_ptr<mpg123_handle_struct, HandleDeleter> handle;
    YMPEGSource* source = nullptr;
};
