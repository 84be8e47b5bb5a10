#pragma once

#include "gui/widgets/YDraggableValue.h"

// A slider. The left button puts the value where it points; the right one resets it, or places the upper end
// of an interval. With Ctrl or the middle button it is dragged finely, up and down.
class YTracker : public YDraggableValue {
public:
    YTracker(YControl* parent, const YString& name, YValueHolder value = {}, YValueHolder maxValue = {});

    YSize GetMinimalContentSize() override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }

protected:
    void OnPress(const YSystemEvent& press) override;
    void OnDragMove(const YSystemEvent& move) override;
    bool IsInTextArea(YPoint point) const override;

private:
    // On the screen, where it stands for 0 and how far from there for 1.
    struct Groove {
        int32_t start = 0, length = 0;
    };

    Groove FindGroove() const;

    // Of an absolute drag. A slider for the zoom grows under the pointer, and would drive itself to and fro.
    Groove pressedGroove;
};
