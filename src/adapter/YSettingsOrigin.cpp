/*
 * Copies the load count and the active slot for later comparison.
 */
#include "adapter/YSettingsOrigin.h"

#include "adapter/YEffectAdapter.h"

YSettingsOrigin::YSettingsOrigin(const YEffectAdapter& adapter)
    : loadedStateCount(adapter.loadedStateCount)
    , slot(adapter.GetActiveSlot())
{
}
