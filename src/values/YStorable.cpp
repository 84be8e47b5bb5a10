#include "values/YStorable.h"

#include "io/xml/YXMLItem.h"

void YStorable::Store(YXMLItem& item) const { item.SetAttribute(name, ToString()); }

void YStorable::Load(const YXMLItem& item)
{
    if (const YString* text = FindAttribute(item, name)) {
        FromString(*text);
    } else {
        ResetToDefault();
    }
}

const YString* FindAttribute(const YXMLItem& item, const YString& attribute)
{
    const int32_t index = item.GetAttributes().FindAttributeIndex(attribute);
    return index < 0 ? nullptr : &item.GetAttributes()[index]->value;
}
