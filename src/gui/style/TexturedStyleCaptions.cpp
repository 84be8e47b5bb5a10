// How a textured style paints frames with a caption, and gives them their buttons.

#include "gfx/YTextLayout.h"
#include "gui/style/YCaptionPanel.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YControl.h"

namespace {

constexpr int32_t kLongestKeptCaption = 240; // in the style's units: a long name does not widen its window

YRect CentredOn(const YRect& rectangle, int32_t width)
{
    // Half of the spare width goes off each side. For 40 in a rectangle of 100 that is 30 on the
    // left and 30 on the right.
    return rectangle.ShrunkBy({(rectangle.GetWidth() - width) / 2, 0});
}

// A long text ends before the buttons.
YRect PlaceCaptionText(const YCaptionImages& caption, const YRect& panel, const YRect& free, int32_t width)
{
    YRect place = panel;
    place.right = std::min(place.right, free.right);
    // Centring is tried first in the space that the buttons leave: a text of 80 in a free width of
    // 200 starts 60 from its left. If that place sticks out of the panel, the text is centred on
    // the panel instead. Text that does not fit starts at the panel's left edge.
    if (caption.centresText && free.GetWidth() > width) {
        const YRect centred = CentredOn(free, width);
        place = centred.ClippedTo(panel) == centred ? centred : CentredOn(panel, width);
    }
    return place.MovedBy({0, caption.textOffset});
}

} // namespace

YRect YTexturedStyle::GetCaptionPanelRect(const YControl& control) const
{
    const YCaptionImages* const caption = images.GetCaptionImages(control.controlType, control.captionType);
    if (!caption) {
        // The empty rectangle is how PrepareControl learns that a control has no caption.
        return {};
    }
    // The four members serve as margins here, not as a rectangle. A control 300 wide with a right
    // margin of 5 has its panel end at 294, the last pixel that belongs to it.
    const YRect& borders = caption->contentBorders;
    return {borders.left, borders.top, control.GetEffectiveSize().x - 1 - borders.right,
        caption->stripHeight - 1 - borders.bottom};
}

YSize YTexturedStyle::GetMinimalControlSize(const YControl& control) const
{
    const YSize least = YBaseStyle::GetMinimalControlSize(control);
    const YCaptionImages* const caption = images.GetCaptionImages(control.controlType, control.captionType);
    if (!caption) {
        return least;
    }
    const int32_t text = control.GetStyle().GetStdFont(caption->font).GetTextWidth(control.caption);
    // The strip must hold both margins, the buttons and the text, but text counts for no more than
    // the zoomed limit. A longer caption is shortened when it is drawn.
    const int32_t strip = caption->contentBorders.left + std::min(text, ScaleX(kLongestKeptCaption))
        + YCaptionPanel::MeasureButtons(control) + caption->contentBorders.right;
    // The 0 leaves the height to the base style's answer.
    return Larger(least, {SubtractBorderSize(control, YAxis::Horizontal, strip), 0});
}

void YTexturedStyle::PrepareControl(YControl& control)
{
    YBaseStyle::PrepareControl(control);
    const YRect place = GetCaptionPanelRect(control);
    // A control may be prepared more than once. A panel from an earlier time is updated, even when
    // the place is now empty, and a new one is added only where there is a caption to fill.
    if (YCaptionPanel* const panel = YCaptionPanel::Find(control)) {
        panel->UpdateButtons(place);
    } else if (!place.IsEmpty()) {
        control.Add<YCaptionPanel>().UpdateButtons(place);
    }
}

// Find gives null for a control without a panel, and deleting null does nothing.
void YTexturedStyle::ReleaseControl(YControl& control) { delete YCaptionPanel::Find(control); }

YControl* YTexturedStyle::GetSpecialCaptionButtons(YCaptionButton& button)
{
    return YCaptionPanel::FindButton(button);
}

void YTexturedStyle::DrawFramedBackground(
    const YImageSet& body, const YCaptionImages& caption, YControl& control, YDrawer& drawer)
{
    const YVisualState state = control.GetVisualState();
    YRect bodyRect = GetControlRect(control);
    const YRect strip{0, 0, bodyRect.right, caption.stripHeight - 1};
    if (caption.bodyStartsBelow) {
        // The strip's last row is stripHeight - 1, so the body starts right below it. Otherwise
        // the body reaches up behind the strip, which is why it is drawn first.
        bodyRect.top = caption.stripHeight;
    }
    DrawImageSet(body, drawer, bodyRect, state);
    DrawImageSetTop(caption, drawer, strip, state);

    const YRect place = GetCaptionPanelRect(control);
    const YCaptionPanel* const panel = YCaptionPanel::Find(control);
    // Without a panel there are no buttons, and the text may use the whole place.
    DrawCaptionText(caption, control, drawer, place, panel ? panel->GetFreeRect() : place);
}

void YTexturedStyle::DrawCaptionText(
    const YCaptionImages& caption, YControl& control, YDrawer& drawer, const YRect& panel, const YRect& free)
{
    // Puts the former clip back on each way out, the early return included.
    const RestoreDrawerClip restore(drawer);
    YRect clip = drawer.GetClipRect();
    // Keeps long content from running under the buttons; the other three sides stay as they were.
    clip.right = std::min(clip.right, free.right);
    if (clip.IsEmpty()) {
        return;
    }
    drawer.SetClipRect(clip);

    const YColor color = ScaleByState(caption.textColor, control.GetVisualState());
    if (control.captionContent) {
        // A copy, so the caption's font, colour and alignment do not end up in the control's own
        // content.
        YContentData content = *control.captionContent;
        content.font = static_cast<int32_t>(caption.font);
        content.colorIndex = -1;
        content.color = color;
        content.alignment = YAlignment::LeftCenter;
        const YContentPainter painter(content, drawer);
        painter.Draw(PlaceCaptionText(caption, panel, free, painter.ComputeSize().x));
    } else {
        YFont& font = GetStdFont(caption.font);
        const YRect place = PlaceCaptionText(caption, panel, free, font.GetTextWidth(control.caption));
        // Plain text is shortened to the width of its place, whereas the content above is only cut
        // off by the clip.
        drawer.AlignedTextOut(font, place, ShortenLine({control.caption, font}, place.GetWidth()),
            TextSingleLine | TextVCenter, color, caption.textOp);
    }
}
