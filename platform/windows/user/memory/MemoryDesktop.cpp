/*
 * Plays the user, the window manager and other programs for a desktop that has no display. The
 * input calls take BooksLock, bring the state kept in MemoryBackEnd up to date and then put an
 * Input into books; the window thread handles it later. The state changes before the input is
 * made, because the input carries a copy of it. The waits take no lock here, as the window thread
 * has to get on with its work meanwhile. One slot, GetChosen, makes the back end known, so
 * desktops live one at a time.
 */
#include "windows/user/memory/MemoryDesktop.h"

#include "windows/kernel/Machine.h"
#include "windows/user/Books.h"
#include "windows/user/memory/MemoryBackEnd.h"

#include <utility>

namespace {

using Kind = Input::Kind;

constexpr uint32_t kStartTime = 1'000'000;
constexpr std::chrono::seconds kLongestWait{120};

// Another thread can simply sleep until the queue has come to rest. The window thread would wait
// for itself, so it pumps the messages here until PeekMessageW finds none, whatever rest was asked
// for.
bool WaitFor(Queue::Rest rest)
{
    if (!IsWindowThread()) {
        return queue.WaitFor(rest, kLongestWait);
    }
    const auto end = std::chrono::steady_clock::now() + kLongestWait;
    for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) {
        // PM_REMOVE has already taken the quit message, so it is posted again for the loop further
        // out, which would otherwise go on. The wait still counts as successful.
        if (message.message == WM_QUIT) {
            PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        TranslateMessage(&message);
        DispatchMessageW(&message);
        // Looked at between messages: a handler that takes long is not interrupted, but messages
        // that keep producing others end here with false.
        if (std::chrono::steady_clock::now() > end) {
            return false;
        }
    }
    return true;
}

// The same MK_ bit marks the button in state.held and names it as the code of a press or release.
int MaskOf(MouseButton button)
{
    return button == MouseButton::Left ? MK_LBUTTON : button == MouseButton::Right ? MK_RBUTTON : MK_MBUTTON;
}

// ---- The American keyboard

struct KeyCap {
    int key;
    char16_t plain;
    char16_t shifted;
};

// The order matters, since searches take the first match. A typed '5' finds the digit key before
// VK_NUMPAD5, and '*' finds the shifted 8 before VK_MULTIPLY; '/' is found at VK_DIVIDE.
std::vector<KeyCap> GetKeyCaps()
{
    std::vector<KeyCap> caps{{VK_BACK, u'\b', u'\b'}, {VK_TAB, u'\t', u'\t'}, {VK_RETURN, u'\r', u'\r'},
        {VK_ESCAPE, u'\x1B', u'\x1B'}, {VK_SPACE, u' ', u' '}, {VK_OEM_PLUS, u'=', u'+'},
        {VK_OEM_COMMA, u',', u'<'}, {VK_OEM_MINUS, u'-', u'_'}, {VK_OEM_PERIOD, u'.', u'>'}};
    for (char16_t letter = u'A'; letter <= u'Z'; ++letter) {
        caps.push_back({letter, static_cast<char16_t>(letter - u'A' + u'a'), letter});
    }
    for (char16_t digit = u'0'; digit <= u'9'; ++digit) {
        // The digit is the index into the shifted row: '2' - '0' = 2 gives '@', and '0' gives ')'.
        caps.push_back({digit, digit, u")!@#$%^&*("[digit - u'0']});
    }
    for (int key = VK_NUMPAD0; key <= VK_DIVIDE; ++key) {
        const char16_t character = u"0123456789*+,-./"[key - VK_NUMPAD0];
        caps.push_back({key, character, character});
    }
    return caps;
}

// The text that goes with a key press. With Ctrl held, letters become the control characters 1 to
// 26, so Ctrl+C gives 'C' - 'A' + 1 = 3; other keys, or Alt as well, give none. Without Ctrl, a
// key that is missing from the table has no text.
std::u16string TextOf(int key, const InputState& state)
{
    if (state.held & MK_CONTROL) {
        return key >= 'A' && key <= 'Z' && !state.alt
            ? std::u16string(1, static_cast<char16_t>(key - 'A' + 1))
            : u"";
    }
    const auto caps = GetKeyCaps();
    const auto cap = std::ranges::find(caps, key, &KeyCap::key);
    return cap == caps.end() ? u"" : std::u16string(1, state.held & MK_SHIFT ? cap->shifted : cap->plain);
}

// Works backwards from the character to a key. The state is a copy, so a Shift added here ends
// with this character. The character must not be empty; a line feed is typed as Return.
void TypeCharacter(std::u16string_view character, InputState state)
{
    const auto caps = GetKeyCaps();
    const char16_t first = character[0] == u'\n' ? u'\r' : character[0];
    const auto cap =
        std::ranges::find_if(caps, [&](auto& cap) { return cap.plain == first || cap.shifted == first; });
    // What the keyboard lacks, such as a Greek letter, goes out as VK_PACKET and is carried by the
    // text alone.
    const int key = cap == caps.end() ? VK_PACKET : cap->key;
    if (cap != caps.end() && cap->plain != first) {
        state.held |= MK_SHIFT;
    }
    // Only the first unit may have been replaced; the second half of a surrogate pair is appended
    // unchanged.
    books.AddInput({.kind = Kind::KeyDown,
        .state = state,
        .code = key,
        .text = first + std::u16string(character.substr(1))});
    books.AddInput({.kind = Kind::KeyUp, .state = state, .code = key});
}

} // namespace

