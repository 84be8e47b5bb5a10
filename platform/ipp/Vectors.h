#pragma once

// What the kernels need of vectors: moving lanes about. Any width of floats works, a single one too.
// Everything here has internal linkage: each kernel file compiles its own copy for its own processors.
namespace {

template <class Value> inline Value Load(const void* source)
{
    Value value;
    __builtin_memcpy(&value, source, sizeof(Value));
    return value;
}

template <class Value> inline void Store(void* target, Value value)
{
    __builtin_memcpy(target, &value, sizeof(Value));
}

template <class Floats> constexpr int kLanes = sizeof(Floats) / sizeof(float);

// The lanes 0, 2, 4 .. and 1, 3, 5 .. of both vectors in a row.
template <class Floats> inline Floats EvenLanes(Floats low, Floats high)
{
    if constexpr (kLanes<Floats> == 8)
        return __builtin_shufflevector(low, high, 0, 2, 4, 6, 8, 10, 12, 14);
    else if constexpr (kLanes<Floats> == 4)
        return __builtin_shufflevector(low, high, 0, 2, 4, 6);
    else
        return low;
}

template <class Floats> inline Floats OddLanes(Floats low, Floats high)
{
    if constexpr (kLanes<Floats> == 8)
        return __builtin_shufflevector(low, high, 1, 3, 5, 7, 9, 11, 13, 15);
    else if constexpr (kLanes<Floats> == 4)
        return __builtin_shufflevector(low, high, 1, 3, 5, 7);
    else
        return high;
}

// The reverse: lanes of both vectors in turn, first and second half.
template <class Floats> inline Floats InterleaveLow(Floats even, Floats odd)
{
    if constexpr (kLanes<Floats> == 8)
        return __builtin_shufflevector(even, odd, 0, 8, 1, 9, 2, 10, 3, 11);
    else if constexpr (kLanes<Floats> == 4)
        return __builtin_shufflevector(even, odd, 0, 4, 1, 5);
    else
        return even;
}

template <class Floats> inline Floats InterleaveHigh(Floats even, Floats odd)
{
    if constexpr (kLanes<Floats> == 8)
        return __builtin_shufflevector(even, odd, 4, 12, 5, 13, 6, 14, 7, 15);
    else if constexpr (kLanes<Floats> == 4)
        return __builtin_shufflevector(even, odd, 2, 6, 3, 7);
    else
        return odd;
}

// The first lane of the next vector, then this one's lanes from the last down to the second.
template <class Floats> inline Floats MirrorLanes(Floats lanes, Floats next)
{
    if constexpr (kLanes<Floats> == 8)
        return __builtin_shufflevector(lanes, next, 8, 7, 6, 5, 4, 3, 2, 1);
    else if constexpr (kLanes<Floats> == 4)
        return __builtin_shufflevector(lanes, next, 4, 3, 2, 1);
    else
        return next;
}

template <class Floats> inline float FirstLane(Floats lanes)
{
    if constexpr (kLanes<Floats> == 1)
        return lanes;
    else
        return lanes[0];
}

template <class Floats> inline Floats WithFirstLane(Floats lanes, float value)
{
    if constexpr (kLanes<Floats> == 1)
        return value;
    else
        lanes[0] = value;
    return lanes;
}

// All lanes moved up by one, behind the last lane of the vector before.
template <class Vector> inline Vector NextLane(Vector before, Vector lanes)
{
    if constexpr (sizeof(Vector) / sizeof(lanes[0]) == 4)
        return __builtin_shufflevector(before, lanes, 3, 4, 5, 6);
    else
        return __builtin_shufflevector(before, lanes, 1, 2);
}

// Exchanges rows and columns of a square of lanes.
template <class Floats> inline void Transpose(Floats* rows)
{
    if constexpr (kLanes<Floats> == 8) {
        Floats quads[8]; // four lanes of one column, then four of the column four further on
#pragma GCC unroll 2
        for (int half = 0; half < 8; half += 4) {
            const Floats* r = rows + half;
            const Floats low01 = __builtin_shufflevector(r[0], r[1], 0, 8, 1, 9, 4, 12, 5, 13);
            const Floats high01 = __builtin_shufflevector(r[0], r[1], 2, 10, 3, 11, 6, 14, 7, 15);
            const Floats low23 = __builtin_shufflevector(r[2], r[3], 0, 8, 1, 9, 4, 12, 5, 13);
            const Floats high23 = __builtin_shufflevector(r[2], r[3], 2, 10, 3, 11, 6, 14, 7, 15);
            quads[half] = __builtin_shufflevector(low01, low23, 0, 1, 8, 9, 4, 5, 12, 13);
            quads[half + 1] = __builtin_shufflevector(low01, low23, 2, 3, 10, 11, 6, 7, 14, 15);
            quads[half + 2] = __builtin_shufflevector(high01, high23, 0, 1, 8, 9, 4, 5, 12, 13);
            quads[half + 3] = __builtin_shufflevector(high01, high23, 2, 3, 10, 11, 6, 7, 14, 15);
        }
#pragma GCC unroll 4
        for (int k = 0; k < 4; ++k) {
            rows[k] = __builtin_shufflevector(quads[k], quads[k + 4], 0, 1, 2, 3, 8, 9, 10, 11);
            rows[k + 4] = __builtin_shufflevector(quads[k], quads[k + 4], 4, 5, 6, 7, 12, 13, 14, 15);
        }
    } else if constexpr (kLanes<Floats> == 4) {
        const Floats low02 = InterleaveLow(rows[0], rows[2]), high02 = InterleaveHigh(rows[0], rows[2]);
        const Floats low13 = InterleaveLow(rows[1], rows[3]), high13 = InterleaveHigh(rows[1], rows[3]);
        rows[0] = InterleaveLow(low02, low13);
        rows[1] = InterleaveHigh(low02, low13);
        rows[2] = InterleaveLow(high02, high13);
        rows[3] = InterleaveHigh(high02, high13);
    }
}

} // namespace
