#pragma once

#include "core/YObject.h"
#include "core/containers/YArray.h"
#include "dsp/spectra/YRealFFT.h"
#include "dsp/spectra/YSignalWindow.h"

// Hands a stream over as overlapping spectra, to be looked at only.
class YAudioFFTReader : public YObject {
public:
    YAudioFFTReader(int32_t blockSize, double overlap);

    int32_t blockSize; // a power of two
    double overlap; // the part of a block that the next one has again, 0 to 1

    // Takes over the two above.
    virtual void UpdateSettings();

    virtual void Process(const float* samples, int32_t count);
    void ForgetSound() { position = 0; }

protected:
    // Looks at a spectrum, packed as YRealFFT says.
    virtual void AnalyseFrame(int32_t /*size*/, float* /*spectrum*/) { }

    int32_t GetHop() const { return window.GetSize() - kept; }

private:
    YSignalWindow window;
    YRealFFT transform;
    YArray<float> block; // filled up to `position`
    YArray<float> frame;
    int32_t position = 0;
    int32_t kept = 0; // samples that the next block has again
};
