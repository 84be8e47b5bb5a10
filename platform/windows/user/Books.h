#pragma once

#include "windows/user/BackEnd.h"
#include "windows/user/Queue.h"

// All that the window functions know, for both back ends. It is read and changed under a BooksLock.
// Operations that take a handle in place of a window may send messages, and a procedure may do anything
// meanwhile: look windows up again after them.
struct Books {
    struct Timer {
        HWND window;
        uintptr_t id;
        uint32_t interval;
        uint32_t due;
    };

    // The last key that went down, and how many of its messages have yet to prove unwanted.
    struct TypedKey {
        Input input;
        size_t openMessages = 1;
    };

    // After a move, these get their turn before the next one.
    enum class Turn { Paint, Timer, Move };

    // Windows.cpp
    Window* Find(HWND handle);
    bool IsVisible(const Window& window);
    POINT GetCorner(const Window& window); // on the screen
    void Place(HWND handle, const RECT& place);
    void SetMinimized(HWND handle, bool isMinimized);
    void Hide(HWND handle);
    LRESULT Send(HWND handle, uint32_t message, WPARAM wParam = 0, LPARAM lParam = 0);

    // Focus.cpp
    void MoveFocus(HWND handle);
    HWND FindFocusHeir();
    HWND FindHost(const Window& window); // that it is in, or belongs to by way of others
    void MoveCapture(HWND handle);

    // Input.cpp
    void AddInput(Input added);
    void DropInput(Input::Kind kind);
    std::optional<MSG> TakeLeave();
    MSG TakeInput();

    std::shared_ptr<BackEnd> backEnd; // null without a connection; then there is no window either
    std::map<std::u16string, WNDPROC> classes;
    std::map<HWND, Window> windows;
    std::vector<Timer> timers;

    HWND focus = nullptr;
    uint64_t lastFocusRank = 0;
    HWND capture = nullptr;
    HWND underPointer = nullptr;
    uint64_t cursorSerial = 0;

    std::deque<Input> input;
    Turn turn = Turn::Move;
    std::optional<InputState> handledState; // while an input message is handled
    std::optional<Input> firstClick;
    HWND shownSinceClick = nullptr; // the last one, menus aside
    bool isClickedWindowGone = false; // since the first click; menus aside too
    int ignoredButton = 0; // with its release
    std::optional<TypedKey> typedKey;
    std::map<int, HWND> keysAtHosts; // their releases follow them
    std::vector<std::u16string> droppedFiles;
};

extern Books books;
extern Queue queue;

class BooksLock {
public:
    BooksLock();
    BooksLock(const BooksLock&) = delete;
    BooksLock& operator=(const BooksLock&) = delete;
    ~BooksLock();
};

// Frees the books inside a BooksLock, for code that is not the layer's.
class BooksUnlock {
public:
    BooksUnlock();
    BooksUnlock(const BooksUnlock&) = delete;
    BooksUnlock& operator=(const BooksUnlock&) = delete;
    ~BooksUnlock();
};

bool IsWindowThread();
