#include "values/YStorable.h"

#include "io/xml/YXMLItem.h"

void YStorable::Store(YXMLItem& item) const { item.SetAttribute(name, ToString()); }

void YStorable::Load(const YXMLItem& item)
{
    if (const YString* text = item.FindAttribute(name)) {
        FromString(*text);
    } else {
        ResetToDefault();
    }
}
