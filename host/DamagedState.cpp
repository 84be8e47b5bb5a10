/*
 * Alters saved plug-in states at random, with all choices drawn from the caller's Dice, so that a
 * seed repeats them. Both entry points work on the unpacked bytes where zlib can unpack them, and
 * what they return is not packed again.
 */
#include "host/DamagedState.h"

#include <algorithm>
#include <string>

#include <zlib.h>

namespace {

// Many plug-ins pack their state, and take it unpacked too. Answers what it is given when it isn't packed.
std::vector<char> Unpack(const std::vector<char>& state)
{
    constexpr size_t kMostBytes = 1'000'000;
    std::vector<char> unpacked(kMostBytes);
    // Goes in as the room there is and comes back as the bytes written. A state that unpacks to
    // more than that fails like one that isn't packed, and is returned as it came.
    uLongf size = kMostBytes;
    if (uncompress(reinterpret_cast<Bytef*>(unpacked.data()), &size,
            reinterpret_cast<const Bytef*>(state.data()), static_cast<uLong>(state.size()))
        != Z_OK)
        return state;
    unpacked.resize(size);
    return unpacked;
}

// Replaces the first run of digits at or after a random place, which may lie inside a number: from
// the "2" of "12", "-1" makes "1-1". With no digit further on, both iterators are at the end and
// the number is appended. The text must not be empty, or the roll would have the range 0 to -1.
void ReplaceNumber(Dice& dice, std::vector<char>& text)
{
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto start =
        std::find_if(text.begin() + dice.Roll(0, static_cast<int>(text.size()) - 1), text.end(), isDigit);
    const auto end = std::find_if_not(start, text.end(), isDigit);
    const auto number = dice.Pick<std::string>({"0", "1", "2", "3", "4", "5", "6", "-1", "0.5", "100", "1e30",
        "2147483647", "-2147483648", "99999999999", "nan", ""});
    text.insert(text.erase(start, end), number.begin(), number.end());
}

} // namespace

std::vector<char> DamageState(Dice& dice, std::vector<char> state)
{
    if (dice.HasLuck(0.7)) {
        state = Unpack(state);
        // Checked before each round, because picking "" can remove the last characters.
        for (int count = dice.Roll(1, 30); count > 0 && !state.empty(); --count)
            ReplaceNumber(dice, state);
    }
    if (dice.HasLuck(0.2))
        state.resize(dice.Roll(0, static_cast<int>(state.size())));
    if (dice.HasLuck(0.2)) {
        for (int count = dice.Roll(1, 10); count > 0 && !state.empty(); --count)
            state[dice.Roll(0, static_cast<int>(state.size()) - 1)] = static_cast<char>(dice.Roll(0, 255));
    }
    return state;
}

std::vector<char> MoveSwitches(Dice& dice, const std::vector<char>& state)
{
    std::vector<char> text = Unpack(state);
    // Written as i + 1 < size, since size - 1 would wrap around for an empty text. Only a single
    // quoted digit counts: "1" may flip, "10" can't.
    for (size_t i = 1; i + 1 < text.size(); ++i) {
        const bool isSwitch = text[i - 1] == '"' && text[i + 1] == '"' && (text[i] == '0' || text[i] == '1');
        if (isSwitch && dice.HasLuck(0.2))
            text[i] = text[i] == '0' ? '1' : '0';
    }
    return text;
}
