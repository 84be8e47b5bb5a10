#pragma once

#include "plugin/parameters/AutomationAdapter.h"

#include "core/threads/YThread.h"

// Does what the audio thread must not: it carries what the editor has to show to the thread of the GUI, and
// prepares the processing anew when its latency changes on the way. Where a change happens only a request is
// noted; the thread looks for them ten times a second.
class YAudioPlugin::AutomationUpdateRequestThread : public YEventTarget, public YThread {
public:
    explicit AutomationUpdateRequestThread(YAudioPlugin& plugin);
    ~AutomationUpdateRequestThread() override { Stop(); }

    using YThread::Stop;

    void Request(AutomationAdapter& adapter);
    void RequestEditorUpdate(); // of everything that the editor shows
    void RequestFitToLatency() { needsFitToLatency = true; }
    void RequestLatencyUpdate() { needsLatencyUpdate = true; }

    void ForgetRequests();
    void Reserve(int32_t newAdapterCount); // so that requests allocate nothing

private:
    int32_t Run() override;
    void Deliver();
    void FitToLatency();
    void UpdateEditor() { plugin.UpdateEditor(); }

    YAudioPlugin& plugin;
    std::atomic<bool> needsFitToLatency = false;
    std::atomic<bool> needsLatencyUpdate = false;
    YLock requestLock;
    YArray<AutomationAdapter*> requests; // each once
    int32_t adapterCount = 0;
    YEvent<YOnNotifyParams> onRequests;
    YEvent<YOnNotifyParams> onEditorUpdate;
};
