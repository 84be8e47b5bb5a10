#pragma once

#include "gui/widgets/YButton.h"

// An entry of a window of choices: an icon, and beside it a bold title above an explanation. Both are markup.
class YButtonWithInfo : public YButton {
public:
    YButtonWithInfo(YControl* parent, const YString& name, const YString& title, const YString& explanation,
        std::optional<YStdIcon> icon = {});
};
