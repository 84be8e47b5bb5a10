#pragma once

#include "core/YStream.h"
#include "core/text/YCharBuffer.h"

// A growable block of bytes with a position. The block may be shared with texts and other streams, or belong
// to somebody else; it is copied before the first write.
class YMemoryStream : public YStream {
public:
    void Attach(const void* block, int32_t size); // the block must outlive its use
    void ShareBuffer(const YCharBuffer& buffer);
    void Reset();

    // Cuts the block to exactly the stream's size, to hand its bytes on.
    void Compact();
    const YCharBuffer& GetBuffer() const { return buffer; }

    void SetCapacity(int64_t needed);
    const uint8_t* GetCurrentData() const { return buffer.GetBytes() + position; }

    void Write(const void* bytes, int32_t count) override;
    int32_t Read(void* target, int32_t count) override;
    YLineResult ReadLine(char* line, int32_t lineSize) override; // keeps zero bytes
    void Seek(int64_t offset, YSeekOrigin origin) override;
    int64_t GetPosition() override { return position; }
    void Flush() override { }
    bool IsEnd() override { return position >= size; }
    int64_t GetSize() override { return size; }

private:
    YCharBuffer buffer;
    int32_t size = 0;
    int32_t position = 0;
};
