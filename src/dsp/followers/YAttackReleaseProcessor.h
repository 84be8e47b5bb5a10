#pragma once

#include "dsp/envelopes/YEnvelope.h"
#include "dsp/envelopes/YEnvelopeComputer.h"
#include "dsp/filters/YMovingAverage.h"
#include "dsp/followers/YAttackReleaseSettings.h"

// What an envelope follower remembers of one channel.
struct YAttackReleaseChannel {
    double level = 0; // as detected, a power
    double envelope = 0; // as put out, an amplitude
    double blockMaximum = 0; // of the last block's envelope
    double releaseCoefficient = 0;
    double adaptiveReleaseTime = 0; // in samples
    YMovingAverage average;
    double averagingLength = 0; // that the average was made for, in samples
    int32_t samplesSinceUpdate = 0; // of the release coefficient
    YEnvelopeComputer::Cursor attackCursor, releaseCursor;
};

namespace YDynamicsProcessorFollower {

// Turns the power of a signal into an amplitude that rises and falls as its settings say.
class YAttackReleaseProcessor {
public:
    YAttackReleaseProcessor() { ResetCustomAttackReleaseShapes(attackShape, releaseShape); }

    // After each change of settings or shapes: first the processor, then every channel.
    void Setup(const YAttackReleaseSettings& newSettings);
    void ResetState(YAttackReleaseChannel& channel) const;

    // Replaces squared samples by the envelope.
    void Process(YAttackReleaseChannel& channel, float* samples, int32_t count) const;

    // The drawn curves: speed over the distance between level and envelope.
    YEnvelope attackShape;
    YEnvelope releaseShape;

private:
    bool Averages() const { return averagingLength > 0; }
    void DetectLevel(YAttackReleaseChannel& channel, float* samples, int32_t count) const;
    double Rise(YAttackReleaseChannel& channel, double level) const;
    double Fall(YAttackReleaseChannel& channel, double level) const;
    void UpdateReleaseTime(YAttackReleaseChannel& channel) const;

    YAttackReleaseSettings settings;
    double averagingLength = 0; // in samples
    double averagingCoefficient = 0;
    double peakHoldCoefficient = 0;
    double attackCoefficient = 0;
    double releaseCoefficient = 0; // of the manual release time
    YEnvelopeComputer attackCurve;
    YEnvelopeComputer releaseCurve;
};

} // namespace YDynamicsProcessorFollower
