#pragma once

#include <optional>

class YMPEGSource;

// What the header of an audio frame tells about its stream.
struct YMPEGHeader {
    int version = 0; // MPEG-1 or MPEG-2
    int layer = 0; // 1 to 3
    int samplingFrequency = 0; // in Hz
    bool isStereo = false;
    int bitRate = 0; // in bits per second
};

// Reads the frame header at the source's position and consumes nothing. Answers nothing when no valid header
// stands there or when it names no bit rate (free format).
std::optional<YMPEGHeader> ProbeMPEGHeader(YMPEGSource& source);
