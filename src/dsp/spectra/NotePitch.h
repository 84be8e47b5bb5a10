#pragma once

#include "core/Globals.h"

#include <cmath>

// Notes as MIDI numbers them, with a fraction between two keys, and their frequencies in Hz.
inline double NoteToFrequency(double note) { return NoteReferenceFrequency * std::exp2((note - 60) / 12); }
inline double FrequencyToNote(double frequency)
{
    return 60 + 12 * std::log2(frequency / NoteReferenceFrequency);
}
