/*
 * Turns mouse presses and the Enter key into clicks, and a click into a switch, an event and the
 * end of a modal window. Both inputs go through SetHeld, whose answer tells a real press or
 * release from a repeat; a matching release leads to Click, while losing the pointer, the focus or
 * visibility drops the press through LosePress. The switched state lives in the button's own
 * storage or, once it has joined a group, in the selection that the members share.
 */
#include "gui/widgets/YButton.h"

#include "core/text/Translation.h"
#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "gui/window/XMLAttributes.h"

namespace {

// Of the background colour behind a flat button.
constexpr uint8_t kPressedAlpha = 230;
constexpr uint8_t kHotAlpha = 30;

// One row for each standard button. A result of None, as for Process, makes Click leave the window
// open.
struct StdButton {
    const char* text;
    YStdIcon icon;
    YModalValue result;
};

// In the order of YStdButton.
constexpr StdButton kStdButtons[] = {
    {"Ok", YStdIcon::OK, YModalValue::OK},
    {"Cancel", YStdIcon::Cancel, YModalValue::Cancel},
    {"Close", YStdIcon::Cancel, YModalValue::Cancel},
    {"Yes", YStdIcon::OK, YModalValue::Yes},
    {"No", YStdIcon::Cancel, YModalValue::No},
    {"Process", YStdIcon::Process, YModalValue::None},
};

} // namespace

YButton::YButton(YControl* parent, const YString& name, YContentRef shown)
    : YControlContent(parent, name, std::move(shown))
{
    controlType = YControlType::Button;
    hotTracking = true;
    YButton::PrepareContent(content);
}

YButton::YButton(YControl* parent, const YString& name, const YString& text)
    : YButton(parent, name, YContentData::CreateWithText(text))
{
}

YButton::YButton(YControl* parent, const YString& name, YStdButton kind)
    : YButton(parent, name)
{
    // The kind is the index, unchecked, so a new enumerator needs its row at the same place in the
    // table.
    const StdButton& button = kStdButtons[static_cast<size_t>(kind)];
    ReplaceContent(YContentData::CreateWithTextAndIcon(TranslateText(button.text), button.icon));
    modalValue = button.result;
}

void YButton::SetDefault()
{
    isDefault = true;
    SetFont(YStdFont::Bold);
    // Puts the button among those that hear window events, so that OnWindowEvent sees Enter while
    // another control has the focus.
    AddToWindowInputList();
}

void YButton::SetAlternativeContent(YContentRef shown)
{
    const YWindowLock lock(*this);
    const YLockGuard guard(contentLock);
    switchedContent = std::move(shown);
    // An empty content is allowed and makes GetContent fall back to the normal one.
    if (switchedContent) {
        PrepareContent(switchedContent);
    }
    Repaint();
}

// ---- Switching

bool YButton::IsSwitched() const { return group ? group->selection.Get() == switchedValue : switched.Get(); }

void YButton::SetSwitched(bool on)
{
    const YWindowLock lock(*this);
    if (!group) {
        if (switched.Get() != on) {
            switched.Set(on);
            Repaint();
        }
    } else if (!IsSwitched() || maySwitchOff) {
        // The group's selection is toggled and `on` plays no part. With switchedValue 3 and
        // unswitchedValue -1, a selection of 1 becomes 3; a second call makes it -1 if
        // maySwitchOff is set, and otherwise does not get here.
        group->selection.Set(IsSwitched() ? unswitchedValue : switchedValue);
        // One new selection can change the look of two members, the old and the new, so the whole
        // group repaints. A watch whose control is gone tests false.
        for (const YControlWatch& member : group->members) {
            if (member) {
                member->Repaint();
            }
        }
    }
}

void YButton::SetSwitchedSource(const YValueStorage<bool>& source)
{
    const YWindowLock lock(*this);
    if (switched.Bind(source)) {
        Repaint();
    }
}

void YButton::JoinGroup(std::shared_ptr<YButtonGroup> joined, int32_t value)
{
    const YWindowLock lock(*this);
    // From here on IsSwitched compares the group's selection with switchedValue and no longer
    // reads `switched`. The group must not be null, as the next line uses it.
    group = std::move(joined);
    group->members.emplace_back(this);
    switchable = true;
    switchedValue = value;
    Repaint();
}

void YButton::Click(YPoint windowPoint)
{
    if (switchable) {
        // The state changes before the events go out, so handlers of OnChange and OnClick see the
        // new one. OnChange is posted even if a group member that is on had to stay on.
        SetSwitched(!IsSwitched());
        PostChange();
    }
    // Listeners get a point relative to the button: a click at (120, 45) on a button at (100, 40)
    // arrives as (20, 5).
    const YPoint point = windowPoint - windowPosition;
    OnClick.Post({this, point.x, point.y});
    if (modalValue != YModalValue::None) {
        root->EndModal(modalValue);
    }
}

// ---- The look

void YButton::PrepareContent(YContentRef& shown) { shown.MakeWritable().alignment = YAlignment::Center; }

YContentRef YButton::GetContent() const
{
    return switchedContent && IsSwitched() ? switchedContent : YControlContent::GetContent();
}

YVisualState YButton::GetVisualState() const
{
    YVisualState state = YControlContent::GetVisualState();
    // A button that is switched on looks pressed even while nothing holds it.
    state.pressed = IsShownPressed();
    return state;
}

