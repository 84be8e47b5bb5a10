/*
 * Keeps the row of buttons in a control's caption, as a child panel that the captioned control
 * finds again through an attachment. MeasureButtons estimates the width beforehand; during the
 * parent's layout UpdateButtons then takes the place granted, brings the buttons up to date and
 * lines them up from the right. Standard buttons follow the parent's flags and are kept by the
 * panel, while special ones mirror the records in the parent's captionButtons and are tied to the
 * life of their record. Clicks act on the parent or fire the record's event.
 */
#include "gui/style/YCaptionPanel.h"

#include "core/text/YFormatter.h"
#include "gui/help/CaptionHelp.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"

namespace {

constexpr int32_t kPanelTag = MakeTag("CCDE"); // on the captioned control
constexpr int32_t kButtonTag = MakeTag("CSBC"); // on the record of a special button
// Before zooming; MeasureButtons scales it.
constexpr int32_t kSeparatorWidth = 8;

// Switching lays nothing out, so there is room for both faces.
YSize MeasureFaces(const YCaptionButton& record, const YControl& control)
{
    YDrawerUsingStyle drawer(control);
    const auto measure = [&](const YContentRef& face) {
        // A face that is not set counts as an empty size, so a record with one face is measured by
        // that alone.
        return face ? YContentPainter(*face, drawer).ComputeSize() : YSize{};
    };
    return Larger(measure(record.content), measure(record.switchedContent));
}

class YButtonInCaption : public YButton {
public:
    YButtonInCaption(YControl* panel, const YString& name, YContentRef shown = {})
        : YButton(panel, name, std::move(shown))
    {
        controlType = YControlType::CaptionButton;
        layoutRatio.x = 0;
        tabStop = false;
        documented = false;
    }
};

// Shows a record, and has no state but the record's.
class YSpecialButton : public YButtonInCaption {
public:
    // Keeps a reference to the record, so the button must not outlive it; YSpecialButtonTag sees
    // to that. Left and right clicks fire the same event.
    YSpecialButton(YControl* panel, YCaptionButton& record)
        : YButtonInCaption(panel, {})
        , record(record)
    {
        OnClick.AddHandler<&YSpecialButton::FireClick>(this);
        OnRightClick.AddHandler<&YSpecialButton::FireClick>(this);
    }

    // Copies what the record says at this moment, so later changes to these fields need another
    // call. The switched state is not copied: IsSwitched and SetSwitched go to the record itself.
    void FollowRecord()
    {
        help = record.help;
        minClientSize = record.minClientSize;
        switchable = record.switchable;
        maySwitchOff = record.maySwitchOff;
        SetContent(record.content);
        SetAlternativeContent(record.switchedContent);
        SetEnabled(record.enabled);
        SetVisible(record.visible);
    }

    // A record that is not switchable counts as off, even if its state is on.
    bool IsSwitched() const override { return record.switchable && record.state.Get(); }

    void SetSwitched(bool on) override
    {
        record.state.Set(on);
        Repaint();
    }

    YSize GetMinimalContentSize() override { return MeasureFaces(record, *this); }

private:
    // The button's parent is the panel, so the captioned control, which the handlers get as the
    // source, is one step further up.
    void FireClick() { record.OnClick.Fire({parent->parent, &record}); }

    YCaptionButton& record;
};

// Hangs on a record, and takes the button along when that goes.
struct YSpecialButtonTag : YObject {
    // The watch may be empty, and deleting null does nothing.
    ~YSpecialButtonTag() override { delete button.Get(); }

    YControlWatch button;
};

YSpecialButton& GetOrAddButton(YControl& panel, YCaptionButton& record)
{
    // The cast holds because this function alone attaches kButtonTag here, and with a
    // YSpecialButton. Reusing the button keeps it the same control from one layout to the next.
    if (YControl* const made = YCaptionPanel::FindButton(record)) {
        return static_cast<YSpecialButton&>(*made);
    }
    auto& button = panel.Add<YSpecialButton>(record);
    auto tag = std::make_unique<YSpecialButtonTag>();
    tag->button = &button;
    record.attachments.Attach(kButtonTag, AttachmentSlot(std::unique_ptr<YObject>(std::move(tag))));
    return button;
}

} // namespace

