/*
 * Stores or loads the trigger settings through a single list of names, with the direction given by
 * the context.
 */
#include "dsp/followers/YMIDITriggerSettings.h"

#include "io/xml/StoredNumbers.h"

void YMIDITriggerSettings::Store(const YStoreContext& context)
{
    // A fresh object supplies the defaults, so the initializers in the struct are the one place to
    // change them. The quoted names are what documents contain; renaming one loses touch with the
    // values saved under it.
    const YMIDITriggerSettings defaults;
    StoreSetting(context, "Enabled", enabled, defaults.enabled);
    StoreSetting(context, "NoteOn", noteOn, defaults.noteOn);
    StoreSetting(context, "NoteOnOnlyFirst", noteOnOnlyFirst, defaults.noteOnOnlyFirst);
    StoreSetting(context, "NoteOff", noteOff, defaults.noteOff);
    StoreSetting(context, "NoteOffOnlyLast", noteOffOnlyLast, defaults.noteOffOnlyLast);
    StoreSetting(context, "MinVelocity", minVelocity, defaults.minVelocity);
    StoreSetting(context, "MaxVelocity", maxVelocity, defaults.maxVelocity);
    StoreSetting(context, "Channel", channel, defaults.channel);
    StoreSetting(context, "MinNote", minNote, defaults.minNote);
    StoreSetting(context, "MaxNote", maxNote, defaults.maxNote);
    StoreSetting(context, "Phase", phase, defaults.phase);
}
