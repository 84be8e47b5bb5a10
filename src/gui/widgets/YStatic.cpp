/*
 * Sets up text labels that take no focus and pairs a label with the control it describes. The
 * constructors pass their content to the first YStatic constructor, which sets the flags and the
 * layout ratio.
 */
#include "gui/widgets/YStatic.h"

#include "gui/layout/YLayout.h"

YStatic::YStatic(YControl* parent, const YString& name, YContentRef shown, YWidth width)
    : YControlContent(parent, name, std::move(shown))
{
    controlType = YControlType::Static;
    tabStop = false;
    passive = true;
    // A growing label keeps the ratio it already has.
    if (width == YWidth::Fixed) {
        layoutRatio.x = 0;
    }
    SetDefaultSize();
}

YStatic::YStatic(YControl* parent, const YString& name, const YString& text, YWidth width)
    : YStatic(parent, name, YContentData::CreateWithText(text), width)
{
}

YStaticMultiLine::YStaticMultiLine(
    YControl* parent, const YString& name, const YString& text, uint8_t textFlags)
    : YStatic(parent, name, YContentData::CreateWithText(text, textFlags & ~YContentData::kTextSingleLine),
        YWidth::Growing)
{
}

YStatic& AddControlWithLabel(YLayout& form, YContentRef label, YControl& control)
{
    const YWindowLock lock(form.owner);
    YStatic& shown = form.owner.Add<YStatic>(control.GetName() + "Label", std::move(label));
    shown.layoutRatio = {0, 0};
    // The label goes into the layout before its control, and linkedControl ties the two together.
    form.PlaceControl(shown);

    control.layoutRatio.x = 100;
    control.linkedControl = &shown;
    form.PlaceControl(control);
    return shown;
}
