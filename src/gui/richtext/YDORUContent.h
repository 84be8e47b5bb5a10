#pragma once

#include "gui/richtext/YDORU.h"
#include "values/YContentData.h"

// A rich text as the document of a content, whose font it takes, and whose colour if that is its own.
// SetDORU makes one from markup alone.
class YDORUContent final : public YContentObject {
public:
    std::unique_ptr<YContentObject> Clone() const override { return std::make_unique<YDORUContent>(*this); }
    bool CanWrap() const override { return text.IsActive(); }

    YSize ComputeSize(const YContentData& content, YDrawer& drawer) override;
    int32_t ComputeHeight(const YContentData& content, YDrawer& drawer) override;
    int32_t ComputeMinimalWidth(const YContentData& content, YDrawer& drawer) override;
    int32_t ComputeWidthForHeight(const YContentData& content, YDrawer& drawer, int32_t height) override;
    YSize ComputeSizeForWidth(const YContentData& content, YDrawer& drawer, int32_t width) override;
    void Draw(const YContentData& content, YDrawer& drawer, const YRect& rectangle) override;

    YDORU text;
};
