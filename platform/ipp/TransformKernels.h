/*
 * Computes the real transform in both directions for the vector type of a Path. Forward takes the
 * samples as complex points, runs the passes and then separates the spectrum; Inverse undoes the
 * separation first and then runs the passes. The inverse needs no butterflies of its own, because
 * exchanging real and imaginary parts before and after a forward transform gives an unscaled
 * inverse one. The passes alternate between `samples` and `work`, so both must hold 2 * points
 * floats. They walk through the factor tables in order, which must therefore be laid out for the
 * same width and radices.
 */
#pragma once

#include "ipp/Kernels.h"
#include "ipp/Vectors.h"

// The Fourier transform for any vector width. Between passes the points lie in blocks of one vector of real
// parts and one of imaginary parts, so that each access is one cache line. Every pass reads from one array
// and writes in final order to the other; which one comes first follows from the number of passes.
namespace {

template <class Path> struct Transform {
    using Floats = typename Path::Floats;
    static constexpr int kWidth = sizeof(Floats) / sizeof(float);
    static constexpr int kFirstRadix = 8;

    struct Point {
        Floats re, im;
    };

    // With one lane the two layouts are the same, which lets the single-float passes read samples
    // as Blocks.
    enum class Layout { Blocks, Interleaved };

    template <Layout layout> static Point LoadPoint(const float* source)
    {
        const Floats low = Load<Floats>(source), high = Load<Floats>(source + kWidth);
        if constexpr (layout == Layout::Blocks)
            return {low, high};
        else
            return {EvenLanes(low, high), OddLanes(low, high)};
    }

    template <Layout layout> static void StorePoint(float* target, Point point)
    {
        if constexpr (layout == Layout::Blocks) {
            Store(target, point.re);
            Store(target + kWidth, point.im);
        } else {
            Store(target, InterleaveLow(point.re, point.im));
            Store(target + kWidth, InterleaveHigh(point.re, point.im));
        }
    }

    static Point Sum(Point a, Point b) { return {a.re + b.re, a.im + b.im}; }
    static Point Difference(Point a, Point b) { return {a.re - b.re, a.im - b.im}; }
    // Multiplies by -i, so (3, 2) becomes (2, -3).
    static Point QuarterTurnBack(Point a) { return {a.im, -a.re}; }
    static Point Conjugate(Point a) { return {a.re, -a.im}; }
    static Point Exchanged(Point a) { return {a.im, a.re}; }
    static Point Product(Point a, Point b)
    {
        return {Path::MulAdd(-a.im, b.im, a.re * b.re), Path::MulAdd(a.re, b.im, a.im * b.re)};
    }

    static void Butterfly2(Point& a, Point& b)
    {
        const Point sum = Sum(a, b);
        b = Difference(a, b);
        a = sum;
    }

    // Leaves bins 0 to 3 in a, b, c, d in that order, so no reordering has to follow.
    static void Butterfly4(Point& a, Point& b, Point& c, Point& d)
    {
        const Point evenSum = Sum(a, c), evenDifference = Difference(a, c);
        const Point oddSum = Sum(b, d), oddDifference = QuarterTurnBack(Difference(b, d));
        a = Sum(evenSum, oddSum);
        b = Sum(evenDifference, oddDifference);
        c = Difference(evenSum, oddSum);
        d = Difference(evenDifference, oddDifference);
    }

    [[gnu::always_inline]] static void Butterfly8(Point* p)
    {
        const float half = 0.70710678f; // both parts of an eighth of a turn
        // The even inputs leave their bins 0 to 3 in p[0], p[2], p[4], p[6], the odd ones theirs
        // in p[1], p[3], p[5], p[7].
        Butterfly4(p[0], p[2], p[4], p[6]);
        Butterfly4(p[1], p[3], p[5], p[7]);
        // The odd bins 1, 2 and 3 turn back by one, two and three eighths: (1, 0) in p[3] becomes
        // about (0.707, -0.707).
        const Point turned1{(p[3].re + p[3].im) * half, (p[3].im - p[3].re) * half};
        const Point turned2 = QuarterTurnBack(p[5]);
        const Point turned3{(p[7].im - p[7].re) * half, (p[7].re + p[7].im) * -half};
        // Copies, because the stores below overwrite these places before their last use.
        const Point even0 = p[0], even1 = p[2], even2 = p[4], even3 = p[6], odd0 = p[1];
        p[0] = Sum(even0, odd0);
        p[1] = Sum(even1, turned1);
        p[2] = Sum(even2, turned2);
        p[3] = Sum(even3, turned3);
        p[4] = Difference(even0, odd0);
        p[5] = Difference(even1, turned1);
        p[6] = Difference(even2, turned2);
        p[7] = Difference(even3, turned3);
    }

    template <int radix> static void Butterfly(Point* p)
    {
        if constexpr (radix == 2)
            Butterfly2(p[0], p[1]);
        else if constexpr (radix == 4)
            Butterfly4(p[0], p[1], p[2], p[3]);
        else
            Butterfly8(p);
    }

    // Transforms each 8 points that lie an eighth of the array apart. The vectors hold neighbours, so the
    // results must change rows with columns.
    template <Layout layout> static void FirstPass(const float* source, float* target, int points)
    {
        const int distance = 2 * points / kFirstRadix;
        for (int i = 0; i < distance; i += 2 * kWidth) {
            Point p[kFirstRadix];
#pragma GCC unroll 8
            for (int k = 0; k < kFirstRadix; ++k)
                p[k] = LoadPoint<layout>(source + k * distance + i);
            Butterfly8(p);
#pragma GCC unroll 2
            for (int part = 0; part < kFirstRadix; part += kWidth) {
                Floats re[kWidth], im[kWidth];
#pragma GCC unroll 8
                for (int k = 0; k < kWidth; ++k) {
                    re[k] = p[part + k].re;
                    im[k] = p[part + k].im;
                }
                // Until here a row holds one bin of kWidth neighbouring transforms; afterwards it
                // holds kWidth successive bins of one transform, as the next pass expects.
                Transpose(re);
                Transpose(im);
#pragma GCC unroll 8
                // Each transform takes 16 floats. With 4 lanes, part 0 writes its bins 0 to 3 and
                // part 4 its bins 4 to 7, 8 floats further on.
                for (int k = 0; k < kWidth; ++k)
                    StorePoint<Layout::Blocks>(
                        target + i * kFirstRadix + 2 * (k * kFirstRadix + part), {re[k], im[k]});
            }
        }
    }

    // Joins each `radix` finished transforms of `length` points into one. `toSamples` ends an inverse
    // transform.
    template <int radix, bool toSamples>
    static void Pass(const float* source, float* target, const float* turns, int length, int points)
    {
        const int distance = 2 * points / radix;
        // With 128 points, radix 4 and length 8, group 16 reads the transforms at floats 16, 80,
        // 144 and 208 and writes the joined one to floats 64 to 127.
        for (int group = 0; group < distance; group += 2 * length) {
            const float* turn = turns;
            // `length` must be a multiple of kWidth; the 8 points from the first vector pass
            // ensure that for 4 and 8 lanes.
            for (int i = 0; i < 2 * length; i += 2 * kWidth) {
                Point p[radix];
                p[0] = LoadPoint<Layout::Blocks>(source + group + i);
#pragma GCC unroll 8
                for (int k = 1; k < radix; ++k, turn += 2 * kWidth)
                    p[k] = Product(LoadPoint<Layout::Blocks>(source + group + k * distance + i),
                        LoadPoint<Layout::Blocks>(turn));
                Butterfly<radix>(p);
#pragma GCC unroll 8
                for (int k = 0; k < radix; ++k) {
                    float* const place = target + group * radix + 2 * k * length + i;
                    // Undoes the exchange that SeparateReal made before the first pass.
                    if constexpr (toSamples)
                        StorePoint<Layout::Interleaved>(place, Exchanged(p[k]));
                    else
                        StorePoint<Layout::Blocks>(place, p[k]);
                }
            }
        }
    }

    template <bool toSamples>
    static void RunPass(
        int radix, const float* source, float* target, const float* turns, int length, int points)
    {
        switch (radix) {
        case 2: return Pass<2, toSamples>(source, target, turns, length, points);
        case 4: return Pass<4, toSamples>(source, target, turns, length, points);
        default: return Pass<8, toSamples>(source, target, turns, length, points);
        }
    }

    static Point Mirror(Point p, Point next)
    {
        return {MirrorLanes(p.re, next.re), MirrorLanes(p.im, next.im)};
    }

    template <bool inverse> static void StoreSeparated(float* target, Point p)
    {
        if constexpr (inverse)
            StorePoint<Layout::Blocks>(target, Exchanged(p));
        else
            StorePoint<Layout::Interleaved>(target, p);
    }

    // Changes the spectrum of the complex points into that of the real samples, or back with real and
    // imaginary parts exchanged, which makes the passes that follow an inverse transform. Point k needs point
    // -k, so the blocks are taken from both ends; source and target may be the same.
    template <bool inverse>
    static void SeparateReal(const float* source, float* target, const float* turns, int points, float factor)
    {
        constexpr Layout from = inverse ? Layout::Interleaved : Layout::Blocks;
        const int end = 2 * points;
        Point next = LoadPoint<from>(source); // point 0 is also the one after the last
        // The packed spectrum keeps Nyquist in place of the imaginary part of point 0. It is the
        // partner of DC, so it becomes the real part here.
        if constexpr (inverse)
            next.re = WithFirstLane(next.re, source[1]);
        Point previousResult = next;
        float nyquist = 0;
        for (int i = 0; i < points; i += 2 * kWidth) {
            Point point = LoadPoint<from>(source + i);
            const Point block = LoadPoint<from>(source + end - i - 2 * kWidth);
            // With 4 lanes and 32 points the first round pairs points 0, 1, 2, 3 with 0, 31, 30,
            // 29; the first comes from `next`, the others from `block`.
            Point opposite = Conjugate(Mirror(block, next));
            // DC and Nyquist are real, but these lanes still carry the packed Nyquist value.
            if (inverse && i == 0) {
                point.im = WithFirstLane(point.im, 0);
                opposite.im = WithFirstLane(opposite.im, 0);
            }
            next = block;

            Point turn = LoadPoint<Layout::Blocks>(turns + i);
            if constexpr (inverse)
                turn = Conjugate(turn);
            const Point sum = Sum(point, opposite);
            const Point difference = Product(Difference(point, opposite), turn);
            const Point result{(sum.re + difference.re) * factor, (sum.im + difference.im) * factor};
            const Point oppositeResult{(sum.re - difference.re) * factor, (difference.im - sum.im) * factor};
            StoreSeparated<inverse>(target + i, result);
            // Lane 0 of the first round belongs to the point after the last, which has no block of
            // its own.
            if (i == 0)
                nyquist = FirstLane(oppositeResult.re);
            else
                StoreSeparated<inverse>(target + end - i, Mirror(previousResult, oppositeResult));
            // A block at the far end also needs lane 0 of the following round, so it is stored one
            // round late. Its source has been read by then, which is what allows working in place.
            previousResult = oppositeResult;
        }
        // The first lane of `next` is now point `points / 2`, its own opposite with factor -1, so
        // sum and product reduce to twice its conjugate. Mirror ignores the other lanes.
        const Point middle{next.re * (2 * factor), next.im * (-2 * factor)};
        StoreSeparated<inverse>(target + points, Mirror(previousResult, middle));
        if constexpr (!inverse)
            target[1] = nyquist;
    }

    // Returns the array that holds the result.
    template <bool inverse>
    static const float* RunPasses(const IppsFFTSpec_R_32f& spec, float* source, float* target)
    {
        const float* turns = spec.passTurns;
        int length = 1;
        for (int pass = 0; pass < spec.passCount; ++pass) {
            const int radix = spec.radices[pass];
            if (pass == 0 && kWidth > 1) {
                FirstPass<inverse ? Layout::Blocks : Layout::Interleaved>(source, target, spec.points);
            } else {
                // Vector kernels get at least 8 * kWidth points, so a further pass follows
                // FirstPass and the last one always comes through here.
                if (inverse && pass == spec.passCount - 1)
                    RunPass<true>(radix, source, target, turns, length, spec.points);
                else
                    RunPass<false>(radix, source, target, turns, length, spec.points);
                // Radix 4 at length 8 used 48 floats. FirstPass skips this step, as the table
                // holds no factors for it.
                turns += 2 * length * (radix - 1);
            }
            length *= radix;
            float* const result = target;
            target = source;
            source = result;
        }
        return source;
    }

    static void Forward(const IppsFFTSpec_R_32f& spec, float* samples, float* work)
    {
        const float* spectrum = RunPasses<false>(spec, samples, work);
        // `spectrum` is `samples` after an even number of passes and `work` after an odd one; the
        // separation can take either.
        SeparateReal<false>(spectrum, samples, spec.realTurns, spec.points, 0.5f);
    }

    static void Inverse(const IppsFFTSpec_R_32f& spec, float* samples, float* work)
    {
        // Three passes go from work to samples, work and samples; two go from samples to work and
        // samples.
        const bool startsInWork = spec.passCount % 2 == 1; // so that the last pass ends in `samples`
        float* const start = startsInWork ? work : samples;
        SeparateReal<true>(samples, start, spec.realTurns, spec.points, spec.inverseFactor);
        RunPasses<true>(spec, start, startsInWork ? samples : work);
    }

    static constexpr ipp::TransformKernels kKernels{kWidth, Forward, Inverse};
};

} // namespace
