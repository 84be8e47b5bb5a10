/*
 * Checks the numeric value for real and whole types: keeping to its range, stepping by wheel and
 * by accelerated steps, mapping to positions, and reading and writing texts and XML. A number can
 * edit a variable of the caller or hold its own, and either way what is set is brought into the
 * range first. Many cases sit where plain arithmetic would overflow, divide by zero or round a
 * step away. The last test puts a power scale around a number, which changes the positions but not
 * the range.
 */
#include "values/YValueNumber.h"
#include "core/text/YFormatter.h"
#include "io/xml/YXMLItem.h"
#include "tests/TextPrinting.h"
#include "values/UnitValues.h"
#include "values/YValueScalePower.h"

namespace {

YString TextOf(const YContentRef& content) { return content->GetText(); }

} // namespace

TEST(YValueNumber, BringsTheEditedVariableIntoTheRange)
{
    double variable = 12;
    YValueNumber<double> value(&variable, 0, 10);
    // The constructor already writes to the variable. The corrected 10, not the original 12, is
    // the default that ResetToDefault restores below.
    EXPECT_EQ(variable, 10);

    EXPECT_TRUE(value.Set(3));
    EXPECT_EQ(variable, 3);
    EXPECT_TRUE(value.ResetToDefault());
    EXPECT_EQ(variable, 10);
    // Set reports whether the value changed, not whether the argument was accepted.
    EXPECT_FALSE(value.Set(11)) << "it was 10 and still is";
}

TEST(YValueNumber, KeepsItsOwnValueWithoutAVariable)
{
    // The cast chooses the constructor for a variable; 5 and 10 are the range. Without a variable
    // the value starts at the lower end.
    YValueNumber<int32_t> value(static_cast<int32_t*>(nullptr), 5, 10);
    EXPECT_EQ(value.Get(), 5);
    EXPECT_TRUE(value.Set(7));
    EXPECT_EQ(value.Get(), 7);
}

TEST(YValueNumber, WheelStepsOfWholeNumbersNeedEightCountsForTwo)
{
    struct {
        // The count is divided by four and cut, but moves by at least one unless it is zero: 7
        // gives 1, 8 gives 2, -9 gives -2. INT32_MIN has no positive counterpart in its type, so
        // its size can't be taken by simply changing the sign.
        int32_t count, result;
    } cases[] = {{1, 6}, {3, 6}, {7, 6}, {8, 7}, {-9, 3}, {0, 5}, {100, 10}, {INT32_MIN, 0}};
    for (const auto& c : cases) {
        YValueNumber<int32_t> value(5, 0, 10);
        EXPECT_EQ(value.Step(c.count), c.result != 5);
        EXPECT_EQ(value.Get(), c.result) << c.count;
    }
}

TEST(YValueNumber, AcceleratedStepsDoubleUpToTheLargest)
{
    // The smallest step of 0.1 doubles with each level, 0.1 * 2^3 = 0.8, until the largest step of
    // 1 holds it.
    const double results[] = {0.1, 0.2, 0.4, 0.8, 1, 1};
    for (int32_t level = 0; level < 6; ++level) {
        YValueNumber<double> value(0.0, 0, 100);
        EXPECT_TRUE(value.StepAccelerated(1, level));
        EXPECT_DOUBLE_EQ(value.Get(), results[level]) << level;
        EXPECT_TRUE(value.StepAccelerated(-1, level));
        // The step before led back to 0, the lower end, so there is nothing left to change.
        EXPECT_FALSE(value.StepAccelerated(-1, level));
    }
    YValueNumber<int32_t> wide(0, 0, 20000);
    wide.StepAccelerated(1, 30);
    // The largest step grows with the range and is a hundredth of it here. Level 30 must stop
    // there, although 2^30 steps would lead to the upper end.
    EXPECT_EQ(wide.Get(), 200);
}

