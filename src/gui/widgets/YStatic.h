#pragma once

#include "gui/window/YControlContent.h"

// Whether a control takes a share of the free width of its layout.
enum class YWidth { Fixed, Growing };

// A label.
class YStatic : public YControlContent {
public:
    YStatic(YControl* parent, const YString& name, YContentRef shown = {}, YWidth width = YWidth::Fixed);
    YStatic(YControl* parent, const YString& name, const YString& text, YWidth width = YWidth::Fixed);
};

// A text that wraps to the width it gets.
class YStaticMultiLine : public YStatic {
public:
    YStaticMultiLine(YControl* parent, const YString& name, const YString& text = {},
        uint8_t textFlags = YContentData::kTextCentered);
};

// Places a new label and then the control, a child of the form's owner.
YStatic& AddControlWithLabel(YLayout& form, YContentRef label, YControl& control);
