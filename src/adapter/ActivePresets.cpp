/*
 * Loads the user's active presets and applies one of them to the plug-in. LoadActivePresetList
 * fills the list from a file and, if told to start with the first, selects it and calls
 * LoadActivePreset. That method parses the stored text of the current entry and loads it as
 * settings.
 */
#include "adapter/YEffectAdapter.h"
#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/YCharBuffer.h"
#include "io/streams/YMemoryStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YStoreContext.h"

void YAudioEffectPluginToAudioPluginAdapter::LoadActivePresetList(ActivePresetStart start)
{
    RunGuarded("LoadActivePresetList", [&] {
        const YString path = JoinPath(GetSystemFolder(YSystemFolder::UserData), name + "presets.active");
        if (IsFileMissing(path)) {
            return; // most users have none
        }
        YXMLItem list;
        ReadXMLFile(list, path);
        const YString prefix = list.GetAttribute("NamePrefix");
        YXMLItemIterator preset(list, "preset");
        while (const YXMLItem* item = preset.Next()) {
            // A NamePrefix of "Bass " and a Name of "Deep" give "Bass Deep".
            activePresets.Add({prefix + item->GetAttribute("Name"), item->GetText()});
        }
    });
    // Also reached when the file is missing; with an empty list LoadActivePreset then returns at
    // its range check.
    if (start == ActivePresetStart::First) {
        activePresetEdit = false;
        currentActivePreset = 0;
        LoadActivePreset();
    }
}

void YAudioEffectPluginToAudioPluginAdapter::LoadActivePreset()
{
    const int32_t index = currentActivePreset;
    if (index < 0 || index >= activePresets.GetCount()) {
        return;
    }
    RunGuarded("LoadActivePreset", [&] {
        const YCharBuffer text = activePresets[index].settings.ToUTF8(false);
        YMemoryStream document;
        document.ShareBuffer(text);
        YXMLItem loaded;
        ReadXMLCompressed(loaded, document);
        if (loaded.GetName().IsEmpty()) {
            return; // that was no XML
        }
        // Taken only after parsing, so that the locks are held just for the change itself.
        const LockAll lock(*this);
        StoreSettings({YStoreMode::Load, loaded});
        AssignDefaultControllers();
        currentActivePreset = index; // the settings bring a number of their own
        activePresetEdit = false;
        RequestViewUpdate(YEffectAdapterView::ActivePresets);
    });
}
