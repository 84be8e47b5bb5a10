/*
 * Turns the events that a back end reports into window messages, and answers for keys, pointer,
 * cursor and dropped files. AddInput queues an event; TakeInput later removes the front one, notes
 * the keyboard and pointer state right after it in handledState, and builds its message by the
 * focus, capture and window places of that moment. A key goes further: TranslateMessage posts its
 * characters, and if all its messages end in DefWindowProcW unused, the host gets the key. What
 * all this shares lies in books, under BooksLock.
 */
#include "windows/user/Books.h"

#include "windows/kernel/Drives.h"

#include <utility>

namespace {

using Kind = Input::Kind;

// Both limits are inclusive: 500 ms and 4 pixels still make a double click, 501 ms or 5 pixels do
// not.
constexpr uint32_t kDoubleClickTime = 500;
constexpr int kDoubleClickDistance = 4;

// The result for an event that concerns no window. GetMessageW returns it like any other message,
// so the loop goes round again instead of sleeping while more input waits.
constexpr MSG kNoMessage{nullptr, WM_NULL, 0, 0};

bool IsOfPointer(const Input& input)
{
    return input.kind == Kind::Move || input.kind == Kind::Press || input.kind == Kind::Release
        || input.kind == Kind::Wheel;
}

struct ButtonMessages {
    uint32_t press, release, doubleClick;
};

ButtonMessages MessagesOf(int button)
{
    switch (button) {
    case MK_LBUTTON: return {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK};
    case MK_RBUTTON: return {WM_RBUTTONDOWN, WM_RBUTTONUP, WM_RBUTTONDBLCLK};
    default: return {WM_MBUTTONDOWN, WM_MBUTTONUP, WM_MBUTTONDBLCLK};
    }
}

// The press must be the later of the two, as the times are unsigned. Their difference survives the
// clock's wrap: a first click at 4294967196 and a press at 100 are 200 ms apart. The distance is
// the larger of the two axes, so (4, -4) is still near.
bool IsSoonAndNear(const Input& press, const Input& first)
{
    const POINT way = press.state.pointer - first.state.pointer;
    return press.code == first.code && press.time - first.time <= kDoubleClickTime
        && std::max(std::abs(way.x), std::abs(way.y)) <= kDoubleClickDistance;
}

// Every press becomes the new first click unless it completes a pair, which clears it; an empty
// firstClick is therefore the answer. Of three quick presses only the second gives true, and the
// third starts anew.
bool CompletesDoubleClick(const Input& press)
{
    const auto first = std::exchange(books.firstClick, press);
    if (first && press.window == first->window && IsSoonAndNear(press, *first)) {
        books.firstClick.reset();
    }
    return !books.firstClick;
}

// Whoever double-clicks what opens or closes a window would else use what has come under the pointer, unseen.
bool IsMeantForFirstWindow(const Input& press)
{
    // Both marks last for one press, however the test ends. The test needs the earlier press in
    // firstClick, so it must run before CompletesDoubleClick replaces that.
    const HWND opened = std::exchange(books.shownSinceClick, nullptr);
    const bool isGone = std::exchange(books.isClickedWindowGone, false);
    return (isGone || (opened && press.window == opened)) && books.firstClick
        && IsSoonAndNear(press, *books.firstClick);
}

// The position is worked out only now: a dragged window may have moved since the event.
MSG MakePointerMessage(const Input& input, uint32_t message)
{
    // A capturing window gets all pointer messages, wherever the pointer is.
    const Window* window = books.Find(books.capture ? books.capture : input.window);
    if (!window) {
        return kNoMessage;
    }
    // The wheel keeps the screen position and carries its distance in the high word: -120 with
    // Ctrl held packs to 0xFF880008, from which GET_WHEEL_DELTA_WPARAM reads -120 again.
    if (message == WM_MOUSEWHEEL) {
        return {window->handle, message, MAKELONG(input.state.held, input.code),
            MAKELONG(input.state.pointer.x, input.state.pointer.y)};
    }
    // Under capture this may be negative: a corner at (100, 100) and a pointer at (90, 130) give
    // (-10, 30). GET_X_LPARAM and GET_Y_LPARAM restore the sign.
    const POINT position = input.state.pointer - books.GetCorner(*window);
    return {window->handle, message, input.state.held, MAKELONG(position.x, position.y)};
}

MSG MakePressMessage(const Input& press)
{
    const bool isIgnored = IsMeantForFirstWindow(press);
    // TakeInput compares releases with this, so that an ignored press loses its release too. 0 is
    // no button's code.
    books.ignoredButton = isIgnored ? press.code : 0;
    if (isIgnored) {
        // The ignored press ends the pair, so a third quick press counts as a new first one.
        books.firstClick.reset();
        return kNoMessage;
    }
    // A pop-up that the first click has opened keeps the focus: it would close on losing it.
    const bool isSecond = CompletesDoubleClick(press);
    if (isSecond && books.focus) {
        books.backEnd->Focus(books.Find(books.focus)); // a window manager prefers what was pressed
    } else if (press.window && !books.capture) {
        // Under capture a press leaves the focus where it is.
        books.MoveFocus(press.window);
    }
    const ButtonMessages messages = MessagesOf(press.code);
    return MakePointerMessage(press, isSecond ? messages.doubleClick : messages.press);
}

// Our focused window gets the key, whichever window the back end named. Without a focus the named
// one stays, and a null one yields no message.
MSG MakeKeyMessage(Input key)
{
    if (books.focus) {
        key.window = books.focus;
    }
    // Alt with Ctrl stays an ordinary key, because AltGr arrives that way on Windows and has to
    // type characters; TranslateMessage passes over system keys.
    const bool isSystemKey = key.state.alt && !(key.state.held & MK_CONTROL);
    uint32_t message = isSystemKey ? WM_SYSKEYUP : WM_KEYUP;
    if (key.kind == Kind::KeyDown) {
        message = isSystemKey ? WM_SYSKEYDOWN : WM_KEYDOWN;
        // Stored after the window was set to the focus, since NoteUnwantedKey compares that
        // window. Only the latest key pressed is tracked.
        books.typedKey = {key};
    } else if (const auto atHost = books.keysAtHosts.extract(key.code)) {
        // This host was given the press, so it gets the release as well, even if the focus has
        // moved since. Extracting the entry makes that happen once.
        books.backEnd->SendKey(atHost.mapped(), key);
    }
    return key.window ? MSG{key.window, message, static_cast<WPARAM>(key.code), 0} : kNoMessage;
}

// The handle in wParam is the address of the one list in books. The next drop accepted replaces
// its contents, so a window has to read the paths before that.
MSG MakeDropMessage(const Input& drop)
{
    const Window* window = books.Find(drop.window);
    if (!window || !window->acceptsFiles) {
        return kNoMessage;
    }
    books.droppedFiles = drop.files;
    return {drop.window, WM_DROPFILES, reinterpret_cast<WPARAM>(&books.droppedFiles), 0};
}

// Else the host's space bar would be dead after one click into the editor or one of its windows. Whoever
// deletes there means nothing of the host's.
void NoteUnwantedKey(HWND handle)
{
    // TranslateMessage raises openMessages for each WM_CHAR it posts, and each message that ends
    // here lowers it. The key goes to the host only at 0, so a window that uses one of the
    // messages keeps the key.
    auto& key = books.typedKey;
    const Window* window = books.Find(handle);
    if (!key || key->input.window != handle || --key->openMessages != 0 || !window || window->isMenu
        || key->input.code == VK_DELETE || key->input.code == VK_BACK) {
        return;
    }
    if (const HWND host = books.FindHost(*window)) {
        books.keysAtHosts[key->input.code] = host;
        books.backEnd->SendKey(host, key->input);
    }
}

// While an event is handled this is the state right after it, not the present one: a slow handler
// still sees Shift as it was at the press. Otherwise the back end is asked.
InputState GetInputState()
{
    return books.handledState ? *books.handledState
        : books.backEnd       ? books.backEnd->GetInputState()
                              : InputState{};
}

CursorPicture MakePicture(const Icon& cursor)
{
    const BitmapObject& mask = *cursor.mask;
    const BitmapObject* color = cursor.color.get();
    // The empty picture is also what SetCursor shows for a null cursor.
    if (!color || !color->CanDraw() || !mask.CanDraw()) {
        return {};
    }
    CursorPicture picture{std::min(mask.width, color->width), std::min(mask.height, color->height), {}, {}};
    // A hot spot outside is moved to the edge: 40 in a picture 32 wide becomes 31.
    picture.hotSpot = {std::clamp(static_cast<int>(cursor.info.xHotspot), 0, picture.width - 1),
        std::clamp(static_cast<int>(cursor.info.yHotspot), 0, picture.height - 1)};
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // A mask pixel with any bit beyond kOpaquePixel cuts a hole. Elsewhere the colour is
            // made opaque, whatever opacity it had.
            const bool isCut = mask.GetRow(y)[x] & ~kOpaquePixel;
            picture.pixels.push_back(isCut ? 0 : color->GetRow(y)[x] | kOpaquePixel);
        }
    }
    return picture;
}

} // namespace

