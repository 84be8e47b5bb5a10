/*
 * Turns the settings of a plug-in into compressed XML and back, both ways through the plug-in's
 * own Store.
 */
#include "plugin/PluginState.h"

#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YAudioPlugin.h"

YCharBuffer StorePluginState(YAudioPlugin& plugin)
{
    const YStoreDocument settings(YStoreMode::Store, "settings");
    if (!plugin.Store(settings)) {
        return {};
    }
    YMemoryStream state;
    WriteXMLCompressed(settings.root, state);
    state.Compact();
    return state.GetBuffer();
}

bool LoadPluginState(YAudioPlugin& plugin, YMemoryStream& state)
{
    YStoreDocument settings(YStoreMode::Load, {});
    // Broken bytes fail before Store runs; an empty state skips the parsing and hands Store an
    // empty document.
    return (state.GetSize() == 0 || ReadXMLCompressed(settings.root, state)) && plugin.Store(settings);
}
