#pragma once

#include "values/YIdentifierTable.h"
#include "values/YValueChoice.h"
#include "values/YValueStorage.h"

#include <algorithm>

// One member of an enumeration that has a table of names.
template <typename E> class YValueEnum : public YValueChoice {
public:
    explicit YValueEnum(const YValueStorage<E>& source = {})
        : storage(source)
    {
        YValueChoice::Clamp();
        defaultIndex = GetIndex();
    }

    E Get() const { return storage.Get(); }
    int32_t GetIndex() const override { return static_cast<int32_t>(Get()); }
    int32_t GetStateCount() const override { return IdentifiersOf(E{}).GetCount(); }

    // A stored name that does not exist is taken for the first one, as everywhere.
    void FromString(const YString& text) override { Choose(std::max(0, FindItem(text))); }

protected:
    void SetIndex(int32_t index) override { storage.Set(static_cast<E>(index)); }
    YString GetItem(int32_t index) const override { return IdentifiersOf(E{}).GetName(index); }

    int32_t FindItem(const YString& text) const override { return IdentifiersOf(E{}).Find(text); }

private:
    YValueStorage<E> storage;
};
