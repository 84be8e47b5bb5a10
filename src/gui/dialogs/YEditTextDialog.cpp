/*
 * Builds a window that asks for one line of text or several, and hands the text out in one of two
 * ways. RunEditTextDialog blocks and returns it, while ShowEditTextDialog returns the open window,
 * and the text comes later through OnTextAccepted when the window closes with OK. Both layouts go
 * through SetUpEdit, which sets the edit pointer that the focus, the keyboard and GetText depend
 * on.
 */
#include "gui/dialogs/YEditTextDialog.h"

#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YKeyboardControl.h"
#include "gui/widgets/YStatic.h"
#include "gui/window/YWindows.h"
#include "values/ContentQueries.h"

namespace {

constexpr char16_t kBlackCircle = u'\u25CF';

// Under its name the window remembers place and size, and a keyboard of digits alone needs a smaller one.
const char* ChooseName(const YEditTextOptions& options, YTextLines lines)
{
    // The number of lines is tested first, so a dialog of several lines has the same name whatever
    // its filter.
    if (lines == YTextLines::Several) {
        return "EditDialogMultiLine";
    }
    // The filter is compared by address: one that is not the AllFilter object itself gives the
    // name for values.
    return options.filter == &YCharFilter::AllFilter ? "EditDialog" : "EditDialogValue";
}

} // namespace

YEditTextDialog::YEditTextDialog(YControl* ownerControl, const YMessage& info, const YString& text,
    const YEditTextOptions& options, YTextLines lines)
    : YControl(nullptr, ChooseName(options, lines))
{
    MakeTopLevelWindow(ownerControl, options.caption, YWindowKind::Normal, {}, GetInitialDialogSize());
    saveSubControlState = autoDetectMinimalSize = sizeAdapted = false;
    resizableY = lines == YTextLines::Several; // one line has no use for more height
    if (options.caption.IsEmpty()) {
        captionType = YCaptionType::None;
        movableByCaption = false;
    }

    // Bottom rows stack upwards in the order they are added, so this one is made first to lie
    // lowest. It is filled last, after the field exists.
    YLayout& buttons = AddLayout<YLayoutBottom>();
    if (lines == YTextLines::One) {
        AddSingleLine(info.content, text, options);
    } else {
        AddSeveralLines(info.content, text, options);
    }
    AddIconButton(buttons, "Ok", YModalValue::OK).SetDefault();
    if (options.cancel == YCancelButton::With) {
        AddIconButton(buttons, "Cancel", YModalValue::Cancel);
    }
    edit->SetFocus();
}

YString YEditTextDialog::GetText() const { return edit->GetText(); }

void YEditTextDialog::NotifyClose()
{
    const YControlWatch self(this);
    YControl::NotifyClose();
    // The watch comes first, because the modal result must not be read from a dialog that closing
    // has destroyed.
    if (self && GetModalResult() == YModalValue::OK) {
        OnTextAccepted.Fire({this, GetText()});
    }
}

void YEditTextDialog::AddSingleLine(
    const YContentRef& info, const YString& text, const YEditTextOptions& options)
{
    if (YStatic* const shown = AddInfo(info)) {
        shown->GetContentRef().MakeWritable().alignment = YAlignment::LeftBottom; // beside the field
        shown->layoutRatio.y = 100;
        shown->layoutBorder.y = 4;
        SetClientControl(shown);
    }
    SetUpEdit(Add<YEdit>("Editor", text, YKeyboardButton::No), options);
    edit->SelectAll();
    // The keyboard's row is added before the field's, which puts the field above it, next to the
    // explanation.
    AddLayout<YLayoutBottom>().PlaceControl(YKeyboardControl::CreateForEdit(*edit, *this));
    AddLayout<YLayoutBottom>().PlaceControl(*edit);
}

void YEditTextDialog::AddSeveralLines(
    const YContentRef& info, const YString& text, const YEditTextOptions& options)
{
    YLayout& column = AddLayout<YLayoutVertical>();
    if (YControl* const shown = AddInfo(info)) {
        column.PlaceControl(*shown);
    }
    SetUpEdit(column.Add<YMultiLineEdit>("Editor", text, YKeyboardButton::No), options);
    edit->minClientSize = {200, 200};

    YControl& keyboard = YKeyboardControl::CreateForEdit(*edit, *this);
    // Spare height goes to the field, not to the keys.
    keyboard.layoutRatio.y = 0;
    column.PlaceControl(keyboard);
}

YStatic* YEditTextDialog::AddInfo(const YContentRef& info)
{
    if (!info || !ShowsAnything(*info)) {
        return nullptr;
    }
    YStatic& shown = Add<YStatic>("Info", info);
    shown.layoutRatio = {0, 0};
    return &shown;
}

void YEditTextDialog::SetUpEdit(YEdit& field, const YEditTextOptions& options)
{
    // Has to run before the keyboard is created, since both callers pass *edit on to it.
    edit = &field;
    field.SetFilter(*options.filter);
    field.layoutBorder.y = 4;
    if (options.password) {
        field.maskCharacter = kBlackCircle;
    }
}

std::optional<YString> RunEditTextDialog(
    const YMessage& info, const YString& text, YControl* owner, const YEditTextOptions& options)
{
    // Lasts for the whole modal run, whereas in ShowEditTextDialog it ends once the window is
    // shown.
    const YCursorOverride usualCursor(std::nullopt);
    YEditTextDialog dialog(owner, info, text, options);
    return dialog.ShowModal(owner) == YModalValue::OK ? std::optional(dialog.GetText()) : std::nullopt;
}

std::unique_ptr<YEditTextDialog> ShowEditTextDialog(const YMessage& info, const YString& text,
    const YHandler<YOnStringParams>& onAccepted, YControl* owner, const YEditTextOptions& options,
    YTextLines lines)
{
    const YCursorOverride usualCursor(std::nullopt);
    auto dialog = std::make_unique<YEditTextDialog>(owner, info, text, options, lines);
    // The handler is in place before the window can be closed. The caller owns the window and has
    // to keep the pointer while it is open.
    dialog->OnTextAccepted.AddHandler(onAccepted);
    dialog->Show(owner);
    return dialog;
}
