/*
 * Compares single points of the tables from GetSignalShape, 8192 points to a period, and from
 * GetStepShape, 1024 points to a step, with values worked out from formulas. Each table is fetched
 * by its number and read at places where similar shapes differ, so a swapped or shifted table
 * shows up. The step shapes are also checked for the names they are listed under.
 */
#include "dsp/generator/SignalShapes.h"

#include <gtest/gtest.h>

#include <cmath>

using enum YSignalShape;

TEST(SignalShapes, AreRightAtTellingPoints)
{
    // Point 1024 is an eighth of the period, where the sine is the root of 0.5: its fourth power
    // is 0.25 and its eighth 1/16. Point 256 is 1/32, so the eightfold partial of MoreHarmonics
    // stands at its top and adds its whole 0.05.
    const struct {
        YSignalShape shape;
        int point;
        double level;
    } cases[] = {
        {Exponential, 1024, 1.0 / 16},
        {Exponential, 6144, -1},
        {Triangle, 3072, 0.5},
        {Triangle, 7168, -0.5},
        {SinePower8, 1024, 1.0 / 16},
        {SinePower4, 1024, 0.25},
        {SineSquare, 5120, -0.5},
        {Sine, 0, 0},
        {Sine, 2048, 1},
        {Sine, 4096, 0},
        {Sine, 6144, -1},
        {Harmonics, 1024, 0.5 * std::sqrt(0.5) + 0.3},
        {MoreHarmonics, 256,
            0.5 * std::sin(M_PI / 16) + 0.3 * std::sin(M_PI / 8) + 0.1 * std::sin(M_PI / 4) + 0.05},
        {Disharmonics, 0, 0},
        {Disharmonics, 8191, 0},
        {Disharmonics, 4096,
            0.2 * (std::sin(1.1 * M_PI) + std::sin(1.2 * M_PI) + std::sin(1.3 * M_PI))
                + 0.1 * std::sin(1.4 * M_PI)},
        {SineSquareRoot, 1024, std::pow(0.5, 0.25)},
        {Sine4Root, 1024, std::pow(0.5, 0.1)},
        {Rectangle, 0, 0},
        {Rectangle, 3, 0.2},
        {Rectangle, 15, 1},
        {Rectangle, 4095, 0},
        {Rectangle, 4096, 0},
        {Rectangle, 6000, -1},
        {Rectangle, 8191, 0},
        {Saw, 0, 1},
        {Saw, 8191, 1.0 / 8192},
        {FullSaw, 6144, -0.5},
        {Noise, 0, 38 * 2 / 32767.0 - 1},
        {Mess, 0, 39906 * 2e-6 - 1},
    };
    for (const auto& [shape, point, level] : cases) {
        EXPECT_NEAR(GetSignalShape(shape)[point], level, 1e-6)
            << "shape " << static_cast<int>(shape) << " at " << point;
    }
}

TEST(SignalShapes, GiveStepsTheirForms)
{
    // Names do not identify a type: 21 and 25 are both "Wobble 1" but rise with the exponents 1.6
    // and 0.625.
    const struct {
        int type;
        const char* name;
        double first, third, last; // the second one at a third of the way
    } cases[] = {
        {0, "Default", 1, 1, 1},
        {1, "Linear up", 0, 1.0 / 3, 1},
        {2, "Linear down", 1, 2.0 / 3, 0},
        {4, "Sqr down", 1, 4.0 / 9, 0},
        {9, "1/4th up", 0, std::pow(1.0 / 3, 0.25), 1},
        {11, "Sine up", 0, 0.25, 1},
        {14, "Step right smooth", 1.0 / 256, std::pow(0.5 + std::sqrt(0.1875), 8), 1.0 / 256},
        {15, "Step left", 0, 0, 1},
        {16, "Step right", 1, 1, 0},
        {17, "Saw", 0, 2.0 / 3, 0},
        {20, "Sine saw down", 1, 0.25, 1},
        {21, "Wobble 1", 0, std::pow(1.0 / 3, 1.6), 1},
        {22, "Wobble 2", 0, std::pow(2.0 / 3, 1.6) * (0.8 + 0.2 / 3), 0},
        {25, "Wobble 1", 0, std::pow(1.0 / 3, 0.625), 1},
        {32, "Wobble 4 mirror", 0, std::pow(2.0 / 3, 1.6) * (0.8 + 0.4 / 3), 0},
        {36, "Wobble 4 mirror", 0, std::pow(2.0 / 3, 0.625) * (0.8 + 0.4 / 3), 0},
    };
    for (const auto& [type, name, first, third, last] : cases) {
        EXPECT_STREQ(GetStepShapeName(type), name);
        const float* shape = GetStepShape(type);
        EXPECT_NEAR(shape[0], first, 1e-6) << name;
        // The table runs from 0 to 1 over 1023 intervals, so 341 is exactly a third of the way.
        EXPECT_NEAR(shape[341], third, 1e-6) << name;
        EXPECT_NEAR(shape[1023], last, 1e-6) << name;
    }
}
