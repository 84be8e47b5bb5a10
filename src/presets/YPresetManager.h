#pragma once

#include "core/threads/YEvent.h"
#include "core/threads/YSharedValue.h"
#include "plugin/YPluginPresets.h"
#include "presets/YPresetLibrary.h"

class YControlLink;
class YPresetTarget;

// The presets of one object: applies them to it and lets the user step through them. Each call reads the
// library anew, since other instances of the plug-in change it too.
class YPresetManager : public YEventTarget, public YPluginPresets {
public:
    // The key names the library, which all targets of one kind share. The number is that of the current
    // preset among all of the library; a target that stores it with its other settings hands it in.
    YPresetManager(const YString& key, YPresetTarget& target, YSharedValue<int32_t>& currentPresetIndex);
    YPresetManager(const YString& key, YPresetTarget& target)
        : YPresetManager(key, target, ownPresetIndex)
    {
    }

    // Applies a preset of the library, without making it the current one. False when the target refuses it.
    bool LoadPresetItem(const YXMLItem& preset, YControlLink* owner);

    // Go on from the current preset, past the ends too. False without any preset that suits the target.
    bool LoadPresetAtOffset(YControlLink* owner, int32_t offset);
    bool LoadRandomPreset(YControlLink* owner);

    // Applies a mixture of presets. Returns what BreedPreset tells, 0 when the target refuses it.
    int32_t RandomizeFromPresets();

    // Adds the present settings at the top level of the library.
    void SaveNewPreset();

    YPresetLibrary GetLibrary() const; // not read yet, but it has taken in that of older versions
    YString GetPresetFileName() const { return key + "presets.xml"; }
    YString GetPresetFilePath() const;

    // As the effect calls it.
    void ApplyRandomPreset() override { RandomizeFromPresets(); }

    YEvent<YOnNotifyParams> OnPresetLoaded; // posted; the sender is the target
    const YString key;
    YPresetTarget& target;
    YSharedValue<int32_t>& currentPresetIndex;
    YControlLink* refreshControl = nullptr; // drawn anew after each preset; may be null

    // The exchange of presets with other users, of those libraries that have an address for it.
    YString exchangeURL;
    int32_t exchangeIntervalDays = 7;

    std::unique_ptr<YObject> presetWindow; // the one opened last

private:
    YSharedValue<int32_t> ownPresetIndex = 0;

    void TakeInOldLibrary() const;
    bool Apply(YXMLItem& preset, YControlLink* owner);
    void LoadCurrentPreset(const YArray<YXMLItem*>& presets, int64_t index, YControlLink* owner);
};
