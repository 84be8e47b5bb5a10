/*
 * Checks the sample queue, the in-place stretching of values and the resampling stage with its
 * input and output queues. Reading removes samples from a queue, so ReadAll both shows its content
 * and empties it for the next step.
 */
#include "core/containers/YArrayQueue.h"

#include "core/ResamplingStage.h"
#include "core/StretchInPlace.h"
#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

#include <numeric>

namespace {

using Samples = std::vector<float>;

Samples ReadAll(YArrayQueue<float>& queue)
{
    // The length is taken before reading, since Read brings it down to 0.
    Samples samples(queue.GetLength());
    queue.Read(samples.data(), queue.GetLength());
    return samples;
}

} // namespace

TEST(YArrayQueue, GivesSamplesInOrder)
{
    Samples samples(300), taken(256);
    std::iota(samples.begin(), samples.end(), 0.0f);
    YArrayQueue<float> queue;
    queue.Write(samples.data(), 300);
    queue.Read(taken.data(), 256);
    EXPECT_EQ(taken, Samples(samples.begin(), samples.begin() + 256));
    // 44 samples are left of the 300. Asking for 45 fails without taking any, so one more written
    // sample makes 45, still starting with 256.
    EXPECT_EQ(MessageOf([&] { queue.Read(taken.data(), 45); }), "Not enough data in the queue.");
    queue.Write(samples.data(), 1);
    EXPECT_EQ(queue.GetLength(), 45);
    EXPECT_EQ(ReadAll(queue).front(), 256.0f);
}

TEST(YArrayQueue, ResamplesWhatItHolds)
{
    const float ramp[] = {0.0f, 1.0f};
    YArrayQueue<float> queue;
    queue.Write(ramp, 2);
    // The first and last samples keep their places, and the new ones are spread evenly between
    // them, here in steps of 1/4.
    EXPECT_TRUE(queue.Resample(5));
    EXPECT_EQ(ReadAll(queue), (Samples{0.0f, 0.25f, 0.5f, 0.75f, 1.0f}));

    EXPECT_TRUE(queue.Resample(3));
    EXPECT_EQ(ReadAll(queue), Samples(3)) << "an empty queue becomes silence, not what it held before";
    // The length doesn't fall below one sample.
    EXPECT_TRUE(queue.Resample(0));
    EXPECT_EQ(queue.GetLength(), 1);
}

TEST(StretchInPlace, InterpolatesBothWays)
{
    // The step through the old values is (count - 1) / (newCount - 1). Four values made into three
    // have a step of 1.5, so the middle one is halfway between 10 and 20. A single value is
    // repeated, and a new count of 1 keeps the first.
    const struct {
        std::vector<double> values;
        int newCount;
        std::vector<double> expected;
    } cases[] = {
        {{0, 1, 2}, 5, {0, 0.5, 1, 1.5, 2}},
        {{0, 1, 2, 3, 4}, 3, {0, 2, 4}},
        {{0, 10, 20, 30}, 3, {0, 15, 30}},
        {{0, 3, 6, 9}, 7, {0, 1.5, 3, 4.5, 6, 7.5, 9}},
        {{7}, 4, {7, 7, 7, 7}},
        {{7, 8}, 1, {7}},
    };
    for (auto [values, newCount, expected] : cases) {
        const int count = static_cast<int>(values.size());
        // The same buffer holds the old and the new values, so it needs room for the larger
        // number.
        values.resize(std::max(count, newCount));
        StretchInPlace(values.data(), count, newCount);
        values.resize(newCount);
        EXPECT_EQ(values, expected);
    }
}

TEST(ResamplingStage, StartsWithOneBlockOfSilence)
{
    ResamplingStage512 stage;
    const Samples sound(100, 1.0f);
    stage.input.Write(sound.data(), 100);
    stage.output.Write(sound.data(), 100);
    stage.Reset();
    EXPECT_EQ(stage.input.GetLength(), 0);
    // Reset drops the old sound on both sides, then puts 512 zeros into the output, so that one
    // block can be taken before any input has been processed.
    EXPECT_EQ(ReadAll(stage.output), Samples(512));
}
