#pragma once

#include "io/xml/YXMLItem.h"

// The settings from before the last random click. A click with Shift brings them back, once.
class YSettingsBackup {
public:
    template <typename Save> void Keep(const Save& save)
    {
        settings.Clear();
        save(settings);
        isKept = true;
    }

    template <typename Load> void Restore(const Load& load)
    {
        if (isKept) {
            isKept = false;
            load(settings);
        }
    }

private:
    YXMLItem settings;
    bool isKept = false;
};
