#pragma once

#include "gui/graphs/YLineGraphVertical.h"

#include <vector>

class YEqualizerBase;
class YEqualizerProcessor;
struct YFrequencyAreas;

// The layers of an equalizer's graph besides its bands. Each borrows what it shows, and paints from a copy.

// What the filters do to each frequency.
class YEqualizerResponseGraph : public YGraphWithRanges {
public:
    explicit YEqualizerResponseGraph(const YEqualizerProcessor& equalizer)
        : equalizer(equalizer)
    {
    }

    // Decibels within the graph's range for each logarithm of a frequency.
    std::vector<double> GetResponse(const std::vector<double>& logFrequencies) const;

    YGraphRanges GetRanges() const override;
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;

    double baseline = 0; // from where the area is filled
    uint8_t fillAlpha = 100;
    bool drawsLine = true;
    bool bold = false;

private:
    const YEqualizerProcessor& equalizer;
};

// While the button is held, a band-pass under the pointer takes the place of all filters. Whoever hears
// OnChange updates them.
class YAutoListenGraph : public YGraph {
public:
    explicit YAutoListenGraph(YEqualizerBase& equalizer)
        : equalizer(equalizer)
    {
    }

    bool EndListening(); // whether it was on

    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleEvent(YGraphEditor& editor, const YSystemEvent& event) override;

    YEvent<YOnNotifyParams> OnChange;

private:
    bool IsSwitchedOn() const;
    void Listen(const YGraphEditor& editor, YPoint place);

    YEqualizerBase& equalizer;
    std::optional<double> frequency; // while it listens
};

// Named ranges of frequencies, as bars in rows.
class YAreasGraph : public YGraphWithRanges {
public:
    explicit YAreasGraph(YFrequencyAreas& areas)
        : areas(areas)
    {
    }

    YGraphRanges GetRanges() const override;
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;

private:
    YFrequencyAreas& areas;
};

// A line whose value is the logarithm of a frequency.
class YLineGraphVerticalLogFrequency : public YLineGraphVertical {
protected:
    double ValueToPosition(double logFrequency) const override;
    double PositionToValue(double position) const override;
};
