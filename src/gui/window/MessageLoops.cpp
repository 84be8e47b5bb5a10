#include "gui/window/YControl.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YWindowFrame.h"
#include "gui/window/YWindowSystemMSWindows.h"
#include "gui/window/YWindows.h"

namespace {

void Deliver(const MSG& message)
{
    TranslateMessage(&message);
    DispatchMessageW(&message);
}

// A handler that ran a loop goes on when that ends, and may only then do what the user asked for.
void ReportReturnToHandler()
{
    for (YControl* window : YWindows::Get().windows) {
        window->BeforeInput();
    }
}

} // namespace

// One call of RunModalLoop. Runs nest, and an outer one may be ended first: it keeps its result until the
// inner ones have returned.
class YWindowSystemMSWindows::ModalRun {
public:
    ModalRun(ModalRun*& innermost, YControl& control)
        : loop(&control)
        , window(&control)
        , outer(std::exchange(innermost, this))
        , innermost(innermost)
    {
    }
    ModalRun(const ModalRun&) = delete;
    ModalRun& operator=(const ModalRun&) = delete;
    ~ModalRun() { innermost = outer; }

    YGUIThread::InnerLoop loop;
    YControlWatch window;
    std::optional<YModalValue> result; // once it has ended
    bool isHidden = false; // since then
    ModalRun* const outer;

private:
    ModalRun*& innermost;
};

int32_t YWindowSystemMSWindows::ProcessPendingMessages(const YControl* window)
{
    constexpr int32_t kMostMessages = 1024;
    constexpr int32_t kMostRecurring = 10; // in a row: these may come for ever

    YGUIThread::InnerLoop loop(window);
    int32_t count = 0;
    {
        const MessageLoopCounter counter(*this);
        MSG message;
        for (int32_t recurring = 0; count < kMostMessages && recurring <= kMostRecurring
             && PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);
             ++count) {
            if (message.message == WM_QUIT) {
                Quit(); // it is meant for the outermost loop
                break;
            }
            Deliver(message);
            const bool recurs = message.message == WM_PAINT || message.message == WM_TIMER
                || message.message == kWakeUpMessage;
            recurring = recurs ? recurring + 1 : 0;
        }
    }
    loop.RunWork();
    HideAnswered(innermostRun);
    ReportReturnToHandler();
    return count;
}

void YWindowSystemMSWindows::RunModalLoop(YControl& window)
{
    ModalRun run(innermostRun, window);
    if (window.frame->modalResult != YModalValue::None) {
        run.result = window.frame->modalResult; // ended while it appeared
    }
    // Nobody could answer a window that was not made, or whose display is gone.
    while (!run.result && run.window && IsVisible(window) && !YWindows::AreRunsEnding(window)) {
        MSG message;
        if (!GetMessageW(&message, nullptr, 0, 0)) {
            Quit();
            break;
        }
        Deliver(message);
        run.loop.RunWork();
        HideAnswered(run.outer);
    }
    if (run.window) {
        window.frame->modalResult = run.result.value_or(YModalValue::Cancel);
    }
    ReportReturnToHandler();
}

void YWindowSystemMSWindows::EndModal(YControl& window, YModalValue result)
{
    if (!EndRunsOf(window, result) && window.frame->modalResult == YModalValue::None) {
        window.frame->modalResult = result; // for a run that has yet to begin
    }
}

bool YWindowSystemMSWindows::EndRunsOf(YControl& window, YModalValue result)
{
    bool hasRun = false;
    for (ModalRun* run = innermostRun; run; run = run->outer) {
        if (run->window.Get() != &window) {
            continue;
        }
        hasRun = true;
        if (!run->result) {
            run->result = window.frame->modalResult = result;
            PostThreadMessageW(guiThreadId, kEndModalMessage, 0, 0);
        }
    }
    return hasRun;
}

// Who has answered a window sees no more of it, though its run goes on.
void YWindowSystemMSWindows::HideAnswered(ModalRun* innermost)
{
    for (ModalRun* run = innermost; run; run = run->outer) {
        YControl* const window = run->window.Get();
        if (run->result && window && !window->FindOpenOwnedWindow() // which would go with it
            && !std::exchange(run->isHidden, true) && window->visible) {
            window->frame->isShown = false;
            window->HideAndActivateOwner();
        }
    }
}

void YWindowSystemMSWindows::RunMessageLoop()
{
    const MessageLoopCounter counter(*this);
    for (MSG message; GetMessageW(&message, nullptr, 0, 0);) {
        Deliver(message);
        YGUIThread::RunOutermostWork();
    }
}

void YWindowSystemMSWindows::Quit() { PostQuitMessage(0); }

void YWindowSystemMSWindows::SendForceExecuteEvents()
{
    PostThreadMessageW(guiThreadId, kWakeUpMessage, 0, 0);
}
