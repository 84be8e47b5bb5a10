#pragma once

class YButton;
class YControl;
class YLayout;

// The rows of buttons along the bottom that windows end with. They are laid out after the layouts that the
// window has already, so they are made before whatever takes the rest.

enum class YCancelButton { Without, With };

struct YOkCancelButtonRow {
    YLayout* layout = nullptr;
    YButton* ok = nullptr; // the window's default
    YButton* cancel = nullptr;
};
YOkCancelButtonRow CreateOkCancelButtonRow(YControl& window, YCancelButton cancel = YCancelButton::With);
