/*
 * Paints a header in layers: up to four edges one pixel wide, a gradient in the space they leave,
 * and the static content on top. A left press goes to OnPress instead of the base class, and the
 * cursor is that of a link unless the panel is passive. The two variants preset the gradient's
 * colours, the red one its text as well.
 */
#include "gui/widgets/YPanelGradient.h"

#include "gfx/YDrawer.h"

namespace {

YColor ColorOf(YDrawer& drawer, YPanelGradient::Tone tone)
{
    YColor color = drawer.GetColor(tone.color);
    // Alpha stays as it is. The clamp comes before the cast because a byte cannot hold the
    // product: 200 at brightness 1.5 gives 300 and is stored as 255.
    for (uint8_t* channel : {&color.red, &color.green, &color.blue}) {
        *channel = static_cast<uint8_t>(std::clamp(*channel * tone.brightness, 0.0f, 255.0f));
    }
    return color;
}

} // namespace

YPanelGradient::YPanelGradient(YControl* parent, const YString& name, YContentRef shown)
    : YStatic(parent, name, std::move(shown), YWidth::Growing)
{
    controlType = YControlType::NoBackground;
}

void YPanelGradient::Paint(YDrawer& drawer)
{
    YRect rest = styleClientRect;
    // Returns the width used, by which the caller shrinks the rest. Each later edge starts from
    // that smaller rest, so no corner is blended twice: with a left edge at x 0, the top edge
    // begins at x 1.
    const auto drawEdge = [&drawer](const std::optional<Tone>& edge, const YRect& line) {
        if (edge) {
            drawer.FillRectangle(line, ColorOf(drawer, *edge), YColorOp::Alphablend);
        }
        return edge ? 1 : 0;
    };
    rest.left += drawEdge(leftEdge, {rest.left, rest.top, rest.left, rest.bottom});
    rest.top += drawEdge(topEdge, {rest.left, rest.top, rest.right, rest.top});
    rest.right -= drawEdge(rightEdge, {rest.right, rest.top, rest.right, rest.bottom});
    rest.bottom -= drawEdge(bottomEdge, {rest.left, rest.bottom, rest.right, rest.bottom});

    YColor from = ownTop.alpha != 0 ? ownTop : ColorOf(drawer, top);
    YColor to = ownBottom.alpha != 0 ? ownBottom : ColorOf(drawer, bottom);
    // Alpha has served to tell a set colour from an unset one; the gradient itself is opaque.
    from.alpha = to.alpha = 255;
    drawer.FillRectangleGradient(rest, from, to, YGradientDirection::TopToBottom, YColorOp::Alphablend);
    YStatic::Paint(drawer);
}

bool YPanelGradient::HandleEvent(const YSystemEvent& event)
{
    if (event.type != YEventType::LeftDown) {
        return YStatic::HandleEvent(event);
    }
    OnPress();
    return false;
}

YStdCursor YPanelGradient::NonClientHitTest(YPoint point, YCursor*& ownCursor)
{
    return passive ? YStatic::NonClientHitTest(point, ownCursor) : YStdCursor::Link;
}

YPanelGradientRed::YPanelGradientRed(YControl* parent, const YString& name, YContentRef shown)
    : YPanelGradient(parent, name, std::move(shown))
{
    ownTop = {.blue = 32, .green = 32, .red = 128, .alpha = 255};
    ownBottom = {.red = 64, .alpha = 255};

    YContentData& text = content.MakeWritable();
    // With no colour index, the explicit white counts.
    text.colorIndex = -1;
    text.color = {255, 255, 255, 255};
    text.SetBorder(5, 5);
}

YPanelGradientBlack::YPanelGradientBlack(YControl* parent, const YString& name, YContentRef shown)
    : YPanelGradient(parent, name, std::move(shown))
{
    ownTop = {64, 64, 64, 255};
    // Black needs its alpha: at 0 it would count as unset and the tone would be used.
    ownBottom = {.alpha = 255};
}
