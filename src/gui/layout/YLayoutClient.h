#pragma once

#include "gui/layout/YLayoutStack.h"

// Stacks its controls across the whole rectangle and leaves nothing.
class YLayoutClient : public YLayoutStack {
public:
    YLayoutClient(YControl& owner, YAxis along)
        : YLayoutStack(owner, along)
    {
    }

    YRect Arrange(const YRect& rect) override;
    void ComputeSize(YLayoutRoom& room, SizeComputer measure) override;
    YPlasticity GetPlasticity() const override { return GetStretchedPlasticity(); }
};

// Side by side.
class YLayoutHorizontal : public YLayoutClient {
public:
    explicit YLayoutHorizontal(YControl& owner)
        : YLayoutClient(owner, YAxis::Horizontal)
    {
    }
};

// One below the other.
class YLayoutVertical : public YLayoutClient {
public:
    explicit YLayoutVertical(YControl& owner)
        : YLayoutClient(owner, YAxis::Vertical)
    {
    }
};
