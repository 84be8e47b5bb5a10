#pragma once

#include "gui/graphs/MeterGroup.h"
#include "gui/graphs/YAxisRenderer.h"
#include "gui/graphs/YBarMeter.h"
#include "gui/widgets/YPanel.h"

class YMenu;

// Whether the highest peak stands below the bars. Meters and their axes line up when they agree in this.
enum class YPeakText { Hidden, Shown };

// Shows one slot of a group, which must outlive it: its name, and for each channel a bar with the level and
// the held peak. A right click chooses the channels.
class YPeakMeter : public YContainer {
public:
    YPeakMeter(YControl* parent, const YString& name, MeterGroup& group, YMeterSlot slot, YPeakText peakText);
    ~YPeakMeter() override;

    void SetBarWidth(int32_t width); // the least one, in the style's units; before it is shown
    void UpdateChannels(); // after the group was set up
    void UpdatePeakText(); // and the bars; repaints only what has changed

    void UpdateWindowRect() override;

protected:
    // Takes no ranges yet: they are for the derived meter to add.
    struct WithoutRanges { };
    YPeakMeter(YControl* parent, const YString& name, MeterGroup& group, YMeterSlot slot, YPeakText peakText,
        WithoutRanges);

    struct Channel {
        YBarMeter& bar;
        YBarMeter::Range* level = nullptr;
        YBarMeter::Range* heldPeak = nullptr;
    };

    virtual double GetShownAmplitude(double measured) const { return measured; }
    virtual double GetPosition(double amplitude) const; // from 0 at the bottom to 1
    virtual YValueStorage<double>& GetMovingEnd(YBarMeter::Range& level) const { return level.to; }

    std::vector<Channel> channels;

private:
    void FitToStyle();
    void AddPeakCaption();
    void OnPeakCaptionClick();
    void ShowChannelMenu();
    void OnChannelMenuSelect();

    MeterGroup& group;
    const YMeterSlot slot;
    YLayout* barRow = nullptr;
    YButton* peakCaption = nullptr;
    std::unique_ptr<YMenu> channelMenu;
};

// Its bars hang from the top, down to the gain that is left.
class YGainReductionMeter : public YPeakMeter {
public:
    YGainReductionMeter(
        YControl* parent, const YString& name, MeterGroup& group, YStdColor color = YStdColor::Shape);

protected:
    double GetShownAmplitude(double measured) const override { return std::max(0.0, 1 - measured); }
    YValueStorage<double>& GetMovingEnd(YBarMeter::Range& level) const override { return level.from; }
};

// The same in even steps of decibels, from 0 down to a floor.
class YGainReductionMeterLogarithmic : public YGainReductionMeter {
public:
    YGainReductionMeterLogarithmic(YControl* parent, const YString& name, MeterGroup& group,
        double floorDecibels, YStdColor color = YStdColor::Shape);

protected:
    double GetPosition(double amplitude) const override;

private:
    double floorDecibels;
};

// Labels beside meters, just as high as their bars.
class YMeterAxis : public YContainer {
public:
    enum class Side { Left, Right }; // of the meters

    // For YPeakMeter and YGainReductionMeter.
    YMeterAxis(YControl* parent, const YString& name, Side side, YPeakText peakText);

    // For YGainReductionMeterLogarithmic. Without a step the range has four.
    YMeterAxis(YControl* parent, const YString& name, Side side, double minimumDecibels,
        double maximumDecibels, int32_t step = 0);

    YSize GetMinimalContentSize() override;

private:
    YAxisRendererList renderer;
};
