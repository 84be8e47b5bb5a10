#pragma once

#include "windows/user/Input.h"
#include "windows/user/Window.h"

#include <optional>

// A pixel is opaque or zero.
struct CursorPicture {
    int width = 0;
    int height = 0;
    POINT hotSpot{};
    std::vector<uint32_t> pixels;
};

struct ClipboardFormat {
    uint32_t number;
    std::u16string name; // of a registered one
};

struct ClipboardEntry {
    ClipboardFormat format;
    std::string bytes;
};

// Shows what the books say and reports input to them. It is told of a change after the books have it, is
// called with the books locked, and never calls a window procedure.
class BackEnd {
public:
    virtual ~BackEnd() = default;

    virtual bool IsLost() const { return false; }

    // Adds what happened to the books' input.
    virtual void Read() { }
    virtual int GetDescriptor() const { return -1; }
    // How long the thread may sleep when the next timer is that far away; negative means for ever.
    virtual int LimitSleep(int milliseconds) const = 0;

    // The window stays at its address from Show to Hide, and the calls between these come only then.
    virtual bool Show(const Window& window) = 0;
    virtual void Place(const Window& window) = 0;
    virtual void Decorate(const Window&) { } // title, shape, least size and whether it takes files
    virtual void Minimize(const Window& window) = 0; // or restore
    virtual void EndMaximized(const Window& window) = 0; // the window manager knows the place before
    virtual void Present(const Window& window, const RECT& area) = 0;
    virtual void Hide(const Window& window) = 0;
    virtual std::shared_ptr<BitmapObject> GetScreenSurface() { return nullptr; }

    virtual void Focus(const Window* window) = 0; // null: none of ours; the same again takes it back
    virtual InputState GetInputState() = 0;
    virtual void MovePointer(POINT position) = 0;
    virtual void ShowCursor(const CursorPicture& picture) = 0; // an empty one: the desktop's
    virtual void SendKey(HWND host, const Input& key) = 0;

    virtual std::vector<MONITORINFO> GetMonitors() = 0; // at least one, the primary first
    virtual HWND FindWindowAt(POINT point) = 0;
    virtual POINT GetEmbeddedCorner(const Window& window) = 0;
    virtual POINT GetHostFrame(const Window& window) = 0;
    virtual std::optional<RECT> GetForeignPlace(HWND window) = 0; // on the screen
    virtual std::u16string GetForeignTitle(HWND window) = 0;
    virtual HWND GetForeignTopLevel(HWND window) = 0;
    virtual bool IsForeignVisible(HWND window) = 0;
    virtual void ResizeForeign(HWND window, int width, int height) = 0;
    virtual HWND GetForeignFocus() = 0;

    // Without these, the clipboard stays in the process.
    virtual void OfferClipboard(const std::vector<ClipboardEntry>&) { }
    virtual bool IsClipboardForeign() { return false; }
    virtual std::optional<std::string> FetchClipboard(const ClipboardFormat&) { return std::nullopt; }
};
