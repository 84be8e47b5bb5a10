/*
 * Sets the gain factors of all channels back to 1, no reduction.
 */
#include "plugin/YPluginInfo.h"

void YPluginEnvironment::ResetChannelFactors()
{
    for (YSharedValue<double>& factor : channelFactors) {
        factor = 1.0;
    }
}
