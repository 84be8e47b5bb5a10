/*
 * Holds two crossovers and fades between them when the bands or slopes change during play. Setup
 * decides whether the present one can stay, a running fade turns back, or a new one starts.
 * BeginBlock fixes the share for the block, which Delay and SplitBand then use for every channel
 * and band. The fade of FollowPhase moves separately, with the blocks given there.
 */
#include "adapter/multiband/YMovingCrossover.h"

// ---- The fade

void YMovingCrossover::Fade::Start(int32_t samplesToGather, double sampleRate)
{
    constexpr double kSeconds = 0.01;
    // At 48000 Hz this is 480 samples. It is at least 1, since Advance divides by it.
    length = std::max(1, static_cast<int32_t>(kSeconds * sampleRate));
    position = -samplesToGather;
}

YBlockRamp YMovingCrossover::Fade::Advance(int32_t count)
{
    const int32_t start = position;
    // A block that starts below 0 ends at 0 at most, so the fade begins with a block of its own:
    // from -100, 256 samples lead to 0 and not to 156. Until then the share stays at 0.
    position = std::min(start + count, start < 0 ? 0 : length);
    const double scale = 1.0 / length;
    return {std::max(start, 0) * scale, std::max(position, 0) * scale, count};
}

// ---- Getting ready

void YMovingCrossover::Setup(
    const YCrossoverLayout& layout, YBandCrossover::Kind kind, YBandCrossover::Slope slope)
{
    const auto fits = [&](int32_t index) { return crossovers[index].Fits(layout.bandCount, kind, slope); };
    const int32_t other = 1 - present;
    if (fits(present)) {
        crossovers[present].Setup(layout, kind, slope);
        return;
    }
    // The user went back during a fade. The same mix goes on from the other side: 120 of 480
    // becomes 360 of 480.
    if (!bandFade.IsOver() && fits(other)) {
        crossovers[other].Setup(layout, kind, slope);
        present = other;
        bandFade.TurnBack();
        followerFade.TurnBack();
        return;
    }
    // A third one takes the place of that which is heard less.
    const bool isHardlyHeard = bandFade.position < bandFade.length / 2;
    // In the first half of a fade the former crossover prevails, so the new one replaces the
    // present one. Without a fade the position is not below half the length, and the idle one is
    // taken.
    const int32_t next = isHardlyHeard ? static_cast<int32_t>(present) : other;
    crossovers[next].Setup(layout, kind, slope);
    // Needs the latency of the new design, so it follows Setup.
    crossovers[next].ForgetSound(longestBlock);
    present = next;
    bandFade.Start(crossovers[next].GetLatency(), layout.sampleRate);
    followerFade = bandFade;
}

void YMovingCrossover::MakeChannel(int32_t place)
{
    for (YBandCrossover& crossover : crossovers) {
        crossover.MakeChannel(place);
    }
    // At least 1, since BeginBlock takes an empty array for a channel that is not in use.
    delayed[place].SetCount(std::max(longestBlock, 1));
}

void YMovingCrossover::ForgetSound()
{
    crossovers[present].ForgetSound(longestBlock);
    // Length and position of 0 count as a fade that is over.
    bandFade = followerFade = {};
}

// ---- Blocks

void YMovingCrossover::BeginBlock(int32_t count)
{
    if (longestBlock < count) {
        longestBlock = count;
        former.SetCount(std::max(former.GetCount(), count));
        for (YArray<float>& samples : delayed) {
            if (!samples.IsEmpty()) {
                samples.SetCount(count);
            }
        }
    }
    crossovers[present].BeginBlock(count);
    share.reset();
    if (!bandFade.IsOver()) {
        share = bandFade.Advance(count);
    }
}

const float* YMovingCrossover::Delay(int32_t place, const float* input, int32_t count)
{
    const float* const now = crossovers[present].Delay(place, input, count);
    if (!share) {
        return now;
    }
    float* const mixed = delayed[place].GetItems();
    // The answer may be the input itself, which must not be changed, so the mix gets its own
    // buffer.
    std::copy_n(now, count, mixed);
    MixWith(mixed, crossovers[1 - present].Delay(place, input, count), count, *share);
    return mixed;
}

void YMovingCrossover::SplitBand(
    int32_t place, int32_t band, const float* input, float* output, int32_t count, YBlockRamp gain)
{
    crossovers[present].SplitBand(place, band, input, output, count, gain);
    if (share) {
        crossovers[1 - present].SplitBand(place, band, input, former.GetItems(), count, gain);
        MixWith(output, former.GetItems(), count, *share);
    }
}

void YMovingCrossover::FollowPhase(float* samples, int32_t count)
{
    if (followerFade.IsOver()) {
        crossovers[present].FollowPhase(samples, count);
        return;
    }
    // These blocks have their own length, which BeginBlock may not have seen.
    former.SetCount(std::max(former.GetCount(), count));
    std::copy_n(samples, count, former.begin());
    crossovers[1 - present].FollowPhase(former.GetItems(), count);
    crossovers[present].FollowPhase(samples, count);
    MixWith(samples, former.GetItems(), count, followerFade.Advance(count));
}
