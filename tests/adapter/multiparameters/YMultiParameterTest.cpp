/*
 * Moves a multiparameter knob and checks what its targets, its texts and the host get to see. A
 * test builds a TestMultiParameter, attaches targets, sets modes straight in the knob's fields,
 * then calls TurnKnob and reads the outcome with Get. In normal and bank mode the targets have
 * moved by the time TurnKnob returns. In switch and trigger mode they move while blocks are
 * processed, so those tests must process some samples before they look. Parameter values lie on a
 * scale from 0 to 1; kGain starts at 0.5 and kOther at 0.
 */
#include "tests/adapter/TestHost.h"
#include "tests/adapter/multiparameters/TestMultiParameter.h"

using Mode = YMultiParameterMode;
using Notify = YMultiParameter::Notify;

// ---- Mapping

TEST(YMultiParameter, DrivesEachTargetInItsOwnWay)
{
    TestMultiParameter test;
    test.TurnKnob(1);
    EXPECT_EQ(test.Get(kGain), 0.5) << "a new one drives nothing";

    // The interval maps the knob linearly: 0.25 gives 0.2 + 0.25 * (0.6 - 0.2) = 0.3. The follower
    // borrows this range but inverts the knob first, so it gets 0.2 + 0.75 * 0.4 = 0.5.
    YMultiParameterParameter& gain = test.AddTarget(kGain, YRangeMode::Interval, 0.2, 0.6);
    YMultiParameterParameter& follower = test.AddTarget(kOther, YRangeMode::UpOnly);
    follower.useFirstRange = true;
    follower.invert = true;
    test.AddTarget(kThird).parameterEnabled = false;

    test.TurnKnob(0.25);
    EXPECT_DOUBLE_EQ(test.Get(kGain), 0.3);
    EXPECT_DOUBLE_EQ(test.Get(kOther), 0.5) << "by the range of the first, the other way round";
    EXPECT_EQ(test.Get(kThird), 0);

    // The shape bends the knob's position before the range is applied. With its end lowered to
    // 0.5, a knob at 1 counts as 0.5 and gives 0.2 + 0.5 * 0.4 = 0.4. The computer has to be
    // rebuilt after a point changes.
    gain.shape.points[1]->y = 0.5;
    gain.shapeComputer.Build(gain.shape);
    gain.shapeEnabled = true;
    test.TurnKnob(1);
    EXPECT_DOUBLE_EQ(test.Get(kGain), 0.4);
}

TEST(YMultiParameter, LeavesTargetsAloneWhenTheHostGivesBackItsRoundedValue)
{
    // Six digits move these values by less than half a millionth; 0.9999994, for one, comes back
    // as 0.999999. Such an echo must not count as a turn of the knob, or it would overwrite what
    // the target was set to in the meantime.
    for (const double value : {0.123456789, 0.9999994, 1 / 3.0, 0.000123456789}) {
        for (const char* format : {"%.6f", "%g"}) {
            TestMultiParameter test;
            test.AddTarget(kOther);
            test.TurnKnob(value);
            // The target is moved away from the knob's value, so that a renewed drive would show.
            test.plugin.SetParameter(test.Find(kOther), 0.7, YParameterChange::Notify);
            char text[32];
            std::snprintf(text, sizeof text, format, value);
            test.plugin.SetParameterIfChanged(
                test.Find(kKnob), std::strtof(text, nullptr), YParameterChange::Notify);
            EXPECT_EQ(test.Get(kOther), 0.7) << text;
        }
    }
}

