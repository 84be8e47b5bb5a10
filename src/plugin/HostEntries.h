#pragma once

#include "vst2/AEffect.h"

#include <memory>

class YAudioPlugin;

namespace Steinberg {
class IPluginFactory;
}

// The functions that hosts look up in the library.
#pragma GCC visibility push(default)
extern "C" {

// A new VST 2 effect, or null. The library also exports it as main.
Vst2::AEffect* VSTPluginMain(Vst2::HostCallback host);

// The factory of VST 3, with one more reference for the caller.
Steinberg::IPluginFactory* GetPluginFactory();

// Hosts call these around their use of the library, which comes up and goes down by itself.
bool ModuleEntry(void* library);
bool ModuleExit();
bool InitDll();
bool ExitDll();
}
#pragma GCC visibility pop

// What both interfaces get their plug-ins from. The product that the library is made for defines it.
std::unique_ptr<YAudioPlugin> YCreateAudioPluginInstance();
