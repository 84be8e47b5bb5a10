/*
 * Lists a folder behind a handle in the Windows manner. The first call reads and sorts the whole
 * folder and hands out its first entry, later calls step through the stored names, and the closing
 * call frees the list. The handle is a plain pointer to a FolderSearch, which is not a Handle, so
 * it must go to FindClose and never to CloseHandle.
 */
#include "windows/Windows.h"
#include "windows/kernel/Errors.h"
#include "windows/kernel/Machine.h"
#include "windows/kernel/NativeText.h"

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include <dirent.h>

namespace {

struct FolderSearch {
    std::u16string folder; // with its separator
    std::vector<std::u16string> names;
    size_t next = 0;
};

std::u16string LowerCase(std::u16string text)
{
    for (char16_t& unit : text) {
        unit = unit >= u'A' && unit <= u'Z' ? unit + 32 : unit;
    }
    return text;
}

} // namespace

HANDLE FindFirstFileW(const char16_t* pattern, WIN32_FIND_DATAW* entry)
{
    auto search = std::make_unique<FolderSearch>();
    // For "C:\a\*" this keeps "C:\a\". Without a separator npos + 1 wraps to 0, and the folder
    // stays empty.
    search->folder.assign(pattern, std::u16string_view(pattern).find_last_of(u"/\\") + 1);

    DIR* folder = opendir(Machine::NativePath(search->folder.c_str()).c_str());
    if (!folder) {
        Fail(errno);
        return INVALID_HANDLE_VALUE;
    }
    std::vector<std::pair<std::u16string, std::u16string>> sorted;
    while (const dirent* found = readdir(folder)) {
        std::u16string name = FromNativeText(found->d_name);
        // std::move is only a cast here: the pair takes the name after LowerCase has returned its
        // own copy.
        sorted.emplace_back(LowerCase(name), std::move(name));
    }
    closedir(folder);
    // Equal keys are ordered by the real name, so "A" comes before "a".
    std::sort(sorted.begin(), sorted.end());
    for (auto& [key, name] : sorted) {
        search->names.push_back(std::move(name));
    }

    // If no entry is left to give, the unique_ptr frees the search and the error set there
    // remains.
    if (!FindNextFileW(search.get(), entry)) {
        return INVALID_HANDLE_VALUE;
    }
    return search.release();
}

int FindNextFileW(HANDLE handle, WIN32_FIND_DATAW* entry)
{
    auto& search = *static_cast<FolderSearch*>(handle);
    while (search.next < search.names.size()) {
        const std::u16string& name = search.names[search.next++];
        entry->dwFileAttributes = GetFileAttributesW((search.folder + name).c_str());
        if (entry->dwFileAttributes != INVALID_FILE_ATTRIBUTES) { // else deleted meanwhile
            // copy returns at most MAX_PATH - 1, so the terminator fits even after a shortened
            // name.
            entry->cFileName[name.copy(entry->cFileName, MAX_PATH - 1)] = 0;
            return 1;
        }
    }
    constexpr uint32_t kNoMoreFiles = 18;
    SetLastError(kNoMoreFiles);
    return 0;
}

int FindClose(HANDLE search)
{
    delete static_cast<FolderSearch*>(search);
    return 1;
}