TEST(YMultiParameter, LeadsTargetsThroughBanks)
{
    TestMultiParameter test;
    test.AddBankTarget(kGain, {0, 1, 0, 1});
    test.AddBankTarget(kOther, {0, 1, 0.25, 0.75}).interpolate = false;

    // Four banks lie at the knob positions 0, 1/3, 2/3 and 1, so knob * 3 is the place among them.
    // For 0.8 that is 2.4: interpolation gives 0.4 of the way from 0 to 1, while the nearest bank
    // is the third with 0.25. A tie goes to the upper bank: 1/6 is place 0.5 and takes the second.
    static constexpr struct {
        double knob, interpolated, nearest;
    } cases[] = {{0, 0, 0}, {1 / 6.0, 0.5, 1}, {0.5, 0.5, 0.25}, {0.8, 0.4, 0.25}, {1, 1, 0.75}};
    for (const auto& each : cases) {
        test.TurnKnob(each.knob);
        EXPECT_NEAR(test.Get(kGain), each.interpolated, 1e-12) << each.knob;
        EXPECT_EQ(test.Get(kOther), each.nearest) << each.knob;
    }

    // Written straight into the field, the value skips whatever limits TurnKnob may set, so
    // ApplyValue itself has to stop at the last bank.
    test.knob.value.asFloat.value = 7; // such a value would lie far behind the banks
    test.knob.ApplyValue(Notify::Nobody);
    EXPECT_EQ(test.Get(kGain), 1);
}

TEST(YMultiParameter, BearsTargetsThatLeadBack)
{
    // The first knob drives the second, and the second drives the first again. Both the drive and
    // the text lookup, which asks the first target for its wording, would run in circles if
    // nothing broke the loop.
    TestMultiParameter test;
    test.AddTarget("MultiParameter 2");
    test.AddTarget(kGain);
    YMultiParameter& other = test.plugin.multiParameters[1];
    other.GetFirstTarget().AssignParameter(test.plugin, test.Find(kKnob));
    other.GetFirstTarget().parameterEnabled = true;
    other.GetFirstTarget().rangeMode = YRangeMode::FullRange;
    test.knob.valueMode = other.valueMode = YMultiParameterValueMode::ByFirstParameter;

    test.TurnKnob(0.75);
    EXPECT_EQ(test.Get("MultiParameter 2"), 0.75);
    EXPECT_EQ(test.Get(kGain), 0.75);
    EXPECT_EQ(test.knob.GetValueText(0.25), "25.0%");
    test.knob.SetValueFromText("50%");
    EXPECT_NEAR(test.Get(kGain), 0.5, 1e-9);
}

// ---- Glides

TEST(YMultiParameter, GlidesBetweenTheEndsOfASwitch)
{
    TestMultiParameter test;
    test.AddTarget(kOther);
    test.knob.mode = Mode::Switch;
    test.knob.switchTime.asFloat.value = 0.1;
    // Turns seconds into samples at 44100 per second and runs them through the whole plugin, so
    // the glide advances as it does in real processing.
    const auto process = [&](double seconds) {
        test.plugin.ProcessSteady(0, static_cast<int32_t>(seconds * 44100));
        return test.Get(kOther);
    };

    // In switch mode the knob's position just picks an end: 0.7 means on and 0.2 means off. A full
    // way takes 0.1 seconds, so 0.06 seconds bring the target to 0.6.
    test.TurnKnob(0.7);
    EXPECT_EQ(test.Get(kOther), 0) << "starts with the next block";
    EXPECT_NEAR(process(0.06), 0.6, 1e-3);
    EXPECT_TRUE(test.knob.IsSwitchedOn());
    EXPECT_EQ(test.Get(kKnob), 1) << "shows where it goes";

    // Turning round must not jump to an end first: 0.02 seconds take 0.2 off the 0.6 reached so
    // far. The 0.05 seconds after that are more than the remaining 0.4 needs, and the glide stops
    // at 0 without passing it.
    test.TurnKnob(0.2);
    EXPECT_NEAR(process(0.02), 0.4, 1e-3) << "back from where it is";
    EXPECT_EQ(process(0.05), 0);
    EXPECT_FALSE(test.knob.IsMoving());

    test.knob.OnSwitchClicked();
    EXPECT_EQ(process(0.11), 1);
    EXPECT_FALSE(test.knob.IsMoving());
    EXPECT_TRUE(test.knob.IsSwitchedOn());
    // The calls above ask for thousands of samples at once, yet the effect has seen no block
    // longer than 32. A target would otherwise move in audible jumps.
    EXPECT_EQ(test.plugin.GetTestEffect().largestBlock, 32) << "fine steps";
}

