#pragma once

#include "gfx/YDrawerToYBitmap.h"

class YControl;
class YStyle;

// A drawer that takes colours, fonts, icons and measures from a style. Without a target it serves to measure.
// It lives on the stack, for one painting or measuring.
class YDrawerUsingStyle final : public YDrawerToYBitmap {
public:
    explicit YDrawerUsingStyle(const YControl& control, YBitmap* target = nullptr); // in its visual state
    explicit YDrawerUsingStyle(YStyle& style, YBitmap* target = nullptr); // for no control, enabled

    using YDrawer::GetColor, YDrawer::GetStdFont, YDrawer::GetStdIcon, YDrawer::GetStdMetric;

    YBitmap* GetStdIcon(int32_t index) override;
    YBitmap* GetStdBitmap(int32_t index) override;
    YFont* GetStdFont(int32_t index) override;
    YColor GetColor(int32_t index) override;
    int32_t GetStdMetric(int32_t index) override;
    int32_t GetContentAlpha() override;
    int32_t ScaleX(int32_t length) override;
    int32_t ScaleY(int32_t length) override;
    YVisualState GetState() override { return state; }
    void SetState(YVisualState newState) override { state = newState; }

private:
    YStyle& style;
    const YControl* control = nullptr;
    YVisualState state{.enabled = true};
};
