#pragma once

#include "gui/widgets/YDraggableValue.h"

// A small field with a bar behind its value. It is dragged up and down; a right click resets it.
class YValueButton : public YDraggableValue {
public:
    YValueButton(YControl* parent, const YString& name, YValueHolder value = {});

    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }

    // With either of these only the middle button drags.
    bool clickOpensMenu; // from the start for a value with few states
    bool clickSteps = false; // the left button to the next state, the right one back; with Ctrl as usual

protected:
    void OnPress(const YSystemEvent& press) override;

private:
    bool IsClickable() const { return clickOpensMenu || clickSteps; }
    bool AsksForStep(const YSystemEvent& click) const { return clickSteps && !click.IsHeld(YKey::Ctrl); }
};
