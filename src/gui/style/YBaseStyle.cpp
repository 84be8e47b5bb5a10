/*
 * Answers questions about colours, borders, captions and sizes from the style's tables, adjusted
 * to one control. Borders come through GetBorder, which is where a control with styleBorderMetrics
 * gets other values than its type would give. PrepareControl has to run before GetColor is asked
 * about a control, because it stores the inversion that GetColor reads.
 */
#include "gui/style/YBaseStyle.h"

#include "gfx/ColorOperations.h"
#include "gfx/Shading.h"
#include "gui/window/YControl.h"

YColor YBaseStyle::GetColor(YStdColor color, const YControl* control, YVisualState state) const
{
    // Without a control the state is ignored as well, and the table's colour comes back unscaled.
    if (!control) {
        return colors[color];
    }
    YColor result = ScaleByState(colors[color], state);
    const bool isInverted = control->styledContentRendering != control->parentDrawsBackground;
    if (color < YStdColor::Red) {
        return isInverted ? InvertValue(result) : result;
    }
    // Red, green and blue follow the brightness of the text.
    const int textValue = GetValue(colors[YStdColor::Text]);
    // Two thirds of the colour's own value plus one third of the text's, which is turned round
    // when inverted. A value of 240 with a text value of 30 gives 160 + 10 = 170, or 160 + 75 =
    // 235 inverted. Values up to 255 give at most 170 + 85 = 255, so the cast loses nothing.
    const int value = 2 * GetValue(result) / 3 + (isInverted ? 255 - textValue : textValue) / 3;
    HSVToColor(result, GetHue(result), GetSaturation(result), static_cast<uint8_t>(value));
    return result;
}

uint8_t YBaseStyle::GetContentRendering(const YControl& control) const
{
    return contentRendering[control.controlType].textShadowAlpha;
}

void YBaseStyle::AddCaptionOffset(const YControl& control, YRect& rectangle) const
{
    if (control.captionType != YCaptionType::None) {
        rectangle.top = GetCaptionHeight(control);
    }
}

int32_t YBaseStyle::AddBorderSize(const YControl& control, YAxis axis, int32_t length) const
{
    const YSize frame = GetBorder(control, YBorderKind::Frame);
    return length + 2 * (axis == YAxis::Vertical ? frame.y : frame.x);
}

int32_t YBaseStyle::SubtractBorderSize(const YControl& control, YAxis axis, int32_t length) const
{
    return length - AddBorderSize(control, axis, 0);
}

void YBaseStyle::ComputeClientRect(const YControl& control, YRect& innerRect, YRect& clientRect) const
{
    innerRect = GetControlRect(control).ShrunkBy(GetBorder(control, YBorderKind::Frame));
    clientRect = GetControlRect(control).ShrunkBy(GetBorder(control, YBorderKind::Content));
    // Must follow the shrinking: it overwrites the top, so the caption height replaces the upper
    // border instead of adding to it.
    AddCaptionOffset(control, innerRect);
    AddCaptionOffset(control, clientRect);
}

YSize YBaseStyle::ClientToWindowSize(const YControl& control, YSize clientSize, YBorderKind border) const
{
    const YSize edge = GetBorder(control, border);
    // A caption takes the place of the upper edge only. A client of 200 x 100 with edges of 4
    // becomes 208 x 108, or 208 x 128 under a caption of 24.
    const int32_t top = control.captionType != YCaptionType::None ? GetCaptionHeight(control) : edge.y;
    return clientSize + YSize{2 * edge.x, top + edge.y};
}

bool YBaseStyle::IsPointInside(const YControl& control, YPoint point) const
{
    return control.visibleRect.Contains(point);
}

bool YBaseStyle::IsInCaption(const YControl& control, YPoint point) const
{
    return point.y < (control.captionType != YCaptionType::None
                   ? GetCaptionMetric(control.controlType, control.captionType, false)
                   : GetBorder(control, YBorderKind::Content).y);
}

YSize YBaseStyle::GetMinimalControlSize(const YControl& control) const
{
    const YSize frame = GetBorder(control, YBorderKind::Frame);
    return controlSizes[control.controlType].minimal - frame - frame;
}

YSize YBaseStyle::GetDefaultControlSize(const YControl& control) const
{
    const ControlSizes& sizes = controlSizes[control.controlType];
    return Larger(sizes.usual, sizes.minimal);
}

YSize YBaseStyle::GetCaptionSize(const YControl& control) const
{
    return {0,
        control.captionType != YCaptionType::None ? GetCaptionHeight(control)
                                                  : 2 * GetBorder(control, YBorderKind::Content).y};
}

void YBaseStyle::PrepareControl(YControl& control)
{
    std::optional<bool> inverted;
    // The nearest control whose type has a setting decides, starting with the control itself; if
    // none has one, the result is false. It is stored, so a later change of parent counts only
    // after another call.
    for (const YControl* deciding = &control; deciding && !inverted; deciding = deciding->parent) {
        inverted = contentRendering[deciding->controlType].inverted;
    }
    control.styledContentRendering = inverted.value_or(false);
}

void YBaseStyle::ControlSizes::Raise(YSize needed)
{
    usual = Larger(usual, needed);
    minimal = Larger(minimal, needed);
}

YRect YBaseStyle::GetControlRect(const YControl& control)
{
    // Right and bottom are inclusive: a size of 100 x 20 gives {0, 0, 99, 19}.
    const YSize size = control.GetEffectiveSize();
    return {0, 0, size.x - 1, size.y - 1};
}

YColor YBaseStyle::ScaleByState(YColor color, YVisualState state) const
{
    const float factor = (state.enabled ? 1 : stateAlpha.disabled) * (state.focused ? stateAlpha.focused : 1)
        * (state.hot ? stateAlpha.hot : 1) * (state.pressed ? stateAlpha.pressed : 1);
    // The factors multiply and may exceed 1: alpha 200 with 0.5 and 1.2 gives 120. Without the
    // clamp, a product above 255 would not fit the cast.
    color.alpha = static_cast<uint8_t>(std::clamp(color.alpha * factor, 0.0f, 255.0f));
    return color;
}

YSize YBaseStyle::GetBorder(const YControl& control, YBorderKind border) const
{
    return control.styleBorderMetrics
        ? YSize{metrics[YStdMetric::WindowBorderSizeX], metrics[YStdMetric::WindowBorderSizeY]}
        : GetBorderSize(control.controlType, border);
}

int32_t YBaseStyle::GetCaptionHeight(const YControl& control) const
{
    return GetCaptionMetric(control.controlType, control.captionType, control.styleBorderMetrics);
}
