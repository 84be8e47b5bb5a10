#pragma once

#include "core/YObject.h"

#include <memory>

// The presets of one part of an effect, as the effect itself needs them.
class YPluginPresets : public YObject {
public:
    virtual void ApplyRandomPreset() = 0;
};

// Refers to presets that may go with it. A copy never owns them.
class YPluginPresetsLink {
public:
    YPluginPresetsLink() = default;
    explicit YPluginPresetsLink(YPluginPresets* borrowed)
        : presets(borrowed)
    {
    }
    explicit YPluginPresetsLink(std::unique_ptr<YPluginPresets> owned)
        : owned(std::move(owned))
        , presets(this->owned.get())
    {
    }
    YPluginPresetsLink(const YPluginPresetsLink& other)
        : presets(other.presets)
    {
    }
    YPluginPresetsLink(YPluginPresetsLink&&) = default;
    YPluginPresetsLink& operator=(const YPluginPresetsLink& other)
    {
        if (other.presets != presets) {
            owned.reset();
            presets = other.presets;
        }
        return *this;
    }
    YPluginPresetsLink& operator=(YPluginPresetsLink&&) = default;

    YPluginPresets* Get() const { return presets; }

private:
    std::unique_ptr<YPluginPresets> owned;
    YPluginPresets* presets = nullptr;
};
