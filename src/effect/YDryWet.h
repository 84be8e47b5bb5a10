#pragma once

#include <algorithm>

// The gains of the unprocessed and of the processed sound, from one number between 0 and 2: below 1 the
// voices fade in, above it the unprocessed sound fades out.
struct YDryWet {
    explicit YDryWet(double value)
        : dry(std::min(2 - value, 1.0))
        , wet(std::min(value, 1.0))
    {
    }
    double dry, wet;
};
