/*
 * Opens the gallery pages one by one in a simulated desktop and looks for faults a user would
 * meet: controls out of reach, cut captions, faulty help, and fields that misread their own text.
 * The Find functions walk down a control tree and gather a description of each fault, so an empty
 * string means that all is well. They touch live controls, so the tests call them through
 * desktop.Run.
 */
#include "gfx/YFont.h"
#include "gui/style/YCaptionPanel.h"
#include "gui/style/YTexturedStyle.h"
#include "gui/widgets/YControlValue.h"
#include "gui/window/ControlParts.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gui/HelpCheck.h"
#include "values/EnteredText.h"

#include <span>

namespace {

std::vector<std::string> GetPageNames()
{
    std::vector<std::string> names;
    for (const auto& [name, page] : YGalleryPage::GetAll()) {
        names.push_back(name);
    }
    return names;
}

constexpr int32_t kLongestKeptCaption = 240; // the style cuts longer ones on purpose

YString FindCutCaptions(const YControl& control)
{
    YString found;
    // Captions are measured with the fonts of a textured style; under another style there is
    // nothing to compare and the control passes.
    auto* const style = dynamic_cast<YTexturedStyle*>(&control.GetStyle());
    if (const YCaptionPanel* const panel = YCaptionPanel::Find(control); style && panel && panel->IsShown()) {
        const YStdFont font =
            style->GetImages().GetCaptionImages(control.controlType, control.captionType)->font;
        const int32_t width = style->GetStdFont(font).GetTextWidth(control.caption);
        // A caption 300 wide passes with 250 free, as 240 is enough for it, while one 200 wide
        // with 180 free is reported.
        if (std::min(width, kLongestKeptCaption) > panel->GetFreeRect().GetWidth()) {
            found = control.caption + "; ";
        }
    }
    for (const YControl* child : control.children) {
        found.Append(FindCutCaptions(*child));
    }
    return found;
}

// What a field shows must give the same text when it is typed again.
YString FindMisreadTexts(const YControl& control)
{
    constexpr int kPositions = 37;
    YString found;
    auto* const field = dynamic_cast<const YControlValue*>(&control);
    if (YValue* const value = field && field->typingEnabled ? field->GetValue() : nullptr) {
        const double before = value->GetNormalized();
        // Tries 38 positions from 0 to 1 and stops at the first fault, so one field gives one
        // message at most.
        for (int i = 0; i <= kPositions && found.IsEmpty(); ++i) {
            value->SetNormalized(static_cast<double>(i) / kPositions);
            const YString shown = value->GetText();
            // Moves the value far away first. Otherwise a text that is not understood would leave
            // the value where it was and seem to be read correctly.
            value->SetNormalized(i < kPositions / 2 ? 1 : 0);
            SetFromEnteredText(*value, shown);
            // Compares the texts, not the values, since a shown text may be rounded.
            if (!(value->GetText() == shown)) {
                found = control.GetName() + ": " + shown + " gives " + value->GetText() + "; ";
            }
        }
        // The value goes back to where it stood before the other checks see the page.
        value->SetNormalized(before);
    }
    for (const YControl* child : control.children) {
        found.Append(FindMisreadTexts(*child));
    }
    return found;
}

// Of a control that is larger than its view, a part is enough.
YString FindCutControls(const YControl& control)
{
    constexpr int32_t kEnough = 150;

    YString found;
    if (control.CanTakeFocus()) {
        // Scrolled first, so a control counts as cut when it cannot be brought into view, not
        // merely because it starts outside it.
        ScrollIntoView(control);
        // A control 400 by 20 must show 150 by 20. If 100 by 20 is visible, 50 are lacking and it
        // is reported.
        const YSize lack = Smaller(control.size, {kEnough, kEnough})
            - YSize{control.visibleRect.GetWidth(), control.visibleRect.GetHeight()};
        if (lack.x > 0 || lack.y > 0) {
            found = control.name + "; ";
        }
    }
    for (const YControl* child : control.children) {
        found.Append(FindCutControls(*child));
    }
    return found;
}

// Pages whose controls are made up for the gallery, not those of the product.
bool HasSampleControls(const std::string& page)
{
    constexpr const char* kBeginnings[] = {
        "dialogs", "generators-equalizer", "menus", "panels-made", "widgets"};
    return std::ranges::any_of(
        kBeginnings, [&](const char* beginning) { return page.starts_with(beginning); });
}

class Gallery : public testing::TestWithParam<std::string> { };

TEST_P(Gallery, EachControlOfAPageCanBeReachedWhereItsWindowIsTiled)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(2); });
    const RECT screen{0, 0, 3840, 2160};
    // One monitor whose work area is the whole screen, so the windows first open with plenty of
    // room.
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), screen, screen}});
    YGalleryPage::GetAll().at(GetParam())->Show(desktop);

    for (YControl* window : desktop.GetShownWindows()) {
        if (window->controlType == YControlType::Menu) {
            continue;
        }
        EXPECT_EQ(desktop.Run([&] { return FindCutControls(*window); }), "");
        const HWND handle =
            desktop.Run([&] { return YWindows::Get().GetWindowSystem().GetNativeWindow(*window); });
        // The controls are checked again after the window has shrunk. Settle must come between, or
        // they would be judged by their old places.
        desktop.GetMemory().PlaceWindow(handle, {0, 0, 683, 768});
        desktop.Settle();
        EXPECT_EQ(desktop.Run([&] { return FindCutControls(*window); }), "") << "tiled";
    }
}

TEST_P(Gallery, PageOpensShowsSomethingAndHasSoundHelpCaptionsAndFields)
{
    YDesktopDriver desktop([] { return CreateGalleryStyle(); });
    YGalleryPage::GetAll().at(GetParam())->Show(desktop);

    const YBitmap picture = desktop.TakePicture();
    // The row after the last serves as the end, which relies on the rows lying one after another
    // in memory.
    const std::span pixels(picture.GetPixels(), picture.GetRow(picture.GetHeight()));
    // If all pixels equal the first one, the page drew nothing.
    EXPECT_LT(std::ranges::count(pixels, pixels.front()), std::ssize(pixels));

    for (YControl* window : desktop.GetShownWindows()) {
        EXPECT_EQ(desktop.Run([&] { return FindHelpFaults(*window); }), "");
        if (!HasSampleControls(GetParam())) {
            EXPECT_EQ(desktop.Run([&] { return FindUnexplainedControls(*window); }), "");
        }
        EXPECT_EQ(desktop.Run([&] { return FindCutCaptions(*window); }), "");
        EXPECT_EQ(desktop.Run([&] { return FindMisreadTexts(*window); }), "");
    }
}

INSTANTIATE_TEST_SUITE_P(, Gallery, testing::ValuesIn(GetPageNames()), [](const auto& page) {
    std::string name = page.param;
    // GoogleTest allows letters, digits and underscores in these names. Pages that differ just in
    // '-' and '_' would clash.
    std::ranges::replace(name, '-', '_');
    return name;
});

} // namespace
