/*
 * Runs a colour editor as a modal window from the button's click. While it runs, each change in
 * the editor is copied to the button, and at the end the button takes the editor's colour or the
 * one it showed before.
 */
#include "gui/dialogs/YColorSelectButton.h"

#include "core/text/Translation.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/dialogs/YColorEditor.h"

void YColorSelectButton::Click(YPoint windowPoint)
{
    const YControlWatch self(this);
    YColorButton::Click(windowPoint);
    if (!self) {
        return;
    }
    ReleaseParentCapture(); // the release that clicked would give it up only after the run
    const YColor former = GetShownColor();

    YColorEditor editor(nullptr, (hasOwnName ? name : YString()) + "Editor");
    editor.MakeTopLevelWindow(this, TranslateText("Select a color"), YWindowKind::Normal);
    editor.controlType = YControlType::Window;
    editor.captionType = YCaptionType::Normal;
    CreateOkCancelIconButtonRow(editor);
    editor.SetColor(former);
    editor.OnChange.AddHandler<&YColorSelectButton::OnEditorChange>(this);

    const bool isAccepted = editor.ShowModal(this) == YModalValue::OK;
    // The button may be gone after the modal run, so the watch is asked again before anything is
    // written to it.
    if (self) {
        SetColor(isAccepted ? editor.GetColor() : former);
        PostChange();
    }
}

void YColorSelectButton::OnEditorChange(YOnNotifyParams& change)
{
    SetColor(static_cast<YColorEditor*>(change.sender)->GetColor());
    PostChange();
}
