#pragma once

#include "core/text/YString.h"

#include <cstdio>

// Held from reading a file to writing it back, so that no other instance of the plug-in, here or in another
// process, changes it in between. Waits for those that do; throws when they take too long. Makes the folder.
class YFileChange {
public:
    explicit YFileChange(const YString& path);
    YFileChange(const YFileChange&) = delete;
    YFileChange& operator=(const YFileChange&) = delete;
    ~YFileChange();

private:
    const YString lockPath; // of a file beside it that is there meanwhile
    std::FILE* lockFile = nullptr;
};
