/*
 * Collects what other code leaves for the window thread: calls, posted messages, a quit and the
 * invalid areas of each window. It has its own lock, apart from the books. Whatever adds work ends
 * in WakeLocked, which counts it and rings an eventfd if the thread sleeps in poll. Open must come
 * first: without a thread, calls, posts and quits are refused.
 */
#include "windows/user/Queue.h"

#include "windows/user/Rectangles.h"

#include <numeric>
#include <utility>

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

namespace {

// Meters in far corners are sent to the screen apart; beyond this many pieces, one large one is cheaper.
constexpr size_t kMostInvalidAreas = 32;

// Keeps the areas from overlapping, which OpenContext relies on when it joins them by XOR. The
// search restarts after each merge because the grown box may meet more: with (0,0,10,10) and
// (8,12,20,20) present, adding (2,5,6,15) meets only the first, but their bounds (0,0,10,15) meet
// the second, leaving (0,0,20,20).
void AddArea(std::vector<RECT>& areas, RECT added)
{
    const auto overlaps = [&](const RECT& area) { return !IsEmpty(Intersection(area, added)); };
    for (auto met = std::ranges::find_if(areas, overlaps); met != areas.end();
         met = std::ranges::find_if(areas, overlaps)) {
        added = BoundsOf(added, *met);
        areas.erase(met);
    }
    // With 32 areas there, one more that touches none turns them all into a single box.
    if (areas.size() == kMostInvalidAreas) {
        added = std::accumulate(areas.begin(), areas.end(), added, BoundsOf);
        areas.clear();
    }
    areas.push_back(added);
}

} // namespace

bool Queue::Open()
{
    const std::lock_guard guard(lock);
    // Non-blocking, so reading the alarm cannot hang. On failure the thread stays 0 and the queue
    // counts as closed.
    alarm = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    thread = alarm < 0 ? 0 : GetCurrentThreadId();
    return thread != 0;
}

void Queue::Close()
{
    std::deque<std::function<void()>> dropped; // what they hold is destroyed without the lock
    // Declared after the dropped calls and so released before they are destroyed.
    const std::lock_guard guard(lock);
    close(std::exchange(alarm, -1));
    thread = 0;
    dropped.swap(calls);
    posted.clear();
    exitCode.reset();
    canvases.clear();
    isEmpty = false;
}

uint32_t Queue::GetThread()
{
    const std::lock_guard guard(lock);
    return thread;
}

void Queue::AddWindow(HWND window)
{
    const std::lock_guard guard(lock);
    // The empty entry lets Post accept messages for the window before it has an area.
    canvases[window];
}

void Queue::RemoveWindow(HWND window)
{
    const std::lock_guard guard(lock);
    canvases.erase(window);
    // Messages to a destroyed window must not come out any more.
    std::erase_if(posted, [&](const MSG& message) { return message.hwnd == window; });
}

bool Queue::AddCall(std::function<void()> call)
{
    const std::lock_guard guard(lock);
    if (!thread) {
        return false;
    }
    calls.push_back(std::move(call));
    WakeLocked();
    return true;
}

std::function<void()> Queue::TakeCall()
{
    const std::lock_guard guard(lock);
    std::function<void()> call;
    if (!calls.empty()) {
        call.swap(calls.front());
        calls.pop_front();
    }
    return call;
}

bool Queue::Post(const MSG& message)
{
    const std::lock_guard guard(lock);
    // A null window is allowed: such messages are for the thread.
    if (!thread || (message.hwnd && !canvases.contains(message.hwnd))) {
        return false;
    }
    posted.push_back(message);
    WakeLocked();
    return true;
}

void Queue::PostQuit(int code)
{
    const std::lock_guard guard(lock);
    if (thread) {
        // Kept apart from the posted messages, so that TakePosted gives all of those first. A
        // second quit replaces the code of the first.
        exitCode = code;
        WakeLocked();
    }
}

std::optional<MSG> Queue::TakePosted()
{
    const std::lock_guard guard(lock);
    if (!posted.empty()) {
        const MSG message = posted.front();
        posted.pop_front();
        return message;
    }
    if (exitCode) {
        return MSG{nullptr, WM_QUIT, static_cast<WPARAM>(*std::exchange(exitCode, std::nullopt)), 0};
    }
    return std::nullopt;
}

