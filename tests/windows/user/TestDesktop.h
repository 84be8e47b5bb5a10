#pragma once

#include "windows/user/memory/MemoryDesktop.h"

#include <functional>

// The user and the other programs of a desktop, for the tests that every back end must pass. While one
// exists, Desktop::Connect leads to it. The test's thread is the window thread.
class TestDesktop {
public:
    virtual ~TestDesktop() = default;

    // Dispatches messages until the condition holds; false when it never does.
    virtual bool WaitFor(const std::function<bool()>& condition) = 0;
    // Dispatches all that has been done so far.
    virtual void Settle() = 0;

    virtual HWND AddHost(const RECT& place, const std::string& title) = 0;
    virtual void MoveHost(HWND host, POINT corner) = 0;
    virtual void FocusHost(HWND host) = 0;
    virtual void DestroyHost(HWND host) = 0;
    virtual std::vector<MemoryDesktop::HostKey> TakeHostKeys() = 0;

    virtual void MovePointer(POINT position) = 0;
    virtual void SetButton(MouseButton button, bool isDown) = 0;
    virtual void TurnWheel(int notches) = 0;
    virtual void SetKey(int key, bool isDown) = 0;
    virtual void RequestClose(HWND window) = 0;

    virtual uint32_t GetColor(POINT position) = 0; // 0xRRGGBB
    virtual std::vector<uint32_t> GetCursorPixels() = 0;
};

std::unique_ptr<TestDesktop> MakeMemoryTestDesktop();
