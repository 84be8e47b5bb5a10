/*
 * Keeps the records of our windows and carries out what callers ask of them. The public functions
 * take BooksLock, some through another one, look the handle up in `books` and leave most changes
 * to the Books methods. These update the record, tell the back end and let the queue know what to
 * paint. Messages go out towards the end, through Books::Send, which runs the window's procedure
 * under BooksUnlock. That procedure may change or destroy windows, so a Window pointer from before
 * a Send has to be looked up again.
 */
#include "windows/user/Books.h"

#include <utility>

namespace {

uintptr_t nextHandle = kFirstOwnHandle; // none is given twice

// Messages and X11 have 16 bits for these.
RECT LimitPlace(int x, int y, int width, int height)
{
    // Clamps instead of failing: an x of 40000 becomes 32767, a width of -5 becomes 0.
    const auto limit = [](int value, int least) { return std::clamp(value, least, INT16_MAX); };
    return RectangleAt({limit(x, INT16_MIN), limit(y, INT16_MIN)}, limit(width, 0), limit(height, 0));
}

void InvalidateAll(const Window& window)
{
    // Only the window's own flags count here, not whether its parents are shown. The empty area
    // leaves nothing to paint.
    queue.SetPaintedArea(
        window.handle, window.isShown && !window.isMinimized ? window.GetClientArea() : RECT{});
}

void SendSize(const Window& window)
{
    if (window.isMinimized) {
        books.Send(window.handle, WM_SIZE, SIZE_MINIMIZED);
    } else {
        // The width goes into the low 16 bits and the height above them: 640 by 480 is sent as 480
        // * 65536 + 640 = 31457920.
        books.Send(window.handle, WM_SIZE, window.isMaximized ? SIZE_MAXIMIZED : SIZE_RESTORED,
            MAKELONG(WidthOf(window.place), HeightOf(window.place)));
    }
}

void Show(Window& window)
{
    // The back end may refuse, as the one in memory does for a child whose parent is not shown;
    // the window then stays hidden in the books.
    window.isShown = books.backEnd->Show(window);
    if (!window.isMenu) { // quick hands choose its first entry so
        books.shownSinceClick = window.handle;
    }
    InvalidateAll(window);
}

// Takes a handle, not a Window, because callers come here after messages that may have ended the
// window.
void GiveUpInput(HWND handle)
{
    if (books.capture == handle) {
        books.MoveCapture(nullptr);
    }
    if (books.focus == handle) {
        books.MoveFocus(books.FindFocusHeir());
    }
}

void ShowAndActivate(HWND handle)
{
    Window* window = books.Find(handle);
    // The handle must be alive here. A window that is shown already is only brought back from
    // being minimised.
    window->isShown ? books.SetMinimized(handle, false) : Show(*window);
    // WM_SIZE may have gone out in between, and its procedure may have destroyed or hidden the
    // window.
    window = books.Find(handle);
    if (window && window->isShown && !window->parent) {
        books.DropInput(Input::Kind::Focus); // older news
        books.MoveFocus(handle);
    }
}

void Decorate(const Window& window)
{
    // For a hidden window the new title or shape just stays in the record.
    if (window.isShown) {
        books.backEnd->Decorate(window);
    }
}

std::optional<RECT> FindOnScreen(HWND handle)
{
    if (const Window* window = books.Find(handle)) {
        // The size comes from the record, but the corner is summed up through the parents. Null,
        // dead handles and a missing back end give nullopt.
        return MovedTo(window->place, books.GetCorner(*window));
    }
    return books.backEnd && IsForeign(handle) ? books.backEnd->GetForeignPlace(handle) : std::nullopt;
}

} // namespace

Window* Books::Find(HWND handle)
{
    const auto found = windows.find(handle);
    return found == windows.end() ? nullptr : &found->second;
}

bool Books::IsVisible(const Window& window)
{
    // A host's window is not in the books, so the climb ends there and an embedded window counts
    // by its own flag.
    const Window* parent = Find(window.parent);
    return window.isShown && (!parent || IsVisible(*parent));
}

