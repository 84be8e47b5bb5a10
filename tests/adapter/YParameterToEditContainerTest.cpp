/*
 * Checks the list of targets that a modulator moves: learning them from parameter changes, storing
 * and loading them, and keeping those after the first in step with their host parameters in
 * ranges. Learning runs from StartLearn through any number of OnLearnParameterChange calls to
 * FinishLearn, and only then are the targets read. ranges[0] belongs to the second target, and
 * ApplyRangeValues carries what the host changed there over to it.
 */
#include "io/xml/YStoreContext.h"
#include "tests/TextPrinting.h"
#include "tests/adapter/TestEffect.h"

#include <future>
#include <thread>
#include <vector>

namespace {

// A plug-in whose first modulator learns from a user.
struct Learning {
    // Plays the user: each value arrives as one change of the named parameter, in the given order.
    void Move(const char* parameter, std::initializer_list<double> values)
    {
        for (const double value : values) {
            targets.OnLearnParameterChange(plugin.FindParameterIndex(parameter), value);
        }
    }

    // Leaves out targets that are switched off, so an unused first target gives an empty list.
    std::vector<YString> GetNames() const
    {
        std::vector<YString> names;
        for (const YLFOParameter* target : targets.GetTargets()) {
            if (target->parameterEnabled) {
                names.push_back(target->parameterName);
            }
        }
        return names;
    }

    TestAdapter plugin;
    // Refers into plugin, which therefore has to be declared first.
    YLFO& targets = plugin.modulators[0];
};

} // namespace

TEST(YParameterToEditContainer, TakesWhatMovedThroughARange)
{
    Learning user;
    YLFO& targets = user.targets;
    YLFOParameter* const first = &targets.GetFirstTarget();
    targets.StartLearn(YLearn::ClearTargets);
    // The lowest and highest value count, not the last one: 0.2 and 0.7 become the ends of the
    // range, which is 0.5 wide.
    user.Move("Tone - Gain", {0.2, 0.7, 0.4});
    user.Move("Tone - Invert", {1});
    user.Move("Tone - Steps", {0.5, 0.25});
    targets.FinishLearn();

    EXPECT_EQ(user.GetNames(), (std::vector<YString>{"Tone - Gain", "Tone - Steps"}))
        << "one value is no range";
    EXPECT_EQ(&targets.GetFirstTarget(), first) << "host parameters point into it";
    EXPECT_EQ(first->value.GetFloat(), 0.2);
    EXPECT_EQ(first->maxValue.GetFloat(), 0.7);
    EXPECT_DOUBLE_EQ(first->range.GetFloat(), 0.5);
    EXPECT_EQ(first->rangeMode, YRangeMode::Interval);

    // Without clearing, what is learned now goes behind the targets that are there.
    targets.StartLearn(YLearn::KeepTargets);
    user.Move("Tone - Colour", {0, 1});
    targets.FinishLearn();
    EXPECT_EQ(user.GetNames(), (std::vector<YString>{"Tone - Gain", "Tone - Steps", "Tone - Colour"}));
}

TEST(YParameterToEditContainer, LeavesOneTargetOffWhenNothingMoved)
{
    Learning user;
    YLFO& targets = user.targets;
    // Neither mode may leave a target in use if no parameter moved between start and finish.
    for (const YLearn learn : {YLearn::KeepTargets, YLearn::ClearTargets}) {
        targets.StartLearn(learn);
        EXPECT_TRUE(targets.IsLearning());
        targets.FinishLearn();
        EXPECT_TRUE(targets.IsEmpty());
    }
}

TEST(YParameterToEditContainer, KeepsTheNameOfTheVeryFirstParameter)
{
    Learning user;
    YLFO& targets = user.targets;
    targets.StartLearn(YLearn::KeepTargets);
    // Index 0 is a parameter like the others and must not be taken for "none".
    targets.OnLearnParameterChange(0, 0.1);
    targets.OnLearnParameterChange(0, 0.2);
    targets.FinishLearn();
    EXPECT_EQ(user.GetNames(), std::vector<YString>{user.plugin.GetParameterID(0)});
}

TEST(YParameterToEditContainer, DropsTargetsWhoseParameterIsGone)
{
    Learning user;
    YLFO& targets = user.targets;
    targets.StartLearn(YLearn::ClearTargets);
    for (const char* parameter : {"Tone - Gain", "Tone - Steps", "Tone - Colour"}) {
        user.Move(parameter, {0, 1});
    }
    targets.FinishLearn();
    // Renames the first and the last of three, so that the one between has to move to the front.
    targets.GetTargets()[0]->parameterName = "Gone";
    targets.GetTargets()[2]->parameterName = "Gone too";
    targets.ResolveTargets();
    EXPECT_EQ(user.GetNames(), std::vector<YString>{"Tone - Steps"});
}

TEST(YParameterToEditContainer, StoresAndLoadsAllTargetsAndTheOldForm)
{
    Learning user;
    YLFO& targets = user.targets;
    targets.StartLearn(YLearn::ClearTargets);
    user.Move("Tone - Gain", {0.25, 0.75});
    user.Move("Tone - Steps", {0, 1});
    targets.FinishLearn();
    YXMLItem stored;
    targets.StoreTargets({YStoreMode::Store, stored});

    // Loading into another modulator shows that all comes from the stored item.
    YLFO& other = user.plugin.modulators[1];
    YLFOParameter* const first = &other.GetFirstTarget();
    other.StoreTargets({YStoreMode::Load, stored});
    ASSERT_EQ(other.GetTargets().GetCount(), 2);
    // The first target is filled anew in place, even when a whole list is loaded.
    EXPECT_EQ(&other.GetFirstTarget(), first);
    EXPECT_EQ(other.GetTargets()[1]->parameterName, "Tone - Steps");
    // Position 0.25 of a gain from 0 to 2 is 0.5.
    EXPECT_EQ(first->value.GetValueText(), "50.0%") << "as its parameter shows it";

    // The old form has one target, written as attributes of the item itself. Loading it replaces
    // both targets from before.
    YXMLItem old;
    old.SetAttribute("ParameterName", "Tone - Colour");
    old.SetAttribute("Value", "0.5");
    other.StoreTargets({YStoreMode::Load, old});
    ASSERT_EQ(other.GetTargets().GetCount(), 1);
    // 0.5 is the middle one of three colours.
    EXPECT_EQ(first->value.GetValueText(), "Green");
}

