#pragma once

#include "gui/window/YPluginEditor.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YHostMessenger.h"
#include "product/YCorvelleAudioEffectPlugin.h"
#include "tests/gui/YDesktopDriver.h"

#include <cmath>
#include <map>
#include <numbers>

// The product inside a host, whose window lies on the driver's desktop.
class YHostedProduct : private YAudioPluginAdapter {
public:
    static constexpr int32_t kBlockSize = 512;
    static constexpr int32_t kRate = 44100;

    explicit YHostedProduct(YDesktopDriver& desktop, YPoint corner = {40, 40})
        : desktop(desktop)
        , hostWindow(
              desktop.GetMemory().AddForeignWindow({corner.x, corner.y, corner.x + 900, corner.y + 950}))
    {
        Require(plugin.Initialize());
        plugin.SetHostAdapter(this);
    }
    virtual ~YHostedProduct()
    {
        DeleteHostedPlugin(owned);
        desktop.GetMemory().DestroyForeignWindow(hostWindow);
    }

    void Open()
    {
        Require(plugin.GetEditor()->Open(hostWindow));
        desktop.Settle();
    }
    void Close()
    {
        plugin.GetEditor()->Close();
        desktop.Settle();
    }
    YControl& GetWindow() { return *plugin.GetPluginEditor().GetControl(); }

    // Plays a tone on both channels, going on where the last one ended. Gives the left output.
    std::vector<float> Play(int32_t blockCount, double frequency = 440, double amplitude = 0.25)
    {
        std::vector<float> left(blockCount * kBlockSize);
        for (float& sample : left) {
            sample = static_cast<float>(amplitude * std::sin(phase));
            phase += 2 * std::numbers::pi * frequency / kRate;
        }
        std::vector<float> right = left;
        for (size_t start = 0; start < left.size(); start += kBlockSize) {
            float* const channels[kGroupStride] = {&left[start], &right[start]};
            plugin.ProcessHostBlock(channels, channels, kBlockSize, YOutputMode::Replace);
        }
        return left;
    }

    // What it was told since the last time: the latest value by each index, and by YHostMessenger::kBypass.
    std::map<int32_t, double> TakeAutomation()
    {
        Deliver();
        const std::lock_guard guard(automationLock);
        return std::exchange(automation, {});
    }

    // Whether it was told since the last time that there is something to save.
    bool TakeUnsavedEdit()
    {
        Deliver();
        return hasUnsavedEdit.exchange(false);
    }

    // What the editor has last asked of the host's window.
    YSize GetToldSize()
    {
        Deliver();
        return toldSize;
    }

    YXMLItem SaveState()
    {
        YXMLItem state("state");
        Require(plugin.Store({YStoreMode::Store, state}));
        return state;
    }
    void LoadState(YXMLItem state) { Require(plugin.Store({YStoreMode::Load, state})); }

private:
    static void Require(bool hasWorked)
    {
        if (!hasWorked) {
            throw std::runtime_error("The plug-in has failed its host.");
        }
    }

    void Deliver()
    {
        plugin.StopAutomationUpdates(); // their thread delivers too
        plugin.GetHostAdapter()->DeliverOnHostThread();
        plugin.StartAutomationUpdates();
    }

    void SendAutomation(int32_t index, double value) override
    {
        const std::lock_guard guard(automationLock);
        automation[index] = value;
    }
    void SendBypassAutomation(bool bypass) override { SendAutomation(YHostMessenger::kBypass, bypass); }
    void ReportUnsavedEdit() override { hasUnsavedEdit = true; }
    void GenerateMIDIEvent(int32_t, const YMIDIMessage&) override { }
    void ReportLatency() override { }
    bool ChangeEditorSize(const YEditorSize& size) override
    {
        toldSize = {size.width, size.height};
        return true;
    }

    YDesktopDriver& desktop;
    double phase = 0;
    YSize toldSize;
    std::mutex automationLock;
    std::map<int32_t, double> automation;
    std::atomic<bool> hasUnsavedEdit = false;
    std::unique_ptr<YAudioPlugin> owned = std::make_unique<YCorvelleAudioEffectPlugin>();

public:
    const HWND hostWindow;
    YCorvelleAudioEffectPlugin& plugin = static_cast<YCorvelleAudioEffectPlugin&>(*owned);
};
