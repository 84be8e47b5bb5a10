#include "core/YException.h"
#include "plugin/parameters/AutomationUpdateRequestThread.h"

#include <utility>

// The ways to hold the locks of YAudioPlugin.

YAudioPlugin::FrameGuard::FrameGuard(YAudioPlugin& plugin, For purpose)
    : plugin(plugin)
    , purpose(purpose)
    , guard(std::in_place, plugin.frameLock, purpose == For::Block ? 0 : -1)
    , isOutermost(!plugin.HoldsFrameGuard())
{
    plugin.frameHolder = std::this_thread::get_id();
}

YAudioPlugin::FrameGuard::~FrameGuard()
{
    if (!isOutermost) {
        return;
    }
    const Untold untold = std::exchange(plugin.untold, {});
    plugin.frameHolder = std::thread::id();
    guard.reset();

    RunGuarded("YAudioPlugin::FrameGuard::~FrameGuard", [&] {
        if (untold.latency && purpose != For::Change) {
            plugin.updates->RequestLatencyUpdate(); // hosts may stop their audio thread for it
        } else if (untold.latency) {
            plugin.UpdateLatency();
        }
        if (untold.parameters) {
            plugin.SendAllAutomation();
        }
    });
}

YAudioPlugin::LockAll::LockAll(YAudioPlugin& plugin, FrameGuard::For purpose)
    : frame(plugin, purpose)
    , editor(plugin.editorLock)
    , mutex(plugin.pluginMutex)
{
}

YAudioPlugin::LockForBlock::LockForBlock(YAudioPlugin& plugin)
    : frame(plugin, FrameGuard::For::Block)
    , mutex(plugin.LetOthersGoFirst())
{
}

// Locks are not fair: blocks that come back to back have theirs again before whoever waits for it wakes up.
YLock& YAudioPlugin::LetOthersGoFirst()
{
    const YLockGuard turn(nextTurnLock);
    return pluginMutex;
}

YAudioPlugin::LockBetweenBlocks::LockBetweenBlocks(YAudioPlugin& plugin)
    : editor(plugin.editorLock)
{
    // A thread that has the mutex already must not queue behind one that waits for it.
    if (plugin.pluginMutex.Lock(0) == 0) {
        mutex.emplace(plugin.pluginMutex);
        plugin.pluginMutex.Unlock();
    } else {
        const YLockGuard turn(plugin.nextTurnLock);
        mutex.emplace(plugin.pluginMutex);
    }
}