TEST(YParameterToEditContainer, ShowsItsTextsToSeveralThreadsAtOnce)
{
    static const std::thread::id firstThread = std::this_thread::get_id();

    TestAdapter plugin;
    YLFO& targets = plugin.modulators[0];
    targets.GetFirstTarget().AssignParameter(plugin, plugin.FindParameterIndex("Tone - Gain"));
    YParameterDescriptor& gain = plugin.GetTestEffect().descriptors[TestEffect::Gain];
    gain.userData = &targets;
    // Captures nothing: the thread is static and the modulator comes through userData. On the
    // first thread it asks another thread for the same text and waits for it; that thread gets
    // "Loud" at once. If formatting held a lock during the conversion, the two would wait for each
    // other forever.
    gain.converter = [](YParameterDescriptor& descriptor, const YString&) -> YString {
        if (std::this_thread::get_id() != firstThread) {
            return "Loud";
        }
        const auto askMeanwhile = [&] {
            return static_cast<YLFO*>(descriptor.userData)->FormatFirstTargetValue(0.5);
        };
        return std::async(std::launch::async, askMeanwhile).get();
    };
    EXPECT_EQ(targets.FormatFirstTargetValue(0.5), "Loud");
}

TEST(YParameterToEditContainer, LaterTargetsFollowTheirHostParameters)
{
    Learning user;
    YLFO& targets = user.targets;
    targets.StartLearn(YLearn::ClearTargets);
    user.Move("Tone - Gain", {0, 1});
    user.Move("Tone - Steps", {0, 0.5});
    targets.FinishLearn();
    YLFOParameter& second = *targets.GetTargets()[1];

    targets.ApplyRangeValues();
    EXPECT_EQ(second.maxValue.GetFloat(), 0.5) << "what was not automated stays";
    targets.ranges[0].maxValue.descriptor.SetFloat(0.75);
    targets.ApplyRangeValues();
    EXPECT_EQ(second.maxValue.GetFloat(), 0.75);
    // Now the range of the first target counts, 0 to 1, so a full signal leads to 1 and not to
    // 0.75.
    second.useFirstRange = true;
    EXPECT_EQ(targets.MapTarget(second, 1), 1);
}

// Random settings and automation move these parameters while the modulator is off, too.
TEST(YParameterToEditContainer, NewTargetsTakeNothingFromBeforeTheirTime)
{
    Learning user;
    YLFO& targets = user.targets;
    targets.StartLearn(YLearn::ClearTargets);
    user.Move("Tone - Gain", {0, 1});
    // Set while there is no second target yet. The one learned next has to keep its own 0.25 when
    // the values are applied.
    targets.ranges[0].value.descriptor.SetFloat(0.9);
    user.Move("Tone - Steps", {0.25, 0.5});
    targets.FinishLearn();
    targets.ApplyRangeValues();
    EXPECT_EQ(targets.GetTargets()[1]->value.GetFloat(), 0.25);

    YXMLItem stored;
    targets.StoreTargets({YStoreMode::Store, stored});
    // The same for loading: 0.1 was meant for the target that the load replaces.
    targets.ranges[0].value.descriptor.SetFloat(0.1);
    targets.StoreTargets({YStoreMode::Load, stored});
    targets.ApplyRangeValues();
    EXPECT_EQ(targets.GetTargets()[1]->value.GetFloat(), 0.25);
}

TEST(YParameterToEditContainer, StoresWhatTheHostJustSet)
{
    Learning user;
    YLFO& targets = user.targets;
    targets.StartLearn(YLearn::ClearTargets);
    user.Move("Tone - Gain", {0, 1});
    user.Move("Tone - Steps", {0.25, 0.5});
    targets.FinishLearn();
    // Not applied yet, so storing has to pick it up from the host parameter by itself.
    targets.ranges[0].value.descriptor.SetFloat(0.9);
    YXMLItem stored;
    targets.StoreTargets({YStoreMode::Store, stored});

    YLFO& other = user.plugin.modulators[1];
    other.StoreTargets({YStoreMode::Load, stored});
    EXPECT_EQ(other.GetTargets()[1]->value.GetFloat(), 0.9);
    EXPECT_EQ(other.ranges[0].value.descriptor.GetFloat(), 0.9) << "as the host left it";
    // 0.5 is the default. Going back to it has to count as a change from the loaded 0.9.
    other.ranges[0].value.descriptor.SetFloat(0.5);
    other.ApplyRangeValues();
    EXPECT_EQ(other.GetTargets()[1]->value.GetFloat(), 0.5) << "also back to the default";

    // Brings the 0.9 back first, so that loading a set without targets has something to reset.
    other.StoreTargets({YStoreMode::Load, stored});
    YXMLItem without;
    other.StoreInSet({YStoreMode::Load, without});
    EXPECT_EQ(other.ranges[0].value.descriptor.GetFloat(), 0.5) << "nothing is left of it";
}
