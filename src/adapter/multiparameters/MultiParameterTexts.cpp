/*
 * Reads and writes the texts of a multiparameter under its lock: reading copies all three at one
 * moment, writing sets the one that `field` points to and updates the captions.
 */
#include "adapter/multiparameters/MultiParameterTexts.h"

#include "adapter/YEffectAdapter.h"

YMultiParameterTexts GetMultiParameterTexts(const YMultiParameter& multiParameter)
{
    const YLockGuard guard(multiParameter.GetLock());
    return {multiParameter.name, multiParameter.group, multiParameter.info};
}

void SetMultiParameterText(
    YMultiParameter& multiParameter, YString YMultiParameter::*field, const YString& text)
{
    const YLockGuard guard(multiParameter.GetLock());
    multiParameter.*field = text;
    multiParameter.owner->UpdateMultiParameterCaptions();
}
