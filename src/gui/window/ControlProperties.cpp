/*
 * Holds the setters and getters for what a control shows: visibility, enabled state, caption, look
 * and style. Setters such as SetFont compare with the present value and ask for a Repaint where
 * only the look changes, or for Invalidate where sizes or places may. Hiding also reaches beyond
 * the control, to its children, its linked control, the windows opened from it and the focus.
 * Style, font and colour are looked up through the root.
 */
#include "core/text/TextComparison.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YRenderer.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindowFrame.h"

// ---- Visible and enabled

void YControl::SetVisible(bool isVisible)
{
    const YWindowLock lock(*this);
    if (visible == isVisible) {
        return;
    }
    const YControlWatch self(this);
    // Asked before the flag changes, since IsShown reads it. A control inside a hidden parent was
    // not shown, so its hiding sends no events.
    const bool wasShown = IsShown();
    visible = isVisible;
    if (wasShown) {
        NotifyHidden();
        ForEachRemaining(frame->ownedWindows, [](YControl& owned) {
            // The opener may lie deep inside this control, so it is asked whether it is still
            // shown rather than compared with this one.
            if (owned.frame->opener && !owned.frame->opener->IsShown()) {
                owned.CancelWindow();
            }
        });
    }
    if (self && linkedControl) {
        linkedControl->SetVisible(isVisible);
    }
    if (self && !isVisible && frame->updatesEnabled) {
        GiveUpFocus();
    }
    if (!self || !frame->updatesEnabled) {
        return;
    }

    if (!parent) {
        Repaint();
    } else if (parent->IsShown()) {
        // A control in a layout changes the room of its neighbours, so the parent is laid out
        // again. A free one affects just its own rectangle.
        if (layoutPlaced) {
            parent->Invalidate();
        } else {
            Invalidate(); // its rectangles were not kept up while it was hidden
            parent->RepaintRect(ComputeRectangle());
        }
    }
}

void YControl::NotifyHidden()
{
    const YControlWatch self(this);
    GetStyle().GetRenderer().ReleaseControlBitmap(*this);
    DispatchEvent({.type = YEventType::Hidden});
    // The control hears of it before its children. Those already hidden are passed over with all
    // they contain, and the loop ends if a handler destroyed this control.
    for (int32_t i = 0; self && i < children.GetCount(); ++i) {
        if (children[i]->visible) {
            children[i]->NotifyHidden();
        }
    }
}

bool YControl::IsShown() const
{
    for (const YControl* control = this; control; control = control->parent) {
        if (!control->visible) {
            return false;
        }
    }
    // Only this control's own extent is tested; for the ancestors the visible flag is enough.
    const YSize extent = GetEffectiveSize();
    return extent.x > 0 && extent.y > 0;
}

void YControl::SetEnabled(bool isEnabled)
{
    const YWindowLock lock(*this);
    if (enabled == isEnabled) {
        return;
    }
    const YControlWatch self(this);
    enabled = isEnabled;
    Repaint();
    if (linkedControl) {
        linkedControl->SetEnabled(isEnabled);
    }
    if (self && !isEnabled) {
        GiveUpFocus();
    }
}

bool YControl::IsEnabled() const
{
    // ignoresParentEnabled gets round the parent's contentEnabled only. A parent that is itself
    // disabled still disables this control.
    return enabled && (!parent || ((parent->contentEnabled || ignoresParentEnabled) && parent->IsEnabled()));
}

// ---- The caption

void YControl::SetCaption(const YString& text, YCaptionType type)
{
    const YWindowLock lock(*this);
    // A plain text replaces content set by SetCaptionContent, which GetCaptionContent would
    // otherwise prefer. Losing that content calls for a repaint even when the text stays the same.
    const bool hadContent = static_cast<bool>(std::exchange(captionContent, {}));
    if (captionType != type || CompareNoCase(caption, text) != 0) {
        caption = text;
        captionType = type;
        if (HasNativeWindow()) {
            WindowSystem().SetWindowText(*this);
        }
        Invalidate();
    } else if (hadContent) {
        Repaint();
    }
}

