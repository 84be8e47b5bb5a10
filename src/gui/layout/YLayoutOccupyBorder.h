#pragma once

#include "gui/layout/YLayout.h"

// Holds no controls: it takes margins off the rectangle, so that the layouts after it work inside them.
class YLayoutOccupyBorder : public YLayout {
public:
    explicit YLayoutOccupyBorder(YControl& owner, int32_t margin = 0)
        : YLayoutOccupyBorder(owner, margin, margin, margin, margin)
    {
    }
    YLayoutOccupyBorder(YControl& owner, int32_t left, int32_t top, int32_t right, int32_t bottom)
        : YLayout(owner)
        , before{left, top}
        , after{right, bottom}
    {
    }

    void PlaceControl(YControl& control) override; // throws
    void LoadFromXml(const YXMLItem& item) override;
    YRect Arrange(const YRect& rect) override;
    void ComputeSize(YLayoutRoom& room, SizeComputer measure) override;

    YSize before; // left and top
    YSize after; // right and bottom
};
