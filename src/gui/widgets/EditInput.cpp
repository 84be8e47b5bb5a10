/*
 * Turns window events, clipboard contents and menu choices into caret moves and text replacements.
 * HandleEvent sends owned keys to HandleKey, typed characters to HandleCharacter and mouse events
 * to HandleMouse; what none of them takes goes on to YControl. Caret moves run through MoveCaret,
 * which keeps the selection's anchor and scrolls the caret into view. Deleting and pasting run
 * through Replace, followed by FinishChange. Positions count UTF-16 units, so steps and cuts must
 * not separate the two halves of a surrogate pair.
 */
#include "core/Clipboard.h"
#include "core/YException.h"
#include "core/text/EnteredNumber.h"
#include "core/text/Surrogates.h"
#include "core/text/Translation.h"
#include "core/text/WordCharacters.h"
#include "gui/dialogs/Messages.h"
#include "gui/lists/YMenu.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YScrollBar.h"

// What an edit does with mouse, keys and clipboard.

namespace {

constexpr int32_t kBlinkMilliseconds = 200;

enum MenuCommand { kCopy, kPaste, kCut, kClear };

bool IsLetterOrDigit(int32_t code) { return (code >= '0' && code <= '9') || (code >= 'A' && code <= 'Z'); }

// The nearest place in that direction that does not lie between the two units of one character.
int32_t SkipPair(const YString& text, int32_t index, int32_t direction)
{
    // With a pair in units 0 and 1, index 1 is the only one that splits it: direction -1 gives 0
    // and direction 1 gives 2. The start and the end of the text cannot split anything, and
    // testing them first keeps both reads within the text.
    const bool splits = index > 0 && index < text.GetLength() && IsHighSurrogate(text[index - 1])
        && IsLowSurrogate(text[index]);
    return splits ? index + direction : index;
}

// What the filter takes of a typed or pasted text.
std::u16string TakeAdmitted(const YCharFilter::Interface& filter, const YString& entered)
{
    // Numbers are converted before the filter sees them, because it judges one unit at a time and
    // would otherwise drop the notation it does not know.
    const YString text = &filter == &YCharFilter::FloatFilter ? ToPointNotation(entered) : entered;
    std::u16string admitted;
    for (int32_t i = 0; i < text.GetLength(); ++i) {
        if (filter.IsAllowed(text[i])) {
            admitted += text[i];
        }
    }
    return admitted;
}

// Texts from Windows end their lines with two characters.
YString UnifyLineEnds(YString text)
{
    // The pairs must go first. In the other order "\r\n" would become two line ends.
    text.ReplaceNoCase("\r\n", "\n");
    text.ReplaceChar(u'\r', "\n");
    return text;
}

} // namespace

bool YEdit::HandleEvent(const YSystemEvent& event)
{
    switch (event.type) {
    case YEventType::FocusGained:
        SetCaretShown(true);
        SetTimer(kBlinkMilliseconds);
        break;
    case YEventType::FocusLost:
        SetCaretShown(false);
        StopTimer();
        break;
    case YEventType::KeyDown:
        if (OwnsKey(event)) {
            HandleKey(event);
            return true;
        }
        break;
    case YEventType::KeyUp:
        // The release of an owned key is swallowed like its press, so that the window does not see
        // half a keystroke.
        if (OwnsKey(event)) {
            return true;
        }
        break;
    case YEventType::Character: HandleCharacter(event.character); return true;
    default:
        if (event.IsMouse() && HandleMouse(event)) {
            return true;
        }
    }
    return YControl::HandleEvent(event);
}

void YEdit::OnTimer() { SetCaretShown(!caretShown); }

void YEdit::SetCaretShown(bool isShown)
{
    caretShown = isShown;
    RepaintRect(GetTextRect());
}

void YEdit::MoveCaret(int32_t index, bool extendsSelection, int32_t line)
{
    // Without a selection the anchor is set to the old caret, which has to happen before the caret
    // moves. With one the anchor stays, so that extending it keeps the end where it began.
    if (selectionEnd == kNoSelection) {
        selectionAnchor = caret;
    }
    SetCaretPosition(SkipPair(text, index, -1));
    // Where a line is wrapped, one index is both the end of that line and the start of the next.
    // The caller passes the line it means, and the flag makes GetCaretLine return it. The single
    // line's only entry in lines is empty, so the flag is not set there.
    if (line >= 0 && !lines[line].IsEmpty() && caret == lines[line].end) {
        caretEndsLine = true;
        Repaint();
    }
    extendsSelection ? ExtendSelectionToCaret() : CollapseSelection();
    EnsureCaretVisible();
}

// ---- The mouse

YStdCursor YEdit::NonClientHitTest(YPoint, YCursor*&) { return YStdCursor::IBeam; }

