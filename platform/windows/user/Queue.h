#pragma once

#include "windows/user/User.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <vector>

// What other threads leave for the window thread, and its sleep. It has a lock of its own, which is never
// held over a call to a display: who posts does not wait for one.
class Queue {
public:
    bool Open(); // for the calling thread
    void Close();
    uint32_t GetThread(); // 0 while closed

    void AddWindow(HWND window);
    void RemoveWindow(HWND window); // with its messages

    bool AddCall(std::function<void()> call);
    std::function<void()> TakeCall();

    bool Post(const MSG& message);
    void PostQuit(int exitCode);
    std::optional<MSG> TakePosted();

    // Makes all of the area invalid; it is empty while the window is not on the screen.
    void SetPaintedArea(HWND window, const RECT& area);
    bool Invalidate(HWND window, const RECT* area);
    std::vector<RECT> GetInvalid(HWND window); // these do not overlap
    std::vector<RECT> TakeInvalid(HWND window);
    HWND FindInvalidWindow(); // each in its turn

    // The window thread asks for the number of wake-ups before it looks for work, and sleeps only if it is
    // still the same afterwards.
    void Wake();
    uint64_t CountWakeUps();
    void Sleep(uint64_t wakeUpsSeen, int descriptor, int milliseconds);
    void NoteEmpty(uint64_t wakeUpsSeen);

    enum class Rest { Empty, Asleep };
    bool WaitFor(Rest rest, std::chrono::seconds limit);

private:
    struct Canvas {
        RECT area{};
        std::vector<RECT> invalid;
    };

    void WakeLocked();

    std::mutex lock;
    uint32_t thread = 0;
    std::deque<std::function<void()>> calls;
    std::deque<MSG> posted;
    std::optional<int> exitCode;
    std::map<HWND, Canvas> canvases;
    HWND lastPainted = nullptr;

    int alarm = -1;
    uint64_t wakeUps = 0;
    bool isEmpty = false;
    bool isAsleep = false;
    std::condition_variable rested;
};
