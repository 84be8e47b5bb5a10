#pragma once

#include "core/threads/YEvent.h"
#include "gui/graphs/YGraph.h"
#include "values/YContentData.h"

#include <vector>

class YValue;

// Divides the x axis into intervals whose borders can be dragged, such as the bands of a crossover. Each may
// have a value, shown as a bar, and buttons. The owner keeps the values alive, and may fill the lists anew at
// any time.
class YGraphIntervals : public YGraphWithRanges {
public:
    static constexpr int32_t kNone = -1;

    // The graph only shows its state: a click posts OnButtonClick.
    struct IntervalButton {
        IntervalButton(bool* state, YContentRef off, YContentRef on, YAlignment alignment);

        bool* state; // other threads may write it; null is off
        YContentRef offContent, onContent;
        YAlignment alignment; // buttons of one side are stacked
        YRect rect; // where it was painted last
    };

    struct Interval {
        YValue* value = nullptr;
        YColor color = {}; // with an alpha of 0 the graph's
        std::vector<IntervalButton> buttons = {};
    };

    int32_t FindBorderAt(int32_t x) const; // or kNone
    int32_t FindIntervalAt(int32_t x) const;
    void KeepBordersOrdered(int32_t moved); // pushes its neighbours, and posts nothing for them
    bool IsDragging() const { return drag != Drag::None; }
    void EndDrag() { drag = Drag::None; }

    void UpdateMapping(YGraphEditor& editor) override;
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleEvent(YGraphEditor& editor, const YSystemEvent& event) override;
    std::optional<YStdCursor> GetCursor(YGraphEditor& editor, YPoint point, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;

    std::vector<YValue*> borders; // in rising order
    std::vector<Interval> intervals; // one more than those
    int32_t selection = kNone;
    double handleLevel = 0; // where the bars start, and the handles stand that move two borders at once
    bool selectable = true;
    bool deselectOnClick = false;

    YEvent<YOnItemParams<int>> OnBorderChange, OnIntervalValueChange, OnIntervalDoubleClick;
    YEvent<YOnNotifyParams> OnSelectionChange;
    YEvent<YOnItemParams<YPoint>> OnGraphRightClick; // where in the editor
    YEvent<YOnItemParams<YPoint>> OnButtonClick; // x is the interval, y its button

protected:
    // The columns reach from border to border, even beyond the view.
    virtual void PaintInterval(YDrawer& drawer, int32_t index, const YRect& columns, YColor color);

private:
    enum class Drag { None, Border, Pair, Value };

    // What lies under a point. The index is a border's, else the interval's.
    struct Hit {
        enum Kind { Nothing, Border, Button, PairHandle, ValueLine, Background } kind = Nothing;
        int32_t index = kNone;
        int32_t button = kNone;
    };

    int32_t CountBorders() const { return static_cast<int32_t>(borders.size()); }
    double GetBorderPixel(int32_t index) const; // before the first and behind the last: the ends of the axis
    YValue* FindValue(int32_t interval) const;
    int32_t FindButtonAt(int32_t interval, YPoint point) const;
    bool IsOnIntervalValue(int32_t interval, YPoint point) const;
    bool IsOnPairHandle(int32_t interval, YPoint point) const;
    Hit HitTest(YPoint point) const;

    bool Press(YPoint point);
    void Click(YPoint point);
    bool TurnWheel(YPoint point, int32_t delta);
    bool IsDraggedThere() const;
    void DragTo(YGraphEditor& editor, YPoint point, bool isFine);
    void DragPairTo(YGraphEditor& editor, YPoint point, bool isFine);

    void PaintButtons(YDrawer& drawer, Interval& interval, const YRect& room);
    YString GetHoverText(YGraphEditor& editor) const;

    int32_t reach = 0; // pixels around what can be grabbed

    Drag drag = Drag::None;
    bool hasGrabbed = false; // then the release is no click, even if the drag has ended before it
    int32_t dragged = kNone; // the border, or the interval whose value or two borders move
    double leftDistance = 0, rightDistance = 0; // of a pair's borders from the pointer
    YPoint lastPoint;
};
