#pragma once

#include "core/threads/YSharedValue.h"

#include <cstdint>

// Where the host's song stands at the first sample of a block. Times are in quarter notes. The host adapters
// fill this in before each block; the processing frame moves the position on within it.
struct YMIDIState {
    double tempo = 120; // quarter notes per minute
    YSharedValue<double> position = 0; // read when the user ends all notes
    double barStart = 0;
    int32_t numerator = 4; // of the time signature
    int32_t denominator = 4;
    double sampleRate = 44100; // of the processing: the host's, times the upsampling factor
    double loopStart = -1; // both -1 without a loop
    double loopEnd = -1;

    // Hosts tell where the bar starts with rounding errors; it lies on a beat. Needs the time signature.
    void SetBarStart(double hostBarStart);
    void SetLoop(double start, double end); // none unless it has a length
};

// Whether the song moves, and how.
class YPlayState {
public:
    bool IsPlaying() const { return playing; }
    bool HasJumped() const { return jumped; } // within the song, since the last block
    bool HasChanged() const { return changed; } // started or stopped since the last block

    // Once a block. A song that starts at another place than it last stood counts as playing from the second
    // block on.
    void Update(bool newHostIsPlaying, double position);
    void Continue(double position) { Update(hostIsPlaying, position); } // in a later part of it

private:
    bool hostIsPlaying = false;
    bool playing = false;
    bool jumped = false;
    bool changed = false;
    double lastPosition = 0;
};
