#include "dsp/filters/YCrossoverBankFIR.h"

#include "dsp/spectra/RateMultiple.h"

#include <numbers>

namespace {

constexpr int32_t kSize = 4096; // this and all that follows at a scale of 1
constexpr int32_t kTapCount = 1025;

// The bands between have two kernels in a row, so the outer ones wait for half a kernel more.
constexpr int32_t kOuterBandDelay = kTapCount / 2;

// Turns the spectrum of a low-pass into that of what it leaves of a signal as late as its own output.
void Complement(float* spectrum, int32_t size)
{
    // From bin to bin the delay turns by an eighth of a circle more.
    static_assert(kOuterBandDelay * 8 == kSize);
    constexpr float k = std::numbers::sqrt2_v<float> / 2;
    static constexpr float cosines[] = {1, k, 0, -k, -1, -k, 0, k};

    spectrum[0] = 1 - spectrum[0];
    spectrum[1] = 1 - spectrum[1];
    for (int32_t bin = 1; bin < size / 2; ++bin) {
        spectrum[2 * bin] = cosines[bin % 8] - spectrum[2 * bin];
        spectrum[2 * bin + 1] = cosines[(bin + 2) % 8] - spectrum[2 * bin + 1];
    }
}

// Whether the bands have theirs one after the other: at high rates, all at once take longer than a short
// block lasts.
bool SpreadsTransforms(const YCrossoverBankFIR& bank) { return bank.scale > 1; }

void DesignBands(YCrossoverBankFIR& bank)
{
    bank.hasNewShape = false;
    const YCrossoverLayout& layout = bank.layout;
    const int32_t crossoverCount = layout.GetCrossoverCount();
    if (crossoverCount < 1) {
        return;
    }
    const int32_t size = bank.scale * kSize;
    const int32_t tapCount = 2 * bank.scale * kOuterBandDelay + 1;
    // The highest band starts as the low-pass of the one below it.
    for (int32_t i = 0; i < layout.bandCount; ++i) {
        const double frequency = layout.frequencies[std::min(i, crossoverCount - 1)];
        bank.bands[i].scale = bank.scale;
        bank.bands[i].DesignLowPass(
            frequency, layout.sampleRate, tapCount, bank.type == YFIRCrossoverType::Hybrid ? frequency : 0);
    }
    Complement(bank.bands[crossoverCount].GetSpectrum(), size);
    // From the top down, since each band needs the plain low-pass of the one below.
    for (int32_t i = crossoverCount - 1; i > 0; --i) {
        const float* const lowPass = bank.bands[i - 1].GetSpectrum();
        bank.highPass.assign(lowPass, lowPass + size);
        Complement(bank.highPass.data(), size);
        MultiplySpectrum(bank.bands[i].GetSpectrum(), bank.highPass.data(), size);
    }
}

} // namespace

void SetupFIRCrossover(YCrossoverBankFIR& bank, const YCrossoverLayout& layout, YFIRCrossoverType type)
{
    if (bank.layout == layout && bank.type == type) {
        return;
    }
    YCrossoverLayout moved = bank.layout;
    moved.frequencies = layout.frequencies;
    bank.hasNewShape = moved == layout;
    bank.layout = layout;
    bank.type = type;
    bank.scale = GetRateMultiple(layout.sampleRate);
    if (!bank.hasNewShape) {
        DesignBands(bank);
    }
}

void ResetFIRCrossoverChannel(YCrossoverBankFIR& bank, YCrossoverChannelStateFIR& state)
{
    if (bank.hasNewShape) {
        DesignBands(bank);
    }
    state.scale = bank.scale;
    const int32_t distance = SpreadsTransforms(bank) ? state.scale * kSize / 2 / kMaxBands : 0;
    for (int32_t band = 0; band < kMaxBands; ++band) {
        state.stages[band].Reset(state.scale, band * distance);
    }
    for (YAudioFilters::Delay<float>* delay : {&state.lowestBand, &state.highestBand}) {
        delay->Clear();
        delay->WriteZeros(state.scale * kOuterBandDelay);
    }
}

void ReserveFIRCrossoverChannel(YCrossoverChannelStateFIR& state, int32_t longestBlock)
{
    for (ResamplingStage2048& stage : state.stages) {
        stage.input.Reserve(state.scale * kSize / 2 + longestBlock);
        stage.output.Reserve(state.scale * kSize + longestBlock);
    }
    for (YAudioFilters::Delay<float>* delay : {&state.lowestBand, &state.highestBand}) {
        delay->Reserve(state.scale * kOuterBandDelay + longestBlock);
    }
}

void MoveFIRCrossover(
    YCrossoverBankFIR& bank, std::span<YCrossoverChannelStateFIR* const> channels, int32_t count)
{
    const int32_t waiting = channels.front()->stages[0].input.GetLength();
    if (!bank.hasNewShape || waiting + count < bank.scale * kSize / 2) {
        return;
    }
    for (YCrossoverChannelStateFIR* const state : channels) {
        if (SpreadsTransforms(bank) && state->scale == bank.scale) {
            for (int32_t band = 0; band < bank.layout.bandCount; ++band) {
                bank.bands[band].FilterEarly(state->stages[band]);
            }
        }
    }
    DesignBands(bank);
}

void SplitBandFIR(YCrossoverBankFIR& bank, YCrossoverChannelStateFIR& state, int32_t band, const float* input,
    float* output, int32_t count)
{
    if (bank.layout.bandCount < 2) {
        return;
    }
    if (state.scale != bank.scale) {
        ResetFIRCrossoverChannel(bank, state);
    }
    bank.bands[band].Filter(state.stages[band], input, output, count);
    if (band == 0) {
        DelayThroughQueue(state.lowestBand, output, output, count);
    } else if (band == bank.layout.GetCrossoverCount()) {
        DelayThroughQueue(state.highestBand, output, output, count);
    }
}
