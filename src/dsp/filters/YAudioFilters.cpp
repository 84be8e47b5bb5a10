/*
 * Designs filter sections, keeps their running memory in IPP states and runs blocks through
 * several of them at once. Setup computes coefficients and steps changeCounter; SyncBiquadTaps
 * compares that counter with the one it loaded last and hands new coefficients to IPP, leaving the
 * delay line alone. YFilterPath collects the synced states in the order they were added, and Run
 * passes them on together.
 */
#include "dsp/filters/YAudioFilters.h"

#include "core/YException.h"
#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace YAudioFilters {

void Filter<double>::Setup(
    FilterType newType, double newGainDb, double newFrequency, double newSampleRate, double newQ)
{
    type = newType;
    frequency = newFrequency;
    sampleRate = newSampleRate;
    q = newQ;

    // The feedback of the first-order types: 1000 Hz at 48000 Hz gives 0.877.
    const double pole = std::exp(-2 * std::numbers::pi * frequency / sampleRate);
    switch (type) {
    case FilterType::LowPass6:
        // With this b0 the gain at 0 Hz is (1 - pole) / (1 - pole), which is 1.
        b0 = 1 - pole + kDenormalGuard;
        b1 = 0;
        break;
    case FilterType::HighPass6:
        // b0 and b1 cancel at 0 Hz, and at half the sample rate the gain comes to 1.
        b0 = (1 + pole) / 2 + kDenormalGuard;
        b1 = kDenormalGuard - (1 + pole) / 2;
        break;
    case FilterType::AllPass6:
        // The gain is -1 at 0 Hz and +1 at half the sample rate. The 12 dB crossover counts on
        // this sign.
        b0 = pole + kDenormalGuard;
        b1 = kDenormalGuard - 1.0;
        break;
    default: {
        // Keeps the angle below half a circle. Past it the sine, and with it alpha, would turn
        // negative and the filter would become unstable. 30000 Hz at 44100 Hz is 0.68 and gets cut
        // to 0.49, while the frequency member keeps 30000.
        const double w0 = 2 * std::numbers::pi * std::min(frequency / sampleRate, 0.49);
        cosW0 = std::cos(w0);
        alpha = std::sin(w0) / (2 * q);
        gainDb = newGainDb;
        // Dividing by 40 gives the square root of the gain, since the formulas apply it twice: 12
        // dB makes A 1.995, and a peak reaches A * A, about 3.98.
        ComputeBiquadCoefficients(std::pow(10, gainDb / 40));
        return;
    }
    }
    ++changeCounter;
    // The section may have been of the second order before, so its outer coefficients have to go.
    b2 = 0;
    negA1 = pole + kDenormalGuard;
    negA2 = 0;
}

// The forms of the Audio EQ Cookbook.
void Filter<double>::ComputeBiquadCoefficients(double linearGain)
{
    ++changeCounter;

    const double A = linearGain;
    const double c = cosW0;
    const double k = 2 * std::sqrt(A) * alpha;
    double n0, n1, n2;
    // The denominator that the types without a gain share; the peak and the shelves replace it.
    double a0 = 1 + alpha, a1 = -2 * c, a2 = 1 - alpha;
    switch (type) {
    case FilterType::Peak:
        n0 = 1 + alpha * A;
        n1 = -2 * c;
        n2 = 1 - alpha * A;
        a0 = 1 + alpha / A;
        a2 = 1 - alpha / A;
        break;
    case FilterType::LowShelf:
        n0 = A * ((A + 1) - (A - 1) * c + k);
        n1 = 2 * A * ((A - 1) - (A + 1) * c);
        n2 = A * ((A + 1) - (A - 1) * c - k);
        a0 = (A + 1) + (A - 1) * c + k;
        a1 = -2 * ((A - 1) + (A + 1) * c);
        a2 = (A + 1) + (A - 1) * c - k;
        break;
    case FilterType::HighShelf:
        n0 = A * ((A + 1) + (A - 1) * c + k);
        n1 = -2 * A * ((A - 1) + (A + 1) * c);
        n2 = A * ((A + 1) + (A - 1) * c - k);
        a0 = (A + 1) - (A - 1) * c + k;
        a1 = 2 * ((A - 1) - (A + 1) * c);
        a2 = (A + 1) - (A - 1) * c - k;
        break;
    case FilterType::LowPass:
        n0 = n2 = (1 - c) / 2;
        n1 = 1 - c;
        break;
    case FilterType::HighPass:
        n0 = n2 = (1 + c) / 2;
        n1 = -(1 + c);
        break;
    case FilterType::BandPass:
        n0 = alpha;
        n1 = 0;
        n2 = -alpha;
        break;
    case FilterType::Notch:
        n0 = n2 = 1;
        n1 = -2 * c;
        break;
    case FilterType::AllPass:
        n0 = 1 - alpha;
        n1 = -2 * c;
        n2 = 1 + alpha;
        break;
    default: throw YException("Invalid filter type.", YErrorKind::InvalidArgument);
    }

    b0 = n0 / a0 + kDenormalGuard;
    b1 = n1 / a0 + kDenormalGuard;
    b2 = n2 / a0 + kDenormalGuard;
    // The feedback is stored negated because the recurrence adds it.
    negA1 = -a1 / a0 + kDenormalGuard;
    negA2 = -a2 / a0 + kDenormalGuard;
}

