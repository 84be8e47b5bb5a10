#pragma once

#include <cstdint>

// Where the granular voices take their sound from: recordings of the input, in which each voice reads at its
// own speed. Jumps of the reading place are hidden by a second place, to which the voice fades in time.
class YGrainSource {
public:
    static constexpr double kLongestSeconds = 1; // of a grain

    // Records some of the input and returns how many samples; each voice then reads as many.
    virtual int32_t Record(const float* const* inputs, int32_t count) = 0;
    virtual void StartVoice(int32_t /*key*/) { } // before a voice reads for the first time, or after its end
    virtual void EndVoice(int32_t /*key*/) { }
    virtual void Read(int32_t channel, int32_t key, double ratio, float* target, int32_t count) = 0;

    // How long a voice may go on with what was recorded, in samples.
    virtual double GetTail(double ratio) const = 0;

protected:
    ~YGrainSource() = default;

    // Two places of recordings, read at the same speed and between samples by linear interpolation.
    struct Heads {
        const float* first;
        const float* second;
        double position; // of the first one
        int32_t distance; // of the second one from there
        double speed;
        double fade; // the part of the first one, 0 to 1
        double fadeStep;
    };
    static void ReadHeads(const Heads& heads, float* target, int32_t count);

    // How many steps it takes to leave the range from `low` to before `high`, 1 to `most`.
    static int32_t CountSteps(double position, double step, double low, double high, int32_t most);

    // Heads may read so many samples beyond the range of their position.
    static constexpr int32_t kMargin = 2;
};
