/*
 * Fits MemoryDesktop to the TestDesktop interface, so that the shared tests can run without a
 * display server. Calls that act are passed on to the one desktop it owns. Waiting means running
 * that desktop until it is idle, with no polling or time limit here.
 */
#include "tests/windows/user/TestDesktop.h"

namespace {

class MemoryTestDesktop : public TestDesktop {
public:
    bool WaitFor(const std::function<bool()>& condition) override
    {
        // The condition is tried once, after the desktop came to rest, and is skipped if that
        // failed.
        return desktop.WaitUntilIdle() && condition();
    }
    void Settle() override { desktop.WaitUntilIdle(); }

    HWND AddHost(const RECT& place, const std::string& title) override
    {
        return desktop.AddForeignWindow(place, {title.begin(), title.end()});
    }
    void MoveHost(HWND host, POINT corner) override
    {
        RECT old;
        GetWindowRect(host, &old);
        // A whole rectangle is needed, so the size is kept: 400 x 300 moved to 500,300 ends at
        // 900,600.
        desktop.MoveForeignWindow(
            host, {corner.x, corner.y, corner.x + old.right - old.left, corner.y + old.bottom - old.top});
    }
    void FocusHost(HWND host) override { desktop.FocusForeignWindow(host); }
    void DestroyHost(HWND host) override { desktop.DestroyForeignWindow(host); }
    std::vector<MemoryDesktop::HostKey> TakeHostKeys() override { return desktop.TakeHostKeys(); }

    void MovePointer(POINT position) override { desktop.MovePointer(position); }
    void SetButton(MouseButton button, bool isDown) override
    {
        isDown ? desktop.PressButton(button) : desktop.ReleaseButton(button);
    }
    void TurnWheel(int notches) override { desktop.TurnWheel(notches); }
    void SetKey(int key, bool isDown) override { isDown ? desktop.PressKey(key) : desktop.ReleaseKey(key); }
    void RequestClose(HWND window) override { desktop.RequestClose(window); }

    uint32_t GetColor(POINT position) override
    {
        // Drops the top byte, so that colors compare as three bytes.
        return desktop.CaptureScreen().GetPixel(position.x, position.y) & 0xFFFFFF;
    }
    std::vector<uint32_t> GetCursorPixels() override { return desktop.CaptureCursor().pixels; }

private:
    MemoryDesktop desktop;
};

} // namespace

std::unique_ptr<TestDesktop> MakeMemoryTestDesktop() { return std::make_unique<MemoryTestDesktop>(); }
