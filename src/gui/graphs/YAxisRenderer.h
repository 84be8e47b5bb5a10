#pragma once

#include "gui/graphs/YGraph.h"
#include "gui/window/YControl.h"

#include <optional>
#include <vector>

// Positions run from 0 at the axis' minimum to 1 at its maximum.
struct YAxisLabel {
    YString text;
    double position = 0;
    std::vector<double> minorTicks = {}; // the positions of faint grid lines that come with it
};

struct YAxisRenderParams {
    int32_t minimalGap = 10; // between two labels
    bool drawTicks = true; // these three are for an axis that stands alone
    bool ticksOnOtherSide = false; // at the top or the left
    int32_t tickLength = 2;
};

struct YAxisRenderResult {
    struct Line {
        double pixel;
        double position;
    };
    struct Label : Line {
        YString text;
        YRect box;
    };

    std::vector<Label> labels; // from the minimum on
    std::vector<Line> minorLines;
};

// The labels of one axis, of which it places as many as fit.
class YAxisRendererList {
public:
    // Where labels crowd, even ones are left out evenly, and of others the higher ones win. Those of the two
    // ends stay inside the strip.
    YAxisRenderResult Render(YFont& font, const YRect& strip, YAxis axis, const YAxisRenderParams& parameters,
        const YGraphRange& view = {}) const;

    std::vector<YAxisLabel> labels; // from the minimum on
    bool hasMinorGrid = false; // else a graph divides the room between two labels evenly
    std::optional<int32_t>
        evenFrom; // of labels with the same distance from each other: the one that always stays
};

// With all of these a step below 1 counts as 1, and an empty range has no labels.
class YAxisRendererIntegers : public YAxisRendererList {
public:
    void SetRange(int32_t minimum, int32_t maximum, int32_t step);
};

class YAxisRendererPercents : public YAxisRendererIntegers {
public:
    void SetRange(int32_t minimum, int32_t maximum, int32_t step);
};

class YAxisRendererVolumedBValues : public YAxisRendererList {
public:
    void SetRange(double minimum, double maximum, int32_t step, bool withUnit);
};

// Decibels from silence up, placed by the square root of the amplitude.
class YAxisRendererVolumedB : public YAxisRendererList {
public:
    explicit YAxisRendererVolumedB(int32_t maximumDecibels = 0);
};

class YAxisRendererFrequencyLog : public YAxisRendererList {
public:
    YAxisRendererFrequencyLog(double logMinimum, double logMaximum); // to the base 10
};

void PaintAxisLabels(const YAxisRendererList& renderer, YDrawer& drawer, const YRect& strip, YAxis axis,
    const YAxisRenderParams& parameters);

// An axis that stands alone, as beside a meter: horizontal while it is wider than high.
class YStaticAxis : public YControl {
public:
    YStaticAxis(YControl* parent, const YString& name, const YAxisRendererList* renderer);

    void Paint(YDrawer& drawer) override;

    const YAxisRendererList* renderer; // borrowed; may be null
    YAxisRenderParams parameters;
};
