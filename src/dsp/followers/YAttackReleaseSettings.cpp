#include "dsp/followers/YAttackReleaseSettings.h"

#include "io/xml/StoredNumbers.h"

namespace {

template <typename Mode>
void StoreMode(const YStoreContext& context, const YString& name, Mode& mode, Mode unknown)
{
    if (context.IsStoring()) {
        context.item->SetAttribute(name, YIdentifierName<Mode>()(mode));
    } else if (context.item->HasAttribute(name)) {
        mode = YIdentifierParser<Mode>()(context.item->GetCachedAttribute(), unknown);
    }
}

} // namespace

void YAttackReleaseSettings::Reset()
{
    const double keptRate = sampleRate;
    *this = {};
    sampleRate = keptRate;
}

void YAttackReleaseSettings::Store(const YStoreContext& context)
{
    StoreKeptNumber(context, "Attack", attack);
    StoreKeptNumber(context, "Release", release);
    StoreKeptNumber(context, "AutoReleaseSpeed", autoReleaseSpeed);
    StoreKeptNumber(context, "Threshold", threshold);
    StoreKeptNumber(context, "RMSLength", rmsLength);
    StoreKeptNumber(context, "PeakHold", peakHold);
    StoreKeptFlag(context, "TrueRMS", trueRMS);
    StoreMode(context, "ReleaseTimeMode", releaseTimeMode, YReleaseTimeMode::Manual);
    StoreMode(context, "AttackMode", attackMode, YAttackReleaseMode::Fast);
    StoreMode(context, "ReleaseMode", releaseMode, YAttackReleaseMode::Fast);
}
