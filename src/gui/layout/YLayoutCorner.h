#pragma once

#include "gui/layout/YLayoutClient.h"

#include <array>

enum class YCorner { TopLeft, TopRight, BottomLeft, BottomRight };

// Frames the rectangle with four bands and four corner cells, as scroll bars do, and leaves the inside.
class YLayoutCorner : public YLayout {
public:
    using YLayout::YLayout;

    // Controls enter through one of the bands below or through a corner; PlaceControl does nothing.
    void SetCorner(YCorner corner, YControl& control);
    void PlaceControl(YControl&) override { }
    void RemoveControl(YControl& control) override;

    // Throws for a "target" that is missing or names neither a corner nor a band.
    void LoadControlAttributes(YControl& control, const YXMLItem& item) override;

    YRect Arrange(const YRect& rect) override;
    void ComputeSize(YLayoutRoom& room, SizeComputer measure) override;
    YPlasticity GetPlasticity() const override;

    YLayoutVertical leftColumn{owner};
    YLayoutVertical rightColumn{owner};
    YLayoutHorizontal topRow{owner};
    YLayoutHorizontal bottomRow{owner};

private:
    struct Frame {
        int32_t left, top, right, bottom; // thicknesses
        YSize inside; // the length of the rows and of the columns
    };

    int32_t GetFrameSpace() const;
    int32_t GetSpaceAfter(int32_t thickness) const { return thickness > 0 ? GetFrameSpace() : 0; }
    Frame MeasureFrame();

    std::array<YControl*, 4> corners{};
};
