#pragma once

#include "plugin/HeldKeys.h"

#include <cstdint>

class YControl;

// The mouse buttons among an event's modifiers. The keys among them are those of YKey.
struct YMouseButton {
    enum : uint32_t { Left = 1, Middle = 2, Right = 4, Any = Left | Middle | Right };
};

// The keys of the keyboard, with the system's numbers. Letters and digits: KeyCodeOf.
enum class YKeyCode : int32_t {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Shift = 16,
    Ctrl = 17,
    Alt = 18,
    Escape = 27,
    Space = 32,
    PageUp = 33,
    PageDown = 34,
    End = 35,
    Home = 36,
    Left = 37,
    Up = 38,
    Right = 39,
    Down = 40,
    Print = 42,
    Insert = 45,
    Delete = 46,
    Help = 47,
    Multiply = 106, // these four are on the numeric keypad
    Add = 107,
    Subtract = 109,
    Divide = 111,
    F1 = 112,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12
};

constexpr YKeyCode KeyCodeOf(char capitalOrDigit) { return static_cast<YKeyCode>(capitalOrDigit); }

enum class YEventType : int32_t {
    // The mouse: these go to the control under the pointer, or to the one that holds the capture.
    LeftDown,
    RightDown,
    MiddleDown,
    LeftUp,
    RightUp,
    MiddleUp,
    LeftDoubleClick, // in place of the second press, which follows when nobody handles this
    RightDoubleClick,
    MiddleDoubleClick,
    MouseMove,
    MouseWheel,
    MouseEnter,
    MouseLeave,

    // The keyboard: these go to the focused control.
    KeyDown,
    KeyUp,
    Character,

    // Notifications: these go to one control.
    FocusGained,
    FocusLost,
    WindowFocus,
    CollapsedChange,
    Hidden,
    MenuClosed
};

// One piece of input, or one notification, on its way through the controls of a window.
struct YSystemEvent {
    bool IsMouse() const { return type <= YEventType::MouseLeave; }
    bool IsKeyboard() const { return type >= YEventType::KeyDown && type <= YEventType::Character; }
    bool IsPress() const { return type <= YEventType::MiddleDown; }
    bool IsRelease() const { return type >= YEventType::LeftUp && type <= YEventType::MiddleUp; }
    bool IsDoubleClick() const
    {
        return type >= YEventType::LeftDoubleClick && type <= YEventType::MiddleDoubleClick;
    }
    bool IsHeld(uint32_t anyOfModifiers) const { return (modifiers & anyOfModifiers) != 0; }

    YEventType type = YEventType::MouseMove;
    int32_t x = 0, y = 0; // the pointer, in the pixels of the top-level window
    uint32_t modifiers = 0; // of YMouseButton and YKey, as they are after the event
    YKeyCode key = YKeyCode::None; // KeyDown, KeyUp
    char16_t character = 0; // Character
    int32_t wheelDelta = 0; // MouseWheel; positive away from the user
    bool gained = false; // WindowFocus
    YControl* otherWindow = nullptr; // WindowFocus: who gets the focus, if that is one of our windows
    YControl* menu = nullptr; // MenuClosed
    int32_t value = 0; // MenuClosed: the menu's modal result, Ok when something was chosen
};

inline constexpr int32_t kWheelNotch = 120;

// Whole notches, but at least one for the small steps of a touchpad.
constexpr int32_t GetWheelSteps(const YSystemEvent& event)
{
    const int32_t notches = event.wheelDelta / kWheelNotch;
    return notches != 0 ? notches : (event.wheelDelta > 0) - (event.wheelDelta < 0);
}