bool YEdit::HandleMouse(const YSystemEvent& event)
{
    const YPoint point = YPoint{event.x, event.y} - windowPosition;
    const auto findIndex = [&] { return PositionFromPoint(point); };
    switch (event.type) {
    case YEventType::LeftDown:
        // The line goes along so that a click behind the end of a wrapped line leaves the caret
        // there, not at the start of the next line.
        MoveCaret(findIndex(), event.IsHeld(YKey::Shift), FindLineAt(point.y));
        return true;
    case YEventType::LeftDoubleClick:
        MoveCaret(findIndex(), false);
        SelectWordAtCaret();
        return true;
    case YEventType::MouseMove:
        if (leftPressed && findIndex() != caret) { // so that a shaky double click keeps its word
            MoveCaret(findIndex(), true, FindLineAt(point.y));
        }
        return leftPressed;
    case YEventType::MouseWheel: return multiLine && verticalBar.HandleEvent(event);
    case YEventType::RightDown: return true;
    case YEventType::RightUp: ShowContextMenu(); return true;
    default: return false;
    }
}

// A masked text does not give away where its words end.
void YEdit::SelectWordAtCaret()
{
    // For a masked text this holds at each index, so both loops run to the ends and the whole text
    // is selected. Between two characters that belong to no word neither loop moves, and the range
    // stays empty.
    const auto belongs = [this](int32_t index) { return IsMasked() || IsWordCharacter(text[index]); };
    Range word{caret, caret};
    while (word.start > 0 && belongs(word.start - 1)) {
        --word.start;
    }
    while (word.end < text.GetLength() && belongs(word.end)) {
        ++word.end;
    }
    SetSelection(word.start, word.end);
}

// ---- The keyboard

// The others go on to the window. Those that only type are owned too, or they would be the host's shortcuts.
bool YEdit::OwnsKey(const YSystemEvent& event) const
{
    using enum YKeyCode;
    const bool withCtrl = event.IsHeld(YKey::Ctrl);
    switch (event.key) {
    case Left:
    case Right:
    case Home:
    case End: return true;
    case Up:
    case Down:
    case PageUp:
    case PageDown: return multiLine;
    case Backspace:
    case Delete:
    case Space: return !readOnly;
    case Tab: return !readOnly && withCtrl;
    case Enter: return !readOnly && (multiLine || OnEnter.IsHeard({}));
    default:
        // Ctrl+A and Ctrl+C work in a read-only edit too. Ctrl+V is owned as a letter, hence only
        // while the text can be changed.
        return (withCtrl && (event.key == KeyCodeOf('A') || event.key == KeyCodeOf('C')))
            || (!readOnly && IsLetterOrDigit(static_cast<int32_t>(event.key)));
    }
}

void YEdit::HandleKey(const YSystemEvent& event)
{
    using enum YKeyCode;
    const bool extends = event.IsHeld(YKey::Shift);
    const Range selection = GetSelection();
    const bool leavesSelection = !extends && !selection.IsEmpty();
    const int32_t caretLine = GetCaretLine();
    const Range line = multiLine ? lines[caretLine] : Range{0, text.GetLength()};
    // Stepping over a pair is settled here in both directions. MoveCaret itself only rounds down,
    // so a step to the right that ended inside a pair would be taken back to where it began.
    const int32_t previous = SkipPair(text, std::max(0, caret - 1), -1);
    const int32_t next = SkipPair(text, std::min(caret + 1, text.GetLength()), 1);
    switch (event.key) {
    case Left: return MoveCaret(leavesSelection ? selection.start : previous, extends);
    case Right: return MoveCaret(leavesSelection ? selection.end : next, extends);
    case Home: return MoveCaret(line.start, extends);
    case End: return MoveCaret(line.end, extends, caretLine);
    case Up: return MoveCaretByLines(-1, extends);
    case Down: return MoveCaretByLines(1, extends);
    case PageUp: return MoveCaretByLines(-linesPerPage, extends);
    case PageDown: return MoveCaretByLines(linesPerPage, extends);
    // At the start of the text previous equals the caret, and at the end next does, so the range
    // is empty and nothing is removed unless there is a selection.
    case Backspace: return DeleteSelectionOr({previous, caret});
    case Delete: return DeleteSelectionOr({caret, next});
    case Tab: return InsertChar(u'\t');
    case Enter: return multiLine ? InsertChar(u'\n') : static_cast<void>(OnEnter.Post({this}));
    default:
        if (event.IsHeld(YKey::Ctrl) && !event.IsHeld(YKey::Alt)) { // both together type, as AltGr
            HandleShortcut(event.key);
        }
    }
}

void YEdit::HandleShortcut(YKeyCode key)
{
    if (key == KeyCodeOf('A')) {
        SelectAll();
    } else if (key == KeyCodeOf('C')) {
        CopyToClipboard();
    } else if (key == KeyCodeOf('V')) {
        PasteFromClipboard();
    }
}

