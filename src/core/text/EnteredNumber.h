#pragma once

#include "core/text/YString.h"

#include <optional>

// How people type numbers: "+12.6 kHz", "1,5", "10,000", ".5". Files hold theirs as StringToDouble reads
// them.

struct YEnteredNumber {
    double value;
    YString unit; // what stands behind it
};

// Nothing when the text does not begin with a number.
std::optional<YEnteredNumber> ReadEnteredNumber(const YString& text);

// A comma is the decimal point, as in most of Europe, unless it parts thousands: "10,000", but "0,050".
YString ToPointNotation(const YString& text);
