#pragma once

#include "core/threads/YSharedValue.h"
#include "core/threads/YSynchronizer.h"
#include "dsp/envelopes/YEnvelope.h"
#include "dsp/envelopes/YEnvelopeComputer.h"
#include "dsp/filters/YGaussianSmoother.h"
#include "dsp/generator/SignalShapes.h"
#include "dsp/samples/YSampleBuffer.h"

#include <array>
#include <atomic>

class YXMLItem;

// Presets of a generator hold the mode in use and leave the other one alone.
enum class YSignalSettings { All, ModeInUse };

// A periodic signal, kept as the points of one period. They are either layers of ready-made shapes, a drawn
// curve, steps and a sample, which are then bent in many ways, or a sum of harmonics.
//
// The settings are open to change, under the lock, which each operation holds throughout. Then Compute is
// due, or RequestUpdate, which leaves the work to the thread that reads the signal. The shared values are for
// hosts as well, which read them at any time and without the lock.
class YSignalGenerator {
public:
    using Period = std::array<float, kSignalPeriod>;

    static constexpr int32_t kMostSteps = 32;
    static constexpr int32_t kMostHarmonics = 256;

    YSignalGenerator();

    YSignalGenerator& operator=(const YSignalGenerator&) = delete;

    // Leaves the curves, the steps, the shape and the samples as they are.
    void SetDefaults();

    // Makes the period anew.
    void PrepareSmoothing(); // takes the time and the room now that the first smoothing would take in a block
    void Compute();

    // What the next UpdateIfPending does: Compute, after RequestAnalysis with AnalyseCustomSample before it.
    void RequestUpdate() { pending.fetch_or(kPendingTable, std::memory_order_relaxed); }
    void RequestAnalysis() { pending.fetch_or(kPendingTable | kPendingAnalysis, std::memory_order_relaxed); }
    bool UpdateIfPending(); // whether there was a change

    // The signal at a phase, of which 1 is a whole period. Takes no lock.
    double GetValue(double phase) const;
    const float* GetPeriod() const { return table; } // the first point follows the last one again

    // Draws the steps alone.
    void RenderSteps(float* target, double depth) const;

    // Makes a period of a whole sample. Compute is due afterwards.
    void LoadCustomSample(const YSampleBuffer& sample);

    // Turns a period into harmonics and changes to them.
    void SetFromWaveform(const float* waveform);

    // Takes the harmonics from the analysed sample and invents others, as the settings say. Compute is due
    // afterwards. The long part of it needs no lock; harmonics that are loaded meanwhile stay as they are.
    void AnalyseCustomSample();

    // Moves the settings of AnalyseCustomSample, which is due afterwards, by up to the amount; 1 and more
    // gives new ones.
    void RandomizeHarmonicsGenerator(double amount);

    void SaveToXml(YXMLItem& item, YSignalSettings extent = YSignalSettings::All);
    void LoadFromXml(YXMLItem& item, YSignalSettings extent = YSignalSettings::All);
    YSharedValue<uint32_t> loadCount = 0; // whoever keeps an older copy must not bring it back

    YSynchronizer& GetLock() const
    {
        YSynchronizer* const given = lock;
        return given ? *given : ownLock;
    }
    YSharedValue<YSynchronizer*> lock = nullptr; // null: one of its own

    YSharedValue<YSignalGeneratorMode> mode = YSignalGeneratorMode::Normal;

    // ---- Layers. Each covers those before it by its depth, 0 to 1.

    YSharedValue<double> shapePosition =
        static_cast<double>(YSignalShape::Sine); // among the shapes, mixing neighbours

    YEnvelope shapeEnvelope;
    YSharedValue<double> envelopeDepth = 0;

    struct StepsPart {
        int32_t count = 8;
        YSharedValue<float> values[kMostSteps]; // -1 to 1
        YSharedValue<int8_t> types[kMostSteps]; // of the step shapes
        bool baseLowest = true; // steps rise from -1, else from 0
        YSharedValue<double> depth = 0;
    };
    StepsPart steps;
    static float GetNewStep(int32_t index) { return index % 2 == 0 ? 1 : -1; }

