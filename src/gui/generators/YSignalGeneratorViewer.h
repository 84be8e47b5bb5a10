#pragma once

#include "core/threads/YSharedValue.h"
#include "gui/window/YControl.h"

class YSignalGenerator;

// Shows one period of a generator, and lets the user shift its phase: by a drag or the wheel, and back to 0
// by a double click. Computing it anew is left to whoever hears OnChange.
class YSignalGeneratorViewer : public YControl {
public:
    YSignalGeneratorViewer(YControl* parent, const YString& name, const YSignalGenerator& generator);

    YSize GetMinimalContentSize() override;
    YPlasticity GetPlasticity() override { return {.horizontal = true, .vertical = true}; }
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;

    YRect GetCurveRect() const; // from the level 1 down to -1

    YSharedValue<double>* phase = nullptr; // borrowed; without one the mouse does nothing
    YEvent<YOnNotifyParams> OnPhaseChange; // follows OnChange

private:
    void ContinueDrag(YPoint point);
    void SetPhase(double newPhase);

    const YSignalGenerator& generator;
    std::optional<YPoint> dragAnchor;
};
