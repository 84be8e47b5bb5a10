/*
 * Pairs the adapter's count of loaded states with its active slot.
 */
#include "adapter/YSettingsBackup.h"

#include "adapter/YEffectAdapter.h"

YSettingsBackup::Origin YSettingsBackup::GetPresentOrigin() const
{
    return {adapter.loadedStateCount, adapter.GetActiveSlot()};
}