MemoryDesktop::MemoryDesktop()
    : backEnd(std::make_shared<MemoryBackEnd>())
{
    const BooksLock lock;
    MemoryBackEnd::GetChosen() = backEnd;
    Machine::StopTicks(kStartTime);
}

MemoryDesktop::~MemoryDesktop()
{
    const BooksLock lock;
    MemoryBackEnd::GetChosen().reset();
    Machine::StopTicks(std::nullopt);
}

bool MemoryDesktop::WaitUntilIdle() { return WaitFor(Queue::Rest::Asleep); }

bool MemoryDesktop::WaitUntilQueueIsEmpty() { return WaitFor(Queue::Rest::Empty); }

// Without the wake-up a sleeping window thread would not notice the new time: LimitSleep gives it
// no limit of its own.
void MemoryDesktop::SetClock(uint32_t milliseconds)
{
    Machine::StopTicks(milliseconds);
    queue.Wake();
}

// The sum is unsigned and wraps as the tick count does: 0xFFFFFFFF advanced by 1 is 0.
void MemoryDesktop::AdvanceClock(uint32_t milliseconds) { SetClock(timeGetTime() + milliseconds); }

// The list must not be empty, for MaximizeWindow takes its first entry. The inversions bitmap
// belongs to the former monitors and goes with them.
void MemoryDesktop::SetMonitors(const std::vector<MONITORINFO>& monitors)
{
    const BooksLock lock;
    backEnd->monitors = monitors;
    backEnd->inversions.reset();
}

// Numbers count up from 1 and are not used again after a window is destroyed. The new window may
// lie under a resting pointer, hence FollowPointer.
HWND MemoryDesktop::AddForeignWindow(const RECT& place, const std::u16string& title)
{
    const BooksLock lock;
    const HWND window = HandleOf(++backEnd->lastForeignNumber);
    backEnd->foreignWindows.push_back({window, place, title});
    backEnd->FollowPointer();
    return window;
}

void MemoryDesktop::SetHostFrame(POINT frame)
{
    const BooksLock lock;
    backEnd->hostFrame = frame;
}

void MemoryDesktop::MoveForeignWindow(HWND window, const RECT& place)
{
    const BooksLock lock;
    if (auto* foreign = backEnd->FindForeign(window)) {
        foreign->place = place;
        backEnd->FollowPointer();
    }
}

void MemoryDesktop::FocusForeignWindow(HWND window)
{
    const BooksLock lock;
    // The queued input names no window; the handle is to be had from GetForeignFocus, so it is
    // stored first.
    backEnd->foreignFocus = window;
    books.AddInput({Kind::Focus});
}

void MemoryDesktop::ShowForeignWindow(HWND window, bool isShown)
{
    const BooksLock lock;
    backEnd->FindForeign(window)->isShown = isShown;
    backEnd->FollowPointer();
}

// Our windows directly inside are not removed here: each gets a Gone input, and shownWindows stays
// as it is. The foreign window is erased first so that FollowPointer sees what lay beneath it.
void MemoryDesktop::DestroyForeignWindow(HWND window)
{
    const BooksLock lock;
    std::erase_if(backEnd->foreignWindows, [&](const auto& foreign) { return foreign.handle == window; });
    for (const MemoryBackEnd::Shown& shown : backEnd->shownWindows) {
        if (shown.window->parent == window) {
            books.AddInput({Kind::Gone, shown.window->handle});
        }
    }
    backEnd->FollowPointer();
}

void MemoryDesktop::MovePointer(POINT position)
{
    const BooksLock lock;
    backEnd->state.pointer = position;
    books.AddInput(backEnd->MakeInput(Kind::Move));
}

