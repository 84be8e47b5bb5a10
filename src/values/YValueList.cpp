#include "values/YValueList.h"

#include "core/text/TextComparison.h"
#include "core/text/YStringList.h"

YValueList::YValueList(const YValueStorage<int32_t>& source, const char* const* texts, int32_t count)
    : storage(source)
    , texts(texts)
    , count(count)
{
    YValueChoice::Clamp();
    defaultIndex = GetIndex();
}

YValueList::YValueList(const YValueStorage<int32_t>& source, const YStringList& list)
    : storage(source)
    , list(&list)
    , count(list.GetCount())
{
    YValueChoice::Clamp();
    defaultIndex = GetIndex();
}

YString YValueList::GetItem(int32_t index) const
{
    if (index < 0 || index >= count) {
        return {};
    }
    return texts ? YString(texts[index]) : (*list)[index];
}

int32_t YValueList::FindItem(const YString& text) const
{
    for (int32_t i = 0; i < count; ++i) {
        if (CompareNoCase(text, GetItem(i)) == 0) {
            return i;
        }
    }
    return -1;
}
