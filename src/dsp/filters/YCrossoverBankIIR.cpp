/*
 * Splits a signal into bands with recursive filters, one band per call. SetupIIRCrossover designs
 * a high-pass, a low-pass and an all-pass for each crossover, and SplitBandIIR chains those that a
 * band needs in a single path. Bands from the third on read an input that earlier calls for the
 * same block left in the channel's state, so each of them must be split once per block, in rising
 * order.
 */
#include "dsp/filters/YCrossoverBankIIR.h"

#include "dsp/filters/FilterDesigns.h"
#include "ipp/ipp.h"

using YAudioFilters::CrossoverGeneralizedType;
using YAudioFilters::FilterType;

namespace {

void SetupCascade(YCrossoverBankIIR::Cascade& cascade, FilterType type, int32_t sectionCount,
    double frequency, double sampleRate)
{
    cascade.count = sectionCount;
    for (int32_t i = 0; i < sectionCount; ++i) {
        cascade.sections[i].Setup(type, 0, frequency, sampleRate, ButterworthQ(sectionCount, i));
    }
}

} // namespace

void SetupIIRCrossover(
    YCrossoverBankIIR& bank, const YCrossoverLayout& layout, CrossoverGeneralizedType slope)
{
    if (bank.layout == layout && bank.slope == slope) {
        return;
    }
    // The slope and the sample rate go into all coefficients, so a change of either rules out
    // reuse.
    const bool isAllNew = bank.slope != slope || bank.layout.sampleRate != layout.sampleRate;
    const YCrossoverLayout old = std::exchange(bank.layout, layout);
    bank.slope = slope;
    for (int32_t i = 0; i < layout.GetCrossoverCount(); ++i) {
        const double frequency = layout.frequencies[i];
        // The old count matters: a frequency beyond it may be equal and yet never have been
        // designed.
        if (!isAllNew && i < old.GetCrossoverCount() && old.frequencies[i] == frequency) {
            continue;
        }
        const double sampleRate = layout.sampleRate;
        if (slope == CrossoverGeneralizedType::Slope12) {
            bank.highPass[i].count = bank.lowPass[i].count = bank.allPass[i].count = 1;
            // At a Q of 0.5 one section already is the Linkwitz-Riley filter of 12 dB per octave,
            // so SplitBandIIR runs it once.
            bank.highPass[i].sections[0].Setup(FilterType::HighPass, 0, frequency, sampleRate, 0.5);
            bank.lowPass[i].sections[0].Setup(FilterType::LowPass, 0, frequency, sampleRate, 0.5);
            bank.allPass[i].sections[0].Setup(FilterType::AllPass6, 0, frequency, sampleRate, 0.5);
            continue;
        }
        // The value of the slope serves as the number of sections, and a Cascade holds five.
        const int32_t sectionCount = static_cast<int32_t>(slope);
        SetupCascade(bank.highPass[i], FilterType::HighPass, sectionCount, frequency, sampleRate);
        SetupCascade(bank.lowPass[i], FilterType::LowPass, sectionCount, frequency, sampleRate);
        // The low-pass and the high-pass, each run twice, add up to this all-pass with the same
        // Qs.
        SetupCascade(bank.allPass[i], FilterType::AllPass, sectionCount, frequency, sampleRate);
    }
}

// Also covers bands that are not in use, which gives their sections memory ahead of the first
// block. The compensated samples can stay, since band 2 writes them before they are read.
void ResetIIRCrossoverChannel(YCrossoverChannelStateIIR& state)
{
    const auto reset = [](auto& runs) {
        for (auto& run : runs) {
            for (YIIRState<double>& section : run) {
                section.Reset();
            }
        }
    };
    for (auto& band : state.bands) {
        reset(band);
    }
    reset(state.allPass);
}

void SplitBandIIR(const YCrossoverBankIIR& bank, YCrossoverChannelStateIIR& state, int32_t band,
    const double* input, double* output, int32_t count)
{
    // Lower crossovers turn the phase of the bands below; this band has to follow them.
    if (band >= 2) {
        if (state.compensated.GetCount() < count) {
            state.compensated.SetCount(count);
        }
        double* const compensated = state.compensated.GetItems();
        // Band 2 puts the input behind all-pass 0, band 3 puts that result behind all-pass 1, and
        // so on.
        ApplyFilterCascade(bank.allPass[band - 2], state.allPass[band - 2], band == 2 ? input : compensated,
            compensated, count);
        input = compensated;
    }

    // Run twice, a Butterworth filter becomes a Linkwitz-Riley filter of twice the slope.
    const bool runsOnce = bank.slope == CrossoverGeneralizedType::Slope12;
    YFilterPath<double> path;
    YCrossoverChannelStateIIR::CascadeStates* states = state.bands[band];
    const auto add = [&](const YCrossoverBankIIR::Cascade& cascade) {
        path.Add(cascade, states[0]);
        if (!runsOnce) {
            path.Add(cascade, states[1]);
        }
        // Moves on by two even when only one was used. Band 1 of four keeps its high-pass in slots
        // 0 and 1 and its low-passes in 2 to 5. A band has at most five filters, which fill the
        // ten slots.
        states += 2;
    };
    if (band > 0) {
        add(bank.highPass[band - 1]);
    }
    // The bands below a crossover all pass its low-pass, so that their sum meets the high-pass of
    // the band above.
    for (int32_t i = band; i < bank.layout.GetCrossoverCount(); ++i) {
        add(bank.lowPass[i]);
    }
    path.Run(input, output, count);

    // At 12 dB per octave the two sides of a crossover are half a cycle apart and would cancel
    // where they meet. Odd bands are flipped here; from band 2 on, each first-order all-pass adds
    // a flip of its own at low frequencies, which keeps the signs alternating correctly.
    if (runsOnce && band % 2 == 1) {
        ippsMulC_64f_I(-1, output, count);
    }
}
