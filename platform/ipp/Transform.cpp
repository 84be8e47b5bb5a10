#include "ipp/Kernels.h"

#include <cmath>
#include <numbers>

using namespace ipp;

namespace {

constexpr int kSmallestFilling = 8; // a first pass of radix 8 needs as many vectors

// exp(-2 pi i part / whole) for parts of up to the whole, exact to the last bit on the axes.
struct Turn {
    double re, im;
};

Turn TurnBack(int part, int whole)
{
    const int quarter = whole / 4;
    const double angle = 2 * std::numbers::pi / whole;
    if (whole < 4)
        return {part == 0 ? 1.0 : -1.0, 0};
    const double cosine = std::cos(angle * (part % quarter)), sine = std::sin(angle * (part % quarter));
    switch (part / quarter) {
    case 0: return {cosine, -sine};
    case 1: return {-sine, -cosine};
    case 2: return {-cosine, sine};
    default: return {sine, cosine};
    }
}

void ChooseRadices(IppsFFTSpec_R_32f& spec)
{
    int order = spec.order - 1;
    const auto add = [&](int bits) {
        spec.radices[spec.passCount++] = 1 << bits;
        order -= bits;
    };
    if (spec.kernels.width > 1)
        add(3);
    while (order > 4 || order == 3)
        add(3);
    while (order > 1)
        add(2);
    if (order == 1)
        add(1);
}

void FillTables(IppsFFTSpec_R_32f& spec)
{
    const int width = spec.kernels.width;
    const int firstWithTurns = width > 1 ? 1 : 0;
    const int floatsPerLine = sizeof(CacheLine) / sizeof(float);
    // The turns of all passes come to less than two values a point, those of the separation to one.
    spec.tables.resize(3 * spec.points / floatsPerLine + 2);
    float* next = spec.tables.data()->values;

    const auto store = [&](int lane, Turn turn) {
        next[lane] = static_cast<float>(turn.re);
        next[width + lane] = static_cast<float>(turn.im);
    };
    spec.realTurns = next;
    for (int i = 0; i < spec.points / 2; i += width, next += 2 * width)
        for (int lane = 0; lane < width; ++lane) {
            const Turn turn = TurnBack(i + lane, 2 * spec.points);
            store(lane, {turn.im, -turn.re});
        }

    spec.passTurns = next;
    int length = 1;
    for (int pass = 0; pass < spec.passCount; length *= spec.radices[pass++])
        for (int i = 0; pass >= firstWithTurns && i < length; i += width)
            for (int k = 1; k < spec.radices[pass]; ++k, next += 2 * width)
                for (int lane = 0; lane < width; ++lane)
                    store(lane, TurnBack(k * (i + lane), length * spec.radices[pass]));
}

} // namespace

IppStatus ippsFFTInitAlloc_R_32f(IppsFFTSpec_R_32f** spec, int order, IppFFTFlag flag, IppHintAlgorithm)
{
    auto* made = new IppsFFTSpec_R_32f{};
    made->order = order;
    made->points = (1 << order) / 2;
    made->inverseFactor = flag == IPP_FFT_DIV_INV_BY_N ? 1.0f / (1 << order) : 1.0f;
    made->kernels = ActiveKernels().transform;
    if (made->points < kSmallestFilling * made->kernels.width)
        made->kernels = kSmallTransformKernels;
    ChooseRadices(*made);
    FillTables(*made);
    *spec = made;
    return ippStsNoErr;
}

IppStatus ippsFFTGetBufSize_R_32f(const IppsFFTSpec_R_32f* spec, int* bytes)
{
    *bytes = static_cast<int>(2 * spec->points * sizeof(float) + sizeof(CacheLine));
    return ippStsNoErr;
}

namespace {

float* AlignedWork(std::uint8_t* buffer)
{
    const auto address = reinterpret_cast<std::uintptr_t>(buffer);
    return reinterpret_cast<float*>(
        (address + sizeof(CacheLine) - 1) / sizeof(CacheLine) * sizeof(CacheLine));
}

void TransformPair(float* samples, float factor)
{
    const float sum = samples[0] + samples[1], difference = samples[0] - samples[1];
    samples[0] = sum * factor;
    samples[1] = difference * factor;
}

} // namespace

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
    delete spec;
    return ippStsNoErr;
}
