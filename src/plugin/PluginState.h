#pragma once

#include "core/text/YCharBuffer.h"

class YAudioPlugin;
class YMemoryStream;

// The whole state of a plug-in as hosts keep it: the same bytes through every interface.
YCharBuffer StorePluginState(YAudioPlugin& plugin);

// Leaves the plug-in as it is when the bytes are no state; without any it starts anew.
void LoadPluginState(YAudioPlugin& plugin, YMemoryStream& state);
