/*
 * Runs two instances of the plugin on one desktop and checks that closing, loading or destroying
 * one leaves the other working. The parameterized test begins some work in the first instance,
 * lets two threads act as hosts for both, and closes the first one in the middle of it. The
 * remaining tests open dialogs or a long measurement in nested order and check which of them end
 * with their instance and when their answers count.
 */
#include "tests/editor/EditorTest.h"

#include "gui/dialogs/YEditTextDialog.h"
#include "gui/lists/YListBox.h"
#include "gui/widgets/YButton.h"

namespace {

// What the first instance is busy with at the moment it is closed.
enum class Work { Selector, Menu, ValueEntry, ShapeDrag, AutoGain };

// Instances share the GUI thread, and the locks of modulators and multiparameters.
class TwoInstances : public EditorTest, public testing::WithParamInterface<Work> {
protected:
    // Works for modulators and multiparameters alike, as both are containers of targets. The names
    // must not be empty, and each one goes in behind the one before.
    template <typename Target>
    static void SetTargets(
        YParameterToEditContainer<Target>& container, const std::vector<const char*>& names)
    {
        container.KeepFirstTarget();
        container.AssignTarget(0, container.owner->FindParameterIndex(names[0]));
        container.GetFirstTarget().parameterEnabled = container.GetFirstTarget().shapeEnabled = true;
        for (int32_t index = 1; index < std::ssize(names); ++index) {
            container.AddTarget(index - 1, container.owner->FindParameterIndex(names[index]));
        }
    }

    // Sets up the first instance itself in order to save it, so that instance keeps the targets of
    // the last call.
    YXMLItem MakeState(const std::vector<const char*>& targets)
    {
        SetTargets(plugin.modulators[0], targets);
        plugin.modulators[0].SwitchByBox(true);
        SetTargets(plugin.multiParameters[0], {"Output gain", "Band limit 4"});
        plugin.multiParameters[0].mode = YMultiParameterMode::Banks;
        return host.SaveState();
    }

    YControl& OpenWindow(YHostedProduct& product, const char* buttonName)
    {
        YButton& button = desktop.Find<YButton>(buttonName, &product.GetWindow());
        desktop.Run([&] { button.Click(); }); // another window may cover it
        return desktop.GetTopWindow();
    }

    // Leaves the chosen work unfinished: a selector, menu, entry or measurement stays on top of
    // the window, which the last line checks.
    void BeginWork()
    {
        YControl& window = OpenWindow(host, GetParam() == Work::AutoGain ? "multiparam0" : "lfo0");
        switch (GetParam()) {
        case Work::Selector: desktop.Click(desktop.Find("Parameter", &window)); break;
        case Work::Menu: desktop.Click(desktop.Find("RangeMode", &window)); break;
        case Work::ValueEntry: desktop.Click(desktop.Find("Depth", &window), YKey::Shift); break;
        case Work::ShapeDrag: {
            const YControl& graph = desktop.Find("Graph", &desktop.Find("LFOParameters", &window));
            const YTarget point(graph, YPoint{graph.size.x / 2, graph.size.y / 5});
            desktop.DoubleClick(point);
            // The double click makes a point and this press takes hold of it. No new window
            // appears, so the case returns before the check, and the test has to release the
            // button.
            desktop.Press(point);
            return;
        }
        case Work::AutoGain: desktop.AcceptPumping(true); desktop.Click(desktop.Find("Auto-gain", &window));
        }
        EXPECT_NE(&desktop.GetTopWindow(), &window);
    }

    // Runs on a thread of its own. In six steps the values go from 0 to 5/6 while the slots 0 and
    // 1 alternate. The state is loaded last, so the outcome doesn't depend on how the threads
    // interleave.
    static void ActAsHost(YHostedProduct& product, const YXMLItem& lastState)
    {
        constexpr int32_t kSteps = 6;
        YCorvelleAudioEffectPlugin& hosted = product.plugin;
        for (int32_t step = 0; step < kSteps; ++step) {
            RunGuarded("Play", [&] { product.Play(2); }); // the GUI thread may make it drop a block
            for (const char* name : {"LFO 1 - Parameter 2 Value", "MultiParameter 1"}) {
                hosted.SetParameter(
                    hosted.FindParameterIndex(name), 1.0 * step / kSteps, YParameterChange::Notify);
            }
            hosted.SelectSlot(step % 2);
        }
        product.LoadState(lastState);
    }

