/*
 * Connects an ADSR editor and an envelope graph to the special parameters of an adapter and checks
 * both directions. An edit in a control must arrive as automation, and a change from the host must
 * appear in the control without being sent back. The tests clear the recorded automation before
 * the host's change, so whatever is found afterwards would be an echo.
 */
#include "editor/panels/SpecialEditors.h"

#include "adapter/SpecialParameters.h"
#include "gui/generators/YADSREditor.h"
#include "gui/generators/YEnvelopeEditor.h"
#include "gui/widgets/YControlValue.h"
#include "tests/adapter/TestEffect.h"
#include "tests/gui/YDesktopDriver.h"

#include <chrono>
#include <gtest/gtest.h>
#include <map>
#include <thread>

namespace {

struct ShapedEffect : TestEffect {
    ShapedEffect()
    {
        // Three points at half height; the middle one, at 0.5 and 0.5, is the one dragged and
        // moved below.
        envelope.points.Add(std::make_unique<YEnvelopePoint>(0, 0.5));
        envelope.points.Add(std::make_unique<YEnvelopePoint>(0.5, 0.5));
        envelope.points.Add(std::make_unique<YEnvelopePoint>(1, 0.5));
        curve.kind = YSpecialParameter::Kind::EnvelopeGraph;
        curve.name = "Curve";
        curve.envelope = &envelope;
        // The list gets the address of a member, so the curve and its envelope have to live as
        // long as the effect.
        info.extraSpecialParameters.Add(&curve);
    }

    YEnvelope envelope;
    YSpecialParameter curve;
};

struct Adapter : TestAdapter {
    Adapter()
        : TestAdapter(Order::ByKey, EnterPlugin<ShapedEffect>)
    {
    }
    void OnParameterChange(int32_t index, double value) override { automation[index].push_back(value); }

    std::map<int32_t, std::vector<double>> automation;
};

struct SpecialEditors : testing::Test {
    ~SpecialEditors() noexcept override { }

    // The host's changes reach windows from a thread of their own.
    bool Await(const std::function<bool()>& isDone)
    {
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        // Settling inside the loop lets the desktop take in changes that arrived meanwhile. After
        // 30 seconds the result is false, so a lost change fails the test and does not hang it.
        while (!isDone() && std::chrono::steady_clock::now() < limit) {
            std::this_thread::yield();
            desktop.Settle();
        }
        return isDone();
    }

    ScratchFolder scratch;
    Adapter adapter;
    ShapedEffect& effect = static_cast<ShapedEffect&>(adapter.GetTestEffect());
    // Declared last and so destroyed first, while the effect that its controls refer to still
    // exists.
    YDesktopDriver desktop;
};

} // namespace

TEST_F(SpecialEditors, AnADSREditorAndTheHostFollowEachOther)
{
    ParameterSpecialBase* const parameters = FindSpecialParameters(adapter, effect.adsr);
    ASSERT_TRUE(parameters);
    desktop.Show([&](YWindow& window) {
        auto& editor = window.Add<YADSREditor>("ADSR", effect.adsr, YEditorMode::Sliders);
        window.SetClientControl(&editor);
        ConnectEditor(*parameters, editor);
        // Connecting twice is deliberate: one turn of the wheel must still yield exactly one
        // value.
        ConnectEditor(*parameters, editor);
    });
    EXPECT_TRUE(adapter.automation.empty());

    const int32_t sustain = parameters->firstIndex + 5;
    desktop.TurnWheel("Sustain", -1);
    EXPECT_EQ(adapter.automation[sustain], std::vector<double>{effect.adsr.sustain});

    adapter.automation.clear();
    adapter.SetParameter(parameters->firstIndex + 1, 0.5, YParameterChange::Notify);
    auto& attack = desktop.Find<YControlValue>("Attack");
    EXPECT_TRUE(
        Await([&] { return desktop.Run([&] { return attack.GetContent()->GetText() == "625 ms"; }); }));
    EXPECT_TRUE(adapter.automation.empty()) << "no echo";
}

TEST_F(SpecialEditors, AnEnvelopeGraphAndTheHostFollowEachOther)
{
    ParameterSpecialBase* const parameters = FindSpecialParameters(adapter, effect.envelope);
    ASSERT_TRUE(parameters);
    EXPECT_EQ(parameters->count, 20);
    desktop.Show([&](YWindow& window) {
        auto& editor = window.Add<YEnvelopeEditorControl>("Curve", &effect.envelope, effect.lock);
        editor.minClientSize = {300, 200};
        window.SetClientControl(&editor);
        ConnectEditor(*parameters, editor.graph, editor);
    });
    const auto& editor = desktop.Find<YEnvelopeEditorControl>("Curve");
    // The pixel of the middle point comes from the graph's own mappings, so the test does not
    // depend on borders or on the final size.
    const YPoint middle{static_cast<int32_t>(editor.graph.xMapping.ToPixel(0.5)),
        static_cast<int32_t>(editor.graph.yMapping.ToPixel(0.5))};
    const YTarget point("Graph", middle);

    const int32_t secondY = parameters->firstIndex + 5;
    // Up on the screen is a higher value, so this drag raises the point from 0.5.
    desktop.DragBy(point, {0, -40});
    ASSERT_FALSE(adapter.automation[secondY].empty());
    EXPECT_GT(adapter.automation[secondY].back(), 0.6);

    adapter.automation.clear();
    // Taken after the drag, when the raised curve passes above this spot. Once the host sets the
    // point to 0 the curve falls below it and the colour changes.
    const YColor filled = desktop.GetPixel(point);
    adapter.SetParameter(secondY, 0, YParameterChange::Notify);
    EXPECT_TRUE(Await([&] { return desktop.GetPixel(point) != filled; }));
    EXPECT_TRUE(adapter.automation.empty()) << "no echo";
}
