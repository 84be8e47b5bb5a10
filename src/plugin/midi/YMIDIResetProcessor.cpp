/*
 * Passes notes on to the children first, then calls Reset for those that fit the settings.
 */
#include "plugin/midi/YMIDIResetProcessor.h"

// Velocities come from divisions.
static constexpr double kVelocityTolerance = 1e-20;

void YMIDIResetProcessor::ProcessNote(const YMIDINoteEvent& event)
{
    YMIDIProcessorBase::ProcessNote(event);
    if (settings.enabled && IsTrigger(event)) {
        Reset();
    }
}

bool YMIDIResetProcessor::IsTrigger(const YMIDINoteEvent& event) const
{
    // The event is counted already: the first note held arrives with 1, the last end with 0. An
    // end that the pedal holds still counts.
    const bool isWanted = event.on
        ? settings.noteOn && (!settings.noteOnOnlyFirst || event.channelNoteCount <= 1)
        : settings.noteOff && (!settings.noteOffOnlyLast || event.channelNoteCount <= 0);
    return isWanted && event.note >= settings.minNote && event.note <= settings.maxNote
        && (settings.channel <= 0 || settings.channel == event.channel + 1)
        && event.velocity >= settings.minVelocity - kVelocityTolerance
        && event.velocity - kVelocityTolerance <= settings.maxVelocity;
}