// Successive moves over one window shrink to the last, so a slow window does not lag behind the
// pointer. A press between two moves keeps both, which preserves the order of events.
void Books::AddInput(Input added)
{
    if (added.kind == Kind::Move && !input.empty() && input.back().kind == Kind::Move
        && input.back().window == added.window) {
        input.pop_back();
    }
    input.push_back(std::move(added));
    queue.Wake();
}

void Books::DropInput(Kind kind)
{
    std::erase_if(input, [&](const Input& waiting) { return waiting.kind == kind; });
}

// A window hears that the pointer has left before the next one hears of it.
std::optional<MSG> Books::TakeLeave()
{
    // Only looks at the front event, so that the leave goes out before it. If its window is null,
    // the pointer is over none of ours, and every window that asked gets its leave.
    if (!input.empty() && IsOfPointer(input.front())) {
        underPointer = input.front().window;
    }
    for (auto& [handle, window] : windows) {
        if (handle == underPointer) {
            window.wasVisited = true;
        } else if (!capture && std::exchange(window.awaitsLeave, false)) {
            // One leave per call; TakeMessage comes back for the next before it touches the input.
            // The request is used up, so the window must call _TrackMouseEvent again. Under
            // capture requests stay open.
            return MSG{handle, WM_MOUSELEAVE, 0, 0};
        }
    }
    return std::nullopt;
}

