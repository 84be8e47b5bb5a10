#include "plugin/YAudioPluginHostSync.h"

#include <cmath>

YAudioPluginHostSync::YAudioPluginHostSync()
{
    length->asEnum.value = 9;
    phase->asFloat.value = 0.25;
}

double YAudioPluginHostSync::Compute()
{
    static constexpr double kTypeFactors[] = {1, 1.5, 4.0 / 3, 1.25};

    const int32_t typeIndex = type->asEnum.value;
    const bool isKnown = typeIndex >= 0 && typeIndex < static_cast<int32_t>(std::size(kTypeFactors));
    noteLength = std::ldexp(isKnown ? kTypeFactors[typeIndex] : 1, length->asEnum.value - 7);
    return noteLength;
}
