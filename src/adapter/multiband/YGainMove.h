#pragma once

#include <cstdint>

// Leads a gain to that of other settings while an effect still gives the sound of those before, which fades
// into the new one. Each of the two sounds has its own gain then, as if they had been mixed behind it.
class YGainMove {
public:
    void Begin(double presentGain, int32_t newLength);
    void Break() { left = 0; }
    bool IsUnderWay() const { return left > 0; }

    // The gain after so many samples more. The wanted one may move meanwhile.
    double Advance(double wantedGain, int32_t count);

private:
    double gainBefore = 1;
    int32_t length = 1;
    int32_t left = 0;
};
