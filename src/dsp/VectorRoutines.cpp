/*
 * Works through arrays of samples, partly by handing them to IPP and partly in local loops.
 * ForEach and Reduce take an expression written once as a generic lambda and run it on groups of
 * four if ProcessorFeatures.sse is set, then singly on the rest. The type of the place or value
 * passed in selects the overload, so helpers such as Round must agree for one value and for four.
 * Complex products, resampling and the recursive section have loops of their own. What lasts
 * between calls, such as filter state or decaying levels, lives in the caller's arrays.
 */
#include "dsp/VectorRoutines.h"

#include "core/Globals.h"
#include "ipp/ipp.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include <emmintrin.h>

namespace {

// ---- One expression serves both paths: it is written for the samples at a place, which are one or four.

template <class Sample> struct Quad {
    // Four int16_t make a vector of 8 bytes, four floats or int32_t one of 16.
    typedef Sample Type __attribute__((vector_size(4 * sizeof(Sample))));
};
using Floats = Quad<float>::Type;
using Ints = Quad<int32_t>::Type;

// Stands for the four samples from index on. Indexing an array with it loads them and Put stores
// them, so a lambda can use it without knowing how many samples it handles.
struct FourAt {
    int32_t index;

    template <class Sample> typename Quad<Sample>::Type operator[](const Sample* samples) const
    {
        typename Quad<Sample>::Type value;
        // Copying the bytes lets samples start at any address; a cast to a vector pointer would
        // demand alignment.
        std::memcpy(&value, samples + index, sizeof value);
        return value;
    }
    template <class Sample> void Put(Sample* samples, typename Quad<Sample>::Type value) const
    {
        std::memcpy(samples + index, &value, sizeof value);
    }
    // Larger and Smaller need two arguments of the same type, so a limit has to be widened to a
    // vector before it meets the samples.
    static Floats Spread(float value) { return Floats{value, value, value, value}; }
};

// The counterpart for a single sample. It must offer whatever FourAt offers, because each lambda
// is compiled for both.
struct OneAt {
    int32_t index;

