#pragma once

#include "gui/widgets/YNotify.h"
#include "gui/window/YControl.h"

// Moves a page through a range of whole numbers, both ends included.
class YScrollBar : public YControl {
public:
    YScrollBar(YControl* parent, const YString& name, YAxis axis = YAxis::Vertical, int32_t minimum = 0,
        int32_t maximum = 100, int32_t first = 0, int32_t pageSize = 10, int32_t step = 1);

    YAxis GetOrientation() const;
    void SetOrientation(YAxis axis);

    int32_t GetMinimum() const { return minimum; }
    int32_t GetPageSize() const { return pageSize; }
    int32_t GetPosition() const { return pageStart; }

    // The bar is enabled just while the range is longer than the page.
    void SetRange(int32_t newMinimum, int32_t newMaximum, int32_t first, int32_t newPageSize,
        YNotify notify = YNotify::No);
    void SetPosition(int64_t first, YNotify notify = YNotify::No);
    void StepBack(YNotify notify) { SetPosition(int64_t{pageStart} - step, notify); }
    void StepForward(YNotify notify) { SetPosition(int64_t{pageStart} + step, notify); }
    void PageBack(YNotify notify) { SetPosition(int64_t{pageStart} - pageSize, notify); }
    void PageForward(YNotify notify) { SetPosition(int64_t{pageStart} + pageSize, notify); }
    void ToMinimum(YNotify notify) { SetPosition(minimum, notify); }
    void ToMaximum(YNotify notify) { SetPosition(maximum, notify); }

    // For the style, which knows how long the arrows are. The thumb is where it was painted last.
    struct Thumb {
        int32_t start = 0; // pixels along the bar, both included
        int32_t end = -1;
    };
    Thumb ComputeThumb(int32_t arrowLength, int32_t leastLength);
    void HandleMouse(int32_t arrowLength, const YSystemEvent& event);
    YStdCursor GetCursor(int32_t arrowLength, YPoint point) const;

    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    int32_t step; // of an arrow, an arrow key and a notch of the wheel

private:
    enum class Part { FirstArrow, PageBefore, Thumb, PageAfter, SecondArrow };

    int64_t GetRangeLength() const { return int64_t{maximum} - minimum + 1; }
    int32_t GetExtentAlong(YPoint point) const
    {
        return GetOrientation() == YAxis::Horizontal ? point.x : point.y;
    }
    Part FindPart(int32_t arrowLength, int32_t place) const;
    bool HandleKey(const YSystemEvent& event);

    int32_t minimum;
    int32_t maximum;
    int32_t pageSize;
    int32_t pageStart;
    Thumb thumb;
    std::optional<int32_t> grabOffset; // while the thumb is held: of the pointer from its start
};
