/*
 * Translates the settings into three cascades of filter sections: bands, high-pass and low-pass.
 * UpdateFilters empties them and refills them for one of three cases: listening to a range,
 * auto-listening to one band, or the whole equalizer. AddFilters then adds them to the path of a
 * channel together with that channel's state. Both hold the lock, so a path never gets half-built
 * cascades. SetSampleRate has to come first, since the sections are computed from the rate.
 */
#include "dsp/equalizer/YEqualizerProcessor.h"

#include "dsp/equalizer/BandTexts.h"

#include <algorithm>
#include <cmath>

using YAudioFilters::FilterType;

void YEqualizerChannelState::Reset()
{
    // Generic because the arrays differ in length; taking them by reference keeps the length for
    // the loop.
    const auto reset = [](auto& states) {
        for (YIIRState<float>& state : states) {
            state.Reset();
        }
    };
    reset(bands);
    reset(highPass);
    reset(lowPass);
}

YEqualizerProcessor::YEqualizerProcessor()
{
    filters.bands.count = filters.highPass.count = filters.lowPass.count = 0;
}

void YEqualizerProcessor::SetSampleRate(double newSampleRate)
{
    const YLockGuard guard(lock);
    sampleRate = newSampleRate;
    gainScale = 1;
    // Later reports then name only what changes from here on.
    automationAdapter.MarkAllReported();
    UpdateFilters();
}

void YEqualizerProcessor::UpdateFilters()
{
    const YLockGuard guard(lock);
    // A cascade that is not filled below stays empty, so both cuts are out while listening or
    // auto-listening.
    filters.bands.count = filters.highPass.count = filters.lowPass.count = 0;

    if (listening) {
        AddSection(FilterType::BandPass, 0, listenFrequency, WidthToQ(listenWidth));
    } else if (IsAutoListening()) {
        // IsAutoListening rules out a negative index, and the minimum one past the last band.
        AddBandSections(bands[std::min(selectedBand, kBandCount - 1)]);
    } else {
        for (const BandPoint& band : bands) {
            AddBandSections(band);
        }
        SetupCuts();
    }
}

// A cut at the end of the axis is off.
void YEqualizerProcessor::SetupCuts()
{
    if (highPassFrequency) {
        const double frequency = std::pow(10, *highPassFrequency);
        // A limit in Hz needs no exact match with the end of the axis after the power: everything
        // below 21 Hz counts as off.
        if (frequency >= 21) {
            SetupHighPassCascade(filters.highPass, frequency, sampleRate, static_cast<int32_t>(highPassType));
        }
    }
    if (lowPassFrequency) {
        const double frequency = std::pow(10, *lowPassFrequency);
        if (frequency <= 19999) {
            SetupLowPassCascade(filters.lowPass, frequency, sampleRate, static_cast<int32_t>(lowPassType));
        }
    }
}

// The count is not checked here. A clamped band needs at most 1 + 16 sections, so six bands take 6
// * 17 = 102 of the 104 places.
YAudioFilters::Filter<double>& YEqualizerProcessor::AddSection(
    FilterType type, double gainDb, double frequency, double q)
{
    YAudioFilters::Filter<double>& section = filters.bands.sections[filters.bands.count++];
    section.Setup(type, gainDb, frequency, sampleRate, q);
    return section;
}

void YEqualizerProcessor::AddBandSections(const BandPoint& band)
{
    if (!band.enabled || gainScale <= 1e-20) {
        return;
    }
    // Peak and the two shelves come first in the enum.
    const bool hasGain = band.type <= FilterType::HighShelf;
    if (IsAutoListening() && (hasGain || band.type == FilterType::Notch)) {
        AddDifference(band);
    } else if (hasGain) {
        AddHarmonics(band);
    } else {
        const double frequency = std::pow(10, band.x);
        // The first section is always there, while each repeat has a switch: order 3 with
        // harmonics[1] off gives three sections instead of four.
        for (int32_t i = 0; i <= band.order; ++i) {
            if (i == 0 || band.harmonics[i - 1]) {
                AddSection(band.type, 0, frequency, WidthToQ(band.width));
            }
        }
    }
}

// What the band adds to the sound or takes away from it: H - 1.
void YEqualizerProcessor::AddDifference(const BandPoint& band)
{
    // The added 1 makes up for the 1 taken off below, so a band at 0 dB can be heard too. At 6 dB
    // the factor is about 2, and the section is set up for about 3, or 9.5 dB.
    const double gain = std::pow(10, gainScale * band.y / 20) + 1;
    YAudioFilters::Filter<double>& section =
        AddSection(band.type, 20 * std::log10(gain), std::pow(10, band.x), WidthToQ(band.width));
    // Takes the denominator 1 + a1 + a2 from the numerator, term by term. The feedback
    // coefficients are kept negated, hence the plus signs.
    section.b0 -= 1;
    section.b1 += section.negA1;
    section.b2 += section.negA2;
}

void YEqualizerProcessor::AddHarmonics(const BandPoint& band)
{
    const double interval = std::exp2(band.harmonicsSemitones / 12);
    const double bandFrequency = std::pow(10, band.x);
    double frequency = bandFrequency;
    double gain = gainScale * band.y;
    double q = WidthToQ(band.width);
    for (int32_t i = 0; i <= band.harmonicsMaxCount; ++i) {
        if (i == 0 || band.harmonics[i - 1]) {
            AddSection(band.type, gain, frequency, q);
        }
        // Falls with each step, even past a harmonic that is switched off. A depth of -0.5 turns
        // 12 dB into -6 and then 3; a depth of 0 ends the loop after the band itself.
        gain *= band.harmonicsDepth;
        if (std::abs(gain) < 0.001) {
            break;
        }
        if (band.harmonicsLinear) {
            // At 12 semitones the interval is 2 and the exponent 1, which gives 2, 3, 4 times the
            // band's frequency. At 24 semitones the exponent is 3: 8, 27, 64 times.
            frequency = std::pow(i + 2, interval - 1) * bandFrequency;
            // Goes a tenth of the way to 20 each time, from 1 to 2.9 to 4.61, so higher multiples,
            // which lie closer together on a logarithmic axis, get narrower.
            q += (20 - q) * 0.1;
        } else {
            frequency *= interval;
        }
        // Filters cannot work from half the sample rate upwards, and later harmonics lie higher
        // still.
        if (frequency >= sampleRate / 2) {
            break;
        }
    }
}

void YEqualizerProcessor::AddFilters(YFilterPath<float>& path, YEqualizerChannelState& state) const
{
    const YLockGuard guard(lock);
    if (bandsOn) {
        path.Add(filters.bands, state.bands);
    }
    path.Add(filters.highPass, state.highPass);
    path.Add(filters.lowPass, state.lowPass);
}
