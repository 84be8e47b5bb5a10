#pragma once

#include "windows/graphics/Graphics.h"

inline constexpr uint32_t SHGFI_ICON = 0x100;
inline constexpr uint32_t SHGFI_LARGEICON = 0; // 32 pixels
inline constexpr uint32_t SHGFI_SMALLICON = 1; // 16 pixels

struct SHFILEINFOW {
    HICON hIcon; // the caller destroys it
};

// Gives one of three pictures of the layer's own: a file, a folder or a drive. 0 for a path that does not
// exist.
uintptr_t SHGetFileInfoW(
    const char16_t* path, uint32_t attributes, SHFILEINFOW* info, uint32_t infoSize, uint32_t flags);
