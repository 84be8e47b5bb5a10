#pragma once

#include "core/threads/YEvent.h"
#include "core/threads/YSharedValue.h"
#include "gui/graphs/YGraph.h"

#include <span>

// Numbers as bars side by side. The left button draws them, the right one resets them. Bars narrower than two
// pixels are neither shown nor edited.
class YBarGraph : public YGraph {
public:
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleEvent(YGraphEditor& editor, const YSystemEvent& event) override;

    std::span<YSharedValue<float>> values; // borrowed
    int32_t count = 0; // how many of them are shown
    YGraphRange range;
    double baseValue = 0; // where the bars start, and what they are reset to

    YEvent<YOnItemParams<int>> OnChange;

protected:
    virtual void SetBarValue(int32_t index, double value) { values[index] = static_cast<float>(value); }

private:
    struct Geometry;

    int32_t CountBars() const { return std::min(count, static_cast<int32_t>(values.size())); }
    std::optional<Geometry> Measure(const YGraphEditor& editor) const;

    bool isDrawing = false; // the last press was inside the graph
};
