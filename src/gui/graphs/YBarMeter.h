#pragma once

#include "gui/widgets/YColorSetting.h"
#include "gui/window/YControl.h"
#include "values/YValueStorage.h"

#include <vector>

class YButton;

// A scale as a row or a column of segments: a faint track, and on it coloured ranges. It reads their bounds
// when it paints, so who changes one repaints.
class YBarMeter : public YControl {
public:
    struct Range {
        virtual ~Range() = default;
        virtual void Paint(const YBarMeter& meter, YDrawer& drawer) const = 0;

        bool enabled = true;
        YValueStorage<double> from;
        YValueStorage<double> to;
    };

    struct RangeColor : Range {
        void Paint(const YBarMeter& meter, YDrawer& drawer) const override;

        YColorSetting color{YStdColor::Shape};
    };

    struct Range2Colors : Range {
        void Paint(const YBarMeter& meter, YDrawer& drawer) const override;

        YColorSetting lowColor{YStdColor::Shape};
        YColorSetting highColor{YStdColor::Red}; // above the threshold
        double threshold = 0.5;
    };

    enum class TextPlace { Below, Right };

    YBarMeter(YControl* parent, const YString& name);

    // With a button for a text, which is at least so high or so wide.
    YBarMeter(YControl* parent, const YString& name, TextPlace place, YStdFont textFont, int32_t textExtent);

    // It is painted over those before it.
    template <typename Kind> Kind& AddRange()
    {
        return static_cast<Kind&>(*ranges.emplace_back(std::make_unique<Kind>()));
    }

    YSize GetMinimalContentSize() override;
    void Paint(YDrawer& drawer) override;
    void PaintRange(YDrawer& drawer, double from, double to, YColor color) const;

    YEvent<YOnNotifyParams> OnTextClick;

    double minimum = 0; // at the left or the bottom
    double maximum = 1;
    int32_t segmentPitch = 2; // pixels
    int32_t leastExtent = 10; // in the style's units
    YButton* text = nullptr;

private:
    void PaintSegment(YDrawer& drawer, YAxis along, int32_t index, YColor color) const;
    void PassOnTextClick();

    std::vector<std::unique_ptr<Range>> ranges;
};
