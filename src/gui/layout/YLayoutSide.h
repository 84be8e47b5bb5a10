#pragma once

#include "gui/layout/YLayoutStack.h"

// Stacks its controls in a band along one edge, as thick as the thickest of them, and leaves the rest.
class YLayoutSide : public YLayoutStack {
public:
    YLayoutSide(YControl& owner, YSide side)
        : YLayoutStack(owner, OtherAxis(AxisAcross(side)))
        , side(side)
    {
    }

    YRect Arrange(const YRect& rect) override;
    void ComputeSize(YLayoutRoom& room, SizeComputer measure) override;
    void ComputeMinimalSize(YLayoutRoom& room) override;
    YPlasticity GetPlasticity() const override;

private:
    void FitLonePlasticControl(int32_t length);

    YSide side;
};

template <YSide fixedSide> class YLayoutAt : public YLayoutSide {
public:
    explicit YLayoutAt(YControl& owner)
        : YLayoutSide(owner, fixedSide)
    {
    }
};

using YLayoutLeft = YLayoutAt<YSide::Left>;
using YLayoutTop = YLayoutAt<YSide::Top>;
using YLayoutRight = YLayoutAt<YSide::Right>;
using YLayoutBottom = YLayoutAt<YSide::Bottom>;
