#pragma once

#include <atomic>
#include <cstdint>

// A block of bytes that copies share, through which text reaches 8-bit and wide-character interfaces, files
// and the clipboard. A borrowed block belongs to somebody else, who must keep it unchanged while it is in
// use.
class YCharBuffer {
public:
    YCharBuffer() noexcept;
    static YCharBuffer Borrow(const void* data, int size);
    YCharBuffer(const YCharBuffer& other) noexcept;
    YCharBuffer(YCharBuffer&& other) noexcept;
    YCharBuffer& operator=(YCharBuffer other) noexcept;
    ~YCharBuffer();

    int GetSize() const { return record->size; }
    const uint8_t* GetBytes() const { return record->data; }
    const char* GetChars() const { return reinterpret_cast<const char*>(record->data); }
    const char16_t* GetWideChars() const { return reinterpret_cast<const char16_t*>(record->data); }

    // The bytes for writing: they belong to this buffer alone afterwards.
    uint8_t* MakeWritable();

    // Keeps as many bytes as fit; new ones hold nothing meaningful. "Out of memory." leaves the buffer as it
    // was.
    void Resize(int size);

private:
    struct Record {
        uint8_t* data; // the own bytes behind the record, or borrowed ones
        int32_t size;
        std::atomic<int32_t> references;

        uint8_t* GetOwnBytes() { return reinterpret_cast<uint8_t*>(this + 1); }
    };
    static Record noBytes;

    explicit YCharBuffer(Record* record)
        : record(record)
    {
    }
    bool IsOwn() const;

    Record* record;
};
