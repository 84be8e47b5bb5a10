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
        row.cancel = &layout.Add<YButton>("cancelbutton", YStdButton::Cancel);
    }
    return row;
}
