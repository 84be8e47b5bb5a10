#pragma once

#include "gfx/YVisualState.h"

#include <optional>
#include <utility>

// The columns of a page that shows widgets in all their states.
inline const std::pair<const char*, std::optional<YVisualState>> kPoses[] = {
    {"At rest", std::nullopt},
    {"Hot", YVisualState{.enabled = true, .hot = true}},
    {"Focused", YVisualState{.enabled = true, .focused = true}},
    {"Pressed", YVisualState{.enabled = true, .focused = true, .hot = true, .pressed = true}},
    {"Disabled", YVisualState{}},
};

// A working control that may keep the look of one state.
template <typename Control> class YPosed : public Control {
public:
    using Control::Control;

    YVisualState GetVisualState() const override
    {
        const YVisualState own = Control::GetVisualState();
        YVisualState shown = pose.value_or(own);
        shown.pressed |= own.pressed; // as a button that is switched on
        return shown;
    }

    std::optional<YVisualState> pose;
};
