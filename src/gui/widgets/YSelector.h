#pragma once

#include "gui/widgets/YControlValue.h"
#include "gui/widgets/YNotify.h"
#include "gui/widgets/YSelectedIndex.h"

#include <vector>

// A row or column of equal cells, of which the user picks one. They may be the states of a value, which then
// follows the selection. Who changes that value or a bound index from outside calls Actualise.
//
// A selector that is bound to a live setting overwrites it when a window's state loads: such windows clear
// `saveSubControlState`.
class YSelector : public YControl {
public:
    YSelector(YControl* parent, const YString& name, YValueHolder shown = {});

    void SetValue(YValueHolder shown); // its states take the place of all items
    YValue* GetValue() const { return value.Get(); } // or null
    void AddItem(YContentRef content); // lays nothing out
    void AddItem(const YString& text);
    int32_t GetItemCount() const { return static_cast<int32_t>(items.size()); }
    const YContentRef& GetItem(int32_t index) const { return items.at(index); }

    // An index, or the variable in which it lives from now on. That is limited to the items, so add them
    // first.
    void SetSelectedSource(const YValueStorage<int32_t>& source, YNotify notify = YNotify::No);
    int32_t GetSelected() const { return selected.Get(GetItemCount()); }

    YRect GetItemRect(int32_t index) const; // empty for one that is not there
    int32_t ItemAtPoint(YPoint point) const; // or -1

    void Actualise() override;
    void UpdateWindowRect() override;
    YSize GetMinimalContentSize() override;
    void Paint(YDrawer& drawer) override;
    bool HandleEvent(const YSystemEvent& event) override;
    YStdCursor NonClientHitTest(YPoint point, YCursor*& ownCursor) override;
    bool StoreState(YXMLItem& item) override;
    void LoadState(YXMLItem& item) override;

    YAxis axis = YAxis::Horizontal;
    bool alwaysTinted = false; // else only while it has the focus

private:
    void FollowValue();
    void PassToValue();
    void PaintItem(YDrawer& drawer, int32_t index);
    void SetHotIndex(int32_t index);

    std::vector<YContentRef> items;
    YSelectedIndex selected;
    YValueHolder value;
    int32_t agreedIndex = 0; // on which the selection and the value last agreed
    int32_t hotIndex = -1;
};
