#pragma once

#include "gui/window/YControl.h"

class YScrollBar;

struct YScrollBars {
    bool horizontal = false;
    bool vertical = false;
};

// Shows a part of a container that may be larger than itself. Along an axis without a bar it is as large as
// the container needs.
//
//     auto& scroller = Add<YScroller>("Scroller", YScrollBars{.horizontal = true});
//     auto& banks = scroller.container.AddLayout<YLayoutHorizontal>();
class YScroller : public YControl {
public:
    YScroller(YControl* parent, const YString& name, YScrollBars bars,
        YControlType type = YControlType::NoBackground);

    void Actualise() override; // follows a change of what the container holds

    YSize GetMinimalContentSize() override;
    YPlasticity GetPlasticity() override { return {true, true}; }
    void UpdateWindowRect() override;
    bool HandleEvent(const YSystemEvent& event) override;
    void LoadFromXml(const YXMLItem& item) override;

    YScrollBar& horizontalBar;
    YScrollBar& verticalBar;
    YControl& container; // the parent of all that scrolls

protected:
    virtual YSize MeasureContainer(int32_t viewWidth);

private:
    YScrollBar& GetBar(YAxis axis) const { return axis == YAxis::Horizontal ? horizontalBar : verticalBar; }
};

// Whether a viewer asks for room in which its text reads well: lines that the eye can follow, and at most
// half the screen's width and height.
enum class YViewerSize { Small, FitsText };

// A scroller for one text, which wraps to its width.
class YViewer : public YScroller {
public:
    YViewer(YControl* parent, const YString& name, YContentRef shown, YViewerSize sizing);

    YSize GetMinimalContentSize() override;

private:
    YSize MeasureContainer(int32_t viewWidth) override;

    YViewerSize sizing;
};
