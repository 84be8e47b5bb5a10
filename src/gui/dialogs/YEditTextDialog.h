#pragma once

#include "core/text/YCharFilter.h"
#include "gui/dialogs/ButtonRows.h"
#include "gui/dialogs/Messages.h"

class YEdit;
class YStatic;

struct YEditTextOptions {
    YString caption = {}; // without one the window has no title bar, and is dragged anywhere
    YCancelButton cancel = YCancelButton::With;
    const YCharFilter::Interface* filter = &YCharFilter::AllFilter;
    bool password = false;
};

enum class YTextLines { One, Several };

// Asks for a text: an explanation unless that is empty, a field, keys for the mouse, and OK. It checks
// nothing.
class YEditTextDialog : public YControl {
public:
    YEditTextDialog(YControl* ownerControl, const YMessage& info, const YString& text,
        const YEditTextOptions& options = {}, YTextLines lines = YTextLines::One);

    YString GetText() const;
    void NotifyClose() override;

    YEvent<YOnStringParams> OnTextAccepted; // of a dialog that is not modal

private:
    void AddSingleLine(const YContentRef& info, const YString& text, const YEditTextOptions& options);
    void AddSeveralLines(const YContentRef& info, const YString& text, const YEditTextOptions& options);
    YStatic* AddInfo(const YContentRef& info);
    void SetUpEdit(YEdit& field, const YEditTextOptions& options);

    YEdit* edit = nullptr;
};

// Runs the dialog with one line. Nothing comes back unless the user confirms.
std::optional<YString> RunEditTextDialog(
    const YMessage& info, const YString& text, YControl* owner, const YEditTextOptions& options = {});

// Shows the dialog and returns at once. The handler must not delete it.
std::unique_ptr<YEditTextDialog> ShowEditTextDialog(const YMessage& info, const YString& text,
    const YHandler<YOnStringParams>& onAccepted, YControl* owner, const YEditTextOptions& options = {},
    YTextLines lines = YTextLines::Several);
