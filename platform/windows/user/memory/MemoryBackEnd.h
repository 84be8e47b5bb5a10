#pragma once

#include "windows/user/BackEnd.h"
#include "windows/user/memory/MemoryDesktop.h"

// Stands in for a display: it keeps the order of the windows and a copy of what they have presented.
class MemoryBackEnd : public BackEnd {
public:
    static std::shared_ptr<MemoryBackEnd>& GetChosen(); // null while no MemoryDesktop exists

    int LimitSleep(int) const override { return -1; } // the clock moves only when it is set

    bool Show(const Window& window) override;
    void Place(const Window&) override { FollowPointer(); }
    void Decorate(const Window&) override { FollowPointer(); }
    void Minimize(const Window&) override { FollowPointer(); }
    void EndMaximized(const Window& window) override;
    void Present(const Window& window, const RECT& area) override;
    void Hide(const Window& window) override;
    std::shared_ptr<BitmapObject> GetScreenSurface() override;

    void Focus(const Window* window) override;
    InputState GetInputState() override { return state; }
    void MovePointer(POINT position) override;
    void ShowCursor(const CursorPicture& picture) override { cursor = picture; }
    void SendKey(HWND host, const Input& key) override;

    std::vector<MONITORINFO> GetMonitors() override { return monitors; }
    HWND FindWindowAt(POINT point) override;
    POINT GetEmbeddedCorner(const Window& window) override;
    POINT GetHostFrame(const Window&) override { return hostFrame; }
    std::optional<RECT> GetForeignPlace(HWND window) override;
    std::u16string GetForeignTitle(HWND window) override;
    HWND GetForeignTopLevel(HWND window) override;
    bool IsForeignVisible(HWND window) override;
    void ResizeForeign(HWND window, int width, int height) override;
    HWND GetForeignFocus() override { return foreignFocus; }

private:
    friend class MemoryDesktop;

    struct ForeignWindow {
        HWND handle;
        RECT place;
        std::u16string title;
        bool isShown = true;
    };

    struct Shown {
        const Window* window;
        DesktopPicture picture;
        RECT placeBefore{}; // it was maximised
    };

    // A window as it lies on the screen.
    struct Layer {
        HWND handle;
        RECT place;
        RECT visible; // inside its parents
        const Shown* shown; // null for a foreign one

        bool Covers(POINT point) const;
    };

    Shown* FindShown(HWND handle);
    ForeignWindow* FindForeign(HWND handle);
    RECT GetScreenArea() const;
    std::vector<Layer> GetLayers() const; // the topmost last
    void AddChildren(std::vector<Layer>& layers, HWND parent, POINT corner, const RECT& clip) const;
    DesktopPicture CaptureScreen() const;

    HWND FindOwnAtPointer();
    Input MakeInput(Input::Kind kind, int code = 0);
    void FollowPointer(); // reports when another window has come to lie under it

    std::vector<MONITORINFO> monitors{{sizeof(MONITORINFO), {0, 0, 1920, 1080}, {0, 0, 1920, 1080}}};
    std::vector<ForeignWindow> foreignWindows; // the topmost last, as below
    std::vector<Shown> shownWindows;
    std::shared_ptr<BitmapObject> inversions;
    uintptr_t lastForeignNumber = 0;
    HWND foreignFocus = nullptr;
    POINT hostFrame{};

    InputState state;
    HWND reportedUnderPointer = nullptr;
    CursorPicture cursor;
    std::vector<MemoryDesktop::HostKey> hostKeys;
};
