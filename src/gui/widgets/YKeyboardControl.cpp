/*
 * Builds an on-screen keyboard out of buttons and turns their clicks into events for an edit. The
 * constructor lays out panes from left to right and leaves out those that the character filter
 * does not call for. Each key carries its code; the click handlers make an event of it, and Send
 * focuses the target edit and hands the event over. Until SetTarget has been called, clicks do
 * nothing. The last part belongs to the edit itself: it opens a window with these keys and a
 * second edit, copies its state there, and copies it back on closing.
 */
#include "gui/widgets/YKeyboardControl.h"

#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutOccupyBorder.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/KeyIcons.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YSpacer.h"
#include "gui/window/ControlParts.h"
#include "gui/window/YStyle.h"

namespace {

constexpr int32_t kLoneNumbersWidth = 150;
constexpr int32_t kLinesInKeyboardWindow = 4; // at least, of an edit that has several

class KeyButton : public YButton {
public:
    KeyButton(YControl* parent, const YString& name, YContentRef face, int32_t code)
        : YButton(parent, name, std::move(face))
        , code(code)
    {
        tabStop = false;
    }

    // The cast is unchecked, so only a handler attached to a KeyButton may call this.
    static int32_t GetCode(const YOnClickParams& click)
    {
        return static_cast<KeyButton*>(click.sender)->code;
    }

private:
    const int32_t code; // a character, or a YKeyCode
};

// Walks back from the caret, beginning with the character before it. A letter found first means
// the middle of a sentence; an end mark or the start of the text means a new one, and other
// characters are skipped. "Hi. " with index 4 gives true, "Hi " with index 3 gives false, and
// index 0 gives true.
bool StartsSentence(const YString& text, int32_t index)
{
    while (--index >= 0) {
        if (YCharFilter::AlphaStrictFilter.IsAllowed(text[index])) {
            return false;
        }
        if (text[index] == u'.' || text[index] == u'!' || text[index] == u'?') {
            break;
        }
    }
    return true;
}

} // namespace

// ---- The keys

YKeyboardControl::YKeyboardControl(
    YControl* parent, const YString& name, const YCharFilter::Interface& filter, bool multiLine)
    : YControl(parent, name)
    , topLayout(AddLayout<YLayoutTop>())
    , bottomLayout(AddLayout<YLayoutBottom>())
    , panes(AddLayout<YLayoutHorizontal>())
{
    using namespace YCharFilter;
    controlType = YControlType::Empty;
    tabStop = false;
    backspaceIcon.LoadFromMemory(kBackspaceIcon, kBackspaceIconSize);
    enterIcon.LoadFromMemory(kEnterIcon, kEnterIconSize);

    const uint8_t classes = filter.GetCharacterClasses();
    // A filter for hexadecimal letters also gets the whole letter pane; AddKeyRows disables the
    // keys it rejects.
    const bool hasLetters = (classes & (kLetters | kHexadecimalLetters)) != 0;
    if (hasLetters) {
        AddCapsModes(AddPane("SpecKeys1", 0));
        YLayout& letters = AddPane("Letters", 10);
        AddKeyRows(letters, {{"QWERTYUIOP"}, {"ASDFGHJKL", 10, 10}, {"ZXCVBNM", 20, 30}}, filter);
        AddCharacterKey(AddRow(letters, "SpacebarContainer", 30, 40), "Spacebar", u' ')
            .SetEnabled(filter.IsAllowed(u' '));
        AddSpacer();
    }
    if (classes & kDigits) {
        AddKeyRows(AddPane("Numbers", 3), {{"789"}, {"456"}, {"123"}, {".0-"}}, filter);
        // Reaches the Numbers container as the last child, so nothing may be added between AddPane
        // and this line. Beside letters it needs no minimum width; alone it would be too narrow
        // without one.
        children[children.GetCount() - 1]->minClientSize.x = hasLetters ? 0 : kLoneNumbersWidth;
    }

    AddSpacer();
    YLayout& special = AddPane("SpecKeys2", 0);
    AddSpecialKey(special, "BackSpace", YContentData::CreateWithTextAndMask("Backspace", &backspaceIcon),
        YKeyCode::Backspace);
    AddSpecialKey(special, "Delete", YContentData::CreateWithText("Delete"), YKeyCode::Delete);
    if (multiLine) {
        AddSpecialKey(special, "Tab", YContentData::CreateWithText("Tab"), YKeyCode::Tab);
        AddSpecialKey(
            special, "Enter", YContentData::CreateWithTextAndMask("Enter", &enterIcon), YKeyCode::Enter);
    }

    // All three classes must be present: a filter with digits and signs but no others gets no such
    // pane.
    if (constexpr uint8_t kAllSigns = kDigits | kSigns | kOthers; (classes & kAllSigns) == kAllSigns) {
        AddSpacer();
        AddKeyRows(AddPane("SpecChar", 0), {{"+-/*="}, {".,!?:"}, {"`@#$%"}, {"<>()~"}}, filter);
    }
}

