/*
 * Turns the pitch of the first input channel into a modulator value. Process passes changed
 * settings to the detector, feeds it the block, and sends a usable pitch through Tune, if that is
 * enabled, and FindPosition into `lastOutput`. That value is held while no pitch is found, but the
 * waveform is still mixed in for each block. Frequencies are log10 of Hz in the parameters and
 * plain Hz in the detector and in Tune.
 */
#include "adapter/modulators/YLFOPitch.h"

#include "adapter/StoredSettings.h"
#include "dsp/spectra/NotePitch.h"
#include "plugin/parameters/ParameterTexts.h"

#include <cmath>

// In log10 of Hz like the parameters they are defaults for: about 1.70 and 3.30.
static const double kLowestVoice = std::log10(50);
static const double kHighestVoice = std::log10(2000);

YLFOPitch::YLFOPitch()
{
    const auto addFrequency = [this](YParameterDescriptor& descriptor, int32_t orderKey, const char* name,
                                  double defaultValue) {
        AddParameter(descriptor, orderKey, name, LogFrequencyMin, LogFrequencyMax, defaultValue,
            FrequencyLogParameterText);
    };
    AddParameter(lfoModulation, 50, "Pitch - LFO modulation", 0, 1, 0, PercentsParameterText);
    AddWholeParameter(shiftOctaves, 50, "Pitch - Shift octaves", -10, 10, "{+0}");
    AddWholeParameter(shiftSemitones, 50, "Pitch - Shift semitones", -24, 24, "{+0}");
    AddParameter(shiftCents, 50, "Pitch - Shift cents", -100, 100, 0, "{+0.1}");
    addFrequency(minFrequency, 50, "Pitch - Min frequency", LogFrequencyMin);
    addFrequency(maxFrequency, 50, "Pitch - Max frequency", LogFrequencyMax);
    addFrequency(minFrequencyRec, 54, "Pitch - Min recognized frequency", kLowestVoice);
    addFrequency(maxFrequencyRec, 54, "Pitch - Max recognized frequency", kHighestVoice);
    AddParameter(stabilization, 55, "Pitch - Stabilization", 0, 1, 0.01, TimeMSParameterText);
    AddParameter(speed, 74, "Pitch - Speed", 0, 1, 0.75, PercentsParameterText);
    AddParameter(threshold, 51, "Pitch - Threshold", 0, 1, 0.1, VolumeParameterText);
    AddParameter(accuracy, 51, "Pitch - Detection accuracy", 0, 1, 0.8, PercentsParameterText);
    AddParameter(autoTuneSpeed, 50, "Pitch - Auto-tune speed", 0, 1, 0.5, PercentsParameterText);
    AddParameter(autoTuneDepth, 50, "Pitch - Auto-tune depth", 0, 1, 0.5, PercentsParameterText);
}

void YLFOPitch::Store(const YStoreContext& context)
{
    StoreSetting(context, "LFOModulation", lfoModulation);
    StoreSetting(context, "ShiftOctaves", shiftOctaves);
    StoreSetting(context, "ShiftSemitones", shiftSemitones);
    StoreSetting(context, "ShiftCents", shiftCents);
    StoreSetting(context, "MinFrequency", minFrequency, LogFrequencyMin);
    StoreSetting(context, "MaxFrequency", maxFrequency, LogFrequencyMax);
    StoreSetting(context, "MinFrequencyRec", minFrequencyRec, kLowestVoice);
    StoreSetting(context, "MaxFrequencyRec", maxFrequencyRec, std::log10(20000));
    StoreSetting(context, "Stabilization", stabilization);
    StoreSetting(context, "Speed", speed, 1);
    StoreSetting(context, "Threshold", threshold);
    StoreSetting(context, "Accuracy", accuracy, 0.8);
    StoreSetting(context, "AutoTuneEnable", autoTuneEnable);
    StoreSetting(context, "AutoTuneSpeed", autoTuneSpeed, 0.5);
    StoreSetting(context, "AutoTuneDepth", autoTuneDepth, 0.5);
}

