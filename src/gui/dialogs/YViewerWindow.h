#pragma once

#include "gui/dialogs/ButtonRows.h"
#include "gui/window/YControl.h"

// Shows one content, mostly a document, in a viewer above an OK button.
class YViewerWindow : public YControl {
public:
    YViewerWindow(YControl* ownerControl, const YString& name, YContentRef shown, const YString& title = {},
        YWindowKind kind = YWindowKind::Normal);

    YOkCancelButtonRow buttonRow; // without Cancel; more buttons may go into its layout
};
