/*
 * Tests the text edit through a real window: caret and selection, typing and pasting under filters
 * and length limits, line wrapping, painting, the on-screen keyboard, and random input. Show
 * builds a new window and points edit at its field; the tests then send keys and clicks through
 * desktop and read text, caret and selection back. Behind turns a piece of text into a mouse
 * position, and Paste goes through the clipboard. The counters changes and enters run on across
 * several Show calls within one test.
 */
#include "gui/widgets/YEdit.h"

#include "core/Clipboard.h"
#include "gfx/YFont.h"
#include "gui/layout/YLayoutClient.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YPanel.h"
#include "gui/window/YStyle.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/presets/XMLTexts.h"

#include <random>

namespace {

using enum YKeyCode;
using Range = YEdit::Range;

// The edit stands in a panel away from the window's corner, above a default button.
class Edit : public testing::Test, public YEventTarget {
public:
    void CountChange() { ++changes; }
    void CountEnter() { ++enters; }

protected:
    ~Edit() noexcept override { }

    // May be called repeatedly in a test; edit then refers to the newest field. The width of 150
    // and the three rows of a multi-line edit decide where lines wrap and how far a page goes, so
    // the line numbers in the tests depend on them. The prepare function runs last in the build,
    // when text and handlers are in place, and the focus is set once the window is shown.
    template <typename Control = YEdit>
    YEdit& Show(
        const YString& text, const std::function<void(YEdit&)>& prepare = [](YEdit&) {})
    {
        desktop.Show([&](YWindow& window) {
            window.moveToScreenCenter = false;
            window.position = {700, 300};
            auto& panel = window.AddLayout<YLayoutVertical>().Add<YPanel>("panel");
            panel.SetCaption("Panel");
            YLayout& rows = panel.AddLayout<YLayoutVertical>();
            edit = &rows.Add<Control>("edit", text);
            edit->minClientSize.x = 150;
            edit->minimumLineCount = edit->IsMultiLine() ? 3 : 1;
            edit->OnChange.AddHandler<&Edit::CountChange>(this);
            auto& button = rows.Add<YButton>("default", YString("Default"));
            button.SetDefault();
            button.OnClick.AddHandler<&Edit::CountEnter>(this);
            prepare(*edit);
        });
        desktop.Run([&] { edit->SetFocus(); });
        return *edit;
    }

    // Just inside the character that follows this text in a line.
    YTarget Behind(const YString& before, int32_t line = 0)
    {
        return desktop.Run([&] {
            YFont& font = *edit->GetFont();
            return YTarget(*edit,
                YPoint{edit->innerRect.left + 4 + font.GetTextWidth(before),
                    edit->innerRect.top + line * font.GetLineHeight() + 5});
        });
    }

    // Returns the lines as shown, so a wrapped paragraph gives several entries. Each range is a
    // start and an end within the whole text.
    std::vector<std::string> GetLines() const
    {
        std::vector<std::string> texts;
        for (const Range line : edit->GetLines()) {
            texts.push_back(ToStd(edit->GetText().SubString(line.start, line.GetLength())));
        }
        return texts;
    }

    void PressCtrl(char letter) { desktop.PressKey(KeyCodeOf(letter), YKey::Ctrl); }
    // Replaces the clipboard's content, which stays there for later steps of the same test.
    void Paste(const YString& text)
    {
        desktop.Run([&] { SetClipboardText(text); });
        PressCtrl('V');
    }
    // Looks up each key just before clicking it, in whichever window is on top at that moment. A
    // name that closes the keyboard must come last, because the following lookup would search
    // another window.
    void ClickKeys(std::initializer_list<const char*> names)
    {
        for (const char* name : names) {
            desktop.Click(desktop.Find(name, &desktop.GetTopWindow()));
        }
    }
    // The assertion leaves only this helper when it fails; the calling test goes on.
    void OpenKeyboard()
    {
        desktop.Click(desktop.Find("Key", edit));
        ASSERT_EQ(desktop.GetTopWindow().GetName(), "Keyboard");
    }

