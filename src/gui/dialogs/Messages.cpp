/*
 * Builds and runs modal message windows with a picture at the left, a text beside it and a row of
 * buttons at the bottom. The free functions create such a window as a local or temporary object,
 * add buttons that each carry a modal value, and, where they ask something, turn the value that
 * comes back from Run into their answer. Both kinds of question share one window class, so the one
 * with the check box merely adds a control to the extra row. Buttons and extra controls have to be
 * in place before Run, which returns only when the window has ended.
 */
#include "gui/dialogs/Messages.h"

#include "core/text/Translation.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YCheckBox.h"
#include "gui/widgets/YStatic.h"
#include "gui/window/YWindows.h"

namespace {

constexpr int32_t kTextBorder = 10;

YString TitleOr(const YString& caption, const char* standard)
{
    return caption.IsEmpty() ? TranslateText(standard) : caption;
}

YContentRef Labelled(const char* text, YStdIcon icon)
{
    return YContentData::CreateWithTextAndIcon(TranslateText(text), icon);
}

// Lines wrap only at blanks, and a long path would push the buttons off the screen.
YString BreakLongWords(const YString& text)
{
    constexpr int32_t kLongestWord = 100;

    YString broken;
    int32_t wordLength = 0;
    for (int32_t i = 0; i < text.GetLength(); ++i) {
        // Any character up to the blank ends a word, so tabs and line breaks that are already
        // there start the count again. A run of 250 characters becomes pieces of 100, 100 and 50.
        wordLength = text[i] <= u' ' ? 0 : wordLength + 1;
        if (wordLength > kLongestWord) {
            broken.Append("\n");
            // The character in hand is the first one of the new piece.
            wordLength = 1;
        }
        broken.Append(YString(text[i]));
    }
    return broken;
}

class QuestionWindow : public YMessageDialogWindow {
public:
    QuestionWindow(
        const YMessage& question, YControl* ownerControl, YDefaultAnswer answer, const YString& title)
        : YMessageDialogWindow(
            ownerControl, TitleOr(title, "Question"), question.content, YStdBitmap::Question)
    {
        // Escape stands for neither Yes nor No.
        closeOnEscape = false;
        AddButton(Labelled("Yes", YStdIcon::OK), YModalValue::Yes, answer == YDefaultAnswer::Yes);
        AddButton(Labelled("No", YStdIcon::Close), YModalValue::No, answer == YDefaultAnswer::No);
    }
};

} // namespace

void ShowInformationMessage(const YMessage& message, YControl* owner, const YString& caption)
{
    YMessageDialogWindow window(owner, TitleOr(caption, "Information"), message.content, YStdBitmap::Notice);
    window.AddButton(YContentData::CreateWithStdIcon(YStdIcon::OK), YModalValue::OK, true);
    window.Run();
}

void ShowErrorMessage(const YMessage& message, YControl* owner, const YString& caption)
{
    YMessageDialogWindow window(owner, TitleOr(caption, "Error"), message.content, YStdBitmap::Exclamation);
    window.AddButton(Labelled("Close", YStdIcon::Close), YModalValue::OK, true);
    window.Run();
}

bool AskYesNoQuestion(
    const YMessage& question, YControl* owner, YDefaultAnswer answer, const YString& caption)
{
    // Any result but Yes counts as No, whatever ended the window.
    return QuestionWindow(question, owner, answer, caption).Run() == YModalValue::Yes;
}

YNeverAgainAnswer AskYesNoQuestionWithNeverAgain(
    const YMessage& question, YControl* owner, YDefaultAnswer answer, const YString& caption)
{
    QuestionWindow window(question, owner, answer, caption);
    // The box belongs to the window and is read after Run, so the window has to be a named object
    // that outlives the call.
    const YCheckBox& neverAgain =
        window.extraRow.Add<YCheckBox>("NeverAgain", TranslateText("Never show this window again."));
    const bool yes = window.Run() == YModalValue::Yes;
    return {yes, neverAgain.IsChecked()};
}

YSize GetInitialDialogSize()
{
    constexpr int32_t kWidest = 480; // a fine screen is zoomed too, and would count twice

    const YRect primary = YWindows::Get().GetWindowSystem().GetWorkArea(YPoint{});
    // A work area 1280 wide gives 320, and one 2560 wide gives 480 instead of 640.
    return {std::min(primary.GetWidth() / 4, kWidest), 1};
}

// The button row is declared before the extra row and so is created first. It takes the bottom
// edge, and the extra row comes to lie above it.
YMessageDialogWindow::YMessageDialogWindow(
    YControl* ownerControl, const YString& title, YContentRef text, YStdBitmap picture)
    : YControl(nullptr)
    , buttonRow(AddLayout<YLayoutBottom>())
    , extraRow(AddLayout<YLayoutBottom>())
{
    MakeTopLevelWindow(ownerControl, title, YWindowKind::Normal, {}, GetInitialDialogSize());
    captionFlags = {};
    resizableX = resizableY = false;
    autoSaveState = autoDetectMinimalSize = closeOnFocusLoss = false;
    sizeAdapted = false;

    AddLayout<YLayoutLeft>()
        .Add<YStatic>("Image", YContentData::CreateWithStdBitmap(picture))
        .layoutBorder.x = kTextBorder;

    // The content came in by reference from the caller's message, so it is made writable before
    // the text in it is changed.
    YContentData& wrapped = text.MakeWritable();
    wrapped.text = BreakLongWords(wrapped.text);
    wrapped.alignment = YAlignment::Center;
    // Only this exact pair of flags is replaced, since a single line would defeat the breaks put
    // in above. Any other combination stays as the caller chose it.
    if (wrapped.textFlags == (YContentData::kTextCentered | YContentData::kTextSingleLine)) {
        wrapped.textFlags = YContentData::kTextCentered;
    }
    YStatic& info = Add<YStatic>("Info", std::move(text), YWidth::Growing);
    info.plasticAdaptSize = true;
    info.layoutBorder = {kTextBorder, kTextBorder};
    SetClientControl(&info);
}

YControl& YMessageDialogWindow::AddButton(YContentRef content, YModalValue result, bool isDefault)
{
    // Only the first button gets a name. The row is still empty when the name is chosen, and later
    // buttons find it filled.
    YButton& button =
        buttonRow.Add<YButton>(buttonRow.GetControls().empty() ? "Button" : "", std::move(content));
    button.modalValue = result;
    button.SetDefaultSize();
    if (isDefault) {
        button.SetDefault();
        button.SetFocus();
    }
    return button;
}

YModalValue YMessageDialogWindow::Run()
{
    const YCursorOverride usualCursor(std::nullopt);
    return ShowModal(GetOwner());
}
