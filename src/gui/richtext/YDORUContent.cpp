/*
 * Forwards the measuring and drawing of a content to its rich text, with the content's font passed
 * to each call.
 */
#include "gui/richtext/YDORUContent.h"

#include "gui/window/YContentPainter.h"

YSize YDORUContent::ComputeSize(const YContentData& content, YDrawer& drawer)
{
    const int32_t height = ComputeHeight(content, drawer);
    // The height with one line for each paragraph comes first, then a width that keeps the text
    // within it.
    return {ComputeWidthForHeight(content, drawer, height), height};
}

int32_t YDORUContent::ComputeHeight(const YContentData& content, YDrawer& drawer)
{
    return text.GetHeight(drawer, content.font);
}

int32_t YDORUContent::ComputeMinimalWidth(const YContentData& content, YDrawer& drawer)
{
    return text.GetNarrowestWidth(drawer, content.font);
}

int32_t YDORUContent::ComputeWidthForHeight(const YContentData& content, YDrawer& drawer, int32_t height)
{
    return text.GetWidthForHeight(drawer, height, content.font);
}

YSize YDORUContent::ComputeSizeForWidth(const YContentData& content, YDrawer& drawer, int32_t width)
{
    return text.GetHeightForWidth(drawer, width, content.font);
}

void YDORUContent::Draw(const YContentData& content, YDrawer& drawer, const YRect& rectangle)
{
    // The empty colour has alpha 0, which makes YDORU::Draw fall back to the drawer's text colour.
    const YColor color = content.colorIndex < 0 ? YContentPainter(content, drawer).GetTextColor() : YColor{};
    text.Draw(drawer, rectangle, false, content.font, color);
}
