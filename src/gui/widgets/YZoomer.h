#pragma once

#include "gui/widgets/YScrollBar.h"

class YButton;

struct YZoomButtons {
    bool zoomIn = true;
    bool zoomOut = true;
    bool zoomDefault = true;
};

// Chooses the part of a range that a view shows: a scroll bar that moves it, and buttons that zoom.
class YZoomer : public YControl {
public:
    YZoomer(YControl* parent, const YString& name); // LoadFromXml completes it
    YZoomer(YControl* parent, const YString& name, YAxis axis, double minimum, double maximum,
        YZoomButtons buttons, double minPageLength);

    // Brings the view into the range and shows it. All other operations end with it.
    void Update(YNotify notify = YNotify::No);

    void SetRangeAndView(
        double newMinimum, double newMaximum, double start, double length, YNotify notify = YNotify::No);
    void SetViewStart(double start, YNotify notify = YNotify::No);
    void SetZoomFraction(double fraction, YNotify notify); // of the range, about the same middle
    void ZoomIn(YNotify notify) { ZoomInAt(viewStart + viewLength / 2, notify); }
    void ZoomOut(YNotify notify) { ZoomOutAt(viewStart + viewLength / 2, notify); }
    void ZoomInAt(double place, YNotify notify) { ZoomAt(place, zoomFactor, notify); }
    void ZoomOutAt(double place, YNotify notify) { ZoomAt(place, 1 / zoomFactor, notify); }
    void ScrollLineBack();
    void ScrollLineForward();

    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    double minimum = 0;
    double maximum = 1;
    double minPageLength = 0.1;
    double viewStart = 0;
    double viewLength = 1;
    double zoomFactor = 0.8;
    double stepFraction = 0.15; // of the view

    // Each update writes the ends of the view there, and one that notifies repaints the control.
    double* boundStart = nullptr;
    double* boundEnd = nullptr;
    YControlWatch viewControl;

private:
    void CreateParts(YAxis axis, YZoomButtons buttons);
    void ZoomAt(double place, double factor, YNotify notify);
    void OnZoomIn() { ZoomIn(YNotify::Yes); }
    void OnZoomOut() { ZoomOut(YNotify::Yes); }
    void OnZoomDefault() { SetZoomFraction(1, YNotify::Yes); }
    void OnScrollBarChange();

    YScrollBar* scrollBar = nullptr;
    YButton* zoomInButton = nullptr;
    YButton* zoomOutButton = nullptr;
    YButton* zoomDefaultButton = nullptr;
};