    int changes = 0;
    int enters = 0;
    // Declared after the counters and so destroyed before them, which keeps them valid for
    // handlers that run while the windows go away.
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    // Set by Show and owned by the window; it must not be used once the field has been deleted.
    YEdit* edit = nullptr;
};

// The typed # marks the caret and replaces a selection, so the resulting text shows both at once.
TEST_F(Edit, KeysMoveSelectAndDelete)
{
    struct Press {
        YKeyCode key;
        uint32_t with = 0;
    };
    // Left and Right without Shift collapse a selection to its near end: after End and twice
    // Shift+Left, "ad" is selected, and Left puts the caret in front of it, giving "le#ad".
    // Backspace at the start and Delete at the end do nothing. Shift+Right followed by Shift+Left
    // leaves an empty selection, so Backspace removes just the "l". Ctrl+Tab types a tab, since
    // Tab alone moves the focus.
    const struct {
        std::vector<Press> presses;
        const char* afterTyping;
    } cases[] = {
        {{}, "#lead"},
        {{{End}, {Left}}, "lea#d"},
        {{{End}, {Right}, {Home}, {Left}, {Right}}, "l#ead"},
        {{{Right}, {End, YKey::Shift}}, "l#"},
        {{{End}, {Left, YKey::Shift}, {Left, YKey::Shift}, {Left}}, "le#ad"},
        {{{Right, YKey::Shift}, {Right, YKey::Shift}, {Right}}, "le#ad"},
        {{{Right}, {Right, YKey::Shift}, {Left, YKey::Shift}, {Backspace}}, "#ead"},
        {{{Backspace}, {Delete}, {End}, {Delete}, {Backspace}}, "ea#"},
        {{{KeyCodeOf('A'), YKey::Ctrl}, {Delete}, {Tab, YKey::Ctrl}}, "\t#"},
    };
    for (const auto& [presses, afterTyping] : cases) {
        Show("lead");
        for (const auto& [key, with] : presses) {
            desktop.PressKey(key, with);
        }
        desktop.Type("#");
        EXPECT_EQ(edit->GetText(), afterTyping);
    }
}

TEST_F(Edit, ACharacterOfTwoUnitsIsNeverSplit)
{
    Show(YString(u"\U0001F3B8\U0001F3B9\U0001F3BA"));
    // Each character takes two units. Right moves to 2, Delete removes the second character, End
    // and Left return to 2, and Backspace removes the first, each time a whole pair.
    for (const YKeyCode key : {Right, Delete, End, Left, Backspace}) {
        desktop.PressKey(key);
    }
    EXPECT_EQ(edit->GetText(), YString(u"\U0001F3BA"));

    // The text holds two units, which leaves room for two. The "a" takes one, and the pair that
    // follows is dropped whole instead of filling the last unit with half of it.
    desktop.Run([&] { edit->SetMaxLength(4); });
    Paste(YString(u"a\U0001F3B8"));
    EXPECT_EQ(edit->GetText(), YString(u"a\U0001F3BA"));
}

TEST_F(Edit, OnlyTheUserPostsChanges)
{
    Show("lead");
    desktop.Run([&] { edit->SetText("Lead voice"); });
    desktop.PressKey(End);
    // Cuts ten characters to "Lead v" and pulls the caret back from 10 to 6, still without posting
    // a change.
    desktop.Run([&] { edit->SetMaxLength(6); });
    EXPECT_EQ(edit->GetCaretPosition(), 6);
    EXPECT_EQ(changes, 0);

    // The field is full, so x is refused and not counted. The two changes are the Backspace and
    // the é.
    desktop.Type("x");
    desktop.PressKey(Backspace);
    desktop.Type(YString(u"é"));
    EXPECT_EQ(edit->GetText(), YString(u"Lead é"));
    EXPECT_EQ(changes, 2);
}

TEST_F(Edit, TheMouseSelects)
{
    Show(YString(u"wide chœur là-bas"));
    desktop.Click(Behind("wi"));
    desktop.Click(Behind("wide c"), YKey::Shift);
    EXPECT_EQ(edit->GetSelection(), (Range{2, 6}));
    // Dragged from right to left, yet the range still has its smaller position first.
    desktop.DragTo(Behind("wide"), Behind("w"));
    EXPECT_EQ(edit->GetSelection(), (Range{1, 4}));
    desktop.DoubleClick(Behind(YString(u"wide chœur ")));
    // The hyphen ends the word, so "là" is selected, positions 11 to 13.
    EXPECT_EQ(edit->GetSelection(), (Range{11, 13}));

    // Three pixels of movement must not start a selection; otherwise the "!" could replace text
    // instead of being appended.
    desktop.DragBy(Behind(edit->GetText()), {3, 0});
    desktop.Type("!");
    EXPECT_EQ(edit->GetText(), YString(u"wide chœur là-bas!")) << "a shaky click selects nothing";
}

TEST_F(Edit, ADoubleClickSelectsAWordOfAnyScript)
{
    for (const char16_t* word : {u"Größe", u"громко", u"音量", u"Band7"}) {
        Show(YString(word) + "-more");
        desktop.DoubleClick(Behind(""));
        EXPECT_EQ(edit->GetSelection(), (Range{0, YString(word).GetLength()})) << ToStd(YString(word));
    }
}

TEST_F(Edit, HomeAndEndStayOnTheShownLineOfABrokenWord)
{
    Show<YMultiLineEdit>(YString(u"WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"));
    ASSERT_GE(edit->GetLines().size(), 3u);
    const Range second = edit->GetLines()[1];
    desktop.PressKey(Down);
    desktop.PressKey(Right);
    for (int i = 0; i < 2; ++i) {
        desktop.PressKey(Home);
        EXPECT_EQ(edit->GetCaretPosition(), second.start);
        EXPECT_EQ(edit->GetCaretLine(), 1);
    }
    for (int i = 0; i < 2; ++i) {
        desktop.PressKey(End);
        EXPECT_EQ(edit->GetCaretPosition(), second.end);
        EXPECT_EQ(edit->GetCaretLine(), 1);
    }
    desktop.PressKey(Up);
    EXPECT_EQ(edit->GetCaretLine(), 0);
    desktop.Click(Behind(edit->GetText().SubString(0, second.start), 1));
    EXPECT_EQ(edit->GetCaretLine(), 1);
}

TEST_F(Edit, PastedLinesEndOnce)
{
    Show<YMultiLineEdit>("");
    // The pairs and single characters that end a line each become one "\n"; a single-line edit
    // turns the break into one space.
    Paste("a\r\nb\rc\n");
    EXPECT_EQ(edit->GetText(), "a\nb\nc\n");
    Show("");
    Paste("a\r\nb");
    EXPECT_EQ(edit->GetText(), "a b");
}

TEST_F(Edit, ALongLineFollowsItsCaret)
{
    Show("The first words are pushed out by the last ones, which stay in view.");
    // The position under a point near the left edge tells how far the text has been scrolled
    // sideways.
    const auto findFirstShown = [&] { return desktop.Run([&] { return edit->PositionFromPoint({8, 8}); }); };
    desktop.PressKey(End);
    EXPECT_GT(findFirstShown(), 30);
    // The pointer ends far to the left of the field, which takes the caret to 0 and scrolls the
    // text back with it.
    desktop.DragBy(Behind(""), {-1000, 0});
    EXPECT_EQ(edit->GetCaretPosition(), 0);
    EXPECT_EQ(findFirstShown(), 0);
}

TEST_F(Edit, PastesWithinFilterAndLength)
{
    // Each paste replaces the "23" of "1234", which is selected backwards. The integer filter
    // drops single characters, so "-7.5 dB" leaves "-75". The float filter reads a lone comma as
    // the decimal point, but drops commas that come with a point or with other commas. In the last
    // case the kept "1" and "4" leave room for three characters; x is filtered out before the
    // length is applied, so "-7." fits.
    const struct {
        const YCharFilter::Interface& filter;
        int32_t maxLength;
        const char *pasted, *result;
    } cases[] = {
        {YCharFilter::AllFilter, 99, "a\tb\nc", "1a b c4"},
        {YCharFilter::IntegerFilter, 99, "-7.5 dB", "1-754"},
        {YCharFilter::AllFilter, 99, "7,5", "17,54"},
        {YCharFilter::FloatFilter, 99, "7,5 dB", "17.54"},
        {YCharFilter::FloatFilter, 99, "1,234.5", "11234.54"},
        {YCharFilter::FloatFilter, 99, "1,234,567", "112345674"},
        {YCharFilter::FloatFilter, 5, "x-7.5", "1-7.4"},
    };
    for (const auto& entry : cases) {
        Show("1234", [&](YEdit& field) {
            field.SetFilter(entry.filter);
            field.SetMaxLength(entry.maxLength);
            field.SetSelection(3, 1);
        });
        // Show does not reset the counter, and every paste must post exactly one change, however
        // many characters it brings.
        changes = 0;
        Paste(entry.pasted);
        EXPECT_EQ(changes, 1);
        EXPECT_EQ(edit->GetText(), entry.result);
        // The caret stands behind the pasted text, in front of the "4" that was kept.
        EXPECT_EQ(edit->GetCaretPosition(), edit->GetText().GetLength() - 1);
    }
    // Continues from "1-7.4" with at most five characters: Backspace removes the point, x is
    // filtered out, 5 fits and 6 finds the field full.
    desktop.PressKey(Backspace);
    desktop.Type("x56");
    EXPECT_EQ(edit->GetText(), "1-754");
}

TEST_F(Edit, ANumberIsTypedWithADecimalComma)
{
    Show("", [](YEdit& field) { field.SetFilter(YCharFilter::FloatFilter); });
    desktop.Type("-1,5");
    EXPECT_EQ(edit->GetText(), "-1.5");
}

TEST_F(Edit, AReadOnlyTextIsCopiedAndAMaskedOneGoesNowhere)
{
    Show(YString(u"café"), [](YEdit& field) { field.SetReadOnly(true); });
    PressCtrl('A');
    PressCtrl('C');
    desktop.Type("x");
    desktop.PressKey(Delete);
    // Drops the selection, so that a paste wrongly let through would show as a longer text.
    desktop.PressKey(End);
    PressCtrl('V');
    EXPECT_EQ(edit->GetText(), YString(u"café"));

    Show("secret", [](YEdit& field) { field.maskCharacter = u'*'; });
    PressCtrl('A');
    PressCtrl('C');
    desktop.Run([&] {
        // The masked edit's Ctrl+C has left the clipboard as the read-only edit filled it. The
        // stored state has no text attribute either, so the given default comes back.
        EXPECT_EQ(GetClipboardText(), YString(u"café"));
        EXPECT_EQ(edit->GetDisplayText(), "******");
        YXMLItem state;
        edit->StoreState(state);
        EXPECT_EQ(state.GetAttribute("text", "none"), "none");
    });
}

TEST_F(Edit, EnterIsTheWindowsUnlessTheEditNeedsIt)
{
    Show("");
    desktop.PressKey(Enter);
    EXPECT_EQ(enters, 1) << "the default button";

    // The handler counts in changes, so the unchanged enters at the end of the test shows that
    // neither this edit nor the multi-line one passed Enter on to the default button.
    Show("", [&](YEdit& field) { field.OnEnter.AddHandler<&Edit::CountChange>(this); });
    desktop.PressKey(Enter);
    EXPECT_EQ(changes, 1);

    Show<YMultiLineEdit>("");
    desktop.PressKey(Enter);
    EXPECT_EQ(GetLines(), (std::vector<std::string>{"", ""}));
    EXPECT_EQ(enters, 1);
}

TEST_F(Edit, KeysThatTypeAreNoShortcuts)
{
    Show("");
    // DispatchEvent returns whether the key press was taken. An editable field has to take keys
    // that produce characters, or they would go on to shortcuts; a read-only one lets them pass.
    const auto takes = [&](YKeyCode key) {
        return desktop.Run(
            [&] { return edit->root->DispatchEvent({.type = YEventType::KeyDown, .key = key}); });
    };
    for (const bool isReadOnly : {false, true}) {
        desktop.Run([&] { edit->SetReadOnly(isReadOnly); });
        for (const YKeyCode key : {KeyCodeOf('R'), KeyCodeOf('7'), Space}) {
            EXPECT_EQ(takes(key), !isReadOnly) << static_cast<int>(key);
        }
    }
}

TEST_F(Edit, WrapsAndScrollsLines)
{
    Show<YMultiLineEdit>("one\ntwo WWWWWWWWWWWW WWWWWWWWWWWWWWWWWWWW\nfour\nfive");
    const std::vector<std::string> lines = GetLines();
    // The seven lines are "one", "two", the shorter W word, the longer one broken in two, "four"
    // and "five".
    ASSERT_EQ(lines.size(), 7u);
    EXPECT_EQ(lines[1], "two");
    EXPECT_EQ(lines[3] + lines[4], std::string(20, 'W')) << "a long word loses nothing";

    desktop.PressKey(Down);
    desktop.PressKey(End);
    EXPECT_EQ(edit->GetCaretPosition(), 7);
    desktop.PressKey(Home);
    desktop.PressKey(PageDown);
    desktop.PressKey(PageDown, YKey::Shift);
    EXPECT_EQ(edit->GetCaretLine(), 6);
    EXPECT_EQ(edit->GetFirstVisibleLine(), 4);
    desktop.PressKey(PageUp);
    EXPECT_EQ(edit->GetCaretLine(), 3) << "a page has three lines";
    desktop.PressKey(PageDown);

    // Three wheel steps take the first visible line from 4 to 1, so the top row shows "two", which
    // starts at position 4; behind its "t" is 5.
    desktop.TurnWheel(*edit, 3);
    desktop.Click(Behind("t", 0));
    EXPECT_EQ(edit->GetCaretPosition(), 5);

    desktop.Run([&] { edit->SetWrapLines(false); });
    ASSERT_EQ(GetLines().size(), 4u);
    desktop.PressKey(End);
    desktop.Click(
        {*edit, YPoint{edit->innerRect.right - 6, desktop.Run([&] {
                           return edit->innerRect.top
                               + (1 - edit->GetFirstVisibleLine()) * edit->GetFont()->GetLineHeight() + 5;
                       })}});
    EXPECT_EQ(edit->GetCaretPosition(), 40) << "the end of the line has come into view";
}

TEST_F(Edit, PaintsSelectionAndABlinkingCaret)
{
    Show("a     b");
    // A point among the spaces shows no glyph, so its colour depends only on background, selection
    // and caret.
    const YTarget blank = Behind("a ");
    const YColor ground = desktop.GetPixel(blank);
    PressCtrl('A');
    EXPECT_NE(desktop.GetPixel(blank), ground);

    desktop.Click(blank);
    // The caret line is drawn one pixel to the left of the point clicked.
    const YTarget caret(*edit, *blank.point - YPoint{1, 0});
    const YColor first = desktop.GetPixel(caret);
    desktop.AdvanceClock(200);
    EXPECT_NE(desktop.GetPixel(caret), first);
    // Moving the focus away has to stop the blinking timer.
    desktop.PressKey(Tab);
    EXPECT_FALSE(edit->timerRunning);
}

TEST_F(Edit, TheKeyboardWindowStartsFromThePresentTextAndHandsItBack)
{
    Show("");
    OpenKeyboard();
    EXPECT_EQ(desktop.GetTopWindow().position.y, desktop.Run([&] { return edit->GetScreenPosition().y; }));
    // A capital is set at the start and after "! ", but not after a comma or directly after "?". X
    // is typed and removed again, and CapsLock makes the D large until NoCapsLock. All of it
    // reaches the edit as one change when the keyboard closes.
    ClickKeys({"H", "I", ",", "Spacebar", "A", "!", "Spacebar", "B", "7", "C", "X", "BackSpace"});
    ClickKeys({"CapsLock", "D", "NoCapsLock", "?", "E", "close"});
    EXPECT_EQ(edit->GetText(), "Hi, a! B7cD?e");
    EXPECT_EQ(changes, 1);

    desktop.Run([&] { edit->SetText("lead"); });
    desktop.AdvanceClock(200);
    OpenKeyboard();
    desktop.PressKey(Home);
    ClickKeys({"Delete", "L"});
    desktop.Type("-");
    // Escape hands the text back just as the close key does, including what was typed on the real
    // keyboard.
    desktop.PressKey(Escape);
    EXPECT_EQ(edit->GetText(), "L-ead");

    desktop.AdvanceClock(200);
    OpenKeyboard();
    // Deleting the edit has to take its open keyboard along, leaving one window; edit is dangling
    // from here on.
    desktop.Run([&] { delete edit; });
    EXPECT_EQ(desktop.GetShownWindows().size(), 1u);
}

TEST_F(Edit, TheKeyboardWindowStaysOnTheScreen)
{
    Show("");
    const YRect screen = desktop.Run([&] {
        const YRect area = edit->GetScreenWorkArea(edit);
        // Puts the window's corner at the far corner of the work area, where a keyboard opened
        // beside the edit would not fit. The area includes its right and bottom edges, hence the +
        // 1 below.
        edit->root->SetScreenPosition({area.right, area.bottom});
        return area;
    });
    OpenKeyboard();
    const YControl& keyboard = desktop.GetTopWindow();
    EXPECT_EQ(keyboard.position + keyboard.size, (YPoint{screen.right + 1, screen.bottom + 1}));
}

// An integer field leaves out the letters, special characters and Enter, and disables the point.
// The real keyboard is filtered too, so x does not arrive. A multi-line edit offers Tab and Enter,
// which type "\t" and "\n".
TEST_F(Edit, TheKeysFollowFilterAndLines)
{
    Show("", [](YEdit& field) { field.SetFilter(YCharFilter::IntegerFilter); });
    OpenKeyboard();
    EXPECT_FALSE(desktop.IsShown("Letters") || desktop.IsShown("SpecChar") || desktop.IsShown("Enter"));
    EXPECT_FALSE(desktop.Find(".").enabled);
    ClickKeys({"-", "4"});
    desktop.Type("x");
    ClickKeys({"close"});
    EXPECT_EQ(edit->GetText(), "-4");

    Show<YMultiLineEdit>("");
    OpenKeyboard();
    ClickKeys({"Tab", "Enter", "close"});
    EXPECT_EQ(edit->GetText(), "\t\n");
}

TEST_F(Edit, BearsRandomInputAtAnySize)
{
    Show<YMultiLineEdit>("some words\nto begin with");
    desktop.Run([&] {
        constexpr YKeyCode kKeys[] = {Left, Right, Up, Down, Home, End, PageUp, PageDown, Backspace, Delete,
            Enter, KeyCodeOf('A'), KeyCodeOf('C'), KeyCodeOf('V')};
        std::mt19937 random(16);
        const auto below = [&](int count) { return static_cast<int32_t>(random() % count); };
        for (int i = 0; i < 6000; ++i) {
            // Every 40 events the mode, limits, selection and size change under the existing text.
            // Selection ends run from -5 to 54 in either order, and sizes are often zero, so the
            // edit has to bring them into range itself.
            if (i % 40 == 0) {
                edit->SetMultiLine(below(3));
                edit->SetWrapLines(below(2));
                edit->SetMaxLength(below(200));
                edit->SetSelection(below(60) - 5, below(60) - 5);
                edit->size = {below(3) * below(100), below(3) * below(40)};
                edit->UpdateGeometryAll();
            }
            const YPoint point = edit->windowPosition + YPoint{below(200) - 20, below(90) - 20};
            // Set directly, so it need not agree with the button events that came before.
            edit->leftPressed = below(2);
            edit->HandleEvent({static_cast<YEventType>(below(static_cast<int>(YEventType::FocusGained))),
                point.x, point.y, static_cast<uint32_t>(below(64)), kKeys[below(std::ssize(kKeys))],
                u"W i"[below(3)], below(500) - 250});
            edit->RepaintNow();
            // Holds after each event, whatever shortened the text; painting comes first, so it
            // also meets the state just produced.
            ASSERT_LE(edit->GetSelection().end, edit->GetText().GetLength());
        }
    });
}

TEST_F(Edit, ComesFromADescription)
{
    Show("", [](YEdit& field) {
        // The selection end is cut to the text's length, so "2.5" is selected and the typed point
        // replaces it. The filter refuses x, and the limit of five refuses the 3.
        field.LoadFromXml(Parse(R"(<edit maxlength="5" text="12.5" showchar="*" filter="FLOAT"
            selectionstart="1" selectionend="2147483647"/>)"));
    });
    desktop.Type("x.0123");
    EXPECT_EQ(edit->GetText(), "1.012");
    EXPECT_TRUE(edit->IsMasked());
}

} // namespace
