/*
 * Maps the fields of the bands to values from 0 to 1 and to text, in both directions. An index is
 * split into a band and a kind; the free functions then convert the one field that the kind picks.
 * Changes from a host go into the band and the filters under the equalizer's lock, and the
 * listener hears of them after that. Reports in the other direction compare the bands with the
 * values reported last and pass on the differences.
 */
#include "dsp/equalizer/YEqualizerBase.h"

#include "core/Globals.h"
#include "core/text/NumberText.h"
#include "core/text/YFormatter.h"
#include "dsp/equalizer/BandTexts.h"
#include "values/ValueText.h"

#include <algorithm>

using BandPoint = YEqualizerBase::BandPoint;
using Kind = YEqualizerBase::BandParameterKind;

// The parameters of one band.

static constexpr double kLogFrequencyRange = LogFrequencyMax - LogFrequencyMin;
static constexpr double kGainRange = 2 * YEqualizerBase::kHighestGain;
// The all-pass types have higher numbers, so a value of 1 ends at the notch and automation cannot
// reach them.
static constexpr double kLastType = static_cast<int32_t>(YAudioFilters::FilterType::Notch);
static constexpr double kSemitonesRange = BandPoint::kMostSemitones - 1;

// The inverse of SetValue; the two must change together. A gain of 6 dB gives (6 + 24) / 48 =
// 0.625, a harmonics depth of 0 gives 0.5.
static double GetValue(const BandPoint& band, Kind kind)
{
    switch (kind) {
    case Kind::Enable: return band.enabled;
    case Kind::Frequency: return (band.x - LogFrequencyMin) / kLogFrequencyRange;
    case Kind::Gain: return (band.y + YEqualizerBase::kHighestGain) / kGainRange;
    case Kind::Q: return band.width;
    case Kind::Type: return static_cast<int32_t>(band.type) / kLastType;
    case Kind::Harmonics: return (band.harmonicsDepth + 1) / 2;
    case Kind::HarmonicsSemitones: return (band.harmonicsSemitones - 1) / kSemitonesRange;
    }
    return 0;
}

// What is no number becomes 0: once in a filter, it would never leave it.
static double LimitTo01(double value) { return value > 0 ? std::min(value, 1.0) : 0; }

static void SetValue(BandPoint& band, Kind kind, double value)
{
    // Limited first, so that no field can leave its range: 1.5 for the gain becomes 1 and then 48
    // * 1 - 24 = 24 dB.
    value = LimitTo01(value);
    switch (kind) {
    case Kind::Enable: band.enabled = value >= 0.5; break;
    case Kind::Frequency: band.x = LogFrequencyMin + kLogFrequencyRange * value; break;
    case Kind::Gain: band.y = kGainRange * value - YEqualizerBase::kHighestGain; break;
    case Kind::Q: band.width = value; break;
    case Kind::Type:
        // Rounds to the nearest type. The labels in BandTexts.cpp put the notch at 8, so 0.3 gives
        // 2.4 and thus type 2, the high shelf.
        band.type =
            static_cast<YAudioFilters::FilterType>(static_cast<int32_t>(RoundHalfUp(kLastType * value)));
        break;
    case Kind::Harmonics: band.harmonicsDepth = 2 * value - 1; break;
    case Kind::HarmonicsSemitones: band.harmonicsSemitones = kSemitonesRange * value + 1; break;
    }
}

// Takes a band and not a value, so that the current setting and a value that is merely tried out
// get their text in the same way.
static YString FormatValue(const BandPoint& band, Kind kind)
{
    switch (kind) {
    case Kind::Enable: return band.enabled ? "On" : "Off";
    case Kind::Frequency: return FormatFrequencyLog(band.x);
    case Kind::Gain: return FormatText("{+0.2} dB", band.y);
    case Kind::Q: return DoubleToString(WidthToQ(band.width), 6);
    case Kind::Type: return GetFilterTypeLabel(band.type);
    case Kind::Harmonics: return FormatPercents(band.harmonicsDepth);
    case Kind::HarmonicsSemitones: return FormatText("{0.2}", band.harmonicsSemitones);
    }
    return {};
}

// The result may lie outside 0 to 1, and the caller has to limit it: 30 dB gives 54 / 48 = 1.125.
static double ParseValue(Kind kind, const YString& text)
{
    switch (kind) {
    case Kind::Enable: return ReadSwitch(text);
    case Kind::Frequency: return (kFrequencyLogUnit.read(text) - LogFrequencyMin) / kLogFrequencyRange;
    case Kind::Gain: return (ReadNumber(text) + YEqualizerBase::kHighestGain) / kGainRange;
    case Kind::Q: return QToWidth(ReadNumber(text));
    case Kind::Type: return 0;
    case Kind::Harmonics: return (kPercentsUnit.read(text) + 1) / 2;
    case Kind::HarmonicsSemitones: return (ReadNumber(text) - 1) / kSemitonesRange;
    }
    return 0;
}

