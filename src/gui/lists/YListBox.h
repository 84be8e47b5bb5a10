#pragma once

#include "gui/lists/YListBoxBase.h"
#include "gui/lists/YListBoxItem.h"

// A list box whose rows are of one type, which derives from YListBoxItemBaseWithFeatures.
//
//     auto& list = layout.Add<YStringListBox>("Targets");
//     list.AddItem("Depth").SetCheck(YCheckBoxState::On);
template <typename Item> class YListBoxT : public YListBoxBase {
public:
    YListBoxT(YControl* parent, const YString& name)
        : YListBoxBase(parent, name)
    {
    }

    int32_t GetItemCount() const final { return items->GetCount(); }
    Item* GetItem(int32_t index) const { return IsValidIndex(index) ? (*items)[index] : nullptr; }
    Item* GetCurrentItem() const { return GetItem(GetCurrentIndex()); }

    // To read or sort the rows, or to add many before one Actualise. Only the list box removes them.
    YList<Item>& GetItems() const { return *items; }

    Item& AddItem(std::unique_ptr<Item> item)
    {
        const YWindowLock lock(*this);
        Item& added = *items->Add(std::move(item));
        Actualise();
        return added;
    }

    template <typename... Arguments>
    std::enable_if_t<std::is_constructible_v<Item, Arguments...>, Item&> AddItem(Arguments&&... arguments)
    {
        return AddItem(std::make_unique<Item>(std::forward<Arguments>(arguments)...));
    }

    void RemoveItem(const Item* item)
    {
        const YWindowLock lock(*this);
        if (const auto found = std::ranges::find(*items, item); found != items->end()) {
            OnItem.CancelQueuedIf([item](const YOnItemParams<Item*>& posted) { return posted.item == item; });
            items->RemoveAt(static_cast<int32_t>(found - items->begin()));
            Actualise();
        }
    }

    void RemoveAllItems()
    {
        const YWindowLock lock(*this);
        OnItem.CancelQueued();
        items->Clear();
        Actualise();
    }

    // Shows the rows of another list box, which then live as long as either. A change actualises only the
    // list through which it is made, and only that one forgets its posted OnItem.
    void ShareItemsOf(const YListBoxT& other)
    {
        const YWindowLock lock(*this);
        OnItem.CancelQueued();
        items = other.items;
        Actualise();
    }

    YEvent<YOnItemParams<Item*>> OnItem; // its check has changed

private:
    YListBoxItemBaseWithFeatures& GetRow(int32_t index) const final { return *(*items)[index]; }
    void MoveRow(int32_t from, int32_t to) final { items->MoveItem(from, to); }
    void PostCheckChange(int32_t index) final { OnItem.Post({this, (*items)[index]}); }

    std::shared_ptr<YList<Item>> items = std::make_shared<YList<Item>>();
};

using YStringListBox = YListBoxT<YStringListBoxItem>;

// The list whose rows may stand in its description.
class YListBox : public YListBoxT<YListBoxItem> {
public:
    using YListBoxT::YListBoxT;

    void LoadFromXml(const YXMLItem& item) override;
};