// The input must not be empty; TakeMessage checks that first.
MSG Books::TakeInput()
{
    const Input next = std::move(input.front());
    input.pop_front();
    if (IsOfPointer(next) || next.kind == Kind::KeyDown || next.kind == Kind::KeyUp
        || next.kind == Kind::Drop) {
        handledState = next.state;
    }
    switch (next.kind) {
    case Kind::Move: return MakePointerMessage(next, WM_MOUSEMOVE);
    case Kind::Press: return MakePressMessage(next);
    case Kind::Release:
        return next.code == books.ignoredButton ? kNoMessage
                                                : MakePointerMessage(next, MessagesOf(next.code).release);
    case Kind::Wheel: return MakePointerMessage(next, WM_MOUSEWHEEL);
    case Kind::KeyDown:
    case Kind::KeyUp: return MakeKeyMessage(next);
    case Kind::Drop: return MakeDropMessage(next);
    case Kind::Close: return {next.window, WM_CLOSE, 0, 0};
    case Kind::Focus:
        // A minimized window is restored before it gets the focus.
        if (const Window* window = Find(next.window); window && window->isMinimized) {
            SetMinimized(next.window, false);
        }
        MoveFocus(next.window);
        break;
    case Kind::Placed:
        Find(next.window)->isMaximized = next.isMaximized;
        Place(next.window, next.place);
        break;
    case Kind::Gone: Hide(next.window); break;
    }
    return kNoMessage;
}

// ---- Keys

int TranslateMessage(const MSG* message)
{
    const BooksLock lock;
    auto& key = books.typedKey;
    if (message->message != WM_KEYDOWN || !key || message->wParam != static_cast<WPARAM>(key->input.code)) {
        return 0;
    }
    // Taking the text out keeps a second call from typing it twice. Only accepted posts are
    // counted: a character of two UTF-16 units adds 2.
    for (const char16_t unit : std::exchange(key->input.text, {})) {
        key->openMessages += queue.Post({message->hwnd, WM_CHAR, unit, 0});
    }
    return 1;
}

