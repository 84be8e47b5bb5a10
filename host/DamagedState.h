#pragma once

#include "host/Dice.h"

#include <vector>

// The state of a plug-in as a broken disk or a careless hand may leave it: cut, with other bytes, or readable
// with other numbers.
std::vector<char> DamageState(Dice& dice, std::vector<char> state);

// A sound one with some of its switches the other way round. Not all of them are parameters.
std::vector<char> MoveSwitches(Dice& dice, const std::vector<char>& state);
