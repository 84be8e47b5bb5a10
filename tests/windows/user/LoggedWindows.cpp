/*
 * Makes windows whose procedure turns each message into a line of text for a log that tests
 * compare. A window finds its log through the LoggedWindows pointer in its user data, so that
 * object has to outlive the handling of its messages. A message is logged first, then offered to
 * the handler, and if not taken there it is painted or passed to DefWindowProcW. Take and Count
 * search the log by parts of lines.
 */
#include "tests/windows/user/LoggedWindows.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>

namespace {

constexpr char16_t kClassName[] = u"Logged";

// Takes an integer so that handles from wParam and lParam both fit. No window or an empty title
// gives "none". Characters are narrowed one by one, which suits ASCII titles.
std::string NameOf(uintptr_t window)
{
    char16_t title[40];
    const int length = GetWindowTextW(reinterpret_cast<HWND>(window), title, 40);
    return length ? std::string(title, title + length) : "none";
}

std::string Describe(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // The two halves of lParam are read as signed, so a position left of the window comes out as
    // -80. WM_SIZE has width and height in the same halves.
    const std::string point =
        std::to_string(GET_X_LPARAM(lParam)) + "," + std::to_string(GET_Y_LPARAM(lParam));
    const std::string number = std::to_string(wParam);
    const std::string mouse = point + (wParam ? " held " + number : "");
    switch (message) {
    case WM_SIZE: return wParam == SIZE_MINIMIZED ? "size none" : "size " + point;
    case WM_SETFOCUS: return "focus gained";
    case WM_KILLFOCUS: return "focus lost to " + NameOf(wParam);
    case WM_PAINT: return "paint";
    case WM_CLOSE: return "close";
    case WM_KEYDOWN: return "key down " + number;
    case WM_KEYUP: return "key up " + number;
    case WM_SYSKEYDOWN: return "alt key down " + number;
    case WM_CHAR: return "character " + number;
    case WM_TIMER: return "timer " + number;
    case WM_MOUSEMOVE: return "move " + mouse;
    case WM_LBUTTONDOWN: return "press " + mouse;
    case WM_RBUTTONDOWN: return "right press " + mouse;
    case WM_MBUTTONDOWN: return "middle press " + mouse;
    case WM_LBUTTONUP: return "release " + mouse;
    case WM_LBUTTONDBLCLK: return "double press " + mouse;
    case WM_MOUSEWHEEL: return "wheel " + std::to_string(GET_WHEEL_DELTA_WPARAM(wParam)) + " at " + point;
    case WM_CAPTURECHANGED: return "capture lost to " + NameOf(lParam);
    case WM_MOUSELEAVE: return "leave";
    case WM_DROPFILES: return "drop";
    case WM_USER: return "posted " + number;
    default: return "other";
    }
}

auto ContainsOneOf(const Lines& words)
{
    // Holds the words by reference, so it must not outlive them. An empty list matches nothing,
    // and "press" also matches "right press" and "double press".
    return [&](const std::string& line) {
        return std::ranges::any_of(words, [&](auto& word) { return line.find(word) != std::string::npos; });
    };
}

} // namespace

LoggedWindows::LoggedWindows()
{
    const WNDCLASSEXW windowClass{sizeof(WNDCLASSEXW), 0, Procedure, nullptr, nullptr, kClassName};
    if (!Desktop::Connect() || !RegisterClassExW(&windowClass)) {
        throw std::runtime_error("no desktop");
    }
}

LoggedWindows::~LoggedWindows() { Desktop::Leave(); }

HWND LoggedWindows::Make(const std::u16string& name, const RECT& place, HWND parent)
{
    const HWND window = CreateWindowExW(WS_EX_TOPMOST | WS_EX_TOOLWINDOW, kClassName, name.c_str(), WS_POPUP,
        place.left, place.top, WidthOf(place), HeightOf(place), nullptr, nullptr, nullptr, nullptr);
    // Messages that come before this find no pointer and go unlogged to DefWindowProcW.
    SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<intptr_t>(this));
    SetParent(window, parent);
    return window;
}

HWND LoggedWindows::Show(const std::u16string& name, const RECT& place, HWND parent)
{
    const HWND window = Make(name, place, parent);
    ShowWindow(window, SW_SHOWNORMAL);
    return window;
}

HWND LoggedWindows::ShowOwned(HWND host, const std::u16string& name, const RECT& place)
{
    const HWND window = Make(name, place);
    // This sets an owner, not a parent, so the window stays a top-level one.
    SetWindowLongPtrW(window, GWLP_HWNDPARENT, reinterpret_cast<intptr_t>(host));
    ShowWindow(window, SW_SHOWNORMAL);
    return window;
}

Lines LoggedWindows::Take(const Lines& words)
{
    Lines lines;
    std::ranges::copy_if(log, std::back_inserter(lines), ContainsOneOf(words));
    // Lines that did not match are lost too, so a second call cannot ask for them.
    log.clear();
    return lines;
}

size_t LoggedWindows::Count(const Lines& words) const
{
    return std::ranges::count_if(log, ContainsOneOf(words));
}

LRESULT LoggedWindows::Procedure(HWND window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (auto* self = reinterpret_cast<LoggedWindows*>(GetWindowLongPtrW(window, GWLP_USERDATA))) {
        // Written before the handler runs, so messages that the handler causes come after this one
        // in the log.
        self->log.push_back(
            NameOf(reinterpret_cast<uintptr_t>(window)) + ": " + Describe(message, wParam, lParam));
        // A WM_PAINT taken here is not painted, so its area stays invalid and the message comes
        // again.
        if (self->handler && self->handler({window, message, wParam, lParam})) {
            return 0;
        }
        if (message == WM_PAINT) {
            self->Paint(window);
        }
    }
    return DefWindowProcW(window, message, wParam, lParam);
}

void LoggedWindows::Paint(HWND window) const
{
    PAINTSTRUCT paint;
    const HDC context = BeginPaint(window, &paint);
    const HBRUSH brush = CreateSolidBrush(color);
    SelectObject(context, brush);
    // Starts at -1 so that the outline falls outside the window. Painting is clipped to the
    // invalid area, and the rest keeps its old color.
    Rectangle(context, -1, -1, INT16_MAX, INT16_MAX);
    EndPaint(window, &paint);
    DeleteObject(brush);
}
