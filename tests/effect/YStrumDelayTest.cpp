/*
 * Sends a rising ramp through a YStrumDelay one sample at a time, so that input minus output is
 * the lag in samples. DelayNext makes one step: both channels go through Delay, then a single
 * Advance moves them on together. The tests change the length under way, by stretching or by a
 * fade, and check how the lag follows.
 */
#include "effect/YStrumDelay.h"

#include <gtest/gtest.h>

#include <cmath>

static constexpr int32_t kFadeLength = 100;

// What it plays of a sound that rises by one with each sample tells how late it is.
static float DelayNext(YStrumDelay& delay, float& sound)
{
    // The second channel gets the ramp negated, so a channel that lags differently or gets the
    // other's samples breaks the equality below.
    float samples[] = {++sound, -sound};
    for (int32_t channel = 0; channel < 2; ++channel) {
        delay.Delay(channel, &samples[channel], 1);
    }
    delay.Advance(1);
    EXPECT_EQ(samples[0], -samples[1]);
    return samples[0];
}

TEST(YStrumDelay, StretchesTheSoundUnderWay)
{
    YStrumDelay delay;
    delay.Reset(2, kFadeLength);
    float sound = 0, last = 0;
    int32_t lastLength = 1;
    for (const int32_t length : {0, 480, 5000, 4999, 100, 3, 1000, 1}) {
        delay.SetLength(length, YStrumDelay::Change::Stretch);
        // Played at another speed, but nothing twice and nothing left out.
        const float speed = static_cast<float>(lastLength) / static_cast<float>(std::max(length, 1));
        for (int32_t i = 0; i < length; ++i) {
            const float next = DelayNext(delay, sound);
            ASSERT_GE(next, last);
            // From 4999 to 100 the sound may run about 50 times as fast; from 480 to 5000 it slows
            // down, and the limit stays at 1.01.
            ASSERT_LE(next, last + std::max(speed, 1.0f) + 0.01f) << length;
            last = next;
        }
        // After length samples the lag must be exact: with 480, which follows the 20 samples of
        // length 0, the first sound here is 501 and 21 must come out.
        for (int32_t i = 0; i < 20; ++i) {
            last = DelayNext(delay, sound);
            ASSERT_EQ(last, sound - static_cast<float>(std::max(length, 1)));
        }
        lastLength = std::max(length, 1);
    }
}

TEST(YStrumDelay, FollowsASlide)
{
    YStrumDelay delay;
    delay.Reset(2, kFadeLength);
    float sound = 0, last = 0;
    for (int32_t i = 0; i < 100'000; ++i) {
        if (i % 32 == 0) {
            delay.SetLength(
                2000 + static_cast<int32_t>(1000 * std::sin(i / 10'000.0)), YStrumDelay::Change::Stretch);
        }
        const float next = DelayNext(delay, sound);
        if (i > 10'000) {
            // The sine moves the length by at most 0.1 a sample, so the speed stays near 0.9 to
            // 1.1.
            ASSERT_NEAR(next - last, 1, 0.25f);
            ASSERT_NEAR(sound - next, 2000, 1000);
        }
        last = next;
    }
}

TEST(YStrumDelay, PlaysNothingOfTheSoundBeforeItsOwn)
{
    for (const int32_t held : {1, 64}) { // when the length changes
        YStrumDelay delay;
        delay.Reset(2, kFadeLength);
        delay.Start(5000);
        // At 1e9 a float is too coarse to rise by one, so the old sound stays at this value, and
        // any rest of it breaks the upper limit below.
        float sound = 1e9f;
        for (int32_t i = 0; i < 10'000; ++i) {
            DelayNext(delay, sound);
        }
        delay.Start(held);
        sound = 0;
        for (int32_t i = 0; i < 10'000; ++i) {
            if (i == held) {
                delay.SetLength(3600, YStrumDelay::Change::Stretch);
            }
            const float next = DelayNext(delay, sound);
            ASSERT_GE(next, 0) << held << ", " << i;
            ASSERT_LE(next, sound) << held << ", " << i;
        }
    }
}

TEST(YStrumDelay, GoesOnWhileItJumpsToAnotherLength)
{
    YStrumDelay delay;
    delay.Reset(2, kFadeLength);
    float sound = 0;
    for (int32_t i = 0; i < 1000; ++i) {
        DelayNext(delay, sound);
    }
    int32_t lastLength = 1;
    float lastWay = 1;
    for (const int32_t length : {5000, 480, 4999, 1}) {
        // Twice the step of an even fade: from 1 to 5000 that is 99.98 a sample, where a hard cut
        // would move the lag by 4999 at once.
        const float largestStep = 2.0f / kFadeLength * static_cast<float>(std::abs(length - lastLength));
        delay.SetLength(length, YStrumDelay::Change::Jump);
        for (int32_t i = 0; i < length + kFadeLength; ++i) {
            const float next = DelayNext(delay, sound);
            const float way = sound - next;
            ASSERT_GE(way, std::min(lastLength, length) - 0.01f);
            ASSERT_LE(way, std::max(lastLength, length) + 0.01f);
            ASSERT_LE(std::abs(way - lastWay), largestStep) << "it fades";
            lastWay = way;
        }
        const float last = DelayNext(delay, sound);
        ASSERT_EQ(last, sound - static_cast<float>(length));
        lastLength = length;
    }
}