LRESULT DefWindowProcW(HWND handle, uint32_t message, WPARAM wParam, LPARAM)
{
    const BooksLock lock;
    const Window* window = books.Find(handle);
    // Alt+F4 closes only a window without a parent; in a child it is treated as an unused key like
    // others.
    if (message == WM_SYSKEYDOWN && wParam == VK_F4 && window && !window->parent) {
        books.Send(handle, WM_CLOSE);
    } else if (message == WM_KEYDOWN || message == WM_SYSKEYDOWN || message == WM_CHAR) {
        NoteUnwantedKey(handle);
    }
    return 0;
}

int16_t GetAsyncKeyState(int key)
{
    const BooksLock lock;
    const InputState state = GetInputState();
    // INT16_MIN sets just the top bit, which callers test for a key that is down.
    const auto answer = [](bool isDown) -> int16_t { return isDown ? INT16_MIN : 0; };
    switch (key) {
    case VK_LBUTTON: return answer(state.held & MK_LBUTTON);
    case VK_RBUTTON: return answer(state.held & MK_RBUTTON);
    case VK_MBUTTON: return answer(state.held & MK_MBUTTON);
    case VK_SHIFT: return answer(state.held & MK_SHIFT);
    case VK_CONTROL: return answer(state.held & MK_CONTROL);
    case VK_MENU: return answer(state.alt);
    default: return 0;
    }
}

// ---- The pointer

int _TrackMouseEvent(TRACKMOUSEEVENT* request)
{
    const BooksLock lock;
    Window* window = books.Find(request->hwndTrack);
    if (window && request->dwFlags & TME_LEAVE) {
        window->awaitsLeave = true;
    }
    return window != nullptr;
}

// Inside a handler this is the position at the event. Without a back end it gives (0, 0) and
// returns 0.
int GetCursorPos(POINT* point)
{
    const BooksLock lock;
    *point = GetInputState().pointer;
    return books.backEnd != nullptr;
}

int SetCursorPos(int x, int y)
{
    const BooksLock lock;
    if (!books.backEnd) {
        return 0;
    }
    // Waiting moves hold positions from before the jump and would seem to take the pointer back.
    books.DropInput(Kind::Move);
    // A GetCursorPos in the same handler then sees the new place.
    if (books.handledState) {
        books.handledState->pointer = {x, y};
    }
    books.backEnd->MovePointer({x, y});
    return 1;
}

void SetCursor(HCURSOR cursor)
{
    const BooksLock lock;
    const uint64_t serial = cursor ? cursor->serial : 0;
    // A window may set its cursor on every move; only a change of serial builds a new picture.
    if (books.backEnd && std::exchange(books.cursorSerial, serial) != serial) {
        books.backEnd->ShowCursor(cursor ? MakePicture(*cursor) : CursorPicture{});
    }
}

int DestroyCursor(HCURSOR cursor) { return DestroyIcon(cursor); }

// ---- Dropped files

void DragAcceptFiles(HWND handle, int accept)
{
    const BooksLock lock;
    Window* window = books.Find(handle);
    // The back end hears of it only if the answer really changes and the window is shown.
    if (window && std::exchange(window->acceptsFiles, accept != 0) != (accept != 0) && window->isShown) {
        books.backEnd->Decorate(*window);
    }
}

// Gives the number of files for the index UINT32_MAX, the length of a path if there is no buffer,
// and otherwise the path itself. An unknown handle or index gives 0.
uint32_t DragQueryFileW(HDROP drop, uint32_t index, char16_t* path, uint32_t units)
{
    const BooksLock lock;
    const auto& files = books.droppedFiles;
    if (drop != &files || index >= files.size()) {
        return drop == &files && index == UINT32_MAX ? static_cast<uint32_t>(files.size()) : 0;
    }
    if (!path || units == 0) {
        return static_cast<uint32_t>(files[index].size());
    }
    // Keeps one unit free for the closing null: with 4 units, "/tmp/a" is cut to "/tm".
    return GivePath(std::u16string_view(files[index]).substr(0, units - 1), path, units);
}

// Empties the list but frees no handle, since books owns it.
void DragFinish(HDROP)
{
    const BooksLock lock;
    books.droppedFiles.clear();
}
