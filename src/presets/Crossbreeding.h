#pragma once

#include <cstdint>

class YXMLItem;

// Random settings out of presets.

// Makes a new preset out of some of a library: of its folder "Randomizer", of many from "Randomizer Multi",
// or of all presets when it has neither. Returns the number of presets to choose from, for "Randomizer Multi"
// its square, and 0 when there are fewer than two.
int32_t BreedPreset(const YXMLItem& library, YXMLItem& preset);

// Whether settings are to be drawn anew after a mixture with this answer: always without presets, and the
// rarer, the more there were.
bool NeedsMoreVariety(int32_t presetCount);

// Mixes parts of the partner into an item, drawing for each one. The partner loses those that had a
// counterpart.
void CrossbreedXMLItems(YXMLItem& item, YXMLItem& partner);