    template <class Sample> Sample operator[](const Sample* samples) const { return samples[index]; }
    template <class Sample> void Put(Sample* samples, Sample value) const { samples[index] = value; }
    static float Spread(float value) { return value; }
};

// An operation may write to an array it reads at the same place. Arrays that overlap with a shift
// are another matter: four samples are loaded before the first is stored, so the result would
// differ from going one by one.
template <class Operation> void ForEach(int32_t count, Operation operation)
{
    int32_t i = 0;
    if (ProcessorFeatures.sse) {
#pragma GCC unroll 4
        // A count of 10 gives groups at 0 and 4 and leaves samples 8 and 9 to the loop below. For
        // a count below 4 the limit is negative and no group is run.
        for (; i <= count - 4; i += 4) {
            operation(FourAt{i});
        }
    }
    for (; i < count; ++i) {
        operation(OneAt{i});
    }
}

// Folds all samples into one value, from 0 on. Four partial results at once hide the time that a step takes.
template <class Fold> float Reduce(const float* samples, int32_t count, Fold fold)
{
    // The start value has to be neutral for the fold. 0 is that for sums and for peaks of absolute
    // values, and it is also the result for an empty array.
    float result = 0;
    int32_t i = 0;
    if (ProcessorFeatures.sse) {
        Floats a{}, b{}, c{}, d{};
        // Of 23 samples this loop takes 16, the next one 4 and the last one 3.
        for (; i <= count - 16; i += 16) {
            a = fold(a, FourAt{i}[samples]);
            b = fold(b, FourAt{i + 4}[samples]);
            c = fold(c, FourAt{i + 8}[samples]);
            d = fold(d, FourAt{i + 12}[samples]);
        }
        for (; i <= count - 4; i += 4) {
            a = fold(a, FourAt{i}[samples]);
        }
        // Partial results go in here where samples are expected. That works with folds that take
        // the absolute value as well, since their partial results are not negative. Sums may round
        // differently than when added in order.
        a = fold(fold(a, b), fold(c, d));
        result = fold(fold(a[0], a[2]), fold(a[1], a[3]));
    }
    for (; i < count; ++i) {
        result = fold(result, samples[i]);
    }
    return result;
}

// With a NaN the second value counts.
template <class Value> Value Larger(Value a, Value b) { return a > b ? a : b; }
template <class Value> Value Smaller(Value a, Value b) { return a < b ? a : b; }

// A NaN sample fails the comparison in Larger and so becomes lowest. If lowest lies above highest,
// the result is highest for any sample.
template <class At> auto Clamp(At at, const float* samples, float lowest, float highest)
{
    return Smaller(Larger(at[samples], at.Spread(lowest)), at.Spread(highest));
}

float Absolute(float value) { return std::fabs(value); }
Floats Absolute(Floats values)
{
    // Clearing the sign bit of the float turns -2.5 into 2.5 and leaves a NaN a NaN.
    return reinterpret_cast<Floats>(reinterpret_cast<Ints>(values) & 0x7FFFFFFF);
}

// A float holds 24 significant bits, so larger whole numbers are rounded: 16777217 becomes
// 16777216.
float ToFloat(int32_t value) { return static_cast<float>(value); }
Floats ToFloat(Quad<int16_t>::Type values) { return __builtin_convertvector(values, Floats); }
Floats ToFloat(Ints values) { return __builtin_convertvector(values, Floats); }

int32_t Round(float value)
{
    // Mirrors _mm_cvtps_epi32, which yields INT32_MIN for a NaN and for what does not fit. The
    // upper bound is excluded because 2^31 itself is one too many.
    const bool fits = value >= -0x1p31f && value < 0x1p31f;
    // nearbyint follows the current rounding mode, as the SSE instruction does. By default ties go
    // to the even number: 2.5 gives 2 and 3.5 gives 4.
    return fits ? static_cast<int32_t>(std::nearbyint(value)) : INT32_MIN;
}
Ints Round(Floats values) { return reinterpret_cast<Ints>(_mm_cvtps_epi32(values)); }

// Wraps instead of saturating: 40000 becomes -25536, and the INT32_MIN that Round gives for values
// out of range becomes 0.
int16_t LowBits(int32_t value) { return static_cast<int16_t>(value); }
Quad<int16_t>::Type LowBits(Ints values) { return __builtin_convertvector(values, Quad<int16_t>::Type); }

} // namespace

void VectorScale(float* samples, int32_t count, float gain) { ippsMulC_32f_I(gain, samples, count); }

void VectorScaleCopy(float* target, const float* source, int32_t count, float gain)
{
    ippsMulC_32f(source, gain, target, count);
}

void VectorAddScaled(float* target, const float* source, int32_t count, float gain)
{
    ForEach(count, [=](auto at) { at.Put(target, at[target] + at[source] * gain); });
}

void VectorClamp(float* samples, int32_t count, float lowest, float highest)
{
    ForEach(count, [=](auto at) { at.Put(samples, Clamp(at, samples, lowest, highest)); });
}

float VectorMaxAbs(const float* samples, int32_t count)
{
    // The peak stands second in Larger, so a NaN sample is passed over and the peak so far
    // remains.
    return Reduce(samples, count, [](auto peak, auto sample) { return Larger(Absolute(sample), peak); });
}

// The first sample gets gain itself: from 0 with step 0.25 four samples are multiplied by 0, 0.25,
// 0.5 and 0.75. The final gain is not handed back, so a caller that goes on with the ramp must
// advance its own.
void RampGain(float* target, const float* source, int32_t count, float gain, float step)
{
    // A step this small counts as none, which opens the way to the faster constant cases.
    if (std::fabs(step) >= 1e-20f) {
        for (int32_t i = 0; i < count; ++i, gain += step) {
            target[i] = gain * source[i];
        }
    } else if (gain != 1) {
        VectorScaleCopy(target, source, count, gain);
    } else if (target != source) {
        // With a gain of 1 and the same array on both sides there is nothing left to do.
        ippsMove_32f(source, target, count);
    }
}