void YLFOPitch::InitProcessing(double sampleRate)
{
    detector.SetSampleRate(sampleRate);
    autoTune.sampleRate = sampleRate;
    autoTune.UpdateCoefficients();
    // The middle of the range, which is the output until a first pitch is found.
    lastOutput = 0;
}

double YLFOPitch::Process(const YModulatorBlock& block)
{
    constexpr double kLowestPitch = 20;

    UpdateDetector();
    detector.Process(block.inputs[0], block.count);
    const double pitch = detector.GetPitch();
    // Below this the pitch counts as none. Tune is then not called either, so the quantizer takes
    // no step during a gap.
    if (pitch >= kLowestPitch) {
        lastOutput = 2 * FindPosition(autoTuneEnable ? Tune(pitch, block.count) : pitch) - 1;
    }
    return std::lerp(lastOutput, block.wave, lfoModulation.GetFloat());
}

static bool Take(double& setting, double value)
{
    const bool isNew = setting != value;
    setting = value;
    return isNew;
}

void YLFOPitch::UpdateDetector()
{
    constexpr double kLongestStabilization = 60;

    const double level = threshold.GetFloat();
    // The parameter is an amplitude and the gate is its square: 0.1 becomes 0.01.
    detector.levelGate = level * level;
    detector.minFrequency = std::pow(10, minFrequencyRec.GetFloat());
    detector.maxFrequency = std::pow(10, maxFrequencyRec.GetFloat());

    const double inaccuracy = 1 - accuracy.GetFloat();
    // Falls with the square of the inaccuracy, from 0.995 at full accuracy to 0.7 at none; the
    // default of 0.8 gives 0.995 - 0.295 * 0.04 = 0.9832. Like the two settings below, it needs an
    // update call of its own, made only when the value is new.
    if (Take(detector.overlap, 0.995 - 0.295 * inaccuracy * inaccuracy)) {
        detector.UpdateSettings();
    }
    if (Take(detector.stabilityTime, std::clamp(stabilization.GetFloat(), 0.0, kLongestStabilization))) {
        detector.UpdateStabilityFrames();
    }
    if (Take(detector.smoothing, speed.GetFloat())) {
        detector.UpdateSmoothing();
    }
}

double YLFOPitch::Tune(double frequency, int32_t count)
{
    // Taken outside the condition: behind the `||`, a changed depth would skip this call and leave
    // the new speed to a later block.
    const bool isNewSpeed = Take(autoTune.speed, autoTuneSpeed.GetFloat());
    if (Take(autoTune.depth, autoTuneDepth.GetFloat()) || isNewSpeed) {
        autoTune.UpdateCoefficients();
    }
    return NoteToFrequency(autoTune.Quantize(FrequencyToNote(frequency), count));
}

// Where a frequency lies in the modulator's range once it is shifted.
double YLFOPitch::FindPosition(double frequency) const
{
    double lowest = minFrequency.GetFloat();
    double highest = maxFrequency.GetFloat();
    // An empty or reversed range would make the division below fail or run backwards, so the full
    // range stands in for it.
    if (lowest >= highest) {
        lowest = LogFrequencyMin;
        highest = LogFrequencyMax;
    }
    // The divisors have to be floating point: 7 semitones are 0.583 octaves, where whole numbers
    // would give 0.
    const double octaves =
        shiftOctaves.GetInteger() + shiftSemitones.GetInteger() / 12.0 + shiftCents.GetFloat() / 1200;
    // An octave adds log10(2), about 0.301. 440 Hz shifted up by one becomes 2.944, which is 880
    // Hz, and lies at 0.944 in a range from 100 to 1000 Hz.
    const double shifted = std::log10(frequency) + octaves * std::log10(2);
    return std::clamp((shifted - lowest) / (highest - lowest), 0.0, 1.0);
}
