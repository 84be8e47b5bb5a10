#pragma once

#include "windows/graphics/GraphicsRecords.h"
#include "windows/user/Rectangles.h"
#include "windows/user/User.h"

#include <string>

// The number of a foreign window is its handle. X11 has 29 bits for those, and ours lie above them.
inline constexpr uintptr_t kFirstOwnHandle = uintptr_t{1} << 32;

inline uintptr_t NumberOf(HWND handle) { return reinterpret_cast<uintptr_t>(handle); }
inline HWND HandleOf(uintptr_t number) { return reinterpret_cast<HWND>(number); }
inline bool IsForeign(HWND handle) { return handle && NumberOf(handle) < kFirstOwnHandle; }

// What the books say about one of our windows.
struct Window {
    bool IsEmbedded() const { return IsForeign(parent); }
    RECT GetClientArea() const { return MovedTo(place, {0, 0}); }

    HWND handle = nullptr;
    WNDPROC procedure = nullptr;
    intptr_t userData = 0;
    intptr_t style = 0;
    std::u16string title;
    bool isTool = false;
    bool isMenu = false;

    HWND parent = nullptr;
    HWND owner = nullptr; // what a pop-up belongs to: another one, or a host's window
    RECT place{}; // in its parent, or on the screen
    POINT leastSize{}; // a window manager should not go below it
    std::optional<RegionObject> shape;
    std::shared_ptr<BitmapObject> surface; // as it was painted last; contexts share it

    bool isShown = false;
    bool isMinimized = false;
    bool isMaximized = false; // by the window manager
    bool acceptsFiles = false;
    bool awaitsLeave = false;
    bool wasVisited = false; // by pointer or focus, since it was shown
    uint64_t focusRank = 0; // the higher, the later it had the focus
};
