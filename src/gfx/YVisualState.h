#pragma once

// What a style draws a control, or a part of one, by.
struct YVisualState {
    bool enabled = false;
    bool focused = false;
    bool hot = false;
    bool pressed = false;

    bool operator==(const YVisualState&) const = default;
};
