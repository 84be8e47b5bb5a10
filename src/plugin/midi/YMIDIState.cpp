/*
 * Snaps bar starts to beats, validates loops and derives from successive positions whether the
 * song plays or jumps.
 */
#include "plugin/midi/YMIDIState.h"

#include <algorithm>
#include <cmath>
#include <utility>

void YMIDIState::SetBarStart(double hostBarStart)
{
    const int32_t beatsPerQuarter = std::max(denominator / 4, 1);
    // With denominator 8, 3.4999 becomes floor(7.4998) / 2 = 3.5.
    barStart = std::floor(hostBarStart * beatsPerQuarter + 0.5) / beatsPerQuarter;
}

void YMIDIState::SetLoop(double start, double end)
{
    const bool exists = start < end - 1e-20;
    loopStart = exists ? start : -1;
    loopEnd = exists ? end : -1;
}

void YPlayState::Update(bool newHostIsPlaying, double position)
{
    hostIsPlaying = newHostIsPlaying;
    const bool wasPlaying = playing;
    jumped = false;
    if (hostIsPlaying) {
        jumped = std::abs(position - std::exchange(lastPosition, position)) > 2;
        // A jump leaves playing as it was, so a running song stays running.
        playing |= !jumped;
    } else {
        playing = false;
    }
    changed = playing != wasPlaying;
}