void YEdit::HandleCharacter(char16_t character)
{
    const std::u16string admitted = TakeAdmitted(*filter, YString(character));
    // Control characters are refused because Tab and Enter have already been inserted by
    // HandleKey. The filtered unit is the one inserted, since the conversion for numbers may have
    // changed it.
    if (!readOnly && text.GetLength() < maxLength && character >= u' ' && !admitted.empty()) {
        InsertChar(admitted[0]);
    }
}

void YEdit::MoveCaretByLines(int32_t linesDown, bool extendsSelection)
{
    const int32_t from = GetCaretLine();
    const int32_t to = std::clamp<int32_t>(from + linesDown, 0, std::ssize(lines) - 1);
    // The caret keeps its distance in pixels from the line's start, measured anew at each move, so
    // passing through a short line loses the former column. At the first or last line it stays
    // where it is.
    const int32_t index =
        to == from ? caret : FindIndexAt(lines[to], MeasureText({lines[from].start, caret}));
    MoveCaret(index, extendsSelection, to);
}

void YEdit::DeleteSelectionOr(Range range)
{
    const Range selection = GetSelection();
    Replace(selection.IsEmpty() ? range : selection, {});
    FinishChange();
}

// ---- The clipboard

bool YEdit::CopyToClipboard()
{
    if (!CanCopy()) {
        return false;
    }
    try {
        // The displayed text is copied, so a masked edit yields its mask characters. A failure is
        // shown to the user and returned as false, which keeps Cut from deleting.
        SetClipboardText(GetDisplayText(GetSelection()));
        return true;
    } catch (const YException& failure) {
        ShowErrorMessage(failure.GetMessage(), this);
        return false;
    }
}

void YEdit::PasteFromClipboard()
{
    if (!CanPaste()) {
        return;
    }
    YString offered;
    try {
        offered = UnifyLineEnds(GetClipboardText());
    } catch (const YException& failure) {
        return ShowErrorMessage(failure.GetMessage(), this);
    }
    const Range selection = GetSelection();
    // The selection is about to be replaced, so its length counts as free: with a limit of 10, 8
    // units of text and 3 of them selected, 5 may come in. Leaving at zero or less also matters
    // for the cut below, where a negative room would turn into a huge unsigned size.
    const int32_t room = maxLength - (text.GetLength() - selection.GetLength());
    if (room <= 0) {
        return;
    }

    std::u16string admitted = TakeAdmitted(*filter, offered);
    admitted.resize(std::min<size_t>(admitted.size(), room));
    if (!admitted.empty() && IsHighSurrogate(admitted.back())) { // its other half found no room
        admitted.pop_back();
    }
    for (char16_t& character : admitted) {
        // In a single line whatever lies below the blank, such as a line end or a tab, becomes a
        // blank.
        character = multiLine ? character : std::max(u' ', character);
    }
    Replace(selection, YString::CopyFromUnits(admitted.data(), static_cast<int32_t>(admitted.size())));
    FinishChange();
}

void YEdit::Cut()
{
    // A selection that may not be copied is deleted without a copy; one whose copying fails stays.
    if (!readOnly && (!CanCopy() || CopyToClipboard())) {
        DeleteSelectionOr(GetSelection());
    }
}

// ---- The menu

void YEdit::ShowContextMenu()
{
    contextMenu = std::make_unique<YMenu>();
    auto& menu = static_cast<YMenu&>(*contextMenu);
    menu.AddItem(TranslateText("Copy"), YStdIcon::ClipboardCopy, kCopy).enabled = CanCopy();
    menu.AddItem(TranslateText("Paste"), YStdIcon::ClipboardPaste, kPaste).enabled = CanPaste();
    // This asks for a selection and not for CanCopy, in keeping with Cut, which can delete without
    // copying.
    menu.AddItem(TranslateText("Cut"), YStdIcon::Delete, kCut).enabled =
        !readOnly && !GetSelection().IsEmpty();
    menu.AddItem(TranslateText("Clear"), YStdIcon::Cancel, kClear).enabled = !readOnly && !text.IsEmpty();
    menu.OnClose.AddHandler<&YEdit::OnContextMenuClosed>(this);
    menu.Show(this);
}

void YEdit::OnContextMenuClosed(YOnNotifyParams& closing)
{
    // Copy, paste and cut test their conditions again themselves, while clearing relies on its
    // entry having been disabled.
    switch (static_cast<YMenu*>(closing.sender)->chosenId) {
    case kCopy: CopyToClipboard(); break;
    case kPaste: PasteFromClipboard(); break;
    case kCut: Cut(); break;
    case kClear:
        SetText({});
        FinishChange();
        break;
    default: break;
    }
}
