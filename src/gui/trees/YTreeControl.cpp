#include "gui/trees/YTreeControl.h"

#include "gui/lists/CheckStates.h"
#include "gui/window/ContentLoading.h"
#include "gui/window/XMLAttributes.h"

YTreeControlItem::YTreeControlItem(const YString& text)
    : content(YContentData::CreateWithText(text))
{
    content.MakeWritable().alignment = YAlignment::LeftCenter;
}

YTreeControlItem& YTreeControlItem::AddChild(const YString& text)
{
    return Append(std::make_unique<YTreeControlItem>(text));
}

YTreeControlItem& YTreeControl::CreateRootItem(const YString& text)
{
    return SetRootItem(std::make_unique<YTreeControlItem>(text));
}

void YTreeControl::LoadFromXml(const YXMLItem& item)
{
    YTreeControlT::LoadFromXml(item);
    YTreeControlItem& newRoot = CreateRootItem();
    const YXMLItem* rootElement = item.FindSubItem("item");
    YTreeControlItem* marked = rootElement ? LoadItem(newRoot, *rootElement) : nullptr;
    Actualise();
    if (marked) {
        SetSelectedItem(marked);
    }
}

// Gives the last node that is marked as selected.
YTreeControlItem* YTreeControl::LoadItem(YTreeControlItem& node, const YXMLItem& item)
{
    LoadContentFromXml(node.content.MakeWritable(), item);
    node.checkState = ReadCheckState(item);
    ReadAttribute(item, "hascheckbox", node.hasCheckBox);
    ReadAttribute(item, "enabled", node.enabled);
    ReadAttribute(item, "open", node.open);

    YTreeControlItem* marked = FindIntAttribute(item, "selected").value_or(0) != 0 ? &node : nullptr;
    for (YXMLItemIterator items(item, "item"); const YXMLItem* childItem = items.Next();) {
        if (YTreeControlItem* markedBelow = LoadItem(node.AddChild(), *childItem)) {
            marked = markedBelow;
        }
    }
    return marked;
}
