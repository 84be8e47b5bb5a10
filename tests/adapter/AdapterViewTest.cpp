/*
 * Checks what an open editor hears from its adapter: changes are gathered until the event
 * processor runs, meters are fed while sound is processed, and the editor's windows go when it
 * closes. OpenEditor is both the view and the window system, so a test decides when events are
 * delivered. It has to be declared after the plug-in, because its destructor still calls it.
 */
#include "plugin/YWindowSystemLink.h"
#include "tests/adapter/TestEffect.h"

namespace {

// An open editor of a plug-in, in a window system that runs when the test says so.
class OpenEditor : public YEffectAdapterView, public YWindowSystemLink {
public:
    explicit OpenEditor(TestAdapter& plugin)
        : plugin(plugin)
    {
        WindowSystemLink = this;
        plugin.SetView(this);
    }
    // Detaches the view before the link goes, in the reverse order of the constructor.
    virtual ~OpenEditor()
    {
        plugin.SetView(nullptr);
        WindowSystemLink = nullptr;
    }

    // Starts nothing, so gathered work waits until a test calls ExecuteEvents.
    void SetWorkPending() override { }
    void Update(uint32_t parts) override
    {
        ++updates;
        updatedParts |= parts;
    }
    void SetUpMeters(int32_t channelCount, double) override { meters = channelCount; }
    // Keeps only the second input channel, which shows that feeding went beyond the first.
    void FeedMeter(Meter meter, int32_t channel, double newLevel, int32_t) override
    {
        if (meter == Meter::Input && channel == 1) {
            level = newLevel;
        }
    }
    void ResetMeters() override { level = 0; }

    int updates = 0;
    uint32_t updatedParts = 0;
    int32_t meters = 0;
    double level = 0;

private:
    TestAdapter& plugin;
};

struct Window : YObject {
    explicit Window(int& open)
        : open(open)
    {
        ++open;
    }
    ~Window() override { --open; }
    int& open;
};

} // namespace

TEST(AdapterView, HearsOfManyChangesAtOnce)
{
    TestAdapter plugin;
    // Asked for before the editor exists, so it must not reach it as an update.
    plugin.UpdateModulatorCaptions();
    OpenEditor editor(plugin);
    GlobalEventProcessor.ExecuteEvents();
    EXPECT_EQ(editor.updates, 0) << "an editor starts with everything as it is";

    plugin.UpdateModulatorCaptions();
    plugin.RefreshControllerEditor();
    plugin.RefreshControllerEditor();
    GlobalEventProcessor.ExecuteEvents();
    EXPECT_EQ(editor.updates, 1);
    EXPECT_EQ(
        editor.updatedParts, YEffectAdapterView::ModulatorCaptions | YEffectAdapterView::ControllerEditor);
}

TEST(AdapterView, ShowsNewTargetsBeforeTheOldOnesGo)
{
    TestAdapter plugin;
    OpenEditor editor(plugin);
    YLFO& modulator = plugin.modulators[0];
    YLFOParameter& second = modulator.AppendTarget(std::make_unique<YLFOParameter>());
    // The appended target sits at index 1, behind the first one. Its object has to outlive the
    // removal until the events have run, as it is written to below.
    modulator.RemoveTarget(1);
    second.value.SetFloat(0.25); // as an open editor may still do; the sanitizer watches
    GlobalEventProcessor.ExecuteEvents();
    EXPECT_TRUE(editor.updatedParts & YEffectAdapterView::ModulatorEditors);
}

TEST(AdapterView, FeedsMetersWithEachBlock)
{
    TestAdapter plugin;
    OpenEditor editor(plugin);
    plugin.InitProcessing();
    EXPECT_EQ(editor.meters, 2);
    plugin.ProcessSteady(-0.5f, 64);
    // The meter shows the magnitude, so a steady -0.5 reads as 0.5.
    EXPECT_EQ(editor.level, 0.5);
}

TEST(AdapterView, ClosesItsWindowsWithTheEditor)
{
    TestAdapter plugin;
    int open = 0;
    plugin.modulatorEditors[2] = std::make_unique<Window>(open);
    plugin.multiParameterEditors[0] = std::make_unique<Window>(open);
    plugin.controllerWindow = std::make_unique<Window>(open);

    YXMLItem state;
    plugin.Store({YStoreMode::Load, state});
    EXPECT_EQ(open, 2) << "loading makes the multiparameters anew";
    plugin.SetEditorVisible(false);
    EXPECT_EQ(open, 0);
}
