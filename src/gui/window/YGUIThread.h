#pragma once

#include <functional>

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

    // Waits for a function that closes an editor or deletes an instance. It runs from the outermost loop,
    // after the posted events; until then all modal runs end as cancelled. Without the thread it runs on the
    // caller's.
    static void CallToClose(const std::function<void()>& closing);

    // What YWindows offers as AreRunsEnding and RunFromOutermostLoop.
    static bool IsClosingPending();
    static void PostToOutermostLoop(std::function<void()> function);

    // ---- For the loops

    static void ExecuteEvents(); // all that were posted, whatever their handlers throw
    static void RunOutermostWork(); // those, then what waits for the outermost loop
    static void ReleaseKeySender(); // on entering an inner loop
};