void YButton::DrawBackground(YDrawer& drawer)
{
    if (controlType != YControlType::NoBackground) {
        return YControlContent::DrawBackground(drawer);
    }
    const YVisualState state = GetVisualState();
    parentDrawsBackground = state.pressed;
    const YSize size = GetEffectiveSize();
    // The right and bottom edges are inclusive: a size of 40 by 20 gives 39 and 19.
    const YRect whole{0, 0, size.x - 1, size.y - 1};
    const auto opacity = static_cast<uint8_t>(drawer.GetContentAlpha());
    if (state.pressed || state.hot) {
        const YColor base = drawer.GetColor(backgroundColor);
        // Pressed wins over hot and uses the complement of the background colour, so that it
        // stands out from the faint hot tint. The content's alpha is applied on top, which lets
        // the button fade with its content.
        const YColor color =
            state.pressed ? ScaleAlpha(GetComplement(base), kPressedAlpha) : ScaleAlpha(base, kHotAlpha);
        drawer.FillRectangle(whole, ScaleAlpha(color, opacity), YColorOp::Alphablend);
    }
    if (state.focused) {
        drawer.Rectangle(
            whole, ScaleAlpha(drawer.GetColor(YStdColor::Highlight), opacity), YColorOp::Alphablend);
    }
}

YStdCursor YButton::NonClientHitTest(YPoint, YCursor*&) { return YStdCursor::Link; }

// ---- Input

bool YButton::HandleEvent(const YSystemEvent& event)
{
    switch (event.type) {
    case YEventType::LeftDown:
        SetHeld(heldByMouse, true);
        OnPress({event.x, event.y});
        return true;
    case YEventType::LeftUp:
        // A release counts only if the press began here and was not lost since, but the event is
        // consumed either way.
        if (SetHeld(heldByMouse, false)) {
            OnRelease({event.x, event.y});
        }
        return true;
    // Dragging off the button and back does not revive the press, so the later release clicks
    // nothing. These cases break instead of returning, so the base class sees the event as well.
    case YEventType::MouseLeave: LosePress(heldByMouse); break;
    case YEventType::FocusLost: LosePress(heldByEnter); break;
    case YEventType::Hidden:
        LosePress(heldByMouse);
        LosePress(heldByEnter);
        break;
    default: break;
    }
    return HandleEnter(event) || YControlContent::HandleEvent(event);
}

bool YButton::OnWindowEvent(const YSystemEvent& event)
{
    if (event.type == YEventType::WindowFocus && !event.gained) {
        LosePress(heldByEnter);
    }
    // The default button gets keys that were meant for other controls, so it has to check for
    // itself that it is enabled and shown.
    return isDefault && event.IsKeyboard() && IsEnabled() && IsShown() && HandleEnter(event);
}

// A release whose press went elsewhere, as to a menu that has closed since, clicks nothing. The repeats of
// the held key are no new presses.
bool YButton::HandleEnter(const YSystemEvent& event)
{
    if (event.key != YKeyCode::Enter
        || (event.type != YEventType::KeyDown && event.type != YEventType::KeyUp)) {
        return false;
    }
    const bool isDown = event.type == YEventType::KeyDown;
    AddToWindowInputList(); // to hear when the window loses the focus meanwhile
    if (SetHeld(heldByEnter, isDown)) {
        isDown ? OnKeyPress({event.x, event.y}) : OnKeyRelease({event.x, event.y});
    }
    // Repeats and unmatched releases are consumed too, though they do nothing.
    return true;
}

void YButton::OnRelease(YPoint point)
{
    // Letting go outside the button, or after it was disabled, cancels the click. Release by Enter
    // goes through OnKeyRelease, which does not test the point.
    if (ContainsPoint(point) && IsEnabled()) {
        Click(point);
    }
}

// Tells whether that changed anything.
bool YButton::SetHeld(bool& held, bool isHeld)
{
    const YWindowLock lock(*this);
    if (held == isHeld) {
        return false;
    }
    held = isHeld;
    Repaint();
    return true;
}

void YButton::LosePress(bool& held)
{
    // The flag is cleared first, and OnPressLost runs only if there was a press to lose.
    if (SetHeld(held, false)) {
        OnPressLost();
    }
}

// ---- Description and state

void YButton::LoadFromXml(const YXMLItem& item)
{
    YControlContent::LoadFromXml(item);
    ReadAttribute(item, "switchable", switchable);
    ReadAttribute(item, "unswitchable", maySwitchOff);
    if (const std::optional<int32_t> on = FindIntAttribute(item, "switched")) {
        SetSwitched(*on != 0);
    }
    ReadAttribute(item, "switchedvalue", switchedValue);
    ReadAttribute(item, "unswitchedvalue", unswitchedValue);
    // The current value's name is the fallback, so a missing attribute changes nothing.
    modalValue = ParseModalValue(item.GetAttribute("modalvalue", GetModalValueName(modalValue)));
    if (const std::optional<int32_t> hasBackground = FindIntAttribute(item, "showbackground")) {
        SetStyleElementKind(*hasBackground != 0);
    }
}

bool YButton::StoreState(YXMLItem& item)
{
    const bool hasStored = YControlContent::StoreState(item);
    // A plain push button has no state of its own to store and passes on the base class's answer.
    if (!group && !switchable) {
        return hasStored;
    }
    item.SetIntAttribute("switched", IsSwitched());
    return true;
}

void YButton::LoadState(YXMLItem& item)
{
    YControlContent::LoadState(item);
    bool on = IsSwitched();
    ReadAttribute(item, "switched", on);
    // SetSwitched toggles a group member, so it may be called only to turn one on that is off.
    // Calling it for a stored "on" that already holds would switch the member off if maySwitchOff
    // is set. A stored "off" is skipped, since the member that was on restores the selection.
    if (group ? on && !IsSwitched() : switchable) {
        SetSwitched(on);
    }
}
