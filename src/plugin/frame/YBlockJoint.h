#pragma once

#include <cstdint>

// Rounds off the corner in a channel where a block does not follow from the one before: what came last is
// played back again while it fades into the new sound.
class YBlockJoint {
public:
    void Join(float* samples, int32_t count, bool follows);

private:
    static constexpr int32_t kLength = 64;

    float last[kLength]; // the latest sample first
    int32_t lastCount = 0;
};
