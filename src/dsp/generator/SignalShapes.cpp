/*
 * Computes tables of signal periods and step shapes and hands out pointers into them. Small
 * functions give the level at a place, and fillers sample them into arrays, many from a quarter
 * that is mirrored. All tables are built together on the first request and only read afterwards,
 * so later calls cost just an index.
 */
#include "dsp/generator/SignalShapes.h"

#include "core/YRandom.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

namespace {

using std::numbers::pi;

// ---- Steps: the level at a place from 0 to 1

double Flat(double) { return 1; }
// At place 0.5 an exponent of 2 gives 0.25 and one of 0.5 gives 0.71; 0 and 1 are the ends of
// every such curve.
template <double exponent> double Power(double place) { return std::pow(place, exponent); }
double Sine(double place) { return 0.5 - 0.5 * std::cos(pi * place); }
double SmoothStep(double place) { return std::pow(0.5 + 0.5 * std::sin(pi * place), 8); }
double Step(double place) { return place > 0.5; }
// Climbs to 1 in the middle and falls back to 0: 0.25 and 0.75 both give 0.5.
double Saw(double place) { return 1 - std::abs(2 * place - 1); }
double SawDown(double place) { return 1 - Saw(place); }
double SineSaw(double place) { return Sine(2 * place); }
double SineSawDown(double place) { return 1 - SineSaw(place); }

// Each tooth reaches a little higher than the one before.
template <int teeth, double exponent> double Wobble(double place)
{
    // With two teeth and an exponent of 1.6, place 0.75 is halfway up the second tooth: 0.33 times
    // 0.95 gives 0.31. At place 1 the remainder is 0, so the last point of the table drops to 0.
    return std::pow(std::fmod(teeth * place, 1), exponent) * (0.8 + 0.2 * place);
}

struct StepShape {
    const char* name;
    double (*getLevel)(double place);
    // Mirrored shapes are written from the end backwards, so one function serves for both
    // directions.
    bool isMirrored = false;
};

// The position in this table is the type that documents store, so entries must keep their places.
// Names may repeat: the two called Wobble 1 differ in their exponent. Too many entries don't
// compile, but too few would leave empty names and functions.
constexpr StepShape kStepShapeTable[kStepShapes] = {
    {"Default", Flat},
    {"Linear up", Power<1.0>},
    {"Linear down", Power<1.0>, true},
    {"Sqr up", Power<2.0>},
    {"Sqr down", Power<2.0>, true},
    {"4th up", Power<4.0>},
    {"4th down", Power<4.0>, true},
    {"SqrRoot up", Power<0.5>},
    {"SqrRoot down", Power<0.5>, true},
    {"1/4th up", Power<0.25>},
    {"1/4th down", Power<0.25>, true},
    {"Sine up", Sine},
    {"Sine down", Sine, true},
    {"Step left smooth", SmoothStep},
    {"Step right smooth", SmoothStep, true},
    {"Step left", Step},
    {"Step right", Step, true},
    {"Saw", Saw},
    {"Saw down", SawDown},
    {"Sine saw", SineSaw},
    {"Sine saw down", SineSawDown},
    {"Wobble 1", Power<1.6>},
    {"Wobble 2", Wobble<2, 1.6>},
    {"Wobble 3", Wobble<3, 1.6>},
    {"Wobble 4", Wobble<4, 1.6>},
    {"Wobble 1", Power<0.625>},
    {"Wobble 2", Wobble<2, 0.625>},
    {"Wobble 3", Wobble<3, 0.625>},
    {"Wobble 4", Wobble<4, 0.625>},
    {"Wobble 1 mirror", Power<1.6>, true},
    {"Wobble 2 mirror", Wobble<2, 1.6>, true},
    {"Wobble 3 mirror", Wobble<3, 1.6>, true},
    {"Wobble 4 mirror", Wobble<4, 1.6>, true},
    {"Wobble 1 mirror", Power<0.625>, true},
    {"Wobble 2 mirror", Wobble<2, 0.625>, true},
    {"Wobble 3 mirror", Wobble<3, 0.625>, true},
    {"Wobble 4 mirror", Wobble<4, 0.625>, true},
};

// ---- Whole periods

constexpr int32_t kHalf = kSignalPeriod / 2;
// The mirroring relies on a period that divides by four, so that the quarters meet without a gap.
constexpr int32_t kQuarter = kSignalPeriod / 4;

// The first quarter rises from 0 at place 0 to its level at place 1; the others mirror it.
template <double (*getLevel)(double place)> void FillFromQuarter(float* points)
{
    // Begins at 1 and so never writes the points at 0 and kHalf, which must already be 0. At
    // kQuarter both mirrored writes hit the same point.
    for (int32_t i = 1; i <= kQuarter; ++i) {
        const auto level = static_cast<float>(getLevel(static_cast<double>(i) / kQuarter));
        points[i] = points[kHalf - i] = level;
        points[kHalf + i] = points[kSignalPeriod - i] = -level;
    }
}

template <double (*getLevel)(double turns)> void FillPeriod(float* points)
{
    for (int32_t i = 0; i < kSignalPeriod; ++i) {
        // Place 1 is left out, because it is the first point of the next period.
        points[i] = static_cast<float>(getLevel(static_cast<double>(i) / kSignalPeriod));
    }
}

double SineOf(double turns) { return std::sin(2 * pi * turns); }

template <int exponent> double QuarterSine(double place)
{
    // Only places from 0 to 1 come in, where the sine isn't negative. Roots of it are therefore
    // defined, and even powers still get a negative second half from the mirroring.
    return std::pow(std::sin(place * pi / 2), exponent);
}

double SineSquareRoot(double place) { return std::sqrt(QuarterSine<1>(place)); }
double Sine4Root(double place) { return std::pow(QuarterSine<1>(place), 0.2); }

double Harmonics(double turns)
{
    // The weights add up to 0.9, and to 0.97 with the two further harmonics, so the sum can't
    // exceed 1.
    return 0.5 * SineOf(turns) + 0.3 * SineOf(2 * turns) + 0.1 * SineOf(4 * turns);
}

double MoreHarmonics(double turns)
{
    return Harmonics(turns) + 0.05 * SineOf(8 * turns) + 0.02 * SineOf(16 * turns);
}

double Disharmonics(double turns)
{
    // Multiples such as 1.1 don't complete whole turns, so the end of the period doesn't meet its
    // beginning. FillDisharmonics fades both ends to 0 for that reason.
    return 0.3 * SineOf(turns) + 0.2 * (SineOf(1.1 * turns) + SineOf(1.2 * turns) + SineOf(1.3 * turns))
        + 0.1 * SineOf(1.4 * turns);
}

double HalfSaw(double turns) { return 1 - turns; }
double FullSaw(double turns) { return 1 - 2 * turns; }

void FillDisharmonics(float* points)
{
    FillPeriod<Disharmonics>(points);
    constexpr int32_t kFade = 1023;
    for (int32_t i = 0; i <= kFade; ++i) {
        // Point 0 and the last point get a gain of 0, while point 1023 and its counterpart keep
        // their full level.
        const float gain = static_cast<float>(i) / kFade;
        points[i] *= gain;
        points[kSignalPeriod - 1 - i] *= gain;
    }
}

// Its edges are a little slanted.
void FillRectangle(float* points)
{
    constexpr int32_t kEdge = 15;
    for (int32_t i = 0; i < kHalf; ++i) {
        // The nearer end of the half sets the level: point 0 gives 0, point 3 gives 0.2, and from
        // point 15 on it is 1 until the slope down.
        const float level = static_cast<float>(std::min({i, kHalf - 1 - i, kEdge})) / kEdge;
        points[i] = level;
        points[kHalf + i] = -level;
    }
}

// These two are the same in every process, so that stored settings keep their sound.
void FillNoise(float* points)
{
    YRandom<uint32_t> random(0);
    // Fifteen bits of each draw are spread from -1 at 0 to 1 at 32767.
    std::generate_n(points, kSignalPeriod,
        [&] { return static_cast<float>((random.Next() >> 16 & 0x7FFF) * 2 / 32767.0 - 1); });
}

void FillMess(float* points)
{
    // The counter is unsigned because the product is meant to wrap around, which signed numbers
    // must not. The remainder from 0 to 999999 is then spread from -1 to just below 1.
    for (uint32_t i = 0; i < kSignalPeriod; ++i) {
        points[i] = static_cast<float>((i * 1111917978 ^ 0xCCDD1122) % 1000000 * 2e-6 - 1);
    }
}

// In the order of YSignalShape.
constexpr void (*kPeriodFillers[])(float* points) = {
    FillFromQuarter<Power<4.0>>, // exponential
    FillFromQuarter<Power<1.0>>, // triangle
    FillFromQuarter<QuarterSine<8>>,
    FillFromQuarter<QuarterSine<4>>,
    FillFromQuarter<QuarterSine<2>>,
    FillFromQuarter<QuarterSine<1>>,
    FillPeriod<Harmonics>,
    FillPeriod<MoreHarmonics>,
    FillDisharmonics,
    FillFromQuarter<SineSquareRoot>,
    FillFromQuarter<Sine4Root>,
    FillRectangle,
    FillPeriod<HalfSaw>,
    FillPeriod<FullSaw>,
    FillNoise,
    FillMess,
};
// Catches a missing or surplus filler, but not a wrong order.
static_assert(std::size(kPeriodFillers) == kSignalShapes);

struct Tables {
    Tables();

