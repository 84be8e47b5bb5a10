#pragma once

#include <cmath>
#include <span>

// How much of a sound of 44100 Hz lies at the frequency.
inline double GetAmplitude(std::span<const float> sound, double frequency)
{
    double real = 0, imaginary = 0, phase = 0;
    for (const float sample : sound) {
        phase += 2 * M_PI * frequency / 44100;
        real += sample * std::cos(phase);
        imaginary += sample * std::sin(phase);
    }
    return 2 * std::hypot(real, imaginary) / static_cast<double>(sound.size());
}