// The keys are chosen here from the edit's filter and line mode; changing those later does not
// alter the keys.
YKeyboardControl& YKeyboardControl::CreateForEdit(YEdit& edit, YControl& parent)
{
    auto& keyboard = parent.Add<YKeyboardControl>("Keyboard", edit.GetFilter(), edit.IsMultiLine());
    keyboard.SetTarget(edit);
    return keyboard;
}

void YKeyboardControl::SetTarget(YEdit& edit) { target = &edit; }

// Returns the layout inside the new container, not the container itself.
YLayout& YKeyboardControl::AddPane(const YString& name, int32_t shareOfWidth)
{
    auto& pane = panes.Add<YContainer>(name);
    pane.layoutRatio.x = shareOfWidth;
    return pane.AddLayout<YLayoutVertical>();
}

void YKeyboardControl::AddSpacer() { panes.Add<YSpacer>("spacer", YSize{8, 8}); }

void YKeyboardControl::AddCapsModes(YLayout& pane)
{
    pane.Add<YContainer>("Filler");
    // The first two boxes work on the fields by address, so TypesCapital sees the choice without a
    // handler in between.
    const auto add = [&](const char* boxName, const YString& label, const YCheckSource& source) {
        capsModes.Add(pane.Add<YCheckBox>(boxName, label, source)).tabStop = false;
    };
    add("AutoCapsLock", " Auto Caps ", &autoCapitals);
    add("CapsLock", " Caps Lock ", &capsLock);
    add("NoCapsLock", " Disabled ", false);
}

// The border layout keeps the side margins free; the horizontal one, which is returned, takes the
// keys.
YLayout& YKeyboardControl::AddRow(
    YLayout& pane, const YString& rowName, int32_t leftMargin, int32_t rightMargin)
{
    auto& row = pane.Add<YContainer>(rowName);
    row.AddLayout<YLayoutOccupyBorder>(leftMargin, 0, rightMargin, 0);
    return row.AddLayout<YLayoutHorizontal>();
}

void YKeyboardControl::AddKeyRows(
    YLayout& pane, std::initializer_list<KeyRow> rows, const YCharFilter::Interface& filter)
{
    for (const KeyRow& keys : rows) {
        YLayout& row = AddRow(pane, keys.characters, keys.leftMargin, keys.rightMargin);
        // Each byte becomes one character, which holds as long as the rows are plain ASCII.
        for (const char16_t character : std::string_view(keys.characters)) {
            // A rejected character keeps its place as a disabled key, so the rows keep their
            // shape.
            AddCharacterKey(row, YString(character), character).SetEnabled(filter.IsAllowed(character));
        }
    }
}

// Face and code both come from the character given, so letters show as capitals; their case is
// decided at the click.
YControl& YKeyboardControl::AddCharacterKey(YLayout& row, const YString& keyName, char16_t character)
{
    auto& key = row.Add<KeyButton>(keyName, YContentData::CreateWithText(YString(character)), character);
    key.font = YStdFont::Large1;
    key.OnClick.AddHandler<&YKeyboardControl::OnCharacterKey>(this);
    return key;
}

// The code is a YKeyCode here, so the button must be tied to OnSpecialKey: OnCharacterKey would
// type that number as a character.
void YKeyboardControl::AddSpecialKey(YLayout& pane, const YString& keyName, YContentRef face, YKeyCode key)
{
    pane.Add<KeyButton>(keyName, std::move(face), static_cast<int32_t>(key))
        .OnClick.AddHandler<&YKeyboardControl::OnSpecialKey>(this);
}

