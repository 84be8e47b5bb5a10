/*
 * An item that owns a list of other items and acts as one block, so containers can nest. Copying
 * clones the whole tree, while moving hands the items over.
 */
#pragma once

#include "gui/richtext/YDORUItem.h"

#include <vector>

// Items, one below the other.
class YDORUContainer : public YDORUItem {
public:
    YDORUContainer() = default;
    YDORUContainer(const YDORUContainer& source);
    // Declared because the copy constructor suppresses the implicit moves; copy assignment stays
    // deleted.
    YDORUContainer(YDORUContainer&&) = default;
    YDORUContainer& operator=(YDORUContainer&&) = default;
    std::unique_ptr<YDORUItem> Clone() const override;

    template <typename Item> Item& Add()
    {
        // The item lives on the heap, so the reference stays valid when the list grows.
        return static_cast<Item&>(*items.emplace_back(std::make_unique<Item>()));
    }

    int32_t Layout(const YDORUContext& context, int32_t width, int32_t roomHeight) override;
    YSize ComputeMinimalSize(const YDORUContext& context, int32_t width) override;
    int32_t GetNarrowestWidth(const YDORUContext& context) override;
    int32_t GetHeight(const YDORUContext& context) const override;
    void Paint(const YDORUContext& context, const YRect& rectangle, bool inverted) const override;
    bool IsActive() const override;

protected:
    void PaintItems(const YDORUContext& context, const YRect& rectangle, bool inverted) const;

private:
    std::vector<std::unique_ptr<YDORUItem>> items;
};
