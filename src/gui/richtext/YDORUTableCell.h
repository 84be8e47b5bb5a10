#pragma once

#include "gui/richtext/YDORUContainer.h"

// A container in a frame: one column of a row.
class YDORUTableCell final : public YDORUContainer {
public:
    std::unique_ptr<YDORUItem> Clone() const override;

    int32_t Layout(const YDORUContext& context, int32_t roomWidth, int32_t roomHeight) override;
    YSize ComputeMinimalSize(const YDORUContext& context, int32_t roomWidth) override;
    int32_t GetNarrowestWidth(const YDORUContext& context) override;
    int32_t GetHeight(const YDORUContext& context) const override;
    void Paint(const YDORUContext& context, const YRect& rectangle, bool inverted) const override;

    // Whether it takes a percentage of what the row's other cells leave.
    bool IsProportional() const { return !autosize && widthSetting.IsPercent(); }

    int32_t width = 0; // with the frame; the row sets it
    YDORUSize widthSetting{YDORUSize::Mode::Percent}; // 0 %: the row chooses the percentage
    bool autosize = false; // as wide as its content
    YDORUFrame frame{.padding = 2};
    YVerticalObjectLayout verticalAlignment = YVerticalObjectLayout::Top;
};
