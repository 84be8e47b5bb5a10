#include "gui/widgets/YStatic.h"

#include "gui/layout/YLayoutGrid.h"

YStatic::YStatic(YControl* parent, const YString& name, YContentRef shown, YWidth width)
    : YControlContent(parent, name, std::move(shown))
{
    controlType = YControlType::Static;
    tabStop = false;
    passive = true;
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

YLayout& GetOrAddForm(YControl& parent)
{
    if (parent.layouts.IsEmpty()) {
        parent.AddLayout<YLayoutGrid>(2);
    }
    return *parent.layouts[parent.layouts.GetCount() - 1];
}

YStatic& AddControlWithLabel(YControl& parent, YContentRef label, YControl& control)
{
    const YWindowLock lock(parent);
    YLayout& form = GetOrAddForm(parent);

    YStatic& shown = parent.Add<YStatic>(control.GetName() + "Label", std::move(label));
    shown.layoutRatio = {0, 0};
    form.PlaceControl(shown);

    control.layoutRatio.x = 100;
    control.linkedControl = &shown;
    form.PlaceControl(control);
    return shown;
}