// ---- Typing

void YKeyboardControl::OnCharacterKey(YOnClickParams& click)
{
    // Tested here as well as in Send, because TypesCapital reads the edit before Send is reached.
    if (!target) {
        return;
    }
    const YString capital(static_cast<char16_t>(KeyButton::GetCode(click)));
    const YString typed = TypesCapital(static_cast<YEdit&>(*target)) ? capital : LowerCase(capital);
    Send({.type = YEventType::Character, .character = typed[0]});
}

bool YKeyboardControl::TypesCapital(const YEdit& edit) const
{
    // While automatic capitals are on, the caps lock flag is not read. The start of the selection
    // counts, since the text before it is what the new character follows.
    return autoCapitals ? StartsSentence(edit.GetText(), edit.GetSelection().start) : capsLock;
}

// Tab alone would move the focus.
void YKeyboardControl::OnSpecialKey(YOnClickParams& click)
{
    const auto key = static_cast<YKeyCode>(KeyButton::GetCode(click));
    const uint32_t modifiers = key == YKeyCode::Tab ? uint32_t{YKey::Ctrl} : 0;
    Send({.type = YEventType::KeyDown, .modifiers = modifiers, .key = key});
    // Send tests the target anew, so the release is dropped if the press has made the edit go
    // away.
    Send({.type = YEventType::KeyUp, .modifiers = modifiers, .key = key});
}

// The edit gets the focus, so that its caret shows.
void YKeyboardControl::Send(YSystemEvent event)
{
    if (!target) {
        return;
    }
    const YPoint pointer = GetCursorWindowPosition();
    event.x = pointer.x;
    event.y = pointer.y;
    // Modifiers held on the real keyboard are added to those of the caller, so the Ctrl that goes
    // with Tab survives.
    event.modifiers |= WindowSystem().GetKeyModifiers();
    target->SetFocus();
    target->HandleEvent(event);
}

// ---- The window that an edit opens

void YEdit::OpenKeyboard()
{
    // Destroys the window of an earlier call before keyboardEdit is pointed at the edit in the new
    // one.
    keyboardWindow.reset();
    auto keyboard = std::make_unique<YKeyboardControl>(nullptr, "Keyboard", *filter, multiLine);
    keyboard->MakeTopLevelWindow(this, "Keyboard", YWindowKind::Tool);
    keyboard->captionType = YCaptionType::None;
    keyboard->autoSaveState = keyboard->moveToScreenCenter = false;
    keyboard->movableByCaption = false;

    // Without a keyboard button, the inner edit cannot open a further keyboard.
    keyboardEdit = &keyboard->topLayout.Add<YEdit>("Edit", text, YKeyboardButton::No);
    CopyStateTo(*keyboardEdit);
    if (multiLine) {
        keyboardEdit->minimumLineCount = std::max(minimumLineCount, kLinesInKeyboardWindow);
    }
    keyboard->SetTarget(*keyboardEdit);
    keyboard->bottomLayout.Add<YButton>("close", YStdButton::Close);
    keyboard->OnClose.AddHandler<&YEdit::OnKeyboardWindowClosed>(this);

    // Its own edit covers this one.
    keyboard->Realize();
    const YRect area = GetScreenWorkArea(this);
    // Centres the window on this edit, which needs the window's size and so comes after Realize.
    // An edit 200 wide at x 1000 and a window 600 wide give 1000 + 100 - 300 = 800.
    const YPoint corner = GetScreenPosition() + YPoint{size.x / 2 - keyboard->size.x / 2, 0};
    keyboard->SetScreenPosition(
        {std::clamp(corner.x, area.left, area.right), std::clamp(corner.y, area.top, area.bottom)});

    // From here the member owns the window and the local pointer is empty.
    keyboardWindow = std::move(keyboard);
    keyboardEdit->SetFocus();
    keyboardWindow->Show(this);
}

// The window is not destroyed here, inside its own OnClose; it stays in keyboardWindow until
// OpenKeyboard is called again.
void YEdit::OnKeyboardWindowClosed()
{
    // Takes back the raise to at least four lines before the state is copied, so that it cannot
    // come along.
    keyboardEdit->minimumLineCount = minimumLineCount;
    keyboardEdit->CopyStateTo(*this);
    FinishChange();
}
