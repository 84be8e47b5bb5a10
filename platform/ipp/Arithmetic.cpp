/*
 * Plain arithmetic on arrays of samples: fills, copies, conversions, sums, products, extremes and
 * windows. Most of the public functions pass a small operation to a shared loop in the unnamed
 * namespace, which works through whole 16-byte vectors and then finishes the remainder one sample
 * at a time. Nothing is kept between calls. A count of zero or less writes nothing, not even a
 * result such as a minimum or a dot product, and the status is ippStsNoErr all the same.
 */
#include "ipp/Vectors.h"
#include "ipp/ipp.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <emmintrin.h>
#include <numbers>

// These loops do so little for each sample that the vectors every processor has are enough.
namespace {

// Room for four floats or two doubles. The loops derive their lane counts from it.
constexpr int kVectorBytes = 16;

// The count is free, so that Convert can pair a full vector with a smaller one, such as four
// 16-bit integers in 8 bytes with four floats in 16.
template <class Element, int count> struct VectorOf {
    typedef Element Type __attribute__((vector_size(count * sizeof(Element))));
};
using Floats = VectorOf<float, 4>::Type;

// target[i] = operation(sources[i]...). The operation takes vectors as well as single samples.
template <class Sample, class Operation, class... Sources>
IppStatus ForEach(Sample* target, int count, Operation operation, const Sources*... sources)
{
    constexpr int lanes = kVectorBytes / sizeof(Sample);
    using Samples = typename VectorOf<Sample, lanes>::Type;
    int i = 0;
    // All sources of a step are loaded before its result is stored, so the target may be one of
    // the sources. A target that starts a few samples after a source would overwrite samples that
    // are still to be read.
    for (; i + lanes <= count; i += lanes)
        Store<Samples>(target + i, operation(Load<Samples>(sources + i)...));
    // With 10 floats the vectors cover 0 to 7 and this loop does 8 and 9, through the same
    // operation.
    for (; i < count; ++i)
        target[i] = operation(sources[i]...);
    return ippStsNoErr;
}

// Values keep their size: the 16-bit sample 32767 becomes 32767.0f, not a number near 1. A float
// holds whole numbers exactly only up to 2^24, so larger 32-bit samples are rounded.
template <class Source, class Target> IppStatus Convert(const Source* source, Target* target, int count)
{
    // The wider type sets the pace. From float to double that is 16 / 8 = 2 lanes, so each step
    // loads only two floats.
    constexpr int lanes = kVectorBytes / std::max(sizeof(Source), sizeof(Target));
    using Targets = typename VectorOf<Target, lanes>::Type;
    int i = 0;
    for (; i + lanes <= count; i += lanes)
        Store(target + i,
            __builtin_convertvector(Load<typename VectorOf<Source, lanes>::Type>(source + i), Targets));
    for (; i < count; ++i)
        target[i] = static_cast<Target>(source[i]);
    return ippStsNoErr;
}

template <class Sample> IppStatus Copy(const Sample* source, Sample* target, int count)
{
    // A negative count would turn into a huge size in the multiplication. The arrays must not
    // overlap here; ippsMove_32f is for those that do.
    if (count > 0)
        std::memcpy(target, source, count * sizeof(Sample));
    return ippStsNoErr;
}

template <class Sample> IppStatus Fill(Sample value, Sample* target, int count)
{
    std::fill_n(target, std::max(count, 0), value);
    return ippStsNoErr;
}

// Absolute and SquareRoot exist for one float and for a vector under the same name, so the generic
// lambdas given to ForEach find the right one by type.
float Absolute(float x) { return std::abs(x); }
// -0.0f has only the sign bit set, so this clears the sign of each lane and leaves the other bits.
Floats Absolute(Floats x) { return _mm_andnot_ps(_mm_set1_ps(-0.0f), x); }
float SquareRoot(float x) { return std::sqrt(x); }
Floats SquareRoot(Floats x) { return _mm_sqrt_ps(x); }

// One object serves FindExtreme for whole vectors, for the four lanes at the end and for the
// samples left over.
struct Smaller {
    float operator()(float a, float b) const { return std::min(a, b); }
    Floats operator()(Floats a, Floats b) const { return _mm_min_ps(a, b); }
};

struct Larger {
    float operator()(float a, float b) const { return std::max(a, b); }
    Floats operator()(Floats a, Floats b) const { return _mm_max_ps(a, b); }
};

// Keeps four candidates side by side, reduces them to one and then lets the remaining samples
// compete. For the maximum of 3, 1, 4, 1, 5 the lanes give 4, and the last sample raises it to 5.
template <class Choice> IppStatus FindExtreme(const float* samples, int count, float* extreme, Choice choose)
{
    if (count <= 0)
        return ippStsNoErr;
    float result = samples[0];
    int i = 0;
    // The first vector is the starting value, so the loop begins at 4. Shorter input skips this
    // and starts from its first sample alone.
    if (count >= 4) {
        Floats results = Load<Floats>(samples);
        for (i = 4; i + 4 <= count; i += 4)
            results = choose(results, Load<Floats>(samples + i));
        result = choose(choose(results[0], results[1]), choose(results[2], results[3]));
    }
    for (; i < count; ++i)
        result = choose(result, samples[i]);
    *extreme = result;
    return ippStsNoErr;
}

// Needs two passes: one for the value, one for the first sample equal to it. The maximum of 2, 7,
// 7 is 7 at index 1.
template <class Choice>
IppStatus FindFirstExtreme(const float* samples, int count, float* extreme, int* index, Choice choose)
{
    if (count <= 0)
        return ippStsNoErr;
    // Has to come first, because the search below reads the value back through the pointer. The
    // search stops before the last sample: if no earlier one matches, the index is that of the
    // last, so it stays within the array.
    FindExtreme(samples, count, extreme, choose);
    *index = static_cast<int>(std::find(samples, samples + count - 1, *extreme) - samples);
    return ippStsNoErr;
}

// The shape gets the place in the window, from 0 at the first sample to 1 at the last one.
template <class Shape> IppStatus MultiplyWindow(float* samples, int count, Shape shape)
{
    // Five samples get the places 0, 0.25, 0.5, 0.75 and 1. The lower bound of 1 for the divisor
    // keeps a single sample from dividing 0 by 0.
    for (int i = 0; i < count; ++i)
        samples[i] *= static_cast<float>(shape(i / std::max(count - 1.0, 1.0)));
    return ippStsNoErr;
}

constexpr double kTurn = 2 * std::numbers::pi;

} // namespace

