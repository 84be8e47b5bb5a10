#pragma once

#include <cmath>
#include <cstdint>

// Where in the host's song a frame lies, in quarter notes. The song runs in 4/4 at one tempo, in quarter
// notes a minute.
struct SongTime {
    static constexpr int kBeatsPerBar = 4;

    SongTime(int64_t frame, double sampleRate, double tempo)
        : position(static_cast<double>(frame) / sampleRate * tempo / 60)
        , barStart(std::floor(position / kBeatsPerBar) * kBeatsPerBar)
    {
    }

    double position;
    double barStart;
};
