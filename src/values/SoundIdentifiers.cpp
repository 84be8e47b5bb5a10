/*
 * Answers one table of names for each enumeration of sound processing. The type of the argument
 * alone picks the overload; its value is never read. The position of a name is the number of its
 * member, so a name that is added, dropped or moved here needs the same change in the enumeration.
 * The tables are constants with static storage, built at compile time, so the references stay
 * valid and no start-up order matters.
 */
#include "values/SoundIdentifiers.h"

#include "values/YIdentifierIndex.h"

namespace YAudioFilters {

const YIdentifierTable& IdentifiersOf(FilterType)
{
    // The 9 is the position of the first "AllPass". The nine names before it can be found, while
    // positions 9 and 10 share a text that could not tell AllPass from AllPass6.
    static constexpr YIdentifierIndex identifiers(
        {"Peak", "LowShelf", "HighShelf", "LowPass", "HighPass", "LowPass6", "HighPass6", "BandPass", "Notch",
            "AllPass", "AllPass"},
        9);
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(CrossoverGeneralizedType)
{
    // There is no 36 here, so the positions differ from those of the low-pass table: 48 stands at
    // 2, not at 4.
    static constexpr YIdentifierIndex identifiers(
        {"12dB/oct", "24dB/oct", "48dB/oct", "72dB/oct", "96dB/oct", "120dB/oct"});
    return identifiers;
}

} // namespace YAudioFilters

const YIdentifierTable& IdentifiersOf(YLowPassType)
{
    // From position 1 on, the number in the name is twelve times the position, as in "LP 48" at 4;
    // only "LP 6" at 0 falls outside.
    static constexpr YIdentifierIndex identifiers(
        {"LP 6", "LP 12", "LP 24", "LP 36", "LP 48", "LP 60", "LP 72", "LP 84", "LP 96", "LP 108", "LP 120"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YHighPassType)
{
    static constexpr YIdentifierIndex identifiers(
        {"HP 6", "HP 12", "HP 24", "HP 36", "HP 48", "HP 60", "HP 72", "HP 84", "HP 96", "HP 108", "HP 120"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YAttackReleaseMode)
{
    static constexpr YIdentifierIndex identifiers(
        {"Slowest", "Slow", "Medium", "Fast", "Fastest", "Extreme", "Custom", "Custom (logarithmic)"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YReleaseTimeMode)
{
    static constexpr YIdentifierIndex identifiers(
        {"Manual", "Automatic", "Automatic fast", "Linear 1", "Linear 2", "Opto"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YEnvelopePointType)
{
    static constexpr YIdentifierIndex identifiers({"Mode 1", "Mode 2", "Mode 3", "Free 1", "Double 1",
        "Smooth 1", "Smooth 2", "Stairs", "Pulses", "Saw", "Triangles", "Sines"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YEnvelopeSmoothingType)
{
    // The table of point types begins with the same two names. They do not clash, as each
    // enumeration has a table of its own.
    static constexpr YIdentifierIndex identifiers({"Mode 1", "Mode 2"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YSignalGeneratorMode)
{
    static constexpr YIdentifierIndex identifiers({"Normal", "Harmonics"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YSignalShape)
{
    static constexpr YIdentifierIndex identifiers({"Exponencial", "Triangle", "Sine power 8", "Sine power 4",
        "Sine square", "Sine", "Harmonics", "More harmonics", "Disharmonics", "Sine square root",
        "Sine 4-root", "Rectangle", "Saw", "Full saw", "Noise", "Mess"});
    // Compares the 16 names with kLastSignalShape + 1, which is 15 + 1. This notices a missing or
    // surplus name, but not two that are swapped.
    static_assert(identifiers.GetCount() == kSignalShapes);
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YChannelMode)
{
    static constexpr YIdentifierIndex identifiers({"Left + Right", "Left", "Right", "Mono", "Stereo",
        "Mono + Stereo", "Left + Right (neg)", "Surround"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YModulatorMode)
{
    static constexpr YIdentifierIndex identifiers({"Normal", "Envelope", "MIDI Envelope", "Random", "Pitch"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YRangeMode)
{
    static constexpr YIdentifierIndex identifiers(
        {"Up and down", "Full range", "Up only", "Down only", "Interval"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YLFOFollowerMode)
{
    static constexpr YIdentifierIndex identifiers({"Linear", "Squared", "Logarithmic", "Direct"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YLFOEnvelopeMode)
{
    static constexpr YIdentifierIndex identifiers({"MIDI", "Audio"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YMultiParameterMode)
{
    static constexpr YIdentifierIndex identifiers({"Normal", "Switch", "Trigger", "Banks"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YMultiParameterValueMode)
{
    static constexpr YIdentifierIndex identifiers({"Percents", "By first parameter"});
    return identifiers;
}

const YIdentifierTable& IdentifiersOf(YNoteControllerMode)
{
    static constexpr YIdentifierIndex identifiers(
        {"Linear", "Logarithmic", "On/Off", "On/Off (all octaves)", "Switch", "Switch (all octaves)"});
    return identifiers;
}
