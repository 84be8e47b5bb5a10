#pragma once

#include "core/YStream.h"

#include <memory>

struct z_stream_s;

enum class YZLibMode { Decompress = 0, Compress = 1 };

// Compresses what is written to it into a target, or decompresses what it reads from a source, in the zlib
// format. A compressing stream must be ended with Terminate: destroying it without throws, unless an
// exception passes already, so it belongs on the stack.
class YZLibStream : public YStream {
public:
    YZLibStream();
    YZLibStream(const YZLibStream&) = delete;
    YZLibStream& operator=(const YZLibStream&) = delete;
    ~YZLibStream() noexcept(false) override;

    // A quality of 1 to 100 picks the zlib level 0 to 9 by tens; 100 is the best compression.
    void Open(YStream& stream, YZLibMode mode, int32_t quality = 100);
    void Terminate();
    void Close();

    YStream& GetSubstream() override;
    void Write(const void* bytes, int32_t count) override;
    int32_t Read(void* buffer, int32_t count) override; // stop at the first short read
    int64_t GetPosition() override { return total; } // of the uncompressed side
    void Flush() override;
    bool IsEnd() override;

private:
    static constexpr int32_t kBlockSize = 4096;

    void Deflate(int flush); // the input at hand, to the target
    void ReleaseState() noexcept;

    YZLibMode mode = YZLibMode::Decompress;
    YStream* stream = nullptr;
    std::unique_ptr<z_stream_s> state;
    uint8_t buffer[kBlockSize]; // compressed bytes on their way
    int64_t total = 0;
    bool endPending = false; // the data ended exactly with a full buffer
};