void Queue::SetPaintedArea(HWND window, const RECT& area)
{
    const std::lock_guard guard(lock);
    // The new area is invalid as a whole, whatever was valid before; an empty one leaves nothing
    // to paint.
    canvases[window] = IsEmpty(area) ? Canvas{} : Canvas{area, {area}};
    WakeLocked();
}

bool Queue::Invalidate(HWND window, const RECT* area)
{
    const std::lock_guard guard(lock);
    const auto found = canvases.find(window);
    if (found == canvases.end()) {
        return false;
    }
    Canvas& canvas = found->second;
    // Null means the whole window. An area wholly outside changes nothing and wakes nobody, yet
    // the call succeeds.
    if (const RECT inside = area ? Intersection(*area, canvas.area) : canvas.area; !IsEmpty(inside)) {
        AddArea(canvas.invalid, inside);
        WakeLocked();
    }
    return true;
}

std::vector<RECT> Queue::GetInvalid(HWND window)
{
    const std::lock_guard guard(lock);
    const auto found = canvases.find(window);
    return found == canvases.end() ? std::vector<RECT>() : found->second.invalid;
}

std::vector<RECT> Queue::TakeInvalid(HWND window)
{
    const std::lock_guard guard(lock);
    const auto found = canvases.find(window);
    return found == canvases.end() ? std::vector<RECT>() : std::exchange(found->second.invalid, {});
}

HWND Queue::FindInvalidWindow()
{
    const std::lock_guard guard(lock);
    // Starts behind the window found last, so one that keeps invalidating itself cannot starve the
    // others: after the second of three come the third, the first, then the second again.
    auto next = canvases.upper_bound(lastPainted);
    for (size_t tried = 0; tried < canvases.size(); ++tried, ++next) {
        if (next == canvases.end()) {
            next = canvases.begin();
        }
        if (!next->second.invalid.empty()) {
            return lastPainted = next->first;
        }
    }
    return nullptr;
}

void Queue::Wake()
{
    const std::lock_guard guard(lock);
    WakeLocked();
}

void Queue::WakeLocked()
{
    // Counts even while nobody sleeps, as Sleep and NoteEmpty compare the number. The alarm rings
    // at most once per sleep.
    ++wakeUps;
    isEmpty = false;
    if (std::exchange(isAsleep, false)) {
        eventfd_write(alarm, 1);
    }
}

uint64_t Queue::CountWakeUps()
{
    const std::lock_guard guard(lock);
    return wakeUps;
}

void Queue::Sleep(uint64_t wakeUpsSeen, int descriptor, int milliseconds)
{
    std::unique_lock guard(lock);
    // Something came after the caller had counted, so it must look again. The check and the marks
    // below share one lock, which leaves no gap for a wake-up to get lost.
    if (wakeUps != wakeUpsSeen) {
        return;
    }
    isEmpty = isAsleep = true;
    pollfd sources[] = {{alarm, POLLIN, 0}, {descriptor, POLLIN, 0}};
    rested.notify_all();
    // A ring between here and poll is not lost: the eventfd stays readable.
    guard.unlock();
    poll(sources, std::size(sources), milliseconds);
    guard.lock();
    isEmpty = false;
    // If the mark is already gone, WakeLocked has rung, and the ring must be read or the next poll
    // would return at once. Otherwise the time ran out or the descriptor had something.
    if (!std::exchange(isAsleep, false)) {
        eventfd_t rings;
        eventfd_read(alarm, &rings);
    }
}

void Queue::NoteEmpty(uint64_t wakeUpsSeen)
{
    const std::lock_guard guard(lock);
    // Work added since the count means that the queue is not empty after all.
    if (wakeUps == wakeUpsSeen) {
        isEmpty = true;
        rested.notify_all();
    }
}

// Returns false if the limit passes first. A sleeping thread also counts as empty, since Sleep
// sets both marks together.
bool Queue::WaitFor(Rest rest, std::chrono::seconds limit)
{
    std::unique_lock guard(lock);
    return rested.wait_for(guard, limit, [&] { return rest == Rest::Empty ? isEmpty : isAsleep; });
}
