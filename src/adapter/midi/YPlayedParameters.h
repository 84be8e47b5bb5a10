#pragma once

#include "core/threads/YSharedValue.h"

#include <cstdint>
#include <map>

class YAudioPlugin;
struct YStoreContext;

// Host parameters that notes moved when a project was saved. Some hosts save the values of all parameters
// beside the state and give them back after it, when these notes are long gone.
class YPlayedParameters {
public:
    void Store(const YStoreContext& context, const YAudioPlugin& plugin); // loads under all locks

    // Whether what the host sets is the value of then: the first one of each that comes before the host has
    // asked for a second of sound. Later ones are the user's, or automation.
    bool AreExpected() const { return secondsLeft > 0; }
    bool TakeBack(int32_t index); // under a lock, as the next one
    void PassTime(double seconds);

private:
    std::map<int32_t, bool> cameBack; // by their indices
    YSharedValue<double> secondsLeft = 0;
};
