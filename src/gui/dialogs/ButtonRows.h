#pragma once

#include <cstdint>

class YButton;
class YControl;
class YLayout;
class YString;
enum class YModalValue : int32_t;

// The rows of buttons along the bottom that windows end with. The first two are laid out after the layouts
// that the window has already, so they are made before whatever takes the rest. A window with a Cancel button
// outlasts a look into another program, which would cost what was entered.

enum class YCancelButton { Without, With };

struct YOkCancelButtonRow {
    YLayout* layout = nullptr;
    YButton* ok = nullptr; // the window's default
    YButton* cancel = nullptr;
};
YOkCancelButtonRow CreateOkCancelButtonRow(YControl& window, YCancelButton cancel = YCancelButton::With);

struct YCloseButtonRow {
    YLayout* layout = nullptr;
    YButton* close = nullptr; // the window's default; it ends it as cancelled
};
YCloseButtonRow CreateCloseButtonRow(YControl& window);

enum class YEnterKey { Accepts, DoesNothing };

// Two icons without text. This row takes the bottom edge even from earlier layouts.
void CreateOkCancelIconButtonRow(YControl& window, YEnterKey enter = YEnterKey::Accepts);

// For rows of a window's own: the icon of OK or of Cancel, which ends the window with that result.
YButton& AddIconButton(YLayout& row, const YString& name, YModalValue result);
