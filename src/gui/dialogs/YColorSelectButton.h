#pragma once

#include "gui/widgets/YColorButton.h"

// A colour button whose click opens the colour editor. It follows that editor at once, and goes back unless
// the user confirms. Each change posts OnChange, and so does the end in any case.
class YColorSelectButton : public YColorButton {
public:
    using YColorButton::YColorButton;

    void Click(YPoint windowPoint = {}) override;

private:
    void OnEditorChange(YOnNotifyParams& change);
};
