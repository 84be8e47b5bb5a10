/*
 * Requests gather in a list of adapters under requestLock. Run polls that list and posts Deliver
 * to the GUI thread, which swaps the list out and calls UpdateGUI on the adapters in it. Latency
 * work travels through two atomic flags instead, and Run does it on its own thread.
 */
#include "plugin/parameters/AutomationUpdateRequestThread.h"

#include "core/YException.h"
#include "plugin/YHostMessenger.h"
#include "plugin/YWindowSystemLink.h"

YAudioPlugin::AutomationUpdateRequestThread::AutomationUpdateRequestThread(YAudioPlugin& plugin)
    : plugin(plugin)
{
    onRequests.AddHandler<&AutomationUpdateRequestThread::Deliver>(this);
    onEditorUpdate.AddHandler<&AutomationUpdateRequestThread::UpdateEditor>(this);
}

void YAudioPlugin::AutomationUpdateRequestThread::Request(AutomationAdapter& adapter)
{
    if (!WindowSystemLink) {
        return; // an editor starts with everything as it is
    }
    const YLockGuard guard(requestLock);
    if (std::find(requests.begin(), requests.end(), &adapter) == requests.end()) {
        requests.Add(&adapter);
    }
}

void YAudioPlugin::AutomationUpdateRequestThread::RequestEditorUpdate() { PostToGUI(onEditorUpdate, {}); }

void YAudioPlugin::AutomationUpdateRequestThread::ForgetRequests()
{
    // The list holds bare pointers, so this has to happen before adapters are removed. The new
    // reservation keeps later requests free of allocation.
    onRequests.CancelQueued();
    const YLockGuard guard(requestLock);
    requests.Clear();
    requests.Reserve(adapterCount);
}

void YAudioPlugin::AutomationUpdateRequestThread::Reserve(int32_t newAdapterCount)
{
    const YLockGuard guard(requestLock);
    adapterCount = newAdapterCount;
    requests.Reserve(adapterCount);
}

int32_t YAudioPlugin::AutomationUpdateRequestThread::Run()
{
    while (!IsStopRequested()) {
        bool anyRequests;
        {
            const YLockGuard guard(requestLock);
            anyRequests = !requests.IsEmpty();
        }
        if (anyRequests) {
            PostToGUI(onRequests, {});
        }
        if (needsFitToLatency) {
            RunGuarded("AutomationUpdateRequestThread::FitToLatency", [this] { FitToLatency(); });
        }
        // The flag is cleared before the work, so a request that arrives meanwhile is kept for the
        // next round. One made by FitToLatency just above is served in this same round.
        if (needsLatencyUpdate.exchange(false)) {
            RunGuarded("AutomationUpdateRequestThread::UpdateLatency", [this] { plugin.UpdateLatency(); });
        }
        if (YHostMessenger* const host = plugin.GetHostAdapter()) {
            host->DeliverUnlessHostDoes();
        }
        WaitForWakeUp(100);
    }
    return 0;
}

void YAudioPlugin::AutomationUpdateRequestThread::FitToLatency()
{
    const LockBetweenBlocks lock(plugin);
    needsFitToLatency = false;
    plugin.FitToLatency();
    RequestLatencyUpdate();
}

void YAudioPlugin::AutomationUpdateRequestThread::Deliver()
{
    YArray<AutomationAdapter*> taken;
    taken.Reserve(adapterCount); // here, so that the audio thread need not
    {
        const YLockGuard guard(requestLock);
        taken.Swap(requests);
    }
    // The lock is free again here, so a slow UpdateGUI holds up no request, and an adapter may
    // request its next update from within.
    for (AutomationAdapter* adapter : taken) {
        adapter->UpdateGUI();
    }
}
