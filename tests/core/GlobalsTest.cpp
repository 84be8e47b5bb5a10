/*
 * Checks what instances share: the processor features, the random generator, and the locks and
 * event queue under load. In the threaded test the workers post events and change shared values,
 * while the main thread executes the events until the workers are done.
 */
#include "core/Globals.h"
#include "core/threads/YERWLock.h"
#include "core/threads/YEvent.h"

#include "tests/TextPrinting.h"

#include <gtest/gtest.h>

#include <thread>
#include <vector>

TEST(Globals, ProcessorFeaturesComeFromTheirBits)
{
    // Bits 25 and 26 of EDX stand for SSE and SSE2. The later sets are told by ECX, which is 0
    // here.
    const YProcessorFeatures old = GetProcessorFeatures(0, 3u << 25);
    EXPECT_TRUE(old.sse && old.sse2);
    EXPECT_FALSE(old.sse3 || old.ssse3 || old.sse41 || old.sse42);
    EXPECT_TRUE(GetProcessorFeatures(ReadCpuidFeaturesECX(), ReadCpuidFeaturesEDX()).sse2)
        << "any x86-64 has it";
}

TEST(Globals, TheRandomStepIsTheOneThatStoredResultsRelyOn)
{
    YRandom<uint32_t> random(1);
    // A step is state * 214013 + 2531011, cut to 32 bits: from 1 it gives 2745024.
    EXPECT_EQ(random.Next(), 2745024u);
    EXPECT_EQ(random.Next(), 3357800067u);
}

// Everything that instances share, used as hard as possible; meant for the thread sanitizer.
TEST(Globals, EightThreadsShareThem)
{
    constexpr int kThreads = 8, kRounds = 500;

    struct Counter : YEventTarget {
        void OnText(YOnStringParams& params)
        {
            ++events;
            units += params.text.GetLength();
        }
        int events = 0, units = 0;
    } counter;

    YEvent<YOnStringParams> event;
    event.AddHandler<&Counter::OnText>(&counter);
    YERWLock lock;
    YString shared = YString("shared").Append(" text");
    int written = 0, modulators = 0;
    std::atomic<int> running = kThreads;

    std::vector<std::thread> threads;
    for (int i = 0; i < kThreads; ++i) {
        threads.emplace_back([&] {
            for (int round = 0; round < kRounds; ++round) {
                YString text;
                {
                    const YERWLockGuard reading(&lock, YAccess::Read);
                    text = shared;
                }
                event.Post({nullptr, text});
                text.Append("!");
                // The top bit picks a branch. Both take the same lock, and the resulting number
                // doesn't matter.
                if (SharedRandom.Next() >> 31) {
                    const YLockGuard guard(ModulatorsLock);
                    ++modulators;
                } else {
                    const YLockGuard guard(ModulatorsLock);
                    --modulators;
                }
                if (round % 10 == 0) {
                    const YERWLockGuard writing(&lock, YAccess::Write);
                    ++written;
                    // The text is "shared text!" by now. Cutting it to 11 units restores the old
                    // content, so whichever thread writes last, all readers see the same text and
                    // the sum of units stays predictable.
                    shared = TrimmedCopy(text).SubString(0, 11);
                }
            }
            --running;
        });
    }
    // Handlers run in here, on the main thread, so the counter needs no lock. The short-lived
    // event comes and goes meanwhile to disturb the registration of handlers.
    while (running > 0) {
        GlobalEventProcessor.ExecuteEvents();
        YEvent<YOnStringParams> shortLived;
        shortLived.AddHandler<&Counter::OnText>(&counter);
    }
    for (std::thread& thread : threads) {
        thread.join();
    }
    // Events posted after the last round of the loop are still waiting.
    GlobalEventProcessor.ExecuteEvents();
    EXPECT_EQ(counter.events, kThreads * kRounds);
    EXPECT_EQ(counter.units, kThreads * kRounds * 11);
    EXPECT_EQ(written, kThreads * kRounds / 10);
    EXPECT_EQ(shared, YString("shared text"));
}
