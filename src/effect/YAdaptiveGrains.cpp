#include "effect/YAdaptiveGrains.h"

#include "dsp/VectorRoutines.h"

#include <cmath>

// Until a pitch is found.
static constexpr double kSecondsWithoutPitch = 0.04;

// Pitches beyond these are passed over.
static constexpr double kLowestPitch = 20;
static constexpr double kHighestPitch = 2000;

static int32_t MakeEven(double length) { return std::max(2, static_cast<int32_t>(length) & ~1); }

void YAdaptiveGrains::Reset(int32_t newChannelCount, double newSampleRate)
{
    channelCount = newChannelCount;
    sampleRate = newSampleRate;
    pitchDetector.SetSampleRate(sampleRate);
    grains.clear();
    silence = std::make_shared<Grain>();
    for (YArray<float>& channel : GetChannels(*silence)) {
        channel.SetCount(kSilenceLength + kMargin);
        std::fill(channel.begin(), channel.end(), 0.0f);
    }
    ForgetSound();
}

void YAdaptiveGrains::ForgetSound()
{
    pitchDetector.ForgetSound();
    nextLength = MakeEven(sampleRate * kSecondsWithoutPitch);
    latest = silence;
    for (auto& channel : voices) {
        std::fill(std::begin(channel), std::end(channel), Voice{});
    }
    capture = nullptr;
}

void YAdaptiveGrains::SetLongestGrain(int32_t samples)
{
    longestGrain = std::min(samples, static_cast<int32_t>(kLongestSeconds * sampleRate));
    ChooseNextLength();
    if (grains.empty()) {
        MakeGrains();
    }
    if (!capture) {
        capture = *FindFreeGrain();
        StartCapture();
    }
}

// With room for all that can follow. The system provides it only as far as it is used.
void YAdaptiveGrains::MakeGrains()
{
    constexpr size_t kCount = 24; // a big chord of slow voices uses 14

    while (grains.size() < kCount) {
        const GrainPointer& grain = grains.emplace_back(std::make_shared<Grain>());
        for (YArray<float>& channel : GetChannels(*grain)) {
            channel.SetCount(static_cast<int32_t>(kLongestSeconds * sampleRate) + kMargin);
        }
    }
}

double YAdaptiveGrains::GetLongestCapture() const
{
    return std::max<double>(longestGrain, 2 * sampleRate / kLowestPitch);
}

// Two captures pass until a silent one is complete. A loop that has just begun ends first, and is then heard
// until the middle of the next one.
double YAdaptiveGrains::GetTail(double ratio) const { return GetLongestCapture() * (2 + 1.5 / ratio); }

std::vector<YAdaptiveGrains::GrainPointer>::const_iterator YAdaptiveGrains::FindFreeGrain() const
{
    return std::find_if(
        grains.begin(), grains.end(), [](const GrainPointer& grain) { return grain.use_count() == 1; });
}

void YAdaptiveGrains::StartCapture()
{
    capture->length = nextLength;
    captured = 0;
}

// While voices use all other grains, this one is recorded anew and the latest plays on.
void YAdaptiveGrains::FinishCapture()
{
    const auto next = FindFreeGrain();
    if (next == grains.end()) {
        return;
    }
    for (YArray<float>& channel : GetChannels(*capture)) {
        std::copy_n(channel.begin(), kMargin, channel.begin() + capture->length);
    }
    latest = std::exchange(capture, *next);
}

// Takes the largest power of two of periods, at least two, that the longest grain holds.
void YAdaptiveGrains::ChooseNextLength()
{
    const double pitch = pitchDetector.GetPitch();
    if (pitch > kLowestPitch && pitch < kHighestPitch) {
        const double period = sampleRate / pitch;
        const int32_t doublings = std::max(1, std::ilogb(longestGrain / period));
        nextLength = MakeEven(std::ldexp(period, doublings));
    }
}

int32_t YAdaptiveGrains::Record(const float* const* inputs, int32_t count)
{
    if (captured == capture->length) {
        FinishCapture();
        StartCapture();
    }
    count = std::min(count, capture->length - captured);
    pitchDetector.Process(inputs[0], count);
    ChooseNextLength();
    for (int32_t c = 0; c < channelCount; ++c) {
        float* const target = &capture->channels[c][captured];
        std::copy_n(inputs[c], count, target);
        AddConstantSSE(target, count, 1e-15f); // keeps denormal numbers out of what follows
    }
    captured += count;
    return count;
}

void YAdaptiveGrains::StartVoice(int32_t key)
{
    for (auto& channel : voices) {
        channel[key] = {latest, latest};
    }
}

void YAdaptiveGrains::EndVoice(int32_t key)
{
    for (auto& channel : voices) {
        channel[key] = {};
    }
}

void YAdaptiveGrains::Read(int32_t channel, int32_t key, double ratio, float* target, int32_t count)
{
    Voice& voice = voices[channel][key];
    while (count > 0) {
        const Grain& current = *voice.current;
        const Grain& previous = *voice.previous;
        const float* const samples = current.channels[channel].begin();
        const int32_t half = current.length / 2;
        const int32_t previousHalf = previous.length / 2;
        const int32_t rise = std::min(half, previousHalf);
        double& position = voice.position;

        Heads heads{samples, samples, position, 0, ratio, 1, 0};
        int32_t end = half;
        if (position < rise) {
            // From the second half of the grain before, which is over then
            end = rise;
            heads.second = previous.channels[channel].begin();
            heads.distance = previousHalf;
            heads.fade = position / rise;
            heads.fadeStep = ratio / rise;
        } else if (position >= half) {
            // To the first half of the same grain
            end = current.length;
            heads.distance = -half;
            heads.fade = 2 - position / half;
            heads.fadeStep = -ratio / half;
        }
        const int32_t steps = CountSteps(position, ratio, 0, end, count);
        ReadHeads(heads, target, steps);
        position += steps * ratio;
        if (position >= current.length) {
            FinishLoop(voice);
        }
        target += steps;
        count -= steps;
    }
}

void YAdaptiveGrains::FinishLoop(Voice& voice) const
{
    voice.position = std::fmod(voice.position, voice.current->length);
    voice.previous = voice.current;
    if (voice.current != latest) {
        voice.current = latest;
        voice.position = std::fmod(voice.position, latest->length);
    }
}