    YHostedProduct other{desktop, {1000, 40}};
};

TEST_P(TwoInstances, OneClosesAmidItsWorkWhileBothAreAutomatedAndLoaded)
{
    const YXMLItem last = MakeState({"Band limit 1"});
    // The second call leaves three targets in both instances, while the state in last has one. A
    // single row at the end thus shows that the load arrived.
    other.LoadState(MakeState({"Input gain", "Band limit 2", "Band limit 3"}));
    host.Open();
    other.Open();
    YControl& otherWindow = OpenWindow(other, "lfo0");
    auto& list = desktop.Find<YStringListBox>("List", &otherWindow);
    BeginWork();

    {
        // The threads are joined at the end of the block, so the first instance closes while they
        // may still be at work and everything after the block runs without them.
        const std::jthread one([&] { ActAsHost(host, last); }), two([&] { ActAsHost(other, last); });
        for (int32_t move = 0; move < 8; ++move) {
            desktop.MoveBy({1, 1});
        }
        host.Close();
    }
    if (GetParam() == Work::ShapeDrag) {
        desktop.Release();
    }
    desktop.AcceptPumping(false);

    // The list belongs to the second instance, whose window must have outlived the first one and
    // still follow its own plugin.
    EXPECT_TRUE(
        WaitUntil([&] { return list.GetItemCount() == 1 && list.GetItem(0)->text == "Band limit 1"; }));
    EXPECT_EQ(desktop.GetShownWindows().size(), 2u) << "the other's editor and its modulator";
    EXPECT_FALSE(plugin.settings.measuresGain);

    desktop.Click(desktop.Find("Invert", &otherWindow));
    EXPECT_TRUE(other.plugin.modulators[0].GetFirstTarget().invert);
    EXPECT_FALSE(plugin.modulators[0].GetFirstTarget().invert);
}

class DialogsOfTwoInstances : public EditorTest {
protected:
    // Returns while the dialog is still open. The answer is given later, and is empty if the
    // dialog ends without one.
    YAnswer<std::optional<YString>> AskForName(YHostedProduct& product)
    {
        return desktop.Begin([&] { return RunEditTextDialog(YString("Name"), "", &product.GetWindow()); });
    }

    // Optional, so that a test can destroy the whole instance with reset and not just close its
    // editor.
    std::optional<YHostedProduct> other{std::in_place, desktop, YPoint{1000, 40}};
};

TEST_F(DialogsOfTwoInstances, OnlyThoseOfTheInstanceThatGoesEnd)
{
    host.Open();
    other->Open();
    const auto name = AskForName(host);
    desktop.Type("Lead");
    // Closing and reopening the second instance must leave the dialog of the first, with its typed
    // text, alone.
    other->Close();
    other->Open();
    const auto lost = AskForName(*other);
    other.reset();
    EXPECT_EQ(lost.Get(), std::nullopt);
    ASSERT_FALSE(name.IsGiven());
    desktop.PressKey(YKeyCode::Enter);
    EXPECT_EQ(name.Get(), "Lead");
}

TEST_F(DialogsOfTwoInstances, AnAnswerHidesItsDialogAtOnceAndCountsAfterTheLaterOnes)
{
    host.Open();
    other->Open();
    const auto first = AskForName(host);
    YControl& firstDialog = desktop.GetTopWindow();
    const auto second = AskForName(*other);
    YControl& secondDialog = desktop.GetTopWindow();
    // The second dialog was opened later and runs inside the loop of the first. The first one is
    // hidden at once, but its caller gets the answer only after the second has ended.
    desktop.Run([&] { firstDialog.EndModalOk(); });
    EXPECT_FALSE(firstDialog.visible);
    EXPECT_FALSE(first.IsGiven());
    EXPECT_FALSE(second.IsGiven());

    desktop.Run([&] { secondDialog.EndModalOk(); });
    EXPECT_TRUE(second.Get());
    EXPECT_TRUE(first.Get());

    const auto outer = AskForName(host);
    const auto inner = AskForName(*other);
    // The inner dialog belongs to the other instance, yet it has to end too, before the outer one
    // can return. The editor of the other instance stays open.
    host.Close();
    EXPECT_EQ(inner.Get(), std::nullopt) << "its loop runs inside";
    EXPECT_EQ(outer.Get(), std::nullopt);
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u);
}

TEST_F(DialogsOfTwoInstances, LongWorkGoesOnWhenTheOtherOneGoes)
{
    host.Open();
    other->Open();
    plugin.multiParameters[0].mode = YMultiParameterMode::Banks;
    desktop.Run([&] { desktop.Find<YButton>("multiparam0", &host.GetWindow()).Click(); });
    desktop.AcceptPumping(true);
    desktop.Click("Auto-gain");
    const size_t windowCount = desktop.GetShownWindows().size();
    other.reset();
    // Just the editor of the destroyed instance is gone, and the measurement of the first keeps
    // its windows.
    EXPECT_EQ(desktop.GetShownWindows().size(), windowCount - 1);
    host.Close();
    desktop.AcceptPumping(false);
    // Closing the first instance also ends its measurement and takes the remaining windows with
    // it.
    EXPECT_TRUE(desktop.GetShownWindows().empty());
}

// Runs the test once for each of the five kinds of work.
INSTANTIATE_TEST_SUITE_P(, TwoInstances,
    testing::Values(Work::Selector, Work::Menu, Work::ValueEntry, Work::ShapeDrag, Work::AutoGain));

} // namespace
