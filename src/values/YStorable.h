#pragma once

#include "core/containers/AttachmentSlot.h"
#include "core/text/YString.h"

class YXMLItem;

// An item with a name that is kept as one attribute of an XML item.
class YStorable : public YObject {
public:
    explicit YStorable(const YString& name)
        : name(name)
    {
    }
    YStorable(const YStorable&) = delete;
    YStorable& operator=(const YStorable&) = delete;

    const YString& GetName() const { return name; }
    void SetName(const YString& newName) { name = newName; }

    virtual YString ToString() const { return {}; }
    virtual void FromString(const YString&) { }
    virtual bool ResetToDefault() { return false; } // whether that changed anything

    virtual void Store(YXMLItem& item) const;
    virtual void Load(const YXMLItem& item); // the default when there is no such attribute

    // What the maker of the item needs at hand, such as the context of a text converter.
    AttachmentSlot attachment;

private:
    YString name;
};
