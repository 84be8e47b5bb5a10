/*
 * Keeps clipboard data by format number in memory blocks, whose handles are plain pointers to
 * MemoryBlock. A caller opens the clipboard, empties, sets or gets data, and closes it; the calls
 * between fail unless it is open. On the window thread, closing after a change offers everything
 * to the desktop at once, and reading asks the back end first whether another program owns the
 * clipboard. Other threads see only what this process has put there.
 */
#include "windows/Windows.h"
#include "windows/kernel/Errors.h"
#include "windows/user/Books.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <new>
#include <string>
#include <utility>
#include <vector>

// The clipboard lives in this process, and the window thread shares it with the desktop. What it holds is
// exactly what was put there: no format is made from another.

namespace {

struct MemoryBlock {
    std::unique_ptr<uint8_t[]> bytes;
    size_t size;
};

std::atomic<bool> clipboardOpen = false;

// These are touched while the clipboard is open alone.
std::map<uint32_t, std::unique_ptr<MemoryBlock>> contents;
std::vector<std::unique_ptr<MemoryBlock>> fetched; // from another program
bool hasChanged = false;

// FindData takes this lock while it holds a BooksLock, so code that holds this one must not ask
// for a BooksLock.
std::mutex formatsLock;
std::vector<std::u16string> formats;
constexpr uint32_t kFirstRegisteredFormat = 0xC000;

bool CheckClipboardOpen()
{
    if (!clipboardOpen) {
        constexpr uint32_t kClipboardNotOpen = 1418;
        SetLastError(kClipboardNotOpen);
        return false;
    }
    return true;
}

ClipboardFormat Describe(uint32_t format)
{
    const std::lock_guard guard(formatsLock);
    // A number below 0xC000 wraps around: 13 gives 4294918157, far past the end of the list, and
    // so an empty name.
    const size_t index = format - kFirstRegisteredFormat;
    return {format, index < formats.size() ? formats[index] : u""};
}

void OfferToDesktop()
{
    // The entries are copies, so the back end's data doesn't depend on blocks that a later
    // EmptyClipboard frees.
    std::vector<ClipboardEntry> entries;
    for (const auto& [format, block] : contents) {
        entries.push_back({Describe(format), {block->bytes.get(), block->bytes.get() + block->size}});
    }
    const BooksLock lock;
    books.backEnd->OfferClipboard(entries);
}

MemoryBlock* FindData(uint32_t format)
{
    if (IsWindowThread()) {
        const BooksLock lock;
        if (books.backEnd->IsClipboardForeign()) {
            const auto bytes = books.backEnd->FetchClipboard(Describe(format));
            auto* block =
                static_cast<MemoryBlock*>(bytes ? GlobalAlloc(GMEM_MOVEABLE, bytes->size()) : nullptr);
            if (block) {
                // The block joins fetched before it is filled, so it has an owner from then on;
                // CloseClipboard frees it.
                std::ranges::copy(*bytes, fetched.emplace_back(block)->bytes.get());
            }
            return block;
        }
    }
    const auto found = contents.find(format);
    return found == contents.end() ? nullptr : found->second.get();
}

} // namespace

// The exchange tests and sets in one step, so of two threads only one gets in. No owner is noted:
// a second opening fails on the same thread too.
int OpenClipboard(HANDLE) { return clipboardOpen.exchange(true) ? Fail(EACCES) : 1; }

int EmptyClipboard()
{
    if (!CheckClipboardOpen()) {
        return 0;
    }
    contents.clear();
    hasChanged = true;
    return 1;
}

HANDLE SetClipboardData(uint32_t format, HANDLE memory)
{
    if (!CheckClipboardOpen()) {
        return nullptr;
    }
    if (format == 0 || !memory) {
        Fail(EINVAL);
        return nullptr;
    }
    // The clipboard owns the block from here on, and the caller must not free it. A block already
    // held for this format is deleted.
    contents[format].reset(static_cast<MemoryBlock*>(memory));
    hasChanged = true;
    return memory;
}

HANDLE GetClipboardData(uint32_t format)
{
    if (!CheckClipboardOpen()) {
        return nullptr;
    }
    MemoryBlock* block = FindData(format);
    if (!block) {
        constexpr uint32_t kNotFound = 1168;
        SetLastError(kNotFound);
    }
    return block;
}

int CloseClipboard()
{
    if (!CheckClipboardOpen()) {
        return 0;
    }
    if (std::exchange(hasChanged, false) && IsWindowThread()) {
        OfferToDesktop();
    }
    // Handles got from another program's data end here. The flag is cleared last, since another
    // thread may then open the clipboard and touch the same containers.
    fetched.clear();
    clipboardOpen = false;
    return 1;
}

uint32_t RegisterClipboardFormatW(const char16_t* name)
{
    if (!name[0]) {
        return Fail(EINVAL);
    }
    const std::lock_guard guard(formatsLock);
    size_t index = 0;
    // A known name gets its old number again; the first is 0xC000, the next 0xC001. Names are
    // never removed, so numbers stay valid.
    while (index < formats.size() && formats[index] != name) {
        index++;
    }
    if (index == formats.size()) {
        formats.emplace_back(name);
    }
    return kFirstRegisteredFormat + static_cast<uint32_t>(index);
}

HANDLE GlobalAlloc(uint32_t, size_t size)
{
    std::unique_ptr<uint8_t[]> bytes(new (std::nothrow) uint8_t[size]);
    if (!bytes) {
        Fail(ENOMEM);
        return nullptr;
    }
    return new MemoryBlock{std::move(bytes), size};
}

void* GlobalLock(HANDLE memory)
{
    if (!memory) {
        Fail(EBADF);
        return nullptr;
    }
    return static_cast<MemoryBlock*>(memory)->bytes.get();
}

int GlobalUnlock(HANDLE) { return 0; } // no lock is left: blocks never move

size_t GlobalSize(HANDLE memory) { return static_cast<MemoryBlock*>(memory)->size; }

HANDLE GlobalFree(HANDLE memory)
{
    delete static_cast<MemoryBlock*>(memory);
    return nullptr;
}
