#pragma once

#include "gui/richtext/YDORUTableCell.h"

// Cells side by side, all of one height. Rows know nothing of each other's columns.
class YDORUTableRow final : public YDORUItem {
public:
    std::unique_ptr<YDORUItem> Clone() const override;

    int32_t Layout(const YDORUContext& context, int32_t width, int32_t roomHeight) override;
    YSize ComputeMinimalSize(const YDORUContext& context, int32_t width) override;
    int32_t GetNarrowestWidth(const YDORUContext& context) override;
    int32_t GetHeight(const YDORUContext& context) const override;
    void Paint(const YDORUContext& context, const YRect& rectangle, bool inverted) const override;
    bool IsActive() const override;

    std::vector<YDORUTableCell> cells;
    YDORUSize heightSetting;
    YDORUFrame frame;
    int16_t cellSpacing = 0;

private:
    int32_t GetWidthBesideCells() const;
    void ShareOpenPercentage();
    int32_t ComputeFixedWidths(const YDORUContext& context); // returns their sum
    int32_t ComputeCellWidths(const YDORUContext& context, int32_t rowWidth); // the same
};