POINT Books::GetCorner(const Window& window)
{
    if (window.IsEmbedded()) {
        return backEnd->GetEmbeddedCorner(window);
    }
    const Window* parent = Find(window.parent);
    // A child at 10, 20 in a pop-up at 100, 100 has its corner at 110, 120. An embedded window
    // ends the climb, since only the back end knows where its host is.
    return CornerOf(window.place) + (parent ? GetCorner(*parent) : POINT{});
}

void Books::Place(HWND handle, const RECT& place)
{
    Window& window = *Find(handle);
    // The handle must be alive. The old place is kept to tell a move from a new size below.
    const RECT before = std::exchange(window.place, window.IsEmbedded() ? MovedTo(place, {0, 0}) : place);
    if (window.isShown && window.place != before) {
        backEnd->Place(window);
    }
    // Both are moved to 0, 0, so only the sizes are compared: a mere move neither repaints nor
    // sends WM_SIZE. The message comes last, as its procedure may destroy the window.
    if (window.GetClientArea() != MovedTo(before, {0, 0})) {
        InvalidateAll(window);
        SendSize(window);
    }
}

void Books::SetMinimized(HWND handle, bool isMinimized)
{
    Window* window = Find(handle);
    // The exchange is reached only for a shown window without a parent. It sets the flag and tests
    // it at once, so asking twice sends nothing the second time.
    if (!window->isShown || window->parent
        || std::exchange(window->isMinimized, isMinimized) == isMinimized) {
        return;
    }
    backEnd->Minimize(*window);
    InvalidateAll(*window);
    SendSize(*window);
    if (isMinimized) {
        GiveUpInput(handle);
    }
}

void Books::Hide(HWND handle)
{
    Window* window = Find(handle);
    if (!window || !window->isShown) {
        return;
    }
    // The focus leaves first, or a window manager would choose the heir. Procedures hear of it last.
    window->isShown = window->isMinimized = window->isMaximized = window->wasVisited = false;
    if (focus == handle) {
        // `focus` itself is left alone, so that GiveUpInput at the end still finds it here and
        // moves it in the books.
        backEnd->Focus(Find(FindFocusHeir()));
    }
    backEnd->Hide(*window);
    // A menu that closes does not count as the clicked window going away.
    isClickedWindowGone |= firstClick && firstClick->window == handle && !window->isMenu;
    // Drops only our share of the bitmap; a context that still holds it keeps it alive.
    window->surface.reset();
    InvalidateAll(*window);
    // Input that was waiting for this window must not reach it after it is gone from the screen.
    std::erase_if(input, [&](const Input& waiting) { return waiting.window == handle; });
    if (underPointer == handle) {
        underPointer = nullptr;
    }
    GiveUpInput(handle);
}

LRESULT Books::Send(HWND handle, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    const Window* window = Find(handle);
    if (!window) {
        return 0;
    }
    // Copied while the lock is held, because the record may vanish once it is released. The lock
    // is back when the procedure has returned.
    const WNDPROC procedure = window->procedure;
    const BooksUnlock unlock;
    return procedure(handle, message, wParam, lParam);
}

// ---- Classes

uint16_t RegisterClassExW(const WNDCLASSEXW* windowClass)
{
    const BooksLock lock;
    // A name that is taken answers 0 and keeps its first procedure.
    return books.backEnd && windowClass->lpfnWndProc
        && books.classes.emplace(windowClass->lpszClassName, windowClass->lpfnWndProc).second;
}

int UnregisterClassW(const char16_t* name, HANDLE)
{
    const BooksLock lock;
    // Windows of this class live on, since each copied the procedure when it was created.
    return books.classes.erase(name) > 0;
}

// ---- Windows

HWND CreateWindowExW(uint32_t extendedStyle, const char16_t* className, const char16_t* title, uint32_t style,
    int x, int y, int width, int height, HWND parent, HANDLE, HANDLE, void*)
{
    const BooksLock lock;
    const auto windowClass = books.classes.find(className);
    if (windowClass == books.classes.end()) {
        return nullptr;
    }
    const HWND handle = HandleOf(nextHandle++);
    Window& window = books.windows[handle];
    window.handle = handle;
    window.procedure = windowClass->second;
    window.style = style;
    window.title = title ? title : u"";
    window.isTool = extendedStyle & WS_EX_TOOLWINDOW;
    window.parent = parent;
    window.place = window.IsEmbedded() ? LimitPlace(0, 0, width, height) : LimitPlace(x, y, width, height);
    // Comes before WM_CREATE, so that the procedure can already post to the window and invalidate
    // it.
    queue.AddWindow(handle);
    books.Send(handle, WM_CREATE);
    return handle;
}

