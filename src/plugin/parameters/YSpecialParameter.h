#pragma once

#include "plugin/YPluginPresets.h"
#include "plugin/parameters/AutomationAdapter.h"

class YADSR;
class YEnvelope;
class YSignalGenerator;

// An object of an effect that stands for many host parameters at once.
struct YSpecialParameter {
    enum class Kind : int32_t { Generator, HarmonicsGenerator, ADSR, Envelope, EnvelopeGraph, Adapter };

    Kind kind = Kind::Generator;
    YString name;
    YString nameItem; // both as those of a YParameterDescriptor
    YString nameGroup;
    union { // by the kind
        YSignalGenerator* generator = nullptr;
        YADSR* adsr;
        YEnvelope* envelope; // also the one that a graph shows
        YAudioPlugin::AutomationAdapter* adapter; // the effect's own
    };
    int32_t orderKey = 0;

    YPluginPresets* presets = nullptr; // of a generator
    int32_t chance = 1; // one in so many randomisations gives it a random preset
};
