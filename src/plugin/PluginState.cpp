#include "plugin/PluginState.h"

#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YStoreContext.h"
#include "plugin/YAudioPlugin.h"

YCharBuffer StorePluginState(YAudioPlugin& plugin)
{
    const YStoreDocument settings(YStoreMode::Store, "settings");
    plugin.Store(settings);
    YMemoryStream state;
    WriteXMLCompressed(settings.root, state);
    state.Compact();
    return state.GetBuffer();
}

void LoadPluginState(YAudioPlugin& plugin, YMemoryStream& state)
{
    YStoreDocument settings(YStoreMode::Load, {});
    ReadXMLCompressed(settings.root, state);
    if (state.GetSize() == 0 || !settings.root.GetName().IsEmpty()) {
        plugin.Store(settings);
    }
}