YCaptionPanel* YCaptionPanel::Find(const YControl& captioned)
{
    const AttachmentSlot* const slot = captioned.attachments.Find(kPanelTag);
    return slot ? slot->GetObject<YCaptionPanel>() : nullptr;
}

YControl* YCaptionPanel::FindButton(const YCaptionButton& record)
{
    const AttachmentSlot* const slot = record.attachments.Find(kButtonTag);
    // Null has two causes: the record never got a button, or its watch is empty.
    return slot ? slot->GetObject<YSpecialButtonTag>()->button.Get() : nullptr;
}

// A standard button counts if it may come: some are decided only when the window is laid out.
int32_t YCaptionPanel::MeasureButtons(const YControl& captioned)
{
    const YStyle& style = captioned.GetStyle();
    const int32_t space = style.GetStdMetric(YStdMetric::LayoutSpace);
    YDrawerUsingStyle drawer(captioned);
    const YContentRef icon = YContentData::CreateWithStdIcon(YStdIcon::Help);
    // The help icon's width stands for every standard button.
    const int32_t iconWidth = YContentPainter(*icon, drawer).ComputeSize().x;

    const YCaptionFlags flags = captioned.IsWindow() ? captioned.captionFlags : YCaptionFlags{};
    // Each flag adds 0 or 1: three buttons with icons of 16 and a space of 4 need 60. Help is read
    // from the control's own flags, because a control that is not a window can have it too.
    const int32_t standardCount = flags.close + flags.maximize + flags.minimize + captioned.collapsable
        + (captioned.captionFlags.help && !captioned.useParentHelp);
    int32_t width = standardCount * (iconWidth + space);
    for (const YCaptionButton* record : captioned.captionButtons) {
        if (record->visible) {
            // Faces 16 wide with a scaled minimum of 24, a space of 4 and a separator of 8 need
            // 36. The separator is counted even where UpdateSpecialButtons leaves it out because
            // nothing has been placed yet.
            width += std::max(MeasureFaces(*record, captioned).x, style.ScaleX(record->minClientSize.x))
                + space + (record->separatorBefore ? style.ScaleX(kSeparatorWidth) : 0);
        }
    }
    return width;
}

YCaptionPanel::YCaptionPanel(YControl* captioned)
    : YControl(captioned, "CaptionPanel")
{
    controlType = YControlType::Empty;
    tabStop = false;
    passive = true;
    overlay = true;
    keepOnDeleteChildren = true;
    enableSaveState = false;
    ignoresParentEnabled = true;
    OnLeftDoubleClick.AddHandler<&YCaptionPanel::OnDoubleClick>(this);
    parent->attachments.Attach(kPanelTag, AttachmentSlot(this));
}

// Without this, Find would go on returning a panel that is gone. The parent and its attachments
// must still exist here.
YCaptionPanel::~YCaptionPanel() { parent->attachments.Detach(kPanelTag); }

// ---- The buttons, from right to left

// The parent is being laid out, and this panel comes after it: no change here need start that anew.
void YCaptionPanel::UpdateButtons(const YRect& place)
{
    const YSuspendedUpdates suspended(*this);
    // An empty place hides the whole panel and leaves its buttons as they are for the next time
    // there is room.
    SetVisible(!place.IsEmpty());
    if (!visible) {
        return;
    }
    position = {place.left, place.top};
    size = {place.GetWidth(), place.GetHeight()};
    // Place adds a layout for each visible button, so the old ones must go first or they would
    // pile up. UpdateSpecialButtons also relies on an empty list meaning that nothing is placed
    // yet.
    DeleteLayouts();
    UpdateStandardButtons();
    UpdateSpecialButtons();
}

