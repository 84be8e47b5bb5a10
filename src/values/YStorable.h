#pragma once

#include "core/YObject.h"
#include "core/YString.h"

#include <memory>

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

    // Something that the maker of the item needs at hand, such as the context of a text converter. It comes
    // back as the type that was attached.
    void Attach(void* data)
    {
        ownedAttachment.reset();
        attachment = data;
    }
    template <typename T> void Attach(std::unique_ptr<T> object)
    {
        attachment = object.get();
        ownedAttachment = std::move(object);
    }
    template <typename T> T* GetAttachment() const { return static_cast<T*>(attachment); }

private:
    YString name;
    void* attachment = nullptr;
    std::unique_ptr<YObject> ownedAttachment;
};

// The attribute's text, or null.
const YString* FindAttribute(const YXMLItem& item, const YString& attribute);
