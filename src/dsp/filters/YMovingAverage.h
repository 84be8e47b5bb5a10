#pragma once

#include "core/containers/YArray.h"

// The mean of the last values, none of them negative, kept up to date by a running sum.
class YMovingAverage {
public:
    // Makes the memory for windows up to this length.
    void Reserve(double longest);

    // Starts again as if the mean had been this one for long. The length is cut to a whole number of at
    // least 1.
    void SetLength(double newLength, double mean = 0);

    void Add(const float* values, int32_t count);
    double GetMean() const { return std::max(0.0, sum * inverseLength); } // rounding may take the sum below 0

private:
    double sum = 0;
    int32_t position = 0; // of the oldest value
    double inverseLength = 0;
    YArray<float> values;
    int32_t length = 0;
};
