#include "core/Clipboard.h"

#include "core/text/Translation.h"
#include "core/text/YCharBuffer.h"

#include "windows/Windows.h"

#include <algorithm>
#include <cstring>
#include <memory>

namespace {

// Keeps the clipboard open.
class ClipboardAccess {
public:
    explicit ClipboardAccess(const char* failure)
    {
        if (!OpenClipboard(nullptr)) {
            throw SystemError(failure);
        }
    }
    ClipboardAccess(const ClipboardAccess&) = delete;
    ClipboardAccess& operator=(const ClipboardAccess&) = delete;
    ~ClipboardAccess() { CloseClipboard(); }
};

YException MemoryError() { return SystemError("System memory error occurred."); }

} // namespace

int32_t RegisterClipboardFormatName(const YString& name)
{
    return static_cast<int32_t>(RegisterClipboardFormatW(name.ToWideChars().GetWideChars()));
}

void WriteClipboard(int32_t format, const YCharBuffer& block)
{
    if (block.GetSize() == 0) {
        return;
    }
    std::unique_ptr<void, HANDLE (*)(HANDLE)> memory(
        GlobalAlloc(GMEM_MOVEABLE | GMEM_DDESHARE, block.GetSize()), GlobalFree);
    void* bytes = GlobalLock(memory.get());
    if (!bytes) {
        throw MemoryError();
    }
    std::memcpy(bytes, block.GetBytes(), block.GetSize());
    GlobalUnlock(memory.get());

    const ClipboardAccess access("Error opening system clipboard.");
    EmptyClipboard();
    if (!SetClipboardData(static_cast<uint32_t>(format), memory.get())) {
        throw SystemError("Error accessing clipboard.");
    }
    memory.release(); // belongs to the clipboard now
}

void ReadClipboard(int32_t format, YCharBuffer& block)
{
    const ClipboardAccess access("Error accessing clipboard.");
    const HANDLE data = GetClipboardData(static_cast<uint32_t>(format));
    if (!data) {
        throw SystemError("No data present in clipboard.");
    }
    const void* bytes = GlobalLock(data);
    if (!bytes) {
        throw MemoryError();
    }
    block = YCharBuffer();
    block.Resize(static_cast<int>(GlobalSize(data)));
    std::memcpy(block.MakeWritable(), bytes, block.GetSize());
    GlobalUnlock(data);
}

YString GetClipboardText()
{
    YCharBuffer block;
    try {
        ReadClipboard(CF_UNICODETEXT, block);
    } catch (const YException&) {
        ReadClipboard(CF_TEXT, block);
        const uint8_t* bytes = block.GetBytes();
        YString text;
        // Without the sign that 8-bit text has elsewhere.
        std::for_each(bytes, std::find(bytes, bytes + block.GetSize(), 0),
            [&](uint8_t byte) { text.Append(static_cast<char16_t>(byte)); });
        return text;
    }
    const char16_t* units = block.GetWideChars();
    const char16_t* end = units + block.GetSize() / sizeof(char16_t);
    return YString::CopyFromUnits(units, static_cast<int>(std::find(units, end, u'\0') - units));
}

void SetClipboardText(const YString& text) { WriteClipboard(CF_UNICODETEXT, text.ToWideChars()); }
