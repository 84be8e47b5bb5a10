/*
 * Lets tests written against TestDesktop run on a virtual X display, with a choice of window
 * manager and colour depth. Each object owns its display and talks to it over that display's
 * connection, which tests may also use directly.
 */
#pragma once

#include "tests/VirtualDisplay.h"
#include "tests/windows/user/TestDesktop.h"

class X11TestDesktop : public TestDesktop {
public:
    explicit X11TestDesktop(VirtualDisplay::Manager manager = VirtualDisplay::Manager::None, int depth = 24);

    bool WaitFor(const std::function<bool()>& condition) override;
    void Settle() override;

    HWND AddHost(const RECT& place, const std::string& title) override;
    void MoveHost(HWND host, POINT corner) override;
    void FocusHost(HWND host) override;
    void DestroyHost(HWND host) override;
    std::vector<MemoryDesktop::HostKey> TakeHostKeys() override;

    void MovePointer(POINT position) override;
    void SetButton(MouseButton button, bool isDown) override;
    void TurnWheel(int notches) override;
    void SetKey(int key, bool isDown) override;
    void RequestClose(HWND window) override;

    uint32_t GetColor(POINT position) override;
    std::vector<uint32_t> GetCursorPixels() override;

    xcb_window_t FindX11Window(HWND window); // the one in its middle

    VirtualDisplay display;
    // Must stay below display: members are initialized in order of declaration, and this one
    // refers into it.
    X11Connection& connection = display.GetConnection();
};
