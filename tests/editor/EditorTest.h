#pragma once

#include "gui/style/YCaptionPanel.h"
#include "gui/window/YCaptionButton.h"
#include "tests/editor/YHostedProduct.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

#include <gtest/gtest.h>
#include <thread>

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