// Call it after FindBand has accepted the index, since a negative one would leave a negative
// remainder. Index 23 is 3 * 7 + 2, the gain of the fourth band.
static Kind GetKind(int32_t index)
{
    return static_cast<Kind>(index % YEqualizerBase::AutomationAdapterType::kKindCount);
}

YEqualizerBase::AutomationAdapterType::AutomationAdapterType(YEqualizerBase& equalizer)
    : equalizer(equalizer)
{
    // No parameter has the value -1, so the first report of each one gets through unless
    // MarkAllReported came before.
    std::fill(std::begin(reportedValues), std::end(reportedValues), -1);
}

BandPoint* YEqualizerBase::AutomationAdapterType::FindBand(int32_t index) const
{
    return index >= 0 && index < kParameterCount ? &equalizer.bands[index / kKindCount] : nullptr;
}

void YEqualizerBase::AutomationAdapterType::SetParameter(int32_t index, double value, bool silent)
{
    BandPoint* const band = FindBand(index);
    if (!band) {
        return;
    }
    {
        const YLockGuard guard(equalizer.lock);
        SetValue(*band, GetKind(index), value);
        // The band keeps the new value, and the next call of UpdateFilters takes it into the
        // filters.
        if (silent) {
            return;
        }
        // YEqualizerProcessor takes the same lock again in here, so it must be a lock that one
        // thread may take twice.
        equalizer.UpdateFilters();
    }
    // Stands outside the block above, so that the listener does not run while this method holds
    // the lock.
    if (listener) {
        listener->RequestAutomationUpdate();
    }
}

double YEqualizerBase::AutomationAdapterType::GetParameter(int32_t index) const
{
    const BandPoint* const band = FindBand(index);
    return band ? GetValue(*band, GetKind(index)) : 0;
}

YString YEqualizerBase::AutomationAdapterType::GetParameterName(int32_t index) const
{
    // In the order of BandParameterKind, whose number is the index.
    static constexpr const char* names[kKindCount] = {
        "Enable", "Frequency", "Gain", "Q", "Type", "Harmonics", "Harmonics semitones"};
    if (!FindBand(index)) {
        return {};
    }
    const int32_t number = index / kKindCount + 1;
    // The number stands at both ends: index 23 gives "Equalizer band 4 - Gain 4".
    return FormatText("Equalizer band {0} - {1} {2}", number, names[index % kKindCount], number);
}

YString YEqualizerBase::AutomationAdapterType::GetParameterValueName(int32_t index) const
{
    const BandPoint* const band = FindBand(index);
    return band ? FormatValue(*band, GetKind(index)) : YString();
}

YString YEqualizerBase::AutomationAdapterType::GetParameterValueNameFrom01(int32_t index, double value) const
{
    if (!FindBand(index)) {
        return {};
    }
    // A band of its own takes the value, so the equalizer stays as it is. Only the field of this
    // kind is set and then read.
    BandPoint band;
    SetValue(band, GetKind(index), value);
    return FormatValue(band, GetKind(index));
}

double YEqualizerBase::AutomationAdapterType::ParseParameterValueName(
    int32_t index, const YString& text) const
{
    return FindBand(index) ? LimitTo01(ParseValue(GetKind(index), text)) : 0;
}

// A switch and a list of types have nothing in between: a ramp from peak to notch would run
// through all the types between them.
bool YEqualizerBase::AutomationAdapterType::CanInterpolate(int32_t index) const
{
    return FindBand(index) && GetKind(index) != Kind::Enable && GetKind(index) != Kind::Type;
}

// Both ends of the range count, in the order of the enum. The band must exist, as reportedValues
// is indexed without a check. Without a listener nothing is noted, so the differences remain for a
// later report.
void YEqualizerBase::AutomationAdapterType::ReportChangedParameters(int32_t band, Kind first, Kind last)
{
    if (!listener) {
        return;
    }
    const int32_t start = band * kKindCount;
    for (int32_t i = start + static_cast<int32_t>(first); i <= start + static_cast<int32_t>(last); ++i) {
        const double value = GetParameter(i);
        if (value != reportedValues[i]) {
            // Noted before the call, so that a report started from within the listener does not
            // send the same value again.
            reportedValues[i] = value;
            listener->OnParameterChange(i, value);
        }
    }
}

void YEqualizerBase::AutomationAdapterType::MarkAllReported()
{
    for (int32_t i = 0; i < kParameterCount; ++i) {
        reportedValues[i] = GetParameter(i);
    }
}