void YCaptionPanel::UpdateStandardButtons()
{
    const YControl& window = *parent;
    const YCaptionFlags flags = window.IsWindow() ? window.captionFlags : YCaptionFlags{};
    const bool canMaximize =
        !window.collapsed && !window.IsEmbedded() && window.resizableX && window.resizableY;

    using Self = YCaptionPanel;
    // The order of these calls is the order on screen, from the right edge inwards: close,
    // maximize, minimize, collapse, help.
    UpdateStandardButton<&Self::OnCloseClick>(closeButton, flags.close, "Close", YStdIcon::Close);
    UpdateStandardButton<&Self::OnMaximizeClick>(
        maximizeButton, flags.maximize && canMaximize, "Maximize", YStdIcon::Maximize);
    UpdateStandardButton<&Self::OnMinimizeClick>(
        minimizeButton, flags.minimize && window.CanMinimize(), "Minimize", YStdIcon::Minimize);
    UpdateStandardButton<&Self::OnCollapseClick>(
        collapseButton, window.collapsable, "Collapse", YStdIcon::Collapse);
    UpdateStandardButton<&Self::OnHelpClick, &Self::OnHelpRightClick>(
        helpButton, window.captionFlags.help && !window.useParentHelp, "Help", YStdIcon::Help);

    // Null until maximizing was first wanted.
    if (maximizeButton) {
        maximizeButton->SetSwitched(window.HasNativeWindow() && window.IsMaximized());
    }
}

template <auto action, auto rightAction>
void YCaptionPanel::UpdateStandardButton(
    YButton*& button, bool isWanted, const char* buttonName, YStdIcon icon)
{
    // Made when first wanted and afterwards only hidden, so the handlers are added just once.
    if (isWanted && !button) {
        button = &Add<YButtonInCaption>(buttonName, YContentData::CreateWithStdIcon(icon));
        button->OnClick.AddHandler<action>(this);
        button->OnRightClick.AddHandler<rightAction>(this);
    }
    if (button) {
        button->SetVisible(isWanted);
        Place(*button);
    }
}

void YCaptionPanel::UpdateSpecialButtons()
{
    // Runs backwards because each button goes to the right of the room still free: of three
    // records, 2 is placed first and 0 ends up leftmost, so the list reads from left to right.
    for (int32_t index = parent->captionButtons.GetCount(); index-- > 0;) {
        YCaptionButton& record = *parent->captionButtons[index];
        YSpecialButton& button = GetOrAddButton(*this, record);
        // Renewed each time, since a record's index shifts when others come or go.
        button.name = FormatText("Button{0}", index);
        button.FollowRecord();
        // Taken before the button is placed, so the gap lies between it and its right neighbour.
        // With nothing placed yet there is nothing to separate.
        if (record.visible && record.separatorBefore && !layouts.IsEmpty()) {
            AddLayout<YLayoutOccupyBorder>(0, 0, kSeparatorWidth, 0);
        }
        Place(button);
    }
}

// The window was measured before its buttons were made.
void YCaptionPanel::Place(YButton& button)
{
    // A hidden button gets no layout and so takes up no room.
    if (button.visible) {
        button.SetDefaultSize();
        button.UpdateMinimalSize();
        AddLayout<YLayoutRight>().PlaceControl(button);
    }
}

// ---- What they do

void YCaptionPanel::OnMaximizeClick() { parent->IsMaximized() ? parent->Restore() : parent->Maximize(); }

void YCaptionPanel::OnHelpClick() { OnCaptionHelpClick(*parent); }
void YCaptionPanel::OnHelpRightClick() { OnCaptionHelpRightClick(*parent); }

void YCaptionPanel::OnDoubleClick()
{
    // Collapsing goes before maximizing when a control could do both.
    if (parent->collapsable) {
        OnCollapseClick();
    } else if (parent->IsWindow() && parent->captionFlags.maximize && !parent->IsEmbedded()) {
        OnMaximizeClick();
    }
}
