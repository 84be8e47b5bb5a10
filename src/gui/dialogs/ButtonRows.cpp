/*
 * Builds button rows in a layout at the bottom of a window and settles what Enter and a loss of
 * focus do there. The standard rows return pointers to their parts for the caller to adjust, while
 * the icon row is finished by itself and gets its buttons from AddIconButton.
 */
#include "gui/dialogs/ButtonRows.h"

#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"

YOkCancelButtonRow CreateOkCancelButtonRow(YControl& window, YCancelButton cancel)
{
    YLayout& layout = window.AddLayout<YLayoutBottom>();
    YOkCancelButtonRow row{&layout, &layout.Add<YButton>("okbutton", YStdButton::Ok)};
    row.ok->minClientSize.y = 20;
    row.ok->SetDefault();
    if (cancel == YCancelButton::With) {
        // Without a Cancel button this pointer stays null, and the window's closeOnFocusLoss is
        // left as it was.
        row.cancel = &layout.Add<YButton>("cancelbutton", YStdButton::Cancel);
        window.closeOnFocusLoss = false;
    }
    return row;
}

YCloseButtonRow CreateCloseButtonRow(YControl& window)
{
    YLayout& layout = window.AddLayout<YLayoutBottom>();
    YButton& close = layout.Add<YButton>("closebutton", YStdButton::Close);
    close.SetDefault();
    return {&layout, &close};
}

void CreateOkCancelIconButtonRow(YControl& window, YEnterKey enter)
{
    const YWindowLock lock(window);
    YLayout& layout = window.AddLayout<YLayoutBottom>();
    window.MoveLastLayoutTo(0);

    YButton& ok = AddIconButton(layout, "buttonok", YModalValue::OK);
    if (enter == YEnterKey::Accepts) {
        ok.SetDefault();
    }
    AddIconButton(layout, "buttoncancel", YModalValue::Cancel);
}

YButton& AddIconButton(YLayout& row, const YString& name, YModalValue result)
{
    // Any result but OK gets the Cancel icon.
    const YStdIcon icon = result == YModalValue::OK ? YStdIcon::OK : YStdIcon::Cancel;
    YButton& button = row.Add<YButton>(name, YContentData::CreateWithStdIcon(icon));
    button.modalValue = result;
    button.SetDefaultSize();
    if (result == YModalValue::Cancel) {
        // The window is reached through the button, which therefore has to be in its row by now.
        button.root->closeOnFocusLoss = false;
    }
    return button;
}
