#pragma once

#include "gui/layout/YLayout.h"

// Pages that share one place. It places the first visible one, and asks for the room of the largest, so that
// turning a page changes no size.
class YLayoutSwitch : public YLayout {
public:
    using YLayout::YLayout;

    YRect Arrange(const YRect& rect) override;
    void ComputeSize(YLayoutRoom& room, SizeComputer measure) override;
    YPlasticity GetPlasticity() const override;
};
