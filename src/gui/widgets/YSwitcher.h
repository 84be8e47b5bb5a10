/*
 * Declares a value field whose two step buttons are its own children, created during construction
 * and held by reference from then on.
 */
#pragma once

#include "gui/widgets/YControlValue.h"

class YRepeaterButton;

// A field that shows a value, with two buttons that step through it.
class YSwitcher : public YControlValue {
public:
    YSwitcher(YControl* parent, const YString& name, YValueHolder value = {});

    void SetButtonsVisible(bool areVisible);
    void StepUp();
    void StepDown();

    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }

private:
    YRepeaterButton& AddStepButton(const YString& buttonName, YStdIcon icon);
    bool HandleKey(const YSystemEvent& event);

    // Members are initialised in this order, so the button for stepping up gets its layout first.
    YRepeaterButton& upButton;
    YRepeaterButton& downButton;
};