TEST(YValueNumber, PositionsReachTheNearestWholeNumber)
{
    YValueNumber<int32_t> value(0, 0, 3);
    EXPECT_TRUE(value.SetNormalized(0.5));
    // 0.5 * 3 = 1.5 is rounded to 2; cutting it would give 1.
    EXPECT_EQ(value.Get(), 2);
    EXPECT_EQ(value.GetStateCount(), 4);
    EXPECT_EQ(TextOf(value.GetStateText(2)), "2");
    EXPECT_TRUE(value.SetState(3));
    EXPECT_EQ(value.Get(), 3);
    EXPECT_EQ(value.GetNormalized(), 1);

    // The range has no width, and the position must not become 0 / 0.
    EXPECT_EQ(YValueNumber<double>(5.0, 5, 5).GetNormalized(), 0);
}

TEST(YValueNumber, TheWidestWholeNumbersDoNotOverflow)
{
    // The width of this range does not fit into int64_t, and the upper end as a double rounds up
    // to 2^63, one more than the type holds. Both have to be handled before converting back.
    YValueNumber<int64_t> value(int64_t{0}, INT64_MIN, INT64_MAX);
    EXPECT_TRUE(value.SetNormalized(1));
    EXPECT_EQ(value.Get(), INT64_MAX);
    EXPECT_FALSE(value.Step(1));
    EXPECT_TRUE(value.SetNormalized(-5));
    EXPECT_EQ(value.Get(), INT64_MIN);
    EXPECT_FALSE(value.StepAccelerated(-1, 60));
}

TEST(YValueNumber, ReadsItsOwnPatternWithAndWithoutTheUnit)
{
    YValueNumber<double> value(0.5, 0, 1000);
    EXPECT_EQ(value.GetText(), "0.5000");
    value.SetFormat("{0;.1} Hz");
    EXPECT_EQ(value.GetText(), "0.5 Hz");
    EXPECT_EQ(TextOf(value.FormatNormalized(0.25)), "250.0 Hz");

    for (const char* text : {"440", "440 Hz"}) {
        // Moves the value away from 440, so that the second text has to be read as well.
        value.Set(1);
        EXPECT_TRUE(value.SetFromText(text)) << text;
        EXPECT_EQ(value.Get(), 440) << text;
    }
    EXPECT_FALSE(value.SetFromText(""));
    EXPECT_EQ(value.Get(), 440);

    YValueNumber<int32_t> whole(7);
    EXPECT_FALSE(whole.SetFromText("seven"));
    EXPECT_EQ(whole.GetText(), "7");
}

