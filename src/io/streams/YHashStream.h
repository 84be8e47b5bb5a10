#pragma once

#include "core/YStream.h"

#include <span>

// Digests what is written to it, block by block. Finish before reading the digest, Reset before the next one.
class YHashStream : public YStream {
public:
    explicit YHashStream(std::span<uint8_t> block) // where bytes are collected; belongs to the derived class
        : block(block)
    {
    }
    YHashStream(const YHashStream&) = delete;
    YHashStream& operator=(const YHashStream&) = delete;

    void Write(const void* bytes, int32_t count) override;
    virtual void Reset() { filled = 0; }
    virtual void Finish(); // fills the last block with zeros
    virtual void WriteDigest(YStream& target) = 0;
    virtual int32_t GetDigestSize() = 0;
    YString GetDigestText(); // in upper-case hexadecimal digits

protected:
    virtual void Transform() = 0; // digests the block
    int32_t GetFilled() const { return filled; }

private:
    std::span<uint8_t> block;
    int32_t filled = 0;
};
