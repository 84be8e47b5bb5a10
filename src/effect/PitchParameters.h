#pragma once

class YParameterDescriptor;

// The parameters of the harmonizer, in their order. Two of them head the groups of the others.
struct PitchParameter {
    enum Index {
        SoundSettings,
        DryWet,
        Mode,
        GrainSize,
        Strumming,
        KeepPhase, // offered to hosts, but not in the panel
        Sharpness,
        Tune,
        PitchBendRange,
        GlobalPitch,
        Octaves,
        Semitones,
        Cents,
        Pitch,
        Width,
        KeepFormants,
        FormantShift,
        Count,
    };
};

void DescribePitchParameters(YParameterDescriptor (&descriptors)[PitchParameter::Count]);
