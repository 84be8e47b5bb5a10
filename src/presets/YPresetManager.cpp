#include "presets/YPresetManager.h"

#include "core/RandomDraws.h"
#include "core/YException.h"
#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/YFormatter.h"
#include "presets/Crossbreeding.h"
#include "presets/PresetMerge.h"
#include "presets/YControlLink.h"
#include "presets/YPresetTarget.h"

#include <vector>

YPresetManager::YPresetManager(
    const YString& key, YPresetTarget& target, YSharedValue<int32_t>& currentPresetIndex)
    : key(key)
    , target(target)
    , currentPresetIndex(currentPresetIndex)
{
}

bool YPresetManager::LoadPresetItem(const YXMLItem& preset, YControlLink* owner)
{
    YXMLItem plain;
    DecodePreset(preset, plain);
    return Apply(plain, owner);
}

bool YPresetManager::LoadPresetAtOffset(YControlLink* owner, int32_t offset)
{
    YPresetLibrary library = GetLibrary();
    const YArray<YXMLItem*> presets = library.ReadPresets();
    if (presets.IsEmpty()) {
        return false;
    }
    const int64_t count = presets.GetCount();
    int64_t index = int64_t{currentPresetIndex} + offset;
    if (index < 0) {
        index = std::max<int64_t>(index + 100 * count, 0);
    }
    for (int64_t tries = count; tries > 0; --tries) {
        index %= count;
        if (target.Suits(*presets[static_cast<int32_t>(index)])) {
            LoadCurrentPreset(presets, index, owner);
            return true;
        }
        index += offset < 0 ? count - 1 : 1;
    }
    return false;
}

bool YPresetManager::LoadRandomPreset(YControlLink* owner)
{
    YPresetLibrary library = GetLibrary();
    const YArray<YXMLItem*> presets = library.ReadPresets();
    std::vector<int32_t> suitable;
    for (int32_t i = 0; i < presets.GetCount(); ++i) {
        if (target.Suits(*presets[i])) {
            suitable.push_back(i);
        }
    }
    if (suitable.empty()) {
        return false;
    }
    LoadCurrentPreset(presets, suitable[DrawBelow(static_cast<int32_t>(suitable.size()))], owner);
    return true;
}

int32_t YPresetManager::RandomizeFromPresets()
{
    YPresetLibrary library = GetLibrary();
    library.Read();
    YXMLItem preset;
    const int32_t result = BreedPreset(library.root, preset);
    if (result == 0) {
        return 0;
    }
    // The editor then offers the settings themselves, not the list of ready-made ones.
    preset.GetOrAddSubItem("ActivePreset").SetAttribute("Edit", "1");
    return Apply(preset, refreshControl) ? result : 0;
}

void YPresetManager::SaveNewPreset()
{
    YXMLItem preset("preset");
    if (target.AddPreset(preset, 0, nullptr, false)) { // may ask the user, who takes time
        GetLibrary().AddPreset(preset);
    }
}

YPresetLibrary YPresetManager::GetLibrary() const
{
    TakeInOldLibrary();
    return {GetPresetFilePath(), key + "presets"};
}

YString YPresetManager::GetPresetFilePath() const
{
    return JoinPath(GetSystemFolder(YSystemFolder::UserData), GetPresetFileName());
}

// The old file keeps a name of its own: it may hold presets whose names were taken.
static void SetAside(const YString& file)
{
    YString backup = file + ".bak";
    for (int i = 2; FileExists(backup); ++i) {
        backup = FormatText("{0}.bak{1}", file, i);
    }
    RenameFile(file, backup);
}

// Older versions keep it one folder up. Each time, since they may write it anew, and a damaged library may be
// whole again by then.
void YPresetManager::TakeInOldLibrary() const
{
    const YString folder = GetDirectoryPart(GetSystemFolder(YSystemFolder::UserData));
    const YString oldPath = JoinPath(folder, GetPresetFileName());
    if (FileExists(oldPath)) {
        RunGuarded("YPresetManager::TakeInOldLibrary", [&] {
            MergePresetFiles(GetPresetFilePath(), oldPath, 0);
            SetAside(oldPath);
        });
    }
}

bool YPresetManager::Apply(YXMLItem& preset, YControlLink* owner)
{
    if (!target.LoadPreset(preset, owner)) {
        return false;
    }
    OnPresetLoaded.Post({dynamic_cast<YObject*>(&target)});
    if (refreshControl) {
        refreshControl->Invalidate();
    }
    return true;
}

// The preset may bring the number it was stored with, so its own comes afterwards, also when the target
// refused it.
void YPresetManager::LoadCurrentPreset(const YArray<YXMLItem*>& presets, int64_t index, YControlLink* owner)
{
    const auto position = static_cast<int32_t>(index);
    currentPresetIndex = position; // the next step goes past a damaged preset
    LoadPresetItem(*presets[position], owner);
    currentPresetIndex = position; // the preset has brought its own
}
