#pragma once

#include "plugin/YAudioPlugin.h"

// Leads parameters that were set between two blocks to their new values across the next one. A value that
// somebody sets on the way ends its ramp.
class YParameterRamps {
public:
    explicit YParameterRamps(YAudioPlugin& plugin)
        : plugin(plugin)
    {
    }

    // Takes the parameters that can interpolate, as they stand now.
    void Rebuild();
    void Clear() { ramps.Clear(); }
    void Restart() { isFirstBlock = true; } // the next block starts with the parameters as they are

    // Begin answers whether anything moves; then Advance follows each sub-block but the last, and End the
    // last.
    bool Begin(int32_t count);
    void Advance(int32_t count);
    void End();

    // For a block too short for ramps.
    void Skip();

private:
    struct Ramp {
        void MoveTo(double value);
        void EndIfOvertaken();

        YAudioPlugin::AutomationAdapter* adapter;
        int32_t index; // within the adapter
        double previous; // at the end of the last block
        double target = 0;
        double current = 0;
        double step = 0;
        double lastRead = 0; // as the parameter read after the ramp's own last move
        bool moves = false;
    };

    YAudioPlugin& plugin;
    YArray<Ramp> ramps;
    YSharedValue<bool> isFirstBlock = true;
};
