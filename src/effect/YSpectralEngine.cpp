/*
 * Runs blocks of audio through one YPeakShifter for each channel, all of which share the same
 * voices. Process goes straight to Shift when each sample is a value; else it picks one sample out
 * of samplesPerValue, shifts those and draws lines between the results. Shift turns left and right
 * into mid and side and back when asked to. `place` and `lines` carry the position between two
 * values from run to run, so that blocks of uneven length join up. InitProcessing comes before
 * SetUp, which needs its shifters and its sample rate.
 */
#include "effect/YSpectralEngine.h"

#include "dsp/VectorRoutines.h"
#include "dsp/spectra/RateMultiple.h"

#include <bit>
#include <cmath>

void YSpectralEngine::InitProcessing(int32_t newChannelCount, double newSampleRate)
{
    constexpr int32_t kHighestMultiple = 4;
    // A rate multiple of 8 gives 2 samples for each value. Below 4 the division comes to 0, hence
    // the lower limit.
    samplesPerValue = std::max(1, GetRateMultiple(newSampleRate) / kHighestMultiple);
    sampleRate = newSampleRate / samplesPerValue;
    // The first sample then starts a new line, so what `lines` still holds is not heard.
    place = 0;
    shifters.clear();
    wasMidSide = false;
    for (int32_t c = 0; c < newChannelCount; ++c) {
        shifters.push_back(std::make_unique<YPeakShifter>(voices, settings, c, samplesPerValue));
    }
}

// The power of two that comes nearest to the frame size at this sample rate.
static int32_t FitFrameSize(int32_t frameSize, double sampleRate)
{
    const double wanted =
        std::clamp(std::floor(frameSize * sampleRate / 44100), 16.0, 2.0 * YPitchFFTBase::kBins);
    // For 2048 at 48000 Hz, 2229 is wanted: 4096 is 1867 away and 2048 only 181, so it becomes
    // 2048. Halfway between two, the smaller one wins.
    const int32_t above = static_cast<int32_t>(std::bit_ceil(static_cast<uint32_t>(wanted)));
    return above - wanted < wanted - above / 2 ? above : above / 2;
}

void YSpectralEngine::SetUp(const Quality& quality)
{
    // Has to be asked before frameSize is overwritten, as it compares with the old one.
    if (IsFrameSizeNew(quality)) {
        std::ranges::fill(lines, Line{});
    }
    frameSize = FitFrameSize(quality.frameSize, sampleRate);
    for (const auto& shifter : shifters) {
        shifter->SetUp(frameSize, quality.overlapFactor, quality.tracksPitch, sampleRate);
    }
}

bool YSpectralEngine::IsFrameSizeNew(const Quality& quality) const
{
    return FitFrameSize(quality.frameSize, sampleRate) != frameSize;
}

void YSpectralEngine::ForgetSound()
{
    // `place` stays: the rest of the line under way comes out as zeros, until the next value is
    // due.
    std::ranges::fill(lines, Line{});
    for (const auto& shifter : shifters) {
        shifter->Reset();
    }
}

void YSpectralEngine::ResetAnalysis()
{
    for (const auto& shifter : shifters) {
        shifter->ResetAnalysis();
    }
}

