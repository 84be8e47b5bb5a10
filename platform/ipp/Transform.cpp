/*
 * Plans and runs the Fourier transform of real samples. Making a spec picks the kernels, then the
 * radix of each pass, then fills the factor tables, and each step reads what the one before it
 * stored. The forward and inverse calls leave the spec unchanged and hand the samples and an
 * aligned part of the caller's buffer to the chosen kernels. Two samples are a single complex
 * point, which is handled here without kernels or buffer.
 */
#include "ipp/Kernels.h"

#include <cmath>
#include <memory>
#include <numbers>

using namespace ipp;

namespace {

struct Turn {
    double re, im;
};

// exp(-2 pi i part / whole) for parts below the whole, exact on the axes.
Turn TurnBack(int part, int whole)
{
    // A quarter of 2 would be 0, and the code below divides by it.
    if (whole == 2)
        return {part == 0 ? 1.0 : -1.0, 0};
    const int quarter = whole / 4;
    const double angle = 2 * std::numbers::pi / whole * (part % quarter);
    const double cosine = std::cos(angle), sine = std::sin(angle);
    // Part 3 of 8 has quarter 2, so the angle is pi / 4 and case 1 gives about (-0.707, -0.707).
    switch (part / quarter) {
    case 0: return {cosine, -sine};
    case 1: return {-sine, -cosine};
    case 2: return {-cosine, sine};
    default: return {sine, cosine};
    }
}

// A first pass on vectors always has radix 8; the rest takes eights as long as no lone two remains.
void ChooseRadices(IppsFFTSpec_R_32f& spec)
{
    int rest = spec.points;
    while (rest > 1) {
        const bool firstOfVectors = spec.passCount == 0 && spec.kernels.width > 1;
        // 128 points on vectors split into 8, 4, 4, because 8, 8 would leave a 2.
        const int radix = firstOfVectors || rest > 16 || rest == 8 ? 8 : rest > 2 ? 4 : 2;
        spec.radices[spec.passCount++] = radix;
        rest /= radix;
    }
}

void FillTables(IppsFFTSpec_R_32f& spec)
{
    // The factors of all passes come to less than two values a point, those of the separation to one.
    const int valuesPerLine = sizeof(CacheLine) / sizeof(float);
    // A pass stores at most 2 * (joinedLength - length) values, which add up to no more than 2 *
    // (points - 1).
    spec.tables.resize(3 * spec.points / valuesPerLine + 1);
    float* next = spec.tables.data()->values;
    const int width = spec.kernels.width;

    spec.realTurns = next;
    for (int i = 0; i < spec.points / 2; i += width, next += 2 * width)
        for (int lane = 0; lane < width; ++lane) {
            const Turn turn = TurnBack(i + lane, 2 * spec.points);
            next[lane] = static_cast<float>(turn.im); // a quarter turn further back
            next[width + lane] = static_cast<float>(-turn.re);
        }

    spec.passTurns = next;
    int length = 1;
    for (int pass = 0; pass < spec.passCount; ++pass) {
        const int joinedLength = length * spec.radices[pass];
        // The first pass on vectors needs no factors.
        for (int i = 0; (pass > 0 || width == 1) && i < length; i += width)
            for (int k = 1; k < spec.radices[pass]; ++k, next += 2 * width)
                for (int lane = 0; lane < width; ++lane) {
                    const Turn turn = TurnBack(k * (i + lane), joinedLength);
                    next[lane] = static_cast<float>(turn.re);
                    next[width + lane] = static_cast<float>(turn.im);
                }
        length = joinedLength;
    }
}

float* AlignedWork(std::uint8_t* buffer)
{
    // Address 100 becomes 128; the skipped bytes, at most 63, come out of the extra line in
    // ippsFFTGetBufSize_R_32f.
    const auto address = reinterpret_cast<std::uintptr_t>(buffer);
    return reinterpret_cast<float*>(
        (address + sizeof(CacheLine) - 1) / sizeof(CacheLine) * sizeof(CacheLine));
}

void TransformPair(float* samples, float factor)
{
    // With one point the spectrum is just DC and Nyquist: 3, 1 becomes 4, 2, and the same step
    // with factor 0.5 leads back.
    const float sum = samples[0] + samples[1], difference = samples[0] - samples[1];
    samples[0] = sum * factor;
    samples[1] = difference * factor;
}

} // namespace

IppStatus ippsFFTInitAlloc_R_32f(IppsFFTSpec_R_32f** spec, int order, IppFFTFlag flag, IppHintAlgorithm)
{
    // Value initialization zeroes passCount, from which ChooseRadices counts up.
    auto made = std::make_unique<IppsFFTSpec_R_32f>();
    made->points = (1 << order) / 2;
    made->inverseFactor = flag == IPP_FFT_DIV_INV_BY_N ? 1.0f / (1 << order) : 1.0f;
    made->kernels = ActiveKernels().transform;
    const int fewestPoints = 8 * made->kernels.width; // one vector for each input of the first pass
    // With 4 lanes the vector kernels need 32 points. The choice must be final before
    // ChooseRadices and FillTables, which both read the width.
    if (made->points < fewestPoints)
        made->kernels = kSmallTransformKernels;
    ChooseRadices(*made);
    FillTables(*made);
    *spec = made.release();
    return ippStsNoErr;
}

IppStatus ippsFFTGetBufSize_R_32f(const IppsFFTSpec_R_32f* spec, int* bytes)
{
    *bytes = static_cast<int>(2 * spec->points * sizeof(float) + sizeof(CacheLine));
    return ippStsNoErr;
}

IppStatus ippsFFTFwd_RToPerm_32f_I(float* samples, const IppsFFTSpec_R_32f* spec, std::uint8_t* buffer)
{
    if (spec->points == 1)
        TransformPair(samples, 1);
    else
        spec->kernels.forward(*spec, samples, AlignedWork(buffer));
    return ippStsNoErr;
}

IppStatus ippsFFTInv_PermToR_32f_I(float* samples, const IppsFFTSpec_R_32f* spec, std::uint8_t* buffer)
{
    if (spec->points == 1)
        TransformPair(samples, spec->inverseFactor);
    else
        spec->kernels.inverse(*spec, samples, AlignedWork(buffer));
    return ippStsNoErr;
}

IppStatus ippsFFTFree_R_32f(IppsFFTSpec_R_32f* spec)
{
    // Deleting null does nothing, so a null spec is accepted.
    delete spec;
    return ippStsNoErr;
}