int DestroyWindow(HWND handle)
{
    const BooksLock lock;
    if (!books.Find(handle)) {
        return 0;
    }
    books.Hide(handle);
    // The record still exists during WM_DESTROY, so the procedure can ask about its window and
    // read its user data.
    books.Send(handle, WM_DESTROY);
    // The back end may hold a pointer to the record, as the one in memory does, so it must let go
    // before the record is erased.
    if (const Window* window = books.Find(handle); window && window->isShown) { // by its procedure, meanwhile
        books.backEnd->Hide(*window);
    }
    for (HWND* holder : {&books.focus, &books.capture}) {
        if (*holder == handle) {
            *holder = nullptr;
        }
    }
    books.windows.erase(handle);
    std::erase_if(books.timers, [&](const Books::Timer& timer) { return timer.window == handle; });
    queue.RemoveWindow(handle);
    return 1;
}

int IsWindow(HWND handle)
{
    const BooksLock lock;
    return books.Find(handle) != nullptr;
}

intptr_t GetWindowLongPtrW(HWND handle, int index)
{
    const BooksLock lock;
    const Window* window = books.Find(handle);
    // 0 is none of the known indices, so a dead handle ends in the default case and `window` is
    // not touched.
    switch (window ? index : 0) {
    case GWLP_WNDPROC: return reinterpret_cast<intptr_t>(window->procedure);
    case GWLP_HWNDPARENT:
        return static_cast<intptr_t>(NumberOf(window->IsEmbedded() ? window->parent : window->owner));
    case GWL_STYLE: return window->style;
    case GWLP_USERDATA: return window->userData;
    default: return 0;
    }
}

intptr_t SetWindowLongPtrW(HWND handle, int index, intptr_t value)
{
    const BooksLock lock;
    Window* window = books.Find(handle);
    switch (window ? index : 0) {
    case GWLP_HWNDPARENT:
        return static_cast<intptr_t>(NumberOf(std::exchange(window->owner, HandleOf(value))));
    case GWL_STYLE: return std::exchange(window->style, value);
    case GWLP_USERDATA: return std::exchange(window->userData, value);
    default: return 0;
    }
}

HWND SetParent(HWND handle, HWND parent)
{
    const BooksLock lock;
    Window* window = books.Find(handle);
    // A window must not end up inside itself: GetCorner and IsVisible climb the parents and would
    // never come to an end.
    for (const Window* above = books.Find(parent); above; above = books.Find(above->parent)) {
        if (above == window) {
            return nullptr;
        }
    }
    if (!window || window->parent == parent) {
        return window ? parent : nullptr;
    }
    const HWND before = window->parent;
    const bool wasShown = window->isShown;
    // Hidden under the old parent and shown again under the new one, so the back end never sees
    // the parent of a shown window change.
    books.Hide(handle);
    // Moving the focus away can run procedures. If one of them destroyed the window or showed it
    // again, the parent stays.
    if ((window = books.Find(handle)) && !window->isShown) {
        window->parent = parent;
        // Puts a window that is now embedded at 0, 0. The size stays the same, so no message goes
        // out and `window` is still good for Show.
        books.Place(handle, window->place);
        if (wasShown) {
            Show(*window);
        }
    }
    return before;
}

HWND GetParent(HWND handle)
{
    const BooksLock lock;
    const Window* window = books.Find(handle);
    return window ? window->parent : nullptr;
}

int SetWindowTextW(HWND handle, const char16_t* title)
{
    const BooksLock lock;
    Window* window = books.Find(handle);
    if (window) {
        window->title = title;
        Decorate(*window);
    }
    return window != nullptr;
}

int GetWindowTextW(HWND handle, char16_t* title, int units)
{
    if (units <= 0) {
        return 0;
    }
    const BooksLock lock;
    const Window* window = books.Find(handle);
    const std::u16string text = window       ? window->title
        : books.backEnd && IsForeign(handle) ? books.backEnd->GetForeignTitle(handle)
                                             : u"";
    // One unit is kept for the closing zero: with 4 units, "Hello" becomes "Hel" and the answer is
    // 3.
    const size_t length = text.copy(title, units - 1);
    title[length] = 0;
    return static_cast<int>(length);
}

