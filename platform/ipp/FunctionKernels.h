/*
 * Magnitude, phase, sine with cosine, and power for arrays, written once for any Path that
 * supplies the vector types and a few basic operations. Each array function loads a vector,
 * computes all lanes together and stores as many as the array has left. Sine, cosine and power are
 * computed in doubles even for floats. Their short series hold for a limited range, so lanes
 * outside it are computed again, one by one, by the C library.
 */
#pragma once

#include "ipp/Vectors.h"
#include "ipp/ipp.h"

#include <cmath>

// Functions of each value of an array. A last part that fills no vector runs through the same arithmetic, so
// a result does not depend on its place.
namespace {

template <class Path> struct Functions {
    using Floats = typename Path::Floats;
    using Doubles = typename Path::Doubles;
    using HalfFloats = typename Path::HalfFloats; // as many as there are doubles
    using FloatBits = decltype(Floats{} < Floats{});
    using DoubleBits = decltype(Doubles{} < Doubles{});

    // Never reads past the count: missing lanes are zero, and a count of zero or less gives a
    // vector of zeros.
    template <class Value, class Element> static Value LoadUpTo(const Element* source, int count)
    {
        constexpr int lanes = sizeof(Value) / sizeof(Element);
        if (count >= lanes)
            return Load<Value>(source);
        Value value{};
        for (int i = 0; i < count; ++i)
            value[i] = source[i];
        return value;
    }

    // Drops the lanes beyond the count, so nothing after the end of the target is touched.
    template <class Value, class Element> static void StoreUpTo(Element* target, Value value, int count)
    {
        constexpr int lanes = sizeof(Value) / sizeof(Element);
        if (count >= lanes)
            return Store(target, value);
        for (int i = 0; i < count; ++i)
            target[i] = value[i];
    }

    // Coefficients from the lowest power up.
    template <class Value, class Element, int count>
    static Value Polynomial(Value x, const Element (&coefficients)[count])
    {
        // Horner's scheme from the highest power down: for {a, b, c} it forms c, then c * x + b,
        // then (c * x + b) * x + a.
        Value result = Value{} + coefficients[count - 1];
#pragma GCC unroll 16
        for (int i = count - 2; i >= 0; --i)
            result = Path::MulAdd(result, x, Value{} + coefficients[i]);
        return result;
    }

    // A plain function, since the compiler would build a lambda without the file's processor features.
    template <Floats (*function)(Floats re, Floats im)>
    static IppStatus ForEachPoint(const Ipp32fc* source, float* target, int count)
    {
        constexpr int lanes = kLanes<Floats>;
        const float* parts = &source->re;
        for (int i = 0; i < count; i += lanes) {
            // Each point is two floats, so one vector of results needs two of input. With 8 lanes
            // and 11 points the second round has 6 floats left: `low` takes them, `high` gets a
            // count of -2 and is zero, and 3 results are stored.
            const int floatsLeft = 2 * (count - i);
            const Floats low = LoadUpTo<Floats>(parts + 2 * i, floatsLeft);
            const Floats high = LoadUpTo<Floats>(parts + 2 * i + lanes, floatsLeft - lanes);
            StoreUpTo(target + i, function(EvenLanes(low, high), OddLanes(low, high)), count - i);
        }
        return ippStsNoErr;
    }

    static Floats Length(Floats re, Floats im) { return Path::Sqrt(Path::MulAdd(re, re, im * im)); }

    static IppStatus Magnitude(const Ipp32fc* source, float* target, int count)
    {
        return ForEachPoint<Length>(source, target, count);
    }

    // Folds the point into the range where the slope is at most 1, then undoes the folding. For re
    // = -1, im = -2 the slope is 0.5 with the angle 0.4636; steep makes it 1.1072, the left side
    // 2.0344, and the sign of im -2.0344.
    static Floats Angle(Floats re, Floats im)
    {
        // (atan(t) - t) / t^3 for t^2 from 0 to 1, with an error of 2e-8.
        constexpr float kCurve[] = {-0.33333331734f, 0.19999739329f, -0.14278568748f, 0.11033764115f,
            -0.0865688043f, 0.06250169445f, -0.03587153898f, 0.01350777143f, -0.00238699732f};
        constexpr float kPi = 3.14159265f;
        const FloatBits signBit = FloatBits{} + INT32_MIN;
        const Floats width = reinterpret_cast<Floats>(reinterpret_cast<FloatBits>(re) & ~signBit);
        const Floats height = reinterpret_cast<Floats>(reinterpret_cast<FloatBits>(im) & ~signBit);
        const FloatBits steep = height > width;
        const Floats larger = steep ? height : width, smaller = steep ? width : height;
        // At the origin both parts are zero. Taking zero as the slope avoids 0 / 0 and gives the
        // angle 0.
        const Floats slope = larger == 0 ? larger : smaller / larger;
        const Floats square = slope * slope;
        Floats angle = Path::MulAdd(slope * square, Polynomial(square, kCurve), slope);
        // This mirror belongs within the quarter, so it has to come before the one for negative
        // re.
        angle = steep ? kPi / 2 - angle : angle;
        angle = re < 0 ? kPi - angle : angle;
        // The angle has no sign yet, so setting the bit is enough. It also carries over the sign
        // of a negative zero, as atan2 does.
        return reinterpret_cast<Floats>(
            reinterpret_cast<FloatBits>(angle) | (reinterpret_cast<FloatBits>(im) & signBit));
    }

    static IppStatus Phase(const Ipp32fc* source, float* target, int count)
    {
        return ForEachPoint<Angle>(source, target, count);
    }

    // Adding it rounds a small number to a whole one, which then also stands in the lowest bits.
    static constexpr double kRounding = 0x1.8p52;

    // Takes off whole quarter turns, computes both functions for the rest, at most about pi/4, and
    // then swaps and negates them by quarter. For 2 that is one quarter and a rest of 0.4292: the
    // sine is the cosine of the rest, 0.9093, and the cosine is minus its sine, -0.4161.
    [[gnu::always_inline]] static void SinCos(Doubles angle, Doubles& sine, Doubles& cosine)
    {
        // Quarter turns of pi/2 are taken off in three parts. Their products with the number of turns are
        // exact up to the limit; beyond it the C library takes over.
        constexpr double kLimit = 1e6, kTurn1 = 0x1.921fb544p0, kTurn2 = 0x1.0b4611a6p-34,
                         kTurn3 = 0x1.3198a2e037073p-69, kTurnsPerRadian = 0.63661977236758134;
        // (sin(x) - x) / x^3 and (cos(x) - 1 + x^2/2) / x^4 for x^2 up to (pi/4)^2, with errors below 3e-17.
        constexpr double kSine[] = {-0.16666666666666664611, 0.0083333333333309365537,
            -0.00019841269836740532103, 2.7557316093198405192e-6, -2.5051129896450186307e-8,
            1.5917988979397433278e-10};
        constexpr double kCosine[] = {0.041666666666666665381, -0.0013888888888887389773,
            0.000024801587298754401173, -2.7557317265878080043e-7, 2.0876145049413179088e-9,
            -1.1382544645349250446e-11};

        const Doubles rounded = Path::MulAdd(angle, Doubles{} + kTurnsPerRadian, Doubles{} + kRounding);
        const Doubles turns = rounded - kRounding;
        // The largest part goes first. Near a multiple of pi/2 almost everything cancels, and the
        // smaller parts then restore the digits that a single rounded pi/2 would lose.
        Doubles x = Path::MulAdd(-turns, Doubles{} + kTurn1, angle);
        x = Path::MulAdd(-turns, Doubles{} + kTurn2, x);
        x = Path::MulAdd(-turns, Doubles{} + kTurn3, x);

        const Doubles square = x * x;
        // The large term is added last, so the small correction costs it hardly any accuracy.
        const Doubles sineOfRest = Path::MulAdd(x * square, Polynomial(square, kSine), x);
        const Doubles cosineOfRest = Path::MulAdd(square * square, Polynomial(square, kCosine),
            Path::MulAdd(square, Doubles{} - 0.5, Doubles{} + 1.0));

        // The low bits of `rounded` count the quarters, for negative angles too, and only the
        // lowest two matter.
        const DoubleBits quarter = reinterpret_cast<DoubleBits>(rounded);
        // Negating 1 sets all bits, which makes a mask for the choice below.
        const DoubleBits odd = -(quarter & 1);
        // Moves bit 1 to the sign bit. Sines are negative in quarters 2 and 3, cosines in 1 and 2,
        // hence the added 1.
        const DoubleBits negativeSine = (quarter & 2) << 62, negativeCosine = ((quarter + 1) & 2) << 62;
        sine = reinterpret_cast<Doubles>(
            reinterpret_cast<DoubleBits>(odd ? cosineOfRest : sineOfRest) ^ negativeSine);
        cosine = reinterpret_cast<Doubles>(
            reinterpret_cast<DoubleBits>(odd ? sineOfRest : cosineOfRest) ^ negativeCosine);

        // Comparisons with NaN are false, so NaN goes to the C library along with infinities and
        // large angles.
        const DoubleBits small = (angle <= kLimit) & (angle >= -kLimit);
        if (!Path::All(small))
            for (int i = 0; i < static_cast<int>(sizeof(Doubles) / sizeof(double)); ++i)
                if (!small[i]) {
                    sine[i] = ::sin(angle[i]);
                    cosine[i] = ::cos(angle[i]);
                }
    }

    static IppStatus SinCosDoubles(const double* angles, double* sines, double* cosines, int count)
    {
        constexpr int lanes = sizeof(Doubles) / sizeof(double);
        for (int i = 0; i < count; i += lanes) {
            Doubles sine, cosine;
            SinCos(LoadUpTo<Doubles>(angles + i, count - i), sine, cosine);
            StoreUpTo(sines + i, sine, count - i);
            StoreUpTo(cosines + i, cosine, count - i);
        }
        return ippStsNoErr;
    }

    static IppStatus SinCosFloats(const float* angles, float* sines, float* cosines, int count)
    {
        constexpr int lanes = sizeof(Doubles) / sizeof(double);
        for (int i = 0; i < count; i += lanes) {
            Doubles sine, cosine;
            // The work is done in doubles and rounded to float only at the end.
            SinCos(
                __builtin_convertvector(LoadUpTo<HalfFloats>(angles + i, count - i), Doubles), sine, cosine);
            StoreUpTo(sines + i, __builtin_convertvector(sine, HalfFloats), count - i);
            StoreUpTo(cosines + i, __builtin_convertvector(cosine, HalfFloats), count - i);
        }
        return ippStsNoErr;
    }

    // For positive finite numbers, to far more digits than a float has.
    static Doubles Log2(Doubles x)
    {
        // ln((1 + z) / (1 - z)) / z as a series in z^2, turned into powers of two.
        constexpr double kScale = 2 * 1.4426950408889634;
        constexpr double kSeries[] = {kScale, kScale / 3, kScale / 5, kScale / 7, kScale / 9, kScale / 11};
        using Unsigned = typename Path::UnsignedLongs;
        constexpr std::uint64_t kRootOfHalf = 0x3fe6a09e667f3bcd, kBias = 1023;
        const Unsigned bits = reinterpret_cast<Unsigned>(x);
        // Subtracting the root of one half first puts the mantissa between about 0.707 and 1.414,
        // so z stays below 0.172 in size and few terms suffice. 12 is split into 0.75 * 2^4 rather
        // than 1.5 * 2^3.
        const Unsigned biased = (bits - kRootOfHalf + (kBias << 52)) >> 52;
        // Turns the whole number into a double without a conversion, which AVX2 lacks for 64-bit
        // integers: placed in the low bits of 2^52 it adds its value, and the subtraction leaves
        // the exponent.
        const Doubles exponent = reinterpret_cast<Doubles>(biased | 0x4330000000000000) - (0x1p52 + kBias);
        const Doubles mantissa = reinterpret_cast<Doubles>(bits - ((biased - kBias) << 52));
        const Doubles z = (mantissa - 1) / (mantissa + 1);
        return Path::MulAdd(z, Polynomial(z * z, kSeries), exponent);
    }

    static Doubles Exp2(Doubles x)
    {
        constexpr double kSeries[] = {
            1, 1, 1. / 2, 1. / 6, 1. / 24, 1. / 120, 1. / 720, 1. / 5040, 1. / 40320};
        // Splits x into the nearest whole number and a rest of at most a half. For 3.585 these are
        // 4 and -0.415; the series gives 0.75 for the rest, and 0.75 * 16 is 12.
        const Doubles rounded = x + kRounding;
        // The shift drops all but the low bits of the whole number plus the bias, which become the
        // exponent of a double. That works only from -1022 to 1023, which is why Power checks its
        // limit.
        const DoubleBits power = (reinterpret_cast<DoubleBits>(rounded) + 1023) << 52;
        const Doubles rest = (x - (rounded - kRounding)) * 0.6931471805599453;
        return Polynomial(rest, kSeries) * reinterpret_cast<Doubles>(power);
    }

    static IppStatus Power(const float* bases, float exponent, float* target, int count)
    {
        constexpr int lanes = sizeof(Doubles) / sizeof(double);
        constexpr double kLimit = 1000; // of the exponents that Exp2 can build
        for (int i = 0; i < count; i += lanes) {
            const Doubles base = __builtin_convertvector(LoadUpTo<HalfFloats>(bases + i, count - i), Doubles);
            // Means nothing for bases that are not positive and finite; the masks below replace
            // those lanes.
            const Doubles power = Log2(base) * static_cast<double>(exponent);
            const DoubleBits vanishes = (base == 0) & (Doubles{} + exponent > 0);
            // Every finite float is below 2^128, so the upper bound shuts out infinity, and NaN
            // fails each comparison.
            const DoubleBits simple = (base > 0) & (base <= 0x1p128) & (power < kLimit) & (power > -kLimit);
            Doubles result = vanishes ? Doubles{} : Exp2(power);
            // What is left needs the special rules of pow: negative bases, zero with an exponent
            // that is not positive, infinities, NaN and very large or small results.
            if (!Path::All(simple | vanishes))
                for (int lane = 0; lane < lanes; ++lane)
                    if (!simple[lane] && !vanishes[lane])
                        result[lane] = ::pow(base[lane], exponent);
            StoreUpTo(target + i, __builtin_convertvector(result, HalfFloats), count - i);
        }
        return ippStsNoErr;
    }
};

} // namespace