TEST(YValueNumber, ComesBackFromXML)
{
    YXMLItem item;
    YValueNumber<double> real(0.1, 0, 1);
    YValueNumber<float> single(0.1f, 0, 1);
    YValueNumber<int64_t> whole(int64_t{-7'000'000'000}, -8'000'000'000, 0);
    real.SetName("real");
    single.SetName("single");
    whole.SetName("whole");
    // The format is for display only. The attribute below must be the bare "0.1", or the unit
    // would get into the settings.
    real.SetFormat("{0} apples");
    for (YValue* value :
        {static_cast<YValue*>(&real), static_cast<YValue*>(&single), static_cast<YValue*>(&whole)}) {
        value->Store(item);
        // Leaves the stored value, so that Load has to bring it back.
        value->SetNormalized(1);
        value->Load(item);
    }
    EXPECT_EQ(item.GetAttribute("real"), "0.1");
    // A float is written with six decimals, a double here with just the digits it needs. Both lead
    // back to the same number.
    EXPECT_EQ(item.GetAttribute("single"), "0.100000");
    EXPECT_EQ(real.Get(), 0.1);
    EXPECT_EQ(single.Get(), 0.1f);
    EXPECT_EQ(whole.Get(), -7'000'000'000);

    item.SetAttribute("real", "");
    real.Set(0.5);
    real.Load(item);
    EXPECT_EQ(real.Get(), 0.5) << "a text without a number changes nothing";
    item.RemoveAttribute("real");
    real.Load(item);
    EXPECT_EQ(real.Get(), 0.1) << "only a missing attribute restores the default";
}

TEST(YValueNumber, ReadsItsDefinition)
{
    struct {
        const char* defaultText;
        const char* valueText;
        // Value and default stand in for each other when one is missing. If both are given, the
        // value starts at 6 and a reset leads to 4.
        int32_t value, defaultValue;
    } cases[] = {{"4", nullptr, 4, 4}, {nullptr, "6", 6, 6}, {"4", "6", 6, 4}};
    for (const auto& c : cases) {
        YXMLItem item;
        item.SetAttribute("id", "count");
        item.SetAttribute("min", "2");
        item.SetAttribute("max", "8");
        item.SetAttribute("inc", "20");
        item.SetAttribute("format", "{0} pieces");
        if (c.defaultText) {
            item.SetAttribute("default", c.defaultText);
        }
        if (c.valueText) {
            item.SetAttribute("value", c.valueText);
        }
        YValueNumber<int32_t> value;
        value.LoadDefinition(item);
        EXPECT_EQ(value.GetName(), "count");
        EXPECT_EQ(value.Get(), c.value);
        EXPECT_EQ(value.GetText(), FormatText("{0} pieces", c.value));
        value.ResetToDefault();
        EXPECT_EQ(value.Get(), c.defaultValue);
    }
}

TEST(YValueNumber, LetsTheLargerIncrementFollowTheSmallerOne)
{
    YXMLItem item;
    // Only the smaller increment is given. If the larger one stayed below it, the accelerated step
    // would be cut to less than 20.
    item.SetAttribute("inc", "20");
    YValueNumber<int32_t> value;
    value.LoadDefinition(item);
    value.StepAccelerated(1, 0);
    EXPECT_EQ(value.Get(), 20);
}

TEST(YValueNumber, TakesTheNearestEndForWhatLiesOutside)
{
    double variable = 5;
    YValueNumber<double> real(&variable, 1, 10);
    real.SetName("gain");
    YXMLItem item;
    // Too large for a double. It has to count as far below the range and give the lower end 1, not
    // be dropped as unreadable.
    item.SetAttribute("gain", "-1e999");
    real.Load(item);
    EXPECT_EQ(variable, 1);

    // The last two are 2^32 + 5 and 2^64 + 5. Cut to 32 bits both would become 5, which lies in
    // the range and would pass unnoticed.
    for (const auto& [text, end] : {std::pair{"3000000000", 100}, {"-3000000000", 0}, {"4294967301", 100},
             {"18446744073709551621", 100}}) {
        YValueNumber<int32_t> whole(50, 0, 100);
        whole.ParseText(text);
        EXPECT_EQ(whole.Get(), end) << text;
    }
}

TEST(YValueNumber, NeverStepsByLessThanItsGrid)
{
    YValueStepDouble zoom(1.0, 0.8, 2);
    // A step below half of the grid would be rounded back to where it started, and the value could
    // never move.
    zoom.SetStep(0.1);
    zoom.Step(1);
    EXPECT_DOUBLE_EQ(zoom.Get(), 1.1);
    zoom.StepAccelerated(-1, 0);
    EXPECT_DOUBLE_EQ(zoom.Get(), 1.0);

    YValueNumber<int32_t> count(3, 0, 10);
    // Step and the accelerated step at level 0 both use the smaller increment: 3 + 1 + 1 = 5.
    count.SetIncrements(1, 10);
    count.Step(1);
    count.StepAccelerated(1, 0);
    EXPECT_EQ(count.Get(), 5);
}

// A pointer converts to bool without a cast, so a pointer to the wrong type would otherwise be
// taken for a value.
static_assert(!std::is_constructible_v<YValueStorage<bool>, int32_t*>, "it would be the value true");

TEST(YValueScalePower, IsFinerNearTheLowerEnd)
{
    YValueNumber<double> number(0.25, 0, 1);
    YValueScaleSqr square(number);
    // The position is the square root of the share, sqrt(0.25) = 0.5. A step adds a thousandth to
    // the position, and squaring gives the number.
    EXPECT_DOUBLE_EQ(square.GetNormalized(), 0.5);
    EXPECT_TRUE(square.Step(1));
    EXPECT_DOUBLE_EQ(number.Get(), 0.501 * 0.501);

    // Here the scale owns its number, while the one above works on a number that must outlive it.
    YValueScalePower<4> power(std::make_unique<YValueNumber<double>>(1.0, 0, 1));
    EXPECT_TRUE(power.SetNormalized(0.5));
    // 0.5^4 = 0.0625. ToString writes six decimals, the shown text four.
    EXPECT_EQ(power.ToString(), "0.062500");
    EXPECT_EQ(TextOf(power.FormatNormalized(0.5)), "0.0625");
}
