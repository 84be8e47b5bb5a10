/*
 * Shows a window that opens a modal child and reports which answer closed it. A click on "ask"
 * runs Ask, which makes the child, waits in ShowModal and writes the name of the result into the
 * static text beside the button. The page's extra function does that click, so the page appears
 * with the child already open.
 */
#include "gui/layout/YLayoutClient.h"
#include "gui/layout/YLayoutSide.h"
#include "gui/widgets/YButton.h"
#include "gui/widgets/YStatic.h"
#include "tests/gallery/YGalleryPage.h"

namespace {

class YQuestionWindow : public YWindow {
public:
    YQuestionWindow()
        : YWindow({}, "A modal child")
    {
        // An empty control that takes no tab stop just holds the two buttons in a row.
        auto& buttons = AddLayout<YLayoutBottom>().Add<YControl>("buttons");
        buttons.controlType = YControlType::Empty;
        buttons.tabStop = false;
        auto& row = buttons.AddLayout<YLayoutHorizontal>();
        row.Add<YButton>("ok", YStdButton::Ok).SetDefault();
        row.Add<YButton>("cancel", YStdButton::Cancel);
        AddLayout<YLayoutVertical>().Add<YStatic>("question", "Its owner takes no clicks meanwhile.");
    }
};

// Makes its window resizable.
class YRoom : public YControl {
public:
    using YControl::YControl;

    YPlasticity GetPlasticity() override { return {true, true}; }
};

class YOwnerWindow : public YWindow {
public:
    YOwnerWindow()
        : YWindow({}, "A window with a modal child")
    {
        auto& top = AddLayout<YLayoutTop>();
        top.Add<YButton>("ask", "Open the child").OnClick.AddHandler<&YOwnerWindow::Ask>(this);
        answer = &top.Add<YStatic>("answer", "Nothing was answered yet.", YWidth::Growing);
        SetClientControl(&Add<YRoom>("room"));
        minClientSize = {420, 200};
    }

private:
    void Ask()
    {
        // The owner can be destroyed while ShowModal waits. The watch then tests false, and the
        // member answer must not be touched any more; result is a local and stays valid.
        const YControlWatch self(this);
        const YModalValue result = YQuestionWindow().ShowModal(this);
        if (self) {
            answer->SetContent(
                YContentData::CreateWithText(YString("The answer was: ") + GetModalValueName(result)));
        }
    }

    YStatic* answer;
};

const YGalleryPage page("window-modal-child", YGalleryPage::Make<YOwnerWindow>,
    [](YDesktopDriver& desktop) { desktop.Click("ask"); });

} // namespace
