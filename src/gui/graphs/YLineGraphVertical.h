#pragma once

#include "core/threads/YEvent.h"
#include "gui/graphs/YGraph.h"

// One number as a vertical line that can be dragged.
class YLineGraphVertical : public YGraphWithRanges {
public:
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleEvent(YGraphEditor& editor, const YSystemEvent& event) override;
    std::optional<YStdCursor> GetCursor(YGraphEditor& editor, YPoint point, YCursor*& ownCursor) override;

    double* value = nullptr; // borrowed, and no other thread's; null shows nothing
    YEvent<YOnNotifyParams> OnChange;

protected:
    virtual double ValueToPosition(double number) const { return number; }
    virtual double PositionToValue(double position) const { return position; }

private:
    double GetPixel() const { return xMapping.ToPixel(ValueToPosition(*value)); }
    bool IsNear(const YGraphEditor& editor, int32_t x) const;

    bool isDragging = false;
};
