#pragma once

#include "core/YColor.h"
#include "core/YObject.h"
#include "gfx/YRect.h"
#include "gui/widgets/YColorSetting.h"

#include <optional>

class YCursor;
class YDrawer;
class YGraphEditor;
class YOverlayPainter;
class YXMLItem;
struct YSystemEvent;

// A stretch of one axis.
struct YGraphRange {
    double GetLength() const { return to - from; }
    double At(double fraction) const { return from + fraction * GetLength(); }
    double Clamp(double value) const { return std::max(from, std::min(value, to)); }
    YGraphRange GetPart(const YGraphRange& fractions) const { return {At(fractions.from), At(fractions.to)}; }
    bool operator==(const YGraphRange&) const = default;

    double from = 0;
    double to = 1;
};

struct YGraphRanges {
    bool operator==(const YGraphRanges&) const = default;

    YGraphRange x, y;
};

// From values to pixels along one axis, and back.
class YAxisMapping {
public:
    YAxisMapping() = default;
    YAxisMapping(const YGraphRange& shown, int32_t firstPixel, int32_t lastPixel);

    double ToPixel(double value) const { return origin + (value - start) * scale; }
    double ToValue(double pixel) const { return start + (pixel - origin) * inverseScale; }
    double GetScale() const { return scale; } // pixels for one unit; along y it is negative
    double GetInverseScale() const { return inverseScale; }

private:
    double start = 0;
    double origin = 0;
    double scale = 0;
    double inverseScale = 0;
};

// The deepest zoom puts points farther away than an integer holds: these two limit them first.
int32_t TruncatePixel(double pixel);
int32_t RoundPixel(double pixel); // halves upward

// One layer of a graph editor. Its owner keeps it alive for as long as the editor lives.
class YGraph : public YObject {
public:
    virtual YColor GetGraphColor(YDrawer& drawer) const; // never quite transparent
    virtual YGraphRanges GetRanges() const { return {}; }

    // Follows each change of the editor's graph area and view.
    virtual void UpdateMapping(YGraphEditor&) { }

    // Points and drawing count from the editor's corner; for events, see YGraphEditor::GetPoint.
    virtual void Paint(YGraphEditor&, YDrawer&) { }
    virtual bool HandleEvent(YGraphEditor&, const YSystemEvent&) { return false; }
    virtual std::optional<YStdCursor> GetCursor(YGraphEditor&, YPoint, YCursor*& /*ownCursor*/) { return {}; }

    virtual void CollectHelp(YXMLItem&) { }
    virtual bool Store(YXMLItem&) { return false; } // whether it stored anything
    virtual void Load(YXMLItem&) { }

    bool interactive = true;
    bool visible = true;
    bool overlay = false; // painted by a control of its own above the editor; counts when the layer is added
    bool onTop = false; // painted after all others

    YColorSetting colorSetting;
    float opacity = 1;

private:
    friend class YGraphEditor;

    YOverlayPainter* overlayPainter = nullptr;
};

// A layer that maps its ranges onto the editor's view.
class YGraphWithRanges : public YGraph {
public:
    void UpdateMapping(YGraphEditor& editor) override;

    // As they were at the last mapping.
    YGraphRanges ranges;
    YAxisMapping xMapping, yMapping;
};

// Whether a drag with the left button is over although its release never came.
bool IsLeftDragLost(const YSystemEvent& event);
