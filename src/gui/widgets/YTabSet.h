#pragma once

#include "gui/widgets/YNotify.h"
#include "gui/widgets/YSelectedIndex.h"
#include "gui/window/YControl.h"

class YButton;

// Whether tabs keep their own widths and scroll between two arrows, or share the whole width equally.
enum class YTabFit { Scrolling, FitAll };

// A row of tabs. Each may stand for a page: a control elsewhere in the window that shows only while its tab
// is selected.
//
// A tab set that is bound to a live setting overwrites it when a window's state loads: such windows clear
// `saveSubControlState`.
class YTabSet : public YControl {
public:
    struct Item {
        YContentRef content;
        YControlWatch page;
        int32_t size = 0; // the width of the content in pixels; 0 is as much as it needs
        YValueStorage<bool> indicator{nullptr}; // once it is bound, the tab has a power sign that switches it
        int32_t width = 0; // what the tab set made of `size`
    };

    YTabSet(YControl* parent, const YString& name, YTabFit fit = YTabFit::Scrolling);

    Item& AddItem(YContentRef content, YControl* page = nullptr, int32_t contentWidth = 0);
    Item& AddItem(const YString& text, YControl* page = nullptr);
    int32_t GetItemCount() const { return items.GetCount(); }
    const Item& GetItem(int32_t index) const { return *items[index]; }
    void SetFitAllButtons(bool fitsAll);

    // An index, or the variable in which it lives from now on. That is limited to the tabs, so add them
    // first. Who changes the variable from outside calls Refresh.
    void SetSelected(const YValueStorage<int32_t>& source, YNotify notify = YNotify::No);
    int32_t GetSelected() const { return selected.Get(GetItemCount()); }

    YRect GetItemRect(int32_t index) const;
    YRect GetIndicatorRect(int32_t index) const; // empty without one
    int32_t ItemAtPoint(YPoint point) const; // or -1
    void EnsureVisible(int32_t index);
    void ShowContextMenu(); // of all tabs

    void Actualise() override;
    void UpdateWindowRect() override;
    YSize GetMinimalContentSize() override;
    YPlasticity GetPlasticity() override;
    void Paint(YDrawer& drawer) override;
    bool PreviewEvent(YControl* child, const YSystemEvent& event) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void CollectHelp(YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void LoadFromXml(const YXMLItem& item) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    YEvent<YOnItemParams<int32_t>> OnIndicatorChange; // with the index of the tab

protected:
    // The content and the indicator, in the drawer's state.
    virtual void DrawItem(YDrawer& drawer, int32_t index, const YRect& contentRect);

private:
    // Of each tab beside its content, and by how much neighbours overlap.
    struct Edges {
        int32_t left, right, overlap;
    };

    Edges GetEdges() const;
    YRect GetItemContentRect(const YRect& tab) const;
    int32_t GetIndicatorWidth(const Item& item) const;
    void Measure(Item& item, YDrawer& drawer) const;
    void ShowSelectedPage();

    YButton& AddScrollButton(const YString& buttonName, YStdIcon icon);
    void ShowScrollButtons();
    void UpdateScrollButtons();
    void OnScrollLeft();
    void OnScrollRight();

    void PaintTab(YDrawer& drawer, int32_t index);
    int32_t FindPointedItem(YPoint point) const;
    void Press(YPoint point);
    void SetHotTab(int32_t index);
    void OnContextMenuPick(YOnNotifyParams& closing);

    YList<Item> items;
    YSelectedIndex selected;
    YTabFit fit;
    YButton& leftButton;
    YButton& rightButton;
    int32_t hotTab = -1;
    int32_t scrollOffset = 0; // to the left
    bool isActualising = false; // showing a page lays the window out, which comes back here
    std::unique_ptr<YControl> contextMenu;
};
