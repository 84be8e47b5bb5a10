#pragma once

#include <cstdint>
#include <vector>

enum class YWindowType : int32_t {
    Rectangular,
    Hamming,
    Hann,
    Blackman,
    Cosine,
    Lanczos,
    Bartlett,
    Gauss,
    Kaiser
};

// A complementary window adds up to exactly 1 with itself shifted by half its length.
enum class YWindowForm { Plain, Complementary };

// A table of window values, rebuilt by its owner when size or type change.
class YSignalWindow {
public:
    // Throws "Unknown signal window type." and changes nothing for a number that names no type.
    void Build(int32_t size, YWindowType type, YWindowForm form = YWindowForm::Plain);

    int32_t GetSize() const { return static_cast<int32_t>(values.size()); }
    YWindowType GetType() const { return type; }
    const float* GetValues() const { return values.data(); }
    float GetSum() const { return sum; }
    float GetSumOfSquares() const { return sumOfSquares; }

    double kaiserAttenuation = 170; // dB; the next Kaiser window is built for it

private:
    std::vector<float> values; // keeps its memory, since filters are designed while they play
    YWindowType type = YWindowType::Hann;
    float sum = 0;
    float sumOfSquares = 0;
};

// The modified Bessel function of the first kind and order 0.
double BesselI0(double x);