// Loading ends a glide that was saved on its way. Otherwise it moves no target.
TEST(YMultiParameter, RestsAfterLoading)
{
    static constexpr struct {
        Mode mode;
        double seconds; // of a glide that takes one
        double target, loadedTarget;
    } cases[] = {{Mode::Switch, 0.4, 0.4, 1}, {Mode::Switch, 1.1, 0.3, 0.3}, {Mode::Trigger, 0.4, 0.4, 0}};
    // The first case is saved at 0.4 of its way and loads at the end it was heading for. In the
    // second the glide is over and the target was set to 0.3 by hand, which must survive loading.
    // A trigger ends where it began, so the third loads at 0 and is not switched on.
    for (const auto& each : cases) {
        TestMultiParameter saved, loaded;
        saved.AddTarget(kOther);
        saved.knob.mode = each.mode;
        saved.TurnKnob(1);
        saved.plugin.ProcessSteady(0, static_cast<int32_t>(each.seconds * 44100));
        // Set after processing, so the saved state holds exactly the value in the table and no
        // rounding of the glide.
        saved.plugin.SetParameter(saved.Find(kOther), each.target, YParameterChange::Notify);

        YXMLItem state("state");
        saved.plugin.Store({YStoreMode::Store, state});
        loaded.plugin.Store({YStoreMode::Load, state});
        EXPECT_EQ(loaded.Get(kOther), each.loadedTarget);
        EXPECT_EQ(loaded.knob.IsSwitchedOn(), each.mode == Mode::Switch);
        // Running some samples shows whether loading left a glide pending.
        loaded.plugin.ProcessSteady(0, 1000);
        EXPECT_EQ(loaded.Get(kOther), each.loadedTarget) << "no new glide";
    }
}

TEST(YMultiParameter, GlidesUpAndBackOncePerTrigger)
{
    TestMultiParameter test;
    test.AddTarget(kOther);
    test.knob.mode = Mode::Trigger;
    // At 1000 samples per second a way of one second is 1000 samples long, so a block of 600 is a
    // step of 0.6.
    test.knob.SetSampleRate(1000);
    // Calls the knob directly, which keeps each block in one piece. That matters here, since a way
    // ends together with the block that reaches its end. FollowKnob comes first so that the block
    // already moves towards the knob's new position.
    const auto process = [&](int32_t count) {
        test.knob.FollowKnob();
        test.knob.ProcessBlock(count);
        return test.Get(kOther);
    };

    test.TurnKnob(1);
    EXPECT_DOUBLE_EQ(process(600), 0.6);
    // The knob springs back to 0 at once, ready for another trigger while the target is still
    // rising.
    EXPECT_EQ(test.Get(kKnob), 0);
    // Just 400 of the 600 samples are needed to reach the top. The other 200 are dropped, not
    // spent on the way down, which is why the next 300 end at 0.7 and not at 0.5.
    EXPECT_EQ(process(600), 1);
    EXPECT_DOUBLE_EQ(process(300), 0.7);
    test.TurnKnob(1);
    EXPECT_DOUBLE_EQ(process(100), 0.8) << "rises again from where it is";
    EXPECT_EQ(process(300), 1);
    EXPECT_EQ(process(1001), 0);
    EXPECT_EQ(process(300), 0) << "rests";

    // With no time to glide, a way still takes one block that isn't empty: the first goes up, the
    // second comes down.
    test.knob.switchTime.asFloat.value = 0;
    test.TurnKnob(1);
    EXPECT_EQ(process(0), 0) << "no time has passed";
    EXPECT_EQ(process(1), 1);
    EXPECT_EQ(process(1), 0);
}

