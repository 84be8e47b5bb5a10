#include "effect/YSpectralEngine.h"

#include "dsp/VectorRoutines.h"

#include <bit>
#include <cmath>

void YSpectralEngine::InitProcessing(int32_t newChannelCount, double newSampleRate)
{
    sampleRate = newSampleRate;
    shifters.clear();
    wasMidSide = false;
    for (int32_t c = 0; c < newChannelCount; ++c) {
        shifters.push_back(std::make_unique<YPeakShifter>(voices, settings, c));
    }
}

// The power of two that comes nearest to the frame size at this sample rate.
static int32_t FitFrameSize(int32_t frameSize, double sampleRate)
{
    const double wanted =
        std::clamp(std::floor(frameSize * sampleRate / 44100), 16.0, double{YPitchFFTBase::kLargestFrame});
    const int32_t above = static_cast<int32_t>(std::bit_ceil(static_cast<uint32_t>(wanted)));
    return above - wanted < wanted - above / 2 ? above : above / 2;
}

void YSpectralEngine::SetUp(const Quality& quality)
{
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

void YSpectralEngine::Process(
    const float* const* inputs, float* const* outputs, int32_t count, bool asMidSide)
{
    voices.BeginBlock();
    const float* sources[YHarmonyVoices::kChannels];
    std::copy_n(inputs, shifters.size(), sources);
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
        StereoMatrixSSE(mid, side, inputs[0], inputs[1], count, 0.5f, 0.5f, 0.5f, -0.5f);
        sources[0] = mid;
        sources[1] = side;
    }

    if (asMidSide && settings.keepPhase > 0) {
        shifters[0]->ProcessWith(*shifters[1], outputs, sources, count);
    } else {
        // Each channel plays the same steps of the envelopes.
        const YHarmonyVoices::Envelopes envelopes = voices.envelopes;
        for (size_t c = 0; c < shifters.size(); ++c) {
            voices.envelopes = envelopes;
            shifters[c]->Process(outputs[c], sources[c], count);
        }
    }

    if (asMidSide) {
        StereoMatrixSSE(outputs[0], outputs[1], outputs[0], outputs[1], count, 1, 1, 1, -1);
    }
}
