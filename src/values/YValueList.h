#pragma once

#include "values/YValueChoice.h"
#include "values/YValueStorage.h"

class YStringList;

// One item of a list that its maker supplies and keeps. It is stored as the item's text; a text that is not
// in the list changes nothing.
class YValueList : public YValueChoice {
public:
    // A null pointer among the texts is an empty item.
    YValueList(const YValueStorage<int32_t>& source, const char* const* texts, int32_t count);
    YValueList(const YValueStorage<int32_t>& source, const YStringList& list);

    YString ToString() const override { return FormatValue(); }
    void FromString(const YString& text) override { ParseText(text); }
    void LoadDefinition(const YXMLItem& item) override { YValue::LoadDefinition(item); }

    int32_t GetIndex() const override { return storage.Get(); }
    int32_t GetStateCount() const override { return count; }

protected:
    void SetIndex(int32_t index) override { storage.Set(index); }
    YString GetItem(int32_t index) const override;
    int32_t FindItem(const YString& text) const override;

private:
    YValueStorage<int32_t> storage;
    const char* const* texts = nullptr;
    const YStringList* list = nullptr;
    int32_t count;
};
