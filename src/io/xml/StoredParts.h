#pragma once

#include "io/xml/YStoreContext.h"

// A part of the settings with an item of its own. It is left out while it holds what `newPart` does, and a
// missing one loads as that: else the settings from before would live on.
template <typename Store>
void StoreUnlessNew(
    const YStoreContext& context, const YString& name, const YXMLItem& newPart, const Store& store)
{
    YXMLItem& parent = *context.item;
    if (context.IsStoring()) {
        parent.RemoveSubItems(name);
        YXMLItem& part = parent.AddSubItem(name);
        store(YStoreContext(context.mode, part));
        if (part.HasSameContents(newPart)) {
            YXMLItem::Delete(&part);
        }
    } else if (YXMLItem* const part = parent.FindSubItem(name)) {
        store(YStoreContext(context.mode, *part));
    } else {
        YXMLItem copy = newPart; // loading may add to it
        store(YStoreContext(context.mode, copy));
    }
}
