/*
 * Answers the Windows questions about loaded modules through the dynamic linker. Handles pass
 * unchanged between dlopen, dlinfo, dlsym and dlclose, so a handle of any other kind does not
 * belong here.
 */
#include "windows/Windows.h"
#include "windows/kernel/Drives.h"
#include "windows/kernel/Errors.h"
#include "windows/kernel/NativeText.h"

#include <filesystem>

#include <dlfcn.h>
#include <link.h>

// A module's handle is the one that dlopen gives.

HANDLE GetModuleHandleW(const char16_t*)
{
    void* module = nullptr;
    Dl_info own;
    if (dladdr(reinterpret_cast<void*>(&GetModuleHandleW), &own)) {
        // RTLD_NOLOAD yields a handle only for what is already loaded and never loads a second
        // copy.
        module = dlopen(own.dli_fname, RTLD_LAZY | RTLD_NOLOAD);
    }
    if (!module) { // linked into the program itself
        module = dlopen(nullptr, RTLD_LAZY);
    }
    // This undoes the count that dlopen has just added; the module stays loaded through its other
    // references.
    dlclose(module); // the caller only borrows it
    return module;
}

uint32_t GetModuleFileNameW(HANDLE module, char16_t* path, uint32_t units)
{
    link_map* map = nullptr;
    if (dlinfo(module, RTLD_DI_LINKMAP, &map) != 0) {
        return Fail(EBADF);
    }
    std::error_code failed;
    // The linker gives the main program an empty name, so its path comes from the process's own
    // link.
    const std::filesystem::path file = map->l_name[0]
        ? std::filesystem::absolute(map->l_name, failed)
        : std::filesystem::read_symlink("/proc/self/exe", failed);

    std::u16string shown = ShownPath(file.lexically_normal().string());
    if (shown.empty()) { // outside the scratch folder of a test
        shown = u"C:\\" + FromNativeText(file.filename().string());
    }
    const uint32_t length = GivePath(shown, path, units);
    if (length >= units) {
        return Fail(ENAMETOOLONG);
    }
    return length;
}

void* GetProcAddress(HANDLE module, const char* name)
{
    void* address = dlsym(module, name);
    if (!address) {
        Fail(ENOENT);
    }
    return address;
}

// dlclose reports success as 0, Windows as nonzero.
int FreeLibrary(HANDLE module) { return dlclose(module) == 0 ? 1 : Fail(EBADF); }
