#pragma once

#include "io/xml/YStoreContext.h"
#include "product/YCorvelleAudioEffectPlugin.h"
#include "tests/adapter/TestHost.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/presets/XMLTexts.h"

// Each test has the user's files to itself: none at first.
class ProductTest : public testing::Test {
protected:
    static std::unique_ptr<YCorvelleAudioEffectPlugin> MakePlugin()
    {
        auto plugin = std::make_unique<YCorvelleAudioEffectPlugin>();
        EXPECT_TRUE(plugin->Initialize());
        return plugin;
    }

    const LibraryFolder folder;
};
