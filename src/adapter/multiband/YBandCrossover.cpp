/*
 * Splits channels into bands with either an IIR or a FIR bank. Setup designs one of them and sets
 * the state by which the other methods choose their way. In each block BeginBlock moves the FIR
 * design on, Delay holds back the unsplit sound by the latency, and SplitBand gives one band at a
 * time. A single band goes past the filters altogether. MakeChannel must have filled the slot of a
 * channel before Delay or SplitBand uses it.
 */
#include "adapter/multiband/YBandCrossover.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

void YBandCrossover::Setup(const YCrossoverLayout& layout, Kind kind, Slope slope)
{
    if (kind == Kind::Analog) {
        SetupIIRCrossover(analogBank, layout, slope);
    } else {
        SetupFIRCrossover(
            linearBank, layout, kind == Kind::Hybrid ? YFIRCrossoverType::Hybrid : YFIRCrossoverType::Linear);
    }
    isLinear = kind != Kind::Analog;
    // A shared copy, since latency and tail are asked for without the lock that protects the bank.
    linearScale = linearBank.scale;
    bandCount = layout.bandCount;
}

bool YBandCrossover::Fits(int32_t wantedBandCount, Kind kind, Slope slope) const
{
    const bool isAnalog = kind == Kind::Analog;
    // With one band, kind and slope do not matter. The slope counts for the analog bank alone, and
    // a change between LinearPhase and Hybrid still fits.
    return bandCount == wantedBandCount
        && (!Splits() || (isLinear != isAnalog && (isLinear || analogBank.slope == slope)));
}

int32_t YBandCrossover::GetTailSize() const
{
    constexpr int32_t kAnalogTail = 4096;
    constexpr int32_t kLinearTail = 4098;
    return !Splits() ? 0 : isLinear ? linearScale * kLinearTail : kAnalogTail;
}

void YBandCrossover::MakeChannel(int32_t place)
{
    // A channel that exists keeps its sound when this is called again.
    if (!channels[place]) {
        channels[place] = std::make_unique<Channel>();
    }
}

void YBandCrossover::ForgetSound(int32_t longestBlock)
{
    for (const std::unique_ptr<Channel>& channel : channels) {
        if (!channel) {
            continue;
        }
        // Uses the latency of the present design, so Setup has to come before.
        ResetDelay(channel->delay, GetLatency(), longestBlock);
        if (Splits() && isLinear) {
            ResetFIRCrossoverChannel(linearBank, channel->linear);
            ReserveFIRCrossoverChannel(channel->linear, longestBlock);
            channel->delayed.SetCount(longestBlock);
        } else if (Splits()) {
            ResetIIRCrossoverChannel(channel->analog);
            channel->analog.compensated.SetCount(longestBlock);
            channel->samples.SetCount(longestBlock);
        }
    }
    for (auto& crossover : follower) {
        for (YIIRState<float>& section : crossover) {
            section.Reset();
        }
    }
}

void YBandCrossover::BeginBlock(int32_t count)
{
    if (!Splits() || !isLinear || !channels[0]) {
        return;
    }
    // Slots may have gaps between them, so those in use are gathered without gaps.
    YCrossoverChannelStateFIR* made[kMostChannels];
    size_t madeCount = 0;
    for (const std::unique_ptr<Channel>& channel : channels) {
        if (channel) {
            made[madeCount++] = &channel->linear;
        }
    }
    MoveFIRCrossover(linearBank, {made, madeCount}, count);
}

const float* YBandCrossover::Delay(int32_t place, const float* input, int32_t count)
{
    Channel& channel = *channels[place];
    // The caller gets its own input back here, not a copy, and must not write to the answer.
    if (channel.delay.GetLength() == 0) {
        return input;
    }
    if (channel.delayed.GetCount() < count) {
        channel.delayed.SetCount(count);
    }
    DelayThroughQueue(channel.delay, channel.delayed.GetItems(), input, count);
    return channel.delayed.GetItems();
}

void YBandCrossover::SplitBand(
    int32_t place, int32_t band, const float* input, float* output, int32_t count, YBlockRamp gain)
{
    if (band >= bandCount) {
        ippsZero_32f(output, count);
        return;
    }
    Channel& channel = *channels[place];
    if (!Splits()) {
        RampGain(output, input, count, gain.start, gain.step);
        return;
    }
    if (isLinear) {
        // The gain comes before the filter here, in the output buffer itself. The analog way
        // applies it behind the filter, on the way back to float.
        RampGain(output, input, count, gain.start, gain.step);
        SplitBandFIR(linearBank, channel.linear, band, output, output, count);
        return;
    }
    if (channel.samples.GetCount() < count) {
        channel.samples.SetCount(count);
    }
    double* const samples = channel.samples.GetItems();
    ippsConvert_32f64f(input, samples, count);
    SplitBandIIR(analogBank, channel.analog, band, samples, samples, count);
    RampGainFromDouble(output, samples, count, gain.start, gain.step);
}

void YBandCrossover::FollowPhase(float* samples, int32_t count)
{
    if (!Splits() || isLinear) {
        return;
    }
    const int32_t crossoverCount = analogBank.layout.GetCrossoverCount();
    YFilterPath<float> path;
    for (int32_t i = 0; i < crossoverCount; ++i) {
        path.Add(analogBank.allPass[i], follower[i]);
    }
    path.Run(samples, samples, count);
    // One or three crossovers turn the sign, two leave it.
    if (analogBank.slope == Slope::Slope12 && crossoverCount % 2 == 1) {
        VectorScale(samples, count, -1); // as the sum of its bands
    }
}