    // Zeroed because FillFromQuarter leaves two points out; the steps need no such start, as the
    // constructor writes all of them.
    float periods[kSignalShapes][kSignalPeriod] = {};
    float steps[kStepShapes][kStepShapePoints];
};

Tables::Tables()
{
    for (int32_t shape = 0; shape < kSignalShapes; ++shape) {
        kPeriodFillers[shape](periods[shape]);
    }

    constexpr int32_t kLast = kStepShapePoints - 1;
    for (int32_t type = 0; type < kStepShapes; ++type) {
        const StepShape& shape = kStepShapeTable[type];
        // Unlike a period, a step includes place 1 as its last point. For a mirrored shape, place
        // 0 goes to the last point instead.
        for (int32_t i = 0; i <= kLast; ++i) {
            const double place = static_cast<double>(i) / kLast;
            steps[type][shape.isMirrored ? kLast - i : i] = static_cast<float>(shape.getLevel(place));
        }
    }
}

const Tables& GetTables()
{
    // The first caller builds the tables, and other threads arriving meanwhile wait for it. That
    // takes a while, so a first call is better made where time doesn't matter.
    static const Tables tables;
    return tables;
}

} // namespace

// The pointer leads to kSignalPeriod values that stay until the program ends. The shape is an
// index and isn't checked.
const float* GetSignalShape(YSignalShape shape) { return GetTables().periods[static_cast<int32_t>(shape)]; }

// Expects a type from 0 to kStepShapes - 1, as StoreSteps ensures for loaded ones, and gives
// kStepShapePoints values.
const float* GetStepShape(int32_t type) { return GetTables().steps[type]; }

// Reads the constant table alone, so asking for a name doesn't build the others.
const char* GetStepShapeName(int32_t type) { return kStepShapeTable[type].name; }
