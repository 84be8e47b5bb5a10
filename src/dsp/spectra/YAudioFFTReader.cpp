/*
 * Collects a stream into overlapping blocks and passes the spectrum of each full block to
 * AnalyseFrame, within the call to Process. The window is applied to a copy, so the block keeps
 * the plain samples that the next one shares with it. Changed settings count after UpdateSettings.
 */
#include "dsp/spectra/YAudioFFTReader.h"

#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

YAudioFFTReader::YAudioFFTReader(int32_t blockSize, double overlap)
    : blockSize(blockSize)
    , overlap(overlap)
{
    YAudioFFTReader::UpdateSettings();
}

void YAudioFFTReader::UpdateSettings()
{
    if (blockSize != window.GetSize()) {
        window.Build(blockSize, YWindowType::Hann);
        transform.Prepare(blockSize);
        block.SetCount(blockSize);
        frame.SetCount(blockSize);
        // A smaller block may already be more than full; without the limit, Process would copy a
        // negative count.
        position = std::min(position, blockSize);
    }
    // Keeps at most one sample less than a block, so that each block brings something new: an
    // overlap of 1 keeps 4095 of 4096.
    kept = static_cast<int32_t>(std::clamp(blockSize * overlap, 0.0, blockSize - 1.0));
}

void YAudioFFTReader::Process(const float* samples, int32_t count)
{
    const int32_t size = window.GetSize();
    while (count > 0) {
        const int32_t length = std::min(count, size - position);
        ippsCopy_32f(samples, &block[position], length);
        samples += length;
        count -= length;
        position += length;
        if (position == size) {
            MultiplySSE(frame.GetItems(), block.GetItems(), window.GetValues(), size);
            transform.Forward(frame.GetItems());
            AddConstantSSE(frame.GetItems(), size, kDenormalGuard);
            AnalyseFrame(size, frame.GetItems());
            ippsMove_32f(&block[size - kept], &block[0], kept);
            position = kept;
        }
    }
}
