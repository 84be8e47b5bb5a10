/*
 * Defines the factory function, which makes a TestPlugin with 64 samples of latency.
 */
#include "tests/plugin/TestPlugin.h"

#include "plugin/HostEntries.h"

std::unique_ptr<YAudioPlugin> YCreateAudioPluginInstance()
{
    return std::make_unique<TestPlugin>(TestPlugin::Make{.latency = 64});
}
