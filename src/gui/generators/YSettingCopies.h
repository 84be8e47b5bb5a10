#pragma once

#include "gui/generators/YFieldCopy.h"

#include <algorithm>
#include <limits>
#include <memory>
#include <vector>

// The field copies of a window, each tied to its setting. The caller holds the sound's lock for Read and
// Write.
class YSettingCopies {
public:
    // Until the first Read the copy holds `initial`, which a value that is made over it takes for its
    // default. A setting below `least` shows as that, and stays as it is.
    template <typename Shown, typename Setting>
    Shown* Add(Setting& setting, Shown initial, Shown least = std::numeric_limits<Shown>::lowest())
    {
        auto copy = std::make_unique<Copy<Shown, Setting>>(setting, initial, least);
        Shown* const shown = &copy->field.shown;
        copies.push_back(std::move(copy));
        return shown;
    }

    void Read()
    {
        for (const auto& copy : copies) {
            copy->Read();
        }
    }

    // Only what the user has changed: the rest may have been automated since it was read.
    void Write()
    {
        for (const auto& copy : copies) {
            copy->Write();
        }
    }

private:
    struct AnyCopy {
        virtual ~AnyCopy() = default;
        virtual void Read() = 0;
        virtual void Write() = 0;
    };

    template <typename Shown, typename Setting> struct Copy final : AnyCopy {
        Copy(Setting& setting, Shown initial, Shown least)
            : setting(setting)
            , field(initial)
            , least(least)
        {
        }
        void Read() override { field.Follow(std::max(least, static_cast<Shown>(setting))); }
        void Write() override
        {
            if (field.IsEdited()) {
                setting = field.TakeEdit();
            }
        }

        Setting& setting;
        YFieldCopy<Shown> field;
        const Shown least;
    };

    std::vector<std::unique_ptr<AnyCopy>> copies;
};
