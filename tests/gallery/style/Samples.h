#pragma once

#include "gui/window/YControlContent.h"

#include <vector>

class YTexturedStyle;

// Controls that only show how the style paints their kind. They take no input, and stay in the state given.
class YSample : public YControlContent {
public:
    YSample(YControl* parent, const YString& name, YControlType type, YContentRef shown = {});

    YVisualState GetVisualState() const override { return state; }
    YPlasticity GetPlasticity() override { return {layoutRatio.x != 0, layoutRatio.y != 0}; }

    YVisualState state{.enabled = true};

protected:
    YTexturedStyle& GetTexturedStyle() const;
    YRect GetWholeRect() const { return {0, 0, size.x - 1, size.y - 1}; }
};

// A tracker, a progress bar, a knob, a rotator or a scroll bar. A knob shows its name.
class YValueSample : public YSample {
public:
    YValueSample(
        YControl* parent, const YString& name, YControlType type, double value, const YString& text = {});

    void DrawBackground(YDrawer& drawer) override;
    void Paint(YDrawer& drawer) override;

private:
    double value;
};

enum class YMarkKind { CheckBox, RadioButton };

// It shows its name.
class YCheckSample : public YSample {
public:
    YCheckSample(YControl* parent, const YString& name, YMarkKind kind, YCheckBoxState check);

    YSize GetMinimalContentSize() override;
    void AdjustContentSize(YRect& inner, YRect& client) override;
    void DrawBackground(YDrawer& drawer) override;

private:
    YMarkKind kind;
    YCheckBoxState check;
};

// A tab set or a menu bar. The first title is selected; only the second is hot when the sample is.
class YTitlesSample : public YSample {
public:
    YTitlesSample(YControl* parent, const YString& name, YControlType type, std::vector<YString> titles);

    void Paint(YDrawer& drawer) override;

private:
    std::vector<YString> titles;
};

// A list, a tree or a menu of three rows: a plain, a selected and the current one.
class YRowsSample : public YSample {
public:
    YRowsSample(YControl* parent, const YString& name, YControlType type);

    void Paint(YDrawer& drawer) override;

private:
    void DrawBranch(YDrawer& drawer, const YRect& column, int32_t row);
};

// Both bars of a splitter.
class YSplitterSample : public YSample {
public:
    YSplitterSample(YControl* parent, const YString& name);

    void Paint(YDrawer& drawer) override;
};

YContentRef CenteredText(const YString& text);
