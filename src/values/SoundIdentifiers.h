/*
 * Numbers the choices of sound processing from zero and ties each enumeration to its table of
 * names. IdentifiersOf gives the table, and constant objects made from YIdentifierParser and
 * YIdentifierName, called like functions, turn a text into a member and a member into a text. The
 * number of an enumerator is the position of its name in SoundIdentifiers.cpp, so both lists have
 * to change together. Where settings keep names, a changed text no longer matches the stored one;
 * where they keep numbers, the order must stay.
 */
#pragma once

#include "values/YIdentifierTable.h"

// The enumerations of sound processing, each with the names under which its members are stored and shown.

namespace YAudioFilters {

// The last one is the all-pass of the first order; neither all-pass is found by its name.
enum class FilterType : int32_t {
    Peak,
    LowShelf,
    HighShelf,
    LowPass,
    HighPass,
    LowPass6,
    HighPass6,
    BandPass,
    Notch,
    AllPass,
    AllPass6
};
// Declared inside the namespace, so that argument-dependent lookup finds it for a FilterType, even
// from a template outside.
const YIdentifierTable& IdentifiersOf(FilterType);

// Slopes in dB per octave.
enum class CrossoverGeneralizedType : int32_t { Slope12, Slope24, Slope48, Slope72, Slope96, Slope120 };
const YIdentifierTable& IdentifiersOf(CrossoverGeneralizedType);

} // namespace YAudioFilters

// There is no round trip for the two all-pass types: the table has one text for both, "AllPass",
// and the parser does not find it.
inline constexpr YIdentifierParser<YAudioFilters::FilterType> ParseFilterType;
inline constexpr YIdentifierName<YAudioFilters::FilterType> GetFilterTypeName;

inline constexpr YIdentifierParser<YAudioFilters::CrossoverGeneralizedType> ParseCrossoverGeneralizedType;
inline constexpr YIdentifierName<YAudioFilters::CrossoverGeneralizedType> GetCrossoverGeneralizedTypeName;

// The numbers are positions, not slopes: LP6 is 0, LP12 is 1 and LP120 is 10. A cast to
// CrossoverGeneralizedType would hit another slope, since that one lacks 36: 4 is LP48 here and
// Slope96 there.
enum class YLowPassType : int32_t { LP6, LP12, LP24, LP36, LP48, LP60, LP72, LP84, LP96, LP108, LP120 };
const YIdentifierTable& IdentifiersOf(YLowPassType);
inline constexpr YIdentifierParser<YLowPassType> ParseLowPassType;
inline constexpr YIdentifierName<YLowPassType> GetLowPassTypeName;

// Runs in step with YLowPassType, so equal numbers mean equal slopes: LP48 and HP48 are both 4.
enum class YHighPassType : int32_t { HP6, HP12, HP24, HP36, HP48, HP60, HP72, HP84, HP96, HP108, HP120 };
const YIdentifierTable& IdentifiersOf(YHighPassType);
inline constexpr YIdentifierParser<YHighPassType> ParseHighPassType;
inline constexpr YIdentifierName<YHighPassType> GetHighPassTypeName;

enum class YAttackReleaseMode : int32_t {
    Slowest,
    Slow,
    Medium,
    Fast,
    Fastest,
    Extreme,
    // The two custom modes follow the six named speeds, at 6 and 7, so a new speed put before them
    // would renumber both.
    Custom,
    CustomLogarithmic
};
const YIdentifierTable& IdentifiersOf(YAttackReleaseMode);
inline constexpr YIdentifierParser<YAttackReleaseMode> ParseAttackReleaseMode;
inline constexpr YIdentifierName<YAttackReleaseMode> GetAttackReleaseModeName;

enum class YReleaseTimeMode : int32_t { Manual, Automatic, AutomaticFast, Linear1, Linear2, Opto };
const YIdentifierTable& IdentifiersOf(YReleaseTimeMode);
inline constexpr YIdentifierParser<YReleaseTimeMode> ParseReleaseTimeMode;
inline constexpr YIdentifierName<YReleaseTimeMode> GetReleaseTimeModeName;

// Shares some words with YSignalShape but not the numbers: Saw is 9 here and 12 there, so a cast
// does not convert them.
enum class YEnvelopePointType : int32_t {
    Mode1,
    Mode2,
    Mode3,
    Free1,
    Double1,
    Smooth1,
    Smooth2,
    Stairs,
    Pulses,
    Saw,
    Triangles,
    Sines
};
const YIdentifierTable& IdentifiersOf(YEnvelopePointType);
inline constexpr YIdentifierParser<YEnvelopePointType> ParseEnvelopePointType;
inline constexpr YIdentifierName<YEnvelopePointType> GetEnvelopePointTypeName;