int ShowWindow(HWND handle, int command)
{
    const BooksLock lock;
    const Window* window = books.Find(handle);
    if (!window) {
        return 0;
    }
    // Read now, because the window may be gone after the command.
    const bool wasShown = window->isShown;
    switch (command) {
    case SW_HIDE: books.Hide(handle); break;
    case SW_MINIMIZE: books.SetMinimized(handle, true); break;
    case SW_RESTORE:
        // A window that is both minimised and maximised takes two calls: the first brings it back,
        // the second ends the maximising.
        if (window->isMaximized && !window->isMinimized) {
            books.backEnd->EndMaximized(*window);
            break;
        }
        [[fallthrough]];
    default: ShowAndActivate(handle);
    }
    return wasShown;
}

int IsWindowVisible(HWND handle)
{
    const BooksLock lock;
    const Window* window = books.Find(handle);
    return window ? books.IsVisible(*window)
                  : books.backEnd && IsForeign(handle) && books.backEnd->IsForeignVisible(handle);
}

int IsIconic(HWND handle)
{
    const BooksLock lock;
    const Window* window = books.Find(handle);
    return window && window->isMinimized;
}

int IsZoomed(HWND handle)
{
    const BooksLock lock;
    const Window* window = books.Find(handle);
    return window && window->isMaximized;
}

int SetWindowPos(HWND handle, HWND, int x, int y, int width, int height, uint32_t flags)
{
    const BooksLock lock;
    const RECT asked = LimitPlace(x, y, width, height);
    if (const Window* window = books.Find(handle)) {
        // These report places from before this call and would undo it when handled.
        std::erase_if(books.input, [&](const Input& waiting) {
            return waiting.kind == Input::Kind::Placed && waiting.window == handle;
        });
        // Size and corner are chosen apart: a window of 100 by 50 at 10, 20, asked for 0, 0, 300,
        // 200 with SWP_NOMOVE, gets {10, 20, 310, 220}.
        books.Place(handle,
            MovedTo(flags & SWP_NOSIZE ? window->place : asked,
                CornerOf(flags & SWP_NOMOVE ? window->place : asked)));
        return 1;
    }
    // Not one of ours. FindOnScreen also makes sure that there is a back end and that it knows the
    // window.
    if (flags & SWP_NOSIZE || !FindOnScreen(handle)) {
        return 0;
    }
    books.backEnd->ResizeForeign(handle, WidthOf(asked), HeightOf(asked));
    return 1;
}

int MoveWindow(HWND handle, int x, int y, int width, int height, int)
{
    return SetWindowPos(handle, nullptr, x, y, width, height, SWP_NOZORDER | SWP_NOACTIVATE);
}

int SetWindowRgn(HWND handle, HRGN region, int)
{
    const BooksLock lock;
    // Owns the region from here on, so it is freed even for a dead handle; the window gets a copy.
    const std::unique_ptr<RegionObject> shape(dynamic_cast<RegionObject*>(region));
    Window* window = books.Find(handle);
    if (window) {
        window->shape = shape ? std::optional(*shape) : std::nullopt;
        Decorate(*window);
    }
    return window != nullptr;
}

int GetWindowRect(HWND handle, RECT* rectangle)
{
    const BooksLock lock;
    const auto place = FindOnScreen(handle);
    if (place) {
        *rectangle = *place;
    }
    return place.has_value();
}

int ScreenToClient(HWND handle, POINT* point)
{
    RECT place{};
    // When the window is not found, `place` stays at zero and the point is left as it was.
    const int found = GetWindowRect(handle, &place);
    *point = *point - CornerOf(place);
    return found;
}

int ClientToScreen(HWND handle, POINT* point)
{
    RECT place{};
    const int found = GetWindowRect(handle, &place);
    *point = *point + CornerOf(place);
    return found;
}

HWND WindowFromPoint(POINT point)
{
    const BooksLock lock;
    return books.backEnd ? books.backEnd->FindWindowAt(point) : nullptr;
}