void RampGainFromDouble(float* target, const double* source, int32_t count, float gain, float step)
{
    if (std::fabs(step) >= 1e-20f) {
        for (int32_t i = 0; i < count; ++i, gain += step) {
            // The product is formed in double and rounded to float once. The constant case below
            // narrows first and then scales in float.
            target[i] = static_cast<float>(gain * source[i]);
        }
        return;
    }
    ippsConvert_64f32f(source, target, count);
    if (gain != 1) {
        VectorScale(target, count, gain);
    }
}

// Spreads the samples out by factor and fills the gaps with kDenormalGuard. Leaving the guard
// aside, 1, 2 with factor 3 becomes 3, 0, 0, 6, 0, 0: the scaling makes up for the level that the
// gaps take away. The target needs room for count * factor values and must not overlap the source,
// which would be overwritten before it is read.
void UpsampleZeroStuff(const float* source, int32_t count, float* target, int32_t factor)
{
    for (int32_t i = 0; i < count; ++i) {
        *target++ = (source[i] + kDenormalGuard) * factor;
        for (int32_t j = 1; j < factor; ++j) {
            *target++ = kDenormalGuard;
        }
    }
}

// The largest signed value, so -3 and -1 give -1. Reduce would not do here, as it starts from 0.
void MaxSSE(const float* samples, int32_t count, float* result) { ippsMax_32f(samples, count, result); }

void MinSSE(const float* samples, int32_t count, float* result) { ippsMin_32f(samples, count, result); }

void MinMaxSSE(const float* samples, int32_t count, float* minimum, float* maximum)
{
    ippsMinMax_32f(samples, count, minimum, maximum);
}

void SumSSE(const float* samples, int32_t count, float* result)
{
    *result = Reduce(samples, count, [](auto sum, auto sample) { return sum + sample; });
}

void SumAbsSSE(const float* samples, int32_t count, float* result)
{
    *result = Reduce(samples, count, [](auto sum, auto sample) { return sum + Absolute(sample); });
}

void SumSquaresSSE(const float* samples, int32_t count, float* result)
{
    DotProductSSE(samples, samples, count, result);
}

void DotProductSSE(const float* a, const float* b, int32_t count, float* result)
{
    ippsDotProd_32f(a, b, count, result);
}

void AddConstantSSE(float* samples, int32_t count, float value) { ippsAddC_32f_I(value, samples, count); }

void AddSSE(float* target, const float* source, int32_t count) { ippsAdd_32f_I(source, target, count); }

void SubtractSSE(float* target, const float* source, int32_t count)
{
    ForEach(count, [=](auto at) { at.Put(target, at[target] - at[source]); });
}

void MultiplySSE(float* target, const float* a, const float* b, int32_t count)
{
    ForEach(count, [=](auto at) { at.Put(target, at[a] * at[b]); });
}

void MultiplyScaledSSE(float* target, const float* a, const float* b, int32_t count, float gain)
{
    ForEach(count, [=](auto at) { at.Put(target, at[a] * at[b] * gain); });
}

void MultiplyAddSSE(float* target, const float* a, const float* b, int32_t count)
{
    ippsAddProduct_32f(a, b, target, count);
}

void MultiplyAddScaledSSE(float* target, const float* a, const float* b, int32_t count, float gain)
{
    // The gain applies to the product alone, not to what the target already holds.
    ForEach(count, [=](auto at) { at.Put(target, at[target] + at[a] * at[b] * gain); });
}

void MixSSE(float* target, const float* a, float gainA, const float* b, float gainB, int32_t count)
{
    ForEach(count, [=](auto at) { at.Put(target, at[a] * gainA + at[b] * gainB); });
}

void ScaleCopyDualSSE(float* target1, float* target2, const float* source, int32_t count, float gain)
{
    ForEach(count, [=](auto at) {
        // Computed before the first Put, so target1 may be the source itself.
        const auto scaled = at[source] * gain;
        at.Put(target1, scaled);
        at.Put(target2, scaled);
    });
}

