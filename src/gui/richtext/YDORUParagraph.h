#pragma once

#include "gui/richtext/YDORUObject.h"

#include <vector>

enum class YDORUAlignment : uint8_t { Left, Center, Right, Justify };

// Text and images in lines. A line wraps at its last blank; a longer word is cut where the room ends.
class YDORUParagraph final : public YDORUItem {
public:
    struct Format {
        std::optional<YStdFont> font; // without them, the context's
        std::optional<YStdColor> color;
        uint8_t alpha = 255;
        bool colorInverted = false; // on a ground in the text colour
    };

    // Text in one format, or an image, for which a single blank stands in the text.
    struct Run {
        YString text;
        Format format;
        std::optional<YDORUImage> image;
    };

    std::unique_ptr<YDORUItem> Clone() const override;

    void SetFormat(const Format& format); // of all that is appended from now on
    void AppendText(YString text); // blanks at the paragraph's start are dropped
    void AppendImage(const YDORUImage& image);

    int32_t Layout(const YDORUContext& context, int32_t width, int32_t roomHeight) override;
    YSize ComputeMinimalSize(const YDORUContext& context, int32_t width) override;
    int32_t GetNarrowestWidth(const YDORUContext& context) override;
    int32_t GetHeight(const YDORUContext& context) const override;
    void Paint(const YDORUContext& context, const YRect& rectangle, bool inverted) const override;
    bool IsActive() const override { return !singleLine; }

    YDORUAlignment alignment = YDORUAlignment::Justify;
    bool singleLine = false; // one line of any width, up to the first line feed

private:
    int32_t GetWidestWord(const YDORUContext& context) const;

    std::vector<Run> runs{1}; // never empty; only the last one may lack text
};