TEST(YMultiParameter, LearnsInsteadOfDriving)
{
    TestMultiParameter test;
    test.AddTarget(kOther);
    test.knob.mode = Mode::Switch;
    // Learning begins while a switch glide has just been started. Neither that glide nor a later
    // turn of the knob may move the target as long as learning lasts.
    test.knob.StartSwitch();
    test.knob.StartLearn(YLearn::ClearTargets);
    EXPECT_EQ(test.plugin.GetMultiParameterCaption(0), "REC");

    test.plugin.ProcessSteady(0, 100);
    test.knob.mode = Mode::Normal;
    test.TurnKnob(1);
    EXPECT_EQ(test.Get(kOther), 0);

    // Reported changes of kGain make it the new target, and the knob at 1 then leads to the 0.5
    // reported last. kOther was cleared from the targets and stays where it is.
    for (const double value : {0.25, 0.5}) {
        test.plugin.OnParameterChange(test.Find(kGain), value);
    }
    test.knob.FinishLearn();
    EXPECT_EQ(test.plugin.GetMultiParameterCaption(0), "Multiparameter 1");
    test.TurnKnob(1);
    EXPECT_EQ(test.Get(kGain), 0.5);
    EXPECT_EQ(test.Get(kOther), 0);
}

// ---- Texts

TEST(YMultiParameter, ReadsItsTextsBack)
{
    using ValueMode = YMultiParameterValueMode;
    // In bank mode the percent setting shows a bank number counted from one: 0.75 over three banks
    // is 1 + 0.75 * 2 = 2.50. By the first parameter, the wording is that of kGain, which calls
    // 0.5 "100.0%". So 0.5 between 0.6 and 0.2 is 0.4, or "80.0%", and 0.25 between the banks 0.2
    // and 0.8 is 0.5, or "100.0%".
    static constexpr struct {
        Mode mode;
        ValueMode valueMode;
        double knob;
        const char* text;
    } cases[] = {
        {Mode::Normal, ValueMode::Percents, 0.25, "25.0%"},
        {Mode::Banks, ValueMode::Percents, 0.75, "2.50"},
        {Mode::Normal, ValueMode::ByFirstParameter, 0.5, "80.0%"},
        {Mode::Banks, ValueMode::ByFirstParameter, 0.25, "100.0%"},
    };
    for (const auto& each : cases) {
        TestMultiParameter test;
        test.AddBankTarget(kGain, {0.2f, 0.8f, 0.4f}).value.asFloat.value = 0.6;
        test.knob.GetFirstTarget().maxValue.asFloat.value = 0.2; // falls as the knob rises
        test.knob.mode = each.mode;
        test.knob.valueMode = each.valueMode;
        const int32_t parameter = test.Find(kKnob);

        EXPECT_EQ(test.plugin.GetParameterValueNameFrom01(parameter, each.knob), each.text);
        // The last text fits two positions, since the banks pass 0.5 again on their way from 0.8
        // down to 0.4, at a knob of 0.875. Reading has to give the lower one.
        EXPECT_NEAR(test.plugin.ParseParameterValueName(parameter, each.text), each.knob, 1e-6) << each.text;
        EXPECT_EQ(test.Get(kGain), 0.5) << "who asks what a text means changes nothing";

        test.knob.SetValueFromText(each.text);
        EXPECT_NEAR(test.Get(kKnob), each.knob, 1e-6) << each.text;
        EXPECT_EQ(test.knob.GetCurrentValueText(), each.text);
    }
}

TEST(YMultiParameter, ReadsTheRoundedTextsAtItsEnds)
{
    TestMultiParameter test;
    // Rounding can push a text out of reach: the top, 0.81234, shows as "162.5%", which means
    // 0.8125 and lies above the range. Reading it must still give a position that shows the same
    // text.
    test.AddTarget(kGain, YRangeMode::Interval, 0.12348, 0.81234);
    test.knob.valueMode = YMultiParameterValueMode::ByFirstParameter;
    const int32_t parameter = test.Find(kKnob);
    for (const double knob : {0.0, 1.0}) {
        const YString shown = test.plugin.GetParameterValueNameFrom01(parameter, knob);
        const double read = test.plugin.ParseParameterValueName(parameter, shown);
        EXPECT_EQ(test.plugin.GetParameterValueNameFrom01(parameter, read), shown);
    }
}

