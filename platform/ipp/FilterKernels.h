/*
 * Runs samples through a chain of second-order sections, each fed by the one before. Run splits
 * the chain into groups: up to four sections go sample by sample through InTurn, larger groups
 * through Abreast, which gives each section a vector lane. A later group filters what the earlier
 * one left in the target. Both forms work on copies of the sections and write only the memories
 * back at the end, so the next block carries on from there.
 */
#pragma once

#include "ipp/Kernels.h"
#include "ipp/Vectors.h"

#include <type_traits>

// Chains of filter sections. Both forms do the same arithmetic for each section and sample.
namespace {

// Path supplies the vector types and MulAdd. Samples has as many lanes as Doubles, so float
// samples use the half-size vector.
template <class Path, class State, class Sample> struct Filters {
    using Doubles = typename Path::Doubles;
    using Samples = std::conditional_t<sizeof(Sample) == sizeof(double), Doubles, typename Path::HalfFloats>;
    using SampleMask = decltype(Samples{} < Samples{});
    static constexpr int kWidth = sizeof(Doubles) / sizeof(double);

    // A few sections, sample by sample.
    template <int sectionCount>
    static void InTurn(const Sample* source, Sample* target, int count, State* const* sections, Sample offset)
    {
        // With local copies, writes to the target cannot touch the coefficients, so these need no
        // reloading. The same state must not stand twice in a group, since its copies would not
        // see each other's memory.
        State section[sectionCount];
        for (int k = 0; k < sectionCount; ++k)
            section[k] = *sections[k];
        for (int i = 0; i < count; ++i) {
            Sample sample = source[i];
#pragma GCC unroll 4
            for (int k = 0; k < sectionCount; ++k) {
                State& s = section[k];
                // The old memory1 is needed for the output and for both updates, so it is saved
                // before it is overwritten.
                const double input = sample, old1 = s.memory1;
                // The output is rounded to the sample type before the offset is added, and the
                // next section gets that rounded value. Step does the same, while the memories
                // stay doubles.
                sample = static_cast<Sample>(Path::MulAdd(s.fromInput, input, old1)) + offset;
                // Must come before the update of memory2, whose old value it uses.
                s.memory1 = Path::MulAdd(s.feedback1, old1, Path::MulAdd(s.first, input, s.memory2));
                s.memory2 = Path::MulAdd(s.feedback2, old1, s.second * input);
            }
            target[i] = sample;
        }
        for (int k = 0; k < sectionCount; ++k) {
            sections[k]->memory1 = section[k].memory1;
            sections[k]->memory2 = section[k].memory2;
        }
    }

    // Many sections, one to a lane, each working one sample behind the one before it. Lanes left over come
    // first.
    template <int vectors> struct Row {
        Doubles fromInput[vectors], first[vectors], second[vectors], feedback1[vectors], feedback2[vectors];
        Doubles memory1[vectors], memory2[vectors];
        Doubles start[vectors]; // the step at which a lane meets the first sample
        Samples output[vectors];
        SampleMask entry; // the lane of the first section
        Samples offset;
    };

    // Returns the result of the last section. While some lanes have no sample yet, or none any more,
    // `allWork` is false and `step` and `count` tell which memories may change.
    template <bool allWork, int vectors>
    static Sample Step(Row<vectors>& row, Sample sample, int step = 0, int count = 0)
    {
        const Samples entering = Samples{} + sample;
        Samples before = entering;
#pragma GCC unroll 4
        for (int v = 0; v < vectors; ++v) {
            // Each lane takes what the lane before it put out in the previous step. That
            // dependence on the previous step only is what lets all sections run at once.
            Samples moved = NextLane(before, row.output[v]);
            // The first section takes the new sample instead of the output of a spare lane. Spare
            // lanes are fewer than one vector holds, so its lane is in the first vector.
            if (v == 0)
                moved = row.entry ? entering : moved;
            // Saved before it is overwritten below, because the next vector needs the last lane as
            // it was in the previous step.
            before = row.output[v];

            const Doubles input = __builtin_convertvector(moved, Doubles);
            const Doubles old1 = row.memory1[v], old2 = row.memory2[v];
            const Doubles output = Path::MulAdd(row.fromInput[v], input, old1);
            const Doubles new1 =
                Path::MulAdd(row.feedback1[v], old1, Path::MulAdd(row.first[v], input, old2));
            const Doubles new2 = Path::MulAdd(row.feedback2[v], old1, row.second[v] * input);
            row.output[v] = __builtin_convertvector(output, Samples) + row.offset;
            if constexpr (allWork) {
                row.memory1[v] = new1;
                row.memory2[v] = new2;
            } else {
                // A lane works for `count` steps from its start: with 3 samples, the lane that
                // starts at step 2 works at steps 2, 3 and 4. At other steps its memories must
                // stay as they are, or made-up zeros would count as input.
                const auto works = (row.start[v] <= step) & (row.start[v] > step - count);
                row.memory1[v] = works ? new1 : old1;
                row.memory2[v] = works ? new2 : old2;
            }
        }
        return row.output[vectors - 1][kWidth - 1];
    }

    template <int vectors>
    static void Abreast(const Sample* source, Sample* target, int count, State* const* sections,
        int sectionCount, Sample offset)
    {
        Row<vectors> row{};
        // Six sections in two vectors of four leave 2 lanes spare: section 0 sits in lane 2 and
        // section 5 in lane 7, so the result always leaves from the last lane. Spare lanes keep
        // the zeros of `row`.
        const int spare = vectors * kWidth - sectionCount;
        for (int lane = 0; lane < vectors * kWidth; ++lane) {
            const int v = lane / kWidth, l = lane % kWidth;
            // Negative for spare lanes, so 0 marks the first section, which `entry` relies on.
            row.start[v][l] = lane - spare;
            if (lane < spare)
                continue;
            const State& section = *sections[lane - spare];
            row.fromInput[v][l] = section.fromInput;
            row.first[v][l] = section.first;
            row.second[v][l] = section.second;
            row.feedback1[v][l] = section.feedback1;
            row.feedback2[v][l] = section.feedback2;
            row.memory1[v][l] = section.memory1;
            row.memory2[v][l] = section.memory2;
        }
        row.entry = __builtin_convertvector(row.start[0] == 0, SampleMask);
        row.offset = Samples{} + offset;

        // The last section meets a sample this many steps after the first one does.
        const int lag = sectionCount - 1;
        int step = 0;
        // Fills the lanes; no result is ready yet. A block may be shorter than the lag, so reading
        // stops at its end.
        for (; step < lag; ++step)
            Step<false>(row, step < count ? source[step] : Sample{}, step, count);
        // Every section has a sample here, so the check for each lane can go. The target is
        // written behind the place being read, so it may be the source.
        for (; step < count; ++step)
            target[step - lag] = Step<true>(row, source[step]);
        // Drains the lanes with nothing new entering. With 3 samples and a lag of 5 the loop above
        // does not run, and steps 5 to 7 write the three results.
        for (; step < count + lag; ++step)
            target[step - lag] = Step<false>(row, Sample{}, step, count);

        for (int lane = spare; lane < vectors * kWidth; ++lane) {
            sections[lane - spare]->memory1 = row.memory1[lane / kWidth][lane % kWidth];
            sections[lane - spare]->memory2 = row.memory2[lane / kWidth][lane % kWidth];
        }
    }

    static void Run(const Sample* source, Sample* target, int count, State* const* sections, int sectionCount,
        Sample offset)
    {
        while (count > 0 && sectionCount > 0) {
            // With four doubles to a vector a group has up to 16 sections. A chain of 21 runs as
            // 16 in four vectors and then 5 in two.
            const int taken = sectionCount < 4 * kWidth ? sectionCount : 4 * kWidth;
            if (taken == 1)
                InTurn<1>(source, target, count, sections, offset);
            else if (taken == 2)
                InTurn<2>(source, target, count, sections, offset);
            else if (taken == 3)
                InTurn<3>(source, target, count, sections, offset);
            else if (taken == 4)
                InTurn<4>(source, target, count, sections, offset);
            else if (taken <= 2 * kWidth)
                Abreast<2>(source, target, count, sections, taken, offset);
            else if (taken <= 3 * kWidth)
                Abreast<3>(source, target, count, sections, taken, offset);
            else
                Abreast<4>(source, target, count, sections, taken, offset);
            // The next group works in place on the result of this one.
            source = target;
            sections += taken;
            sectionCount -= taken;
        }
    }
};

} // namespace
