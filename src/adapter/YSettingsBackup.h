#pragma once

#include "io/xml/YXMLItem.h"

class YAudioEffectPluginToAudioPluginAdapter;

// The settings from before the last random click. A click with Shift brings them back, once, but not into
// another slot or another project.
class YSettingsBackup {
public:
    explicit YSettingsBackup(const YAudioEffectPluginToAudioPluginAdapter& adapter)
        : adapter(adapter)
    {
    }

    template <typename Save> void Keep(const Save& save)
    {
        settings.Clear();
        save(settings);
        origin = GetPresentOrigin();
        isKept = true;
    }

    bool CanRestore() const { return isKept && origin == GetPresentOrigin(); }

    template <typename Load> void Restore(const Load& load)
    {
        if (CanRestore()) {
            isKept = false;
            load(settings);
        }
    }

private:
    struct Origin {
        uint32_t loadedStateCount = 0;
        int32_t slot = 0;
        bool operator==(const Origin&) const = default;
    };
    Origin GetPresentOrigin() const;

    const YAudioEffectPluginToAudioPluginAdapter& adapter;
    YXMLItem settings;
    Origin origin;
    bool isKept = false;
};
