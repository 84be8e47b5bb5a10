#pragma once

#include "core/threads/YEvent.h"

#include <atomic>
#include <functional>
#include <mutex>

class YEditorLink;

// All that the sound side knows of the window system, which comes with the first editor of any instance: that
// it exists, and that it runs posted events once it is told that some are waiting.
class YWindowSystemLink {
public:
    virtual void SetWorkPending() = 0; // from any thread, without waiting
    virtual bool IsGUIThread() const { return false; } // is the calling one

    // Has the GUI thread run the function when no handler of the editor is running, and waits for that.
    virtual void RunClosing(const YEditorLink*, const std::function<void()>& closing) { closing(); }

protected:
    ~YWindowSystemLink() = default;
};

// Null while there is none.
inline constinit std::atomic<YWindowSystemLink*> WindowSystemLink = nullptr;

bool IsGUIThread(); // is the calling one; false without a window system

// Held while a window system starts, and while an instance is deleted without one.
inline constinit std::mutex WindowSystemStartLock;

// Runs what deletes the instance of an editor where no handler of it can be running: on the GUI thread when
// there is one, else here while none starts. The caller holds no lock of the plug-in.
void RunInstanceDeletion(const YEditorLink* editor, const std::function<void()>& deletion);

// From any thread. Without a window system nobody would take what is posted; false then.
template <typename Params> bool PostToGUI(YEvent<Params>& event, const Params& params)
{
    YWindowSystemLink* const windowSystem = WindowSystemLink;
    if (windowSystem && event.Post(params)) {
        windowSystem->SetWorkPending();
    }
    return windowSystem != nullptr;
}
