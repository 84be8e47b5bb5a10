/*
 * Builds a form with an optional notice on top, an e-mail field and a large text field, and hands
 * out what was typed. The constructor makes all the controls, so both getters work from then on.
 * They return references, so a caller that needs the text after the window has gone must copy it,
 * as AskForNote does.
 */
#include "editor/settings/YNoteWindow.h"

#include "core/text/Translation.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YStatic.h"

YNoteWindow::YNoteWindow(YControl* ownerControl, const YString& name, const YString& title, YContentRef info)
    : YWindow(name, title.IsEmpty() ? TranslateText("Enter your note") : title)
{
    SetOwner(ownerControl);
    saveSubControlState = false;

    if (info) {
        YStatic& shown = AddLayout<YLayoutTop>().Add<YStaticMultiLine>("info");
        shown.SetContent(std::move(info));
        shown.plastic = true;
    }

    auto& grid = AddLayout<YLayoutGrid>(2);
    emailEdit = &Add<YEdit>("email");
    emailEdit->placeholder = TranslateText("Not required");
    AddControlWithLabel(grid, YContentData::CreateWithText(TranslateText("E-mail")), *emailEdit);

    noteEdit = &Add<YMultiLineEdit>("text");
    noteEdit->minClientSize = {300, 300};
    SetClientControl(noteEdit);

    CreateOkCancelButtonRow(*this);
    // Comes when the field exists, and lets the user start on the note at once, past the optional
    // e-mail field.
    noteEdit->SetFocus();
}

const YString& YNoteWindow::GetEmail() const { return emailEdit->GetText(); }

const YString& YNoteWindow::GetNote() const { return noteEdit->GetText(); }

YContentRef CreateNoteInfo()
{
    return YContentData::CreateWithTextAndStdBitmap(
        TranslateText("You can use this form to contact Corvelle directly. You can present your notes, "
                      "opinions, ideas, bugs or just anything you want our people to know. This way we "
                      "would like to improve our software as much as possible!"),
        YStdBitmap::Notice);
}
