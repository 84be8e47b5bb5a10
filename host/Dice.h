/*
 * Draws every choice from one Mersenne Twister. Each call moves it on, so a seed repeats a run
 * only if the calls come in the same order.
 */
#pragma once

#include <initializer_list>
#include <random>

// Random choices that a seed repeats.
class Dice {
public:
    explicit Dice(uint32_t seed)
        : random(seed)
    {
    }

    // Both ends are included, and lowest must not exceed highest.
    int Roll(int lowest, int highest) { return std::uniform_int_distribution(lowest, highest)(random); }
    double Fraction() { return std::uniform_real_distribution(0.0, 1.0)(random); }
    bool HasLuck(double chance) { return Fraction() < chance; }
    template <typename Item> Item Pick(std::initializer_list<Item> items)
    {
        // The list must not be empty.
        return items.begin()[Roll(0, static_cast<int>(items.size()) - 1)];
    }
    Dice MakeDice() { return Dice(static_cast<uint32_t>(random())); } // for another thread

private:
    std::mt19937 random;
};
