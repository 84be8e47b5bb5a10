#pragma once

#include "gfx/YBitmap.h"
#include "gui/graphs/EnvelopeShapes.h"
#include "gui/graphs/YEnvelopeGraph.h"
#include "gui/lists/YWindowMenu.h"

class YCheckBox;
class YMenu;

// What a right click on an envelope opens: its settings, and the properties of the listed points. Each change
// holds at once. The graph owns the menu, and deletes it when it is given another envelope.
class YEnvelopeGraphMenu : public YWindowMenu {
public:
    YEnvelopeGraphMenu(YGraphEditor& editor, YEnvelopeGraph& graph, const YEnvelopeSnapshot& shown,
        const YEnvelopePointRefs& listed, std::optional<YPoint> insertAt);
    ~YEnvelopeGraphMenu() override;

    void ExecuteMenu(); // at the pointer; the editor's window is blocked until it closes

private:
    using Points = std::vector<YEnvelopePoint*>;

    void AddModeRow(const YEnvelopeSnapshot& shown);
    void AddSnapRow(const YGraphEditor& editor, const YEnvelope& shown);
    void AddCreationRow(const YEnvelope& shown);
    void AddActionRow(const YEnvelope& shown);
    void AddCurvaturePanel(const YEnvelopePoint& first);
    void AddSmoothingPanel(const YEnvelopePoint& first);

    // The change gets those of the listed points that still exist.
    void EditListed(const std::function<void(YEnvelope&, const Points&)>& change);
    void EditEach(const std::function<void(YEnvelopePoint&)>& change); // but for the locked ones

    template <bool YEnvelope::*setting> void OnGlobalChange(YOnNotifyParams& change);
    void OnLockedChange(YOnNotifyParams& change);
    template <YEnvelopePoint::Flag flag> void OnFlagChange(YOnNotifyParams& change);
    template <int32_t YEnvelope::*units> void OnOverrideUnits();
    void OnUnitsChosen();
    void OnInsert();
    void OnStepSequencer();
    void OnDistribute();
    void OnRandomize();
    void OnClearPoints();
    void OnCurvatureChange(YOnNotifyParams& change);
    void OnClearCurvature();
    void OnSmoothnessCheckChange(YOnNotifyParams& change);
    void OnClearSmoothing();

    YControlWatch editor;
    YEnvelopeGraph& graph;
    YEnvelopePointRefs listed; // ordered by address
    std::optional<YPoint> insertAt;
    std::vector<YControlWatch> pointControls; // of no use while all listed points are locked
    std::array<YBitmap, kSegmentTypeCount> icons;
    std::unique_ptr<YMenu> unitsMenu;
    int32_t YEnvelope::*askedUnits = nullptr;
};
