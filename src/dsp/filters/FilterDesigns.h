#pragma once

#include "dsp/filters/YAudioFilters.h"

// Filters whose shape is fixed, but for a frequency or a slope.

// The Q of section `index` of a Butterworth filter of `sectionCount` sections, the highest first.
double ButterworthQ(int32_t sectionCount, int32_t index);

// A low or high cut: slope 0 gives 6 dB per octave, 1 to 10 give 12 dB each.
using CutFilterCascade = YFilterCascade<10>;
void SetupLowPassCascade(CutFilterCascade& cascade, double frequency, double sampleRate, int32_t slope);
void SetupHighPassCascade(CutFilterCascade& cascade, double frequency, double sampleRate, int32_t slope);

// How loud sound is to the ear, close to the K-weighting of ITU-R BS.1770.
void SetupLoudnessWeighting(YFilterCascade<2>& cascade, double sampleRate);

struct YFilterTableRow {
    double q;
    YAudioFilters::FilterType type;
    double logFrequency; // log10 of Hz
    double gainDb;
};
extern const YFilterTableRow kPsychoAcousticPrefilter[4];

// A section whose frequency lies above half the sample rate passes everything.
void SetupFilterBankFromTable(
    YFilterCascade<4>& cascade, double sampleRate, const YFilterTableRow (&table)[4]);

// Two chains of all-passes whose outputs are a quarter of a cycle apart: the even sections give the first
// output, the odd ones the second, which leads. Within 1.1 degrees from 50 Hz to 18 kHz at 44100 Hz.
using YPhaseSplitBank = YAudioFilters::Filter<double>[8];
void SetupPhaseSplitBank(YPhaseSplitBank& bank, double sampleRate);

// The source may be the first output.
void ApplyPhaseSplitPair(const YPhaseSplitBank& bank, YIIRState<float> (&states)[8], const float* source,
    float* first, float* second, int32_t sampleCount);
