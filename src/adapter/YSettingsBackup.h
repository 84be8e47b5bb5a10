#pragma once

#include "adapter/YSettingsOrigin.h"
#include "io/xml/YXMLItem.h"

#include <optional>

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
        origin.emplace(adapter);
    }

    bool CanRestore() const { return origin == YSettingsOrigin(adapter); }

    template <typename Load> void Restore(const Load& load)
    {
        if (CanRestore()) {
            origin.reset();
            load(settings);
        }
    }

private:
    const YAudioEffectPluginToAudioPluginAdapter& adapter;
    YXMLItem settings;
    std::optional<YSettingsOrigin> origin; // none without settings
};
