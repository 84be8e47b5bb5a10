/*
 * Opens dialogs from a window that has one button for each entry of kDialogs. A page clicks the
 * control it is named after; the button's click reaches Open, which finds the entry of that name
 * and runs it with the window as owner. The color and value controls stand outside the table and
 * get the click themselves.
 */
#include "gui/dialogs/YColorSelectButton.h"
#include "gui/dialogs/YEditTextDialog.h"
#include "gui/dialogs/YProgressWindow.h"
#include "gui/dialogs/YViewerWindow.h"
#include "gui/layout/YLayoutGrid.h"
#include "gui/style/YBaseStyle.h"
#include "gui/widgets/YTracker.h"
#include "gui/window/ContentLoading.h"
#include "tests/gallery/YGalleryPage.h"
#include "values/UnitValues.h"

namespace {

// A count of zero or less gives an empty text.
YString Repeated(const YString& text, int32_t count)
{
    YString all;
    while (count-- > 0) {
        all.Append(text);
    }
    return all;
}

void ShowViewer(YControl& owner)
{
    YContentRef text = YContentData::CreateWithText({}, 0);
    SetDORU(text.MakeWritable(),
        Repeated(
            "<b>Formant shift</b> moves the resonances of a voice without changing its <i>pitch</i>. ", 12));
    YViewerWindow(&owner, {}, text).ShowModal(&owner);
}

void ShowProgress(YControl& owner)
{
    YProgressWindow progress(
        YString("Processing the presets of \"Vocals\""), &owner, {.maximum = 10, .rowCount = 2});
    progress.SetInfo(YString("Wide choir"), 1);
    progress.SetProgress(4);
    progress.SetProgress(7, 1);
    progress.ShowModal(&owner);
}

// The name is at once the button's caption, its control name and the last part of the page's name,
// so a renamed entry needs the same change in the list of pages.
struct Dialog {
    const char* name;
    void (*run)(YControl& owner);
};

constexpr Dialog kDialogs[] = {
    {"information",
        [](YControl& owner) { ShowInformationMessage(YString("The preset was saved."), &owner); }},
    {"error",
        [](YControl& owner) {
            ShowErrorMessage(
                Repeated("The file \"<R&B> {0}.ypresets\" could not be opened. Make sure it exists. ", 5),
                &owner);
        }},
    {"question",
        [](YControl& owner) {
            AskYesNoQuestionWithNeverAgain(YString("Do you want to replace the preset?"), &owner);
        }},
    {"text",
        [](YControl& owner) {
            RunEditTextDialog(YString("Name of the preset"), "Wide choir", &owner, {.caption = "Rename"});
        }},
    {"lines",
        [](YControl& owner) {
            YEditTextDialog(&owner, YString("Notes"), Repeated("Two voices above, one below. ", 8),
                {.caption = "Information"}, YTextLines::Several)
                .ShowModal(&owner);
        }},
    {"viewer", ShowViewer},
    {"progress", ShowProgress},
    {"style", [](YControl& owner) { owner.GetStyle().ShowConfigurationWindow(&owner); }},
    {"base-style",
        [](YControl& owner) {
            // The qualified call runs YBaseStyle's own version even where the style overrides it,
            // unlike the entry above. The cast is unchecked, so the style must derive from
            // YBaseStyle.
            static_cast<YBaseStyle&>(owner.GetStyle()).YBaseStyle::ShowConfigurationWindow(&owner);
        }},
};

// One button for each dialog.
class YDialogsWindow : public YWindow {
public:
    YDialogsWindow()
        : YWindow({}, "Dialogs")
    {
        YLayout& grid = AddLayout<YLayoutGrid>(2);
        for (const Dialog& dialog : kDialogs) {
            grid.Add<YButton>(dialog.name, YString(dialog.name))
                .OnClick.AddHandler<&YDialogsWindow::Open>(this);
        }
        grid.Add<YColorSelectButton>("color", YColor{190, 209, 79, 255});
        grid.Add<YTracker>("value", std::make_unique<YValueFrequency>());
    }

private:
    void Open(YOnClickParams& click)
    {
        // Open is connected only to the buttons made from kDialogs, so the search below ends at an
        // entry.
        const YString& clicked = static_cast<YControl*>(click.sender)->name;
        std::ranges::find(kDialogs, clicked, [](const Dialog& dialog) {
            return YString(dialog.name);
        })->run(*this);
    }
};

// PageOf("error") gives the page "dialogs-error", whose pose clicks "error". The pose copies both
// arguments, as it runs after this call has returned. The braces build the page in place, because
// the class cannot be copied.
YGalleryPage PageOf(const std::string& control, uint32_t keys = 0)
{
    return {"dialogs-" + control, YGalleryPage::Make<YDialogsWindow>,
        [=](YDesktopDriver& desktop) { desktop.Click(control.c_str(), keys); }};
}

const YGalleryPage pages[] = {PageOf("information"), PageOf("error"), PageOf("question"), PageOf("text"),
    PageOf("lines"), PageOf("viewer"), PageOf("progress"), PageOf("style"), PageOf("base-style"),
    PageOf("color"), PageOf("value", YKey::Shift)};

} // namespace
