/*
 * Checks the memory handling of YSampleBuffer: the zeros around each channel, when a resize keeps
 * the samples, and the difference between a copy and a swap.
 */
#include "dsp/samples/YSampleBuffer.h"

#include <gtest/gtest.h>

#include <algorithm>

TEST(YSampleBuffer, SurroundsSilentChannelsWithZeros)
{
    YSampleBuffer buffer;
    EXPECT_EQ(buffer.GetLength(), 0);
    buffer.Setup(2, 48000, 3);
    EXPECT_EQ(buffer.GetSampleRate(), 48000);
    for (int channel = 0; channel < 2; ++channel) {
        // Indices -1 and 3 lie just outside the three samples but must be readable.
        for (int i = -1; i <= 3; ++i) {
            EXPECT_EQ(buffer.GetChannel(channel)[i], 0);
        }
        std::fill_n(buffer.GetChannel(channel), 3, 1.0f);
    }
    EXPECT_EQ(buffer.GetChannel(0)[3], 0);
    EXPECT_EQ(buffer.GetChannel(1)[-1], 0);

    // The zeros on both sides are there even for a length of 0.
    buffer.Resize(1, 0);
    EXPECT_EQ(buffer.GetChannel(0)[-1], 0);
    EXPECT_EQ(buffer.GetChannel(0)[0], 0);
}

TEST(YSampleBuffer, KeepsItsSamplesWhileTheShapeStays)
{
    YSampleBuffer buffer;
    buffer.Resize(2, 4);
    buffer.GetChannel(1)[3] = 0.5f;
    buffer.Resize(2, 4);
    EXPECT_EQ(buffer.GetChannel(1)[3], 0.5f);
    // A new channel count clears the samples, although the length is the same.
    buffer.Resize(4, 4);
    EXPECT_EQ(buffer.GetChannel(1)[3], 0);
}

TEST(YSampleBuffer, CopiesAndSwaps)
{
    YSampleBuffer buffer, copy, empty;
    buffer.Setup(2, 96000, 2);
    buffer.SetSource({.bits = 24, .isFloat = false, .amplitude = 0.5f});
    buffer.GetChannel(1)[1] = 0.25f;

    copy.Assign(buffer);
    // Changing the source afterwards shows that the copy has memory of its own.
    buffer.GetChannel(1)[1] = 0;
    EXPECT_EQ(copy.GetChannel(1)[1], 0.25f);
    EXPECT_EQ(copy.GetSampleRate(), 96000);
    EXPECT_EQ(copy.GetSource().bits, 24);

    const float* const samples = copy.GetChannel(0);
    copy.Swap(empty);
    // The same pointer turns up in the other buffer, so swapping moves no samples.
    EXPECT_EQ(empty.GetChannel(0), samples);
    EXPECT_EQ(empty.GetLength(), 2);
    EXPECT_EQ(copy.GetLength(), 0);
    EXPECT_EQ(copy.GetSampleRate(), 44100);

    EXPECT_EQ(empty.Assign(copy).GetLength(), 0);
}