TEST(YMultiParameter, PassesOverTextsThatItCannotReach)
{
    TestMultiParameter test;
    YMultiParameterParameter& gain = test.AddTarget(kGain);
    test.knob.valueMode = YMultiParameterValueMode::ByFirstParameter;
    // A staircase has values that no knob position yields. A text that falls between two steps is
    // ignored, and neither the knob nor its target moves.
    gain.shape.points[0]->type = YEnvelopePointType::Stairs;
    gain.shape.points[0]->c = 0.1;
    gain.shapeComputer.Build(gain.shape);
    gain.shapeEnabled = true;

    const double before = test.Get(kKnob);
    test.knob.SetValueFromText("33.3%");
    EXPECT_EQ(test.Get(kKnob), before) << "the curve steps over it";
    EXPECT_EQ(test.Get(kGain), 0.5);
}

// ---- Host

TEST(YMultiParameter, TellsTheHostWhatTheUserDid)
{
    TestMultiParameter test;
    test.AddTarget(kGain);
    TestHost host(test.plugin);
    // TurnKnob plays the host's part here, so reporting the value back would be an echo.
    test.TurnKnob(0.25);
    EXPECT_TRUE(host.values.empty()) << "it knows that itself";

    test.knob.value.asFloat.value = 0.75;
    test.knob.OnKnobTurned();
    EXPECT_EQ(test.Get(kGain), 0.75);
    // Just the knob is reported, though kGain has moved with it.
    EXPECT_EQ(host.values, (std::map<int32_t, double>{{test.Find(kKnob), 0.75}}));

    test.knob.mode = Mode::Switch;
    test.knob.OnSwitchClicked();
    EXPECT_EQ(host.values, (std::map<int32_t, double>{{test.Find(kKnob), 1}}));
    // A host may call back into the plugin while it is being told, which could block if a lock
    // were held.
    EXPECT_FALSE(host.wasCalledUnderLock);
}

TEST(YMultiParameter, MakesItsHostParametersInOrder)
{
    // The order decides the index of a host parameter, so one put in between would shift all that
    // follow. The first target's entries carry no number of their own, and the switch time comes
    // between them and the second target.
    static const char* const kNames[] = {"MultiParameter 2", "MultiParameter 2 - Value",
        "MultiParameter 2 - MaxValue", "MultiParameter 2 - Range", "MultiParameter 2 - Switch time",
        "MultiParameter 2 - Parameter 2 Value", "MultiParameter 2 - Parameter 2 MaxValue",
        "MultiParameter 2 - Parameter 2 Range", "MultiParameter 2 - Parameter 3 Value",
        "MultiParameter 2 - Parameter 3 MaxValue", "MultiParameter 2 - Parameter 3 Range",
        "MultiParameter 2 - Parameter 4 Value", "MultiParameter 2 - Parameter 4 MaxValue",
        "MultiParameter 2 - Parameter 4 Range", "MultiParameter 3"};

    TestAdapter plugin(TestAdapter::Order::OfCreation);
    int32_t index = plugin.FindParameterIndex("MultiParameter 2");
    for (const char* const name : kNames) {
        // The multiparameter itself, the three entries of its first target and the switch time are
        // the five that stay out of randomizing. The name comparison below is one of pointers,
        // which works because name is copied from this very table.
        const bool isOfFirstTarget = index - plugin.FindParameterIndex("MultiParameter 2") < 5;
        EXPECT_EQ(plugin.GetParameterID(index), name);
        EXPECT_EQ(plugin.IsParameterRandomizable(index), !isOfFirstTarget && name != kNames[14]) << name;
        ++index;
    }
}

TEST(YMultiParameter, TakesOverRangesThatTheHostAutomates)
{
    TestMultiParameter test;
    test.AddTarget(kGain);
    test.AddTarget(kOther);
    // Automated range ends are used from the next turn on. The knob at 0 leads each target to its
    // own lower end, 0.25 and 0.125.
    test.plugin.SetParameter(
        test.Find("MultiParameter 1 - Parameter 2 Value"), 0.25, YParameterChange::Notify);
    test.plugin.SetParameter(test.Find("MultiParameter 1 - Value"), 0.125, YParameterChange::Notify);
    test.TurnKnob(0);
    EXPECT_EQ(test.Get(kOther), 0.25);
    EXPECT_EQ(test.Get(kGain), 0.125);
}
