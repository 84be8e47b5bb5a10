#pragma once

#include "core/containers/YArray.h"

#include <vector>

// Delays a voice, in step on all its channels.
class YStrumDelay {
public:
    static constexpr int32_t kLongestRun = 256;

    // Fades from one delay to another take so long.
    void Reset(int32_t newChannelCount, int32_t newFadeLength);
    void Reserve(int32_t longestLength); // room that no block has to ask for later
    void Start(int32_t newLength); // a new sound, after silence

    // In samples, at least 1. A new length stretches or squeezes the sound under way, or the sound goes on
    // with the old one until the new one can be read. A voice that is not heard yet just begins later or
    // earlier.
    enum class Change { Stretch, Jump };
    void SetLength(int32_t newLength, Change change);

    // How long it takes until the sound begins to come out.
    int32_t GetSilenceLeft() const { return std::max(0, static_cast<int32_t>(head.delay) + 1 - held); }

    // Delays the same run on each channel. Then all move on.
    void Delay(int32_t channel, float* samples, int32_t count);
    void Advance(int32_t count);

private:
    // How far behind the newest cell the sound is read.
    struct Head {
        double delay;
        double step = 0; // with each sample, as long as there are any left
        int32_t stepsLeft = 0;
        int32_t lastDelay; // where the steps end

        explicit Head(int32_t delay = 1)
            : delay(delay)
            , lastDelay(delay)
        {
        }
        void SlideTo(int32_t newDelay);
        void Advance(int32_t count);
    };

    void MakeRoom();
    void Read(const float* cells, const Head& from, float* target, int32_t count) const;
    uint32_t GetLastIndex() const { return static_cast<uint32_t>(size) - 1; }

    std::vector<YArray<float>> channels; // rings whose size is a power of two; cells are counted on and on
    int32_t size = 0;
    uint32_t written = 0;
    int32_t held = 0; // how many of the last cells hold this sound, with a silent one before it
    int32_t length = 1;
    bool isToJump = false; // once so much sound is held
    Head head;
    Head headBefore; // fades out after a jump
    int32_t fadeLeft = 0;
    int32_t fadeLength = 0;
};
