/*
 * Keeps the last error of each thread and translates errors by one table. Fail goes from an errno
 * value to a Windows code, and FormatMessageW from that code to a text. The text is in a block of
 * its own, which the caller gives back through LocalFree.
 */
#include "windows/kernel/Errors.h"
#include "windows/Windows.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <string>

namespace {

// One for each thread, so a failure in one does not replace the code another is about to read.
thread_local uint32_t lastError = 0;

struct ErrorText {
    uint32_t code;
    int systemError; // 0: no system call fails like this
    const char16_t* text;
};

// Both searches take the first match. A code may stand in several rows, one for each errno value
// that leads to it, and these rows carry the same text.
constexpr ErrorText kErrorTexts[] = {
    {2, ENOENT, u"The file or folder does not exist."},
    {3, ENOTDIR, u"A folder of the path does not exist."},
    {4, EMFILE, u"Too many files are open."},
    {5, EACCES, u"Access is denied."},
    {5, EPERM, u"Access is denied."},
    {5, EISDIR, u"Access is denied."},
    {6, EBADF, u"The handle is not valid."},
    {8, ENOMEM, u"There is not enough memory."},
    {17, EXDEV, u"The file cannot be moved to another drive."},
    {19, EROFS, u"The medium is write-protected."},
    {21, ENXIO, u"The drive is not ready."},
    {32, EBUSY, u"The file is in use."},
    {32, ETXTBSY, u"The file is in use."},
    {87, EINVAL, u"An argument is not valid."},
    {112, ENOSPC, u"The disk is full."},
    {112, EDQUOT, u"The disk is full."},
    {145, ENOTEMPTY, u"The folder is not empty."},
    {183, EEXIST, u"A file or folder of this name exists already."},
    {193, ENOEXEC, u"The file is not a program."},
    {206, ENAMETOOLONG, u"The name is too long."},
    {1117, EIO, u"The device failed to read or write."},
    {1155, 0, u"There is no program to open it with."},
    {1168, 0, u"There is no such element."},
    {1418, 0, u"The clipboard is not open."},
    {1921, ELOOP, u"The link leads in a circle."},
};

// Has no row in the table, so FormatMessageW gives no text for it.
constexpr uint32_t kUnknownFailure = 31;

} // namespace

uint32_t GetLastError() { return lastError; }

void SetLastError(uint32_t code) { lastError = code; }

int Fail(int systemError)
{
    // Must not be called with 0, which would match the first row that has no system error.
    const auto row = std::find_if(std::begin(kErrorTexts), std::end(kErrorTexts),
        [&](const ErrorText& text) { return text.systemError == systemError; });
    SetLastError(row == std::end(kErrorTexts) ? kUnknownFailure : row->code);
    return 0;
}

uint32_t FormatMessageW(uint32_t, const void*, uint32_t code, uint32_t, char16_t* buffer, uint32_t, void*)
{
    for (const ErrorText& row : kErrorTexts) {
        if (row.code == code) {
            const std::u16string text = std::u16string(row.text) + u"\r\n";
            const size_t size = (text.size() + 1) * sizeof(char16_t);
            void* block = std::malloc(size);
            if (!block) {
                return 0;
            }
            // The size in bytes includes the closing zero, the returned length does not: "Access
            // is denied." with its line end is 19 units in 40 bytes.
            std::memcpy(block, text.c_str(), size);
            // The buffer argument is really the address of the caller's pointer, which receives
            // the block. It stays unchanged when 0 is returned.
            std::memcpy(buffer, &block, sizeof block);
            return static_cast<uint32_t>(text.size());
        }
    }
    return 0;
}

void* LocalFree(void* block)
{
    std::free(block);
    return nullptr;
}
