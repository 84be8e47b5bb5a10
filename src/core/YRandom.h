#pragma once

#include <atomic>

// A generator of pseudo-random words that many threads may share. The low bits hardly vary, so each user
// takes the high ones.
template <typename Word> class YRandom {
public:
    explicit YRandom(Word seed)
        : state(seed)
    {
    }

    Word Next()
    {
        Word old = state.load(std::memory_order_relaxed);
        Word next;
        do {
            next = old * 214013 + 2531011;
        } while (!state.compare_exchange_weak(old, next, std::memory_order_relaxed));
        return next;
    }

private:
    std::atomic<Word> state;
};
