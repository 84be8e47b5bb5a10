#pragma once

#include "gui/window/YWindowSystem.h"
#include "io/module/YWindowsModule.h"
#include "plugin/YWindowSystemLink.h"

#include <functional>

class YControlInvalidatorThread;
class YStyle;
enum class YStdCursor : int32_t;

// What all windows of the process share: the default style, the window system and the list of windows. It is
// made, used and destroyed on the GUI thread.
class YWindows final : public YGUIRoot, public YWindowSystemLink {
public:
    // Without a style it makes a textured one, and without a window system that of this platform.
    YWindows(YModule* module, std::unique_ptr<YStyle> style, std::unique_ptr<YWindowSystem> system = {});
    ~YWindows() override;

    void StartThreads(); // once Find gives it: they look for it there

    static YWindows* Find() { return static_cast<YWindows*>(GUIRoot); } // null before InitializeYWindows
    static YWindows& Get() { return *Find(); }

    YModule* GetModule() const { return module; }
    YStyle& GetDefaultStyle() const { return *defaultStyle; }
    YWindowSystem& GetWindowSystem() const { return *windowSystem; }
    int32_t GetWorkAreaWidth() override;

    // From any thread, without waiting: the GUI thread runs the posted events within 10 ms.
    void SetWorkPending() override;

    bool IsGUIThread() const override;
    void RunClosing(const YEditorLink* editor, const std::function<void()>& closing) override;

    // True while the window's editor waits to be closed or deleted, or one that has a modal run around the
    // present handler. Modal runs then end as cancelled, and work that pumps messages must give up.
    static bool AreRunsEnding(const YControl& window);

    // Runs the function later, when no handler is on the stack: the place to delete a window that may be in
    // use. It ends no modal run, so it waits for all of them. From any thread.
    static void RunFromOutermostLoop(std::function<void()> function);

    // Has the control under the pointer choose its cursor again.
    void UpdateCursor();

    YArray<YControl*> windows; // the top-level ones, oldest first
    std::optional<YStdCursor> cursorOverride; // shown in place of what the controls ask for

private:
    class YForceExecuteEventsThread;

    YModule* module;
    std::unique_ptr<YWindowSystem> windowSystem;
    std::unique_ptr<YStyle> defaultStyle;
    std::atomic<int32_t> workPending = false; // the width on which the system itself can wait
    std::unique_ptr<YControlInvalidatorThread> invalidatorThread;
    std::unique_ptr<YForceExecuteEventsThread> forceExecuteThread;
};

// Makes the holder, unless there is one. The module owns it.
void InitializeYWindows(
    YWindowsModule& module, std::unique_ptr<YStyle> style, std::unique_ptr<YWindowSystem> system = {});

// Shows one cursor in all windows for a scope: the wait cursor during long work, or none, so that a message
// in the middle of that work has the usual ones.
class YCursorOverride {
public:
    explicit YCursorOverride(std::optional<YStdCursor> cursor);
    YCursorOverride(const YCursorOverride&) = delete;
    YCursorOverride& operator=(const YCursorOverride&) = delete;
    ~YCursorOverride();

private:
    std::optional<YStdCursor> previous;
};
