#pragma once

#include <array>
#include <cstdint>

// Pulls a sung or played note towards the nearest allowed one.
class YPitchQuantizer {
public:
    YPitchQuantizer();

    // 0 to 1 each; both and the sample rate need UpdateCoefficients.
    double speed = 0.5; // how soon the pitch reaches a new note
    double depth = 0.5; // how much of a vibrato is taken away
    double sampleRate = 44100;
    void UpdateCoefficients();

    std::array<bool, 12> allowedClasses; // from C on

    // Takes and returns a note number with fraction, for as many samples as have passed since the last call.
    double Quantize(double note, int32_t count);

private:
    int32_t FindAllowedNote(double note) const;

    static constexpr int32_t kNoNote = -1;

    int32_t currentNote = kNoNote;
    double glide = 0; // 0: the pitch as it came, 1: fully pulled
    double glidePerSample = 0;
    double smoothedDeviation = 0;
    double smoothingLength = 0; // samples
};
