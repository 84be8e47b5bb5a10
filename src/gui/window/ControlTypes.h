#pragma once

#include "gfx/YRect.h"
#include "gfx/YVisualState.h"

// The small values that controls, layouts and styles hand to each other.

enum class YAxis { Horizontal, Vertical };

constexpr YAxis OtherAxis(YAxis axis)
{
    return axis == YAxis::Horizontal ? YAxis::Vertical : YAxis::Horizontal;
}

inline constexpr YAxis kAxes[] = {YAxis::Horizontal, YAxis::Vertical};

// For code that is the same along both axes.
constexpr int32_t& Along(YSize& pair, YAxis axis) { return axis == YAxis::Horizontal ? pair.x : pair.y; }
constexpr int32_t Along(const YSize& pair, YAxis axis) { return axis == YAxis::Horizontal ? pair.x : pair.y; }
constexpr int32_t& StartOf(YRect& rect, YAxis axis)
{
    return axis == YAxis::Horizontal ? rect.left : rect.top;
}
constexpr int32_t StartOf(const YRect& rect, YAxis axis)
{
    return axis == YAxis::Horizontal ? rect.left : rect.top;
}
constexpr int32_t& EndOf(YRect& rect, YAxis axis)
{
    return axis == YAxis::Horizontal ? rect.right : rect.bottom;
}
constexpr int32_t EndOf(const YRect& rect, YAxis axis)
{
    return axis == YAxis::Horizontal ? rect.right : rect.bottom;
}
constexpr int32_t LengthOf(const YRect& rect, YAxis axis)
{
    return EndOf(rect, axis) - StartOf(rect, axis) + 1;
}

// The directions in which a control can make use of more room.
struct YPlasticity {
    bool horizontal = false;
    bool vertical = false;

    bool operator==(const YPlasticity&) const = default;
    YPlasticity operator|(const YPlasticity& other) const
    {
        return {horizontal || other.horizontal, vertical || other.vertical};
    }
};

// The edges by which a window is resized.
struct YEdges {
    bool left = false;
    bool right = false;
    bool top = false;
    bool bottom = false;

    bool operator==(const YEdges&) const = default;
    bool Any() const { return left || right || top || bottom; }
};

// The standard buttons that a caption may show: {} is none, {.help = true} the help button alone.
struct YCaptionFlags {
    bool close = false;
    bool maximize = false;
    bool minimize = false;
    bool help = false;

    bool operator==(const YCaptionFlags&) const = default;
};

// A tool window has no entry in the taskbar.
enum class YWindowKind { Tool, Normal };

// What a request for help does where there is none.
enum class YMissingHelp { StaySilent, SaySo };
