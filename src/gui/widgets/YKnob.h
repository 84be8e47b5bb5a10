#pragma once

#include "gui/widgets/YDraggableValue.h"

// A dial with its value in the middle. It is dragged up and down; a right click resets it.
class YRotator : public YDraggableValue {
public:
    YRotator(YControl* parent, const YString& name, YValueHolder value = {});

    YPlasticity GetPlasticity() override { return YControl::GetPlasticity(); }
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }

protected:
    using YDraggableValue::YDraggableValue;

    void OnPress(const YSystemEvent& press) override;
};

// A small dial, with its caption and its value beside it.
class YKnob : public YRotator {
public:
    YKnob(YControl* parent, const YString& name, YValueHolder value = {});

    void SetCaption(YContentRef shown); // above the value: a knob has no caption strip
    const YContentRef& GetLabel() const { return label; } // that caption

    YPlasticity GetPlasticity() override { return {.horizontal = true}; }
    YSize GetMinimalContentSize() override;
    void Paint(YDrawer& drawer) override;

protected:
    bool IsInTextArea(YPoint point) const override;

private:
    YContentRef GetEmphasizedLabel() const;

    YContentRef label = YContentRef::Create();
};
