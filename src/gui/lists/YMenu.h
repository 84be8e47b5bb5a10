#pragma once

#include "gui/lists/YListBox.h"
#include "gui/lists/YMenuItem.h"

#include <vector>

// A pop-up menu: a list of rows that is a window of its own.
//
//     YMenu menu;
//     menu.AddItem(TranslateText("Copy"), YStdIcon::ClipboardCopy, kCopy);
//     menu.AddSeparator();
//     menu.AddSubMenu(TranslateText("Voices")).AddItem("2", kNoIcon, kTwoVoices);
//     if (menu.ShowModal(&button) == YModalValue::OK) {
//         Perform(menu.chosenId);
//     }
//
// Or the control keeps the menu, calls Show, and reads `chosenId` in a handler of OnClose, which also comes
// when nothing was chosen. It replaces the menu at the next opening, never in that handler.
class YMenu : public YListBoxT<YMenuItem> {
public:
    static constexpr int64_t kNothingChosen = -1;

    explicit YMenu(YControl* ownerControl = nullptr, const YString& name = {});
    ~YMenu() override;

    void AddSeparator();
    YMenu& AddSubMenu(const YString& text, std::optional<YStdIcon> icon = kNoIcon); // the new row owns it

    // At the pointer. ShowModal answers OK when something was chosen, else Cancel.
    void Show(YControl* ownerControl) override;
    YModalValue ShowModal(YControl* ownerControl) override;

    // For a menu bar, whose window is not blocked. The bar gets Left and Right where the menu has no use for
    // them, and one MenuClosed unless it withdraws the menu first.
    void ShowAt(YPoint screenPoint, YControl& bar);
    void Withdraw(); // hides it, and tells nobody

    bool IsOpen() const;
    void Cancel(); // the whole cascade

    void ComputeMinimalSize() override; // fits rows and columns to the screen
    YSize GetMinimalContentSize() override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void NotifyClose() override; // only after Show
    void ShowHelp(YMissingHelp missing, YControl& control) override;
    void LoadFromXml(const YXMLItem& item) override;

    // Until it opens again. What is chosen in a sub-menu stands in the root of the cascade.
    YMenuItem* chosenItem = nullptr;
    int64_t chosenId = kNothingChosen;

protected:
    void OnItemClick(const YSystemEvent& event, int32_t index) override;
    void DrawItemContent(
        YDrawer& drawer, const YContentData& content, YRect rectangle, int32_t index) override;
    int32_t MeasureItemHeight(int32_t index, YDrawer& drawer) const override;

private:
    YPoint GetPointerOnScreen() const;
    void PrepareOpening(YPoint screenPoint, YControl* ownerControl);
    YSize MeasureRows(int32_t availableWidth);
    int32_t GetArrowRoom() const;

    YMenu& GetRootMenu();
    bool IsInCascade(const YControl* window);
    void OpenCurrentSubMenu();
    void CloseSubMenus();
    void ChooseCurrent();
    void EndMenu(YModalValue result);

    bool HandleKeyDown(const YSystemEvent& event);
    bool HandleSidewaysKey(const YSystemEvent& event);
    void OnDeactivated(const YControl* activeWindow);
    void OnHidden();

    YSize rowsSize; // of all that are in view
    int32_t leastRowHeight = 0;
    std::vector<int32_t> rowHeights; // what each needs
    bool hasSubMenus = false;

    // The open menus of a cascade, from its root down.
    YMenu* parentMenu = nullptr;
    YMenu* openSubMenu = nullptr;
    YControlWatch notifyOwner; // of the root
};
