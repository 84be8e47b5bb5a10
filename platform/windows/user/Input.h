#pragma once

#include "windows/user/User.h"

#include <string>
#include <vector>

inline constexpr uint32_t kMouseButtons = MK_LBUTTON | MK_MBUTTON | MK_RBUTTON;

// Where the pointer is on the screen, and what is held down.
struct InputState {
    // Of Shift, Ctrl or Alt; other keys change nothing.
    void SetKey(int key, bool isDown)
    {
        const uint32_t mask = key == VK_SHIFT ? MK_SHIFT : key == VK_CONTROL ? MK_CONTROL : 0;
        held = isDown ? held | mask : held & ~mask;
        alt = key == VK_MENU ? isDown : alt;
    }

    POINT pointer{};
    uint32_t held = 0; // MK_...
    bool alt = false;
};

// What a back end reports. It becomes a message only when its turn comes, by the books as they are then.
struct Input {
    enum class Kind {
        Move,
        Press,
        Release,
        Wheel,
        KeyDown,
        KeyUp,
        Drop,
        Focus, // the desktop gave the focus to the window
        Close,
        Placed, // somebody else moved or sized the window
        Gone, // somebody else destroyed it
    };

    Kind kind;
    HWND window = nullptr; // null for all that is not ours; of pointer events, the one under the pointer
    InputState state{}; // after the event
    int code = 0; // the button's MK_..., the wheel's distance or the virtual key
    uint32_t time = 0;
    std::u16string text{}; // what the key types
    uint32_t nativeKey = 0; // what the back end needs to hand the key on
    std::vector<std::u16string> files{};
    RECT place{};
    bool isMaximized = false; // by who placed it
};
