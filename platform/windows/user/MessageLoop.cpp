/*
 * Hands the window thread its messages and keeps the timers. TakeMessage looks in a fixed order:
 * queued calls, posted messages, leaves, input, then paints and due timers. GetMessageW counts the
 * wake-ups before it looks and passes the count on to the sleep, so that anything added in between
 * prevents it; PeekMessageW does not sleep but notes that the queue is empty. DispatchMessageW
 * sends a message on to its window.
 */
#include "windows/user/Books.h"

#include <utility>

namespace {

using Turn = Books::Turn;

constexpr uint32_t kShortestInterval = 10;
// A due time further ahead would look overdue to TimeUntil.
constexpr uint32_t kLongestInterval = INT32_MAX;

// Negative once overdue. The signed difference survives the clock's wrap: due at 50, seen at
// 4294967246, is 100 ms ahead.
int32_t TimeUntil(const Books::Timer& timer, uint32_t now) { return static_cast<int32_t>(timer.due - now); }

// The pointer leads into books.timers and holds only until that list changes.
Books::Timer* FindNextTimer(uint32_t now)
{
    const auto next =
        std::ranges::min_element(books.timers, {}, [&](auto& timer) { return TimeUntil(timer, now); });
    return next == books.timers.end() ? nullptr : &*next;
}

std::optional<MSG> TakeTick()
{
    const uint32_t now = timeGetTime();
    Books::Timer* timer = FindNextTimer(now);
    if (!timer || TimeUntil(*timer, now) > 0) {
        return std::nullopt;
    }
    // Counting from the due time keeps the rhythm: due at 1000 every 100 ms and taken at 1030, the
    // next is due at 1100. Taken at 1250, that would be past as well, so the missed ticks are
    // dropped and the next is due at 1350.
    timer->due += timer->interval;
    if (TimeUntil(*timer, now) <= 0) {
        timer->due = now + timer->interval;
    }
    return MSG{timer->window, WM_TIMER, timer->id, 0};
}

// Leaves the area invalid, so the window is found again until BeginPaint takes it.
std::optional<MSG> FindPaint()
{
    const HWND window = queue.FindInvalidWindow();
    return window ? std::optional(MSG{window, WM_PAINT, 0, 0}) : std::nullopt;
}

// Keeps a stream of moves from holding up everything else: with all three waiting, the order is
// move, paint, tick, move. A turn with nothing to do passes to the next in the same call. Other
// input goes at once and resets the turn.
std::optional<MSG> TakeInputInTurn()
{
    const bool isMove = books.input.front().kind == Input::Kind::Move;
    if (isMove && books.turn == Turn::Paint) {
        books.turn = Turn::Timer;
        if (const auto paint = FindPaint()) {
            return paint;
        }
    }
    if (isMove && books.turn == Turn::Timer) {
        books.turn = Turn::Move;
        if (const auto tick = TakeTick()) {
            return tick;
        }
    }
    books.turn = isMove ? Turn::Paint : Turn::Move;
    return books.TakeInput();
}

std::optional<MSG> TakeMessage()
{
    // Between events GetInputState asks the back end again. Only a WM_CHAR gets the former state
    // back, so its handler sees the modifiers of the key press.
    const auto stateBefore = std::exchange(books.handledState, std::nullopt);
    books.backEnd->Read();
    if (auto call = queue.TakeCall()) {
        const BooksUnlock unlock;
        // Runs without the books' lock, and the exchange destroys the function, with all it holds,
        // before they are locked again.
        std::exchange(call, nullptr)();
        return MSG{nullptr, WM_NULL, 0, 0};
    }
    if (const auto posted = queue.TakePosted()) {
        if (posted->message == WM_CHAR) { // belongs to its key
            books.handledState = stateBefore;
        }
        return posted;
    }
    if (const auto leave = books.TakeLeave()) {
        return leave;
    }
    if (!books.input.empty()) {
        return TakeInputInTurn();
    }
    books.turn = Turn::Move;
    const auto paint = FindPaint();
    return paint ? paint : TakeTick();
}

void SleepUntilWoken(uint64_t wakeUpsSeen)
{
    const uint32_t now = timeGetTime();
    const Books::Timer* timer = FindNextTimer(now);
    // -1 lets poll wait without a limit, and an overdue timer gives 0. The back end may change the
    // limit.
    const int milliseconds = books.backEnd->LimitSleep(timer ? std::max(TimeUntil(*timer, now), 0) : -1);
    const int descriptor = books.backEnd->GetDescriptor();
    // Other threads can use the books during the sleep, so all that is needed from them is read
    // before.
    const BooksUnlock unlock;
    queue.Sleep(wakeUpsSeen, descriptor, milliseconds);
}

bool RemoveTimer(HWND window, uintptr_t id)
{
    return std::erase_if(books.timers, [&](auto& timer) { return timer.window == window && timer.id == id; })
        > 0;
}

} // namespace

int GetMessageW(MSG* message, HWND, uint32_t, uint32_t)
{
    // Other threads have no messages here; WM_QUIT ends their loop at once.
    if (!IsWindowThread()) {
        *message = {nullptr, WM_QUIT, 0, 0};
        return 0;
    }
    const BooksLock lock;
    for (;;) {
        const uint64_t wakeUps = queue.CountWakeUps();
        if (const auto next = TakeMessage()) {
            *message = *next;
            return next->message != WM_QUIT;
        }
        SleepUntilWoken(wakeUps);
    }
}

int PeekMessageW(MSG* message, HWND, uint32_t, uint32_t, uint32_t remove)
{
    // Looking without removing is not supported and finds nothing.
    if (remove != PM_REMOVE || !IsWindowThread()) {
        return 0;
    }
    const BooksLock lock;
    const uint64_t wakeUps = queue.CountWakeUps();
    const auto next = TakeMessage();
    if (next) {
        *message = *next;
    } else {
        queue.NoteEmpty(wakeUps);
    }
    return next.has_value();
}

LRESULT DispatchMessageW(const MSG* message)
{
    const BooksLock lock;
    return books.Send(message->hwnd, message->message, message->wParam, message->lParam);
}

// Takes only the queue's lock, so a thread need not wait for the books to post.
int PostMessageW(HWND window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    return queue.Post({window, message, wParam, lParam});
}

int PostThreadMessageW(uint32_t thread, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    return thread == queue.GetThread() && queue.Post({nullptr, message, wParam, lParam});
}

void PostQuitMessage(int exitCode) { queue.PostQuit(exitCode); }

uintptr_t SetTimer(HWND window, uintptr_t id, uint32_t milliseconds, void*)
{
    const BooksLock lock;
    if (!books.Find(window)) {
        return 0;
    }
    // A timer with the same window and id is replaced. The callback is ignored, ticks come as
    // WM_TIMER, and an interval of 1 ms becomes 10.
    RemoveTimer(window, id);
    const uint32_t interval = std::clamp(milliseconds, kShortestInterval, kLongestInterval);
    books.timers.push_back({window, id, interval, timeGetTime() + interval});
    return id ? id : 1;
}

int KillTimer(HWND window, uintptr_t id)
{
    const BooksLock lock;
    return RemoveTimer(window, id);
}
