/*
 * Makes three gallery pages: edits in different settings, the same edits with a keyboard opened
 * from one of them, and keyboards built into a window. The two pages with edits share one window
 * class and differ only in what the driver does after it is built. The driver finds the edits by
 * their titles, which AddRow also uses as control names.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/widgets/YEdit.h"
#include "gui/widgets/YKeyboardControl.h"
#include "gui/widgets/YPanel.h"
#include "gui/widgets/YStatic.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

// Four paragraphs; the first takes 74 characters with its line break.
constexpr char kNote[] = "Two voices above the lead, a third and a fifth, in the upper bands alone.\n"
                         "The lowest band stays dry, so that the bass keeps its place.\n"
                         "For choirs, widen the panorama and lengthen the attack.\n"
                         "Made at 120 BPM.";

class YEditsWindow : public YWindow {
public:
    YEditsWindow()
        : YWindow({}, "Edits")
        , table(AddLayout<YLayoutVertical>().Add<YPanel>("table").AddLayout<YLayoutGrid>(2))
    {
        // "Focused" and "Hot" are looked up by the driver functions below, so a new title here
        // needs the same change there.
        AddRow("Focused", "Wide choir, late");
        AddRow("At rest", "Lead with a fifth");
        AddRow("Hot", "Under the pointer");
        AddRow("Disabled", "Not now").enabled = false;
        AddRow("Empty", "").placeholder = "Not required";
        AddRow("Masked", "secret").maskCharacter = u'●';
        AddRow("Read only", "No keyboard button").SetReadOnly(true);
        AddRow("Centred", "440.0").SetCenterText(true);

        YEdit& wrapped = AddRow<YMultiLineEdit>("Wrapped", kNote);
        wrapped.minimumLineCount = 5;
        // The selection starts within the first paragraph and ends beyond it, as the second one
        // starts at 74. It thus shows how a selection crosses a line break.
        wrapped.SetSelection(42, 89);
        YEdit& unwrapped = AddRow<YMultiLineEdit>("Not wrapped", kNote);
        // Unwrapped, the note takes four lines, one more than this minimum.
        unwrapped.minimumLineCount = 3;
        unwrapped.SetWrapLines(false);
    }

private:
    // Returns the base type, so that callers set up both kinds of edit in the same way. The kind
    // is YEdit unless the caller names another.
    template <typename Edit = YEdit> YEdit& AddRow(const char* title, const YString& text)
    {
        table.Add<YStatic>({}, YString(title) + ":");
        YEdit& edit = table.Add<Edit>(title, text);
        edit.minClientSize.x = 280;
        return edit;
    }

    YLayoutGrid& table;
};

class YKeyboardsWindow : public YWindow {
public:
    YKeyboardsWindow()
        : YWindow({}, "Keyboards")
        , rows(AddLayout<YLayoutVertical>())
    {
        AddKeyboard<YMultiLineEdit>("Any text", YCharFilter::AllFilter).minimumLineCount = 2;
        AddKeyboard<YEdit>("Hexadecimal", YCharFilter::IntegerHexaFilter);
        AddKeyboard<YEdit>("Whole numbers", YCharFilter::IntegerFilter);
    }

private:
    // The edit comes first because the keyboard is created for it, and it has its filter by then.
    // Both stand in one vertical layout, the keyboard below its edit.
    template <typename Edit> YEdit& AddKeyboard(const char* title, const YCharFilter::Interface& filter)
    {
        auto& panel = rows.Add<YPanel>(title);
        panel.SetCaption(title);
        YLayout& layout = panel.AddLayout<YLayoutVertical>();
        YEdit& edit = layout.Add<Edit>("edit");
        edit.SetFilter(filter);
        layout.PlaceControl(YKeyboardControl::CreateForEdit(edit, panel));
        return edit;
    }

    YLayout& rows;
};

// The double click selects text in the first edit and gives it the focus. The pointer moves to
// "Hot" afterwards, as the click would otherwise leave it over "Focused".
const YGalleryPage edits("widgets-edits", YGalleryPage::Make<YEditsWindow>, [](YDesktopDriver& desktop) {
    desktop.DoubleClick({"Focused", YPoint{55, 10}});
    desktop.MoveTo("Hot");
});

// The inner Find limits the search for "Key" to the edit "Hot", so that no other edit's button can
// be found instead.
const YGalleryPage keyboardWindow("widgets-keyboard-window", YGalleryPage::Make<YEditsWindow>,
    [](YDesktopDriver& desktop) { desktop.Click(desktop.Find("Key", &desktop.Find("Hot"))); });

const YGalleryPage keyboards("widgets-keyboards", YGalleryPage::Make<YKeyboardsWindow>);

} // namespace
