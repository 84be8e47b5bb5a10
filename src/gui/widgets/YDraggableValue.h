#pragma once

#include "gui/widgets/YControlValue.h"
#include "gui/window/YSystemEvent.h"

// What knobs, trackers and value buttons have in common: the drag, the wheel and the keys. With Alt these
// move the upper end of an interval. Escape and Backspace take back what a drag has changed so far.
class YDraggableValue : public YControlValue {
public:
    using YControlValue::YControlValue;

    bool PreviewEvent(YControl* child, const YSystemEvent& event) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;

    YEvent<YOnNotifyParams> OnTextClick; // where nothing can be typed, whoever listens takes these clicks

protected:
    // A relative drag steps the value by the way up or down and puts the pointer back, so it has no end of
    // travel. An absolute one lets the value follow the pointer.
    enum class DragKind { Relative, Absolute };

    struct Drag {
        DragKind kind;
        YEventType release; // that ends it
        YPoint anchor; // in the window
        double savedValue, savedMaximum;
    };

    virtual void OnPress(const YSystemEvent& press) = 0; // also the second one of a left double click
    virtual void OnDragMove(const YSystemEvent& move);
    virtual bool IsInTextArea(YPoint) const { return false; } // where a click needs no Shift to type

    bool IsTextClick(const YSystemEvent& click) const;
    bool BeginDrag(DragKind kind, const YSystemEvent& press); // not while there is one

    std::optional<Drag> drag;
    int32_t stepsPerPixel = 4; // one with Ctrl or the middle button
    int32_t stepsPerNotch = 1;

private:
    void OnRelease(const YSystemEvent& release);
    bool HandleKey(const YSystemEvent& event);
    void UndoDrag();
    YValueEnd GetEndFor(const YSystemEvent& event) const;
};
