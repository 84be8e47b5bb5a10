/*
 * Answers a drawer's questions about looks by turning plain indices into the style's own types and
 * asking the style. The visual state is read once, at construction, so a control that changes
 * meanwhile is drawn in its earlier state unless SetState is called.
 */
#include "gui/window/YDrawerUsingStyle.h"

#include "gui/window/YControl.h"
#include "gui/window/YStyle.h"

YDrawerUsingStyle::YDrawerUsingStyle(const YControl& control, YBitmap* target)
    : YDrawerToYBitmap(target)
    , style(control.GetStyle())
    , control(&control)
    , state(control.GetVisualState())
{
    if (control.styledContentRendering) {
        contentRendering = style.GetContentRendering(control);
    }
}

YDrawerUsingStyle::YDrawerUsingStyle(YStyle& style, YBitmap* target)
    : YDrawerToYBitmap(target)
    , style(style)
{
}

YBitmap* YDrawerUsingStyle::GetStdIcon(int32_t index) { return &style.GetStdIcon(YStdIcon{index}); }
YBitmap* YDrawerUsingStyle::GetStdBitmap(int32_t index) { return &style.GetStdBitmap(YStdBitmap{index}); }

YFont* YDrawerUsingStyle::GetStdFont(int32_t index)
{
    // A negative index asks for the control's own font: -1 gives control->font, while 2 gives
    // YStdFont{2} for whichever control. Without a control the own font is Normal.
    const YStdFont ownFont = control ? control->font : YStdFont::Normal;
    return &style.GetStdFont(index < 0 ? ownFont : YStdFont{index});
}

YColor YDrawerUsingStyle::GetColor(int32_t index) { return style.GetColor(YStdColor{index}, control, state); }
int32_t YDrawerUsingStyle::GetStdMetric(int32_t index) { return style.GetStdMetric(YStdMetric{index}); }

int32_t YDrawerUsingStyle::GetContentAlpha()
{
    return style.GetStdMetric(state.enabled ? YStdMetric::AlphaEnabled : YStdMetric::AlphaDisabled);
}

int32_t YDrawerUsingStyle::ScaleX(int32_t length) { return style.ScaleX(length); }
int32_t YDrawerUsingStyle::ScaleY(int32_t length) { return style.ScaleY(length); }