void AddScaledDualSSE(float* target1, float* target2, const float* source, int32_t count, float gain)
{
    ForEach(count, [=](auto at) {
        const auto scaled = at[source] * gain;
        at.Put(target1, at[target1] + scaled);
        // Read only after target1 has been written: if both targets are the same array, it
        // receives the amount twice.
        at.Put(target2, at[target2] + scaled);
    });
}

void MultiplyScaledDualSSE(
    float* target1, float* target2, const float* a, const float* b, int32_t count, float gain)
{
    ForEach(count, [=](auto at) {
        const auto product = at[a] * at[b] * gain;
        at.Put(target1, product);
        at.Put(target2, product);
    });
}

void MultiplyAddScaledDualSSE(
    float* target1, float* target2, const float* a, const float* b, int32_t count, float gain)
{
    ForEach(count, [=](auto at) {
        const auto product = at[a] * at[b] * gain;
        at.Put(target1, at[target1] + product);
        at.Put(target2, at[target2] + product);
    });
}

void MagnitudeSSE(float* target, const Ipp32fc* source, int32_t count)
{
    // Rounds the count down to a multiple of four: of 10 numbers the first 8 are handled and the
    // last two targets keep their values.
    ippsMagnitude_32fc(source, target, count / 4 * 4);
}

// Each element is a level of its own that falls from call to call, not along the array. With
// factor 0.5 and offset 0 a level of 1 against a steady source of 0.3 goes to 0.5 and then to 0.3.
// A level that is a NaN is replaced by the source.
void PeakDecaySSE(float* levels, const float* source, int32_t count, float factor, float offset)
{
    ForEach(count, [=](auto at) { at.Put(levels, Larger(at[levels] * factor + offset, at[source])); });
}

// ---- Complex numbers

namespace {

// Handles two numbers at a time, with real and imaginary parts next to each other as they come.
template <bool add> void MultiplyComplex(Ipp32fc* target, const Ipp32fc* a, const Ipp32fc* b, int32_t count)
{
    int32_t i = 0;
    if (ProcessorFeatures.sse) {
        for (; i <= count - 2; i += 2) {
            // Starting at re, four floats cover two numbers in the order re, im, re, im.
            const Floats x = FourAt{0}[&a[i].re];
            const Floats y = FourAt{0}[&b[i].re];
            // Holds -im, im of a for each number. The sign is put in here so that one addition
            // below serves both parts.
            const Floats imaginary = __builtin_shufflevector(x, x, 1, 1, 3, 3) * Floats{-1, 1, -1, 1};
            // For (1 + 2i) * (3 + 4i) this adds 1 * (3, 4) and (-2, 2) * (4, 3), which gives (-5,
            // 10).
            Floats product = __builtin_shufflevector(x, x, 0, 0, 2, 2) * y
                + imaginary * __builtin_shufflevector(y, y, 1, 0, 3, 2);
            if constexpr (add) {
                product += FourAt{0}[&target[i].re];
            }
            FourAt{0}.Put(&target[i].re, product);
        }
    }
    for (; i < count; ++i) {
        // Both parts are finished before the target is written, so the target may be a or b.
        Ipp32fc product{a[i].re * b[i].re - a[i].im * b[i].im, a[i].re * b[i].im + a[i].im * b[i].re};
        if constexpr (add) {
            product = {target[i].re + product.re, target[i].im + product.im};
        }
        target[i] = product;
    }
}

} // namespace

void ComplexMultiplySSE(Ipp32fc* target, const Ipp32fc* a, const Ipp32fc* b, int32_t count)
{
    MultiplyComplex<false>(target, a, b, count);
}

void ComplexMultiplyAddSSE(Ipp32fc* target, const Ipp32fc* a, const Ipp32fc* b, int32_t count)
{
    MultiplyComplex<true>(target, a, b, count);
}

// ---- Whole numbers

void Int16ToFloatSSE(float* target, const int16_t* source, int32_t count, float gain)
{
    // With a gain of 1/32768 the value -32768 becomes -1 and 16384 becomes 0.5.
    ForEach(count, [=](auto at) { at.Put(target, ToFloat(at[source]) * gain); });
}

