#pragma once

#include <cstdint>

// The messages that windows get, and the numbers that travel in them.

inline constexpr uint32_t WM_NULL = 0x00;
inline constexpr uint32_t WM_CREATE = 0x01;
inline constexpr uint32_t WM_DESTROY = 0x02;
inline constexpr uint32_t WM_SIZE = 0x05; // wParam: SIZE_...; lParam: width and height
inline constexpr uint32_t WM_SETFOCUS = 0x07; // wParam: our window that had the focus, or null
inline constexpr uint32_t WM_KILLFOCUS = 0x08; // wParam: our window that gets it, or null
inline constexpr uint32_t WM_PAINT = 0x0F;
inline constexpr uint32_t WM_CLOSE = 0x10;
inline constexpr uint32_t WM_QUIT = 0x12;
inline constexpr uint32_t WM_KEYDOWN = 0x100; // wParam: the virtual key
inline constexpr uint32_t WM_KEYUP = 0x101;
inline constexpr uint32_t WM_CHAR = 0x102; // wParam: one UTF-16 unit
inline constexpr uint32_t WM_SYSKEYDOWN = 0x104; // while Alt is held; gives no WM_CHAR
inline constexpr uint32_t WM_SYSKEYUP = 0x105;
inline constexpr uint32_t WM_TIMER = 0x113; // wParam: the timer's id
inline constexpr uint32_t WM_MOUSEMOVE = 0x200; // wParam: MK_... after the event; lParam: the client position
inline constexpr uint32_t WM_LBUTTONDOWN = 0x201;
inline constexpr uint32_t WM_LBUTTONUP = 0x202;
inline constexpr uint32_t WM_LBUTTONDBLCLK = 0x203; // in place of a second press within 500 ms and 4 pixels
inline constexpr uint32_t WM_RBUTTONDOWN = 0x204;
inline constexpr uint32_t WM_RBUTTONUP = 0x205;
inline constexpr uint32_t WM_RBUTTONDBLCLK = 0x206;
inline constexpr uint32_t WM_MBUTTONDOWN = 0x207;
inline constexpr uint32_t WM_MBUTTONUP = 0x208;
inline constexpr uint32_t WM_MBUTTONDBLCLK = 0x209;
inline constexpr uint32_t WM_MOUSEWHEEL = 0x20A; // wParam: MK_... and the distance; lParam: on the screen
inline constexpr uint32_t WM_CAPTURECHANGED = 0x215; // lParam: the window that captures now, or null
inline constexpr uint32_t WM_DROPFILES = 0x233; // wParam: an HDROP
inline constexpr uint32_t WM_MOUSELEAVE = 0x2A3;
inline constexpr uint32_t WM_USER = 0x400;

// Neither back end has a frame or a system menu that would cause these.
inline constexpr uint32_t WM_ERASEBKGND = 0x14;
inline constexpr uint32_t WM_HELP = 0x53;
inline constexpr uint32_t WM_NCHITTEST = 0x84;
inline constexpr uint32_t WM_SIZING = 0x214;

inline constexpr uint32_t SIZE_RESTORED = 0;
inline constexpr uint32_t SIZE_MINIMIZED = 1;
inline constexpr uint32_t SIZE_MAXIMIZED = 2;

inline constexpr uint32_t MK_LBUTTON = 0x01;
inline constexpr uint32_t MK_RBUTTON = 0x02;
inline constexpr uint32_t MK_SHIFT = 0x04;
inline constexpr uint32_t MK_CONTROL = 0x08;
inline constexpr uint32_t MK_MBUTTON = 0x10;

inline constexpr int WHEEL_DELTA = 120; // one notch away from the user

constexpr uint16_t LOWORD(uint64_t parameter) { return static_cast<uint16_t>(parameter); }
constexpr uint16_t HIWORD(uint64_t parameter) { return static_cast<uint16_t>(parameter >> 16); }
constexpr int GET_X_LPARAM(uint64_t parameter) { return static_cast<int16_t>(LOWORD(parameter)); }
constexpr int GET_Y_LPARAM(uint64_t parameter) { return static_cast<int16_t>(HIWORD(parameter)); }
constexpr int GET_WHEEL_DELTA_WPARAM(uint64_t parameter) { return GET_Y_LPARAM(parameter); }
constexpr uint32_t MAKELONG(int low, int high) { return LOWORD(low) | uint32_t{LOWORD(high)} << 16; }

// Virtual keys. Those of letters and digits are 'A' to 'Z' and '0' to '9'.
inline constexpr int VK_LBUTTON = 0x01;
inline constexpr int VK_RBUTTON = 0x02;
inline constexpr int VK_MBUTTON = 0x04;
inline constexpr int VK_BACK = 0x08;
inline constexpr int VK_TAB = 0x09;
inline constexpr int VK_CLEAR = 0x0C;
inline constexpr int VK_RETURN = 0x0D;
inline constexpr int VK_SHIFT = 0x10;
inline constexpr int VK_CONTROL = 0x11;
inline constexpr int VK_MENU = 0x12; // Alt
inline constexpr int VK_PAUSE = 0x13;
inline constexpr int VK_CAPITAL = 0x14;
inline constexpr int VK_ESCAPE = 0x1B;
inline constexpr int VK_SPACE = 0x20;
inline constexpr int VK_PRIOR = 0x21;
inline constexpr int VK_NEXT = 0x22;
inline constexpr int VK_END = 0x23;
inline constexpr int VK_HOME = 0x24;
inline constexpr int VK_LEFT = 0x25;
inline constexpr int VK_UP = 0x26;
inline constexpr int VK_RIGHT = 0x27;
inline constexpr int VK_DOWN = 0x28;
inline constexpr int VK_PRINT = 0x2A;
inline constexpr int VK_INSERT = 0x2D;
inline constexpr int VK_DELETE = 0x2E;
inline constexpr int VK_HELP = 0x2F;
inline constexpr int VK_LWIN = 0x5B;
inline constexpr int VK_APPS = 0x5D;
inline constexpr int VK_NUMPAD0 = 0x60; // up to 9
inline constexpr int VK_MULTIPLY = 0x6A;
inline constexpr int VK_ADD = 0x6B;
inline constexpr int VK_SUBTRACT = 0x6D;
inline constexpr int VK_DECIMAL = 0x6E;
inline constexpr int VK_DIVIDE = 0x6F;
inline constexpr int VK_F1 = 0x70; // up to F24
inline constexpr int VK_F4 = 0x73;
inline constexpr int VK_OEM_PLUS = 0xBB;
inline constexpr int VK_OEM_COMMA = 0xBC;
inline constexpr int VK_OEM_MINUS = 0xBD;
inline constexpr int VK_OEM_PERIOD = 0xBE;
inline constexpr int VK_PACKET = 0xE7; // any other key that types a character
