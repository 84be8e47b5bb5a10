#pragma once

#include "core/text/YString.h"

#include <optional>

class YValue;

// Sets a value from what a user entered in a text field. Unlike YValue::SetFromText it understands all that
// the value shows: "5.0 kHz", "26% left", "silence", "C6". The text that the field was given, or else the
// value's present one, changes nothing, not even by rounding; nor does an empty one.
bool SetFromEnteredText(YValue& value, const YString& entered, const YString& given = {});

// The lowest position from 0 to 1 that is meant, as one that shows a certain text.
template <typename Predicate> std::optional<double> FindPosition(const Predicate& isMeant)
{
    constexpr int32_t kSteps = 4096; // more than any value has texts
    for (int32_t i = 0; i <= kSteps; ++i) {
        const double position = static_cast<double>(i) / kSteps;
        if (isMeant(position)) {
            return position;
        }
    }
    return std::nullopt;
}
