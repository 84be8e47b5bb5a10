#pragma once

#include "core/text/YCharFilter.h"
#include "gui/window/YControl.h"

#include <vector>

class YAlphaMask;
class YButton;
class YScrollBar;

enum class YKeyboardButton { No, Yes }; // opens the keyboard on the screen

// A field for text, of one line or of several. What the user changes posts OnChange; the setters never do.
//
// Its stored state replaces the text: windows that show a live one clear `saveSubControlState`.
class YEdit : public YControl {
public:
    // Characters from `start` up to, but without, `end`.
    struct Range {
        int32_t GetLength() const { return end - start; }
        bool IsEmpty() const { return end <= start; }
        bool operator==(const Range&) const = default;

        int32_t start = 0;
        int32_t end = 0;
    };

    YEdit(YControl* parent, const YString& name, const YString& text = {},
        YKeyboardButton keyboardButton = YKeyboardButton::Yes);
    ~YEdit() override;

    // ---- Text

    const YString& GetText() const { return text; }
    void SetText(const YString& newText); // another text ends the selection
    YString GetDisplayText() const { return GetDisplayText({0, text.GetLength()}); }
    bool IsMasked() const { return maskCharacter != 0 && !multiLine; }

    void SetMaxLength(int32_t length); // cuts a longer text
    const YCharFilter::Interface& GetFilter() const { return *filter; }
    void SetFilter(const YCharFilter::Interface& newFilter) { filter = &newFilter; }

    bool IsMultiLine() const { return multiLine; }
    void SetMultiLine(bool isMultiLine);
    void SetWrapLines(bool wraps);
    void SetCenterText(bool isCentered); // clicks do not move the caret then
    void SetReadOnly(bool isReadOnly);

    void CopyStateTo(YEdit& target) const;

    // ---- Caret and selection

    int32_t GetCaretPosition() const { return caret; }
    void SetCaretPosition(int32_t index);
    int32_t GetCaretLine() const;
    int32_t PositionFromPoint(YPoint point) const;
    void EnsureCaretVisible();

    Range GetSelection() const; // without one: empty, at the caret
    void SetSelection(int32_t anchor, int32_t end); // either may lie behind the text
    void SelectAll();
    void CollapseSelection() { SetSelection(caret, kNoSelection); }
    void ExtendSelectionToCaret() { SetSelection(selectionAnchor, caret); }

    // ---- What the user does

    void InsertChar(char16_t character); // whatever the filter and the maximum length say
    bool CanCopy() const { return clipboardEnabled && !IsMasked() && !GetSelection().IsEmpty(); }
    bool CanPaste() const { return clipboardEnabled && !readOnly; }
    bool CopyToClipboard(); // whether it did
    void PasteFromClipboard();
    void Cut(); // where copying is allowed but fails, the text stays
    void ShowContextMenu();
    void OpenKeyboard();

    // ---- Lines, of an edit that has several

    const std::vector<Range>& GetLines() const { return lines; }
    int32_t GetFirstVisibleLine() const { return firstVisibleLine; }

    YSize GetMinimalContentSize() override;
    YPlasticity GetPlasticity() override;
    void UpdateWindowRect() override;
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void OnTimer() override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    YEvent<YOnNotifyParams> OnEnter; // of a single line; without a handler the key is the window's

    YString placeholder; // shown while there is neither text nor focus
    char16_t maskCharacter = 0; // a single line shows it for every character, and keeps its text to itself
    int32_t minimumLineCount = 1;
    bool clipboardEnabled = true;

protected:
    virtual YRect GetTextRect() const;

private:
    static constexpr int32_t kNoSelection = -1;

    void Replace(Range range, const YString& replacement); // leaves the caret behind it
    void FinishChange();

    YString GetDisplayText(Range range) const;
    int32_t GetLineHeight() const;
    int32_t GetAdvance(YFont& textFont, int32_t index) const;
    int32_t MeasureText(Range range) const;
    int32_t FindIndexAt(Range range, int32_t x) const;
    int32_t FindLineAt(int32_t y) const;
    int32_t FindStartThatFits(int32_t end, int32_t width) const;

    void WrapLines();
    void ShowScrollBars();
    void UpdateScrollBars();
    void OnScroll();

    void PaintSingleLine(YDrawer& drawer, const YRect& area);
    void PaintLines(YDrawer& drawer, const YRect& area);
    void PaintLine(YDrawer& drawer, Range line, YRect box, bool holdsCaret);

    bool HandleMouse(const YSystemEvent& event);
    bool OwnsKey(const YSystemEvent& event) const;
    void HandleKey(const YSystemEvent& event);
    void HandleShortcut(YKeyCode key);
    void HandleCharacter(char16_t character);
    void MoveCaret(int32_t index, bool extendsSelection, int32_t line = -1); // on which it was asked for
    void MoveCaretByLines(int32_t linesDown, bool extendsSelection);
    void SelectWordAtCaret();
    void DeleteSelectionOr(Range range);
    void SetCaretShown(bool isShown);

    void OnContextMenuClosed(YOnNotifyParams& closing);
    void OnKeyboardWindowClosed();

    YString text;
    const YCharFilter::Interface* filter = &YCharFilter::AllFilter;
    int32_t maxLength = INT32_MAX;
    bool multiLine = false;
    bool wrapLines = true;
    bool centerText = false;
    bool readOnly = false;

    int32_t caret = 0;
    bool caretEndsLine = false; // and not the next one's start, where a word is broken between them
    int32_t selectionAnchor = 0;
    int32_t selectionEnd = kNoSelection;
    bool caretShown = false;

    int32_t firstVisibleCharacter = 0; // of a single line
    std::vector<Range> lines{1}; // without the characters at which they break; never none
    int32_t widestLine = 0;
    int32_t linesPerPage = 1;
    int32_t firstVisibleLine = 0;
    int32_t horizontalOffset = 0; // pixels

    YScrollBar& verticalBar;
    YScrollBar& horizontalBar;
    YButton* keyButton = nullptr;
    std::unique_ptr<YAlphaMask> keyIcon;
    YEdit* keyboardEdit = nullptr; // in that window
    std::unique_ptr<YControl> keyboardWindow;
    std::unique_ptr<YControl> contextMenu;
};

// Has several lines from the start, and takes spare height.
class YMultiLineEdit : public YEdit {
public:
    YMultiLineEdit(YControl* parent, const YString& name, const YString& text = {},
        YKeyboardButton keyboardButton = YKeyboardButton::Yes);
};
