/*
 * Checks that a queue filled with some zeros returns the input late by that many samples, in
 * separate buffers and in place, without allocating.
 */
#include "dsp/filters/Delay.h"

#include "tests/AllocationCounter.h"
#include "tests/dsp/Signals.h"

#include <gtest/gtest.h>

TEST(DelayThroughQueue, GivesEachSampleBackLater)
{
    const std::vector<float> input = Noise<float>(8000);
    for (const int length : {0, 1, 15, 512, 3000}) {
        for (const bool inPlace : {false, true}) {
            SCOPED_TRACE(testing::Message() << length << (inPlace ? " in place" : ""));
            std::vector<float> expected(length);
            expected.insert(expected.end(), input.begin(), input.end() - length);

            YAudioFilters::Delay<float> delay;
            delay.WriteZeros(length);
            std::vector<float> output = input;
            // A trial run with 2500 zeros lets the queue grow before allocations are counted. It
            // puts in as many samples as it takes out, so the queue again holds length zeros; the
            // output is restored below.
            DelayThroughQueue(delay, output.data(), std::vector<float>(2500).data(), length ? 2500 : 0);
            const std::vector<float>& source = inPlace ? output : input;
            output = input;
            const AllocationCounter allocations;
            InUnevenBlocks(input.size(), [&](int offset, int count) {
                DelayThroughQueue(delay, output.data() + offset, source.data() + offset, count);
            });
            EXPECT_EQ(allocations.GetCount(), 0);
            EXPECT_EQ(output, expected);
        }
    }
}
