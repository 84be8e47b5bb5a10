#pragma once

#include "tests/adapter/TestEffect.h"

#include <cmath>
#include <numbers>

// A plug-in whose first modulator leads one parameter over its whole range.
class ModulatorRig {
public:
    static constexpr double kSampleRate = 44100;

    ModulatorRig()
    {
        modulator.AssignTarget(0, driven);
        modulator.GetFirstTarget().parameterEnabled = true;
        modulator.SwitchByBox(true);
    }

    // What the modulator put out last, -1 to 1: its target is of no use to the sound.
    double GetOutput() const { return 2 * adapter.GetParameter(driven) - 1; }

    void PlayFrom(double position)
    {
        adapter.hostTime.position = position;
        adapter.playState.Update(true, position);
        adapter.playState.Update(true, position); // a song that has jumped plays from the second block on
    }
    void Process(const std::vector<float>& signal, int32_t blockSize)
    {
        for (size_t start = 0; start < signal.size(); start += blockSize) {
            const int32_t count = std::min<int32_t>(blockSize, signal.size() - start);
            const float* const inputs[kGroupStride] = {&signal[start], &signal[start]};
            std::vector<float> left(count), right(count);
            float* const outputs[kGroupStride] = {left.data(), right.data()};
            adapter.ProcessHostBlock(inputs, outputs, count, YOutputMode::Replace);
        }
    }
    void Process(float level, int32_t count) { Process(std::vector<float>(count, level), count); }

    void SendNote(uint8_t note, bool on)
    {
        adapter.ProcessNotePerform({.note = note, .velocity = on ? 1.0 : 0.0, .on = on});
    }

    static std::vector<float> MakeTone(double frequency, double level, int32_t count)
    {
        std::vector<float> tone(count);
        for (int32_t i = 0; i < count; ++i) {
            tone[i] =
                static_cast<float>(level * std::sin(2 * std::numbers::pi * frequency * i / kSampleRate));
        }
        return tone;
    }

    TestAdapter adapter;
    YLFO& modulator = adapter.modulators[0];
    const int32_t driven = adapter.FindParameterIndex("LFO 4 - Automated value");
};
