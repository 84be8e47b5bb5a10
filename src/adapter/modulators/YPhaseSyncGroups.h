#pragma once

#include <cstdint>

// Modulators of one group share phase and rate: the first one that runs in a block sets them for the others.
class YPhaseSyncGroups {
public:
    static constexpr int32_t kCount = 4;

    void ClosePass(); // once a block, before the modulators

    // Groups count from 1. The rate is in cycles per sample.
    void Sync(int32_t group, double& phase, double& rate);

private:
    struct Group {
        bool isSet = false; // in this pass
        double phase = 0;
        double rate = 0;
    };
    Group groups[kCount];
};
