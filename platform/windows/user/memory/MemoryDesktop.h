#pragma once

#include "windows/user/User.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class MemoryBackEnd;

enum class MouseButton { Left, Middle, Right };

// Rows of 0xAARRGGBB, the top one first.
struct DesktopPicture {
    uint32_t GetPixel(int x, int y) const { return pixels.at(static_cast<size_t>(y) * width + x); }

    int width = 0;
    int height = 0;
    std::vector<uint32_t> pixels;
};

// A desktop without a display, for tests and pictures: while one exists, Desktop::Connect chooses it. It has
// one monitor of 1920 x 1080, and timeGetTime stands still until it is set. Any thread may use it. Input is
// only queued: WaitUntilIdle has it handled.
class MemoryDesktop {
public:
    MemoryDesktop();
    MemoryDesktop(const MemoryDesktop&) = delete;
    MemoryDesktop& operator=(const MemoryDesktop&) = delete;
    ~MemoryDesktop();

    // Returns once the window thread waits in GetMessageW, in whichever loop, with nothing left to do; false
    // when that takes longer than any test should. On the window thread itself it dispatches all that waits.
    bool WaitUntilIdle();
    // The same, but also content when PeekMessageW finds nothing: for long work that pumps messages.
    bool WaitUntilQueueIsEmpty();

    // Timers and double clicks follow this clock. However far it jumps, each timer ticks once.
    void SetClock(uint32_t milliseconds);
    void AdvanceClock(uint32_t milliseconds);

    void SetMonitors(const std::vector<MONITORINFO>& monitors); // the primary one first

    // A window of a host or another program, on top of the others of its kind and below our pop-ups. Its
    // handle serves as a parent. A press on it, or on the bare desktop, takes the focus from our windows.
    HWND AddForeignWindow(const RECT& place, const std::u16string& title = {});
    void SetHostFrame(POINT frame); // between the corners of a host's window and of what is embedded in it
    void MoveForeignWindow(HWND window, const RECT& place);
    void FocusForeignWindow(HWND window);
    void ShowForeignWindow(HWND window, bool isShown); // with what is embedded in it
    void DestroyForeignWindow(HWND window); // with what is embedded in it

    // Positions are on the screen.
    void MovePointer(POINT position);
    void PressButton(MouseButton button);
    void ReleaseButton(MouseButton button);
    void TurnWheel(int notches); // positive: away from the user
    void DropFiles(const std::vector<std::u16string>& paths); // at the pointer

    // Virtual keys, which type what they do on an American keyboard. Pressing again repeats.
    void PressKey(int key);
    void ReleaseKey(int key);
    void TypeText(std::u16string_view text); // a press and a release for each character, of any script

    // As a window manager does, which may go below the least size.
    void RequestClose(HWND window);
    void PlaceWindow(HWND window, const RECT& place);
    void MaximizeWindow(HWND window);
    POINT GetLeastSize(HWND window) const;

    DesktopPicture CaptureScreen() const; // from 0, 0 to the far corner of all monitors
    DesktopPicture CaptureWindow(HWND window) const; // also what is covered; empty for a hidden one
    DesktopPicture CaptureCursor() const; // empty for the desktop's own
    std::vector<HWND> GetShownWindows() const; // ours, the topmost last

    struct HostKey {
        bool operator==(const HostKey&) const = default;

        int key;
        bool isDown;
    };
    std::vector<HostKey> TakeHostKeys(); // those that went on to a host since the last call

private:
    std::shared_ptr<MemoryBackEnd> backEnd;
};
