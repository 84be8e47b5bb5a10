#pragma once

#include "values/YIdentifierTable.h"

// Which part of the sound the plug-in processes; the rest passes with the same delay.
enum class YChannelMode : int32_t {
    LeftAndRight,
    Left,
    Right,
    Mid,
    Side,
    MidAndSide,
    LeftAndNegatedRight,
    Surround
};
const YIdentifierTable& IdentifiersOf(YChannelMode);
inline constexpr YIdentifierParser<YChannelMode> ParseChannelMode;
inline constexpr YIdentifierName<YChannelMode> GetChannelModeName;

struct YChannelModeCounts {
    int32_t processed; // channels of a group that the plug-in gets
    int32_t streams; // channels of a group that the mode deals with
};
YChannelModeCounts CountChannels(YChannelMode mode);
constexpr bool IsMidSideMode(YChannelMode mode)
{
    return mode == YChannelMode::Mid || mode == YChannelMode::Side || mode == YChannelMode::MidAndSide;
}