void MemoryDesktop::PressButton(MouseButton button)
{
    const BooksLock lock;
    // Read before the new bit is set, or any press would count as a drag. During a drag further
    // presses are ours even outside our windows; otherwise a press beside them moves the focus to
    // what lies there.
    const bool isDragging = backEnd->state.held & kMouseButtons;
    backEnd->state.held |= MaskOf(button);
    if (isDragging || backEnd->FindOwnAtPointer()) {
        books.AddInput(backEnd->MakeInput(Kind::Press, MaskOf(button)));
    } else {
        backEnd->foreignFocus = backEnd->FindWindowAt(backEnd->state.pointer);
        books.AddInput({Kind::Focus});
    }
}

void MemoryDesktop::ReleaseButton(MouseButton button)
{
    const BooksLock lock;
    backEnd->state.held &= ~MaskOf(button);
    books.AddInput(backEnd->MakeInput(Kind::Release, MaskOf(button)));
}

void MemoryDesktop::TurnWheel(int notches)
{
    const BooksLock lock;
    // One input for each notch: -3 queues three of -WHEEL_DELTA, and 0 queues nothing.
    for (int notch = 0; notch < std::abs(notches); ++notch) {
        books.AddInput(backEnd->MakeInput(Kind::Wheel, notches > 0 ? WHEEL_DELTA : -WHEEL_DELTA));
    }
}

void MemoryDesktop::DropFiles(const std::vector<std::u16string>& paths)
{
    const BooksLock lock;
    Input drop = backEnd->MakeInput(Kind::Drop);
    drop.files = paths;
    books.AddInput(std::move(drop));
}

void MemoryDesktop::PressKey(int key)
{
    const BooksLock lock;
    // The key is entered first, so state and text both include it. With MK_SHIFT held, the key 'A'
    // brings "A", without it "a".
    backEnd->state.SetKey(key, true);
    books.AddInput(
        {.kind = Kind::KeyDown, .state = backEnd->state, .code = key, .text = TextOf(key, backEnd->state)});
}

void MemoryDesktop::ReleaseKey(int key)
{
    const BooksLock lock;
    backEnd->state.SetKey(key, false);
    books.AddInput({.kind = Kind::KeyUp, .state = backEnd->state, .code = key});
}

void MemoryDesktop::TypeText(std::u16string_view text)
{
    const BooksLock lock;
    while (!text.empty()) {
        // A high surrogate takes the following unit along, so that a character beyond 16 bits is
        // one key press. At the very end of the text it goes alone.
        const size_t units = text.size() > 1 && (text[0] & 0xFC00) == 0xD800 ? 2 : 1;
        TypeCharacter(text.substr(0, units), backEnd->state);
        text.remove_prefix(units);
    }
}

void MemoryDesktop::RequestClose(HWND window)
{
    const BooksLock lock;
    books.AddInput({Kind::Close, window});
}

void MemoryDesktop::PlaceWindow(HWND window, const RECT& place)
{
    const BooksLock lock;
    books.AddInput({.kind = Kind::Placed, .window = window, .place = place});
}

// Fills the work area of the first monitor, wherever the window lies. The former place is noted
// before the input is queued; a window that is not shown is ignored.
void MemoryDesktop::MaximizeWindow(HWND window)
{
    const BooksLock lock;
    if (MemoryBackEnd::Shown* shown = backEnd->FindShown(window)) {
        shown->placeBefore = shown->window->place;
        books.AddInput({.kind = Kind::Placed,
            .window = window,
            .place = backEnd->monitors.front().rcWork,
            .isMaximized = true});
    }
}

POINT MemoryDesktop::GetLeastSize(HWND window) const
{
    const BooksLock lock;
    const Window* found = books.Find(window);
    return found ? found->leastSize : POINT{};
}

DesktopPicture MemoryDesktop::CaptureScreen() const
{
    const BooksLock lock;
    return backEnd->CaptureScreen();
}

DesktopPicture MemoryDesktop::CaptureWindow(HWND window) const
{
    const BooksLock lock;
    const MemoryBackEnd::Shown* shown = backEnd->FindShown(window);
    return shown ? shown->picture : DesktopPicture{};
}

DesktopPicture MemoryDesktop::CaptureCursor() const
{
    const BooksLock lock;
    return {backEnd->cursor.width, backEnd->cursor.height, backEnd->cursor.pixels};
}

std::vector<HWND> MemoryDesktop::GetShownWindows() const
{
    const BooksLock lock;
    std::vector<HWND> windows;
    // The layers also contain foreign windows, which have no shown entry; leaving them out keeps
    // the order of ours.
    for (const MemoryBackEnd::Layer& layer : backEnd->GetLayers()) {
        if (layer.shown) {
            windows.push_back(layer.handle);
        }
    }
    return windows;
}

std::vector<MemoryDesktop::HostKey> MemoryDesktop::TakeHostKeys()
{
    const BooksLock lock;
    // Taken and emptied under one lock, so a key is neither lost nor handed out twice.
    return std::exchange(backEnd->hostKeys, {});
}
