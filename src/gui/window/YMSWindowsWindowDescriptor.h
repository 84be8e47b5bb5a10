#pragma once

#include "gfx/YBitmap.h"
#include "gfx/YDrawerToYBitmap.h"
#include "windows/user/User.h"

class YWindowSystemMSWindows;

// What the window system keeps of one top-level control, among whose attachments it hangs. It draws on the
// window's back buffer.
class YMSWindowsWindowDescriptor final : public YDrawerToYBitmap {
public:
    static constexpr int32_t kTag = MakeTag("W3WD");

    explicit YMSWindowsWindowDescriptor(YWindowSystemMSWindows& system)
        : YDrawerToYBitmap(&backBuffer)
        , system(system)
    {
    }

    YWindowSystemMSWindows& system;
    YBitmap backBuffer;
    HWND window = nullptr; // null when it could not be made
    HWND hostWindow = nullptr;
    YRect restoreRect; // from before it was maximised
    bool maximized = false;
};
