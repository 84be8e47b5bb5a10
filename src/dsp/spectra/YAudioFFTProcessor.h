#pragma once

#include "core/YObject.h"
#include "core/containers/YArray.h"
#include "dsp/spectra/YRealFFT.h"
#include "dsp/spectra/YSignalWindow.h"

// Hands a stream over as overlapping spectra and joins the edited spectra into a stream again, one frame
// later.
class YAudioFFTProcessor : public YObject {
public:
    YAudioFFTProcessor();

    int32_t frameSize = 1024; // a power of two; counts from the next UpdateSettings on
    int32_t overlapFactor = 8; // frames per frame size
    bool windowTwice = false; // also windows each frame on its way back
    float spectrumGain = 1; // with which spectra are edited

    // Takes a new frame size over, which starts the stream again.
    virtual void UpdateSettings();
    virtual void Reset();

    // The samples that two frames in a row share.
    int32_t GetOverlapLength() const { return frameSize - frameSize / overlapFactor; }

    // Turns the sound under way in two processors, which run in step, into its sum and its difference.
    void MixUnderWay(YAudioFFTProcessor& other, float gain);

    // Both arrays may be the same.
    void Process(float* output, const float* input, int32_t count);

    // The same for two processors that run in step, frame by frame. This one edits both spectra together.
    void ProcessWith(
        YAudioFFTProcessor& other, float* const* outputs, const float* const* inputs, int32_t count);

    // What comes out with the next sample, whatever that will be.
    float GetNextOutput() const { return output[position]; }

protected:
    // Edits a spectrum, packed as YRealFFT says.
    virtual void ProcessSpectrum(int32_t /*size*/, float* /*spectrum*/) { }
    virtual void ProcessSpectra(
        int32_t /*size*/, float* /*spectrum*/, YAudioFFTProcessor& /*other*/, float* /*otherSpectrum*/)
    {
    }

private:
    void SetUpFrames();
    int32_t GetHop() const; // from one frame to the next
    int32_t Exchange(
        float* target, const float* source, int32_t count); // how many, up to the end of the frame
    bool IsFrameFull() const { return position == window.GetSize(); }
    void ReadFrame();
    void WriteFrame();

    YSignalWindow window;
    YRealFFT transform;
    YArray<float> input; // one frame, filled up to `position`
    YArray<float>
        output; // what leaves while the input fills, then what the frames so far add to later output
    YArray<float> frame;
    int32_t position = 0;
};
