#pragma once

#include "core/text/YCharBuffer.h"

class YAudioPlugin;
class YMemoryStream;

// The whole state of a plug-in as hosts keep it: the same bytes through every interface. Empty when the
// plug-in could not store all of it.
YCharBuffer StorePluginState(YAudioPlugin& plugin);

// False when loading broke off, or when the bytes are no whole state: the plug-in stays as it is then. May
// throw for the same reason. Without any bytes it starts anew.
bool LoadPluginState(YAudioPlugin& plugin, YMemoryStream& state);
