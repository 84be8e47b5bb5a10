#pragma once

#include "gui/layout/YLayout.h"

// What side and client layouts share: controls one after the other, in a row or a column. A control with a
// layout ratio along it takes its share of the free room; any other keeps its length.
class YLayoutStack : public YLayout {
public:
    // More than the usual space, behind a control that is placed already.
    static void SetSpaceAfter(YControl& control, int32_t space) { control.layoutParameter = space; }

    void LoadControlAttributes(YControl& control, const YXMLItem& item) override;

protected:
    struct Sums {
        int32_t fixed = 0; // the controls that keep their length, and the space after each control
        int32_t stretchedPlastic = 0; // the plastic controls with a ratio
        int64_t ratios = 0;
    };

    YLayoutStack(YControl& owner, YAxis along)
        : YLayout(owner)
        , along(along)
        , across(OtherAxis(along))
    {
    }

    // That of the thickest visible control, if there is one.
    std::optional<int32_t> MeasureThickness(SizeComputer measure) const;

    // Gives the plastic controls their length for this thickness on the way.
    Sums AddUp(int32_t thickness, SizeComputer measure);

    // The length at which each control with a ratio gets at least its own.
    int32_t GetRequiredLength(const Sums& sums, SizeComputer measure) const;

    void Stack(const YRect& area, const Sums& sums);

    const YAxis along;
    const YAxis across;

private:
    int32_t GetRatio(const YControl& control) const;
};
