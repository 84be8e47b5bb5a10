/*
 * Builds a top-level window around one viewer, which fills the client area above a row with only
 * OK. An empty title is replaced by a translated general one.
 */
#include "gui/dialogs/YViewerWindow.h"

#include "core/text/Translation.h"
#include "gui/widgets/YScroller.h"

YViewerWindow::YViewerWindow(
    YControl* ownerControl, const YString& name, YContentRef shown, const YString& title, YWindowKind kind)
    : YControl(nullptr, name)
{
    MakeTopLevelWindow(ownerControl, title.IsEmpty() ? TranslateText("Information") : title, kind);

    YViewer& viewer = Add<YViewer>("viewer", std::move(shown), YViewerSize::FitsText);
    viewer.SetControlType(YControlType::NoBackground);
    SetClientControl(&viewer);
    buttonRow = CreateOkCancelButtonRow(*this, YCancelButton::Without);
}
