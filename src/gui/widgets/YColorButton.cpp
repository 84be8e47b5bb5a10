/*
 * Draws a colour swatch inside a button and keeps that colour in XML as hex text. The colour sits
 * in a storage that may be bound to a variable, so painting, storing and loading go through the
 * same value.
 */
#include "gui/widgets/YColorButton.h"

#include "core/text/ColorText.h"
#include "gfx/YDrawer.h"
#include "gui/window/YStyle.h"
#include "io/xml/YXMLItem.h"

static constexpr YSize kLeastRoom{32, 16}; // in the style's units
static constexpr YSize kMargin{4, 4};

YColorButton::YColorButton(YControl* parent, const YString& name, const YValueStorage<YColor>& source)
    : YButton(parent, name)
    , color(source)
{
}

void YColorButton::SetColor(const YValueStorage<YColor>& source)
{
    const YWindowLock lock(*this);
    if (color.Bind(source)) {
        Repaint();
    }
}

YSize YColorButton::GetMinimalContentSize()
{
    return {GetStyle().ScaleX(kLeastRoom.x), GetStyle().ScaleY(kLeastRoom.y)};
}

void YColorButton::Paint(YDrawer& drawer)
{
    // The swatch moves with the pressed look, and a button too small for the margins draws none.
    const YRect swatch = innerRect.MovedBy(GetStyle().GetPressedOffset(*this)).ShrunkBy(kMargin);
    if (swatch.IsEmpty()) {
        return;
    }
    const YColor outline = GetColor(YStdColor::Shape);
    YColor fill = color.Get();
    // The colour's own alpha is ignored, so that the fill is as opaque as its outline.
    fill.alpha = outline.alpha;
    drawer.Rectangle(swatch, outline, YColorOp::Alphablend);
    drawer.FillRectangle(swatch.ShrunkBy({1, 1}), fill, YColorOp::Alphablend);
}

void YColorButton::LoadFromXml(const YXMLItem& item)
{
    YButton::LoadFromXml(item);
    ReadColor(item);
}

bool YColorButton::StoreState(YXMLItem& item)
{
    // Calls YControl and passes over YButton, so neither content nor switched state is stored;
    // LoadState matches it.
    YControl::StoreState(item);
    item.SetAttribute("color", ColorToHexText(color.Get()));
    return true;
}

void YColorButton::LoadState(YXMLItem& item)
{
    YControl::LoadState(item);
    ReadColor(item);
}

void YColorButton::ReadColor(const YXMLItem& item)
{
    // Without the attribute the current colour is read back.
    SetColor(ColorFromHexText(item.GetAttribute("color", ColorToHexText(color.Get()))));
}
