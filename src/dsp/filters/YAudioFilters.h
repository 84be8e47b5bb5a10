#pragma once

#include "values/SoundIdentifiers.h"

#include <memory>
#include <type_traits>

struct IppsIIRState64f_32f;
struct IppsIIRState_64f;

// Recursive filters: sections, the memory that a channel keeps for each, and the paths that run blocks
// through them.

namespace YAudioFilters {

template <typename Number> struct Filter;

// A section of the second or the first order with the settings that it was designed for.
template <> struct Filter<double> {
    // A second-order section at or above half the sample rate acts as one just below it.
    void Setup(FilterType type, double gainDb, double frequency, double sampleRate, double q);

    // From `type`, `cosW0` and `alpha`. Throws "Invalid filter type." for types of the first order.
    void ComputeBiquadCoefficients(double linearGain);

    // Passes everything unchanged, whatever it was designed for.
    void SetIdentity();

    double cosW0 = 0;
    double alpha = 0;
    int32_t changeCounter = 0; // tells the states of this section to take its coefficients again
    FilterType type = FilterType::Peak;
    double gainDb = 0;
    double frequency = 0;
    double sampleRate = 0;
    double q = 0;

    // y = b0 x + b1 x[-1] + b2 x[-2] + negA1 y[-1] + negA2 y[-2]
    double b0 = 0;
    double b2 = 0;
    double negA2 = 0;
    double b1 = 0;
    double negA1 = 0;
};

} // namespace YAudioFilters

// Sections that run one after the other.
template <int32_t Capacity> struct YFilterCascade {
    YAudioFilters::Filter<double> sections[Capacity];
    int32_t count = Capacity;
};

// What one channel remembers of one section. Samples are float or double, the memory is always double.
template <typename Sample> class YIIRState {
public:
    using Biquad = std::conditional_t<std::is_same_v<Sample, float>, IppsIIRState64f_32f, IppsIIRState_64f>;

    // Forgets everything. A state that was never reset makes its memory at first use.
    void Reset();

    // Takes the section's coefficients when they changed; the memory stays, so that nothing clicks.
    Biquad* SyncBiquadTaps(const YAudioFilters::Filter<double>& section);

private:
    struct Release {
        void operator()(Biquad* biquad) const;
    };

    std::unique_ptr<Biquad, Release> biquad;
    int32_t loadedCounter = -1;
};

// Sections of any origin that a block runs through in one go, which is faster than one by one: several of
// them work side by side.
template <typename Sample> class YFilterPath {
public:
    void Add(const YAudioFilters::Filter<double>& section, YIIRState<Sample>& state)
    {
        biquads[count++] = state.SyncBiquadTaps(section);
    }

    template <int32_t Capacity>
    void Add(const YFilterCascade<Capacity>& cascade, YIIRState<Sample> (&states)[Capacity])
    {
        for (int32_t i = 0; i < cascade.count; ++i) {
            Add(cascade.sections[i], states[i]);
        }
    }

    bool IsEmpty() const { return count == 0; }

    // The arrays may be the same. Without sections nothing is written.
    void Run(const Sample* source, Sample* target, int32_t sampleCount) const;

private:
    // The longest path is that of a modulator's side chain.
    static constexpr int32_t kCapacity = 130;

    typename YIIRState<Sample>::Biquad* biquads[kCapacity];
    int32_t count = 0;
};

template <int32_t Capacity, typename Sample>
void ApplyFilterCascade(const YFilterCascade<Capacity>& cascade, YIIRState<Sample> (&states)[Capacity],
    const Sample* source, Sample* target, int32_t sampleCount)
{
    YFilterPath<Sample> path;
    path.Add(cascade, states);
    path.Run(source, target, sampleCount);
}
