#pragma once

#include "host/HostedPlugin.h"

#include "windows/user/x11/X11Connection.h"

#include <chrono>

// A resizable window on the X display with a plug-in's editor inside, on a connection of its own.
class EditorWindow {
public:
    // Throws std::runtime_error without a display, and when the plug-in shows no editor.
    explicit EditorWindow(HostedPlugin& plugin);
    EditorWindow(const EditorWindow&) = delete;
    EditorWindow& operator=(const EditorWindow&) = delete;
    ~EditorWindow();

    // One turn of the run loop, which takes up to so long. False once the window is to be closed.
    bool Run(std::chrono::milliseconds longest);

    xcb_window_t GetWindow() const { return window; }
    xcb_window_t FindEditor() const; // the plug-in's own window, or 0
    EditorSize GetSize() const { return size; }
    void SetSize(EditorSize newSize); // as a user would; the editor hears of it in a later turn

    void SendClick(int x, int y); // to the editor, without moving the pointer
    void DestroyWindow(); // under the editor, which careless hosts do

    std::function<void(int keyCode)> onKey; // one that the editor has left to its host

private:
    void Configure(xcb_window_t target, EditorSize newSize) const;
    void OnResized(EditorSize newSize);
    bool HandleEvent(const xcb_generic_event_t& event);

    HostedPlugin& plugin;
    X11Connection connection;
    xcb_window_t window = 0;
    EditorSize size{100, 100};
    uint32_t lastSizeRequest = 0; // the server's news of older sizes is out of date
};
