/*
 * Lets the user step a value with two repeating buttons, the Up and Down keys or the wheel, or
 * pick a state from a menu where the value has one. Buttons and keys meet in StepUp and StepDown,
 * which change the value through Edit. Events that are not used here go on to YControlValue.
 */
#include "gui/widgets/YSwitcher.h"

#include "gui/help/HelpTexts.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YRepeaterButton.h"
#include "gui/window/ControlParts.h"

YSwitcher::YSwitcher(YControl* parent, const YString& name, YValueHolder value)
    : YControlValue(parent, name, YControlType::Switcher, std::move(value))
    , upButton(AddStepButton("Up", YStdIcon::Right))
    , downButton(AddStepButton("Down", YStdIcon::Left))
{
    upButton.OnClick.AddHandler<&YSwitcher::StepUp>(this);
    downButton.OnClick.AddHandler<&YSwitcher::StepDown>(this);
}

void YSwitcher::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::Switcher);
}

// Runs from the constructor's initialiser list, so it may rely on the base class but not on the
// members of YSwitcher.
YRepeaterButton& YSwitcher::AddStepButton(const YString& buttonName, YStdIcon icon)
{
    auto& button =
        AddLayout<YLayoutRight>().Add<YRepeaterButton>(buttonName, YContentData::CreateWithStdIcon(icon));
    button.controlType = YControlType::NoBackground;
    button.useParentHelp = true;
    return button;
}

void YSwitcher::SetButtonsVisible(bool areVisible)
{
    upButton.SetVisible(areVisible);
    downButton.SetVisible(areVisible);
}

void YSwitcher::StepUp()
{
    Edit(YValueEnd::Value, [](YValue& edited) { return edited.StepAccelerated(1, 0); });
}

void YSwitcher::StepDown()
{
    Edit(YValueEnd::Value, [](YValue& edited) { return edited.StepAccelerated(-1, 0); });
}

bool YSwitcher::HandleEvent(const YSystemEvent& event)
{
    switch (event.type) {
    case YEventType::LeftUp:
        // The event's point is made relative to this control before it is compared with innerRect.
        if (HasStateMenu() && innerRect.Contains(PointOf(event) - windowPosition)) {
            ShowStateMenu();
            return true;
        }
        break;
    case YEventType::MouseWheel: Step(GetWheelSteps(event)); return true;
    case YEventType::KeyDown:
    case YEventType::KeyUp:
        // Both halves of a key stroke come here, so that a used key is consumed on release as
        // well.
        if (HandleKey(event)) {
            return true;
        }
        break;
    default: break;
    }
    return YControlValue::HandleEvent(event);
}

YStdCursor YSwitcher::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    return HasStateMenu() ? YStdCursor::Link : YControlValue::NonClientHitTest(point, ownCursor);
}

bool YSwitcher::HandleKey(const YSystemEvent& event)
{
    switch (event.key) {
    case YKeyCode::Enter:
        // Without a menu Enter is left to the base class.
        if (!HasStateMenu()) {
            return false;
        }
        if (event.type == YEventType::KeyDown) {
            ShowStateMenu();
        }
        return true;
    case YKeyCode::Up:
    case YKeyCode::Down:
        // The step happens on the press; the release is swallowed without a second step.
        if (event.type == YEventType::KeyDown) {
            event.key == YKeyCode::Up ? StepUp() : StepDown();
        }
        return true;
    default: return false;
    }
}
