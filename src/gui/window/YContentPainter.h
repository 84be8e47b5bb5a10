#pragma once

#include "gfx/YRect.h"
#include "gfx/YTextFlags.h"
#include "values/YContentData.h"

class YBaseBitmap;
class YFont;

// Measures and draws a content with what a drawer's style gives. All sizes include the content's borders.
//
//     const YSize size = YContentPainter(*content, drawer).ComputeSize();
class YContentPainter {
public:
    YContentPainter(const YContentData& content, YDrawer& drawer);

    YSize ComputeSize() const; // without wrapping
    int32_t ComputeHeight() const; // the same, but an empty text takes no line
    int32_t ComputeMinimalWidth() const; // at which no word is cut
    int32_t ComputeWidthForHeight(int32_t height) const;
    int32_t ComputeHeightForWidth(int32_t width) const { return ComputeSizeForWidth(width).y; }
    YSize ComputeSizeForWidth(int32_t width) const; // with how much of the width is used

    void Draw(const YRect& rectangle) const; // and nothing outside it

    YSize GetBorder() const { return border; }
    int32_t GetTextImageSpacing() const;
    YColor GetTextColor() const;
    static YSize MeasureText(YFont& font, const YString& text);

private:
    bool IsStacked() const { return content.arrangement > YContentArrangement::ImageLeft; }
    YTextFlags GetTextFlags() const { return YTextFlags{content.textFlags}; }
    YFont& GetFont() const;
    YBaseBitmap* FindImage() const;
    YSize GetImageSize() const;
    YSize GetImageRoom() const;
    YSize AddImageTo(YSize textSize) const;
    template <typename Measure> YSize MeasureWithImage(const Measure& measureText) const;

    YRect Align(YRect rectangle) const;
    void DrawTextAndImage(const YRect& rectangle) const;
    YString GetTextForWidth(int32_t width) const;
    void DrawImage(const YRect& rectangle) const;

    const YContentData& content;
    YDrawer& drawer;
    const YSize border;
    YContentObject* const object; // if there is one, it does all the work
    const YString text;
    YBaseBitmap* const image;
};