    bool customSampleLoaded = false;
    Period customWaveform{}; // to be set by SetCustomSample alone, or a save loses it
    YSharedValue<double> customDepth = 0;

    // ---- What then happens to the layers, in this order

    struct OperationsPart {
        YSharedValue<double> phase = 0; // all from -1 to 1
        YSharedValue<double> skew = 0;
        YSharedValue<double> fullSkew = 0;
        YSharedValue<double> halve = 0;
        YSharedValue<double> harmonicAmounts[7]; // the signal itself, added at 2 to 8 times its frequency
        YSharedValue<double> harmonicPhases[7]; // 0 to 1
        bool transformEnabled = false;
        bool amplitudeTransformEnabled = false;
        YEnvelope transform; // from time to time
        YEnvelope amplitudeTransform; // from level to level, after the smoothing
    };
    OperationsPart operations;
    YSharedValue<double> smoothness = 0;

    // ---- The other mode, with the settings of the generator that invents harmonics

    struct HarmonicsPart {
        int32_t count = 32;
        YSharedValue<float> magnitudes[kMostHarmonics] = {1}; // all from 0 to 1
        YSharedValue<float> phases[kMostHarmonics];

        YSharedValue<double> harmonicity = 0.5; // -1 to 1: from dissonant to consonant ones
        YSharedValue<double> slope = -0.5; // -1 to 1: from dark to bright
        YSharedValue<double> fullness = 0.5;
        YSharedValue<double> fundamentalMinimum = 0.75;
        uint64_t seed = 0;

        YSharedValue<double> sampleRatio = 1; // 1: the analysed sample alone
        YSharedValue<double> samplePosition = 0.2;

        YSharedValue<double> sharpen = 0; // -1 to 1
        YSharedValue<double> noise = 0;
        YSharedValue<double> clean = 0;
        YSharedValue<double> compress = 0;
        YSharedValue<double> harmonize = 0;
    };
    HarmonicsPart harmonics;

    // ---- The sample that harmonics are taken from, and what became of it

    YString sampleFilePath;
    std::shared_ptr<const YSampleBuffer> analysedSample; // not stored; may be null. Editors hold it too
    YSampleBuffer analysedPeriod;
    YString analysisMessage;

    YSharedValue<int32_t> currentPresetIndex = 0;

private:
    static constexpr uint8_t kPendingTable = 1;
    static constexpr uint8_t kPendingAnalysis = 2;

    void MixLayers();
    void RenderEnvelope(const YEnvelope& envelope, float* target, double step);
    void Reshape();
    template <typename Place> void Warp(Place getPlace);
    void Halve();
    void AddHarmonics();
    void SumHarmonics();

    void ReadHarmonics(const float* waveform);
    void SetCustomSample(const Period& waveform);

    void Store(const YStoreContext& context, YSignalSettings extent);
    void StoreMode(const YStoreContext& context, YSignalGeneratorMode stored);
    void StoreIdleMode(const YStoreContext& context, YSignalGeneratorMode idle);
    void StoreLayers(const YStoreContext& context);
    void StoreSteps(const YStoreContext& context);
    void StoreOperations(const YStoreContext& context);
    void StoreHarmonics(const YStoreContext& context);

    mutable YLock ownLock;
    YString customText; // of the sample, as it is stored
    std::atomic<uint8_t> pending = 0;
    uint32_t harmonicsLoadCount = 0; // tells an analysis that its harmonics are gone
    float table[kSignalPeriod + 1];

    // For the computation alone; kept, since the audio thread must not allocate.
    Period wave;
    Period copy;
    Period spare;
    YEnvelopeComputer computer;
    YGaussianSmoother smoother;
    YRealFFT transform;
};
