/*
 * Checks three small classes by setting their values directly, without a plug-in or host: rounding
 * of bar starts and loops, the detection of starts and jumps, and note lengths of the host sync.
 */
#include "plugin/midi/YMIDIState.h"
#include "plugin/YAudioPluginHostSync.h"

#include <gtest/gtest.h>

TEST(YMIDIState, PutsBarsOnBeats)
{
    static constexpr struct {
        int denominator;
        double host;
        double barStart;
    } cases[] = {{4, 7.9999, 8}, {4, 8.5, 9}, {8, 3.49999, 3.5}, {2, 1.4, 1}, {0, -1.2, -1}};
    for (const auto& each : cases) {
        YMIDIState time;
        time.denominator = each.denominator;
        time.SetBarStart(each.host);
        EXPECT_EQ(time.barStart, each.barStart) << each.host;
    }
}

TEST(YMIDIState, HasALoopOnlyOfSomeLength)
{
    YMIDIState time;
    time.SetLoop(4, 8);
    EXPECT_EQ(time.loopStart, 4);
    EXPECT_EQ(time.loopEnd, 8);
    // A loop of no length clears the earlier one: -1 at both ends stands for none.
    time.SetLoop(4, 4);
    EXPECT_EQ(time.loopStart, -1);
    EXPECT_EQ(time.loopEnd, -1);
}

TEST(YPlayState, TellsStartsStopsAndJumps)
{
    static constexpr struct {
        bool hostIsPlaying;
        double position;
        bool playing, jumped, changed;
    } blocks[] = {
        {true, 0.5, true, false, true},
        {true, 1, true, false, false},
        {true, 9, true, true, false},
        {true, 9.5, true, false, false},
        {false, 9.5, false, false, true},
        {true, 1, false, true, false}, // playing from the next block on
        {true, 1.5, true, false, true},
    };
    // One state goes through the rows in order, since each is judged against the block before:
    // from 1 to 9 is a jump, from 9 to 9.5 is not.
    YPlayState state;
    for (const auto& block : blocks) {
        state.Update(block.hostIsPlaying, block.position);
        EXPECT_EQ(state.IsPlaying(), block.playing) << block.position;
        EXPECT_EQ(state.HasJumped(), block.jumped) << block.position;
        EXPECT_EQ(state.HasChanged(), block.changed) << block.position;
    }
}

TEST(YAudioPluginHostSync, ComputesNoteLengths)
{
    YAudioPluginHostSync sync;
    EXPECT_EQ(sync.Compute(), 4);
    EXPECT_EQ(sync.GetPhase(), 0.25);
    // The rows fit lengths that double with each step, with 7 as one beat, times 1, 1.5, 4/3 or
    // 1.25 by type: 9 gives 4 * 1.5 = 6, and 0 gives 1/128 * 1.25.
    static constexpr struct {
        int length, type;
        double noteLength;
    } cases[] = {{7, 0, 1}, {9, 1, 6}, {8, 2, 8.0 / 3}, {0, 3, 0.009765625}};
    for (const auto& each : cases) {
        sync.length.asEnum.value = each.length;
        sync.type.asEnum.value = each.type;
        EXPECT_DOUBLE_EQ(sync.Compute(), each.noteLength);
    }
}
