#include "gui/lists/YListBox.h"

#include "gui/lists/CheckStates.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/XMLAttributes.h"

// The plain rows, and all that list boxes read from XML or write there.

// ---- Rows

YListBoxItem::YListBoxItem(YContentRef content, AttachmentSlot userData)
    : content(std::move(content))
    , userData(std::move(userData))
{
}

YListBoxItem::YListBoxItem(const YXMLItem& description)
    : content(YContentRef::Create())
{
    YContentData& shown = content.MakeWritable();
    shown.textFlags = YContentData::kTextCentered | YContentData::kTextSingleLine;
    shown.alignment = YAlignment::LeftCenter;
    LoadContentFromXml(shown, description);

    SetCheck(ReadCheckState(description));
    ReadAttribute(description, "hascheckbox", hasCheckBox);
    ReadAttribute(description, "enabled", enabled);
    ReadAttribute(description, "selected", selected);
}

YStringListBoxItem::YStringListBoxItem(const YString& text, AttachmentSlot userData)
    : text(text)
    , userData(std::move(userData))
{
}

// ---- Descriptions

void YListBoxBase::LoadFromXml(const YXMLItem& item)
{
    YControl::LoadFromXml(item);
    ReadAttribute(item, "multiselect", multiSelect);
    ReadAttribute(item, "selectonmove", selectOnMove);
    ReadAttribute(item, "itemchecks", itemChecks);
    ReadAttribute(item, "itemmovable", itemMovable);
    ReadAttribute(item, "columncount", columnCount);
    ReadAttribute(item, "columnwidth", columnWidth);
    ReadAttribute(item, "computecolumncount", computeColumnCount);
    ReadAttribute(item, "minvisiblerows", minVisibleRows);
    if (const std::optional<int32_t> height = FindIntAttribute(item, "itemheight")) {
        SetItemHeight(*height);
    }
    SetSelected(FindIntAttribute(item, "selected").value_or(-1));
    Actualise();
}

// The rows come first, so that "selected" finds its row, and no other one is selected in its place.
void YListBox::LoadFromXml(const YXMLItem& item)
{
    const YWindowLock lock(*this);
    YXMLItemIterator rows(item, "item");
    while (const YXMLItem* row = rows.Next()) {
        GetItems().Add(std::make_unique<YListBoxItem>(*row));
    }
    YListBoxT::LoadFromXml(item);
}

// ---- Stored state

bool YListBoxBase::StoreState(YXMLItem& item)
{
    const YWindowLock lock(*this, YAccess::Read);
    bool hasStored = YControl::StoreState(item);
    item.RemoveAttribute("selected");
    item.RemoveSubItems("item");
    for (int32_t index = 0; index < GetItemCount(); ++index) {
        const YListBoxItemBaseWithFeatures& row = GetRow(index);
        const bool isChecked = itemChecks && row.GetCheck() != YCheckBoxState::Off;
        const bool isSelected = multiSelect && row.selected;
        const YString text = isChecked || isSelected || index == currentIndex ? row.GetText() : YString();
        if (text.IsEmpty()) {
            continue;
        }
        hasStored = true;
        if (index == currentIndex) {
            item.SetAttribute("selected", text);
        }
        if (isChecked || isSelected) {
            YXMLItem& stored = item.AddSubItem("item");
            stored.SetAttribute("id", text);
            if (isChecked) {
                stored.SetIntAttribute("check", static_cast<int32_t>(row.GetCheck()));
            }
            if (isSelected) {
                stored.SetIntAttribute("selected", 1);
            }
        }
    }
    return hasStored;
}

void YListBoxBase::LoadState(YXMLItem& item)
{
    const YWindowLock lock(*this);
    YControl::LoadState(item);
    for (int32_t index = 0; index < GetItemCount(); ++index) {
        GetRow(index).ClearCheckForLoading();
        GetRow(index).selected = false;
    }
    SetSelected(FindItemByText(item.GetAttribute("selected")), YNotify::Yes);

    YXMLItemIterator rows(item, "item");
    while (const YXMLItem* stored = rows.Next()) {
        const int32_t index = FindItemByText(stored->GetAttribute("id"));
        if (ShowsCheckBox(index)) {
            SetItemCheck(index, ReadCheckState(*stored), YNotify::Yes);
        }
        SetItemSelected(index, FindIntAttribute(*stored, "selected").value_or(0) != 0, YNotify::Yes);
    }
    Actualise();
}
