/*
 * Combines a draggable value field with clicks that step through states or open a menu. OnPress
 * decides whether a press starts a drag; if none did, HandleEvent acts on the left button's
 * release.
 */
#include "gui/widgets/YValueButton.h"

#include "gui/help/HelpTexts.h"

namespace {

constexpr int32_t kMostStatesForMenu = 19;
constexpr uint8_t kBarLevel = 50;

} // namespace

// HasStateMenu is asked first, so the value is not touched when there is no menu.
YValueButton::YValueButton(YControl* parent, const YString& name, YValueHolder value)
    : YDraggableValue(parent, name, YControlType::Edit, std::move(value))
    , clickOpensMenu(HasStateMenu() && GetValue()->GetStateCount() <= kMostStatesForMenu)
{
    barLevel = kBarLevel;
}

bool YValueButton::HandleEvent(const YSystemEvent& event)
{
    if (event.type == YEventType::LeftDoubleClick) {
        if (typingEnabled) {
            ShowEditDialog();
        }
        return typingEnabled; // else it comes again as a press
    }
    // A release that ends a drag is no click. Stepping goes before the menu, but with Ctrl held
    // the menu can still open.
    if (event.type == YEventType::LeftUp && !drag && AsksForStep(event)) {
        CycleState(1);
        return true;
    }
    if (event.type == YEventType::LeftUp && !drag && clickOpensMenu) {
        ShowStateMenu();
        return true;
    }
    return YDraggableValue::HandleEvent(event);
}

YStdCursor YValueButton::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    return IsClickable() && !drag ? YStdCursor::Link : YDraggableValue::NonClientHitTest(point, ownCursor);
}

void YValueButton::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::ValueButton, {.typing = typingEnabled});
}

void YValueButton::OnPress(const YSystemEvent& press)
{
    if (press.type == YEventType::RightDown) {
        // Without stepping, or with Ctrl held, the right button resets.
        AsksForStep(press) ? CycleState(-1) : ResetToDefault();
    } else if (press.type == YEventType::MiddleDown || !(IsClickable() || IsTextClick(press))) {
        BeginDrag(DragKind::Relative, press);
    }
}
