#pragma once

#include "windows/user/BackEnd.h"
#include "windows/user/x11/X11Clipboard.h"
#include "windows/user/x11/X11Drops.h"
#include "windows/user/x11/X11Keyboard.h"
#include "windows/user/x11/X11Pictures.h"

// Shows windows on an X server, over a connection of its own. An X window exists while its window is shown.
//
// The books are ahead of the server, so an event about focus or geometry is never believed: it only raises a
// doubt, and when things have come to rest the server is asked how they stand.
class X11BackEnd : public BackEnd {
public:
    static std::shared_ptr<X11BackEnd> Connect(); // null when no server answers that can show our pixels
    X11BackEnd(std::unique_ptr<X11Connection> connection, X11Pictures::Visual visual);

    bool IsLost() const override { return connection.IsLost(); }

    void Read() override;
    int GetDescriptor() const override { return IsLost() ? -1 : xcb_get_file_descriptor(connection); }
    int LimitSleep(int milliseconds) const override;

    bool Show(const Window& window) override;
    void Place(const Window& window) override;
    void Decorate(const Window& window) override;
    void Minimize(const Window& window) override;
    void EndMaximized(const Window& window) override;
    void Present(const Window& window, const RECT& area) override;
    void Hide(const Window& window) override;

    void Focus(const Window* window) override;
    InputState GetInputState() override;
    void MovePointer(POINT position) override;
    void ShowCursor(const CursorPicture& picture) override;
    void SendKey(HWND host, const Input& key) override;

    std::vector<MONITORINFO> GetMonitors() override;
    HWND FindWindowAt(POINT point) override;
    POINT GetEmbeddedCorner(const Window& window) override;
    POINT GetHostFrame(const Window& window) override;
    std::optional<RECT> GetForeignPlace(HWND window) override;
    std::u16string GetForeignTitle(HWND window) override;
    HWND GetForeignTopLevel(HWND window) override;
    bool IsForeignVisible(HWND window) override;
    void ResizeForeign(HWND window, int width, int height) override;
    HWND GetForeignFocus() override;

    void OfferClipboard(const std::vector<ClipboardEntry>& entries) override { clipboard.Offer(entries); }
    bool IsClipboardForeign() override { return clipboard.IsForeign(); }
    std::optional<std::string> FetchClipboard(const ClipboardFormat& format) override
    {
        return clipboard.Fetch(format);
    }

private:
    enum class Role { Child, Menu, Managed };

    struct Native {
        const Window* window;
        xcb_window_t id;
        Role role;
        RECT place; // as the server was told, or told us
        X11Clock::time_point placeSettlesAt;
        X11Clock::time_point focusSettlesAt;
        bool isPlaceInDoubt = false;
        bool isMaximized = false; // by the window manager
        bool isViewable = false;
        bool isGone = false;
        std::optional<POINT> corner{}; // on the screen, while it is fresh
        std::vector<RECT> askedPlaces{}; // since the place last settled
        int patience = 0; // how often yet to wait for a window manager that lags behind them
    };

    struct Warp {
        uint32_t request;
        POINT target;
    };

    struct SentKey {
        xcb_key_press_event_t event;
        X11Clock::time_point time;
    };

    // X11BackEnd.cpp
    Native* Find(xcb_window_t id);
    Native* Find(HWND handle);
    void IntroduceToWindowManager(const Native& native);
    void CheckPlace(Native& native);
    bool IsMaximized(const Native& native);

    // X11Events.cpp
    void Handle(const xcb_generic_event_t& event);
    void HandleChange(const xcb_generic_event_t& event);
    Input ReadPointer(Input::Kind kind, const xcb_motion_notify_event_t& event);
    void HandleMove(const xcb_generic_event_t& event);
    void HandleButton(const xcb_generic_event_t& event);
    void HandleKey(const xcb_generic_event_t& event);
    bool IsEcho(const xcb_key_press_event_t& key) const;
    void ReportGone(Native& native);
    bool SettleDoubts(); // whether the server was asked

    // X11Focus.cpp
    xcb_window_t GetFocusHolder() const;
    void TakeFocus();
    void DoubtFocus();
    void CheckFocus();
    void UpdateGrab();

    std::unique_ptr<X11Connection> ownedConnection;
    X11Connection& connection;
    X11Keyboard keyboard;
    X11Clipboard clipboard;
    X11Drops drops;
    X11Pictures::Visual visual;
    xcb_colormap_t colormap;
    xcb_gcontext_t context = XCB_NONE; // made with the first window
    xcb_cursor_t cursor = XCB_NONE;
    bool canHideCursor = false;
    std::vector<Native> natives;

    xcb_window_t focused = XCB_NONE; // by the books
    xcb_window_t foreignFocus = XCB_NONE; // from which we took it
    std::optional<X11Clock::time_point> focusCheckAt;
    bool isClickInHost = false;
    xcb_window_t grabbing = XCB_NONE;

    std::optional<InputState> inputState; // until the next reading
    std::optional<Warp> warp;
    std::deque<SentKey> sentKeys;
    xcb_timestamp_t lastUserTime = 0;
};

inline constexpr uint32_t kX11PointerEvents = XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE
    | XCB_EVENT_MASK_POINTER_MOTION | XCB_EVENT_MASK_ENTER_WINDOW | XCB_EVENT_MASK_LEAVE_WINDOW;
