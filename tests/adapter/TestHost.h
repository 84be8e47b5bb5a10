#pragma once

#include "core/Globals.h"
#include "plugin/YAudioPlugin.h"
#include "plugin/YAudioPluginAdapter.h"

#include <map>
#include <thread>

// A host that notes what it is told, and whether its caller was free of locks.
class TestHost : public YAudioPluginAdapter {
public:
    explicit TestHost(YAudioPlugin& plugin)
        : plugin(plugin)
    {
        plugin.SetHostAdapter(this);
    }
    virtual ~TestHost() { plugin.SetHostAdapter(nullptr); }

    void SendAutomation(int32_t index, double value) override
    {
        if (values.empty()) {
            CheckLocks();
        }
        values[index] = value;
    }
    void SendBypassAutomation(bool) override { }
    void GenerateMIDIEvent(int32_t, const YMIDIMessage&) override { }
    void ReportLatency() override
    {
        CheckLocks();
        latency = plugin.ComputeLatency();
        latencyReports.Unlock();
    }
    bool ChangeEditorSize(const YEditorSize&) override { return false; }

    std::map<int32_t, double> values; // of the parameters that it was told of
    int32_t latency = 0;
    YSemaphore latencyReports; // for those who wait for another thread's
    std::atomic<bool> wasCalledUnderLock = false;

private:
    // Another thread cannot have what the caller holds.
    void CheckLocks()
    {
        std::thread([this] {
            for (YLock* lock : std::initializer_list<YLock*>{&plugin.frameLock, &plugin.editorLock,
                     &plugin.pluginMutex, &ModulatorsLock, &MultiParametersLock}) {
                if (lock->Lock(0) == 0) {
                    lock->Unlock();
                } else {
                    wasCalledUnderLock = true;
                }
            }
        }).join();
    }

    YAudioPlugin& plugin;
};
