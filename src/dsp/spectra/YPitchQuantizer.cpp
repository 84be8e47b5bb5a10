/*
 * Finds the nearest allowed note and draws the pitch towards it. Quantize subtracts a growing
 * share of the smoothed deviation and starts again from none at each change of note, so the first
 * value after one is the pitch as it came.
 */
#include "dsp/spectra/YPitchQuantizer.h"

#include <algorithm>
#include <cmath>

YPitchQuantizer::YPitchQuantizer()
{
    allowedClasses.fill(true);
    UpdateCoefficients();
}

void YPitchQuantizer::UpdateCoefficients()
{
    // At speed 0.5 and 44100 Hz a full pull takes about 2757 samples; the added 1 avoids a
    // division by zero at speed 1.
    glidePerSample = 1 / (std::pow(1 - speed, 4) * sampleRate + 1);
    smoothingLength = std::pow(1 - depth, 4) * sampleRate;
}

double YPitchQuantizer::Quantize(double note, int32_t count)
{
    const int32_t nearest = FindAllowedNote(note);
    if (nearest != currentNote) {
        currentNote = nearest;
        glide = 0;
        smoothedDeviation = 0;
    }
    if (nearest == kNoNote) {
        return note;
    }
    const double memory = smoothingLength > 0 ? std::exp(-count / smoothingLength) : 0;
    smoothedDeviation = (1 - memory) * (note - nearest) + memory * smoothedDeviation;
    const double result = note - glide * smoothedDeviation;
    glide = std::min(1.0, glide + count * glidePerSample);
    return result;
}

// Looks on both sides in turn, first on the one that the pitch leans to.
int32_t YPitchQuantizer::FindAllowedNote(double note) const
{
    if (!(note >= -0.5)) {
        return kNoNote; // silence arrives as minus infinity
    }
    int32_t candidate = static_cast<int32_t>(std::floor(note + 0.5));
    int32_t direction = note > candidate ? 1 : -1;
    for (int32_t distance = 1; distance <= 12; ++distance) {
        // Note 60.3 tries 60, 61, 59, 62, 58 and so on; adding 12 keeps the index from turning
        // negative.
        if (allowedClasses[(candidate + 12) % 12]) {
            return candidate < 0 ? kNoNote : candidate;
        }
        candidate += direction * distance;
        direction = -direction;
    }
    return kNoNote;
}
