/*
 * Keeps the text of an edit together with its caret, selection and options, and reads and writes
 * them as XML. The caret, the selection and the wrapped lines are all indices into the text, so
 * SetText and Replace bring the caret up to date first, then collapse the selection, then wrap
 * again. Replace only edits; FinishChange, called after it, brings the caret into view and posts
 * OnChange. Setters skip that step and so stay silent.
 */
#include "gui/widgets/YEdit.h"

#include "core/text/TextComparison.h"
#include "gfx/YAlphaMask.h"
#include "gui/help/HelpTexts.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/KeyIcons.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YScrollBar.h"
#include "gui/window/XMLAttributes.h"

YEdit::YEdit(YControl* parent, const YString& name, const YString& text, YKeyboardButton keyboardButton)
    : YControl(parent, name)
    , text(text)
    , verticalBar(AddLayout<YLayoutRight>().Add<YScrollBar>("VScrollBar", YAxis::Vertical))
    , horizontalBar(AddLayout<YLayoutBottom>().Add<YScrollBar>("HScrollBar", YAxis::Horizontal))
{
    controlType = YControlType::Edit;
    hotTracking = true;
    layoutRatio.y = 0;
    for (YScrollBar* bar : {&verticalBar, &horizontalBar}) {
        bar->OnChange.AddHandler<&YEdit::OnScroll>(this);
        // The bars start hidden, and they save no state of their own.
        bar->visible = bar->tabStop = bar->enableSaveState = false;
    }
    SetDefaultSize();

    if (keyboardButton == YKeyboardButton::Yes) {
        // The button's content gets only a pointer to the mask, so the edit itself has to keep it.
        keyIcon = std::make_unique<YAlphaMask>();
        keyIcon->LoadFromMemory(kKeyboardIcon, kKeyboardIconSize);
        keyButton =
            &AddLayout<YLayoutRight>().Add<YButton>("Key", YContentData::CreateWithAlphaMask(keyIcon.get()));
        keyButton->controlType = YControlType::NoBackground;
        keyButton->tabStop = false;
        keyButton->OnClick.AddHandler<&YEdit::OpenKeyboard>(this);
    }
}

// The window gives the focus back when it goes, so the edit must still be whole.
YEdit::~YEdit() { keyboardWindow.reset(); }

YMultiLineEdit::YMultiLineEdit(
    YControl* parent, const YString& name, const YString& text, YKeyboardButton keyboardButton)
    : YEdit(parent, name, text, keyboardButton)
{
    layoutRatio.y = 100;
    SetMultiLine(true);
}

// ---- Text

void YEdit::SetText(const YString& newText)
{
    const YWindowLock lock(*this);
    // The same text again returns early and so leaves the selection alone.
    if (newText == text) {
        return;
    }
    text = newText;
    // A caret at 10 moves to 4 if the new text has 4 characters. This must come before
    // CollapseSelection, which puts the anchor at the caret.
    SetCaretPosition(caret);
    CollapseSelection();
    WrapLines();
    Repaint();
}

void YEdit::SetMaxLength(int32_t length)
{
    // A negative length counts as 0, which empties the text.
    maxLength = std::max(0, length);
    if (text.GetLength() > maxLength) {
        SetText(text.SubString(0, maxLength));
    }
}

void YEdit::SetMultiLine(bool isMultiLine)
{
    // The exchange stores the new setting and compares the old one, so the scroll bars are looked
    // at only after a real change.
    if (std::exchange(multiLine, isMultiLine) != isMultiLine) {
        ShowScrollBars();
    }
}

void YEdit::SetWrapLines(bool wraps)
{
    if (std::exchange(wrapLines, wraps) != wraps) {
        ShowScrollBars();
    }
}

void YEdit::SetCenterText(bool isCentered)
{
    if (std::exchange(centerText, isCentered) != isCentered) {
        Repaint();
    }
}

void YEdit::SetReadOnly(bool isReadOnly)
{
    readOnly = isReadOnly;
    // Null if the edit was made without a keyboard button.
    if (keyButton) {
        keyButton->SetVisible(!readOnly);
    }
}

void YEdit::CopyStateTo(YEdit& target) const
{
    target.SetFont(font);
    target.maxLength = maxLength;
    // Both edits then point to the same filter, which neither owns, so it must outlive them.
    target.filter = filter;
    target.maskCharacter = maskCharacter;
    target.placeholder = placeholder;
    target.minimumLineCount = minimumLineCount;
    target.clipboardEnabled = clipboardEnabled;
    target.minClientSize = minClientSize;
    target.SetMultiLine(multiLine);
    target.SetWrapLines(wrapLines);
    target.SetCenterText(centerText);
    // The order matters from here: SetText clamps the caret and ends the selection, so the caret
    // follows the text and the selection comes last. Whether the edit is read-only is not copied.
    target.SetText(text);
    target.SetCaretPosition(caret);
    target.SetSelection(selectionAnchor, selectionEnd);
}

