#include "adapter/multiband/YBandCrossover.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

void YBandCrossover::Setup(const YCrossoverLayout& layout, Kind kind, Slope slope)
{
    const bool wasLinear = isLinear;
    const bool splitsAnew = kind == Kind::Analog
        ? wasLinear || analogBank.slope != slope || analogBank.layout.bandCount != layout.bandCount
        : !wasLinear || linearBank.layout.bandCount != layout.bandCount;
    if (kind == Kind::Analog) {
        SetupIIRCrossover(analogBank, layout, slope);
    } else {
        SetupFIRCrossover(
            linearBank, layout, kind == Kind::Hybrid ? YFIRCrossoverType::Hybrid : YFIRCrossoverType::Linear);
    }
    isLinear = kind != Kind::Analog;
    splits = layout.bandCount > 1;
    if (splitsAnew) {
        for (int32_t place = 0; place < kMostChannels; ++place) {
            if (channels[place]) {
                ResetChannel(place);
            }
        }
        ResetFollower();
    }
}

int32_t YBandCrossover::GetTailSize() const
{
    constexpr int32_t kAnalogTail = 4096;
    constexpr int32_t kLinearTail = 4098;
    return !splits ? 0 : isLinear ? kLinearTail : kAnalogTail;
}

void YBandCrossover::ResetChannel(int32_t place)
{
    std::unique_ptr<Channel>& channel = channels[place];
    if (!channel) {
        channel = std::make_unique<Channel>();
    }
    ResetIIRCrossoverChannel(channel->analog);
    ResetFIRCrossoverChannel(channel->linear);
    ResetDelay(channel->delay, GetLatency(), 0);
}

const float* YBandCrossover::Delay(int32_t place, const float* input, int32_t count)
{
    Channel& channel = *channels[place];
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
    Channel& channel = *channels[place];
    if (isLinear) {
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
    if (!splits || isLinear) {
        return;
    }
    const int32_t crossoverCount = analogBank.layout.GetCrossoverCount();
    YFilterPath<float> path;
    for (int32_t i = 0; i < crossoverCount; ++i) {
        path.Add(analogBank.allPass[i], follower[i]);
    }
    path.Run(samples, samples, count);
    if (analogBank.slope == Slope::Slope12 && crossoverCount % 2 == 1) {
        VectorScale(samples, count, -1); // as the sum of its bands
    }
}

void YBandCrossover::ResetFollower()
{
    for (auto& crossover : follower) {
        for (YIIRState<float>& section : crossover) {
            section.Reset();
        }
    }
}
