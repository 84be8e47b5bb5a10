/*
 * Serves a plug-in's view: it passes on requests for a new size and keeps the timers that the view
 * registers, which tick only when RunTimers is called.
 */
#include "host/Vst3Frame.h"

using namespace Steinberg;

Vst3Frame::Vst3Frame(EditorResize onResize)
    : onResize(std::move(onResize))
{
}

Result Vst3Frame::queryInterface(const char* interfaceId, void** object)
{
    return Linux::IRunLoop::iid == interfaceId ? runLoop.queryInterface(interfaceId, object)
                                               : HostObject::queryInterface(interfaceId, object);
}

// Does all that hosts are known to do from in here: it compares sizes, idles, and tells the old size first.
Result Vst3Frame::resizeView(IPlugView* view, ViewRect* newSize)
{
    HostedPlugin::RefuseWindowThread();
    ViewRect oldSize{};
    view->getSize(&oldSize);
    if (oldSize.right == newSize->right && oldSize.bottom == newSize->bottom)
        return Result::Success;
    RunTimers();
    // The view may change newSize here, so onResize gets the size that the view settled for.
    view->checkSizeConstraint(newSize);
    onResize({newSize->right - newSize->left, newSize->bottom - newSize->top});
    view->onSize(&oldSize);
    return view->onSize(newSize);
}

void Vst3Frame::RunTimers()
{
    // Counts by index, since a handler may add or remove timers as it ticks, which would break
    // iterators.
    for (size_t i = 0; i < runLoop.timers.size(); ++i)
        runLoop.timers[i]->onTimer();
}

Result Vst3Frame::RunLoop::registerTimer(Linux::ITimerHandler* handler, uint64_t)
{
    timers.push_back(handler);
    return Result::Success;
}

Result Vst3Frame::RunLoop::unregisterTimer(Linux::ITimerHandler* handler)
{
    // Drops every registration of the handler; one that has none is an invalid argument.
    return std::erase(timers, handler) > 0 ? Result::Success : Result::InvalidArgument;
}
