#pragma once

#include "gui/lists/YMenuItem.h"
#include "gui/window/YControl.h"

struct YOnMenuParams {
    YObject* sender = nullptr;
    YMenu* menu = nullptr; // the root of the cascade; null for a title that is a command
    YObject* item = nullptr; // the YMenuItem, or that title
    YEventProcessor* processor = nullptr;
};

// A row of titles, each of which drops a menu down or is a command itself.
class YMenuBar : public YControl {
public:
    struct Item : YObject {
        YContentRef content;
        YMenuHolder menu; // without one it is a command
        bool enabled = true;
        YSize contentSize; // as the bar has measured it
        AttachmentSlot userData;
        YEvent<YOnNotifyParams> OnClick; // of a command
    };

    YMenuBar(YControl* parent, const YString& name);
    ~YMenuBar() override;

    Item& AddItem(YContentRef content, YMenuHolder menu = {});
    int32_t GetItemCount() const { return items.GetCount(); }
    Item* GetItem(int32_t index) const; // or null
    int32_t GetHotItem() const { return hotItem; } // or -1

    YRect GetItemRect(int32_t index) const;
    int32_t ItemFromPoint(YPoint point) const; // or -1

    YSize GetMinimalContentSize() override;
    void UpdateWindowRect() override;
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    void LoadFromXml(const YXMLItem& item) override;

    YEvent<YOnMenuParams> OnMenu; // every command that is chosen

private:
    void MeasureItems(int32_t height);
    YRect GetItemContentRect(const YRect& title) const;
    void PaintItem(YDrawer& drawer, int32_t index);

    int32_t FindPointedItem(const YSystemEvent& event) const;
    void HandlePress(int32_t index);
    bool HandleKey(const YSystemEvent& event);
    void OnMenuClosed(YMenu& menu, YModalValue result);
    void LeaveMenuMode(int32_t newHotItem);
    void SetHotItem(int32_t index);
    void UpdateDropDown();

    YList<Item> items;
    int32_t hotItem = -1;
    bool menuMode = false; // the menu of the hot title is open, if it has one
    YControlWatch dropDown; // that menu
};
