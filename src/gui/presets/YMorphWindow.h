#pragma once

#include "gui/window/YWindow.h"

class YMorphTarget;

// A pad with the slots A to D at its corners. Dragging its marker blends them in a target whose morph has
// begun.
class YMorphWindow : public YWindow {
public:
    YMorphWindow(YMorphTarget& target, int32_t activeSlot, YControl* ownerControl);

    YPoint GetMarkerCenter() const;

    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    void OnCaptureLost() override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;

private:
    int32_t GetMarkerRadius() const;
    YRect GetTravelRect() const; // of the marker's centre
    bool IsOnMarker(YPoint point) const;
    void MoveMarkerTo(YPoint center);
    void PaintCorners(YDrawer& drawer) const;

    YMorphTarget& target;
    YVector2DT<double> blend{0.5, 0.5};
    std::optional<YPoint> grabOffset; // from the marker's centre to the pointer, while it is dragged
};

// Lets the user morph in that window, and keeps or takes back what came of it. Throws nothing.
void OnPresetMorph(YMorphTarget& target, YControl* owner);
