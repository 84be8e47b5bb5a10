/*
 * Checks how YPitchQuantizer moves a note, given in fractional semitones, to the nearest allowed
 * one. Each call passes the current note and the number of samples it lasts, and the result
 * depends on earlier calls through the glide and the smoothing of deviations.
 */
#include "dsp/spectra/YPitchQuantizer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

namespace {

// The note on which a long steady one ends.
double Settle(YPitchQuantizer& quantizer, double note)
{
    // Blocks of 44100 samples give glides and smoothing the time to run out.
    for (int i = 0; i < 100; ++i) {
        quantizer.Quantize(note, 44100);
    }
    return quantizer.Quantize(note, 44100);
}

TEST(YPitchQuantizer, PullsToTheNearestAllowedNote)
{
    struct Case {
        std::vector<int> allowed;
        double note, result;
    };
    // The classes repeat in each octave, and the nearer side wins: 63.4 is 3.4 above 60 and 3.6
    // below 67, while 60.1 is nearer to 66 than to 54. Without an allowed note in reach, the note
    // stays as it is.
    const Case cases[] = {
        {{0, 2, 4, 5, 7, 9, 11}, 60.4, 60},
        {{0, 2, 4, 5, 7, 9, 11}, 61.2, 62},
        {{0, 2, 4, 5, 7, 9, 11}, 60.9, 60},
        {{0, 7}, 63.4, 60},
        {{6}, 60.1, 66},
        {{}, 60.3, 60.3},
        {{11}, 0.2, 0.2}, // the nearest one lies below all notes
        {{0}, -3, -3},
    };
    for (const Case& c : cases) {
        YPitchQuantizer quantizer;
        quantizer.allowedClasses.fill(false);
        for (const int allowed : c.allowed) {
            quantizer.allowedClasses[allowed] = true;
        }
        EXPECT_NEAR(Settle(quantizer, c.note), c.result, 1e-9) << c.note;
    }
    YPitchQuantizer quantizer;
    EXPECT_EQ(quantizer.Quantize(-HUGE_VAL, 100), -HUGE_VAL) << "no pitch found yet";
}

TEST(YPitchQuantizer, GlidesToANewNote)
{
    YPitchQuantizer quantizer;
    quantizer.speed = 0;
    quantizer.depth = 1;
    quantizer.sampleRate = 999;
    quantizer.UpdateCoefficients(); // a glide of 1000 samples
    // A call returns the position at the start of its samples: 500 of 1000 later, half of the 0.4
    // is gone.
    EXPECT_DOUBLE_EQ(quantizer.Quantize(60.4, 500), 60.4);
    EXPECT_DOUBLE_EQ(quantizer.Quantize(60.4, 500), 60.2);
    EXPECT_DOUBLE_EQ(quantizer.Quantize(60.4, 500), 60);
    EXPECT_DOUBLE_EQ(quantizer.Quantize(60.6, 500), 60.6) << "the next note starts over";
}

TEST(YPitchQuantizer, LeavesVibratoByDepth)
{
    YPitchQuantizer quantizer;
    quantizer.speed = 1;
    quantizer.depth = 0; // deviations are smoothed over a second
    quantizer.UpdateCoefficients();
    quantizer.Quantize(60, 1);
    // After only 441 samples the deviation still counts as vibrato and passes; once it lasts, it
    // is pulled to 60.
    EXPECT_NEAR(quantizer.Quantize(60.4, 441), 60.4, 0.01);
    EXPECT_NEAR(Settle(quantizer, 60.4), 60, 1e-9);
}

} // namespace
