#include "windows/user/Books.h"

#include <utility>

namespace {

bool CanHaveFocus(const Window& window) { return books.IsVisible(window) && !window.isMinimized; }

// The back end is asked too: the pointer may have left unnoticed while another program held it.
bool IsPointerOurs()
{
    return books.underPointer
        && books.Find(books.backEnd->FindWindowAt(books.backEnd->GetInputState().pointer));
}

// Without robbing another program of it.
bool MayTakeFocus(const Window& window)
{
    return CanHaveFocus(window) && (books.focus || IsPointerOurs())
        && (!window.IsEmbedded() || window.wasVisited);
}

HWND GetTopLevel(HWND handle)
{
    if (const Window* window = books.Find(handle)) {
        return window->parent ? GetTopLevel(window->parent) : handle;
    }
    return IsForeign(handle) ? books.backEnd->GetForeignTopLevel(handle) : nullptr;
}

} // namespace

void Books::MoveFocus(HWND handle)
{
    Window* window = Find(handle);
    if (handle == focus || (handle && !(window && CanHaveFocus(*window)))) {
        return;
    }
    const HWND before = std::exchange(focus, handle);
    const uint64_t rank = ++lastFocusRank;
    if (window) {
        window->focusRank = rank;
        window->wasVisited = true;
    }
    backEnd->Focus(window);
    if (!handle) {
        MoveCapture(nullptr);
    }
    Send(before, WM_KILLFOCUS, NumberOf(handle));
    if (lastFocusRank == rank) { // else the loser has sent it elsewhere
        Send(handle, WM_SETFOCUS, NumberOf(before));
    }
}

// A pop-up leaves the focus to the window that had it last; what a child has, its host gets back.
HWND Books::FindFocusHeir()
{
    const Window* heir = nullptr;
    if (!Find(focus)->parent) {
        for (const auto& [handle, window] : windows) {
            if (CanHaveFocus(window) && window.focusRank > (heir ? heir->focusRank : 0)) {
                heir = &window;
            }
        }
    }
    return heir ? heir->handle : nullptr;
}

HWND Books::FindHost(const Window& window)
{
    const HWND next = window.IsEmbedded() ? window.parent : window.owner;
    const Window* const own = Find(next);
    return own ? FindHost(*own) : IsForeign(next) ? next : nullptr;
}

void Books::MoveCapture(HWND handle)
{
    if (handle != capture) {
        Send(std::exchange(capture, handle), WM_CAPTURECHANGED, 0, static_cast<LPARAM>(NumberOf(handle)));
    }
}

HWND SetFocus(HWND handle)
{
    const BooksLock lock;
    const Window* window = books.Find(handle);
    if (!window || !MayTakeFocus(*window)) {
        return nullptr;
    }
    const HWND before = books.focus;
    books.MoveFocus(handle);
    return before;
}

// A host's window becomes active when the window in it gets the focus, so there is nothing to do for one.
int SetForegroundWindow(HWND handle)
{
    SetFocus(handle);
    const BooksLock lock;
    const Window* focused = books.Find(books.focus);
    return focused && handle && (focused->handle == handle || focused->parent == handle);
}

HWND GetFocus()
{
    const BooksLock lock;
    return books.focus;
}

HWND GetForegroundWindow()
{
    const BooksLock lock;
    return books.backEnd ? GetTopLevel(books.focus ? books.focus : books.backEnd->GetForeignFocus())
                         : nullptr;
}

HWND GetAncestor(HWND handle, uint32_t)
{
    const BooksLock lock;
    return books.backEnd ? GetTopLevel(handle) : nullptr;
}

HWND SetCapture(HWND handle)
{
    const BooksLock lock;
    if (!books.Find(handle)) {
        return nullptr;
    }
    const HWND before = books.capture;
    books.MoveCapture(handle);
    return before;
}

int ReleaseCapture()
{
    const BooksLock lock;
    books.MoveCapture(nullptr);
    return 1;
}

HWND GetCapture()
{
    const BooksLock lock;
    return books.capture;
}