// Beyond 192 kHz, which takes upsampling, a part of the samples has all of the sound. The lines between them
// lose 0.3 dB at 20 kHz. Larger frames would take longer than the blocks in which they are due.
void YSpectralEngine::Process(
    const float* const* inputs, float* const* outputs, int32_t count, bool asMidSide)
{
    if (samplesPerValue == 1) {
        Shift(inputs, outputs, count, asMidSide);
        return;
    }
    constexpr int32_t kMostValues = 256;
    // One more than a run can hold: the value after it, where the last line ends.
    float memory[YHarmonyVoices::kChannels][kMostValues + 1];
    float* values[YHarmonyVoices::kChannels];
    std::copy(std::begin(memory), std::end(memory), values);
    for (int32_t done = 0; done < count;) {
        const int32_t length = std::min(count - done, kMostValues * samplesPerValue);
        int32_t valueCount = 0;
        // With 2 samples per value, place 1 and length 5, samples 1 and 3 are taken. Then place
        // becomes 0, and the next run begins with a value. A short run may take none.
        for (int32_t i = (samplesPerValue - place) % samplesPerValue; i < length; i += samplesPerValue) {
            for (size_t c = 0; c < shifters.size(); ++c) {
                values[c][valueCount] = inputs[c][done + i];
            }
            ++valueCount;
        }
        Shift(values, values, valueCount, asMidSide);
        for (size_t c = 0; c < shifters.size(); ++c) {
            values[c][valueCount] = shifters[c]->GetNextOutput();
        }
        // Shift has turned only the values before this one back into left and right.
        if (asMidSide) {
            float* const left = values[0] + valueCount;
            float* const right = values[1] + valueCount;
            StereoMatrixSSE(left, right, left, right, 1, 1, 1, 1, -1);
        }
        for (size_t c = 0; c < shifters.size(); ++c) {
            DrawLines(lines[c], values[c], outputs[c] + done, length);
        }
        // Not before all channels are drawn, as DrawLines starts from the old place.
        place = (place + length) % samplesPerValue;
        done += length;
    }
}

// From value to value, going on with the line that the last run left.
void YSpectralEngine::DrawLines(Line& line, const float* values, float* target, int32_t count) const
{
    int32_t steps = place;
    for (int32_t i = 0; i < count; steps = 0) {
        if (steps == 0) {
            // With 2 samples per value, 0.2 and 0.6 give 0.2 and 0.4; the 0.6 starts the next
            // line.
            line = {values[0], (values[1] - values[0]) / static_cast<float>(samplesPerValue)};
            ++values;
        }
        for (const int32_t end = std::min(count, i + samplesPerValue - steps); i < end; ++i, ++steps) {
            target[i] = line.start + line.step * static_cast<float>(steps);
        }
    }
}

void YSpectralEngine::Shift(const float* const* inputs, float* const* outputs, int32_t count, bool asMidSide)
{
    voices.BeginBlock();
    const float* sources[YHarmonyVoices::kChannels];
    std::copy_n(inputs, shifters.size(), sources);
    // Mid and side take two shifters, so with a single channel asMidSide has to stay false.
    if (std::exchange(wasMidSide, asMidSide) != asMidSide) {
        // What is under way comes out as the other kind.
        shifters[0]->MixUnderWay(*shifters[1], asMidSide ? 0.5f : 1);
    }
    if (asMidSide) {
        for (YArray<float>& buffer : midSide) {
            if (buffer.GetCount() < count) {
                buffer.SetCount(count);
            }
        }
        float* const mid = midSide[0].GetItems();
        float* const side = midSide[1].GetItems();
        // Left 0.8 and right 0.2 become 0.5 and 0.3; their sum and difference give 0.8 and 0.2
        // again.
        StereoMatrixSSE(mid, side, inputs[0], inputs[1], count, 0.5f, 0.5f, 0.5f, -0.5f);
        sources[0] = mid;
        sources[1] = side;
    }

    if (asMidSide && settings.keepPhase > 0) {
        shifters[0]->ProcessWith(*shifters[1], outputs, sources, count);
    } else {
        // Each channel plays the same steps of the envelopes, and the same keys.
        const YHarmonyVoices::Envelopes envelopes = voices.envelopes;
        const YHarmonyVoices::Keys waitingKeys = voices.waitingKeys;
        for (size_t c = 0; c < shifters.size(); ++c) {
            // The voices are shared: without this, the second channel would go on where the first
            // one ended.
            voices.envelopes = envelopes;
            voices.waitingKeys = waitingKeys;
            shifters[c]->Process(outputs[c], sources[c], count);
        }
    }

    if (asMidSide) {
        StereoMatrixSSE(outputs[0], outputs[1], outputs[0], outputs[1], count, 1, 1, 1, -1);
    }
}
