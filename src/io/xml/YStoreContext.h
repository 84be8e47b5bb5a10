#pragma once

#include "io/xml/YXMLItem.h"

enum class YStoreMode : int32_t { Load = 0, Store = 1 };

// The argument of every routine that both saves and loads: the direction and the item to use.
struct YStoreContext {
    YStoreContext(YStoreMode mode, YXMLItem& item)
        : mode(mode)
        , item(&item)
    {
    }

    bool IsStoring() const { return mode == YStoreMode::Store; }
    YString GetAttribute(const YString& name) const { return item->GetAttribute(name); }

    YStoreMode mode;
    YXMLItem* item;
};

// A context with a document of its own.
struct YStoreDocument : YStoreContext {
    YStoreDocument(YStoreMode mode, const YString& name)
        : YStoreContext(mode, root)
        , root(name)
    {
    }
    YStoreDocument(const YStoreDocument&) = delete;
    YStoreDocument& operator=(const YStoreDocument&) = delete;

    YXMLItem root;
};
