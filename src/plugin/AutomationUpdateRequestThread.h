#pragma once

#include "plugin/AutomationAdapter.h"

#include "core/YThread.h"

// Carries what the editor has to show from any thread to that of the GUI. Only a list is touched where the
// change happens; the thread looks through it ten times a second.
class YAudioPlugin::AutomationUpdateRequestThread : public YEventTarget, public YThread {
public:
    explicit AutomationUpdateRequestThread(YAudioPlugin& plugin);
    ~AutomationUpdateRequestThread() override { Stop(); }

    using YThread::Stop;

    void Request(AutomationAdapter& adapter);
    void RequestEditorUpdate(); // of everything that the editor shows

    void ForgetRequests();
    void Reserve(int32_t newAdapterCount); // so that requests allocate nothing

private:
    int32_t Run() override;
    void Deliver();
    void UpdateEditor() { plugin.UpdateEditor(); }

    YAudioPlugin& plugin;
    YLock requestLock;
    YArray<AutomationAdapter*> requests; // each once
    int32_t adapterCount = 0;
    YEvent<YOnNotifyParams> onRequests;
    YEvent<YOnNotifyParams> onEditorUpdate;
};