enum class YEnvelopeSmoothingType : int32_t { Mode1, Mode2 };
const YIdentifierTable& IdentifiersOf(YEnvelopeSmoothingType);
inline constexpr YIdentifierParser<YEnvelopeSmoothingType> ParseEnvelopeSmoothingType;
inline constexpr YIdentifierName<YEnvelopeSmoothingType> GetEnvelopeSmoothingTypeName;

enum class YSignalGeneratorMode : int32_t { Normal, Harmonics };
const YIdentifierTable& IdentifiersOf(YSignalGeneratorMode);
inline constexpr YIdentifierParser<YSignalGeneratorMode> ParseSignalGeneratorMode;
inline constexpr YIdentifierName<YSignalGeneratorMode> GetSignalGeneratorModeName;

enum class YSignalShape : int32_t {
    Exponential,
    Triangle,
    SinePower8,
    SinePower4,
    SineSquare,
    Sine,
    Harmonics,
    MoreHarmonics,
    Disharmonics,
    SineSquareRoot,
    Sine4Root,
    Rectangle,
    Saw,
    FullSaw,
    Noise,
    Mess
};
const YIdentifierTable& IdentifiersOf(YSignalShape);
// A name but no parser: settings hold shapes by number, so there is no text to read back.
inline constexpr YIdentifierName<YSignalShape> GetSignalShapeName;

// Settings hold the numbers of shapes, so new ones come last.
inline constexpr int32_t kLastSignalShape = static_cast<int32_t>(YSignalShape::Mess);
// Now 15 + 1 = 16. A shape added after Mess needs kLastSignalShape moved to it; until then the
// static_assert in SoundIdentifiers.cpp stops the build once the name is in the table.
inline constexpr int32_t kSignalShapes = kLastSignalShape + 1;

// YChannelMode{} is LeftAndRight, so StoreKeptName takes that for an unknown name unless its
// caller gives another.
enum class YChannelMode : int32_t {
    LeftAndRight,
    Left,
    Right,
    Mono,
    Stereo,
    MonoAndStereo,
    LeftAndRightNegative,
    Surround
};
const YIdentifierTable& IdentifiersOf(YChannelMode);
inline constexpr YIdentifierParser<YChannelMode> ParseChannelMode;
inline constexpr YIdentifierName<YChannelMode> GetChannelModeName;

enum class YModulatorMode : int32_t { Normal, Envelope, MIDIEnvelope, Random, Pitch };
const YIdentifierTable& IdentifiersOf(YModulatorMode);
inline constexpr YIdentifierParser<YModulatorMode> ParseModulatorMode;
inline constexpr YIdentifierName<YModulatorMode> GetModulatorModeName;

enum class YRangeMode : int32_t { UpAndDown, FullRange, UpOnly, DownOnly, Interval };
const YIdentifierTable& IdentifiersOf(YRangeMode);
inline constexpr YIdentifierParser<YRangeMode> ParseRangeMode;
inline constexpr YIdentifierName<YRangeMode> GetRangeModeName;

enum class YLFOFollowerMode : int32_t { Linear, Squared, Logarithmic, Direct };
const YIdentifierTable& IdentifiersOf(YLFOFollowerMode);
inline constexpr YIdentifierParser<YLFOFollowerMode> ParseLFOFollowerMode;
inline constexpr YIdentifierName<YLFOFollowerMode> GetLFOFollowerModeName;

enum class YLFOEnvelopeMode : int32_t { MIDI, Audio };
const YIdentifierTable& IdentifiersOf(YLFOEnvelopeMode);
inline constexpr YIdentifierParser<YLFOEnvelopeMode> ParseLFOEnvelopeMode;
inline constexpr YIdentifierName<YLFOEnvelopeMode> GetLFOEnvelopeModeName;

enum class YMultiParameterMode : int32_t { Normal, Switch, Trigger, Banks };
const YIdentifierTable& IdentifiersOf(YMultiParameterMode);
inline constexpr YIdentifierParser<YMultiParameterMode> ParseMultiParameterMode;
inline constexpr YIdentifierName<YMultiParameterMode> GetMultiParameterModeName;

enum class YMultiParameterValueMode : int32_t { Percents, ByFirstParameter };
const YIdentifierTable& IdentifiersOf(YMultiParameterValueMode);
inline constexpr YIdentifierParser<YMultiParameterValueMode> ParseMultiParameterValueMode;
inline constexpr YIdentifierName<YMultiParameterValueMode> GetMultiParameterValueModeName;

// Each mode for all octaves directly follows its plain one: OnOff is 2 and OnOffAllOctaves 3,
// Switch is 4 and SwitchAllOctaves 5.
enum class YNoteControllerMode : int32_t {
    Linear,
    Logarithmic,
    OnOff,
    OnOffAllOctaves,
    Switch,
    SwitchAllOctaves
};
const YIdentifierTable& IdentifiersOf(YNoteControllerMode);
inline constexpr YIdentifierParser<YNoteControllerMode> ParseNoteControllerMode;
inline constexpr YIdentifierName<YNoteControllerMode> GetNoteControllerModeName;
