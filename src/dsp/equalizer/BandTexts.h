#pragma once

#include "values/SoundIdentifiers.h"

// How users read the bands of an equalizer.

// A band keeps its width as a position from 0, the narrowest, to 1. Filters and users know it as Q, from 20
// down to 0.05.
double WidthToQ(double width);
double QToWidth(double q);
YString FormatBandQ(double width);
double ParseBandQ(const YString& text); // a stored one; gives the width

// "A4 (+20 cents)"; empty below the hundredth octave under C0.
YString FormatNoteWithCents(double frequency);

// "Low-pass (24 dB/oct)": the separator stands before the slope, which is that of `sectionCount` sections.
YString GetFilterTypeLabel(
    YAudioFilters::FilterType type, int32_t sectionCount = 1, const YString& separator = " ");
