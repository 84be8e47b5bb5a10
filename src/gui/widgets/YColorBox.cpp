/*
 * Paints a rectangle of one colour, with square or rounded corners, and then the static content
 * over it if there is one. The style's background is switched off, so the swatch is the whole
 * look.
 */
#include "gui/widgets/YColorBox.h"

#include "gfx/Shading.h"
#include "gfx/YDrawer.h"
#include "values/ContentQueries.h"

YColorBox::YColorBox(YControl* parent, const YString& name, YContentRef shown, YWidth width)
    : YStatic(parent, name, std::move(shown), width)
{
    controlType = YControlType::NoBackground;
    SetDefaultSize();
}

YSize YColorBox::GetMinimalContentSize()
{
    // Without content, one pixel is enough and the layout decides the size.
    return ShowsAnything(*GetContent()) ? YStatic::GetMinimalContentSize() : YSize{1, 1};
}

void YColorBox::Paint(YDrawer& drawer)
{
    const YRect swatch{
        innerRect.left + inset, innerRect.top + inset, innerRect.right - inset, innerRect.bottom - inset};
    // The box's own opacity and the drawer's content alpha both weaken the colour.
    YColor color = ScaleAlpha(colorSetting.Resolve(drawer), opacity);
    color = ScaleAlpha(color, static_cast<uint8_t>(drawer.GetContentAlpha()));
    if (cornerRadius != 0) {
        drawer.FillRoundRectangle(swatch, cornerRadius, color, YColorOp::Alphablend);
    } else {
        drawer.FillRectangle(swatch, color, YColorOp::Alphablend);
    }
    if (ShowsAnything(*GetContent())) {
        YStatic::Paint(drawer);
    }
}
