#include "plugin/YWindowSystemLink.h"

#include "io/module/Module.h"

bool IsGUIThread()
{
    const YWindowSystemLink* const windowSystem = WindowSystemLink;
    return windowSystem && windowSystem->IsGUIThread();
}

void RunInstanceDeletion(const YEditorLink* editor, const std::function<void()>& deletion)
{
    const YModuleHold module; // the instance's own may be the last, and the GUI thread cannot end itself
    std::unique_lock noStart(WindowSystemStartLock);
    if (YWindowSystemLink* const windowSystem = WindowSystemLink) {
        noStart.unlock();
        windowSystem->RunClosing(editor, deletion);
    } else {
        deletion();
    }
}
