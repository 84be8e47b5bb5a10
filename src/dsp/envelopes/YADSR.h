#pragma once

#include "core/threads/YSharedValue.h"
#include "dsp/envelopes/YEnvelope.h"
#include "dsp/envelopes/YEnvelopeComputer.h"

class YSynchronizer;

// The envelope of a note: delay, attack, hold, decay, sustain and release, or a drawn attack and release. All
// voices of an owner play one description.
class YADSR {
public:
    // One playing note. While its key is down it rests at the sustain level.
    struct Voice {
        static constexpr double kIdle = 1e50;

        double position = kIdle; // in samples; idle from the end of the release on
        double holdCount = kIdle; // how many more values the note rests for
        bool isResting = false; // at the sustain level
        YEnvelopeComputer::Cursor cursor;
    };

    YADSR();

    // Rebuilds the curve after a change of settings, under the owner's lock. Allocates only
    // for a new stage or a drawn shape.
    void Update();

    // A key goes down: a note that still sounds goes on from its level.
    void Trigger(Voice& voice, double startPosition = 0) const;

    // A key goes up in so many samples; the note plays on to its sustain and then releases. Returns how far
    // the sustain is.
    double Release(Voice& voice, double samples = 0) const;

    // The level now; then moves on by `step` samples.
    double GetNextValue(Voice& voice, double step) const;

    // Until the end of the release.
    bool IsSounding(const Voice& voice) const { return voice.position < releaseEnd || IsHeld(voice); }
    static bool IsHeld(const Voice& voice) { return voice.position < Voice::kIdle && voice.holdCount >= 1; }

    void Store(const YStoreContext& context); // loading updates the curve

    const YEnvelope& GetCurve() const { return curve; } // x in samples
    double GetReleaseEnd() const { return releaseEnd; }

    // Seconds; levels from 0 to 1; shapes from -1 to 1. Hosts read them at any time.
    YSharedValue<double> delay = 0;
    YSharedValue<double> attack = 0.01;
    YSharedValue<double> hold = 0;
    YSharedValue<double> decay = 0.01;
    YSharedValue<double> release = 0.05;
    YSharedValue<double> sustain = 0.5;
    YSharedValue<double> smoothing = 0;
    YSharedValue<double> attackShape = 0;
    YSharedValue<double> decayShape = 0;
    YSharedValue<double> releaseShape = 0;
    double sampleRate = 44100;

    // The drawn shapes, x from 0 to 1, take the place of all settings but the times of attack and release.
    bool customShape = false;
    YEnvelope envelopeAttack;
    YEnvelope envelopeRelease;

    YSharedValue<YSynchronizer*> lock = nullptr;

private:
    void BuildStages();
    void BuildCustomShape();
    void KeepHeld(Voice& voice) const;
    double FindInAttack(double level) const;

    // Where the stages lie on the curve.
    double attackStart = 0;
    double attackEnd = 0;
    double holdEnd = 0;
    double sustainStart = 0;
    double sustainEnd = 0;
    double releaseEnd = 0;

    YEnvelope curve;
    YEnvelopeComputer computer;
};
