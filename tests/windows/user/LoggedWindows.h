#pragma once

#include "windows/user/Desktop.h"
#include "windows/user/Rectangles.h"

#include <string>
#include <vector>

using Lines = std::vector<std::string>;

// Connects the calling thread, and makes windows that write down what they are told, as in "editor: press
// 3,4".
class LoggedWindows {
public:
    LoggedWindows();
    LoggedWindows(const LoggedWindows&) = delete;
    LoggedWindows& operator=(const LoggedWindows&) = delete;
    ~LoggedWindows();

    HWND Make(const std::u16string& name, const RECT& place, HWND parent = nullptr);
    HWND Show(const std::u16string& name, const RECT& place, HWND parent = nullptr);
    HWND ShowOwned(HWND host, const std::u16string& name, const RECT& place);

    // The lines since the last call that contain one of the words.
    Lines Take(const Lines& words);
    size_t Count(const Lines& words) const;

    // Sees each message first; true means handled. Other keys and characters go to DefWindowProcW.
    std::function<bool(const MSG&)> handler;
    COLORREF color = 0x0000FF; // of all that is painted

private:
    static LRESULT Procedure(HWND window, uint32_t message, WPARAM wParam, LPARAM lParam);
    void Paint(HWND window) const;

    Lines log;
};
