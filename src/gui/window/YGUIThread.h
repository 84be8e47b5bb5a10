#pragma once

#include <functional>

class YControl;
class YEditorLink;

// The one thread that touches controls. Hosts on Linux pump no queue of ours, so the first editor starts it,
// for all instances; it ends with the last YModuleHold, or when the library is unloaded. It never waits for
// another thread's call, and who waits for it holds no lock of the plug-in.
class YGUIThread {
public:
    // Starts it unless it runs, and connects anew when the display was lost. A new thread first runs
    // `initializeGUI`, which calls InitializeYWindows. Without a display, or when that makes no holder, the
    // answer is false and no thread is left. The caller has a YModuleHold.
    static bool Start(const std::function<void()>& initializeGUI);

    // Cancels all modal runs, leaves the loop, destroys the holder, and returns when the thread is gone.
    static void End();

    static bool IsRunning();
    static bool IsCurrent();

    // ---- Calls from other threads. They run in the order in which they were sent, in whichever loop the
    // thread is, and not at all when it does not run: the answer is false then.

    static bool Post(std::function<void()> function);

    // Waits for the function, which therefore starts no modal run. Its exception passes to the caller.
    static bool Call(const std::function<void()>& function);

    // Waits for the handling of a host's key and answers whether it was handled. One that is not begun within
    // 100 ms is withdrawn. One that enters a loop counts as handled from then on and runs on without the
    // caller, so it captures nothing by reference.
    static bool CallWithKey(std::function<bool()> handleKey);

    // Waits for a function that closes an editor or deletes its instance. It runs after the posted events,
    // from the first loop that lies in no handler of that editor; until then the loops that do end as
    // cancelled. Null stands for all editors. Without the thread it runs on the caller's.
    static void CallToClose(const YEditorLink* editor, const std::function<void()>& closing);

    // What YWindows offers as AreRunsEnding and RunFromOutermostLoop.
    static bool IsClosingPending(const YControl& window);
    static void PostToOutermostLoop(std::function<void()> function);

    // ---- For the loops

    static void ExecuteEvents(); // all that were posted, whatever their handlers throw
    static void RunOutermostWork(); // those, then what waits for the outermost loop

    // Stands for a loop inside a handler: a modal run, or long work that handles messages. It belongs to the
    // editor of the window, and without one to all editors.
    class InnerLoop {
    public:
        explicit InnerLoop(const YControl* window);
        InnerLoop(const InnerLoop&) = delete;
        InnerLoop& operator=(const InnerLoop&) = delete;
        ~InnerLoop();

        void RunWork(); // the posted events, then the closings that need not wait for this loop

        const YEditorLink* const editor;
        InnerLoop* const outer;
    };
};
