#pragma once

#include <cstdint>

enum class YMorphEnd { Keep, KeepAsSlotE, Restore };

// Whatever can blend the settings of its slots A to D, which stand at the corners of a square.
class YMorphTarget {
public:
    static constexpr int32_t kCornerCount = 4; // slot E has this number

    // Answers the active slot. Throws when the slots cannot be read; no morph has begun then.
    virtual int32_t BeginMorph() = 0;

    // A is at (0, 0), B at (1, 0), C at (0, 1) and D at (1, 1).
    virtual void ApplyMorph(double x, double y) = 0;
    virtual void EndMorph(YMorphEnd end) = 0;

protected:
    ~YMorphTarget() = default;
};
