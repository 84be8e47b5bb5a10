#pragma once

#include "core/text/YString.h"

#include "windows/Windows.h"

class YModule;
struct YServiceArguments;

// Another library that this one has loaded, and its module when it belongs to the framework.
struct YDynamicLibrary {
    YDynamicLibrary(const YString& path, HANDLE handle)
        : path(path)
        , handle(handle)
    {
    }
    YDynamicLibrary(const YDynamicLibrary&) = delete;
    YDynamicLibrary& operator=(const YDynamicLibrary&) = delete;
    ~YDynamicLibrary();

    void CheckLoaded() const;
    int64_t CallService(const YString& service, YServiceArguments& arguments) const;

    YString path;
    HANDLE handle;
    YModule* module = nullptr;
};