void Int32ToFloatSSE(float* target, const int32_t* source, int32_t count, float gain)
{
    ForEach(count, [=](auto at) { at.Put(target, ToFloat(at[source]) * gain); });
}

void FloatToInt16SSE(int16_t* target, const float* source, int32_t count, float gain)
{
    ForEach(count, [=](auto at) { at.Put(target, LowBits(Round(at[source] * gain))); });
}

void FloatToInt32SSE(int32_t* target, const float* source, int32_t count, float gain)
{
    ForEach(count, [=](auto at) { at.Put(target, Round(at[source] * gain)); });
}

// The limits apply before the gain. Since LowBits wraps, highest * gain must not round to more
// than 32767: with limits of -1 and 1 and a gain of 32767 a sample of 1.5 gives 32767.
void FloatToInt16ClampSSE(
    int16_t* target, const float* source, int32_t count, float gain, float lowest, float highest)
{
    ForEach(
        count, [=](auto at) { at.Put(target, LowBits(Round(Clamp(at, source, lowest, highest) * gain))); });
}

void FloatToInt32ClampSSE(
    int32_t* target, const float* source, int32_t count, float gain, float lowest, float highest)
{
    // Here highest * gain must stay below 2^31, because Round turns anything from there on into
    // INT32_MIN.
    ForEach(count, [=](auto at) { at.Put(target, Round(Clamp(at, source, lowest, highest) * gain)); });
}

// ---- Two channels through a matrix

void StereoMatrixSSE(float* targetLeft, float* targetRight, const float* left, const float* right,
    int32_t count, float m00, float m01, float m10, float m11)
{
    ForEach(count, [=](auto at) {
        // Both inputs are read before either output is written, so the channels can be processed
        // in place. With 0.5, 0.5, 0.5, -0.5 as the matrix, l = 1 and r = 0.5 give 0.75 and 0.25.
        const auto l = at[left], r = at[right];
        at.Put(targetLeft, l * m00 + r * m01);
        at.Put(targetRight, l * m10 + r * m11);
    });
}

void StereoMatrixAddSSE(float* targetLeft, float* targetRight, const float* left, const float* right,
    int32_t count, float m00, float m01, float m10, float m11)
{
    ForEach(count, [=](auto at) {
        const auto l = at[left], r = at[right];
        at.Put(targetLeft, at[targetLeft] + (l * m00 + r * m01));
        at.Put(targetRight, at[targetRight] + (l * m10 + r * m11));
    });
}

void StereoMatrixEnvelopeSSE(float* targetLeft, float* targetRight, const float* left, const float* right,
    const float* envelope, int32_t count, float m00, float m01, float m10, float m11)
{
    ForEach(count, [=](auto at) {
        // The envelope scales the inputs, which gives both outputs the same course whatever the
        // matrix is.
        const auto l = at[left] * at[envelope], r = at[right] * at[envelope];
        at.Put(targetLeft, l * m00 + r * m01);
        at.Put(targetRight, l * m10 + r * m11);
    });
}

void StereoMatrixEnvelopeAddSSE(float* targetLeft, float* targetRight, const float* left, const float* right,
    const float* envelope, int32_t count, float m00, float m01, float m10, float m11)
{
    ForEach(count, [=](auto at) {
        const auto l = at[left] * at[envelope], r = at[right] * at[envelope];
        at.Put(targetLeft, at[targetLeft] + (l * m00 + r * m01));
        at.Put(targetRight, at[targetRight] + (l * m10 + r * m11));
    });
}

// ---- Reading between samples