void YControl::SetCaptionContent(YContentRef content)
{
    const YWindowLock lock(*this);
    // Asks for neither a repaint nor a new measure.
    captionContent = std::move(content);
}

YContentRef YControl::GetCaptionContent() const
{
    return captionContent ? captionContent : YContentData::CreateWithText(caption);
}

void YControl::SetCaptionType(YCaptionType type)
{
    const YWindowLock lock(*this);
    captionType = type;
    Invalidate();
}

void YControl::SetCaptionFlags(YCaptionFlags flags)
{
    const YWindowLock lock(*this);
    // The exchange returns the old flags, so setting the same ones again costs no new layout.
    if (std::exchange(captionFlags, flags) != flags) {
        Invalidate();
    }
}

YCaptionButton& YControl::AddCaptionButton(std::unique_ptr<YCaptionButton> button)
{
    return InsertCaptionButton(captionButtons.GetCount(), std::move(button));
}

YCaptionButton& YControl::InsertCaptionButton(int32_t index, std::unique_ptr<YCaptionButton> button)
{
    const YWindowLock lock(*this);
    // The place that Insert reports is used, not the index passed in.
    return *captionButtons[captionButtons.Insert(index, std::move(button))];
}

void YControl::DeleteCaptionButtons()
{
    const YWindowLock lock(*this);
    captionButtons.Clear();
}

// ---- The look

void YControl::SetControlType(YControlType type)
{
    const YWindowLock lock(*this);
    if (std::exchange(controlType, type) != type) {
        Repaint();
    }
}

void YControl::SetPanelBackground(bool hasBackground)
{
    SetControlType(hasBackground ? YControlType::Panel : YControlType::Empty);
    SetDefaultSize();
}

void YControl::SetFont(YStdFont newFont)
{
    const YWindowLock lock(*this);
    if (std::exchange(font, newFont) != newFont) {
        Repaint();
    }
}

// ---- Changes and time

void YControl::Actualise() { Repaint(); }

void RefreshControlList(const YArray<YControl*>& controls)
{
    // Unlike ForEachRemaining this holds no watches, so Actualise must not destroy controls of the
    // list or change the list.
    for (YControl* control : controls) {
        control->Actualise();
    }
}

void YControl::PostChange() { OnChange.Post({this}); }

void YControl::NotifyChange() { OnChange.Fire({this}); }

void YControl::SetTimer(int32_t milliseconds) { WindowSystem().SetTimer(*this, milliseconds); }

void YControl::StopTimer()
{
    if (timerRunning) {
        // Zero milliseconds stops the timer.
        SetTimer(0);
    }
}

void YControl::OnTimer() { RepaintNow(); }

// ---- The style

YStyle& YControl::GetStyle() const { return root->style ? *root->style : YWindows::Get().GetDefaultStyle(); }

YFont* YControl::GetFont() const { return &GetStyle().GetStdFont(font); }

YColor YControl::GetColor(YStdColor color) const
{
    return GetStyle().GetColor(color, this, GetVisualState());
}

YVisualState YControl::GetVisualState() const
{
    return {.enabled = IsEnabled(),
        .focused = IsFocusedControl(),
        .hot = hot && hotTracking,
        .pressed = leftPressed && showsPressedState};
}

void YControl::SetStyle(YStyle* newStyle)
{
    const YWindowLock lock(*this);
    if (newStyle != style) {
        // Resources are released while style still points to the one they were obtained under.
        ReleaseStyleResources();
        style = newStyle;
        OnStyleChanged();
    }
}

void YControl::AdoptOwnerStyle(const YControl* other)
{
    if (other) {
        // A null style is passed on too and means the default one; a null control changes nothing.
        root->SetStyle(other->root->style);
    }
}

// Borders, scaling and default sizes come from the style, so the old measure no longer holds.
void YControl::OnStyleChanged() { MeasureAnew(); }