void Filter<double>::SetIdentity()
{
    ++changeCounter;
    b0 = 1;
    b1 = b2 = negA1 = negA2 = 0;
}

} // namespace YAudioFilters

namespace {

// The overloads pick the IPP call by the type of the state, so that YIIRState is written once for
// both sample types. Without a delay line given, IPP starts from silence.
void Create(IppsIIRState64f_32f** biquad, const double* taps)
{
    ippsIIRInitAlloc64f_BiQuad_32f(biquad, taps, 1, nullptr);
}
void Create(IppsIIRState_64f** biquad, const double* taps)
{
    ippsIIRInitAlloc_BiQuad_64f(biquad, taps, 1, nullptr);
}

void Load(const double* taps, IppsIIRState64f_32f* biquad) { ippsIIRSetTaps64f_32f(taps, biquad); }
void Load(const double* taps, IppsIIRState_64f* biquad) { ippsIIRSetTaps_64f(taps, biquad); }

void Silence(IppsIIRState64f_32f* biquad) { ippsIIRSetDlyLine64f_32f(biquad, nullptr); }
void Silence(IppsIIRState_64f* biquad) { ippsIIRSetDlyLine_64f(biquad, nullptr); }

void Free(IppsIIRState64f_32f* biquad) { ippsIIRFree64f_32f(biquad); }
void Free(IppsIIRState_64f* biquad) { ippsIIRFree_64f(biquad); }

} // namespace

// IPP allocated the state, so IPP has to free it.
template <typename Sample> void YIIRState<Sample>::Release::operator()(Biquad* biquad) const { Free(biquad); }

template <typename Sample> void YIIRState<Sample>::Reset()
{
    // In the order of IPP: b0, b1, b2, a0, a1, a2.
    static constexpr double identity[] = {1, 0, 0, 1, 0, 0};

    if (biquad) {
        Silence(biquad.get()); // audio threads do it too
    } else {
        Biquad* fresh = nullptr;
        Create(&fresh, identity);
        biquad.reset(fresh);
    }
    // Counters start at 0 and rise, so -1 matches none and the next sync loads the taps, even
    // those of a section that was never set up.
    loadedCounter = -1;
}

template <typename Sample>
typename YIIRState<Sample>::Biquad* YIIRState<Sample>::SyncBiquadTaps(
    const YAudioFilters::Filter<double>& section)
{
    if (!biquad) {
        Reset();
    }
    // Only the counter is compared, not which section it belongs to. A state has to stay with one
    // section, or be reset before it moves: if both sections stand at 3, it would go on with the
    // old taps.
    if (loadedCounter != section.changeCounter) {
        // IPP subtracts the feedback terms, hence the signs turned back; the 1 is a0.
        const double taps[] = {section.b0, section.b1, section.b2, 1, -section.negA1, -section.negA2};
        Load(taps, biquad.get());
        loadedCounter = section.changeCounter;
    }
    // The state keeps ownership, so it has to outlive a path that holds this pointer.
    return biquad.get();
}

// The taps were loaded by Add; a section designed again after that is not heard in this run.
template <typename Sample>
void YFilterPath<Sample>::Run(const Sample* source, Sample* target, int32_t sampleCount) const
{
    FilterChain(source, target, sampleCount, biquads, count, Sample{kDenormalGuard});
}

template class YIIRState<float>;
template class YIIRState<double>;
template class YFilterPath<float>;
template class YFilterPath<double>;
