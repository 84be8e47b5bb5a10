#pragma once

#include "core/threads/YSharedValue.h"

#include <cstdint>
#include <set>

class YAudioPlugin;
struct YStoreContext;

// Host parameters that notes moved when a project was saved. Some hosts save the values of all parameters
// beside the state and give them back after it, when these notes are long gone.
class YPlayedParameters {
public:
    void Store(const YStoreContext& context, const YAudioPlugin& plugin); // loads under all locks

    // Whether what the host sets may still be the value of then. That is so for the first second of sound.
    bool AreExpected() const { return secondsLeft > 0; }
    bool IsExpected(int32_t index) const { return AreExpected() && indices.contains(index); } // under a lock
    void PassTime(double seconds);

private:
    std::set<int32_t> indices;
    YSharedValue<double> secondsLeft = 0;
};