IppStatus ippsSet_32f(float value, float* target, int count) { return Fill(value, target, count); }
IppStatus ippsSet_64f(double value, double* target, int count) { return Fill(value, target, count); }
IppStatus ippsZero_32f(float* target, int count) { return Fill(0.0f, target, count); }
IppStatus ippsZero_64f(double* target, int count) { return Fill(0.0, target, count); }
IppStatus ippsCopy_32f(const float* source, float* target, int count) { return Copy(source, target, count); }
IppStatus ippsCopy_64f(const double* source, double* target, int count)
{
    return Copy(source, target, count);
}

IppStatus ippsMove_32f(const float* source, float* target, int count)
{
    // Unlike memcpy, memmove allows source and target to overlap.
    if (count > 0)
        std::memmove(target, source, count * sizeof(float));
    return ippStsNoErr;
}

IppStatus ippsConvert_16s32f(const std::int16_t* source, float* target, int count)
{
    return Convert(source, target, count);
}

IppStatus ippsConvert_32s32f(const std::int32_t* source, float* target, int count)
{
    return Convert(source, target, count);
}

IppStatus ippsConvert_64f32f(const double* source, float* target, int count)
{
    return Convert(source, target, count);
}

IppStatus ippsConvert_32f64f(const float* source, double* target, int count)
{
    return Convert(source, target, count);
}

IppStatus ippsAddC_32f_I(float value, float* samples, int count)
{
    // The lambda is generic because ForEach calls it with vectors and with single samples; a plain
    // number next to a vector applies to all its lanes.
    return ForEach(
        samples, count, [=](auto x) { return x + value; }, samples);
}

IppStatus ippsAddC_64f_I(double value, double* samples, int count)
{
    return ForEach(
        samples, count, [=](auto x) { return x + value; }, samples);
}

IppStatus ippsMulC_32f_I(float value, float* samples, int count)
{
    return ippsMulC_32f(samples, value, samples, count);
}

IppStatus ippsMulC_64f_I(double value, double* samples, int count)
{
    return ForEach(
        samples, count, [=](auto x) { return x * value; }, samples);
}

IppStatus ippsMulC_32f(const float* source, float value, float* target, int count)
{
    return ForEach(
        target, count, [=](auto x) { return x * value; }, source);
}

IppStatus ippsAdd_32f_I(const float* source, float* samples, int count)
{
    return ForEach(
        samples, count, [](auto a, auto b) { return a + b; }, source, samples);
}

IppStatus ippsMul_32f_I(const float* source, float* samples, int count)
{
    return ForEach(
        samples, count, [](auto a, auto b) { return a * b; }, source, samples);
}

