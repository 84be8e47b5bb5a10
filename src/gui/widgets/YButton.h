#pragma once

#include "gui/window/YControlContent.h"
#include "values/YValueStorage.h"

#include <vector>

// The buttons of dialogs, each with its text, its icon and the result that it gives.
enum class YStdButton { Ok, Cancel, Close, Yes, No, Process };

// Buttons of which one is switched on: the one whose `switchedValue` is the selection.
struct YButtonGroup {
    YValueStorage<int32_t> selection;
    std::vector<YControlWatch> members = {};
};

// A push button. It may also be a switch, a member of a group, the end of a dialog, or a window's default.
//
// A switch that is bound to a live setting overwrites it when a window's state loads: such windows clear
// `saveSubControlState`.
class YButton : public YControlContent {
public:
    YButton(YControl* parent, const YString& name, YContentRef shown = {});
    YButton(YControl* parent, const YString& name, const YString& text);
    YButton(YControl* parent, const YString& name, YStdButton kind);

    void SetDefault(); // Enter clicks it wherever the focus is
    void SetAlternativeContent(YContentRef shown); // shown while it is switched on

    // None of these posts anything. A member of a group ignores `on`: it becomes the selection, or leaves it
    // when it is that already and may be switched off.
    virtual bool IsSwitched() const;
    virtual void SetSwitched(bool on);
    void SetSwitchedSource(const YValueStorage<bool>& source);
    void JoinGroup(std::shared_ptr<YButtonGroup> joined, int32_t value);

    virtual void Click(YPoint windowPoint = {});
    bool IsShownPressed() const { return IsSwitched() || heldByMouse || heldByEnter; }

    YContentRef GetContent() const override;
    YVisualState GetVisualState() const override;
    void DrawBackground(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    bool OnWindowEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    YEvent<YOnClickParams> OnClick; // a switch posts OnChange before it

    YModalValue modalValue = YModalValue::None; // a click ends the window with it
    bool switchable = false;
    bool maySwitchOff = false; // in a group
    int32_t switchedValue = 0;
    int32_t unswitchedValue = -1;
    YStdColor backgroundColor = YStdColor::Shape; // of a button without the style's background

protected:
    void PrepareContent(YContentRef& shown) override;

    // The points are the window's. A press that is taken away ends with OnPressLost alone.
    virtual void OnPress(YPoint) { }
    virtual void OnRelease(YPoint point);
    virtual void OnKeyPress(YPoint) { }
    virtual void OnKeyRelease(YPoint point) { Click(point); }
    virtual void OnPressLost() { }

    bool heldByMouse = false;
    bool heldByEnter = false;

private:
    bool HandleEnter(const YSystemEvent& event);
    bool SetHeld(bool& held, bool isHeld);
    void LosePress(bool& held);

    YContentRef switchedContent;
    YValueStorage<bool> switched{false};
    std::shared_ptr<YButtonGroup> group;
    bool isDefault = false;
};
