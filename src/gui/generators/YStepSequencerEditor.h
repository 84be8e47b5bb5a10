#pragma once

#include "dsp/generator/YSignalGenerator.h"
#include "gfx/YBitmap.h"
#include "gui/generators/YFieldCopy.h"
#include "gui/graphs/YAxisRenderer.h"
#include "gui/graphs/YBarGraph.h"
#include "gui/window/YWindow.h"
#include "presets/YPresetManager.h"
#include "presets/YPresetTarget.h"

// Steps as bars. Those of a generator are shown as it renders them, and take a type as they are drawn.
class YStepSequencerGraphBase : public YBarGraph {
public:
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;

    YSignalGenerator* generator = nullptr;
    int32_t currentType = -1; // which leaves the types alone
    YEvent<YOnItemParams<int>> OnTypeChange; // comes before OnChange

protected:
    void SetBarValue(int32_t index, double value) override;
};

// The window in which steps are edited, in place. It posts OnChange after each edit. The Cancel button,
// Escape and the close button take the edits back, but not those from before the generator was loaded.
class YStepSequencerEditor : public YWindow, public YPresetTarget {
public:
    using Steps = YSignalGenerator::StepsPart;

    static constexpr int32_t kFewestSteps = 2; // a lower count is raised at once

    YStepSequencerEditor(const YString& name, const YString& caption, YSignalGenerator& generator);

    // For steps that nobody shares, and that have no types.
    YStepSequencerEditor(const YString& name, const YString& caption, Steps& steps, const YGraphRange& range,
        double baseValue);
    ~YStepSequencerEditor() override;

    void Actualise() override;
    bool QueryClose() override;

    bool LoadPreset(YXMLItem& preset, YControlLink* asker) override;
    bool AddPreset(YXMLItem& preset, int32_t presetCount, YControlLink* asker, bool replacing) override;

    YStepSequencerGraphBase graph;
    YEvent<YOnNotifyParams> OnStepsReplaced; // many at once, of which the graph tells nothing

private:
    YStepSequencerEditor(const YString& name, const YString& caption, Steps& steps,
        YSignalGenerator* generator, const YGraphRange& range);

    void AddCountRow();
    void AddButtonRow();
    void AddBaseButton();
    void AddTypePanel();
    void AddRandomRow();
    void AddGraph();

    YSynchronizer* GetLock() const { return graph.generator ? &graph.generator->GetLock() : nullptr; }
    Steps CopySteps() const;
    void ReplaceSteps(Steps replacement); // but for their depth, which is not edited here
    void FollowLoads();
    void LoadSteps(YXMLItem& preset);

    void UpdateBase();
    void ShowChange();
    void ShowNewSteps();

    void OnCountChange();
    void OnBaseChange();
    void OnRandomValues();
    void OnRandomShapes();

    Steps& steps;
    Steps backup; // from the opening or the last load
    YFieldCopy<uint32_t> loadCount;
    YFieldCopy<int32_t> count;
    YFieldCopy<bool> baseLowest;

    YPresetManager presets{"YStepSequence", *this};

    YAxisRendererIntegers stepAxis;
    YAxisRendererPercents percentAxis;
    std::array<YBitmap, kStepShapes> typeIcons;
    YControl* countTracker = nullptr;
    YGraphEditor* graphEditor = nullptr;
};