// Multiplies two complex numbers at a time. For (1+2i)(3+4i), re * b is {3, 4} and im * turned is
// {8, 6}; with the first sign flipped the sum is {-5, 10}.
IppStatus ippsMul_32fc_I(const Ipp32fc* source, Ipp32fc* samples, int count)
{
    // Exclusive or with -0.0f flips a sign, with 0 it changes nothing. So the product of the
    // imaginary parts is subtracted in the real lanes and the others are added.
    const Floats negateReal = {-0.0f, 0, -0.0f, 0};
    int i = 0;
    for (; i + 2 <= count; i += 2) {
        const Floats a = Load<Floats>(source + i), b = Load<Floats>(samples + i);
        const Floats re = __builtin_shufflevector(a, a, 0, 0, 2, 2),
                     im = __builtin_shufflevector(a, a, 1, 1, 3, 3);
        const Floats turned = __builtin_shufflevector(b, b, 1, 0, 3, 2);
        Store<Floats>(samples + i, re * b + _mm_xor_ps(im * turned, negateReal));
    }
    // Pairs are done, so at most one number is left.
    if (i < count) {
        const Ipp32fc a = source[i], b = samples[i];
        samples[i] = {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
    }
    return ippStsNoErr;
}

IppStatus ippsAbs_32f_I(float* samples, int count)
{
    return ForEach(
        samples, count, [](auto x) { return Absolute(x); }, samples);
}

IppStatus ippsSqrt_32f_I(float* samples, int count)
{
    return ForEach(
        samples, count, [](auto x) { return SquareRoot(x); }, samples);
}

IppStatus ippsSqr_32f_I(float* samples, int count) { return ippsSqr_32f(samples, samples, count); }

IppStatus ippsSqr_32f(const float* source, float* target, int count)
{
    return ForEach(
        target, count, [](auto x) { return x * x; }, source);
}

// Accumulates: the old samples are the third source, so 1 with the factors 2 and 3 becomes 7.
IppStatus ippsAddProduct_32f(const float* first, const float* second, float* samples, int count)
{
    return ForEach(
        samples, count, [](auto a, auto b, auto x) { return x + a * b; }, first, second, samples);
}

IppStatus ippsDotProd_32f(const float* first, const float* second, int count, float* result)
{
    if (count <= 0)
        return ippStsNoErr;
    Floats sums[4]{};
    int i = 0;
    // Four independent sums let the additions overlap instead of each waiting for the one before.
    // The order of adding thus differs from a simple loop, and so may the last digits.
    for (; i + 16 <= count; i += 16)
#pragma GCC unroll 4
        for (int k = 0; k < 4; ++k)
            sums[k] += Load<Floats>(first + i + 4 * k) * Load<Floats>(second + i + 4 * k);
    const Floats sum = (sums[0] + sums[1]) + (sums[2] + sums[3]);
    float total = (sum[0] + sum[1]) + (sum[2] + sum[3]);
    for (; i < count; ++i)
        total += first[i] * second[i];
    *result = total;
    return ippStsNoErr;
}

IppStatus ippsMin_32f(const float* samples, int count, float* minimum)
{
    return FindExtreme(samples, count, minimum, Smaller());
}

IppStatus ippsMax_32f(const float* samples, int count, float* maximum)
{
    return FindExtreme(samples, count, maximum, Larger());
}

// Two separate passes. The status of the first can be dropped, since FindExtreme has only one.
IppStatus ippsMinMax_32f(const float* samples, int count, float* minimum, float* maximum)
{
    ippsMin_32f(samples, count, minimum);
    return ippsMax_32f(samples, count, maximum);
}

IppStatus ippsMinIndx_32f(const float* samples, int count, float* minimum, int* index)
{
    return FindFirstExtreme(samples, count, minimum, index, Smaller());
}

IppStatus ippsMaxIndx_32f(const float* samples, int count, float* maximum, int* index)
{
    return FindFirstExtreme(samples, count, maximum, index, Larger());
}

// Five ones become 0, 0.5, 1, 0.5, 0.
IppStatus ippsWinHann_32f_I(float* samples, int count)
{
    return MultiplyWindow(samples, count, [](double place) { return 0.5 - 0.5 * std::cos(kTurn * place); });
}

// A triangle that rises in a straight line from 0 to 1 in the middle and falls back.
IppStatus ippsWinBartlett_32f_I(float* samples, int count)
{
    return MultiplyWindow(samples, count, [](double place) { return 1 - std::abs(2 * place - 1); });
}

// For any alpha the terms cancel to 0 at both ends and add up to 1 in the middle. An alpha of 0
// gives the Hann window, -0.16 the usual weights 0.42, 0.5 and 0.08.
IppStatus ippsWinBlackman_32f_I(float* samples, int count, float alpha)
{
    return MultiplyWindow(samples, count, [=](double place) {
        return (1 + alpha) / 2 - 0.5 * std::cos(kTurn * place) - alpha / 2 * std::cos(2 * kTurn * place);
    });
}
