#pragma once

#include "gui/style/YCaptionPanel.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YPluginEditor.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YHostMessenger.h"
#include "product/YCorvelleAudioEffectPlugin.h"
#include "tests/gui/YDesktopDriver.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

#include <cmath>
#include <gtest/gtest.h>
#include <map>
#include <numbers>
#include <thread>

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
        EXPECT_TRUE(plugin.Initialize());
        plugin.SetHostAdapter(this);
    }
    virtual ~YHostedProduct()
    {
        DeleteHostedPlugin(owned);
        desktop.GetMemory().DestroyForeignWindow(hostWindow);
    }

    void Open()
    {
        ASSERT_TRUE(plugin.GetEditor()->Open(hostWindow));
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
        plugin.StopAutomationUpdates(); // their thread delivers too
        plugin.GetHostAdapter()->DeliverOnHostThread();
        std::map<int32_t, double> taken = std::exchange(automation, {});
        plugin.StartAutomationUpdates();
        return taken;
    }

    YXMLItem SaveState()
    {
        YXMLItem state("state");
        EXPECT_TRUE(plugin.Store({YStoreMode::Store, state}));
        return state;
    }
    void LoadState(YXMLItem state) { EXPECT_TRUE(plugin.Store({YStoreMode::Load, state})); }

private:
    void SendAutomation(int32_t index, double value) override
    {
        const std::lock_guard guard(automationLock);
        automation[index] = value;
    }
    void SendBypassAutomation(bool bypass) override { SendAutomation(YHostMessenger::kBypass, bypass); }
    void GenerateMIDIEvent(int32_t, const YMIDIMessage&) override { }
    void ReportLatency() override { }
    bool ChangeEditorSize(const YEditorSize&) override { return true; }

    YDesktopDriver& desktop;
    double phase = 0;
    std::mutex automationLock;
    std::map<int32_t, double> automation;
    std::unique_ptr<YAudioPlugin> owned = std::make_unique<YCorvelleAudioEffectPlugin>();

public:
    const HWND hostWindow;
    YCorvelleAudioEffectPlugin& plugin = static_cast<YCorvelleAudioEffectPlugin&>(*owned);
};

// A test of the product's real editor, in the built-in style. It begins with `host.Open()`.
class EditorTest : public testing::Test {
protected:
    ~EditorTest() noexcept override { }

    // What shows the record of this name in a caption: by default in the editor's own.
    YControl& FindCaptionButton(const YString& name, YControl* captioned = nullptr)
    {
        for (const auto& record : (captioned ? *captioned : host.GetWindow()).captionButtons) {
            if (record->name == name && YCaptionPanel::FindButton(*record)) {
                return *YCaptionPanel::FindButton(*record);
            }
        }
        throw std::runtime_error("There is no such caption button.");
    }

    // For what comes through the thread of the automation updates. The condition runs on the GUI thread.
    bool WaitUntil(const std::function<bool()>& condition)
    {
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!desktop.Run(condition) && std::chrono::steady_clock::now() < limit) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return desktop.Run(condition);
    }

    const LibraryFolder folder;
    YDesktopDriver desktop{YDesktopDriver::StyleMaker()};
    YHostedProduct host{desktop};
    YCorvelleAudioEffectPlugin& plugin = host.plugin;
};
