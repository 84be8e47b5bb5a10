#pragma once

#include "gui/widgets/YColorSetting.h"
#include "gui/widgets/YStatic.h"

// A swatch of one colour, perhaps with a content on it. Its fields show at the next paint.
class YColorBox : public YStatic {
public:
    YColorBox(YControl* parent, const YString& name, YContentRef shown = {}, YWidth width = YWidth::Growing);

    YSize GetMinimalContentSize() override;
    void Paint(YDrawer& drawer) override;

    YColorSetting colorSetting;
    uint8_t opacity = 255;
    int32_t cornerRadius = 0;
    int32_t inset = 0;
};
