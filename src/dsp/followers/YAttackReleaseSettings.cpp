/*
 * Puts the follower's settings back to their defaults and passes them, all but the sample rate, to
 * a store context under fixed names.
 */
#include "dsp/followers/YAttackReleaseSettings.h"

#include "io/xml/StoredNumbers.h"
#include "values/StoredNames.h"

void YAttackReleaseSettings::Reset()
{
    // Assigning a fresh object also covers members added later, but it would take the rate along.
    const double keptRate = sampleRate;
    *this = {};
    sampleRate = keptRate;
}

void YAttackReleaseSettings::Store(const YStoreContext& context)
{
    StoreKeptSetting(context, "Attack", attack);
    StoreKeptSetting(context, "Release", release);
    StoreKeptNumber(context, "AutoReleaseSpeed", autoReleaseSpeed);
    StoreKeptNumber(context, "Threshold", threshold);
    StoreKeptSetting(context, "RMSLength", rmsLength);
    StoreKeptSetting(context, "PeakHold", peakHold);
    StoreKeptFlag(context, "TrueRMS", trueRMS);
    StoreKeptName(context, "ReleaseTimeMode", releaseTimeMode);
    StoreKeptName(context, "AttackMode", attackMode, YAttackReleaseMode::Fast);
    StoreKeptName(context, "ReleaseMode", releaseMode, YAttackReleaseMode::Fast);
}
