#pragma once

#include "dsp/equalizer/YEqualizerBase.h"
#include "dsp/filters/FilterDesigns.h"

// What one channel remembers of an equalizer's filters.
struct YEqualizerChannelState {
    void Reset(); // makes all memory, so that the audio thread need not

    YIIRState<float> bands[104];
    YIIRState<float> highPass[10];
    YIIRState<float> lowPass[10];
};

// Turns the settings of an equalizer into filters.
class YEqualizerProcessor final : public YEqualizerBase {
public:
    YEqualizerProcessor();

    // Due before the first block. The host is taken to know all parameters then.
    void SetSampleRate(double newSampleRate);

    void UpdateFilters() override; // allocates nothing

    // Appends the filters of a channel to its path. Only this takes the lock: the path then runs on its own
    // coefficients.
    void AddFilters(YFilterPath<float>& path, YEqualizerChannelState& state) const;

    // The filters as they run, one after the other; read them under the lock.
    struct Filters {
        YFilterCascade<104> bands; // six times a band and its 16 harmonics at most
        CutFilterCascade highPass;
        CutFilterCascade lowPass;
    };
    const Filters& GetFilters() const { return filters; }

    float gainScale = 1; // of the gain of all bands; without gain no band acts
    bool bandsOn = true; // the cuts run without them

private:
    bool IsAutoListening() const { return autoListenEnabled && selectedBand >= 0; }
    void AddBandSections(const BandPoint& band);
    void AddDifference(const BandPoint& band);
    void AddHarmonics(const BandPoint& band);
    YAudioFilters::Filter<double>& AddSection(
        YAudioFilters::FilterType type, double gainDb, double frequency, double q);
    void SetupCuts();

    double sampleRate = 0;
    Filters filters;
};
