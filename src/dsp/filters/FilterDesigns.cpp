/*
 * Turns a frequency, a slope or a table of fixed settings into coefficients for chains of filter
 * sections. The setup functions end in Setup or SetIdentity of a section and touch no sample
 * memory, so a running state picks up the result when it next syncs with its section.
 * ApplyPhaseSplitPair alone handles samples.
 */
#include "dsp/filters/FilterDesigns.h"

#include <cmath>
#include <numbers>

using YAudioFilters::FilterType;

// Two sections get 1.307 and 0.541, a single one gets 0.707. The count must be at least 1, as it
// divides the angle.
double ButterworthQ(int32_t sectionCount, int32_t index)
{
    return 1 / (2 * std::sin((2 * index + 1) * std::numbers::pi / (4 * sectionCount)));
}

namespace {

void SetupCutCascade(CutFilterCascade& cascade, FilterType firstOrder, FilterType secondOrder,
    double frequency, double sampleRate, int32_t slope)
{
    if (slope == 0) {
        cascade.count = 1;
        // First-order coefficients depend on the frequency alone; the Q is merely stored.
        cascade.sections[0].Setup(firstOrder, 0, frequency, sampleRate, std::numbers::sqrt2 / 2);
        return;
    }
    // The slope is also the section count, so it must not exceed the ten sections that the cascade
    // holds.
    cascade.count = slope;
    for (int32_t i = 0; i < slope; ++i) {
        cascade.sections[i].Setup(secondOrder, 0, frequency, sampleRate, ButterworthQ(slope, i));
    }
}

} // namespace

void SetupLowPassCascade(CutFilterCascade& cascade, double frequency, double sampleRate, int32_t slope)
{
    SetupCutCascade(cascade, FilterType::LowPass6, FilterType::LowPass, frequency, sampleRate, slope);
}

void SetupHighPassCascade(CutFilterCascade& cascade, double frequency, double sampleRate, int32_t slope)
{
    SetupCutCascade(cascade, FilterType::HighPass6, FilterType::HighPass, frequency, sampleRate, slope);
}

void SetupLoudnessWeighting(YFilterCascade<2>& cascade, double sampleRate)
{
    cascade.count = 2;
    cascade.sections[0].Setup(FilterType::HighShelf, 4, 1501.5, sampleRate, 0.7072);

    auto& highPass = cascade.sections[1];
    highPass.Setup(FilterType::HighPass, 0, 38.05, sampleRate, 0.5);
    // About 0.043 dB. Scaling b0 to b2 alone changes the level and leaves the poles in place. It
    // has to follow Setup directly, because it does not step changeCounter: a state synced in
    // between would keep the unscaled coefficients.
    const double gain = std::pow(10, 0.00216);
    highPass.b0 *= gain;
    highPass.b1 *= gain;
    highPass.b2 *= gain;
}

const YFilterTableRow kPsychoAcousticPrefilter[4] = {
    {0.273167, FilterType::HighPass, 1.973123, 0},
    {0.457839, FilterType::LowShelf, 1.347759, -17.494531},
    {2.248291, FilterType::Peak, 3.137128, -3},
    {0.41, FilterType::HighShelf, 3.805944, 13.152},
};

void SetupFilterBankFromTable(
    YFilterCascade<4>& cascade, double sampleRate, const YFilterTableRow (&table)[4])
{
    for (int32_t i = 0; i < cascade.count; ++i) {
        const YFilterTableRow& row = table[i];
        const double frequency = std::pow(10, row.logFrequency);
        // The last row of kPsychoAcousticPrefilter lies near 6397 Hz, so at 11025 Hz, where half
        // the rate is 5512.5, it becomes an identity.
        if (frequency > sampleRate / 2) {
            cascade.sections[i].SetIdentity();
        } else {
            cascade.sections[i].Setup(row.type, row.gainDb, frequency, sampleRate, row.q);
        }
    }
}

void SetupPhaseSplitBank(YPhaseSplitBank& bank, double sampleRate)
{
    static constexpr struct {
        double frequency, q;
    } table[] = {
        {11629.519168, 0.089854},
        {14284.124297, 0.186869},
        {13678.52373, 0.282245},
        {16529.744963, 0.106929},
        {10391.091572, 0.365443},
        {15265.468762, 0.432385},
        {72.411621, 0.289566},
        {222.787805, 0.342432},
    };
    for (int32_t i = 0; i < 8; ++i) {
        bank[i].Setup(FilterType::AllPass, 0, table[i].frequency, sampleRate, table[i].q);
    }
}

void ApplyPhaseSplitPair(const YPhaseSplitBank& bank, YIIRState<float> (&states)[8], const float* source,
    float* first, float* second, int32_t sampleCount)
{
    YFilterPath<float> evenSections, oddSections;
    for (int32_t i = 0; i < 8; i += 2) {
        evenSections.Add(bank[i], states[i]);
        oddSections.Add(bank[i + 1], states[i + 1]);
    }
    // The odd sections go first: when source and first are the same array, the even ones overwrite
    // the input. So second must not share the source's array.
    oddSections.Run(source, second, sampleCount);
    evenSections.Run(source, first, sampleCount);
}
