#pragma once

#include <cstdint>

// A block of bytes that copies share, through which text reaches 8-bit and wide-character interfaces, files
// and the clipboard. A borrowed block belongs to somebody else, who must keep it unchanged while it is in
// use.
class YCharBuffer {
public:
    YCharBuffer();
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
        int32_t references; // changed atomically
        uint8_t* data;
        int32_t size;
        bool borrowed;
    };

    explicit YCharBuffer(Record* record)
        : record(record)
    {
    }
    void Release() noexcept;

    Record* record;
};
