#pragma once

#include "adapter/modulators/YLFOSource.h"

// A smooth random curve that is the same each time the song passes.
class YLFORandomizer : public YLFOSource {
public:
    YLFORandomizer();

    void Store(const YStoreContext& context);

    void InitProcessing(double newSampleRate);
    double Process(const YModulatorBlock& block, const YSignalGenerator& signal); // -1 to 1

    YLFOShaping shaping;
    YParameterDescriptor speed; // log2 of the steps in a quarter note
    YParameterDescriptor smoothness;

private:
    double GetSongPosition(const YModulatorBlock& block);

    double sampleRate = 0;
    double position = 0; // in quarter notes, while the host tells none
};