namespace {

template <class Read>
void Resample(double position, double step, int32_t count, float* target, int32_t lastIndex, Read read)
{
    for (int32_t i = 0; i < count; ++i, position += step) {
        // Position 2.75 gives index 2 and fraction 0.75. The limit is applied before the cast, so
        // a far position cannot overflow the integer. Past lastIndex the index stays and the
        // fraction grows beyond 1, which extends the last piece. The cast cuts towards 0, so
        // positions should not be negative.
        const int32_t index = static_cast<int32_t>(std::min<double>(position, lastIndex));
        target[i] = static_cast<float>(read(index, position - index));
    }
}

// A cubic through at[0] and at[1] whose slope at either end is half the difference of the
// neighbours. It reads from at[-1] to at[2], so the source must reach from one sample before the
// first index to two after lastIndex. The samples 0, 0, 1, 1 give 0.5 at fraction 0.5.
template <class Sample> double Hermite(const Sample* at, double fraction)
{
    const double slope = 0.5 * (at[1] - at[-1]);
    const double fall = at[0] - at[1];
    const double bend = slope + fall;
    const double cubic = bend + fall + 0.5 * (at[2] - at[0]);
    return ((cubic * fraction - (bend + cubic)) * fraction + slope) * fraction + at[0];
}

// Maps the range of int16_t to -1 up to just below 1; 16384 becomes 0.5.
constexpr double kInt16Scale = 0x1p-15;

} // namespace

void HermiteResampleFloat(
    double position, double step, int32_t count, const float* source, float* target, int32_t lastIndex)
{
    Resample(position, step, count, target, lastIndex,
        [=](int32_t index, double fraction) { return Hermite(source + index, fraction); });
}

void HermiteResampleInt16(
    double position, double step, int32_t count, const int16_t* source, float* target, int32_t lastIndex)
{
    Resample(position, step, count, target, lastIndex,
        [=](int32_t index, double fraction) { return Hermite(source + index, fraction) * kInt16Scale; });
}

void LinearResampleInt16(
    double position, double step, int32_t count, const int16_t* source, float* target, int32_t lastIndex)
{
    // Needs one sample after lastIndex. Between 1000 and 2000 a fraction of 0.25 gives 1250 before
    // the scaling.
    Resample(position, step, count, target, lastIndex, [=](int32_t index, double fraction) {
        return ((1 - fraction) * source[index] + fraction * source[index + 1]) * kInt16Scale;
    });
}

// ---- One second-order section

namespace {

template <class Value, class Sample>
void RunSection(const Value* c, Value* state, const Sample* source, Sample* target, int32_t count)
{
    // The state alternates input and output, the older pair first, and the coefficients after c[0]
    // follow the same order.
    Value input2 = state[0], output2 = state[1], input1 = state[2], output1 = state[3];
    for (int32_t i = 0; i < count; ++i) {
        // The feedback terms are added, so c[2] and c[4] must come with their signs already
        // turned. With c[0] = c[4] = 0.5 and the rest 0, an input of 1, 0 gives 0.5, 0.25, apart
        // from the guard.
        const Value past = (input2 * c[1] + input1 * c[3]) + (output2 * c[2] + output1 * c[4]);
        // Read before the target is written, which allows filtering in place.
        const Value input = source[i];
        const Value output = past + input * c[0] + static_cast<Value>(kDenormalGuard);
        // Only the stored sample is narrowed; the feedback goes on with output in the full
        // precision of Value.
        target[i] = static_cast<Sample>(output);
        input2 = input1;
        output2 = output1;
        input1 = input;
        output1 = output;
    }
    // Carries the last two inputs and outputs over to the next block, so a signal cut into blocks
    // is filtered as if it were one.
    state[0] = input2;
    state[1] = output2;
    state[2] = input1;
    state[3] = output1;
}

} // namespace

void BiquadFloatSSE(
    const float* coefficients, float* state, const float* source, float* target, int32_t count)
{
    RunSection(coefficients, state, source, target, count);
}

// Coefficients and state are double although the samples are float, so rounding in the feedback
// stays small.
void BiquadDoubleFloatIOSSE(
    const double* coefficients, double* state, const float* source, float* target, int32_t count)
{
    RunSection(coefficients, state, source, target, count);
}

void BiquadDoubleSSE(
    const double* coefficients, double* state, const double* source, double* target, int32_t count)
{
    RunSection(coefficients, state, source, target, count);
}
