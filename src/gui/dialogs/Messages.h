#pragma once

#include "gui/window/YControl.h"

// Each of these runs a modal window over its owner, which may be null. Without a caption it has a standard
// one. A plain text is shown as it is, never as markup.

// What a message says: a plain text, or any content.
struct YMessage {
    YMessage(YContentRef content)
        : content(std::move(content))
    {
    }
    YMessage(const YString& text)
        : content(YContentData::CreateWithText(text))
    {
    }

    YContentRef content;
};

void ShowInformationMessage(const YMessage& message, YControl* owner, const YString& caption = {});
void ShowErrorMessage(const YMessage& message, YControl* owner, const YString& caption = {});

enum class YDefaultAnswer { No, Yes };

// True for Yes alone.
bool AskYesNoQuestion(const YMessage& question, YControl* owner, YDefaultAnswer answer = YDefaultAnswer::Yes,
    const YString& caption = {});

struct YNeverAgainAnswer {
    bool yes = false;
    bool neverAgain = false; // however the window ended
};
YNeverAgainAnswer AskYesNoQuestionWithNeverAgain(const YMessage& question, YControl* owner,
    YDefaultAnswer answer = YDefaultAnswer::Yes, const YString& caption = {});

// Of a window that grows in height to what it holds. In the style's units.
YSize GetInitialDialogSize();

// A message with a picture at its left and a row of buttons below.
class YMessageDialogWindow : public YControl {
public:
    YMessageDialogWindow(YControl* ownerControl, const YString& title, YContentRef text, YStdBitmap picture);

    // The default one has the focus.
    YControl& AddButton(YContentRef content, YModalValue result, bool isDefault);
    YModalValue Run(); // with the usual pointer, also in the middle of long work

    YLayout& buttonRow;
    YLayout& extraRow; // above it
};
