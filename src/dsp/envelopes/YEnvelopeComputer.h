#pragma once

#include <cstdint>
#include <vector>

class YEnvelope;

// The curve of an envelope in a form that sound can be made from: a chain of pieces from one end of the x
// axis to the other. Reading changes nothing, so that any number of readers may share a computer between two
// builds. Building anew reuses the memory.
class YEnvelopeComputer {
public:
    class Item;

    // Where a reader was last, which makes its next value cheap. A cursor stays good when the curve is
    // rebuilt.
    struct Cursor {
        int32_t item = 0;
    };

    YEnvelopeComputer(); // flat at 0
    YEnvelopeComputer(const YEnvelopeComputer& other);
    YEnvelopeComputer& operator=(const YEnvelopeComputer& other);
    ~YEnvelopeComputer();

    // Throws "Invalid control point type." for a point of no known type and keeps the curve.
    void Build(const YEnvelope& envelope);

    double GetValue(double x) const;
    double GetValue(double x, Cursor& cursor) const;

    // The values at x, x + step and so on; the step must be positive.
    void ComputeFloat(float* target, double x, double step, int32_t count) const;
    void ComputeDouble(double* target, double x, double step, int32_t count) const;

private:
    void ConnectSmoothSegments(const YEnvelope& envelope);
    void RoundCorners(const YEnvelope& envelope);
    template <typename Sample> void Compute(Sample* target, double x, double step, int32_t count) const;
    int32_t FindItem(double x) const;

    // Each serves from the end of the one before it to its own end. Vectors keep their memory when they are
    // emptied.
    std::vector<Item> items;
    std::vector<Item> uncutItems; // before the corners are rounded
};
