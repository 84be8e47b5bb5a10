#pragma once

#include "gui/window/YControl.h"

// Shows how far a value has come in its range: the style draws the bar, and the percentage stands on it.
class YProgressBar : public YControl {
public:
    YProgressBar(YControl* parent, const YString& name);

    void SetValue(double newValue);

    // From 0 at the minimum to 1 at the maximum, and beyond. An empty range is complete.
    double NormalizeValue(double x) const;
    double GetNormalizedValue() const { return NormalizeValue(value); }
    YString GetText() const;

    YPlasticity GetPlasticity() override { return {.horizontal = true}; }
    void Paint(YDrawer& drawer) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadFromXml(const YXMLItem& item) override;

    // Writing them repaints nothing.
    double minimum = 0;
    double maximum = 100;
    double value = 0;
};
