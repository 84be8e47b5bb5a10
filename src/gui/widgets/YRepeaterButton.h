#pragma once

#include "gui/widgets/YButton.h"

// Clicks when it is pressed, and then faster and faster for as long as it is held.
class YRepeaterButton : public YButton {
public:
    using YButton::YButton;

    void OnTimer() override;

    int32_t initialInterval = 200; // milliseconds
    int32_t minimumInterval = 40;

protected:
    void OnPress(YPoint point) override;
    void OnKeyPress(YPoint point) override { OnPress(point); }
    void OnRelease(YPoint) override { StopTimer(); }
    void OnKeyRelease(YPoint) override { StopTimer(); }
    void OnPressLost() override { StopTimer(); }

private:
    int32_t interval = 0;
};
