/*
 * Answers the first calls of a host into the library. The VST 2 entry builds its adapter at once,
 * while the VST 3 entry hands out one shared factory that builds an adapter whenever a host asks
 * for an instance. Both paths meet in CreateAdapter, where the plug-in is made first and passed to
 * the adapter's constructor.
 */
#include "plugin/HostEntries.h"

#include "core/YException.h"
#include "io/module/Module.h"
#include "plugin/ProductVersion.h"
#include "plugin/vst2/YAudioPluginVSTAdapter.h"
#include "plugin/vst3/YAudioPluginVST3Adapter.h"

#include "vst3/CPluginFactory.h"

#include <algorithm>

using namespace Steinberg;

namespace {

constexpr PFactoryInfo kFactoryInfo = {
    .vendor = "Corvelle",
    .url = "https://www.example.com",
    .email = "mailto:info@example.com",
    .flags = PFactoryInfo::Unicode,
};

constexpr PClassInfo2 kClassInfo = [] {
    PClassInfo2 info = {
        {
            .cid = MakeIdentifier(0x74736F56, 0x6172696E, 0x42786C74, 0x42786C74),
            .cardinality = PClassInfo::kManyInstances,
            .category = "Audio Module Class",
            .name = "Brisalto",
        },
        0,
        "Fx|Pitch Shift",
        "", // that of the factory
        "",
        "VST 3.5.2",
    };
    // This runs at compile time, so a version text too long for the field fails to compile and
    // never writes past its end.
    std::ranges::copy(kProductVersion, info.version);
    return info;
}();

// Makes a plug-in with its adapter around it; null when that fails.
template <typename Adapter, typename... Arguments>
Adapter* CreateAdapter(const char* entry, const Arguments&... arguments)
{
    Adapter* adapter = nullptr;
    RunGuarded(entry, [&] {
        const YModuleHold module; // the plug-in needs it from its first moment on
        // The pointer is set only once both constructors are through, so a throw from either
        // leaves it null for the caller.
        adapter = new Adapter(arguments..., YCreateAudioPluginInstance());
    });
    return adapter;
}

FUnknown* CreateVST3PluginInstance(void*)
{
    return static_cast<Vst::IAudioProcessor*>(CreateAdapter<YAudioPluginVST3Adapter>("VST3 Plugin main"));
}

} // namespace

Vst2::AEffect* VSTPluginMain(Vst2::HostCallback host)
{
    // A host has to name a version other than 0 before anything is built.
    if (!host || host(nullptr, Vst2::HostOpcode::GetVersion, 0, 0, nullptr, 0) == 0) {
        return nullptr;
    }
    auto* const adapter = CreateAdapter<Vst2::YAudioPluginVSTAdapter>("VST Plugin main", host);
    return adapter ? adapter->getRecord() : nullptr;
}

IPluginFactory* GetPluginFactory()
{
    // Later calls share the first factory and add a reference for each caller.
    if (CPluginFactory::shared) {
        CPluginFactory::shared->addRef();
    } else {
        RunGuarded("GetPluginFactory", [] {
            CPluginFactory::shared = new CPluginFactory(kFactoryInfo);
            CPluginFactory::shared->registerClass(kClassInfo, CreateVST3PluginInstance, nullptr);
        });
    }
    return CPluginFactory::shared;
}

bool ModuleEntry(void*) { return true; }
bool ModuleExit() { return true; }
bool InitDll() { return true; }
bool ExitDll() { return true; }
