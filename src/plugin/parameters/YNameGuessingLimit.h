#pragma once

#include <cstdint>

// Guessing which parameter an unknown name means takes milliseconds, under the locks of a load, and longer
// for a longer name. While one of these stands on a thread's stack only the first 64 names are guessed, of
// which a long one counts as several; inner ones share that number.
class YNameGuessingLimit {
public:
    YNameGuessingLimit()
    {
        if (depth++ == 0) {
            guessesLeft = kMostGuesses;
        }
    }
    YNameGuessingLimit(const YNameGuessingLimit&) = delete;
    YNameGuessingLimit& operator=(const YNameGuessingLimit&) = delete;
    ~YNameGuessingLimit() { --depth; }

    static bool TakeGuess(int32_t nameLength)
    {
        constexpr int32_t kLongestKnownName = 1000;
        constexpr int32_t kUsualLength = 100;

        if (nameLength > kLongestKnownName) {
            return false;
        }
        guessesLeft -= 1 + nameLength / kUsualLength;
        return depth == 0 || guessesLeft >= 0;
    }

private:
    static constexpr int kMostGuesses = 64;

    static inline thread_local int depth = 0;
    static inline thread_local int guessesLeft = 0;
};
