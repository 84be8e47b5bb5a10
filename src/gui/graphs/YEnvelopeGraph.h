#pragma once

#include "dsp/envelopes/YEnvelope.h"
#include "gui/graphs/YAxisRenderer.h"

#include <array>
#include <functional>

class YEnvelopeSnapshot;
class YSynchronizer;

// Points of an envelope that others may delete at any time: each is looked up before it is used.
using YEnvelopePointRefs = std::vector<const YEnvelopePoint*>;

// The layer in which an envelope is shown and drawn. It stands in one editor.
//
// The sound waits for the envelope's lock. So whoever reads works on a copy, and whoever changes holds the
// lock for the change alone.
class YEnvelopeGraph : public YGraphWithRanges {
public:
    YEnvelopeGraph(); // with an empty envelope of its own

    // Borrows both; the lock is null for an envelope that nobody shares. Another envelope than the shown one
    // ends the drag and closes the menu.
    void SetEnvelope(YEnvelope& shown, YSynchronizer* lock);
    void CreateOwnEnvelope(YEnvelope content = {});
    YEnvelope CopyEnvelope() const;

    // Runs the change under the lock. If it answers true, the points are validated and the owner is told.
    bool Edit(const std::function<bool(YEnvelope&)>& change);
    void EditSettings(const std::function<void(YEnvelope&)>& change); // such as snapping: nobody is told
    void ReplaceEnvelope(YEnvelope content); // nobody is told
    const YEnvelopePoint* AddPoint(YPoint place, int32_t direction = 0); // null when it was refused

    void NotifyChanged(); // posts both events
    void StoreToPreset(YXMLItem& item); // Load reads it

    YGraphRanges GetRanges() const override;
    void UpdateMapping(YGraphEditor& editor) override;
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleEvent(YGraphEditor& editor, const YSystemEvent& event) override;
    std::optional<YStdCursor> GetCursor(YGraphEditor& editor, YPoint place, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool Store(YXMLItem& item) override;
    void Load(YXMLItem& item) override; // tells nobody; a failure changes nothing

    YEvent<YOnNotifyParams> OnChange, OnSecondChange; // posted together

    int32_t minPointCount = 0; // for the double click
    int32_t maxPointCount = INT32_MAX;
    double baseValue = 0; // from where the area is filled
    bool fillBelowCurve = true;
    YString (*pointText)(YEnvelopeGraph& graph, const YEnvelopePoint& point) = nullptr;

    // What the menu's step sequencer held when it was last closed.
    int32_t stepCount = -1; // it was never opened
    std::array<float, 32> stepValues{};

private:
    friend class YEnvelopeSnapshot;

    enum class DragKind {
        SelectRectangle,
        MovePoint,
        MoveSelection,
        Curvature,
        MoveLine,
        SmoothingLeft,
        SmoothingRight
    };
    struct Drag {
        DragKind kind;
        const YEnvelopePoint* point = nullptr;
        const YEnvelopePoint* lineEnd = nullptr; // of a line or a curvature
        YVector2DT<double> firstCorner = {}, secondCorner = {};

        bool Encloses(const YEnvelopePoint& candidate) const;
    };
    struct MenuRequest : YEventTarget {
        YEvent<YOnNotifyParams> OnDue;
        YEnvelopeGraph* graph = nullptr;
        YPoint place;
    };

    YGraphEditor* GetEditor() const;
    void Show(YEnvelope& shown);
    void Remap();
    void Repaint();
    YVector2DT<double> ToValues(YPoint place) const;
    YVector2DT<double> ToSnappedValues(const YEnvelope& settings, YPoint place) const;

    // EnvelopeGraphPainting.cpp
    void PaintDrag(YGraphEditor& editor, YDrawer& drawer, const YEnvelopeSnapshot& snapshot);

    // EnvelopeGraphInput.cpp
    bool OnLeftDown(const YSystemEvent& event, YPoint place);
    void OnDoubleClick(YPoint place);
    void OnMove(const YSystemEvent& event, YPoint place);
    bool OnWheel(const YSystemEvent& event, YPoint place);
    bool OnKeyDown(const YSystemEvent& event);
    static void OpenMenu(MenuRequest* request, YOnNotifyParams&);

    bool IsInGraph(YPoint place, int32_t reach = 0) const;
    Drag FindDrag(const YEnvelopeSnapshot& snapshot, YPoint place) const;
    void ContinueDrag(const YSystemEvent& event, YPoint place);
    bool EndDrag(const YSystemEvent& event);
    void MovePoints(YEnvelope& edited, YEnvelopePoint& dragged, YPoint place, bool isFine) const;
    double GetLineShift(YPoint place, bool isFine) const;
    void Bend(YEnvelopePoint& start, const YEnvelopePoint& end, YPoint place) const;
    void Smoothen(YEnvelope& edited, int32_t index, YPoint place) const;

    void DrawPoints(YPoint place, int32_t previousX);
    void ErasePoints(int32_t x, int32_t previousX);
    void RemoveIfInLine(YEnvelope& edited, int32_t middle, int32_t far, YPoint place) const;

    YEnvelope ownEnvelope;
    YEnvelope* envelope = &ownEnvelope;
    YSynchronizer* envelopeLock = nullptr;
    YControlWatch shownIn;

    YSize units; // of the grid, as they were at the last mapping
    YAxisRendererIntegers xUnits, yUnits;

    std::optional<Drag> drag;
    YPoint lastPlace;
    bool isDrawing = false; // with the left or middle button
    bool isErasing = false; // then the right button's release is no click
    MenuRequest menuRequest; // the menu opens once the editor has let go of the window's lock
    std::unique_ptr<YControl> menu;
};

int32_t FindPoint(const YEnvelope& envelope, const YEnvelopePoint* point); // by its address, or -1

// Deletes the points that `isDoomed` chooses, except those that are locked or fixed along an axis.
bool DeletePoints(YEnvelope& envelope, const std::function<bool(const YEnvelopePoint&)>& isDoomed);

// The nearest of the grid's lines and of 0 and 1, the upper of two. Without lines the fraction itself.
double SnapToGrid(const std::vector<double>& lines, double fraction);