void YEdit::Replace(Range range, const YString& replacement)
{
    const YWindowLock lock(*this);
    text.Remove(range.start, range.GetLength());
    text.Insert(range.start, replacement);
    // Replacing {1, 3} of "abcdef" with "X" gives "aXdef" and the caret 2. It has to be set before
    // the selection collapses onto it.
    caret = range.start + replacement.GetLength();
    caretEndsLine = false;
    CollapseSelection();
    WrapLines();
    Repaint();
}

void YEdit::FinishChange()
{
    EnsureCaretVisible();
    PostChange();
}

void YEdit::InsertChar(char16_t character)
{
    // Without a selection the range is empty at the caret, so the same call inserts or overwrites.
    Replace(GetSelection(), YString(character));
    FinishChange();
}

// ---- Caret and selection

void YEdit::SetCaretPosition(int32_t index)
{
    const YWindowLock lock(*this);
    index = std::clamp(index, 0, text.GetLength());
    // The flag has to come first, or the || could skip clearing it. If it was set, a repaint is
    // needed even at the same index, since the caret may now belong to the next line.
    if (std::exchange(caretEndsLine, false) || caret != index) {
        caret = index;
        Repaint();
    }
}

YEdit::Range YEdit::GetSelection() const
{
    const int32_t anchor = std::clamp(selectionAnchor, 0, text.GetLength());
    // The end is not raised to 0, because a negative one means that there is no selection. In a
    // text of 5 characters, anchor 8 and end 2 give {2, 5}.
    const int32_t end = std::min(selectionEnd, text.GetLength());
    return end < 0 || end == anchor ? Range{caret, caret}
                                    : Range{std::min(anchor, end), std::max(anchor, end)};
}

void YEdit::SetSelection(int32_t anchor, int32_t end)
{
    const YWindowLock lock(*this);
    const Range before = GetSelection();
    selectionAnchor = anchor;
    selectionEnd = end;
    // The numbers are stored as given, but only a difference in the clamped range causes a
    // repaint.
    if (GetSelection() != before) {
        Repaint();
    }
}

void YEdit::SelectAll()
{
    // The caret goes first, since the next line uses it as the end.
    SetCaretPosition(text.GetLength());
    SetSelection(0, caret);
}

// ---- Help

void YEdit::CollectHelp(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    YControl::CollectHelp(item);
    WriteBuiltInHelp(item, YHelpKind::Edit);
}

// ---- XML and state

void YEdit::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    // A missing attribute yields the present setting, so a description changes only what it names.
    const auto read = [&item](const char* attribute, int32_t present) {
        return FindIntAttribute(item, attribute).value_or(present);
    };
    SetWrapLines(read("wraplines", wrapLines));
    SetReadOnly(read("readonly", readOnly));
    SetMultiLine(read("multiline", multiLine));
    SetCenterText(read("centertext", centerText));
    SetMaxLength(read("maxlength", maxLength));
    SetText(item.GetAttribute("text", text));
    // Follows the text, because the index is clamped to its length.
    SetCaretPosition(read("cursorpos", caret));
    if (const YString mask = item.GetAttribute("showchar", {}); !mask.IsEmpty()) {
        maskCharacter = mask[0];
    }
    // Comes after SetText, which would end the selection again.
    SetSelection(read("selectionstart", selectionAnchor), read("selectionend", selectionEnd));

    const YString filterName = item.GetAttribute("filter", {});
    // Unlike the settings above, a missing or unknown name does not keep the present filter but
    // allows all characters.
    SetFilter(CompareNoCase(filterName, "int") == 0   ? YCharFilter::IntegerFilter
            : CompareNoCase(filterName, "float") == 0 ? YCharFilter::FloatFilter
                                                      : YCharFilter::AllFilter);
}

bool YEdit::StoreState(YXMLItem& item)
{
    const bool hasStored = YControl::StoreState(item);
    // A masked text is not written to the state, and the answer is then that of the base class
    // alone.
    if (IsMasked()) {
        return hasStored;
    }
    item.SetAttribute("text", text);
    return true;
}

void YEdit::LoadState(YXMLItem& item)
{
    YControl::LoadState(item);
    // A state without the attribute leaves the text as it is. OnStateLoaded is fired in either
    // case.
    SetText(item.GetAttribute("text", text));
    OnStateLoaded.Fire({this});
}
