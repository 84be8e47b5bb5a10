/*
 * Adds the MD5 state and padding to the block-wise hash stream, which fills the 64-byte buffer
 * held here.
 */
#pragma once

#include "io/streams/YHashStream.h"

#include <array>

// The MD5 digest of RFC 1321.
class YMD5Stream : public YHashStream {
public:
    YMD5Stream()
        : YHashStream(block)
    {
    }

    void Write(const void* bytes, int32_t count) override;
    void Reset() override;
    void Finish() override;
    void WriteDigest(YStream& target) override;
    int32_t GetDigestSize() override { return 16; }

private:
    static constexpr int32_t kBlockSize = 64;
    static constexpr std::array<uint32_t, 4> kStartWords = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};

    void Transform() override;

    // Hides the base's private span of the same name, which views these very bytes; Transform
    // reads here what the base has collected.
    std::array<uint8_t, kBlockSize> block;
    uint64_t length = 0; // in bytes
    std::array<uint32_t, 4> words = kStartWords;
};
